#include "weapons/guns/guns.h"

#include <utility>

#include "base/options.h"
#include "device/input/input_fx.h"
#include "device/sound/sound_fx.h"
#include "player/target.h"
#include "player/weapon_settings.h"
#include "weapons/guns/guns_local.h"

// ---- weapon mounts

HWGNT_kind hwgn_det_weapon_kind(const SDSHWPT_weapon_pos& mount) {
    if (mount.kind < 0 || mount.weapon < 0) return HWGN_NO_WEAPON;
    if (mount.kind >= SDSH_HEAVY_MOUNT)
        return mount.weapon < HWGNBM_BEAM_COUNT ? hwgnbm_beam_defs[mount.weapon].kind : HWGN_NO_WEAPON;
    return mount.weapon < HWGN_GUN_COUNT ? hwgn_gun_defs[mount.weapon].kind : HWGN_NO_WEAPON;
}

bool hwgn_mount_works(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    if (!hwgn_has_component(ship, mount)) return false;
    const SDSHT_ship_comp& component = ship.ship.comps[mount.weapon_comp];
    return component.damage < component.damage_limit;
}

MTT_vector hwgn_det_muzzle_dir(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    MTT_vector direction = MTT_vector{0, 0, ship.aim_distance} - mount.position;
    if (ship.aim_distance > 0) mt_divide_vector(direction, ship.aim_distance);
    return hwgn_rotate(direction, hwgn_det_angles(*ship.object));
}

float hwgn_det_shot_speed(const HWGNT_gun_def& gun, const HWSHT_ship& ship) {
    return float(double(gun.speed) * op_user_options.speed_multiplier + ship.speed);
}

// The table has the range of a laser in units, but the life of other guns' shots in ticks. Ranges are 1,000
// or more, and lives are less than that.
float hwgn_det_gun_range(const HWGNT_gun_def& gun, const HWSHT_ship& ship) {
    const double life_or_range = gun.life_or_range;
    return float(life_or_range >= 1'000 ? life_or_range : life_or_range * hwgn_det_shot_speed(gun, ship));
}

// ---- one shot

static constexpr int HOTTEST = 40;  // if gun_heat is higher, no gun of the ship can fire until it is 0 again
// Whether the player's joystick has already recoiled in this frame. The index is IX_RAIL_GUN or IX_PLASMA.
static bool recoiled[2];

void hwgn_start_frame() {
    recoiled[IX_RAIL_GUN] = recoiled[IX_PLASMA] = false;
}

namespace {
constexpr int NO_RECOIL = -1;
struct Firing_rules {               // when guns of one kind may fire, and which effects a shot has
    const int32_t* disabled;        // points to 1 if the player has switched these guns off
    int fixed_delay, turret_delay;  // indices in ship.fire_delays, which counts the pauses between shots
    int sound_timer, sound;         // index in sfx_timers, and the type of sound
    int recoil;  // how a shot jolts the player's joystick: IX_RAIL_GUN, IX_PLASMA or NO_RECOIL
};
}  // namespace
// clang-format off
static constexpr Firing_rules FIRING_RULES[] = {  // in the order of HWGNT_kind
    // Columns: disabled, fixed_delay, turret_delay, sound_timer, sound, recoil
    {&scwn_disable_railguns,       HWGN_FIXED_RAIL_DELAY,  HWGN_TURRET_RAIL_DELAY,  HWSH_RAIL_GUN_SFX, SX_RAIL_GUN, IX_RAIL_GUN},
    {&scwn_disable_plasma_cannons, HWGN_PLASMA_DELAY,      HWGN_PLASMA_DELAY,       HWSH_PLASMA_SFX,   SX_PLASMA,   IX_PLASMA},
    {&scwn_disable_lasers,         HWGN_FIXED_LASER_DELAY, HWGN_TURRET_LASER_DELAY, HWSH_LASER_SFX,    SX_LASER,    NO_RECOIL},
};
// clang-format on

// heat_step is negative while guns that were too hot cool down.
static bool is_ready(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const Firing_rules& rules) {
    if ((hwsh_is_player(ship) && *rules.disabled) || ship.heat_step < 0 || ship.gun_heat > HOTTEST)
        return false;
    uint32_t& delay = ship.fire_delays[hwgn_is_turret(mount) ? rules.turret_delay : rules.fixed_delay];
    if (!delay) return true;
    // HWGN_LASER_PAUSE is the longest pause of all guns. If `delay` is greater, it is wrong: end the pause.
    if (delay > HWGN_LASER_PAUSE) delay = 0;
    return false;
}

static void heat_guns(HWSHT_ship& ship) {
    // heat_step is 1 here, so a shot heats the guns by 2. In each tick they cool by 1 (cool_guns in ships/),
    // and the player's guns completely (sc_look_after_player).
    ship.gun_heat = int16_t(ship.gun_heat + ship.heat_step + 1);
    if (ship.gun_heat > HOTTEST) ship.heat_step = -ship.heat_step;  // stops the guns until they are cold
}

// The ship doesn't repeat the sound while its timer runs.
static void play_shot_sound(HWSHT_ship& ship, const Firing_rules& rules) {
    uint32_t& timer = ship.sfx_timers[rules.sound_timer].count;
    if (timer) return;
    timer = 1;  // starts the timer
    const RNT_poly_object& o = *ship.object;
    // If this distance is smaller, the same sound is already playing nearer to the player.
    if (sx_det_sfx_distance(rules.sound) >= ship.player_distance)
        sx_create_sfx(rules.sound, SX_FIXED, SX_NO_OWNER, o.position, mt_scale_vector(o.heading, ship.speed));
}

static void apply_shot_effects(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const Firing_rules& rules) {
    heat_guns(ship);
    play_shot_sound(ship, rules);
    if (ship.index == 0 && !hwgn_is_turret(mount) && rules.recoil != NO_RECOIL &&
        !std::exchange(recoiled[rules.recoil], true))
        ix_create_ifx(rules.recoil);
}

bool hwgn_is_leader_in_line(const HWSHT_ship& ship, const MTT_vector& direction) {
    if (ship.leader == -1 || !hwgn_exists(&hwsh_ships[ship.leader])) return false;
    const HWSHT_ship& leader = hwsh_ships[ship.leader];
    const MTT_vector to_leader = leader.object->position - ship.object->position;
    const double ahead = mt_dot_product(to_leader, direction);
    const MTT_vector aside = mt_add_vector(to_leader, direction, -ahead);
    // The farther away the leader is, the farther it can have moved when the shot gets there.
    return ahead > 0 && mt_vector_length(aside) < 2 * leader.radius + 0.1 * ahead;
}

int hwgn_fire_slot(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, const MTT_vector* direction,
                   int32_t target, const HWT_angles& angles) {
    const HWGNT_kind kind = hwgn_det_weapon_kind(mount);
    const bool is_gun = kind <= HWGN_LASER;  // not a debris collector or an empty mount
    if (!is_gun || !hwgn_mount_works(ship, mount) || !is_ready(ship, mount, FIRING_RULES[kind])) return 1;
    const MTT_vector aim = direction ? *direction : hwgn_det_muzzle_dir(ship, mount);
    if (hwgn_is_leader_in_line(ship, aim)) return 1;
    int pool_is_full;
    if (kind == HWGN_RAIL_GUN)
        pool_is_full =
            hwgnrg_create_rail_gun_fire(ship, mount, hwgn_gun_defs[mount.weapon], aim, target, angles);
    else if (kind == HWGN_PLASMA)
        pool_is_full =
            hwgnbm_create_beam_gun_fire(ship, mount, hwgnbm_beam_defs[mount.weapon], aim, target, angles);
    else  // a laser's beam follows its gun in each tick, so it needs no direction
        pool_is_full = hwgnls_create_laser_gun_fire(ship, mount, hwgn_gun_defs[mount.weapon]);
    if (!pool_is_full) apply_shot_effects(ship, mount, FIRING_RULES[kind]);
    return pool_is_full;
}

// ---- targets, and firing all guns of a ship

int32_t hwgn_det_attack_target(const HWSHT_ship& ship) {
    const bool attacks = hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK);
    return attacks && hwgn_exists(ship.target) ? int32_t(ship.target->index) : -1;
}

