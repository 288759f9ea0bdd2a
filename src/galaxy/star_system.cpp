// star_system.cpp: makes the bodies of a star system.
//
// A system isn't stored. It is made again on each visit, and always comes out the same: before each step, the
// random generator is seeded from the star's Hipparcos number, or from this number and the number of a body.
// A single additional random draw would change the worlds that players know.
#include "galaxy/star_system.h"

#include <cstdio>

#include "base/maths.h"
#include "base/options.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/name.h"
#include "galaxy/star_names.h"
#include "planets/atmosphere.h"
#include "planets/nebula.h"
#include "planets/planet.h"
#include "planets/ring.h"
#include "render/render.h"
#include "ships/hw_station.h"
#include "structures/buildings/building.h"
#include "ui/language.h"
#include "ui/win.h"

PLT_planet *pl_planets, *gl_planets;
int pl_planet_count, sl_planet_count_nomoons;
int gl_planet_count, gl_first_moon;
SLT_sun* sl_suns;
SLT_sun gl_preview_sun;
SLT_system_levels sl_system_levels;
int sl_system_race = SL_UNOWNED, sl_nebula_temp = -1;
int sl_cur_star_id, sl_cur_hip_id;

static uint32_t draw_32_bits() {
    const uint32_t first = uint32_t(mt_random());
    return first << 16 | uint32_t(mt_random());
}

static void seed_random_for_body(const PLT_planet* bodies, int i) {
    mt_seed_random(bodies[0].hip_id + i * SL_BODY_SEED_STEP);
}

// ---- types

namespace {
// The type of a body follows from a random number below 100. These are the lowest numbers for a gas giant,
// for a planet with life and for a desert. Numbers below `desert` lead to a rock.
struct Least_draws {
    int gas_giant, life, desert;
};
}  // namespace
constexpr Least_draws FIRST_PLANET = {96, 80, 50}, INNER_PLANET = {92, 55, 30}, OUTER_PLANET = {15, 10, 8},
                      GIANTS_MOON = {100, 60, 40};  // moons are never gas giants
// A system has room for the moons of this many gas giants: up to three for each.
constexpr int MAX_GAS_GIANTS = 6;

// `gas_giants` counts the system's gas giants, and is null for moons. A body that would be a gas giant, but
// can't be one, becomes a body with life.
static void choose_planet_type(PLT_planet& body, int* gas_giants, const Least_draws& least) {
    const int draw = mt_random() % 100;
    if (draw >= least.gas_giant && gas_giants && *gas_giants < MAX_GAS_GIANTS) {
        body.type = uint8_t(mt_random() % 3);  // the types 0 to 2 are gas giants
        body.gas_giant_no = (*gas_giants)++;
    } else if (draw >= least.life) {
        body.type = PL_LIFE;
    } else if (draw >= least.desert) {
        body.type = uint8_t(PL_RED_DESERT + draw % 2);
    } else {
        body.type = uint8_t(PL_RED_ROCK + draw % 3);
    }
}

// ---- orbits

// `inner` is the next planet inwards, or the sun. Before the call, `body.orbit_radius` must be the radius of
// the orbit of `inner`.
static void set_planet_orbit(PLT_planet& body, const PLT_planet& inner) {
    // Distances between the orbits of two planets. The first three planets use NEAR_STEP, or GIANT_STEP if
    // one of the two planets is a gas giant. All others use FAR_STEP.
    constexpr float NEAR_STEP = 56'000'000, GIANT_STEP = 107'374'096, FAR_STEP = 137'374'096;
    constexpr float GAP_AROUND_SUN = 73'380'000;
    if (body.body_id == 1) body.orbit_radius = GAP_AROUND_SUN;  // NEAR_STEP or GIANT_STEP is added below
    // The periods follow no law of physics, but the orbits look right.
    if (body.body_id <= 3) {
        const bool giant = pl_is_gas_giant(body.type) || pl_is_gas_giant(inner.type);
        body.orbit_radius += giant ? GIANT_STEP : NEAR_STEP;
        body.orbit_period = uint32_t((double(body.orbit_radius) - 72'000'000) / 6.03f);
    } else {
        body.orbit_radius += FAR_STEP;
        body.orbit_period = uint32_t(body.orbit_radius);
    }
    body.orbit_period += draw_32_bits() % body.orbit_period / 2;  // up to 50 % longer
}

// A gas giant has up to three moons, one outside the other, and all outside its ring. A solid planet has only
// one moon.
static void set_moon_orbit(PLT_planet& moon, const PLT_planet& parent) {
    // Distances, in radii of the planet
    constexpr int FIRST_ORBIT = 4;  // first moon of a gas giant without a ring
    constexpr float STEP = 2.2f;    // from the orbit of one moon to that of the next
    constexpr double SOLID_PLANET_ORBIT = 8.5;
    constexpr float RING_MARGIN = 1.1f;  // the moons' orbits lie outside 1.1 times the ring's outer radius
    const double planet_radius = parent.radius;
    if (pl_is_gas_giant(parent.type)) {
        moon.orbit_radius =
            parent.ring ? float(parent.ring_outer * double(RING_MARGIN) + planet_radius * STEP * moon.moon_no)
                        : float(planet_radius * FIRST_ORBIT + planet_radius * STEP * (moon.moon_no - 1));
        moon.orbit_period = uint32_t(double(moon.orbit_radius) / 2.3f);
        moon.orbit_period += draw_32_bits() % moon.orbit_period / 2;
    } else {
        moon.orbit_radius = float(planet_radius * SOLID_PLANET_ORBIT);
        moon.orbit_period = uint32_t(double(moon.orbit_radius) / 4.3f);
        moon.orbit_period += draw_32_bits() % moon.orbit_period * 4;  // up to five times as long
    }
}

