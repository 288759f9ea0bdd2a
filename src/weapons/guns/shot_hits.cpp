// shot_hits.cpp: what shots hit, and what that does.
#include <algorithm>
#include <cmath>
#include <span>

#include "base/clock.h"
#include "base/utility.h"
#include "device/input/input_fx.h"
#include "life/shot.h"
#include "ships/hw_ship_damage.h"
#include "surface/ring/fragments.h"
#include "weapons/collision/collision.h"
#include "weapons/collision/packed.h"
#include "weapons/debris.h"
#include "weapons/guns/guns_local.h"
#include "weapons/particles.h"

static COT_shot_line det_line(const MTT_vector& position, const HWT_angles& angles) {
    return {position, angles.x, angles.y, angles.z};
}

static MTT_vector det_laser_end(const HWGNLST_laser_gun_fire& laser) {
    return laser.origin + hwgn_turn({0, 0, laser.length}, laser.angles);
}

// ---- what a hit does to a ship

static void hwgn_ctrl_hit_feedback(const HWSHT_ship& ship, int32_t damage, const MTT_vector& point) {
    if (ship.index != 0) return;
    const RNT_poly_object& o = *ship.object;
    const MTT_vector from = co_det_seen(det_line(o.position, hwgn_det_angles(o)), point);
    ix_create_const_force_ifx(IX_HIT, from, float(0.1 * std::min(1.0, 10.0 / damage)), 0.3f);
}

// All that bolts and lasers have in common. False for a flame, which can't be harmed.
static bool strike(HWSHT_ship& ship, const SDSHT_ship_comp& comp, const MTT_vector& point, const auto& shot) {
    if (comp.type >= SDSH_FLAME) return false;
    const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh));
    pt_create_hit_particle(point, model ? model->radius : comp.radius, &ship.object->heading, ship.speed);
    hwshdm_drain_shield(ship, shot.row->shield_damage);
    hwshdm_register_hit(ship, *shot.shooter, uint32_t(shot.row->hull_damage));
    hwgn_ctrl_hit_feedback(ship, shot.row->hull_damage, point);
    return true;
}

static void harm(HWSHT_ship& ship, SDSHT_ship_comp& comp, int64_t damage, HWSHT_ship* shooter) {
    hwshdm_damage_component(comp, uint32_t(damage));
    hwshdm_process_damage(ship, shooter);
}

static int64_t det_shield_percent(const HWSHT_ship& ship) {
    if (ship.surface_area) return int64_t(ship.shield) * 100 / ship.surface_area;
    UT_ERROR("Invalid Max Shield Strength %d Ship %d %s BS %f", ship.surface_area, ship.index, ship.ship.name,
             double(ship.radius));
    return 0;
}

// ---- one shot and one ship

// Null when the line meets none.
static SDSHT_ship_comp* find_component(HWSHT_ship& ship, const COT_shot_line& line, bool& prepared,
                                       float& distance) {
    if (!prepared) co_prep_det_ship_hit(ship);
    prepared = true;
    int32_t number;
    return co_det_ship_2d_hit(ship, line, number, distance) ? &ship.ship.comps[number] : nullptr;
}

static void det_bolt_ship_hit(HWSHT_ship& ship, auto& bolt, const MTT_vector& nose, bool& prepared) {
    if (bolt.shooter == &ship || !bolt.shooter->object) return;
    const MTT_vector& centre = ship.object->position;
    const float radius = ship.radius;
    if (fabsf(bolt.player_distance - ship.player_distance) > radius) return;
    const MTT_vector way = centre - nose;
    if (std::max({fabsf(way.x), fabsf(way.y), fabsf(way.z)}) > radius) return;
    const COT_shot_line line = det_line(nose, bolt.angles);
    if (!co_det_swept(co_det_seen(line, centre), radius, bolt.speed)) return;
    float distance;
    SDSHT_ship_comp* comp = find_component(ship, line, prepared, distance);
    if (!comp) return;
    if (strike(ship, *comp, nose, bolt)) harm(ship, *comp, bolt.row->hull_damage, bolt.shooter);
    hwgn_delete_shot(bolt);
}

