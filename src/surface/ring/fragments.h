// fragments.h: asteroids that burst, and the fragments that drift away from them.
#pragma once
#include "render/poly_object.h"
#include "surface/ring/fractal_ring.h"

enum FRRGT_fragment_mode : uint8_t { FRRG_DRIFTING, FRRG_EXPLODING };

struct FRRGT_fragment_group {  // in spite of its name, a single fragment
    RNT_poly_object* object;   // its drawable, with position, angles and heading; null if the record is free
    int32_t type, variant;     // its shape: frrg_asteroid_db[type].small[variant]
    float speed;               // world units per tick
    int32_t strength;          // damage that the fragment can still take; below 0 it explodes
    uint8_t composition[FRRG_MATERIALS];  // percentages of the materials
    FRRGT_fragment_mode mode;
    int16_t spin;  // turn about its x axis per tick, in thousandths of a degree
    float radius;
};
constexpr int FRRG_MAX_FRAGMENTS = 20;
extern FRRGT_fragment_group frrg_fragments[FRRG_MAX_FRAGMENTS];

// Returns whether the fragment exists and can be hit.
inline bool frrg_is_drifting(const FRRGT_fragment_group& fragment) {
    return fragment.object && fragment.mode == FRRG_DRIFTING;
}

// Makes an asteroid burst into debris with its materials and two to four fragments, or fewer if the pool is
// full. Does nothing if the asteroid has burst before.
void frrg_destroy_asteroid(FRRGT_asteroid& asteroid);
// Adds damage to an asteroid. If all its damage together reaches its strength, the asteroid bursts.
void frrg_damage_asteroid(FRRGT_asteroid& asteroid, int32_t damage);
// Damages a fragment. Returns true if this is more than the fragment can take: then it explodes in the next
// tick.
bool frrg_damage_fragment(FRRGT_fragment_group& fragment, int32_t damage);

// These two functions return where on the drawn rock to show a hit. `hit` is where the shot met the rock's
// collision sphere, `direction` the shot's direction, with length 1.
MTT_vector frrg_det_surface_point(const FRRGT_asteroid& asteroid, const MTT_vector& hit,
                                  const MTT_vector& direction);
MTT_vector frrg_det_surface_point(const FRRGT_fragment_group& fragment, const MTT_vector& hit,
                                  const MTT_vector& direction);

void frrg_update_fragments();  // moves all fragments by one tick
void frrg_free_fragments();
