// parts_storeys.cpp: builds the parts that look different in each star system: slabs, pillars, railway stops,
// terraces and towers.
//
// The shapes are random, but a star system must always get the same shapes. So keep the order in which random
// numbers are drawn, and draw no others. Parts are built with z pointing down: they stand on z = 0 and rise
// towards -z.
#include "structures/buildings/building_local.h"

static constexpr float HALF_WIDTH = sdbd_unit_width, STOREY_HEIGHT = sdbd_unit_height;
static constexpr float UNLIMITED = 1e8f;  // for a side of a box at which clamp() must not cut anything off

// How many spheres may stand for the shape of a part in collisions.
constexpr int FEW_COLLISION_SPHERES = 4, MANY_COLLISION_SPHERES = 50;

// ---- slabs and pillars

static SDT_poly_def make_square_slab(float half_width, float height, float foot_z) {
    return sdbd_create_square_part({.segments = 4,
                                    .profile = SDBD_SPACER_PROFILE,
                                    .radius = half_width,
                                    .length = height,
                                    .foot_z = foot_z});
}

static SDT_poly_def make_round_slab(int segments, float radius, float height, float foot_z) {
    return sdbd_create_cyl_part({.segments = segments,
                                 .profile = SDBD_SPACER_PROFILE,
                                 .radius = radius,
                                 .length = height,
                                 .foot_z = foot_z});
}

static void sdbd_create_spacers() {
    // The upper side of these slabs lies on z = 0, and their lower side on z = `height` (z points down).
    const auto make_square = [](SDBDT_part part, float height) {
        const float foot_z = height;
        sdbd_make_part(part, make_square_slab(HALF_WIDTH, height, foot_z), FEW_COLLISION_SPHERES);
    };
    const auto make_round = [](SDBDT_part part, int segments, float radius, float height) {
        const float foot_z = height;
        sdbd_make_part(part, make_round_slab(segments, radius, height, foot_z), FEW_COLLISION_SPHERES);
    };
    // The middle of these slabs lies on z = 0.
    const auto make_centred = [](SDBDT_part part, float radius, float height) {
        const float foot_z = height / 2;
        sdbd_make_part(part, make_round_slab(8, radius, height, foot_z), FEW_COLLISION_SPHERES);
    };
    make_square(SDBD_SPACER1, STOREY_HEIGHT / 4);
    make_square(SDBD_SPACER2, sdbd_spacer2_height);
    make_round(SDBD_SPACER3, 8, sdbd_spacer3_width, sdbd_spacer3_height);
    make_round(SDBD_SPACER4, 16, 2 * HALF_WIDTH, sdbd_spacer4_height);
    make_round(SDBD_SPACER5, 16, 2 * HALF_WIDTH, STOREY_HEIGHT / 2);
    make_centred(SDBD_SPACER6, 0.6f * HALF_WIDTH, STOREY_HEIGHT / 2);
    make_centred(SDBD_SPACER7, 0.5f * HALF_WIDTH, STOREY_HEIGHT / 1.5f);
    make_centred(SDBD_SPACER8, 0.8f * HALF_WIDTH, STOREY_HEIGHT / 1.8f);

    // SDBD_SPACER9 is a landing pad. It has the shape of SDBD_SPACER4, but shows another piece of the
    // texture.
    SDT_poly_def pad = make_round_slab(16, 2 * HALF_WIDTH, sdbd_spacer4_height, sdbd_spacer4_height);
    sd_remap_face_tex_coords(pad.face_count, pad.faces, {{142, 150, 198, 249}, {141, 111, 255, 149}});
    sdbd_make_part(SDBD_SPACER9, pad);
}

namespace {
struct Pillar_style {
    int32_t profile;
    int segments;
    float half_width;  // only for terraces: the pillars of railway stops have a fixed width
};
}  // namespace

