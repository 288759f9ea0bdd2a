#include "weapons/guns/shots.h"

#include <algorithm>

#include "base/clock.h"
#include "base/memory.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_comps.h"
#include "weapons/guns/guns_local.h"
#include "weapons/sparks.h"

// Number of records in each pool, and of vertices and indices for each shot.
HWGNT_pool<HWGNRGT_rail_gun_fire> hwgnrg_rail_gun_fire = {HWGN_MAX_RAIL_SHOTS, 8, 18};
HWGNT_pool<HWGNBMT_beam_gun_fire> hwgnbm_beam_gun_fire = {HWGN_MAX_PLASMA_SHOTS, 24, 54};
HWGNT_pool<HWGNLST_laser_gun_fire> hwgnls_laser_gun_fire = {HWGN_MAX_LASERS, 32, 48};

static void for_each_pool(auto visit) {
    visit(hwgnrg_rail_gun_fire);
    visit(hwgnbm_beam_gun_fire);
    visit(hwgnls_laser_gun_fire);
}

// ---- the pools

template <typename Shot>
static void init_pool(HWGNT_pool<Shot>& pool, const char* label, const char* block_label, uint16_t texture) {
    if (!pool.shots) pool.shots = in_malloc_array<Shot>(size_t(pool.size), label);
    std::fill(pool.begin(), pool.end(), Shot{});
    hw_init_block(pool.block, block_label, pool.size * pool.vertices, pool.size * pool.indices, texture);
}

void hwgn_init_shots() {
    init_pool(hwgnrg_rail_gun_fire, "Rail Fire", "Rail Gun Poly Definition", BM_SHOTS_SLOT);
    init_pool(hwgnbm_beam_gun_fire, "Beam Fire", "Beam Gun Poly Definition", BM_SHOTS_SLOT);
    init_pool(hwgnls_laser_gun_fire, "Laser Fire", "Laser Gun Poly Definition", BM_GUNS_SLOT);
}

void hwgn_reposition(const MTT_vector& offset) {
    for_each_pool([&offset](auto& pool) { hw_reposition_block(pool.block, offset); });
    for (HWGNLST_laser_gun_fire& laser : hwgnls_laser_gun_fire)
        if (laser.weapon) laser.origin = laser.origin + offset;
}

template <typename Shot>
static Shot* add_shot(HWGNT_pool<Shot>& pool, HWSHT_ship& shooter, const auto& weapon) {
    if (pool.count() >= pool.size - 1) return nullptr;  // full: the last record is never used
    Shot* shot = std::find_if(pool.begin(), pool.end(), [](const Shot& s) { return !s.weapon; });
    *shot = {};
    shot->weapon = &weapon;
    shot->shooter = &shooter;
    shot->vertex_start = pool.block.vertex_count;
    shot->index_start = pool.block.index_count;
    pool.block.vertex_count += pool.vertices;
    pool.block.index_count += pool.indices;
    return shot;
}

// The geometry block must have no gaps. So the last shot in the block moves to the place of the deleted shot.
template <typename Shot>
static void delete_shot(HWGNT_pool<Shot>& pool, Shot& shot) {
    HWT_trail_poly_def& block = pool.block;
    const int32_t last_start = block.vertex_count - pool.vertices;
    Shot* last = std::find_if(pool.begin(), pool.end(), [last_start](const Shot& s) {
        return s.weapon && s.vertex_start == last_start;
    });
    shot.weapon = nullptr;
    if (last == pool.end())
        return UT_ERROR("Unable to Find Gun Fire for Last D3D Vertex %d %d", block.vertex_count,
                        shot.vertex_start);
    block.vertex_count -= pool.vertices;
    block.index_count -= pool.indices;
    if (last == &shot) return;
    std::copy_n(block.vertices + last_start, pool.vertices, block.vertices + shot.vertex_start);
    // Indices are positions of vertices in the block, so they change, too.
    for (int i = 0; i < pool.indices; ++i)
        block.indices[shot.index_start + i] =
            uint16_t(block.indices[last->index_start + i] + shot.vertex_start - last_start);
    last->vertex_start = shot.vertex_start;
    last->index_start = shot.index_start;
}

void hwgn_delete_shot(HWGNRGT_rail_gun_fire& shot) {
    delete_shot(hwgnrg_rail_gun_fire, shot);
}
void hwgn_delete_shot(HWGNBMT_beam_gun_fire& shot) {
    delete_shot(hwgnbm_beam_gun_fire, shot);
}
void hwgn_delete_shot(HWGNLST_laser_gun_fire& shot) {
    delete_shot(hwgnls_laser_gun_fire, shot);
}

void hwgnls_delete_slot_laser_fire(const SDSHWPT_weapon_pos& mount) {
    if (!hwgnls_laser_gun_fire.count()) return;
    for (HWGNLST_laser_gun_fire& laser : hwgnls_laser_gun_fire)
        if (laser.weapon && laser.mount == &mount) hwgn_delete_shot(laser);
}

