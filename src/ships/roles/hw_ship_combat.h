// hw_ship_combat.h: whom a ship fights, and how it attacks.
#pragma once
#include "ships/hw_ship.h"

// ---- finding an opponent
struct HWSHCBT_found {
    HWSHT_ship* ship = nullptr;  // null: nobody was found
    double distance = 1e9;       // distance from the ship that has searched
};
// Returns the attacker that has damaged the ship most. If that attacker is far away and another one close,
// returns the close one. Ignores scratches, attackers on the ship's own side and those that can't be attacked
// now. Also removes old entries from the ship's hit list.
HWSHCBT_found hwshcb_choose_attacker(HWSHT_ship& ship);

// Kinds of searches for a ship to attack. The police look for wanted ships, pirates for traders, and so on:
// the table SEARCHES in hw_ship_search.cpp says which search finds which ships.
enum HWSHCBT_search {
    HWSHCB_WANTED,  // used by the police: finds pirates, aliens, and ships guilty of piracy or murder
    HWSHCB_NAVY,
    HWSHCB_PIRATE,
    HWSHCB_ALIEN_SPACE_PIRATE,  // used by pirates outside human space: finds civilians and the alien navy
    HWSHCB_ALIEN_RAID,
    HWSHCB_ALIEN_NAVY,
    HWSHCB_NAVY_RAID,
    HWSHCB_NAVY_WARSHIP,
    HWSHCB_NAVY_WARSHIP_RAID,
    HWSHCB_ALIEN_WARSHIP,
    HWSHCB_ALIEN_WARSHIP_RAID,
    HWSHCB_SEARCHES
};
// Returns the nearest ship that this search finds, or none. Leaves out ships that already have enough
// attackers, which is 5 to 15 depending on their size. Police and navy don't attack the targets of the
// player's contracts, because the player is paid for them. While the title is shown, returns none.
HWSHCBT_found hwshcb_find_target(const HWSHT_ship& ship, HWSHCBT_search search);
// Prepares hwshcb_find_target for this tick: counts the attackers of every ship, and lists for each kind of
// search (HWSHCBT_search) the ships that this search may find. Call it at the start of each tick.
void hwshcb_count_attackers();

// Returns whether the ship can't be attacked now, because it is docking, landing or jumping.
inline bool hwshcb_is_out_of_reach(const HWSHT_ship& ship) {
    return hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DEPARTING_FAST) ||
           hwsh_mode_within(ship.mode, HWSH_LANDING, HWSH_LANDED_AT_CITY) ||
           hwsh_mode_within(ship.mode, HWSH_JUMPING_OUT, HWSH_JUMPING_IN);
}

// ---- attacks

// Values of attack_phase: the step of its attack that a ship is flying.
enum : uint8_t {
    HWSHCB_AT_PEACE = 0,      // attacks nobody
    HWSHCB_APPROACH = 1,      // flies towards its target
    HWSHCB_CLOSE_IN = 3,      // stays close to the target, as fast as the target
    HWSHCB_BREAK_AWAY = 4,    // has come too close, and turns aside
    HWSHCB_RUN_OUT = 5,       // flies straight on until there is room for another approach
    HWSHCB_TURRETS_ONLY = 6,  // a large freighter keeps to its route, and only its turrets fire
    HWSHCB_MINING = 7,        // a miner attacks an asteroid, not a ship
    HWSHCB_OTHER_TARGET = 8,  // no ship gets this value any more, but old saved games may contain it
};
// Makes the ship attack the target. The ship also stores the target in order_a_id, and can go back to it
// after an interruption (a short manoeuvre such as evading another ship).
void hwshcb_start_attack(HWSHT_ship& ship, HWSHT_ship& target, uint8_t mode = HWSH_ATTACKING);
// Makes the ship go back to its target after an interruption. Returns false if it has no target.
bool hwshcb_resume_attack(HWSHT_ship& ship);
void hwshcb_drop_target(HWSHT_ship& ship);  // forgets the target, but leaves the mode as it is
// If the ship has at least this much damage, and the attacker that hwshcb_choose_attacker returns is near,
// starts to fight back and returns true.
bool hwshcb_fight_back(HWSHT_ship& ship, uint32_t least_damage_percent);

void hwshcb_attack(HWSHT_ship& ship);  // flies one tick of the modes HWSH_ATTACKING and HWSH_FIGHTING_BACK
// Flies one tick of an attack for a distant ship. Nobody sees it, so chance decides which shots hit.
void hwshcb_attack_far(HWSHT_ship& ship);
// Fires the turrets of a distant ship that has a target near it. Chance decides which shots hit.
void hwshcb_fire_broadside_far(HWSHT_ship& ship);
