// hw_ship_search.cpp: finds the attacker that a ship should fight, and the ships that hunters can attack.
#include <algorithm>
#include <initializer_list>
#include <iterator>

#include "base/options.h"
#include "player/screen_mode.h"
#include "ships/hw_ship_damage.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/roles_local.h"

// ---- attackers

// A ship doesn't fight back against its own side. Ships of the player's squadron only fight pirates and
// aliens, because they must never turn against the player.
static bool forgives(const HWSHT_ship& ship, const HWSHT_ship& attacker) {
    if (hwsh_is_squadron(ship.purpose))
        return !hwsh_is_pirate(attacker.purpose) && !hwsh_is_alien(attacker.purpose);
    const bool keeps_law = ship.purpose == HWSH_POLICE || hwsh_is_navy(ship.purpose);
    return (keeps_law && hwsh_is_law(attacker.purpose)) ||
           (hwsh_is_alien(ship.purpose) && hwsh_is_alien(attacker.purpose));
}

HWSHCBT_found hwshcb_choose_attacker(HWSHT_ship& ship) {
    constexpr uint32_t SCRATCH = 200;  // damage that doesn't count as an attack
    constexpr double NEAR = 5'000, FAR_AWAY = 10'000;
    hwshdm_prune_hit_list(ship);
    HWSHCBT_found nearest, worst;
    uint32_t most_damage = 0;
    for (const HWSHT_hit& hit : ship.hit_list) {
        if (hit.attacker == -1 || hit.damage <= SCRATCH) continue;
        HWSHT_ship& attacker = hwsh_ships[hit.attacker];
        if (forgives(ship, attacker) || hwshcb_is_out_of_reach(attacker)) continue;
        const HWSHCBT_found found = {&attacker, hwsh_det_distance(ship, attacker)};
        if (found.distance < nearest.distance) nearest = found;
        if (hit.damage <= most_damage) continue;
        most_damage = hit.damage;
        worst = found;
    }
    return nearest.distance < NEAR && worst.distance > FAR_AWAY ? nearest : worst;
}

// ---- whom hunters look for

// Returns a set of ships' purposes (HWSH_PIRATE and so on): a number in which each purpose has one bit.
static constexpr uint32_t set_of(std::initializer_list<int32_t> purposes) {
    uint32_t set = 0;
    for (const int32_t purpose : purposes) set |= 1u << purpose;
    return set;
}
static constexpr uint32_t PLAYER = set_of({HWSH_NO_PURPOSE}),
                          TRADERS =
                              set_of({HWSH_SYSTEM_TRADE, HWSH_GALACTIC_TRADE, HWSH_LOCAL_TRADE, HWSH_MINING}),
                          FOR_SALE = set_of({HWSH_FOR_SALE}), SCAVENGERS = set_of({HWSH_SCAVENGER}),
                          BOUNTY_HUNTERS = set_of({HWSH_BOUNTY_HUNTER}),
                          CIVILIANS = TRADERS | SCAVENGERS | BOUNTY_HUNTERS,
                          PIRATES = set_of({HWSH_PIRATE, HWSH_PIRATE2}),
                          WARSHIPS = set_of({HWSH_NAVY_WARSHIP, HWSH_NAVY_WARSHIP_RAID}),
                          LAW = WARSHIPS | set_of({HWSH_POLICE, HWSH_POLICE_SQUADRON, HWSH_NAVY,
                                                   HWSH_NAVY_SQUADRON, HWSH_NAVY_RAID}),
                          ALIEN_NAVY = set_of({HWSH_ALIEN_NAVY, HWSH_ALIEN_NAVY_RAID}),
                          ALIEN_WARSHIPS = set_of({HWSH_ALIEN_NAVY_WARSHIP, HWSH_ALIEN_NAVY_WARSHIP_RAID}),
                          ALIENS = ALIEN_NAVY | ALIEN_WARSHIPS | set_of({HWSH_RAIDER});

// Returns whether the ship is in a mode in which most hunters may attack it. They leave a ship alone that is
// on a long flight with the autopilot (HWSH_FLYING_TO), for example.
static bool is_exposed(const HWSHT_ship& ship) {
    return ship.mode == HWSH_BY_HAND || ship.mode == HWSH_ATTACKING || ship.mode == HWSH_FIGHTING_BACK ||
           ship.mode == HWSH_AVOIDING_STATION || ship.mode == HWSH_EVADING || ship.mode == HWSH_DOCKING ||
           ship.mode == HWSH_CITY_FLYING_TO;
}
static bool is_exposed_or_docked(const HWSHT_ship& ship) {
    return is_exposed(ship) || ship.mode == HWSH_DOCKED;
}
static bool is_in_reach(const HWSHT_ship& ship) {
    return !hwshcb_is_out_of_reach(ship);
}