void hwgn_det_ship_hit(HWSHT_ship& ship, HWGNRGT_rail_gun_fire& shot, bool& prepared) {
    det_bolt_ship_hit(ship, shot, hwgnrg_rail_gun_fire.nose(shot), prepared);
}

void hwgn_det_ship_hit(HWSHT_ship& ship, HWGNBMT_beam_gun_fire& shot, bool& prepared) {
    det_bolt_ship_hit(ship, shot, hwgnbm_beam_gun_fire.nose(shot), prepared);
}

// A shield keeps lasers off the hull: wholly from 100 per cent on, not at all up to 25.
void hwgn_det_ship_hit(HWSHT_ship& ship, HWGNLST_laser_gun_fire& laser, bool& prepared) {
    HWSHT_ship& shooter = *laser.shooter;
    if (&shooter == &ship || !shooter.object || !hwgn_has_component(shooter, *laser.mount)) return;
    const COT_shot_line line = det_line(laser.origin, laser.angles);
    const MTT_vector seen = co_det_seen(line, ship.object->position);
    if (fabsf(seen.x) >= ship.radius || fabsf(seen.y) >= ship.radius || seen.z < 0) return;
    float distance;
    SDSHT_ship_comp* comp = find_component(ship, line, prepared, distance);
    if (!comp || distance > float(laser.row->life_or_range)) return;
    laser.length = distance;
    if (!strike(ship, *comp, det_laser_end(laser), laser)) return;
    const int64_t percent = det_shield_percent(ship), damage = laser.row->hull_damage;
    if (percent < 100) harm(ship, *comp, percent <= 25 ? damage : damage * (100 - percent) / 100, &shooter);
}

// ---- all shots and all ships

static constexpr float CORNER = 1.75f;  // radii from the centre of a box to its corners, and a little
static_assert(HWGN_MAX_RAIL_SHOTS <= CO_MAX_PACKED);

static void pack_bolts(const auto& pool, COT_packed& packed) {
    packed.count = 0;
    for (const auto& bolt : pool)
        if (bolt.row) co_add_packed(packed, int(&bolt - pool.shots), pool.nose(bolt), 0);
}

static void det_bolts_ship_hit(HWSHT_ship& ship, auto& pool, const COT_packed& packed, bool& prepared) {
    const auto next = [&](int i) {
        return co_find_packed(packed, i, ship.object->position, 0, CORNER * ship.radius);
    };
    for (int i = next(0); i < packed.count; i = next(i + 1))
        if (auto& bolt = pool.shots[packed.slot[i]]; bolt.row) hwgn_det_ship_hit(ship, bolt, prepared);
}

void hwgn_det_gun_fire_ship_hit() {
    static COT_packed rail, plasma;
    static struct Ray {
        MTT_vector origin, axis;
        HWGNLST_laser_gun_fire* laser;
    } rays[HWGN_MAX_LASERS];
    UT_TRACE("START TICK %d", int(main_frame_ms));
    UT_PERF("hwgn_det_gun_fire_ship_hit");
    pack_bolts(hwgnrg_rail_gun_fire, rail);
    pack_bolts(hwgnbm_beam_gun_fire, plasma);
    size_t ray_count = 0;
    for (HWGNLST_laser_gun_fire& laser : hwgnls_laser_gun_fire)
        if (laser.row) rays[ray_count++] = {laser.origin, hwgn_turn({0, 0, 1}, laser.angles), &laser};

    for (HWSHT_ship& ship : std::span(hwsh_ships, HWSH_MAX_SHIPS)) {
        if (!ship.object || ship.mode == HWSH_DESTROYED || ship.far || ship.player_distance >= HWSH_FAR)
            continue;
        bool prepared = false;
        if (rail.count) {
            UT_PERF("hwgn_det_rail_gun_fire_ship_hit");
            det_bolts_ship_hit(ship, hwgnrg_rail_gun_fire, rail, prepared);
        }
        if (plasma.count) {
            UT_PERF("hwgn_det_beam_gun_fire_ship_hit");
            det_bolts_ship_hit(ship, hwgnbm_beam_gun_fire, plasma, prepared);
        }
        if (ray_count) {
            UT_PERF("hwgn_det_laser_gun_fire_ship_hit");
            for (const Ray& ray : std::span(rays, ray_count))
                if (co_may_lie_on_line(ray.origin, ray.axis, ship.object->position, ship.radius))
                    hwgn_det_ship_hit(ship, *ray.laser, prepared);
        }
    }
    UT_TRACE("END TICK %d", int(main_frame_ms));
}

