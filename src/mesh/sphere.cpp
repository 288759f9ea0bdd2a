#include "mesh/sphere.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "mesh/topology.h"

// ---- texture coordinates

// Computes the angles of a direction in thousandths of a degree: longitude from -179,999 to 179,999, latitude
// from -89,999 to 89,999.
static void det_sphere_angles(MTT_vector direction, int32_t& longitude, int32_t& latitude) {
    // The divisor is a little more than 2 pi. So 180 degrees become 179,999, which lies at the right edge of
    // a planet's texture. 180,000 would lie at its left edge.
    constexpr double PER_RADIAN = MT_TURN / 6.283185308;
    const double length = sqrt(mt_dot_product(direction, direction));
    if (length > 0) mt_divide_vector(direction, length);
    latitude = int32_t(asin(std::clamp(double(direction.y), -1.0, 1.0)) * PER_RADIAN);
    longitude = int32_t(atan2(double(direction.z), double(direction.x)) * PER_RADIAN);
}

void sdpg_det_vector_angles(const MTT_vector& direction, int32_t& longitude, int32_t& latitude) {
    det_sphere_angles(direction, longitude, latitude);
    longitude = mt_wrap_angle(longitude);
    latitude = mt_wrap_angle(latitude);
}

// Returns the texture coordinate, in pixels, of an angle. The texture covers `range`, with the angle 0 in its
// middle.
static uint16_t det_texel(int last_texel, int32_t angle, int32_t range) {
    const int32_t from_edge = mt_wrap_angle(int64_t(angle) + range / 2);
    // An angle outside `range` can give a number that is too large for 16 bits. Converting it through 64 bits
    // first cuts it off in the same way on every machine.
    return uint16_t(int64_t(floor(double(last_texel) * from_edge / range + 0.5)));
}

static MTT_vector turn_point(MTT_vector p, int32_t turn_y, int32_t turn_z) {
    if (turn_y) mt_rotate_about_y(p, in_cos_table[turn_y], in_sin_table[turn_y]);
    if (turn_z) mt_rotate_2d(p, in_cos_table[turn_z], in_sin_table[turn_z]);
    return p;
}

void sdpg_det_sphere_coords(const MTT_vector& point, int32_t longitude_range, int32_t latitude_range,
                            int32_t turn_y, int32_t turn_z, float coords[2]) {
    constexpr double PER_RADIAN = MT_TURN / (2 * MT_PI);
    const MTT_vector p = mt_unit_vector(turn_point(point, turn_y, turn_z));
    coords[0] = float(0.5 + atan2f(p.z, p.x) * PER_RADIAN / longitude_range);
    coords[1] = float(0.5 + asinf(std::clamp(p.y, -1.0f, 1.0f)) * PER_RADIAN / latitude_range);
}

SDT_texel sdpg_det_sphere_tex_coord(int last_texel, int32_t longitude_range, int32_t latitude_range,
                                    const MTT_vector& point, int32_t turn_y, int32_t turn_z) {
    int32_t longitude, latitude;
    det_sphere_angles(turn_point(point, turn_y, turn_z), longitude, latitude);
    return {det_texel(last_texel, longitude, longitude_range),
            det_texel(last_texel, latitude, latitude_range)};
}

void sdpg_map_face_sphere_tex(int size, int32_t longitude_range, int32_t latitude_range, SDT_work_poly& work,
                              SDT_face& face) {
    const int last = size - 1;
    // No face is wider than two thirds of the texture. A face that seems to be wider lies across the line
    // where the texture's left and right edge meet.
    const int widest = 2 * last / 3;
    SDT_texel* t = face.texels;
    constexpr int32_t NO_TURN = 0;
    for (int k = 0; k < 3; ++k)
        t[k] = sdpg_det_sphere_tex_coord(last, longitude_range, latitude_range,
                                         work.vertices[face.corners[k]], NO_TURN, NO_TURN);
    // Move the corners in the left third of the texture beyond its right edge.
    if (std::max({t[0].u, t[1].u, t[2].u}) - std::min({t[0].u, t[1].u, t[2].u}) > widest)
        for (int k = 0; k < 3; ++k)
            if (t[k].u < last - widest) t[k].u = uint16_t(t[k].u + last);
    // A pole has no longitude, so use the middle of the other two corners.
    for (int pole : {0, last})
        for (int k = 0; k < 3; ++k)
            if (t[k].v == pole) t[k].u = uint16_t((t[(k + 1) % 3].u + t[(k + 2) % 3].u) / 2);
}

