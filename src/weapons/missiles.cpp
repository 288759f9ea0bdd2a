#include "weapons/missiles.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "base/memory.h"
#include "base/utility.h"
#include "device/sound/sound_fx.h"
#include "life/shot.h"
#include "player/command_results.h"
#include "player/screen_camera.h"
#include "player/target.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_damage.h"
#include "surface/ring/fragments.h"
#include "weapons/collision/collision.h"
#include "weapons/debris.h"
#include "weapons/explosion.h"

HWMST_missile* hwms_missiles;

static std::span<HWMST_missile> all_missiles() {
    return {hwms_missiles, HWMS_MAX_MISSILES};
}

void hwms_init_missiles() {
    if (!hwms_missiles) hwms_missiles = in_malloc_array<HWMST_missile>(HWMS_MAX_MISSILES, "Missile");
    for (HWMST_missile& missile : all_missiles()) {
        scwn_end_remote_view(&missile.object);
        missile = {};
    }
}

void hwms_reposition(const MTT_vector& offset) {
    for (HWMST_missile& missile : all_missiles())
        if (missile.object.in_use) missile.object.position = missile.object.position + offset;
}

// ---- targets

static void hunt(HWMST_missile& missile, uint8_t type, int32_t slot, const RNT_poly_object* object) {
    missile.target_type = type;
    missile.target = slot;
    missile.target_object = object;
}

static void hunt_ship(HWMST_missile& missile, const HWSHT_ship& ship) {
    hunt(missile, HWMS_AT_SHIP, int32_t(ship.index), ship.object);
}

// At once, for its record may be another's before they move again.
static void call_off_hunters(const RNT_poly_object* object) {
    for (HWMST_missile& missile : all_missiles())
        if (missile.target_object == object) hunt(missile, HWMS_AT_NOTHING, -1, nullptr);
}

// One that a cluster has released: too small to be hit.
static bool is_small(const HWMST_missile& missile) {
    return missile.row->rack_class < 0;
}

// Both searches go on behind `cursor`, so that the missiles of one burst take different targets.
static void hunt_enemy_missile(HWMST_missile& hunter, int& cursor) {
    for (int tries = 0; tries <= HWMS_MAX_MISSILES; ++tries) {
        cursor = (cursor + 1) % HWMS_MAX_MISSILES;
        const HWMST_missile& other = hwms_missiles[cursor];
        if (other.object.in_use && !is_small(other) && other.row->kind != HWMS_CLUSTER &&
            other.shooter != hunter.shooter)
            return hunt(hunter, HWMS_AT_MISSILE, cursor, &other.object);
    }
}

// One that was launched at an outlaw releases no danger to honest ships, though they may be defending
// themselves.
static void hunt_attacker(HWMST_missile& hunter, const HWMST_missile& parent, int& cursor) {
    for (int tries = 0; tries <= HWSH_MAX_SHIPS; ++tries) {
        cursor = (cursor + 1) % HWSH_MAX_SHIPS;
        const HWSHT_ship& ship = hwsh_ships[cursor];
        if (ship.object && ship.target == hunter.shooter && !ship.disabled &&
            (!parent.at_outlaw || hwshcr_is_outlaw(ship)) &&
            !hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_SALVAGE_LAST))
            return hunt_ship(hunter, ship);
    }
    hunt(hunter, parent.target_type, parent.target, parent.target_object);
}

// ---- launches

void hwms_build_missile(HWMST_missile& missile, const HWMST_missile_def& row, HWSHT_ship& shooter) {
    missile = {};
    RNT_poly_object& o = missile.object;
    o.in_use = 1;
    o.type = RN_MISSILE;
    o.mode = RN_ALPHA;
    o.colour = 0xffff00;
    o.model = uint16_t(row.model_slot);
    missile.state = HWMS_FLYING;
    missile.row = &row;
    missile.shooter = &shooter;
    missile.previous_trail = missile.current_trail = -1;
    hunt(missile, HWMS_AT_NOTHING, -1, nullptr);
}

