// hw_ship_modes.cpp: flies one tick of a ship's mode, and cuts long manoeuvres of distant ships short.
#include <cstdlib>

#include "base/utility.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_land_city.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_introduction.h"
#include "ships/roles/hw_ship_mining.h"
#include "ships/roles/hw_ship_patrol.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "ships/roles/hw_ship_wreckage.h"
#include "weapons/collectors.h"
#include "weapons/guns/turrets.h"

// In modes that aren't listed here, the ship does nothing.
static void fly_mode(HWSHT_ship& ship) {
    switch (ship.mode) {
        case HWSH_ARRIVING: return hwmv_arrive_from_light_speed(ship);
        case HWSH_COASTING: return hwmv_coast_after_arrival(ship);
        case HWSH_DESTROYED: return hwmv_destroyed(ship);
        case HWSH_FLYING_TO: return hwshnv_fly_to_destination(ship);
        case HWSH_ATTACKING:
        case HWSH_FIGHTING_BACK: return hwshcb_attack(ship);
        case HWSH_CLIMBING: return hwshmv_climb_out(ship);
        case HWSH_AVOIDING_STATION: return hwst_avoid_station(ship);
        case HWSH_EVADING: return hwshmv_evade_ship(ship);

        case HWSH_DOCKING: return hwshdk_fly_to_station(ship);
        case HWSH_DOCK_TURNING: return hwshdk_turn_to_station(ship);
        case HWSH_DOCK_LINING_UP: return hwshdk_line_up_bay(ship);
        case HWSH_DOCK_ENTERING: return hwshdk_enter_bay(ship);
        case HWSH_DOCKED: return hwshdk_docked(ship);
        case HWSH_LAUNCHING: return hwshdk_launch_ship(ship);
        case HWSH_DEPARTING: return hwshdk_depart(ship);
        case HWSH_DEPARTING_FAST: return hwshdk_depart_fast(ship);

        case HWSH_LANDING: return hwshld_stop_and_level(ship);
        case HWSH_LAND_LOWERING_GEAR: return hwshld_lower_gear(ship);
        case HWSH_LAND_CHOOSING: return hwshld_choose_descent(ship);
        case HWSH_LAND_DESCENDING: return hwshld_descend(ship);
        case HWSH_LAND_TOUCHING_DOWN: return hwshld_touch_down(ship);
        case HWSH_LAND_SETTLING: return hwshld_settle(ship);
        case HWSH_LANDED:
        case HWSH_LANDED_AT_CITY: return hwshld_landed(ship);
        case HWSH_TAKING_OFF: return hwshld_start_take_off(ship);
        case HWSH_TAKE_OFF_LIFTING: return hwshld_lift_off(ship);
        case HWSH_TAKE_OFF_CLIMBING: return hwshld_climb_away(ship);
        case HWSH_TAKE_OFF_LEAVING: return hwshld_fly_off(ship);

        case HWSH_CITY_FLYING_TO: return hwshld_fly_to_city(ship);
        case HWSH_CITY_CLIMBING: return hwshld_climb_to_approach(ship);
        case HWSH_CITY_FLYING_OVER: return hwshld_fly_over_spot(ship);
        case HWSH_CITY_DESCENDING: return hwshld_descend_to_spot(ship);

        case HWSH_JUMPING_OUT: return hwshmv_jump_out(ship);
        case HWSH_JUMPING_IN: return hwshmv_jump_in(ship);

        case HWSH_COLLECTING: return hwex_attack_debris(ship);

        case HWSH_INTRO_WAITING: return hwshin_intro_wait(ship);
        case HWSH_INTRO_SHOWING: return hwshin_intro_show(ship);
        case HWSH_INTRO_HOLDING: return hwshin_intro_hold(ship);
        case HWSH_INTRO_GLIDING: return hwshin_intro_glide(ship);

        case HWSH_TUMBLING_PITCH:
        case HWSH_TUMBLING_YAW:
        case HWSH_TUMBLING_YAW2:
        case HWSH_DRIFTING: return hwshwr_drift(ship);

        case HWSH_PATROLLING:
        case HWSH_PATROL_FLYING_TO:
        case HWSH_PATROL_CRUISING: return hwshpt_patrol(ship);

        case HWSH_FORMATION_CLOSING:
        case HWSH_FORMATION_HOLDING:
        case HWSH_FORMATION_CATCHING_UP:
        case HWSH_FORMATION_HOVERING: return hwshsql_fly_formation(ship);

        case HWSH_MINE_APPROACHING: return hwshmn_approach_asteroid(ship);
        case HWSH_MINE_WORKING: return hwshmn_mine_asteroid(ship);
        case HWSH_MINE_PROSPECTING: return hwshmn_prospect(ship);
        default:
            if (hwsh_mode_within(ship.mode, HWSH_SALVAGING, HWSH_SALVAGE_LAST)) hwshsv_salvage_mode(ship);
    }
}

static void cool_guns(HWSHT_ship& ship) {
    if (--ship.gun_heat >= 0) return;
    ship.gun_heat = 0;
    ship.heat_step = abs(ship.heat_step);  // guns that were overheated can fire again
}

// ---- distant ships

static void stop_in(HWSHT_ship& ship, uint8_t mode) {
    ship.speed = ship.acceleration = 0;
    ship.mode = mode;
}

// Counts the ticks, and returns true when a distant ship has waited as long as the flight into its bay or to
// the city would take.
static bool has_waited(HWSHT_ship& ship) {
    constexpr uint32_t FLIGHT_TICKS = 1'800;
    ship.mode_ticks += ship.elapsed_ticks;
    return ship.mode_ticks > FLIGHT_TICKS;
}

