// fractal_ring.h: the ring of a gas giant, as the asteroids that it consists of.
//
// Near a ring, its asteroids take the place of the ground. Begin here to read the folder ring/:
// ring_machine.cpp creates the asteroids, fragments.h breaks them, and ring_render.h draws them.
//
// The asteroids around the player are created again and again, as the player moves: the faces of the ring
// near the player are split five times, and each of the small faces gets two asteroids. Asteroids that
// existed before keep their damage, but their records move. So don't keep a pointer to an asteroid for longer
// than a frame: keep its identity.
#pragma once
#include <cstdint>
#include <span>

#include "surface/fractal.h"

// Number that names an asteroid within its ring. An asteroid gets the same number each time it is created
// again. No asteroid has the identity 0.
using FRRGT_identity = uint64_t;

// Materials in an asteroid: indices in FRRGT_asteroid::composition
enum { FRRG_GEMSTONES, FRRG_FERROUS, FRRG_STRATEGIC, FRRG_PRECIOUS, FRRG_MATERIALS };

struct FRRGT_asteroid {
    MTT_vector position;  // in the world
    int32_t x_angle, y_angle, z_angle;
    uint32_t history, path;  // two numbers that identify the asteroid (frrg_det_identity)
    // While a new set of asteroids is being created: the index that this asteroid has in the active set (the
    // asteroids that are shown), or -1 if the asteroid is new
    int32_t previous_slot;
    // Radius for collisions and hits. The asteroid's corners reach up to FRRG_HIGHEST_POINT times as far
    // (asteroid_models.h).
    float size;
    uint8_t type, variant;  // its shape: frrg_asteroid_db[type].large[variant]
    uint8_t in_range;       // 1 if near enough to be drawn in the main picture; at present nothing reads this
    uint8_t destroyed;
    uint16_t damage;
    uint16_t strength;                    // damage at which the asteroid bursts
    uint8_t composition[FRRG_MATERIALS];  // percentages of the materials
};
inline FRRGT_identity frrg_det_identity(const FRRGT_asteroid& asteroid) {
    return FRRGT_identity(asteroid.history) << 32 | asteroid.path;
}

constexpr int FRRG_MAX_ASTEROIDS = 98'000;
// The active set: the asteroids that are shown now, in the order of their FRRGT_identity. Destroyed asteroids
// stay in the set, but are neither drawn nor hit. Shots, missiles and ships can only hit asteroids that are
// also in frrg_near_asteroids: those near the viewer.
extern std::span<FRRGT_asteroid> frrg_act_asteroids;
extern MTT_vector frrg_ring_normal;  // direction at right angles to the ring, in the world, with length 1

void frrg_init();  // start-up

// ---- for any ring, whether it is loaded or not (fr_load_fractal loads a ring)
bool frrg_has_ring(const PLT_planet& body);
// Returns the distance of a point from the ring of a body. The ring is flat: the result is 0 only in its
// plane, between the inner and the outer edge.
double frrg_det_band_distance(const PLT_planet& body, const MTT_vector& point);

// ---- the asteroids near the viewer, for collisions, targeting and the scanner. The lists are empty while no
// ring is loaded.
struct FRRGT_near_asteroid {
    FRRGT_asteroid* asteroid;  // wasn't destroyed when frrg_list_asteroids listed it
    float distance;            // distance from the viewer, in world units
};
// Greatest distances of asteroids in the lists frrg_near_asteroids and frrg_scan_asteroids
constexpr float FRRG_NEAR_RANGE = 10'000, FRRG_SCAN_RANGE = 20'000;
constexpr float FRRG_NO_DISTANCE = 1e9;  // value of frrg_nearest_asteroid_dist while no ring is loaded
// All asteroids up to FRRG_NEAR_RANGE or FRRG_SCAN_RANGE away from the viewer, in the order of their
// FRRGT_identity. Destroyed ones aren't listed.
extern std::span<FRRGT_near_asteroid> frrg_near_asteroids, frrg_scan_asteroids;
extern float frrg_nearest_asteroid_dist;  // distance of the nearest asteroid, which may be a destroyed one
// Updates these two lists and frrg_nearest_asteroid_dist. If the player's target is an asteroid, finds it in
// the new list. Call this function once a frame.
void frrg_list_asteroids(const MTT_vector& viewer);

// ---- queries
// Returns the asteroid with this identity, or null if it doesn't exist or is destroyed.
FRRGT_asteroid* frrg_find_asteroid(FRRGT_identity identity);
// Returns the nearest asteroid that isn't destroyed, and writes its distance. If there is none, returns null
// and writes 0.
FRRGT_asteroid* frrg_find_nearest_asteroid(const MTT_vector& point, float* distance = nullptr);
// Returns the index of an asteroid in frrg_scan_asteroids, or -1 if it isn't there.
int frrg_find_scan_asteroid(const FRRGT_asteroid& asteroid);
