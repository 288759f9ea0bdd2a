// dock_benchmark.cpp: frames of the dock at 1280 x 1024 pixels with and without a shop, the lists of goods,
// and the ship advertisement (a turning picture of a ship that is for sale).
#include <vector>

#include "benchmark.h"
#include "dock/dock.h"
#include "frame/init.h"
#include "render/advert.h"
#include "scenes/dock.h"
#include "scenes/game.h"

static void run_frame() {
    scene_run_frames(1);
    scene_wait_for_drawing();
}

void benchmark_dock() {
    d3d_no_window = false;
    scene_start_game();
    scene_enter_earth_dock();
    scene_run_frames(100);  // by then the detailed picture of Earth is painted
    measure("waiting for the graphics card, which is part of the times below", scene_wait_for_drawing);
    measure("a frame in the dock", run_frame);
    scene_open_dock_window("workshop");
    measure("a frame in the dock with the workshop", run_frame);
    const auto update_advert = [] {
        ad_update_ship_advert();
        scene_wait_for_drawing();
    };
    // The game updates the advertisement only if it was visible in the last frame.
    const auto show_advert = [] {
        scene_show_advert();
        scene_wait_for_drawing();
    };
    measure("updating the ship advertisement", update_advert, {.before_each_run = show_advert});
    measure("filling all lists of goods again, without drawing", dc_refresh_market);
    in_shut_down();
}
