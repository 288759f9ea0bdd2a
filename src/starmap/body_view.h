// body_view.h: bodies of a star system as small models inside windows, for both maps and the system editor.
#pragma once
#include "galaxy/star_system.h"
#include "render/poly_object.h"
#include "ui/win_util.h"

// Until the end of its block a body's drawables are these: whoever draws the body or asks about it goes by
// them.
struct GLT_lend {
    PLT_planet& body;
    RNT_poly_object *const object, *const atmos_object;  // its own
    GLT_lend(PLT_planet& body, RNT_poly_object* object, RNT_poly_object* atmos_object);
    ~GLT_lend();
};

// Starts a view with that corner and width, cut to the pane: the camera at the origin, light and material for
// bodies, the sun there. Its port has a width of 0 when nothing of it shows.
WNT_view gl_start_body_view(int x, int y, int width, const MTT_vector& sun);
constexpr int GL_LARGE_VIEW = 270, GL_LARGE_VIEW_GAP = 10;  // of a single body in its window's pane, pixels

// A copy of the body's drawable, or of that of its air, straight ahead: turned by the angles, and so far away
// that the view is `room` times as high as the body with its rings.
RNT_poly_object gl_place_body_alone(const PLT_planet& body, const RNT_poly_object& from, double room,
                                    int32_t y_angle, int32_t z_angle);
void gl_draw_body_alone(PLT_planet& body, uint32_t sun_colour, double room, int32_t y_angle, int32_t z_angle);

// ---- what the view of a body's window shows
enum GLT_page : int32_t {
    GL_PAGE_STATION = 2,
    GL_PAGE_BODY = 4,
    GL_PAGE_FLORA = 1'024,
    GL_PAGE_FAUNA = 0x8000
};
// Behind a station, plant or animal: the body, turning slowly, so near that the view is `room` times as high.
// It leaves the view ready for what stands in front of it, with an empty depth buffer and a light from above.
void gl_draw_backdrop_planet(PLT_planet& body, double room);
void gl_frame_view(const WNT_view& view);  // last: the backdrop is cut off at the edges of its view

// The sun, the planets in a row beside it, and the moons of each below it, from that corner of a pane on.
// Returns the body under the pointer, -1 none.
int gl_draw_body_strip(PLT_planet* bodies, int count, uint32_t sun_colour, const MTT_vector& sun, int x,
                       int y);
