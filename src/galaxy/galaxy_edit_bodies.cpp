// galaxy_edit_bodies.cpp: adds, deletes and changes the bodies of the system in gl_planets, for the editor.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/memory.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/galaxy_edit_local.h"
#include "planets/atmosphere.h"
#include "planets/planet.h"

constexpr float LEAST_LARGE = 36'000;  // a body with a smaller radius can't have moons or settlements

// When the player adds or deletes a body in the editor, other bodies of the editor's system get new numbers.
// In the system that the player flies through (pl_planets) all bodies keep their old numbers.
static bool edit_renumbered;  // whether the editor's system (gl_planets) has new body numbers
static bool file_renumbered;  // whether the saved file of this system has new body numbers

void gled_note_new_system(bool preview) {
    (preview ? edit_renumbered : file_renumbered) = false;
}

void gled_note_saved_system() {
    if (edit_renumbered && gl_planets[0].hip_id == sl_cur_hip_id) file_renumbered = true;
}

// ---- the editor's system and the galactic map's system

static struct {
    PLT_planet* planets;
    int planet_count, first_moon;
    SLT_sun sun;
    bool renumbered;
} hidden_system;
static GLEDT_system shown_system = GLED_MAP_SYSTEM;

void gled_init() {
    hidden_system.planets = in_malloc_array<PLT_planet>(SL_MAX_BODIES, "GL Edited Planets");
}

void gled_show_system(GLEDT_system system) {
    if (system == shown_system) return;
    shown_system = system;
    std::swap(gl_planets, hidden_system.planets);
    std::swap(gl_planet_count, hidden_system.planet_count);
    std::swap(gl_first_moon, hidden_system.first_moon);
    std::swap(gl_preview_sun, hidden_system.sun);
    std::swap(edit_renumbered, hidden_system.renumbered);
}

// ---- adding and deleting bodies

int gled_count_gas_giants() {
    return int(std::count_if(gl_planets, gl_planets + gl_planet_count,
                             [](const PLT_planet& body) { return pl_is_gas_giant(body.type); }));
}

bool gled_can_add_moon(const PLT_planet& body) {
    return body.body_id > 0 && !body.parent && body.radius >= LEAST_LARGE &&
           body.moon_count < gled_most_moons(body);
}

// The moons also get new numbers, and the type and radius of their planet.
static void gled_recount_moons() {
    for (int i = 0; i < gl_planet_count; ++i) {  // planets come before their moons
        PLT_planet& body = gl_planets[i];
        body.moon_count = body.moon_no = 0;
        if (!body.parent) continue;
        PLT_planet& parent = gl_planets[body.parent];
        body.moon_no = ++parent.moon_count;
        body.parent_type = parent.type;
        body.parent_radius = parent.radius;
    }
}

// The bodies with the old numbers `first` and higher have moved by `step` records.
static void renumber(int first, int step) {
    int gas_giants = 0;
    for (int i = 1; i < gl_planet_count; ++i) {
        PLT_planet& body = gl_planets[i];
        body.body_id = i;
        if (body.parent >= first) body.parent += step;
        body.gas_giant_no = pl_is_gas_giant(body.type) ? gas_giants++ : 0;  // other bodies don't use it
    }
    gled_recount_moons();
    edit_renumbered = true;
}

static void make_small_rock(PLT_planet& body) {
    constexpr int LEAST_RADIUS = 20'000, RADIUS_RANGE = 5'800;
    body.radius = float(LEAST_RADIUS + mt_random() % RADIUS_RANGE);
    body.city_count = body.base_count = body.volcano_count = 0;
    body.population = 0;
    body.terrain_height = float(PL_MOUNTAIN_HEIGHT * body.radius);
    if (body.parent) body.station_type = -1;  // a small rock that is a moon has no station
}

static void insert_body(int n, int type, int parent) {
    std::copy_backward(gl_planets + n, gl_planets + gl_planet_count, gl_planets + gl_planet_count + 1);
    ++gl_planet_count;
    if (!parent) ++gl_first_moon;  // in the list the moons come after all planets
    PLT_planet& body = gl_planets[n];
    const PLT_planet& sun = gl_planets[0];
    pl_clear_planet(body);
    body.type = uint8_t(type);
    body.star_index = sun.star_index;
    body.hip_id = sun.hip_id;
    body.system_race = sun.system_race;
    body.parent = parent;
    renumber(n, 1);
    // Only the new body gets an orbit here. The others get new orbits when the system is read from its file.
    constexpr uint32_t ANY_TIME = 0;  // the time only decides where the body stands on its orbit
    gled_prepare_body(gl_planets, n, ANY_TIME);
    body.name[0] = 0;  // the player can name the body later
    if (type == GLED_SMALL_ROCK) make_small_rock(body);
}

