// fractal_land.h: draws land, water and sky of the loaded planet. fractal_render.cpp calls these functions in
// the right order.
#pragma once

// Draws the land. `under_water` says whether water will be drawn over it. If not, the sea floor is drawn in
// the colours of the sea.
void frrn_draw_d3d_fractal_poly(bool under_water);
// Draws water and lava. Call frrn_draw_d3d_fractal_poly first: it finds out which parts of the surface are in
// view.
void frrn_draw_d3d_fractal_w_poly();
// Draws the sky as seen from within the air, wherever nothing nearer has been drawn.
void frrn_draw_sky();

// Returns how opaque water is drawn: 0 if the camera is above the air, rising to 1 at about half the height
// of the air. From higher up, only the planet's texture shows the sea.
float frrn_det_water_strength();