// Chooses the pillars of a star system's railway stops or terraces. Also builds a sample pillar,
// SDBD_PILLAR1. No building shows the sample; its size is only listed in the diagnostics log.
static Pillar_style sdbd_create_pillar() {
    Pillar_style style;
    style.profile = sdbd_det_pillar_type();
    style.segments = 4 + 2 * (mt_random() % 2);
    style.half_width = STOREY_HEIGHT / float(mt_random() % 4 + 4);
    sdbd_make_part(SDBD_PILLAR1,
                   sdbd_create_square_part({.segments = style.segments,
                                            .profile = style.profile,
                                            .radius = style.half_width,
                                            .length = STOREY_HEIGHT - STOREY_HEIGHT / 4}),
                   MANY_COLLISION_SPHERES);
    return style;
}

// Cuts off what lies outside the box, by moving vertices to its surface.
static void clamp(SDT_poly_def& piece, const SDT_box& box) {
    sd_clamp_vertices_to_box(piece.vertex_count, piece.vertices, piece.face_count, piece.faces, box);
}

// ---- railway stops

// Railway stops fill the whole length of their cell (along y), but not its whole width.
static constexpr float STOP_HALF_X = 0.8f * HALF_WIDTH;
static constexpr float STOP_CEILING = STOREY_HEIGHT / 3;                  // thickness of the ceiling
static constexpr float STOP_INNER_HEIGHT = STOREY_HEIGHT - STOP_CEILING;  // from the floor to the ceiling

static void add_at_both_ends(const SDT_poly_def& piece, float z) {
    for (const float y : {0.6f * HALF_WIDTH, -0.6f * HALF_WIDTH}) sdbd_add_piece(piece, {0, y, z});
}

static void add_stop_ceiling() {
    SDT_poly_def ceiling = make_square_slab(HALF_WIDTH, STOP_CEILING, STOP_CEILING);
    for (int i = 0; i < ceiling.vertex_count; ++i) ceiling.vertices[i].x *= 0.8f;  // to STOP_HALF_X
    sdbd_add_piece(ceiling, {0, 0, -STOREY_HEIGHT});
}

static constexpr float STOP_PILLAR = STOP_HALF_X / 5;  // half the width of a pillar

static void add_stop_pillars(const SDT_poly_def& pillar) {
    constexpr float X = STOP_HALF_X - 1.6f * STOP_PILLAR, Y = HALF_WIDTH - 1.6f * STOP_PILLAR;
    for (const MTT_vector& corner : {MTT_vector{-X, -Y, 0}, {X, -Y, 0}, {X, Y, 0}, {-X, Y, 0}})
        sdbd_add_piece(pillar, corner);
}

static void create_track_hall(const SDT_poly_def& pillar) {
    SDT_poly_def wall = sdbd_create_square_part({.segments = 4,
                                                 .profile = sdbd_det_base_type(),
                                                 .radius = 0.75f * HALF_WIDTH,
                                                 .length = STOP_INNER_HEIGHT});
    constexpr float THIN = 0.27f * STOP_HALF_X;  // the track runs between two thin walls
    clamp(wall, {-THIN, THIN, -UNLIMITED, UNLIMITED, -UNLIMITED, UNLIMITED});
    sdbd_start_part();
    add_stop_ceiling();
    for (const float x : {STOP_HALF_X / 2, -STOP_HALF_X / 2}) sdbd_add_piece(wall, {x, 0, 0});
    add_stop_pillars(pillar);
    sdbd_finish_part(SDBD_RW_BASE1);
}

// Railway stops contain drums, upright solids of a random shape. The radius of a drum is `least` plus up to
// ten times `step`, both as shares of HALF_WIDTH.
static SDBDT_solid choose_drum(double least, double step) {
    const int32_t profile = sdbd_det_base_type();
    const float radius = float((least + mt_random() % 11 * step) * HALF_WIDTH);
    const int segments = mt_random() % 3 * 2 + 4;
    return {.segments = segments, .profile = profile, .radius = radius, .length = STOP_INNER_HEIGHT};
}

