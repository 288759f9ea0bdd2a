// shots.h: what guns have fired. Rail guns and plasma cannons fire bolts, which their first hit uses up; a
// laser's beam stays at its muzzle for 30 ticks and harms all along it.
//
// Each kind has a pool, whose last record is never used, and one geometry block. A record is free while it
// has no row.
#pragma once
#include "weapons/geometry_block.h"
#include "weapons/guns/guns.h"

template <typename Row>
struct HWGNT_bolt {                     // it is where its first vertex is, its nose
    int32_t vertex_start, index_start;  // in its block
    MTT_vector velocity;                // units a tick
    HWT_angles angles;                  // as it was fired
    float speed;
    float age;  // ticks
    float player_distance;
    const Row* row;
    HWSHT_ship* shooter;
    int32_t target;  // the ship that an alien one homes on, -1 none
};
using HWGNRGT_rail_gun_fire = HWGNT_bolt<HWGNT_gun_def>;
using HWGNBMT_beam_gun_fire = HWGNT_bolt<HWGNBMT_beam_def>;  // plasma

struct HWGNLST_laser_gun_fire {
    int32_t vertex_start, index_start;
    MTT_vector origin;  // the muzzle
    HWT_angles angles;
    uint32_t age;  // ticks, from 1
    const HWGNT_gun_def* row;
    HWSHT_ship* shooter;
    const SDSHWPT_weapon_pos* mount;
    float length;  // as it is drawn: its range, or up to the last hit found
};

template <typename Shot>
struct HWGNT_pool {
    const int size, vertices, indices;  // records; what each shot has in the block
    Shot* shots = nullptr;
    HWT_trail_poly_def block = {};

    Shot* begin() const { return shots; }
    Shot* end() const { return shots + size; }
    int count() const { return block.vertex_count / vertices; }  // of live shots
    MTT_vector nose(const Shot& shot) const { return hw_det_place(block.vertices[shot.vertex_start]); }
};
constexpr int HWGN_MAX_RAIL_SHOTS = 1'200, HWGN_MAX_PLASMA_SHOTS = 400, HWGN_MAX_LASERS = 200;
extern HWGNT_pool<HWGNRGT_rail_gun_fire> hwgnrg_rail_gun_fire;
extern HWGNT_pool<HWGNBMT_beam_gun_fire> hwgnbm_beam_gun_fire;
extern HWGNT_pool<HWGNLST_laser_gun_fire> hwgnls_laser_gun_fire;

void hwgn_init_shots();  // makes the pools at start-up, and frees all
void hwgn_reposition(const MTT_vector& offset);

// Each makes a shot, whatever the gun's heat and turn; 0, or 1 when the pool is full.
int hwgnrg_create_rail_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const HWGNT_gun_def& row,
                                const MTT_vector& direction, int32_t target, const HWT_angles& angles);
int hwgnbm_create_beam_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                const HWGNBMT_beam_def& row, const MTT_vector& direction, int32_t target,
                                const HWT_angles& angles);
int hwgnls_create_laser_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const HWGNT_gun_def& row);

void hwgn_delete_shot(HWGNRGT_rail_gun_fire& shot);
void hwgn_delete_shot(HWGNBMT_beam_gun_fire& shot);
void hwgn_delete_shot(HWGNLST_laser_gun_fire& shot);
void hwgnls_delete_slot_laser_fire(const SDSHWPT_weapon_pos& mount);
void hwgn_delete_ship_gun_fire(const HWSHT_ship& ship);

void hwgn_move_gun_fire();  // a tick of all shots with their hits, and of sparks
// Turns towards a target within 30 degrees, and the harder the better it is lined up.
void hwgn_steer_homing_shot(const MTT_vector& position, const MTT_vector& target, float speed,
                            MTT_vector& velocity);

// ---- hits on ships (shot_hits.cpp)
void hwgn_det_gun_fire_ship_hit();  // of all shots; a step of hwgn_move_gun_fire
// One shot against one ship, and the damage. `prepared`: whether co_prep_det_ship_hit has been called for it.
void hwgn_det_ship_hit(HWSHT_ship& ship, HWGNRGT_rail_gun_fire& shot, bool& prepared);
void hwgn_det_ship_hit(HWSHT_ship& ship, HWGNBMT_beam_gun_fire& shot, bool& prepared);
void hwgn_det_ship_hit(HWSHT_ship& ship, HWGNLST_laser_gun_fire& shot, bool& prepared);
