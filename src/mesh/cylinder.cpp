#include "mesh/cylinder.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "base/utility.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"

// ---- profiles

static SDT_poly_def profile_parts[SD_CYL_PROFILES];  // the loaded profile of each row of sd_cyl_profile_table

// Returns the row of this type in sd_cyl_profile_table, or SD_CYL_PROFILES if there is none.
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

// Returns true if a solid with this number of segments can be made from the profile, and has no more vertices
// and faces than a part can hold. Otherwise logs an error and returns false.
static bool can_turn(const SDT_poly_def& profile, int segments) {
    const int points = profile.vertex_count / 2;  // the second half repeats the points for the next segment
    if (segments >= 3 && points >= 4 && segments <= SD_MAX_PART / std::max(points, profile.face_count))
        return true;
    UT_ERROR("Type %x can't be turned with %d segments: %d points, %d faces", unsigned(profile.type),
             segments, points, profile.face_count);
    return false;
}

// ---- turning a profile around the axis

// A profile is a line of points that is turned around an axis. It is stored together with a copy of this
// line, one segment further around the axis, and with the quads between both lines. Corners 0 and 1 of a quad
// lie on the line itself (the quad's first edge), corners 3 and 2 on the copy (its second edge).
enum Quad_edge : bool { FIRST_EDGE, SECOND_EDGE };

// Makes the faces of a solid. `profile` has the faces of one segment (a slice, as of an orange). Copies them
// to every segment, and connects them with the vertices of this segment and the next. With `use_second_edge`,
// each quad lies one segment further around the axis. The solid has the same shape, but its faces are listed
// in another order.
static void turn_faces(const SDT_poly_def& profile, SDT_poly_def& part, int segments, bool use_second_edge) {
    // Use only the first half of the profile's vertices. The second half is their copy in the next segment.
    const uint32_t points = uint32_t(profile.vertex_count / 2), total = points * uint32_t(segments);
    SDT_face* to = part.faces;
    for (int j = 0; j < segments; ++j) {
        // The first vertex of this segment, and the first vertex of the next segment.
        const uint32_t here = points * uint32_t(j), next = here + points;
        for (int f = 0; f < profile.face_count; ++f) {
            const SDT_face& from = profile.faces[f];
            const uint32_t *c = from.corners, a = c[0], b = c[1];
            *to = from;
            uint32_t* corners = to++->corners;
            if (from.vertex_count == 4) {
                // The quad connects two neighbouring points of the profile with the same points of the next
                // segment.
                const uint32_t first = use_second_edge ? c[3] : a, second = use_second_edge ? c[2] : b;
                corners[0] = first + next;
                corners[1] = second + next;
                corners[2] = second + here;
                corners[3] = first + here;
            } else if (f == 0) {  // a triangle of the cap at the top
                corners[0] = a + here;
                corners[1] = b + next;
                corners[2] = b + here;
            } else {  // a triangle of the cap at the bottom
                corners[0] = a + next;
                corners[1] = b + here;
                corners[2] = a + here;
            }
            // The last segment is connected with the first.
            for (int k = 0; k < from.vertex_count; ++k) corners[k] %= total;
        }
    }
    part.vertex_count = int32_t(total);
    part.face_count = segments * profile.face_count;
}

// Mirrors the texture on one face of a solid that was made by turning a profile around an axis: swaps the
// texture coordinates of the face's left and right corners. Called for every second segment (slice around the
// axis), so that the texture continues from one segment to the next. `first_cap`: the face is a triangle of
// the cap at the top; other triangles belong to the cap at the bottom.
static void mirror_texels(SDT_face& face, bool first_cap) {
    SDT_texel* t = face.texels;
    if (face.vertex_count == 4) {
        std::swap(t[0], t[3]);
        std::swap(t[1], t[2]);
    } else if (first_cap) {
        std::swap(t[1], t[2]);
    } else {
        std::swap(t[0], t[2]);
    }
}

