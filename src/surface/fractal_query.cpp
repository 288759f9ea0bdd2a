#include "surface/fractal_query.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "base/utility.h"
#include "render/render.h"
#include "surface/drawing/shore.h"
#include "surface/fractal_local.h"

// ---- the ground in which queries search

constexpr int MOST_SPLITS = FR_FINEST_LEVEL - FR_BASE_LEVEL;

namespace {
struct Triangle {
    uint16_t corners[3];
};

// A copy of the ground that is shown, because new ground is being built all the time. It has the faces of all
// detail levels: a search finds the coarse face first, then one of its four children, and so on.
static struct Ground {
    int base_faces;  // number of coarse faces
    int splits;
    // Cosine of the greatest angle between the middle of a coarse face and one of its corners, seen from the
    // planet's centre. A point at a greater angle from the middle can't lie on the face.
    float least_cosine;
    MTT_vector middles[FR_MAX_BASE_FACES];  // direction of each coarse face's middle, with length 1
    Triangle* levels[MOST_SPLITS + 1];      // first face of each level (in `faces`); level 0: coarse faces
    Triangle faces[FR_MAX_FACES * 4 / 3];   // the coarser levels together have a third as many as the finest
    uint8_t types[FR_MAX_FACES];            // kinds of ground of the finest faces
    MTT_vector positions[FR_MAX_VERTICES], water_positions[FR_MAX_VERTICES];
} * shown_ground;
}  // namespace

void fr_init_queries() {
    shown_ground = in_malloc_array<Ground>(1, "Fractal Ground");
}

static void det_coarser_faces(Ground& g) {
    Triangle* finer = g.levels[g.splits];
    for (int level = g.splits - 1; level >= 0; --level) {
        // Each coarser level has a quarter of the faces. They are stored behind those of the finer level.
        const int count = g.base_faces << 2 * level;
        Triangle* coarser = g.levels[level] = finer + 4 * count;
        // Corner k of a coarse face is also corner k of the finer face that lies at this corner.
        for (int i = 0; i < count; ++i)
            for (int k = 0; k < 3; ++k)
                coarser[i].corners[k] = finer[fr_det_child_face(i, count, k + 1)].corners[k];
        finer = coarser;
    }
}

static void det_coarse_middles(Ground& g) {
    double least_cosine = 1;
    for (int i = 0; i < g.base_faces; ++i) {
        MTT_vector corners[3];
        for (int k = 0; k < 3; ++k) corners[k] = mt_unit_vector(g.positions[g.levels[0][i].corners[k]]);
        g.middles[i] = mt_unit_vector(corners[0] + corners[1] + corners[2]);
        for (const MTT_vector& corner : corners)
            least_cosine = std::min(least_cosine, mt_dot_product(corner, g.middles[i]));
    }
    g.least_cosine = float(least_cosine - 1e-6);  // a little less, because of rounding
}

void fr_publish_ground() {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    Ground& g = *shown_ground;
    g.base_faces = fr_copied_face_count;
    g.splits = fr_subdiv_level - FR_BASE_LEVEL;
    std::copy_n(mesh.positions, mesh.vertex_count, g.positions);
    std::copy_n(mesh.water_positions, mesh.vertex_count, g.water_positions);
    Triangle* finest = g.levels[g.splits] = g.faces;
    for (int i = 0; i < mesh.face_count; ++i) {
        g.types[i] = mesh.faces[i].type;
        for (int k = 0; k < 3; ++k) finest[i].corners[k] = uint16_t(mesh.faces[i].vertices[k]);
    }
    det_coarser_faces(g);
    det_coarse_middles(g);
}

// Returns a number that grows with the distance of a point from an edge of a face, seen from the planet's
// centre. It is below 0 if the point lies beyond the edge. The face on the other side gets the same number
// with the opposite sign, so no point falls between two faces. `p` and all points below are relative to the
// planet's centre.
static double det_edge_distance(const Triangle& face, int corner, const MTT_vector& p) {
    const MTT_vector &a = shown_ground->positions[face.corners[corner]],
                     &b = shown_ground->positions[face.corners[(corner + 1) % 3]];
    return (double(a.y) * b.z - double(a.z) * b.y) * p.x + (double(a.z) * b.x - double(a.x) * b.z) * p.y +
           (double(a.x) * b.y - double(a.y) * b.x) * p.z;
}

