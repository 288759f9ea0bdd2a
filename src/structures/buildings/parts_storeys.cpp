// parts_storeys.cpp: the parts that give a system's cities their own look: slabs, pillars, railway stops,
// terraces and towers. Every random number counts, and so does their order.
#include "structures/buildings/building_local.h"

static constexpr float W = sdbd_unit_width, H = sdbd_unit_height;
static constexpr float FAR = 1e8f;  // a side of a box that clamps nothing

// ---- slabs and pillars

static SDT_poly_def make_square_slab(float width, float height, float shift) {
    return sdbd_create_square_part({4, SDBD_SPACER_PROFILE, width, height, shift});
}

static SDT_poly_def make_round_slab(int segments, float width, float height, float shift) {
    return sdbd_create_cyl_part({segments, SDBD_SPACER_PROFILE, width, height, shift});
}

static void sdbd_create_spacers() {
    constexpr int SPHERES = 4;
    const auto round = [](SDBDT_part part, int segments, float width, float height, float shift) {
        sdbd_finish_piece(part, make_round_slab(segments, width, height, shift), SPHERES);
    };
    sdbd_finish_piece(SDBD_SPACER1, make_square_slab(W, H / 4, H / 4), SPHERES);
    sdbd_finish_piece(SDBD_SPACER2, make_square_slab(W, sdbd_spacer2_height, sdbd_spacer2_height), SPHERES);
    round(SDBD_SPACER3, 8, sdbd_spacer3_width, sdbd_spacer3_height, sdbd_spacer3_height);
    round(SDBD_SPACER4, 16, 2 * W, sdbd_spacer4_height, sdbd_spacer4_height);
    round(SDBD_SPACER5, 16, 2 * W, H / 2, H / 2);
    round(SDBD_SPACER6, 8, 0.6f * W, H / 2, H / 4);
    round(SDBD_SPACER7, 8, 0.5f * W, H / 1.5f, H / 3);
    round(SDBD_SPACER8, 8, 0.8f * W, H / 1.8f, H / 3.6f);

    SDT_poly_def pad = make_round_slab(16, 2 * W, sdbd_spacer4_height, sdbd_spacer4_height);
    sd_remap_face_tex_coords(pad.face_count, pad.faces, {{142, 150, 198, 249}, {141, 111, 255, 149}});
    sdbd_finish_piece(SDBD_SPACER9, pad);
}

namespace {
struct Pillar {
    int32_t profile;
    int segments;
    float width;
};
}  // namespace

static Pillar sdbd_create_pillar() {
    Pillar p;
    p.profile = sdbd_det_pillar_type();
    p.segments = 4 + 2 * (mt_random() % 2);
    p.width = H / float(mt_random() % 4 + 4);
    sdbd_finish_piece(SDBD_PILLAR1, sdbd_create_square_part({p.segments, p.profile, p.width, H - H / 4}), 50);
    return p;
}

static void clamp(SDT_poly_def& piece, const SDT_box& box) {
    sd_clamp_vertices_to_box(piece.vertex_count, piece.vertices, piece.face_count, piece.faces, box);
}

// ---- railway stops: one with the track running into it, one without, and the roof of both

