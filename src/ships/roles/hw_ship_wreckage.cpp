// hw_ship_wreckage.cpp: what happens to a wreck.
// 1. It tumbles and drifts on, slower and slower (HWSH_TUMBLING_PITCH, HWSH_TUMBLING_YAW), until it stands
//    still (HWSH_DRIFTING). Low above a planet it falls, and breaks up.
// 2. Meanwhile it calls a pirate, raider or foreign navy ship that is near, which tows it away (HWSH_TOWED).
//    The player can tow it, too.
// 3. If it comes near a station, it is handed in there and docks.
// 4. The station repairs it and gives it a new purpose.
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

// ---- calling a tug

static bool would_fetch(const HWSHT_ship& ship, const HWSHT_ship& wreck) {
    constexpr float LARGE = 100;
    const int32_t purpose = ship.purpose;
    const bool robs = hwsh_is_pirate(purpose) || purpose == HWSH_RAIDER || purpose == HWSH_NAVY_RAID ||
                      purpose == HWSH_ALIEN_NAVY_RAID;
    const bool warship = purpose == HWSH_NAVY_WARSHIP_RAID || purpose == HWSH_ALIEN_NAVY_WARSHIP_RAID;
    return (robs || (warship && wreck.ship.size > LARGE)) &&
           (ship.mode == HWSH_ATTACKING || ship.mode == HWSH_PATROL_CRUISING) && hwshsv_can_tow(ship, wreck);
}

static void hwshwr_call_salvage_ship(HWSHT_ship& wreck) {
    constexpr int32_t INTERVAL = 20;  // ticks between two searches for a tug
    // A tug that lets the wreck drift into a station sets the timer to -500, so that the wreck doesn't call
    // another tug meanwhile. A timer below LOWEST can only come from a damaged saved game: then the wreck
    // calls immediately.
    constexpr int32_t LOWEST = -1'000;
    constexpr double CALL_RANGE = 30'000;
    if (++wreck.wreck_timer < INTERVAL && wreck.wreck_timer > LOWEST) return;
    wreck.wreck_timer = 0;
    // While a ship is on its way to the wreck, the wreck calls no other.
    if (wreck.order_b_kind == HWSH_TO_SHIP && wreck.order_b_id != -1) {
        const HWSHT_ship& called = hwsh_ships[wreck.order_b_id];
        if (called.object && hwsh_mode_within(called.mode, HWSH_SALVAGING, HWSH_SALVAGE_LAST)) return;
    }
    wreck.order_b_kind = wreck.order_b_id = HWSH_NOWHERE;

    HWSHCBT_found nearest;
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && would_fetch(ship, wreck) && hwsh_det_distance(ship, wreck) < nearest.distance)
            nearest = {&ship, hwsh_det_distance(ship, wreck)};
    if (nearest.distance > CALL_RANGE) return;
    hwshsv_start_salvage(*nearest.ship, wreck);
    wreck.order_b_kind = HWSH_TO_SHIP;
    wreck.order_b_id = int32_t(nearest.ship->index);
}

// ---- drifting

// The pieces of a destroyed ship fly on along its heading, so the heading is turned upwards first.
void hwshwr_crash(HWSHT_ship& ship, const MTT_vector& down) {
    ship.object->heading = mt_scale_vector(down, -1);
    hwshdm_destroy_all_components(ship, nullptr);
}

// A tumbling wreck drifts straight on: only its angles change, not its heading.
static void tumble_and_move(HWSHT_ship& wreck) {
    constexpr int32_t FASTEST_TURN = 5'000;  // thousandths of a degree a tick, at the beginning
    if (wreck.mode_ticks >= wreck.mode_limit) {
        wreck.mode = HWSH_DRIFTING;
        wreck.speed = wreck.acceleration = 0;
        wreck.order_a_kind = wreck.order_a_id = HWSH_NOWHERE;  // forgets the tug that has let go of the wreck
        return;
    }
    const int64_t ticks_left = wreck.mode_limit - ++wreck.mode_ticks;
    int32_t& angle = wreck.mode == HWSH_TUMBLING_PITCH ? wreck.object->x_angle : wreck.object->y_angle;
    if (wreck.mode != HWSH_DRIFTING)  // a wreck that a tug has let go of drifts without tumbling
        angle = mt_wrap_angle(angle + ticks_left * FASTEST_TURN / wreck.mode_limit);
    hwmv_move(wreck, double(ticks_left) * wreck.speed / wreck.mode_limit);
}

static void fall(HWSHT_ship& wreck) {
    constexpr float BREAK_UP_ALTITUDE = 450;
    constexpr uint32_t TOP_SPEED = 20, TICKS_TO_TOP_SPEED = 100;
    MTT_vector& position = wreck.object->position;
    const MTT_vector down = hwmv_det_direction(position, fr_planet->object->position);
    const double speed =
        std::min(wreck.mode_ticks, TICKS_TO_TOP_SPEED) * TOP_SPEED / double(TICKS_TO_TOP_SPEED);
    position = mt_add_vector(position, down, speed);
    if (wreck.altitude < BREAK_UP_ALTITUDE) hwshwr_crash(wreck, down);
}

void hwshwr_drift(HWSHT_ship& wreck) {
    constexpr float STATION_RANGE = 5'000;
    const bool is_contract_target = wreck.mission_id != -1;
    if (!is_contract_target && hwsh_det_distance(wreck, hwsh_player()) > HWSH_FAR) {
        hw_delete_ship(wreck);                // frees the slot; mi_ship_destroyed can still read the record
        mi_ship_destroyed(wreck, MI_NOBODY);  // every loss is reported, even if no contract needs it
        return;
    }
    hwshwr_call_salvage_ship(wreck);
    tumble_and_move(wreck);
    if (hwshmv_is_over_ground(wreck)) fall(wreck);
    const bool near_station = wreck.near_station != -1 && wreck.near_station_distance < STATION_RANGE;
    if (near_station && hwshdk_request_docking(wreck) == SC_SUCCESS)
        hwshsv_hand_in_salvage(wreck);  // pays the player if they have towed the wreck there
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
