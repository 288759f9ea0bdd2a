// mission_local.h: the functions behind each type of contract, and what the types share.
#pragma once
#include "career/contracts/employment.h"
#include "career/contracts/mission.h"
#include "galaxy/star_system.h"
#include "ships/hw_ship.h"

constexpr uint32_t MI_HOUR = 3'600;  // seconds

inline std::span<MIT_mission_target> mi_targets(MIT_mission& mission) {
    return {mission.targets, mission.target_count};
}

// ---- the types of contract
//
// The create functions get a cleared record with id, type, employer and origin, and sometimes the
// destination's star (otherwise dest_star is -1). They choose everything else at random and return true, or
// return false if no offer could be made. The update and expire functions may end the contract: the
// contract's record is then gone, so don't use the record afterwards.

// mission_hunts.cpp
bool mi_create_destroy_ship(MIT_mission& mission);
bool mimd_create_destroy_mship(MIT_mission& mission);
bool mi_create_rescue_mission(MIT_mission& mission);
void mi_activate_destroy_ship(MIT_mission& mission);
void mi_activate_rescue_mission(MIT_mission& mission);
// The update functions are called when the state of one of the contract's targets has changed, the expire
// function when the time is up.
void mi_update_destroy_ship(MIT_mission& mission);
void mimd_update_destroy_mship(MIT_mission& mission);
void mi_update_rescue_mission(MIT_mission& mission);
void mimd_expire_destroy_mship(MIT_mission& mission);

// mission_purge.cpp
bool misp_create_system_purge(MIT_mission& mission);
void misp_activate_system_purge(MIT_mission& mission);
void misp_update_squadron(MIT_mission& mission);
// Called when a ship that isn't part of any contract was destroyed or captured. Counts the ship if the purge
// `mission` asks for such enemies and the player's side caused the loss. `state` is MI_DESTROYED, MI_CAPTURED
// or MI_HANDED_TO_ALIENS.
void misp_update_system_purge(MIT_mission& mission, HWSHT_ship& ship, int attacker, uint32_t state);
void misp_expire_system_purge(MIT_mission& mission);

// mission_errands.cpp
bool mi_create_deliver_mission(MIT_mission& mission);
// These two functions make an offer to reconnoitre: the whole system if the player has never visited it,
// otherwise a single planet. Each function calls the other if the other kind of offer suits the chosen
// system.
bool mi_create_reconnoitre_system(MIT_mission& mission);
bool mi_create_reconnoitre_planet(MIT_mission& mission);
// Called when the player has reached a planet, or a city on the planet. If the contract asks for this visit,
// the function records it, and ends the contract after the last visit.
void mi_complete_deliver_mission(MIT_mission& mission, int star, int planet);
void mi_update_reconnoitre_system(MIT_mission& mission, int star, int planet);
void mi_update_reconnoitre_planet(MIT_mission& mission, int star, int planet, int city);

struct MIT_type {                          // what one type of contract does
    bool (*fill)(MIT_mission&);            // turns an empty record into an offer, or returns false
    void (*activate)(MIT_mission&);        // creates the contract's ships; null: it has no ships
    void (*target_changed)(MIT_mission&);  // reacts to the loss of one of the contract's ships; may be null
    void (*expire)(MIT_mission&);          // ends the contract when its time is up
};
extern const MIT_type mi_types[MI_TYPES];

// ---- steps of making an offer (mission_offers.cpp)
// Returns a random star within 5 parsecs of the current star, which can also be the current star itself. If
// fewer than `enough` stars lie within 5 parsecs, returns a random star within 10 parsecs.
int mi_choose_near_star(int enough);
// Chooses a near star as the destination, unless the contract has one already. Returns who owns the
// destination's system: SL_HUMAN, SL_ALIEN or SL_UNOWNED.
int mi_choose_destination(MIT_mission& mission);
void mi_set_rank_and_points(MIT_mission& mission, uint32_t required_rank, int32_t points);
// Adds a ship with a random registration to the contract. The caller must set the ship's `format` (its kind,
// such as HWSH_HUMAN_FIGHTER).
MIT_mission_target& mi_add_target(MIT_mission& mission);

// Generates the destination's star system into mi_mission_planets, so that an offer can name one of its
// planets.
void mi_generate_destination(const MIT_mission& mission);
extern PLT_planet* mi_mission_planets;  // bodies of the system generated last
extern int mi_mission_planet_count;

// ---- texts (mission_text.cpp). Callers pass English format strings; these functions translate them. Text
// that is too long is cut off.
struct MIT_star_name {
    char text[48];
};
MIT_star_name mi_det_destination_name(const MIT_mission& mission);
// Sets the contract's title and sender, and begins its text with a table of destination, duration, reward and
// required rank. The caller must have set these four values.
void mi_create_mission_summary(MIT_mission& mission, const char* title);
// Appends to the contract's text.
[[gnu::format(printf, 2, 3)]] void mi_append_terms(MIT_mission& mission, const char* format, ...);
inline int mi_det_hours(const MIT_mission& mission) {
    return int(mission.duration / MI_HOUR);
}

// A statement is a message to the player about a contract. Only one statement is written at a time: begin the
// statement, append lines, then send the statement.
void mi_begin_statement(const MIT_mission& mission);  // begins with the contract's text
void mi_begin_update(const MIT_mission& mission);     // mi_begin_statement, and the heading "Contract Update"
[[gnu::format(printf, 1, 2)]] void mi_append_to_statement(const char* format, ...);
// Adds what became of a ship to the statement, such as "Fighter - Registration LCA-106 : Destroyed". Adds
// nothing for the state MI_ACTIVE.
void mi_add_target_line(uint32_t state, uint32_t format, const char* registration);
void mi_add_target_lines(MIT_mission& mission);
void mi_send_statement(const MIT_mission& mission, const char* subject);

// ---- ending a contract (mission_ends.cpp)
// Ends a contract: sends the statement, updates the player's record with the employer, and removes the
// contract.
void mi_end_mission(MIT_mission& mission, MIT_outcome outcome);
void mi_complete_mission(MIT_mission& mission);  // pays the reward, then ends the contract as a success
// Tells the player that the time is up, and ends the contract as a failure. The caller must have called
// mi_begin_statement.
void mi_forfeit_mission(MIT_mission& mission);
void mi_expire_mission(MIT_mission& mission);  // calls mi_begin_statement, then mi_forfeit_mission
// Pays the player, and adds a line about the payment to the statement. The caller then ends the contract.
void mi_pay_total(int64_t pounds);

// ---- the ships of a contract (mission_ships.cpp)
using MIT_set_up = void (*)(const MIT_mission& mission, HWSHT_ship& ship);
// Creates those ships of the contract that aren't in the system yet, near `reference` (null: anywhere in the
// system). Calls `set_up` for each ship, to make it a pirate, a wreck and so on. Marks the contract as
// activated and returns true. If there isn't room for all ships, creates none and returns false.
bool mi_build_ships(MIT_mission& mission, const MTT_vector* reference, MIT_set_up set_up);
int32_t mi_det_employer_skin(uint32_t employer);  // a texture slot
void mi_release_mission_ships(int id);            // makes the contract's ships belong to no contract
