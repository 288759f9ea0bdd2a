// steering.h: what the player's hand does to the ship and to his view in this frame, from mouse, joystick and
// keys.
//
// The readers fill the three steering inputs; screens/player_flight.h turns them into a turn of the ship.
// Inputs are steps of a tick in thousandths of a degree.
#pragma once
#include <cstdint>

extern int32_t ct_steer_horizontal;  // positive: to the right
extern int32_t ct_steer_vertical;    // positive: lifts the nose
extern int32_t ct_steer_twist;       // positive: anticlockwise
extern int32_t ct_key_turn;          // the same from keys; grows while one is held

// Where the player looks, from straight ahead: positive down, to 80 degrees, and right, to 90 degrees.
extern int32_t ct_look_pitch, ct_look_yaw;

extern int32_t ct_mouse_steer_off;  // 1 in frames in which the mouse must not steer
// Set to 1 when the player's speed comes to 0: the throttle rests for some frames, so that he can stop there.
extern int32_t ct_throttle_stop;

// The steering pointer: follows the mouse, from the middle of the picture. `drag` is the movement that method
// OP_MOUSE_SCROLLING still lets out.
struct CTT_steer_pointer {
    int32_t x, y;
    int32_t drag_x, drag_y;
};
extern CTT_steer_pointer ct_steer_pointer;

// Both pointers in the middle, nothing turns and the view is ahead: a game, a launch or a take-off begins.
void ct_centre_steering();

void ct_det_mouse_steer_off();  // once a frame, before the screen's handler
void ct_read_steering();        // flight screen: by the control method of the player's settings
void ct_count_throttle_stop();  // once a frame, after the handler
