#include "mesh/cylinder.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "base/utility.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"

// ---- profiles

static SDT_poly_def profile_parts[SD_CYL_PROFILES];  // sorted like sd_cyl_profile_table

// Returns SD_CYL_PROFILES if there is no such type.
static int find_row(int32_t type) {
    int row = 0;
    while (row < SD_CYL_PROFILES && sd_cyl_profile_table[row].type != type) ++row;
    return row;
}

void sd_load_profile(int32_t type) {
    const int row = find_row(type);
    if (row == SD_CYL_PROFILES) {
        UT_ERROR("Unrecognised Cylinder Type %x", unsigned(type));
        return;
    }
    char path[100];
    snprintf(path, sizeof path, "objects/%s.txt", sd_cyl_profile_table[row].model);
    sd_read_part_file(path, type, profile_parts[row]);
}

const SDT_poly_def* sd_find_profile(int32_t type) {
    const int row = find_row(type);
    return row < SD_CYL_PROFILES && profile_parts[row].vertex_count ? &profile_parts[row] : nullptr;
}

static int count_points(const SDT_poly_def& profile) {
    return profile.vertex_count / 2;
}

static bool can_turn(const SDT_poly_def& profile, int segments) {
    const int points = count_points(profile);
    // There must be at least 4 points, because det_factors and `bend` divide by their number less 3. The last
    // condition makes the solid fit into a part.
    if (segments >= 3 && points >= 4 && segments <= SD_MAX_PART / std::max(points, profile.face_count))
        return true;
    UT_ERROR("Type %x can't be turned with %d segments: %d points, %d faces", unsigned(profile.type),
             segments, points, profile.face_count);
    return false;
}

// ---- turning a profile around the axis

// The faces of a solid are listed by segment, but its quads (not its caps) can come one segment early. Both
// orders must stay: they decide where the texture is mirrored.
enum Quad_order : bool { QUADS_OF_SAME_SEGMENT, QUADS_OF_NEXT_SEGMENT };

// In these functions, `here` and `next` are the first vertices of a segment and of the next one. `from` is
// the face of the profile that the new face copies.

// Sets the corners of a quad between two segments. `first` and `second` are two neighbouring points of the
// profile.
static void connect_quad(uint32_t first, uint32_t second, uint32_t here, uint32_t next, uint32_t* corners) {
    corners[0] = first + next;
    corners[1] = second + next;
    corners[2] = second + here;
    corners[3] = first + here;
}

// One of the first two corners of a cap's triangle lies on the axis: corner 0 in the top cap, corner 1 in
// the bottom cap. The other lies on the edge, where the next segment begins. Both are among the first n
// vertices of the profile. The top cap is the first face of each segment.
static int find_corner_at_next_segment(bool top_cap) {
    return top_cap ? 1 : 0;
}

// A solid's triangles are its caps, which close the two ends.
static void connect_triangle(const SDT_face& from, uint32_t here, uint32_t next, bool top_cap,
                             uint32_t* corners) {
    const int end = find_corner_at_next_segment(top_cap), on_axis = 1 - end;
    corners[on_axis] = here + from.corners[on_axis];
    corners[end] = next + from.corners[end];
    corners[2] = here + from.corners[end];
}

static void connect_face(const SDT_face& from, uint32_t here, uint32_t next, bool top_cap, Quad_order order,
                         uint32_t* corners) {
    if (from.vertex_count != 4)
        connect_triangle(from, here, next, top_cap, corners);
    else if (order == QUADS_OF_SAME_SEGMENT)
        connect_quad(from.corners[0], from.corners[1], here, next, corners);
    else  // corners 3 and 2 are among the last n vertices of the profile: they lead one segment on
        connect_quad(from.corners[3], from.corners[2], here, next, corners);
}

