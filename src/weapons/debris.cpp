#include "weapons/debris.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "base/utility.h"
#include "galaxy/star_system.h"
#include "player/target.h"
#include "ships/hw_ship_loadout.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"
#include "weapons/collectors.h"
#include "weapons/debris_models.h"
#include "weapons/explosion.h"

HWEXT_debris* hwex_debris;
int32_t hwex_altitude_index;
static MEMT_pool pool = {"Debris", HWEX_MAX_DEBRIS, 0};

static constexpr struct {
    uint32_t capacity;  // tons
    uint32_t strength;  // damage that destroys a container or rock of this class
} SIZE_CLASSES[] = {{1, 40}, {3, 80}, {8, 120}, {40, 160}};

static uint32_t det_size_class(uint32_t type) {
    return type >= HWEX_ROCK ? (type - HWEX_ROCK) / 2 : (type - HWEX_HUMAN_CONTAINER) % 4;
}

uint32_t hwex_det_capacity(uint32_t type) {
    return SIZE_CLASSES[det_size_class(type)].capacity;
}

int32_t* hwex_find_hold_count(HWSHT_ship& ship, uint32_t group, uint32_t item) {
    const uint32_t market_group = group - HWEX_COMMODITY;
    if (market_group >= EC_GROUPS || item >= uint32_t(EC_GROUP[market_group].used)) return nullptr;
    return hwsh_find_goods(ship, int(market_group)) + item;
}

bool hwex_is_target(const HWEXT_debris& debris) {
    return tg_target_type == TG_DEBRIS && tg_target_debris == int32_t(debris.slot);
}

// ---- the pool

void hwex_init_debris() {
    if (!hwex_debris) hwex_debris = in_malloc_array<HWEXT_debris>(HWEX_MAX_DEBRIS, pool.label);
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        hwex_debris[i].slot = uint32_t(i);
        hwex_delete_debris(i);
    }
}

void hwex_delete_debris(int slot) {
    hwex_debris[slot].type = HWEX_FREE;
    hwex_debris[slot].object.in_use = 0;
    mem_note_free_slot(pool, slot);
}

void hwex_reposition(const MTT_vector& offset) {
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        MTT_vector& position = hwex_debris[i].object.position;
        if (hwex_debris[i].type) position = position + offset;
    }
}

static int hwex_find_free_debris() {
    return mem_find_free_slot(pool, [](int i) { return hwex_debris[i].type == HWEX_FREE; });
}

static void hwex_free_far_debris(float distance, bool first_only) {
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        const HWEXT_debris& debris = hwex_debris[i];
        if (debris.player_distance < distance || !debris.type || hwex_is_target(debris)) continue;
        hwex_delete_debris(i);
        if (first_only) return;
    }
}

void hwex_randomise_spin(HWEXT_debris& debris) {
    debris.spin_axes = 1u << mt_random() % 2;  // about the x axis or the y axis
    debris.spin_rate = 10'000 + mt_random() % 20'000;
    for (int32_t* angle : {&debris.object.x_angle, &debris.object.y_angle, &debris.object.z_angle})
        *angle = 45'000 + mt_random() % 180'000;
}

