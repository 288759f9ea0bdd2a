// render_solar_sys.h: draws what a star system consists of: backdrop, stars, sun, planets.
#pragma once
#include "galaxy/star_system.h"

// Both stand around the camera and write no depth.
void rnsl_render_nebula();
void rnsl_render_distant_stars(const MTT_vector& centre, uint32_t colour);

// The sun's body and corona; only the corona takes the colour. Small views end its light so many sun radii
// from the middle.
void rnsl_render_sun(const PLT_planet& sun, uint32_t colour, float reach = 1e9f);
// Light, ambient colour and material for planets, on maps and in flight alike.
void rnsl_set_planet_light();
// These draw at the places of the body's drawables, behind a sky of that colour. The first clears the depth
// buffer, then draws ball, air and ring.
void rnsl_render_planet(const PLT_planet& body, uint32_t sky = 0);
void rnsl_render_sphere(const PLT_planet& body, float scale, uint32_t sky = 0);  // at so much of its size
void rnsl_render_planet_atmos(const PLT_planet& body, uint32_t sky = 0);
// As it is seen from afar, times `fade`.
void rnsl_render_ring(const PLT_planet& body, float fade, uint32_t sky = 0);

// A face of the cube of reflections (device/picture/env_mapping.h): all these, land and stations (scene.cpp).
void rn_render_env_map(const MTT_vector& centre, int32_t x_angle, int32_t y_angle);
