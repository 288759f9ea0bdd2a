// fractal_cull.cpp: begins to build the ground around the player: copies the planet's coarse faces within the
// horizon, and divides them into groups that are drawn together.
#include <algorithm>
#include <cfloat>
#include <cmath>

#include "mesh/sphere.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/fractal_local.h"
#include "surface/fractal_query.h"

MTT_vector fr_view_pos;
int32_t fr_view_angles[3];
float fr_view_radius;
int fr_copied_face_count;
MTT_vector fr_nearest_corner;

float fr_det_horizon_radius(double distance) {
    const double radius = fr_planet->radius;
    return distance > radius ? float(radius / distance * sqrt(distance * distance - radius * radius)) : 0;
}

// Sets fr_view_pos, fr_view_angles and fr_view_radius. Returns the distance of fr_view_pos from the planet's
// centre.
static float set_view(const MTT_vector& viewer) {
    const MTT_vector& centre = fr_fractal_poly->origin;
    MTT_vector down = centre - viewer;
    down = mt_vector_length(down) > 0 ? mt_unit_vector(down) : MTT_vector{0, 0, 1};
    fr_view_pos = viewer;
    fr_view_radius = fr_det_horizon_radius(mt_det_distance(viewer, centre));
    // Low above the ground, the viewer can't see far. But the mesh has room for more ground.
    if (fr_view_radius < fr_min_view_radius) {
        fr_view_radius = fr_min_view_radius;
        // This has no effect: only the direction of fr_view_pos from the planet's centre counts.
        fr_view_pos = mt_add_vector(viewer, down, -0.2 * fr_planet->radius);
    }
    mt_det_vector_angles(down, nullptr, fr_view_angles[0], fr_view_angles[1], fr_view_angles[2]);
    return float(mt_det_distance(fr_view_pos, centre));
}

static void copy_face(int base_face) {
    FRT_fractal_db& db = *fr_fractal_db;
    const int face = fr_fractal_poly->face_count++;
    fr_fractal_poly->faces[face] = fr_fractal_poly_next->faces[base_face];
    db.lineage[face] = fr_det_base_lineage(base_face);
    db.base_face[face] = base_face;
    db.city[face] = db.volcano[face] = db.crater[face] = -1;  // find_site_faces fills these in
}

// Copies the faces within the horizon. The view_positions of the planet's model must be set: their z axis
// leads from the viewer to the planet's centre, which is `centre_distance` away.
static void copy_visible_faces(float centre_distance) {
    const FRT_fractal_poly& base = *fr_fractal_poly_next;
    double least_aside = DBL_MAX;
    for (int b = 0; b < base.face_count; ++b) {
        const int32_t* corners = base.faces[b].vertices;
        const MTT_vector &p = base.view_positions[corners[0]], &q = base.view_positions[corners[1]],
                         &r = base.view_positions[corners[2]];
        const double x = (double(p.x) + q.x + r.x) / 3, y = (double(p.y) + q.y + r.y) / 3;
        const double aside = sqrt(x * x + y * y);  // distance of the face's middle from the z axis
        const bool is_on_near_side = p.z < centre_distance;
        fr_fractal_db->in_range[b] = is_on_near_side && aside < fr_view_radius;
        if (!fr_fractal_db->in_range[b]) continue;
        copy_face(b);
        if (aside >= least_aside) continue;
        least_aside = aside;
        fr_nearest_corner = base.positions[corners[0]];
    }
    fr_copied_face_count = fr_fractal_poly->face_count;
}

// Usually the texture of the ground shows the whole planet. It shows only the part within the horizon if this
// part is small enough and the player's settings ask for close-ups.
static void set_texture_area() {
    // Share of the planet's radius from which on the horizon is too wide for a close-up
    constexpr double TOO_WIDE = 0.9;
    constexpr int32_t MARGIN = 10'000;  // 10 degrees more, for faces that reach over the horizon
    fr_texture_area = {};
    // Sine of the angle between the viewer and the horizon, seen from the planet's centre
    const double sine = double(fr_view_radius) / fr_planet->radius;
    if (sine >= TOO_WIDE || !fr_can_paint_close_ups()) return;
    const int32_t half = int32_t(asin(sine) * MT_TURN / (2 * MT_PI)) + MARGIN;
    fr_texture_area.longitudes = fr_texture_area.latitudes = 2 * half;
    // The point below the viewer lies in the middle of the texture.
    sdpg_det_vector_angles(fr_det_mesh_point(*fr_fractal_poly, fr_view_pos), fr_texture_area.turn_about_y,
                           fr_texture_area.turn_about_z);
}