void sdpg_set_face_tex_layout(SDT_face& face, SDT_texel a, SDT_texel b, SDT_texel c, SDT_texel d) {
    const SDT_texel layouts[8][3] = {{a, b, c}, {d, c, b}, {b, a, d}, {c, d, a},
                                     {a, c, b}, {d, b, c}, {c, a, d}, {b, d, a}};
    const int layout = face.layout & 15;
    std::copy_n(layouts[layout < 8 ? layout : 0], 3, face.texels);
}

static void map_all_faces(SDT_work_poly& work) {
    for (int i = 0; i < work.face_count; ++i)
        sdpg_map_face_sphere_tex(SDPG_TEXTURE_SIZE, MT_TURN, MT_TURN / 2, work, work.faces[i]);
}

// ---- solids

// A face's layout, 0 to 3, says which part of a texture it shows. Adding MIRRORED mirrors this part. One of
// two neighbouring faces is mirrored where possible, so that the texture continues.
constexpr int MIRRORED = 4;

static void add_triangle(SDT_work_poly& work, int a, int b, int c, int layout) {
    SDT_face& face = work.faces[work.face_count++];
    face = {};
    face.type = 1;  // no texture yet
    face.layout = uint8_t(layout);
    face.vertex_count = 3;
    face.corners[0] = uint32_t(a);
    face.corners[1] = uint32_t(b);
    face.corners[2] = uint32_t(c);
    sd_det_face_normal(work.vertices, face);
}

static void begin_solid(SDT_work_poly& work, float radius) {
    work.vertex_count = work.face_count = work.sphere_count = work.size_count = 0;
    work.type = 0;
    work.radius = radius;
}

static void turn_about_y(MTT_vector& v, int32_t angle) {
    mt_rotate_about_y(v, in_cos_table[angle], in_sin_table[angle]);
}
static void turn_about_x(MTT_vector& v, int32_t angle) {
    mt_rotate_about_x(v, in_cos_table[angle], in_sin_table[angle]);
}

static constexpr int CAP_POINTS = 6;  // the corners of a pentagon and its middle

static void add_cap(SDT_work_poly& work, const MTT_vector* cap, int layout) {
    const int first = work.vertex_count;
    std::copy_n(cap, CAP_POINTS, work.vertices + first);
    work.vertex_count += CAP_POINTS;
    for (int k = 0; k < 5; ++k) add_triangle(work, first + (k + 1) % 5, first + k, first + 5, layout);
}

