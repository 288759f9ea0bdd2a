#include "surface/weather/fractal_lightning.h"

#include <algorithm>

#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "device/sound/sound_fx.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "surface/drawing/fractal_render.h"
#include "surface/fractal.h"
#include "surface/weather/fractal_cloud.h"

FRLIT_lightning* frli_lightning;

void frli_init() {
    frli_lightning = in_malloc_array<FRLIT_lightning>(FRLI_BOLTS, "Fractal Lightning");
}

// Makes a bolt invisible. frli_update_lightning will choose new times for it.
static void reset_bolt(FRLIT_lightning& bolt) {
    bolt.flash_age = bolt.flash_length = bolt.wait_count = bolt.wait_length = 0;
}

void frli_clear() {
    std::for_each_n(frli_lightning, FRLI_BOLTS, reset_bolt);
}

// ---- creating a bolt

// Turns the vector (a, b) by a random angle between 0 and `range`, which may be negative. Also changes its
// length, because the formula uses a new random angle in each of its four terms.
static void distort(float& a, float& b, int32_t range) {
    if (mt_random() % range == 0) return;  // seldom true; a and b stay as they are
    int32_t angles[4];
    for (int32_t& angle : angles) angle = mt_random() % range;
    if (range < 0)
        for (int32_t& angle : angles) angle = MT_TURN - angle;
    const double first = a, second = b;
    a = float(first * in_cos_table[angles[0]] + second * in_sin_table[angles[1]]);
    b = float(-first * in_sin_table[angles[2]] + second * in_cos_table[angles[3]]);
}

// The vector's length is random, too, and usually near 1.
static MTT_vector choose_direction() {
    MTT_vector v = {0, 0, 1};
    distort(v.y, v.z, MT_TURN);
    distort(v.x, v.z, MT_TURN);
    return v;
}

static MTT_vector det_across(const MTT_vector& a, const MTT_vector& b) {
    MTT_vector across;
    mt_cross_product(a, b, across);
    return mt_unit_vector(across);
}

static MTT_vector det_any_side(const MTT_vector& direction) {
    MTT_vector turned = direction;
    mt_rotate_point(turned, 5'000, 5'000, 0);  // any other direction will do
    return det_across(direction, turned);
}

// `depth` is that of the strand which the branch leaves: 0 for the main strand, 1 for its branches, and so
// on.
static int choose_branch_length(int depth) {
    if (depth == 0) return 2 + mt_random() % 3;
    return depth == 1 ? 1 + mt_random() % 2 : 1;
}

constexpr double JITTER = 0.4;  // size of the random changes of a bolt, as a share of a segment's length

// `direction` is that of the strand which the branch leaves, `step` the length of that strand's segments.
static MTT_vector choose_branch_way(const MTT_vector& direction, double step, int segments) {
    const MTT_vector aside = mt_scale_vector(choose_direction(), 2 * JITTER * step);
    return mt_add_vector(aside, direction, step * 0.7 * segments);
}

// Adds a strand of `count` segments, with branches. The strand begins at the segment `previous` and leads
// along the vector `way`. Adds nothing if the strand wouldn't fit.
static void frli_create_bolt_strand(FRLIT_lightning& bolt, int count, int previous, const MTT_vector& way,
                                    float half_width, int depth) {
    // One segment stays free: add_fork may need it.
    constexpr int FULL = FRLI_MAX_SEGMENTS - 1;
    if (count + bolt.segment_count >= FULL) return;
    const MTT_vector direction = mt_unit_vector(way);
    // The strand is drawn as two ribbons that cross each other. `side` and `other_side` are the directions in
    // which the ribbons are wide.
    const MTT_vector side = det_any_side(direction), other_side = det_across(direction, side);
    const double step = double(mt_vector_length(way)) / count, amplitude = JITTER * step;
    for (int i = 0; i < count && bolt.segment_count < FULL; ++i) {
        const MTT_vector offset =
            mt_add_vector(mt_scale_vector(choose_direction(), amplitude), direction, step);
        const MTT_vector point = bolt.segments[previous].point + offset;
        bolt.segments[bolt.segment_count] = {previous, point, {side, other_side}, half_width, false};
        previous = bolt.segment_count++;
        if (i == count - 1 || mt_random() % 3) continue;  // two in three segments have no branch
        const int segments = choose_branch_length(depth);
        frli_create_bolt_strand(bolt, segments, previous, choose_branch_way(direction, step, segments),
                                half_width / 2, depth + 1);
    }
    // The strand ends at the segment that was added last. (This can be a segment of a branch, if there was no
    // room for more.)
    bolt.segments[bolt.segment_count - 1].strand_end = true;
}

