#include "mesh/sys_design_alphabet.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/poly_def.h"

uint16_t sdal_letter_table[SDAL_CHARACTERS];

// The model of the letter that is being built.
static std::vector<D3DT_vertex> vertices;
static std::vector<uint16_t> indices;

// ---- the strokes and arcs of letters. Each is a strip with the shape of a roof: a raised ridge along its
// middle, and a slope on either side.

static constexpr float RIDGE = -1;                // z of the ridge; the slopes end at z = 0
static constexpr double THIN = 0.5, THICK = 1.5;  // half widths of a letter's strokes
static constexpr int32_t QUARTER_TURN = 90'000;

namespace {
// A stroke consists of rows of three vertices: one on the ridge, and one on either edge.
struct Stroke {
    int first, last;  // the two ends of the ridge: indices of vertices
};
}  // namespace

static MTT_vector vertex(int index) {
    const D3DT_vertex& v = vertices[size_t(index)];
    return {v.x, v.y, v.z};
}
static MTT_vector ridge(const Stroke& stroke, int row) {
    return vertex(stroke.first + row * 3);
}
// An arc's minus edge is the outer one.
static MTT_vector minus_edge(const Stroke& stroke, int row) {
    return vertex(stroke.first + row * 3 + 1);
}
static MTT_vector plus_edge(const Stroke& stroke, int row) {
    return vertex(stroke.first + row * 3 + 2);
}
static MTT_vector start(const Stroke& stroke) {
    return vertex(stroke.first);
}
static MTT_vector end(const Stroke& stroke) {
    return vertex(stroke.last);
}
static MTT_vector moved(const MTT_vector& p, double x, double y) {
    return {float(p.x + x), float(p.y + y), p.z};
}

// Adds three vertices across a stroke. Their normals don't follow the true shape: they make the ridge bright
// and the edges dark.
static void add_row(const MTT_vector& middle, const MTT_vector& minus, const MTT_vector& plus, int row) {
    constexpr float EDGE_U = 0.64f, ROW_V = 0.64f;
    const float v = row % 2 == 0 ? ROW_V : 0;
    vertices.push_back({middle.x, middle.y, RIDGE, 0, 0, -1, EDGE_U / 2, v});
    vertices.push_back({minus.x, minus.y, 0, 0, -1, 0, 0, v});
    vertices.push_back({plus.x, plus.y, 0, 0, 1, 0, EDGE_U, v});
}

static Stroke join_rows(int first) {
    const int last = int(vertices.size()) - 3;
    // Four triangles between two rows, two on each slope. Vertices 0 to 2 are the first row (ridge, minus
    // edge, plus edge), 3 to 5 the next.
    for (int k = first; k < last; k += 3)
        for (const int corner : {0, 1, 3, 3, 1, 4, 0, 5, 2, 5, 0, 3}) indices.push_back(uint16_t(k + corner));
    return {first, last};
}

static constexpr int SEGMENTS = 10;  // of most straight strokes: their rows are 0 to 10

static Stroke sdal_create_stroke(const MTT_vector& from, const MTT_vector& to, double half_width,
                                 int segments = SEGMENTS) {
    const int first = int(vertices.size());
    MTT_vector along = to - from;
    const float length = mt_vector_length(along);
    if (length > 0) mt_divide_vector(along, length);
    // Leads from the middle of the stroke to one of its edges.
    MTT_vector side = {float(along.x * half_width), float(along.y * half_width), 0};
    mt_rotate_point(side, 0, 0, QUARTER_TURN);
    for (int row = 0; row <= segments; ++row) {
        const double distance = double(row) * length / segments;
        const MTT_vector middle = moved(from, distance * along.x, distance * along.y);
        add_row(middle, moved(middle, -side.x, -side.y), moved(middle, side.x, side.y), row);
    }
    return join_rows(first);
}

namespace {
struct Ellipse {
    double x, y, x_radius, y_radius;
};
}  // namespace

