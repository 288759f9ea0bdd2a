// steering.h: what the player's hand does to the ship and to his view in this frame, from mouse, joystick and
// keys.
//
// The steering inputs are steps of a tick in thousandths of a degree, at most the ship's turning rate.
// world/player_flight.h turns them into turns of the ship.
#pragma once
#include <cstdint>

extern int32_t ct_steer_horizontal;  // positive: to the right
extern int32_t ct_steer_vertical;    // positive: lifts the nose
extern int32_t ct_steer_twist;       // positive: anticlockwise
extern int32_t ct_key_turn;          // the same from keys; grows while one is held

// Where the player looks, from straight ahead: positive down, to 80 degrees, and right, to 90 degrees.
extern int32_t ct_look_pitch, ct_look_yaw;

extern int32_t ct_mouse_steer_off;  // 1 in frames in which the mouse must not steer
extern float ct_lever_thrust;  // by how much the joystick's lever changes the speed, for the engine's sound

// When the throttle has brought the player's ship to a standstill it rests, so that he can stop there: but
// only the way that it went, and until he lets go of the key or the wheel.
extern int32_t ct_throttle_stop;  // -1 back, 1 ahead, 0 neither
void ct_stop_throttle(int way);
bool ct_push_throttle(int way);  // in each frame in which he does; false while it rests
// Like ct_push_throttle, for a key that is held; `pressed` tells whether it went down in this frame. Held
// anew, the key that stopped the ship ends the rest after a moment. Quick taps don't.
bool ct_push_throttle_by_key(int way, bool pressed);

void ct_start_steering();  // each frame, before the screen's handler: nothing turns, nothing accelerates
void ct_read_steering();   // flight screen: fills the inputs by the player's control method
// The pointer in the middle, the view ahead: a game, a launch or a take-off begins.
void ct_centre_steering();
