// input_fx.h: forces that a joystick has for a moment: recoil, hits, blasts and collisions. 250 slots.
//
// Without a force-feedback joystick, and for effects that the player has switched off, nothing happens.
#pragma once
#include <cstdint>

#include "base/maths.h"

enum IXT_effect : int32_t { IX_RAIL_GUN, IX_PLASMA, IX_EXPLOSION, IX_COLLISION, IX_HIT };

struct IXT_input_fx {
    int32_t in_use;
    int32_t effect;     // one of IX_*
    int32_t device_id;  // number that the joystick gave it
    uint32_t end_ms;    // on the frame clock
};
constexpr int IX_SLOTS = 250;
extern IXT_input_fx ix_input_fx[IX_SLOTS];

void ix_create_ifx(int32_t effect);  // recoil: IX_RAIL_GUN or IX_PLASMA
// A push from a direction, given in the ship's own frame; magnitude -1 to 1, length in seconds.
void ix_create_const_force_ifx(int32_t effect, const MTT_vector& direction, float magnitude, float length);
// Once a frame: frees slots that have ended, and starts spring and friction anew when the joystick has lost
// them.
void ix_check_fx_playing();
void ix_stop_all_input_fx();
