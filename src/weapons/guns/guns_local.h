// guns_local.h: what the files of this folder share.
#pragma once
#include "weapons/guns/shots.h"

inline MTT_vector hwgn_turn(MTT_vector point, const HWT_angles& angles) {
    mt_rotate_point(point, angles.x, angles.y, angles.z);
    return point;
}
inline HWT_angles hwgn_det_direction_angles(const MTT_vector& direction) {
    HWT_angles angles;
    mt_det_vector_angles(direction, nullptr, angles.x, angles.y, angles.z);
    return angles;
}
inline bool hwgn_is_there(const HWSHT_ship* ship) {
    return ship && ship->object && ship->object->in_use;
}
inline bool hwgn_has_component(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    return uint32_t(mount.weapon_comp) < ship.ship.comp_count;
}
// The slot of the ship on which it flies an attack run, -1 none.
int32_t hwgn_det_attack_target(const HWSHT_ship& ship);
int32_t hwgn_det_player_target();  // of the other ship that he has targeted, -1 none

constexpr uint32_t HWGN_LASER_LIFE = 30, HWGN_LASER_PAUSE = 40;  // ticks; from one beam to the next

// ---- shapes (shot_shapes.cpp), written into the shot's own place in its block
constexpr int HWGN_BOLT_VERTICES = 8, HWGN_BOLT_TAIL = 1;
void hwgn_write_shape(const HWGNRGT_rail_gun_fire& shot, const MTT_vector& muzzle);
void hwgn_write_shape(const HWGNBMT_beam_gun_fire& shot, const MTT_vector& muzzle);
void hwgn_write_shape(const HWGNLST_laser_gun_fire& shot);

// ---- hits on all but ships (shot_hits.cpp). A bolt may be gone afterwards.
void hwgn_prep_env_hits();  // once a tick, before them
void hwgn_det_env_hits(HWGNRGT_rail_gun_fire& shot);
void hwgn_det_env_hits(HWGNBMT_beam_gun_fire& shot);
void hwgn_det_env_hits(HWGNLST_laser_gun_fire& shot);