// ---- all that isn't a ship

static COT_packed pieces;  // of debris; one may burst while the shots move

void hwgn_prep_env_hits() {
    pieces.count = 0;
    for (const HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS))
        if (debris.type)
            co_add_packed(pieces, int(debris.slot), debris.object.position, CORNER * debris.radius);
}

static void hit_debris(HWEXT_debris& debris, const MTT_vector& point, int32_t damage) {
    pt_create_hit_particle(point, debris.radius, &debris.drift.direction, debris.drift.speed);
    debris.damage += uint32_t(damage);
    if (debris.damage >= debris.strength) hwex_explode_debris(int(debris.slot));
}

static bool det_bolt_debris_hit(const MTT_vector& nose, int32_t damage) {
    const auto next = [&nose](int i) { return co_find_packed(pieces, i, nose, 0, 0); };
    for (int i = next(0); i < pieces.count; i = next(i + 1)) {
        HWEXT_debris& debris = hwex_debris[pieces.slot[i]];
        if (!debris.type || !co_det_boxes_overlap(nose, 0, debris.object.position, debris.radius)) continue;
        hit_debris(debris, nose, damage);
        return true;
    }
    return false;
}

// One hit in so many knocks ore out of a rock.
static constexpr int RAIL_ORE_ODDS = 4, PLASMA_ORE_ODDS = 2, LASER_ORE_ODDS = 10;

static void hit_fragment(FRRGT_fragment_group& fragment, const MTT_vector& point, const MTT_vector& direction,
                         int32_t damage, int odds) {
    const RNT_poly_object& o = *fragment.object;
    pt_create_hit_particle(frrg_det_surface_point(fragment, point, direction), fragment.radius, &o.heading,
                           fragment.speed);
    if (mt_random() % odds == 0)
        hwex_create_hit_debris(o.position, fragment.composition, &point, &o.heading, fragment.speed, damage);
    frrg_damage_fragment(fragment, damage);
}

static void hit_asteroid(FRRGT_asteroid& asteroid, const MTT_vector& point, const MTT_vector& direction,
                         int32_t damage, int odds) {
    pt_create_hit_particle(frrg_det_surface_point(asteroid, point, direction), asteroid.size, nullptr, 0);
    if (mt_random() % odds == 0)
        hwex_create_hit_debris(asteroid.position, asteroid.composition, &point, nullptr, 0, damage);
    frrg_damage_asteroid(asteroid, damage);
}

static bool det_bolt_rock_hit(const MTT_vector& nose, const MTT_vector& direction, int32_t damage, int odds) {
    for (FRRGT_fragment_group& fragment : frrg_fragments) {
        if (!frrg_is_drifting(fragment) ||
            !co_det_boxes_overlap(nose, 0, fragment.object->position, fragment.radius))
            continue;
        hit_fragment(fragment, nose, direction, damage, odds);
        return true;
    }
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids) {
        FRRGT_asteroid& asteroid = *near.asteroid;
        if (fabsf(nose.x - asteroid.position.x) >= asteroid.size || asteroid.destroyed ||
            !co_det_boxes_overlap(nose, 0, asteroid.position, asteroid.size))
            continue;
        hit_asteroid(asteroid, nose, direction, damage, odds);
        return true;
    }
    return false;
}

