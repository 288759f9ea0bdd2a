// steering.h: how the player steers the ship and turns the view in this frame, by mouse, joystick and keys.
//
// The steering inputs say how far the ship turns in this tick, in thousandths of a degree, and never exceed
// its turning rate. world/player_flight.h then turns the ship.
#pragma once
#include <cstdint>

extern int32_t ct_steer_horizontal;  // positive: to the right
extern int32_t ct_steer_vertical;    // positive: lifts the nose
// Rolls or yaws the ship: the control method that the player has chosen decides which. Positive:
// anticlockwise.
extern int32_t ct_steer_twist;
extern int32_t ct_key_turn;  // like ct_steer_twist, but from the keys; grows while a key is held

// Direction in which the player looks, in thousandths of a degree. When the player looks straight ahead,
// pitch and yaw are 0. Pitch is positive downwards, up to 80 degrees; yaw is positive to the right, up to 90
// degrees.
extern int32_t ct_look_pitch, ct_look_yaw;

extern int32_t ct_mouse_steer_off;  // 1 while the mouse doesn't steer, for example because a menu needs it
extern float ct_lever_thrust;  // change of speed by the joystick's lever in this tick, for the engine's sound

// When the player has braked the ship to a standstill, the throttle is blocked in the direction of braking.
// Otherwise the ship would immediately begin to fly in this direction. The block ends shortly after the
// player lets go of the key or the wheel.
extern int32_t ct_throttle_stop;  // direction that is blocked: -1 back, 1 ahead, 0 none
void ct_stop_throttle(int way);   // blocks the throttle in this direction, -1 or 1
// Returns false if the throttle is blocked in this direction (1 ahead, -1 back), otherwise true. Call this in
// each frame in which the player pushes the throttle.
bool ct_push_throttle(int way);
// Like ct_push_throttle, for a throttle key that the player holds. A key that has stopped the ship works
// again when the player has let go of it for a moment. If they press it again sooner, they must hold it for
// some frames. `pressed`: the key went down in this frame.
bool ct_push_throttle_by_key(int way, bool pressed);

// Called first in each frame: sets all steering inputs to 0 and reads the turn keys. Also stops the thrust if
// neither the player nor a manoeuvre uses the throttle.
void ct_start_steering();
// Called by the flight screen: sets the steering inputs from joystick or mouse, and turns the view by the
// joystick's hat or the mouse wheel.
void ct_read_steering();
// Moves the pointer to the middle and the view to straight ahead: when a game or a launch begins, when the
// player takes over the controls, and when the picture gets another size.
void ct_centre_steering();