// An arc is built as a part of a circle around x = 0, y = 0. This function makes it a part of the ellipse.
// `first` is the first vertex of the arc.
static void fit_to_ellipse(size_t first, const Ellipse& ellipse) {
    // Measure the circle's radius along x and y. Each stroke is long enough for this: it contains the top or
    // the foot of its circle, and one side.
    double widest = 1, highest = 1;
    for (size_t i = first; i < vertices.size(); i += 3) {  // the vertices in the middle of the stroke
        widest = std::max(widest, fabs(vertices[i].x));
        highest = std::max(highest, fabs(vertices[i].y));
    }
    for (size_t i = first; i < vertices.size(); ++i) {
        vertices[i].x = float(vertices[i].x * ellipse.x_radius / widest + ellipse.x);
        vertices[i].y = float(vertices[i].y * ellipse.y_radius / highest + ellipse.y);
    }
}

// The arc begins at the angle `from` (0 is the top, 90,000 the left side) and covers the angle `sweep`. Half
// its width is `thinnest` at top and bottom, and `thickest` at the sides.
static Stroke sdal_create_arc(int32_t from, int32_t sweep, const Ellipse& ellipse, double thinnest,
                              double thickest) {
    constexpr int32_t STEP = 10'000;  // from one row of vertices to the next
    const int first = int(vertices.size());
    for (int row = 0; row <= sweep / STEP; ++row) {
        const int32_t angle = mt_wrap_angle(from + row * STEP);
        const double half_width = thinnest + fabs(in_sin_table[angle]) * (thickest - thinnest);
        // Make three vertices across the top of a circle (-y is up), and turn them around its middle by
        // `angle`.
        MTT_vector ridge = {0, -sdal_half_height, 0},
                   outer_edge = {0, float(-sdal_half_height - half_width), 0},
                   inner_edge = {0, float(-sdal_half_height + half_width), 0};
        for (MTT_vector* point : {&ridge, &outer_edge, &inner_edge}) mt_rotate_point(*point, 0, 0, angle);
        add_row(ridge, outer_edge, inner_edge, row);
    }
    fit_to_ellipse(size_t(first), ellipse);
    return join_rows(first);
}

// ---- serifs: small pyramids at the ends of strokes

static constexpr float SERIF_HEIGHT = 1.5f;

// Adds a pyramid with the base a, b, c at z = 0 and its tip above `at`. The tip can lie a little outside the
// base, beyond the edge from a to b.
static void sdal_create_serif(const MTT_vector& at, const MTT_vector& a, const MTT_vector& b,
                              const MTT_vector& c, float height = SERIF_HEIGHT) {
    const size_t first = vertices.size();
    vertices.push_back({at.x, at.y, -height, 0, 0, -1, 0.75f, 0});
    const auto add_base = [&](const MTT_vector& p, float u, float v) {
        const MTT_vector normal = mt_unit_vector({p.x - at.x, p.y - at.y, height});
        vertices.push_back({p.x, p.y, 0, normal.x, normal.y, normal.z, u, v});
    };
    add_base(a, 0.99f, 0);
    add_base(b, 0.75f, 0.25f);
    add_base(c, 0.99f, 0.25f);
    vertices.push_back({at.x, at.y, 0, 0, 0, 1, 0.99f, 0.25f});
    enum { TIP, A, B, C, BELOW_TIP };
    for (const int corner : {TIP, A, C, TIP, C, B, TIP, B, A,        // the slopes of the pyramid
                             TIP, B, BELOW_TIP, TIP, BELOW_TIP, A})  // two walls under the tip
        indices.push_back(uint16_t(first + size_t(corner)));
}

