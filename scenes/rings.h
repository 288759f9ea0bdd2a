// rings.h: the player's ship in the ring of a gas giant. The game must have been started (game.h).
#pragma once
#include "surface/ring/fractal_ring.h"

struct Ring_place {
    double across;     // 0 the inner edge, 1 the outer one
    double longitude;  // degrees, in the body's own frame
    double height;     // above the ring's plane
};

// Jumps to the body, with the player alone in its system, and holds him there until the ring's asteroids are
// shown. Null when there is no such body, it has no ring, or the place is out of the ring's range.
PLT_planet* scene_enter_ring(int hip, int body, const Ring_place& place);

// The ship stands still there and looks along the band, so many degrees down. The camera is his.
void scene_hold_in_ring(const PLT_planet& body, const Ring_place& place, double pitch = 0);
void scene_set_sun_behind();  // the camera, a little above it and to its side
// Real frames, in which the ship is held there, until a cycle that begins there is shown.
void scene_stay_in_ring(const PLT_planet& body, const Ring_place& place);
// The same at each half degree of the way, which may be backwards. The place moves along.
void scene_walk_ring(const PLT_planet& body, Ring_place& place, double degrees);

// He stands still above the ring's plane, so far from the asteroid's centre, and looks at it.
void scene_face_asteroid(const FRRGT_asteroid& asteroid, double distance);
