// shot_shapes.cpp: the vertices and indices of bolts and laser beams.
#include <span>

#include "weapons/guns/guns_local.h"

namespace {
struct Corner {
    MTT_vector place;
    float u, v;  // texels, from the row's offset
};

// Where the next vertices and indices of a shot go.
struct Pen {
    HWT_trail_poly_def& block;
    int32_t vertex, index;
};
}  // namespace

static void add_vertex(Pen& pen, const MTT_vector& place, const MTT_vector& normal, float u, float v,
                       const HWT_texture_offset& offset) {
    constexpr float SHEET = 512;
    pen.block.vertices[pen.vertex++] = {
        place.x, place.y, place.z, normal.x, normal.y, normal.z, u / SHEET + offset.u, v / SHEET + offset.v};
}

// They count from the next vertex.
static void add_indices(Pen& pen, std::span<const int> indices) {
    for (const int i : indices) pen.block.indices[pen.index++] = uint16_t(pen.vertex + i);
}

// ---- bolts

static constexpr MTT_vector BOLT_NORMAL = {1, 0, 0};

// No two shots are alike: each coordinate takes a factor of its own, 0.5 to 1.4.
static MTT_vector roughen(MTT_vector place) {
    for (float* coordinate : {&place.x, &place.y, &place.z})
        *coordinate = float(*coordinate * (mt_rand() % 10 / 10.0 + 0.5));
    return place;
}

namespace {
struct Spindle {
    float scale, tail = 1;
    float x = 0, y = 0;  // beside the line of fire
};
}  // namespace

static void add_spindle(Pen& pen, const Spindle& spindle, const MTT_vector& muzzle, const HWT_angles& angles,
                        const HWT_texture_offset& texture) {
    constexpr float W = 0.1444f;
    constexpr float A = 2, Z = 77;  // of 0 to 79: from a cell's edge on the next one would show
    constexpr Corner CORNERS[] = {{{0, 0, W}, A, A}, {{0, 0, -1}, Z, Z}, {{-W, 0, 0}, A, Z},
                                  {{W, 0, 0}, Z, A}, {{0, -W, 0}, A, Z}, {{0, W, 0}, Z, A}};
    constexpr int INDICES[] = {0, 2, 3, 1, 2, 3, 0, 4, 5, 1, 4, 5, 2, 6, 3, 2, 7, 3};
    add_indices(pen, INDICES);
    const D3DT_vertex* written = pen.block.vertices + pen.vertex;
    for (const Corner& corner : CORNERS) {
        MTT_vector place = mt_scale_vector(corner.place, spindle.scale);
        if (&corner == &CORNERS[HWGN_BOLT_TAIL]) place.z *= spindle.tail;
        place = roughen(place) + MTT_vector{spindle.x, spindle.y, 0};
        add_vertex(pen, muzzle + hwgn_turn(place, angles), BOLT_NORMAL, corner.u, corner.v, texture);
    }
    // Across it, for whoever looks along it.
    add_vertex(pen, hw_det_place(written[4]), BOLT_NORMAL, A, A, texture);
    add_vertex(pen, hw_det_place(written[5]), BOLT_NORMAL, Z, Z, texture);
}

// Six spikes in any direction. With its spare vertices and empty triangles it is as long as two spindles.
static void add_star(Pen& pen, float size, const MTT_vector& muzzle, const HWT_texture_offset& texture) {
    constexpr int SPIKES = 6;
    constexpr float TIP = 1.5f;  // on the cell's edge the bolts above it would show
    for (int k = 0; k < SPIKES; ++k) add_indices(pen, {{0, 2 + 2 * k, 3 + 2 * k, 0, 0, 0}});
    const auto add_centre = [&] {
        for (int i = 0; i < 2; ++i) add_vertex(pen, muzzle, BOLT_NORMAL, 29, 89, texture);
    };
    add_centre();
    for (int k = 0; k < SPIKES; ++k) {
        HWT_angles angles;
        for (int32_t* angle : {&angles.x, &angles.y, &angles.z}) *angle = mt_random() % MT_TURN;
        for (const float side : {1.0f, -1.0f}) {
            const MTT_vector tip = hwgn_turn(roughen({0, 0.8f * size, side * 0.1f * size}), angles);
            add_vertex(pen, muzzle + tip, BOLT_NORMAL, side > 0 ? 0 : 59, TIP, texture);
        }
    }
    add_centre();
}

void hwgn_write_shape(const HWGNRGT_rail_gun_fire& shot, const MTT_vector& muzzle) {
    Pen pen = {hwgnrg_rail_gun_fire.block, shot.vertex_start, shot.index_start};
    add_spindle(pen, {float(2 * shot.row->size)}, muzzle, shot.angles, shot.row->bolt);
}

void hwgn_write_shape(const HWGNBMT_beam_gun_fire& shot, const MTT_vector& muzzle) {
    Pen pen = {hwgnbm_beam_gun_fire.block, shot.vertex_start, shot.index_start};
    const HWGNBMT_beam_def& row = *shot.row;
    if (row.alien) {
        add_spindle(pen, {2.4f * row.size, 0.9f}, muzzle, shot.angles, row.bolt);
        return add_star(pen, row.size, muzzle, row.star);
    }
    for (const Spindle& spindle : {Spindle{2 * row.size}, Spindle{row.size, 1, row.spread, row.spread},
                                   Spindle{row.size, 1, -row.spread, row.spread}})
        add_spindle(pen, spindle, muzzle, shot.angles, row.bolt);
}

// ---- lasers

namespace {
struct Stretch {
    float near_z, far_z;
    float near_half_width, far_half_width;
    float width, height;  // texels
    HWT_texture_offset texture;
};
}  // namespace

// Two crossed quads.
static void add_stretch(Pen& pen, const HWGNLST_laser_gun_fire& laser, const Stretch& stretch) {
    // On a cell's edge the next one would show, or the picture's other side. The cells' rims are black.
    constexpr float INSIDE = 3;
    add_indices(pen, {{0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7}});
    for (int i = 0; i < 8; ++i) {
        const bool right = i & 1, near = i & 2, upright = i & 4;
        const float aside = (right ? 1 : -1) * (near ? stretch.near_half_width : stretch.far_half_width);
        const MTT_vector place = {upright ? 0 : aside, upright ? aside : 0,
                                  near ? stretch.near_z : stretch.far_z};
        add_vertex(pen, laser.origin + hwgn_turn(place, laser.angles), {0, -1, 0},
                   right ? stretch.width - INSIDE : INSIDE, near ? stretch.height - INSIDE : INSIDE,
                   stretch.texture);
    }
}

// Three pulses slide along the beam, a fifth of its length in its life.
void hwgn_write_shape(const HWGNLST_laser_gun_fire& laser) {
    Pen pen = {hwgnls_laser_gun_fire.block, laser.vertex_start, laser.index_start};
    add_stretch(pen, laser, {0, laser.length, 1, 0.5f, 59, 89, laser.row->bolt});
    const double fifth = laser.length / 5.0;
    for (int i = 0; i < 3; ++i) {
        const double middle = fifth * i + fifth / 8 + fifth * laser.age / HWGN_LASER_LIFE;
        add_stretch(pen, laser,
                    {float(middle - fifth / 4), float(middle + fifth / 4), 4, 4, 79, 79, laser.row->pulse});
    }
}
