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

static void set_target(HWMST_missile& missile, uint8_t type, int32_t slot, const RNT_poly_object* object) {
    missile.target_type = type;
    missile.target = slot;
    missile.target_object = object;
}

static void set_target_ship(HWMST_missile& missile, const HWSHT_ship& ship) {
    set_target(missile, HWMS_AT_SHIP, int32_t(ship.index), ship.object);
}

// Makes all missiles that follow this object fly straight on. Call this as soon as the object is deleted: its
// record may belong to another object before the missiles move again.
static void release_target(const RNT_poly_object* object) {
    for (HWMST_missile& missile : all_missiles())
        if (missile.target_object == object) set_target(missile, HWMS_AT_NOTHING, -1, nullptr);
}

// Small missiles are those that cluster missiles release. Other missiles can't hit them.
static bool is_small(const HWMST_missile& missile) {
    return missile.weapon->rack_class < 0;
}

// These functions choose targets for the smaller missiles that a missile (`parent`) releases.
// `last_target` is the slot of the target that was chosen last. The search begins after this slot, so that
// the released missiles choose different targets, if there are several.

static void aim_at_enemy_missile(HWMST_missile& missile, int& last_target) {
    for (int tries = 0; tries <= HWMS_MAX_MISSILES; ++tries) {
        last_target = (last_target + 1) % HWMS_MAX_MISSILES;
        const HWMST_missile& other = hwms_missiles[last_target];
        // Small missiles are no targets, because missiles can't hit them. Cluster missiles do no damage
        // themselves.
        if (other.object.in_use && !is_small(other) && other.weapon->kind != HWMS_CLUSTER &&
            other.shooter != missile.shooter)
            return set_target(missile, HWMS_AT_MISSILE, last_target, &other.object);
    }
}

static bool attacks_shooter(const HWSHT_ship& ship, const HWMST_missile& missile) {
    // Ships in these modes are docking, landing, jumping, wrecked or towing a wreck.
    const bool is_busy = hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_SALVAGE_LAST);
    return ship.object && ship.target == missile.shooter && !ship.disabled && !is_busy;
}

// If no ship attacks the shooter, the missile gets the target of `parent`.
static void aim_at_attacker(HWMST_missile& missile, const HWMST_missile& parent, int& last_target) {
    for (int tries = 0; tries <= HWSH_MAX_SHIPS; ++tries) {
        last_target = (last_target + 1) % HWSH_MAX_SHIPS;
        const HWSHT_ship& ship = hwsh_ships[last_target];
        // If `parent` was launched at an outlaw, aim only at outlaws. Other ships that attack the shooter may
        // only be defending themselves.
        if (attacks_shooter(ship, missile) && (!parent.at_outlaw || hwshcr_is_outlaw(ship)))
            return set_target_ship(missile, ship);
    }
    set_target(missile, parent.target_type, parent.target, parent.target_object);
}

// ---- launches

void hwms_build_missile(HWMST_missile& missile, const HWMST_missile_def& weapon, HWSHT_ship& shooter) {
    missile = {};
    RNT_poly_object& o = missile.object;
    o.in_use = 1;
    o.type = RN_MISSILE;
    o.mode = RN_ALPHA;
    o.colour = 0xffff00;  // on the radar
    o.model = uint16_t(weapon.model_slot);
    missile.state = HWMS_FLYING;
    missile.weapon = &weapon;
    missile.shooter = &shooter;
    missile.previous_trail = missile.current_trail = -1;
    set_target(missile, HWMS_AT_NOTHING, -1, nullptr);
}

// The caller must set the speed. Returns null if the pool is full.
static HWMST_missile* add_missile(const HWMST_missile_def& weapon, HWSHT_ship& shooter,
                                  const MTT_vector& position, const MTT_vector& direction) {
    const auto free =
        std::ranges::find_if(all_missiles(), [](const HWMST_missile& m) { return !m.object.in_use; });
    if (free == all_missiles().end()) return nullptr;
    hwms_build_missile(*free, weapon, shooter);
    RNT_poly_object& o = free->object;
    o.position = position;
    o.heading = direction;
    mt_det_vector_angles(direction, nullptr, o.x_angle, o.y_angle, o.z_angle);
    return &*free;
}

// The player's missiles only follow a target on which the player's sight has locked. Cluster missiles of
// other ships need no target, because they release small missiles against missiles.
static const HWSHT_ship* det_target(const HWSHT_ship& ship, const HWMST_missile_def& weapon) {
    if (!hwsh_is_player(ship)) return weapon.kind == HWMS_CLUSTER ? nullptr : ship.target;
    return tg_target_type == TG_SHIP && tg_lock_counter >= TG_LOCKED ? &hwsh_ships[tg_target_ship] : nullptr;
}

