// Making, placing, moving and drawing the animals of Earth's grassland.
#include <cstdio>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "life/animals/herds.h"
#include "scenes/game.h"
#include "scenes/herds.h"
#include "surface/fractal.h"

static void step_to(FRT_phase phase) {
    do frsd_cull_sd_fractal_poly_faces();
    while (fr_fractal_state != phase);
}

void benchmark_animals() {
    d3d_no_window = false;
    scene_start_game();
    const PLT_planet& earth = *scene_enter_ground(0, 3);
    static SDANT_animal_design design;
    measure("the design of an insect, which has most parts",
            [] { sdan_compose_animal(design, SDAN_INSECT); });

    scene_view_ground(SCENE_GRASSLAND, earth.radius, 90, 60);
    measure("for scale: a frame of Earth from two radii", scene_finish_world);

    scene_view_herds(SCENE_GRASSLAND, 200);
    printf("%14s%d animals, %d awake, %d in sight\n", "", fran_active.count, fran_counts.awake,
           fran_counts.visible);
    measure("a frame from 200 above them", scene_finish_world);
    const FRANT_herd all = fran_active;
    fran_active.count = 0;
    measure("the same without them", scene_finish_world);
    fran_active = all;
    measure("they are culled and move", [] {
        fran_cull_animal();
        fran_move_animals();
    });

    step_to(FR_PHASE_ANIMALS);
    measure(
        "all steps that place those of a cycle",
        [] {
            while (!fran_create_animals()) {
            }
        },
        fran_begin_cycle);
    measure("the merge", fran_create_act_animals, [] {
        fran_begin_cycle();
        while (!fran_create_animals()) {
        }
    });
    in_shut_down();
}
