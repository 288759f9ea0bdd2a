// hw_ship_move.h: one tick of the ships: which manoeuvre each flies, and those that belong to no role.
#pragma once
#include "ships/hw_ship.h"

// ---- the driver. Near ships move every tick, distant ones every tenth; a move stands for its elapsed_ticks.
void hwshmv_move_system_ships();  // all but the player's; also counts ticks and turns the rotors of all
void hwshmv_move_ship_purpose(HWSHT_ship& ship);  // one ship's move: the handler of its purpose
// The mode machine, which every such handler runs once. The ship may be gone afterwards.
void hwshmv_move_ship_mode(HWSHT_ship& ship);
void hw_determine_move_ship(HWSHT_ship& ship);  // the player's, while its mode isn't HWSH_BY_HAND
void hwsh_advance_spin_angle(HWSHT_ship& ship);
void hwsh_ctrl_ship_sfx();  // a tick of all sfx_timers

// Counted anew in each tick.
extern uint32_t hwshmv_player_attackers;                    // in a close fight with him
extern uint32_t hwshmv_role_counts[HWSH_ROLES];             // ships in the system
extern uint32_t hwshmv_last_role_counts[HWSH_ROLES];        // the same, and whole also while they move
extern uint32_t hwshmv_diag_role_calls[HWSH_ROLES];         // near ships that moved
extern uint32_t hwshmv_far_cursor, hwshmv_altitude_cursor;  // slots whose turn is next
// After loading: until the first tick is over, the counts would be the old world's.
void hwshmv_count_roles();

// ---- keeping clear
void hwshmv_det_ship_altitude();                     // a tick: of a few other ships, in turn
bool hwshmv_is_over_ground(const HWSHT_ship& ship);  // so low that it needs its wings
void hwshmv_check_wings(HWSHT_ship& ship);           // there it becomes a wreck without them
bool hwshmv_falls_when_low(const HWSHT_ship& ship);  // it has lost them, or never had any
// For every manoeuvre that may lead low: the ship may change to HWSH_CLIMBING, or become a wreck.
void hwshmv_check_low_altitude(HWSHT_ship& ship);
void hwshmv_climb_out(HWSHT_ship& ship);             // a tick of HWSH_CLIMBING
void hwshmv_evade_ship(HWSHT_ship& ship);            // and of HWSH_EVADING
void hwshmv_place_on_reentry(HWSHT_ship& ship);      // a little aside, when the player comes into range
void hwsh_keep_above_surface(HWSHT_ship& ship);      // measures its altitude, pushes it out of the ground
float hwsh_det_afterburner_speed(HWSHT_ship& ship);  // the most it may fly now; burning drains the shield

// ---- jumps between systems: a tick of HWSH_JUMPING_OUT and HWSH_JUMPING_IN
void hwshmv_jump_out(HWSHT_ship& ship);
void hwshmv_jump_in(HWSHT_ship& ship);
// Puts the camera on its circle around the player's ship, for SC_VIEW_CIRCLING.
void hwshmv_set_orbit_view();
void hwex_set_chase_camera();  // the same for SC_VIEW_CHASE, by what is left of the ship