static void turn_faces(const SDT_poly_def& profile, SDT_poly_def& part, int segments, Quad_order order) {
    const uint32_t points = uint32_t(count_points(profile)), total = points * uint32_t(segments);
    SDT_face* to = part.faces;
    for (int j = 0; j < segments; ++j) {
        const uint32_t here = points * uint32_t(j), next = here + points;
        for (int f = 0; f < profile.face_count; ++f, ++to) {
            const SDT_face& from = profile.faces[f];
            const bool top_cap = f == 0;
            *to = from;
            connect_face(from, here, next, top_cap, order, to->corners);
            // The last segment is connected with the first.
            for (int k = 0; k < from.vertex_count; ++k) to->corners[k] %= total;
        }
    }
    part.vertex_count = int32_t(total);
    part.face_count = segments * profile.face_count;
}

// Called for every second segment, so that the texture continues from one segment to the next.
static void mirror_texels(SDT_face& face, bool top_cap) {
    SDT_texel* t = face.texels;
    if (face.vertex_count == 3) {
        std::swap(t[2], t[find_corner_at_next_segment(top_cap)]);
        return;
    }
    std::swap(t[0], t[3]);
    std::swap(t[1], t[2]);
}

// Makes the texture run around the solid: from left to right over the first half of the segments, and back
// over the second half. In each face of a profile, also in the caps, texel 1 lies at the left edge of the
// texture, and texel 2 at the right edge.
static void wrap_texels(SDT_face& face, bool top_cap, int segment, int segments) {
    SDT_texel* t = face.texels;
    const int left = t[1].u, width = t[2].u - t[1].u;
    const int half = segments / 2;
    const double step = double(width) / half;  // how much u changes from one segment to the next
    const bool runs_back = segment >= half;
    const auto det_u_at_start_of = [&](int number) {
        if (!runs_back) return uint16_t(left + int(number * step));
        return uint16_t(left + width - int((number - half) * step));
    };
    const uint16_t begin_u = det_u_at_start_of(segment), end_u = det_u_at_start_of(segment + 1);
    if (face.vertex_count == 4) {
        t[2].u = t[3].u = begin_u;
        t[0].u = t[1].u = end_u;
    } else {
        const int end = find_corner_at_next_segment(top_cap), on_axis = 1 - end;
        t[2].u = begin_u;
        t[end].u = end_u;
        t[on_axis].u = uint16_t(left + width / 2);  // the middle of the cap
    }
}

namespace {
struct Profile_size {
    double top_radius, bottom_radius;  // how far the outer edges of both ends lie from the axis
    double y, z;                       // the greatest |y| and |z| of all points
};
}  // namespace

static Profile_size det_profile_size(const SDT_poly_def& profile) {
    const int points = count_points(profile);
    Profile_size size = {fabs(profile.vertices[1].y), fabs(profile.vertices[points - 2].y), 0, 0};
    for (int k = 0; k < points; ++k) {
        size.y = std::max(size.y, fabs(profile.vertices[k].y));
        size.z = std::max(size.z, fabs(profile.vertices[k].z));
    }
    return size;
}

static void mirror_texture_on_every_second_segment(SDT_poly_def& part, int faces_per_segment) {
    for (int i = faces_per_segment; i < part.face_count; ++i) {
        const bool top_cap = i % faces_per_segment == 0;
        if (i / faces_per_segment % 2) mirror_texels(part.faces[i], top_cap);
    }
}

int sd_lathe_profile(const SDT_poly_def& profile, SDT_poly_def& part, int segments, float radius,
                     float length) {
    if (!can_turn(profile, segments)) return 1;
    const Profile_size size = det_profile_size(profile);
    if (size.y == 0 || size.z == 0) {
        UT_ERROR("Type %x has no size", unsigned(profile.type));
        return 1;
    }
    const int points = count_points(profile);
    for (int j = 0; j < segments; ++j) {
        const int32_t angle = j * (MT_TURN / segments);
        for (int k = 0; k < points; ++k) {
            const MTT_vector& p = profile.vertices[k];  // x is 0, and -y the distance from the axis
            MTT_vector& v = part.vertices[j * points + k];
            v = {p.x, float(p.y * radius / size.y), float(p.z * length / size.z)};
            mt_rotate_2d(v, in_cos_table[angle], in_sin_table[angle]);
        }
    }
    turn_faces(profile, part, segments, QUADS_OF_NEXT_SEGMENT);
    mirror_texture_on_every_second_segment(part, profile.face_count);
    part.texture = profile.texture;
    part.radius = sd_det_radius(part.vertex_count, part.vertices);
    return 0;
}

