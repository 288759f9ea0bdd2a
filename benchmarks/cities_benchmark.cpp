// Making buildings, laying out cities, and frames with a large one at 1280 x 1024.
#include "benchmark.h"
#include "scenes/cities.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "ships/hw_ship.h"
#include "structures/cities/city_collision.h"
#include "structures/cities/render_city.h"
#include "surface/fractal.h"

static void place_settlements() {
    frbd_place_settlements(*fr_planet, fr_base_face_area);
}

static void measure_view(const char* with, const char* without, double distance) {
    scene_view_city(frbd_city_db.cities[0], distance, 60);
    measure(with, scene_finish_world);
    frbd_forget_cities();
    measure(without, scene_finish_world);
    place_settlements();
    while (!frbd_create_city()) {
    }
}

constexpr int HIP = 70'890, BODY = 11;  // its first city has 1,263 buildings

void benchmark_cities() {
    scene_start_game();
    measure("the building types of a system", [] { sdbd_create_sys_build(HIP); });
    scene_enter_ground(HIP, BODY);
    scene_lay_out_cities();
    measure("placing a planet's settlements", place_settlements);
    measure(
        "a step of their layout", [] { frbd_create_city(); }, place_settlements);
    while (!frbd_create_city()) {
    }

    scene_view_city(frbd_city_db.cities[0], 8'000, 60);
    scene_draw_world();
    measure("culling and gathering the buildings of a large city", [] { frbd_render_cities(true); });
    hwsh_player().object->position = scene_det_city_point(frbd_city_db.cities[0].base, 0, 0, 2'500);
    measure("a ship above it against its buildings", cobd_det_ship_city_collision);
}

void benchmark_city_frames() {
    d3d_no_window = false;
    scene_start_game();
    scene_enter_ground(0, 3);
    scene_hold_ship({0, 0}, fr_planet->radius, 90);
    scene_set_sun({0, 0}, 90);
    fr_leave_fractal();
    measure("to compare: the frame of Earth's ball from 2 radii", scene_finish_world);

    scene_enter_ground(HIP, BODY);
    scene_lay_out_cities();
    measure_view("the frame with a large city from 8,000", "the same without it", 8'000);
    measure_view("the frame with it from 4,000", "the same without it", 4'000);
    scene_view_city(frbd_city_db.cities[0], 4'000, -30);
    measure("the same by night, when its windows shine", scene_finish_world);
}