static SDT_poly_def make_drum_spire(const SDBDT_solid& drum, float height) {
    return sdbd_create_cyl_part({.segments = drum.segments,
                                 .profile = sdbd_det_spire_type(),
                                 .radius = drum.radius,
                                 .length = height});
}

// A low house with a pointed roof stands on top of each railway stop.
static SDT_poly_def make_stop_house() {
    constexpr float HEIGHT = STOP_INNER_HEIGHT / 2;
    SDT_poly_def house = sdbd_create_square_part(
        {.segments = 4, .profile = sdbd_det_base_type(), .radius = HALF_WIDTH, .length = HEIGHT});
    sdbd_fit_to_size(house, {0.9f * STOP_HALF_X, 0.9f * HALF_WIDTH, HEIGHT});
    // Raise the last vertex of each of the four sides, which is the tip of the roof.
    const int points = house.vertex_count / 4;
    for (int i = points - 1; i < house.vertex_count; i += points) house.vertices[i].z *= 2.5f;
    return house;
}

static void create_drum_storey(const SDBDT_solid& large_drum, const SDBDT_solid& small_drum,
                               const SDT_poly_def& pillar) {
    sdbd_start_part();
    sdbd_add_piece(sdbd_create_cyl_part(large_drum));
    add_stop_ceiling();
    add_at_both_ends(sdbd_create_cyl_part(small_drum), 0);
    add_stop_pillars(pillar);
    sdbd_finish_part(SDBD_RW_BASE2);
}

static void create_stop_roof(const SDBDT_solid& large_drum, const SDBDT_solid& small_drum) {
    sdbd_start_part();
    sdbd_add_piece(sdbd_create_cyl_part(large_drum));
    add_at_both_ends(sdbd_create_cyl_part(small_drum), 0);
    sdbd_add_piece(make_drum_spire(large_drum, STOREY_HEIGHT), {0, 0, -STOP_INNER_HEIGHT});
    add_at_both_ends(make_drum_spire(small_drum, STOREY_HEIGHT / 2), -STOP_INNER_HEIGHT);
    sdbd_add_piece(make_stop_house());
    sdbd_finish_part(SDBD_RW_BASE3);
}

static void sdbd_create_rw_bases(const Pillar_style& style) {
    const SDT_poly_def pillar = sdbd_create_square_part({.segments = style.segments,
                                                         .profile = style.profile,
                                                         .radius = STOP_PILLAR,
                                                         .length = STOP_INNER_HEIGHT});
    sdbd_make_part(SDBD_RW_PILLAR1, pillar, MANY_COLLISION_SPHERES);
    create_track_hall(pillar);
    const SDBDT_solid small_drum = choose_drum(0.25, 0.005);
    const SDBDT_solid large_drum = choose_drum(0.55, 0.01);
    create_drum_storey(large_drum, small_drum, pillar);
    create_stop_roof(large_drum, small_drum);
}

// ---- terraces

namespace {
// A terrace is a storey with a house that stands back from the road, under a roof on pillars. All terraces of
// a star system have the same style.
struct Terrace_style {
    int32_t house_profile, roof_profile;
    float set_back;  // distance between the edge of the plot at the road and the house
};
}  // namespace
// The floor of a terrace lies at this z, because its origin is the lower side of the roof.
static constexpr float TERRACE_INNER_HEIGHT = STOREY_HEIGHT - sdbd_terrace_height;

