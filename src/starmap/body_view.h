// body_view.h: draws the bodies of a star system as small models inside windows of both maps, the system
// editor and the flight screen.
#pragma once
#include "galaxy/star_system.h"
#include "render/poly_object.h"
#include "ui/win_util.h"

// Replaces the drawables of a body and its air until the end of the block in which this object is declared.
// The functions that draw a body use the drawables in the body's record, so the maps need this to draw the
// body at another place and size.
struct GLT_use_drawables {
    PLT_planet& body;
    // the body's own drawables
    RNT_poly_object *const object, *const atmos_object;
    GLT_use_drawables(PLT_planet& body, RNT_poly_object* object, RNT_poly_object* atmos_object);
    ~GLT_use_drawables();
};

// Starts a 3D view with this corner and width on the screen, cut off at the edges of the pane. The camera
// stands at the origin and looks along z, and the light shines from `sun`. The result's `port` is the visible
// part of the view, with a width of 0 if nothing is visible.
WNT_view gl_start_body_view(int x, int y, int width, const MTT_vector& sun);
// Width of the view in the windows that show a single body, and its distance from the pane's edges, in
// pixels.
constexpr int GL_LARGE_VIEW = 270, GL_LARGE_VIEW_GAP = 10;

// Returns a copy of `from`, the drawable of the body or of its air, placed straight ahead of the camera and
// turned by the angles. `room` says how much room the view has for the body: it is the height of the view ÷
// height of the body with its ring.
RNT_poly_object gl_place_body_alone(const PLT_planet& body, const RNT_poly_object& from, double room,
                                    int32_t y_angle, int32_t z_angle);
// Draws the body with its air, placed by gl_place_body_alone. `sun_colour` is only for suns.
void gl_draw_body_alone(PLT_planet& body, uint32_t sun_colour, double room, int32_t y_angle, int32_t z_angle);

// ---- the window with the details of a body
// The open page of the window, which decides what picture is drawn beside the text. The numbers have no
// meaning.
enum GLT_page : int32_t {
    GL_PAGE_STATION = 2,
    GL_PAGE_BODY = 4,
    GL_PAGE_FLORA = 1'024,
    GL_PAGE_FAUNA = 0x8000
};
// Draws the body as a background for a station, plant or animal: turning slowly, and low in the view.
// Afterwards the view is ready for what stands in front, with an empty depth buffer and a light from above.
void gl_draw_backdrop_planet(PLT_planet& body, double room);
void gl_frame_view(const WNT_view& view);  // draws a frame around the view; call it last

// Draws all bodies of a system: the sun, beside it the planets in a row, and below each planet its moons. x
// and y are the upper left corner on the screen, and `sun` is the position of the light. Returns the number
// of the body under the mouse pointer, or -1.
int gl_draw_body_strip(PLT_planet* bodies, int count, uint32_t sun_colour, const MTT_vector& sun, int x,
                       int y);