namespace {
enum Serif {
    // Flat serifs at the upper end of a stem (a vertical stroke) or of a diagonal
    TOP_SLAB,         // reaches further to the left than to the right
    TOP_SLAB_RIGHT,   // reaches further to the right
    TOP_SLAB_SHORT,   // shorter than the others
    TOP_SLAB_MIDDLE,  // reaches equally far to both sides
    // Flat serifs at the lower end of a stem or of a diagonal
    FOOT_SLAB,         // reaches further to the left than to the right
    FOOT_SLAB_RIGHT,   // reaches further to the right
    FOOT_SLAB_SHORT,   // reaches equally far to both sides
    FOOT_SLAB_MIDDLE,  // like FOOT_SLAB_SHORT, but its upper corner lies higher
    // Serifs at the end of a stem where a horizontal bar or a curve of the letter begins
    TOP_WEDGE,
    FOOT_WEDGE,
    // Small wedges at the ends of the horizontal bar in the middle of a letter, such as H
    BAR_START,  // where the bar begins, at the left stem
    BAR_JOINT,  // where the bar ends at a right stem
    BAR_END,    // where the bar ends without a stem
    // Serifs of the horizontal bars at the top and the foot of a letter, such as E
    TOP_BAR_LEFT,
    TOP_BAR_RIGHT,
    FOOT_BAR_RIGHT,
    TOP_BAR_DIAGONAL,  // where the bar meets the diagonal of a Z
    FOOT_BAR_DIAGONAL,
    // Serifs where two diagonal strokes of a letter meet
    POINT_OF_M,
    POINT_OF_V,
    POINT_OF_Y,
    // More serifs for the ends of horizontal bars; no letter uses these yet
    FOOT_BAR_LEFT,
    TOP_BAR_MIDDLE,
    TOP_BAR_LONG_RIGHT,
    FOOT_BAR_LONG_LEFT,
    SERIFS
};

struct Serif_shape {
    Serif serif;
    struct {
        float x, y;
    } tip, a, b, c;
    float height = SERIF_HEIGHT;
};
}  // namespace
static constexpr Serif_shape SERIF_SHAPES[] = {
    // Columns: name, tip, the three corners of the base, and the height if it differs from SERIF_HEIGHT.
    // Positions are offsets from the point where the serif is added.
    {TOP_SLAB, {0, 0.25f}, {0, 1.25f}, {-6, -0.5f}, {4, -0.5f}},
    {TOP_SLAB_RIGHT, {0, 0.25f}, {-4, -0.5f}, {6, -0.5f}, {0, 1.25f}},
    {TOP_SLAB_SHORT, {0, 0.25f}, {0, 1.25f}, {-2, -0.5f}, {4, -0.5f}},
    {TOP_SLAB_MIDDLE, {0, 0}, {0, 2}, {-4, -0.5f}, {4, -0.5f}},
    {FOOT_SLAB, {0, -0.25f}, {0, -1.25f}, {4, 0.5f}, {-6, 0.5f}},
    {FOOT_SLAB_RIGHT, {0, -0.25f}, {-4, 0.5f}, {0, -1.25f}, {6, 0.5f}},
    {FOOT_SLAB_SHORT, {0, -0.25f}, {0, -1.25f}, {4, 0.5f}, {-4, 0.5f}},
    {FOOT_SLAB_MIDDLE, {0, 0}, {0, -2}, {4, 0.5f}, {-4, 0.5f}},
    {TOP_WEDGE, {0, 0}, {2, -1}, {-2, 1}, {-6, -1}},
    {FOOT_WEDGE, {0, 0}, {-2, -1}, {2, 1}, {-6, 1}},
    {BAR_START, {2, 0}, {0, -1}, {0, 1}, {-4, 0}},
    {BAR_JOINT, {-2, 0}, {0, 1}, {0, -1}, {4, 0}},
    {BAR_END, {0, 0}, {1, -3}, {1, 3}, {-1, 0}},
    {TOP_BAR_LEFT, {0, 0}, {1.5f, -1}, {-1.5f, 4}, {-1.5f, -1}},
    {TOP_BAR_RIGHT, {0, 0}, {1.5f, 4}, {-1.5f, -1}, {1.5f, -1}},
    {FOOT_BAR_RIGHT, {0, 0}, {1.5f, -4}, {1.5f, 1}, {-1.5f, 1}},
    {TOP_BAR_DIAGONAL, {0, 0}, {1.5f, -1}, {-2.5f, 6}, {-2.5f, -1}},
    {FOOT_BAR_DIAGONAL, {0, 0}, {2.5f, -6}, {2.5f, 1}, {-1.5f, 1}},
    {POINT_OF_M, {0, 0.5f}, {1.5f, -1}, {0, 6}, {-1.5f, -1}},
    {POINT_OF_V, {0, 0.5f}, {3, -1}, {0, 5.4f}, {-2, -1}},
    {POINT_OF_Y, {-0.5f, -0.5f}, {4, -1.5f}, {0, 5.4f}, {-3, -1.5f}, 2.25f},
    {FOOT_BAR_LEFT, {0, 0}, {1.5f, 1}, {-1.5f, 1}, {-1.5f, -4}},
    {TOP_BAR_MIDDLE, {0, 0}, {1.5f, -1}, {0, 4}, {-1.5f, -1}},
    {TOP_BAR_LONG_RIGHT, {0, 0}, {2.5f, 6}, {-1.5f, -1}, {2.5f, -1}},
    {FOOT_BAR_LONG_LEFT, {0, 0}, {1.5f, 1}, {-2.5f, 1}, {-2.5f, -6}},
};
static constexpr bool shapes_are_in_order() {
    for (int i = 0; i < SERIFS; ++i)
        if (SERIF_SHAPES[i].serif != i) return false;
    return std::size(SERIF_SHAPES) == SERIFS;
}
static_assert(shapes_are_in_order());

