#include "weapons/guns/turrets.h"

#include <algorithm>

#include "player/weapon_settings.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_damage.h"
#include "weapons/guns/guns_local.h"

// Null when the slot holds none.
static HWSHT_ship* find_ship(int32_t slot) {
    return slot >= 0 && slot < HWSH_MAX_SHIPS && hwgn_is_there(&hwsh_ships[slot]) ? &hwsh_ships[slot]
                                                                                  : nullptr;
}

static MTT_vector to_ship_frame(const HWSHT_ship& ship, MTT_vector way) {
    mt_unrotate_point(way, ship.object->x_angle, ship.object->y_angle, ship.object->z_angle);
    return way;
}

void hwgn_det_relative_pos(const HWSHT_ship& ship, int other, MTT_vector& position) {
    if (!find_ship(other)) return;
    position = to_ship_frame(ship, hwsh_ships[other].object->position - ship.object->position);
}

// ---- whom to fire at

static bool is_on_its_side(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, int other) {
    MTT_vector there = {};
    hwgn_det_relative_pos(ship, other, there);
    const MTT_vector& here = mount.position;
    if (here.x != 0) return here.x > 0 ? there.x > 0 : there.x < 0;
    return here.y >= 0 ? there.y > 0 : there.y < 0;
}

// The first on the turret's side who has done more harm than a stray shot does; -1 none.
static int find_attacker(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount, auto is_fair_game) {
    constexpr uint32_t FORGIVEN = 200;
    for (const HWSHT_hit& hit : ship.hit_list) {
        const HWSHT_ship* attacker = find_ship(hit.attacker);
        if (attacker && hit.damage > FORGIVEN && is_fair_game(*attacker) &&
            is_on_its_side(ship, mount, hit.attacker))
            return hit.attacker;
    }
    return -1;
}

static int hwgn_choose_attacker(const HWSHT_ship& ship, int mount, int left_out) {
    return find_attacker(ship, ship.ship.mounts[mount], [&ship, left_out](const HWSHT_ship& attacker) {
        const int slot = int(attacker.index);
        return slot != left_out && slot != ship.leader && attacker.purpose != HWSH_FOR_SALE;
    });
}

bool hwgn_player_turrets_spare(const HWSHT_ship& other) {
    const bool led_by_him = other.leader == 0,
               honest_wreck = other.purpose == HWSH_WRECK && !hwshcr_is_outlaw(other);
    return led_by_him || honest_wreck || (scwn_never_target_police && other.purpose == HWSH_POLICE) ||
           (scwn_never_target_navy && hwsh_is_navy(other.purpose));
}

// A trader or miner who has hit him was after somebody else, or is defending himself.
static bool is_foe_of_player(const HWSHT_ship& attacker) {
    return hwsh_is_fighting(attacker.purpose) && !hwgn_player_turrets_spare(attacker);
}

int hwgn_det_turret_target(HWSHT_ship& ship, int mount) {
    auto& lock = ship.turret_targets[mount];
    switch (scwn_turret_mode) {
        case SCWN_TURRETS_DISABLED: break;
        case SCWN_TURRETS_SELECTED: lock = {0, int16_t(hwgn_det_player_target())}; [[fallthrough]];
        case SCWN_TURRETS_INDEPENDENT:
            if (const HWSHT_ship* other = find_ship(lock.ship);
                lock.kind == 0 && other && !hwgn_player_turrets_spare(*other))
                return lock.ship;
            break;
        default:
            if (const int attacker = find_attacker(ship, ship.ship.mounts[mount], is_foe_of_player);
                attacker != -1)
                return attacker;
    }
    lock = {-1, -1};
    return -1;
}

// ---- aiming

// With a trajectory computer a rail gun aims where its shot will meet the target.
static MTT_vector det_aim_point(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                const HWSHT_ship& target) {
    const RNT_poly_object& o = *target.object;
    if (hwgn_det_weapon_kind(mount) != HWGN_RAIL_GUN || ship.equipment[HWSH_TRAJECTORY_COMPUTER] < 1)
        return o.position;
    const float speed = hwgn_det_shot_speed(hwgn_gun_defs[mount.weapon], ship);
    MTT_vector direction;
    const float ticks =
        mt_det_intercept(o.position, o.heading, target.speed, ship.object->position, direction, speed);
    return ticks > 0 ? mt_add_vector(ship.object->position, direction, double(ticks) * speed) : o.position;
}