// Null when all are in flight.
static HWMST_missile* take_missile(const HWMST_missile_def& row, HWSHT_ship& shooter,
                                   const MTT_vector& position, const MTT_vector& direction) {
    const auto free =
        std::ranges::find_if(all_missiles(), [](const HWMST_missile& m) { return !m.object.in_use; });
    if (free == all_missiles().end()) return nullptr;
    hwms_build_missile(*free, row, shooter);
    RNT_poly_object& o = free->object;
    o.position = position;
    o.heading = direction;
    mt_det_vector_angles(direction, nullptr, o.x_angle, o.y_angle, o.z_angle);
    return &*free;
}

static const HWSHT_ship* det_target(const HWSHT_ship& ship, const HWMST_missile_def& row) {
    if (!ship.user) return row.kind == HWMS_CLUSTER ? nullptr : ship.target;
    return tg_target_type == TG_SHIP && tg_lock_counter >= TG_LOCKED ? &hwsh_ships[tg_target_ship] : nullptr;
}

int hwms_create_missile(HWSHT_ship& ship, uint32_t number) {
    constexpr double REACH = 10'000;  // of the fastest
    UT_TRACE("Creating Missile for Ship %d", ship.index);
    if (!ship.object) return SC_NO_TARGET;
    if (hwsh_is_in_port(ship.mode)) return SC_MISSILE_WHILE_DOCKED;
    if (number >= ship.missile_rack_count) return SC_NO_SUCH_MAGAZINE;
    HWSHT_missile_rack& rack = ship.missile_racks[number];
    if (!rack.loaded || uint32_t(rack.missiles[0]) >= HWMS_MISSILE_COUNT) return SC_MAGAZINE_EMPTY;
    const HWMST_missile_def& row = hwms_missile_defs[rack.missiles[0]];
    const RNT_poly_object& o = *ship.object;
    const bool mounted = uint32_t(rack.mount) < SDSH_MAX_MOUNTS;
    const MTT_vector place =
        mounted ? hwsh_det_world_point(ship, ship.ship.mounts[rack.mount].position) : o.position;
    HWMST_missile* missile = take_missile(row, ship, place, o.heading);
    if (!missile) return SC_MISSILES_EXHAUSTED;
    missile->object.forward = o.forward;
    missile->object.up = o.up;
    missile->speed = row.speed + ship.speed;

    if (const HWSHT_ship* target = det_target(ship, row); target && target->object && target != &ship) {
        hunt_ship(*missile, *target);
        // One beyond its reach or in tow is a pretext to hit whoever is near.
        missile->at_outlaw = hwshcr_is_outlaw(*target) && target->mode != HWSH_TOWED &&
                             mt_det_distance(place, target->object->position) < REACH;
    }

    std::ranges::rotate(rack.missiles, rack.missiles + 1);
    std::fill(rack.missiles + --rack.loaded, std::end(rack.missiles), -1);
    sx_create_sfx(SX_MISSILE, SX_FIXED, SX_NO_OWNER, o.position, mt_scale_vector(o.heading, ship.speed));
    return SC_SUCCESS;
}

// On a cone of 45 degrees about the parent's flight, at that angle of it.
static void hwms_create_sub_missile(const HWMST_missile& parent, int32_t fan, int& cursor, int row) {
    UT_TRACE("Creating Sub Missile");
    const RNT_poly_object& o = parent.object;
    MTT_vector direction = {0, 0.707f, 0.707f};
    mt_rotate_point(direction, 0, 0, fan);
    mt_rotate_point(direction, o.x_angle, o.y_angle, o.z_angle);
    HWMST_missile* missile = take_missile(hwms_missile_defs[row], *parent.shooter, o.position, direction);
    if (!missile) return;
    missile->speed = 2 * missile->row->speed;
    missile->at_outlaw = parent.at_outlaw;
    if (parent.row->kind == HWMS_MULTIPLE) return hunt_attacker(*missile, parent, cursor);
    missile->object.colour = HWMS_HUNTER_COLOUR;
    hunt_enemy_missile(*missile, cursor);
}

static void burst(HWMST_missile& carrier) {
    const HWMST_missile_def& row = *carrier.row;
    int cursor = 0;
    for (int i = 0; i < row.released; ++i)
        hwms_create_sub_missile(carrier, MT_TURN / row.released * i, cursor,
                                row.releases[row.kind == HWMS_MULTIPLE ? i % 2 : 0]);
    hwms_explode_missile(carrier);
}

