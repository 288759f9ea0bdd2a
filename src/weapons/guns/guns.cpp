#include "weapons/guns/guns.h"

#include <utility>

#include "base/options.h"
#include "device/input/input_fx.h"
#include "device/sound/sound_fx.h"
#include "player/target.h"
#include "player/weapon_settings.h"
#include "weapons/guns/guns_local.h"

// ---- mounts

HWGNT_kind hwgn_det_weapon_kind(const SDSHWPT_weapon_pos& mount) {
    if (mount.kind < 0 || mount.weapon < 0) return HWGN_NO_WEAPON;
    if (mount.kind >= SDSH_HEAVY_MOUNT)
        return mount.weapon < HWGNBM_BEAM_COUNT ? hwgnbm_beam_defs[mount.weapon].kind : HWGN_NO_WEAPON;
    return mount.weapon < HWGN_GUN_COUNT ? hwgn_gun_defs[mount.weapon].kind : HWGN_NO_WEAPON;
}

bool hwgn_mount_works(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    if (!hwgn_has_component(ship, mount)) return false;
    const SDSHT_ship_comp& comp = ship.ship.comps[mount.weapon_comp];
    return comp.damage < comp.damage_limit;
}

MTT_vector hwgn_det_muzzle_dir(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    MTT_vector direction = MTT_vector{0, 0, ship.aim_distance} - mount.position;
    if (ship.aim_distance > 0) mt_divide_vector(direction, ship.aim_distance);
    return hwgn_turn(direction, hwgn_det_angles(*ship.object));
}

float hwgn_det_shot_speed(const HWGNT_gun_def& gun, const HWSHT_ship& ship) {
    return float(double(gun.speed) * op_user_options.speed_multiplier + ship.speed);
}

