// pieces.cpp: makes the solids from which the parts of buildings are put together.
#include <algorithm>
#include <cmath>

#include "mesh/cylinder.h"
#include "structures/buildings/building_local.h"

// ---- simplified profiles, for coarse models

static double det_distance_from_line(const MTT_vector& point, const MTT_vector& from, const MTT_vector& to) {
    const MTT_vector line = to - from, way = point - from;
    const double square = mt_dot_product(line, line);
    const double along = square > 0 ? std::clamp(mt_dot_product(way, line) / square, 0.0, 1.0) : 0;
    return mt_det_distance(point, mt_add_vector(from, line, along));
}

// Sets `kept` for the points between `first` and `last` that are needed to keep the shape of the line.
// Without the others, the line moves by `tolerance` at most.
static void mark_needed_points(const MTT_vector* points, int first, int last, double tolerance, bool* kept) {
    int farthest = -1;
    double greatest = tolerance;
    for (int k = first + 1; k < last; ++k) {
        const double distance = det_distance_from_line(points[k], points[first], points[last]);
        if (distance > greatest) greatest = distance, farthest = k;
    }
    if (farthest < 0) return;
    kept[farthest] = true;
    mark_needed_points(points, first, farthest, tolerance, kept);
    mark_needed_points(points, farthest, last, tolerance, kept);
}

// The model of a profile is a strip of faces along a line of points. Face k begins at point k and ends at the
// next point. Each point has two vertices, one on either side of the strip: the vertices k and k + points.

static SDT_face merge_faces(const SDT_poly_def& profile, int first, int last) {
    SDT_face face = profile.faces[first];
    // A face ends at its corners 1 and 2. Let them show the end of the last face's texture.
    std::copy_n(profile.faces[last].texels + 1, 2, face.texels + 1);
    return face;
}

// The first and the last point must be kept.
static SDT_poly_def drop_points(const SDT_poly_def& profile, int points, const bool* kept) {
    SDT_poly_def coarse = profile;
    const int kept_count = int(std::count(kept, kept + points, true));
    int new_index[SD_MAX_PART];  // of each point that is kept, and of the face that begins there
    for (int k = 0, next = 0; k < points; ++k) {
        if (!kept[k]) continue;
        new_index[k] = next++;
        coarse.vertices[new_index[k]] = profile.vertices[k];
        coarse.vertices[kept_count + new_index[k]] = profile.vertices[points + k];
    }
    coarse.vertex_count = 2 * kept_count;
    coarse.face_count = kept_count - 1;
    for (int k = 0, end; k < points - 1; k = end) {
        end = k + 1;
        while (!kept[end]) ++end;
        SDT_face& face = coarse.faces[new_index[k]] = merge_faces(profile, k, end - 1);
        for (int i = 0; i < face.vertex_count; ++i) {
            const int side = int(face.corners[i]) / points, point = int(face.corners[i]) % points;
            face.corners[i] = uint32_t(side * kept_count + new_index[point == k ? k : end]);
        }
    }
    return coarse;
}

static SDT_poly_def simplify_profile(const SDT_poly_def& profile) {
    const int points = profile.vertex_count / 2;
    // A face lies between two points, so a closed line has one face more than an open line.
    const bool ends_meet = profile.face_count != points - 1;
    if (points <= 4 || ends_meet) return profile;
    const SDT_box box = sd_det_vertex_bounds(points, profile.vertices);
    const float radius = std::max(-box.min_y, box.max_y);  // y is the distance from the solid's axis
    const double tolerance = radius / 6.0;
    // The ends of the solid keep their shape. Its middle may change a little.
    bool kept[SD_MAX_PART] = {true, true};
    kept[points - 2] = kept[points - 1] = true;
    mark_needed_points(profile.vertices, 1, points - 2, tolerance, kept);
    return drop_points(profile, points, kept);
}

// ---- windows

namespace {
// The pictures of walls and spires are divided into columns of equal width, so that a solid can show some of
// them.
struct Window_columns {
    int count;
    float width;  // of the part of a wall that one column should cover, in world units
};
}  // namespace

static Window_columns det_window_columns(int32_t profile) {
    if (profile >= 310 && profile <= 321) return {5, 0.4f * sdbd_unit_width};   // walls
    if (profile >= 330 && profile <= 334) return {6, 0.15f * sdbd_unit_width};  // spires
    return {1, sdbd_unit_width};
}

// Each side of the solid shows the whole picture. On narrow sides, this would turn windows into thin stripes.
// So let them show fewer columns.
static void fit_windows(SDT_poly_def& piece, const SDT_cyl_comp& solid) {
    const Window_columns columns = det_window_columns(solid.type);
    const float side = 2 * solid.width[1] * in_sin_table[MT_TURN / 2 / solid.segments];
    const int shown = std::max(int(lround(side / columns.width)), 1);
    if (shown >= columns.count) return;
    // Going around the solid, the sides show the columns from left to right, then back to the first. If there
    // are too few columns for half of the sides, this is repeated. So both sides of an edge show the same
    // texels there, and need no vertices of their own.
    const int steps = columns.count / shown;
    const auto det_column_at = [&](int edge) {
        const int step = std::min(edge, solid.segments - edge) % (2 * steps);
        return shown * std::min(step, 2 * steps - step);
    };
    const int left = piece.faces[1].texels[0].u, right = piece.faces[1].texels[2].u;
    const int faces_per_side = piece.face_count / solid.segments;
    for (int i = 0; i < piece.face_count; ++i) {
        // Side n lies between the edges n and n + 1. Edges with even numbers show the right edge of the
        // picture, the others its left edge.
        const int number = i / faces_per_side, even_edge = number + number % 2, odd_edge = number | 1;
        for (SDT_texel& texel : piece.faces[i].texels) {
            const int column = det_column_at(texel.u == right ? even_edge : odd_edge);
            texel.u = uint16_t(std::min(left + column * (right + 1 - left) / columns.count, right));
        }
    }
}

