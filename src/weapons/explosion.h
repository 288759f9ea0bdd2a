// explosion.h: a burst of sparks, particles and tumbling fragments, with its sound.
//
// Fragments are drawables of type RN_FRAGMENT, whose heading is their velocity; nothing collides with them.
// Full pools make an explosion smaller, and nothing is logged.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWSHT_ship;
struct SDSHT_ship_comp;

enum HWEXT_fragment_kind {
    HWEX_NO_FRAGMENTS,
    HWEX_SMOOTH_SHARDS,
    HWEX_ROUGH_SHARDS,  // of ships
    HWEX_SPLINTERS,     // of trees
    HWEX_FRAGMENT_KINDS
};

enum : bool { HWEX_SILENT = false, HWEX_WITH_SOUND = true };
// It drifts along the direction at that speed. The texture is the fragments', a slot in bm_textures; with 0
// there are none. One that sounds is also felt in the joystick, when the player is near.
void hwex_create_explosion(const MTT_vector& position, const MTT_vector& direction, float size, float speed,
                           uint16_t texture, HWEXT_fragment_kind kind, bool sound);
// The component, which stands at that place in the world, flies off in an explosion of its size.
void hwex_explode_component(HWSHT_ship& ship, const MTT_vector& position, const SDSHT_ship_comp& comp);

// Flies off in any direction, on top of that velocity. 0, or 1 when there is no room.
int hwex_create_spark(const MTT_vector& position, const MTT_vector& velocity);

// ---- fragments
constexpr int HWEX_FRAGMENT_DRAWABLES = 1'900;  // they take only these; new ships need the rest
// Launches a model, a row of the Poly Table, along the direction, with a spread that grows with the size. A
// texture of 0 is the model's own. 0, or 1 when there is no room.
int hwex_create_fragment(const MTT_vector& position, float size, float scale, const MTT_vector& direction,
                         uint16_t model, uint16_t texture = 0);
void hwex_move_debris();  // a tick of all fragments
void hwex_clear_fragments();
int hwex_count_fragments();
