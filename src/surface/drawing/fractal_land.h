// fractal_land.h: the passes of land, water and sky. fractal_render.cpp calls them in their order.
#pragma once

// The land. Where no water follows, its picture shows the sea.
void frrn_draw_d3d_fractal_poly(bool under_water);
void frrn_draw_d3d_fractal_w_poly();  // the water of the groups that the land's pass has found in sight
void frrn_draw_sky();                 // from within the air, wherever nothing has written its depth

float frrn_det_water_strength();  // how much of it shows from where the viewer is, 0 to 1
