// city.cpp: while a surface is being loaded, lays out its settlements one by one, several in a frame if they
// are small.
#include "structures/cities/city.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/memory.h"
#include "base/utility.h"
#include "render/poly_object.h"
#include "structures/buildings/building_parts.h"
#include "structures/cities/city_local.h"

FRBDT_city_db frbd_city_db;
FRBDT_building* frbd_act_buildings;
int frbd_act_building_count;
FRBDT_train* frbd_trains;
int frbd_train_count;

// Buildings are collected here. They are copied to frbd_act_buildings when all settlements are laid out.
static FRBDT_building* buildings;
static int building_count;
static int next_settlement;

void frbd_create_pools() {
    buildings = in_malloc_array<FRBDT_building>(FRBD_MAX_BUILDINGS, "Fractal Building");
    frbd_act_buildings = in_malloc_array<FRBDT_building>(FRBD_MAX_BUILDINGS, "Active Fractal Building");
    frbd_trains = in_malloc_array<FRBDT_train>(FRBD_MAX_TRAINS, "Trains");
}

void frbd_forget_cities() {
    // All human cities share the models of the first city.
    if (frbd_city_db.city_count && !frbd_city_db.alien) {
        FRBDT_city& first = frbd_city_db.cities[0];
        for (SDT_component* comp : {&first.base, &first.dome, &first.dome_frame})
            sp_release_model(comp->mesh);
    }
    frbd_city_db = {};
    building_count = frbd_act_building_count = frbd_train_count = next_settlement = 0;
}

void frbd_reposition(const MTT_vector& offset) {
    const auto shift = [&offset](MTT_vector& position) { position = position + offset; };
    for (int i = 0; i < frbd_city_db.count(); ++i) {
        FRBDT_city& city = frbd_city_db.cities[i];
        for (SDT_component* comp : {&city.base, &city.landing_base, &city.dome, &city.dome_frame})
            shift(comp->world_position);
        for (FRBDT_landing_pad& pad : city.pads) {
            shift(pad.position);
            shift(pad.obstacle);
        }
    }
    // The origin may move while settlements are still being laid out, so move both lists.
    for (int i = 0; i < building_count; ++i) shift(buildings[i].position);
    for (int i = 0; i < frbd_act_building_count; ++i) shift(frbd_act_buildings[i].position);
    for (int i = 0; i < frbd_train_count; ++i) shift(frbd_trains[i].start);
}

// ---- positions on the grid

// The result is relative to the centre of the settlement, and its z axis points down.
static MTT_vector det_cell(const FRBDT_city_layout& layout, int row, int column, float height) {
    const int half = layout.size / 2;
    return {float(column - half) * FRBD_CELL, float(row - half) * FRBD_CELL, -height};
}

MTT_vector frbd_det_grid_point(const FRBDT_city_layout& layout, int row, int column) {
    MTT_vector point = det_cell(layout, row, column, FRBD_GRID_HEIGHT + FRBD_HUMAN_LIFT);
    mt_rotate_point(point, layout.x_angle, layout.y_angle, 0);
    return layout.centre + point;
}

bool frbd_is_ground(const FRBDT_city_layout& layout, int row, int column) {
    const MTT_vector cell = det_cell(layout, row, column, FRBD_GRID_HEIGHT);
    constexpr double HALF_DIAGONAL = 1.4 * sdbd_unit_width;
    // The height of the cell makes the ground a little smaller. Don't correct this: players know these
    // cities.
    return sqrt(mt_dot_product(cell, cell)) + HALF_DIAGONAL < layout.city.radius;
}

MTT_vector frbd_det_arm(float length, int32_t heading, int32_t x_angle, int32_t y_angle) {
    MTT_vector arm = {0, -length, 0};
    mt_rotate_point(arm, x_angle, y_angle, heading);
    return arm;
}

// ---- buildings

void frbd_add_building(const FRBDT_city_layout& layout, FRBDT_building building) {
    if (building_count == FRBD_MAX_BUILDINGS) return;
    const double reach =
        mt_det_distance(layout.centre, building.position) + sdbd_build_db[building.type].whole.radius;
    layout.city.reach = std::max(layout.city.reach, float(reach));
    ++layout.city.building_count;
    building.position = building.position + layout.origin;
    buildings[building_count++] = building;
}

void frbd_add_building(const FRBDT_city_layout& layout, const MTT_vector& point, int32_t heading, int type,
                       uint8_t facing) {
    frbd_add_building(layout, {point, layout.x_angle, layout.y_angle, heading, SDBDT_type(type), facing});
}