static bool is_within_edge(const Triangle& face, int corner, const MTT_vector& p) {
    return det_edge_distance(face, corner, p) >= 0;
}

// Returns the coarse face above or below a point, or -1.
static int find_base_face(const MTT_vector& point) {
    const MTT_vector up = mt_unit_vector(point);
    for (int i = 0; i < shown_ground->base_faces; ++i) {
        const MTT_vector& middle = shown_ground->middles[i];
        // Skip faces that are too far away for the point to lie on them.
        if (up.x * middle.x + up.y * middle.y + up.z * middle.z < shown_ground->least_cosine) continue;
        const Triangle& face = shown_ground->levels[0][i];
        if (is_within_edge(face, 0, point) && is_within_edge(face, 1, point) &&
            is_within_edge(face, 2, point))
            return i;
    }
    return -1;
}

// Returns the child on which a point lies. `level` is that of `face`: 0 for a coarse face.
static int find_child(int face, int level, const MTT_vector& point) {
    // The child in the middle has an edge in common with each of the other children: edge 0 with child 3, and
    // so on.
    constexpr int CHILD_BEYOND_EDGE[3] = {3, 1, 2};
    const int face_count = shown_ground->base_faces << 2 * level;  // four times as many at each level
    const int middle = fr_det_child_face(face, face_count, 0);
    for (int edge = 0; edge < 3; ++edge)
        if (!is_within_edge(shown_ground->levels[level + 1][middle], edge, point))
            return fr_det_child_face(face, face_count, CHILD_BEYOND_EDGE[edge]);
    return middle;
}

// Returns the finest face above or below a point, or -1.
static int fr_find_pos_face(const MTT_vector& point) {
    int face = find_base_face(point);
    for (int level = 0; face != -1 && level < shown_ground->splits; ++level)
        face = find_child(face, level, point);
    return face;
}

// Returns a direction along the planet's axes, not the world's.
static MTT_vector det_normal(int face) {
    const uint16_t* corners = shown_ground->levels[shown_ground->splits][face].corners;
    MTT_vector normal;
    mt_det_triangle_normal(shown_ground->positions[corners[0]], shown_ground->positions[corners[1]],
                           shown_ground->positions[corners[2]], normal);
    return normal;
}

// Returns the height of a point above the plane of a face, along the line to the planet's centre.
static float fr_det_plane_height(int face, const MTT_vector& point) {
    const MTT_vector normal = det_normal(face);
    const MTT_vector from_corner =
        point - shown_ground->positions[shown_ground->levels[shown_ground->splits][face].corners[0]];
    const double upright = mt_dot_product(normal, mt_unit_vector(point));
    return upright != 0 ? float(mt_dot_product(normal, from_corner) / upright) : 0;
}

int fr_det_pos_altitude(const MTT_vector& position, float& altitude, int32_t* type) {
    if (type) *type = -1;
    altitude = FR_NO_ALTITUDE;
    if (!fr_surface_active) return 1;
    altitude = float(mt_det_distance(position, fr_fractal_poly->origin) - fr_planet->radius);
    if (altitude > FR_GROUND_RANGE) return 1;
    const MTT_vector point = fr_det_mesh_point(*fr_fractal_poly, position);
    const int face = fr_find_pos_face(point);
    if (face == -1) {
        UT_WARNING("Unable to find position on Planet %f %f %d", double(point.x), double(point.y),
                   shown_ground->base_faces << 2 * shown_ground->splits);
        return 1;
    }
    altitude = fr_det_plane_height(face, point);
    if (type) *type = shown_ground->types[face];
    return 0;
}

int fr_det_pos_normal(const MTT_vector& position, MTT_vector& normal, int32_t* type) {
    const int face = fr_surface_active ? fr_find_pos_face(fr_det_mesh_point(*fr_fractal_poly, position)) : -1;
    if (face == -1) return 1;
    normal = fr_det_world_direction(*fr_fractal_poly, det_normal(face));
    if (type) *type = shown_ground->types[face];
    return 0;
}

namespace {
struct Water {
    MTT_vector place;      // on the surface of the water
    float depth, wetness;  // wetness decides where the water ends at a shore (shore.h)
};
}  // namespace

