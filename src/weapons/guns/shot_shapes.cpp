// shot_shapes.cpp: writes the vertices and indices with which bolts and laser beams are drawn.
//
// Their textures are sheets of 512 x 512 texels, with a cell for each colour of shot. The weapon tables say
// where the cell of each weapon begins.
#include <span>

#include "weapons/guns/guns_local.h"

namespace {
struct Corner {
    MTT_vector position;
    float u, v;  // position in the picture of the weapon's shots, texels from the top left
};

struct Writer {
    HWT_trail_poly_def& block;
    int32_t vertex, index;  // position in the block of the next vertex and of the next index
};
}  // namespace

// u and v are texels from the top left of `cell`, the weapon's part of the texture.
static void add_vertex(Writer& writer, const MTT_vector& position, const MTT_vector& normal, float u, float v,
                       const HWT_texture_offset& cell) {
    constexpr float SHEET = 512;  // texels
    writer.block.vertices[writer.vertex++] = {position.x, position.y, position.z,         normal.x,
                                              normal.y,   normal.z,   u / SHEET + cell.u, v / SHEET + cell.v};
}

// `indices` are counted from the vertex that will be written next.
static void add_indices(Writer& writer, std::span<const int> indices) {
    for (const int i : indices) writer.block.indices[writer.index++] = uint16_t(writer.vertex + i);
}

// ---- bolts

static constexpr MTT_vector BOLT_NORMAL = {1, 0, 0};  // any normal will do, because shots aren't lit

// Random factors make no two shots look alike.
static MTT_vector scale_at_random(MTT_vector point) {
    for (float* coordinate : {&point.x, &point.y, &point.z})
        *coordinate = float(*coordinate * (mt_rand() % 10 / 10.0 + 0.5));
    return point;
}

namespace {
struct Spindle {         // a shape that is pointed at both ends; bolts have one or several
    float size;          // length from the middle to the tail
    float stretch = 1;   // factor for the length of the tail
    float x = 0, y = 0;  // distance from the line of fire, to the side and down
};
}  // namespace

// The first and last texel that a spindle shows of its cell in the texture, in both directions. (The cell is
// 80 texels wide, but its outermost texels would mix with the neighbouring cells.)
static constexpr float FIRST = 2, LAST = 77;

// The vertices of a spindle: its two ends, and four corners around its middle. The last two have the
// positions of ABOVE and BELOW again, but show other points of the texture.
enum { NOSE, TAIL = HWGN_BOLT_TAIL, LEFT, RIGHT, ABOVE, BELOW, SECTION_ABOVE, SECTION_BELOW };

static constexpr float HALF_WIDTH = 0.1444f;
// The first six vertices of a spindle that reaches 1 unit back from its middle: position (x to the right, y
// down, z ahead) and point of the texture.
static constexpr Corner SPINDLE_CORNERS[] = {
    {{0, 0, HALF_WIDTH}, FIRST, FIRST}, {{0, 0, -1}, LAST, LAST},
    {{-HALF_WIDTH, 0, 0}, FIRST, LAST}, {{HALF_WIDTH, 0, 0}, LAST, FIRST},
    {{0, -HALF_WIDTH, 0}, FIRST, LAST}, {{0, HALF_WIDTH, 0}, LAST, FIRST}};

// A spindle consists of three flat shapes, each of two triangles. Without the third, a bolt that flies
// straight towards the camera would be invisible.
static constexpr int SPINDLE_INDICES[] = {
    NOSE, LEFT,          RIGHT, TAIL, LEFT,          RIGHT,  // the level shape, from nose to tail
    NOSE, ABOVE,         BELOW, TAIL, ABOVE,         BELOW,  // the upright shape, from nose to tail
    LEFT, SECTION_ABOVE, RIGHT, LEFT, SECTION_BELOW, RIGHT,  // the cross-section between nose and tail
};

static void add_spindle(Writer& writer, const Spindle& spindle, const MTT_vector& muzzle,
                        const HWT_angles& angles, const HWT_texture_offset& cell) {
    add_indices(writer, SPINDLE_INDICES);
    const D3DT_vertex* written = writer.block.vertices + writer.vertex;
    for (const Corner& corner : SPINDLE_CORNERS) {
        MTT_vector point = mt_scale_vector(corner.position, spindle.size);
        if (&corner == &SPINDLE_CORNERS[TAIL]) point.z *= spindle.stretch;
        point = scale_at_random(point) + MTT_vector{spindle.x, spindle.y, 0};
        add_vertex(writer, muzzle + hwgn_rotate(point, angles), BOLT_NORMAL, corner.u, corner.v, cell);
    }
    // SECTION_ABOVE and SECTION_BELOW
    add_vertex(writer, hw_det_place(written[ABOVE]), BOLT_NORMAL, FIRST, FIRST, cell);
    add_vertex(writer, hw_det_place(written[BELOW]), BOLT_NORMAL, LAST, LAST, cell);
}

// A spike is an uneven triangle that leads from `middle` in a random direction.
static void add_spike_corners(Writer& writer, float size, const MTT_vector& middle,
                              const HWT_texture_offset& cell) {
    constexpr float LEFT_TEXEL = 0, RIGHT_TEXEL = 59;
    constexpr float TOP_TEXEL = 1.5f;  // not 0, because there the neighbouring cell would show
    HWT_angles angles;
    for (int32_t* angle : {&angles.x, &angles.y, &angles.z}) *angle = mt_random() % MT_TURN;
    for (const float side : {1.0f, -1.0f}) {
        const MTT_vector corner = hwgn_rotate(scale_at_random({0, 0.8f * size, side * 0.1f * size}), angles);
        add_vertex(writer, middle + corner, BOLT_NORMAL, side > 0 ? LEFT_TEXEL : RIGHT_TEXEL, TOP_TEXEL,
                   cell);
    }
}

