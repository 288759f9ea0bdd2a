#include "weapons/explosion.h"

#include <algorithm>

#include "base/utility.h"
#include "device/input/input_fx.h"
#include "device/sound/sound_fx.h"
#include "ships/hw_ship.h"
#include "weapons/debris_models.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"

// Returns a vector of this length in a random direction.
static MTT_vector random_vector(float length) {
    int32_t angles[3];
    for (int32_t& angle : angles) {
        const int32_t high = mt_rand();
        angle = (high * 65'536 + mt_rand()) % MT_TURN;
    }
    MTT_vector v = {length, 0, 0};
    mt_rotate_point(v, angles[0], angles[1], angles[2]);
    return v;
}

// Creates a spark that flies off in a random direction, and also drifts. `velocity` is the drift in multiples
// of the spark's own speed. Returns 0, or 1 if the pool of sparks is full.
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

// Creates a fragment of an explosion, turned at random, in the first free drawable from `slot` on. Drawables
// are the objects in space that can be drawn, and lie in one pool. Returns null if there is no free drawable.
// Sets `slot` to the drawable of the fragment, so that the next search can begin there.
static RNT_poly_object* add_fragment(int& slot, const MTT_vector& position, const MTT_vector& direction,
                                     uint16_t model, uint16_t texture) {
    while (slot < HWEX_FRAGMENT_DRAWABLES && in_polygons[slot].in_use) ++slot;
    if (slot == HWEX_FRAGMENT_DRAWABLES || !sp_find_model(model)) return nullptr;
    RNT_poly_object& fragment = in_polygons[slot];
    fragment = {};
    fragment.in_use = 1;
    fragment.type = RN_FRAGMENT;
    fragment.position = position;
    fragment.heading = direction;  // the heading of a fragment is its velocity
    fragment.colour = 0x0000df;    // colour of the fragment's dot on the radar
    fragment.mode = RN_OPAQUE;
    fragment.address = D3D_ADDRESS_MIRROR;  // the texture repeats beyond its edges, mirrored
    fragment.model = model;
    fragment.texture = texture;
    for (int32_t* angle : {&fragment.x_angle, &fragment.y_angle, &fragment.z_angle})
        *angle = mt_random() % MT_TURN;
    return &fragment;
}

// Makes a fragment fly apart from the other fragments: adds a random velocity to the velocity that the
// fragment already has. The random velocity is greater in a larger explosion.
static void scatter(RNT_poly_object& fragment, double size) {
    const float speed = float(size / 40 * (mt_rand() % 9) / 3);  // up to a fifteenth of the size
    fragment.heading = fragment.heading + random_vector(speed);
}

// Flings out one fragment. Its velocity is the sum of `direction` and a random vector, which is longer for a
// larger `size`. Returns 0, or 1 if the pool of drawables (the objects in space that can be drawn) has no
// room for it.
int hwex_create_fragment(const MTT_vector& position, float size, float scale, const MTT_vector& direction,
                         uint16_t model, uint16_t texture) {
    int slot = 0;
    RNT_poly_object* fragment = add_fragment(slot, position, direction, model, texture);
    if (!fragment) return 1;
    fragment->scale = scale;
    scatter(*fragment, size);
    return 0;
}

// Creates one fragment of an explosion. `size` is the radius of what explodes, and the fragment gets a random
// part of it. Fragments are drawables, and lie in the pool of all drawables. Searches this pool from `slot`
// on for a free record, and sets `slot` to this record. If all records are in use, does nothing.
static void hwex_create_explosion_fragment(int& slot, const MTT_vector& position, double size,
                                           const MTT_vector& direction, uint16_t texture, uint16_t model) {
    RNT_poly_object* fragment = add_fragment(slot, position, direction, model, texture);
    if (!fragment) return;
    fragment->scale = float(size / 20 / 10 * (mt_rand() % 10) / 5);  // 0 to 0.009 x size
    scatter(*fragment, size);
}

// Moves and turns all fragments of explosions by one tick, but no debris (pieces with cargo), in spite of the
// function's name. Fragments fade at the end of their lives, and are then deleted.
void hwex_move_debris() {
    UT_TRACE("Start Debris");
    constexpr int LIFE = 150, FADING = 20;  // ticks; a fragment fades during the last 20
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
        fragment.position = fragment.position + fragment.heading;  // here `heading` is the velocity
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

// Lets the player's joystick feel an explosion. A near explosion feels stronger, and a far one isn't felt at
// all.
static void jolt_joystick(const MTT_vector& position, float size) {
    // An explosion is felt up to this many times the sum of `size` and the radius of the player's ship.
    constexpr double REACH = 4;
    if (!hwsh_ships || !hwsh_player().object) return;
    const RNT_poly_object& o = *hwsh_player().object;
    const double reach = REACH * (hwsh_player().radius + size);
    const double distance = mt_det_distance(position, o.position);
    if (distance >= reach) return;
    MTT_vector from = position - o.position;
    mt_unrotate_point(from, o.x_angle, o.y_angle, o.z_angle);
    constexpr float SECONDS = 0.5f;
    const float strength = float(1 - distance / reach);  // 1 at the middle of the explosion
    ix_create_const_force_ifx(IX_EXPLOSION, from, strength, SECONDS);
}

// Creates an explosion that drifts in this direction at `speed` units a tick: random numbers of sparks,
// particles and fragments. The fragments ignore `speed`, and drift at 1 unit a tick.
void hwex_create_explosion(const MTT_vector& position, const MTT_vector& direction, float size, float speed,
                           uint16_t texture, HWEXT_fragment_kind kind, bool sound) {
    const MTT_vector velocity = mt_scale_vector(direction, speed);
    for (int sparks = 100 + mt_rand() % 75; sparks > 0; --sparks)
        if (hwex_create_spark(position, velocity)) break;  // the pool of sparks is full
    for (int particles = 10 + mt_rand() % 40; particles > 0; --particles)
        pt_create_debris_particle(position, size, direction, speed);
    if (sound) {
        sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, position, velocity);
        jolt_joystick(position, size);
    }
    if (!texture || kind == HWEX_NO_FRAGMENTS) return;
    // There are two models for each kind of fragment, which are used in turn. `slot` is the drawable of the
    // latest fragment, where the search for the next free drawable begins.
    const int fragments = 10 + mt_rand() % 30;
    for (int i = 0, slot = 0; i < fragments; ++i)
        hwex_create_explosion_fragment(slot, position, size, direction, texture,
                                       hwex_fragment_models[kind][i % 2]);
}

// Blows up a component of a ship: creates an explosion of the component's size, and a fragment that looks
// like the component and flies off.
void hwex_explode_component(HWSHT_ship& ship, const MTT_vector& position, const SDSHT_ship_comp& comp) {
    // If several components explode at the same time, only the first makes a sound, and sets the timer to 1.
    // The timer then counts some ticks and returns to 0.
    uint32_t& sound_timer = ship.sfx_timers[HWSH_EXPLOSION_SFX].count;
    const bool sound = sound_timer == 0;
    if (sound) sound_timer = 1;
    constexpr float FULL_SIZE = 1;  // factor for the size of the component's model
    const uint16_t skin = uint16_t(std::max(ship.ship.skin, 0));
    const MTT_vector& heading = ship.object->heading;
    hwex_create_fragment(position, comp.radius, FULL_SIZE, heading, uint16_t(comp.mesh),
                         comp.type < SDSH_ENGINE ? skin : 0);  // engines and weapons keep their own texture
    hwex_create_explosion(position, heading, comp.radius, ship.speed, skin, HWEX_ROUGH_SHARDS, sound);
}
