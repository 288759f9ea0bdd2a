// guns_local.h: what the .cpp files of weapons/guns/ share with each other.
#pragma once
#include "weapons/guns/shots.h"

// Turns a vector from the frame of an object with these angles into the frame of the world.
inline MTT_vector hwgn_rotate(MTT_vector point, const HWT_angles& angles) {
    mt_rotate_point(point, angles.x, angles.y, angles.z);
    return point;
}
// Returns the angles of an object that points in this direction.
inline HWT_angles hwgn_det_direction_angles(const MTT_vector& direction) {
    HWT_angles angles;
    mt_det_vector_angles(direction, nullptr, angles.x, angles.y, angles.z);
    return angles;
}
inline bool hwgn_exists(const HWSHT_ship* ship) {  // false for null and for a free slot
    return ship && ship->object && ship->object->in_use;
}
// Returns whether the mount's weapon has a component of its own on the ship, destroyed or not.
inline bool hwgn_has_component(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    return uint32_t(mount.weapon_comp) < ship.ship.comp_count;
}
// Returns the slot of the ship that `ship` attacks, or -1 if `ship` isn't in an attacking mode.
int32_t hwgn_det_attack_target(const HWSHT_ship& ship);
// Returns the slot of the ship that the player has targeted, or -1 if the target isn't a ship.
int32_t hwgn_det_player_target();

constexpr uint32_t HWGN_LASER_LIFE = 30;   // age of a laser's beam, in ticks, at which it ends
constexpr uint32_t HWGN_RAIL_PAUSE = 3;    // ticks from one shot of a rail gun to the next
constexpr uint32_t HWGN_LASER_PAUSE = 40;  // ticks from the start of one beam to the start of the next

// Call this in every tick, after the player's guns have fired. Counts the pauses of the player's fixed rail
// guns and plasma cannons while the trigger is free. Otherwise short clicks would seldom fire them.
void hwgn_end_player_pauses();

// ---- shapes of shots (shot_shapes.cpp)
// A bolt, the shot of a rail gun or plasma cannon, has one or several spindles.
constexpr int HWGN_BOLT_VERTICES = 8;  // vertices of a spindle
constexpr int HWGN_BOLT_TAIL = 1;      // index of the vertex at the rear end of a spindle
// These functions write the vertices and indices of a shot to the geometry block with all shots of its kind.
// The bolts of rail guns and plasma cannons (beam_gun_fire) are written once, and then moved. The beams of
// lasers are written again in each tick.
void hwgn_write_shape(const HWGNRGT_rail_gun_fire& shot, const MTT_vector& muzzle);
void hwgn_write_shape(const HWGNBMT_beam_gun_fire& shot, const MTT_vector& muzzle);
void hwgn_write_shape(const HWGNLST_laser_gun_fire& shot);

// ---- hits on debris, asteroids, animals and trees (shot_hits.cpp)
// Notes where all debris is now. Call this once a tick before the next three functions.
void hwgn_list_debris();
// Each of these functions finds out whether a shot has hit anything but a ship, and damages what it has hit.
// A bolt that has hit something is deleted. The beam of a laser hits all that lies on its line.
void hwgn_try_hit_surroundings(HWGNRGT_rail_gun_fire& shot);
void hwgn_try_hit_surroundings(HWGNBMT_beam_gun_fire& shot);
void hwgn_try_hit_surroundings(HWGNLST_laser_gun_fire& shot);
