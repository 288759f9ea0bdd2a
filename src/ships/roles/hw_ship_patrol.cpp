// hw_ship_patrol.cpp: the life of a hunter (police, navy, raider, pirate).
// 1. It chooses a random planet, station or city as the next point of its patrol (HWSH_PATROLLING).
// 2. It flies there, over a long distance with the autopilot (HWSH_PATROL_FLYING_TO), and then cruises
//    towards the point (HWSH_PATROL_CRUISING). A ship far from the player waits instead
//    (HWSH_PATROL_WAITING).
// 3. As soon as it finds somebody to attack, it attacks (HWSH_ATTACKING). Afterwards it cruises to its last
//    destination (dest_point).
// Pirates and raiders also collect debris that they pass (HWSH_COLLECTING).
#include "ships/roles/hw_ship_patrol.h"

#include "base/options.h"
#include "galaxy/star_system.h"
#include "player/navigation.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_lights.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/roles_local.h"
#include "weapons/collectors.h"

// ---- the kinds of hunters

enum : uint32_t {     // what is special about a kind of hunter, one bit each
    OUTLAW = 1,       // a pirate or raider, who collects debris
    WARSHIP = 2,      // leaves small attackers to its turrets, and isn't repaired on patrol
    STAYS_HIGH = 4,   // gives up its target if it is interrupted near the ground
    HELPS_POLICE = 8  // hunts wanted ships, too, while there are few raiders in the system
};

namespace {
struct Hunter {
    int32_t purpose;
    HWSHCBT_search search;  // the search that finds the ships that this hunter attacks
    uint32_t traits;
    const char* name;  // stands in the error log if a hunter of this kind has an unknown mode
};
}  // namespace
// clang-format off
static constexpr Hunter HUNTERS[] = {
    // purpose                     search                     traits                name
    {HWSH_PIRATE,                  HWSHCB_PIRATE,             OUTLAW,               "hwshpr_piracy"},
    {HWSH_PIRATE2,                 HWSHCB_ALIEN_SPACE_PIRATE, OUTLAW,               "hwshpr_piracy"},
    {HWSH_RAIDER,                  HWSHCB_ALIEN_RAID,         OUTLAW,               "hwshal_raider"},
    {HWSH_POLICE,                  HWSHCB_WANTED,             0,                    "hwshpl_police"},
    {HWSH_POLICE_SQUADRON,         HWSHCB_WANTED,             0,                    "hwshsql_squadron"},
    {HWSH_NAVY,                    HWSHCB_NAVY,               HELPS_POLICE,         "hwshrn_navy"},
    {HWSH_NAVY_SQUADRON,           HWSHCB_NAVY,               HELPS_POLICE,         "hwshsql_squadron"},
    {HWSH_NAVY_RAID,               HWSHCB_NAVY_RAID,          0,                    "hwshrn_navy_raid"},
    {HWSH_NAVY_WARSHIP,            HWSHCB_NAVY_WARSHIP,       WARSHIP,              "hwshrn_navy_warship"},
    {HWSH_NAVY_WARSHIP_RAID,       HWSHCB_NAVY_WARSHIP_RAID,  WARSHIP | STAYS_HIGH, "hwshrn_navy_warship_raid"},
    {HWSH_ALIEN_NAVY,              HWSHCB_ALIEN_NAVY,         0,                    "hwshan_navy"},
    {HWSH_ALIEN_NAVY_RAID,         HWSHCB_ALIEN_RAID,         0,                    "hwshan_navy_raid"},
    {HWSH_ALIEN_NAVY_WARSHIP,      HWSHCB_ALIEN_WARSHIP,      WARSHIP,              "hwshan_navy_warship"},
    {HWSH_ALIEN_NAVY_WARSHIP_RAID, HWSHCB_ALIEN_WARSHIP_RAID, WARSHIP | STAYS_HIGH, "hwshan_navy_warship_raid"},
};
// clang-format on

static const Hunter* find_hunter(int32_t purpose) {  // null if such ships don't hunt
    for (const Hunter& hunter : HUNTERS)
        if (hunter.purpose == purpose) return &hunter;
    return nullptr;
}

// On navy ships, which have no police lights, this has no effect.
static void switch_lights(HWSHT_ship& ship, const Hunter& hunter, bool on) {
    if (!(hunter.traits & OUTLAW)) ship.lights_angle = on ? 0 : -1;
}

// ---- choosing a target

// Attackers up to this distance count as close, and so do wanted ships when the navy helps the police.
static constexpr double CLOSE = 10'000;

// A hunter fights its attacker, and not its prey (the nearest ship that it hunts), if the attacker is close
// or nearer than the prey. The distance of a missing attacker or prey is huge.
static bool prefers_attacker(const Hunter& hunter, double attacker_distance, double prey_distance) {
    const double limit = std::max(prey_distance, CLOSE);
    const bool outlaw = hunter.traits & OUTLAW;  // rather attacks its prey if both are equally far away
    return outlaw ? attacker_distance < limit : attacker_distance <= limit;
}

