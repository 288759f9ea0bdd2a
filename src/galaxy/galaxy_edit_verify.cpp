// galaxy_edit_verify.cpp: checks the bodies of a system file, and chooses values that the file doesn't give.
#include <algorithm>

#include "device/picture/painted_slots.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/galaxy_edit_local.h"
#include "galaxy/name.h"
#include "galaxy/star_system.h"
#include "planets/planet.h"

// A planet or moon of rock is either a small rock, with a radius below this (in world units), or a large
// rock, with a radius of at least 72,000. If a system file has a radius in between, the file has a fault.
constexpr float SMALL_ROCK = 29'000;

// ---- single bodies. The checks log each fault and continue, so that the log lists all faults of a file.

static bool gledld_verify_gas_giant(PLT_planet& body) {
    constexpr int LEAST = 725'000, GREATEST = 2'175'000;  // radius
    constexpr int RANDOM_RANGE = 1'015'000;               // a random radius is at most this much above LEAST
    // Where the file of a star system may put a ring, in radii of the planet. The editor allows a narrower
    // range.
    constexpr double FILE_RING_FROM = 1.2, FILE_RING_TO = 4;
    if (body.radius == 0) body.radius = float(LEAST + mt_random_below(RANDOM_RANGE));
    if (!body.name[0]) nm_create_numbered_name(body);
    body.continent_count = body.island_count = body.city_count = body.base_count = body.volcano_count = 0;

    bool good = true;
    const auto check = [&](bool is_good) {  // remembers whether any check has failed
        good = good && is_good;
        return is_good;
    };
    const double radius = body.radius, inner = body.ring_inner, outer = body.ring_outer;
    if (!check(radius >= LEAST)) GLED_ERROR(body, "Gas Giant is too small : %f < %f", radius, double(LEAST));
    if (!check(radius <= GREATEST))
        GLED_ERROR(body, "Gas Giant %s is too large : %f > %f", body.name, radius, double(GREATEST));
    if (!body.ring) return good;
    if (!check(outer > inner))
        GLED_ERROR(body, "Gas Giant %s Inner Ring Radius >= Outer : %f > %f", body.name, inner, outer);
    if (!check(inner >= radius * FILE_RING_FROM))
        GLED_ERROR(body, "Gas Giant %s Inner Ring Radius too small ( %f < %f)", body.name, inner,
                   radius * FILE_RING_FROM);
    if (!check(outer <= radius * FILE_RING_TO))
        GLED_ERROR(body, "Gas Giant %s Outer Ring Radius too large ( %f > %f)", body.name, outer,
                   radius * FILE_RING_TO);
    return good;
}