// Adds the star of an alien plasma shot: six spikes, which point from its middle in random directions. Each
// spike is a triangle with one corner in the middle.
//
// All plasma shots must have the same number of vertices and indices. Human shots have two small spindles
// instead of a star, with 16 vertices and 36 indices. So the star gets three unused vertices, and an empty
// triangle after each spike.
static void add_star(Writer& writer, float size, const MTT_vector& middle, const HWT_texture_offset& cell) {
    constexpr int SPIKES = 6;
    constexpr int MIDDLE = 0, FIRST_CORNER = 2;  // indices of the star's vertices
    for (int k = 0; k < SPIKES; ++k) {
        const int corner = FIRST_CORNER + 2 * k;
        add_indices(writer, {{MIDDLE, corner, corner + 1, MIDDLE, MIDDLE, MIDDLE}});
    }
    const auto add_middle = [&] {
        constexpr float U = 29, V = 89;  // texels
        add_vertex(writer, middle, BOLT_NORMAL, U, V, cell);
    };
    for (int i = 0; i < 2; ++i) add_middle();  // vertex MIDDLE, and the first of three unused vertices
    for (int k = 0; k < SPIKES; ++k) add_spike_corners(writer, size, middle, cell);
    for (int i = 0; i < 2; ++i) add_middle();  // the other two unused vertices
}

void hwgn_write_shape(const HWGNRGT_rail_gun_fire& shot, const MTT_vector& muzzle) {
    Writer writer = {hwgnrg_rail_gun_fire.block, shot.vertex_start, shot.index_start};
    add_spindle(writer, {float(2 * shot.weapon->size)}, muzzle, shot.angles, shot.weapon->bolt);
}

// Human cannons shoot a large spindle with two smaller ones below it, alien cannons a spindle with a star
// around it.
void hwgn_write_shape(const HWGNBMT_beam_gun_fire& shot, const MTT_vector& muzzle) {
    Writer writer = {hwgnbm_beam_gun_fire.block, shot.vertex_start, shot.index_start};
    const HWGNBMT_beam_def& weapon = *shot.weapon;
    if (weapon.alien) {
        add_spindle(writer, {.size = 2.4f * weapon.size, .stretch = 0.9f}, muzzle, shot.angles, weapon.bolt);
        return add_star(writer, weapon.size, muzzle, weapon.star);
    }
    for (const Spindle& spindle : {Spindle{.size = 2 * weapon.size},
                                   Spindle{.size = weapon.size, .x = weapon.spread, .y = weapon.spread},
                                   Spindle{.size = weapon.size, .x = -weapon.spread, .y = weapon.spread}})
        add_spindle(writer, spindle, muzzle, shot.angles, weapon.bolt);
}

// ---- lasers

namespace {
struct Beam_section {     // a piece of a laser's beam
    float near_z, far_z;  // distances of the section's two ends from the muzzle
    float near_half_width, far_half_width;
    float texture_width, texture_height;  // texels: size of the texture's cell that the section shows
    HWT_texture_offset cell;
};
}  // namespace

// A section consists of two crossed quads along the beam, so that the beam can be seen from all sides.
static void add_section(Writer& writer, const HWGNLST_laser_gun_fire& laser, const Beam_section& section) {
    // The outermost texels of the texture's cell aren't shown, because they would mix with the neighbouring
    // cells.
    constexpr float MARGIN = 3;
    add_indices(writer, {{0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7}});  // two triangles for each quad
    for (int i = 0; i < 8; ++i) {  // four corners of the level quad, then four of the upright one
        const bool right = i & 1, near = i & 2, upright = i & 4;
        const float aside = (right ? 1 : -1) * (near ? section.near_half_width : section.far_half_width);
        const MTT_vector point = {upright ? 0 : aside, upright ? aside : 0,
                                  near ? section.near_z : section.far_z};
        // {0, -1, 0} is the normal. Any will do, because shots aren't lit.
        add_vertex(writer, laser.origin + hwgn_rotate(point, laser.angles), {0, -1, 0},
                   right ? section.texture_width - MARGIN : MARGIN,
                   near ? section.texture_height - MARGIN : MARGIN, section.cell);
    }
}

// The beam has one long section, and three short, wide pulses that slide along it. During the beam's life
// each pulse moves by a fifth of the beam's length.
void hwgn_write_shape(const HWGNLST_laser_gun_fire& laser) {
    Writer writer = {hwgnls_laser_gun_fire.block, laser.vertex_start, laser.index_start};
    add_section(writer, laser,
                {.near_z = 0,
                 .far_z = laser.length,
                 .near_half_width = 1,
                 .far_half_width = 0.5f,
                 .texture_width = 59,  // texels
                 .texture_height = 89,
                 .cell = laser.weapon->bolt});
    const double fifth = laser.length / 5.0;
    for (int i = 0; i < 3; ++i) {
        const double middle = fifth * i + fifth / 8 + fifth * laser.age / HWGN_LASER_LIFE;
        add_section(writer, laser,
                    {.near_z = float(middle - fifth / 4),
                     .far_z = float(middle + fifth / 4),
                     .near_half_width = 4,
                     .far_half_width = 4,
                     .texture_width = 79,
                     .texture_height = 79,
                     .cell = laser.weapon->pulse});
    }
}
