// guns.h: fires the guns of ships: rail guns, lasers and plasma cannons.
//
// weapons/guns/ holds all that happens from the trigger to the hit. Begin here; shots.h has the shots in
// flight, turrets.h the guns that aim automatically.
//
// If a gun can't fire, nothing happens and nothing is logged. It may be broken, switched off or too hot, it
// may need a pause after its last shot, or there may be too many shots in flight.
#pragma once
#include "ships/hw_ship.h"

struct HWT_angles {  // thousandths of a degree
    int32_t x, y, z;
};
inline HWT_angles hwgn_det_angles(const RNT_poly_object& object) {
    return {object.x_angle, object.y_angle, object.z_angle};
}

// ---- weapon mounts. The kind of a mount says which sort of weapon it carries, and up to which size class.

// Size classes are counted from 0, but the player sees them counted from 1: class 8 is "C-9".
constexpr int16_t HWGN_LARGEST_GUN_CLASS = 8, HWGN_LARGEST_HEAVY_CLASS = 5;

constexpr bool hwgn_is_fixed(const SDSHWPT_weapon_pos& mount) {  // a rail gun or laser that points ahead
    return mount.kind >= 0 && mount.kind <= HWGN_LARGEST_GUN_CLASS;
}
constexpr bool hwgn_is_turret(const SDSHWPT_weapon_pos& mount) {  // a rail gun or laser that turns
    return mount.kind >= SDSH_TURRET_MOUNT && mount.kind <= SDSH_TURRET_MOUNT + HWGN_LARGEST_GUN_CLASS;
}
constexpr bool hwgn_is_heavy(const SDSHWPT_weapon_pos& mount) {  // a plasma cannon or debris collector
    return mount.kind >= SDSH_HEAVY_MOUNT && mount.kind <= SDSH_HEAVY_MOUNT + HWGN_LARGEST_HEAVY_CLASS;
}

HWGNT_kind hwgn_det_weapon_kind(const SDSHWPT_weapon_pos& mount);  // HWGN_NO_WEAPON for an empty mount
bool hwgn_mount_works(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount);

// ---- firing
// The field fire_delays of a ship has a counter for each sort of gun. The values below are the indices of
// these counters. Guns of a sort can fire only while their counter is 0. The counters return to 0 after 3
// ticks for rail guns, 12 for plasma cannons and 40 for lasers. On ships that the computer flies, those of
// fixed rail guns and plasma cannons stand still while the ship doesn't fire.
enum {
    HWGN_FIXED_LASER_DELAY,
    HWGN_TURRET_LASER_DELAY,
    HWGN_FIXED_RAIL_DELAY,
    HWGN_TURRET_RAIL_DELAY,
    HWGN_PLASMA_DELAY,
};

// Call this in each frame, before any gun fires. The player's joystick recoils only once in a frame for rail
// guns, and once for plasma cannons.
void hwgn_start_frame();

// Fires all fixed guns and plasma cannons of the ship that are ready. Call this in every tick while the
// trigger is pulled, because it also counts the pauses between shots (fire_delays). With `hold_fire` only
// counts the pauses.
void hwgn_fire_ship_guns(HWSHT_ship& ship, bool hold_fire = false);
// Calls hwgn_fire_ship_guns if the ship still exists. This is for ships that the computer flies: call it in
// every tick in which they shall fire.
void hwgn_fire_active_ship_guns(HWSHT_ship& ship);

// Fires the gun on this mount if it is ready. Returns 0 if it fired, otherwise 1.
//   direction: unit vector in the world; null: towards the point at which all fixed guns of the ship aim
//   target: slot of the ship that an alien shot follows, -1 none
//   angles: angles at which the shot is drawn
int hwgn_fire_slot(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const MTT_vector* direction,
                   int32_t target, const HWT_angles& angles);

// Returns whether a shot in this direction, a unit vector, might hit the leader of the ship's squadron. The
// ship then holds its fire.
bool hwgn_is_leader_in_line(const HWSHT_ship& ship, const MTT_vector& direction);

// All fixed guns of a ship aim at the same point ahead of the ship. Returns the direction from the mount to
// this point, as a vector with a length of about 1.
MTT_vector hwgn_det_muzzle_dir(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount);
// The speed of a rail gun's shot in units a tick. It includes the speed of the ship.
float hwgn_det_shot_speed(const HWGNT_gun_def& gun, const HWSHT_ship& ship);
// How far a rail gun or laser shoots, in units.
float hwgn_det_gun_range(const HWGNT_gun_def& gun, const HWSHT_ship& ship);