// Bolts don't lead straight down, but are turned about each axis by a random angle of up to 20 degrees.
constexpr int32_t LEAN = 20'000;
constexpr int MAIN_STRAND = 0;  // `depth` of a strand that isn't a branch

// A fork leaves the bolt about halfway and leans to the other side.
static void add_fork(FRLIT_lightning& bolt, const MTT_vector& down, double length) {
    constexpr int SEGMENTS = 50;
    FRLIT_segment& middle = bolt.segments[bolt.segment_count / 2];
    middle.strand_end = false;  // no pointed end where the fork begins
    MTT_vector way = mt_scale_vector(down, length);
    distort(way.x, way.z, -LEAN);
    distort(way.y, way.z, -LEAN);
    distort(way.x, way.y, -LEAN);
    // The fork begins with a copy of the middle segment.
    const int root = bolt.segment_count++;
    bolt.segments[root] = middle;
    bolt.segments[root].predecessor = root;  // no segment lies before it
    frli_create_bolt_strand(bolt, SEGMENTS, root, way, middle.half_width, MAIN_STRAND);
}

void frli_create_lightning(FRLIT_lightning& bolt, const MTT_vector& start) {
    UT_PERF("frli_create_lightning");
    constexpr int SEGMENTS = 100;
    const MTT_vector down = mt_unit_vector(mt_scale_vector(start, -1));
    // A quarter longer than the height of the clouds, because bolts lean
    const double length = (double(mt_vector_length(start)) - fr_planet->radius) * 1.25;
    const float half_width = float(length / 400);
    MTT_vector way = mt_scale_vector(down, length);
    distort(way.x, way.y, LEAN);
    distort(way.y, way.z, LEAN);
    distort(way.x, way.z, LEAN);
    bolt.start = start;
    bolt.segments[0] = {};
    bolt.segment_count = 1;
    frli_create_bolt_strand(bolt, SEGMENTS, 0, way, half_width, MAIN_STRAND);
    // Segment 0 is only the point where the bolt begins. The ribbons with which it is drawn are as wide there
    // as at segment 1, and point in the same directions. Like segment 1, segment 0 gets the predecessor 0.
    // This marks it as the beginning.
    bolt.segments[0] = bolt.segments[1];
    bolt.segments[0].point = {};
    if (mt_random() % 2 == 0) add_fork(bolt, down, length / 2);
}

// ---- striking and disappearing

static void strike(FRLIT_lightning& bolt) {
    MTT_vector start;
    if (!frcl_find_lightning_pos(start)) return;
    frli_create_lightning(bolt, start);
    if (!op_options_active) {  // while the menu is open, sounds would wait and then all start together
        constexpr int FOLLOWS_NOTHING = 0;
        // The thunder sinks towards the ground, by one world unit in each frame.
        const MTT_vector velocity = mt_unit_vector(mt_scale_vector(start, -1));
        sx_create_sfx(SX_THUNDER, FOLLOWS_NOTHING, SX_NO_OWNER, fr_fractal_poly->origin + start, velocity);
    }
    bolt.flash_age = 1;
}

void frli_update_lightning() {
    if (!frcl_shows_clouds() || ct_paused) return;
    for (int i = 0; i < FRLI_BOLTS; ++i) {
        FRLIT_lightning& bolt = frli_lightning[i];
        if (!bolt.wait_length) {
            bolt.wait_length = uint32_t(10 + mt_random() % 10);
            bolt.flash_length = uint32_t(30 + mt_random() % 60);
        } else if (++bolt.wait_count > bolt.wait_length) {
            if (!bolt.flash_age)
                strike(bolt);
            else if (++bolt.flash_age > bolt.flash_length)
                reset_bolt(bolt);
        }
    }
}

// ---- drawing

static void add_vertex(INT_d3d_poly_def& model, const MTT_vector& at, const MTT_vector& normal, float u,
                       float v) {
    model.vertices[model.vertex_count++] = {at.x, at.y, at.z, normal.x, normal.y, normal.z, u, v};
}

static void add_indices(INT_d3d_poly_def& model, std::initializer_list<int> indices) {
    for (const int index : indices) model.indices[model.index_count++] = uint16_t(index);
}

