#include "shipgen/sys_ship_engine_design.h"

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "mesh/design_library.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_part_design.h"

void sdshen_set_exhaust_meshes(SDSHT_ship_temp& temp) {
    for (int i = 0; i < 3; ++i) temp.flame_rows[i] = temp.ship.flame_rows[i] = sd_thrust_ids[2 * i];
}

// ---- engine models

namespace {
struct Engine_shape {
    int32_t profile;
    double top_length, bottom_length;  // shares of the length
};
}  // namespace
constexpr Engine_shape ENGINES[3] = {{0, 1, 1}, {1, 1.1, 0.95}, {2, 1.1, 1}},  // by style
    RETRO_ENGINES[3] = {{5, 1, 1}, {6, 1.2, 0.97}, {7, 1.2, 1}};

// Gives the row of the new model and its radius.
static int32_t create_mesh(const SDSHT_ship_temp& temp, const Engine_shape (&shapes)[3], float width,
                           float length, float& radius) {
    const Engine_shape& shape = shapes[temp.style == 1 || temp.style == 2 ? temp.style : 0];
    SDT_cyl_comp engine;
    engine.segments = 10;
    engine.texture = BM_ENGINE_SLOT;
    engine.type = shape.profile;
    engine.distortion = SD_WIDTH_LENGTH;
    engine.suppress_top = engine.suppress_bottom = 1;
    engine.wrap_texture = 0;
    sdshpt_set_rings(engine, width, width, width);
    engine.length = length;
    engine.top_length = float(length * shape.top_length);
    engine.bottom_length = float(length * shape.bottom_length);

    uint16_t row = INT_NO_MODEL;
    radius = 0;
    if (sd_create_distorted_cylinder(sd_part_poly_def, engine)) return row;
    radius = engine.radius;
    sdshpt_start_work_poly();
    sd_prepare_d3d_structure(row, sd_work_poly);
    sd_create_bounding_spheres(row, 1);
    return row;
}

void sdshen_create_engine_mesh(const SDSHT_ship_temp& temp, SDSHENT_engine& engine) {
    engine.mesh = create_mesh(temp, ENGINES, engine.width, engine.length, engine.radius);
}

void sdshen_create_retro_engine_mesh(const SDSHT_ship_temp& temp, SDSHENT_retro_engine& engine) {
    engine.mesh = create_mesh(temp, RETRO_ENGINES, engine.width, engine.length, engine.radius);
}

// ---- clusters

namespace {
struct Size {  // so many widths of a normal engine and of a large one
    double engines, boosters;
    double of(const SDSHT_ship_temp& temp) const {
        return engines * temp.engine.width + boosters * temp.booster.width;
    }
};
struct Engine_place {
    Size x, y;
};
struct Layout {
    int32_t number;
    int engine_count;
    Engine_place engines[6];
    int booster_count;
    Engine_place boosters[4];
    Size half_width, up_height, down_height;
};
}  // namespace

// clang-format off
constexpr Layout LAYOUTS[] = {
    {0, 5, {{{-1, 0}, {0, 0}}, {{1, 0}, {0, 0}}, {{0, 0}, {2, 0}}, {{-2, 0}, {2, 0}}, {{2, 0}, {2, 0}}},
        2, {{{-2, -1}, {0, 0}}, {{2, 1}, {0, 0}}},
     {2, 2}, {0, 1}, {1, 1}},
    {1, 6, {{{0, 0}, {0, -1}}, {{-2, 0}, {0, -1}}, {{2, 0}, {0, -1}},
            {{0, 0}, {0, 1}}, {{-2, 0}, {0, 1}}, {{2, 0}, {0, 1}}},
        2, {{{0, -1}, {0, 0}}, {{0, 1}, {0, 0}}},
     {0, 2}, {1, 1}, {1, 1}},
    {2, 4, {{{-1, 0}, {-1, 0}}, {{1, 0}, {-1, 0}}, {{0, -1}, {2.5, 0}}, {{0, 1}, {2.5, 0}}},
        3, {{{-2, -1}, {0, 0}}, {{2, 1}, {0, 0}}, {{0, 0}, {0, 1}}},
     {2, 2}, {0, 1}, {0, 2}},
    {3, 4, {{{-1, 0}, {-2.5, 0}}, {{1, 0}, {-2.5, 0}}, {{-1, 0}, {2.5, 0}}, {{1, 0}, {2.5, 0}}},
        4, {{{0, -1}, {0, 0}}, {{0, 1}, {0, 0}}, {{0, 0}, {0, -2.5}}, {{0, 0}, {0, 2.5}}},
     {0, 2}, {0, 3}, {0, 3.2}},
    // pods at the left and right side of the hull; 50 and 60 are the same on wings
    {10, 2, {{{-1, -0.5}, {-1, 0}}, {{-1, -0.5}, {1, 0}}},
         1, {{{0, 0.5}, {0, 0}}},
     {2, 0.8}, {0, 1.1}, {0, 1.1}},
    {20, 2, {{{1, 0.5}, {-1, 0}}, {{1, 0.5}, {1, 0}}},
         1, {{{0, -0.5}, {0, 0}}},
     {2, 0.8}, {0, 1.1}, {0, 1.1}},
};
// clang-format on

