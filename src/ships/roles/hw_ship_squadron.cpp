// hw_ship_squadron.cpp: what a ship of the player's squadron does. "The leader" is the player's ship.
// 1. It flies to its place beside the leader (HWSH_FORMATION_CLOSING) and stays there
//    (HWSH_FORMATION_HOLDING). If the leader gets far ahead, the ship follows with the autopilot
//    (HWSH_FORMATION_CATCHING_UP).
// 2. When the leader docks, the ship docks, too, and launches when the leader does. When the leader lands on
//    a planet, the ship waits in the sky (HWSH_FORMATION_HOVERING).
// 3. If the ship is attacked, it fights back. The player can also command it to attack, to tow a wreck or to
//    dock. Then it returns to the formation.
// 4. If the ship becomes a wreck and is towed into a station, it is repaired and returns.
// A ship that has lost its leader leaves the system.
#include "ships/roles/hw_ship_squadron.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_lights.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/roles_local.h"
#include "surface/fractal.h"

HWSHSQLT_squadron_ship* hwshsql_squadron_ships;
int32_t hwshsql_squadron_count;

// ---- the list

HWSHSQLT_squadron_ship* hwshsql_find_entry(int slot) {
    for (HWSHSQLT_squadron_ship& entry : std::span(hwshsql_squadron_ships, size_t(hwshsql_squadron_count)))
        if (entry.ship_index == slot && entry.status != HWSHSQL_LEFT) return &entry;
    return nullptr;
}

void hwshsql_remove_squadron_ship(int slot) {
    while (HWSHSQLT_squadron_ship* entry = hwshsql_find_entry(slot)) entry->status = HWSHSQL_LEFT;
}

void hwshsql_send_away(HWSHT_ship& ship) {
    hwshsql_remove_squadron_ship(int(ship.index));
    if (ship.mode != HWSH_JUMPING_OUT) hwsh_leave_system(ship);
}

// ---- commands of the player

// A ship can't be sent to a target or wreck farther away than this.
static constexpr double COMMAND_RANGE = 20'000;
// Values of lights_angle: the police lights are off, or begin to turn at the angle 0.
static constexpr int32_t LIGHTS_OFF = -1, LIGHTS_ON = 0;

static void stand_down(HWSHT_ship& ship, uint8_t mode) {
    hwshcb_drop_target(ship);
    ship.lights_angle = LIGHTS_OFF;
    ship.mode = mode;
}

bool hwshsql_order_attack(HWSHT_ship& ship, HWSHT_ship& target) {
    if (!hwsh_is_pirate(target.purpose) && !hwsh_is_alien(target.purpose)) return false;
    if (hwsh_det_distance(ship, target) >= COMMAND_RANGE) return false;
    hwshsv_release_salvage(ship);
    hwshcb_start_attack(ship, target);
    ship.lights_angle = LIGHTS_ON;
    return true;
}

int hwshsql_order_salvage(HWSHT_ship& ship, HWSHT_ship& wreck) {
    if (!hwshsv_can_tow(ship, wreck)) return SC_SALVAGE_TOO_LARGE;
    if (!hwshsv_is_adrift(wreck) || hwsh_det_distance(ship, wreck) >= COMMAND_RANGE)
        return SC_NOTHING_TO_SALVAGE;
    // The ship would forget the wreck while it flies away from the station.
    if (hwsh_is_too_near_station(ship)) return SC_TOO_CLOSE_TO_STATION;
    hwshsv_release_salvage(ship);
    hwshcb_drop_target(ship);
    hwshsv_start_salvage(ship, wreck);
    return SC_SUCCESS;
}

void hwshsql_order_form_up(HWSHT_ship& ship) {
    // The ship forgets who has hit it, or it would attack these ships again. It never attacks its leader, so
    // hits by the leader can stay in the list.
    for (HWSHT_hit& hit : ship.hit_list)
        if (hit.attacker != ship.leader) hit = {-1, 0, 0, {}};
    hwshsv_release_salvage(ship);
    stand_down(ship, HWSH_FORMATION_CLOSING);
}

bool hwshsql_order_dock(HWSHT_ship& ship) {
    if (ship.near_station == -1 || hwsh_is_too_near_station(ship)) return false;
    hwshsv_release_salvage(ship);
    hwshnv_set_station_destination(ship, ship.near_station);
    stand_down(ship, HWSH_FLYING_TO);
    return true;
}

// ---- the formation

