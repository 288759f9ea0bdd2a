#include "shipgen/sys_ship_engine_design.h"

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "mesh/design_library.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_part_design.h"

void sdshen_set_exhaust_meshes(SDSHT_ship_temp& ship_template) {
    // sd_thrust_ids has two equal models of each flame. This takes the first.
    for (int i = 0; i < 3; ++i)
        ship_template.flame_rows[i] = ship_template.ship.flame_rows[i] = sd_thrust_ids[2 * i];
}

// ---- engine models

namespace {
struct Engine_shape {
    int32_t profile;
    double top_length, bottom_length;  // of the upper and the lower side, as multiples of the engine's length
};
}  // namespace
// Shapes of engines, one for each style of ships: human, and two alien styles.
constexpr Engine_shape ENGINES[3] = {{0, 1, 1}, {1, 1.1, 0.95}, {2, 1.1, 1}},
                       RETRO_ENGINES[3] = {{5, 1, 1}, {6, 1.2, 0.97}, {7, 1.2, 1}};

static const Engine_shape& find_shape(const Engine_shape (&shapes)[3], int32_t style) {
    return shapes[style == 1 || style == 2 ? style : 0];  // an unknown style counts as 0, human
}

static int32_t create_mesh(const SDSHT_ship_temp& ship_template, const Engine_shape (&shapes)[3], float width,
                           float length, float& radius) {
    const Engine_shape& shape = find_shape(shapes, ship_template.style);
    SDT_cyl_comp engine;
    engine.segments = 10;
    engine.texture = BM_ENGINE_SLOT;
    engine.type = shape.profile;
    engine.distortion = SD_WIDTH_LENGTH;
    engine.wrap_texture = 0;  // each segment shows the whole texture
    sdshpt_set_uniform_size(engine, width, width, width);
    sdshpt_set_slanted_length(engine, length, shape.top_length, shape.bottom_length);

    uint16_t row = INT_NO_MODEL;
    radius = 0;
    if (sd_create_distorted_cylinder(sd_part_poly_def, engine)) return row;
    radius = engine.radius;
    sdshpt_start_work_poly();
    sd_prepare_d3d_structure(row, sd_work_poly);
    // Engines get no bounding spheres: collisions and hits of ships are tested with the radius of each
    // component. If fewer than 2 spheres are allowed, sd_create_bounding_spheres makes none.
    constexpr int NO_SPHERES = 1;
    sd_create_bounding_spheres(row, NO_SPHERES);
    return row;
}

void sdshen_create_engine_mesh(const SDSHT_ship_temp& ship_template, SDSHENT_engine& engine) {
    engine.mesh = create_mesh(ship_template, ENGINES, engine.width, engine.length, engine.radius);
}

void sdshen_create_retro_engine_mesh(const SDSHT_ship_temp& ship_template, SDSHENT_retro_engine& engine) {
    engine.mesh = create_mesh(ship_template, RETRO_ENGINES, engine.width, engine.length, engine.radius);
}

// ---- clusters

// Flames can't be hit or damaged.
constexpr uint32_t NO_DAMAGE_LIMIT = 0;
constexpr float NO_RADIUS = 0;

namespace {
// A length in a cluster of engines: a multiple of a normal engine's radius plus a multiple of a booster's.
struct Length {
    double engines, boosters;
    double det_length(const SDSHT_ship_temp& ship_template) const {
        return engines * ship_template.engine.width + boosters * ship_template.booster.width;
    }
};
struct Engine_position {  // from the centre of the cluster
    Length x, y;
};
struct Layout {
    int32_t number;  // value of SDSHENT_engine_cluster::layout
    int engine_count;
    Engine_position engines[6];
    int booster_count;
    Engine_position boosters[4];
    Length half_width, up_height, down_height;
};
}  // namespace

