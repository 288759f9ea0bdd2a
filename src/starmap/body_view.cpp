#include "starmap/body_view.h"

#include <cmath>
#include <cstdlib>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/pointer.h"
#include "render/poly_object.h"
#include "render/render_solar_sys.h"
#include "starmap/system_preview.h"

GLT_use_drawables::GLT_use_drawables(PLT_planet& b, RNT_poly_object* o, RNT_poly_object* air)
    : body(b), object(b.object), atmos_object(b.atmos_object) {
    b.object = o;
    b.atmos_object = air;
}

GLT_use_drawables::~GLT_use_drawables() {
    body.object = object;
    body.atmos_object = atmos_object;
}

constexpr float LIGHT = 1, HIGHLIGHTS = 0.2f;  // brightness of the light and of its highlights, 0 to 1

WNT_view gl_start_body_view(int x, int y, int width, const MTT_vector& sun) {
    const WNT_view view = wnut_set_d3d_clipped_view_port(x, y, width);
    if (view.port.width == 0) return view;
    d3d_set_view_transform({}, 0, 0, 0);
    d3d_clear_depth();
    d3d_set_render_state(D3D_SPECULAR, 1);
    d3d_set_render_state(D3D_LIGHTING, 1);
    constexpr uint32_t GREY = 0x010101;  // the darkest grey; 255 times this number is white
    d3d_set_render_state(D3D_AMBIENT, uint32_t(op_user_options.ambient_level) * GREY);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_set_light(d3d_make_point_light(sun, LIGHT, HIGHLIGHTS));
    d3d_enable_light(true);
    d3d_set_material({.diffuse = {1, 1, 1, 0.7f},
                      .ambient = {1, 1, 1, 1},
                      .specular = {0.4f, 0.4f, 0.4f, 0.4f},
                      .emissive = {},
                      .power = 50});
    return view;
}

RNT_poly_object gl_place_body_alone(const PLT_planet& body, const RNT_poly_object& from, double room,
                                    int32_t y_angle, int32_t z_angle) {
    const INT_d3d_poly_def* model = sp_find_model(body.object->model);
    // The radius of the model includes the highest mountains, outer_radius the body's ring.
    const double radius = body.ring || !model ? double(body.outer_radius) : double(model->radius);
    RNT_poly_object object = from;
    object.position = {0, 0, float(radius / double(WN_VIEW_TANGENT) * room)};
    object.scale = 1;
    object.x_angle = 0;
    object.y_angle = y_angle;
    object.z_angle = z_angle;
    return object;
}

// Returns how far the glow around the sun reaches, in radii of the sun, if it just fits into the view.
static float det_glow_reach(double room) {
    return float(room / std::hypot(1, WN_VIEW_TANGENT));  // a ball of this radius touches the view's edges
}

void gl_draw_body_alone(PLT_planet& body, uint32_t sun_colour, double room, int32_t y_angle,
                        int32_t z_angle) {
    if (!body.object) return;
    RNT_poly_object object = gl_place_body_alone(body, *body.object, room, y_angle, z_angle), air;
    if (body.atmos_object) air = gl_place_body_alone(body, *body.atmos_object, room, y_angle, z_angle);
    const GLT_use_drawables drawables(body, &object, body.atmos_object ? &air : nullptr);
    if (pl_is_sun(body.type))
        rnsl_render_sun(body, sun_colour, det_glow_reach(room));
    else
        rnsl_render_planet(body);
}

