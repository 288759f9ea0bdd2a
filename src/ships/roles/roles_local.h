// roles_local.h: steps that several roles share.
#pragma once
#include "base/utility.h"
#include "ships/hw_ship.h"

inline double hwsh_det_distance(const HWSHT_ship& a, const HWSHT_ship& b) {
    return mt_det_distance(a.object->position, b.object->position);
}
inline bool hwsh_is_distant(const HWSHT_ship& ship) {
    return ship.far || ship.player_distance >= HWSH_FAR;
}
inline bool hwsh_is_too_near_station(const HWSHT_ship& ship) {  // then it has to clear that first
    return ship.near_station != -1 && ship.near_station_ratio < 1.3f;
}
inline MTT_vector hwsh_det_belly(const HWSHT_ship& ship) {  // the unit vector that leaves it there
    MTT_vector belly = {0, 1, 0};
    mt_rotate_point(belly, ship.object->x_angle, ship.object->y_angle, ship.object->z_angle);
    return belly;
}
bool hwsh_has_arrived(const HWSHT_ship& ship);  // on a flight that a role flies in a mode of its own

constexpr bool hwsh_is_squadron(int32_t purpose) {
    return purpose == HWSH_POLICE_SQUADRON || purpose == HWSH_NAVY_SQUADRON;
}

// ---- ended modes
// A distant ship on its way into a bay is docked at once, and its stay may end in the same move.
constexpr bool hwsh_ends_stay(uint8_t ended) {
    return hwsh_mode_within(ended, HWSH_DOCK_TURNING, HWSH_DOCKED);
}
// After these a fighting ship takes up what it did before.
constexpr bool hwsh_is_errand(uint8_t ended) {
    return ended == HWSH_FLYING_TO || hwsh_mode_within(ended, HWSH_CLIMBING, HWSH_EVADING) ||
           hwsh_mode_within(ended, HWSH_DEPARTING, HWSH_DEPARTING_FAST) ||
           hwsh_mode_within(ended, HWSH_SALVAGING, HWSH_SALVAGE_LAST);
}
#define HWSH_UNKNOWN_MODE(handler, ship, ended)                                                       \
    ut_log_error(__FILE__, __LINE__, handler, "UNKNOWN MODE %x -> %x ( Ship ID %x)", unsigned(ended), \
                 unsigned((ship).mode), (ship).index)
void hwsh_leave_system(HWSHT_ship& ship);

// ---- the tractor beam, whatever the two are like and wherever they are
void hwshsv_lock_beam(HWSHT_ship& tower, HWSHT_ship& wreck, float distance, float ratio);

// ---- speed; hw_move.h has the rest
void hwsh_change_speed(HWSHT_ship& ship, float step);  // up to its top speed, or down to 0
