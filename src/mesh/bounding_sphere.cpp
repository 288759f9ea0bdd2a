#include "mesh/bounding_sphere.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"

static double distance(const D3DT_vertex& a, const D3DT_vertex& b) {
    return sqrt(mt_det_square_distance({a.x, a.y, a.z}, {b.x, b.y, b.z}));
}

// Returns the smallest sphere that has a vertex of the model as its centre and contains all other vertices.
static INT_bounding_sphere find_smallest_sphere(const INT_d3d_poly_def& p) {
    int central = 0;          // the best centre so far
    double least = INFINITY;  // its distance to the vertex that is farthest from it
    for (int i = 0; i < p.vertex_count; ++i) {
        double farthest = 0;
        for (int k = 0; k < p.vertex_count && farthest < least; ++k)
            farthest = std::max(farthest, distance(p.vertices[i], p.vertices[k]));
        if (farthest < least) {
            least = farthest;
            central = i;
        }
    }
    // Return the next larger number, so that rounding can't leave a vertex outside.
    return {uint32_t(central), std::nextafter(float(least), INFINITY)};
}

static float sd_det_longest_edge(const INT_d3d_poly_def& p) {
    const int corners = p.index_count ? p.index_count : p.vertex_count;
    auto corner = [&](int i) -> const D3DT_vertex& { return p.vertices[p.index_count ? p.indices[i] : i]; };
    double longest = 0;
    for (int i = 0; i + 2 < corners; i += 3)
        for (int k = 0; k < 3; ++k)
            longest = std::max(longest, distance(corner(i + k), corner(i + (k + 1) % 3)));
    return float(longest);
}

// Returns true if the vertex lies inside the sphere. The sphere's own centre doesn't count: so the first
// sphere, which the caller of sd_cover_vertices makes, gets a copy. The spheres of known models depend on
// that.
static bool covers(const INT_d3d_poly_def& p, const INT_bounding_sphere& sphere, int vertex) {
    return sphere.vertex != uint32_t(vertex) &&
           distance(p.vertices[sphere.vertex], p.vertices[vertex]) <= sphere.radius;
}

// Adds a sphere around each vertex that no sphere covers yet, as large as the first sphere. Returns true if
// `maximum` spheres aren't enough for all vertices.
static bool sd_cover_vertices(INT_d3d_poly_def& p, int maximum) {
    for (int i = 0; i < p.vertex_count; ++i) {
        const bool covered = std::any_of(p.spheres, p.spheres + p.sphere_count,
                                         [&](const INT_bounding_sphere& s) { return covers(p, s, i); });
        if (covered) continue;
        if (p.sphere_count == maximum) return true;
        p.spheres[p.sphere_count++] = {uint32_t(i), p.spheres[0].radius};
    }
    return false;
}

// Covers the model with at most `maximum` spheres, as small as possible. The model already has the first
// sphere, which contains all its vertices.
static void shrink_spheres(INT_d3d_poly_def& p, int maximum) {
    const float largest = p.spheres[0].radius;
    float& common_radius = p.spheres[0].radius;  // sd_cover_vertices gives it to all spheres
    common_radius = float(0.33 * sd_det_longest_edge(p));
    while (sd_cover_vertices(p, maximum) && common_radius < largest) {  // too small: double the radius
        common_radius = common_radius > 0 ? std::min(common_radius * 2, largest) : largest;
        p.sphere_count = 1;
    }
}

// Covers the model with at most `maximum` spheres of equal size, each around one of its vertices. Collisions
// and hits are then tested with the spheres in place of the model.
void sd_create_bounding_spheres(uint16_t row, int maximum) {
    INT_d3d_poly_def* p = sp_find_model(row);
    if (!p) return;
    constexpr int MAX_VERTICES = 7'000;  // more would take too long: the distance of each pair is computed
    if (p->vertex_count > MAX_VERTICES) {
        UT_ERROR("%s has too many vertices for bounding spheres: %d", p->name, p->vertex_count);
        return;
    }
    p->sphere_count = 0;
    if (maximum < 2 || p->vertex_count == 0) return;  // two is the least: the first sphere gets a copy
    maximum = std::min({maximum, p->vertex_count, INT_MAX_SPHERES});
    p->spheres[0] = find_smallest_sphere(*p);
    p->sphere_count = 1;
    if (maximum > 1) shrink_spheres(*p, maximum);  // a model with one vertex keeps this sphere
}
