// building_types.cpp: lists the components of each building type and their positions, and computes the shape
// with which ships collide.
#include <algorithm>

#include "base/utility.h"
#include "render/poly_object.h"
#include "structures/buildings/building_local.h"
#include "structures/station/station_parts.h"
#include "weapons/collision/collision.h"

namespace {

constexpr float HALF_WIDTH = sdbd_unit_width, STOREY_HEIGHT = sdbd_unit_height;
// How the components of buildings are drawn: values of RNT_mode
constexpr uint8_t GROUND = RN_OPAQUE, WALL = RN_SELF_LIT, FRAME = RN_TWO_SIDED, GLASS = RN_ALPHA_TWO_SIDED;

struct Placed_part {
    int type;  // SDBD_PODIUM and so on
    SDBDT_part part;
    int32_t comp_type;  // SDBD_FOUNDATION_COMP and so on
    uint8_t pass;       // how the component is drawn: GROUND, WALL, FRAME or GLASS
    MTT_vector position = {0, 0, 0};
};

// Heights of some components above the foot of the building. Upwards is negative.
constexpr float STREET = sdbd_ground_offset - STOREY_HEIGHT, TERRACE = sdbd_terrace_height - STOREY_HEIGHT,
                TRACK = -0.6f * STOREY_HEIGHT, CEILING = -STOREY_HEIGHT;
// The ring around a round tower: half way between the floor and the ceiling of its storey
constexpr float RING = -(STOREY_HEIGHT - sdbd_spacer3_height) / 2;
// z of the lens, a bulge of glass in the middle of each piece of a spire. Upwards is negative.
constexpr float LENS = -sdbd_elevator_height / 2;

// The components of most building types. Roof gardens, disks and the spire's ring have functions of their
// own.
// clang-format off
constexpr Placed_part PLACED_PARTS[] = {
    // building type             part               component type        drawn as  position
    {SDBD_PODIUM,                SDBD_FOUNDATION1,  SDBD_FOUNDATION_COMP, GROUND, {0, 0, STREET}},
    {SDBD_ROAD,                  SDBD_FOUNDATION2,  SDBD_FOUNDATION_COMP, GROUND, {0, 0, STREET}},
    {SDBD_MOUND,                 SDBD_EARTHWORK1A,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_MOUND + 1,             SDBD_EARTHWORK2A,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_MOUND + 2,             SDBD_EARTHWORK3A,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_MOUND + 3,             SDBD_EARTHWORK4A,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_MOUND + 4,             SDBD_EARTHWORK1B,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_MOUND + 5,             SDBD_EARTHWORK2B,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_MOUND + 6,             SDBD_EARTHWORK3B,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_MOUND + 7,             SDBD_EARTHWORK4B,  SDBD_EARTH_COMP,      GROUND},
    {SDBD_CORNER_TERRACE,        SDBD_TERRACE1,     SDBD_TERRACE_COMP,    WALL,   {0, 0, TERRACE}},
    {SDBD_EDGE_TERRACE,          SDBD_TERRACE2,     SDBD_TERRACE_COMP,    WALL,   {0, 0, TERRACE}},
    {SDBD_BLOCK_STOREY,          SDBD_SPACER2,      SDBD_SPACER_COMP,     WALL,   {0, 0, CEILING}},
    {SDBD_BLOCK_STOREY,          SDBD_TW_BASE1,     SDBD_STOREY_COMP,     WALL},
    {SDBD_BLOCK_STOREY + 1,      SDBD_SPACER2,      SDBD_SPACER_COMP,     WALL,   {0, 0, CEILING}},
    {SDBD_BLOCK_STOREY + 1,      SDBD_TW_BASE1,     SDBD_STOREY_COMP,     WALL},
    {SDBD_BLOCK_STOREY + 2,      SDBD_SPACER2,      SDBD_SPACER_COMP,     WALL,   {0, 0, CEILING}},
    {SDBD_BLOCK_STOREY + 2,      SDBD_TW_BASE1,     SDBD_STOREY_COMP,     WALL},
    {SDBD_SQUARE_STOREY,         SDBD_TW_MID1,      SDBD_STOREY_COMP,     WALL},
    {SDBD_ROUND_STOREY,          SDBD_TW_MID3,      SDBD_STOREY_COMP,     WALL},
    {SDBD_RING_STOREY,           SDBD_TW_MID5,      SDBD_STOREY_COMP,     WALL},
    {SDBD_RING_STOREY,           SDBD_TW_RING1,     SDBD_RING_COMP,       WALL,   {0, 0, RING}},
    {SDBD_BUTTRESSED_STOREY,     SDBD_TW_MID6A,     SDBD_STOREY_COMP,     WALL},
    {SDBD_BUTTRESSED_STOREY + 1, SDBD_TW_MID6B,     SDBD_STOREY_COMP,     WALL},
    {SDBD_BUTTRESSED_STOREY + 2, SDBD_TW_MID6C,     SDBD_STOREY_COMP,     WALL},
    {SDBD_BUTTRESSED_STOREY + 3, SDBD_TW_MID6D,     SDBD_STOREY_COMP,     WALL},
    {SDBD_BUTTRESSED_STOREY + 4, SDBD_TW_MID6E,     SDBD_STOREY_COMP,     WALL},
    {SDBD_SQUARE_TOP,            SDBD_TW_TOP1,      SDBD_TOP_COMP,        WALL},
    {SDBD_ROUND_TOP,             SDBD_TW_TOP3,      SDBD_TOP_COMP,        WALL},
    {SDBD_RING_TOP,              SDBD_TW_TOP5,      SDBD_TOP_COMP,        WALL},
    {SDBD_BUTTRESSED_TOP,        SDBD_TW_TOP6,      SDBD_TOP_COMP,        WALL},
    {SDBD_TRACK,                 SDBD_RW_F_CANOPY1, SDBD_CANOPY_COMP,     FRAME,  {0, 0, TRACK}},
    {SDBD_TRACK,                 SDBD_RW_G_CANOPY1, SDBD_CANOPY_COMP,     GLASS,  {0, 0, TRACK}},
    {SDBD_TRACK,                 SDBD_PYLON1,       SDBD_PYLON_COMP,      WALL},
    {SDBD_TRACK_PYLON,           SDBD_PYLON1,       SDBD_PYLON_COMP,      WALL},
    {SDBD_TRACK_STOP,            SDBD_RW_F_CANOPY1, SDBD_CANOPY_COMP,     FRAME,  {0, 0, TRACK}},
    {SDBD_TRACK_STOP,            SDBD_RW_G_CANOPY1, SDBD_CANOPY_COMP,     GLASS,  {0, 0, TRACK}},
    {SDBD_TRACK_STOP,            SDBD_PYLON1,       SDBD_PYLON_COMP,      WALL},
    {SDBD_TRACK_STOP,            SDBD_RW_BASE1,     SDBD_STOP_COMP,       WALL},
    {SDBD_STOP_STOREY,           SDBD_RW_BASE2,     SDBD_STOREY_COMP,     WALL},
    {SDBD_STOP_ROOF,             SDBD_RW_BASE3,     SDBD_STOREY_COMP,     WALL},
    {SDBD_SPIRE,                 SDBD_ELEVATOR1,    SDBD_SPIRE_COMP,      WALL},
    {SDBD_SPIRE,                 SDBD_ELEVATOR2,    SDBD_SPIRE_COMP,      FRAME,  {0, 0, LENS}},
    {SDBD_SPIRE,                 SDBD_ELEVATOR3,    SDBD_SPIRE_COMP,      GLASS,  {0, 0, LENS}},
    {SDBD_SPIRE_ARM,             SDBD_ELEVATOR4,    SDBD_ARM_COMP,        WALL},
    {SDBD_SPIRE_FOOT,            SDBD_ELEVATOR5,    SDBD_FOOT_COMP,       WALL},
    {SDBD_LANDING_BASE,          SDBD_LPAD1,        SDBD_PAD_COMP,        WALL},
    {SDBD_LANDING_BASE,          SDBD_LPAD1_TOP,    SDBD_PAD_COMP,        WALL},
    {SDBD_LANDING_BASE,          SDBD_LPAD1_MESH,   SDBD_PAD_COMP,        FRAME},
    {SDBD_LANDING_BASE,          SDBD_LPAD1_GLASS,  SDBD_PAD_COMP,        GLASS},
};

// For the building types from SDBD_ROOF_GARDEN on
constexpr struct Roof_garden {
    SDBDT_part lawn;
    struct {
        SDBDT_part part;
        float x, y;  // position: 0 is the middle of the garden, and 1 its edge
    } trees[3];
} ROOF_GARDENS[SDBD_GROUND_DISK - SDBD_ROOF_GARDEN] = {
    {SDBD_GARDEN1, {{SDBD_TREE1,  0,      0},     {SDBD_TREE1,  0.75f,  0.66f}, {SDBD_TREE2, -0.15f,  0.36f}}},
    {SDBD_GARDEN2, {{SDBD_TREE2,  0.15f, -0.36f}, {SDBD_TREE3, -0.25f,  0.16f}, {SDBD_TREE3, -0.25f,  0.76f}}},
    {SDBD_GARDEN2, {{SDBD_TREE3, -0.21f, -0.86f}, {SDBD_TREE3,  0.25f,  0.76f}, {SDBD_TREE1, -0.76f, -0.16f}}},
    {SDBD_GARDEN1, {{SDBD_TREE2,  0.61f,  0.56f}, {SDBD_TREE2, -0.25f, -0.76f}, {SDBD_TREE3, -0.76f,  0.16f}}},
    {SDBD_GARDEN1, {{SDBD_TREE2,  0.11f, -0.56f}, {SDBD_TREE3,  0.25f,  0.16f}, {SDBD_TREE1,  0.76f, -0.36f}}},
    {SDBD_GARDEN2, {{SDBD_TREE1,  0.41f,  0.56f}, {SDBD_TREE2, -0.15f, -0.66f}, {SDBD_TREE2,  0.76f,  0.36f}}},
};
// clang-format on

// Appends a component that shows the same model at all detail levels.
SDT_component& add_model(SDBDT_building& building, uint16_t row, int32_t comp_type, uint8_t pass,
                         const MTT_vector& position) {
    std::fill_n(building.levels[building.part_count], SDBD_LEVELS, row);
    SDT_component& comp = building.part[building.part_count++] = {};
    comp.position = position;
    comp.mesh = row;
    comp.type = comp_type;
    comp.pass = pass;
    return comp;
}

void add_part(SDBDT_building& building, SDBDT_part part, int32_t comp_type, uint8_t pass,
              const MTT_vector& position = {0, 0, 0}) {
    const int number = building.part_count;
    add_model(building, sdbd_part_models[part][0], comp_type, pass, position);
    sdbd_det_part_levels(part, building.levels[number]);
    if (comp_type == SDBD_RING_COMP) building.rotating_part[building.rotating_count++] = number;
}

void sdbd_create_garden_build(SDBDT_building& building, const Roof_garden& garden) {
    constexpr float ABOVE_ROOF = -5;  // upwards is negative
    add_part(building, garden.lawn, SDBD_EARTH_COMP, GROUND, {0, 0, ABOVE_ROOF});
    for (const auto& tree : garden.trees)
        add_part(building, tree.part, SDBD_TREE_COMP, FRAME, {tree.x * HALF_WIDTH, tree.y * HALF_WIDTH, 0});
}

// ---- the disks in which aliens live: flat, round houses. A quarter of each disk, between the directions
// 270,000 and 360,000 (thousandths of a degree), is a garden under glass.

void add_disk_garden(SDBDT_building& building) {
    constexpr float FLOOR = -0.28f * sdbd_disk_height;
    add_part(building, SDBD_DISK_GARDEN1, SDBD_DISK_COMP, GROUND, {0, 0, FLOOR});
    for (int i = 0; i < 15; ++i) {
        // A random position away from the middle and the rim of the disk, and from the sides of the garden
        MTT_vector at = {float((0.2 + 0.6 * (mt_random() % 100) / 100) * sdbd_disk_inner_radius), 0, FLOOR};
        mt_rotate_point(at, 0, 0, mt_random() % 60'000 + 285'000);
        const SDBDT_part tree = SDBDT_part(SDBD_TREE1 + i % 3);  // three kinds in turn
        add_part(building, tree, SDBD_TREE_COMP, FRAME, at);
    }
}

void add_spacer(SDBDT_building& building, int part, const MTT_vector& at) {
    add_part(building, SDBDT_part(part), SDBD_SPACER_COMP, WALL, at);
}

void add_disk_pods(SDBDT_building& building) {
    constexpr int32_t APART = 11'250;  // 25 pods fill three quarters of the rim; the garden has the rest
    for (int i = 0; i < 25; ++i) {
        const double height = 0.32 + 0.045 * (mt_random() % 10);  // as a share of the disk's height
        MTT_vector at = {0.9f * sdbd_disk_radius, 0, float(-height * sdbd_disk_height)};
        mt_rotate_point(at, 0, 0, i * APART);
        add_spacer(building, SDBD_SPACER6 + mt_random() % 3, at);
    }
}

void add_stem_collars(SDBDT_building& building) {
    constexpr float STEM = sdbd_disk4_length - sdbd_disk_height;
    add_spacer(building, SDBD_SPACER5, {0, 0, 0.08f * STEM});
    add_spacer(building, SDBD_SPACER3, {0, 0, 0.4f * STEM});
    add_spacer(building, SDBD_SPACER6, {0, 0, 0.85f * STEM});
}

void sdbd_create_disk_build(SDBDT_building& building, SDBDT_type type) {
    constexpr float HEIGHT = sdbd_disk_height;
    constexpr SDBDT_part HOUSE = SDBD_DISK1, HOUSE_WITH_STEM = SDBD_DISK4;
    constexpr SDBDT_part GARDEN_FRAME = SDBD_DISK2, GARDEN_GLASS = SDBD_DISK3;
    // In the list of parts, slabs, landing pads and pods are called spacers.
    constexpr SDBDT_part SLAB = SDBD_SPACER4, LANDING_PAD = SDBD_SPACER9, MIDDLE_POD = SDBD_SPACER7;
    const bool on_ground = type == SDBD_GROUND_DISK;
    add_part(building, on_ground ? HOUSE : HOUSE_WITH_STEM, SDBD_DISK_COMP, WALL);
    add_part(building, GARDEN_FRAME, SDBD_DISK_COMP, FRAME);
    add_part(building, GARDEN_GLASS, SDBD_DISK_COMP, GLASS);
    add_disk_garden(building);
    add_disk_pods(building);
    add_spacer(building, MIDDLE_POD, {0, 0, -0.7f * HEIGHT});
    const SDBDT_part roof = type == SDBD_TOP_DISK ? LANDING_PAD : SLAB;
    add_spacer(building, roof, {0, 0, -(HEIGHT + sdbd_spacer4_height)});
    if (on_ground)
        add_spacer(building, SLAB, {0, 0, 0});  // below the disk
    else
        add_stem_collars(building);
}

// Creates an eighth of the glass ring around a spire, from parts of space stations. The axis of a station is
// y, but the axis of a spire is z. So this ring stands on its edge, until frbda1_add_ring turns it.
void sdbd_create_ring_build(SDBDT_building& building) {
    using enum SDSTT_part_id;
    constexpr float RADIUS = 900;  // of the ring: see sdst_add_ring8
    add_model(building, sdst_part(RING_FRAME1).mesh, SDBD_FOOT_COMP, FRAME, {0, 0, 0});
    add_model(building, sdst_part(RING_GLASS1).mesh, SDBD_FOOT_COMP, RN_ALPHA, {0, 0, 0});
    // The spacer hides the joint between two arcs. Half a turn directs its wider side outwards.
    add_model(building, sdst_part(SPACER_R1).mesh, SDBD_FOOT_COMP, WALL, {RADIUS, 0, 0}).z_angle = 180'000;
}

// ---- the collision shape

void sdbd_det_build_bounds(SDBDT_building& building) {
    SDT_comp_bounds& whole = building.whole.bounds;
    whole = {};
    whole.kind = CO_BOX;
    for (int i = 0; i < building.part_count; ++i) {
        const SDT_component& part = building.part[i];
        if (!sp_find_model(part.mesh)) continue;
        SDT_comp_bounds own;
        // The zeros are angles and sizes that a box doesn't need.
        sd_init_comp_bounds(part.mesh, own, whole.kind, 0, 0, 0, 0, 0);
        for (float MTT_vector::*axis : {&MTT_vector::x, &MTT_vector::y, &MTT_vector::z}) {
            whole.low.*axis = std::min(whole.low.*axis, own.low.*axis + part.position.*axis);
            whole.high.*axis = std::max(whole.high.*axis, own.high.*axis + part.position.*axis);
        }
        whole.radius = std::max(whole.radius, own.radius + mt_vector_length(part.position));
    }
    building.whole.radius = whole.radius;
}

// Returns 0 if the building type collides as a box.
float det_cylinder_radius(SDBDT_type type, float whole_radius) {
    if (type == SDBD_ROUND_STOREY || type == SDBD_RING_STOREY) return HALF_WIDTH;
    if (type >= SDBD_SQUARE_TOP && type <= SDBD_BUTTRESSED_TOP) return HALF_WIDTH;
    if (type >= SDBD_GROUND_DISK && type <= SDBD_TOP_DISK) return 1.1f * sdbd_disk_radius;
    if (type == SDBD_SPIRE) return 2 * sdbd_elevator_radius;
    return type == SDBD_SPIRE_RING ? whole_radius : 0;
}

}  // namespace

void sdbd_create_build(SDBDT_type type, SDBDT_building& building) {
    UT_TRACE("Creating Building %d", type);
    building.part_count = building.rotating_count = 0;
    building.texture = sdbd_build_texture;
    for (const Placed_part& p : PLACED_PARTS)
        if (p.type == type) add_part(building, p.part, p.comp_type, p.pass, p.position);
    if (type >= SDBD_ROOF_GARDEN && type < SDBD_GROUND_DISK)
        sdbd_create_garden_build(building, ROOF_GARDENS[type - SDBD_ROOF_GARDEN]);
    if (type >= SDBD_GROUND_DISK && type <= SDBD_TOP_DISK) sdbd_create_disk_build(building, type);
    if (type == SDBD_SPIRE_RING) sdbd_create_ring_build(building);

    sdbd_det_build_bounds(building);
    SDT_comp_bounds& shape = building.whole.bounds;
    shape.first_size = det_cylinder_radius(type, shape.radius);
    if (shape.first_size > 0) shape.kind = CO_CYLINDER;  // otherwise the shape stays a box
}
