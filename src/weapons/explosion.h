// explosion.h: explosions: bursts of sparks, particles and tumbling fragments, with their sound.
//
// A fragment is a drawable of type RN_FRAGMENT, whose `heading` is its velocity. Nothing collides with
// fragments. If the pool of sparks, particles or drawables is full, an explosion has fewer of them, and
// nothing is logged.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWSHT_ship;
struct SDSHT_ship_comp;

enum HWEXT_fragment_kind {
    HWEX_NO_FRAGMENTS,
    HWEX_SMOOTH_SHARDS,  // only tests use them
    HWEX_ROUGH_SHARDS,   // pieces of ships
    HWEX_SPLINTERS,      // pieces of trees
    HWEX_FRAGMENT_KINDS
};

constexpr uint16_t HWEX_NO_TEXTURE = 0;  // for explosions without fragments
enum : bool { HWEX_SILENT = false, HWEX_WITH_SOUND = true };
// Creates an explosion that drifts in this direction, a unit vector, at `speed` units a tick. `size` is the
// radius of what explodes. `texture` is the texture slot of the fragments.
// `sound`: the explosion can be heard, and the player's joystick feels it if the player is near.
void hwex_create_explosion(const MTT_vector& position, const MTT_vector& direction, float size, float speed,
                           uint16_t texture, HWEXT_fragment_kind kind, bool sound);
// Creates an explosion of the component's size, and a fragment that looks like the component and flies off.
// `position` is the position of the component in the world.
void hwex_explode_component(HWSHT_ship& ship, const MTT_vector& position, const SDSHT_ship_comp& comp);

// Creates a spark that flies off in a random direction, and also drifts. `velocity` is the drift in multiples
// of the spark's own speed. Returns 0, or 1 if the pool of sparks is full.
int hwex_create_spark(const MTT_vector& position, const MTT_vector& velocity);

// Fragments lie in the pool of drawables, together with ships and other objects. They may only use this many
// records, from the start of the pool. The rest stays free for new ships.
constexpr int HWEX_FRAGMENT_DRAWABLES = 1'900;
// Creates a fragment that flies off. Its velocity is the sum of `direction` and a random vector, which is
// longer for a larger `size`.
//   scale: factor for the size of the model
//   model: row of the Poly Table      texture: texture slot, 0 for the model's own texture
// Returns 0, or 1 if there is no free drawable.
int hwex_create_fragment(const MTT_vector& position, float size, float scale, const MTT_vector& direction,
                         uint16_t model, uint16_t texture = 0);
void hwex_move_debris();  // in spite of its name, moves all fragments by one tick, and no debris
void hwex_clear_fragments();
int hwex_count_fragments();  // only tests and tools call this