// A dome is an ellipsoid, whose lower half is hidden in the ground. Returns how large it must be to reach a
// point at this distance from its axis and at this height, as a multiple of its present size.
static float det_scale_to_reach(const FRBDT_city& city, double from_axis, double height) {
    return float(hypot(from_axis / city.dome_radius, height / city.dome_height));
}

// Returns how large the dome must be to hold this building, as such a multiple.
static float det_scale_to_hold(const FRBDT_city& city, const FRBDT_building& b) {
    // The foot of the building, measured from the dome's centre along the dome's axes. z points down.
    MTT_vector foot = b.position - city.dome.world_position;
    mt_unrotate_point(foot, city.dome.x_angle, city.dome.y_angle, city.dome.z_angle);
    const double from_axis = hypot(double(foot.x), double(foot.y));
    const double height = -sdbd_build_db[b.type].whole.bounds.low.z;
    // The dome must reach the tip of the building, and the upper edge of its outer walls. The walls of a
    // tower's pointed top are only half as high as its tip.
    const bool pointed = b.type >= SDBD_SQUARE_TOP && b.type <= SDBD_BUTTRESSED_TOP;
    const double wall_height = pointed ? height / 2 : height;
    return std::max(det_scale_to_reach(city, from_axis + sdbd_unit_width, wall_height - foot.z),
                    det_scale_to_reach(city, from_axis, height - foot.z));
}

static void grow_dome(FRBDT_city& city) {
    float needed = 0;
    for (int i = 0; i < city.building_count; ++i)
        needed = std::max(needed, det_scale_to_hold(city, buildings[city.first_building + i]));
    // The dome consists of flat panes. The middle of a pane lies only at this share of the dome's radius, so
    // the dome must be a little larger than its buildings need.
    constexpr float PANE_MIDDLE = 0.93f;
    city.dome_scale = std::clamp(needed / PANE_MIDDLE, 1.0f, FRBD_DOME_GROWTH);
    for (float* length : {&city.dome_radius, &city.dome_height, &city.dome.radius, &city.dome_frame.radius})
        *length *= city.dome_scale;
}

static void lay_out(FRBDT_city& city, bool town) {
    const PLT_planet& planet = pl_planets[frbd_city_db.planet];
    const RNT_poly_object& body = *planet.object;
    MTT_vector centre = city.site_centroid;
    mt_rotate_point(centre, body.x_angle, body.y_angle, body.z_angle);
    // The height of a storey, or of one piece of a spire. In names, spires are called elevators.
    const float level_height = frbd_city_db.alien ? sdbd_elevator_height : sdbd_unit_height;
    const FRBDT_city_layout layout = {
        .city = city,
        .origin = body.position,
        .centre = centre,
        .level_step = mt_add_vector({0, 0, 0}, city.up, level_height),
        .x_angle = city.base.x_angle,
        .y_angle = city.base.y_angle,
        // Cells for the whole diameter, and ten more as a margin
        .size = int(std::min(2.0 * city.radius / FRBD_CELL + 10, double(FRBD_MAX_GRID))),
    };
    // The seed depends only on the planet and the site, so a settlement always looks the same.
    mt_seed_random(planet.body_id * SL_BODY_SEED_STEP + planet.hip_id + city.site_face);
    city.first_building = building_count;
    city.first_train = frbd_train_count;
    (frbd_city_db.alien ? frbda1_layout_city : frbdhm_layout_city)(layout, town);
    city.end_train = frbd_train_count;
    if (frbd_city_db.domes && !town) grow_dome(city);
}

bool frbd_create_city() {
    constexpr int ENOUGH = 500;  // buildings in one frame
    FRBDT_city_db& db = frbd_city_db;
    UT_TRACE("TICK %u NUMBER %d  %d", main_frame_ms, next_settlement, building_count);
    for (const int target = building_count + ENOUGH;
         building_count < target && next_settlement < db.count();) {
        lay_out(db.cities[next_settlement], next_settlement >= db.city_count);
        ++next_settlement;
        if (building_count < FRBD_MAX_BUILDINGS) continue;
        UT_ERROR("Building overflow %d", building_count);
        next_settlement = db.count();  // the remaining settlements stay empty
    }
    if (next_settlement < db.count()) return false;
    std::copy_n(buildings, building_count, frbd_act_buildings);
    frbd_act_building_count = building_count;
    return true;
}
