// hw_ship_incident.h: ships that arrive in a system while the player is there.
#pragma once
#include "ships/hw_ship.h"

// ---- incidents. Every 1,000 to 1,500 ticks some ships arrive near the player.
extern uint32_t sc_incident_ticks;     // ticks since the last incident
extern uint32_t sc_incident_interval;  // ticks from the last incident to the next
extern bool hwshin_incidents_off;      // no more incidents: for tests and tools that must not be disturbed
void hwshin_restart_incident_clock();  // starts the wait for the next incident
void hwshin_tick_incident_clock();     // counts one tick, and creates an incident when it is due
// Replaces traders that stations have lost, and lets a random armed group arrive near the player.
void hwshin_create_incident();

// ---- armed groups: a leader and 2 to 5 escorts. These functions let one group arrive near the position and
// return how many ships they have made. That is 0 if the system has enough such ships or the pool is full.
int hwshin_create_pirates(const MTT_vector* reference);
int hwshin_create_alien_raider(const MTT_vector* reference);  // makes pirates outside human space
int hwshin_create_police(const MTT_vector* reference);        // makes alien navy ships in alien space
int hwshin_create_navy(const MTT_vector* reference);
int hwshin_create_alien_navy(const MTT_vector* reference);
// These two make a warship with smaller escorts, or a group without a warship if the system has one already.
int hwshin_create_navy_warships(const MTT_vector* reference);
int hwshin_create_alien_warships(const MTT_vector* reference);

// ---- traders. Each function makes one trader that belongs to the station, if there is a place to trade
// with.
void hwshin_create_local_traders(const MTT_vector* reference, int station);
void hwshin_create_system_traders(const MTT_vector* reference, int station);

// ---- steps of creating a ship
// Returns a random position where a ship can arrive: 7,000 to 10,000 units from the reference, and not too
// low above a planet. If the reference is null, the position lies between two planets.
MTT_vector hwshin_det_spawn_position(const MTT_vector* reference);
void hwshin_start_arrival(HWSHT_ship& ship);  // makes the ship arrive from light speed where it is
// Sets the purpose of an armed ship, with the player's ship as order A and without order B.
void hwshin_set_armed_purpose(HWSHT_ship& ship, int32_t purpose);
// Puts an escort in its place beside the leader, and remembers the place in formation_offset. Places 0 and 1
// are the front pair, 2 and 3 the pair behind them, and so on.
void hwshin_place_in_formation(const HWSHT_ship& leader, HWSHT_ship& escort, int place, int spacing);

// ---- new work for a ship that is docked
void hwshin_reassign_purpose(HWSHT_ship& ship);  // gives it a purpose that its station has too few ships for
void hwshpr_create_pirate(HWSHT_ship& ship);     // turns it into a pirate; only tests call this