static constexpr float AT_PLACE = 100;     // at this distance a ship has reached its place in the formation
static constexpr float SPEED_STEP = 0.4f;  // change of speed in one tick: ships of a squadron accelerate fast

static bool is_docking(const HWSHT_ship& ship) {
    return hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_DOCKED);
}

// Lets the ship dock with its leader, or hover in the air while the leader lands or is on the ground. Returns
// false if the leader does neither, or is too far away.
static bool hwshsql_follow_leader(HWSHT_ship& ship, const HWSHT_ship& leader) {
    constexpr double NEAR = 1'500;
    if (hwsh_det_distance(ship, leader) > NEAR) return false;
    // While the leader has no docking bay yet, leader.station is -1, and the ship flies to its own nearest
    // station.
    if (const int station = leader.station != -1 ? leader.station : ship.near_station;
        is_docking(leader) && station != -1) {
        hwshnv_set_station_destination(ship, station);
        ship.mode = HWSH_DOCKING;
        return true;
    }
    if (!hwsh_mode_within(leader.mode, HWSH_LANDING, HWSH_LANDED_AT_CITY) &&
        !hwsh_mode_within(leader.mode, HWSH_CITY_FLYING_TO, HWSH_CITY_ON_PAD))
        return false;
    if (ship.mode != HWSH_FORMATION_HOVERING) ship.mode_ticks = 0;  // brake_to_hover begins
    ship.mode = HWSH_FORMATION_HOVERING;
    return true;
}

static HWMVT_aim hwshsql_steer_to_slot(HWSHT_ship& ship, const HWSHT_ship& leader) {
    constexpr float LOW = 7'000;  // altitude
    const HWMVT_aim aim = hwmv_steer_to(ship, hwsh_det_world_point(leader, ship.formation_offset));
    if (hwmv_is_in_line(aim)) {
        // In spite of its name, hwmv_align_up turns the belly. So the ship rolls like its leader.
        if (!fr_surface_active || ship.altitude > LOW)
            hwmv_align_up(ship, hwsh_det_belly_direction(leader), HWMV_ROUGHLY);
        else
            hwmv_level_ship(ship);
    }
    hwshmv_check_low_altitude(ship);  // may make the ship climb, or turn it into a wreck
    return aim;
}

static void adapt_speed(HWSHT_ship& ship, const HWSHT_ship& leader, const HWMVT_aim& place, bool at_place) {
    if (!at_place) {
        const bool behind = abs(place.x_angle) > 90'000 || abs(place.y_angle) > 90'000;
        hwsh_change_speed(ship, behind ? -SPEED_STEP : SPEED_STEP);
    } else if (fabsf(leader.speed) >= hwsh_det_top_speed(ship)) {
        hwsh_change_speed(ship, SPEED_STEP);
    } else {
        ship.acceleration = 0;
        ship.speed = leader.speed;
    }
}

static void keep_place(HWSHT_ship& ship, const HWSHT_ship& leader) {
    const bool at_place = ship.mode != HWSH_FORMATION_CLOSING;
    const HWMVT_aim place = hwshsql_steer_to_slot(ship, leader);
    if (ship.purpose == HWSH_WRECK) return;  // the ship flew too low, and crashed
    adapt_speed(ship, leader, place, at_place);
    hwmv_move(ship, ship.speed);

    // These lines can replace HWSH_CLIMBING, which hwshsql_steer_to_slot sets near the ground. While the ship
    // keeps its place, the next tick sets that mode again.
    if (!at_place && place.distance < AT_PLACE) ship.mode = HWSH_FORMATION_HOLDING;
    if (at_place && place.distance > AT_PLACE) ship.mode = HWSH_FORMATION_CLOSING;
    // If the leader is too far ahead, the ship follows with its autopilot. It does so sooner if the leader
    // flies with the autopilot, too, and so gets away fast.
    if (place.distance > (leader.mode == HWSH_FLYING_TO ? 10'000 : 30'000))
        ship.mode = HWSH_FORMATION_CATCHING_UP;
    hwshsql_follow_leader(ship, leader);  // docks or hovers if the leader is docking or landing
}

static void catch_up(HWSHT_ship& ship, const HWSHT_ship& leader) {
    hwshnv_set_destination(ship, HWSH_TO_SHIP, ship.leader, leader.object->position, leader.radius);
    hwshnv_fly_to_destination(ship);
    if (!hwsh_has_arrived(ship)) return;
    ship.mode_ticks = 0;
    ship.mode = HWSH_FORMATION_CLOSING;
}