// Sets the texture coordinates of a face so that the texture runs once around the first half of the solid,
// and mirrored around the second half. At first, the face shows the whole width of the texture. `segment` is
// the face's segment (slice around the axis), `half` half the number of segments. `first_cap`: the face
// belongs to the cap at the top.
static void wrap_texels(SDT_face& face, bool first_cap, int segment, int half) {
    SDT_texel* t = face.texels;
    const int left = t[1].u, width = t[2].u - t[1].u;
    const double step = double(width) / half;  // how much u changes from one segment to the next
    // Returns u at the edge where segment number `edge` begins.
    auto det_u = [&](int edge) {
        return uint16_t(segment < half ? left + int(edge * step) : left + width - int((edge - half) * step));
    };
    const uint16_t begin_u = det_u(segment), end_u = det_u(segment + 1);  // where the face begins and ends
    if (face.vertex_count == 4) {
        t[2].u = t[3].u = begin_u;
        t[0].u = t[1].u = end_u;
        return;
    }
    // A triangle of a cap: one of its corners lies on the axis.
    const int end_corner = first_cap ? 1 : 0, axis_corner = first_cap ? 0 : 1;
    t[2].u = begin_u;
    t[end_corner].u = end_u;
    t[axis_corner].u = uint16_t(left + width / 2);
}

namespace {
struct Profile_size {
    double first_y, last_y;  // distance from the axis: of the second point, and of the last point but one
    double y, z;             // the greatest |y| and |z| of all points
};
}  // namespace

static Profile_size det_profile_size(const SDT_poly_def& profile) {
    const int points = profile.vertex_count / 2;
    Profile_size size = {fabs(profile.vertices[1].y), fabs(profile.vertices[points - 2].y), 0, 0};
    for (int k = 0; k < points; ++k) {
        size.y = std::max(size.y, fabs(profile.vertices[k].y));
        size.z = std::max(size.z, fabs(profile.vertices[k].z));
    }
    return size;
}

// Makes a solid by turning a profile (a line of points) around the z axis, and scales it to this radius and
// length. Returns 1 after logging an error, otherwise 0.
int sd_lathe_profile(const SDT_poly_def& profile, SDT_poly_def& part, int segments, float radius,
                     float length) {
    if (!can_turn(profile, segments)) return 1;
    const Profile_size size = det_profile_size(profile);
    if (size.y == 0 || size.z == 0) {
        UT_ERROR("Type %x has no size", unsigned(profile.type));
        return 1;
    }
    const int points = profile.vertex_count / 2;
    for (int j = 0; j < segments; ++j) {
        const int32_t angle = j * (MT_TURN / segments);
        for (int k = 0; k < points; ++k) {
            const MTT_vector& p = profile.vertices[k];
            MTT_vector& v = part.vertices[j * points + k];
            v = {p.x, float(p.y * radius / size.y), float(p.z * length / size.z)};
            mt_rotate_2d(v, in_cos_table[angle], in_sin_table[angle]);
        }
    }
    turn_faces(profile, part, segments, SECOND_EDGE);
    // Mirror the texture on every second segment, so that it continues from one segment to the next. The
    // first face of each segment belongs to the cap at the top, which mirror_texels must know.
    for (int i = profile.face_count; i < part.face_count; ++i)
        if (i / profile.face_count % 2) mirror_texels(part.faces[i], i % profile.face_count == 0);
    part.texture = profile.texture;
    part.radius = sd_det_radius(part.vertex_count, part.vertices);
    return 0;
}

// ---- distorted cylinders

namespace {
// A solid is made by turning a profile, a line of points, around an axis. These factors stretch the profile
// sideways, so that the solid gets the sizes that its SDT_cyl_comp asks for.
struct Factors {
    double top, middle, bottom;
    double step;  // for a solid whose size changes evenly: change of the factor from point to point
};

}  // namespace

static Factors det_factors(const float sizes[3], const Profile_size& size, int points) {
    const double top = sizes[0] / size.first_y, middle = sizes[1] / size.y, bottom = sizes[2] / size.last_y;
    return {top, middle, bottom, (bottom - top) / (points - 3)};
}