// ---- distorted cylinders

namespace {
// The factors by which the distance from the axis is multiplied at the top, in the middle and at the bottom
// of a profile, so that the solid gets the sizes that its SDT_cyl_comp asks for.
struct Factors {
    double top, middle, bottom;
    double taper;       // for tapered solids: change of the factor from one profile point to the next
    float bottom_size;  // the size that the bottom should get; only SD_TAPER_WIDTH_LENGTH uses it
};
struct Solid_factors {
    Factors width;          // along x
    Factors height, depth;  // along y: `height` for the upper half of the solid, `depth` for the lower half
};
}  // namespace

static Factors det_factors(const float sizes[3], const Profile_size& size, int points) {
    // Between the edges of the two ends (points 1 and points - 2) there are points - 3 steps.
    const double top = sizes[0] / size.top_radius, middle = sizes[1] / size.y,
                 bottom = sizes[2] / size.bottom_radius;
    return {top, middle, bottom, (bottom - top) / (points - 3), sizes[2]};
}

static Solid_factors det_solid_factors(const SDT_cyl_comp& c, const Profile_size& size, int points) {
    Solid_factors factors = {det_factors(c.width, size, points), det_factors(c.height, size, points),
                             det_factors(c.depth, size, points)};
    // An old mistake: the depth should keep its own size. Don't mend it: ships that players have designed
    // depend on it.
    factors.depth.bottom_size = factors.height.bottom_size;
    return factors;
}

static double det_factor_of_section(const SDT_cyl_comp& cylinder, const Factors& factors, int point,
                                    int points) {
    if (point <= 2 && !cylinder.suppress_top) return factors.top;
    if (point >= points - 3 && !cylinder.suppress_bottom) return factors.bottom;
    return factors.middle;
}

static double det_tapered_factor(const Factors& factors, double factor_at_bottom, int point, int points) {
    const int to_bottom = points - 2 - point;
    if (to_bottom <= 0) return factors.middle;  // the last two points
    return factor_at_bottom - to_bottom * factors.taper;
}

static double det_stretch(const SDT_cyl_comp& cylinder, const Factors& factors, int point, int points) {
    switch (cylinder.distortion) {
        case SD_WIDTH:
        case SD_WIDTH_LENGTH: return det_factor_of_section(cylinder, factors, point, points);
        case SD_TAPER: return det_tapered_factor(factors, factors.middle, point, points);
        case SD_TAPER_WIDTH_LENGTH:
            // An old mistake: passes a size in place of a factor. Keep it: ships that players have designed
            // depend on it.
            return det_tapered_factor(factors, factors.bottom_size, point, points) *
                   det_factor_of_section(cylinder, factors, point, points);
        default: return 1;  // the solid keeps the sizes of the profile
    }
}

static bool contains(const int32_t values[3], int value) {
    return value == values[0] || value == values[1] || value == values[2];
}

int sd_create_distorted_cylinder(SDT_poly_def& part, SDT_cyl_comp& c) {
    constexpr int32_t SHIP_BODY = 10;
    const int row = find_row(c.type);
    if (row == SD_CYL_PROFILES) UT_ERROR("Unrecognised Cylinder Type %x", unsigned(c.type));
    return sd_distort_profile(profile_parts[row < SD_CYL_PROFILES ? row : find_row(SHIP_BODY)], part, c);
}

// Returns the length to which the solid is stretched at this vertex. Where it isn't c.length, the
// cross-section becomes slanted.
static double det_length(const SDT_cyl_comp& c, const SDT_cyl_profile& row, int segment, int point) {
    const bool has_slanted = c.distortion == SD_WIDTH_LENGTH || c.distortion == SD_TAPER_WIDTH_LENGTH;
    if (!has_slanted || point != row.length_vertex) return c.length;
    // Segment 0 is the highest (-y is up), segment `half` the lowest.
    const int half = c.segments / 2, from_lowest = abs(segment - half), from_highest = half - from_lowest;
    if (contains(row.height_length, from_highest)) return c.top_length;
    if (contains(row.depth_length, from_lowest)) return c.bottom_length;
    return c.length;
}

