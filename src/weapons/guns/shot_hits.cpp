// shot_hits.cpp: finds out what the shots of guns hit, and applies the damage.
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
    return laser.origin + hwgn_rotate({0, 0, laser.length}, laser.angles);
}

// ---- what a hit does to a ship

static void hwgn_ctrl_hit_feedback(const HWSHT_ship& ship, int32_t damage, const MTT_vector& point) {
    if (ship.index != 0) return;
    const RNT_poly_object& o = *ship.object;
    const MTT_vector from = co_to_shot_frame(det_line(o.position, hwgn_det_angles(o)), point);
    constexpr float SECONDS = 0.3f;
    // Oddly, hits with a damage above 10 feel weaker.
    ix_create_const_force_ifx(IX_HIT, from, float(0.1 * std::min(1.0, 10.0 / damage)), SECONDS);
}

// Applies all effects of a hit except the damage to the component. Returns false if the component is the
// flame of an engine, which can't be hit.
static bool register_hit(HWSHT_ship& ship, const SDSHT_ship_comp& component, const MTT_vector& point,
                         const auto& shot) {
    if (component.type >= SDSH_FLAME) return false;
    const INT_d3d_poly_def* model = sp_find_model(uint16_t(component.mesh));
    pt_create_hit_particle(point, model ? model->radius : component.radius, &ship.object->heading,
                           ship.speed);
    hwshdm_drain_shield(ship, shot.weapon->shield_damage);
    hwshdm_register_hit(ship, *shot.shooter, uint32_t(shot.weapon->hull_damage));
    hwgn_ctrl_hit_feedback(ship, shot.weapon->hull_damage, point);
    return true;
}

static void damage_hull(HWSHT_ship& ship, SDSHT_ship_comp& component, int64_t damage, HWSHT_ship* shooter) {
    hwshdm_damage_component(component, uint32_t(damage));
    hwshdm_process_damage(ship, shooter);  // destroyed parts blow up; the ship may become a wreck
}

// 100 per cent is a shield as strong as the ship's surface area. A full shield is often stronger.
static int64_t det_shield_percent(const HWSHT_ship& ship) {
    if (ship.surface_area) return int64_t(ship.shield) * 100 / ship.surface_area;
    UT_ERROR("Invalid Max Shield Strength %d Ship %d %s BS %f", ship.surface_area, ship.index, ship.ship.name,
             double(ship.radius));
    return 0;
}

// ---- one shot and one ship

// Returns the first component of the ship on the line, or null for none. `distance` is how far it lies from
// the start of the line. For `components_listed` see hwgn_try_hit_ship.
static SDSHT_ship_comp* find_component(HWSHT_ship& ship, const COT_shot_line& line, bool& components_listed,
                                       float& distance) {
    if (!components_listed) co_prep_det_ship_hit(ship);
    components_listed = true;
    int32_t index;
    return co_det_ship_2d_hit(ship, line, index, distance) ? &ship.ship.comps[index] : nullptr;
}

// A quick test, because most bolts are nowhere near the ship.
static bool may_be_inside(const HWSHT_ship& ship, const auto& bolt, const MTT_vector& nose) {
    // A bolt inside the ship has about the same distance from the player as the ship.
    if (fabsf(bolt.player_distance - ship.player_distance) > ship.radius) return false;
    const MTT_vector to_ship = ship.object->position - nose;
    return !(std::max({fabsf(to_ship.x), fabsf(to_ship.y), fabsf(to_ship.z)}) > ship.radius);
}

static void try_bolt_on_ship(HWSHT_ship& ship, auto& bolt, const MTT_vector& nose, bool& components_listed) {
    if (bolt.shooter == &ship || !bolt.shooter->object) return;  // bolts of a deleted ship hit nothing
    if (!may_be_inside(ship, bolt, nose)) return;
    const COT_shot_line line = det_line(nose, bolt.angles);
    if (!co_met_this_tick(co_to_shot_frame(line, ship.object->position), ship.radius, bolt.speed)) return;
    float distance;
    SDSHT_ship_comp* component = find_component(ship, line, components_listed, distance);
    if (!component) return;
    if (register_hit(ship, *component, nose, bolt))
        damage_hull(ship, *component, bolt.weapon->hull_damage, bolt.shooter);
    hwgn_delete_shot(bolt);  // even if it has only met the flame of an engine
}

void hwgn_try_hit_ship(HWSHT_ship& ship, HWGNRGT_rail_gun_fire& shot, bool& components_listed) {
    try_bolt_on_ship(ship, shot, hwgnrg_rail_gun_fire.nose(shot), components_listed);
}

