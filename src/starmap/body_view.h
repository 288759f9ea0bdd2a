// body_view.h: bodies of a star system as small models inside windows, for both maps and the system editor.
#pragma once
#include "starmap/star_system.h"

// For a view port that was just set: the camera at the origin, light and material for bodies, the sun there.
void gl_prepare_body_view(const MTT_vector& sun);

// Draws a body with the models that its drawables name, wherever those stand: turned by the angles, and so
// far away that the view is `room` times as high as the body with its rings. Returns that distance.
float gl_draw_body_alone(PLT_planet& body, uint32_t sun_colour, double room, int32_t y_angle,
                         int32_t z_angle);

// The sun, the planets in a row beside it, and the moons of each below it, from that corner of a pane on. A
// ball radius tells that all solid bodies have models of that size, not their own. Returns the body under the
// pointer, -1 none.
int gl_draw_body_strip(PLT_planet* bodies, int count, uint32_t sun_colour, const MTT_vector& sun, int x,
                       int y, float ball_radius = 0);
