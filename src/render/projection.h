// projection.h: where things stand on the screen: culling, level of detail, and what lies under the mouse.
#pragma once
#include <cstdint>

#include "frame/maths.h"

struct RNT_poly_object;

struct RNT_cull_object {
    RNT_poly_object* object;
    uint32_t type;   // RN_SHIP and so on
    int32_t slot;    // in the pool of its kind
    int32_t detail;  // 0 finest to 3
    bool culled;
    float radius;                // world units
    float screen_radius;         // pixels
    MTT_vector view;             // in the camera's frame; z is the depth
    int32_t screen_x, screen_y;  // pixels from the middle of the view
};

constexpr int RN_MAX_CULL_OBJECTS = 8'000;
extern RNT_cull_object* in_mouse_sel_objects;  // drawn objects under the mouse, nearest first once sorted
extern int in_mouse_sel_count;

// Fills view, screen place and radius, detail and `culled` by the current camera and view.
void scpj_project(RNT_cull_object& object);
void scpj_sort_mouse_sel_objects();
