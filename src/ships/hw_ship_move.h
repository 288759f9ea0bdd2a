// hw_ship_move.h: moves all ships by one tick, and has the manoeuvres that ships of every role fly: climbing,
// evading and jumping between systems.
#pragma once
#include "ships/hw_ship.h"

// ---- moving the ships. `elapsed_ticks` says how many ticks a move stands for: distant ships move in every
// tenth tick only, but ten times as far.

// Moves all ships but the player's by one tick. Also counts the tick and the ships of each role, and turns
// the rotors of all ships.
void hwshmv_move_system_ships();
// Moves one ship: measures its distance from the player, recharges its shield and calls the handler of its
// purpose. The ship may be deleted afterwards.
void hwshmv_move_ship_purpose(HWSHT_ship& ship);
// Flies one tick of the ship's mode, and aims its turrets. Cuts long manoeuvres of distant ships short. The
// handlers of all purposes call this once a tick. The ship may be deleted afterwards.
void hwshmv_move_ship_mode(HWSHT_ship& ship);
// Flies one tick of the player's ship, unless the player steers it or a tug tows it. Also cools its guns.
void hw_determine_move_ship(HWSHT_ship& ship);
void hwsh_advance_spin_angle(HWSHT_ship& ship);  // turns the ship's rotors by one tick, faster at high speed
void hwsh_ctrl_ship_sfx();                       // advances the sfx_timers of all ships by one tick

// These counts start at 0 in each tick.
extern uint32_t hwshmv_player_attackers;         // ships that attack the player from within 4,000 units
extern uint32_t hwshmv_role_counts[HWSH_ROLES];  // ships of each role in the system
// hwshmv_role_counts of the previous tick, for code that runs while the ships of this tick are being counted.
extern uint32_t hwshmv_last_role_counts[HWSH_ROLES];
// Near ships of each role that have moved in this tick. For debugging: nothing reads these counts.
extern uint32_t hwshmv_diag_role_calls[HWSH_ROLES];
// Only some distant ships are moved in a tick, and only some altitudes are measured. The two cursors are the
// ship slots from which the next tick goes on.
extern uint32_t hwshmv_far_cursor, hwshmv_altitude_cursor;
// Call this after loading a game: otherwise the counts would be those of the previous world until the next
// tick.
void hwshmv_count_roles();

// ---- keeping away from the ground and from other ships

// Measures the altitude of up to four ships that may fly low, but not of the player's. Measuring is slow, so
// the ships take turns.
void hwshmv_det_ship_altitude();
// Returns whether the ship is below HWSH_ATMOSPHERE over a loaded surface, where only wings keep it up.
bool hwshmv_is_over_ground(const HWSHT_ship& ship);
// Turns the ship into a wreck if it is below HWSH_ATMOSPHERE without working wings.
void hwshmv_check_wings(HWSHT_ship& ship);
// Returns whether the ship would become a wreck low above a planet, because it has no working wings.
bool hwshmv_falls_when_low(const HWSHT_ship& ship);
// If the ship is too low above the ground, makes it climb (HWSH_CLIMBING), or crash and become a wreck. A
// ship without working wings becomes a wreck anywhere below HWSH_ATMOSPHERE. Fights, patrols and other
// manoeuvres without a planned route call this.
void hwshmv_check_low_altitude(HWSHT_ship& ship);
void hwshmv_climb_out(HWSHT_ship& ship);   // flies one tick of the mode HWSH_CLIMBING
void hwshmv_evade_ship(HWSHT_ship& ship);  // flies one tick of the mode HWSH_EVADING
// Called when the player comes near a distant ship that fights or waits to dock. Moves the ship to a random
// position nearby, because distant ships can be inside each other or inside a station.
void hwshmv_place_on_reentry(HWSHT_ship& ship);
// Measures the ship's altitude. If the ship reaches into the ground, and is neither landing nor taking off,
// pushes it up by at most 40 units.
void hwsh_keep_above_surface(HWSHT_ship& ship);
// Returns the greatest speed that the ship may fly now, in units a tick: up to twice its top speed while its
// afterburner burns. While this makes the ship faster than its top speed, each call drains the shield.
float hwsh_det_afterburner_speed(HWSHT_ship& ship);

// ---- jumps between systems
void hwshmv_jump_out(HWSHT_ship& ship);  // flies one tick of the mode HWSH_JUMPING_OUT
void hwshmv_jump_in(HWSHT_ship& ship);   // flies one tick of the mode HWSH_JUMPING_IN

// ---- the camera. Both functions move the camera along a circle around the player's ship.
void hwshmv_set_orbit_view();  // for SC_VIEW_CIRCLING: the camera's distance depends on the ship's size
// Moves the camera for SC_VIEW_CHASE. When the ship loses components, the camera comes closer.
void hwex_set_chase_camera();
