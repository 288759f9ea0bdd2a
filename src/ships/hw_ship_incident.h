// hw_ship_incident.h: ships that come into a system while the player is there.
#pragma once
#include "ships/hw_ship.h"

// ---- incidents, every 1,000 to 1,500 ticks
extern uint32_t sc_incident_ticks, sc_incident_interval;  // since the last one; until the next is due
extern bool hwshin_incidents_off;                         // for tests and tools that want to be left alone
void hwshin_restart_incident_clock();
void hwshin_tick_incident_clock();
// Stations get new traders for those they have lost, and an armed group arrives near the player.
void hwshin_create_incident();

// ---- armed groups: a leader and 2 to 5 escorts, as far as the system's quota and the pool allow. They
// arrive at the spawn position of the point. Each returns how many ships it has made.
int hwshin_create_pirates(const MTT_vector* reference);
int hwshin_create_alien_raider(const MTT_vector* reference);  // pirates outside human space
int hwshin_create_police(const MTT_vector* reference);        // the alien navy in alien space
int hwshin_create_navy(const MTT_vector* reference);
int hwshin_create_alien_navy(const MTT_vector* reference);
int hwshin_create_navy_warships(const MTT_vector* reference);  // an ordinary group while there is one already
int hwshin_create_alien_warships(const MTT_vector* reference);

// ---- one trader of that station, if it has somewhere to go
void hwshin_create_local_traders(const MTT_vector* reference, int station);
void hwshin_create_system_traders(const MTT_vector* reference, int station);

// ---- steps of making a ship
// Where one drops out of light speed: 7,000 to 10,000 from the point, on its level and clear of the ground.
// Without a point, between two planets.
MTT_vector hwshin_det_spawn_position(const MTT_vector* reference);
void hwshin_start_arrival(HWSHT_ship& ship);  // it does so now, where it stands
// Also its first purpose; order A is the player's ship, and there is no order B.
void hwshin_set_armed_purpose(HWSHT_ship& ship, int32_t purpose);
// Sets the wing's formation_offset and puts it there. Places go in pairs from ahead of the leader to behind.
void hwshin_place_in_formation(const HWSHT_ship& leader, HWSHT_ship& wing, int place, int spacing);

// ---- a new life for a docked ship
void hwshin_reassign_purpose(HWSHT_ship& ship);  // by what its station lacks
void hwshpr_create_pirate(HWSHT_ship& ship);
