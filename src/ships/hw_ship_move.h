// hw_ship_move.h: one tick of the ships: which manoeuvre each flies, and those that belong to no role.
#pragma once
#include "ships/hw_ship.h"

// The player's ship while its mode isn't HWSH_BY_HAND.
void hw_determine_move_ship(HWSHT_ship& ship);
void hwshmv_move_system_ships();  // the other ships; also counts ticks and turns the rotors of all
void hwsh_advance_spin_angle(HWSHT_ship& ship);

bool hwshmv_is_over_ground(const HWSHT_ship& ship);  // so low that it needs its wings
void hwsh_keep_above_surface(HWSHT_ship& ship);      // measures its altitude, pushes it out of the ground
float hwsh_det_afterburner_speed(HWSHT_ship& ship);  // the most it may fly now; burning drains the shield

// ---- jumps between systems: a tick of HWSH_JUMPING_OUT and HWSH_JUMPING_IN
void hwshmv_jump_out(HWSHT_ship& ship);
void hwshmv_jump_in(HWSHT_ship& ship);
// Puts the camera on its circle around the player's ship, for SC_VIEW_CIRCLING.
void hwshmv_set_orbit_view();