static void sdal_create_serif_shape(Serif serif, const MTT_vector& centre) {
    const Serif_shape& s = SERIF_SHAPES[serif];
    const auto at = [&centre](const auto& offset) { return moved(centre, offset.x, offset.y); };
    sdal_create_serif(at(s.tip), at(s.a), at(s.b), at(s.c), s.height);
}

// These functions add the pointed serif at the beginning of a curve. The upper barb is for curves that begin
// in the upper half of the letter, such as C, the lower barb for the others.
static void add_upper_barb(const Stroke& arc) {
    const MTT_vector outer = minus_edge(arc, 0), inner = plus_edge(arc, 0);
    sdal_create_serif(start(arc), moved(inner, -0.5, 0), moved(outer, 0.5, -4),
                      {outer.x + 0.5f, inner.y + 0.5f, 0});
}
static void add_lower_barb(const Stroke& arc) {
    const MTT_vector outer = minus_edge(arc, 0), inner = plus_edge(arc, 0);
    sdal_create_serif(start(arc), moved(inner, 0.5, 0), moved(outer, 0, 6), {outer.x, inner.y - 0.5f, 0});
}

static void add_leg_foot(const Stroke& leg) {
    sdal_create_serif(start(leg), moved(ridge(leg, 1), 0.5, 0), moved(start(leg), 3, 0.5),
                      moved(start(leg), -6, 0.5));
}

// ---- the letters. x points to the right, y down. sdal_centre_letter centres each letter in the end, so its
// strokes can begin at any x.

// y of the horizontal bars at the top, in the middle and at the foot of a letter. Most other strokes end
// there, too.
static constexpr float TOP_Y = -9.5f, MIDDLE_Y = 0, FOOT_Y = 10;

static Stroke add_stem(float x) {
    return sdal_create_stroke({x, FOOT_Y, 0}, {x, TOP_Y, 0}, THICK);
}

static Stroke add_bar(float left, float right, float y) {
    return sdal_create_stroke({left, y, 0}, {right, y, 0}, THIN);
}

static void sdal_build_a() {
    const Stroke thin = sdal_create_stroke({-7, FOOT_Y, 0}, {0, -10, 0}, THIN);
    const Stroke thick = sdal_create_stroke({7, FOOT_Y, 0}, {0, -10, 0}, THICK);
    sdal_create_stroke(ridge(thin, 3), ridge(thick, 3), THIN, 5);
    const MTT_vector top = end(thin), top_edge = plus_edge(thin, SEGMENTS), left = start(thin),
                     right = start(thick);
    sdal_create_serif(top, moved(top_edge, -2, -0.5), moved(top_edge, 6, -0.5), moved(top, 0, 2));
    sdal_create_serif(left, moved(ridge(thin, 1), 0, 0.5), moved(left, 4, 0.5), moved(left, -2, 0.5));
    sdal_create_serif(right, moved(ridge(thick, 1), 0.75, 0.5), moved(right, 3, 0.5), moved(right, -6, 0.5));
}

