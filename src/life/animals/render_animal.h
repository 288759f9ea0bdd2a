// render_animal.h: places an animal's parts along its joints, in the pose that animation.h has set, and draws
// them.
#pragma once
#include "life/animals/animal.h"

void rnan_init();  // called at start-up

// Computes the part's position and angles from the current pose, relative to the animal's origin and axes,
// and stores them in the part.
void rnan_place_animal_comps(SDANT_animal& animal, SDT_component& part);
// An upright cylinder around the animal's origin. `top` and `bottom` are y coordinates.
struct RNANT_extent {
    float radius, top, bottom;
};
// Returns the smallest cylinder that contains the animal in every frame of this motion. The animal keeps the
// pose of the last frame.
RNANT_extent rnan_det_animal_extent(SDANT_animal& animal, uint8_t motion);

// To draw a herd, pose and add each animal, then call rnan_render_added_animals: it draws all parts that
// share a model in one go. `detail` is 0 (finest) to 3; the coarser levels leave out small parts.
void rnan_add_animal(SDANT_animal& animal, const MTT_vector& position, int detail, int32_t x_angle,
                     int32_t y_angle, int32_t z_angle);
void rnan_render_added_animals();
// Draws a single animal: the caller needn't call rnan_render_added_animals.
void rnan_render_animal(SDANT_animal& animal, const MTT_vector& position, int detail, int32_t x_angle,
                        int32_t y_angle, int32_t z_angle);