// Another ship that it hunts answers with a cluster, if its last rack has one ready.
static void alarm_target(const HWMST_missile& missile) {
    constexpr uint32_t PAUSE = 200;  // ticks since its last launch
    if (missile.row->kind == HWMS_CLUSTER || missile.target_type != HWMS_AT_SHIP || missile.target <= 0)
        return;
    HWSHT_ship& ship = hwsh_ships[missile.target];
    if (!ship.object || ship.missile_timer < PAUSE) return;
    ship.missile_timer = 0;
    if (!ship.missile_rack_count) return;
    const HWSHT_missile_rack& last = ship.missile_racks[ship.missile_rack_count - 1];
    const uint32_t row = uint32_t(last.missiles[0]);
    if (last.loaded && row < HWMS_MISSILE_COUNT && hwms_missile_defs[row].kind == HWMS_CLUSTER)
        hwms_create_missile(ship, ship.missile_rack_count - 1);
}

// ---- hits. One doesn't end the search: in its last tick a missile can hit several things.

static COT_shot_line det_line(const HWMST_missile& missile) {
    const RNT_poly_object& o = missile.object;
    return {o.position, o.x_angle, o.y_angle, o.z_angle};
}

static void hwms_hit_ship(HWMST_missile& missile, HWSHT_ship& ship) {
    const COT_shot_line line = det_line(missile);
    if (!co_det_swept(co_det_seen(line, ship.object->position), ship.radius, missile.speed)) return;
    co_prep_det_ship_hit(ship);
    int32_t comp;
    float distance;
    if (!co_det_ship_2d_hit(ship, line, comp, distance)) return;
    const uint32_t damage = uint32_t(missile.row->hull_damage);
    const bool accident = missile.at_outlaw && !hwshcr_is_outlaw(ship);  // nobody's deed, and not answered
    hwshdm_drain_shield(ship, missile.row->shield_damage);
    if (!accident) hwshdm_register_hit(ship, *missile.shooter, damage);
    hwshdm_damage_components_near(ship, damage, hwsh_det_world_point(ship, ship.ship.comps[comp].position));
    hwshdm_process_damage(ship, accident ? nullptr : missile.shooter);
    missile.state = HWMS_EXPLODING;
}

static void hwms_det_missile_hit_ship(HWMST_missile& missile) {
    UT_TRACE("Determining if missile hit ship");
    for (HWSHT_ship& ship : std::span(hwsh_ships, HWSH_MAX_SHIPS)) {
        if (!ship.object) continue;
        const float reach = 2 * (ship.radius + fabsf(missile.speed));  // beyond the corners of its sweep
        if (fabsf(ship.object->position.x - missile.object.position.x) > reach) continue;
        if (ship.mode != HWSH_DESTROYED && &ship != missile.shooter) hwms_hit_ship(missile, ship);
    }
}

static void hwms_det_missile_hit_missile(HWMST_missile& missile) {
    constexpr float ALONG = 20, ASIDE = 10;
    UT_TRACE("Determining if missile hit missile");
    for (HWMST_missile& other : all_missiles()) {
        if (!other.object.in_use || other.shooter == missile.shooter || is_small(other)) continue;
        const MTT_vector seen = co_det_seen(det_line(missile), other.object.position);
        if (seen.z + missile.speed >= -ALONG && seen.z <= ALONG && fabsf(seen.x) < ASIDE &&
            fabsf(seen.y) < ASIDE)
            missile.state = other.state = HWMS_EXPLODING;
    }
}

static void explode_on_rock(HWMST_missile& missile, const auto& rock, const MTT_vector& drift) {
    const RNT_poly_object& o = missile.object;
    missile.state = HWMS_EXPLODING;
    missile.on_rock = true;
    missile.to_surface = frrg_det_surface_point(rock, o.position, o.heading) - o.position;
    missile.drift = drift;
}

static void hwms_det_missile_hit_fragment(HWMST_missile& missile) {
    const int32_t damage = missile.row->hull_damage;
    for (FRRGT_fragment_group& fragment : frrg_fragments) {
        if (!frrg_is_drifting(fragment)) continue;
        const RNT_poly_object& o = *fragment.object;
        if (!hwmv_det_spheres_touch(missile.object.position, 0, o.position, fragment.radius)) continue;
        explode_on_rock(missile, fragment, mt_scale_vector(o.heading, fragment.speed));
        hwex_create_hit_debris(o.position, fragment.composition, nullptr, &o.heading, fragment.speed, damage);
        if (frrg_damage_fragment(fragment, damage) && missile.shooter->user)
            scwn_show_target_destroyed(fragment.radius);
    }
}

