// planet.cpp: the seeds of bodies, and the properties that are chosen with them.
#include "planets/planet.h"

#include <algorithm>
#include <cstddef>
#include <cstring>

#include "base/utility.h"
#include "device/picture/painted_slots.h"
#include "galaxy/galaxy_db.h"
#include "ships/station_type.h"

// ---- seeds

// The second seeds of a body are made from the next star in the star table, so that they differ from the
// first.
static int32_t next_star_hip(int star) {
    return star + 1 < gl_star_count ? gl_galaxy_db[star + 1].hip : 0;
}

static int32_t init_seed(int32_t& seed, int32_t number, int32_t hip) {
    if (seed == -1) seed = number * SL_BODY_SEED_STEP + hip;  // -1: not computed yet
    return seed;
}

int32_t pl_det_planet_seed(PLT_planet& body) {
    return init_seed(body.seed, body.body_id, body.hip_id);
}

int32_t pl_det_planet_seed2(PLT_planet& body) {
    return init_seed(body.seed2, body.body_id, next_star_hip(body.star_index));
}

int32_t pl_det_gas_planet_seed(PLT_planet& body) {
    return init_seed(body.gas_seed, body.gas_giant_no, body.hip_id);
}

int32_t pl_det_gas_planet_seed2(PLT_planet& body) {
    return init_seed(body.gas_seed2, body.gas_giant_no, next_star_hip(body.star_index));
}

// ---- records

void pl_clear_planet(PLT_planet& body) {
    // To save time, clear only the settlements in use, and leave the terrain heights, which follow the
    // settlements in the record. All other fields lie before `cities`.
    std::fill_n(body.cities, std::clamp(body.used_settlements, 0, PL_MAX_SETTLEMENTS), PLT_city{});
    memset(&body, 0, offsetof(PLT_planet, cities));
    // Where 0 would be a choice, -1 says that nothing has been chosen yet.
    body.star_index = body.hip_id = body.body_id = -1;
    body.type = PL_EMPTY;
    body.system_race = SL_UNOWNED;
    body.nebula_temp = -1;
    body.seed = body.seed2 = body.gas_seed = body.gas_seed2 = -1;
    body.text_temp = body.text_seed = -1;
    body.ring_palette = -1;
    body.model_slot = INT_NO_MODEL;
    body.atmos_type = body.atmos_type_req = -1;
    body.space_station = -1;
}

// ---- details

static const char* det_class_text(int type) {
    return pl_is_gas_giant(type) ? "Gas Giant"
           : pl_is_rock(type)    ? "Dead World"
           : type == PL_LIFE     ? "Life Supporting"
           : pl_is_desert(type)  ? "Desert World"
                                 : "Sun";
}

