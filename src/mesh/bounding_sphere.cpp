#include "mesh/bounding_sphere.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"

static double distance(const D3DT_vertex& a, const D3DT_vertex& b) {
    return sqrt(mt_det_square_distance({a.x, a.y, a.z}, {b.x, b.y, b.z}));
}

// Returns the smallest sphere that has a vertex of the model as its centre and contains all other vertices.
static INT_bounding_sphere find_smallest_sphere(const INT_d3d_poly_def& model) {
    int central = 0;          // the best centre so far
    double least = INFINITY;  // distance from this centre to the farthest vertex
    for (int i = 0; i < model.vertex_count; ++i) {
        double farthest = 0;
        for (int k = 0; k < model.vertex_count && farthest < least; ++k)
            farthest = std::max(farthest, distance(model.vertices[i], model.vertices[k]));
        if (farthest < least) {
            least = farthest;
            central = i;
        }
    }
    // Make the radius a tiny bit larger, so that rounding can't leave a vertex outside the sphere.
    return {uint32_t(central), std::nextafter(float(least), INFINITY)};
}

static float sd_det_longest_edge(const INT_d3d_poly_def& model) {
    const int corners = model.index_count ? model.index_count : model.vertex_count;
    auto corner = [&](int i) -> const D3DT_vertex& {
        return model.vertices[model.index_count ? model.indices[i] : i];
    };
    double longest = 0;
    for (int i = 0; i + 2 < corners; i += 3)
        for (int k = 0; k < 3; ++k)
            longest = std::max(longest, distance(corner(i + k), corner(i + (k + 1) % 3)));
    return float(longest);
}

// The vertex at the sphere's centre wrongly counts as outside. Keep that: models would get other spheres, and
// collisions would change.
static bool covers(const INT_d3d_poly_def& model, const INT_bounding_sphere& sphere, int vertex) {
    return sphere.vertex != uint32_t(vertex) &&
           distance(model.vertices[sphere.vertex], model.vertices[vertex]) <= sphere.radius;
}

// Adds a sphere around each vertex that no sphere covers yet, as large as the first sphere. Returns true if
// `maximum` spheres aren't enough for all vertices.
static bool sd_cover_vertices(INT_d3d_poly_def& model, int maximum) {
    for (int i = 0; i < model.vertex_count; ++i) {
        const bool covered = std::any_of(model.spheres, model.spheres + model.sphere_count,
                                         [&](const INT_bounding_sphere& s) { return covers(model, s, i); });
        if (covered) continue;
        if (model.sphere_count == maximum) return true;
        model.spheres[model.sphere_count++] = {uint32_t(i), model.spheres[0].radius};
    }
    return false;
}

// Shrinks the model's only sphere, which contains all vertices, and adds others, up to `maximum` in all.
// Begins with small spheres, and doubles their radius until they cover all vertices.
static void shrink_spheres(INT_d3d_poly_def& model, int maximum) {
    const float largest = model.spheres[0].radius;
    float& common_radius = model.spheres[0].radius;  // sd_cover_vertices gives all spheres this radius
    common_radius = float(0.33 * sd_det_longest_edge(model));
    while (sd_cover_vertices(model, maximum) && common_radius < largest) {
        common_radius = common_radius > 0 ? std::min(common_radius * 2, largest) : largest;
        model.sphere_count = 1;
    }
}

void sd_create_bounding_spheres(uint16_t row, int maximum) {
    INT_d3d_poly_def* model = sp_find_model(row);
    if (!model) return;
    constexpr int MAX_VERTICES = 7'000;  // more would take too long: the distance of each pair is computed
    if (model->vertex_count > MAX_VERTICES) {
        UT_ERROR("%s has too many vertices for bounding spheres: %d", model->name, model->vertex_count);
        return;
    }
    model->sphere_count = 0;
    if (maximum < 2 || model->vertex_count == 0) return;
    maximum = std::min({maximum, model->vertex_count, INT_MAX_SPHERES});
    model->spheres[0] = find_smallest_sphere(*model);
    model->sphere_count = 1;
    if (model->vertex_count > 1) shrink_spheres(*model, maximum);
}
