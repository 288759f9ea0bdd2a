// render_city.h: draws the settlements of the loaded surface, after finding out which of them and which of
// their buildings the camera sees.
#pragma once

void frbd_init();  // called at start-up: allocates the list of visible buildings, and a model for ponds

// Draws all settlements that are in view, in the light and fog that the surface has set. In the main view,
// this also moves the trains and the turning rings of towers, and marks settlements near the camera as
// visited in the player's contracts. `inside_atmosphere` says whether the camera is so low that ponds can be
// seen.
void frbd_render_cities(bool inside_atmosphere);

// These two functions draw the landing bases alone, for the surroundings that are mirrored in the hulls of
// ships. Call frbd_cull_city_bases first: it finds out which landing bases are in view.
void frbd_cull_city_bases();
void frbd_render_city_bases();
