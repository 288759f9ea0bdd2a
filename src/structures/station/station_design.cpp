// station_design.cpp: puts each type of space station together, and places its docking bays.
#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "device/picture/bmp_list.h"
#include "mesh/vertices.h"
#include "structures/station/station_local.h"

SDSTT_station sdst_station;

// Empties sdst_station. The docking bays form a circle around the station's axis: `bays_y` is its position on
// the axis.
static void begin_station(int sections, float bays_y = -300, float bays_radius = 1'500) {
    sdst_station.comp_count = 0;
    sdst_station.section_count = sections;
    sdst_station.entrance = {0, bays_y, -bays_radius};
    for (SDSTT_ring& section : sdst_station.sections) section = {};
}

// The y angles of components needn't be applied here: they swing a component around the station's axis, and
// its distance from the station's centre stays the same. Only the lawn and the trees under the large dome
// have other angles, and they lie well inside the station.
static void sdst_det_station_radius() {
    double greatest = 0;
    for (int i = 0; i < sdst_station.comp_count; ++i) {
        const SDT_component& comp = sdst_station.comps[i];
        const INT_d3d_poly_def* model = sp_find_model(comp.mesh);
        for (int k = 0; model && k < model->vertex_count; ++k) {
            const D3DT_vertex& v = model->vertices[k];
            const double x = double(comp.position.x) + v.x, y = double(comp.position.y) + v.y,
                         z = double(comp.position.z) + v.z;
            greatest = std::max(greatest, x * x + y * y + z * z);
        }
    }
    sdst_station.radius = float(sqrt(greatest));
}

