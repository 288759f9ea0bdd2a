// mission.h: the contracts of the Police and the Royal Navy: those on offer, and those the player has
// accepted.
//
// contracts/ holds them. Begin here; mission_local.h lists the seven types.
//
// A contract is offered in a human system, travels with the player once he accepts it, and ends by what he
// does or by its clock. What the world tells the contracts stands in mission_events.h, ranks in employment.h.
#pragma once
#include <cstdint>
#include <span>
#include <string>

#include "ui/win.h"

enum : uint32_t {  // types; saved games hold their numbers: a new one is the last
    MI_DESTROY_SHIP,
    MI_DESTROY_CLAN,  // of pirates, or a tribe of aliens
    MI_PURGE,
    MI_RESCUE,
    MI_DELIVER,
    MI_RECONNOITRE_SYSTEM,
    MI_RECONNOITRE_PLANET,
    MI_TYPES
};
enum : uint32_t { MI_POLICE, MI_NAVY, MI_EMPLOYERS };
enum : uint32_t {  // states of a target
    MI_ACTIVE,
    MI_DESTROYED,  // by the player, like the next
    MI_CAPTURED,
    MI_DESTROYED_BY_OTHER,
    MI_CAPTURED_BY_OTHER,
    MI_HANDED_TO_ALIENS,  // at a station outside human space
    MI_HANDED_TO_ALIENS_BY_OTHER,
    MI_STATES
};

// A wanted ship, the one to be rescued, or one of the squadron that is lent for a purge.
struct MIT_mission_target {
    int32_t ship_index;  // its slot while it is in the world
    uint32_t format;
    int32_t design, skin;  // -1 until it is first built; then it looks the same on every visit
    uint32_t state;
    char registration[40];
    int32_t reward;  // pounds
    uint32_t unused;
};
static_assert(sizeof(MIT_mission_target) == 68);

constexpr int MI_MAX_TARGETS = 10;
constexpr int MI_TEXT_LENGTH = 2'000;  // characters; a saved game keeps no more

struct MIT_mission {
    uint32_t type, employer, required_rank;
    int32_t id;          // unique among offers and accepted contracts; used again after its end
    uint32_t activated;  // 1 once its ships are in the current system
    char title[31], sender[31];
    char text[MI_TEXT_LENGTH + 2];
    int32_t reward;  // pounds; of a clan: the bonus for all members
    int32_t points;
    int32_t origin_star, origin_planet;  // planet -1: offered all over the system
    int32_t dest_star;
    // -1 none. To reconnoitre a system: a bit for each body visited. A planet: its number in the low byte,
    // and above it a bit for each city visited.
    int32_t dest_planet;
    uint32_t target_count;
    struct {
        int32_t second, minute, hour, day, month, year;
    } accepted;  // by the game's calendar; all 0 in an offer
    uint8_t unused[28];
    uint32_t duration, elapsed;    // seconds
    uint32_t destroyed, captured;  // enemies, in a purge
    MIT_mission_target targets[MI_MAX_TARGETS];
};
static_assert(sizeof(MIT_mission) == 2'860);

void mi_init();    // start-up: the offers
void miwn_init();  // start-up: the accepted contracts
void mi_clear();   // for a new game: none of either

// ---- offers: those of the last human system that the player came to
constexpr int MI_MAX_OFFERS = 200;
extern MIT_mission* mi_system_missions;
extern int32_t mi_system_mission_count;
inline std::span<MIT_mission> mi_offers() {
    return {mi_system_missions, size_t(mi_system_mission_count)};
}

// On arrival, after gl_sort_near_stars. Seeds mt_random by star and date, so that every visit brings others.
void mi_create_system_missions();
MIT_mission* mi_find_system_mission(int id);  // null, and a line in the error log, when it isn't on offer

// ---- accepted contracts, oldest first
constexpr int MI_MAX_ACCEPTED = 100;
extern MIT_mission* miwn_user_missions;
extern int32_t miwn_user_mission_count;
extern int32_t miwn_next_user_mission;  // the count, but 0 while the pool is full; saved
inline std::span<MIT_mission> mi_accepted() {
    return {miwn_user_missions, size_t(miwn_user_mission_count)};
}

MIT_mission* mi_find_user_mission(int id);  // null none
// Accepts that offer, whatever the player's rank. Returns what to tell him: SC_TOO_MANY_CONTRACTS or
// SC_SUCCESS.
int miwn_add_mission(int id);
void miwn_delete_mission(int id);  // later contracts move down; its ships fly on as nobody's

// ---- for the CONTRACTS windows: a row for each accepted contract, newest first
extern WNT_row miwn_mission_lines[MI_MAX_ACCEPTED];  // their values are slots of miwn_user_missions
extern int32_t miwn_selected_mission;                // the row whose contract is shown
extern char miwn_mission_text[5'000];                // that contract, as the window shows it
extern void (*miwn_list_changed)();  // set by the windows: rows or selection are other than they were

void miwn_create_mission_list();  // rows, text and windows, after miwn_user_missions has changed
void miwn_create_mission_text();  // each frame, as it tells the time elapsed
// Its title, and when it was accepted.
void mi_write_heading(const MIT_mission& mission, char* text, size_t size);
std::string mi_wrap_terms(const MIT_mission& mission);  // its text, in lines that fit the windows
