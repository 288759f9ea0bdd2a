// beams.h: the continuous beam of a plasma cannon: a trembling ribbon that grows towards the target, drains
// the first thing that it touches for a while, and dies in sparks. No control of the game starts one.
#pragma once
#include "ships/hw_ship.h"

struct FRRGT_fragment_group;

enum HWBMT_state : uint8_t { HWBM_EXTENDING, HWBM_HOLDING, HWBM_ENDING };

struct HWBMT_beam {
    RNT_poly_object* object;  // at the shooter, with a model of its own; null: the record is free
    HWBMT_state state;
    uint32_t tick;                  // of that state
    const RNT_poly_object* target;  // it grows straight ahead, or towards this
    uint64_t target_asteroid;       // or towards the asteroid of that identity
    HWSHT_ship* shooter;
    const HWGNBMT_beam_def* row;

    // while it holds one of these three; none when that is gone
    HWSHT_ship* hit_ship;
    FRRGT_fragment_group* hit_fragment;
    bool hit_asteroid;  // which has burst: the beam stays where it was
    MTT_vector hit_position;
    float hit_radius;
    int32_t end_vertex;  // the first of the pair at its tip; the splash follows
    int32_t splash;      // fans of that, 0 to 5
};
constexpr int HWBM_MAX_BEAMS = 5;
extern HWBMT_beam hwbm_beams[HWBM_MAX_BEAMS];

int hwbm_find_beam_slot(const HWSHT_ship& ship);  // the mount of its first plasma cannon, -1 none
int hwbm_create_beam(HWSHT_ship& ship);           // 0, or 1 without a cannon or without room
void hwbm_move_beam();                            // a tick of all
void hwbm_reposition(const MTT_vector& offset);
void hwbm_lose_fragment(const FRRGT_fragment_group& fragment);  // when it is freed
void hwbm_delete_beam(HWBMT_beam& beam);
// Before a ship is deleted: its beams go, and those of others lose it.
void hwbm_delete_ship_beams(const HWSHT_ship& ship);