void sl_det_planet_orbit(PLT_planet& body, const PLT_planet* inner, const PLT_planet* parent, uint32_t time) {
    if (parent)
        set_moon_orbit(body, *parent);
    else
        set_planet_orbit(body, *inner);
    // The angle is time / period * MT_TURN, and MT_TURN is 3'600 * 100. Time and period are divided by
    // 10,000, so that the product fits into 32 bits.
    const uint32_t period = body.orbit_period, part = 10'000;
    body.orbit_angle = period < part ? 0 : time % period / part * 3'600 / (period / part) * 100 % MT_TURN;
}

// ---- planets and moons

constexpr MTT_vector* PLACED_LATER = nullptr;  // place_body sets the position

static void set_identity(PLT_planet* bodies, int i, int parent, int parent_type, float parent_radius,
                         int moon_no) {
    PLT_planet& body = bodies[i];
    body.body_id = i;
    body.parent = parent;
    body.parent_type = parent_type;
    body.parent_radius = parent_radius;
    body.moon_no = moon_no;
    body.moon_count = 0;
}

static void create_planets(PLT_planet* bodies, int first_moon, uint32_t time) {
    int gas_giants = 0;
    for (int i = 1; i < first_moon; ++i) {
        PLT_planet& planet = bodies[i];
        seed_random_for_body(bodies, i);
        constexpr int SUN = 0, NO_MOON = 0;
        set_identity(bodies, i, SUN, SL_PARENT_SUN_TYPE, SL_SUN_RADIUS, NO_MOON);
        choose_planet_type(planet, &gas_giants, i == 1 ? FIRST_PLANET : i <= 3 ? INNER_PLANET : OUTER_PLANET);
        // sl_det_planet_orbit adds the distance between the two orbits.
        planet.orbit_radius = bodies[i - 1].orbit_radius;
        sl_det_planet_orbit(planet, &bodies[i - 1], nullptr, time);
        pl_generate_details(planet, PLACED_LATER);
    }
}

static void create_moon(PLT_planet* bodies, int i, const PLT_planet& planet, int moon_no, uint32_t time) {
    PLT_planet& moon = bodies[i];
    set_identity(bodies, i, planet.body_id, planet.type, planet.radius, moon_no);
    if (pl_is_gas_giant(planet.type))
        choose_planet_type(moon, nullptr, GIANTS_MOON);
    else
        moon.type = uint8_t(PL_RED_ROCK + mt_random() % 3);  // there are three types of rock
    sl_det_planet_orbit(moon, nullptr, &planet, time);
    pl_generate_details(moon, PLACED_LATER);
}

// Returns the number of bodies in the system.
static int create_moons(PLT_planet* bodies, int first_moon, uint32_t time) {
    constexpr float LEAST_RADIUS_WITH_MOON = 145'000;
    int count = first_moon;
    for (int i = 1; i < first_moon; ++i) {
        PLT_planet& planet = bodies[i];
        seed_random_for_body(bodies, i);
        // Call mt_random even if the planet is no gas giant, because each call changes all later random
        // numbers.
        const int giants_moons = mt_random() % 4;
        const bool giant = pl_is_gas_giant(planet.type);
        planet.moon_count = giant ? giants_moons : planet.radius > LEAST_RADIUS_WITH_MOON ? 1 : 0;
        for (int moon_no = 1; moon_no <= planet.moon_count; ++moon_no)
            create_moon(bodies, count++, planet, moon_no, time);
    }
    return count;
}

// Bodies with moons turn about once a day, all others much more slowly.
static void set_rotations(PLT_planet* bodies, int count, uint32_t time) {
    constexpr uint32_t HOUR = 3'600, EARTH_DAY = 24 * HOUR;
    for (int i = 1; i < count; ++i) {
        PLT_planet& body = bodies[i];
        if (body.moon_count) {
            body.day_length = 30 * HOUR - draw_32_bits() % (10 * HOUR);
            body.day_length -= draw_32_bits() % (uint32_t(body.moon_count) * HOUR);
        } else {
            body.day_length = 10 * EARTH_DAY + draw_32_bits() % (30 * EARTH_DAY);
        }
        body.spin_angle = uint32_t(uint64_t(time % body.day_length) * MT_TURN / body.day_length);
    }
}

static void generate_body(PLT_planet& body, const MTT_vector& position, bool preview) {
    if (preview)
        pl_generate_details(body, &position);
    else
        pl_generate_planet(body, &position);
}

