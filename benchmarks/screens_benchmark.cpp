// screens_benchmark.cpp: the windows that the player sees in flight: a frame with all of them, and the
// scanner's longest list.
#include <cstdio>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "player/screen_camera.h"
#include "player/target.h"
#include "scenes/game.h"
#include "scenes/stage.h"
#include "screens/scanner/scanner_lists.h"
#include "ships/hw_ship.h"

void benchmark_screens() {
    d3d_no_window = false;
    scene_start_game();
    HWSHT_ship& player = scene_fly_beside();  // near Earth
    player.object->y_angle = 0;               // turns the ship from Earth to open space
    scene_remove_other_ships();
    // Gives the ship each item of equipment, because some windows need it: the radar needs a scanner.
    for (int32_t& count : player.equipment) count = 1;
    constexpr int WEAPON_GRADE = 3;
    tg_choose_ship(int(scene_add_ship("Shrike", WEAPON_GRADE, {100, 0, 800})->index));  // the player's target
    scene_run_frames(200);  // by then the pictures of near planets are painted
    measure("a frame with four windows and a target, 1280 x 1024", main_step);
    scwn_toggle_observation_camera();
    measure("a frame that also shows the observation camera", main_step);
    // The 2D layer is the picture of all windows and texts.
    const uint32_t before = d3d_counts.layer_pixels;
    main_step();
    printf("    of the 2D layer %u%% of the screen's pixels are sent\n",
           (d3d_counts.layer_pixels - before) / (1280 * 1024 / 100));

    // Fills the pool with ships at distances in no particular order, because the scanner sorts its list by
    // distance.
    for (int i = 2; i < HWSH_MAX_SHIPS; ++i)
        scene_add_ship("Tern", 0, {0, 0, float(i * 7'919 % 500 * 1'000)});
    measure("filling the scanner's list with 500 ships", lr_list_ships);
    in_shut_down();
}