GLEDT_refusal gled_add_planet(int position, int type) {
    if (position == 0 || pl_is_sun(type)) return "Cannot add a Sun";
    if (type < 0 || type > PL_LAST_PLANET) return "Unrecognised Planet";
    const bool full = gl_first_moon > GLED_MAX_PLANETS ||
                      (pl_is_gas_giant(type) && gled_count_gas_giants() >= GLED_MAX_GAS_GIANTS);
    if (position < 0 || position > gl_first_moon || full) return "Out of Sequence Main Planet";
    insert_body(position, type, 0);
    return nullptr;
}

// The record comes after all moons of planets nearer to the sun, and after this planet's moons with lower
// numbers.
static int find_record_for_moon(int planet, int place) {
    int record = gl_first_moon;
    for (int i = gl_first_moon; i < gl_planet_count; ++i) {
        const PLT_planet& moon = gl_planets[i];
        if (moon.parent == planet && moon.moon_no >= place) break;
        if (moon.parent <= planet) record = i + 1;
    }
    return record;
}

GLEDT_refusal gled_add_moon(int planet, int place, int type) {
    if (planet == 0) return "Cannot add a Moon to the Sun";
    if (type < 0 || type > PL_LAST_PLANET) return "Unrecognised Planet";
    const bool is_planet = planet > 0 && planet < gl_first_moon;
    if (!is_planet || !gled_can_add_moon(gl_planets[planet]) || pl_is_gas_giant(type) || place < 1 ||
        place > gl_planets[planet].moon_count + 1)  // would leave a gap in the moons' numbers
        return "Out of Sequence Moon";
    insert_body(find_record_for_moon(planet, place), type, planet);
    return nullptr;
}

GLEDT_refusal gled_delete_body(int body) {
    if (body == 0) return "Cannot delete Sun";
    if (body < 0 || body >= gl_planet_count) return "Unrecognised Planet";
    if (gl_planets[body].moon_count) return "Planet's moons must be deleted first";
    std::copy(gl_planets + body + 1, gl_planets + gl_planet_count, gl_planets + body);
    pl_clear_planet(gl_planets[--gl_planet_count]);
    if (body < gl_first_moon) --gl_first_moon;
    renumber(body + 1, -1);
    return nullptr;
}

// ---- the details and rings of bodies