// The road lies on the +y side of the terrace; at a corner, there is another road on the +x side.
static void add_terrace_house(const Terrace_style& style, bool corner) {
    // The roof and the house may only jut out over a road, not over the neighbouring plots.
    const SDT_box plot = {.min_x = -HALF_WIDTH,
                          .max_x = corner ? UNLIMITED : HALF_WIDTH,
                          .min_y = -HALF_WIDTH,
                          .max_y = UNLIMITED,
                          .min_z = -UNLIMITED,
                          .max_z = UNLIMITED};
    SDT_poly_def roof = sdbd_create_square_part_fit({.segments = 4,
                                                     .profile = style.roof_profile,
                                                     .radius = 1.1f * HALF_WIDTH,
                                                     .length = sdbd_terrace_height},
                                                    HALF_WIDTH);
    clamp(roof, plot);
    SDT_poly_def house = sdbd_create_square_part({.segments = 4,
                                                  .profile = style.house_profile,
                                                  .radius = HALF_WIDTH,
                                                  .length = TERRACE_INNER_HEIGHT});
    sdbd_move(house, {corner ? -style.set_back : 0, -style.set_back, TERRACE_INNER_HEIGHT});
    clamp(house, plot);
    // With a road on only one side, the house fills the whole width and touches the houses beside it.
    if (!corner) sd_push_vertices_to_half_size(house.vertex_count, house.vertices, HALF_WIDTH, 0, 0);
    sdbd_add_piece(house);
    sdbd_add_piece(roof);
}

// The pillars stand on the sides that face a road. Slender pillars stand closer together.
static void add_terrace_pillars(const SDT_poly_def& pillar, float half_width, bool corner) {
    const float edge = HALF_WIDTH - 1.25f * half_width;  // just inside the roof's edge
    const bool slender = HALF_WIDTH / half_width > 4;
    sdbd_add_piece(pillar, {edge, edge, TERRACE_INNER_HEIGHT});
    if (corner) sdbd_add_piece(pillar, {edge, -edge, TERRACE_INNER_HEIGHT});
    sdbd_add_piece(pillar, {-edge, edge, TERRACE_INNER_HEIGHT});
    if (slender) sdbd_add_piece(pillar, {0, edge, TERRACE_INNER_HEIGHT});
    if (slender && corner) sdbd_add_piece(pillar, {edge, 0, TERRACE_INNER_HEIGHT});
}

static void sdbd_create_terraces(const Pillar_style& pillar_style) {
    Terrace_style style;
    style.house_profile = sdbd_det_base_type();
    style.roof_profile = sdbd_det_terrace_type();
    style.set_back = float((0.5 + mt_random() % 6 / 10.0) * HALF_WIDTH);
    const SDT_poly_def pillar = sdbd_create_square_part({.segments = pillar_style.segments,
                                                         .profile = pillar_style.profile,
                                                         .radius = pillar_style.half_width,
                                                         .length = TERRACE_INNER_HEIGHT});
    sdbd_make_part(SDBD_TERRACE_PILLAR1, pillar, MANY_COLLISION_SPHERES);
    for (const bool corner : {true, false}) {
        sdbd_start_part();
        add_terrace_house(style, corner);
        add_terrace_pillars(pillar, pillar_style.half_width, corner);
        sdbd_finish_part(corner ? SDBD_TERRACE1 : SDBD_TERRACE2);
    }
}

// ---- towers

// Inner heights of a storey: without the slab that is its ceiling.
static constexpr float SQUARE_INNER_HEIGHT = STOREY_HEIGHT - sdbd_spacer2_height,
                       ROUND_INNER_HEIGHT = STOREY_HEIGHT - sdbd_spacer3_height;

static void add_at_corners(const SDT_poly_def& piece, float distance) {
    for (const float y : {-distance, distance})
        for (const float x : {-distance, distance}) sdbd_add_piece(piece, {x, y, 0});
}

// The top of a tower has a large spire, and a small spire on each of its four turrets. `tower` and `turret`
// are half their widths, `corner` is the turrets' distance from the tower's axis along x and y.
static void create_top(SDBDT_part part, int sides, float turret, float tower, float corner) {
    // With 8 sides, the spires become wider than the walls below them. Don't correct this: players know these
    // towers.
    const SDT_poly_def small_spire = sdbd_create_square_part(
        {.segments = sides, .profile = sdbd_det_spire_type(), .radius = turret, .length = STOREY_HEIGHT});
    sdbd_start_part();
    sdbd_add_piece(sdbd_create_square_part(
        {.segments = sides, .profile = sdbd_det_spire_type(), .radius = tower, .length = 2 * STOREY_HEIGHT}));
    add_at_corners(small_spire, corner);
    sdbd_finish_part(part);
}