int fr_copy_base_vertex(int base_vertex) {
    const FRT_fractal_poly& base = *fr_fractal_poly_next;
    FRT_fractal_poly& mesh = *fr_fractal_poly;
    FRT_fractal_db& db = *fr_fractal_db;
    int32_t& vertex = db.base_to_active[base_vertex];
    if (vertex != -1) return vertex;
    vertex = mesh.vertex_count++;
    mesh.positions[vertex] = base.positions[base_vertex];
    mesh.directions[vertex] = base.directions[base_vertex];
    const bool has_heights = !fr_planet->ring;  // a ring is flat
    if (has_heights) db.height[vertex] = fr_planet->vertex_heights[base_vertex];
    db.seed[vertex] = uint32_t(base_vertex);
    return vertex;
}

// Returns the index of the copy, or -1 if the face lies beyond the horizon and hasn't been copied.
static int find_copied_face(int base_face) {
    // The faces were copied in the order of their indices.
    const int32_t *first = fr_fractal_db->base_face, *end = first + fr_copied_face_count;
    const int32_t* found = std::lower_bound(first, end, base_face);
    return found != end && *found == base_face ? int(found - first) : -1;
}

static void find_site_faces() {
    for (int i = 0; i < fr_planet->city_count + fr_planet->base_count; ++i) {
        PLT_city& city = fr_planet->cities[i];
        city.surface_face = find_copied_face(city.site_face);
        if (city.surface_face != -1) fr_fractal_db->city[city.surface_face] = i;
    }
    for (int i = 0; i < fr_planet->volcano_count; ++i)
        fr_planet->volcano_sites[i].surface_face = find_copied_face(fr_planet->volcano_sites[i].site_face);
    frts_create_sites();  // the records of craters and volcanoes
}

void frsd_cull_base_faces(const MTT_vector& viewer) {
    FRT_fractal_poly& base = *fr_fractal_poly_next;
    FRT_fractal_poly& mesh = *fr_fractal_poly;
    const float centre_distance = set_view(viewer);
    constexpr bool AVOID_ZERO = false;  // only callers that divide by z need this
    fr_det_view_positions(base, base.origin - fr_view_pos, fr_view_angles, AVOID_ZERO);
    mesh.vertex_count = mesh.face_count = 0;
    copy_visible_faces(centre_distance);
    set_texture_area();

    frts_clear_midpoints(*fr_fractal_db);  // an unfinished split of faces may have left midpoints
    // The faces still have the indices of the vertices in the planet's model: replace them by the indices of
    // the copies.
    std::fill_n(fr_fractal_db->base_to_active, base.vertex_count, -1);
    for (int i = 0; i < mesh.face_count; ++i)
        for (int32_t& vertex : mesh.faces[i].vertices) {
            vertex = fr_copy_base_vertex(vertex);
            // For a volcano, fr_lava_level still has the value of one that was built before. That does no
            // harm, because at these vertices the lava always lies hidden in the ground.
            frts_set_water_vert(mesh.faces[i], vertex, mt_vector_length(mesh.positions[vertex]));
        }
    find_site_faces();
}

// ---- groups

// Chooses the newest group whose centre is nearer than `reach`. If there is none, begins a new group or, if
// there are FR_GROUPS groups already, chooses the nearest one.
static uint16_t choose_group(const MTT_vector& middle, double reach, int& group_count) {
    uint16_t chosen = FR_NO_GROUP;
    int nearest = 0;
    double least = DBL_MAX;
    for (int k = 0; k < group_count; ++k) {
        const double distance = mt_det_distance(middle, fr_vb_groups[k].centre);
        if (distance < least) least = distance, nearest = k;
        if (distance >= reach) continue;
        chosen = uint16_t(k);
        ++fr_vb_groups[k].face_count;  // an estimate: only the last group within reach will get the face
    }
    if (chosen != FR_NO_GROUP) return chosen;
    if (group_count < FR_GROUPS) {
        nearest = group_count++;
        fr_vb_groups[nearest].centre = middle;
    }
    ++fr_vb_groups[nearest].face_count;
    return uint16_t(nearest);
}

static void enlarge_group(FRT_vb_group& group, const FRT_face& face) {
    constexpr double ROOM = 1.1;  // leaves room for hills that rise when the face is split
    for (const int32_t vertex : face.vertices) {
        const double distance = mt_det_distance(group.centre, fr_fractal_poly->positions[vertex]);
        group.radius = std::max(group.radius, float(ROOM * distance));
    }
}

void frsd_group_faces() {
    FRT_fractal_poly& mesh = *fr_fractal_poly;
    const double reach = fr_view_radius / 6.0;  // a group takes the faces up to this distance from its centre
    std::fill_n(fr_vb_groups, FR_GROUPS, FRT_vb_group{});
    fr_vb_groups[0].centre = fr_nearest_corner;  // the first group lies around the viewer
    int group_count = 1;
    for (int i = 0; i < mesh.face_count; ++i) {
        FRT_face& face = mesh.faces[i];
        face.group = choose_group(fr_det_face_centre(mesh, face), reach, group_count);
        enlarge_group(fr_vb_groups[face.group], face);
    }
}
