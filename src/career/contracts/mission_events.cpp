#include "career/contracts/mission_events.h"

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/mission_local.h"
#include "player/screen_mode.h"

uint32_t mi_last_second;

static bool check_type(const MIT_mission& mission) {
    if (mission.type >= MI_TYPES)
        UT_ERROR("Unrecognised Mission Type %x", mission.type);
    else if (mission.employer >= MI_EMPLOYERS)
        UT_ERROR("Unrecognised Employer %x", mission.employer);
    else
        return true;
    return false;
}

// Calls `handle` for each accepted contract. `handle` may remove the contract from the array.
template <typename Handler>
static void for_each_accepted(Handler handle) {
    for (int i = 0; i < miwn_user_mission_count;) {
        const int before = miwn_user_mission_count;
        handle(miwn_user_missions[i]);
        if (miwn_user_mission_count == before) ++i;
    }
}

void mi_update_user_mission_elapsed_time() {
    if (main_seconds == mi_last_second || op_options_active || ct_paused) return;
    mi_last_second = main_seconds;
    for_each_accepted([](MIT_mission& mission) {
        if (++mission.elapsed > mission.duration && check_type(mission))
            mi_types[mission.type].expire(mission);
    });
}

// ---- activating a contract: creating its ships in the current system

void mi_activate_mission(MIT_mission& mission) {
    if (check_type(mission) && mi_types[mission.type].activate) mi_types[mission.type].activate(mission);
}

void sl_activate_system_missions() {
    for (MIT_mission& mission : mi_accepted()) {
        mission.activated = 0;
        if (mission.dest_star == sl_cur_star_id) mi_activate_mission(mission);
    }
}

bool mi_activate_waiting_mission() {
    for (MIT_mission& mission : mi_accepted()) {
        if (mission.dest_star != sl_cur_star_id || mission.activated) continue;
        if (!check_type(mission) || !mi_types[mission.type].activate) continue;
        mi_activate_mission(mission);
        return true;
    }
    return false;
}

// ---- ships are lost

static void mi_update_non_mission_ship(HWSHT_ship& ship, int attacker, uint32_t state) {
    for_each_accepted([&](MIT_mission& mission) {
        if (mission.dest_star == sl_cur_star_id && check_type(mission) && mission.type == MI_PURGE)
            misp_update_system_purge(mission, ship, attacker, state);
    });
}

static void report_ship(HWSHT_ship& ship, int attacker, uint32_t by_player, uint32_t by_other) {
    UT_TRACE("Mission ID %x %x", ship.mission_id, ship.mission_target);
    // -1: no contract names this ship. But the player may have a contract to destroy any pirates or raiders.
    if (ship.mission_id == -1) return mi_update_non_mission_ship(ship, attacker, by_player);
    MIT_mission* mission = mi_find_user_mission(ship.mission_id);
    if (!mission) return UT_ERROR("Unable to find Mission %x", ship.mission_id);
    if (!check_type(*mission) || uint32_t(ship.mission_target) >= mission->target_count) return;
    MIT_mission_target& target = mission->targets[ship.mission_target];
    if (target.state != MI_ACTIVE) return;  // this ship was reported before
    target.state = attacker == 0 ? by_player : by_other;
    if (const auto changed = mi_types[mission->type].target_changed) changed(*mission);
}

void mi_ship_destroyed(HWSHT_ship& ship, int attacker) {
    report_ship(ship, attacker, MI_DESTROYED, MI_DESTROYED_BY_OTHER);
}

void mi_ship_salvaged(HWSHT_ship& ship, int capturer) {
    if (sl_system_race == SL_HUMAN)
        report_ship(ship, capturer, MI_CAPTURED, MI_CAPTURED_BY_OTHER);
    else
        report_ship(ship, capturer, MI_HANDED_TO_ALIENS, MI_HANDED_TO_ALIENS_BY_OTHER);
}

void mi_ship_carried_off(HWSHT_ship& ship, const HWSHT_ship& raider) {
    const uint32_t state =
        hwsh_is_alien(raider.purpose) ? MI_HANDED_TO_ALIENS_BY_OTHER : MI_CAPTURED_BY_OTHER;
    // Other ships don't matter: contracts to destroy any pirates or raiders only count what the player's side
    // does.
    if (ship.mission_id != -1) report_ship(ship, int(raider.index), state, state);
}

// ---- the player reaches a place

void mi_ship_docked(int planet) {
    UT_TRACE("Ship Docked");
    for_each_accepted([=](MIT_mission& mission) {
        if (mission.type == MI_DELIVER) mi_complete_deliver_mission(mission, sl_cur_star_id, planet);
    });
}

void mi_planet_visited(int star, int planet) {
    UT_TRACE("Planet Visited %d %d", star, planet);
    for_each_accepted([=](MIT_mission& mission) {
        if (mission.type == MI_RECONNOITRE_SYSTEM) mi_update_reconnoitre_system(mission, star, planet);
    });
}

void mi_city_visited(int star, int planet, int settlement) {
    UT_TRACE("City Visited %d %d %d", star, planet, settlement);
    for_each_accepted([=](MIT_mission& mission) {
        if (mission.type == MI_RECONNOITRE_PLANET)
            mi_update_reconnoitre_planet(mission, star, planet, settlement);
    });
}