static int make_room() {
    constexpr bool ALL = false, FIRST_ONLY = true;
    if (hwex_find_free_debris() < 0) hwex_free_far_debris(20'000, ALL);
    if (hwex_find_free_debris() < 0) hwex_free_far_debris(8'000, FIRST_ONLY);
    return hwex_find_free_debris();
}

int hwex_create_debris(uint32_t type, const MTT_vector& position, const HWEXT_motion& thrown,
                       const HWEXT_motion& drift) {
    const uint32_t index = type - HWEX_HUMAN_CONTAINER;
    const INT_d3d_poly_def* model =
        index < HWEX_DEBRIS_TYPES ? sp_find_model(hwex_debris_models[index]) : nullptr;
    const int slot = model ? make_room() : -1;
    if (slot < 0) return -1;

    HWEXT_debris& debris = hwex_debris[slot];
    debris = {};
    debris.slot = uint32_t(slot);
    debris.type = type;
    debris.radius = model->radius;
    debris.strength = SIZE_CLASSES[det_size_class(type)].strength;
    debris.planet = -1;  // falls to no planet, unless the caller sets one
    debris.thrown = thrown;
    debris.drift = drift;
    debris.start_speeds[0] = thrown.speed;
    debris.start_speeds[1] = drift.speed;
    RNT_poly_object& object = debris.object;
    object.in_use = 1;
    object.position = position;
    object.model = hwex_debris_models[index];
    hwex_randomise_spin(debris);
    // phases[0] starts at random, so that not all pieces are tested in the same tick. The other two phases
    // aren't used, but later random numbers depend on their draws.
    for (uint32_t& phase : debris.phases) phase = uint32_t(mt_random() % 4);
    return slot;
}

void hwex_explode_debris(int slot) {
    const HWEXT_debris& debris = hwex_debris[slot];
    const MTT_vector velocity = mt_add_vector(mt_scale_vector(debris.drift.direction, debris.drift.speed),
                                              debris.thrown.direction, debris.thrown.speed);
    for (int sparks = 50 + mt_rand() % 25; sparks > 0; --sparks)
        hwex_create_spark(debris.object.position, velocity);
    hwex_delete_debris(slot);
}

// ---- a tick

static void advance(MTT_vector& position, HWEXT_motion& motion) {
    if (motion.speed <= 0) return;
    position = mt_add_vector(position, motion.direction, motion.speed);
    motion.speed = std::max(std::min(motion.speed + motion.acceleration, motion.top_speed), 0.0f);
}

// The more the piece has slowed down since its start, the more slowly it tumbles.
static void spin(HWEXT_debris& debris) {
    const double start_speed = double(debris.start_speeds[0]) + debris.start_speeds[1];
    if (start_speed == 0) return;
    const double step = debris.spin_rate * (double(debris.thrown.speed) + debris.drift.speed) / start_speed;
    int32_t* const angles[] = {&debris.object.x_angle, &debris.object.y_angle, &debris.object.z_angle};
    for (int i = 0; i < 3; ++i)
        if (debris.spin_axes >> i & 1) *angles[i] = mt_wrap_angle(*angles[i] + int32_t(fmod(step, MT_TURN)));
}

static bool is_forgotten(const HWEXT_debris& debris) {
    constexpr uint32_t OLD = 9'000;  // ticks
    constexpr float OUT_OF_SIGHT = 11'000;
    return debris.player_distance >= HWSH_FAR ||
           (debris.age > OLD && debris.player_distance >= OUT_OF_SIGHT &&
            // the piece that the player targeted last stays
            tg_target_debris != int32_t(debris.slot));
}

static void hwex_move_debris_object(HWEXT_debris& debris) {
    const MTT_vector before = debris.object.position;
    if (const RNT_poly_object* player = hwsh_player().object)
        debris.player_distance = float(mt_det_distance(player->position, before));
    if (is_forgotten(debris)) return hwex_delete_debris(int(debris.slot));
    if (!debris.pull_state || !hwex_pull_debris(debris)) {  // no collector holds the piece
        advance(debris.object.position, debris.thrown);
        advance(debris.object.position, debris.drift);
    }
    debris.travelled = float(debris.travelled + mt_det_distance(before, debris.object.position));
    spin(debris);
    ++debris.age;
}

static bool is_falling(const HWEXT_debris& debris) {
    return debris.type && debris.planet != -1;
}

// To save time, only one piece is measured in each tick. For the others, the distance that they have fallen
// is subtracted.
static void update_altitudes() {
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        HWEXT_debris& debris = hwex_debris[i];
        if (!is_falling(debris)) continue;
        debris.altitude -= debris.drift.speed;
        // 0: no surface is loaded. While an asteroid ring is shown, there is no surface either.
        debris.planet = fr_surface_active && !frrg_ring_active ? fr_planet->body_id : 0;
        if (debris.planet == 0) hwex_delete_debris(i);
    }
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        HWEXT_debris& debris = hwex_debris[hwex_altitude_index];
        hwex_altitude_index = (hwex_altitude_index + 1) % HWEX_MAX_DEBRIS;
        if (!is_falling(debris)) continue;
        fr_det_pos_altitude(debris.object.position, debris.altitude);
        break;
    }
}

void hwex_update_debris() {
    UT_PERF("hwex_update_debris");
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i)
        if (hwex_debris[i].type) hwex_move_debris_object(hwex_debris[i]);
    update_altitudes();

    // Debris that reaches the ground bursts. But if a ship is destroyed while it stands on the ground, its
    // debris starts there. So each piece first has some ticks to fly up.
    constexpr float GROUND = 250;  // altitude
    constexpr uint32_t TICKS_TO_RISE = 10;
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        HWEXT_debris& debris = hwex_debris[i];
        if (!is_falling(debris) || debris.altitude >= GROUND || debris.age <= TICKS_TO_RISE) continue;
        // The sparks fly on with the piece's velocity. So turn the fall round and slow it down: then the
        // sparks fly up slowly.
        debris.drift.direction = mt_scale_vector(debris.drift.direction, -1);
        debris.drift.speed /= 4;
        hwex_explode_debris(i);
    }
}
