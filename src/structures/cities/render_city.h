// render_city.h: which settlements and buildings the camera sees, and their picture.
#pragma once

void frbd_init();  // start-up

// All of them, in the light and fog that the surface has set. Only the main view moves trains and turning
// parts, and tells contracts of visits.
void frbd_render_cities(bool inside_atmosphere);

// The landing bases alone, for the surroundings that ships mirror.
void frbd_cull_city_bases();
void frbd_render_city_bases();
