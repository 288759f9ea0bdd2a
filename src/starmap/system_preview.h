// system_preview.h: the star system that the galactic map shows: gl_planets with its models and pictures.
//
// It lasts until the next one is loaded, which takes over its models' rows and the slots of its pictures.
#pragma once
#include <cstdint>

#include "starmap/body_view.h"

struct TXT_template;

extern int gl_sel_body;  // the one shown large, 0 the sun

void gl_create_map_models();  // start-up, after the spheres of planets
// Poly Table rows of what solid bodies look like where they are too small for their own models.
extern uint16_t gl_ball_model, gl_ball_air;

void gl_load_preview(int star);         // makes the system
void gl_build_preview_models();         // anew, from the records as they are
void gl_choose_preview_body(int body);  // paints that one large and builds its ground
// A plain ball with that picture stands in for the chosen body, until one is chosen again.
void gl_show_preview_template(const TXT_template& picture, int32_t seed);

// ---- drawing into a pane, from that corner on
int gl_draw_preview_strip(int x, int y);  // all bodies in a row; returns the one under the pointer, -1 none
// The chosen one, turning unless it is held at an angle; or what that page shows in front of it.
void gl_draw_preview_body(int x, int y, GLT_page page, const int32_t* held_angle = nullptr);