static void sdbd_create_rw_bases(const Pillar& style) {
    constexpr float WIDTH = 0.8f * W, PILLAR = WIDTH / 5, STOREY = H - H / 3;
    SDT_poly_def ceiling = make_square_slab(W, H / 3, H / 3);
    for (int i = 0; i < ceiling.vertex_count; ++i) ceiling.vertices[i].x *= 0.8f;
    const SDT_poly_def pillar = sdbd_create_square_part({style.segments, style.profile, PILLAR, STOREY});
    sdbd_finish_piece(SDBD_RW_PILLAR1, pillar, 50);
    const auto add_pillars = [&pillar] {
        constexpr float X = WIDTH - 1.6f * PILLAR, Y = W - 1.6f * PILLAR;
        for (const MTT_vector& at : {MTT_vector{-X, -Y, 0}, {X, -Y, 0}, {X, Y, 0}, {-X, Y, 0}})
            sdbd_add(pillar, at);
    };
    const auto add_pair = [](const SDT_poly_def& piece, float z) {
        for (const float y : {0.6f * W, -0.6f * W}) sdbd_add(piece, {0, y, z});
    };

    SDT_poly_def wall = sdbd_create_square_part({4, sdbd_det_base_type(), 0.75f * W, STOREY});
    clamp(wall, {-0.27f * WIDTH, 0.27f * WIDTH, -FAR, FAR, -FAR, FAR});
    sdbd_start();
    sdbd_add(ceiling, {0, 0, -H});
    for (const float x : {WIDTH / 2, -WIDTH / 2}) sdbd_add(wall, {x, 0, 0});
    add_pillars();
    sdbd_finish(SDBD_RW_BASE1);

    const auto draw_drum = [](double least, double step) -> SDBDT_sweep {
        const int32_t profile = sdbd_det_base_type();
        const float radius = float((least + mt_random() % 11 * step) * W);
        const int segments = mt_random() % 3 * 2 + 4;
        return {segments, profile, radius, STOREY};
    };
    const SDBDT_sweep wing = draw_drum(0.25, 0.005);
    const SDBDT_sweep hall = draw_drum(0.55, 0.01);
    sdbd_start();
    sdbd_add(sdbd_create_cyl_part(hall));
    sdbd_add(ceiling, {0, 0, -H});
    add_pair(sdbd_create_cyl_part(wing), 0);
    add_pillars();
    sdbd_finish(SDBD_RW_BASE2);

    sdbd_start();
    sdbd_add(sdbd_create_cyl_part(hall));
    add_pair(sdbd_create_cyl_part(wing), 0);
    sdbd_add(sdbd_create_cyl_part({hall.segments, sdbd_det_spire_type(), hall.width, H}), {0, 0, -STOREY});
    add_pair(sdbd_create_cyl_part({wing.segments, sdbd_det_spire_type(), wing.width, H / 2}), -STOREY);
    SDT_poly_def house = sdbd_create_square_part({4, sdbd_det_base_type(), W, STOREY / 2});
    sdbd_fit(house, {0.9f * WIDTH, 0.9f * W, STOREY / 2});
    const int points = house.vertex_count / 4;
    for (int i = points - 1; i < house.vertex_count; i += points) house.vertices[i].z *= 2.5f;  // its roof
    sdbd_add(house);
    sdbd_finish(SDBD_RW_BASE3);
}

// ---- terraces: floors that are set back from the road, under a roof on pillars

static void sdbd_create_terraces(const Pillar& style) {
    constexpr float STOREY = H - sdbd_terrace_height;
    const int32_t house_profile = sdbd_det_base_type();
    const int32_t roof_profile = sdbd_det_terrace_type();
    const float set_back = float((0.5 + mt_random() % 6 / 10.0) * W);
    const SDT_poly_def pillar = sdbd_create_square_part({style.segments, style.profile, style.width, STOREY});
    sdbd_finish_piece(SDBD_TERRACE_PILLAR1, pillar, 50);
    const float edge = W - 1.25f * style.width;
    const bool slender = W / style.width > 4;  // then more of them are needed

    for (const bool corner : {true, false}) {
        const SDT_box plot = {-W, corner ? FAR : W, -W, FAR, -FAR, FAR};
        SDT_poly_def roof = sdbd_create_square_part_fit({4, roof_profile, 1.1f * W, sdbd_terrace_height}, W);
        clamp(roof, plot);
        SDT_poly_def house = sdbd_create_square_part({4, house_profile, W, STOREY});
        sdbd_move(house, {corner ? -set_back : 0, -set_back, STOREY});
        clamp(house, plot);
        if (!corner) sd_push_vertices_to_half_size(house.vertex_count, house.vertices, W, 0, 0);

        sdbd_start();
        sdbd_add(house);
        sdbd_add(roof);
        sdbd_add(pillar, {edge, edge, STOREY});
        if (corner) sdbd_add(pillar, {edge, -edge, STOREY});
        sdbd_add(pillar, {-edge, edge, STOREY});
        if (slender) sdbd_add(pillar, {0, edge, STOREY});
        if (slender && corner) sdbd_add(pillar, {edge, 0, STOREY});
        sdbd_finish(corner ? SDBD_TERRACE1 : SDBD_TERRACE2);
    }
}

// ---- towers

static constexpr float SQUARE_STOREY = H - sdbd_spacer2_height, ROUND_STOREY = H - sdbd_spacer3_height;

static void add_at_corners(const SDT_poly_def& piece, float reach) {
    for (const float y : {-reach, reach})
        for (const float x : {-reach, reach}) sdbd_add(piece, {x, y, 0});
}

// A spire between four small ones.
static void create_top(SDBDT_part part, int segments, float turret_width, float width, float reach) {
    const SDT_poly_def turret = sdbd_create_square_part({segments, sdbd_det_spire_type(), turret_width, H});
    sdbd_start();
    sdbd_add(sdbd_create_square_part({segments, sdbd_det_spire_type(), width, 2 * H}));
    add_at_corners(turret, reach);
    sdbd_finish(part);
}