void hwgn_delete_ship_gun_fire(const HWSHT_ship& ship) {
    for_each_pool([&ship](auto& pool) {
        for (auto& shot : pool)
            if (shot.weapon && shot.shooter == &ship) hwgn_delete_shot(shot);
    });
}

// A gun on a rotor or a flapping wing moves with it.
static MTT_vector det_muzzle(const HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount) {
    MTT_vector muzzle = mount.position;
    if (uint32_t(mount.hull_comp) < ship.ship.comp_count)
        hwsh_rotate_component_point(muzzle, ship.ship.comps[mount.hull_comp], ship.ship.rotor_angle);
    return hwsh_det_world_point(ship, muzzle);
}

// ---- bolts

static int launch(auto* bolt, const MTT_vector& muzzle, const MTT_vector& direction, float speed,
                  int32_t target, const HWT_angles& angles) {
    if (!bolt) return 1;  // the pool is full
    bolt->speed = speed;
    bolt->velocity = mt_scale_vector(direction, speed);
    bolt->angles = angles;
    bolt->target = bolt->weapon->alien && target >= 0 && target < HWSH_MAX_SHIPS ? target : -1;
    hwgn_write_shape(*bolt, muzzle);
    return 0;
}

int hwgnrg_create_rail_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                const HWGNT_gun_def& weapon, const MTT_vector& direction, int32_t target,
                                const HWT_angles& angles) {
    return launch(add_shot(hwgnrg_rail_gun_fire, ship, weapon), det_muzzle(ship, mount), direction,
                  hwgn_det_shot_speed(weapon, ship), target, angles);
}

int hwgnbm_create_beam_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                const HWGNBMT_beam_def& weapon, const MTT_vector& direction, int32_t target,
                                const HWT_angles& angles) {
    return launch(add_shot(hwgnbm_beam_gun_fire, ship, weapon), hwsh_det_world_point(ship, mount.position),
                  direction, float(weapon.speed) + ship.speed, target, angles);
}

void hwgn_steer_homing_shot(const MTT_vector& position, const MTT_vector& target, float speed,
                            MTT_vector& velocity) {
    if (speed == 0) return;
    const MTT_vector wanted = mt_scale_vector(hwmv_det_direction(position, target), speed);
    // Cosine of the angle between the bolt's path and the direction of the target.
    const double cosine = mt_dot_product(velocity, wanted) / (double(speed) * speed);
    if (cosine <= 0.87) return;  // the angle is 30 degrees or more
    // The share of the wanted velocity in the new one. 0.985 and 0.94 are the cosines of 10 and 20 degrees.
    const double share = cosine > 0.985 ? 0.05 : cosine > 0.94 ? 0.025 : 0.0125;
    velocity = mt_mix_vectors(velocity, wanted, share);
}

static uint32_t det_life(const HWGNT_gun_def& weapon) {  // in ticks
    return weapon.life_or_range;
}
static uint32_t det_life(const HWGNBMT_beam_def& weapon) {
    return weapon.life_or_reach;
}

// The bolts of human plasma cannons get longer at first, and shorter before they vanish.
static double det_tail_speed_factor(const HWGNRGT_rail_gun_fire&) {
    return 1;
}
static double det_tail_speed_factor(const HWGNBMT_beam_gun_fire& bolt) {
    constexpr uint32_t GROWING = 12, SHRINKING = 20;  // ticks
    if (bolt.weapon->alien) return 1;
    return bolt.age < GROWING ? 0.3 : bolt.age >= float(det_life(*bolt.weapon) - SHRINKING) ? 1.3 : 1;
}

template <typename Bolt>
static void move_vertices(HWGNT_pool<Bolt>& pool, const Bolt& bolt) {
    const double tail_speed_factor = det_tail_speed_factor(bolt);
    for (int i = 0; i < pool.vertices; ++i) {
        const bool is_tail = i % HWGN_BOLT_VERTICES == HWGN_BOLT_TAIL;
        hw_move_vertex(pool.block.vertices[bolt.vertex_start + i], bolt.velocity,
                       is_tail ? tail_speed_factor : 1);
    }
}

template <typename Bolt>
static void move_bolts(HWGNT_pool<Bolt>& pool) {
    for (Bolt& bolt : pool) {
        if (!bolt.weapon) continue;
        if (++bolt.age >= float(det_life(*bolt.weapon))) {
            hwgn_delete_shot(bolt);
            continue;
        }
        if (bolt.target != -1 && !hwgn_exists(&hwsh_ships[bolt.target])) bolt.target = -1;
        if (bolt.target != -1)  // only alien bolts follow a target
            hwgn_steer_homing_shot(pool.nose(bolt), hwsh_ships[bolt.target].object->position, bolt.speed,
                                   bolt.velocity);
        move_vertices(pool, bolt);
        // hwgn_det_gun_fire_ship_hit needs this distance: it tests a bolt only against ships that are about
        // as far from the player.
        if (const RNT_poly_object* player = hwsh_player().object)
            bolt.player_distance = float(mt_det_distance(pool.nose(bolt), player->position));
        hwgn_try_hit_surroundings(bolt);
    }
}

