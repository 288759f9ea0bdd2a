// hw_ship_incident.h: new ships that arrive in a star system while the player is there.
#pragma once
#include "ships/hw_ship.h"

// ---- incidents. An incident is a group of ships that arrives near the player, or an event of one of the
// player's contracts. There is an incident every 1,000 to 1,500 ticks.
extern uint32_t sc_incident_ticks;     // ticks since the last incident
extern uint32_t sc_incident_interval;  // ticks from the last incident to the next
extern bool hwshin_incidents_off;  // true: there are no incidents, so that they don't disturb a test or tool
void hwshin_restart_incident_clock();
void hwshin_tick_incident_clock();  // counts one tick, and creates an incident when it is due
// Creates an incident: an event of a contract if one is waiting, otherwise a random armed group that arrives
// near the player. In the second case new traders also replace those that stations have lost.
void hwshin_create_incident();

// ---- armed groups: a leader and 2 to 5 escorts. Each function creates one group, which arrives near the
// position `reference`, and returns the number of its ships. It returns 0 if the system has enough ships of
// this kind or never has any, or if the pool of ships is full.
int hwshin_create_pirates(const MTT_vector* reference);
int hwshin_create_alien_raider(const MTT_vector* reference);  // outside human space, creates pirates instead
int hwshin_create_police(const MTT_vector* reference);        // in alien space, creates alien navy instead
int hwshin_create_navy(const MTT_vector* reference);
int hwshin_create_alien_navy(const MTT_vector* reference);
// The next two functions create a warship with smaller escorts. If the system already has a warship, they
// create a normal group of the navy or the alien navy.
int hwshin_create_navy_warships(const MTT_vector* reference);
int hwshin_create_alien_warships(const MTT_vector* reference);

// ---- traders. Each function creates one trader that belongs to the station. A local trader flies between
// the station and a city of its planet, a system trader between two stations. Without such a city or
// other station, the functions do nothing. Systems that belong to no race get no local traders.
void hwshin_create_local_traders(const MTT_vector* reference, int station);
void hwshin_create_system_traders(const MTT_vector* reference, int station);

// ---- steps of creating a ship
// Returns a random position where a ship can arrive: 7,000 to 10,000 units from the reference, and not too
// low above a planet. If the reference is null, the position lies between two planets, or near the player if
// the system has only one planet.
MTT_vector hwshin_det_spawn_position(const MTT_vector* reference);
void hwshin_start_arrival(HWSHT_ship& ship);  // lets the ship jump into the system at its present position
// Sets the purpose of an armed ship (pirate, police…), and makes the player's ship its order A, the target.
// But a ship that jumps in forgets this target on arrival, and chooses its own.
void hwshin_set_armed_purpose(HWSHT_ship& ship, int32_t purpose);
// Moves an escort to its place in the formation around the leader, and stores the place in formation_offset.
// Places 0 and 1 lie obliquely ahead of the leader, 2 and 3 beside it, 4 and 5 obliquely behind it. Each is
// about 35 x `spacing` units plus the leader's size away from the leader.
void hwshin_place_in_formation(const HWSHT_ship& leader, HWSHT_ship& escort, int place, int spacing);

// ---- new work for a ship that is docked
// Gives the ship work that suits its hull and of which its station has too little: trade, mining or being for
// sale. If there is no such work, or if the station is crowded, the ship becomes a pirate.
void hwshin_reassign_purpose(HWSHT_ship& ship);
void hwshpr_create_pirate(HWSHT_ship& ship);  // turns the ship into a pirate; only tests call this