void gl_draw_backdrop_planet(PLT_planet& body, double room) {
    constexpr int32_t STEP = 100, TILT = 30'000;  // thousandths of a degree
    static int32_t angle;
    angle = (angle + STEP) % MT_TURN;
    if (body.object) {
        const auto place_low = [&](const RNT_poly_object& from) {
            RNT_poly_object object = gl_place_body_alone(body, from, room, angle, TILT);
            // Move the body down (y points down), until its upper edge lies below the middle of the view.
            constexpr float RADII_DOWN = 1.12f;
            object.position.y = RADII_DOWN * float(body.radius);
            return object;
        };
        RNT_poly_object object = place_low(*body.object), air;
        if (body.atmos_object) air = place_low(*body.atmos_object);
        const GLT_use_drawables drawables(body, &object, body.atmos_object ? &air : nullptr);
        rnsl_render_planet(body);
    }
    d3d_clear_depth();  // so that the body can't hide what is drawn next
    constexpr uint32_t DARK_GREY = 0x505050;
    d3d_set_render_state(D3D_AMBIENT, DARK_GREY);
    const MTT_vector above = {30'000, -70'000, -70'000};  // on the right, above and behind the camera
    d3d_set_light(d3d_make_point_light(above, LIGHT, HIGHLIGHTS));
}

void gl_frame_view(const WNT_view& view) {
    const auto [left, top, width, height] = view.port;
    rndd_draw_clipped_box(left, top, width, height, op_window_options.primary);
}

// ---- small pictures of all bodies of a system, in a row

// In the row of small pictures, solid bodies are too small for mountains to be seen. So they are all drawn as
// smooth balls.
static void draw_ball(PLT_planet& body, uint32_t sun_colour, double room, int32_t y_angle, int32_t z_angle) {
    if (!body.object) return;
    RNT_poly_object ball = *body.object, air;
    ball.model = gl_ball_model;
    if (body.atmos_object) air = *body.atmos_object;
    air.model = gl_ball_air;
    const GLT_use_drawables drawables(body, &ball, body.atmos_object ? &air : nullptr);
    gl_draw_body_alone(body, sun_colour, room, y_angle, z_angle);
}

namespace {
struct RowSize {     // how much room the picture of a body gets in the row, in pixels
    int half_width;  // to either side of the body's middle
    int view_width;  // width of the view in which the body is drawn
};
}  // namespace
// The sizes depend on the type of the body more than on its radius: at their true sizes, small bodies
// couldn't be seen.
static RowSize det_row_size(const PLT_planet& body) {
    const bool large = pl_is_gas_giant(body.type) || pl_is_sun(body.type);
    // A large `divisor` makes a small picture. Giants with a ring get a wider view, because the ring must fit
    // into it, too.
    double divisor = large ? (body.ring ? 1.1 : 2.0) : pl_is_rock(body.type) ? 8.0 : 6.0;
    constexpr float SMALL = 36'000;  // world units
    if (body.radius < SMALL) divisor *= 2;
    return {large ? 35 : 15, int(150 / divisor)};
}

static bool pointer_is_within(int x, int y, double reach) {
    return std::abs(ct_cursor_x - x) <= reach && std::abs(ct_cursor_y - y) <= reach;
}

// Bodies outside of the pane are cut off, and can't be under the pointer.
static bool pointer_is_in_pane() {
    return ct_cursor_x >= rndd_clip_left && ct_cursor_x <= rndd_clip_right && ct_cursor_y >= rndd_clip_top &&
           ct_cursor_y <= rndd_clip_bottom;
}

static void draw_small_picture(PLT_planet& body, uint32_t sun_colour, const MTT_vector& sun, int left,
                               int top, int width) {
    constexpr double ROOM = 1.2;
    constexpr int32_t TURN = 40'000, TILT = 30'000;  // thousandths of a degree
    if (gl_start_body_view(left, top, width, sun).port.width == 0) return;
    const bool sun_type = pl_is_sun(body.type), large = sun_type || pl_is_gas_giant(body.type);
    (large ? gl_draw_body_alone : draw_ball)(body, sun_colour, ROOM, TURN, sun_type ? 0 : TILT);
}

// x and y are the middle of the picture. Returns whether the mouse pointer is on the body.
static bool draw_strip_body(PLT_planet& body, int view_width, uint32_t sun_colour, const MTT_vector& sun,
                            int x, int y) {
    draw_small_picture(body, sun_colour, sun, x - view_width / 2, y - wnut_det_view_height(view_width) / 2,
                       view_width);
    const double reach = view_width / (body.ring ? 4.0 : 2.0);  // the ring doesn't count
    return pointer_is_within(x, y, reach);
}

int gl_draw_body_strip(PLT_planet* bodies, int count, uint32_t sun_colour, const MTT_vector& sun, int x,
                       int y) {
    constexpr int MARGIN = 10, SUN_VIEW = 130;  // pixels
    int hovered = -1;
    draw_small_picture(bodies[0], sun_colour, sun, x + MARGIN, y + MARGIN, SUN_VIEW);
    if (pointer_is_within(x + MARGIN + SUN_VIEW / 2, y + MARGIN + SUN_VIEW / 2, SUN_VIEW / 2)) hovered = 0;

    // Pixels. Each moon stands below the previous moon, the first below its planet.
    constexpr int FIRST_PLANET = 120, PLANETS_DOWN = 65, FIRST_MOON_DOWN = 30, MOON_STEP = 20;
    int columns[SL_MAX_BODIES];  // x of the middle of each body
    int next_left = x + FIRST_PLANET;
    for (int i = 1; i < count; ++i) {
        PLT_planet& body = bodies[i];
        const RowSize size = det_row_size(body);
        int middle_y = y + PLANETS_DOWN;
        // A moon stands in the column of its planet, which comes earlier in the list.
        if (body.moon_no > 0 && body.parent > 0 && body.parent < i) {
            columns[i] = columns[body.parent];
            middle_y += FIRST_MOON_DOWN + MOON_STEP * (body.moon_no - 1);
        } else {
            columns[i] = next_left + size.half_width;
            next_left = columns[i] + size.half_width;
        }
        if (draw_strip_body(body, size.view_width, sun_colour, sun, columns[i], middle_y)) hovered = i;
    }
    return pointer_is_in_pane() ? hovered : -1;
}
