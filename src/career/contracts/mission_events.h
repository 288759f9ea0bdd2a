// mission_events.h: what the rest of the game reports to the player's contracts: time, ships, places.
//
// Any of these calls may end a contract. The player then gets a message and maybe money. The contract is
// removed from miwn_user_missions, so pointers into that array are no longer valid.
#pragma once
#include <cstdint>

struct HWSHT_ship;
struct MIT_mission;

extern uint32_t mi_last_second;  // main_seconds when accepted contracts last became a second older
// Called in each frame. Ends the accepted contracts whose time is up.
void mi_update_user_mission_elapsed_time();

// ---- the ships of contracts
// Brings the contract's ships into the current system. If there isn't room for all of them, brings none.
void mi_activate_mission(MIT_mission& mission);
// Called when the player arrives in a system: brings the ships of all contracts that lead there.
void sl_activate_system_missions();
// If a contract leads to this system, but its ships aren't here yet, tries to create them. This happens if
// the player has accepted the contract in this system, or if there was no room for the ships. Returns true if
// there was such a contract, even if there is still no room.
bool mi_activate_waiting_mission();
// Call this after loading a game. If the player has a contract to rid this system of pirates or alien
// raiders, the system must be as dangerous as possible. Loading has reset its danger level, so this function
// raises the level again.
void mi_restore_system_levels();

// ---- ships are lost
// `attacker` and `capturer` are the slot of the ship that caused the loss (0 is the player's ship), or
// MI_NOBODY. A ship may be reported twice, for example when it crashes and then breaks up. Only the first
// report counts.
constexpr int MI_NOBODY = -1;
void mi_ship_destroyed(HWSHT_ship& ship, int attacker);
void mi_ship_salvaged(HWSHT_ship& ship, int capturer);                 // the ship was towed to a station
void mi_ship_carried_off(HWSHT_ship& ship, const HWSHT_ship& raider);  // the ship was towed out of the system

// ---- the player arrives somewhere
void mi_ship_docked(int planet);  // at the planet's station or in one of its cities
void mi_planet_visited(int star, int planet);
constexpr float MI_CITY_VISITED = 7'000;  // a city counts as visited when the camera is this close
void mi_city_visited(int star, int planet, int settlement);
