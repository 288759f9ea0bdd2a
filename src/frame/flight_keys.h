// flight_keys.h: the flight screen's keys: throttle, autopilot, wormhole, targets.
#pragma once

// One frame of the flight screen, after its windows have left the input alone.
void ct_get_flight_input();
void ct_get_docked_input();  // the key that launches him
