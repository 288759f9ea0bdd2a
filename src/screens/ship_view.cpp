#include "screens/ship_view.h"

#include <algorithm>
#include <utility>

#include "render/render.h"
#include "render/render_ship.h"
#include "render/render_solar_sys.h"
#include "shipgen/ship_records.h"
#include "ships/hw_ship_comps.h"
#include "surface/ring/asteroid_models.h"
#include "surface/ring/fractal_ring.h"
#include "ui/help.h"
#include "weapons/debris.h"

// clang-format off
const DCT_view_angles dc_ship_view_angles = {
    // thousandths of a degree about
    //     x,       y,       z
    { 30'000, DC_KEEP,       0},  // rotate
    {DC_KEEP, DC_KEEP, DC_KEEP},  // 3D
    {      0, 270'000,  90'000},  // top
    {      0, 270'000, 270'000},  // bottom
    {      0, 270'000,       0},  // side
    {      0, 180'000,       0},  // front
    {      0,       0,       0},  // rear
};
// clang-format on

// Angles by which a ship or weapon turns, and its landing gear folds, in each frame: thousandths of a degree
static constexpr int32_t TURN_STEP = 3'000, GEAR_STEP = 1'000;

// ---- the controls

void dc_add_view_controls(WNT_pane& pane, DCT_ship_view& view, int button_x, int slider_x, int slider_width) {
    // Spaces make all buttons equally wide, so that a click to the right of a short caption works, too.
    static const char* const BUTTONS[DC_VIEWS] = {"ROTATE ", "3D     ", "TOP    ", "BOTTOM ",
                                                  "SIDE   ", "FRONT  ", "REAR   "};
    static const char* const SLIDERS[3] = {"X Rotation Angle", "Y Rotation Angle", "Z Rotation Angle"};
    for (int i = 0; i < DC_VIEWS; ++i)
        wn_add_option(pane, DC_FIRST_VIEW_BUTTON + i, BUTTONS[i], button_x, 20 + 20 * i, false);
    int32_t* const angles[3] = {&view.x_angle, &view.y_angle, &view.z_angle};
    constexpr double ONE_DEGREE = 1'000;  // a click on an arrow of a slider changes its angle by this step
    for (int i = 0; i < 3; ++i) {
        WNT_component& slider = wn_add_slider(pane, DC_FIRST_ANGLE_SLIDER + i, SLIDERS[i], slider_x,
                                              20 + 40 * i, slider_width, angles[i], 0, MT_TURN, ONE_DEGREE);
        slider.anchor = WN_CENTRE;
    }
    dc_select_ship_view(pane, view.kind);
}

WNT_pane& dc_create_ship_view_pane(WNT_win& win, int pane, DCT_ship_view& view, DCT_landing_gear landing_gear,
                                   int x, int y, WNT_callback callback) {
    WNT_pane& controls =
        wn_add_components(win, pane, {x, y, DC_VIEW_PANE_WIDTH, DC_VIEW_PANE_HEIGHT}, WN_FRAMED, callback);
    dc_add_view_controls(controls, view);
    if (landing_gear == DC_WITH_LANDING_GEAR)
        wn_add_check_box(controls, DC_LANDING_GEAR_BOX, "Retract Landing Gear ", 100, 140,
                         &view.retract_gear);
    return controls;
}

void dc_select_ship_view(WNT_pane& pane, int32_t kind) {
    wn_choose_option(pane, DC_FIRST_VIEW_BUTTON, DC_FIRST_VIEW_BUTTON + DC_VIEWS - 1,
                     DC_FIRST_VIEW_BUTTON + kind);
    for (int i = 0; i < 3; ++i)
        pane.components[DC_FIRST_ANGLE_SLIDER + i].kind = kind == DC_VIEW_3D ? WN_SLIDER : WN_FREE;
}

void dc_use_view_control(WNT_pane& pane, int component, DCT_ship_view& view, const DCT_view_angles& angles) {
    const int kind = component - DC_FIRST_VIEW_BUTTON;
    if (kind >= 0 && kind < DC_VIEWS) {
        view.kind = kind;
        const auto [x, y, z] = angles[kind];
        if (x != DC_KEEP) view.x_angle = x;
        if (y != DC_KEEP) view.y_angle = y;
        if (z != DC_KEEP) view.z_angle = z;
    }
    dc_select_ship_view(pane, view.kind);
}

// ---- ships

void dc_turn_view(DCT_ship_view& view) {
    if (view.kind == DC_VIEW_ROTATE) view.y_angle = mt_wrap_angle(int64_t(view.y_angle) + TURN_STEP);
}

void dc_move_gear(const SDSHT_ship& ship, const DCT_ship_view& view, int32_t& gear_angle) {
    const int32_t limit = std::max(ship.front_legs.angle_limit, 0);
    gear_angle = std::clamp(gear_angle + (view.retract_gear ? -GEAR_STEP : GEAR_STEP), 0, limit);
}

void dc_draw_viewed_ship(SDSHT_ship& ship, const DCT_ship_view& view, int32_t& gear_angle, float distance,
                         int marked) {
    dc_move_gear(ship, view, gear_angle);
    // The ship's record must keep the true angles of the gear: in the world, the ship may stand on its
    // landing legs at this moment.
    const int32_t front = ship.front_legs.angle, rear = ship.rear_legs.angle;
    ship.front_legs.angle = ship.rear_legs.angle = gear_angle;
    rnsh_render_info_ship(ship, {0, 0, distance}, view.x_angle, view.y_angle, view.z_angle, marked);
    ship.front_legs.angle = front;
    ship.rear_legs.angle = rear;
}

WNT_view dc_prepare_view_port(const WNT_pane& pane, int x, int y) {
    return hl_prepare_view_port(pane, x, y);
}

WNT_view dcwp_draw_background(const WNT_pane& pane, int x, int y) {
    dc_prepare_view_port(pane, x, y);
    d3d_clear_picture(0);
    std::fill_n(rn_nebula_brightness, 3, 1.0f);  // the air of a planet may have dimmed the nebula
    rnsl_render_nebula();
    rnsl_render_distant_stars({0, 0, 0}, 0xffffff);
    return dc_prepare_view_port(pane, x, y);  // sets the material again, which the stars have changed
}

// A small component may be hidden by the hull, so it gets green brackets. `world` is the matrix with which
// the ship was drawn. `centre_x` and `centre_y` are the middle of the view on the screen.
static void draw_brackets(const SDSHT_ship& ship, int component, const D3DT_matrix& world, int centre_x,
                          int centre_y, float focal_length) {
    constexpr int GAP = 14, THICKNESS = 3;  // pixels
    const INT_d3d_poly_def* model = sp_find_model(uint16_t(ship.comps[component].mesh));
    if (!model) return;
    D3DT_matrix places[SDSH_MAX_COMPS];
    hwsh_det_comp_places(ship, places);
    const D3DT_matrix place = places[component] * world;
    int left = INT32_MAX, top = INT32_MAX, right = INT32_MIN, bottom = INT32_MIN;
    for (const D3DT_vertex& v : std::span(model->vertices, size_t(model->vertex_count))) {
        // The vertex as the camera sees it: its x, y or z for k = 0, 1 or 2.
        const auto along = [&v, &m = place.m](int k) {
            return v.x * m[0][k] + v.y * m[1][k] + v.z * m[2][k] + m[3][k];
        };
        const float scale = focal_length / std::max(along(2), 1.0f);
        const int x = centre_x + int(along(0) * scale), y = centre_y + int(along(1) * scale);
        left = std::min(left, x - GAP);
        top = std::min(top, y - GAP);
        right = std::max(right, x + GAP);
        bottom = std::max(bottom, y + GAP);
    }
    for (int i = 0; i < THICKNESS; ++i)
        rndd_draw_box_corners(left + i, top + i, right - left - 2 * i, bottom - top - 2 * i, 0x30ff50);
}

void dc_draw_ship_view(const WNT_pane& pane, int x, int y, SDSHT_ship& ship, DCT_ship_view& view,
                       int32_t& gear_angle, int marked) {
    const RNT_restore_states at_end;
    const WNT_view port = dcwp_draw_background(pane, x, y);
    dc_turn_view(view);
    dc_draw_viewed_ship(ship, view, gear_angle, ship.size / port.tangent, marked);
    d3d_set_proj_transform();  // back to the projection of the whole screen
    if (marked < 0) return;
    // This is the matrix with which the ship has just been drawn.
    D3DT_matrix world;
    d3d_create_world_matrix({0, 0, ship.size / port.tangent}, 1, view.x_angle, view.y_angle, view.z_angle,
                            world);
    // The marked component may be a landing leg. So draw_brackets needs the angle at which the landing gear
    // has just been drawn.
    const int32_t front = std::exchange(ship.front_legs.angle, gear_angle),
                  rear = std::exchange(ship.rear_legs.angle, gear_angle);
    constexpr int MARGIN = 2;  // pixels between the edge of the pane and the view
    const int view_height = wnut_det_view_height(pane.width - 2 * MARGIN);
    const int middle_x = x + pane.width / 2, middle_y = y + MARGIN + view_height / 2;
    draw_brackets(ship, marked, world, middle_x, middle_y, port.focal_length);
    ship.front_legs.angle = front;
    ship.rear_legs.angle = rear;
}

// ---- debris

void dc_draw_viewed_debris(const HWEXT_debris& debris, int32_t x_angle, int32_t y_angle, int32_t z_angle) {
    constexpr float ROOM = 1.15f;  // height of the view ÷ height of the debris
    RNT_poly_object object = debris.object;
    object.position = {0, 0, ROOM * debris.radius / WN_VIEW_TANGENT};
    object.x_angle = x_angle;
    object.y_angle = y_angle;
    object.z_angle = z_angle;
    rn_render_poly(object);
}

void dc_draw_viewed_asteroid(const FRRGT_asteroid& asteroid, float room, int32_t x_angle, int32_t y_angle,
                             int32_t z_angle) {
    const RNT_restore_states at_end;
    frrg_set_rock_states();
    frrg_render_rock(asteroid.type, frrg_asteroid_db[asteroid.type].large[asteroid.variant],
                     {0, 0, room * asteroid.size / WN_VIEW_TANGENT}, x_angle, y_angle, z_angle);
}

// ---- weapons

void dcwp_draw_weapon(const WNT_box& place, int32_t x_angle, int32_t y_angle, int32_t z_angle,
                      uint16_t model) {
    const INT_d3d_poly_def* poly_def = sp_find_model(model);
    if (!poly_def) return;
    // The model must not be drawn outside `place`. A view port is cut to the clip rectangle, so narrow this
    // rectangle to `place` while the view port is set.
    const RNDDT_clip clip = rndd_get_clip();
    rndd_narrow_clip(place.x, place.y, place.width, place.height);
    const WNT_view view = wnut_set_d3d_clipped_view_port(place.x, place.y, place.width);
    rndd_set_clip(clip);
    d3d_clear_depth();
    RNT_poly_object weapon;
    weapon.position = {0, 0, poly_def->radius / view.tangent};
    weapon.x_angle = x_angle;
    weapon.y_angle = y_angle;
    weapon.z_angle = z_angle;
    weapon.type = RN_SHIP;  // type, colour and in_use only complete the record: they don't change the picture
    weapon.colour = 0xdf0000;
    weapon.in_use = 1;
    weapon.address = D3D_ADDRESS_MIRROR;
    weapon.model = model;
    rn_render_poly(weapon);
    d3d_set_proj_transform();
}

void dcwp_draw_turning_weapon(const WNT_box& place, int32_t& angle, uint16_t model) {
    angle = mt_wrap_angle(int64_t(angle) + TURN_STEP);
    constexpr int32_t TILT = 30'000;  // thousandths of a degree
    dcwp_draw_weapon(place, TILT, angle, 0, model);
}
