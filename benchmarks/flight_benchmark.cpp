// flight_benchmark.cpp: the whole game in flight: a frame, a tick of the world, and a jump to another star.
#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "scenes/game.h"
#include "world/world.h"

void benchmark_flight() {
    constexpr int TAU_CETI = 8102;  // Hipparcos number
    d3d_no_window = false;
    scene_start_game();
    scene_run_frames(200);  // by then the pictures of near planets are painted
    measure("a frame docked at a station, 1280 x 1024", main_step);
    scene_fly_beside();  // near Earth
    scene_remove_other_ships();
    scene_run_frames(200);
    measure("a frame in open space, Earth ahead, 1280 x 1024", main_step);
    measure("a tick of the world without other ships", sc_move_objects);
    // From the second run on, the ship is at Tau Ceti already. The game then makes a whole jump, too.
    measure("a jump to another star",
            [] { sl_jump_to_solar_system(gldb_find_hip_id(TAU_CETI), SL_VISIT, 0); });
    in_shut_down();
}
