// system_preview.h: the star system that a window of the galactic map or the system editor shows, called the
// preview. Its bodies are in gl_planets. This file builds their models and textures, and draws them.
//
// A preview exists until the next one is loaded. The new preview gets the same texture slots and the same
// rows in the Poly Table.
#pragma once
#include <cstdint>

#include "starmap/body_view.h"

struct TXT_template;

extern int gl_sel_body;  // number of the chosen body, which gl_draw_preview_body draws enlarged

// Start-up, after the models of the planets' spheres have been made: makes gl_ball_model and gl_ball_air.
void gl_create_map_models();
// Models of a smooth ball and of the air around it, with which small pictures of solid bodies are drawn. Both
// are rows in the Poly Table.
extern uint16_t gl_ball_model, gl_ball_air;

void gl_load_preview(int star);  // makes the system of this star, and sets gl_sel_body to its sun
void gl_build_preview_models();  // builds all models again, after the records in gl_planets have changed
// Shows this body enlarged: paints a larger texture and, if the body is solid, builds its mountains.
void gl_choose_preview_body(int body);
// For the system editor, while the player chooses the nebula of the system: shows a smooth ball with the
// nebula's texture in place of the chosen body, until gl_choose_preview_body is called again. `seed` is the
// random seed of the texture.
void gl_show_preview_nebula(const TXT_template& nebula, int32_t seed);

// ---- drawing. A pane of a window calls these functions; x and y are the pane's corner on the screen.
// Draws all bodies in a row. Returns the body under the mouse pointer, or -1.
int gl_draw_preview_strip(int x, int y);
// Draws the chosen body, gl_sel_body, enlarged. On the pages of plants and animals the chosen plant or animal
// stands in front of the body. The body turns a little in each call. If `held_angle` isn't null, the body
// stands still at this angle.
void gl_draw_preview_body(int x, int y, GLT_page page, const int32_t* held_angle = nullptr);
