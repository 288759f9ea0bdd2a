// hw_ship_combat.cpp: how a ship attacks another one, again and again:
// 1. It approaches the target (HWSHCB_APPROACH).
// 2. It stays close to the target and fires (HWSHCB_CLOSE_IN).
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

// Makes the ship attack the target. Stores the target's slot in order_a_id, so that the ship can go back to
// it after an interruption.
void hwshcb_start_attack(HWSHT_ship& ship, HWSHT_ship& target, uint8_t mode) {
    ship.leg = 0;
    ship.order_a_kind = HWSH_TO_SHIP;
    ship.order_a_id = int32_t(target.index);
    ship.attack_phase = HWSHCB_APPROACH;
    ship.target = &target;
    ship.mode = mode;
}

// Makes the ship go back to the target that hwshcb_start_attack has stored.
bool hwshcb_resume_attack(HWSHT_ship& ship) {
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

// Returns whether the ship must turn by less than this angle (thousandths of a degree) to point at its aim.
static bool is_within(const HWMVT_aim& remaining, int32_t angle) {
    return abs(remaining.x_angle) < angle && abs(remaining.y_angle) < angle;
}

// Moves the ship ahead for one tick, after changing its speed by `speed_step`. If the ground is near, the
// ship begins to climb or becomes a wreck. Returns false if it has become a wreck.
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

// Fires the fixed guns if the nose points at the target, give or take 10 degrees.
static void fire_if_on_target(HWSHT_ship& ship, const HWMVT_aim& remaining) {
    if (is_within(remaining, 10'000)) hwgn_fire_active_ship_guns(ship);
}

// Moves the ship for one tick towards its target, and fires when the nose points at it. The ship speeds up,
// but brakes while the target is behind it.
static void hwshcb_approach(HWSHT_ship& ship, const HWSHT_ship& target) {
    const HWMVT_aim aim = hwmv_steer_to(ship, target.object->position);
    if (hwmv_is_in_line(aim)) hwmv_level_ship(ship);
    if (!fly_on(ship, is_within(aim, 90'000) ? HWMV_SPEED_STEP : -HWMV_SPEED_STEP)) return;
    const double gap = double(aim.distance) - target.ship.size;
    if (gap < CLOSE_GAP) ship.attack_phase = HWSHCB_CLOSE_IN;
    if (gap < TOO_CLOSE_GAP) start_breaking_away(ship);
    fire_if_on_target(ship, aim);
}

// Returns the ship's distance from the target, minus twice the target's size. So the ship leaves more room
// around a large target than around a small one.
static double det_gap_with_margin(const HWMVT_aim& aim, const HWSHT_ship& target) {
    return aim.distance - 2.0 * target.ship.size;
}

// Keeps the ship close to its target for one tick, and fires. Adapts the speed to keep a constant gap to the
// target. If the gap gets too wide, the ship approaches again; if it gets too narrow, the ship turns aside.
static void hwshcb_close_in(HWSHT_ship& ship, const HWSHT_ship& target) {
    constexpr double WANTED_GAP = 400;
    const HWMVT_aim aim = hwmv_steer_to(ship, target.object->position);
    const double gap = det_gap_with_margin(aim, target);
    const bool falls_behind = gap > WANTED_GAP && ship.speed < target.speed,
               overruns = gap < WANTED_GAP && target.speed < ship.speed;
    const float speed_step = falls_behind ? HWMV_SPEED_STEP : overruns ? -HWMV_SPEED_STEP : 0;
    if (!fly_on(ship, speed_step)) return;  // the ship flew too low, and is a wreck now
    if (gap > CLOSE_GAP) ship.attack_phase = HWSHCB_APPROACH;
    if (gap < TOO_CLOSE_GAP) start_breaking_away(ship);
    fire_if_on_target(ship, aim);
}

// Turns the ship one step aside, because it would otherwise ram its target. After a turn of 45 degrees the
// ship flies straight on. When the target is far enough away, even during the turn, the phase HWSHCB_RUN_OUT
// begins.
static void hwshcb_break_away(HWSHT_ship& ship, const HWSHT_ship& target) {
    constexpr int32_t ASIDE = 45'000;          // thousandths of a degree
    constexpr uint32_t TURN_IS_OVER = 45'000;  // ticks; no turn takes longer
    HWMVT_aim aim = hwmv_det_aim_angles(*ship.object, target.object->position);
    aim.x_angle = mt_wrap_angle(aim.x_angle + ASIDE);
    aim.y_angle = mt_wrap_angle(aim.y_angle + ASIDE);
    if (++ship.mode_ticks < uint32_t(ASIDE / hwsh_det_turn_rate(ship)))
        hwmv_step_aim_angles(hwsh_det_turn_rate(ship), *ship.object, aim);
    else
        ship.mode_ticks = TURN_IS_OVER;  // so that the ship doesn't begin to turn again
    hwmv_calc_axes(*ship.object);
    if (!fly_on(ship, HWMV_SPEED_STEP)) return;  // the ship flew too low, and is a wreck now
    if (det_gap_with_margin(aim, target) <= TOO_CLOSE_GAP) return;  // still too close to the target
    ship.attack_phase = HWSHCB_RUN_OUT;
    ship.mode_ticks = 0;
    ship.mode_limit = uint32_t(100 + mt_rand() % 1'000);  // ticks until the ship turns back to the target
}

// Moves the ship straight on for one tick. After mode_limit ticks, or when the ship is far enough from its
// target, it attacks again.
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

// Makes the ship fight back if it has at least this much damage and its worst attacker is near. Returns true
// if the ship fights back.
bool hwshcb_fight_back(HWSHT_ship& ship, uint32_t least_damage_percent) {
    constexpr double NEAR = 4'000;
    if (uint64_t(ship.damage_total) * 100 < uint64_t(least_damage_percent) * ship.damage_limit) return false;
    const HWSHCBT_found attacker = hwshcb_choose_attacker(ship);
    if (attacker.distance >= NEAR) return false;
    hwshcb_start_attack(ship, *attacker.ship, HWSH_FIGHTING_BACK);
    return true;
}

// Returns whether another ship, which isn't the target, is so near that this ship must evade it. Nobody
// evades the player's ship, which has slot 0.
static bool is_ship_in_the_way(const HWSHT_ship& ship) {
    return ship.near_ship > 0 && &hwsh_ships[ship.near_ship] != ship.target &&
           ship.near_ship_distance < 1'000 && ship.near_ship_ratio < 3;
}

// If the target has got far away, makes the ship fly there and returns true. Only ships whose purpose is
// fighting follow their targets.
static bool chase(HWSHT_ship& ship, const HWSHT_ship& target) {
    if (!hwsh_is_fighting(ship.purpose) || hwsh_det_distance(ship, target) <= CHASE_FROM) return false;
    ship.mode = HWSH_FLYING_TO;
    hwshnv_set_destination(ship, HWSH_TO_SHIP, int32_t(target.index), target.object->position, target.radius);
    return true;
}

// Launches a missile from a random rack, if enough time has passed since the ship's last missile. Launches
// none if the rack is empty, if its next missile is a defensive one (HWMS_CLUSTER), or if the target is
// disabled.
static void launch_missile_when_due(HWSHT_ship& ship, const HWSHT_ship& target) {
    if (ship.missile_timer < ship.missile_interval) return;
    if (hwgn_is_leader_in_line(ship, ship.object->heading)) return;  // the missile might hit the leader
    ship.missile_timer = 0;
    if (target.disabled || !ship.missile_rack_count) return;
    const uint32_t rack_index = uint32_t(mt_random()) % ship.missile_rack_count;
    const HWSHT_missile_rack& rack = ship.missile_racks[rack_index];
    if (rack.loaded && rack.missiles[0] >= 0 && hwms_missile_defs[rack.missiles[0]].kind != HWMS_CLUSTER)
        hwms_create_missile(ship, rack_index);
}

// Flies one tick of an attack: of the mode HWSH_ATTACKING, or of HWSH_FIGHTING_BACK against a ship that has
// shot first. The mode changes if a station or another ship is in the way, if the target gets away, or if the
// attack has to end.
void hwshcb_attack(HWSHT_ship& ship) {
    // From this damage on (per cent), the ship leaves its target and fights its worst attacker.
    constexpr uint32_t BADLY_DAMAGED = 30;
    constexpr float LEAST_ALTITUDE = 12'000;  // ships without working wings don't attack below this altitude
    if (ship.mode == HWSH_ATTACKING) hwshcb_fight_back(ship, BADLY_DAMAGED);
    if (!has_target(ship) || (ship.altitude < LEAST_ALTITUDE && !(ship.wings_ok && ship.has_wings))) {
        end_attack(ship);
        return hwmv_move(ship, ship.speed);  // in this tick the ship just flies straight on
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
    } else if (hwshcb_is_out_of_reach(target)) {  // the target is docking, landing or jumping
        ship.mode = HWSH_ENDED;
    } else {
        chase(ship, target);  // flies after the target if it is far away
        launch_missile_when_due(ship, target);
    }
}

// ---- fights between distant ships, which nobody sees

// Makes one move of an attack by a distant ship. The ship doesn't manoeuvre, and no shots fly: each of its
// fixed guns and heavy weapons fires once. hwgn_det_chance_ship_hit decides by chance whether it hits, and
// deals the damage. (Turrets fire in hwshcb_fire_broadside_far.)
void hwshcb_attack_far(HWSHT_ship& ship) {
    if (!has_target(ship)) return end_attack(ship);
    if (hwshcb_is_out_of_reach(*ship.target)) {  // the target is docking, landing or jumping
        ship.mode = HWSH_ENDED;
        return;
    }
    if (chase(ship, *ship.target)) return;  // the target is over 50,000 units away: the ship flies there
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (mount.weapon != -1 && (hwgn_is_fixed(mount) || hwgn_is_heavy(mount)))
            hwgn_det_chance_ship_hit(ship, ship.target, mount);
}

// Fires all turrets of a distant ship once. Turrets also fire while the ship waits to dock, to land in a
// city, or on patrol.
void hwshcb_fire_broadside_far(HWSHT_ship& ship) {
    const bool ready = hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK) ||
                       ship.mode == HWSH_DOCK_WAITING || ship.mode == HWSH_CITY_WAITING ||
                       ship.mode == HWSH_PATROL_WAITING;
    if (!ready || !has_target(ship) || hwsh_det_distance(ship, *ship.target) > CHASE_FROM) return;
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (mount.weapon != -1 && hwgn_is_turret(mount)) hwgn_det_chance_ship_hit(ship, ship.target, mount);
}