// The bowls of B, P and R: the curves to the right of the stem. Each is the right half of an ellipse whose
// middle lies on the stem.
static constexpr int32_t FOOT = 180'000, HALF_TURN = 180'000;
static constexpr double BOWL_THIN = 0.75, BOWL_THICK = 2 / 1.75;
static constexpr Ellipse LOWER_BOWL = {-12.25, 10 / 2.15, 12.25, 10 / 1.85},
                         UPPER_BOWL = {-12.25, -5, 10.85, 10 / 2.25};

static void sdal_build_b() {
    const Stroke lower = sdal_create_arc(FOOT, HALF_TURN, LOWER_BOWL, BOWL_THIN, BOWL_THICK);
    const Stroke upper = sdal_create_arc(FOOT, HALF_TURN, UPPER_BOWL, BOWL_THIN, BOWL_THICK);
    const Stroke stem = sdal_create_stroke(start(lower), end(upper), THICK);
    sdal_create_serif_shape(TOP_WEDGE, end(stem));
    sdal_create_serif_shape(FOOT_WEDGE, start(stem));
    sdal_create_serif_shape(BAR_START, start(upper));
}

// The curve of C and G begins at the upper right and ends at the lower right.
static Stroke add_open_curve() {
    return sdal_create_arc(315'000, 270'000, {0, 0, 7, 10}, 0.5, 2);
}

static void sdal_build_c() {
    const Stroke curve = add_open_curve();
    add_upper_barb(curve);
    constexpr int LAST_ROW = 27;  // the curve covers 270 degrees, with a row every 10 degrees
    const MTT_vector outer = minus_edge(curve, LAST_ROW), inner = plus_edge(curve, LAST_ROW);
    sdal_create_serif(end(curve), moved(outer, 0.5, 4), moved(inner, -0.5, 0),
                      {outer.x + 0.5f, inner.y - 0.5f, 0});
}

static void sdal_build_d() {
    const Stroke bowl = sdal_create_arc(FOOT, HALF_TURN, {-12.25, 0, 12.25, 10}, 0.5, BOWL_THICK);
    const Stroke stem = sdal_create_stroke(start(bowl), end(bowl), THICK);
    sdal_create_serif_shape(TOP_WEDGE, end(stem));
    sdal_create_serif_shape(FOOT_WEDGE, start(stem));
}

static void sdal_build_e() {
    const Stroke stem = add_stem(-5.6f);
    const Stroke top = add_bar(-5.6f, 5.6f, TOP_Y);
    const Stroke foot = add_bar(-5.6f, 5.6f, FOOT_Y);
    const Stroke bar = add_bar(-5.6f, 3.5f, MIDDLE_Y);
    sdal_create_serif_shape(TOP_WEDGE, end(stem));
    sdal_create_serif_shape(FOOT_WEDGE, start(stem));
    sdal_create_serif_shape(BAR_START, start(bar));
    sdal_create_serif_shape(BAR_END, end(bar));
    sdal_create_serif_shape(TOP_BAR_RIGHT, end(top));
    sdal_create_serif_shape(FOOT_BAR_RIGHT, end(foot));
}

static void sdal_build_f() {
    const Stroke stem = add_stem(-5.6f);
    const Stroke top = add_bar(-5.6f, 5.6f, TOP_Y);
    const Stroke bar = add_bar(-5.6f, 3.5f, MIDDLE_Y);
    sdal_create_serif_shape(TOP_WEDGE, end(stem));
    sdal_create_serif_shape(TOP_SLAB, start(stem));  // only F has this shape at its foot
    sdal_create_serif_shape(BAR_START, start(bar));
    sdal_create_serif_shape(BAR_END, end(bar));
    sdal_create_serif_shape(TOP_BAR_RIGHT, end(top));
}

