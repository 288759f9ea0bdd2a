// beams.h: the continuous beam of a plasma cannon. The beam is a trembling ribbon that grows towards its
// target. It holds on to the first object that it touches, drains the shield of a ship or damages a rock for
// a while, and ends in sparks.
//
// Nothing in the game starts such a beam; only tests and test scenes do.
#pragma once
#include "ships/hw_ship.h"

struct FRRGT_fragment_group;

enum HWBMT_state : uint8_t {
    HWBM_EXTENDING,  // grows, until it touches something or reaches its full length
    HWBM_HOLDING,    // drains the object that it has touched
    HWBM_ENDING,
};

struct HWBMT_beam {
    // The beam's own drawable, with its own model, at the shooter's position. Null: this record is free.
    RNT_poly_object* object;
    HWBMT_state state;
    uint32_t tick;  // ticks for which the beam has drained its object, or since its end began
    // What the beam grows towards: the drawable `target` or, if this is null, the asteroid `target_asteroid`.
    // If there is no drawable and no asteroid, the beam grows straight ahead.
    const RNT_poly_object* target;
    uint64_t target_asteroid;  // identity of the asteroid, 0 none
    HWSHT_ship* shooter;
    const HWGNBMT_beam_def* weapon;  // the cannon that makes the beam: its entry in hwgnbm_beam_defs

    // What the beam holds in the state HWBM_HOLDING: a ship, a fragment of an asteroid, or only the point
    // where it has destroyed an asteroid. If the ship or fragment is deleted, the beam ends.
    HWSHT_ship* hit_ship;
    FRRGT_fragment_group* hit_fragment;
    bool hit_asteroid;        // the beam has destroyed an asteroid, and now ends at hit_position
    MTT_vector hit_position;  // centre of the ship, fragment or asteroid that was hit
    float hit_radius;
    int32_t end_vertex;  // first of the two vertices at the beam's tip; the splash comes after them
    int32_t splash;      // how far the beam has spread over the object: 0 to 5 steps
};
constexpr int HWBM_MAX_BEAMS = 5;
extern HWBMT_beam hwbm_beams[HWBM_MAX_BEAMS];

// Returns the index of the weapon mount that has the ship's first plasma cannon, or -1.
int hwbm_find_beam_slot(const HWSHT_ship& ship);
// Starts the beam of the ship's first plasma cannon. The beam grows towards the ship's target or, if there is
// none, straight ahead. Returns 0, or 1 if the ship has no plasma cannon or there are too many beams.
int hwbm_create_beam(HWSHT_ship& ship);
void hwbm_move_beam();                           // moves all beams by one tick
void hwbm_reposition(const MTT_vector& offset);  // moves all beams when the origin of the world moves
// Call this before a fragment of an asteroid is deleted: beams that hold the fragment let go of it.
void hwbm_lose_fragment(const FRRGT_fragment_group& fragment);
void hwbm_delete_beam(HWBMT_beam& beam);
// Call this before a ship is deleted: deletes its beams, and makes the beams of other ships let go of the
// ship.
void hwbm_delete_ship_beams(const HWSHT_ship& ship);
