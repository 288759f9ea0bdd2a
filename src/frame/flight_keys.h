// flight_keys.h: the keys with which the player flies: throttle, guns, missiles, autopilot, docking, targets.
#pragma once

// Handles the input of a frame while the player is flying. Call it if no window has used the input.
void ct_get_flight_input();
// Handles the input of a frame while the player's ship is docked or landed: the key for taking off, and on
// open ground also the key for jumps, which only tells the player why the ship can't jump now.
void ct_get_docked_input();
