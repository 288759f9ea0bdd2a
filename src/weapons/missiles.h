// missiles.h: missiles from their rack to their end. They home, arm themselves after 6 ticks, and explode on
// the first thing that they meet.
#pragma once
#include "ships/hw_ship.h"

enum : uint8_t { HWMS_EXPLODING = 12, HWMS_FLYING = 14 };  // states; it explodes with its next move
enum : uint8_t { HWMS_AT_SHIP, HWMS_AT_MISSILE = 6, HWMS_AT_NOTHING = 255 };  // types of target

struct HWMST_missile {
    RNT_poly_object object;  // none of the pool's drawables; the record is free unless that is in use
    float speed;             // units a tick
    uint8_t state, target_type;
    int32_t target;                        // slot of that ship or missile, -1 none
    const RNT_poly_object* target_object;  // null: it flies straight
    float age;                             // ticks
    const HWMST_missile_def* row;
    HWSHT_ship* shooter;
    bool at_outlaw;  // launched at one in its reach: an honest ship in its way is hit by accident
    int32_t previous_trail, current_trail;  // links of weapons/trails.h
    // Of one that has hit a rock: it explodes at the rock's surface, so far from its own place, and the fire
    // stays there.
    bool on_rock;
    MTT_vector to_surface, drift;  // the rock's drift, units a tick
};
constexpr int HWMS_MAX_MISSILES = 40;
extern HWMST_missile* hwms_missiles;

void hwms_init_missiles();  // makes the pool at start-up, and frees all
void hwms_reposition(const MTT_vector& offset);

// Makes the record one in flight, still without a place, a speed or a target.
void hwms_build_missile(HWMST_missile& missile, const HWMST_missile_def& row, HWSHT_ship& shooter);
constexpr uint32_t HWMS_HUNTER_COLOUR = 0xff8000;  // of one that hunts missiles
// Launches the rack's first missile at the ship's target; the player's must be locked. 0, or why not
// (player/command_results.h).
int hwms_create_missile(HWSHT_ship& ship, uint32_t rack);
void hwms_move_missiles();  // a tick of all
void hwms_explode_missile(HWMST_missile& missile);
// Before a ship is deleted: its missiles explode, and those that hunt it fly on straight.
void hwms_delete_ship_missiles(const HWSHT_ship& ship);
