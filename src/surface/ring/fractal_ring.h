// fractal_ring.h: the ring of a gas giant, as the asteroids that it is made of.
//
// ring/ takes the place of the ground while the player is near a ring. Begin here; ring_machine.cpp makes the
// asteroids, fragments.h breaks them, ring_render.h shows them.
//
// Cycle after cycle the faces of the ring near the player are split five times, and each of the small faces
// gets two asteroids. Those that were there before keep their damage, but they move to other records: hold a
// pointer within a frame, and an identity for longer.
#pragma once
#include <cstdint>
#include <span>

#include "surface/fractal.h"

using FRRGT_identity = uint64_t;  // of an asteroid within its ring; none has 0

enum { FRRG_GEMSTONES, FRRG_FERROUS, FRRG_STRATEGIC, FRRG_PRECIOUS, FRRG_MATERIALS };

struct FRRGT_asteroid {
    MTT_vector position;  // in the world
    int32_t x_angle, y_angle, z_angle;
    uint32_t history, path;  // the lineage of its face, the path x 4 + its variant
    int32_t previous_slot;   // of one that is being made: its record in the active set, -1 none
    float size;              // radius
    uint8_t type, variant;   // its shape: frrg_asteroid_db[type].large[variant]
    uint8_t in_range;        // 1: within the cube that the flight view drew last
    uint8_t destroyed;
    uint16_t damage, strength;
    uint8_t composition[FRRG_MATERIALS];  // per cent
};
inline FRRGT_identity frrg_det_identity(const FRRGT_asteroid& asteroid) {
    return FRRGT_identity(asteroid.history) << 32 | asteroid.path;
}

constexpr int FRRG_MAX_ASTEROIDS = 98'000;
extern std::span<FRRGT_asteroid> frrg_act_asteroids;  // the active set, by rising identity
extern MTT_vector frrg_ring_normal;                   // the ring's up, in the world

void frrg_init();  // start-up

// ---- rings, loaded or not. fr_load_fractal loads one.
bool frrg_has_ring(const PLT_planet& body);
double frrg_det_band_distance(const PLT_planet& body, const MTT_vector& point);  // 0 within the band

// ---- what is near. Shots, ships and screens look at these lists only; all are empty without a ring.
struct FRRGT_near_asteroid {
    FRRGT_asteroid* asteroid;  // intact when it was listed
    float distance;            // from the viewer
};
constexpr float FRRG_NEAR_RANGE = 10'000, FRRG_SCAN_RANGE = 20'000, FRRG_NO_DISTANCE = 1e9;
extern std::span<FRRGT_near_asteroid> frrg_near_asteroids, frrg_scan_asteroids;  // by rising identity
extern float frrg_nearest_asteroid_dist;                                         // destroyed ones count too
void frrg_list_asteroids(const MTT_vector& viewer);                              // once a frame

// ---- questions. Without a ring the answer is null, or -1.
FRRGT_asteroid* frrg_find_asteroid(FRRGT_identity identity);  // null also when it is destroyed
FRRGT_asteroid* frrg_find_nearest_asteroid(const MTT_vector& point, float* distance = nullptr);  // intact
int frrg_find_scan_asteroid(const FRRGT_asteroid& asteroid);  // its place in frrg_scan_asteroids