// clang-format off
// The length {2, 1} is 2 times the radius of a normal engine plus 1 time the radius of a booster. A position
// is a pair of lengths, x and y.
constexpr Layout LAYOUTS[] = {
    {.number = 0,
     .engine_count = 5,
     .engines = {{{-1, 0}, {0, 0}}, {{1, 0}, {0, 0}}, {{0, 0}, {2, 0}}, {{-2, 0}, {2, 0}}, {{2, 0}, {2, 0}}},
     .booster_count = 2,
     .boosters = {{{-2, -1}, {0, 0}}, {{2, 1}, {0, 0}}},
     .half_width = {2, 2}, .up_height = {0, 1}, .down_height = {1, 1}},
    {.number = 1,
     .engine_count = 6,
     .engines = {{{0, 0}, {0, -1}}, {{-2, 0}, {0, -1}}, {{2, 0}, {0, -1}},
                 {{0, 0}, {0, 1}}, {{-2, 0}, {0, 1}}, {{2, 0}, {0, 1}}},
     .booster_count = 2,
     .boosters = {{{0, -1}, {0, 0}}, {{0, 1}, {0, 0}}},
     .half_width = {0, 2}, .up_height = {1, 1}, .down_height = {1, 1}},
    {.number = 2,
     .engine_count = 4,
     .engines = {{{-1, 0}, {-1, 0}}, {{1, 0}, {-1, 0}}, {{0, -1}, {2.5, 0}}, {{0, 1}, {2.5, 0}}},
     .booster_count = 3,
     .boosters = {{{-2, -1}, {0, 0}}, {{2, 1}, {0, 0}}, {{0, 0}, {0, 1}}},
     .half_width = {2, 2}, .up_height = {0, 1}, .down_height = {0, 2}},
    {.number = 3,
     .engine_count = 4,
     .engines = {{{-1, 0}, {-2.5, 0}}, {{1, 0}, {-2.5, 0}}, {{-1, 0}, {2.5, 0}}, {{1, 0}, {2.5, 0}}},
     .booster_count = 4,
     .boosters = {{{0, -1}, {0, 0}}, {{0, 1}, {0, 0}}, {{0, 0}, {0, -2.5}}, {{0, 0}, {0, 2.5}}},
     .half_width = {0, 2}, .up_height = {0, 3}, .down_height = {0, 3.2}},
    // The last two arrangements are for pods beside the hull, and for engines under wings (find_layout).
    {.number = SDSHEN_LEFT_POD,
     .engine_count = 2,
     .engines = {{{-1, -0.5}, {-1, 0}}, {{-1, -0.5}, {1, 0}}},
     .booster_count = 1,
     .boosters = {{{0, 0.5}, {0, 0}}},
     .half_width = {2, 0.8}, .up_height = {0, 1.1}, .down_height = {0, 1.1}},
    {.number = SDSHEN_RIGHT_POD,
     .engine_count = 2,
     .engines = {{{1, 0.5}, {-1, 0}}, {{1, 0.5}, {1, 0}}},
     .booster_count = 1,
     .boosters = {{{0, -0.5}, {0, 0}}},
     .half_width = {2, 0.8}, .up_height = {0, 1.1}, .down_height = {0, 1.1}},
};
// clang-format on

// Engines under the right wing are arranged as in the left pod, and engines under the left wing as in the
// right pod.
static const Layout* find_layout(int32_t number) {
    if (number == SDSHEN_RIGHT_WING || number == SDSHEN_LEFT_WING)
        number -= SDSHEN_RIGHT_WING - SDSHEN_LEFT_POD;
    for (const Layout& layout : LAYOUTS)
        if (layout.number == number) return &layout;
    return nullptr;
}