float hwgn_det_gun_range(const HWGNT_gun_def& gun, const HWSHT_ship& ship) {
    const double length = gun.life_or_range;
    return float(length >= 1'000 ? length : length * hwgn_det_shot_speed(gun, ship));
}

// ---- one shot

static constexpr int HOTTEST = 40;
static bool recoiled[2];  // in this frame, by IX_RAIL_GUN and IX_PLASMA

void hwgn_start_frame() {
    recoiled[IX_RAIL_GUN] = recoiled[IX_PLASMA] = false;
}

namespace {
struct Kind {
    const int32_t* disabled;  // on the player's ship
    int fixed_delay, turret_delay;
    int sound_timer, sound;
    int recoil;  // -1 none
};
}  // namespace
// clang-format off
static constexpr Kind KINDS[] = {  // by HWGNT_kind
    {&scwn_disable_railguns,       HWGN_FIXED_RAIL_DELAY,  HWGN_TURRET_RAIL_DELAY,  HWSH_RAIL_GUN_SFX, SX_RAIL_GUN, IX_RAIL_GUN},
    {&scwn_disable_plasma_cannons, HWGN_PLASMA_DELAY,      HWGN_PLASMA_DELAY,       HWSH_PLASMA_SFX,   SX_PLASMA,   IX_PLASMA},
    {&scwn_disable_lasers,         HWGN_FIXED_LASER_DELAY, HWGN_TURRET_LASER_DELAY, HWSH_LASER_SFX,    SX_LASER,    -1},
};
// clang-format on

static bool is_ready(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const Kind& kind) {
    if ((ship.user && *kind.disabled) || ship.heat_step < 0 || ship.gun_heat > HOTTEST) return false;
    uint32_t& delay = ship.fire_delays[hwgn_is_turret(mount) ? kind.turret_delay : kind.fixed_delay];
    if (!delay) return true;
    if (delay > HWGN_LASER_PAUSE) delay = 0;
    return false;
}

// Heat, sound and recoil. Overheated guns rest until they are cold.
static void feel_shot(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const Kind& kind) {
    ship.gun_heat = int16_t(ship.gun_heat + ship.heat_step + 1);
    if (ship.gun_heat > HOTTEST) ship.heat_step = -ship.heat_step;

    if (uint32_t& timer = ship.sfx_timers[kind.sound_timer].count; !timer) {
        timer = 1;
        const RNT_poly_object& o = *ship.object;
        if (sx_det_sfx_distance(kind.sound) >= ship.player_distance)  // the nearest ship has the sound
            sx_create_sfx(kind.sound, SX_FIXED, SX_NO_OWNER, o.position,
                          mt_scale_vector(o.heading, ship.speed));
    }
    if (ship.index == 0 && !hwgn_is_turret(mount) && kind.recoil != -1 &&
        !std::exchange(recoiled[kind.recoil], true))
        ix_create_ifx(kind.recoil);
}

bool hwgn_is_leader_in_line(const HWSHT_ship& ship, const MTT_vector& direction) {
    if (ship.leader == -1 || !hwgn_is_there(&hwsh_ships[ship.leader])) return false;
    const HWSHT_ship& leader = hwsh_ships[ship.leader];
    const MTT_vector way = leader.object->position - ship.object->position;
    const double ahead = mt_dot_product(way, direction);
    const MTT_vector aside = mt_add_vector(way, direction, -ahead);
    return ahead > 0 && mt_vector_length(aside) < 2 * leader.radius + 0.1 * ahead;
}

int hwgn_fire_slot(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const MTT_vector* direction,
                   int32_t target, const HWT_angles& angles) {
    const HWGNT_kind kind = hwgn_det_weapon_kind(mount);
    if (kind > HWGN_LASER || !hwgn_mount_works(ship, mount) || !is_ready(ship, mount, KINDS[kind])) return 1;
    const MTT_vector aim = direction ? *direction : hwgn_det_muzzle_dir(ship, mount);
    if (hwgn_is_leader_in_line(ship, aim)) return 1;
    int refused;
    if (kind == HWGN_RAIL_GUN)
        refused = hwgnrg_create_rail_gun_fire(ship, mount, hwgn_gun_defs[mount.weapon], aim, target, angles);
    else if (kind == HWGN_PLASMA)
        refused =
            hwgnbm_create_beam_gun_fire(ship, mount, hwgnbm_beam_defs[mount.weapon], aim, target, angles);
    else
        refused = hwgnls_create_laser_gun_fire(ship, mount, hwgn_gun_defs[mount.weapon]);
    if (!refused) feel_shot(ship, mount, KINDS[kind]);
    return refused;
}

// ---- a volley

int32_t hwgn_det_attack_target(const HWSHT_ship& ship) {
    const bool attacks = hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK);
    return attacks && hwgn_is_there(ship.target) ? int32_t(ship.target->index) : -1;
}

int32_t hwgn_det_player_target() {
    return tg_target_type == TG_SHIP && tg_target_ship > 0 ? tg_target_ship : -1;
}

void hwgn_fire_ship_guns(HWSHT_ship& ship, bool hold) {
    const int32_t target = ship.user ? hwgn_det_player_target() : hwgn_det_attack_target(ship);
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (!hold && (hwgn_is_fixed(mount) || hwgn_is_heavy(mount)))
            hwgn_fire_slot(ship, mount, nullptr, target, hwgn_det_angles(*ship.object));
    uint32_t* delays = ship.fire_delays;
    delays[HWGN_FIXED_RAIL_DELAY] = (delays[HWGN_FIXED_RAIL_DELAY] + 1) % 3;
    delays[HWGN_PLASMA_DELAY] = (delays[HWGN_PLASMA_DELAY] + 1) % 12;
    if (!delays[HWGN_FIXED_LASER_DELAY]) delays[HWGN_FIXED_LASER_DELAY] = 1;  // and runs on by itself
}

void hwgn_fire_active_ship_guns(HWSHT_ship& ship) {
    if (ship.object) hwgn_fire_ship_guns(ship);
}