static void sdbd_create_tower1_parts() {  // square
    sdbd_finish_piece(SDBD_TW_BASE1, sdbd_create_square_part({4, sdbd_det_base2_type(), W, SQUARE_STOREY}),
                      4);
    const SDT_poly_def turret = sdbd_create_square_part({4, sdbd_det_base_type(), 0.25f * W, SQUARE_STOREY});
    sdbd_start();
    sdbd_add(sdbd_create_square_part({4, sdbd_det_base2_type(), 0.75f * W, SQUARE_STOREY}));
    sdbd_add(make_square_slab(W, sdbd_spacer2_height, sdbd_spacer2_height), {0, 0, -H});
    add_at_corners(turret, 0.7f * W);
    sdbd_finish(SDBD_TW_MID1);
    create_top(SDBD_TW_TOP1, 4, 0.25f * W, 0.75f * W, 0.7f * W);
}

static void add_round_ceiling() {
    sdbd_add(make_round_slab(8, sdbd_spacer3_width, sdbd_spacer3_height, sdbd_spacer3_height - H));
}

static void sdbd_create_tower3_parts() {  // round, with turrets
    const SDT_poly_def turret = sdbd_create_cyl_part({8, sdbd_det_base_type(), 0.2f * W, ROUND_STOREY});
    sdbd_start();
    sdbd_add(sdbd_create_cyl_part({8, sdbd_det_base2_type(), 0.6f * W, ROUND_STOREY}));
    add_round_ceiling();
    add_at_corners(turret, 0.45f * W);
    sdbd_finish(SDBD_TW_MID3);
    create_top(SDBD_TW_TOP3, 8, 0.2f * W, 0.6f * W, 0.45f * W);
}

static void sdbd_create_tower5_parts() {  // round, with a ring that turns
    sdbd_start();
    sdbd_add(sdbd_create_cyl_part({8, SDBD_BODY_PROFILE, 0.75f * W, ROUND_STOREY}));
    add_round_ceiling();
    sdbd_finish(SDBD_TW_MID5, 4);
    sdbd_finish_piece(SDBD_TW_TOP5, sdbd_create_cyl_part({8, sdbd_det_spire_type(), 0.75f * W, 2 * H}), 4);

    constexpr float RING = 0.95f * W;
    const int32_t profile = sdbd_det_ring_type();
    const float thickness = float((0.2 + 0.02 * (mt_random() % 11)) * ROUND_STOREY);
    sdbd_start();
    sdbd_add(sdbd_create_cyl_part({14, profile, RING, thickness, thickness / 2}));
    SDBDT_sweep spoke = {6, SDBD_SPOKE_PROFILE, 0.4f * thickness, 0.7f * RING};
    for (const int32_t angle : {90'000, 270'000}) {
        spoke.x_angle = angle;
        sdbd_add(sdbd_create_cyl_part(spoke));
    }
    sdbd_finish(SDBD_TW_RING1, 50);
}

static void sdbd_create_tower6_parts() {  // slim, between buttresses that shrink from storey to storey
    constexpr float DIAGONAL = 1.414f;
    const SDT_poly_def ceiling = make_square_slab(0.6f * W, sdbd_spacer2_height, sdbd_spacer2_height - H);
    const SDT_poly_def buttress = sdbd_copy_buttress({0.1f * W, 0.5f * W * DIAGONAL, H});
    const SDT_poly_def core = sdbd_create_square_part({4, sdbd_det_base_type(), 0.55f * W, SQUARE_STOREY});
    sdbd_finish_piece(SDBD_TW_TOP6, sdbd_create_square_part({4, sdbd_det_spire_type(), 0.55f * W, 2 * H}),
                      50);

    int part = SDBD_TW_MID6A;
    for (const float size : {1.0f, 0.85f, 0.7f, 0.55f, 0.4f}) {
        sdbd_start();
        sdbd_add(ceiling);
        sdbd_add(core);
        for (const int32_t angle : {45'000, 135'000, 225'000, 315'000}) {
            SDT_poly_def piece = buttress;
            sd_scale_vertices_in_box(piece.vertex_count, piece.vertices, {-FAR, FAR, -FAR, FAR, -FAR, FAR},
                                     size, size, 1);
            sdbd_move(piece, {0, -0.45f * W * DIAGONAL, 0});
            sdbd_turn(piece, 0, 0, angle);
            sdbd_add(piece);
        }
        sdbd_finish(SDBDT_part(part++));
    }
}

void sdbd_create_storeys() {
    const MTT_random_state random = mt_save_random_state();
    for (const bool twins : {true, false}) {  // both times with the same random numbers
        sdbd_making_twins = twins;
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