static void hwgnrg_move_all_rail_gun_fire() {
    UT_PERF("hwgn_move_rail_gun_fire");
    move_bolts(hwgnrg_rail_gun_fire);
}

static void hwgnbm_move_all_beam_gun_fire() {
    UT_PERF("hwgn_move_beam_gun_fire");
    move_bolts(hwgnbm_beam_gun_fire);
}

// ---- lasers

// Called in each tick of a laser's beam, because the ship moves on.
static void aim_laser(HWGNLST_laser_gun_fire& laser) {
    const HWSHT_ship& ship = *laser.shooter;
    const SDSHWPT_weapon_pos& mount = *laser.mount;
    HWT_angles& angles = laser.angles = hwgn_det_angles(*ship.object);
    if (!hwgn_is_turret(mount)) {
        // From the gun to the point at which all fixed guns of the ship aim.
        MTT_vector direction = {-mount.position.x, -mount.position.y, ship.aim_distance};
        if (ship.aim_distance > 0) mt_divide_vector(direction, ship.aim_distance);
        angles = hwgn_det_direction_angles(hwgn_rotate(direction, angles));
    } else if (hwgn_has_component(ship, mount)) {  // adds the turret's own angles to the ship's
        const SDSHT_ship_comp& turret = ship.ship.comps[mount.weapon_comp];
        mt_combine_rotations(turret.x_angle, turret.y_angle, turret.z_angle, angles.x, angles.y, angles.z);
    }
    laser.origin = det_muzzle(ship, mount);
}

int hwgnls_create_laser_gun_fire(HWSHT_ship& ship, const SDSHWPT_weapon_pos& mount,
                                 const HWGNT_gun_def& weapon) {
    HWGNLST_laser_gun_fire* laser = add_shot(hwgnls_laser_gun_fire, ship, weapon);
    if (!laser) return 1;
    laser->age = 1;
    laser->mount = &mount;
    aim_laser(*laser);
    hwgn_write_shape(*laser);
    return 0;
}

static void hwgnls_move_laser_gun_fire() {
    for (HWGNLST_laser_gun_fire& laser : hwgnls_laser_gun_fire) {
        if (!laser.weapon || !laser.shooter->object) continue;
        laser.length = float(laser.weapon->life_or_range);  // hits in this tick shorten it again
        aim_laser(laser);
    }
}

static bool is_gun_destroyed(const HWGNLST_laser_gun_fire& laser) {
    return hwgn_has_component(*laser.shooter, *laser.mount) &&
           !hwgn_mount_works(*laser.shooter, *laser.mount);
}

static void hwgnls_age_laser_gun_fire() {
    UT_PERF("hwgn_move_laser_gun_fire");
    for (HWGNLST_laser_gun_fire& laser : hwgnls_laser_gun_fire) {
        if (!laser.weapon) continue;
        if (++laser.age >= HWGN_LASER_LIFE || !laser.shooter->object || is_gun_destroyed(laser)) {
            hwgn_delete_shot(laser);
        } else if (hwgn_has_component(*laser.shooter, *laser.mount)) {
            hwgn_try_hit_surroundings(laser);
            hwgn_write_shape(laser);
        }
    }
    // Lasers can fire while their counter is 0. Whoever fires them sets it to 1. Then it counts the ticks of
    // the pause, and returns to 0.
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        for (const int sort : {HWGN_TURRET_LASER_DELAY, HWGN_FIXED_LASER_DELAY})
            if (uint32_t& delay = ship.fire_delays[sort]; delay && ++delay > HWGN_LASER_PAUSE) delay = 0;
    }
}

// ---- a tick

void hwgn_move_gun_fire() {
    UT_TRACE("Start TICK %d", int(main_frame_ms));
    hwgnls_move_laser_gun_fire();  // first: the search for hits needs the beams' new positions
    hwgn_det_gun_fire_ship_hit();
    UT_PERF("hwgn_move_gun_fire");
    hwgn_move_sparks();
    hwgn_list_debris();  // the next three functions need this list to find hits on debris
    hwgnrg_move_all_rail_gun_fire();
    hwgnbm_move_all_beam_gun_fire();  // the bolts of plasma cannons
    hwgnls_age_laser_gun_fire();      // damages all that laser beams hit except ships, and deletes old beams
    hwgn_end_player_pauses();
    UT_TRACE("END TICK %d", int(main_frame_ms));
}
