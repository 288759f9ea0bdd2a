#include "weapons/guns/turrets.h"

#include <algorithm>

#include "player/weapon_settings.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_damage.h"
#include "weapons/guns/guns_local.h"

static HWSHT_ship* find_ship(int32_t slot) {
    return slot >= 0 && slot < HWSH_MAX_SHIPS && hwgn_exists(&hwsh_ships[slot]) ? &hwsh_ships[slot] : nullptr;
}

static MTT_vector to_ship_frame(const HWSHT_ship& ship, MTT_vector direction) {
    mt_unrotate_point(direction, ship.object->x_angle, ship.object->y_angle, ship.object->z_angle);
    return direction;
}

void hwgn_det_relative_pos(const HWSHT_ship& ship, int other, MTT_vector& position) {
    if (!find_ship(other)) return;
    position = to_ship_frame(ship, hwsh_ships[other].object->position - ship.object->position);
}

// ---- choosing a target

constexpr int16_t AIMS_AT_SHIP = 0, AIMS_AT_NOTHING = -1;  // values of ship.turret_targets[i].kind

// A turret in the middle of the ship is on neither side. For it, above and below count.
static bool is_on_turret_side(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& turret, int other) {
    MTT_vector target = {};
    hwgn_det_relative_pos(ship, other, target);
    const MTT_vector& own = turret.position;
    if (own.x != 0) return own.x > 0 ? target.x > 0 : target.x < 0;
    return own.y >= 0 ? target.y > 0 : target.y < 0;
}

static int find_attacker(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& turret, auto may_attack) {
    constexpr uint32_t FORGIVEN = 200;  // up to this total damage, the hits may have been accidents
    for (const HWSHT_hit& hit : ship.hit_list) {
        const HWSHT_ship* attacker = find_ship(hit.attacker);
        if (attacker && hit.damage > FORGIVEN && may_attack(*attacker) &&
            is_on_turret_side(ship, turret, hit.attacker))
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
    const bool led_by_player = other.leader == 0,
               honest_wreck = other.purpose == HWSH_WRECK && !hwshcr_is_outlaw(other);
    return led_by_player || honest_wreck || (scwn_never_target_police && other.purpose == HWSH_POLICE) ||
           (scwn_never_target_navy && hwsh_is_navy(other.purpose));
}

// The turrets spare traders and miners. These ships never attack: if one has hit the player's ship, it
// defended itself, or aimed at another ship.
static bool is_foe_of_player(const HWSHT_ship& attacker) {
    return hwsh_is_fighting(attacker.purpose) && !hwgn_player_turrets_spare(attacker);
}

int hwgn_det_turret_target(HWSHT_ship& ship, int mount) {
    auto& assigned = ship.turret_targets[mount];
    switch (scwn_turret_mode) {
        case SCWN_TURRETS_DISABLED: break;
        // All turrets fire at the player's target.
        case SCWN_TURRETS_SELECTED:
            assigned = {.kind = AIMS_AT_SHIP, .ship = int16_t(hwgn_det_player_target())};
            [[fallthrough]];
        // The player has chosen a target for each turret.
        case SCWN_TURRETS_INDEPENDENT:
            if (const HWSHT_ship* other = find_ship(assigned.ship);
                assigned.kind == AIMS_AT_SHIP && other && !hwgn_player_turrets_spare(*other))
                return assigned.ship;
            break;
        default:  // SCWN_TURRETS_DEFENSIVE: the turret fires back at attackers
            if (const int attacker = find_attacker(ship, ship.ship.mounts[mount], is_foe_of_player);
                attacker != -1)
                return attacker;
    }
    assigned = {.kind = AIMS_AT_NOTHING, .ship = -1};
    return -1;
}

// ---- aiming

// A trajectory computer aims rail guns at the point where the shot will meet the moving target.
static MTT_vector det_aim_point(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                const HWSHT_ship& target) {
    const RNT_poly_object& o = *target.object;
    if (hwgn_det_weapon_kind(mount) != HWGN_RAIL_GUN || ship.equipment[HWSH_TRAJECTORY_COMPUTER] < 1)
        return o.position;
    const float speed = hwgn_det_shot_speed(hwgn_gun_defs[mount.weapon], ship);
    MTT_vector direction;
    const float ticks =
        mt_det_intercept(o.position, o.heading, target.speed, ship.object->position, direction, speed);
    // 0 ticks: no shot can reach the target.
    return ticks > 0 ? mt_add_vector(ship.object->position, direction, double(ticks) * speed) : o.position;
}

// The turret also fires, if the gun is ready.
static bool hwgn_aim_turret(HWSHT_ship& ship, int target, const SDSHWPT_weapon_pos& mount) {
    constexpr double LEAST_COSINE = 0.2;  // a turret can turn up to 78 degrees away from straight outwards
    if (!find_ship(target)) return false;
    MTT_vector aim =
        det_aim_point(ship, mount, hwsh_ships[target]) - hwsh_det_world_point(ship, mount.position);
    const float distance = mt_vector_length(aim);
    aim = mt_unit_vector(aim);
    // The direction from the ship's axis to the turret, and so away from the hull.
    const MTT_vector outwards =
        mt_unit_vector(hwgn_rotate({mount.position.x, mount.position.y, 0}, hwgn_det_angles(*ship.object)));

    SDSHT_ship_comp& turret = ship.ship.comps[mount.weapon_comp];
    if (distance > hwgn_det_gun_range(hwgn_gun_defs[mount.weapon], ship) ||
        mt_dot_product(outwards, aim) < LEAST_COSINE) {
        hwgnls_delete_slot_laser_fire(mount);  // otherwise the beam of a laser would turn with the gun
        turret.x_angle = turret.y_angle = turret.z_angle = 0;
        return false;
    }
    mt_det_vector_angles(to_ship_frame(ship, aim), nullptr, turret.x_angle, turret.y_angle, turret.z_angle);
    hwgn_fire_slot(ship, mount, &aim, target, hwgn_det_direction_angles(aim));
    return true;
}

static bool hwgn_ctrl_turret(HWSHT_ship& ship, int mount_index) {
    const SDSHWPT_weapon_pos& mount = ship.ship.mounts[mount_index];
    const int first =
        hwsh_is_player(ship) ? hwgn_det_turret_target(ship, mount_index) : hwgn_det_attack_target(ship);
    const int second = hwsh_is_player(ship) ? -1 : hwgn_choose_attacker(ship, mount_index, first);
    if (!hwgn_has_component(ship, mount)) return false;  // the mount has no turret that could turn
    for (const int target : {first, second})
        if (hwgn_aim_turret(ship, target, mount)) {
            ship.turret_targets[mount_index] = {.kind = AIMS_AT_SHIP, .ship = int16_t(target)};
            return true;
        }
    return false;
}

static bool turrets_are_active(const HWSHT_ship& ship) {
    if (!ship.object || ship.far || ship.player_distance >= HWSH_FAR) return false;
    if (ship.mode == HWSH_DOCKED || ship.mode == HWSH_LANDED || ship.mode == HWSH_LANDED_AT_CITY)
        return false;
    return hwsh_is_player(ship) || hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK) ||
           ship.second_target;  // an attacker close by
}

