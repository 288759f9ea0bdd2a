// mission_local.h: the seven types of contracts, and what they share.
#pragma once
#include "career/contracts/employment.h"
#include "career/contracts/mission.h"
#include "galaxy/star_system.h"
#include "ships/hw_ship.h"

constexpr uint32_t MI_HOUR = 3'600;

inline std::span<MIT_mission_target> mi_targets(MIT_mission& mission) {
    return {mission.targets, mission.target_count};
}

// ---- the types. A fill gets a cleared record with id, employer and origin, and returns whether it has made
// an offer of it. Handlers that end the contract remove it.

// mission_hunts.cpp
bool mi_create_destroy_ship(MIT_mission& mission);
bool mimd_create_destroy_mship(MIT_mission& mission);
bool mi_create_rescue_mission(MIT_mission& mission);
void mi_activate_destroy_ship(MIT_mission& mission);  // one, or a clan
void mi_activate_rescue_mission(MIT_mission& mission);
void mi_update_destroy_ship(MIT_mission& mission);  // these three: the state of a target has changed
void mimd_update_destroy_mship(MIT_mission& mission);
void mi_update_rescue_mission(MIT_mission& mission);
void mimd_expire_destroy_mship(MIT_mission& mission);

// mission_purge.cpp
bool misp_create_system_purge(MIT_mission& mission);
void misp_activate_system_purge(MIT_mission& mission);
void misp_update_squadron(MIT_mission& mission);
// A ship of no contract is MI_DESTROYED, MI_CAPTURED or MI_HANDED_TO_ALIENS in the purge's system.
void misp_update_system_purge(MIT_mission& mission, HWSHT_ship& ship, int attacker, uint32_t state);
void misp_expire_system_purge(MIT_mission& mission);

// mission_errands.cpp
bool mi_create_deliver_mission(MIT_mission& mission);
bool mi_create_reconnoitre_system(MIT_mission& mission);  // either may make the other type
bool mi_create_reconnoitre_planet(MIT_mission& mission);
void mi_complete_deliver_mission(MIT_mission& mission, int star, int planet);
void mi_update_reconnoitre_system(MIT_mission& mission, int star, int planet);
void mi_update_reconnoitre_planet(MIT_mission& mission, int star, int planet, int city);

struct MIT_type {
    bool (*fill)(MIT_mission&);
    void (*activate)(MIT_mission&);  // null for those without ships, like the next
    void (*target_changed)(MIT_mission&);
    void (*expire)(MIT_mission&);
};
extern const MIT_type mi_types[MI_TYPES];

// ---- steps of an offer (mission_offers.cpp)
int mi_draw_near_star(int enough);  // within 5 parsecs where that many lie there, else within 10
int mi_choose_destination(MIT_mission& mission);  // unless it has one. Returns who owns it
void mi_set_terms(MIT_mission& mission, uint32_t required_rank, int32_t points);
// Draws its registration; the caller gives it a format.
MIT_mission_target& mi_add_target(MIT_mission& mission);

extern PLT_planet* mi_mission_planets;  // a destination's bodies, while its offer is made
extern int mi_mission_planet_count;
void mi_generate_destination(const MIT_mission& mission);

// ---- texts (mission_text.cpp). Formats are English, and are translated here. What doesn't fit is cut.
struct MIT_star_name {
    char text[48];
};
MIT_star_name mi_det_destination_name(const MIT_mission& mission);
// When all its numbers are set: title, sender, and the table with which its text begins.
void mi_create_mission_summary(MIT_mission& mission, const char* title);
[[gnu::format(printf, 2, 3)]] void mi_describe(MIT_mission& mission, const char* format, ...);  // appends
inline int mi_det_hours(const MIT_mission& mission) {
    return int(mission.duration / MI_HOUR);
}

// A statement is a message about a contract; one is written at a time.
void mi_begin_statement(const MIT_mission& mission);
void mi_begin_update(const MIT_mission& mission);  // the same, headed "Contract Update"
[[gnu::format(printf, 1, 2)]] void mi_state(const char* format, ...);
// None while it is active.
void mi_add_target_line(uint32_t state, uint32_t format, const char* registration);
void mi_add_target_lines(MIT_mission& mission);
void mi_send_statement(const MIT_mission& mission, const char* subject);

// ---- ends (mission_ends.cpp): each sends the statement, books the outcome and removes the contract
void mi_end_mission(MIT_mission& mission, MIT_outcome outcome);
void mi_complete_mission(MIT_mission& mission);  // pays its reward, and says so
void mi_forfeit_mission(MIT_mission& mission);   // says that its time is up
void mi_expire_mission(MIT_mission& mission);    // the same, and nothing else
void mi_pay_total(int64_t pounds);               // to the player before such an end, and states it

// ---- ships (mission_ships.cpp)
// Brings the active targets to spawn positions of the reference; `set_up` makes of each what it is. Then the
// contract is activated. False, and none is left, when there is no room for all.
using MIT_set_up = void (*)(const MIT_mission& mission, HWSHT_ship& ship);
bool mi_build_ships(MIT_mission& mission, const MTT_vector* reference, MIT_set_up set_up);
int32_t mi_det_employer_skin(uint32_t employer);
void mi_release_mission_ships(int id);