static SDT_poly_def make_square_walls(int32_t profile, float half_width) {
    return sdbd_create_square_part(
        {.segments = 4, .profile = profile, .radius = half_width, .length = SQUARE_INNER_HEIGHT});
}

static SDT_poly_def make_round_walls(int32_t profile, float radius) {
    return sdbd_create_cyl_part(
        {.segments = 8, .profile = profile, .radius = radius, .length = ROUND_INNER_HEIGHT});
}

// Builds square towers with a turret at each corner, and the walls of plain blocks (SDBD_TW_BASE1).
static void sdbd_create_tower1_parts() {
    constexpr int SIDES = 4;
    constexpr float TOWER = 0.75f * HALF_WIDTH, TURRET = 0.25f * HALF_WIDTH;  // half their widths
    constexpr float CORNER = 0.7f * HALF_WIDTH;  // distance of the turrets from the middle, along x and y
    sdbd_make_part(SDBD_TW_BASE1, make_square_walls(sdbd_det_base2_type(), HALF_WIDTH),
                   FEW_COLLISION_SPHERES);

    const SDT_poly_def turret = make_square_walls(sdbd_det_base_type(), TURRET);
    constexpr float THICKNESS = sdbd_spacer2_height;  // of the ceiling
    const SDT_poly_def ceiling = make_square_slab(HALF_WIDTH, THICKNESS, THICKNESS);
    sdbd_start_part();
    sdbd_add_piece(make_square_walls(sdbd_det_base2_type(), TOWER));
    sdbd_add_piece(ceiling, {0, 0, -STOREY_HEIGHT});
    add_at_corners(turret, CORNER);
    sdbd_finish_part(SDBD_TW_MID1);

    create_top(SDBD_TW_TOP1, SIDES, TURRET, TOWER, CORNER);
}

static void add_round_ceiling() {
    sdbd_add_piece(
        make_round_slab(8, sdbd_spacer3_width, sdbd_spacer3_height, sdbd_spacer3_height - STOREY_HEIGHT));
}

// Builds round towers with four turrets.
static void sdbd_create_tower3_parts() {
    constexpr int SIDES = 8;
    constexpr float TOWER = 0.6f * HALF_WIDTH, TURRET = 0.2f * HALF_WIDTH;  // radii
    constexpr float CORNER = 0.45f * HALF_WIDTH;
    const SDT_poly_def turret = make_round_walls(sdbd_det_base_type(), TURRET);
    sdbd_start_part();
    sdbd_add_piece(make_round_walls(sdbd_det_base2_type(), TOWER));
    add_round_ceiling();
    add_at_corners(turret, CORNER);
    sdbd_finish_part(SDBD_TW_MID3);

    create_top(SDBD_TW_TOP3, SIDES, TURRET, TOWER, CORNER);
}

static void create_tower_ring() {
    constexpr float RADIUS = 0.95f * HALF_WIDTH;
    const int32_t profile = sdbd_det_ring_type();
    const float thickness = float((0.2 + 0.02 * (mt_random() % 11)) * ROUND_INNER_HEIGHT);
    sdbd_start_part();
    sdbd_add_piece(sdbd_create_cyl_part({.segments = 14,
                                         .profile = profile,
                                         .radius = RADIUS,
                                         .length = thickness,
                                         .foot_z = thickness / 2}));
    SDBDT_solid spoke = {
        .segments = 6, .profile = SDBD_SPOKE_PROFILE, .radius = 0.4f * thickness, .length = 0.7f * RADIUS};
    for (const int32_t angle : {90'000, 270'000}) {
        spoke.x_angle = angle;
        sdbd_add_piece(sdbd_create_cyl_part(spoke));
    }
    sdbd_finish_part(SDBD_TW_RING1, MANY_COLLISION_SPHERES);
}