static void sdal_build_g() {
    const Stroke curve = add_open_curve();
    const Stroke stem = sdal_create_stroke({5.6f, 10.5f, 0}, {5.6f, 3.5f, 0}, THICK);
    add_upper_barb(curve);
    sdal_create_serif_shape(TOP_SLAB, end(stem));
    sdal_create_serif_shape(FOOT_SLAB_SHORT, start(stem));
}

static void add_four_slabs(const Stroke& left, const Stroke& right) {
    sdal_create_serif_shape(TOP_SLAB, end(left));
    sdal_create_serif_shape(TOP_SLAB_RIGHT, end(right));
    sdal_create_serif_shape(FOOT_SLAB, start(left));
    sdal_create_serif_shape(FOOT_SLAB_RIGHT, start(right));
}

static void sdal_build_h() {
    const Stroke left = add_stem(-5.6f);
    const Stroke right = add_stem(5.6f);
    const Stroke bar = add_bar(-5.6f, 5.6f, MIDDLE_Y);
    add_four_slabs(left, right);
    sdal_create_serif_shape(BAR_START, start(bar));
    sdal_create_serif_shape(BAR_JOINT, end(bar));
}

static void sdal_build_i() {
    const Stroke stem = add_stem(0);
    sdal_create_serif_shape(TOP_SLAB_MIDDLE, end(stem));
    sdal_create_serif_shape(FOOT_SLAB_MIDDLE, start(stem));
}

static constexpr Ellipse HOOK = {0, 5, 5.6, 5};  // the lower curve of J and U

static void sdal_build_j() {
    const Stroke stem = sdal_create_stroke({5.6f, 5, 0}, {5.6f, TOP_Y, 0}, THICK);
    const Stroke hook = sdal_create_arc(110'000, 160'000, HOOK, 1, 2.6);
    sdal_create_serif_shape(TOP_SLAB, end(stem));
    add_lower_barb(hook);
}

static void sdal_build_k() {
    const Stroke stem = sdal_create_stroke({-10.5f, FOOT_Y, 0}, {-10.5f, -10, 0}, THICK);
    const Stroke leg = sdal_create_stroke({0.7f, FOOT_Y, 0}, {-10.5f, -3, 0}, 1.1);
    const Stroke arm = sdal_create_stroke({-10.5f, 0, 0}, {0.7f, -10, 0}, 0.9);
    sdal_create_serif_shape(TOP_SLAB, end(stem));
    sdal_create_serif_shape(FOOT_SLAB, start(stem));
    add_leg_foot(leg);
    const MTT_vector hand = {plus_edge(arm, SEGMENTS).x, end(stem).y, 0};
    sdal_create_serif(hand, moved(hand, -0.35, 1.5), moved(hand, -6, -0.5), moved(hand, 3.4, -0.5));
}

static void sdal_build_l() {
    const Stroke stem = add_stem(-5.6f);
    const Stroke foot = add_bar(-5.6f, 5.6f, FOOT_Y);
    sdal_create_serif_shape(TOP_SLAB, end(stem));
    sdal_create_serif_shape(FOOT_WEDGE, start(stem));
    sdal_create_serif_shape(FOOT_BAR_RIGHT, end(foot));
}

static void sdal_build_m() {
    const Stroke left = add_stem(-7);
    const Stroke right = add_stem(7);
    const Stroke down = sdal_create_stroke({-7, TOP_Y, 0}, {0, 3.5f, 0}, THIN);
    sdal_create_stroke({7, TOP_Y, 0}, {0, 3.5f, 0}, THIN);
    add_four_slabs(left, right);
    sdal_create_serif_shape(POINT_OF_M, moved(end(down), 0, -1.5));
}

static void sdal_build_n() {
    const Stroke left = add_stem(-5.6f);
    const Stroke right = add_stem(5.6f);
    sdal_create_stroke({-5.6f, TOP_Y, 0}, {5.6f, 9.5f, 0}, THIN);
    add_four_slabs(left, right);
}

