// hw_ship_combat.h: whom a ship fights, and how.
//
// ships/roles/ is what ships are up to. The handler of a ship's purpose runs the mode machine, and when a
// manoeuvre has ended it chooses the next: begin with hw_ship_trade.h, the plainest of them.
#pragma once
#include "ships/hw_ship.h"

// ---- finding somebody
struct HWSHCBT_found {
    HWSHT_ship* ship = nullptr;
    double distance = 1e9;
};
// Who has hurt it most, unless that one is far off and another close by. Friends are forgiven.
HWSHCBT_found hwshcb_choose_attacker(HWSHT_ship& ship);

enum HWSHCBT_search {  // by who hunts
    HWSHCB_WANTED,     // police
    HWSHCB_NAVY,
    HWSHCB_PIRATE,
    HWSHCB_ALIEN_SPACE_PIRATE,
    HWSHCB_ALIEN_RAID,
    HWSHCB_ALIEN_NAVY,
    HWSHCB_NAVY_RAID,
    HWSHCB_NAVY_WARSHIP,
    HWSHCB_NAVY_WARSHIP_RAID,
    HWSHCB_ALIEN_WARSHIP,
    HWSHCB_ALIEN_WARSHIP_RAID,
    HWSHCB_SEARCHES
};
// The nearest prey that hasn't all the attackers that its size has room for. Police and Navy leave the
// targets of the player's contracts to him. Nobody on the title screen.
HWSHCBT_found hwshcb_find_target(const HWSHT_ship& ship, HWSHCBT_search search);
// At the start of a tick: every attacker_count, and who the searches of this tick have to look at.
void hwshcb_count_attackers();

inline bool hwshcb_is_out_of_reach(const HWSHT_ship& ship) {  // it docks, lands or jumps
    return hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DEPARTING_FAST) ||
           hwsh_mode_within(ship.mode, HWSH_LANDING, HWSH_LANDED_AT_CITY) ||
           hwsh_mode_within(ship.mode, HWSH_JUMPING_OUT, HWSH_JUMPING_IN);
}

// ---- attack runs
enum : uint8_t {  // attack_phase
    HWSHCB_AT_PEACE = 0,
    HWSHCB_APPROACH = 1,
    HWSHCB_CLOSE_IN = 3,
    HWSHCB_BREAK_AWAY = 4,
    HWSHCB_RUN_OUT = 5,
    HWSHCB_TURRETS_ONLY = 6,  // a large freighter keeps to its route
    HWSHCB_MINING = 7,        // a miner is after its `asteroid`
    HWSHCB_OTHER_TARGET = 8,  // no ship either; nobody sets it, but saved games may hold it
};
// The target also becomes its order A, which it takes up again after an interruption.
void hwshcb_start_attack(HWSHT_ship& ship, HWSHT_ship& target, uint8_t mode = HWSH_ATTACKING);
bool hwshcb_resume_attack(HWSHT_ship& ship);  // false when it has no such order
void hwshcb_drop_target(HWSHT_ship& ship);    // and that order; its mode stays
// From so many per cent of damage on it turns on an attacker who is close by. Whether it has.
bool hwshcb_fight_back(HWSHT_ship& ship, uint32_t hurt);

void hwshcb_attack(HWSHT_ship& ship);              // a tick of HWSH_ATTACKING and HWSH_FIGHTING_BACK
void hwshcb_attack_far(HWSHT_ship& ship);          // a move of a distant ship in these: it hits by chance
void hwshcb_fire_broadside_far(HWSHT_ship& ship);  // its turrets do so, also while it waits