static void make_polar_cap(MTT_vector (&cap)[CAP_POINTS], float radius, bool round_caps) {
    const double r = radius;
    // The latitude of the corners, as on a dodecahedron. Two lines below use WRONG_LATITUDE by mistake. They
    // must stay: the shapes of known planets depend on them.
    constexpr int32_t LATITUDE = 52'600, WRONG_LATITUDE = 53'600;
    for (int k = 0; k < 5; ++k) {
        cap[k] = {0, 0, float(r * in_cos_table[WRONG_LATITUDE])};
        if (k > 0) turn_about_y(cap[k], MT_TURN - 72'000 * k);
        cap[k].y = float(cap[k].y + r * in_sin_table[LATITUDE]);
    }
    cap[5] = {0, round_caps ? radius : float(r * in_sin_table[WRONG_LATITUDE]), 0};
}

static void add_second_half(SDT_work_poly& work) {
    const int half = work.vertex_count, half_faces = work.face_count;
    for (int i = 0; i < half; ++i) {
        work.vertices[half + i] = work.vertices[i];
        turn_about_x(work.vertices[half + i], 180'000);
    }
    work.vertex_count *= 2;
    for (int i = 0; i < half_faces; ++i) {
        const SDT_face face = work.faces[i];
        add_triangle(work, int(face.corners[0]) + half, int(face.corners[1]) + half,
                     int(face.corners[2]) + half, face.layout);
    }
}

void sdpg_create_base_sphere(SDT_work_poly& work, float radius, bool round_caps) {
    begin_solid(work, radius);
    MTT_vector cap[CAP_POINTS];
    make_polar_cap(cap, radius, round_caps);
    add_cap(work, cap, 0);
    // Five more pentagons follow around the first. Their middles are 63.4 degrees away from the pole.
    for (MTT_vector& v : cap) {
        turn_about_y(v, 36'000);
        turn_about_x(v, 63'400);
    }
    for (int i = 0; i < 5; ++i) {
        const int layout = i % 2 * MIRRORED;
        add_cap(work, cap, layout);
        for (MTT_vector& v : cap) turn_about_y(v, 72'000);
    }
    add_second_half(work);
    sd_weld_vertices(work);
    map_all_faces(work);
}

static void set_distance(MTT_vector& v, float radius) {
    const double length = sqrt(mt_dot_product(v, v));
    if (radius > 0 && length > 0) mt_divide_vector(v, length / radius);
}

float sdpg_det_edge_midpoint(const MTT_vector& a, const MTT_vector& b, MTT_vector& middle, float radius) {
    middle = {float((double(a.x) + b.x) / 2), float((double(a.y) + b.y) / 2), float((double(a.z) + b.z) / 2)};
    const float difference = radius - mt_vector_length(middle);
    set_distance(middle, radius);
    return difference;
}

static void make_round(SDT_work_poly& work) {
    sd_weld_vertices(work);
    for (int i = 0; i < work.vertex_count; ++i) set_distance(work.vertices[i], work.radius);
    sdpg_subdivide_sphere(work);
}

void sdpg_create_planet_sphere(SDT_work_poly& work, float radius) {
    begin_solid(work, radius);
    for (int quarter = 0; quarter < 4; ++quarter) {
        MTT_vector top = {0, -radius, 0}, left = {-radius, 0, radius}, right = {radius, 0, radius},
                   bottom = {0, radius, 0};
        for (MTT_vector* v : {&top, &left, &right, &bottom}) turn_about_y(*v, quarter * 90'000);
        const MTT_vector corners[6] = {top, left, right, bottom, right, left};
        const int first = work.vertex_count;
        std::copy_n(corners, 6, work.vertices + first);
        work.vertex_count += 6;
        add_triangle(work, first, first + 2, first + 1, quarter % 2 * MIRRORED);  // the upper triangle
        add_triangle(work, first + 3, first + 5, first + 4, (quarter + 1) % 2 * MIRRORED);  // the lower
    }
    make_round(work);
}

void sdpg_create_cube_sphere(SDT_work_poly& work, float radius) {
    begin_solid(work, radius);
    constexpr struct {
        int32_t x, z;  // angles by which the first side (with y = -radius) is turned to get this side
    } SIDES[6] = {{0, 0}, {0, 90'000}, {0, 180'000}, {0, 270'000}, {90'000, 0}, {270'000, 0}};
    for (const auto& side : SIDES) {
        const int first = work.vertex_count;
        for (int quarter = 0; quarter < 4; ++quarter) {  // the four corners, around the middle of the side
            MTT_vector& corner = work.vertices[work.vertex_count++] = {-radius, -radius, radius};
            turn_about_y(corner, quarter * 90'000);
            mt_rotate_point(corner, side.x, 0, side.z);
        }
        add_triangle(work, first, first + 2, first + 1, 0);
        add_triangle(work, first, first + 3, first + 2, MIRRORED);
    }
    make_round(work);
}

static void split_triangle(SDT_work_poly& work, int i) {
    const SDT_face parent = work.faces[i];
    // The parent's corners, and the new vertices between them: `ab` lies between a and b.
    const uint32_t a = parent.corners[0], b = parent.corners[1], c = parent.corners[2];
    const uint32_t ab = uint32_t(work.vertex_count), bc = ab + 1, ca = ab + 2;
    for (const auto& [from, to] : {std::pair{a, b}, {b, c}, {c, a}})
        sdpg_det_edge_midpoint(work.vertices[from], work.vertices[to], work.vertices[work.vertex_count++],
                               work.radius);
    constexpr int MIDDLE_LAYOUT = 1;
    const struct {
        uint32_t corners[3];
        int layout;
    } children[4] = {{{bc, ca, ab}, MIDDLE_LAYOUT}, {{a, ab, ca}, 0}, {{ab, b, bc}, 2}, {{ca, bc, c}, 3}};
    const int mirrored = parent.layout >= MIRRORED ? MIRRORED : 0;  // children are mirrored like their parent
    for (const auto& child : children) {
        // The child in the middle takes the parent's record, the others are appended to the list of faces.
        SDT_face& face = child.layout == MIDDLE_LAYOUT ? work.faces[i] : work.faces[work.face_count++];
        face = parent;
        face.layout = uint8_t(child.layout + mirrored);
        std::copy_n(child.corners, 3, face.corners);
        sd_det_face_normal(work.vertices, face);
    }
}

int sdpg_subdivide_sphere(SDT_work_poly& work) {
    const int faces = work.face_count;
    if (work.vertex_count + 3 * faces > SD_MAX_WORK_VERTICES || 4 * faces > SD_MAX_WORK_FACES) {
        UT_ERROR("%s can't be split any finer (%d, %d)", work.name, work.vertex_count, faces);
        return 1;
    }
    for (int i = 0; i < faces; ++i) split_triangle(work, i);
    sd_weld_vertices(work);  // neighbouring triangles have made the same new vertex twice
    map_all_faces(work);
    return 0;
}

// ---- cuts

void sdpg_cut_upper_half(SDT_work_poly& work) {
    for (int i = 0; i < work.face_count;) {
        const SDT_face& face = work.faces[i];
        bool is_removed = true;
        for (int k = 0; k < face.vertex_count; ++k)
            is_removed = is_removed && work.vertices[face.corners[k]].y > 0;
        if (is_removed)
            work.faces[i] = work.faces[--work.face_count];
        else
            ++i;
    }
    sd_delete_unused_vertices(work);
    for (int i = 0; i < work.vertex_count; ++i) work.vertices[i].y = std::min(work.vertices[i].y, 0.0f);
}

int sdpg_cut_upper_half_inset(SDT_work_poly& work, float fraction, uint8_t two_sided) {
    if (sd_inset_faces(work, fraction, two_sided)) return 1;
    sdpg_cut_upper_half(work);
    return 0;
}

int sdpg_clip_triangles_to_quads(SDT_work_poly& work, float fraction) {
    const int old_vertices = work.vertex_count;
    if (old_vertices + 2 * work.face_count > SD_MAX_WORK_VERTICES) {
        UT_ERROR("%s is too large to clip its faces (%d, %d)", work.name, old_vertices, work.face_count);
        return 1;
    }
    for (int i = 0; i < work.face_count; ++i) {
        SDT_face& face = work.faces[i];
        const MTT_vector tip = work.vertices[face.corners[2]];
        // The new corner 3 lies above corner 0, the new corner 2 above corner 1.
        for (int k = 0; k < 2; ++k) {
            work.vertices[work.vertex_count] = mt_mix_vectors(work.vertices[face.corners[k]], tip, fraction);
            face.corners[3 - k] = uint32_t(work.vertex_count++);
        }
        face.vertex_count = 4;
        face.two_sided = 1;  // the backs can be seen through the gaps between the quads
    }
    // Tilt the quads: move their corners 0 and 1 (the triangles' old vertices) away from the origin.
    for (int i = 0; i < old_vertices; ++i)
        work.vertices[i] = mt_scale_vector(work.vertices[i], 1 + fraction / 4.0);
    for (int i = 0; i < work.face_count; ++i) sd_det_face_normal(work.vertices, work.faces[i]);
    return 0;
}

// ---- patches of colour

// Marks of vertices that have no colour yet: SEED where a patch of colour can begin, otherwise NO_COLOUR.
enum : uint8_t { SEED = 255, NO_COLOUR = 1 };

static uint8_t choose_colour(uint8_t mark, bool high_start, int colours) {
    if (mark == NO_COLOUR) return uint8_t(colours / 2 + mt_random() % (colours / 2));  // the upper half
    if (high_start) return uint8_t(colours * 3 / 4 + mt_random() % (colours / 4));     // the highest quarter
    // Any colour but 0. (1 also means NO_COLOUR: a vertex with this colour may be coloured again.)
    return uint8_t(1 + mt_random() % (colours - 1));
}

void sdpg_grow_random_band(int& grown, int limit, uint32_t vertex, bool high_start, int colours, int& calls,
                           uint8_t* marks, const SDT_work_poly& work) {
    constexpr int MAX_CALLS = 30;
    if (++calls > MAX_CALLS || grown > limit) return;
    uint8_t& mark = marks[vertex];
    if (mark != SEED && mark != NO_COLOUR) return;  // any other mark is the vertex's colour
    mark = choose_colour(mark, high_start, colours);
    ++grown;
    // The vertex's neighbours are the other corners of its faces.
    for (int i = 0; i < work.face_count; ++i) {
        const uint32_t* corners = work.faces[i].corners;
        for (int k = 0; k < 3; ++k) {
            if (corners[k] != vertex) continue;
            for (int other = 0; other < 3; ++other)
                if (other != k && mt_random() % 8 == 0) {
                    constexpr bool HIGH_START = false;
                    sdpg_grow_random_band(grown, limit, corners[other], HIGH_START, colours, calls, marks,
                                          work);
                }
        }
    }
}