// Adds four spokes in a cross. `add_spokes` is one of the functions that add two opposite spokes.
static void add_cross(void (*add_spokes)(int, int32_t, int), int section, int turning_section) {
    add_spokes(section, 0, turning_section);
    add_spokes(section, 90'000, turning_section);
}
static void add_cross(void (*add_spokes)(int, int32_t, int), int section) {
    add_cross(add_spokes, section, section);
}

static void add_canopy_and_bottom(float canopy_y = -350) {
    sdst_add_canopy_ring8(canopy_y);
    sdst_add_bottom(sdst_station.section_count);
}

// ---- the types

constexpr int32_t SPOKE_ANGLE = 0;  // direction of the first spoke in rings that have only two spokes

static void sdst_create_ring_station(int rings) {
    begin_station(rings);
    sdst_add_top();
    for (int i = 0; i < rings; ++i) {
        sdst_add_hub(i);
        sdst_add_ring8(i, rings < 3 ? SDST_MIXED : i == 1 ? SDST_GARDENS : SDST_PLAIN);
        sdst_add_spokes(i, SPOKE_ANGLE, i);
    }
    add_canopy_and_bottom();
}

static void sdst_create_biosphere_station() {
    begin_station(3);
    sdst_add_top();
    for (int i = 0; i < 3; ++i) {
        sdst_add_hub(i);
        if (i == 1)
            sdst_add_biosphere(i);
        else
            sdst_add_ring8(i, SDST_PLAIN);
        sdst_add_spokes(i, SPOKE_ANGLE, i);
    }
    add_canopy_and_bottom();
}

static void add_wheel(int section, SDSTT_pattern pattern, SDSTT_caps caps) {
    sdst_add_tall_hub(section);
    add_cross(sdst_add_spokes, section);
    sdst_add_quarters(section, pattern, caps, section);
}

// Adds a second wheel, which turns together with wheel 0: its modules and spokes must directly follow those
// of wheel 0 in the list of components. So the hub, which stands still, comes last.
static void add_second_wheel(SDSTT_pattern pattern, SDSTT_caps caps) {
    constexpr int SECTION = 1, TURNS_WITH = 0;
    // The spokes need the height before the hub is added.
    sdst_station.sections[SECTION].height = SDST_TALL_HUB_HEIGHT;
    sdst_add_quarters(SECTION, pattern, caps, TURNS_WITH);
    add_cross(sdst_add_spokes, SECTION, TURNS_WITH);
    sdst_add_tall_hub(SECTION);
}

static void sdst_create_wheel_station(int wheels) {
    begin_station(wheels);
    sdst_add_top();
    // Caps close the ends of the modules. Where the modules of two wheels meet, one cap is enough for both.
    if (wheels == 3) {
        add_wheel(0, SDST_PLAIN, SDST_TOP_CAP);
        add_second_wheel(SDST_GARDENS, SDST_BOTH_CAPS);
        add_wheel(2, SDST_PLAIN, SDST_BOTTOM_CAP);
    } else {
        add_wheel(0, SDST_MIXED, SDST_BOTH_CAPS);
        if (wheels == 2) add_second_wheel(SDST_MIXED, SDST_BOTTOM_CAP);
    }
    add_canopy_and_bottom();
}

static void add_ring_or_wheel(int section) {
    sdst_add_tall_hub(section);
    if (section == 1)
        sdst_add_ring8(section, SDST_GARDENS);
    else
        sdst_add_quarters(section, SDST_PLAIN, SDST_BOTH_CAPS, section);
    add_cross(sdst_add_spokes, section);
}

static void sdst_create_module_station(int sections) {
    begin_station(sections);
    sdst_add_top();
    for (int i = 0; i < sections; ++i) add_ring_or_wheel(i);
    add_canopy_and_bottom();
}

static void sdst_create_earthwork_station() {
    constexpr int LARGE_RING = 0, SMALL_RING = 1, WHEEL = 2, SECTIONS = 3;
    // Positions along the axis
    constexpr float DOME_Y = -100, LARGE_ROOF_Y = 0, BAYS_Y = 50, SMALL_ROOF_Y = 780;
    constexpr float BAYS_RADIUS = 2'300;
    begin_station(SECTIONS, BAYS_Y, BAYS_RADIUS);
    sdst_add_earthwork(DOME_Y);

    sdst_add_tall_hub(LARGE_RING);
    sdst_add_ring16(LARGE_RING, SDST_PLAIN);
    add_cross(sdst_add_long_spokes, LARGE_RING);

    add_ring_or_wheel(SMALL_RING);
    add_ring_or_wheel(WHEEL);
    // Two circular glass roofs. The docking bays lie below the large one.
    sdst_add_canopy_ring16(LARGE_ROOF_Y);
    add_canopy_and_bottom(SMALL_ROOF_Y);
}

static void sdst_create_crown_station(SDSTT_hulls hulls) {
    begin_station(3);
    sdst_add_crown_top();
    sdst_add_framed_hub(0);
    sdst_add_framed_hub(1);
    sdst_add_small_quarters(1, hulls, 1);
    add_cross(hulls == SDST_SHORT_HULLS ? sdst_add_short_crown_spokes : sdst_add_crown_spokes, 1);
    sdst_add_framed_hub(2);
    sdst_add_canopy_ring36(-300);  // over the docking bays
}

// A number that is no SDSTT_type builds a station with three rings.
static void build(int32_t type) {
    switch (SDSTT_type(type)) {  // without `default`, so that the compiler names a type that has no case
        case SDST_THREE_RINGS: break;
        case SDST_TWO_RINGS: return sdst_create_ring_station(2);
        case SDST_ONE_RING: return sdst_create_ring_station(1);
        case SDST_BIOSPHERE: return sdst_create_biosphere_station();
        case SDST_THREE_WHEELS: return sdst_create_wheel_station(3);
        case SDST_TWO_WHEELS: return sdst_create_wheel_station(2);
        case SDST_ONE_WHEEL: return sdst_create_wheel_station(1);
        case SDST_TWO_MODULES: return sdst_create_module_station(2);
        case SDST_THREE_MODULES: return sdst_create_module_station(3);
        case SDST_EARTHWORK: return sdst_create_earthwork_station();
        case SDST_CROWN: return sdst_create_crown_station(SDST_LONG_HULLS);
        case SDST_SHORT_CROWN: return sdst_create_crown_station(SDST_SHORT_HULLS);
        case SDST_TYPES: break;
    }
    sdst_create_ring_station(3);
}

// ---- trees under glass

namespace {
struct Glass {  // a triangle of glass
    MTT_vector a, b, c;
    double reach;  // from corner a to the farther one of the others
};
}  // namespace

// Returns the glass of the gardens and domes in sdst_station.
static std::vector<Glass> list_glass() {
    std::vector<Glass> glass;
    for (const SDT_component& comp : std::span(sdst_station.comps, size_t(sdst_station.comp_count))) {
        const INT_d3d_poly_def* model = sp_find_model(comp.mesh);
        if (comp.pass != SDST_PASS_GLASS || !model) continue;
        const MTT_vector position = sdst_det_comp_position(comp);
        const auto det_corner = [&](int i) {
            const D3DT_vertex& v = model->vertices[model->indices[i]];
            MTT_vector corner = {v.x, v.y, v.z};
            mt_rotate_point(corner, comp.x_angle, comp.y_angle, comp.z_angle);
            return position + corner;
        };
        for (int i = 0; i < model->index_count; i += 3) {
            const MTT_vector a = det_corner(i), b = det_corner(i + 1), c = det_corner(i + 2);
            glass.push_back({a, b, c, std::max(mt_det_distance(a, b), mt_det_distance(a, c))});
        }
    }
    return glass;
}

// Returns the greatest scale, up to `scale`, at which the tree doesn't grow through this triangle of glass.
// The triangle's corners are relative to the foot of the tree, in the tree's own axes. `box` contains the
// tree's leaves.
static double det_scale_under(const Glass& glass, const INT_d3d_poly_def& tree, const SDT_box& box,
                              double scale) {
    // A leaf's position is share_a * glass.a + share_b * glass.b + share_c * glass.c: a mixture of the
    // glass's corners. Seen from the foot of the tree, the leaf is behind the glass if no share is negative
    // and their sum is greater than 1.
    MTT_vector to_share_a, to_share_b, to_share_c;  // dot products with a leaf's position give its shares
    mt_cross_product(glass.b, glass.c, to_share_a);
    mt_cross_product(glass.c, glass.a, to_share_b);
    mt_cross_product(glass.a, glass.b, to_share_c);
    const double volume = mt_dot_product(glass.a, to_share_a);
    if (volume == 0) return scale;  // the tree's foot lies in the plane of the glass
    for (MTT_vector* v : {&to_share_a, &to_share_b, &to_share_c}) mt_divide_vector(*v, volume);
    const MTT_vector to_sum = to_share_a + to_share_b + to_share_c;
    const MTT_vector nearest_corner = {to_sum.x > 0 ? box.max_x : box.min_x,
                                       to_sum.y > 0 ? box.max_y : box.min_y,
                                       to_sum.z > 0 ? box.max_z : box.min_z};
    const bool ends_before_glass = mt_dot_product(nearest_corner, to_sum) * scale <= 1;
    if (ends_before_glass) return scale;  // saves time: most trees are much smaller than their room
    for (const D3DT_vertex& v : std::span(tree.vertices, size_t(tree.vertex_count))) {
        const MTT_vector leaf = {v.x, v.y, v.z};
        const double sum = mt_dot_product(leaf, to_sum);
        if (sum * scale > 1 && mt_dot_product(leaf, to_share_a) >= 0 &&
            mt_dot_product(leaf, to_share_b) >= 0 && mt_dot_product(leaf, to_share_c) >= 0)
            scale = 1 / sum;
    }
    return scale;
}

// Shrinks the trees in sdst_station that would otherwise grow through the glass. The other trees must keep
// the size that players know.
static void shrink_trees() {
    const std::vector<Glass> station_glass = list_glass();
    for (SDT_component& tree : std::span(sdst_station.comps, size_t(sdst_station.comp_count))) {
        const INT_d3d_poly_def* model = sp_find_model(tree.mesh);
        if (tree.type < SDST_BIOSPHERE_TREE || tree.type > SDST_LAWN_TREE || !model) continue;
        const MTT_vector foot = sdst_det_comp_position(tree);
        const double full_scale = sdst_det_tree_scale(tree);
        const SDT_box box = sd_det_poly_def_bounds(*model);
        double scale = full_scale;
        for (Glass glass : station_glass) {
            const bool far_away = mt_det_distance(foot, glass.a) - glass.reach > model->radius * scale;
            if (far_away) continue;  // saves time
            for (MTT_vector* corner : {&glass.a, &glass.b, &glass.c}) {
                *corner = *corner - foot;
                mt_unrotate_point(*corner, tree.x_angle, tree.y_angle, tree.z_angle);
            }
            scale = det_scale_under(glass, *model, box, scale);
        }
        tree.shrink = uint8_t(ceil(100 * (1 - scale / full_scale)));
    }
}

// ---- the station's record

void sdst_create_station(HWSTT_station& station) {
    build(station.type);
    shrink_trees();
    sdst_det_station_radius();

    const SDSTT_station& built = sdst_station;
    station.part_count = built.comp_count;
    std::copy_n(built.comps, built.comp_count, station.parts);
    std::copy_n(built.comps, built.comp_count, station.world_parts);  // the copy whose rings will turn
    station.radius = built.radius;
    station.rotation = 0;
    station.ring_count = uint32_t(built.section_count);
    for (int r = 0; r < built.section_count; ++r) {
        HWSTT_ring& ring = station.rings[r];
        // Each ring turns around a hub of its own. In the list of components, the ring follows directly after
        // the last component of its hub.
        ring.count = built.sections[r].turning_count;
        for (uint32_t i = 0; i < ring.count; ++i)
            ring.parts[i] = uint32_t(built.sections[r].last_hub_component) + 1 + i;
    }
    station.bay_offset = built.entrance;
    for (HWSTT_bay& bay : station.bays) bay.ship = -1;
    sdst_set_station_dock_pos(station);
}

void sdst_create_design_station(HWSTT_station& station, int32_t type) {
    mt_random();  // ignored; but without this call, the station's trees would get other random numbers
    station.type = type;
    station.texture = BM_DESIGNER_STATION_SLOT;
    sdst_create_station(station);
}

void sdst_set_station_dock_pos(HWSTT_station& station) {
    const auto turned = [&station](MTT_vector v) {
        mt_rotate_point(v, station.x_angle, station.y_angle, station.z_angle);
        return v;
    };
    const MTT_vector& offset = station.bay_offset;
    station.entrance_local = {0, offset.y, 0};
    station.entrance = turned(station.entrance_local) + station.position;
    for (int i = 0; i < HWST_BAYS; ++i) {
        HWSTT_bay& bay = station.bays[i];
        MTT_vector inwards = {0, 0, -1};
        // offset.z is minus the distance of the bays from the axis.
        bay.local_point = {offset.x, offset.y, -offset.z};
        for (MTT_vector* v : {&bay.local_point, &inwards})
            mt_rotate_point(*v, 0, i * (MT_TURN / HWST_BAYS), 0);
        bay.point = turned(bay.local_point) + station.position;
        bay.direction = turned(inwards);
    }
}

MTT_vector sdst_det_comp_position(const SDT_component& comp) {
    // Components on the axis, and the trees under the large dome, are only turned on the spot.
    MTT_vector position = comp.position;
    if (comp.type != SDST_LAWN_TREE && (position.x != 0 || position.z != 0))
        mt_rotate_point(position, comp.x_angle, comp.y_angle, comp.z_angle);
    return position;
}
