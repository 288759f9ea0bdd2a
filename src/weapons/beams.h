// beams.h: the continuous beam of a plasma cannon. It is a trembling ribbon that grows towards its target,
// holds the first object that it touches, drains that object for a while, and ends in sparks.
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
    // Drawable at the shooter's position, with a model of its own; null: the record is free
    RNT_poly_object* object;
    HWBMT_state state;
    uint32_t tick;  // ticks in this state
    // The beam grows towards this drawable or towards the asteroid below it; without both, straight ahead.
    const RNT_poly_object* target;
    uint64_t target_asteroid;  // identity of the asteroid, 0 none
    HWSHT_ship* shooter;
    const HWGNBMT_beam_def* weapon;  // row of the plasma cannon in its table

    // In the state HWBM_HOLDING, what the beam holds: one of these three. If it is deleted, the beam ends.
    HWSHT_ship* hit_ship;
    FRRGT_fragment_group* hit_fragment;
    bool hit_asteroid;        // an asteroid, which has burst at once; the beam goes on where it was
    MTT_vector hit_position;  // centre of the object
    float hit_radius;
    int32_t end_vertex;  // first of the two vertices at the tip; those of the splash come after them
    int32_t splash;      // how far the beam has spread over the object: 0 to 5 steps
};
constexpr int HWBM_MAX_BEAMS = 5;
extern HWBMT_beam hwbm_beams[HWBM_MAX_BEAMS];

int hwbm_find_beam_slot(const HWSHT_ship& ship);  // index of the mount with its first plasma cannon, -1 none
// Starts the beam of the ship's first plasma cannon. Returns 0, or 1 if it has none or there are too many
// beams. Only tests and tools call this.
int hwbm_create_beam(HWSHT_ship& ship);
void hwbm_move_beam();                           // one tick of all beams
void hwbm_reposition(const MTT_vector& offset);  // moves all beams when the origin of the world moves
// Call this before the fragment of an asteroid is deleted: beams that hold it let go.
void hwbm_lose_fragment(const FRRGT_fragment_group& fragment);
void hwbm_delete_beam(HWBMT_beam& beam);
// Call this before a ship is deleted: deletes its beams, and beams of other ships let go of it.
void hwbm_delete_ship_beams(const HWSHT_ship& ship);
