// hw_ship_mining.cpp: the life of a miner.
// 1. It flies to a random point in the ring of its planet (leg TO_RING, HWSH_FLYING_TO).
// 2. If the player is near and the ring has real asteroids, it flies to the nearest one
//    (HWSH_MINE_APPROACHING), shoots at it and collects the pieces (HWSH_MINE_WORKING), and goes on to the
//    next. Elsewhere it finds ore by chance (HWSH_MINE_PROSPECTING).
// 3. With a full hold it flies to its station (leg TO_STATION), docks, sells the ore and begins again.
#include "ships/roles/hw_ship_mining.h"

#include <algorithm>
#include <cstdlib>

#include "planets/ring.h"
#include "player/navigation.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_trade.h"
#include "ships/roles/roles_local.h"
#include "surface/ring/fragments.h"
#include "weapons/collectors.h"
#include "weapons/guns/guns.h"

// Values of `leg`: the end of its route that the miner is heading for.
enum : int32_t { TO_STATION, TO_RING };
static constexpr float REACH = 50'000;  // asteroids farther away are no target

// ---- the hold

static int32_t det_room(const HWSHT_ship& ship) {  // tons
    return int32_t(ship.ship.cargo_capacity) - ship.cargo_mass;
}

bool hwshmn_det_hold_full(const HWSHT_ship& ship) {
    const int32_t capacity = int32_t(ship.ship.cargo_capacity);
    return det_room(ship) <= (capacity > 1'000 ? 40 : capacity > 500 ? 20 : capacity > 100 ? 5 : 0);
}

// Mines where the player can't see the ship. `asteroid` is the asteroid that the shots damage, or null if the
// ship works on none.
static void mine_by_chance(HWSHT_ship& ship, FRRGT_asteroid* asteroid) {
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts) {
        if (!hwgn_is_fixed(mount) || hwgn_det_weapon_kind(mount) == HWGN_NO_WEAPON ||
            !hwgn_mount_works(ship, mount) || mt_random() % 3 != 0)
            continue;
        if (asteroid) frrg_damage_asteroid(*asteroid, hwgn_gun_defs[mount.weapon].hull_damage);
        if (mt_random() % 20 != 0 || det_room(ship) <= 0) continue;  // the shot has brought no ore
        const int32_t tons = std::min(mt_random() % 20, det_room(ship));
        const bool strategic = asteroid ? mt_random() % 100 <= 6 : mt_random() % 20 == 0;
        ship.commodities[strategic ? EC_STRATEGIC_METALS : EC_FERROUS_METALS] += tons;
        ship.cargo_mass += tons;
    }
}

// ---- the route

// The destination lies a random distance inside the ring, measured from the inner or outer edge, whichever is
// nearer to the ship.
static void set_ring_destination(HWSHT_ship& ship, const PLT_planet& body) {
    constexpr int32_t SPREAD = 120'000;  // thousandths of a degree; miners spread over this part of the ring
    constexpr float ARRIVAL_RADIUS = 2'000;
    const MTT_vector& centre = body.object->position;
    // In spite of its name, pl_det_surface_point returns a point on one of the ring's edges.
    const MTT_vector edge = pl_det_surface_point(ship.object->position, body, SPREAD);
    const bool is_inner_edge =
        mt_det_distance(edge, centre) < (double(body.ring_outer) + body.ring_inner) / 2;
    const double depth = (double(body.ring_outer) - body.ring_inner) * (mt_random() % 100) / 100;
    const MTT_vector point =
        mt_add_vector(edge, hwmv_det_direction(edge, centre), is_inner_edge ? -depth : depth);
    hwshnv_set_destination(ship, HWSH_TO_PLANET, body.body_id, point, ARRIVAL_RADIUS);
}

