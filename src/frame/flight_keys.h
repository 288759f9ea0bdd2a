// flight_keys.h: the flight screen's keys: throttle, autopilot, wormhole, targets.
#pragma once

// One frame of the flight screen, after its windows have left the input alone.
void ct_get_flight_input();

// Starts the jump to that star, or shows why not: too far, no fuel, docked or landed. Flight screen, tactical
// screen and galactic map ask here, each with its own way to show an error.
void ct_open_wormhole(int star, void (*show_error)(const char* text));
int ct_det_jump_fuel(int star);  // tons of Deuterium that the player's ship needs to get there
