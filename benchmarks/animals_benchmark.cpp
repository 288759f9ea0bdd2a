// animals_benchmark.cpp: creating, placing, moving and drawing the animals on Earth's grassland.
#include <cstdio>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "life/animals/herds.h"
#include "scenes/game.h"
#include "scenes/herds.h"
#include "surface/fractal.h"

// frsd_cull_sd_fractal_poly_faces does the next step of building the ground around the player's ship.
static void run_builder_until(FRT_phase phase) {
    do frsd_cull_sd_fractal_poly_faces();
    while (fr_fractal_state != phase);
}

void benchmark_animals() {
    constexpr int SOL = 0, EARTH = 3;
    d3d_no_window = false;
    scene_start_game();
    const PLT_planet& earth = *scene_enter_ground(SOL, EARTH);
    static SDANT_animal_design design;
    measure("the design of an insect, which has most parts",
            [] { sdan_compose_animal(design, SDAN_INSECT); });

    // Looks straight down (90 degrees), with the sun 60 degrees above the horizon.
    scene_view_ground(SCENE_GRASSLAND, earth.radius, 90, 60);
    measure("to compare: a frame that shows all of Earth", scene_finish_world);

    scene_view_herds(SCENE_GRASSLAND, 200);  // from 200 units above the ground
    printf("%14s%d animals, %d awake, %d in sight\n", "", fran_active.count, fran_counts.awake,
           fran_counts.visible);
    measure("a frame with these animals", scene_finish_world);
    const FRANT_herd all = fran_active;
    fran_active.count = 0;
    measure("the same frame without animals", scene_finish_world);
    fran_active = all;
    measure("finding the visible animals, and moving all", [] {
        fran_cull_animal();
        fran_move_animals();
    });

    // Each time the game builds the ground around the ship (a cycle), it also places the animals again, over
    // many frames: fran_create_animals places some of them, and returns true when all are placed.
    run_builder_until(FR_PHASE_ANIMALS);
    measure("placing all animals of a cycle",
            [] {
                while (!fran_create_animals()) {
                }
            },
            {.before_each_run = fran_begin_cycle});
    const auto place_all_animals = [] {
        fran_begin_cycle();
        while (!fran_create_animals()) {
        }
    };
    measure("merging the placed animals with those already there", fran_create_act_animals,
            {.before_each_run = place_all_animals});
    in_shut_down();
}