static int add_engine(SDSHT_ship_temp& ship_template, const SDSHENT_engine_cluster& cluster,
                      const Engine_position& position_in_cluster, const SDSHENT_engine& engine,
                      uint32_t type) {
    // All engines, also the larger boosters, begin this far behind the front end of the cluster.
    const double gap = ship_template.engine.length / 5.0;
    MTT_vector position = {float(cluster.x + position_in_cluster.x.det_length(ship_template)),
                           float(cluster.y + position_in_cluster.y.det_length(ship_template)),
                           float(cluster.z - gap)};
    const int comp = sdsh_set_ship_comp(ship_template.ship, type, engine.mesh, engine.damage_limit, position,
                                        engine.radius);
    position.z -= engine.length;  // to the rear end of the engine
    const uint32_t flame_type = type == SDSH_ENGINE ? SDSH_FLAME : SDSH_BOOSTER_FLAME;
    const int32_t flame_model = ship_template.flame_rows[0];  // a flame that points backwards
    const int flame =
        sdsh_set_ship_comp(ship_template.ship, flame_type, flame_model, NO_DAMAGE_LIMIT, position, NO_RADIUS);
    if (flame >= 0) ship_template.ship.comps[flame].scale = engine.width;
    return comp;
}

// The cluster gets its size, too.
static void add_engines(SDSHT_ship_temp& ship_template, SDSHENT_engine_cluster& cluster) {
    cluster.engine_count = cluster.booster_count = 0;
    const Layout* layout = find_layout(cluster.layout);
    if (!layout) return;  // an unknown layout, from a ship file or the ship designer
    for (int i = 0; i < layout->engine_count; ++i)
        cluster.engines[cluster.engine_count++] =
            add_engine(ship_template, cluster, layout->engines[i], ship_template.engine, SDSH_ENGINE);
    for (int i = 0; i < layout->booster_count; ++i)
        cluster.boosters[cluster.booster_count++] =
            add_engine(ship_template, cluster, layout->boosters[i], ship_template.booster, SDSH_BOOSTER);
    cluster.half_width = float(layout->half_width.det_length(ship_template));
    cluster.up_height = float(layout->up_height.det_length(ship_template));
    cluster.down_height = float(layout->down_height.det_length(ship_template));
}

// Unknown layouts from 50 to 69, which only ship files can have, count as engines under a wing, too.
static bool is_under_wing(const SDSHENT_engine_cluster& cluster) {
    return cluster.layout >= SDSHEN_RIGHT_WING && cluster.layout < SDSHEN_LEFT_WING + 10;
}

static void set_cowling_size(SDT_cyl_comp& cowling, const SDSHENT_engine_cluster& cluster, double length) {
    const double width = cluster.half_width, up = cluster.up_height, down = cluster.down_height;
    sdshpt_set_cross_section(cowling, SDSH_FRONT, width, up, down);
    sdshpt_set_cross_section(cowling, SDSH_MIDDLE, 1.2 * width, 1.4 * up, 1.2 * down);
    sdshpt_set_cross_section(cowling, SDSH_REAR, width, up, down);
    constexpr double UPPER_EDGE = 1.25, LOWER_EDGE = 0.75;
    sdshpt_set_slanted_length(cowling, length, UPPER_EDGE, LOWER_EDGE);
}

static void add_cowling(SDSHT_ship_temp& ship_template, SDSHENT_engine_cluster& cluster) {
    const double length = ship_template.booster.length / 2.0;
    const bool under_wing = is_under_wing(cluster);
    SDT_cyl_comp& cowling = cluster.cowling = {};
    cowling.segments = ship_template.segments;
    cowling.type = under_wing ? SDSH_WING_COWLING_PROFILE : SDSH_COWLING_PROFILE;
    cowling.distortion = SD_WIDTH_LENGTH;
    cowling.x = cluster.x;
    cowling.y = cluster.y;
    cowling.z = float(under_wing ? cluster.z + length : cluster.z);
    // Under a wing, both ends of the cowling are scaled like its middle, and their own sizes have no effect.
    cowling.suppress_top = cowling.suppress_bottom = under_wing;
    set_cowling_size(cowling, cluster, under_wing ? 2 * length : length);
    sdshpt_add_cylinder(ship_template, SDSH_COWLING, cowling);
}

