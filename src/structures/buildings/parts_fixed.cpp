// parts_fixed.cpp: builds the parts that have the same shape in every star system: the railway track,
// foundations, the disks and spires of aliens, and the landing base of human cities.
//
// Parts are built with z pointing down: they stand on z = 0 and rise towards -z.
#include <cmath>
#include <iterator>

#include "device/picture/bmp_list.h"
#include "mesh/cylinder.h"
#include "structures/buildings/building_local.h"
#include "structures/glazing.h"
#include "structures/station/station_parts.h"

static constexpr float HALF_WIDTH = sdbd_unit_width, STOREY_HEIGHT = sdbd_unit_height;
constexpr int COLLISION_SPHERES = 50;  // greatest number of spheres that stand for a part in collisions

// ---- models that are only scaled

static SDT_poly_def fit_model(SDT_poly_def model, uint16_t texture, const MTT_vector& size) {
    model.texture = texture;
    sdbd_fit_to_size(model, size);
    return model;
}

// The railway of a city has two tubes side by side, one for each direction of travel. With this radius, they
// touch in the middle of the track.
static constexpr float TUBE_RADIUS = HALF_WIDTH / 8;

// Adds the two tubes of the railway to a new part. They lie along the y axis. A tube is half a pipe, open
// below, and as long as a cell of the city's grid.
static void start_track_tubes(float radius) {
    constexpr float LENGTH = 2 * HALF_WIDTH;
    // The model lies along z, from 0 to -LENGTH. Move its middle to z = 0, and to one side of the track.
    SDT_poly_def first_tube = fit_model(sdst_canopy_model, BM_METAL_SLOT, {radius, radius, LENGTH});
    sdbd_move(first_tube, {-TUBE_RADIUS, 0, LENGTH / 2});
    SDT_poly_def second_tube = first_tube;
    sdbd_turn(second_tube, 0, 180'000, 0);  // half a turn brings it to the other side
    sdbd_start_part();
    for (SDT_poly_def* tube : {&first_tube, &second_tube}) {
        sdbd_turn(*tube, 270'000, 0, 0);  // from the z axis to the y axis
        sdbd_add_piece(*tube);
    }
}

void sdbd_create_rw_canopies() {
    constexpr float GAP = 0.15f;  // the glass is a little narrower than its frame, so that it lies inside
    start_track_tubes(TUBE_RADIUS - GAP);
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish_part(SDBD_RW_G_CANOPY1);
    start_track_tubes(TUBE_RADIUS);
    sd_cut_frame(sd_work_poly);
    sdbd_finish_part(SDBD_RW_F_CANOPY1, COLLISION_SPHERES);
}

void sdbd_create_pylon() {
    const MTT_vector size = {HALF_WIDTH / 25, HALF_WIDTH / 25, STOREY_HEIGHT};
    sdbd_make_part(SDBD_PYLON1, fit_model(sdbd_models.pylon, BM_METAL_SLOT, size), COLLISION_SPHERES);
}

void sdbd_create_foundations() {
    constexpr float DEPTH = 540;  // how far a block reaches below its origin, into the ground
    for (int i = 0; i < 2; ++i) {
        SDT_poly_def block = fit_model(sdbd_models.foundations[i], BM_FOUNDATION_SLOT,
                                       {HALF_WIDTH, HALF_WIDTH, DEPTH + sdbd_ground_offset});
        sdbd_move(block, {0, 0, DEPTH});
        sdbd_make_part(SDBDT_part(SDBD_FOUNDATION1 + i), block, COLLISION_SPHERES);
    }
}

void sdbd_create_screen() {
    SDT_poly_def screen = fit_model(sdst_screen_model, BM_ADVERT_SLOT, {36, 24.75f, 5});
    sdbd_turn(screen, 270'000, 0, 0);
    sdbd_make_part(SDBD_SCREEN1, screen);
}

// ---- disks

void sdbd_create_tiers() {
    const auto make_oval = [](int32_t profile, float scale) {
        return sdbd_create_cyl_part({.segments = 30,
                                     .profile = profile,
                                     .radius = scale * 15 * HALF_WIDTH,
                                     .length = STOREY_HEIGHT / 2,
                                     .radius_minus_y = scale * 10 * HALF_WIDTH,
                                     .radius_plus_y = scale * 10 * HALF_WIDTH});
    };
    sdbd_start_part();
    sdbd_add_piece(make_oval(SDBD_TIER_PROFILE, 0.95f), {0, 0, -STOREY_HEIGHT / 2});
    sdbd_add_piece(make_oval(SDBD_SPACER_PROFILE, 1));
    sdbd_finish_part(SDBD_TIER1);
}

// Aliens live in disks: flat, round houses. One quarter of a disk, where x and y are positive, is a garden.
// It has a glass cover in place of the roof and the outer wall.
static void make_open_disk(SDBDT_part part, SDT_poly_def disk) {
    constexpr float RADIUS = sdbd_disk_radius, HEIGHT = sdbd_disk_height;
    // The space above the garden's floor
    constexpr SDT_box ABOVE_GARDEN = {.min_x = 1,
                                      .max_x = RADIUS + 1,
                                      .min_y = 1,
                                      .max_y = RADIUS + 1,
                                      .min_z = -HEIGHT,
                                      .max_z = -0.3f * HEIGHT};
    // Move the roof and the wall close to the axis of the disk.
    constexpr float SHRINK = 0.1f;
    sd_scale_vertices_in_box(disk.vertex_count, disk.vertices, ABOVE_GARDEN, SHRINK, SHRINK, 1);
    sdbd_make_part(part, disk);
}

// Starts a part with the cover over a disk's garden: a quarter of a smaller disk. `gap` is how far the cover
// stays away from the top and the bottom of the disk.
static void start_garden_cover(float gap) {
    constexpr float RADIUS = sdbd_disk_radius;
    SDT_poly_def disk = sdbd_create_cyl_part({.segments = 16,
                                              .profile = SDBD_DISK_PROFILE,
                                              .radius = sdbd_disk_inner_radius,
                                              .length = sdbd_disk_height - 2 * gap,
                                              .foot_z = -gap});
    constexpr SDT_box GARDEN = {
        .min_x = 0, .max_x = RADIUS, .min_y = 0, .max_y = RADIUS, .min_z = -RADIUS, .max_z = RADIUS};
    sd_delete_faces_outside_box(disk.vertices, disk.face_count, disk.faces, GARDEN);
    sdbd_start_part();
    sdbd_add_piece(disk);
}

void sdbd_create_disks() {
    constexpr float RADIUS = sdbd_disk_radius, HEIGHT = sdbd_disk_height;
    constexpr float FRAME_GAP = 1, GLASS_GAP = 2;  // the glass lies inside its frame
    make_open_disk(SDBD_DISK1,
                   sdbd_create_cyl_part(
                       {.segments = 16, .profile = SDBD_DISK_PROFILE, .radius = RADIUS, .length = HEIGHT}));
    start_garden_cover(FRAME_GAP);
    sd_cut_frame(sd_work_poly);
    sdbd_finish_part(SDBD_DISK2);
    start_garden_cover(GLASS_GAP);
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish_part(SDBD_DISK3);
    // A disk on a stem. The profile has the stem on top, so turn the solid over.
    make_open_disk(SDBD_DISK4, sdbd_create_cyl_part({.segments = 16,
                                                     .profile = SDBD_STEM_DISK_PROFILE,
                                                     .radius = RADIUS,
                                                     .length = sdbd_disk4_length,
                                                     .foot_z = -HEIGHT,
                                                     .x_angle = 180'000}));
    sdbd_make_part(SDBD_DISK5,
                   sdbd_create_cyl_part(
                       {.segments = 4, .profile = SDBD_DISK_PROFILE, .radius = RADIUS, .length = HEIGHT}));
}

// ---- spires

// The spires of aliens are stacked from equal pieces: shafts with a lens, a bulge of glass, in the middle.
static constexpr float PIECE_HEIGHT = sdbd_elevator_height, SHAFT_RADIUS = sdbd_elevator_radius;
constexpr SDBDT_part SPIRE_SHAFT = SDBD_ELEVATOR1, SPIRE_LENS_FRAME = SDBD_ELEVATOR2,
                     SPIRE_LENS_GLASS = SDBD_ELEVATOR3, SPIRE_ARM = SDBD_ELEVATOR4,
                     SPIRE_FOOT = SDBD_ELEVATOR5;

static void create_shaft() {
    // The shaft's upper and lower third: z of the lower end of each. Upwards is negative.
    constexpr float UPPER_THIRD = -(PIECE_HEIGHT - PIECE_HEIGHT / 3), LOWER_THIRD = 0;
    sdbd_start_part();
    for (const float foot_z : {UPPER_THIRD, LOWER_THIRD})
        sdbd_add_piece(sdbd_create_cyl_part({.segments = 10,
                                             .profile = SDBD_SHAFT_PROFILE,
                                             .radius = SHAFT_RADIUS,
                                             .length = PIECE_HEIGHT / 3,
                                             .foot_z = foot_z}));
    // Flat collars at three heights: at the top of the shaft, and below and above the lens
    for (const float height : {PIECE_HEIGHT, PIECE_HEIGHT / 3, 2 * PIECE_HEIGHT / 3})
        sdbd_add_piece(sdbd_create_cyl_part({.segments = 10,
                                             .profile = SDBD_SPACER_PROFILE,
                                             .radius = 1.2f * SHAFT_RADIUS,
                                             .length = 0.1f * PIECE_HEIGHT,
                                             .foot_z = 0.05f * PIECE_HEIGHT - height}));
    sdbd_finish_part(SPIRE_SHAFT);
}

static void create_lens() {
    const SDT_poly_def lens = sdbd_create_cyl_part({.segments = 10,
                                                    .profile = SDBD_LENS_PROFILE,
                                                    .radius = 2 * SHAFT_RADIUS,
                                                    .length = PIECE_HEIGHT / 3,
                                                    .foot_z = PIECE_HEIGHT / 6});
    sdbd_start_part();
    sdbd_add_piece(lens);
    sd_cut_frame(sd_work_poly);
    sdbd_finish_part(SPIRE_LENS_FRAME);
    sdbd_start_part();
    sdbd_add_piece(lens);
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish_part(SPIRE_LENS_GLASS);
}

// The arm slopes down from the shaft of the spire to the stem of the disk.
static void create_spire_arm() {
    const SDBDT_solid arm = {.segments = 10,
                             .profile = SDBD_TUBE_PROFILE,
                             .radius = STOREY_HEIGHT / 2,
                             .length = 7 * HALF_WIDTH,
                             .radius_minus_y = 0.25f * STOREY_HEIGHT,
                             .radius_plus_y = 0.75f * STOREY_HEIGHT,
                             .x_angle = 110'000};
    constexpr float AT_SHAFT = 0.25f;  // at the shaft, the arm is a quarter as thick as at its other end
    sdbd_make_part(SPIRE_ARM, sdbd_create_taper_part(arm, AT_SHAFT));
}

// A foot is a flat, upright slab that leans against the shaft of the spire.
static void create_spire_foot() {
    constexpr MTT_vector OUTLINE[] = {{-5, 2, 0}, {-2, 4, 0},  {1, 4.5f, 0}, {1, -7, 0},
                                      {0, -3, 0}, {-1, -1, 0}, {-2, 0, 0},   {-4, 1, 0}};
    // Make a flat slab, and give it this outline.
    SDT_poly_def foot = sdbd_create_cyl_part(
        {.segments = std::size(OUTLINE), .profile = SDBD_SPACER_PROFILE, .radius = 5, .length = 5});
    sd_shape_segments_to_outline(foot, OUTLINE, std::size(OUTLINE));
    // Puts the side at the shaft on x = 0, and the middle of the slab's thickness on z = 0.
    sdbd_move(foot, {-1, -2, 2.5f});
    sdbd_turn(foot, 270'000, 0, 0);  // sets the slab upright
    sdbd_fit_to_size(foot, {1.2f * PIECE_HEIGHT, 0.5f * HALF_WIDTH, 2 * PIECE_HEIGHT});
    sdbd_turn(foot, 0, 0, 270'000);  // the foot now reaches from the shaft towards -y
    // The foot shows another piece of the texture than the slab from which it is made.
    sd_remap_face_tex_coords(foot.face_count, foot.faces, {{141, 150, 199, 250}, {141, 0, 199, 108}});
    sdbd_make_part(SPIRE_FOOT, foot);
}

void sdbd_create_elevators() {
    create_shaft();
    create_lens();
    create_spire_arm();
    create_spire_foot();
}

// ---- the landing base of human cities

MTT_vector sdbd_lpad_points[SDBD_LPAD_POINTS];
float sdbd_lpad_extent;

static constexpr float PAD_RADIUS = sdbd_lpad_radius;
// Position of a balcony near the top of the column.
static constexpr MTT_vector LOOKOUT = {0, sdbd_lpad_reach - 3.75f * PAD_RADIUS, -15 * STOREY_HEIGHT};

// The piece lies at the edge of each pad, and a little below the pad's surface (down is +z).
static void add_beside_each_pad(const SDT_poly_def& piece) {
    for (const MTT_vector& p : sdbd_lpad_points)
        sdbd_add_piece(piece, {p.x, p.y - 0.85f * PAD_RADIUS, p.z + 20});
}

// A landing pad consists of 16 segments, slices around its axis. Each has 5 faces, and the last of these
// belongs to the top of the pad.
constexpr int PAD_SEGMENTS = 16, PAD_FACES = 5;

static SDT_poly_def make_pad_drum(const SDT_poly_def& pad) {
    SDT_poly_def drum = pad;
    drum.face_count = 0;
    for (int i = 0; i < PAD_SEGMENTS * PAD_FACES; ++i)
        if (i % PAD_FACES != PAD_FACES - 1) drum.faces[drum.face_count++] = pad.faces[i];
    return drum;
}

// The texture shows a quarter of the pad's top, and is used for all four quarters. Its corner (0, 0) lies in
// the centre of the pad.
static SDT_poly_def make_pad_top(const SDT_poly_def& pad) {
    constexpr float RADIUS = 0.95f * PAD_RADIUS, EDGE_TEXEL = 510;
    const auto top_face = [&pad](int segment) { return pad.faces[PAD_FACES * segment + PAD_FACES - 1]; };
    SDT_poly_def top = pad;
    top.texture = BM_LANDING_PAD_SLOT;
    top.face_count = PAD_SEGMENTS;
    for (int i = 0; i < PAD_SEGMENTS; ++i) {
        top.faces[i] = top_face(i);
        const SDT_face in_first_quarter = top_face(i % (PAD_SEGMENTS / 4));
        for (int k = 0; k < 3; ++k) {
            const MTT_vector& corner = pad.vertices[in_first_quarter.corners[k]];
            top.faces[i].texels[k] = {uint16_t(fabsf(corner.x) / RADIUS * EDGE_TEXEL),
                                      uint16_t(fabsf(corner.y) / RADIUS * EDGE_TEXEL)};
        }
    }
    return top;
}

// Makes the two pieces of a landing pad: the drum, which is open above, and its top. They lie beside the
// origin, so that place_at_column can swing them around the column.
static void make_pad(SDT_poly_def& drum, SDT_poly_def& top) {
    const SDT_poly_def pad = sdbd_create_cyl_part({.segments = PAD_SEGMENTS,
                                                   .profile = SDBD_PAD_PROFILE,
                                                   .radius = PAD_RADIUS,
                                                   .length = PAD_RADIUS / 7.5f});
    drum = make_pad_drum(pad);
    top = make_pad_top(pad);
    for (SDT_poly_def* piece : {&drum, &top}) sdbd_move(*piece, {0, -1.2f * PAD_RADIUS, 0});
}

// A city's landing base is a leaning column with three landing pads around it. The foot of the column stands
// at this y, and the column leans towards -y.
static constexpr float COLUMN_Y = sdbd_lpad_reach;

static SDT_poly_def place_at_column(SDT_poly_def pad, int number) {
    constexpr struct {
        int32_t direction;     // from the column to the pad
        MTT_vector on_column;  // the point of the leaning column beside which the pad lies; negative z is up
    } PADS[SDBD_LPAD_POINTS] = {{180'000, {0, COLUMN_Y - 2.2f * PAD_RADIUS, -10 * STOREY_HEIGHT}},
                                {90'000, {0, COLUMN_Y - 2.7f * PAD_RADIUS, -12 * STOREY_HEIGHT}},
                                {270'000, {0, COLUMN_Y - 2.7f * PAD_RADIUS, -12 * STOREY_HEIGHT}}};
    sdbd_turn(pad, 0, 0, PADS[number].direction);
    sdbd_move(pad, PADS[number].on_column);
    return pad;
}

// The arm rises at a slant from the column to a landing pad.
static SDT_poly_def make_pad_arm() {
    constexpr float FOOT = 1.5f;  // the arm's foot, at the column, is 1.5 times as thick as its upper end
    SDT_poly_def arm = sdbd_create_taper_part({.segments = 6,
                                               .profile = SDBD_TUBE_PROFILE,
                                               .radius = 0.08f * PAD_RADIUS,
                                               .length = 1.4f * PAD_RADIUS,
                                               .x_angle = 53'000},
                                              FOOT);
    sdbd_move(arm, {0, 0, 0.78f * PAD_RADIUS});  // down (+z), until its upper end meets the pad
    return arm;
}

static void add_pads(SDT_poly_def pad) {
    sd_merge_poly_defs(pad, make_pad_arm());
    for (int i = 0; i < SDBD_LPAD_POINTS; ++i) {
        constexpr int CENTRE_VERTEX = 5;  // this vertex lies in the centre of the pad's surface
        const SDT_poly_def placed = place_at_column(pad, i);
        sdbd_add_piece(placed);
        sdbd_lpad_points[i] = placed.vertices[CENTRE_VERTEX];
    }
}

// A balcony is an oval slab. `plus_y` is how far it reaches towards +y.
static SDT_poly_def make_balcony(float plus_y) {
    return sdbd_create_cyl_part({.segments = 8,
                                 .profile = SDBD_SPACER_PROFILE,
                                 .radius = PAD_RADIUS / 2,
                                 .length = STOREY_HEIGHT / 2,
                                 .foot_z = STOREY_HEIGHT / 2,
                                 .radius_minus_y = PAD_RADIUS / 4,
                                 .radius_plus_y = plus_y});
}

// A tube in the shape of a U joins a terminal to its landing pad. Its ends point up (-z), and lie PAD_RADIUS
// / 4 away from its middle.
static SDT_poly_def make_terminal_tube() {
    constexpr int32_t HALF_CIRCLE = 180'000;
    SDT_poly_def tube = sdbd_create_bent_part({.segments = 6,
                                               .profile = SDBD_TUBE_PROFILE,
                                               .radius = PAD_RADIUS / 15,
                                               .length = PAD_RADIUS / 1.5f,
                                               .radius_minus_y = PAD_RADIUS / 20,
                                               .radius_plus_y = PAD_RADIUS / 20},
                                              HALF_CIRCLE, PAD_RADIUS / 4);
    sdbd_turn(tube, 180'000, 0, 0);  // turns the U over, so that its ends point up
    return tube;
}

// A terminal stands beside each landing pad: a post with a balcony, and a tube that leads from the foot of
// the post to the pad.
static SDT_poly_def make_terminal() {
    SDT_poly_def post = sdbd_create_cyl_part({.segments = 6,
                                              .profile = SDBD_SPIKE_PROFILE,
                                              .radius = 0.08f * PAD_RADIUS,
                                              .length = PAD_RADIUS / 1.5f,
                                              .radius_minus_y = 0.06f * PAD_RADIUS,
                                              .radius_plus_y = 0.06f * PAD_RADIUS});
    // Puts the post on one end of the U-shaped tube. The other end leads to the pad.
    sdbd_move(post, {0, -PAD_RADIUS / 4, 0});
    SDT_poly_def balcony = make_balcony(PAD_RADIUS / 8);
    sdbd_move(balcony, {0, -PAD_RADIUS / 4.2f, -PAD_RADIUS / 3});  // half way up the post

    SDT_poly_def terminal = make_terminal_tube();
    sd_merge_poly_defs(terminal, post);
    sd_merge_poly_defs(terminal, balcony);
    return terminal;
}

// The glass roof above the balcony of a terminal is half a pipe, open below, that curves along the edge of
// the balcony.
static SDT_poly_def make_glass_roof() {
    constexpr int32_t ARC = 45'000;
    constexpr float ARC_RADIUS = 1.5f * PAD_RADIUS;
    SDT_poly_def roof = *sd_find_profile(SDBD_CANOPY_PROFILE);
    sdbd_fit_to_size(roof, {STOREY_HEIGHT, PAD_RADIUS / 4, PAD_RADIUS});
    // Bend the roof to an arc around the y axis, and move the middle of this arc to the origin.
    sd_bend_canopy(roof, ARC, ARC_RADIUS);
    sdbd_turn(roof, 0, 270'000 - ARC / 2, 0);
    sdbd_move(roof, {0, 0, -ARC_RADIUS});
    // The arc still stands upright. Lay it flat, and lift it above the balcony (up is -z).
    sdbd_turn(roof, 270'000, 0, 0);
    sdbd_move(roof, {0, -PAD_RADIUS / 4, -0.75f * STOREY_HEIGHT});
    return roof;
}

static void add_column() {
    constexpr float UNDERGROUND = 4 * STOREY_HEIGHT;  // how far the column reaches below the origin
    const SDBDT_solid column = {.segments = 10,
                                .profile = SDBD_SPIKE_PROFILE,
                                .radius = PAD_RADIUS / 5,
                                .length = sdbd_lpad_height + UNDERGROUND,
                                .radius_plus_y = PAD_RADIUS / 4,
                                .x_angle = 30'000};  // how far the column leans
    sdbd_add_piece(sdbd_create_cyl_part(column), {0, COLUMN_Y, UNDERGROUND});
}

static void create_landing_base(const SDT_poly_def& pad) {
    sdbd_start_part("LANDING PAD");
    add_column();
    add_pads(pad);  // also sets sdbd_lpad_points, which the next call needs
    add_beside_each_pad(make_terminal());
    sdbd_add_piece(make_balcony(0.75f * PAD_RADIUS), LOOKOUT);
    sdbd_lpad_extent = sd_work_poly.radius;
    sdbd_finish_part(SDBD_LPAD1);
}

static void create_pad_tops(const SDT_poly_def& top) {
    sdbd_start_part("LANDING PAD");
    for (int i = 0; i < SDBD_LPAD_POINTS; ++i) sdbd_add_piece(place_at_column(top, i));
    sdbd_finish_part(SDBD_LPAD1_TOP);
}

static void create_landing_base_roofs() {
    SDT_poly_def roof = make_glass_roof();
    sdbd_start_part("LANDING PAD");
    add_beside_each_pad(roof);
    // The scaled roof lies beside the origin. The offset from LOOKOUT brings it over the balcony there.
    sdbd_fit_to_size(roof, {0.75f * PAD_RADIUS, 1.1f * PAD_RADIUS, 1.25f * STOREY_HEIGHT});
    sdbd_add_piece(roof, LOOKOUT + MTT_vector{0, 0.75f * PAD_RADIUS, 0.875f * STOREY_HEIGHT});
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish_part(SDBD_LPAD1_GLASS);
    // Make the frame from the same faces as the glass, which are still in sd_work_poly.
    constexpr float FRAME_WIDTH = 0.05f;
    sd_cut_frame(sd_work_poly, FRAME_WIDTH);
    sdbd_finish_part(SDBD_LPAD1_MESH);
}

void sdbd_create_landing_pad() {
    SDT_poly_def drum, top;
    make_pad(drum, top);
    create_landing_base(drum);
    create_pad_tops(top);
    create_landing_base_roofs();
}
