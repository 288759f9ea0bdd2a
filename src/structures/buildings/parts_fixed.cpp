// parts_fixed.cpp: the parts that are the same in every system but for their texture: railway, foundations,
// the aliens' disks and spires, and the landing base.
#include <cmath>
#include <iterator>

#include "device/picture/bmp_list.h"
#include "mesh/cylinder.h"
#include "structures/buildings/building_local.h"
#include "structures/glazing.h"
#include "structures/station/station_parts.h"

static constexpr float W = sdbd_unit_width, H = sdbd_unit_height;

// ---- models that are only stretched

static SDT_poly_def fit_model(SDT_poly_def model, uint16_t texture, const MTT_vector& size) {
    model.texture = texture;
    sdbd_fit(model, size);
    return model;
}

static void start_tubes(float width) {  // one for each direction of travel; they touch above the origin
    SDT_poly_def tube = fit_model(sdst_canopy_model, BM_METAL_SLOT, {width, width, 2 * W});
    sdbd_move(tube, {-W / 8, 0, W});
    sdbd_start();
    for (const int32_t angle : {0, 180'000}) {
        SDT_poly_def placed = tube;
        sdbd_turn(placed, 0, angle, 0);
        sdbd_turn(placed, 270'000, 0, 0);
        sdbd_add(placed);
    }
}

void sdbd_create_rw_canopies() {
    // A frame stands off its panes only as far as it is pushed away from the origin: not at all where the
    // tubes touch. So the panes lie further in, and no further than the frames hide.
    constexpr float GAP = 0.15f;
    start_tubes(W / 8 - GAP);
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish(SDBD_RW_G_CANOPY1);
    start_tubes(W / 8);
    sd_cut_frame(sd_work_poly);
    sdbd_finish(SDBD_RW_F_CANOPY1, 50);
}

void sdbd_create_pylon() {
    sdbd_finish_piece(SDBD_PYLON1, fit_model(sdbd_models.pylon, BM_METAL_SLOT, {W / 25, W / 25, H}), 50);
}

void sdbd_create_foundations() {
    constexpr float DEPTH = 540;  // down to the lowest ground that a city may stand on
    for (int i = 0; i < 2; ++i) {
        SDT_poly_def block =
            fit_model(sdbd_models.foundations[i], BM_FOUNDATION_SLOT, {W, W, DEPTH + sdbd_ground_offset});
        sdbd_move(block, {0, 0, DEPTH});
        sdbd_finish_piece(SDBDT_part(SDBD_FOUNDATION1 + i), block, 50);
    }
}

void sdbd_create_screen() {
    SDT_poly_def screen = fit_model(sdst_screen_model, BM_ADVERT_SLOT, {36, 24.75f, 5});
    sdbd_turn(screen, 270'000, 0, 0);
    sdbd_finish_piece(SDBD_SCREEN1, screen);
}

// ---- disks

void sdbd_create_tiers() {
    const auto oval = [](int32_t profile, float size) {
        return sdbd_create_cyl_part({30, profile, size * 15 * W, H / 2, 0, size * 10 * W, size * 10 * W});
    };
    sdbd_start();
    sdbd_add(oval(SDBD_TIER_PROFILE, 0.95f), {0, 0, -H / 2});
    sdbd_add(oval(SDBD_SPACER_PROFILE, 1));
    sdbd_finish(SDBD_TIER1);
}

// A quarter of each disk is a garden under glass.
void sdbd_create_disks() {
    constexpr float R = sdbd_disk_radius, D = sdbd_disk_height;
    const auto finish_open = [](SDBDT_part part, SDT_poly_def disk) {
        sd_scale_vertices_in_box(disk.vertex_count, disk.vertices, {1, R + 1, 1, R + 1, -D, -0.3f * D}, 0.1f,
                                 0.1f, 1);
        sdbd_finish_piece(part, disk);
    };
    const auto start_quarter = [](float gap) {  // to floor and roof
        SDT_poly_def disk =
            sdbd_create_cyl_part({16, SDBD_DISK_PROFILE, sdbd_disk_inner_radius, D - 2 * gap, -gap});
        sd_delete_faces_outside_box(disk.vertices, disk.face_count, disk.faces, {0, R, 0, R, -R, R});
        sdbd_start();
        sdbd_add(disk);
    };
    finish_open(SDBD_DISK1, sdbd_create_cyl_part({16, SDBD_DISK_PROFILE, R, D}));
    start_quarter(1);
    sd_cut_frame(sd_work_poly);
    sdbd_finish(SDBD_DISK2);
    start_quarter(2);
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish(SDBD_DISK3);
    finish_open(SDBD_DISK4,
                sdbd_create_cyl_part({16, SDBD_STEM_DISK_PROFILE, R, sdbd_disk4_length, -D, R, R, 180'000}));
    sdbd_finish_piece(SDBD_DISK5, sdbd_create_cyl_part({4, SDBD_DISK_PROFILE, R, D}));
}

// ---- spires

void sdbd_create_elevators() {
    constexpr float E = sdbd_elevator_height, R = sdbd_elevator_radius;
    sdbd_start();  // the shaft; its middle third is left to a lens of glass
    for (const float z : {-(E - E / 3), 0.0f})
        sdbd_add(sdbd_create_cyl_part({10, SDBD_SHAFT_PROFILE, R, E / 3, z}));
    for (const float height : {E, E / 3, 2 * E / 3})
        sdbd_add(sdbd_create_cyl_part({10, SDBD_SPACER_PROFILE, 1.2f * R, 0.1f * E, 0.05f * E - height}));
    sdbd_finish(SDBD_ELEVATOR1);

    const SDT_poly_def lens = sdbd_create_cyl_part({10, SDBD_LENS_PROFILE, 2 * R, E / 3, E / 6});
    sdbd_start();
    sdbd_add(lens);
    sd_cut_frame(sd_work_poly);
    sdbd_finish(SDBD_ELEVATOR2);
    sdbd_start();
    sdbd_add(lens);
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish(SDBD_ELEVATOR3);

    // The arm slopes down to the stem of the disk that it carries, clear of the landing pad on top.
    const SDBDT_sweep arm = {10, SDBD_TUBE_PROFILE, H / 2, 7 * W, 0, 0.25f * H, 0.75f * H, 110'000};
    sdbd_finish_piece(SDBD_ELEVATOR4, sdbd_create_taper_part(arm, 0.25f));

    constexpr MTT_vector OUTLINE[] = {{-5, 2, 0}, {-2, 4, 0},  {1, 4.5f, 0}, {1, -7, 0},
                                      {0, -3, 0}, {-1, -1, 0}, {-2, 0, 0},   {-4, 1, 0}};
    SDT_poly_def foot = sdbd_create_cyl_part({std::size(OUTLINE), SDBD_SPACER_PROFILE, 5, 5});
    sd_shape_segments_to_outline(foot, OUTLINE, std::size(OUTLINE));
    sdbd_move(foot, {-1, -2, 2.5f});
    sdbd_turn(foot, 270'000, 0, 0);
    sdbd_fit(foot, {1.2f * E, 0.5f * W, 2 * E});
    sdbd_turn(foot, 0, 0, 270'000);
    sd_remap_face_tex_coords(foot.face_count, foot.faces, {{141, 150, 199, 250}, {141, 0, 199, 108}});
    sdbd_finish_piece(SDBD_ELEVATOR5, foot);
}

// ---- the landing base

MTT_vector sdbd_lpad_points[SDBD_LPAD_POINTS];
float sdbd_lpad_extent;

static constexpr float PAD = sdbd_lpad_radius;
static constexpr MTT_vector LOOKOUT = {0, sdbd_lpad_reach - 3.75f * PAD, -15 * H};

static void add_beside_each_pad(const SDT_poly_def& piece) {
    for (const MTT_vector& p : sdbd_lpad_points) sdbd_add(piece, {p.x, p.y - 0.85f * PAD, p.z + 20});
}

// A drum; its top has a picture of its own, which shows a quarter from the middle in its first texel
// outwards.
static void make_pad(SDT_poly_def& drum, SDT_poly_def& top) {
    constexpr int SEGMENTS = 16, FACES = 5;  // of one segment, the top's last
    constexpr float TOP_RADIUS = 0.95f * PAD, LAST_TEXEL = 510;
    drum = sdbd_create_cyl_part({SEGMENTS, SDBD_PAD_PROFILE, PAD, PAD / 7.5f});
    top = drum;
    top.texture = BM_LANDING_PAD_SLOT;
    top.face_count = drum.face_count = 0;
    for (int i = 0; i < SEGMENTS; ++i) {
        SDT_face& face = top.faces[top.face_count++] = top.faces[FACES * i + FACES - 1];
        const SDT_face& alike = top.faces[i % (SEGMENTS / 4)];  // in the first quarter
        for (int k = 0; k < 3; ++k) {
            const MTT_vector& p = top.vertices[alike.corners[k]];
            face.texels[k] = {uint16_t(fabsf(p.x) / TOP_RADIUS * LAST_TEXEL),
                              uint16_t(fabsf(p.y) / TOP_RADIUS * LAST_TEXEL)};
        }
        for (int k = 0; k < FACES - 1; ++k) drum.faces[drum.face_count++] = drum.faces[FACES * i + k];
    }
    for (SDT_poly_def* part : {&drum, &top}) sdbd_move(*part, {0, -1.2f * PAD, 0});
}

static SDT_poly_def place_at_column(SDT_poly_def pad, int number) {
    constexpr struct {
        int32_t angle;
        float back, height;  // from the column's foot
    } PLACES[SDBD_LPAD_POINTS] = {
        {180'000, 2.2f * PAD, 10 * H}, {90'000, 2.7f * PAD, 12 * H}, {270'000, 2.7f * PAD, 12 * H}};
    sdbd_turn(pad, 0, 0, PLACES[number].angle);
    sdbd_move(pad, {0, sdbd_lpad_reach - PLACES[number].back, -PLACES[number].height});
    return pad;
}

static void add_pads(SDT_poly_def pad) {
    // The arm rises from the column into the pad's underside.
    const SDBDT_sweep sweep = {6, SDBD_TUBE_PROFILE, 0.08f * PAD, 1.4f * PAD,
                               0, 0.08f * PAD,       0.08f * PAD, 53'000};
    SDT_poly_def arm = sdbd_create_taper_part(sweep, 1.5f);
    sdbd_move(arm, {0, 0, 0.78f * PAD});
    sd_merge_poly_defs(pad, arm);
    for (int i = 0; i < SDBD_LPAD_POINTS; ++i) {
        constexpr int MIDDLE_OF_PAD = 5;  // a vertex of its profile
        const SDT_poly_def placed = place_at_column(pad, i);
        sdbd_add(placed);
        sdbd_lpad_points[i] = placed.vertices[MIDDLE_OF_PAD];
    }
}

static SDT_poly_def make_balcony(float upper) {
    return sdbd_create_cyl_part({8, SDBD_SPACER_PROFILE, PAD / 2, H / 2, H / 2, PAD / 4, upper});
}

static SDT_poly_def make_terminal() {  // an arch, a post and a balcony
    SDT_poly_def terminal = sdbd_create_bent_part(
        {6, SDBD_TUBE_PROFILE, PAD / 15, PAD / 1.5f, 0, PAD / 20, PAD / 20}, 180'000, PAD / 4);
    sdbd_turn(terminal, 180'000, 0, 0);
    SDT_poly_def piece =
        sdbd_create_cyl_part({6, SDBD_SPIKE_PROFILE, 0.08f * PAD, PAD / 1.5f, 0, 0.06f * PAD, 0.06f * PAD});
    sdbd_move(piece, {0, -PAD / 4, 0});
    sd_merge_poly_defs(terminal, piece);
    piece = make_balcony(PAD / 8);
    sdbd_move(piece, {0, -PAD / 4.2f, -PAD / 3});
    sd_merge_poly_defs(terminal, piece);
    return terminal;
}

static SDT_poly_def make_glass_roof() {
    constexpr int STRIPS = 6, RINGS = 7;  // of the model
    SDT_poly_def roof = *sd_find_profile(SDBD_CANOPY_PROFILE);
    sdbd_fit(roof, {H, PAD / 4, PAD});
    sd_bend_vertex_rings(roof.vertices, STRIPS, RINGS, false, 0, false, 0, 45'000, false, 1.5f * PAD);
    sdbd_turn(roof, 0, 247'500, 0);
    sdbd_move(roof, {0, 0, -1.5f * PAD});
    sdbd_turn(roof, 270'000, 0, 0);
    sdbd_move(roof, {0, -PAD / 4, -0.75f * H});
    return roof;
}

void sdbd_create_landing_pad() {
    SDT_poly_def drum, top;
    make_pad(drum, top);
    sdbd_start("LANDING PAD");
    const SDBDT_sweep column = {
        10, SDBD_SPIKE_PROFILE, PAD / 5, sdbd_lpad_height + 4 * H, 0, PAD / 5, PAD / 4, 30'000};
    sdbd_add(sdbd_create_cyl_part(column), {0, sdbd_lpad_reach, 4 * H});
    add_pads(drum);
    add_beside_each_pad(make_terminal());
    sdbd_add(make_balcony(0.75f * PAD), LOOKOUT);
    sdbd_lpad_extent = sd_work_poly.radius;
    sdbd_finish(SDBD_LPAD1);

    sdbd_start("LANDING PAD");
    for (int i = 0; i < SDBD_LPAD_POINTS; ++i) sdbd_add(place_at_column(top, i));
    sdbd_finish(SDBD_LPAD1_TOP);

    SDT_poly_def roof = make_glass_roof();
    sdbd_start("LANDING PAD");
    add_beside_each_pad(roof);
    sdbd_fit(roof, {0.75f * PAD, 1.1f * PAD, 1.25f * H});
    sdbd_add(roof, LOOKOUT + MTT_vector{0, 0.75f * PAD, 0.875f * H});
    sd_paint_as_glass(sd_work_poly);
    sdbd_finish(SDBD_LPAD1_GLASS);
    sd_cut_frame(sd_work_poly, 0.05f);
    sdbd_finish(SDBD_LPAD1_MESH);
}