static void aim_at_ships_target(HWMST_missile& missile, const HWSHT_ship& ship) {
    constexpr double OUTLAW_RANGE = 10'000;  // distance within which an outlaw excuses hits on other ships
    const HWSHT_ship* target = det_target(ship, *missile.weapon);
    if (!target || !target->object || target == &ship) return;
    set_target_ship(missile, *target);
    // If a missile that was launched at an outlaw hits another ship, this is no crime. The outlaw must be
    // near and not in tow: otherwise the player could use outlaws as a pretext for hitting the ships around
    // them.
    missile.at_outlaw = hwshcr_is_outlaw(*target) && target->mode != HWSH_TOWED &&
                        mt_det_distance(missile.object.position, target->object->position) < OUTLAW_RANGE;
}

static MTT_vector det_launch_point(const HWSHT_ship& ship, const HWSHT_missile_rack& rack) {
    const bool has_mount = uint32_t(rack.mount) < SDSH_MAX_MOUNTS;
    return has_mount ? hwsh_det_world_point(ship, ship.ship.mounts[rack.mount].position)
                     : ship.object->position;
}

static void remove_first_missile(HWSHT_missile_rack& rack) {
    std::ranges::rotate(rack.missiles, rack.missiles + 1);
    std::fill(rack.missiles + --rack.loaded, std::end(rack.missiles), -1);
}

int hwms_create_missile(HWSHT_ship& ship, uint32_t rack_index) {
    UT_TRACE("Creating Missile for Ship %d", ship.index);
    if (!ship.object) return SC_NO_TARGET;  // the ship doesn't exist any more
    if (hwsh_is_in_port(ship.mode)) return SC_MISSILE_WHILE_DOCKED;
    if (rack_index >= ship.missile_rack_count) return SC_NO_SUCH_MAGAZINE;
    HWSHT_missile_rack& rack = ship.missile_racks[rack_index];
    if (!rack.loaded || uint32_t(rack.missiles[0]) >= HWMS_MISSILE_COUNT) return SC_MAGAZINE_EMPTY;
    const HWMST_missile_def& weapon = hwms_missile_defs[rack.missiles[0]];
    const RNT_poly_object& o = *ship.object;
    HWMST_missile* missile = add_missile(weapon, ship, det_launch_point(ship, rack), o.heading);
    if (!missile) return SC_MISSILES_EXHAUSTED;
    // Nothing reads these two vectors of a missile, but saved games contain them.
    missile->object.world_z = o.world_z;
    missile->object.world_yz = o.world_yz;
    missile->speed = weapon.speed + ship.speed;
    aim_at_ships_target(*missile, ship);
    remove_first_missile(rack);
    sx_create_sfx(SX_MISSILE, SX_FIXED, SX_NO_OWNER, o.position, mt_scale_vector(o.heading, ship.speed));
    return SC_SUCCESS;
}

// Creates a missile that `parent` releases. `weapon` is the row of the new missile in the missile table. The
// missile flies off at 45 degrees to the direction of `parent`, and `side` is the angle around this
// direction.
static void hwms_create_sub_missile(const HWMST_missile& parent, int32_t side, int& last_target, int weapon) {
    UT_TRACE("Creating Sub Missile");
    const RNT_poly_object& o = parent.object;
    MTT_vector direction = {0, 0.707f, 0.707f};  // halfway between ahead (z) and down (y)
    mt_rotate_point(direction, 0, 0, side);
    mt_rotate_point(direction, o.x_angle, o.y_angle, o.z_angle);
    HWMST_missile* missile = add_missile(hwms_missile_defs[weapon], *parent.shooter, o.position, direction);
    if (!missile) return;
    missile->speed = 2 * missile->weapon->speed;
    missile->at_outlaw = parent.at_outlaw;
    // The missiles from a multiple missile hunt ships, those from a cluster missile hunt other missiles.
    if (parent.weapon->kind == HWMS_MULTIPLE) return aim_at_attacker(*missile, parent, last_target);
    missile->object.colour = HWMS_HUNTER_COLOUR;
    aim_at_enemy_missile(*missile, last_target);
}

static void burst(HWMST_missile& carrier) {
    const HWMST_missile_def& weapon = *carrier.weapon;
    int last_target = 0;
    for (int i = 0; i < weapon.released; ++i)
        hwms_create_sub_missile(carrier, MT_TURN / weapon.released * i, last_target,
                                weapon.releases[weapon.kind == HWMS_MULTIPLE ? i % 2 : 0]);
    hwms_explode_missile(carrier);
}