// Interpolates the water between the face's corners.
static Water det_water(const Triangle& face, const MTT_vector& point) {
    MTT_vector place = {};
    double depth = 0, wetness = 0, sum = 0;
    for (int k = 0; k < 3; ++k) {
        // The nearer corner k is, the farther away is the edge opposite to it, and the more the corner
        // counts.
        const double weight = det_edge_distance(face, (k + 1) % 3, point);
        const MTT_vector& water = shown_ground->water_positions[face.corners[k]];
        const float corner_depth =
            mt_vector_length(water) - mt_vector_length(shown_ground->positions[face.corners[k]]);
        place = mt_add_vector(place, water, weight);
        depth += weight * corner_depth;
        wetness += weight * fr_det_wetness(corner_depth);
        sum += weight;
    }
    return {mt_scale_vector(place, 1 / sum), float(depth / sum), float(wetness / sum)};
}

float fr_det_water_depth(const MTT_vector& position) {
    if (!fr_surface_active || !fr_planet_water) return 0;
    const MTT_vector point = fr_det_mesh_point(*fr_fractal_poly, position);
    const int face = fr_find_pos_face(point);
    if (face == -1) return 0;
    const Water water = det_water(shown_ground->levels[shown_ground->splits][face], point);
    return fr_shows_water(water.place, water.depth, water.wetness) ? water.depth : 0;
}

// ---- daylight

double fr_det_sun_height(const MTT_vector& position) {
    const MTT_vector& centre = fr_planet->object->position;
    return mt_dot_product(mt_unit_vector(position - centre), mt_unit_vector(rn_sun_position - centre));
}

float fr_det_night_factor(const MTT_vector& position) {
    if (!fr_planet) return 1;
    return float(sqrt(sqrt(std::clamp(fr_det_sun_height(position) + 0.2, 0.0, 1.0))));
}

// ---- neighbours

// If a triangle has an edge that leads from vertex a to vertex b, returns its third corner, otherwise -1.
static int find_third_corner(const int32_t corners[3], int a, int b) {
    for (int k = 0; k < 3; ++k)
        if (corners[k] == a && corners[(k + 1) % 3] == b) return corners[(k + 2) % 3];
    return -1;
}

void fr_find_adj_hist_face_vert(const FRT_fractal_poly& mesh, int face, int32_t beyond[3]) {
    const int32_t* own = mesh.faces[face].vertices;
    std::fill_n(beyond, 3, -1);
    const bool is_in_middle = face < fr_faces_before_split;  // children at the corners have higher indices
    for (int child = 1; is_in_middle && child <= 3; ++child) {
        const int32_t* corners = mesh.faces[fr_det_child_face(face, fr_faces_before_split, child)].vertices;
        for (int edge = 0; edge < 3; ++edge) {
            // The neighbour has the ends of the common edge in the opposite order.
            const int third = find_third_corner(corners, own[(edge + 1) % 3], own[edge]);
            if (third != -1) beyond[edge] = third;
        }
    }
    if (std::count(beyond, beyond + 3, -1) == 0) return;
    const FRT_lineage& id = fr_fractal_db->lineage[face];
    UT_ERROR("Unable to find all Vertices %x %x %x", unsigned(beyond[0]), unsigned(beyond[1]),
             unsigned(beyond[2]));
    UT_ERROR("Unable to find all Vertices for %x-%x", id.history, id.path);
}

FRT_adjacent_faces fr_find_adj_faces(const FRT_fractal_poly& mesh, int face, int key_vertex) {
    FRT_adjacent_faces found = {};
    for (int i = 0; i < mesh.face_count; ++i) {
        const int32_t* corners = mesh.faces[i].vertices;
        const auto has = [corners](int vertex) { return std::count(corners, corners + 3, vertex) > 0; };
        if (i == face || (key_vertex != -1 && !has(key_vertex))) continue;
        const int shared = int(std::count_if(mesh.faces[face].vertices, mesh.faces[face].vertices + 3, has));
        if (shared == 1 && found.at_corner_count < int(std::size(found.at_corner)))
            found.at_corner[found.at_corner_count++] = i;
        else if (shared == 2 && found.at_edge_count < int(std::size(found.at_edge)))
            found.at_edge[found.at_edge_count++] = i;
        else if (key_vertex != -1)
            // The two faces have key_vertex, so they must share one or two vertices.
            UT_ERROR("Illegal Number Shared Vertices %d", shared);
    }
    return found;
}
