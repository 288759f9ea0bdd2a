// projection.h: where objects appear on the screen, whether they are visible, and which of them lie under the
// mouse.
#pragma once
#include <cstdint>

#include "render/render.h"

extern RNT_view rn_view;  // where the scene is drawn: the whole screen, a window or a reflection

constexpr int RN_FINEST = 0;  // detail level of what is near the camera; the coarsest is 3

struct RNT_cull_object {         // an object as the camera sees it
    RNT_poly_object* object;     // set this and the radius, then call scpj_project
    uint32_t type;               // RN_SHIP and so on
    int32_t slot;                // index of the object in the pool of its kind
    int32_t detail;              // detail level, from RN_FINEST to 3
    bool culled;                 // true: the object needn't be drawn
    float radius;                // world units
    float screen_radius;         // pixels
    MTT_vector view;             // position in the camera's frame: x to the right, y down, z ahead
    int32_t screen_x, screen_y;  // pixels from the middle of the view
};

// Computes where the camera sees an object. First set the fields `object` and `radius` of `seen`. The
// function sets `detail`, `culled`, `view`, and the position and radius on the screen. An object is culled if
// it is tiny, behind the camera, or outside the view.
void scpj_project(RNT_cull_object& seen);

// Returns whether any part of a sphere lies in rn_view. `middle` is its centre in the camera's frame.
bool scpj_is_in_view(const MTT_vector& middle, float radius);

// Returns the radius on the screen, in pixels, of an animal or plant with this radius. Returns 0 if it is out
// of view, or not larger than `smallest` pixels. `offset` leads from the camera to the animal or plant.
double scpj_det_screen_radius(MTT_vector offset, double radius, double smallest);

// ---- where to draw the marks around ships

// Returns where the ship in this slot appears on the screen. A ship that is too small to be drawn needs a
// mark, too, so `culled` is true only for ships outside the view.
RNT_cull_object scpj_locate_ship(int slot);
// Stores the screen positions of the squadron's ships in the squadron's list, for the marks around them. Call
// this once a frame.
void scpj_locate_squadron_ships();

// ---- the list of objects under the mouse. In each frame the list is emptied, then filled while the scene is
// drawn, and then sorted by distance.
constexpr int RN_MAX_CULL_OBJECTS = 8'000;
extern RNT_cull_object* in_mouse_sel_objects;  // nearest first, once they are sorted
extern int in_mouse_sel_count;
// Adds the object to the list if the mouse is in the square around it. Called for each ship and piece of
// debris that is drawn. Ignores objects that are drawn in a window.
void scpj_add_mouse_sel_object(const RNT_cull_object& object);
void scpj_sort_mouse_sel_objects();

void scpj_init();  // start-up: allocates in_mouse_sel_objects
