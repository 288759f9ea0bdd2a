// roles_local.h: functions that several files of ships/roles/ share. Only this folder uses them.
//
// This folder decides what ships do. For each purpose of ships (trader, pirate, police…) there is a function
// that is called once a tick for each of these ships. The function flies the ship's mode (its present
// manoeuvre), and chooses the next mode when the manoeuvre has ended. Begin with hw_ship_trade.h, the
// simplest.
#pragma once
#include "base/utility.h"
#include "ships/hw_ship.h"

inline double hwsh_det_distance(const HWSHT_ship& a, const HWSHT_ship& b) {
    return mt_det_distance(a.object->position, b.object->position);
}
// A ship still counts as distant in its first move after the player has come near.
inline bool hwsh_is_distant(const HWSHT_ship& ship) {
    return ship.far || ship.player_distance >= HWSH_FAR;
}
// Such a ship must fly away from the station before it does anything else.
inline bool hwsh_is_too_near_station(const HWSHT_ship& ship) {
    return ship.near_station != -1 && ship.near_station_ratio < 1.3f;
}
inline MTT_vector hwsh_det_belly_direction(const HWSHT_ship& ship) {  // a unit vector in the world
    MTT_vector belly = {0, 1, 0};
    mt_rotate_point(belly, ship.object->x_angle, ship.object->y_angle, ship.object->z_angle);
    return belly;
}
// Returns whether the ship has reached its destination and slowed down there. Only the mode HWSH_FLYING_TO
// ends by itself on arrival: other modes that call hwshnv_fly_to_destination must ask this function.
bool hwsh_has_arrived(const HWSHT_ship& ship);

constexpr bool hwsh_is_squadron(int32_t purpose) {  // ships that are lent to the player
    return purpose == HWSH_POLICE_SQUADRON || purpose == HWSH_NAVY_SQUADRON;
}

// ---- choosing the next mode. When a mode has ended, ship.mode is HWSH_ENDED. `previous_mode` is the mode
// that has ended.

// Returns whether the ship was in a docking bay until now. A distant ship can dock and end its stay in a
// single move. Then previous_mode isn't HWSH_DOCKED, but one of the modes in which ships fly into their bay.
constexpr bool hwsh_was_at_station(uint8_t previous_mode) {
    return hwsh_mode_within(previous_mode, HWSH_DOCK_TURNING, HWSH_DOCKED);
}
// An interruption is a manoeuvre after which a fighting ship goes back to its target. HWSH_FLYING_TO is one,
// because a ship uses the autopilot to follow a target that has got far away.
constexpr bool hwsh_is_interruption(uint8_t previous_mode) {
    return previous_mode == HWSH_FLYING_TO || hwsh_mode_within(previous_mode, HWSH_CLIMBING, HWSH_EVADING) ||
           hwsh_mode_within(previous_mode, HWSH_DEPARTING, HWSH_DEPARTING_FAST) ||
           hwsh_mode_within(previous_mode, HWSH_SALVAGING, HWSH_SALVAGE_LAST);
}
// Logs an error: the ship was in a mode that ships of its purpose never have. `handler` is the name of the
// ship's handler in the log.
#define HWSH_UNKNOWN_MODE(handler, ship, previous_mode)                              \
    ut_log_error(__FILE__, __LINE__, handler, "UNKNOWN MODE %x -> %x ( Ship ID %x)", \
                 unsigned(previous_mode), unsigned((ship).mode), (ship).index)
void hwsh_leave_system(HWSHT_ship& ship);

// Makes the tug catch the wreck in its tractor beam, without checking that it can. `distance` and `ratio`
// only go into the tug's record of the beam (HWSHT_tractor).
void hwshsv_lock_beam(HWSHT_ship& tug, HWSHT_ship& wreck, float distance, float ratio);

// Speeds the ship up by `step` units a tick, up to its top speed. A negative step brakes, down to a
// standstill.
void hwsh_change_speed(HWSHT_ship& ship, float step);