// Whether the target is within its range and arc. Then it turns there, and fires if it can.
static bool hwgn_aim_turret(HWSHT_ship& ship, int target, const SDSHWPT_weapon_pos& mount) {
    constexpr double ARC = 0.2;  // cosine: 78 degrees from where it faces
    if (!find_ship(target)) return false;
    MTT_vector aim =
        det_aim_point(ship, mount, hwsh_ships[target]) - hwsh_det_world_point(ship, mount.position);
    const float distance = mt_vector_length(aim);
    aim = mt_unit_vector(aim);
    const MTT_vector outwards =
        mt_unit_vector(hwgn_turn({mount.position.x, mount.position.y, 0}, hwgn_det_angles(*ship.object)));

    SDSHT_ship_comp& turret = ship.ship.comps[mount.weapon_comp];
    if (distance > hwgn_det_gun_range(hwgn_gun_defs[mount.weapon], ship) ||
        mt_dot_product(outwards, aim) < ARC) {
        hwgnls_delete_slot_laser_fire(mount);
        turret.x_angle = turret.y_angle = turret.z_angle = 0;
        return false;
    }
    mt_det_vector_angles(to_ship_frame(ship, aim), nullptr, turret.x_angle, turret.y_angle, turret.z_angle);
    hwgn_fire_slot(ship, mount, &aim, target, hwgn_det_direction_angles(aim));
    return true;
}

// Whether it has aimed at a ship.
static bool hwgn_ctrl_turret(HWSHT_ship& ship, int number) {
    const SDSHWPT_weapon_pos& mount = ship.ship.mounts[number];
    const int first = ship.user ? hwgn_det_turret_target(ship, number) : hwgn_det_attack_target(ship);
    const int second = ship.user ? -1 : hwgn_choose_attacker(ship, number, first);
    if (!hwgn_has_component(ship, mount)) return false;
    for (const int target : {first, second})
        if (hwgn_aim_turret(ship, target, mount)) {
            ship.turret_targets[number] = {0, int16_t(target)};
            return true;
        }
    return false;
}

static bool turrets_are_manned(const HWSHT_ship& ship) {
    if (!ship.object || ship.far || ship.player_distance >= HWSH_FAR) return false;
    if (ship.mode == HWSH_DOCKED || ship.mode == HWSH_LANDED || ship.mode == HWSH_LANDED_AT_CITY)
        return false;
    return ship.user || hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK) || ship.second_target;
}

void hwgn_ctrl_turrets(HWSHT_ship& ship) {
    if (!turrets_are_manned(ship)) return;
    bool armed = false, aimed = false;
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
        const SDSHWPT_weapon_pos& mount = ship.ship.mounts[i];
        if (!hwgn_is_turret(mount) || hwgn_det_weapon_kind(mount) == HWGN_NO_WEAPON) continue;
        armed = true;
        aimed |= hwgn_ctrl_turret(ship, i);
    }
    uint32_t* delays = ship.fire_delays;
    if (armed) delays[HWGN_TURRET_RAIL_DELAY] = (delays[HWGN_TURRET_RAIL_DELAY] + 1) % 3;
    if (aimed && !delays[HWGN_TURRET_LASER_DELAY]) delays[HWGN_TURRET_LASER_DELAY] = 1;
}

// ---- far from the player

// Nothing explodes where nobody sees it.
static void damage_any_component(HWSHT_ship& target, int32_t damage) {
    for (int tries = 0; tries < 10; ++tries) {
        SDSHT_ship_comp& comp = target.ship.comps[uint32_t(mt_random()) % target.ship.comp_count];
        if (hwshdm_is_destroyed(comp) || comp.type >= SDSH_LIGHT_CANNON) continue;
        comp.damage = std::min(comp.damage + uint32_t(damage), comp.damage_limit);
        return;
    }
}

static void apply_chance_hit(HWSHT_ship& shooter, HWSHT_ship& target, const auto& row, int32_t strength) {
    hwshdm_drain_shield(target, strength * row.shield_damage);
    if (target.shield && row.shield_damage) return;
    damage_any_component(target, row.hull_damage);
    hwshdm_process_damage(target, &shooter);
}

int hwgn_det_chance_ship_hit(HWSHT_ship& shooter, HWSHT_ship* target, const SDSHWPT_weapon_pos& mount) {
    if (!target || !target->object || !target->ship.comp_count || !hwgn_mount_works(shooter, mount)) return 1;
    if (mt_random() % 500 > 5) return 1;
    const int32_t strength = mt_random() % 5;
    const HWGNT_kind kind = hwgn_det_weapon_kind(mount);
    if (kind > HWGN_LASER) return 1;
    if (kind == HWGN_PLASMA)
        apply_chance_hit(shooter, *target, hwgnbm_beam_defs[mount.weapon], strength);
    else
        apply_chance_hit(shooter, *target, hwgn_gun_defs[mount.weapon], strength);
    return 0;
}
