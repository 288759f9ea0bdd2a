// input_fx.h: short forces that the player feels in the joystick: recoil, hits, explosions and collisions.
//
// These functions do nothing if the joystick can't push back, or if the player has switched the effect off.
#pragma once
#include <cstdint>

#include "base/maths.h"

enum IXT_effect : int32_t { IX_RAIL_GUN, IX_PLASMA, IX_EXPLOSION, IX_COLLISION, IX_HIT };

struct IXT_input_fx {
    int32_t in_use;     // 0: the slot is free
    int32_t effect;     // one of IX_*
    int32_t device_id;  // SDL's number for the effect
    uint32_t end_ms;    // when the effect ends, compared with main_frame_ms
};
constexpr int IX_SLOTS = 250;
extern IXT_input_fx ix_input_fx[IX_SLOTS];

void ix_create_ifx(int32_t effect);  // starts the recoil of a gun: IX_RAIL_GUN or IX_PLASMA
// Pushes the stick as if something hit the ship from this direction, which is relative to the ship's own
// axes. `effect` is IX_EXPLOSION, IX_COLLISION or IX_HIT. `magnitude` is -1 to 1; below 0, the push comes
// from the opposite direction. `length` is in seconds.
void ix_create_const_force_ifx(int32_t effect, const MTT_vector& direction, float magnitude, float length);
// Call this once a frame. Removes effects that have ended. If the player steers with the joystick, also
// restarts its lasting forces (force_feedback.h) when the joystick has stopped them.
void ix_check_fx_playing();
void ix_stop_all_input_fx();
