// fractal_wave.h: waves that break on the shores of seas. They are switched off in the player's settings.
//
// All share one model of four strips, each of which rises, leans, breaks and collapses in its turn.
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "mesh/poly_def.h"

struct RNT_view;

constexpr int FRWV_MAX_WAVES = 1'000;

struct FRWVT_wave {
    MTT_vector position;  // from the planet's centre, along the world's axes
    int32_t x_angle, y_angle, z_angle;
};
extern FRWVT_wave* frwv_waves;  // of the surface that is shown
extern int frwv_wave_count;
extern INT_d3d_poly_def frwv_model;

void frwv_init();         // start-up: the pools
void frwv_reset_waves();  // the model begins anew, in the size for this planet
// Along the active mesh's shores, and shown at once. So deep under the water, only what has risen is seen.
void frwv_create_waves(float sunk);
void frwv_animate_waves();  // a step of the model

void rnwv_render_waves(bool secondary_view);  // after the water
// Draws one wave alone, to try the model out. Only tests call this.
void frwv_draw_wave(const RNT_view& view);