// `count` is only for the progress bar, which is full when `i` reaches `count`.
static void place_body(PLT_planet* bodies, int i, int count, bool preview) {
    PLT_planet& body = bodies[i];
    if (!preview) {
        char text[100];
        snprintf(text, sizeof text, ln_text("CREATING : Planet %d"), i);
        wn_draw_status(text, i * 100 / count, WN_STATUS_BOTTOM);
    }
    // All orbits are circles in the plane y = 0. A moon's orbit has its planet in the middle.
    MTT_vector position = {float(double(body.orbit_radius) * in_sin_table[body.orbit_angle]), 0,
                           float(double(body.orbit_radius) * in_cos_table[body.orbit_angle])};
    if (body.parent) position = position + bodies[body.parent].position;
    generate_body(body, position, preview);
}

// ---- the sun

// Each type of sun has its own texture, and spectral classes with nearly the same colour share a type.
static uint8_t det_sun_type(char letter) {
    switch (letter) {
        case 'A': return 20;
        case 'C':
        case 'M':
        case 'N':
        case 'm': return 22;
        case 'K':
        case 'R':
        case 'k': return 23;
        case 'F': return 24;
        case 'B': return 25;
        case 'O': return 26;
        default: return 21;
    }
}

void sl_det_sun_type(SLT_sun& sun, const GLT_galaxy_db& star, const MTT_vector* position) {
    const char letter = char(star.spectra[0].letter);
    sun.sun_type = det_sun_type(letter);
    sun.colour = gldb_det_star_colour(letter);
    if (position) sun.position = *position;
}

// ---- the whole system

// The random generator starts with the star's Hipparcos number.
static void clear_planets(int star, PLT_planet* bodies) {
    const int hip = gl_galaxy_db[star].hip, race = sl_det_system_race(star);
    for (int i = 0; i < SL_MAX_BODIES; ++i) {
        if (bodies[i].body_id != -1) pl_clear_planet(bodies[i]);  // unused records are empty
        bodies[i].star_index = star;
        bodies[i].hip_id = hip;
        bodies[i].system_race = race;
    }
    mt_seed_random(hip);
}

static void create_random_system(int star, PLT_planet* bodies, int& first_moon, int& count, uint32_t time) {
    clear_planets(star, bodies);  // a system file with a fault may have filled some records
    // clear_planets restarts the random numbers of this star. Skip the first number: sl_generate_solar_system
    // has already used it for the positions on the orbits.
    draw_32_bits();
    // The sun and the planets come before the first moon: 4 to 10 bodies.
    const auto draw_first_moon = [] { return mt_random() % 7 + 4; };
    first_moon = draw_first_moon();
    if (first_moon < 5) first_moon = draw_first_moon();  // makes small systems rarer
    create_planets(bodies, first_moon, time);
    count = create_moons(bodies, first_moon, time);
    nm_create_planet_names(bodies, count);
}

void sl_generate_solar_system(int star, PLT_planet* bodies, SLT_sun& sun, int& first_moon, int& count,
                              uint32_t time, bool preview) {
    // Tell the system editor that the current system, or the system on the galactic map (gl_planets), is new.
    if (!preview || bodies == gl_planets) gled_note_new_system(preview);
    clear_planets(star, bodies);
    time += draw_32_bits();  // so that the bodies of different systems don't all stand at the same angles
    if (!gledld_load_system(star, bodies, first_moon, count, time))
        create_random_system(star, bodies, first_moon, count, time);
    if (!preview) {
        sl_system_race = bodies[0].system_race;
        sl_nebula_temp = bodies[0].nebula_temp;
        sl_system_levels.home_distance =
            sl_system_race == SL_ALIEN ? sl_det_alien_distance(star) : sl_det_sol_distance(star);
    }

    set_rotations(bodies, count, time);
    nm_create_planet_city_names(bodies, count);
    for (int i = 1; i < count; ++i)  // planets first: a moon's position depends on its planet's
        place_body(bodies, i, i < first_moon ? first_moon : count, preview);

    const MTT_vector centre = {0, 0, 0};
    sl_det_sun_type(sun, gl_galaxy_db[star], &centre);
    bodies[0].body_id = 0;
    bodies[0].type = sun.sun_type;
    generate_body(bodies[0], centre, preview);
    if (!preview) nb_generate_nebulae();
    // Start-up has only loaded this setting of the player. Here it comes into force.
    for (uint8_t& channel : rn_ambient_colour) channel = uint8_t(op_user_options.ambient_level);
    ec_det_system_economy(bodies, count);

    for (int i = 1; i < count; ++i) {  // the sun's record holds the totals of the system
        bodies[0].city_count += bodies[i].city_count;
        bodies[0].population += bodies[i].population;
    }
    if (preview) return;
    plrg_copy_ring_text();  // sends the texture of all rings to the graphics device
    plat_create_atmos_text(star);
    sdbd_create_sys_build(gl_galaxy_db[star].hip);  // types of buildings
    hwst_generate_sys_station(bodies, count);
}
