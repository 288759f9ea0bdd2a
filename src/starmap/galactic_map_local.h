// galactic_map_local.h: the camera of the galactic map, and what its drawing, input and start-up share.
#pragma once
#include "base/maths.h"

extern MTT_vector gl_cam_pos;             // parsecs
extern int32_t gl_cam_pitch, gl_cam_yaw;  // thousandths of a degree
extern float gl_cam_dist;                 // distance of the camera from the star that it circles, parsecs
constexpr float GL_START_DISTANCE = 12;   // gl_cam_dist when a star is chosen, parsecs
int gl_det_circled_star();

// While the system editor is open, only the editor's windows count, otherwise only the windows of the
// galactic map.
bool gl_det_mouse_over_win();
// Returns the nearest star under the mouse pointer in the last picture. Returns -1 also if a window is under
// the pointer.
int gl_find_star_at_pointer();
float gl_det_fuel_range();  // parsecs that the player's ship can jump with its fuel, at most 8

// Around a star the map draws discs with a radius of 1 parsec, 2 parsecs and so on, which show how far away
// other stars are. This function writes the radii of these discs into `radii`, and returns how many discs
// there are. The last disc ends at `radius`, which is rounded up to whole parsecs if it is less than 5.
constexpr int GL_MAX_DISCS = 8;
int gl_det_discs(float radius, float radii[GL_MAX_DISCS]);

// Start-up: allocates the list of visible stars, and computes the points of a circle, from which the discs
// around stars are drawn.
void gl_create_scan_display();