void hwgn_try_hit_ship(HWSHT_ship& ship, HWGNBMT_beam_gun_fire& shot, bool& components_listed) {
    try_bolt_on_ship(ship, shot, hwgnbm_beam_gun_fire.nose(shot), components_listed);
}

// Only lasers are weakened by a shield. A shield below 100 per cent lets a part of the damage through, and a
// shield of 25 per cent or less all of it.
static void damage_by_laser(HWSHT_ship& ship, SDSHT_ship_comp& component, int64_t damage,
                            HWSHT_ship& shooter) {
    const int64_t percent = det_shield_percent(ship);
    if (percent < 100)
        damage_hull(ship, component, percent <= 25 ? damage : damage * (100 - percent) / 100, &shooter);
}

void hwgn_try_hit_ship(HWSHT_ship& ship, HWGNLST_laser_gun_fire& laser, bool& components_listed) {
    HWSHT_ship& shooter = *laser.shooter;
    // A ship doesn't hit itself, and a beam hits nothing if its ship no longer exists or has no such gun.
    if (&shooter == &ship || !shooter.object || !hwgn_has_component(shooter, *laser.mount)) return;
    const COT_shot_line line = det_line(laser.origin, laser.angles);
    const MTT_vector centre = co_to_shot_frame(line, ship.object->position);
    // A quick test first: z is how far ahead of the gun the ship lies, x and y how far beside the beam.
    if (fabsf(centre.x) >= ship.radius || fabsf(centre.y) >= ship.radius || centre.z < 0) return;
    float distance;
    SDSHT_ship_comp* component = find_component(ship, line, components_listed, distance);
    if (!component || distance > float(laser.weapon->life_or_range)) return;
    laser.length = distance;
    if (register_hit(ship, *component, det_laser_end(laser), laser))
        damage_by_laser(ship, *component, laser.weapon->hull_damage, shooter);
}

// ---- all shots and all ships

// A quick search first finds the shots near an object, and an exact test then decides which of them hit it.
// The exact test uses a cube around the object, the quick search a sphere. So the sphere must reach to the
// corners of the cube, which are 1.73 times as far from the centre as its sides.
static constexpr float TO_CORNER = 1.75f;
static_assert(HWGN_MAX_RAIL_SHOTS <= CO_MAX_PACKED);

static void pack_bolts(const auto& pool, COT_packed& packed) {
    packed.count = 0;
    for (const auto& bolt : pool)
        if (bolt.weapon) co_add_packed(packed, int(&bolt - pool.shots), pool.nose(bolt), 0);
}

static void try_bolts_on_ship(HWSHT_ship& ship, auto& pool, const COT_packed& packed,
                              bool& components_listed) {
    const auto find_next = [&](int i) {
        return co_find_packed(packed, i, ship.object->position, 0, TO_CORNER * ship.radius);
    };
    for (int i = find_next(0); i < packed.count; i = find_next(i + 1))
        // A bolt that has hit another ship in this tick is already deleted.
        if (auto& bolt = pool.shots[packed.slot[i]]; bolt.weapon)
            hwgn_try_hit_ship(ship, bolt, components_listed);
}

namespace {
struct Ray {
    MTT_vector origin, direction;
    HWGNLST_laser_gun_fire* laser;
};
}  // namespace

static size_t list_rays(Ray* rays) {
    size_t count = 0;
    for (HWGNLST_laser_gun_fire& laser : hwgnls_laser_gun_fire)
        if (laser.weapon) rays[count++] = {laser.origin, hwgn_rotate({0, 0, 1}, laser.angles), &laser};
    return count;
}

void hwgn_det_gun_fire_ship_hit() {
    static COT_packed rail, plasma;
    static Ray rays[HWGN_MAX_LASERS];
    UT_TRACE("START TICK %d", int(main_frame_ms));
    UT_PERF("hwgn_det_gun_fire_ship_hit");
    pack_bolts(hwgnrg_rail_gun_fire, rail);
    pack_bolts(hwgnbm_beam_gun_fire, plasma);
    const size_t ray_count = list_rays(rays);

    for (HWSHT_ship& ship : hwsh_all_slots()) {
        // In fights far from the player no shots fly (turrets.h). `far` is as old as the ship's latest move.
        if (!ship.object || ship.mode == HWSH_DESTROYED || ship.far || ship.player_distance >= HWSH_FAR)
            continue;
        bool components_listed = false;
        if (rail.count) {
            UT_PERF("hwgn_det_rail_gun_fire_ship_hit");
            try_bolts_on_ship(ship, hwgnrg_rail_gun_fire, rail, components_listed);
        }
        if (plasma.count) {
            UT_PERF("hwgn_det_beam_gun_fire_ship_hit");
            try_bolts_on_ship(ship, hwgnbm_beam_gun_fire, plasma, components_listed);
        }
        if (ray_count) {
            UT_PERF("hwgn_det_laser_gun_fire_ship_hit");
            for (const Ray& ray : std::span(rays, ray_count))
                if (co_may_lie_on_line(ray.origin, ray.direction, ship.object->position, ship.radius))
                    hwgn_try_hit_ship(ship, *ray.laser, components_listed);
        }
    }
    UT_TRACE("END TICK %d", int(main_frame_ms));
}