int32_t hwgn_det_player_target() {
    return tg_target_type == TG_SHIP && tg_target_ship > 0 ? tg_target_ship : -1;
}

// Whether hwgn_fire_ship_guns has counted the pauses of the player's guns since the last tick.
static bool player_pauses_counted;

static void count_pause(HWSHT_ship& ship, int sort) {
    constexpr uint32_t PLASMA_PAUSE = 12;  // ticks
    uint32_t& delay = ship.fire_delays[sort];
    delay = (delay + 1) % (sort == HWGN_PLASMA_DELAY ? PLASMA_PAUSE : HWGN_RAIL_PAUSE);
}

void hwgn_fire_ship_guns(HWSHT_ship& ship, bool hold_fire) {
    const int32_t target = hwsh_is_player(ship) ? hwgn_det_player_target() : hwgn_det_attack_target(ship);
    // Some heavy mounts carry debris collectors, which hwgn_fire_slot ignores.
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (!hold_fire && (hwgn_is_fixed(mount) || hwgn_is_heavy(mount)))
            hwgn_fire_slot(ship, mount, nullptr, target, hwgn_det_angles(*ship.object));
    for (const int sort : {HWGN_FIXED_RAIL_DELAY, HWGN_PLASMA_DELAY}) count_pause(ship, sort);
    if (hwsh_is_player(ship)) player_pauses_counted = true;
    // The pause of the lasers starts now, even if none has fired. hwgn_move_gun_fire counts its ticks and
    // ends it.
    if (uint32_t& delay = ship.fire_delays[HWGN_FIXED_LASER_DELAY]; !delay) delay = 1;
}

void hwgn_end_player_pauses() {
    if (std::exchange(player_pauses_counted, false)) return;
    // A pause that has ended doesn't begin again, so the next click fires at once.
    for (const int sort : {HWGN_FIXED_RAIL_DELAY, HWGN_PLASMA_DELAY})
        if (hwsh_player().fire_delays[sort]) count_pause(hwsh_player(), sort);
}

void hwgn_fire_active_ship_guns(HWSHT_ship& ship) {
    if (ship.object) hwgn_fire_ship_guns(ship);
}
