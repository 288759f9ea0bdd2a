// fractal_tools.h: tools for developers who work on the surface. Only tests call them.
#pragma once
#include "galaxy/star_system.h"
#include "surface/fractal_near.h"

struct RNT_view;

// Moves the player's ship above the vertex of the body's model that is under the mouse, and builds the
// surface there immediately. Each call puts the ship one percent nearer to the body's centre. Returns false
// if there is no vertex under the mouse, or the body has no ground.
bool fr_land_at_site(PLT_planet& body, int mouse_x, int mouse_y, const RNT_view& view);

// ---- face markers: small red triangles above faces of sea and shore near the camera
void frts_add_face_marker(const FRNRT_near_face& face);  // does nothing for other kinds of ground
// Shows which faces near the camera are sea or shore: puts a small red triangle above each of them, and
// removes the old triangles. Returns the number of triangles.
int frts_create_face_markers();
void frts_render_face_markers();