// Replaces the manoeuvre of a distant ship by its result, because the player can't see it. In fights chance
// decides.
static void cut_mode_short(HWSHT_ship& ship) {
    const uint8_t mode = ship.mode;
    const auto within = [mode](uint8_t first, uint8_t last) { return hwsh_mode_within(mode, first, last); };
    if (within(HWSH_CLIMBING, HWSH_EVADING) || within(HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING) ||
        mode == HWSH_COLLECTING) {
        ship.mode = HWSH_ENDED;
    } else if (mode == HWSH_DOCKING) {
        ship.mode = HWSH_DOCK_WAITING;
    } else if (within(HWSH_DOCK_TURNING, HWSH_DOCK_ENTERING)) {
        ship.mode = HWSH_DOCKED;
    } else if (within(HWSH_LAUNCHING, HWSH_DEPARTING_FAST)) {
        ship.mode = HWSH_ENDED;
        hwshdk_release_bay(ship);
    } else if (mode == HWSH_DOCK_WAITING) {
        stop_in(ship, mode);
        if (has_waited(ship) && ship.dest_kind == HWSH_TO_STATION) hwshdk_dock_at_station(ship, ship.dest_id);
    } else if (within(HWSH_LANDING, HWSH_LAND_SETTLING)) {
        stop_in(ship, HWSH_LANDED);
    } else if (mode == HWSH_CITY_FLYING_TO) {
        stop_in(ship, HWSH_CITY_WAITING);
    } else if (within(HWSH_CITY_CLIMBING, HWSH_CITY_ON_PAD) ||
               (mode == HWSH_CITY_WAITING && has_waited(ship))) {
        stop_in(ship, HWSH_LANDED_AT_CITY);
    } else if (mode == HWSH_PATROL_CRUISING) {
        ship.mode = HWSH_PATROL_WAITING;
    } else if (mode == HWSH_PATROL_WAITING) {
        hwshpt_patrol(ship);
    } else if (within(HWSH_ATTACKING, HWSH_FIGHTING_BACK)) {
        hwshcb_attack_far(ship);
    } else if (within(HWSH_SALVAGING, HWSH_SALVAGE_LAST)) {
        hwshsv_skip_salvage_mode(ship);
    } else if (within(HWSH_FORMATION_CLOSING, HWSH_FORMATION_IDLE) || mode == HWSH_FORMATION_HOVERING) {
        hwshsql_fly_formation(ship);
    }
    hwshcb_fire_broadside_far(ship);  // only has an effect while the ship fights or waits
}

// Called when the player has come near a distant ship. Distant ships don't really fly their manoeuvres, so
// the ship may have to be moved to where its mode says that it is, such as its docking bay.
static void come_into_range(HWSHT_ship& ship) {
    const uint8_t mode = ship.mode;
    if (hwsh_mode_within(mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK)) {
        hwshmv_place_on_reentry(ship);
    } else if (hwsh_mode_within(mode, HWSH_DOCKING, HWSH_DOCKED)) {
        hwshdk_place_in_bay(ship);
    } else if (mode == HWSH_DOCK_WAITING) {
        hwshmv_place_on_reentry(ship);
        ship.mode = HWSH_DOCKING;
    } else if (hwsh_mode_within(mode, HWSH_LANDED_AT_CITY, HWSH_CITY_ON_PAD)) {
        hwshld_place_on_landing_site(ship);
        ship.mode = HWSH_TAKING_OFF;
    } else if (mode == HWSH_PATROL_WAITING) {  // only distant ships wait, and this one is near now
        ship.mode = HWSH_PATROL_FLYING_TO;
        ship.mode_ticks = 0;
    } else if (mode == HWSH_COLLECTING) {
        ship.mode = HWSH_ENDED;  // the debris may be gone, so the ship chooses something else to do
    }
}

void hwshmv_move_ship_mode(HWSHT_ship& ship) {
    const bool is_distant = ship.player_distance >= HWSH_FAR, was_distant = ship.far;
    // A ship still counts as distant in the tick in which the player comes near.
    const bool counts_as_distant = is_distant || was_distant;
    if (counts_as_distant) cut_mode_short(ship);
    if (!ship.object) return;
    if (was_distant && !is_distant) come_into_range(ship);
    // A distant ship has already fought in cut_mode_short, where chance decides. Ships in a formation and
    // tugs have also made a step there, and make a second one now.
    const bool has_fought =
        counts_as_distant && hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK);
    if (!has_fought) fly_mode(ship);
    if (!ship.object || ship.purpose == HWSH_WRECK) return;
    hwgn_ctrl_turrets(ship);
    cool_guns(ship);
}

// ---- the player's ship

// In modes outside these ranges the player steers, or something else moves the ship: in HWSH_TOWED, for
// example, a tug.
static bool is_flown_for_player(uint8_t mode) {
    constexpr uint8_t RANGES[][2] = {
        {HWSH_ARRIVING, HWSH_FIGHTING_BACK},
        {HWSH_DOCKING, HWSH_LANDED_AT_CITY},
        {HWSH_CITY_CLIMBING, HWSH_JUMPING_IN},
        {HWSH_TUMBLING_PITCH, HWSH_DRIFTING},
        {HWSH_FORMATION_CLOSING, HWSH_FORMATION_CATCHING_UP},
    };
    for (const auto& [first, last] : RANGES)
        if (hwsh_mode_within(mode, first, last)) return true;
    return false;
}

void hw_determine_move_ship(HWSHT_ship& ship) {
    UT_TRACE("1 %d - %d - %d - %d -----------------", ship.mode, ship.attack_phase, ship.ship.type, 0);
    UT_PERF("hw_move_ships");
    if (is_flown_for_player(ship.mode)) fly_mode(ship);
    hwshdk_release_unused_bay(ship);
    hwshdm_prune_hit_list(ship);
    cool_guns(ship);
}
