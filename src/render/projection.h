// projection.h: where things stand on the screen: culling, level of detail, and what lies under the mouse.
#pragma once
#include <cstdint>

#include "render/render.h"

extern RNT_view rn_view;  // the one being drawn; after the scene that of the whole screen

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

// Fills view, screen place and radius, detail and `culled` by the camera (player/screen_camera.h) and
// rn_view.
void scpj_project(RNT_cull_object& object);

// Whether a sphere reaches into rn_view, however large and near it is; its middle as the camera sees it.
bool scpj_is_in_view(const MTT_vector& middle, float radius);

// ---- for marks: a ship is culled only when it is out of view, however small it looks
RNT_cull_object scpj_locate_ship(int slot);
void scpj_locate_squadron_ships();  // into their entries, once a frame

// ---- what lies under the mouse. The screen driver empties the list before the 3D pass and sorts it after.
constexpr int RN_MAX_CULL_OBJECTS = 8'000;
extern RNT_cull_object* in_mouse_sel_objects;  // nearest first once sorted
extern int in_mouse_sel_count;
// For each ship and piece of debris that is drawn: joins the list when the mouse is on it.
void scpj_add_mouse_sel_object(const RNT_cull_object& object);
void scpj_sort_mouse_sel_objects();

void scpj_init();  // start-up