// Returns the factor for this point of the profile if the top, the middle and the bottom of the solid have
// sizes of their own. The first three points are the top, the last three the bottom.
static double det_factor_of_section(const SDT_cyl_comp& cylinder, const Factors& factors, int point,
                                    int points) {
    if (point <= 2 && !cylinder.suppress_top) return factors.top;
    if (point >= points - 3 && !cylinder.suppress_bottom) return factors.bottom;
    return factors.middle;
}

// Returns the factor by which this point of the profile is stretched along x or y, so that the solid gets the
// sizes in `cylinder`.
static double det_stretch(const SDT_cyl_comp& cylinder, const Factors& factors, float bottom_size, int point,
                          int points) {
    const int to_end =
        points - 2 - point;  // steps to the last point but one (the last point closes the solid)
    // Returns a factor that changes evenly from point to point towards `last`. The last two points get the
    // factor of the middle.
    const auto taper = [&](double last) {
        return to_end > 0 ? last - to_end * factors.step : factors.middle;
    };
    switch (cylinder.distortion) {
        case SD_WIDTH:
        case SD_WIDTH_LENGTH: return det_factor_of_section(cylinder, factors, point, points);
        case SD_TAPER: return taper(factors.middle);
        case SD_TAPER_WIDTH_LENGTH:
            // Uses a size where a factor is expected. The shapes of ships that players know depend on it.
            return taper(bottom_size) * det_factor_of_section(cylinder, factors, point, points);
        default: return 1;  // the solid keeps the sizes of the profile
    }
}

static bool contains(const int32_t values[3], int value) {
    return value == values[0] || value == values[1] || value == values[2];
}

int sd_create_distorted_cylinder(SDT_poly_def& part, SDT_cyl_comp& c) {
    constexpr int32_t SHIP_BODY = 10;
    const int row = find_row(c.type);
    // For an unknown type, logs an error and uses the profile of a fighter's hull.
    if (row == SD_CYL_PROFILES) UT_ERROR("Unrecognised Cylinder Type %x", unsigned(c.type));
    return sd_distort_profile(profile_parts[row < SD_CYL_PROFILES ? row : find_row(SHIP_BODY)], part, c);
}