static void place_vertices(const SDT_poly_def& profile, const Profile_size& size, const SDT_cyl_profile& row,
                           const SDT_cyl_comp& c, SDT_poly_def& part) {
    const int points = count_points(profile);
    const Solid_factors factors = det_solid_factors(c, size, points);
    const int top = 1, bottom = points - 2;  // the ends' edges; the first and last point lie within them
    const double x_step = c.x_skew / double(bottom - top), y_step = c.y_skew / double(bottom - top);
    for (int j = 0; j < c.segments; ++j) {
        const int32_t angle = j * (MT_TURN / c.segments);
        for (int k = 0; k < points; ++k) {
            MTT_vector v = profile.vertices[k];
            mt_rotate_2d(v, in_cos_table[angle], in_sin_table[angle]);
            double x = v.x * det_stretch(c, factors.width, k, points);
            double y = v.y * det_stretch(c, v.y < 0 ? factors.height : factors.depth, k, points);
            if (k < bottom) {
                x += (bottom - k) * x_step;
                y += (bottom - k) * y_step;
            }
            part.vertices[j * points + k] = {float(x), float(y),
                                             float(v.z * det_length(c, row, j, k) / size.z)};
        }
    }
}

static void map_texture(const SDT_cyl_comp& c, SDT_poly_def& part) {
    part.texture = uint16_t(c.texture);
    const int faces_per_segment = part.face_count / c.segments;
    for (int i = 0; i < part.face_count; ++i) {
        SDT_face& face = part.faces[i];
        face.texture_a = face.texture_b = part.texture;
        const int segment = i / faces_per_segment;
        const bool top_cap = i % faces_per_segment == 0;
        if (c.wrap_texture)
            wrap_texels(face, top_cap, segment, c.segments);
        else if (segment % 2)
            mirror_texels(face, top_cap);
    }
}

static void add_fins(const SDT_cyl_comp& c, SDT_poly_def& part) {
    constexpr bool RIGHT = false, LEFT = true;  // a left fin is the mirror image of a right one
    for (const SDT_wing_mount& fin : c.fins) {
        if (fin.count == 0) continue;
        sd_add_mounted_wing(part, fin, c.texture, fin.angle, RIGHT, {fin.x, fin.y, fin.z});
        if (fin.count != 1)
            sd_add_mounted_wing(part, fin, c.texture, fin.angle, LEFT, {-fin.x, fin.y, fin.z});
    }
}

static const SDT_cyl_profile& get_row(int32_t type) {
    static constexpr SDT_cyl_profile NO_ROW = {-1, "", {-1, -1, -1}, {-1, -1, -1}, 0, 0, 0};
    const int row = find_row(type);
    return row < SD_CYL_PROFILES ? sd_cyl_profile_table[row] : NO_ROW;
}

static void set_mount_points(const SDT_poly_def& part, int points, const SDT_cyl_profile& row,
                             SDT_cyl_comp& c) {
    c.top_mount_z = part.vertices[row.top_mount].z;
    const int lowest_segment = c.segments / 2, bottom_point = points - row.bottom_mount;
    c.bottom_mount_z = part.vertices[lowest_segment * points + bottom_point].z;
}