// Computer ships carry cluster missiles for their defence in the last rack.
static bool has_cluster_missile(const HWSHT_ship& ship) {
    if (!ship.missile_rack_count) return false;
    const HWSHT_missile_rack& last = ship.missile_racks[ship.missile_rack_count - 1];
    const uint32_t row = uint32_t(last.missiles[0]);
    return last.loaded && row < HWMS_MISSILE_COUNT && hwms_missile_defs[row].kind == HWMS_CLUSTER;
}

// Lets the ship at which this missile aims defend itself with a cluster missile. The player must do this by
// hand.
static void let_target_defend(const HWMST_missile& missile) {
    constexpr uint32_t PAUSE = 200;  // ticks that must have passed since the ship last tried to launch
    // Ship 0 is the player's. Cluster missiles are no threat to ships.
    if (missile.weapon->kind == HWMS_CLUSTER || missile.target_type != HWMS_AT_SHIP || missile.target <= 0)
        return;
    HWSHT_ship& ship = hwsh_ships[missile.target];
    if (!ship.object || ship.missile_timer < PAUSE) return;
    ship.missile_timer = 0;
    if (has_cluster_missile(ship)) hwms_create_missile(ship, ship.missile_rack_count - 1);
}

// ---- hits. These functions damage what the missile has met in this tick. The search for hits goes on after
// the first one, so a missile can damage several objects in its last tick.

static COT_shot_line det_line(const HWMST_missile& missile) {
    const RNT_poly_object& o = missile.object;
    return {o.position, o.x_angle, o.y_angle, o.z_angle};
}

static void hwms_hit_ship(HWMST_missile& missile, HWSHT_ship& ship) {
    const COT_shot_line line = det_line(missile);
    if (!co_met_this_tick(co_to_shot_frame(line, ship.object->position), ship.radius, missile.speed)) return;
    co_prep_det_ship_hit(ship);  // lists the ship's components for the exact test; this is slow
    int32_t component;
    float distance;
    if (!co_det_ship_2d_hit(ship, line, component, distance)) return;
    const uint32_t damage = uint32_t(missile.weapon->hull_damage);
    // An accident: the missile was aimed at an outlaw, and has hit an honest ship. This is no crime, and the
    // ship doesn't fight back.
    const bool accident = missile.at_outlaw && !hwshcr_is_outlaw(ship);
    hwshdm_drain_shield(ship, missile.weapon->shield_damage);
    if (!accident) hwshdm_register_hit(ship, *missile.shooter, damage);
    hwshdm_damage_components_near(ship, damage,
                                  hwsh_det_world_point(ship, ship.ship.comps[component].position));
    hwshdm_process_damage(ship, accident ? nullptr : missile.shooter);
    missile.state = HWMS_EXPLODING;
}

static void hwms_det_missile_hit_ship(HWMST_missile& missile) {
    UT_TRACE("Determining if missile hit ship");
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        // A quick test first, with a margin: most ships are far away.
        const float reach = 2 * (ship.radius + fabsf(missile.speed));
        if (fabsf(ship.object->position.x - missile.object.position.x) > reach) continue;
        if (ship.mode != HWSH_DESTROYED && &ship != missile.shooter) hwms_hit_ship(missile, ship);
    }
}

static void hwms_det_missile_hit_missile(HWMST_missile& missile) {
    constexpr float ALONG = 20, ASIDE = 10;  // greatest distances for a hit: ahead or behind, and to a side
    UT_TRACE("Determining if missile hit missile");
    for (HWMST_missile& other : all_missiles()) {
        if (!other.object.in_use || other.shooter == missile.shooter || is_small(other)) continue;
        // Where the other missile is, as seen from this one: z is ahead. This missile has already flown
        // `speed` units in this tick, so the other missile may now lie up to `speed` units behind it.
        const MTT_vector position = co_to_shot_frame(det_line(missile), other.object.position);
        if (position.z + missile.speed >= -ALONG && position.z <= ALONG && fabsf(position.x) < ASIDE &&
            fabsf(position.y) < ASIDE)
            missile.state = other.state = HWMS_EXPLODING;
    }
}

// If the missile has hit several rocks, the explosion appears on the last one.
static void prepare_explosion_on_rock(HWMST_missile& missile, const auto& rock, const MTT_vector& drift) {
    const RNT_poly_object& o = missile.object;
    missile.state = HWMS_EXPLODING;
    missile.on_rock = true;
    missile.to_surface = frrg_det_surface_point(rock, o.position, o.heading) - o.position;
    missile.drift = drift;
}

