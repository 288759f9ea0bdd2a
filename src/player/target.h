// target.h: what the player has targeted.
//
// tg_target_type is the kind of target. It decides which of the variables tg_target_ship, tg_target_station
// and so on names the target; the other variables keep old values.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct FRRGT_asteroid;
struct RNT_poly_object;

enum : uint8_t {
    TG_SHIP,
    TG_STATION,
    TG_PLANET,
    TG_ASTEROID,
    TG_CITY,
    TG_TOWN,
    TG_NOTHING,  // isn't used
    TG_DEBRIS,
    TG_NONE = 255,  // the player has no target
};
extern uint8_t tg_target_type;
extern int32_t tg_target_ship, tg_target_station, tg_target_debris;  // slots
// Index in frrg_scan_asteroids, the asteroids in range of the player's scanner; -1 if the target isn't there
extern int32_t tg_target_asteroid;
extern int32_t tg_target_planet;  // body; for a city or town the body on which it stands
extern int32_t tg_target_city;    // index among the cities of that body
extern int32_t tg_target_town;    // index among the towns of that body
// The drawable of a targeted ship, body or debris; for a city or town that of its body; null for other kinds
extern RNT_poly_object* tg_target_object;
// Number of frames, up to TG_LOCKED, in which the target has been in the picture since the player chose it.
// With TG_LOCKED, the sight is locked, and missiles follow a ship that is the target.
extern int32_t tg_lock_counter;
constexpr int32_t TG_LOCKED = 50;

// Sets a new target, and tg_lock_counter to 0. The caller then sets the variable that names the target, such
// as tg_target_ship.
void tg_set_target(uint8_t type, RNT_poly_object* object);
void tg_clear_target();
// Targets the ship or debris that the player has clicked on. A click on the present target changes nothing:
// if the sight is locked on the target, it stays locked.
void tg_choose_ship(int slot);
void tg_choose_debris(int slot);

// Targets an asteroid. The asteroid's record may move in memory, so the target is stored as the asteroid's
// identity, which never changes.
void tg_set_target_asteroid(const FRRGT_asteroid& asteroid);
FRRGT_asteroid* tg_find_target_asteroid();  // null if the target isn't an asteroid, or is destroyed
// Call this when the list frrg_scan_asteroids has been built again: finds the targeted asteroid's new index
// (tg_target_asteroid). Clears the target if the asteroid is destroyed.
void tg_follow_asteroid();

struct TGT_place {
    MTT_vector position;  // in the world
    float radius;
};
// Sets `place` to the position and size of the target. The target can be of any kind (ship, station,
// planet…). Returns false if the player has no target, or if the target no longer exists.
bool tg_det_target_place(TGT_place& place);
// Sets `place` to the position and size of the target. Clears a target that no longer exists, and returns
// false.
bool tg_check_target(TGT_place& place);
