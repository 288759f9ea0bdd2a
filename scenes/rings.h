// rings.h: keeps the player's ship at a place in the ring of asteroids around a gas giant. The game must have
// been started (game.h).
#pragma once
#include "surface/ring/fractal_ring.h"

struct Ring_place {
    double across;     // 0 is the inner edge of the ring, 1 the outer edge
    double longitude;  // degrees around the planet
    double height;     // above the ring's plane
};

// Jumps to the body, removes all other ships, and holds the player's ship at this place until the asteroids
// are shown. Returns null if there is no such body, if it has no ring, or if the place is outside the ring.
PLT_planet* scene_enter_ring(int hip, int body, const Ring_place& place);

// Puts the ship at rest at this place, looking along the ring and `pitch` degrees down, with the planet at
// the edge of the picture. The camera looks out of the ship.
void scene_hold_in_ring(const PLT_planet& body, const Ring_place& place, double pitch = 0);
void scene_set_sun_behind();  // puts the sun behind the camera, a little above it and to its side
// Holds the ship at this place and runs frames until the game shows the asteroids around the ship, or until
// it has unloaded the ring because the place is outside.
void scene_stay_in_ring(const PLT_planet& body, const Ring_place& place);
// Moves the ship along the ring by this angle, in steps of half a degree. After each step, waits until the
// game shows the asteroids around the ship. A negative angle moves the ship backwards. Updates `place`.
void scene_walk_ring(const PLT_planet& body, Ring_place& place, double degrees);

// Puts the ship at rest above the ring's plane, at this distance from the asteroid's centre and looking at
// it.
void scene_face_asteroid(const FRRGT_asteroid& asteroid, double distance);
