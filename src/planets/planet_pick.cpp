// planet_pick.cpp: finds the nearest body, the settlement nearest to the player's ship, and the vertex of a
// body's model nearest to the mouse pointer.
#include <algorithm>
#include <cmath>
#include <span>

#include "planets/planet.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "ships/hw_ship.h"

// `object` is the drawable of the body on which the settlements stand.
static int find_nearest(const RNT_poly_object* object, const PLT_city* settlements, int count) {
    if (!object || !hwsh_player().object) return -1;
    int nearest = -1;
    double least = 0;
    for (int i = 0; i < count; ++i) {
        const double distance = mt_det_distance(hwsh_player().object->position,
                                                rn_det_place(*object, settlements[i].site_position));
        if (nearest >= 0 && distance >= least) continue;
        nearest = i;
        least = distance;
    }
    return nearest;
}

const PLT_planet* pl_find_nearest_body(const MTT_vector& position) {
    const PLT_planet* nearest = nullptr;
    double least_distance = 0;
    for (const PLT_planet& body : std::span(pl_planets, size_t(pl_planet_count))) {
        if (!body.object) continue;
        const double distance = mt_det_distance(position, body.object->position);
        if (nearest && distance >= least_distance) continue;
        nearest = &body;
        least_distance = distance;
    }
    return nearest;
}

int pl_find_nearest_city(int body) {
    const PLT_planet& b = pl_planets[body];
    return find_nearest(b.object, b.cities, b.city_count);
}

int pl_find_nearest_town(int body) {
    const PLT_planet& b = pl_planets[body];
    return find_nearest(b.object, b.cities + b.city_count, b.base_count);
}

// Returns a position relative to the camera: x to the right, z straight ahead.
static MTT_vector det_seen_from_camera(const MTT_vector& point) {
    MTT_vector seen = point - sc_camera_pos;
    mt_unrotate_point(seen, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    return seen;
}

// Returns how near the mouse pointer must be to a vertex of a body to choose it, in pixels. `depth` is the
// distance from the camera to the body's centre.
static double det_reach(double radius, double depth, double focal_length) {
    constexpr double ANYWHERE = 1e9;
    const double front = depth - radius / 10;  // not above 0 if the camera has reached the middle of the body
    // radius / front * focal_length is the body's radius on the screen.
    return front > 0 ? std::max(10.0, radius / front * focal_length / 15) : ANYWHERE;
}

int pl_find_sel_vertex(const PLT_planet& body, int mouse_x, int mouse_y, const RNT_view& view) {
    const INT_d3d_poly_def* model = body.object ? sp_find_model(body.object->model) : nullptr;
    if (!model) return -1;
    const double centre_x = view.left + (view.right - view.left) / 2;
    const double centre_y = view.top + (view.bottom - view.top) / 2;
    const double depth = det_seen_from_camera(body.object->position).z;
    const double radius = double(model->radius) * body.object->scale;
    const double reach = det_reach(radius, depth, view.focal_length);
    int nearest = -1;
    double least = 0;
    for (int i = 0; i < model->vertex_count; ++i) {
        const D3DT_vertex& v = model->vertices[i];
        const MTT_vector p = det_seen_from_camera(rn_det_place(*body.object, {v.x, v.y, v.z}));
        if (p.z > depth || p.z <= 0) continue;  // on the far side of the body, or behind the camera
        // Distances from the mouse pointer, in pixels
        const double x = fabs(centre_x + p.x / p.z * view.focal_length - mouse_x);
        const double y = fabs(centre_y + p.y / p.z * view.focal_length - mouse_y);
        if (x >= reach || y >= reach) continue;
        const double distance = x * x + y * y;
        if (nearest >= 0 && distance >= least) continue;
        nearest = i;
        least = distance;
    }
    return nearest;
}