// Turns a profile around the z axis and gives the solid the sizes, skew, bend, position, texture and fins
// that `c` describes. Sets the results in `c`: the radius, and where other parts can be attached. Returns 1
// after logging an error, otherwise 0.
int sd_distort_profile(const SDT_poly_def& profile, SDT_poly_def& part, SDT_cyl_comp& c) {
    c.radius = 0;  // stays 0 if the solid can't be built
    static constexpr SDT_cyl_profile NO_ROW = {-1, "", {-1, -1, -1}, {-1, -1, -1}, 0, 0, 0};
    const int table_row = find_row(c.type);
    const SDT_cyl_profile& row = table_row < SD_CYL_PROFILES ? sd_cyl_profile_table[table_row] : NO_ROW;

    if (!can_turn(profile, c.segments)) return 1;
    const int segments = c.segments, half = segments / 2, points = profile.vertex_count / 2;
    const Profile_size size = det_profile_size(profile);
    if (size.first_y == 0 || size.last_y == 0 || size.z == 0) {
        UT_ERROR("Type %x has a full ring of no size", unsigned(c.type));
        return 1;
    }
    const Factors width = det_factors(c.width, size, points), height = det_factors(c.height, size, points),
                  depth = det_factors(c.depth, size, points);
    // The solid can lean: its top is shifted sideways by c.x_skew and c.y_skew, its bottom stays. These are
    // the changes of the shift from one point of the profile to the next.
    const double x_step = c.x_skew / double(points - 3), y_step = c.y_skew / double(points - 3);

    // Segment 0 lies on the upper side of the solid (-y), segment `half` on the lower side.
    for (int j = 0; j < segments; ++j) {
        const int32_t angle = j * (MT_TURN / segments);
        const int from_lowest = abs(j - half);  // distance from the lowest segment, in segments
        for (int k = 0; k < points; ++k) {
            MTT_vector v = profile.vertices[k];
            mt_rotate_2d(v, in_cos_table[angle], in_sin_table[angle]);
            // Width is measured along x. Along y, the two halves of the solid have sizes of their own.
            const Factors& vertical = v.y < 0 ? height : depth;
            double x = v.x * det_stretch(c, width, c.width[2], k, points);
            double y = v.y * det_stretch(c, vertical, c.height[2], k, points);
            if (k < points - 2) {
                x += (points - 2 - k) * x_step;
                y += (points - 2 - k) * y_step;
            }
            // One cross-section can be slanted: its upper side lies further back or ahead than its lower
            // side.
            double length = c.length;
            if ((c.distortion == SD_WIDTH_LENGTH || c.distortion == SD_TAPER_WIDTH_LENGTH) &&
                k == row.length_vertex) {
                if (contains(row.height_length, half - from_lowest))
                    length = c.top_length;
                else if (contains(row.depth_length, from_lowest))
                    length = c.bottom_length;
            }
            part.vertices[j * points + k] = {float(x), float(y), float(v.z * length / size.z)};
        }
    }
    turn_faces(profile, part, segments, FIRST_EDGE);
    sd_bend_vertex_rings(part.vertices, segments, points, true, c.bend_x_angle, c.bend_x_anticlockwise,
                         c.bend_x_radius, c.bend_y_angle, c.bend_y_anticlockwise, c.bend_y_radius);
    sd_rotate_vertices(part.vertex_count, part.vertices, c.x_angle, c.y_angle, c.z_angle);
    sd_translate_vertices(part.vertex_count, part.vertices, c.move_x, c.move_y, c.move_z);
    c.top_mount_z = part.vertices[row.top_mount].z;
    c.bottom_mount_z = part.vertices[half * points + points - row.bottom_mount].z;

    part.texture = uint16_t(c.texture);
    for (int i = 0; i < part.face_count; ++i) {
        SDT_face& face = part.faces[i];
        face.texture_a = face.texture_b = part.texture;
        const int segment = i / profile.face_count;
        const bool first_cap = i % profile.face_count == 0;
        if (c.wrap_texture)
            wrap_texels(face, first_cap, segment, half);
        else if (segment % 2)
            mirror_texels(face, first_cap);
    }
    for (const SDT_wing_mount& fin : c.fins) {
        if (fin.count == 0) continue;
        sd_add_mounted_wing(part, fin, c.texture, fin.angle, false, {fin.x, fin.y, fin.z});
        if (fin.count != 1)
            sd_add_mounted_wing(part, fin, c.texture, fin.angle, true, {-fin.x, fin.y, fin.z});
    }
    part.radius = c.radius = sd_det_radius(part.vertex_count, part.vertices);
    return 0;
}

// ---- changing finished solids

using Turn = void (*)(MTT_vector&, double cosine, double sine);

// Bends a solid, which lies along z, to a part of a circle around the origin. whole_angle is the angle from
// the first to the last cross-section; 0 doesn't bend the solid. `sideways` is x or y: the first
// cross-section moves along this axis to the circle. `turn` rotates a vertex around the circle. With
// `keep_ends`, the caps at both ends stay flat.
static void bend(MTT_vector* vertices, int segments, int cross_sections, bool keep_ends, int32_t whole_angle,
                 bool anticlockwise, float radius, float MTT_vector::*sideways, Turn turn) {
    if (whole_angle <= 0) return;
    // A cap lies between two cross-sections. If it stays flat, there is no step between them.
    const int steps = keep_ends ? cross_sections - 3 : cross_sections - 1;
    const int32_t step = whole_angle / steps;
    for (int i = 0; i < segments; ++i)
        for (int j = 0; j < cross_sections; ++j) {
            MTT_vector& v = vertices[i * cross_sections + j];
            v.z = 0;
            v.*sideways += anticlockwise ? -radius : radius;
            if (j == 0) continue;  // the first cross-section stays where the circle begins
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

// Gives a solid around the z axis another outline, such as a square. `outline` has a point for each of the
// solid's `count` segments (slices, as of an orange). All vertices of a segment move to the line from the
// axis to this point. The vertex that was farthest from the axis lands on the point; the others keep their
// distances in proportion.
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
