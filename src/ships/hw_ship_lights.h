// hw_ship_lights.h: the two turning lights of a police ship that is chasing somebody.
#pragma once
#include "ships/hw_ship.h"

// The models of the two lights: their rows in the Poly Table.
extern uint16_t hwshpl_police_lights, hwshpl_police_lights2;
void hwshpl_create_police_lights();  // makes both models, at start-up

inline void hwshpl_turn_lights(HWSHT_ship& ship) {
    if (ship.lights_angle != -1) ship.lights_angle = mt_wrap_angle(ship.lights_angle + 10'000);
}
inline bool hwsh_shows_police_lights(const HWSHT_ship& ship) {  // whether the police lights and siren are on
    return hwsh_is_police(ship.purpose) && ship.lights_angle != -1;
}