// The next three functions choose the size of a solid planet, its land and its settlements. base_count is the
// number of its towns.
static void choose_rock(PLT_planet& body) {
    constexpr float LEAST_GIANT = 290'000;  // radius: gas giants and suns are larger, solid planets smaller
    body.continent_count = mt_random_below(4);
    body.island_count = mt_random_below(7) + 1;
    if (body.parent_radius < LEAST_GIANT) {  // it circles a solid planet: a small moon without settlements
        body.radius = float(mt_random_below(5'800) + 20'000);
        return;
    }
    body.radius = float(mt_random_below(117'000) + 72'000);
    body.city_count = mt_random_below(4);
    body.base_count = mt_random_below(2);
    body.volcano_count = mt_random_below(8);
}

static void choose_life(PLT_planet& body) {
    body.radius = float(mt_random_below(58'000) + 145'000);
    body.continent_count = mt_random_below(4);
    body.island_count = mt_random_below(7) + 1;
    body.city_count = std::max(1, 2 * body.continent_count);
    body.base_count = body.continent_count;
    body.volcano_count = body.continent_count ? mt_random_below(8) : 0;
}

static void choose_desert(PLT_planet& body) {
    body.radius = float(mt_random_below(58'000) + 145'000);
    body.continent_count = mt_random_below(2) + 2;
    body.island_count = mt_random_below(7) + 1;
    body.city_count = body.base_count = body.continent_count;
    body.volcano_count = mt_random_below(8);
}

static void choose_ring_radii(PLT_planet& body) {
    const int percent = mt_random_below(100), width = mt_random_below(100);
    double inner = 2, outer = 3;  // edges of the ring, as multiples of the body's radius
    if (percent <= 60) {
        inner = percent % 20 / 20.0 + 1.5;
        outer = std::min(0.1 + inner + width % 20 / 10.0, 4.0);
    }
    body.ring_inner = float(inner * body.radius);
    body.ring_outer = float(outer * body.radius);
}

static_assert(BM_SOLID_BODIES.last - BM_SOLID_BODIES.first + 1 >= SL_MAX_BODIES &&
                  BM_PREVIEW_BODIES.last - BM_PREVIEW_BODIES.first + 1 >= SL_MAX_BODIES,
              "bodies have no slots for their textures: make room in device/picture/painted_slots.h");

static void choose_body(PLT_planet& body) {
    body.continent_count = body.island_count = body.volcano_count = body.city_count = body.base_count = 0;
    body.ring = 0;
    body.model_slot = INT_NO_MODEL;  // of the ring
    // Planets and moons get names of their own later.
    ut_copy_text(body.name, sizeof body.name, det_class_text(body.type));
    if (pl_is_gas_giant(body.type)) {
        body.radius = float(mt_random_below(1'015'000) + 725'000);
        body.ring = mt_random_below(5) < 3;
        body.texture_slot = BM_GAS_GIANTS.first + body.gas_giant_no;
    } else if (pl_is_sun(body.type)) {
        body.radius = SL_SUN_RADIUS;
        body.texture_slot = BM_SUN;
    } else {
        if (pl_is_rock(body.type)) choose_rock(body);
        if (body.type == PL_LIFE) choose_life(body);
        if (pl_is_desert(body.type)) choose_desert(body);
        body.texture_slot = BM_SOLID_BODIES.first + body.body_id;
    }
    // Call this function even for a body without a ring: it draws two random numbers, and the random numbers
    // that follow must stay the same.
    choose_ring_radii(body);
}

static void choose_populations(PLT_planet& body) {
    constexpr double USUAL_AREA = 246'300'868'608.0;  // surface of a planet with a radius of 140,000
    const double r = body.radius;
    const auto area = uint64_t(r * r * MT_PI * 4 / USUAL_AREA * 1'000);  // thousandths of the usual area
    body.population = 0;
    for (int i = 0; i < body.city_count; ++i) {
        const auto people = uint64_t(mt_random_below(1'000'000) + 2'000'000);
        // `area` is in thousandths. The result is rounded down to whole thousands of people.
        body.cities[i].population = uint32_t(people * area / 1'000'000 * 1'000);
        body.population += body.cities[i].population;
    }
}

static void pl_det_planet_detail(PLT_planet& body) {
    const bool chosen_before = body.radius >= 10;
    if (!chosen_before) choose_body(body);
    const bool solid = !pl_is_gas_giant(body.type) && !pl_is_sun(body.type);
    body.terrain_height = solid ? float(PL_MOUNTAIN_HEIGHT * body.radius) : 0;
    body.race = sl_det_system_race(body.star_index);
    // The record of a sun can hold the number of all cities in the system: clear it, too.
    if (body.race == SL_UNOWNED || pl_is_sun(body.type)) body.city_count = body.base_count = 0;
    const int settlements = body.city_count + body.base_count;
    for (int i = 0; i < settlements; ++i) body.cities[i].alien = body.race == SL_ALIEN;
    // pl_clear_planet will clear this many records of settlements.
    body.used_settlements = std::max(body.used_settlements, settlements);
    choose_populations(body);
}

void pl_generate_details(PLT_planet& body, const MTT_vector* position) {
    if (body.type > PL_LAST_PLANET && !pl_is_sun(body.type)) {
        UT_ERROR("Unrecognised Planet Type %d", body.type);
        body.type = PL_GREY_ROCK;
    }
    mt_seed_random(pl_det_planet_seed(body));
    pl_det_planet_detail(body);  // size, land and settlements
    // The air is clear until its colours and its fog are chosen, when its model is built.
    body.atmos = {};
    body.atmos.visibility = 1;
    body.position = position ? *position : MTT_vector{};
    hwst_det_planet_station(body);  // whether the body has a space station, of which type, and where
}
