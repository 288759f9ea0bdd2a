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

// ---- who they are

enum : uint32_t {
    OUTLAW = 1,       // gathers debris, shows no lights, and in doubt prefers its prey to its attacker
    WARSHIP = 2,      // leaves small attackers to its turrets, and is never repaired on the way
    STAYS_HIGH = 4,   // takes up no attack near the ground
    HELPS_POLICE = 8  // while there are few raiders
};

namespace {
struct Hunter {
    int32_t purpose;
    HWSHCBT_search search;
    uint32_t traits;
    const char* name;  // in the log
};
}  // namespace
// clang-format off
static constexpr Hunter HUNTERS[] = {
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

static const Hunter* find_hunter(int32_t purpose) {
    for (const Hunter& hunter : HUNTERS)
        if (hunter.purpose == purpose) return &hunter;
    return nullptr;
}

static void switch_lights(HWSHT_ship& ship, const Hunter& hunter, bool on) {
    if (!(hunter.traits & OUTLAW)) ship.lights_angle = on ? 0 : -1;
}

// ---- whom they attack

static constexpr double CLOSE = 10'000;

static HWSHCBT_found choose(const HWSHT_ship& ship, const Hunter& hunter, HWSHCBT_found attacker) {
    constexpr float SMALL = 50;
    constexpr uint32_t MANY_RAIDERS = 8;
    if (hunter.traits & WARSHIP && attacker.ship && attacker.ship->ship.size < SMALL) attacker = {};
    const HWSHCBT_found prey = hwshcb_find_target(ship, hunter.search);
    const bool answers = hunter.traits & OUTLAW
                             ? attacker.distance < prey.distance || attacker.distance < CLOSE
                             : attacker.distance <= prey.distance || attacker.distance <= CLOSE;
    if (const HWSHCBT_found& chosen = answers ? attacker : prey; chosen.distance < HWSH_FAR) return chosen;
    if (!(hunter.traits & HELPS_POLICE) || hwshmv_role_counts[HWSH_ROLE_RAIDER] >= MANY_RAIDERS) return {};
    const HWSHCBT_found wanted = hwshcb_find_target(ship, HWSHCB_WANTED);
    return wanted.distance < CLOSE ? wanted : HWSHCBT_found{};
}

void hwshpt_choose_target(HWSHT_ship& ship) {
    const Hunter* hunter = find_hunter(ship.purpose);
    if (!hunter) return;
    const HWSHCBT_found attacker = hwshcb_choose_attacker(ship);
    HWSHT_ship* target = choose(ship, *hunter, attacker).ship;
    if (target)
        hwshcb_start_attack(ship, *target);
    else
        hwshcb_drop_target(ship);
    switch_lights(ship, *hunter, target);
    if (hunter->traits & WARSHIP) ship.second_target = attacker.distance < CLOSE ? attacker.ship : nullptr;
}

// ---- patrols

static constexpr uint32_t LONGEST_STAY = 3'600;  // ticks, at one point

static bool can_fly_low(const HWSHT_ship& ship) {
    return ship.wings_ok && ship.has_wings;
}

static bool is_too_low(const HWSHT_ship& ship) {
    const bool to_planet = ship.dest_kind == HWSH_TO_PLANET || ship.dest_kind == HWSH_TO_SETTLEMENT;
    return to_planet && (ship.dest_id & 0xffff) == nv_local_planet &&
           ship.altitude < (can_fly_low(ship) ? 2'000 : 12'000);
}

static void cruise(HWSHT_ship& ship) {
    hwshpt_choose_target(ship);
    if (ship.mode != HWSH_PATROL_CRUISING) return;
    const HWMVT_aim aim = hwmv_steer_to(ship, ship.dest_point);
    if (hwmv_is_in_line(aim)) hwmv_level_ship(ship);
    hwshmv_check_low_altitude(ship);
    if (ship.purpose == HWSH_WRECK) return;
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
    ship.mode_ticks += ship.elapsed_ticks;
    if (aim.distance < 2'000 || ship.mode_ticks > LONGEST_STAY || is_too_low(ship))
        ship.mode = HWSH_PATROLLING;
    if (hwsh_is_too_near_station(ship)) ship.mode = HWSH_AVOIDING_STATION;
}

static void fly_long_leg(HWSHT_ship& ship) {
    hwshnv_fly_to_destination(ship);
    if (!hwsh_has_arrived(ship) && ship.nav_stage != HWSHNV_CLIMB) return;
    ship.mode_ticks = 0;
    ship.mode = ship.far ? HWSH_PATROL_WAITING : HWSH_PATROL_CRUISING;
}

static void draw_point(HWSHT_ship& ship) {
    const int number = 1 + mt_random() % (pl_planet_count - 1);
    const bool wants_change = mt_random() % 2 == 1 && ship.dest_kind == HWSH_TO_STATION;
    const PLT_planet& body = pl_planets[number];
    if (body.station_slot != -1 && !wants_change)
        hwshnv_set_station_destination(ship, body.station_slot);
    else if (body.city_count == 0 || !can_fly_low(ship))
        hwshnv_set_destination(ship, HWSH_TO_PLANET, number, body.object->position, body.radius);
    else
        hwshnv_set_city_destination(ship, number, mt_random() % body.city_count);
}

static void set_out(HWSHT_ship& ship) {
    hwshpt_choose_target(ship);
    if (ship.mode != HWSH_PATROLLING || pl_planet_count < 2) return;
    draw_point(ship);
    const bool long_leg = mt_det_distance(ship.object->position, ship.dest_point) > 30'000;
    ship.mode = long_leg ? HWSH_PATROL_FLYING_TO : HWSH_PATROL_CRUISING;
    hwshpt_patrol(ship);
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
        case HWSH_PATROLLING: return set_out(ship);
        case HWSH_PATROL_FLYING_TO: return fly_long_leg(ship);
        case HWSH_PATROL_CRUISING: return cruise(ship);
        case HWSH_PATROL_WAITING: return wait(ship);
    }
}

// ---- what comes next

static bool may_resume(const HWSHT_ship& ship, const Hunter& hunter) {
    const bool passive = (hwsh_is_pirate(ship.purpose) && op_user_options.passive_pirates) ||
                         (hwsh_is_alien(ship.purpose) && op_user_options.passive_aliens);
    return !(passive && ship.order_a_id == 0) && (!(hunter.traits & STAYS_HIGH) || ship.altitude > 14'000);
}

static void choose_next_mode(HWSHT_ship& ship, const Hunter& hunter, uint8_t ended) {
    if (hwsh_is_errand(ended) || (ended == HWSH_COLLECTING && hunter.traits & OUTLAW)) {
        const bool resumed = may_resume(ship, hunter) && hwshcb_resume_attack(ship);
        switch_lights(ship, hunter, resumed);
        if (resumed) return;
        hwshcb_drop_target(ship);
        ship.mode = HWSH_PATROLLING;
    } else if (ended == HWSH_ATTACKING || ended == HWSH_FIGHTING_BACK || ended == HWSH_PATROL_WAITING) {
        ship.mode = HWSH_PATROL_CRUISING;
    } else if (hwsh_ends_stay(ended)) {
        ship.mode = HWSH_LAUNCHING;
    } else if (ended == HWSH_LAUNCHING) {
        ship.mode = HWSH_DEPARTING;
    } else if (ended == HWSH_JUMPING_OUT) {
        hw_delete_ship(ship);
    } else if (ended == HWSH_JUMPING_IN) {
        ship.mode = HWSH_PATROLLING;
        ship.target = nullptr;  // or a large group would count as all the attackers that the player can take
    } else {
        HWSH_UNKNOWN_MODE(hunter.name, ship, ended);
        hwsh_leave_system(ship);
    }
}

void hwshpt_hunter(HWSHT_ship& ship) {
    const Hunter& hunter = *find_hunter(ship.purpose);
    if (ship.purpose == HWSH_POLICE) hwshpl_turn_lights(ship);
    const bool idle = ship.mode == HWSH_PATROLLING || ship.mode == HWSH_PATROL_CRUISING;
    if (hunter.traits & OUTLAW && idle && hwex_det_debris_target(ship)) ship.mode = HWSH_COLLECTING;

    const uint8_t ended = ship.mode;
    hwshmv_move_ship_mode(ship);
    if (!ship.object || ship.purpose != hunter.purpose || ship.mode != HWSH_ENDED) return;
    choose_next_mode(ship, hunter, ended);
    if (ship.mode == HWSH_PATROLLING && ship.player_distance >= HWSH_FAR && !(hunter.traits & WARSHIP))
        hwshdm_repair_ship(ship);
}