// ---- hits on debris

// The positions of all pieces of debris before the shots moved. In the meantime a shot may have destroyed a
// piece. The piece is still in this list, but HWEXT_debris::type is 0 in its record.
static COT_packed listed_debris;

void hwgn_list_debris() {
    listed_debris.count = 0;
    for (const HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS))
        if (debris.type)
            co_add_packed(listed_debris, int(debris.slot), debris.object.position, TO_CORNER * debris.radius);
}

static void damage_debris(HWEXT_debris& debris, const MTT_vector& point, int32_t damage) {
    pt_create_hit_particle(point, debris.radius, &debris.drift.direction, debris.drift.speed);
    debris.damage += uint32_t(damage);
    if (debris.damage >= debris.strength) hwex_explode_debris(int(debris.slot));
}

static bool try_bolt_on_debris(const MTT_vector& nose, int32_t damage) {
    const auto find_next = [&nose](int i) { return co_find_packed(listed_debris, i, nose, 0, 0); };
    for (int i = find_next(0); i < listed_debris.count; i = find_next(i + 1)) {
        HWEXT_debris& debris = hwex_debris[listed_debris.slot[i]];
        if (!debris.type || !co_det_boxes_overlap(nose, 0, debris.object.position, debris.radius)) continue;
        damage_debris(debris, nose, damage);
        return true;
    }
    return false;
}

// ---- hits on asteroids and their fragments

// How often a hit knocks ore out of an asteroid: 4 means one of 4 hits.
static constexpr int RAIL_ORE_ODDS = 4, PLASMA_ORE_ODDS = 2, LASER_ORE_ODDS = 10;

static void damage_fragment(FRRGT_fragment_group& fragment, const MTT_vector& point,
                            const MTT_vector& direction, int32_t damage, int ore_odds) {
    const RNT_poly_object& o = *fragment.object;
    pt_create_hit_particle(frrg_det_surface_point(fragment, point, direction), fragment.radius, &o.heading,
                           fragment.speed);
    if (mt_random() % ore_odds == 0)
        hwex_create_hit_debris(o.position, fragment.composition, &point, &o.heading, fragment.speed, damage);
    frrg_damage_fragment(fragment, damage);
}

// Whole asteroids don't move, so they have no heading and no speed.
static void damage_asteroid(FRRGT_asteroid& asteroid, const MTT_vector& point, const MTT_vector& direction,
                            int32_t damage, int ore_odds) {
    pt_create_hit_particle(frrg_det_surface_point(asteroid, point, direction), asteroid.size, nullptr, 0);
    if (mt_random() % ore_odds == 0)
        hwex_create_hit_debris(asteroid.position, asteroid.composition, &point, HWEX_NO_DRIFT, 0, damage);
    frrg_damage_asteroid(asteroid, damage);
}

static bool try_bolt_on_rocks(const MTT_vector& nose, const MTT_vector& direction, int32_t damage,
                              int ore_odds) {
    for (FRRGT_fragment_group& fragment : frrg_fragments) {
        if (!frrg_is_drifting(fragment) ||
            !co_det_boxes_overlap(nose, 0, fragment.object->position, fragment.radius))
            continue;
        damage_fragment(fragment, nose, direction, damage, ore_odds);
        return true;
    }
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids) {
        FRRGT_asteroid& asteroid = *near.asteroid;
        // Compares x first, because this already rules out most asteroids.
        if (fabsf(nose.x - asteroid.position.x) >= asteroid.size || asteroid.destroyed ||
            !co_det_boxes_overlap(nose, 0, asteroid.position, asteroid.size))
            continue;
        damage_asteroid(asteroid, nose, direction, damage, ore_odds);
        return true;
    }
    return false;
}

// ---- hits on all that isn't a ship

