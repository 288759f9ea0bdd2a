// system_preview.h: the star system that the galactic map shows: gl_planets with its models and pictures.
//
// It lasts until the next one is loaded, which takes over its models' rows and its texture slots, 99 and 153
// to 183.
#pragma once
#include <cstdint>

#include "starmap/body_view.h"

extern int gl_sel_body;  // the one shown large, 0 the sun

void gl_create_map_models();  // start-up, after the spheres of planets
// Poly Table rows of what solid bodies look like where they are too small for their own models.
extern uint16_t gl_ball_model, gl_ball_air;

void gl_load_preview(int star);         // makes the system
void gl_choose_preview_body(int body);  // paints that one large and builds its ground

// Draw into a pane, from that corner on: all bodies in a row, and the chosen one turning.
int gl_draw_preview_strip(int x, int y);                 // returns the one under the pointer, -1 none
void gl_draw_preview_body(int x, int y, GLT_page page);  // or what that page shows in front of it
