// hw_ship_combat.cpp: how a ship attacks another one, again and again:
// 1. It approaches the target, and fires while its nose points there (HWSHCB_APPROACH).
// 2. It stays close to the target and goes on firing (HWSHCB_CLOSE_IN).
// 3. If it comes too close, it turns aside (HWSHCB_BREAK_AWAY).
// 4. It flies straight on until there is room to turn round (HWSHCB_RUN_OUT), and approaches again.
#include "ships/roles/hw_ship_combat.h"

#include <cstdlib>

#include "ships/hw_move.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/roles_local.h"
#include "weapons/guns/guns.h"
#include "weapons/guns/turrets.h"
#include "weapons/missiles.h"

// If the target is farther away than this, the ship flies there with the autopilot (HWSH_FLYING_TO) and
// doesn't fire.
static constexpr double CHASE_FROM = 50'000;
// Distances between the ship and the hull of its target at which an attack goes on to its next phase.
static constexpr double CLOSE_GAP = 600, TOO_CLOSE_GAP = 300, RUN_OUT_GAP = 1'000;

// ---- whom the ship attacks

void hwshcb_start_attack(HWSHT_ship& ship, HWSHT_ship& target, uint8_t mode) {
    ship.leg = 0;  // has no effect: only traders and miners use `leg`
    ship.order_a_kind = HWSH_TO_SHIP;
    ship.order_a_id = int32_t(target.index);
    ship.attack_phase = HWSHCB_APPROACH;
    ship.target = &target;
    ship.mode = mode;
}

bool hwshcb_resume_attack(HWSHT_ship& ship) {
    // `target` is null if the target was deleted. Its slot, order_a_id, may belong to another ship by now.
    if (!ship.target || ship.order_a_kind != HWSH_TO_SHIP || ship.order_a_id == -1) return false;
    ship.attack_phase = HWSHCB_APPROACH;
    ship.target = &hwsh_ships[ship.order_a_id];
    ship.mode = HWSH_ATTACKING;
    return true;
}

void hwshcb_drop_target(HWSHT_ship& ship) {
    ship.attack_phase = HWSHCB_AT_PEACE;
    ship.target = nullptr;
    ship.order_a_kind = ship.order_a_id = HWSH_NOWHERE;
}

// ---- the phases of an attack. The size of the target is subtracted from all distances, so that the ship
// doesn't hit a large warship.

// Returns whether the nose is less than `angle` (thousandths of a degree) off its aim.
static bool is_within(const HWMVT_aim& remaining, int32_t angle) {
    return abs(remaining.x_angle) < angle && abs(remaining.y_angle) < angle;
}

// If the ground is near, the ship begins to climb or becomes a wreck. Returns false if it has become a wreck.
static bool fly_on(HWSHT_ship& ship, float speed_step) {
    hwshmv_check_low_altitude(ship);
    if (ship.purpose == HWSH_WRECK) return false;
    if (speed_step != 0) hwsh_change_speed(ship, speed_step);
    hwmv_move(ship, ship.speed);
    return true;
}

static void start_breaking_away(HWSHT_ship& ship) {
    ship.attack_phase = HWSHCB_BREAK_AWAY;
    ship.mode_ticks = 0;
}

static void fire_if_on_target(HWSHT_ship& ship, const HWMVT_aim& remaining) {
    constexpr int32_t ON_TARGET = 10'000;
    if (is_within(remaining, ON_TARGET)) hwgn_fire_active_ship_guns(ship);
}

static void hwshcb_approach(HWSHT_ship& ship, const HWSHT_ship& target) {
    const HWMVT_aim aim = hwmv_steer_to(ship, target.object->position);
    if (hwmv_is_in_line(aim)) hwmv_level_ship(ship);
    // The ship brakes while the target is behind it.
    if (!fly_on(ship, is_within(aim, MT_TURN / 4) ? HWMV_SPEED_STEP : -HWMV_SPEED_STEP)) return;
    const double gap = double(aim.distance) - target.ship.size;
    if (gap < CLOSE_GAP) ship.attack_phase = HWSHCB_CLOSE_IN;
    if (gap < TOO_CLOSE_GAP) start_breaking_away(ship);
    fire_if_on_target(ship, aim);
}