static const Layout* find_layout(int32_t number) {
    if (number == 50 || number == 60) number -= 40;
    for (const Layout& layout : LAYOUTS)
        if (layout.number == number) return &layout;
    return nullptr;
}

// An engine and its flame. Returns the engine's component.
static int add_engine(SDSHT_ship_temp& temp, const SDSHENT_engine_cluster& cluster, const Engine_place& place,
                      const SDSHENT_engine& engine, uint32_t type) {
    MTT_vector position = {float(cluster.x + place.x.of(temp)), float(cluster.y + place.y.of(temp)),
                           float(cluster.z - temp.engine.length / 5.0)};
    const int comp =
        sdsh_set_ship_comp(temp.ship, type, engine.mesh, engine.damage_limit, position, engine.radius);
    position.z -= engine.length;
    const uint32_t flame_type = type == SDSH_ENGINE ? SDSH_FLAME : SDSH_BOOSTER_FLAME;
    const int flame = sdsh_set_ship_comp(temp.ship, flame_type, temp.flame_rows[0], 0, position, 0);
    if (flame >= 0) temp.ship.comps[flame].scale = engine.width;
    return comp;
}

static void add_engines(SDSHT_ship_temp& temp, SDSHENT_engine_cluster& cluster) {
    cluster.engine_count = cluster.booster_count = 0;
    const Layout* layout = find_layout(cluster.layout);
    if (!layout) return;
    for (int i = 0; i < layout->engine_count; ++i)
        cluster.engines[cluster.engine_count++] =
            add_engine(temp, cluster, layout->engines[i], temp.engine, SDSH_ENGINE);
    for (int i = 0; i < layout->booster_count; ++i)
        cluster.boosters[cluster.booster_count++] =
            add_engine(temp, cluster, layout->boosters[i], temp.booster, SDSH_BOOSTER);
    cluster.half_width = float(layout->half_width.of(temp));
    cluster.up_height = float(layout->up_height.of(temp));
    cluster.down_height = float(layout->down_height.of(temp));
}

static void add_cowling(SDSHT_ship_temp& temp, SDSHENT_engine_cluster& cluster) {
    const double width = cluster.half_width, up = cluster.up_height, down = cluster.down_height;
    const double length = temp.booster.length / 2.0;
    const bool on_wing = cluster.layout >= 50 && cluster.layout < 70;
    SDT_cyl_comp& cowling = cluster.cowling = {};
    cowling.segments = temp.segments;
    cowling.type = on_wing ? 21 : 20;
    cowling.distortion = SD_WIDTH_LENGTH;
    cowling.suppress_top = cowling.suppress_bottom = on_wing;
    cowling.x = cluster.x;
    cowling.y = cluster.y;
    cowling.z = float(on_wing ? cluster.z + length : cluster.z);
    sdshpt_set_ring(cowling, 0, width, up, down);
    sdshpt_set_ring(cowling, 1, 1.2 * width, 1.4 * up, 1.2 * down);
    sdshpt_set_ring(cowling, 2, width, up, down);
    const double longer = on_wing ? 2 : 1;
    cowling.length = float(longer * length);
    cowling.top_length = float(longer * length * 1.25);
    cowling.bottom_length = float(longer * length * 0.75);
    sdshpt_add_cylinder(temp, SDSH_COWLING, cowling);
}