// Builds plain round towers, and the ring that turns around them.
static void sdbd_create_tower5_parts() {
    constexpr float RADIUS = 0.75f * HALF_WIDTH;
    sdbd_start_part();
    sdbd_add_piece(make_round_walls(SDBD_BODY_PROFILE, RADIUS));
    add_round_ceiling();
    sdbd_finish_part(SDBD_TW_MID5, FEW_COLLISION_SPHERES);
    const SDT_poly_def spire = sdbd_create_cyl_part(
        {.segments = 8, .profile = sdbd_det_spire_type(), .radius = RADIUS, .length = 2 * STOREY_HEIGHT});
    sdbd_make_part(SDBD_TW_TOP5, spire, FEW_COLLISION_SPHERES);
    create_tower_ring();
}

static constexpr float DIAGONAL = 1.414f;  // of a square with sides of 1

// Adds a buttress at each corner of a slim tower. The buttresses are `size` times as wide as the model
// `buttress`.
static void add_buttresses(const SDT_poly_def& buttress, float size) {
    for (const int32_t angle : {45'000, 135'000, 225'000, 315'000}) {
        SDT_poly_def piece = buttress;
        sd_scale_vertices_in_box(piece.vertex_count, piece.vertices,
                                 {-UNLIMITED, UNLIMITED, -UNLIMITED, UNLIMITED, -UNLIMITED, UNLIMITED}, size,
                                 size, 1);
        sdbd_move(piece, {0, -0.45f * HALF_WIDTH * DIAGONAL, 0});
        sdbd_turn(piece, 0, 0, angle);
        sdbd_add_piece(piece);
    }
}

// Slim towers have a square core with a buttress at each corner. The buttresses get smaller from storey to
// storey.
static void sdbd_create_tower6_parts() {
    constexpr float CORE = 0.55f * HALF_WIDTH;              // half the width of the core
    constexpr float THICKNESS = sdbd_spacer2_height;        // of the ceiling, which is the top of the storey
    constexpr float CEILING_Z = THICKNESS - STOREY_HEIGHT;  // z of its lower side; negative z is up
    const SDT_poly_def ceiling = make_square_slab(0.6f * HALF_WIDTH, THICKNESS, CEILING_Z);
    const SDT_poly_def buttress =
        sdbd_copy_buttress({0.1f * HALF_WIDTH, 0.5f * HALF_WIDTH * DIAGONAL, STOREY_HEIGHT});
    const SDT_poly_def core = make_square_walls(sdbd_det_base_type(), CORE);
    const SDT_poly_def spire = sdbd_create_square_part(
        {.segments = 4, .profile = sdbd_det_spire_type(), .radius = CORE, .length = 2 * STOREY_HEIGHT});
    sdbd_make_part(SDBD_TW_TOP6, spire, MANY_COLLISION_SPHERES);

    int part = SDBD_TW_MID6A;
    for (const float size : {1.0f, 0.85f, 0.7f, 0.55f, 0.4f}) {
        sdbd_start_part();
        sdbd_add_piece(ceiling);
        sdbd_add_piece(core);
        add_buttresses(buttress, size);
        sdbd_finish_part(SDBDT_part(part++));
    }
}

// The coarse models are for buildings far away. They are built with the same random numbers as the fine ones,
// so that the two models of a part fit each other. The fine models come last: sdbd_making_coarse_models must
// be false afterwards.
void sdbd_create_storeys() {
    const MTT_random_state random = mt_save_random_state();
    for (const bool coarse : {true, false}) {
        sdbd_making_coarse_models = coarse;
        mt_restore_random_state(random);
        sdbd_create_spacers();
        sdbd_create_rw_bases(sdbd_create_pillar());
        sdbd_create_terraces(sdbd_create_pillar());
        sdbd_create_tower1_parts();
        sdbd_create_tower3_parts();
        sdbd_create_tower5_parts();
        sdbd_create_tower6_parts();
    }
}