static HWSHCBT_found choose_opponent(const HWSHT_ship& ship, const Hunter& hunter, HWSHCBT_found attacker) {
    constexpr float SMALL = 50;           // a warship leaves attackers below this size to its turrets
    constexpr uint32_t MANY_RAIDERS = 8;  // with 8 alien raiders about, the navy doesn't help the police
    if (hunter.traits & WARSHIP && attacker.ship && attacker.ship->ship.size < SMALL) attacker = {};
    const HWSHCBT_found prey = hwshcb_find_target(ship, hunter.search);
    const bool fights_back = prefers_attacker(hunter, attacker.distance, prey.distance);
    if (const HWSHCBT_found& chosen = fights_back ? attacker : prey; chosen.distance < HWSH_FAR)
        return chosen;
    // With nobody to attack, the navy helps the police, and looks for a wanted ship that is close.
    if (!(hunter.traits & HELPS_POLICE) || hwshmv_role_counts[HWSH_ROLE_RAIDER] >= MANY_RAIDERS) return {};
    const HWSHCBT_found wanted = hwshcb_find_target(ship, HWSHCB_WANTED);
    return wanted.distance < CLOSE ? wanted : HWSHCBT_found{};
}

void hwshpt_choose_target(HWSHT_ship& ship) {
    const Hunter* hunter = find_hunter(ship.purpose);
    if (!hunter) return;
    const HWSHCBT_found attacker = hwshcb_choose_attacker(ship);
    HWSHT_ship* target = choose_opponent(ship, *hunter, attacker).ship;
    if (target)
        hwshcb_start_attack(ship, *target);
    else
        hwshcb_drop_target(ship);
    switch_lights(ship, *hunter, target);
    // The turrets of a warship also fire at a close attacker.
    if (hunter->traits & WARSHIP) ship.second_target = attacker.distance < CLOSE ? attacker.ship : nullptr;
}

// ---- patrols

// Ticks that a ship cruises or waits before it flies elsewhere.
static constexpr uint32_t LONGEST_STAY = 3'600;

static bool can_fly_low(const HWSHT_ship& ship) {
    return ship.wings_ok && ship.has_wings;
}

// Low above the planet to which it flies, a ship must turn to another destination. Ships without working
// wings must stay above the atmosphere.
static bool is_too_low(const HWSHT_ship& ship) {
    const bool to_planet = ship.dest_kind == HWSH_TO_PLANET || ship.dest_kind == HWSH_TO_SETTLEMENT;
    constexpr int32_t BODY = 0xffff;  // bits of dest_id: the planet's number (the others hold the city)
    return to_planet && (ship.dest_id & BODY) == nv_local_planet &&
           ship.altitude < (can_fly_low(ship) ? 2'000 : 12'000);
}

static void cruise(HWSHT_ship& ship) {
    constexpr float ARRIVED = 2'000;  // the ship has arrived at this distance from its patrol point
    hwshpt_choose_target(ship);
    if (ship.mode != HWSH_PATROL_CRUISING) return;  // the ship attacks now
    const HWMVT_aim aim = hwmv_steer_to(ship, ship.dest_point);
    if (hwmv_is_in_line(aim)) hwmv_level_ship(ship);
    hwshmv_check_low_altitude(ship);
    if (ship.purpose == HWSH_WRECK) return;  // the ship flew too low, and crashed
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
    ship.mode_ticks += ship.elapsed_ticks;
    if (aim.distance < ARRIVED || ship.mode_ticks > LONGEST_STAY || is_too_low(ship))
        ship.mode = HWSH_PATROLLING;
    if (hwsh_is_too_near_station(ship)) ship.mode = HWSH_AVOIDING_STATION;
}

// The flight also ends if the ship would first have to climb away from a planet.
static void fly_to_far_point(HWSHT_ship& ship) {
    hwshnv_fly_to_destination(ship);
    if (!hwsh_has_arrived(ship) && ship.nav_stage != HWSHNV_CLIMB) return;
    ship.mode_ticks = 0;
    ship.mode = ship.far ? HWSH_PATROL_WAITING : HWSH_PATROL_CRUISING;
}

static void choose_destination(HWSHT_ship& ship) {
    const int number = 1 + mt_random() % (pl_planet_count - 1);  // not 0, the sun
    const bool avoids_station = mt_random() % 2 == 1 && ship.dest_kind == HWSH_TO_STATION;
    const PLT_planet& body = pl_planets[number];
    if (body.station_slot != -1 && !avoids_station)
        hwshnv_set_station_destination(ship, body.station_slot);
    else if (body.city_count == 0 || !can_fly_low(ship))
        hwshnv_set_destination(ship, HWSH_TO_PLANET, number, body.object->position, body.radius);
    else
        hwshnv_set_city_destination(ship, number, mt_random() % body.city_count);
}