// Holds a pod at the hull: its far end reaches the ship's axis.
static void add_mounting(SDSHT_ship_temp& temp, SDSHENT_engine_cluster& cluster) {
    SDT_cyl_comp& mounting = cluster.mounting = {};
    mounting.segments = temp.segments;
    mounting.type = 30;
    mounting.distortion = SD_TAPER;
    mounting.suppress_top = mounting.suppress_bottom = 1;
    mounting.x = cluster.x;
    mounting.y = cluster.y;
    mounting.z = cluster.strut_z;
    sdshpt_set_rings(mounting, cluster.half_width, cluster.up_height, cluster.down_height);
    sdshpt_set_length(mounting, cluster.strut_z - cluster.z);
    mounting.x_skew = -cluster.x;
    mounting.y_skew = -cluster.y;
    sdshpt_add_cylinder(temp, SDSH_ENGINE_MOUNTING, mounting);
}

void sdshen_create_engine_cluster(SDSHT_ship_temp& temp, SDSHENT_engine_cluster& cluster) {
    add_engines(temp, cluster);
    add_cowling(temp, cluster);
    if (cluster.layout == 10 || cluster.layout == 20) add_mounting(temp, cluster);
}

// ---- on wings

void sdshen_add_wing_engine(SDSHT_ship_temp& temp, const SDT_wing_comp& wing,
                            SDSHENT_engine_cluster& cluster) {
    static constexpr struct {
        int front, rear;  // vertices of the wing
        double share;     // of the way from one to the other, beyond their middle
    } PLACES[SD_WING_TYPES] = {{8, 10, 0},  {8, 10, 0.1}, {4, 6, 0.2}, {4, 6, 0.25},
                               {12, 14, 0}, {8, 10, 0},   {4, 6, 0},   {4, 6, 0}};
    if (wing.wing_type < 0 || wing.wing_type >= SD_WING_TYPES) {
        UT_ERROR("Unrecognised Wing Type %d", wing.wing_type);
        return;
    }
    const auto& place = PLACES[wing.wing_type];
    const MTT_vector &a = sd_work_poly.vertices[place.front], &b = sd_work_poly.vertices[place.rear];
    const auto between = [&](double from, double to) { return (from + to) / 2 + place.share * (to - from); };
    const MTT_vector by = {float(wing.x + between(a.x, b.x)), float(wing.y + between(a.y, b.y)),
                           float(wing.z + between(a.z, b.z))};

    const auto move = [&](float& x, float& y, float& z) { x += by.x, y += by.y, z += by.z; };
    const auto move_comp = [&](int comp) {
        if (comp < 0 || uint32_t(comp) >= temp.ship.comp_count) return;
        MTT_vector& position = temp.ship.comps[comp].position;
        move(position.x, position.y, position.z);
    };
    move(cluster.x, cluster.y, cluster.z);
    move(cluster.cowling.x, cluster.cowling.y, cluster.cowling.z);
    move_comp(cluster.cowling.component);
    const auto move_engines = [&](const int32_t* engines, uint32_t count) {
        for (uint32_t i = 0; i < count; ++i) {
            if (engines[i] < 0) continue;
            move_comp(engines[i]);
            move_comp(engines[i] + 1);  // its flame
        }
    };
    move_engines(cluster.engines, cluster.engine_count);
    move_engines(cluster.boosters, cluster.booster_count);
}

// ---- retro engines

void sdshen_add_retro_engines(SDSHT_ship_temp& temp, const MTT_vector& position) {
    temp.retros[0].position = position;
    for (int side = 0; side < 2; ++side) {
        SDSHENT_retro_engine& retro = temp.retros[side];
        if (side) {
            retro = temp.retros[0];
            retro.position.x = -retro.position.x;
        }
        retro.component = sdsh_set_ship_comp(temp.ship, SDSH_RETRO, retro.mesh, retro.damage_limit,
                                             retro.position, retro.radius);
        const int flame =
            sdsh_set_ship_comp(temp.ship, SDSH_RETRO_FLAME, temp.flame_rows[1], 0, retro.position, 0);
        if (flame >= 0) temp.ship.comps[flame].scale = retro.width;
    }
}
