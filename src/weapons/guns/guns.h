// guns.h: firing rail guns, lasers and plasma cannons.
//
// weapons/guns/ is all from the trigger to the hit. Begin here; turrets.h aims by itself, shots.h is what
// flies.
//
// A mount that can't fire is passed over without a word: its weapon is broken or switched off, it isn't its
// turn yet, the ship's guns are too hot, or there are too many shots.
#pragma once
#include "ships/hw_ship.h"

struct HWT_angles {
    int32_t x, y, z;
};
inline HWT_angles hwgn_det_angles(const RNT_poly_object& object) {
    return {object.x_angle, object.y_angle, object.z_angle};
}

// ---- mounts and what they carry
constexpr bool hwgn_is_fixed(const SDSHWPT_weapon_pos& mount) {
    return mount.kind >= 0 && mount.kind <= 8;
}
constexpr bool hwgn_is_turret(const SDSHWPT_weapon_pos& mount) {
    return mount.kind >= SDSH_TURRET_MOUNT && mount.kind <= SDSH_TURRET_MOUNT + 8;
}
constexpr bool hwgn_is_heavy(const SDSHWPT_weapon_pos& mount) {
    return mount.kind >= SDSH_HEAVY_MOUNT && mount.kind <= SDSH_HEAVY_MOUNT + 5;
}

HWGNT_kind hwgn_det_weapon_kind(const SDSHWPT_weapon_pos& mount);
// Whether there is a component that stands for its weapon, and that is whole.
bool hwgn_mount_works(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount);

// ---- firing
enum {  // of a ship's fire_delays: guns of that sort fire while theirs is 0
    HWGN_FIXED_LASER_DELAY,
    HWGN_TURRET_LASER_DELAY,
    HWGN_FIXED_RAIL_DELAY,
    HWGN_TURRET_RAIL_DELAY,
    HWGN_PLASMA_DELAY,
};
void hwgn_start_frame();  // the joystick recoils once a frame for each kind

// All fixed guns and plasma cannons; once a tick while the trigger is pulled. With `hold` only their time
// passes.
void hwgn_fire_ship_guns(HWSHT_ship& ship, bool hold = false);
void hwgn_fire_active_ship_guns(HWSHT_ship& ship);  // the same, unless the ship is gone
// Along a unit vector with these angles, or without one where the ship's guns converge. Alien shots home on
// the target, a ship's slot or -1. 0 when a shot was made, else 1.
int hwgn_fire_slot(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const MTT_vector* direction,
                   int32_t target, const HWT_angles& angles);

// Whether its leader flies where a shot along that unit vector may go: then it holds its fire.
bool hwgn_is_leader_in_line(const HWSHT_ship& ship, const MTT_vector& direction);

// Nearly of length 1.
MTT_vector hwgn_det_muzzle_dir(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount);
float hwgn_det_shot_speed(const HWGNT_gun_def& gun, const HWSHT_ship& ship);  // of a rail gun
float hwgn_det_gun_range(const HWGNT_gun_def& gun, const HWSHT_ship& ship);