static void start_flight(HWSHT_ship& ship) {
    constexpr double LONG_FLIGHT = 30'000;
    hwshpt_choose_target(ship);
    if (ship.mode != HWSH_PATROLLING || pl_planet_count < 2) return;  // attacks now, or there is only a sun
    choose_destination(ship);
    const bool is_far = mt_det_distance(ship.object->position, ship.dest_point) > LONG_FLIGHT;
    ship.mode = is_far ? HWSH_PATROL_FLYING_TO : HWSH_PATROL_CRUISING;
    hwshpt_patrol(ship);  // flies one tick of this new mode
}

static void wait(HWSHT_ship& ship) {
    ship.mode_ticks += ship.elapsed_ticks;
    ship.speed = ship.acceleration = 0;
    if (ship.mode_ticks <= LONGEST_STAY)
        hwshpt_choose_target(ship);
    else
        ship.mode = HWSH_PATROLLING;
}

void hwshpt_patrol(HWSHT_ship& ship) {
    switch (ship.mode) {
        case HWSH_PATROLLING: return start_flight(ship);
        case HWSH_PATROL_FLYING_TO: return fly_to_far_point(ship);
        case HWSH_PATROL_CRUISING: return cruise(ship);
        case HWSH_PATROL_WAITING: return wait(ship);
    }
}

// ---- choosing the next mode

// If the player's settings make pirates or aliens passive, these don't go back to the player's ship (slot 0).
static bool may_resume(const HWSHT_ship& ship, const Hunter& hunter) {
    constexpr float LEAST_ALTITUDE = 14'000;
    const bool passive = (hwsh_is_pirate(ship.purpose) && op_user_options.passive_pirates) ||
                         (hwsh_is_alien(ship.purpose) && op_user_options.passive_aliens);
    return !(passive && ship.order_a_id == 0) &&
           (!(hunter.traits & STAYS_HIGH) || ship.altitude > LEAST_ALTITUDE);
}

static void resume_attack_or_patrol(HWSHT_ship& ship, const Hunter& hunter) {
    const bool resumed = may_resume(ship, hunter) && hwshcb_resume_attack(ship);
    switch_lights(ship, hunter, resumed);
    if (resumed) return;
    hwshcb_drop_target(ship);
    ship.mode = HWSH_PATROLLING;
}

static void choose_next_mode(HWSHT_ship& ship, const Hunter& hunter, uint8_t previous_mode) {
    const bool outlaw_has_collected = previous_mode == HWSH_COLLECTING && hunter.traits & OUTLAW;
    if (hwsh_is_interruption(previous_mode) || outlaw_has_collected) {
        resume_attack_or_patrol(ship, hunter);
    } else if (previous_mode == HWSH_ATTACKING || previous_mode == HWSH_FIGHTING_BACK ||
               previous_mode == HWSH_PATROL_WAITING) {
        ship.mode = HWSH_PATROL_CRUISING;
    } else if (hwsh_was_at_station(previous_mode)) {
        ship.mode = HWSH_LAUNCHING;
    } else if (previous_mode == HWSH_LAUNCHING) {
        ship.mode = HWSH_DEPARTING;
    } else if (previous_mode == HWSH_JUMPING_OUT) {
        hw_delete_ship(ship);
    } else if (previous_mode == HWSH_JUMPING_IN) {
        ship.mode = HWSH_PATROLLING;
        // Only a limited number of ships may attack the same target. All ships of a new group arrive with the
        // player's ship as their target. If they didn't forget it here, a large group would reach the limit
        // before any ship attacks.
        ship.target = nullptr;
    } else {
        HWSH_UNKNOWN_MODE(hunter.name, ship, previous_mode);
        hwsh_leave_system(ship);
    }
}

void hwshpt_hunter(HWSHT_ship& ship) {
    const Hunter& hunter = *find_hunter(ship.purpose);
    if (ship.purpose == HWSH_POLICE) hwshpl_turn_lights(ship);
    const bool on_patrol = ship.mode == HWSH_PATROLLING || ship.mode == HWSH_PATROL_CRUISING;
    if (hunter.traits & OUTLAW && on_patrol && hwex_det_debris_target(ship)) ship.mode = HWSH_COLLECTING;

    const uint8_t previous_mode = ship.mode;
    hwshmv_move_ship_mode(ship);  // may also delete the ship, or turn it into a wreck
    if (!ship.object || ship.purpose != hunter.purpose || ship.mode != HWSH_ENDED) return;
    choose_next_mode(ship, hunter, previous_mode);
    if (ship.mode == HWSH_PATROLLING && ship.player_distance >= HWSH_FAR && !(hunter.traits & WARSHIP))
        hwshdm_repair_ship(ship);
}