static void hwms_det_missile_hit_ring_asteroid(HWMST_missile& missile) {
    const int32_t damage = missile.row->hull_damage;
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids) {
        FRRGT_asteroid& asteroid = *near.asteroid;
        if (asteroid.destroyed ||
            !hwmv_det_spheres_touch(missile.object.position, 0, asteroid.position, asteroid.size))
            continue;
        explode_on_rock(missile, asteroid, {});
        hwex_create_hit_debris(asteroid.position, asteroid.composition, nullptr, nullptr, 0, damage);
        frrg_damage_asteroid(asteroid, damage);
    }
}

static void det_hits(HWMST_missile& missile) {
    hwms_det_missile_hit_ship(missile);
    const RNT_poly_object& o = missile.object;
    LFT_shot shot = {
        LF_MISSILE, o.position, o.x_angle, o.y_angle, o.z_angle, missile.speed, missile.row->hull_damage};
    if (lf_det_hits(shot)) missile.state = HWMS_EXPLODING;
    hwms_det_missile_hit_fragment(missile);
    hwms_det_missile_hit_ring_asteroid(missile);
    hwms_det_missile_hit_missile(missile);
    UT_TRACE("Finished determining missile hits");
}

// ---- flight and end

static void steer(HWMST_missile& missile) {
    if (missile.target_object && !missile.target_object->in_use) missile.target_object = nullptr;
    if (!missile.target_object) return;
    RNT_poly_object& o = missile.object;
    HWMVT_aim aim = hwmv_det_aim_angles(o, missile.target_object->position);
    hwmv_step_aim_angles(missile.row->turn_rate, o, aim);
    o.heading = {0, 0, 1};
    mt_rotate_point(o.heading, o.x_angle, o.y_angle, o.z_angle);
}

static void hwms_missile_intercept_target(HWMST_missile& missile) {
    constexpr float ARMED = 7, CARRIED = 30;  // ages
    UT_TRACE("Moving Missile %x -> Target Addr : %x", unsigned(&missile - hwms_missiles),
             unsigned(missile.target));
    steer(missile);
    RNT_poly_object& o = missile.object;
    o.position = mt_add_vector(o.position, o.heading, missile.speed);
    if (++missile.age > HWMS_MISSILE_LIFE) missile.state = HWMS_EXPLODING;
    if (missile.state == HWMS_EXPLODING || missile.age < ARMED) return;
    det_hits(missile);
    if (missile.age > CARRIED && (missile.row->kind == HWMS_CLUSTER || missile.row->kind == HWMS_MULTIPLE))
        burst(missile);
    else
        alarm_target(missile);
}

void hwms_move_missiles() {
    for (HWMST_missile& missile : all_missiles()) {
        if (!missile.object.in_use) continue;
        if (missile.state == HWMS_EXPLODING)
            hwms_explode_missile(missile);
        else
            hwms_missile_intercept_target(missile);
    }
}

void hwms_explode_missile(HWMST_missile& missile) {
    UT_TRACE("Exploding Missile %x", missile.state);
    RNT_poly_object& o = missile.object;
    const INT_d3d_poly_def* model = sp_find_model(o.model);
    const float size = model ? model->radius : missile.row->half_size;
    if (missile.on_rock)
        hwex_create_explosion(o.position + missile.to_surface, missile.drift, size, 1, 0, HWEX_NO_FRAGMENTS,
                              true);
    else
        hwex_create_explosion(o.position, o.heading, size, missile.speed, 0, HWEX_NO_FRAGMENTS, true);
    scwn_end_remote_view(&o);
    call_off_hunters(&o);
    o.in_use = 0;
}

void hwms_delete_ship_missiles(const HWSHT_ship& ship) {
    call_off_hunters(ship.object);
    for (HWMST_missile& missile : all_missiles())
        if (missile.object.in_use && missile.shooter == &ship) hwms_explode_missile(missile);
}
