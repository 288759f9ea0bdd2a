// hw_ship_lights.h: the two cones of light that sweep about a police ship while it is after somebody.
#pragma once
#include "ships/hw_ship.h"

extern uint16_t hwshpl_police_lights, hwshpl_police_lights2;  // rows of the Poly Table, or INT_NO_MODEL
void hwshpl_create_police_lights();                           // start-up

inline void hwshpl_turn_lights(HWSHT_ship& ship) {  // a tick
    if (ship.lights_angle != -1) ship.lights_angle = mt_wrap_angle(ship.lights_angle + 10'000);
}
inline bool hwsh_shows_police_lights(const HWSHT_ship& ship) {  // its siren sounds with them
    return hwsh_is_police(ship.purpose) && ship.lights_angle != -1;
}
