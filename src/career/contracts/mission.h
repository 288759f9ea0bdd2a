// mission.h: the contracts that the Police and the Royal Navy offer, and those that the player has accepted.
//
// Begin here to read the folder contracts/. mission_local.h lists the types of contract, mission_events.h
// what the game reports to them (a ship destroyed, a planet visited), employment.h the player's ranks.
//
// Human systems offer contracts. The player keeps an accepted contract on every journey, until the player
// fulfils it, fails it, or runs out of time.
#pragma once
#include <cstdint>
#include <span>
#include <string>

#include "ui/win.h"

enum : uint32_t {  // types of contract. Saved games store these numbers, so add new types at the end
    MI_DESTROY_SHIP,
    MI_DESTROY_CLAN,  // a group of pirates, or a tribe of aliens
    MI_PURGE,         // rid a system of its pirates or aliens, with ships that the employer lends
    MI_RESCUE,
    MI_DELIVER,
    MI_RECONNOITRE_SYSTEM,
    MI_RECONNOITRE_PLANET,
    MI_TYPES
};
enum : uint32_t { MI_POLICE, MI_NAVY, MI_EMPLOYERS };
enum : uint32_t {  // what has become of a ship that belongs to a contract
    MI_ACTIVE,
    MI_DESTROYED,  // by the player
    MI_CAPTURED,   // by the player
    MI_DESTROYED_BY_OTHER,
    MI_CAPTURED_BY_OTHER,
    MI_HANDED_TO_ALIENS,  // the player towed the ship to a station outside human space
    MI_HANDED_TO_ALIENS_BY_OTHER,
    MI_STATES
};

// A ship that belongs to a contract: a wanted ship, a ship to be rescued, or a ship of the squadron that is
// lent to the player for a purge.
struct MIT_mission_target {
    int32_t ship_index;  // slot in hwsh_ships, while the ship is in the current system
    uint32_t format;
    int32_t design, skin;  // -1 until they are chosen; then kept, so that the ship always looks the same
    uint32_t state;
    char registration[40];
    int32_t reward;  // pounds
    uint32_t unused;
};
static_assert(sizeof(MIT_mission_target) == 68);

constexpr int MI_MAX_TARGETS = 10;
constexpr int MI_TEXT_LENGTH = 2'000;  // longest text of a contract, in characters; saved games rely on it

struct MIT_mission {
    uint32_t type, employer, required_rank;
    int32_t id;          // unique among offers and accepted contracts; free again when the contract ends
    uint32_t activated;  // 1 once the contract's ships are in the current system
    char title[31], sender[31];
    char text[MI_TEXT_LENGTH + 2];       // the terms, as the player reads them
    int32_t reward;                      // pounds; for a clan: the bonus for all its ships
    int32_t points;                      // points that a success earns the player, and failures can cost
    int32_t origin_star, origin_planet;  // where the contract is offered; planet -1: in the whole system
    int32_t dest_star;
    // The planet to go to, -1 for none. Two types of contract store visits here. MI_RECONNOITRE_SYSTEM: one
    // bit for each body that the player has visited. MI_RECONNOITRE_PLANET: the planet in the low byte, and
    // above it one bit for each visited city.
    int32_t dest_planet;
    uint32_t target_count;
    struct {
        int32_t second, minute, hour, day, month, year;
    } accepted;  // date and time in the game; all 0 for an offer
    uint8_t unused[28];
    uint32_t duration, elapsed;    // seconds allowed, and seconds since the player accepted the contract
    uint32_t destroyed, captured;  // only for MI_PURGE: numbers of enemies destroyed and captured
    MIT_mission_target targets[MI_MAX_TARGETS];
};
static_assert(sizeof(MIT_mission) == 2'860);

void mi_init();    // allocates the pool of offers; called once, at start-up
void miwn_init();  // allocates the pool of accepted contracts; called once, at start-up
void mi_clear();   // removes all offers and accepted contracts, for a new game

// ---- offers: contracts that the player can accept
constexpr int MI_MAX_OFFERS = 200;
extern MIT_mission* mi_system_missions;
extern int32_t mi_system_mission_count;
inline std::span<MIT_mission> mi_offers() {
    return {mi_system_missions, size_t(mi_system_mission_count)};
}

// Makes the offers of the current system when the player arrives. Outside human space nobody offers
// contracts: there, the list keeps the offers of the last human system. Call gl_sort_near_stars first. Seeds
// mt_random from star and date, so that a later visit finds other offers.
void mi_create_system_missions();
// Returns the offer with this id. If there is none, logs an error and returns null.
MIT_mission* mi_find_system_mission(int id);

// ---- accepted contracts, oldest first
constexpr int MI_MAX_ACCEPTED = 100;
extern MIT_mission* miwn_user_missions;
extern int32_t miwn_user_mission_count;
// The slot that the next accepted contract will get, or 0 if the pool is full. Only saved games need this
// number.
extern int32_t miwn_next_user_mission;
inline std::span<MIT_mission> mi_accepted() {
    return {miwn_user_missions, size_t(miwn_user_mission_count)};
}

MIT_mission* mi_find_user_mission(int id);  // null if there is none
// Moves an offer to the accepted contracts, without checking the player's rank. Returns SC_SUCCESS, or
// SC_TOO_MANY_CONTRACTS if the pool is full. If there is no such offer, logs an error and returns SC_SUCCESS.
int miwn_add_mission(int id);
// Removes an accepted contract. Later contracts move down in the array. The ships of the removed contract
// stay in the system, but no longer belong to a contract.
void miwn_delete_mission(int id);

// ---- what the CONTRACTS windows show: a row for each accepted contract, newest first
extern WNT_row miwn_mission_lines[MI_MAX_ACCEPTED];  // `value` of a row: index in miwn_user_missions
extern int32_t miwn_selected_mission;                // the row whose contract is shown in full
extern char miwn_mission_text[5'000];                // text of the selected contract
extern void (*miwn_list_changed)();  // called when the rows or the selection have changed; set by the windows

// Call this when miwn_user_missions has changed: updates miwn_mission_lines and miwn_mission_text.
void miwn_create_mission_list();
// Updates miwn_mission_text. Called in every frame, because the text contains the time since the player
// accepted the contract.
void miwn_create_mission_text();
// Writes a contract's title, and the date and time at which the player accepted it.
void mi_write_heading(const MIT_mission& mission, char* text, size_t size);
// Returns the contract's text, broken into lines that fit the windows.
std::string mi_wrap_terms(const MIT_mission& mission);
