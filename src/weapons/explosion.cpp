#include "weapons/explosion.h"

#include <algorithm>

#include "base/utility.h"
#include "device/input/input_fx.h"
#include "device/sound/sound_fx.h"
#include "ships/hw_ship.h"
#include "weapons/debris_models.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"

static MTT_vector random_vector(float length) {
    int32_t angles[3];
    for (int32_t& angle : angles) {
        // A single call of mt_rand has too few results for all angles.
        const int32_t high = mt_rand();
        angle = (high * 65'536 + mt_rand()) % MT_TURN;
    }
    MTT_vector v = {length, 0, 0};
    mt_rotate_point(v, angles[0], angles[1], angles[2]);
    return v;
}

int hwex_create_spark(const MTT_vector& position, const MTT_vector& velocity) {
    if (hwgn_find_free_gun_fire() == HWGN_MAX_SPARKS) return 1;
    const HWGNT_gun_def& kind = hwgn_gun_defs[mt_rand() % HWGN_SPARK_COUNT];
    const MTT_vector direction = random_vector(1) + velocity;
    return hwgn_launch_spark(kind, mt_add_vector(position, direction, kind.size), position,
                             mt_scale_vector(direction, kind.speed), nullptr);
}

// ---- fragments

static bool is_fragment(const RNT_poly_object& object) {
    return object.in_use && object.type == RN_FRAGMENT;
}

// Creates a fragment in the first free drawable from `slot` on. Sets `slot` to this drawable, so that the
// next search can begin there. Returns null if there is no free drawable or no such model.
static RNT_poly_object* add_fragment(int& slot, const MTT_vector& position, const MTT_vector& direction,
                                     uint16_t model, uint16_t texture) {
    while (slot < HWEX_FRAGMENT_DRAWABLES && in_polygons[slot].in_use) ++slot;
    if (slot == HWEX_FRAGMENT_DRAWABLES || !sp_find_model(model)) return nullptr;
    RNT_poly_object& fragment = in_polygons[slot];
    fragment = {};
    fragment.in_use = 1;
    fragment.type = RN_FRAGMENT;
    fragment.position = position;
    fragment.heading = direction;
    fragment.colour = 0x0000df;  // on the radar
    fragment.mode = RN_OPAQUE;
    fragment.address = D3D_ADDRESS_MIRROR;
    fragment.model = model;
    fragment.texture = texture;
    for (int32_t* angle : {&fragment.x_angle, &fragment.y_angle, &fragment.z_angle})
        *angle = mt_random() % MT_TURN;
    return &fragment;
}

static void scatter(RNT_poly_object& fragment, double size) {
    const float speed = float(size / 40 * (mt_rand() % 9) / 3);
    fragment.heading = fragment.heading + random_vector(speed);
}

int hwex_create_fragment(const MTT_vector& position, float size, float scale, const MTT_vector& direction,
                         uint16_t model, uint16_t texture) {
    int slot = 0;
    RNT_poly_object* fragment = add_fragment(slot, position, direction, model, texture);
    if (!fragment) return 1;
    fragment->scale = scale;
    scatter(*fragment, size);
    return 0;
}

static void hwex_create_explosion_fragment(int& slot, const MTT_vector& position, double size,
                                           const MTT_vector& direction, uint16_t texture, uint16_t model) {
    RNT_poly_object* fragment = add_fragment(slot, position, direction, model, texture);
    if (!fragment) return;
    // One fragment in ten gets the scale 0, and is never seen.
    fragment->scale = float(size / 20 / 10 * (mt_rand() % 10) / 5);
    scatter(*fragment, size);
}

void hwex_move_debris() {
    UT_TRACE("Start Debris");
    constexpr int LIFE = 150, FADING = 20;  // ticks
    constexpr int32_t SPIN = 10'000;        // thousandths of a degree a tick
    for (int i = 0; i < RN_MAX_POLYGONS; ++i) {
        RNT_poly_object& fragment = in_polygons[i];
        if (!is_fragment(fragment)) continue;
        const int ticks_left = LIFE - ++fragment.age;
        if (ticks_left <= 0) {
            fragment.in_use = 0;
            continue;
        }
        if (ticks_left <= FADING) {
            fragment.mode = RN_ALPHA_PERCENT;
            fragment.alpha_percent = uint8_t(ticks_left * 100 / FADING);
        }
        fragment.position = fragment.position + fragment.heading;
        // Each fragment turns about one axis, which depends on its slot.
        int32_t& angle = i % 3 == 0 ? fragment.x_angle : i % 3 == 1 ? fragment.y_angle : fragment.z_angle;
        angle = (angle + SPIN) % MT_TURN;
    }
}

void hwex_clear_fragments() {
    for (int i = 0; i < RN_MAX_POLYGONS; ++i)
        if (is_fragment(in_polygons[i])) in_polygons[i].in_use = 0;
}

int hwex_count_fragments() {
    return int(std::count_if(in_polygons, in_polygons + RN_MAX_POLYGONS, is_fragment));
}

// ---- explosions

static void jolt_joystick(const MTT_vector& position, float size) {
    constexpr double REACH = 4;
    if (!hwsh_ships || !hwsh_player().object) return;
    const RNT_poly_object& o = *hwsh_player().object;
    const double reach = REACH * (hwsh_player().radius + size);
    const double distance = mt_det_distance(position, o.position);
    if (distance >= reach) return;
    MTT_vector from = position - o.position;
    mt_unrotate_point(from, o.x_angle, o.y_angle, o.z_angle);
    constexpr float SECONDS = 0.5f;
    const float strength = float(1 - distance / reach);
    ix_create_const_force_ifx(IX_EXPLOSION, from, strength, SECONDS);
}

void hwex_create_explosion(const MTT_vector& position, const MTT_vector& direction, float size, float speed,
                           uint16_t texture, HWEXT_fragment_kind kind, bool sound) {
    const MTT_vector velocity = mt_scale_vector(direction, speed);
    for (int sparks = 100 + mt_rand() % 75; sparks > 0; --sparks)
        if (hwex_create_spark(position, velocity)) break;
    for (int particles = 10 + mt_rand() % 40; particles > 0; --particles)
        pt_create_debris_particle(position, size, direction, speed);
    if (sound) {
        sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, position, velocity);
        jolt_joystick(position, size);
    }
    if (!texture || kind == HWEX_NO_FRAGMENTS) return;
    // There are two models for each kind of fragment, which are used in turn. The fragments ignore `speed`,
    // and drift at 1 unit a tick.
    const int fragments = 10 + mt_rand() % 30;
    for (int i = 0, slot = 0; i < fragments; ++i)
        hwex_create_explosion_fragment(slot, position, size, direction, texture,
                                       hwex_fragment_models[kind][i % 2]);
}

void hwex_explode_component(HWSHT_ship& ship, const MTT_vector& position, const SDSHT_ship_comp& comp) {
    // If several components explode at the same time, only the first makes a sound, and sets the timer to 1.
    // The timer then counts some ticks and returns to 0.
    uint32_t& sound_timer = ship.sfx_timers[HWSH_EXPLOSION_SFX].count;
    const bool sound = sound_timer == 0;
    if (sound) sound_timer = 1;
    constexpr float FULL_SIZE = 1;
    const uint16_t skin = uint16_t(std::max(ship.ship.skin, 0));
    const MTT_vector& heading = ship.object->heading;
    hwex_create_fragment(position, comp.radius, FULL_SIZE, heading, uint16_t(comp.mesh),
                         comp.type < SDSH_ENGINE ? skin : 0);  // engines and weapons keep their own texture
    hwex_create_explosion(position, heading, comp.radius, ship.speed, skin, HWEX_ROUGH_SHARDS, sound);
}