// Each strand is drawn as two ribbons that cross each other. Continues one of them (`ribbon` is 0 or 1) to
// the segment at the position `at`. `from` is the index of the ribbon's left vertex at the previous segment,
// or -1 if the ribbon begins here. The right vertex has the next index.
static void extend_ribbon(INT_d3d_poly_def& model, const FRLIT_segment& segment, int ribbon,
                          const MTT_vector& at, int from) {
    // Texture coordinates: u at the left and right edge of a ribbon, and v at both edges
    constexpr float LEFT = 0.36135f, RIGHT = 0.45508f, ROW = 0.390625f;
    // The ribbons cross at right angles, so the side of one is the normal of the other.
    const MTT_vector &side = segment.sides[ribbon], &normal = segment.sides[1 - ribbon];
    const int to = model.vertex_count;
    add_vertex(model, mt_add_vector(at, side, -segment.half_width), normal, LEFT, ROW);
    add_vertex(model, mt_add_vector(at, side, segment.half_width), normal, RIGHT, ROW);
    if (from != -1) add_indices(model, {to, to + 1, from + 1, to, from, from + 1});
}

// Ends a ribbon in a point, at the strand's last segment. The parameters are those of extend_ribbon.
static void end_ribbon(INT_d3d_poly_def& model, const FRLIT_segment& segment, int ribbon,
                       const MTT_vector& at, int from) {
    // Texture coordinates of the second ribbon's tip: the middle between the ribbon's edges. The first
    // ribbon's tip has twice these coordinates, and so shows another part of the texture.
    constexpr float U = 0.408205f, V = 0.390625f;
    const float factor = float(2 - ribbon);
    const int tip = model.vertex_count;
    add_vertex(model, at, segment.sides[1 - ribbon], U * factor, V * factor);
    if (from != -1) add_indices(model, {tip, from, from + 1});
}

// Moves the end of the segment a little at random in each frame, so that the bolt flickers.
static MTT_vector choose_point(const FRLIT_segment& segment) {
    MTT_vector at = segment.point;
    for (float* axis : {&at.x, &at.y, &at.z})
        *axis += float(mt_random() % 101 / 100.0 * segment.half_width * 3);
    return at;
}

static void frli_build_lightning_mesh(const FRLIT_lightning& bolt, INT_d3d_poly_def& model) {
    int first_vertex[FRLI_MAX_SEGMENTS];  // for each segment, the index of its first vertex in the model
    model.vertex_count = model.index_count = 0;
    for (int i = 0; i < bolt.segment_count; ++i) {
        const FRLIT_segment& segment = bolt.segments[i];
        const bool begins = segment.predecessor == i;
        const MTT_vector at = choose_point(segment);
        first_vertex[i] = model.vertex_count;
        for (int ribbon = 0; ribbon < 2; ++ribbon) {
            // The ribbon's first vertex at the segment before, -1 for none
            const int from = begins ? -1 : first_vertex[segment.predecessor] + 2 * ribbon;
            if (segment.strand_end)
                end_ribbon(model, segment, ribbon, at, from);
            else
                extend_ribbon(model, segment, ribbon, at, from);
        }
    }
}

// Lightning glows, so it needs neither light nor fog.
static void set_lightning_states() {
    for (const D3DT_state off : {D3D_LIGHTING, D3D_FOG, D3D_DEPTH_WRITE}) d3d_set_render_state(off, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    rn_set_blending(D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_ONE);
    d3d_set_texture(0, bm_textures[BM_SHOTS_SLOT].texture);
    d3d_set_sampler_state(0, D3D_ADDRESS, D3D_ADDRESS_MIRROR);
}

void frli_render_lightning(bool secondary_view) {
    constexpr float CLEAR_AIR = 0.75f;  // above this visibility there is no lightning
    if (!frcl_shows_clouds() || fr_planet->atmos.visibility > CLEAR_AIR) return;
    UT_PERF("frli_render_lightning");
    if (!secondary_view) frli_update_lightning();

    static D3DT_vertex vertices[4 * FRLI_MAX_SEGMENTS];  // memory for the model of one bolt
    static uint16_t indices[12 * FRLI_MAX_SEGMENTS];     // up to four triangles for each segment
    INT_d3d_poly_def model = {};
    model.vertices = vertices;
    model.indices = indices;
    const RNT_restore_states at_end;
    set_lightning_states();
    for (int i = 0; i < FRLI_BOLTS; ++i) {
        const FRLIT_lightning& bolt = frli_lightning[i];
        if (!bolt.flash_age) continue;
        frli_build_lightning_mesh(bolt, model);
        frrn_set_centre_transform(bolt.start);
        rn_render_poly_def(model);
    }
}
