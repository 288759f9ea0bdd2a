// fractal_wave.h: waves that break on the shores of seas. At present only tests show them: the game switches
// the setting op_user_options.waves off whenever it reads the settings.
//
// There is only one moving model, which is drawn at the position of every wave. It consists of four strips of
// water, which follow each other. Each strip rises, leans forward, breaks, collapses and begins again.
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "mesh/poly_def.h"

struct RNT_view;

constexpr int FRWV_MAX_WAVES = 1'000;

struct FRWVT_wave {
    MTT_vector position;  // relative to the planet's centre, along the world's axes
    int32_t x_angle, y_angle, z_angle;
};
extern FRWVT_wave* frwv_waves;  // the waves of the surface that is shown
extern int frwv_wave_count;
extern INT_d3d_poly_def frwv_model;  // the model that all waves share

void frwv_init();         // start-up: allocates memory for the waves and their model
void frwv_reset_waves();  // builds the waves' model again, in the right size for the loaded planet
// Replaces the waves by new ones along the shores of the ground that has just been built. The model of the
// waves lies `sunk` world units deep in the water, so that only its crests show.
void frwv_create_waves(float sunk);
void frwv_animate_waves();  // moves the model by one frame

// Call this after the water has been drawn. `secondary_view` is true for additional views in the same frame:
// the waves don't move on in them.
void rnwv_render_waves(bool secondary_view);
// Draws a single wave in this view, for trying out the model. Only tests call this.
void frwv_draw_wave(const RNT_view& view);
