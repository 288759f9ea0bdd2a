// shots.h: the shots that guns have fired. Rail guns and plasma cannons fire bolts: glowing projectiles that
// vanish when they hit something. A laser's beam lasts almost 30 ticks, and damages all that it touches.
//
// Each of the three kinds of shots has a pool of records, and a geometry block: one model with the vertices
// of all its shots. The last record of each pool is never used.
#pragma once
#include "weapons/geometry_block.h"
#include "weapons/guns/guns.h"

template <typename Weapon>
struct HWGNT_bolt {  // the position of a bolt is the position of its first vertex, the nose
    int32_t vertex_start, index_start;  // first vertex and first index of the bolt in the geometry block
    MTT_vector velocity;                // units a tick
    HWT_angles angles;                  // direction in which the bolt was fired
    float speed;                        // units a tick
    float age;                          // ticks
    float player_distance;
    const Weapon* weapon;  // the gun's entry in the weapon tables; null: the record is free
    HWSHT_ship* shooter;
    int32_t target;  // slot of the ship that an alien bolt follows, -1 none
};
using HWGNRGT_rail_gun_fire = HWGNT_bolt<HWGNT_gun_def>;
using HWGNBMT_beam_gun_fire = HWGNT_bolt<HWGNBMT_beam_def>;  // the bolt of a plasma cannon

struct HWGNLST_laser_gun_fire {         // the beam of a laser
    int32_t vertex_start, index_start;  // first vertex and first index of the beam in the geometry block
    MTT_vector origin;                  // the muzzle, in the world
    HWT_angles angles;
    uint32_t age;                 // ticks; a new beam has 1
    const HWGNT_gun_def* weapon;  // the laser, as an entry of the gun table; null: the record is free
    HWSHT_ship* shooter;
    const SDSHWPT_weapon_pos* mount;
    // Length at which the beam is drawn: the range of the laser, or the distance of its latest hit.
    float length;
};

template <typename Shot>
struct HWGNT_pool {
    const int size;
    const int vertices, indices;  // how many vertices and indices each shot has in `block`
    Shot* shots = nullptr;
    HWT_trail_poly_def block = {};  // the geometry block: all live shots, without gaps between them

    Shot* begin() const { return shots; }
    Shot* end() const { return shots + size; }
    int count() const { return block.vertex_count / vertices; }
    // Returns where a bolt is in the world.
    MTT_vector nose(const Shot& shot) const { return hw_det_place(block.vertices[shot.vertex_start]); }
};
constexpr int HWGN_MAX_RAIL_SHOTS = 1'200, HWGN_MAX_PLASMA_SHOTS = 400, HWGN_MAX_LASERS = 200;
extern HWGNT_pool<HWGNRGT_rail_gun_fire> hwgnrg_rail_gun_fire;
extern HWGNT_pool<HWGNBMT_beam_gun_fire> hwgnbm_beam_gun_fire;
extern HWGNT_pool<HWGNLST_laser_gun_fire> hwgnls_laser_gun_fire;

void hwgn_init_shots();  // allocates the pools at start-up; later calls delete all shots
void hwgn_reposition(const MTT_vector& offset);  // moves all shots when the origin of the world moves

// Each of these functions creates a shot, and returns 0, or 1 if the pool is full. They don't check whether
// the gun may fire now: hwgn_fire_slot does that, and has the same parameters.
int hwgnrg_create_rail_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                const HWGNT_gun_def& weapon, const MTT_vector& direction, int32_t target,
                                const HWT_angles& angles);
int hwgnbm_create_beam_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                const HWGNBMT_beam_def& weapon, const MTT_vector& direction, int32_t target,
                                const HWT_angles& angles);
int hwgnls_create_laser_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                 const HWGNT_gun_def& weapon);

void hwgn_delete_shot(HWGNRGT_rail_gun_fire& shot);
void hwgn_delete_shot(HWGNBMT_beam_gun_fire& shot);
void hwgn_delete_shot(HWGNLST_laser_gun_fire& shot);
void hwgnls_delete_slot_laser_fire(const SDSHWPT_weapon_pos& mount);
void hwgn_delete_ship_gun_fire(const HWSHT_ship& ship);

// Moves all shots and sparks by one tick, and damages what the shots hit.
void hwgn_move_gun_fire();
// Turns the velocity of an alien bolt a little towards its target. The better the bolt already flies towards
// the target, the larger the share of the remaining angle by which it turns. If the target lies more than 30
// degrees to the side, the bolt flies straight on.
void hwgn_steer_homing_shot(const MTT_vector& position, const MTT_vector& target, float speed,
                            MTT_vector& velocity);

// ---- hits on ships (shot_hits.cpp)
// Finds all hits of shots on ships, and damages the ships. hwgn_move_gun_fire calls this in each tick.
void hwgn_det_gun_fire_ship_hit();
// Each of these functions damages the ship if the shot hits it. A bolt that has hit is deleted. To test many
// shots on one ship, pass the same variable `components_listed` each time, at first false. Then the ship's
// components are listed only once, which saves time.
void hwgn_try_hit_ship(HWSHT_ship& ship, HWGNRGT_rail_gun_fire& shot, bool& components_listed);
void hwgn_try_hit_ship(HWSHT_ship& ship, HWGNBMT_beam_gun_fire& shot, bool& components_listed);
void hwgn_try_hit_ship(HWSHT_ship& ship, HWGNLST_laser_gun_fire& shot, bool& components_listed);