static void brake_to_hover(HWSHT_ship& ship) {
    // Here mode_ticks isn't a time, but says how far the ship has braked, up to STILL.
    constexpr uint32_t STEP = 5'000, STILL = 90'000;
    ship.mode_ticks = std::min(ship.mode_ticks + STEP, STILL);
    if (ship.mode_ticks < STILL) {
        hwsh_change_speed(ship, -HWMV_SPEED_STEP);
        hwmv_move(ship, ship.speed);
        return;
    }
    // Nothing moves the ship now. Its speed and acceleration only make the flames of its engines visible.
    ship.speed = 0.7f * ship.max_speed;
    ship.acceleration = -SPEED_STEP;
}

static void hover(HWSHT_ship& ship, const HWSHT_ship& leader) {
    constexpr float LEAST_ALTITUDE = 2'600;
    brake_to_hover(ship);
    hwmv_align_up(ship, hwshld_det_down(ship.object->position), HWMV_ROUGHLY);  // belly to the ground
    if (ship.altitude < LEAST_ALTITUDE)
        ship.mode = HWSH_CLIMBING;
    else if (!ship.wings_ok)  // without wings a ship can't stay in the air of a planet
        hwshdm_make_wreck(ship);
    else if (hwshsql_follow_leader(ship, leader))
        return;  // hwshsql_follow_leader has set the mode: to hover on, or to dock
    else
        ship.mode = HWSH_FORMATION_CLOSING;
    ship.acceleration = HWMV_SPEED_STEP;  // no longer brakes
}

static bool fight_attacker(HWSHT_ship& ship) {
    if (ship.mode == HWSH_FORMATION_CATCHING_UP || hwsh_is_distant(ship)) return false;
    const HWSHCBT_found attacker = hwshcb_choose_attacker(ship);
    if (!attacker.ship) return false;
    hwshcb_start_attack(ship, *attacker.ship, HWSH_FIGHTING_BACK);
    // Clears order A, the target to which the ship would return after an interruption. So if it must evade
    // something during this fight, it returns to the formation afterwards.
    ship.order_a_kind = ship.order_a_id = HWSH_NOWHERE;
    ship.lights_angle = LIGHTS_ON;
    return true;
}

// Returns the ship's leader. If the ship has no leader any more, sends it away and returns null.
static const HWSHT_ship* hwshsql_check_leader(HWSHT_ship& ship) {
    if (ship.leader != -1 && hwsh_ships[ship.leader].object) return &hwsh_ships[ship.leader];
    hwshsql_send_away(ship);
    return nullptr;
}

void hwshsql_fly_formation(HWSHT_ship& ship) {
    const HWSHT_ship* leader = hwshsql_check_leader(ship);
    if (!leader) return;
    // A squadron stays with the player's ship (`user` is 1) even if the player's ship is a wreck. If any
    // other leader is a wreck, the ship leaves the system. At present there are no other leaders.
    if (!leader->user && hwshsv_is_adrift(*leader)) return hwshsql_send_away(ship);
    if (fight_attacker(ship)) return;
    switch (ship.mode) {
        case HWSH_FORMATION_CLOSING:
        case HWSH_FORMATION_HOLDING: return keep_place(ship, *leader);
        case HWSH_FORMATION_CATCHING_UP: return catch_up(ship, *leader);
        case HWSH_FORMATION_HOVERING: return hover(ship, *leader);
    }
}

// ---- choosing the next mode

static void refit(HWSHT_ship& ship, uint8_t mode) {
    constexpr int WEAPON_GRADE = 3;
    ship.mode = mode;
    hwshdm_repair_ship(ship);
    hwsh_load_missile_racks(ship, WEAPON_GRADE, sl_system_race);
}

static bool must_stop_fighting(const HWSHT_ship& ship) {
    if (hwsh_is_distant(ship) && hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_EVADING)) return true;
    if (ship.mode != HWSH_FIGHTING_BACK || !ship.target) return false;
    return hwshsv_is_adrift(*ship.target) || hwsh_det_distance(ship, *ship.target) > COMMAND_RANGE;
}

static bool must_avoid_station(const HWSHT_ship& ship) {
    return !hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_LAUNCHING) && hwsh_is_too_near_station(ship) &&
           !hwsh_is_distant(ship);
}

