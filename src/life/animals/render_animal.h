// render_animal.h: lays an animal's parts along its joints, as it was last posed (animation.h), and draws
// them.
#pragma once
#include "life/animals/animal.h"

void rnan_init();  // start-up

// Writes the part's place and angles in the animal's frame.
void rnan_place_animal_comps(SDANT_animal& animal, SDT_component& part);
struct RNANT_extent {  // an upright cylinder
    float radius, top, bottom;
};
// What the animal stays within in that motion. Leaves it in the motion's last frame.
RNANT_extent rnan_det_animal_extent(SDANT_animal& animal, uint8_t motion);

// A herd: add each animal as it is posed, then draw them all, with one draw for each model. Detail is 0, the
// finest, to 3; small parts are left out of the coarse ones.
void rnan_add_animal(SDANT_animal& animal, const MTT_vector& position, int detail, int32_t x_angle,
                     int32_t y_angle, int32_t z_angle);
void rnan_render_added_animals();
// One alone.
void rnan_render_animal(SDANT_animal& animal, const MTT_vector& position, int detail, int32_t x_angle,
                        int32_t y_angle, int32_t z_angle);
