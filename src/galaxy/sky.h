// sky.h: lists of stars by distance, the stars on the border of human space, and the night sky around a star.
#pragma once
#include <cstdint>

#include "base/maths.h"

// ---- near stars
// Sorts gl_near_index (galaxy_db.h) by distance from this star, nearest first. Also stores these distances in
// the stars' `parallax`. Every jump calls this.
void gl_sort_near_stars(int star);

// The stars within 8 parsecs of the border of human space, as indexes in gl_galaxy_db. Don't change their
// order: contracts choose a star by its position in this list.
extern int* gl_border_index;
extern int gl_border_count;
void gl_create_border_stars();  // called at start-up

// ---- the sky: the stars that look brightest from the current system. They are drawn as two models, on a
// sphere with a radius of 1,000 around the camera.
constexpr int GL_BRIGHT_STARS = 1'164;  // stars drawn as triangles with a glow, in the colour of their class
constexpr int GL_FAINT_STARS = 3'492;   // stars drawn as points

struct GLT_bright_star {
    int star;          // index in gl_galaxy_db, -1 for an unused record
    MTT_vector point;  // where the star is drawn, on a sphere around the camera
};
extern GLT_bright_star* gl_bright_stars;              // array of GL_BRIGHT_STARS records, brightest first
extern uint16_t gl_bright_sky_row, gl_faint_sky_row;  // rows of the two models in the table of all models

// Start-up: allocates the lists of stars, and reserves a model for the bright stars and one for the faint
// stars. If there is no room for a model, its stars aren't drawn.
void gl_init_sky();
// Builds the sky as it looks from this star: fills a model with the bright stars and a model with the faint
// stars. Also sets `app_mag` of all stars to their magnitude as seen from this star, and sorts
// gl_galactic_index by this magnitude.
void gl_create_distant_stars(int star);
