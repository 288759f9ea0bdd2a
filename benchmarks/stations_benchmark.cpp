// stations_benchmark.cpp: space stations: building their parts, creating and turning them, and their picture
// at 1280 x 1024 pixels.
#include "benchmark.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "frame/init.h"
#include "galaxy/star_system.h"
#include "scenes/game.h"
#include "scenes/stations.h"
#include "structures/station/station_design.h"
#include "structures/station/station_parts.h"

void benchmark_stations() {
    d3d_no_window = false;
    scene_start_game();
    constexpr int TYPE = 5;
    HWSTT_station& station = scene_make_station(TYPE);
    scene_look_at_station(station, {.from_sun = 35'000, .elevation = 15'000});  // 35 and 15 degrees
    measure("a frame with Earth's station", scene_finish_world);
    station.in_use = 0;  // hides the station
    measure("the same frame without the station", scene_finish_world);

    const auto generate = [] { hwst_generate_sys_station(pl_planets, pl_planet_count); };
    measure("creating Sol's stations with trees and markets", generate,
            {.before_each_run = hwst_clear_stations});
    const auto forget_skins = [] {
        hwst_clear_stations();
        // A texture slot without a path holds no picture, so the game loads the skin from its file again.
        for (int i = 0; i < BM_STATION_SKINS; ++i) bm_textures[BM_STATION_SKIN_SLOT + i].path[0] = 0;
    };
    measure("creating them when all six skins must be loaded", generate, {.before_each_run = forget_skins});

    hwst_clear_stations();
    constexpr int LARGEST_TYPE = 9;
    for (int32_t slot; hwst_create_station({}, LARGEST_TYPE, slot, 0, 1) == 0;) {  // until the pool is full
    }
    measure("turning 30 stations of the largest type", hwst_rotate_stations);
    const auto delete_parts = [] {
        for (int id = 0; id < int(SDSTT_part_id::COUNT); ++id)
            sp_release_model(sdst_part(SDSTT_part_id(id)).mesh);
    };
    measure("building the parts of all types of stations", sdst_create_station_parts,
            {.before_each_run = delete_parts});
    in_shut_down();
}
