#include "structures/cities/render_city.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/mission_events.h"
#include "device/picture/bmp_list.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "render/projection.h"
#include "render/render.h"
#include "shipgen/ship_records.h"
#include "structures/buildings/building_parts.h"
#include "structures/buildings/render_building.h"
#include "structures/cities/city_local.h"
#include "surface/fractal_query.h"

// The buildings of one settlement that are in view, from near to far.
static RNBDT_building* visible;
static int visible_count;

// ---- what is in view

// Returns the size of one world unit on the screen at this position, in pixels. Returns 0 if a sphere with
// this radius around the position is out of view.
static float det_unit_pixels(const MTT_vector& position, float radius) {
    MTT_vector view = position - sc_camera_pos;
    mt_unrotate_point(view, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    return scpj_is_in_view(view, radius) ? rn_view.focal_length / std::max(view.z, 1.0f) : 0;
}

// A direction points away from the camera if the cosine of its angle to the viewing direction is greater than
// this. Settlements whose upward direction points away lie on the far side of the planet.
static constexpr float TURNED_AWAY = 0.2f;
static constexpr float LARGE = 80;  // pixels; larger settlements and buildings are always drawn

// Sizes are in pixels on the screen.
static void frbd_cull_cities() {
    for (int i = 0; i < frbd_city_db.count(); ++i) {
        FRBDT_city& city = frbd_city_db.cities[i];
        const MTT_vector away = city.base.world_position - sc_camera_pos;
        city.camera_distance = mt_vector_length(away);
        const float radius = 1.5f * city.base.radius,  // with a margin
            size = radius * det_unit_pixels(city.base.world_position, radius);
        city.visible = false;
        if (size <= 20) continue;  // too small to see
        // Small settlements aren't drawn if they lie on the far side of the planet.
        city.visible = size > LARGE || mt_dot_product(city.up, away) < TURNED_AWAY * city.camera_distance;
        const float detail = size * city.detail_scale;
        city.detail_level = detail < 40 ? 3 : detail < 130 ? 2 : detail < 250 ? 1 : 0;
    }
}

void frbd_cull_city_bases() {
    for (int i = 0; i < frbd_city_db.city_count && !frbd_city_db.alien; ++i) {
        FRBDT_city& city = frbd_city_db.cities[i];
        const SDT_component& base = city.landing_base;
        city.landing_base_size = base.radius * det_unit_pixels(base.world_position, base.radius);
        city.landing_base_visible = city.landing_base_size > 9;  // pixels; a smaller one can't be seen
    }
}

static bool faces_away(const FRBDT_building& b) {
    if (b.facing == FRBD_FACES_ALL) return false;
    MTT_vector front = {b.facing == FRBD_FACES_CORNER ? 1.0f : 0.0f, 1, 0};
    mt_rotate_point(front, b.x_angle, b.y_angle, b.z_angle);
    mt_unrotate_point(front, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    return front.z > TURNED_AWAY;
}

static void frbd_cull_city_build(const FRBDT_city& city, bool town) {
    UT_PERF("frbd_cull_city_build");
    visible_count = 0;
    // frbd_act_buildings is empty until all settlements are laid out.
    const int end = std::min(city.first_building + city.building_count, frbd_act_building_count);
    for (int i = city.first_building; i < end; ++i) {
        const FRBDT_building& b = frbd_act_buildings[i];
        const SDBDT_building& type = sdbd_build_db[b.type];
        const float unit_pixels = det_unit_pixels(b.position, type.whole.radius);
        const float size = type.whole.radius * unit_pixels;
        constexpr float SMALLEST = 2;  // pixels
        // In cities, leave out small buildings whose front is turned away: other buildings hide the rest.
        if (size > SMALLEST && (town || size > LARGE || !faces_away(b)))
            visible[visible_count++] = {&type, b.position, b.x_angle, b.y_angle, b.z_angle, unit_pixels};
    }
    // The nearest building has the largest `pixels`. If two are equally near, their types and positions
    // decide, so that the order is always the same.
    std::sort(visible, visible + visible_count, [](const RNBDT_building& a, const RNBDT_building& b) {
        return std::tie(b.pixels, a.type, a.position.x, a.position.y, a.position.z) <
               std::tie(a.pixels, b.type, b.position.x, b.position.y, b.position.z);
    });
    // From far away, the nearest buildings are enough.
    if (city.detail_level >= 2) visible_count = std::min(visible_count, city.detail_level == 2 ? 800 : 500);
}

// ---- what moves

static void frbd_rotate_build_parts() {
    for (int type = 0; type < SDBD_TYPES; ++type) {
        SDBDT_building& building = sdbd_build_db[type];
        for (int i = 0; i < building.rotating_count; ++i) {
            int32_t& angle = building.part[building.rotating_part[i]].z_angle;
            angle += i % 2 ? -1'000 : 1'000;
            angle = angle >= MT_TURN ? 0 : angle < 0 ? MT_TURN - 1 : angle;
        }
    }
}

static void move_train(FRBDT_train& train) {
    constexpr int STOP = 200;  // ticks at each end of the track
    if (train.counter < train.run_ticks) {
        train.travelled += train.backwards ? -1 : 1;
    } else if (train.counter >= train.run_ticks + STOP) {
        train.counter = 0;
        train.backwards = !train.backwards;
    }
    ++train.counter;
}

static void frbd_render_trains(const FRBDT_city& city, bool moving) {
    if (city.detail_level != 0) return;  // trains far away stand still, and aren't drawn
    UT_PERF("frbd_render_trains");
    for (int i = city.first_train; i < city.end_train; ++i) {
        FRBDT_train& train = frbd_trains[i];
        if (moving) move_train(train);
        const MTT_vector position = frbd_det_train_position(train);
        constexpr float SMALLEST = 2;  // pixels
        if (det_unit_pixels(position, sdbd_train_model.size) * sdbd_train_model.size > SMALLEST)
            rnbd_add_train(position, train.x_angle, train.y_angle, train.z_angle);
    }
    rnbd_render_trains();
}

// ---- landing bases and domes

// The windows glow unless the sun stands high above the settlement.
static void set_lights(const FRBDT_city& city) {
    constexpr float FULL_DAYLIGHT = 0.95f;
    rn_lights_on = fr_det_night_factor(city.base.world_position) < FULL_DAYLIGHT;
}

static void render(const SDT_component& component, uint16_t model, RNT_mode mode, float scale = 1) {
    rn_render_poly({.position = component.world_position,
                    .scale = scale,
                    .x_angle = component.x_angle,
                    .y_angle = component.y_angle,
                    .z_angle = component.z_angle,
                    .model = model,
                    .mode = mode});
}

// A landing base consists of a column, the painted surfaces of its pads, and glass roofs with their frames.
void frbd_render_city_bases() {
    constexpr float FRAMES_FROM = 200, GLASS_FROM = 80;  // radius of a landing base on the screen, in pixels
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    for (int i = 0; i < frbd_city_db.city_count; ++i) {
        const FRBDT_city& city = frbd_city_db.cities[i];
        if (!city.landing_base_visible) continue;
        rn_set_plain_material();
        set_lights(city);
        render(city.landing_base, city.landing_base.mesh, RN_SELF_LIT);
        render(city.landing_base, sdbd_part_models[SDBD_LPAD1_TOP][0], RN_SELF_LIT);
        rn_lights_on = 0;  // frames and glass don't glow at night
        if (city.landing_base_size > FRAMES_FROM)
            render(city.landing_base, sdbd_part_models[SDBD_LPAD1_MESH][0], RN_TWO_SIDED);
        if (city.landing_base_size <= GLASS_FROM) continue;
        // Half transparent white glass
        d3d_set_material({.diffuse = {1, 1, 1, 0.5f},
                          .ambient = {1, 1, 1, 1},
                          .specular = {1, 1, 1, 1},
                          .emissive = {},
                          .power = 50});
        d3d_set_render_state(D3D_DEPTH_WRITE, 0);
        render(city.landing_base, sdbd_part_models[SDBD_LPAD1_GLASS][0], RN_ALPHA_TWO_SIDED);
        d3d_set_render_state(D3D_DEPTH_WRITE, 1);
    }
}

// All frames come first, because what lies behind glass must be drawn before the glass.
static void frbd_render_city_objects() {
    if (!frbd_city_db.domes) return;
    const RNT_restore_states at_end;
    const std::span cities(frbd_city_db.cities, size_t(frbd_city_db.city_count));
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    rn_set_plain_material();
    for (const FRBDT_city& city : cities)
        if (city.visible) render(city.dome_frame, city.dome_frame.mesh, RN_OPAQUE, city.dome_scale);
    // Half transparent, greenish glass
    d3d_set_material({.diffuse = {0, 1, 0.8f, 0.5f},
                      .ambient = {1, 1, 1, 1},
                      .specular = {0, 1, 0.8f, 1},
                      .emissive = {},
                      .power = 50});
    d3d_set_render_state(D3D_DEPTH_WRITE, 0);
    for (const FRBDT_city& city : cities)
        if (city.visible) render(city.dome, city.dome.mesh, RN_ALPHA, city.dome_scale);
}

// ---- ponds: there is a model for them, but no settlement has any ponds yet

static uint16_t water_row = INT_NO_MODEL;  // row of the ponds' model in the Poly Table

void frbd_reset_city_water() {
    INT_d3d_poly_def* water = sp_find_model(water_row);
    if (!water) return;
    // A model without vertices counts as free, and would be given to another object.
    water->vertex_count = 1;
    water->index_count = 0;
    ut_copy_text(water->name, sizeof water->name, "CITY WATER");
}

// All ponds are a single model, whose vertices are relative to the planet's centre.
static void frbd_render_city_water() {
    const INT_d3d_poly_def* water = sp_find_model(water_row);
    if (!water || !water->index_count) return;
    const RNT_restore_states at_end;
    rn_set_plain_material();
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_SOURCE_COLOUR);
    const RNT_poly_object& body = *pl_planets[frbd_city_db.planet].object;
    rn_render_poly({.position = body.position,
                    .x_angle = body.x_angle,
                    .y_angle = body.y_angle,
                    .z_angle = body.z_angle,
                    .model = water_row});
}

void frbd_init() {
    visible = in_malloc_array<RNBDT_building>(FRBD_MAX_BUILDINGS, "Visible Building");
    rnbd_init();
    water_row = sp_find_free_poly_def_table();
    if (water_row == INT_NO_MODEL) UT_FATAL("Unable to Find free Poly Def ID");
    INT_poly_table& row = in_poly_table[water_row];
    constexpr uint32_t POND_VERTICES = 500;  // room for all ponds together
    const bool none_free = sp_find_free_poly_def(POND_VERTICES, row.poly_def, row.size_class);
    if (none_free) UT_FATAL("Unable to Find free Poly Def");
    row.poly_def->texture = BM_FOAM_SLOT;
    frbd_reset_city_water();
}

// ---- everything together

void frbd_render_cities(bool inside_atmosphere) {
    UT_PERF("frbd_render_cities");
    if (frbd_city_db.planet < 0) return;
    const bool main_view = !rn_view.in_window, moving = main_view && !ct_paused && !op_options_active;
    frbd_cull_cities();
    frbd_cull_city_bases();
    if (moving) frbd_rotate_build_parts();
    for (int i = 0; i < frbd_city_db.count(); ++i) {
        const FRBDT_city& city = frbd_city_db.cities[i];
        if (main_view && city.camera_distance < MI_CITY_VISITED)
            mi_city_visited(sl_cur_star_id, frbd_city_db.planet, i);
        if (!city.visible) continue;
        const bool town = i >= frbd_city_db.city_count;
        frbd_cull_city_build(city, town);
        set_lights(city);
        frbd_render_trains(city, moving);
        rnbd_render_buildings({visible, size_t(visible_count)}, city.detail_level);
        rn_lights_on = 0;  // set_lights may have switched it on
    }
    if (inside_atmosphere) frbd_render_city_water();
    frbd_render_city_bases();
    frbd_render_city_objects();
    rn_set_plain_material();  // drawing glass has changed the material
}
