#include "starmap/body_view.h"

#include <cmath>
#include <cstdlib>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/pointer.h"
#include "render/poly_object.h"
#include "render/render_solar_sys.h"
#include "starmap/system_preview.h"

GLT_lend::GLT_lend(PLT_planet& b, RNT_poly_object* o, RNT_poly_object* air)
    : body(b), object(b.object), atmos_object(b.atmos_object) {
    b.object = o;
    b.atmos_object = air;
}

GLT_lend::~GLT_lend() {
    body.object = object;
    body.atmos_object = atmos_object;
}

WNT_view gl_start_body_view(int x, int y, int width, const MTT_vector& sun) {
    const WNT_view view = wnut_set_d3d_clipped_view_port(x, y, width);
    if (view.port.width == 0) return view;
    d3d_set_view_transform({}, 0, 0, 0);
    d3d_clear_depth();
    d3d_set_render_state(D3D_SPECULAR, 1);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_set_render_state(D3D_AMBIENT, uint32_t(op_user_options.ambient_level) * 0x010101);
    d3d_set_render_state(D3D_CULL, D3D_CULL_CLOCKWISE);
    d3d_set_light(d3d_make_point_light(sun, 1, 0.2f));
    d3d_enable_light(true);
    d3d_set_material({{1, 1, 1, 0.7f}, {1, 1, 1, 1}, {0.4f, 0.4f, 0.4f, 0.4f}, {}, 50});
    return view;
}

RNT_poly_object gl_place_body_alone(const PLT_planet& body, const RNT_poly_object& from, double room,
                                    int32_t y_angle, int32_t z_angle) {
    const INT_d3d_poly_def* model = sp_find_model(body.object->model);
    const double radius = body.ring || !model ? double(body.outer_radius) : double(model->radius);
    RNT_poly_object object = from;
    object.position = {0, 0, float(radius / double(WN_VIEW_TANGENT) * room)};
    object.scale = 1;
    object.x_angle = 0;
    object.y_angle = y_angle;
    object.z_angle = z_angle;
    return object;
}

void gl_draw_body_alone(PLT_planet& body, uint32_t sun_colour, double room, int32_t y_angle,
                        int32_t z_angle) {
    if (!body.object) return;
    RNT_poly_object object = gl_place_body_alone(body, *body.object, room, y_angle, z_angle), air;
    if (body.atmos_object) air = gl_place_body_alone(body, *body.atmos_object, room, y_angle, z_angle);
    const GLT_lend lend(body, &object, body.atmos_object ? &air : nullptr);
    if (pl_is_sun(body.type))
        rnsl_render_sun(body, sun_colour, float(room / std::hypot(1, WN_VIEW_TANGENT)));  // glows to the edge
    else
        rnsl_render_planet(body);
}

void gl_draw_backdrop_planet(PLT_planet& body, double room) {
    static int32_t angle;
    angle = (angle + 100) % MT_TURN;
    if (body.object) {
        const auto place = [&](const RNT_poly_object& from) {
            RNT_poly_object object = gl_place_body_alone(body, from, room, angle, 30'000);
            object.position.y = 1.12f * float(body.radius);  // its horizon lies below the middle
            return object;
        };
        RNT_poly_object object = place(*body.object), air;
        if (body.atmos_object) air = place(*body.atmos_object);
        const GLT_lend lend(body, &object, body.atmos_object ? &air : nullptr);
        rnsl_render_planet(body);
    }
    d3d_clear_depth();
    d3d_set_render_state(D3D_AMBIENT, 0x505050);
    d3d_set_light(d3d_make_point_light({30'000, -70'000, -70'000}, 1, 0.2f));
}

void gl_frame_view(const WNT_view& view) {
    const auto [left, top, width, height] = view.port;
    rndd_draw_clipped_box(left, top, width, height, op_window_options.primary);
}

// ---- the row of bodies

// At its size no ground shows.
static void draw_ball(PLT_planet& body, uint32_t sun_colour, double room, int32_t y_angle, int32_t z_angle) {
    if (!body.object) return;
    RNT_poly_object ball = *body.object, air;
    ball.model = gl_ball_model;
    if (body.atmos_object) air = *body.atmos_object;
    air.model = gl_ball_air;
    const GLT_lend lend(body, &ball, body.atmos_object ? &air : nullptr);
    gl_draw_body_alone(body, sun_colour, room, y_angle, z_angle);
}

namespace {
struct Look {
    int room;        // pixels to either side of its middle
    double divisor;  // of 150 pixels, the width of its view
};
}  // namespace
static Look det_look(const PLT_planet& body) {
    const bool large = pl_is_gas_giant(body.type) || pl_is_sun(body.type);
    Look look = {large ? 35 : 15, large ? (body.ring ? 1.1 : 2.0) : pl_is_rock(body.type) ? 8.0 : 6.0};
    if (body.radius < 36'000) look.divisor *= 2;
    return look;
}

static bool pointer_is_within(int x, int y, double reach) {
    return std::abs(ct_cursor_x - x) <= reach && std::abs(ct_cursor_y - y) <= reach;
}

int gl_draw_body_strip(PLT_planet* bodies, int count, uint32_t sun_colour, const MTT_vector& sun, int x,
                       int y) {
    constexpr double ROOM = 1.2;
    constexpr int32_t TURN = 40'000, TILT = 30'000;
    constexpr int SUN_VIEW = 130;
    int hovered = -1;
    const auto draw = [&](int n, int left, int top, int width) {
        if (gl_start_body_view(left, top, width, sun).port.width == 0) return;
        PLT_planet& body = bodies[n];
        const bool sun_type = pl_is_sun(body.type), large = sun_type || pl_is_gas_giant(body.type);
        (large ? gl_draw_body_alone : draw_ball)(body, sun_colour, ROOM, TURN, sun_type ? 0 : TILT);
    };
    draw(0, x + 10, y + 10, SUN_VIEW);
    if (pointer_is_within(x + 10 + SUN_VIEW / 2, y + 10 + SUN_VIEW / 2, SUN_VIEW / 2)) hovered = 0;

    int columns[SL_MAX_BODIES];  // the middle of each body
    int next = x + 120;
    for (int i = 1; i < count; ++i) {
        const PLT_planet& body = bodies[i];
        const Look look = det_look(body);
        int row = y + 65;
        if (body.moon_no > 0 && body.parent > 0 && body.parent < i) {
            columns[i] = columns[body.parent];
            row += 30 + 20 * (body.moon_no - 1);
        } else {
            columns[i] = next + look.room;
            next = columns[i] + look.room;
        }
        const int width = int(150 / look.divisor);
        draw(i, columns[i] - width / 2, row - wnut_det_view_height(width) / 2, width);
        if (pointer_is_within(columns[i], row, body.ring ? width / 4.0 : width / 2.0)) hovered = i;
    }
    const bool within = ct_cursor_x >= rndd_clip_left && ct_cursor_x <= rndd_clip_right &&
                        ct_cursor_y >= rndd_clip_top && ct_cursor_y <= rndd_clip_bottom;
    return within ? hovered : -1;
}