// Adds the strut between a pod of engines and the hull. The strut begins at the pod and ends further ahead,
// on the axis of the ship.
static void add_mounting(SDSHT_ship_temp& ship_template, SDSHENT_engine_cluster& cluster) {
    SDT_cyl_comp& mounting = cluster.mounting = {};
    mounting.segments = ship_template.segments;
    mounting.type = SDSH_TUBE_PROFILE;
    mounting.distortion = SD_TAPER;
    mounting.suppress_top = mounting.suppress_bottom = 1;  // only stored in ship files: SD_TAPER ignores them
    mounting.x = cluster.x;
    mounting.y = cluster.y;
    mounting.z = cluster.strut_z;  // the strut's front end; its rear end is at cluster.z
    sdshpt_set_all_cross_sections(mounting, cluster.half_width, cluster.up_height, cluster.down_height);
    sdshpt_set_length(mounting, cluster.strut_z - cluster.z);
    mounting.x_skew = -cluster.x;  // shifts the front end of the strut to the axis
    mounting.y_skew = -cluster.y;
    sdshpt_add_cylinder(ship_template, SDSH_ENGINE_MOUNTING, mounting);
}

void sdshen_create_engine_cluster(SDSHT_ship_temp& ship_template, SDSHENT_engine_cluster& cluster) {
    add_engines(ship_template, cluster);
    add_cowling(ship_template, cluster);
    if (cluster.layout == SDSHEN_LEFT_POD || cluster.layout == SDSHEN_RIGHT_POD)
        add_mounting(ship_template, cluster);
}

// ---- engines under wings

static MTT_vector det_engine_position(const SDT_wing_comp& wing) {
    // The engines hang between a vertex at the front of the wing and a vertex at its rear.
    static constexpr struct {
        int front, rear;
        double behind_middle;  // 0: half way between the two vertices; 0.5: at the rear vertex
    } PLACES[SD_WING_TYPES] = {{8, 10, 0},  {8, 10, 0.1}, {4, 6, 0.2}, {4, 6, 0.25},
                               {12, 14, 0}, {8, 10, 0},   {4, 6, 0},   {4, 6, 0}};
    const auto& place = PLACES[wing.wing_type];
    const MTT_vector &a = sd_work_poly.vertices[place.front], &b = sd_work_poly.vertices[place.rear];
    const auto between = [&](double front, double rear) {
        return (front + rear) / 2 + place.behind_middle * (rear - front);
    };
    return {float(wing.x + between(a.x, b.x)), float(wing.y + between(a.y, b.y)),
            float(wing.z + between(a.z, b.z))};
}

void sdshen_add_wing_engine(SDSHT_ship_temp& ship_template, const SDT_wing_comp& wing,
                            SDSHENT_engine_cluster& cluster) {
    if (wing.wing_type < 0 || wing.wing_type >= SD_WING_TYPES) {
        UT_ERROR("Unrecognised Wing Type %d", wing.wing_type);
        return;
    }
    const MTT_vector offset = det_engine_position(wing);
    const auto move = [&](float& x, float& y, float& z) { x += offset.x, y += offset.y, z += offset.z; };
    const auto move_comp = [&](int comp) {
        if (comp < 0 || uint32_t(comp) >= ship_template.ship.comp_count) return;
        MTT_vector& position = ship_template.ship.comps[comp].position;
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

void sdshen_add_retro_engines(SDSHT_ship_temp& ship_template, const MTT_vector& position) {
    ship_template.retros[0].position = position;
    for (int side = 0; side < 2; ++side) {  // 0 right, 1 left
        SDSHENT_retro_engine& retro = ship_template.retros[side];
        if (side) {
            retro = ship_template.retros[0];
            retro.position.x = -retro.position.x;
        }
        retro.component = sdsh_set_ship_comp(ship_template.ship, SDSH_RETRO, retro.mesh, retro.damage_limit,
                                             retro.position, retro.radius);
        // The flame comes out at the front end of the engine, which is the engine's position. flame_rows[1]
        // is the model of flames that point ahead.
        const int flame =
            sdsh_set_ship_comp(ship_template.ship, SDSH_RETRO_FLAME, ship_template.flame_rows[1],
                               NO_DAMAGE_LIMIT, retro.position, NO_RADIUS);
        if (flame >= 0) ship_template.ship.comps[flame].scale = retro.width;
    }
}