namespace {
// The radii that a kind of solid planet can have. A radius from a system file must be at least `least`, and
// less than `below`.
struct Solid_kind {
    const char* name;
    int least, below;
    // If the file has no radius for a body, the body gets a random one: from `least` to less than least +
    // random_range.
    int random_range;
};
}  // namespace
constexpr Solid_kind SMALL_ROCK_KIND = {"Rock Planet", 20'000, int(SMALL_ROCK), 5'800},
                     LARGE_ROCK_KIND = {"Rock Planet", 72'000, 189'000, 117'000},
                     LIFE_KIND = {"Life Supporting Planet", 145'000, 203'000, 58'000},
                     DESERT_KIND = {"Desert Planet", 145'000, 203'000, 58'000};

// The order of these lines decides which random numbers each value gets, so it must not change.
static void complete_solid_planet(PLT_planet& body, const Solid_kind& kind) {
    const auto complete = [](int32_t& count, auto value) {
        if (count == GLED_NOT_GIVEN) count = value();
    };
    const bool rock = pl_is_rock(body.type), small = &kind == &SMALL_ROCK_KIND;
    if (body.radius == 0) body.radius = float(kind.least + mt_random_below(kind.random_range));
    complete(body.continent_count, [&] { return rock ? mt_random_below(4) : 0; });
    complete(body.island_count, [] { return 1 + mt_random_below(7); });
    if (small) {
        body.city_count = body.base_count = body.volcano_count = 0;
    } else {
        const int least_cities = pl_is_desert(body.type) ? 1 : 0;
        complete(body.city_count, [&] {
            return rock ? mt_random_below(4) : std::max(least_cities, 2 * body.continent_count);
        });
        complete(body.base_count, [&] { return rock ? mt_random_below(2) : body.continent_count; });
        complete(body.volcano_count, [] { return mt_random_below(8); });
    }
    if (!body.name[0]) nm_create_numbered_name(body);
    body.ring = 0;  // only gas giants can have a ring
}

static const Solid_kind& find_solid_kind(const PLT_planet& body) {
    if (body.type == PL_LIFE) return LIFE_KIND;
    if (pl_is_desert(body.type)) return DESERT_KIND;
    return body.radius > SMALL_ROCK ? LARGE_ROCK_KIND : SMALL_ROCK_KIND;
}

static bool check_radius(const PLT_planet& body, const Solid_kind& kind) {
    bool good = true;
    if (!(body.radius >= kind.least)) {  // also if the radius isn't a number (NaN)
        GLED_ERROR(body, "%s %s is too small : %f < %f", kind.name, body.name, double(body.radius),
                   double(kind.least));
        good = false;
    }
    if (!(body.radius < kind.below)) {
        GLED_ERROR(body, "%s %s is too large : %f >= %f", kind.name, body.name, double(body.radius),
                   double(kind.below));
        good = false;
    }
    return good;
}

static bool gledld_verify_solid_planet(PLT_planet& body) {
    const Solid_kind& kind = find_solid_kind(body);
    complete_solid_planet(body, kind);
    bool good = check_radius(body, kind);
    const struct {
        const char* noun;
        int count, most;
    } limits[] = {
        {"cities", body.city_count, 6}, {"bases", body.base_count, 4}, {"volcanoes", body.volcano_count, 8}};
    for (const auto& limit : limits) {
        if (limit.count <= limit.most) continue;
        GLED_ERROR(body, "%s %s has too many %s %d > %d", kind.name, body.name, limit.noun, limit.count,
                   limit.most);
        good = false;
    }
    return good;
}

// ---- the system

// Solid bodies and gas giants have separate ranges of texture slots.
static bool verify_planet(PLT_planet& planet, int& gas_giants) {
    planet.texture_slot = BM_SOLID_BODIES.first + planet.body_id;
    if (pl_is_gas_giant(planet.type)) {
        planet.gas_giant_no = gas_giants++;
        planet.texture_slot = BM_GAS_GIANTS.first + planet.gas_giant_no;
        return gledld_verify_gas_giant(planet);
    }
    if (planet.type <= PL_LAST_PLANET) return gledld_verify_solid_planet(planet);
    GLED_ERROR(planet, "Illegal Planet Type ( %d) for Planet %d", planet.type, planet.body_id);
    return false;
}

static bool verify_moon(PLT_planet& moon, PLT_planet* bodies, int first_moon) {
    bool good = true;
    if (moon.parent > 0 && moon.parent < first_moon) {
        PLT_planet& parent = bodies[moon.parent];
        moon.moon_no = ++parent.moon_count;
        const int most = gled_most_moons(parent);
        if (parent.moon_count > most) {
            GLED_ERROR(moon, "Too many moons ( %d > %d) for Planet %d", parent.moon_count, most, moon.parent);
            good = false;
        }
        // Only gas giants can have moons that are larger than a small rock.
        if (parent.radius < GLED_LEAST_GIANT && moon.radius >= SMALL_ROCK) {
            GLED_ERROR(moon, "Moon is too Large ( %f > %f)for Parent Planet %d", double(moon.radius),
                       double(SMALL_ROCK), moon.parent);
            good = false;
        }
    } else {
        GLED_ERROR(moon, "Illegal Parent ID ( %d) for Moon ( %d)", moon.parent, moon.body_id);
        good = false;
    }
    moon.texture_slot = BM_SOLID_BODIES.first + moon.body_id;
    if (!pl_is_gas_giant(moon.type) && moon.type <= PL_LAST_PLANET)
        return gledld_verify_solid_planet(moon) && good;
    GLED_ERROR(moon, "Illegal Planetary Moon Type ( %d) for Planet %d", moon.type, moon.body_id);
    return false;
}

void gled_prepare_body(PLT_planet* bodies, int i, uint32_t time) {
    PLT_planet& body = bodies[i];
    if (body.parent) {
        const PLT_planet& parent = bodies[body.parent];
        body.parent_type = parent.type;
        body.parent_radius = parent.radius;
        sl_det_planet_orbit(body, nullptr, &parent, time);
    } else {
        body.parent_type = SL_PARENT_SUN_TYPE;
        body.parent_radius = SL_SUN_RADIUS;
        const PLT_planet& inner = bodies[i - 1];  // the next planet inwards; for the first planet, the sun
        body.orbit_radius = inner.orbit_radius;   // sl_det_planet_orbit adds the distance between the orbits
        sl_det_planet_orbit(body, &inner, nullptr, time);
    }
    pl_generate_details(body, nullptr);  // null: the body's position is computed later
}

bool gledld_verify_system(PLT_planet* bodies, int& first_moon, int count, uint32_t time) {
    first_moon = 1;
    while (first_moon < count && !bodies[first_moon].parent) ++first_moon;
    if (first_moon == 1 || first_moon > GLED_MAX_PLANETS + 1) {
        GLED_ERROR(bodies[0], "Illegal number of Main Planets %d", first_moon - 1);
        return false;
    }
    bool good = true;
    int gas_giants = 0;
    for (int i = 1; i < count; ++i) {
        PLT_planet& body = bodies[i];
        body.system_race = bodies[0].system_race;
        const bool body_good =
            i < first_moon ? verify_planet(body, gas_giants) : verify_moon(body, bodies, first_moon);
        good = good && body_good;
        if (good) gled_prepare_body(bodies, i, time);  // after a fault, the values may be absurd
        if (i == first_moon - 1 && gas_giants > GLED_MAX_GAS_GIANTS) {
            GLED_ERROR(bodies[0], "Illegal number of Gas Giant Planets %d ( 6 = max)", gas_giants);
            return false;
        }
    }
    return good;
}
