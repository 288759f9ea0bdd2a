// target.h: what the player has targeted. The type tells which index counts; the others keep old values.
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
    TG_NOTHING,
    TG_DEBRIS,
    TG_NONE = 255,
};
extern uint8_t tg_target_type;
extern int32_t tg_target_ship, tg_target_station, tg_target_asteroid, tg_target_debris;
extern int32_t tg_target_planet;  // also the planet of a city or town
extern int32_t tg_target_city, tg_target_town;
extern RNT_poly_object* tg_target_object;  // a ship's or planet's; null for kinds without a drawable
extern int32_t tg_lock_counter;            // frames that it has been marked, up to TG_LOCKED
constexpr int32_t TG_LOCKED = 50;          // from then on missiles find it

// A new one, not marked yet. The caller sets the index that belongs to the type.
void tg_set_target(uint8_t type, RNT_poly_object* object);
void tg_clear_target();
// By a click, which may be held: the lock goes on when that is the target already.
void tg_choose_ship(int slot);
void tg_choose_debris(int slot);

// An asteroid is known by its identity. tg_target_asteroid is its place in frrg_scan_asteroids, -1 beyond the
// scanner's range.
void tg_set_target_asteroid(const FRRGT_asteroid& asteroid);
FRRGT_asteroid* tg_find_target_asteroid();  // null when the target is none, or of another kind
void tg_follow_asteroid();                  // when that list is new; one that is gone is dropped

// Where the target is and how large, whatever its kind: ask this, not tg_target_object. False when there is
// none, or no longer.
struct TGT_place {
    MTT_vector position;  // in the world
    float radius;
};
bool tg_det_target_place(TGT_place& place);
bool tg_check_target(TGT_place& place);  // the same, and drops a target that is gone
