#include "surface/ring/fragments.h"

#include <algorithm>

#include "ships/hw_ship.h"
#include "surface/ring/asteroid_models.h"
#include "weapons/beams.h"
#include "weapons/debris.h"
#include "weapons/explosion.h"

FRRGT_fragment_group frrg_fragments[FRRG_MAX_FRAGMENTS];

// ---- bursting

// Returns null if the pool is full.
static RNT_poly_object* create_drawable(const MTT_vector& position) {
    RNT_poly_object* object = rn_take_polygon();
    if (!object) return nullptr;
    object->position = position;
    object->type = RN_RING_FRAGMENT;
    object->colour = 0xdf00;  // green on the radar
    for (int32_t* angle : {&object->x_angle, &object->y_angle, &object->z_angle})
        *angle = mt_random() % MT_TURN;
    // The heading of a new object is the z axis: turn it into a random direction.
    const int32_t z = mt_random() % MT_TURN, y = mt_random() % MT_TURN, x = mt_random() % MT_TURN;
    mt_rotate_point(object->heading, x, y, z);
    return object;
}

// Does nothing if a pool is full.
static void frrg_create_fragment(const FRRGT_asteroid& asteroid, float size, float speed) {
    FRRGT_fragment_group* fragment =
        std::ranges::find(frrg_fragments, nullptr, &FRRGT_fragment_group::object);
    if (fragment == std::end(frrg_fragments)) return;
    RNT_poly_object* object = create_drawable(asteroid.position);
    if (!object) return;
    // Choose the smallest shape that is at least as large as `size`, or the largest of all
    const FRRGT_variant* shapes = frrg_asteroid_db[asteroid.type].small;
    int variant = 0;
    while (variant + 1 < FRRG_VARIANTS && shapes[variant].size < size) ++variant;
    *fragment = {};
    fragment->object = object;
    fragment->type = asteroid.type;
    fragment->variant = variant;
    fragment->speed = speed;
    fragment->radius = shapes[variant].size;
    fragment->spin = int16_t(mt_random() % 10'000);
    fragment->strength = frrg_draw_strength(fragment->radius);
    std::ranges::copy(asteroid.composition, fragment->composition);
}

void frrg_destroy_asteroid(FRRGT_asteroid& asteroid) {
    if (asteroid.destroyed) return;
    asteroid.destroyed = 1;
    constexpr float AT_REST = 0;  // asteroids don't move
    hwex_create_explosion(asteroid.position, frrg_ring_normal, asteroid.size, AT_REST, HWEX_NO_TEXTURE,
                          HWEX_NO_FRAGMENTS, HWEX_WITH_SOUND);
    hwex_create_hit_debris(asteroid.position, asteroid.composition, HWEX_AT_CENTRE, HWEX_NO_DRIFT, AT_REST,
                           HWEX_WRECKED);
    const int count = mt_random() % 3 + 2;
    for (int i = 0; i < count; ++i) {
        const float size = float(asteroid.size / (2.0 * count) * (0.75 + mt_random() % 10 / 20.0));
        const float speed = float(4 * (1 + mt_random() % 30 / 20.0));
        frrg_create_fragment(asteroid, size, speed);
    }
}

void frrg_damage_asteroid(FRRGT_asteroid& asteroid, int32_t damage) {
    asteroid.damage = uint16_t(std::min<int32_t>(asteroid.damage + damage, UINT16_MAX));
    if (asteroid.damage >= asteroid.strength) frrg_destroy_asteroid(asteroid);
}

bool frrg_damage_fragment(FRRGT_fragment_group& fragment, int32_t damage) {
    fragment.strength -= damage;
    if (fragment.strength < 0) fragment.mode = FRRG_EXPLODING;
    return fragment.strength < 0;
}

MTT_vector frrg_det_surface_point(const FRRGT_asteroid& a, const MTT_vector& hit,
                                  const MTT_vector& direction) {
    return frrg_det_surface_point(frrg_asteroid_db[a.type].large[a.variant], a.position, a.x_angle, a.y_angle,
                                  a.z_angle, hit, direction);
}

MTT_vector frrg_det_surface_point(const FRRGT_fragment_group& fragment, const MTT_vector& hit,
                                  const MTT_vector& direction) {
    const RNT_poly_object& o = *fragment.object;
    return frrg_det_surface_point(frrg_asteroid_db[fragment.type].small[fragment.variant], o.position,
                                  o.x_angle, o.y_angle, o.z_angle, hit, direction);
}

// ---- one tick

static void frrg_free_fragment(FRRGT_fragment_group& fragment) {
    if (!fragment.object) return;
    hwbm_lose_fragment(fragment);  // beams that hold the fragment let go of it
    fragment.object->in_use = 0;
    fragment = {};
}

void frrg_free_fragments() {
    for (FRRGT_fragment_group& fragment : frrg_fragments) frrg_free_fragment(fragment);
}

static void frrg_move_fragment(FRRGT_fragment_group& fragment) {
    constexpr double GREATEST_DISTANCE = 9'000;  // from the player's ship
    RNT_poly_object& object = *fragment.object;
    object.position = mt_add_vector(object.position, object.heading, fragment.speed);
    object.x_angle = mt_wrap_angle(object.x_angle + fragment.spin);
    if (mt_det_distance(hwsh_player().object->position, object.position) >= GREATEST_DISTANCE)
        frrg_free_fragment(fragment);
}

static void frrg_explode_fragment(FRRGT_fragment_group& fragment) {
    const RNT_poly_object& object = *fragment.object;
    hwex_create_explosion(object.position, object.heading, fragment.radius, fragment.speed, HWEX_NO_TEXTURE,
                          HWEX_NO_FRAGMENTS, HWEX_WITH_SOUND);
    hwex_create_hit_debris(object.position, fragment.composition, HWEX_AT_CENTRE, &object.heading,
                           fragment.speed, HWEX_WRECKED);
    frrg_free_fragment(fragment);
}

static void frrg_update_fragment(FRRGT_fragment_group& fragment) {
    if (fragment.mode == FRRG_DRIFTING)
        frrg_move_fragment(fragment);
    else
        frrg_explode_fragment(fragment);
}

void frrg_update_fragments() {
    for (FRRGT_fragment_group& fragment : frrg_fragments)
        if (fragment.object) frrg_update_fragment(fragment);
}