constexpr float MISSILE_RADIUS = 0;  // in collisions with rocks, a missile counts as a point

static void hwms_det_missile_hit_fragment(HWMST_missile& missile) {
    const int32_t damage = missile.weapon->hull_damage;
    for (FRRGT_fragment_group& fragment : frrg_fragments) {
        if (!frrg_is_drifting(fragment)) continue;
        const RNT_poly_object& o = *fragment.object;
        if (!hwmv_det_spheres_touch(missile.object.position, MISSILE_RADIUS, o.position, fragment.radius))
            continue;
        prepare_explosion_on_rock(missile, fragment, mt_scale_vector(o.heading, fragment.speed));
        hwex_create_hit_debris(o.position, fragment.composition, HWEX_AT_CENTRE, &o.heading, fragment.speed,
                               damage);
        // If the fragment will explode, the remote view opens for the player.
        if (frrg_damage_fragment(fragment, damage) && hwsh_is_player(*missile.shooter))
            scwn_show_target_destroyed(fragment.radius);
    }
}

static void hwms_det_missile_hit_ring_asteroid(HWMST_missile& missile) {
    const int32_t damage = missile.weapon->hull_damage;
    for (const FRRGT_near_asteroid& near : frrg_near_asteroids) {
        FRRGT_asteroid& asteroid = *near.asteroid;
        if (asteroid.destroyed || !hwmv_det_spheres_touch(missile.object.position, MISSILE_RADIUS,
                                                          asteroid.position, asteroid.size))
            continue;
        prepare_explosion_on_rock(missile, asteroid, {});  // no drift: only fragments of asteroids move
        hwex_create_hit_debris(asteroid.position, asteroid.composition, HWEX_AT_CENTRE, HWEX_NO_DRIFT, 0,
                               damage);
        frrg_damage_asteroid(asteroid, damage);
    }
}

static void apply_hits(HWMST_missile& missile) {
    hwms_det_missile_hit_ship(missile);
    const RNT_poly_object& o = missile.object;
    LFT_shot shot = {.kind = LF_MISSILE,
                     .position = o.position,
                     .x_angle = o.x_angle,
                     .y_angle = o.y_angle,
                     .z_angle = o.z_angle,
                     .reach = missile.speed,
                     .damage = missile.weapon->hull_damage};
    if (lf_det_hits(shot)) missile.state = HWMS_EXPLODING;  // the missile has hit an animal or a tree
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
    hwmv_step_aim_angles(missile.weapon->turn_rate, o, aim);
    o.heading = {0, 0, 1};
    mt_rotate_point(o.heading, o.x_angle, o.y_angle, o.z_angle);
}

static void hwms_missile_intercept_target(HWMST_missile& missile) {
    constexpr float ARMED = 7;               // age, in ticks, from which the missile can hit something
    constexpr float LAST_BEFORE_BURST = 30;  // age after which cluster and multiple missiles burst
    UT_TRACE("Moving Missile %x -> Target Addr : %x", unsigned(&missile - hwms_missiles),
             unsigned(missile.target));
    steer(missile);
    RNT_poly_object& o = missile.object;
    o.position = mt_add_vector(o.position, o.heading, missile.speed);
    if (++missile.age > HWMS_MISSILE_LIFE) missile.state = HWMS_EXPLODING;
    if (missile.state == HWMS_EXPLODING || missile.age < ARMED) return;
    apply_hits(missile);
    if (missile.age > LAST_BEFORE_BURST &&
        (missile.weapon->kind == HWMS_CLUSTER || missile.weapon->kind == HWMS_MULTIPLE))
        burst(missile);
    else
        let_target_defend(missile);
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
    const float size = model ? model->radius : missile.weapon->half_size;
    // An explosion drifts by direction x speed in each tick. missile.drift is already this product, so the
    // speed is 1.
    if (missile.on_rock)
        hwex_create_explosion(o.position + missile.to_surface, missile.drift, size, 1, HWEX_NO_TEXTURE,
                              HWEX_NO_FRAGMENTS, HWEX_WITH_SOUND);
    else
        hwex_create_explosion(o.position, o.heading, size, missile.speed, HWEX_NO_TEXTURE, HWEX_NO_FRAGMENTS,
                              HWEX_WITH_SOUND);
    scwn_end_remote_view(&o);  // has no effect: the remote view never shows missiles
    release_target(&o);
    o.in_use = 0;
}

void hwms_delete_ship_missiles(const HWSHT_ship& ship) {
    release_target(ship.object);
    for (HWMST_missile& missile : all_missiles())
        if (missile.object.in_use && missile.shooter == &ship) hwms_explode_missile(missile);
}