namespace {
struct Search {
    uint32_t purposes;                         // ships with these purposes are hunted
    bool (*is_vulnerable)(const HWSHT_ship&);  // returns whether a ship in its present mode can be attacked
    // Points to the setting with which players can make these hunters leave the player's ship alone. Null if
    // there is no such setting.
    const int32_t* spares_player;
};
}  // namespace
static const int32_t* const PASSIVE_PIRATES = &op_user_options.passive_pirates;
static const int32_t* const PASSIVE_ALIENS = &op_user_options.passive_aliens;
// HWSHCB_WANTED also finds all ships that have committed serious crimes.
// clang-format off
static const Search SEARCHES[] = {
    // hunted purposes                    can be attacked if    setting that spares the player
    {PIRATES | ALIENS,                    is_in_reach,          nullptr},          // HWSHCB_WANTED
    {ALIENS,                              is_exposed,           nullptr},          // HWSHCB_NAVY
    {PLAYER | TRADERS | SCAVENGERS,       is_exposed,           PASSIVE_PIRATES},  // HWSHCB_PIRATE
    {CIVILIANS | ALIEN_NAVY,              is_exposed,           nullptr},          // HWSHCB_ALIEN_SPACE_PIRATE
    {PLAYER | CIVILIANS | PIRATES | LAW,  is_exposed,           PASSIVE_ALIENS},   // HWSHCB_ALIEN_RAID
    {PLAYER | PIRATES | LAW,              is_exposed,           PASSIVE_ALIENS},   // HWSHCB_ALIEN_NAVY
    {TRADERS | SCAVENGERS | ALIENS,       is_exposed,           nullptr},          // HWSHCB_NAVY_RAID
    {ALIEN_WARSHIPS,                      is_exposed,           nullptr},          // HWSHCB_NAVY_WARSHIP
    {TRADERS | FOR_SALE | ALIEN_WARSHIPS, is_exposed_or_docked, nullptr},          // HWSHCB_NAVY_WARSHIP_RAID
    {WARSHIPS,                            is_exposed,           nullptr},          // HWSHCB_ALIEN_WARSHIP
    {TRADERS | FOR_SALE | WARSHIPS,       is_exposed_or_docked, nullptr},          // HWSHCB_ALIEN_WARSHIP_RAID
};
// clang-format on
static_assert(std::size(SEARCHES) == HWSHCB_SEARCHES);

// Only asks what the ship is, not what it is doing now: `candidates` is filled before the ships move.
static bool is_prey(const HWSHT_ship& ship, int search) {
    constexpr uint32_t PIRACY = 4;  // the police hunt everybody from this crime_status on
    if (search == HWSHCB_WANTED && ship.crime_status >= PIRACY) return true;
    return uint32_t(ship.purpose) < HWSH_PURPOSES && SEARCHES[search].purposes >> ship.purpose & 1;
}

// For each kind of search, the slots of the ships that it may find in this tick. The lists save time: every
// hunter on patrol searches in every tick, and would have to go through all ships otherwise.
static struct {
    int count;
    uint16_t slots[HWSH_MAX_SHIPS];
} candidates[HWSHCB_SEARCHES];

void hwshcb_count_attackers() {
    for (auto& list : candidates) list.count = 0;
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        ship.attacker_count = 0;
        for (int search = 0; search < HWSHCB_SEARCHES; ++search)
            if (auto& list = candidates[search]; is_prey(ship, search))
                list.slots[list.count++] = uint16_t(&ship - hwsh_ships);
    }
    // Ships that dock, land, jump, drift or tow don't count as attackers, even if they have a target.
    for (const HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && ship.target && !ship.disabled &&
            !hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_SALVAGE_LAST))
            ++ship.target->attacker_count;
}

HWSHCBT_found hwshcb_find_target(const HWSHT_ship& ship, HWSHCBT_search which) {
    if (sc_screen_mode == SC_TITLE) return {};
    const Search& search = SEARCHES[which];
    HWSHCBT_found nearest;
    for (const int slot : std::span(candidates[which].slots, size_t(candidates[which].count))) {
        HWSHT_ship& other = hwsh_ships[slot];
        // Since `candidates` was filled, a ship may have been deleted or got another purpose (is_prey). And
        // in some modes ships can't be attacked (is_vulnerable).
        if (!search.is_vulnerable(other) || !other.object || &other == &ship || !is_prey(other, which))
            continue;
        // The player's ship has HWSH_NO_PURPOSE.
        if (other.purpose == HWSH_NO_PURPOSE && search.spares_player && *search.spares_player) continue;
        if (other.mission_id != -1 && hwsh_is_law(ship.purpose)) continue;
        const double distance = hwsh_det_distance(ship, other);
        if (distance < nearest.distance &&
            other.attacker_count < uint32_t(std::clamp(mt_truncate(other.ship.size / 25), 5, 15)))
            nearest = {&other, distance};
    }
    return nearest;
}