int sd_distort_profile(const SDT_poly_def& profile, SDT_poly_def& part, SDT_cyl_comp& c) {
    c.radius = 0;  // stays 0 if the solid can't be built
    const SDT_cyl_profile& row = get_row(c.type);
    if (!can_turn(profile, c.segments)) return 1;
    const Profile_size size = det_profile_size(profile);
    if (size.top_radius == 0 || size.bottom_radius == 0 || size.z == 0) {
        UT_ERROR("Type %x has a full ring of no size", unsigned(c.type));
        return 1;
    }
    place_vertices(profile, size, row, c, part);
    turn_faces(profile, part, c.segments, QUADS_OF_SAME_SEGMENT);
    const int points = count_points(profile);
    constexpr bool KEEP_ENDS = true;
    sd_bend_vertex_rings(part.vertices, c.segments, points, KEEP_ENDS, c.bend_x_angle, c.bend_x_anticlockwise,
                         c.bend_x_radius, c.bend_y_angle, c.bend_y_anticlockwise, c.bend_y_radius);
    sd_rotate_vertices(part.vertex_count, part.vertices, c.x_angle, c.y_angle, c.z_angle);
    sd_translate_vertices(part.vertex_count, part.vertices, c.move_x, c.move_y, c.move_z);
    set_mount_points(part, points, row, c);
    map_texture(c, part);
    add_fins(c, part);
    part.radius = c.radius = sd_det_radius(part.vertex_count, part.vertices);
    return 0;
}

// ---- changing finished solids

using Turn = void (*)(MTT_vector&, double cosine, double sine);

// Bends a solid that lies along the z axis into an arc with this radius around the origin. The arc begins on
// the axis `sideways` (x or y). `turn` rotates a vertex about the origin.
static void bend(MTT_vector* vertices, int segments, int cross_sections, bool keep_ends, int32_t whole_angle,
                 bool anticlockwise, float radius, float MTT_vector::*sideways, Turn turn) {
    if (whole_angle <= 0) return;
    // Each cross-section is turned one step further than its predecessor. With `keep_ends`, the first and the
    // last are turned like their neighbours.
    const int steps = keep_ends ? cross_sections - 3 : cross_sections - 1;
    const int32_t step = whole_angle / steps;
    for (int segment = 0; segment < segments; ++segment)
        for (int j = 0; j < cross_sections; ++j) {
            MTT_vector& v = vertices[segment * cross_sections + j];
            // Move the vertex to the beginning of the arc, then turn it to its own position on the arc.
            v.z = 0;
            v.*sideways += anticlockwise ? -radius : radius;
            if (j == 0) continue;  // the first cross-section stays where the arc begins
            const int32_t angle = step * (keep_ends ? std::min(j - 1, steps) : j);
            const int32_t direction = anticlockwise ? MT_TURN - angle : angle;
            turn(v, in_cos_table[direction], in_sin_table[direction]);
        }
}

void sd_bend_vertex_rings(MTT_vector* vertices, int segments, int cross_sections, bool keep_ends,
                          int32_t angle_x, bool anticlockwise_x, float radius_x, int32_t angle_y,
                          bool anticlockwise_y, float radius_y) {
    bend(vertices, segments, cross_sections, keep_ends, angle_x, anticlockwise_x, radius_x, &MTT_vector::y,
         mt_rotate_about_x);
    bend(vertices, segments, cross_sections, keep_ends, angle_y, anticlockwise_y, radius_y, &MTT_vector::x,
         mt_rotate_about_y);
}

void sd_shape_segments_to_outline(SDT_poly_def& part, const MTT_vector* outline, int count) {
    const int points = part.vertex_count / count;
    auto distance_from_axis = [](const MTT_vector& v) { return sqrt(double(v.x) * v.x + double(v.y) * v.y); };
    for (int i = 0; i < count; ++i) {
        MTT_vector* segment = part.vertices + i * points;
        double greatest = 0;
        for (int k = 0; k < points; ++k) greatest = std::max(greatest, distance_from_axis(segment[k]));
        if (greatest == 0) continue;
        for (int k = 0; k < points; ++k) {
            const double fraction = distance_from_axis(segment[k]) / greatest;
            segment[k].x = float(fraction * outline[i].x);
            segment[k].y = float(fraction * outline[i].y);
        }
    }
}

void sd_select_face_columns(int columns, int rows, int first_row, int last_row) {
    sd_work_poly.face_count = 0;
    for (int i = 0; i < columns; ++i)
        for (int r = first_row; r <= last_row; ++r)
            if (i * rows + r < sd_part_poly_def.face_count)
                sd_work_poly.faces[sd_work_poly.face_count++] = sd_part_poly_def.faces[i * rows + r];
}
