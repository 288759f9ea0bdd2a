// sky.h: stars by their distance, those on the border of human space, and the sky as it looks from a star.
#pragma once
#include <cstdint>

#include "base/maths.h"

// ---- near stars. gl_near_index (galaxy_db.h) holds all stars, nearest first, from the star that the last
// jump led to.
void gl_sort_near_stars(int star);

extern int* gl_border_index;  // stars within 8 parsecs of the border, in no particular order
extern int gl_border_count;
void gl_create_border_stars();  // start-up

// ---- the sky: the brightest stars on a sphere of radius 1,000 around the viewer, in two models
constexpr int GL_BRIGHT_STARS = 1'164;  // triangles with a glow, in the colour of their class
constexpr int GL_FAINT_STARS = 3'492;   // points

struct GLT_bright_star {
    int star;          // index in gl_galaxy_db, -1 none
    MTT_vector point;  // on that sphere
};
extern GLT_bright_star* gl_bright_stars;              // GL_BRIGHT_STARS of them, brightest first
extern uint16_t gl_bright_sky_row, gl_faint_sky_row;  // Poly Table rows of the models

void gl_init_sky();                      // start-up: memory, and room for the models
void gl_create_distant_stars(int star);  // with the magnitudes as seen from there