// All these values pass the checks of gledld_verify_system.
GLEDT_limits gled_det_limits(const PLT_planet& body) {
    // Least and greatest radius; greatest numbers of cities, towns and volcanoes
    if (pl_is_gas_giant(body.type)) return {725'000, 2'175'000, 0, 0, 0};
    // Bodies that are small already, and moons of solid planets, which must be small
    if (body.parent_radius < GLED_LEAST_GIANT || body.radius < LEAST_LARGE) return {20'000, 28'999, 0, 0, 0};
    if (pl_is_rock(body.type)) return {72'000, 188'999, 6, 3, 7};
    return {145'000, 202'999, 6, 3, 7};
}

// Moves the edges of the planet's ring into the limits of the editor. Rings of system files may begin nearer
// to the planet, so this is only called when the player has changed the radius of the planet or of the ring.
static void hold_ring(PLT_planet& body) {
    const float farthest = GLED_RING_TO * body.radius;
    body.ring_inner =
        std::clamp(body.ring_inner, GLED_RING_FROM * body.radius, farthest - GLED_LEAST_RING_WIDTH);
    body.ring_outer = std::clamp(body.ring_outer, body.ring_inner + GLED_LEAST_RING_WIDTH, farthest);
}

GLEDT_details gled_get_details(const PLT_planet& body) {
    GLEDT_details details = {
        "", body.radius, body.city_count, body.base_count, body.volcano_count, gled_has_station(body), {}};
    if (!gled_has_numbered_name(body)) ut_copy_text(details.name, sizeof details.name, body.name);
    for (int i = 0; i < PL_MAX_SETTLEMENTS; ++i)
        ut_copy_text(details.settlements[i], sizeof details.settlements[i], body.cities[i].name);
    return details;
}

static void set_radius(PLT_planet& body, float radius) {
    const GLEDT_limits limits = gled_det_limits(body);
    const float old_radius = floorf(body.radius);  // a star system's file holds only whole radii
    body.radius = std::clamp(floorf(radius), limits.least_radius, limits.greatest_radius);
    if (!pl_is_gas_giant(body.type)) body.terrain_height = float(PL_MOUNTAIN_HEIGHT * body.radius);
    if (body.radius != old_radius) hold_ring(body);
}

void gled_set_details(PLT_planet& body, const GLEDT_details& details) {
    set_radius(body, details.radius);
    body.city_count = details.cities;
    body.base_count = details.towns;  // "base" is another word for a town
    body.volcano_count = details.volcanoes;
    body.space_station = details.station;
    ut_copy_text(body.name, sizeof body.name, details.name);
    for (int i = 0; i < PL_MAX_SETTLEMENTS; ++i)
        ut_copy_text(body.cities[i].name, sizeof body.cities[i].name, details.settlements[i]);
    body.used_settlements = PL_MAX_SETTLEMENTS;  // any of the records may have a name now
    gled_recount_moons();  // also updates parent_radius, the planet's radius in the records of its moons
}

GLEDT_ring gled_get_ring(const PLT_planet& body) {
    GLEDT_ring ring = {.present = false,
                       .inner = 2 * body.radius,
                       .outer = 3 * body.radius,
                       .colours = {0xda5d26, 0xd9d9d9, 0x73593e}};
    if (body.ring) {
        ring.present = true;
        ring.inner = body.ring_inner;
        ring.outer = body.ring_outer;
    }
    const uint32_t* colours = body.ring_colour;  // all three are 0 if none have been chosen yet
    if (colours[0] || colours[1] || colours[2]) std::copy_n(colours, 3, ring.colours);
    return ring;
}

void gled_set_ring(PLT_planet& body, const GLEDT_ring& ring) {
    const GLEDT_ring before = gled_get_ring(body);
    body.ring = ring.present;
    body.ring_inner = ring.inner;
    body.ring_outer = ring.outer;
    if (ring.inner != before.inner || ring.outer != before.outer) hold_ring(body);
    std::copy_n(ring.colours, 3, body.ring_colour);
}

// ---- air

static uint32_t pack_colour(const float (&colour)[3]) {
    uint32_t packed = 0;
    for (float part : colour) packed = packed << 8 | (uint32_t(part * 255) & 0xff);
    return packed;
}

GLEDT_air gled_get_air(const PLT_planet& body) {
    const bool has_air = body.atmos_type != -1;
    if (!has_air)  // what the system file asks for
        return {.type = body.atmos_type_req == -1 ? -1 : body.atmos_type_req - GLED_FIRST_ATMOS_SLOT,
                .visibility = body.fog_density,
                .outer_sky = body.atmos_sky_colour,
                .inner_sky = body.sky_colour,
                .clouds = body.atmos_cloud_colour,
                .fog = body.fog_colour};
    const PLT_atmosphere& air = body.atmos;
    return {.type = body.atmos_type - GLED_FIRST_ATMOS_SLOT,
            .visibility = air.visibility,
            .outer_sky = pack_colour(air.shell_colour),
            .inner_sky = uint32_t(air.sky_colour[0] << 16 | air.sky_colour[1] << 8 | air.sky_colour[2]),
            .clouds = pack_colour(air.cloud_colour),
            .fog = air.fog_colour & 0xffffff};
}

// These fields otherwise hold the values from the system file. plat_det_atmos_colour computes from them how
// the air is drawn.
void gled_set_air(PLT_planet& body, const GLEDT_air& air) {
    // Type -1 leads to a slot that isn't valid. This has the same effect as the slot -1:
    // plat_det_atmos_colour chooses the type.
    body.atmos_type_req = GLED_FIRST_ATMOS_SLOT + air.type;
    body.fog_density = air.visibility;
    body.atmos_sky_colour = air.outer_sky;
    body.sky_colour = air.inner_sky;
    body.atmos_cloud_colour = air.clouds;
    body.fog_colour = air.fog;
    plat_det_atmos_colour(body);
}

PLT_planet* gled_find_present_body(int body) {
    if (gl_planets[0].hip_id != sl_cur_hip_id || edit_renumbered || file_renumbered) return nullptr;
    return body < pl_planet_count ? &pl_planets[body] : nullptr;
}

void gled_copy_atmosphere(int body) {
    if (PLT_planet* present = gled_find_present_body(body))
        gled_set_air(*present, gled_get_air(gl_planets[body]));
}
