#include "render/projection.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "device/input/pointer.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "ships/roles/hw_ship_squadron.h"

RNT_view rn_view;
RNT_cull_object* in_mouse_sel_objects;
int in_mouse_sel_count;

void scpj_init() {
    in_mouse_sel_objects = in_malloc_array<RNT_cull_object>(RN_MAX_CULL_OBJECTS, "Mouse Select Objects");
}

static int det_detail(float pixel_radius) {
    return pixel_radius < 20 ? 3 : pixel_radius < 40 ? 2 : pixel_radius < 60 ? 1 : 0;
}

// For objects whose middle lies behind the camera. The view gets wider with the distance, so it is enough to
// look at the object's far end.
static bool is_beside_view(const RNT_cull_object& object, float half_width, float half_height) {
    const float far_scale = rn_view.focal_length / (object.view.z + object.radius);
    return (fabsf(object.view.x) - object.radius) * far_scale >= half_width ||
           (fabsf(object.view.y) - object.radius) * far_scale >= half_height;
}

void scpj_project(RNT_cull_object& seen) {
    constexpr float NEAREST = 5;   // world units: nearer objects count as this far ahead of the camera
    constexpr float SMALLEST = 2;  // pixels
    seen.view = seen.object->position - sc_camera_pos;
    mt_unrotate_point(seen.view, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    seen.culled = true;
    if (seen.view.z + seen.radius <= NEAREST) return;
    // The middle of the object may lie behind the camera, while a part of the object lies ahead of it. Such
    // an object has no position on the screen, so it gets that of the middle of the view.
    const bool middle_is_behind = seen.view.z < NEAREST;
    const float scale = rn_view.focal_length / std::max(seen.view.z, NEAREST);
    const float x = middle_is_behind ? 0 : seen.view.x * scale,
                y = middle_is_behind ? 0 : seen.view.y * scale;
    seen.screen_radius = seen.radius * scale;
    seen.screen_x = mt_truncate(x);
    seen.screen_y = mt_truncate(y);
    seen.detail = det_detail(seen.screen_radius);
    const float half_width = float(rn_view.right - rn_view.left) / 2;
    const float half_height = float(rn_view.bottom - rn_view.top) / 2;
    seen.culled = seen.screen_radius <= SMALLEST || fabsf(x) - seen.screen_radius >= half_width ||
                  fabsf(y) - seen.screen_radius >= half_height;
    if (middle_is_behind && is_beside_view(seen, half_width, half_height)) seen.culled = true;
}

// The camera sees a pyramid. `within` checks its left and right sides, then its upper and lower sides.
bool scpj_is_in_view(const MTT_vector& middle, float radius) {
    const auto within = [&](float aside, int32_t pixels) {
        const float slope = float(pixels) / 2 / rn_view.focal_length;
        // The side is slanted. So if it only touches the sphere, it is farther than `radius` from the middle
        // along x or y.
        return fabsf(aside) - slope * middle.z < radius * sqrtf(1 + slope * slope);
    };
    return middle.z > -radius && within(middle.x, rn_view.right - rn_view.left) &&
           within(middle.y, rn_view.bottom - rn_view.top);
}

double scpj_det_screen_radius(MTT_vector offset, double radius, double smallest) {
    constexpr float NEAREST = 5;  // objects up to this far ahead of the camera aren't drawn; world units
    mt_unrotate_point(offset, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    if (offset.z <= NEAREST) return 0;
    const double scale = double(rn_view.focal_length) / offset.z;  // pixels for each world unit
    const double pixels = radius * scale;
    const int half_width = (rn_view.right - rn_view.left) / 2,
              half_height = (rn_view.bottom - rn_view.top) / 2;
    const bool in_view =
        fabs(offset.x * scale) - pixels < half_width && fabs(offset.y * scale) - pixels < half_height;
    return in_view && pixels > smallest ? pixels : 0;
}

RNT_cull_object scpj_locate_ship(int slot) {
    RNT_cull_object seen = {};
    seen.object = hwsh_ships[slot].object;
    seen.type = RN_SHIP;
    seen.slot = slot;
    seen.radius = hwsh_ships[slot].radius;
    scpj_project(seen);
    // A ship that isn't completely ahead of the camera has no exact position on the screen.
    seen.culled = seen.view.z <= seen.radius || !scpj_is_in_view(seen.view, seen.radius);
    return seen;
}

void scpj_locate_squadron_ships() {
    for (int i = 0; i < hwshsql_squadron_count; ++i) {
        HWSHSQLT_squadron_ship& entry = hwshsql_squadron_ships[i];
        entry.on_screen = 0;
        if (entry.status != HWSHSQL_SERVING || !hwsh_ships[entry.ship_index].object) continue;
        const RNT_cull_object seen = scpj_locate_ship(entry.ship_index);
        entry.on_screen = !seen.culled;
        entry.screen_radius = seen.screen_radius;
        entry.screen_x = seen.screen_x;
        entry.screen_y = seen.screen_y;
    }
}

void scpj_add_mouse_sel_object(const RNT_cull_object& object) {
    if (rn_view.in_window || in_mouse_sel_count == RN_MAX_CULL_OBJECTS) return;
    const int x = ct_cursor_x - (rn_view.left + rn_view.right) / 2;
    const int y = ct_cursor_y - (rn_view.top + rn_view.bottom) / 2;
    if (std::max(fabs(double(x) - object.screen_x), fabs(double(y) - object.screen_y)) <=
        object.screen_radius)
        in_mouse_sel_objects[in_mouse_sel_count++] = object;
}

void scpj_sort_mouse_sel_objects() {
    std::stable_sort(in_mouse_sel_objects, in_mouse_sel_objects + in_mouse_sel_count,
                     [](const RNT_cull_object& a, const RNT_cull_object& b) { return a.view.z < b.view.z; });
}
