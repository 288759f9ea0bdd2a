// fragments.h: asteroids that burst, and the fragments that drift away from them.
#pragma once
#include "render/poly_object.h"
#include "surface/ring/fractal_ring.h"

enum FRRGT_fragment_mode : uint8_t { FRRG_DRIFTING, FRRG_EXPLODING };

struct FRRGT_fragment_group {
    RNT_poly_object* object;  // place, angles and heading; null: the record is free
    int32_t type, variant;    // its shape: frrg_asteroid_db[type].small[variant]
    float speed;              // units a tick
    int32_t strength;         // that is left
    uint8_t composition[FRRG_MATERIALS];
    FRRGT_fragment_mode mode;
    int16_t spin;  // about x, a tick
    float radius;
};
constexpr int FRRG_MAX_FRAGMENTS = 20;
extern FRRGT_fragment_group frrg_fragments[FRRG_MAX_FRAGMENTS];

inline bool frrg_is_drifting(const FRRGT_fragment_group& fragment) {  // only those can be hit
    return fragment.object && fragment.mode == FRRG_DRIFTING;
}

// It bursts, once: into debris with its ore, and two to four fragments as far as there is room for them.
void frrg_destroy_asteroid(FRRGT_asteroid& asteroid);
void frrg_damage_asteroid(FRRGT_asteroid& asteroid, int32_t damage);  // that, when it reaches its strength
// Whether that was too much for it: then it explodes in its next tick.
bool frrg_damage_fragment(FRRGT_fragment_group& fragment, int32_t damage);

// Where a shot along that unit vector shows that it has hit there: on the rock's surface.
MTT_vector frrg_det_surface_point(const FRRGT_asteroid& asteroid, const MTT_vector& hit,
                                  const MTT_vector& direction);
MTT_vector frrg_det_surface_point(const FRRGT_fragment_group& fragment, const MTT_vector& hit,
                                  const MTT_vector& direction);

void frrg_update_fragments();  // a tick of all
void frrg_free_fragments();