static void sdal_build_o() {
    sdal_create_arc(0, MT_TURN, {0, 0, 7, 10}, 0.5, 2);
}

static void add_bowl_serifs(const Stroke& bowl, const Stroke& stem) {
    sdal_create_serif_shape(TOP_WEDGE, end(bowl));
    sdal_create_serif_shape(BAR_START, start(bowl));
    sdal_create_serif_shape(FOOT_SLAB, start(stem));
}

static void sdal_build_p() {
    const Stroke bowl = sdal_create_arc(FOOT, HALF_TURN, UPPER_BOWL, BOWL_THIN, BOWL_THICK);
    const Stroke stem = sdal_create_stroke({-12.25f, FOOT_Y, 0}, end(bowl), THICK);
    add_bowl_serifs(bowl, stem);
}

static void sdal_build_r() {
    const Stroke bowl = sdal_create_arc(FOOT, HALF_TURN, UPPER_BOWL, BOWL_THIN, BOWL_THICK);
    const Stroke stem = sdal_create_stroke({-12.25f, FOOT_Y, 0}, end(bowl), THICK);
    const Stroke leg = sdal_create_stroke({0.7f, FOOT_Y, 0}, ridge(bowl, 3), 1.1);
    add_bowl_serifs(bowl, stem);
    add_leg_foot(leg);
}

static void sdal_build_s() {
    const Stroke upper = sdal_create_arc(315'000, 235'000, {0, -5, 6.3, 5}, 1, 2);
    const Stroke lower = sdal_create_arc(105'000, 265'000, {0, 5, 7, 5}, 1, 2);
    add_upper_barb(upper);
    add_lower_barb(lower);
}

static void sdal_build_t() {
    const Stroke stem = add_stem(0);
    const Stroke top = add_bar(-7, 7, TOP_Y);
    sdal_create_serif_shape(FOOT_SLAB_MIDDLE, start(stem));
    sdal_create_serif_shape(TOP_BAR_LEFT, start(top));
    sdal_create_serif_shape(TOP_BAR_RIGHT, end(top));
}