static void pause_between_shots(uint32_t* delays, bool may_have_fired) {
    delays[HWGN_TURRET_RAIL_DELAY] = (delays[HWGN_TURRET_RAIL_DELAY] + 1) % HWGN_RAIL_PAUSE;
    // Start the pause between two laser beams. hwgn_move_gun_fire counts its ticks and ends it.
    if (may_have_fired && !delays[HWGN_TURRET_LASER_DELAY]) delays[HWGN_TURRET_LASER_DELAY] = 1;
}

void hwgn_ctrl_turrets(HWSHT_ship& ship) {
    if (!turrets_are_active(ship)) return;
    bool has_turrets = false, may_have_fired = false;
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
        const SDSHWPT_weapon_pos& mount = ship.ship.mounts[i];
        if (!hwgn_is_turret(mount) || hwgn_det_weapon_kind(mount) == HWGN_NO_WEAPON) continue;
        has_turrets = true;
        may_have_fired |= hwgn_ctrl_turret(ship, i);  // true if the turret has a target
    }
    if (has_turrets) pause_between_shots(ship.fire_delays, may_have_fired);
}

// ---- fights far from the player

// The component doesn't explode, because nobody would see it.
static void damage_any_component(HWSHT_ship& target, int32_t damage) {
    for (int tries = 0; tries < 10; ++tries) {
        SDSHT_ship_comp& component = target.ship.comps[uint32_t(mt_random()) % target.ship.comp_count];
        // Weapons and flames have the types from SDSH_LIGHT_CANNON on.
        if (hwshdm_is_destroyed(component) || component.type >= SDSH_LIGHT_CANNON) continue;
        component.damage = std::min(component.damage + uint32_t(damage), component.damage_limit);
        return;
    }
}

static void apply_chance_hit(HWSHT_ship& shooter, HWSHT_ship& target, const auto& weapon, int32_t hits) {
    hwshdm_drain_shield(target, hits * weapon.shield_damage);
    if (target.shield && weapon.shield_damage) return;  // a shield only stops weapons that damage it
    damage_any_component(target, weapon.hull_damage);
    hwshdm_process_damage(target, &shooter);
}

int hwgn_det_chance_ship_hit(HWSHT_ship& shooter, HWSHT_ship* target, const SDSHWPT_weapon_pos& mount) {
    if (!target || !target->object || !target->ship.comp_count || !hwgn_mount_works(shooter, mount)) return 1;
    if (mt_random() % 500 > 5) return 1;   // a miss: only 6 of 500 shots hit
    const int32_t hits = mt_random() % 5;  // the shield is drained as if by this number of hits
    const HWGNT_kind kind = hwgn_det_weapon_kind(mount);
    if (kind > HWGN_LASER) return 1;  // a debris collector, or no weapon
    if (kind == HWGN_PLASMA)
        apply_chance_hit(shooter, *target, hwgnbm_beam_defs[mount.weapon], hits);
    else
        apply_chance_hit(shooter, *target, hwgn_gun_defs[mount.weapon], hits);
    return 0;
}