static void hwshmn_set_destination(HWSHT_ship& ship, int32_t leg) {
    ship.leg = leg;
    const int32_t kind = leg == TO_STATION ? ship.order_a_kind : ship.order_b_kind;
    const int32_t id = leg == TO_STATION ? ship.order_a_id : ship.order_b_id;
    const bool is_station = kind == HWSH_TO_STATION && id >= 0 && id < HWST_MAX_STATIONS;
    const bool is_ring =
        kind == HWSH_TO_PLANET && id >= 0 && id < pl_planet_count && frrg_has_ring(pl_planets[id]);
    if (is_station)
        hwshnv_set_station_destination(ship, id);
    else if (is_ring)
        set_ring_destination(ship, pl_planets[id]);
    else
        hwsh_leave_system(ship);
}

static void fly_leg(HWSHT_ship& ship, int32_t leg) {
    ship.mode = HWSH_FLYING_TO;
    hwshmn_set_destination(ship, leg);
}

static void fly_home_if_full(HWSHT_ship& ship) {
    if (hwshmn_det_hold_full(ship)) return fly_leg(ship, TO_STATION);
    // A ship without a debris collector mines on, because it still finds some ore by chance. But when it next
    // flies on, perhaps after a fight, it flies to the station.
    if (hwsh_find_debris_collector(ship) == -1) hwshmn_set_destination(ship, TO_STATION);
}

// ---- the asteroid that the ship works on. While a ship has an asteroid, its attack phase is HWSHCB_MINING.

static bool is_ring_loaded(const HWSHT_ship& ship) {
    return frrg_ring_active && nv_local_planet == ship.order_b_id;
}

static bool has_asteroid(const HWSHT_ship& ship) {
    return ship.attack_phase == HWSHCB_MINING;
}

static bool choose_asteroid(HWSHT_ship& ship) {
    float distance;
    const FRRGT_asteroid* nearest = frrg_find_nearest_asteroid(ship.object->position, &distance);
    if (!nearest || distance > REACH) return false;
    ship.attack_phase = HWSHCB_MINING;
    ship.asteroid = frrg_det_identity(*nearest);
    return true;
}

static void drop_asteroid(HWSHT_ship& ship) {
    ship.attack_phase = HWSHCB_AT_PEACE;
    ship.asteroid = 0;
    ship.mode = HWSH_MINE_APPROACHING;  // looks for another asteroid in the next tick
}

// Returns null if the ship's asteroid has burst or is out of reach. The ship then gives this asteroid up.
static FRRGT_asteroid* hwshmn_check_asteroid_target(HWSHT_ship& ship) {
    FRRGT_asteroid* asteroid = has_asteroid(ship) ? frrg_find_asteroid(ship.asteroid) : nullptr;
    if (asteroid && mt_det_distance(ship.object->position, asteroid->position) <= REACH) return asteroid;
    drop_asteroid(ship);
    return nullptr;
}

static double det_gap(const HWSHT_ship& ship, const FRRGT_asteroid& asteroid) {
    return mt_det_distance(ship.object->position, asteroid.position) - asteroid.size - ship.ship.size;
}

// Returns the larger of the two angles by which the ship must still turn.
static int32_t steer_to(HWSHT_ship& ship, const FRRGT_asteroid& asteroid) {
    const HWMVT_aim remaining = hwmv_steer_to(ship, asteroid.position);
    return std::max(abs(remaining.x_angle), abs(remaining.y_angle));
}

static void move(HWSHT_ship& ship, float acceleration) {
    hwsh_change_speed(ship, acceleration);
    hwmv_move(ship, ship.speed);
}

// ---- flying one tick of a mode

void hwshmn_approach_asteroid(HWSHT_ship& ship) {
    constexpr double CLOSE_ENOUGH = 500;
    if (!is_ring_loaded(ship) || (!has_asteroid(ship) && !choose_asteroid(ship))) {
        ship.mode = HWSH_MINE_PROSPECTING;
        return;
    }
    const FRRGT_asteroid* asteroid = hwshmn_check_asteroid_target(ship);
    if (!asteroid) return;
    if (det_gap(ship, *asteroid) < CLOSE_ENOUGH) {
        ship.mode = HWSH_MINE_WORKING;
        return;
    }
    const int32_t remaining = steer_to(ship, *asteroid);
    // The ship speeds up, but brakes while the asteroid is behind it.
    move(ship, remaining >= MT_TURN / 4 ? -HWMV_SPEED_STEP : HWMV_SPEED_STEP);
    fly_home_if_full(ship);
}