// Subtracts the target's size twice, so that the ship leaves more room around a large target than around a
// small one.
static double det_gap_with_margin(const HWMVT_aim& aim, const HWSHT_ship& target) {
    return aim.distance - 2.0 * target.ship.size;
}

static void hwshcb_close_in(HWSHT_ship& ship, const HWSHT_ship& target) {
    constexpr double WANTED_GAP = 400;
    const HWMVT_aim aim = hwmv_steer_to(ship, target.object->position);
    const double gap = det_gap_with_margin(aim, target);
    const bool falls_behind = gap > WANTED_GAP && ship.speed < target.speed,
               overruns = gap < WANTED_GAP && target.speed < ship.speed;
    const float speed_step = falls_behind ? HWMV_SPEED_STEP : overruns ? -HWMV_SPEED_STEP : 0;
    if (!fly_on(ship, speed_step)) return;
    if (gap > CLOSE_GAP) ship.attack_phase = HWSHCB_APPROACH;
    if (gap < TOO_CLOSE_GAP) start_breaking_away(ship);
    fire_if_on_target(ship, aim);
}

// Turns the ship aside by ASIDE, and then flies straight on until the target is far enough away.
static void hwshcb_break_away(HWSHT_ship& ship, const HWSHT_ship& target) {
    constexpr int32_t ASIDE = 45'000;          // thousandths of a degree
    constexpr uint32_t TURN_IS_OVER = 45'000;  // ticks; no ship takes longer to turn by ASIDE
    HWMVT_aim aim = hwmv_det_aim_angles(*ship.object, target.object->position);
    aim.x_angle = mt_wrap_angle(aim.x_angle + ASIDE);
    aim.y_angle = mt_wrap_angle(aim.y_angle + ASIDE);
    if (++ship.mode_ticks < uint32_t(ASIDE / hwsh_det_turn_rate(ship)))
        hwmv_step_aim_angles(hwsh_det_turn_rate(ship), *ship.object, aim);
    else
        ship.mode_ticks = TURN_IS_OVER;
    hwmv_calc_axes(*ship.object);
    if (!fly_on(ship, HWMV_SPEED_STEP)) return;
    if (det_gap_with_margin(aim, target) <= TOO_CLOSE_GAP) return;
    ship.attack_phase = HWSHCB_RUN_OUT;
    ship.mode_ticks = 0;
    // After this time the ship turns back to its target, even if the target has followed it.
    ship.mode_limit = uint32_t(100 + mt_rand() % 1'000);
}

static void hwshcb_run_out(HWSHT_ship& ship, const HWSHT_ship& target) {
    const HWMVT_aim aim = hwmv_det_aim_angles(*ship.object, target.object->position);
    hwmv_calc_axes(*ship.object);
    hwmv_level_ship(ship);
    if (!fly_on(ship, HWMV_SPEED_STEP)) return;
    if (++ship.mode_ticks <= ship.mode_limit && det_gap_with_margin(aim, target) <= RUN_OUT_GAP) return;
    ship.attack_phase = HWSHCB_APPROACH;
    ship.mode_ticks = ship.mode_limit = 0;
}

// ---- when an attack begins, changes and ends

static bool has_target(const HWSHT_ship& ship) {
    return ship.target && ship.target->object;
}

static void end_attack(HWSHT_ship& ship) {
    ship.mode = HWSH_ENDED;
    ship.attack_phase = HWSHCB_AT_PEACE;
    ship.target = nullptr;
}

bool hwshcb_fight_back(HWSHT_ship& ship, uint32_t least_damage_percent) {
    constexpr double NEAR = 4'000;
    if (uint64_t(ship.damage_total) * 100 < uint64_t(least_damage_percent) * ship.damage_limit) return false;
    const HWSHCBT_found attacker = hwshcb_choose_attacker(ship);
    if (attacker.distance >= NEAR) return false;
    hwshcb_start_attack(ship, *attacker.ship, HWSH_FIGHTING_BACK);
    return true;
}

// Nobody evades the player's ship, which has slot 0.
static bool is_ship_in_the_way(const HWSHT_ship& ship) {
    return ship.near_ship > 0 && &hwsh_ships[ship.near_ship] != ship.target &&
           ship.near_ship_distance < 1'000 && ship.near_ship_ratio < 3;
}

// Follows a target that has got far away. Only ships that are here to attack others do this: all others just
// defend themselves.
static bool chase(HWSHT_ship& ship, const HWSHT_ship& target) {
    if (!hwsh_is_fighting(ship.purpose) || hwsh_det_distance(ship, target) <= CHASE_FROM) return false;
    ship.mode = HWSH_FLYING_TO;
    hwshnv_set_destination(ship, HWSH_TO_SHIP, int32_t(target.index), target.object->position, target.radius);
    return true;
}

static void launch_missile_when_due(HWSHT_ship& ship, const HWSHT_ship& target) {
    if (ship.missile_timer < ship.missile_interval) return;
    // A missile might hit the leader now. The ship tries again in the next tick.
    if (hwgn_is_leader_in_line(ship, ship.object->heading)) return;
    ship.missile_timer = 0;  // starts again even if the ship launches no missile now
    if (target.disabled || !ship.missile_rack_count) return;
    const uint32_t rack_index = uint32_t(mt_random()) % ship.missile_rack_count;
    const HWSHT_missile_rack& rack = ship.missile_racks[rack_index];
    // HWMS_CLUSTER missiles hunt other missiles, not ships.
    if (rack.loaded && rack.missiles[0] >= 0 && hwms_missile_defs[rack.missiles[0]].kind != HWMS_CLUSTER)
        hwms_create_missile(ship, rack_index);
}

void hwshcb_attack(HWSHT_ship& ship) {
    // From this damage on (per cent), the ship leaves its target and fights an attacker close by.
    constexpr uint32_t BADLY_DAMAGED = 30;
    constexpr float LEAST_ALTITUDE = 12'000;  // ships without working wings don't attack below this altitude
    if (ship.mode == HWSH_ATTACKING) hwshcb_fight_back(ship, BADLY_DAMAGED);
    if (!has_target(ship) || (ship.altitude < LEAST_ALTITUDE && !(ship.wings_ok && ship.has_wings))) {
        end_attack(ship);
        return hwmv_move(ship, ship.speed);
    }
    const HWSHT_ship& target = *ship.target;
    switch (ship.attack_phase) {
        case HWSHCB_APPROACH: hwshcb_approach(ship, target); break;
        case HWSHCB_CLOSE_IN: hwshcb_close_in(ship, target); break;
        case HWSHCB_BREAK_AWAY: hwshcb_break_away(ship, target); break;
        case HWSHCB_RUN_OUT: hwshcb_run_out(ship, target); break;
    }
    if (ship.purpose == HWSH_WRECK) return;  // the ship flew too low, and crashed
    if (hwsh_is_too_near_station(ship)) {
        ship.mode = HWSH_AVOIDING_STATION;
    } else if (is_ship_in_the_way(ship)) {
        ship.mode = HWSH_EVADING;
    } else if (hwshcb_is_out_of_reach(target)) {
        ship.mode = HWSH_ENDED;
    } else {
        chase(ship, target);
        launch_missile_when_due(ship, target);
    }
}

// ---- fights between distant ships, which nobody sees

// The ship doesn't manoeuvre, and no shots fly: hwgn_det_chance_ship_hit decides by chance whether each
// weapon hits, and deals the damage. Turrets fire in hwshcb_fire_broadside_far.
void hwshcb_attack_far(HWSHT_ship& ship) {
    if (!has_target(ship)) return end_attack(ship);
    if (hwshcb_is_out_of_reach(*ship.target)) {
        ship.mode = HWSH_ENDED;
        return;
    }
    if (chase(ship, *ship.target)) return;
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (mount.weapon != -1 && (hwgn_is_fixed(mount) || hwgn_is_heavy(mount)))
            hwgn_det_chance_ship_hit(ship, ship.target, mount);
}

void hwshcb_fire_broadside_far(HWSHT_ship& ship) {
    // A distant ship that waits to dock, to land or on patrol is still in space, so it can fire, too.
    const bool ready = hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK) ||
                       ship.mode == HWSH_DOCK_WAITING || ship.mode == HWSH_CITY_WAITING ||
                       ship.mode == HWSH_PATROL_WAITING;
    if (!ready || !has_target(ship) || hwsh_det_distance(ship, *ship.target) > CHASE_FROM) return;
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (mount.weapon != -1 && hwgn_is_turret(mount)) hwgn_det_chance_ship_hit(ship, ship.target, mount);
}
