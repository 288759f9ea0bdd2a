// fractal_tools.h: aids for whoever works on the surface. Only tests call them.
#pragma once
#include "galaxy/star_system.h"
#include "surface/fractal_near.h"

struct RNT_view;

// Puts the player's ship above the body's vertex under the mouse, a hundredth nearer to the centre with each
// call, and builds the surface there at once. False when no vertex is there, or the body has no ground.
bool fr_land_at_site(PLT_planet& body, int mouse_x, int mouse_y, const RNT_view& view);

// ---- a small triangle above each near face of sea and shore
void frts_add_face_marker(const FRNRT_near_face& face);
int frts_create_face_markers();  // anew, for all near faces; returns how many
void frts_render_face_markers();
