#include "ships/roles/hw_ship_wreckage.h"

#include <algorithm>

#include "career/contracts/mission_events.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/roles_local.h"
#include "surface/fractal.h"

// ---- who fetches it

static bool would_fetch(const HWSHT_ship& ship, const HWSHT_ship& wreck) {
    const int32_t purpose = ship.purpose;
    const bool robs = hwsh_is_pirate(purpose) || purpose == HWSH_RAIDER || purpose == HWSH_NAVY_RAID ||
                      purpose == HWSH_ALIEN_NAVY_RAID;
    const bool warship = purpose == HWSH_NAVY_WARSHIP_RAID || purpose == HWSH_ALIEN_NAVY_WARSHIP_RAID;
    return (robs || (warship && wreck.ship.size > 100)) &&
           (ship.mode == HWSH_ATTACKING || ship.mode == HWSH_PATROL_CRUISING) && hwshsv_can_tow(ship, wreck);
}

static void hwshwr_call_salvage_ship(HWSHT_ship& wreck) {
    if (++wreck.wreck_timer < 20 && wreck.wreck_timer > -1'000) return;
    wreck.wreck_timer = 0;
    if (wreck.order_b_kind == HWSH_TO_SHIP && wreck.order_b_id != -1) {
        const HWSHT_ship& called = hwsh_ships[wreck.order_b_id];
        if (called.object && hwsh_mode_within(called.mode, HWSH_SALVAGING, HWSH_SALVAGE_LAST)) return;
    }
    wreck.order_b_kind = wreck.order_b_id = HWSH_NOWHERE;

    HWSHCBT_found nearest;
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && would_fetch(ship, wreck) && hwsh_det_distance(ship, wreck) < nearest.distance)
            nearest = {&ship, hwsh_det_distance(ship, wreck)};
    if (nearest.distance > 30'000) return;
    hwshsv_start_salvage(*nearest.ship, wreck);
    wreck.order_b_kind = HWSH_TO_SHIP;
    wreck.order_b_id = int32_t(nearest.ship->index);
}

// ---- its drift

void hwshwr_crash(HWSHT_ship& ship, const MTT_vector& down) {
    ship.object->heading = mt_scale_vector(down, -1);
    hwshdm_destroy_all_components(ship, nullptr);
}

// Both die away over mode_limit ticks. Its heading doesn't follow the angles: it drifts straight on.
static void tumble_and_move(HWSHT_ship& wreck) {
    if (wreck.mode_ticks >= wreck.mode_limit) {
        wreck.mode = HWSH_DRIFTING;
        wreck.speed = wreck.acceleration = 0;
        wreck.order_a_kind = wreck.order_a_id = HWSH_NOWHERE;
        return;
    }
    const int64_t left = wreck.mode_limit - ++wreck.mode_ticks;
    int32_t& angle = wreck.mode == HWSH_TUMBLING_PITCH ? wreck.object->x_angle : wreck.object->y_angle;
    if (wreck.mode != HWSH_DRIFTING) angle = mt_wrap_angle(angle + left * 5'000 / wreck.mode_limit);
    hwmv_move(wreck, double(left) * wreck.speed / wreck.mode_limit);
}

static void fall(HWSHT_ship& wreck) {
    MTT_vector& position = wreck.object->position;
    const MTT_vector down = hwmv_det_direction(position, fr_planet->object->position);
    position = mt_add_vector(position, down, std::min(wreck.mode_ticks, 100u) * 20 / 100.0);
    if (wreck.altitude < 450) hwshwr_crash(wreck, down);
}

void hwshwr_drift(HWSHT_ship& wreck) {
    if (wreck.mission_id == -1 && hwsh_det_distance(wreck, hwsh_player()) > HWSH_FAR) {
        hw_delete_ship(wreck);
        mi_ship_destroyed(wreck, MI_NOBODY);
        return;
    }
    hwshwr_call_salvage_ship(wreck);
    tumble_and_move(wreck);
    if (hwshmv_is_over_ground(wreck)) fall(wreck);
    if (wreck.near_station != -1 && wreck.near_station_distance < 5'000 &&
        hwshdk_request_docking(wreck) == SC_SUCCESS)
        hwshsv_hand_in_salvage(wreck);
}

void hwshwr_wreckage(HWSHT_ship& wreck) {
    const uint8_t previous_mode = wreck.mode;
    hwshmv_move_ship_mode(wreck);
    if (!wreck.object || wreck.purpose != HWSH_WRECK || wreck.mode != HWSH_ENDED) return;
    if (!hwsh_was_at_station(previous_mode)) {
        HWSH_UNKNOWN_MODE(__func__, wreck, previous_mode);
        return hwshdm_destroy_all_components(wreck, nullptr);
    }
    hwshdm_repair_ship(wreck);
    hwshin_reassign_purpose(wreck);
    UT_TRACE("Reassigned Ship %d - %x", wreck.index, unsigned(wreck.purpose));
}