static bool try_bolt_on_surroundings(const auto& bolt, const MTT_vector& nose, int ore_odds) {
    constexpr float DEBRIS_RANGE = 10'000;  // farther from the player, bolts pass through debris
    const int32_t damage = bolt.weapon->hull_damage;
    if (bolt.player_distance < DEBRIS_RANGE && try_bolt_on_debris(nose, damage)) return true;
    if (frrg_ring_active && try_bolt_on_rocks(nose, hwgn_rotate({0, 0, 1}, bolt.angles), damage, ore_odds))
        return true;
    // lf_det_hits damages animals and trees.
    LFT_shot shot = {.kind = LF_ROUND,
                     .position = nose,
                     .x_angle = bolt.angles.x,
                     .y_angle = bolt.angles.y,
                     .z_angle = bolt.angles.z,
                     .reach = bolt.speed,
                     .damage = damage};
    return hwsh_is_player(*bolt.shooter) && lf_det_hits(shot);
}

void hwgn_try_hit_surroundings(HWGNRGT_rail_gun_fire& shot) {
    if (try_bolt_on_surroundings(shot, hwgnrg_rail_gun_fire.nose(shot), RAIL_ORE_ODDS))
        hwgn_delete_shot(shot);
}

void hwgn_try_hit_surroundings(HWGNBMT_beam_gun_fire& shot) {
    if (try_bolt_on_surroundings(shot, hwgnbm_beam_gun_fire.nose(shot), PLASMA_ORE_ODDS))
        hwgn_delete_shot(shot);
}

// After a hit, the beam is drawn only up to the object. But the drawn length doesn't limit the damage: the
// beam also hits what lies behind the object.
static bool laser_hits(HWGNLST_laser_gun_fire& laser, const MTT_vector& object_centre, float radius) {
    const MTT_vector centre = co_to_shot_frame(det_line(laser.origin, laser.angles), object_centre);
    if (fabsf(centre.x) >= radius || fabsf(centre.y) >= radius || centre.z < 0 ||
        centre.z > float(laser.weapon->life_or_range))
        return false;
    laser.length = std::max(centre.z - radius, 0.0f);
    return true;
}

static void try_laser_on_rocks(HWGNLST_laser_gun_fire& laser, const MTT_vector& direction) {
    const int32_t damage = laser.weapon->hull_damage;
    // First a quick test with an enlarged radius, which rules out most rocks. After a hit, det_laser_end
    // returns its point.
    const auto is_hit = [&](const MTT_vector& centre, float radius) {
        return co_may_lie_on_line(laser.origin, direction, centre, TO_CORNER * radius) &&
               laser_hits(laser, centre, radius);
    };
    for (FRRGT_fragment_group& fragment : frrg_fragments)
        if (frrg_is_drifting(fragment) && is_hit(fragment.object->position, fragment.radius))
            damage_fragment(fragment, det_laser_end(laser), direction, damage, LASER_ORE_ODDS);
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids)
        if (FRRGT_asteroid& asteroid = *near.asteroid;
            !asteroid.destroyed && is_hit(asteroid.position, asteroid.size))
            damage_asteroid(asteroid, det_laser_end(laser), direction, damage, LASER_ORE_ODDS);
}

// Each hit sets the length at which the beam is drawn. So the last hit decides, even if another object is
// nearer.
void hwgn_try_hit_surroundings(HWGNLST_laser_gun_fire& laser) {
    const HWT_angles& angles = laser.angles;
    const MTT_vector direction = hwgn_rotate({0, 0, 1}, angles);
    const float range = float(laser.weapon->life_or_range);
    const COT_packed& listed = listed_debris;
    for (int i = 0; i < listed.count; ++i) {
        if (!co_may_lie_on_line(laser.origin, direction, co_packed_position(listed, i), listed.radius[i]))
            continue;
        HWEXT_debris& debris = hwex_debris[listed.slot[i]];
        if (debris.type && laser_hits(laser, debris.object.position, debris.radius))
            damage_debris(debris, det_laser_end(laser), laser.weapon->hull_damage);
    }
    if (frrg_ring_active) try_laser_on_rocks(laser, direction);
    LFT_shot shot = {.kind = LF_BEAM,
                     .position = laser.origin,
                     .x_angle = angles.x,
                     .y_angle = angles.y,
                     .z_angle = angles.z,
                     .reach = range,
                     .damage = laser.weapon->hull_damage};
    if (hwsh_is_player(*laser.shooter) && lf_det_hits(shot)) laser.length = shot.length;
}