void hwshmn_mine_asteroid(HWSHT_ship& ship) {
    constexpr double TOO_FAR = 2'000;
    constexpr int32_t IN_SIGHTS = 10'000;  // the ship fires when less than this angle is still to turn
    if (!is_ring_loaded(ship)) {           // the player has left, and the ring has no real asteroids any more
        ship.mode = HWSH_MINE_PROSPECTING;
        return;
    }
    FRRGT_asteroid* asteroid = hwshmn_check_asteroid_target(ship);
    if (!asteroid || det_gap(ship, *asteroid) > TOO_FAR) return drop_asteroid(ship);
    const int32_t remaining = steer_to(ship, *asteroid);
    move(ship, -HWMV_SPEED_STEP);
    if (frrg_find_scan_asteroid(*asteroid) == -1) {  // out of range of the player's scanner
        mine_by_chance(ship, asteroid);
    } else if (remaining < IN_SIGHTS) {
        hwgn_fire_active_ship_guns(ship);
        hwex_operate_debris_beams(ship);  // pulls in pieces of asteroids
    }
    fly_home_if_full(ship);
}

void hwshmn_prospect(HWSHT_ship& ship) {
    constexpr float WATCHED = 200'000;     // farther from the player, the ship doesn't look for asteroids
    constexpr uint32_t SEARCH_PAUSE = 10;  // ticks between two searches for an asteroid
    move(ship, -HWMV_SPEED_STEP);
    mine_by_chance(ship, nullptr);
    if (hwshmn_det_hold_full(ship)) return fly_leg(ship, TO_STATION);
    if (!is_ring_loaded(ship) || ++ship.mode_ticks < SEARCH_PAUSE || ship.player_distance >= WATCHED) return;
    ship.mode_ticks = 0;
    if (choose_asteroid(ship)) ship.mode = HWSH_MINE_APPROACHING;
}

// ---- choosing the next mode

// The ship docks at its station before it flies to the ring again.
static void fly_home_if_climbing(HWSHT_ship& ship) {
    // In the stage HWSHNV_CLIMB, the ship must get away from a planet below it before it can fly on.
    const bool climbs = ship.mode == HWSH_FLYING_TO && ship.nav_stage == HWSHNV_CLIMB;
    // The ship may have been deleted, or be a wreck now.
    if (ship.object && ship.purpose == HWSH_MINING && climbs) hwshmn_set_destination(ship, TO_STATION);
}

// Miners dock, launch and defend themselves like traders, and use the traders' functions for this.
void hwshmn_system_trade(HWSHT_ship& ship) {
    const uint8_t previous_mode = ship.mode;
    const bool mode_has_ended = hwshtr_move_trader(ship);
    if (!mode_has_ended) return fly_home_if_climbing(ship);
    if (previous_mode == HWSH_FLYING_TO) {  // has arrived
        ship.mode = ship.leg == TO_RING ? HWSH_MINE_APPROACHING : HWSH_DOCKING;
    } else if (hwsh_mode_within(previous_mode, HWSH_CLIMBING, HWSH_EVADING)) {  // has avoided something
        hwshtr_choose_target(ship);  // fights if somebody attacks the ship
        if (ship.mode == HWSH_ENDED) fly_leg(ship, ship.leg);
    } else if (hwshtr_has_left_station(previous_mode)) {
        // The miner sells its ore to the station only when it leaves.
        hwsh_unload_cargo(ship, hwst_stations[ship.order_a_id].market, HWSH_CHANGE_STOCK);
        fly_leg(ship, TO_RING);
    } else if (!hwshtr_continue_manoeuvre(ship, previous_mode)) {  // the ship wasn't docking or launching
        const bool is_expected = previous_mode == HWSH_FIGHTING_BACK || previous_mode == HWSH_JUMPING_IN;
        if (!is_expected) HWSH_UNKNOWN_MODE(__func__, ship, previous_mode);
        fly_leg(ship, ship.leg);
    }
}
