// pieces.cpp: turns profiles into the pieces that parts are put together from.
#include <algorithm>
#include <cmath>
#include <iterator>

#include "mesh/cylinder.h"
#include "structures/buildings/building_local.h"

// ---- profiles of coarse twins

// How far a point of a profile lies from the line between two others.
static double det_standing_out(const MTT_vector& point, const MTT_vector& from, const MTT_vector& to) {
    const MTT_vector line = to - from, way = point - from;
    const double square = mt_dot_product(line, line);
    const double along = square > 0 ? std::clamp(mt_dot_product(way, line) / square, 0.0, 1.0) : 0;
    return mt_det_distance(point, mt_add_vector(from, line, along));
}

// Marks the point between those two that stands out most, if that is more than the least, and so on to both
// sides of it.
static void mark_outstanding(const MTT_vector* points, int from, int to, double least, bool* kept) {
    int best = -1;
    double most = least;
    for (int k = from + 1; k < to; ++k) {
        const double out = det_standing_out(points[k], points[from], points[to]);
        if (out > most) most = out, best = k;
    }
    if (best < 0) return;
    kept[best] = true;
    mark_outstanding(points, from, best, least, kept);
    mark_outstanding(points, best, to, least, kept);
}

// Keeps the first two and the last two points, and between them those that stand out by more than a sixth of
// the radius. Each new face shows the pictures of all that it replaces.
static SDT_poly_def simplify(const SDT_poly_def& profile) {
    const int points = profile.vertex_count / 2;
    SDT_poly_def coarse = profile;
    if (points <= 4 || profile.face_count != points - 1) return coarse;  // rings have nothing to spare
    const SDT_box box = sd_det_vertex_bounds(points, profile.vertices);
    bool kept[SD_MAX_PART] = {true, true};
    kept[points - 2] = kept[points - 1] = true;
    mark_outstanding(profile.vertices, 1, points - 2, std::max(-box.min_y, box.max_y) / 6.0, kept);

    const int left = int(std::count(kept, kept + points, true));
    uint32_t renumbered[SD_MAX_PART];  // a point that goes becomes the next one that stays
    for (int k = 0, next = 0; k < points; ++k) {
        for (const int line : {0, 1}) {
            renumbered[line * points + k] = uint32_t(line * left + next);
            coarse.vertices[line * left + next] = profile.vertices[line * points + k];
        }
        next += kept[k];
    }
    coarse.vertex_count = 2 * left;
    coarse.face_count = 0;
    for (int k = 0; k < profile.face_count; ++k) {  // face k lies between the points k and k + 1
        const SDT_face& face = profile.faces[k];
        if (kept[k]) {
            SDT_face& begun = coarse.faces[coarse.face_count++] = face;
            for (int i = 0; i < face.vertex_count; ++i) begun.corners[i] = renumbered[face.corners[i]];
        } else {
            std::copy_n(face.texels + 1, 2, coarse.faces[coarse.face_count - 1].texels + 1);
        }
    }
    return coarse;
}

// ---- makers

static SDT_cyl_comp make_cylinder(const SDBDT_sweep& sweep) {
    SDT_cyl_comp c;
    c.segments = sweep.segments;
    c.type = sweep.profile;
    c.texture = sdbd_build_texture;
    c.wrap_texture = 0;
    c.distortion = SD_WIDTH;
    c.suppress_top = c.suppress_bottom = 1;
    for (float* sizes : {c.width, c.height, c.depth}) std::fill_n(sizes, 3, sweep.width);
    c.height[1] = sweep.lower;
    c.depth[1] = sweep.upper;
    c.length = c.top_length = c.bottom_length = sweep.length;
    c.move_z = sweep.shift;
    c.x_angle = sweep.x_angle;
    return c;
}

static SDT_poly_def turn_profile(SDT_cyl_comp cylinder) {
    SDT_poly_def piece = {};
    const SDT_poly_def* profile = sd_find_profile(cylinder.type);
    if (sdbd_making_twins && profile)
        sd_distort_profile(simplify(*profile), piece, cylinder);
    else
        sd_create_distorted_cylinder(piece, cylinder);
    return piece;
}

SDT_poly_def sdbd_create_cyl_part(const SDBDT_sweep& sweep) {
    return turn_profile(make_cylinder(sweep));
}

SDT_poly_def sdbd_create_square_part(const SDBDT_sweep& sweep) {
    SDBDT_sweep corners = sweep;
    for (float* size : {&corners.width, &corners.lower, &corners.upper}) *size = float(*size * 1.4142);
    SDT_poly_def piece = sdbd_create_cyl_part(corners);
    sdbd_turn(piece, 0, 0, 45'000);
    return piece;
}

SDT_poly_def sdbd_create_square_part_fit(const SDBDT_sweep& sweep, float size) {
    SDT_poly_def piece = sdbd_create_square_part(sweep);
    const double factor = size / fabs(double(piece.vertices[1].y));
    for (int i = 0; i < piece.vertex_count; ++i) {
        MTT_vector& v = piece.vertices[i];
        v = {float(v.x * factor), float(v.y * factor), v.z};
    }
    return piece;
}

SDT_poly_def sdbd_create_taper_part(const SDBDT_sweep& sweep, float first_ring_factor) {
    SDT_cyl_comp c = make_cylinder(sweep);
    c.distortion = SD_TAPER;
    c.width[0] = c.height[0] = c.depth[0] = first_ring_factor * sweep.width;
    return turn_profile(c);
}

SDT_poly_def sdbd_create_bent_part(const SDBDT_sweep& sweep, int32_t angle, float radius) {
    SDT_cyl_comp c = make_cylinder(sweep);
    c.bend_x_angle = angle;
    c.bend_x_radius = radius;
    return turn_profile(c);
}

void sdbd_move(SDT_poly_def& piece, const MTT_vector& offset) {
    sd_translate_vertices(piece.vertex_count, piece.vertices, offset.x, offset.y, offset.z);
}

void sdbd_turn(SDT_poly_def& piece, int32_t x_angle, int32_t y_angle, int32_t z_angle) {
    sd_rotate_vertices(piece.vertex_count, piece.vertices, x_angle, y_angle, z_angle);
}

void sdbd_fit(SDT_poly_def& piece, const MTT_vector& size) {
    sd_fit_vertices_to_size(piece.vertex_count, piece.vertices, size.x, size.y, size.z);
}

// ---- pickers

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
    return pick({330, 331, 332, 330, 333, 334});
}

SDT_poly_def sdbd_copy_buttress(const MTT_vector& size) {
    SDT_poly_def piece = sdbd_models.buttresses[mt_random() % 3];
    piece.texture = sdbd_build_texture;
    sdbd_fit(piece, size);
    return piece;
}
