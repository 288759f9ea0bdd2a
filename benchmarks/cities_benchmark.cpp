// cities_benchmark.cpp: creating buildings, laying out cities, and frames of 1280 x 1024 pixels with a large
// city.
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

// Measures the same view with and without the cities, and then builds the cities again. `with` and `without`
// are the texts that are printed beside the two times.
static void measure_view(const char* with, const char* without, double distance) {
    constexpr double SUN_HEIGHT = 60;  // degrees
    scene_view_city(frbd_city_db.cities[0], distance, SUN_HEIGHT);
    measure(with, scene_finish_world);
    frbd_forget_cities();
    measure(without, scene_finish_world);
    place_settlements();
    // Each call lays out some more buildings, and returns true when all settlements are complete.
    while (!frbd_create_city()) {
    }
}

// A planet whose first city has 1,263 buildings.
constexpr int HIP = 70'890, BODY = 11;

// The time of the graphics card doesn't count here.
void benchmark_cities() {
    scene_start_game();
    measure("creating the building types of a system", [] { sdbd_create_sys_build(HIP); });
    scene_enter_ground(HIP, BODY);
    scene_lay_out_cities();
    measure("placing a planet's settlements", place_settlements);
    // Placing the settlements again deletes their buildings, so that each run has buildings to lay out.
    measure("a step of laying out the settlements", [] { frbd_create_city(); },
            {.before_each_run = place_settlements});
    while (!frbd_create_city()) {
    }

    constexpr double DISTANCE = 8'000, SUN_HEIGHT = 60;  // SUN_HEIGHT: degrees
    scene_view_city(frbd_city_db.cities[0], DISTANCE, SUN_HEIGHT);
    scene_draw_world();
    constexpr bool INSIDE_ATMOSPHERE = true;
    measure("culling and gathering the buildings of a large city",
            [] { frbd_render_cities(INSIDE_ATMOSPHERE); });
    // Puts the player's ship over the middle of the city, at a height of 2,500.
    hwsh_player().object->position = scene_det_city_point(frbd_city_db.cities[0].base, 0, 0, 2'500);
    measure("testing a ship above the city for a collision with its buildings", cobd_det_ship_city_collision);
}

void benchmark_city_frames() {
    d3d_no_window = false;
    scene_start_game();
    constexpr int SOL = 0, EARTH = 3;
    scene_enter_ground(SOL, EARTH);
    // Looks straight down (90 degrees) from a height of one radius, with the sun straight above the ship.
    // fr_leave_fractal unloads the detailed ground, so that the planet is drawn as from space.
    scene_hold_ship({0, 0}, fr_planet->radius, 90);
    scene_set_sun({0, 0}, 90);
    fr_leave_fractal();
    measure("to compare: a frame that shows all of Earth", scene_finish_world);

    scene_enter_ground(HIP, BODY);
    scene_lay_out_cities();
    measure_view("a frame with a large city, from a distance of 8,000", "the same frame without the city",
                 8'000);
    measure_view("a frame with the city, from a distance of 4,000", "the same frame without the city", 4'000);
    scene_view_city(frbd_city_db.cities[0], 4'000, -30);  // the sun is 30 degrees below the horizon
    measure("a frame with the city by night, when its windows shine", scene_finish_world);
}
