// ring_render.h: the picture of the loaded ring. Its giant is drawn before, among the other bodies.
#pragma once
#include <span>

#include "surface/ring/fractal_ring.h"

void frrg_init_render();  // start-up

// Fragments, asteroids, the scene's objects, and over them the band, which fades as the asteroids come near.
void frrg_render_fractal_planet();
void frrg_render_env_map();  // for reflections: the same without the scene's objects

struct FRRGT_visible_asteroid {
    const FRRGT_asteroid* asteroid;
    float screen_radius;  // pixels
};
extern std::span<FRRGT_visible_asteroid> frrg_visible_asteroids;
void frrg_cull_asteroid();  // fills that, by the camera and rn_view
// Draws the visible asteroids as drawables, with the models of their types. At present nothing calls this.
void frrg_render_asteroid_objects();

float frrg_det_band_fade();  // 0 among the asteroids, 1 far from them