// ---- solids

static SDT_cyl_comp describe_solid(const SDBDT_solid& solid) {
    SDT_cyl_comp c;
    c.segments = solid.segments;
    c.type = solid.profile;
    c.texture = sdbd_build_texture;
    c.wrap_texture = 0;                      // each side shows the whole texture
    c.distortion = SD_WIDTH;                 // scales the solid to the width, height and depth below
    c.suppress_top = c.suppress_bottom = 1;  // the sizes of the middle hold for the whole solid
    for (float* sizes : {c.width, c.height, c.depth}) std::fill_n(sizes, 3, solid.radius);
    constexpr int MIDDLE = 1;
    c.height[MIDDLE] = solid.radius_minus_y;  // `height` is measured towards -y
    c.depth[MIDDLE] = solid.radius_plus_y;    // `depth` is measured towards +y
    c.length = c.top_length = c.bottom_length = solid.length;
    c.move_z = solid.foot_z;
    c.x_angle = solid.x_angle;
    return c;
}

static SDT_poly_def build_solid(SDT_cyl_comp cylinder) {
    SDT_poly_def piece = {};
    const SDT_poly_def* profile = sd_find_profile(cylinder.type);
    if (sdbd_making_coarse_models && profile)
        sd_distort_profile(simplify_profile(*profile), piece, cylinder);
    else
        sd_create_distorted_cylinder(piece, cylinder);
    fit_windows(piece, cylinder);
    return piece;
}

SDT_poly_def sdbd_create_cyl_part(const SDBDT_solid& solid) {
    return build_solid(describe_solid(solid));
}

SDT_poly_def sdbd_create_square_part(const SDBDT_solid& solid) {
    SDBDT_solid enlarged = solid;
    // sdbd_create_cyl_part needs the distance of the corners from the axis, not that of the sides.
    for (float* radius : {&enlarged.radius, &enlarged.radius_minus_y, &enlarged.radius_plus_y})
        *radius = float(*radius * 1.4142);
    SDT_poly_def piece = sdbd_create_cyl_part(enlarged);
    sdbd_turn(piece, 0, 0, 45'000);
    return piece;
}

SDT_poly_def sdbd_create_square_part_fit(const SDBDT_solid& solid, float half_width) {
    SDT_poly_def piece = sdbd_create_square_part(solid);
    // Vertex 1 is a corner of the solid's foot. (Vertex 0 lies on the axis.)
    const double factor = half_width / fabs(double(piece.vertices[1].y));
    for (int i = 0; i < piece.vertex_count; ++i) {
        MTT_vector& v = piece.vertices[i];
        v = {float(v.x * factor), float(v.y * factor), v.z};
    }
    return piece;
}

SDT_poly_def sdbd_create_taper_part(const SDBDT_solid& solid, float foot_factor) {
    SDT_cyl_comp c = describe_solid(solid);
    c.distortion = SD_TAPER;  // ignores suppress_top and suppress_bottom
    c.width[0] = c.height[0] = c.depth[0] = foot_factor * solid.radius;
    return build_solid(c);
}

SDT_poly_def sdbd_create_bent_part(const SDBDT_solid& solid, int32_t angle, float radius) {
    SDT_cyl_comp c = describe_solid(solid);
    c.bend_x_angle = angle;
    c.bend_x_radius = radius;
    return build_solid(c);
}

void sdbd_move(SDT_poly_def& piece, const MTT_vector& offset) {
    sd_translate_vertices(piece.vertex_count, piece.vertices, offset.x, offset.y, offset.z);
}

void sdbd_turn(SDT_poly_def& piece, int32_t x_angle, int32_t y_angle, int32_t z_angle) {
    sd_rotate_vertices(piece.vertex_count, piece.vertices, x_angle, y_angle, z_angle);
}

void sdbd_fit_to_size(SDT_poly_def& piece, const MTT_vector& size) {
    sd_fit_vertices_to_size(piece.vertex_count, piece.vertices, size.x, size.y, size.z);
}

// ---- random choices

static int32_t pick(std::initializer_list<int32_t> profiles) {
    return profiles.begin()[mt_random() % int(profiles.size())];
}

int32_t sdbd_det_pillar_type() {
    return pick({390, 391, 392, 393, 394});
}
int32_t sdbd_det_ring_type() {
    return pick({360});
}
int32_t sdbd_det_terrace_type() {
    return pick({420});
}
int32_t sdbd_det_base_type() {
    return pick({310, 311, 321});
}
int32_t sdbd_det_base2_type() {
    return pick({310, 321});
}
int32_t sdbd_det_spire_type() {
    // Profile 330 is listed twice, so that it is chosen twice as often.
    return pick({330, 331, 332, 330, 333, 334});
}

SDT_poly_def sdbd_copy_buttress(const MTT_vector& size) {
    SDT_poly_def piece = sdbd_models.buttresses[mt_random() % 3];  // the other two models aren't used
    piece.texture = sdbd_build_texture;
    sdbd_fit_to_size(piece, size);
    return piece;
}
