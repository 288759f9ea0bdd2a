// menagerie.h: for tests that make animals, without a window.
#pragma once
#include <gtest/gtest.h>

#include "device/picture/bmp.h"
#include "life/animals/animation.h"
#include "life/animals/render_animal.h"

struct Menagerie : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = true;
        mt_init_tables();
        in_create_poly_defs();
        bm_load_bmp_files();
        sdan_init();
    }
    static inline SDANT_animal_design design;
    // Makes animal `number` of a body at the star with this HIP number.
    static SDANT_animal& create(int hip, int body, int number) {
        sdan_create_planet_animal(hip, body, number, design);
        return design.animal;
    }
    // Makes an animal of this type; the seed decides everything else about it.
    static SDANT_animal& compose(int type, int seed = 1) {
        mt_seed_random(seed);
        sdan_compose_animal(design, type);
        return design.animal;
    }
    // Finds the animal's part of this type (SDAN_PART_FOOT…) in a region of its body, moves the part to where
    // the animal's present pose puts it, and returns it.
    static SDT_component& placed(SDANT_animal& animal, SDANT_region region, int type, int side = SDAN_RIGHT) {
        SDT_component* part =
            std::find_if(animal.parts, animal.parts + animal.part_count,
                         [=](const auto& p) { return p.type == type && p.joint == 2 * region + side; });
        if (part == animal.parts + animal.part_count) throw std::runtime_error("the animal has no such part");
        rnan_place_animal_comps(animal, *part);
        return *part;
    }
};
