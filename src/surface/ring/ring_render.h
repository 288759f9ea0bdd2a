// ring_render.h: draws the loaded ring. Its planet is drawn before, together with the other bodies.
#pragma once
#include <span>

#include "surface/ring/fractal_ring.h"

void frrg_init_render();  // start-up

// Draws fragments, asteroids, all other objects of the scene, and the band: a flat picture of the whole ring,
// which fades when the camera comes near the asteroids.
void frrg_render_fractal_planet();
void frrg_render_env_map();  // for reflections: draws only the asteroids, their fragments and the flat ring

struct FRRGT_visible_asteroid {
    const FRRGT_asteroid* asteroid;
    float screen_radius;  // pixels
};
extern std::span<FRRGT_visible_asteroid> frrg_visible_asteroids;
void frrg_cull_asteroid();  // updates frrg_visible_asteroids for the present camera and rn_view
// Draws each visible asteroid with the model of its type (FRRGT_asteroid_type::model). At present nothing
// calls this function.
void frrg_render_asteroid_objects();

// Returns how opaque the band (a flat picture of the whole ring) is drawn: 0 among the asteroids, 1 far from
// them.
float frrg_det_band_fade();
