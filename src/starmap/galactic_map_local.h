// galactic_map_local.h: shared by the map's drawing, its input and its start-up.
#pragma once
#include "base/maths.h"

extern MTT_vector gl_cam_pos;             // parsecs
extern int32_t gl_cam_pitch, gl_cam_yaw;  // thousandths of a degree
extern float gl_cam_dist;                 // of the circling camera from its star, parsecs
constexpr float GL_START_DISTANCE = 12;
int gl_det_circled_star();

// Whether the pointer lies on a window of the map, or of the editor in its mode.
bool gl_det_mouse_over_win();
// The nearest star that the pointer is on, by the last picture; -1 when it is on none, or on a window.
int gl_find_star_at_pointer();
float gl_det_fuel_range();  // parsecs that the player's ship can jump, 8 at most

// The discs that show how far the stars around one lie: a parsec each, the last one cut.
constexpr int GL_MAX_DISCS = 8;
int gl_det_discs(float radius, float radii[GL_MAX_DISCS]);

void gl_create_scan_display();  // start-up: the geometry and the list of visible stars
