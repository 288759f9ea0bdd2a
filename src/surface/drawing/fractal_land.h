// fractal_land.h: draws land, water and sky. fractal_render.cpp calls these functions in the right order.
#pragma once

// Draws the land. `under_water` says whether water will be drawn over it; otherwise the land has the sea's
// colours.
void frrn_draw_d3d_fractal_poly(bool under_water);
// Draws the water, in the groups that frrn_draw_d3d_fractal_poly has found in view.
void frrn_draw_d3d_fractal_w_poly();
// Draws the sky as seen from within the air, wherever nothing nearer has been drawn.
void frrn_draw_sky();

// Returns how opaque water is drawn from the present height: 0 not at all, 1 fully.
float frrn_det_water_strength();