// Called before the ship moves. Ends its fight or its stay at a station when it is time, and keeps it away
// from stations. Returns true if the ship stays in its bay and must not move in this tick.
static bool hwshsql_check_docking(HWSHT_ship& ship) {
    const HWSHT_ship* leader = hwshsql_check_leader(ship);
    if (!leader || ship.mode == HWSH_JUMPING_OUT) return false;
    if (must_stop_fighting(ship)) {
        stand_down(ship, HWSH_FORMATION_CLOSING);
    } else if (ship.mode == HWSH_DOCKED) {
        if (is_docking(*leader)) return true;  // also true while the leader is docked
        refit(ship, HWSH_LAUNCHING);
    } else if (ship.mode == HWSH_DEPARTING || ship.mode == HWSH_DEPARTING_FAST) {
        ship.mode = HWSH_FORMATION_CLOSING;
    } else if (ship.mode == HWSH_DOCK_WAITING) {  // far from the player, ships wait instead of docking
        refit(ship, HWSH_FORMATION_CLOSING);
    } else if (must_avoid_station(ship)) {
        hwshsv_release_salvage(ship);
        ship.mode = HWSH_AVOIDING_STATION;
    }
    return false;
}

static void resume_attack_or_formation(HWSHT_ship& ship) {
    if (hwshcb_resume_attack(ship))
        ship.lights_angle = LIGHTS_ON;
    else
        stand_down(ship, HWSH_FORMATION_CLOSING);
}

void hwshsql_squadron(HWSHT_ship& ship) {
    hwshpl_turn_lights(ship);
    const uint8_t previous_mode = ship.mode;
    const bool stays_in_bay = hwshsql_check_docking(ship);
    if (!stays_in_bay) hwshmv_move_ship_mode(ship);
    if (!ship.object || !hwsh_is_squadron(ship.purpose) || ship.mode != HWSH_ENDED) return;

    ship.lights_angle = LIGHTS_OFF;
    if (previous_mode == HWSH_FLYING_TO && ship.dest_kind == HWSH_TO_STATION) {
        ship.mode = HWSH_DOCKING;
    } else if (hwsh_is_interruption(previous_mode) || previous_mode == HWSH_LAUNCHING) {
        resume_attack_or_formation(ship);  // after avoiding a station, for example
    } else if (previous_mode == HWSH_ATTACKING || previous_mode == HWSH_FIGHTING_BACK ||
               previous_mode == HWSH_PATROL_WAITING || previous_mode == HWSH_JUMPING_IN) {
        ship.mode = HWSH_FORMATION_CLOSING;
    } else if (hwsh_mode_within(previous_mode, HWSH_DOCKING, HWSH_DOCKED)) {
        refit(ship, HWSH_LAUNCHING);
    } else if (previous_mode == HWSH_JUMPING_OUT) {
        hw_delete_ship(ship);
    } else if (hwsh_mode_within(previous_mode, HWSH_FORMATION_CLOSING, HWSH_FORMATION_IDLE)) {
        ship.mode = previous_mode;  // the formation goes on until the leader or a command ends it
    } else {
        HWSH_UNKNOWN_MODE(__func__, ship, previous_mode);
        hwshsql_send_away(ship);
    }
}

void hwshwr_squadron_rescue(HWSHT_ship& ship) {
    const uint8_t previous_mode = ship.mode;
    hwshmv_move_ship_mode(ship);  // sets the mode to HWSH_ENDED when the ship's time in the bay is over
    if (!ship.object || ship.purpose != HWSH_SQUADRON_RESCUE || ship.mode != HWSH_ENDED) return;
    const HWSHSQLT_squadron_ship* entry = hwshsql_find_entry(int(ship.index));
    // This should never happen: the ship isn't in the squadron's list, or wasn't in a docking bay.
    if (!entry || !hwsh_was_at_station(previous_mode)) {
        if (entry)
            HWSH_UNKNOWN_MODE(__func__, ship, previous_mode);
        else
            UT_ERROR("Could not Find Squadron Ship ID %d %x", hwshsql_squadron_count, ship.index);
        return hwshdm_destroy_all_components(ship, nullptr);
    }
    ship.purpose = entry->saved_purpose;
    hwshcb_drop_target(ship);  // forgets the tug that has brought the ship here
    ship.lights_angle = LIGHTS_OFF;
    refit(ship, HWSH_LAUNCHING);
    UT_TRACE("Rescued Ship %d - %x", ship.index, unsigned(ship.purpose));
}
