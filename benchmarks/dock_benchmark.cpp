// The dock at 1280 x 1024: whole frames with and without a shop, a refresh of the market, the advertisement.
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
    scene_run_frames(100);  // Earth has got its picture
    measure("reading the picture back, which the others include", scene_wait_for_drawing);
    measure("a docked frame", run_frame);
    scene_open_dock_window("workshop");
    measure("the same with the workshop", run_frame);
    measure(
        "the advertisement",
        [] {
            ad_update_ship_advert();
            scene_wait_for_drawing();
        },
        [] {
            scene_show_advert();
            scene_wait_for_drawing();
        });
    measure("all lists of goods anew, without a picture", dc_refresh_market);
    in_shut_down();
}