static void sdal_build_u() {
    const Stroke left = sdal_create_stroke({-5.6f, 5, 0}, {-5.6f, TOP_Y, 0}, THICK);
    const Stroke right = sdal_create_stroke({5.6f, 5, 0}, {5.6f, TOP_Y, 0}, THICK);
    sdal_create_arc(90'000, HALF_TURN, HOOK, 1, 2.6);
    sdal_create_serif_shape(TOP_SLAB_RIGHT, end(left));
    sdal_create_serif_shape(TOP_SLAB_RIGHT, end(right));
}

static void sdal_build_v() {
    const Stroke thin = sdal_create_stroke({-7, TOP_Y, 0}, {0, 8.5f, 0}, THIN);
    const Stroke thick = sdal_create_stroke({7, TOP_Y, 0}, {0, 8.5f, 0}, THICK);
    sdal_create_serif_shape(TOP_SLAB_SHORT, start(thin));
    sdal_create_serif_shape(TOP_SLAB, start(thick));
    sdal_create_serif_shape(POINT_OF_V, moved(end(thin), 0, -1.5));
}

static void sdal_build_y() {
    const Stroke thin = sdal_create_stroke({-7, TOP_Y, 0}, {0, 0.5f, 0}, THIN);
    const Stroke thick = sdal_create_stroke({7, TOP_Y, 0}, {0, 0.5f, 0}, THICK);
    const Stroke stem = sdal_create_stroke({0, FOOT_Y, 0}, {0, 0.5f, 0}, THICK);
    sdal_create_serif_shape(TOP_SLAB_SHORT, start(thin));
    sdal_create_serif_shape(TOP_SLAB, start(thick));
    sdal_create_serif_shape(POINT_OF_Y, moved(end(thin), 0, -1.5));
    sdal_create_serif_shape(FOOT_SLAB_MIDDLE, start(stem));
}

static void sdal_build_z() {
    const Stroke diagonal = sdal_create_stroke({-6.3f, FOOT_Y, 0}, {6.3f, TOP_Y, 0}, THICK);
    const Stroke top = add_bar(-6.3f, 6.3f, TOP_Y);
    const Stroke foot = add_bar(-6.3f, 6.3f, FOOT_Y);
    sdal_create_serif_shape(TOP_BAR_LEFT, start(top));
    sdal_create_serif_shape(FOOT_BAR_RIGHT, end(foot));
    sdal_create_serif_shape(TOP_BAR_DIAGONAL, moved(end(diagonal), 1, 0));
    sdal_create_serif_shape(FOOT_BAR_DIAGONAL, moved(start(diagonal), -1, 0));
}

static void sdal_build_apostrophe() {
    sdal_create_serif({0, -9.5f, 0}, {0, -3.5f, 0}, {-1.5f, -12, 0}, {1.5f, -12, 0});
}

static constexpr struct {
    char character;
    void (*build)();
} LETTERS[] = {
    {'a', sdal_build_a}, {'b', sdal_build_b}, {'c', sdal_build_c}, {'d', sdal_build_d},
    {'e', sdal_build_e}, {'f', sdal_build_f}, {'g', sdal_build_g}, {'h', sdal_build_h},
    {'i', sdal_build_i}, {'j', sdal_build_j}, {'k', sdal_build_k}, {'l', sdal_build_l},
    {'m', sdal_build_m}, {'n', sdal_build_n}, {'o', sdal_build_o}, {'p', sdal_build_p},
    {'r', sdal_build_r}, {'s', sdal_build_s}, {'t', sdal_build_t}, {'u', sdal_build_u},
    {'v', sdal_build_v}, {'y', sdal_build_y}, {'z', sdal_build_z}, {'\'', sdal_build_apostrophe},
};

// ---- making models of the letters

// Returns the width that the letter needs in a word: a little more than its own width.
static float sdal_centre_letter() {
    double least = -0.1, greatest = 0.1;
    for (const D3DT_vertex& v : vertices) {
        least = std::min(least, double(v.x));
        greatest = std::max(greatest, double(v.x));
    }
    for (D3DT_vertex& v : vertices) v.x = float(v.x - (least + greatest) / 2);
    return float((greatest - least) * 1.02);
}

static void copy_letter(INT_d3d_poly_def& model, float width) {
    ut_copy_text(model.name, sizeof model.name, "ALPHABET");
    model.mark = 0;
    model.vertex_count = int32_t(vertices.size());
    model.index_count = int32_t(indices.size());
    model.radius = width;  // letters keep their width in this field
    model.texture = BM_LETTERS_SLOT;
    std::copy(vertices.begin(), vertices.end(), model.vertices);
    std::copy(indices.begin(), indices.end(), model.indices);
    sp_fill_static_buffers(model);
}

static uint16_t sdal_create_letter(char character, void (*build)()) {
    vertices.clear();
    indices.clear();
    build();
    const float width = sdal_centre_letter();
    const uint16_t row = sp_find_free_poly_def_table();
    if (row == INT_NO_MODEL) return INT_NO_MODEL;
    INT_d3d_poly_def* model;
    uint8_t size_class;
    if (sp_find_free_poly_def(uint32_t(vertices.size()), model, size_class)) {
        UT_ERROR("Unable to find Free Poly Def");
        return INT_NO_MODEL;
    }
    ut_diag("\n----------------------------------------------------\nALPHABET VERT %d - %zu %zu", character,
            indices.size(), vertices.size());
    in_poly_table[row] = {size_class, model};
    model->type = size_class;  // nothing reads the type of a letter
    copy_letter(*model, width);
    return row;
}

void sdal_init_alphabet() {
    std::fill_n(sdal_letter_table, SDAL_CHARACTERS, INT_NO_MODEL);
    for (const auto& [character, build] : LETTERS)
        sdal_letter_table[int(character)] = sdal_create_letter(character, build);
}
