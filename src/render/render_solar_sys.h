// render_solar_sys.h: draws the sky of a star system: nebula, distant stars, sun, planets and their rings.
#pragma once
#include "galaxy/star_system.h"

// ---- the background, which surrounds the camera and hides nothing
void rnsl_render_nebula();
// Draws the distant stars in this colour. `centre` is the position of the camera.
void rnsl_render_distant_stars(const MTT_vector& centre, uint32_t colour);

// Draws the sun with its corona and glow. `colour` (0x00RRGGBB) is the colour of corona and glow, which are
// drawn a little paler; the sun itself has its own texture. The light reaches at most `reach` sun radii from
// the centre, so that it doesn't fill small views.
void rnsl_render_sun(const PLT_planet& sun, uint32_t colour, float reach = 1e9f);

// ---- planets. Each is drawn at the position of `body.object`. By day, a player on the ground sees them
// through the sky: `sky` is its colour (0x00RRGGBB), and 0 in space.
void rnsl_set_planet_light();  // sets light, ambient light and material for planets, also on maps
// Clears the depth buffer, then draws the planet with its air and ring, as seen through a sky of this colour.
void rnsl_render_planet(const PLT_planet& body, uint32_t sky = 0);
// Draws only the planet's sphere, at its size times `scale`.
void rnsl_render_sphere(const PLT_planet& body, float scale, uint32_t sky = 0);
// Draws the planet's air: haze and clouds.
void rnsl_render_planet_atmos(const PLT_planet& body, uint32_t sky = 0);
// Draws the planet's ring as it appears from far away. `fade`: 0 invisible, 1 normal.
void rnsl_render_ring(const PLT_planet& body, float fade, uint32_t sky = 0);

// Draws the surroundings of a point into one of the six pictures for reflections
// (device/picture/env_mapping.h): background, surface and stations, but no ships. The angles are the
// direction in which the camera looks.
void rn_render_env_map(const MTT_vector& centre, int32_t x_angle, int32_t y_angle);