static bool det_bolt_env_hit(const auto& bolt, const MTT_vector& nose, int ore_odds) {
    constexpr float DEBRIS_RANGE = 10'000;  // from the player
    const int32_t damage = bolt.row->hull_damage;
    if (bolt.player_distance < DEBRIS_RANGE && det_bolt_debris_hit(nose, damage)) return true;
    if (frrg_ring_active && det_bolt_rock_hit(nose, hwgn_turn({0, 0, 1}, bolt.angles), damage, ore_odds))
        return true;
    LFT_shot shot = {LF_ROUND, nose, bolt.angles.x, bolt.angles.y, bolt.angles.z, bolt.speed, damage};
    return bolt.shooter->user && lf_det_hits(shot);
}

void hwgn_det_env_hits(HWGNRGT_rail_gun_fire& shot) {
    if (det_bolt_env_hit(shot, hwgnrg_rail_gun_fire.nose(shot), RAIL_ORE_ODDS)) hwgn_delete_shot(shot);
}

void hwgn_det_env_hits(HWGNBMT_beam_gun_fire& shot) {
    if (det_bolt_env_hit(shot, hwgnbm_beam_gun_fire.nose(shot), PLASMA_ORE_ODDS)) hwgn_delete_shot(shot);
}

// Whether the beam meets a thing of that radius; then it ends there.
static bool end_laser_at(HWGNLST_laser_gun_fire& laser, const MTT_vector& centre, float radius) {
    const MTT_vector seen = co_det_seen(det_line(laser.origin, laser.angles), centre);
    if (fabsf(seen.x) >= radius || fabsf(seen.y) >= radius || seen.z < 0 ||
        seen.z > float(laser.row->life_or_range))
        return false;
    laser.length = std::max(seen.z - radius, 0.0f);
    return true;
}

static void det_laser_rock_hits(HWGNLST_laser_gun_fire& laser, const MTT_vector& axis) {
    const int32_t damage = laser.row->hull_damage;
    const auto meets = [&](const MTT_vector& centre, float radius) {
        return co_may_lie_on_line(laser.origin, axis, centre, CORNER * radius) &&
               end_laser_at(laser, centre, radius);
    };
    for (FRRGT_fragment_group& fragment : frrg_fragments)
        if (frrg_is_drifting(fragment) && meets(fragment.object->position, fragment.radius))
            hit_fragment(fragment, det_laser_end(laser), axis, damage, LASER_ORE_ODDS);
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids)
        if (FRRGT_asteroid& asteroid = *near.asteroid;
            !asteroid.destroyed && meets(asteroid.position, asteroid.size))
            hit_asteroid(asteroid, det_laser_end(laser), axis, damage, LASER_ORE_ODDS);
}

void hwgn_det_env_hits(HWGNLST_laser_gun_fire& laser) {
    const HWT_angles& angles = laser.angles;
    const MTT_vector axis = hwgn_turn({0, 0, 1}, angles);
    const float range = float(laser.row->life_or_range);
    for (int i = 0; i < pieces.count; ++i) {
        if (!co_may_lie_on_line(laser.origin, axis, {pieces.x[i], pieces.y[i], pieces.z[i]},
                                pieces.radius[i]))
            continue;
        HWEXT_debris& debris = hwex_debris[pieces.slot[i]];
        if (debris.type && end_laser_at(laser, debris.object.position, debris.radius))
            hit_debris(debris, det_laser_end(laser), laser.row->hull_damage);
    }
    if (frrg_ring_active) det_laser_rock_hits(laser, axis);
    LFT_shot shot = {LF_BEAM, laser.origin, angles.x, angles.y, angles.z, range, laser.row->hull_damage};
    if (laser.shooter->user && lf_det_hits(shot)) laser.length = shot.length;
}
