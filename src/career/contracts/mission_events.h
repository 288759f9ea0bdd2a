// mission_events.h: what the world tells the contracts. Any of these may end one: then the player is paid or
// blamed, gets a message, and pointers into miwn_user_missions are stale.
#pragma once
#include <cstdint>

struct HWSHT_ship;
struct MIT_mission;

extern uint32_t mi_last_second;              // main_seconds at the clock's last step
void mi_update_user_mission_elapsed_time();  // the clock; each frame

// ---- a contract's ships come into its system. Without room for all of them, none comes.
void mi_activate_mission(MIT_mission& mission);
void sl_activate_system_missions();  // on arrival: all that lead here
// In place of an incident: the first that found no room. Returns whether there is one.
bool mi_activate_waiting_mission();
void mi_restore_system_levels();  // after loading: a purge that is under way here raises them again

// ---- ships. Attacker and capturer are slots: 0 the player, -1 nobody.
// A ship may end twice: it falls out of the sky, and its hull breaks. It counts once.
void mi_ship_destroyed(HWSHT_ship& ship, int attacker);
void mi_ship_salvaged(HWSHT_ship& ship, int capturer);                 // handed in at a station
void mi_ship_carried_off(HWSHT_ship& ship, const HWSHT_ship& raider);  // out of the system

// ---- places that the player comes to
void mi_ship_docked(int planet);  // at its station or one of its cities
void mi_planet_visited(int star, int planet);
constexpr float MI_CITY_VISITED = 7'000;  // from the camera
void mi_city_visited(int star, int planet, int settlement);
