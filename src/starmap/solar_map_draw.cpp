#include <algorithm>
#include <cstdio>
#include <cstring>

#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "galaxy/exploration.h"
#include "galaxy/star_names.h"
#include "planets/planet.h"
#include "player/screen_camera.h"
#include "player/target.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "render/render_station.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "starmap/body_view.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_local.h"
#include "starmap/solar_map_win.h"
#include "starmap/star_labels.h"
#include "ui/language.h"
#include "ui/win.h"

// pl_find_sel_vertex only works with the flight camera, so the flight camera gets the position and angles of
// the map's camera for a moment.
int slmp_find_vertex(const PLT_planet& body, const MTT_vector& camera, int32_t pitch, int32_t yaw,
                     const RNT_view& view) {
    const MTT_vector flight_position = sc_camera_pos;
    int32_t flight_angles[3];
    std::copy_n(sc_camera_angles, 3, flight_angles);
    sc_camera_pos = camera;
    sc_camera_angles[0] = pitch;
    sc_camera_angles[1] = yaw;
    sc_camera_angles[2] = 0;
    const int vertex = pl_find_sel_vertex(body, ct_cursor_x, ct_cursor_y, view);
    sc_camera_pos = flight_position;
    std::copy_n(flight_angles, 3, sc_camera_angles);
    return vertex;
}

// ---- the picture

static void set_camera() {
    d3d_set_proj_transform(slmp_vertical_offset / 2.0f);
    d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
    d3d_set_view_transform(slmp_view_pos, slmp_cam_pitch, slmp_cam_yaw, 0);
}

// Fog makes distant lines grey.
static void render_orbits() {
    constexpr uint32_t FAR_COLOUR = 0x202020;
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_LIGHTING, 0);
    d3d_set_render_state(D3D_FOG, 1);
    d3d_set_render_state(D3D_FOG_COLOUR, FAR_COLOUR);
    // Where the fog begins, and where it hides everything, as parts of the camera's greatest distance from
    // the map (slmp_max_view_dist)
    constexpr float FOG_START = 0.5f, FOG_END = 1.75f;
    d3d_set_render_state(D3D_FOG_START, d3d_float_bits(slmp_max_view_dist * FOG_START));
    d3d_set_render_state(D3D_FOG_END, d3d_float_bits(slmp_max_view_dist * FOG_END));
    d3d_set_texture(0, nullptr);
    d3d_set_transform(D3D_WORLD, {});
    d3d_draw_primitive(D3D_LINES, D3D_LINE_FORMAT, slmp_orbit_vertices, slmp_orbit_vertex_count);
}

// The renderers use the drawables in a body's record. GLT_use_drawables replaces these by the drawables of
// the map until the end of the function.
static void slmp_render_sun() {
    UT_TRACE("Start Render Sun");
    const GLT_use_drawables drawables(pl_planets[0], &slmp_objects[0].object, nullptr);
    rnsl_render_sun(pl_planets[0], sl_suns->colour);
}

static void slmp_render_planet(SLMPT_object& o) {
    UT_TRACE("Start Render Planet");
    PLT_planet& body = pl_planets[o.slot];
    RNT_poly_object& air = slmp_atmos_objects[o.slot];
    const GLT_use_drawables drawables(body, &o.object, air.in_use ? &air : nullptr);
    rnsl_render_planet(body);
}

static void slmp_render_station(const SLMPT_object& o) {
    UT_TRACE("Start Render Station");
    const HWSTT_station& station = hwst_stations[o.slot];
    // Detail level 0 is the finest. The radius is in pixels.
    const int detail = o.screen_radius < 20 ? 3 : o.screen_radius < 40 ? 2 : o.screen_radius < 60 ? 1 : 0;
    d3d_clear_depth();
    rnst_render_station(station, o.object.position, detail, o.object.scale, station.x_angle, station.y_angle,
                        station.z_angle);
}

// The functions that draw a body or station clear the depth buffer first. So what is drawn later always
// covers what was drawn before, and the farthest object must come first.
static void render_bodies() {
    constexpr float SMALLEST = 2;  // pixels: smaller bodies aren't drawn
    const RNT_restore_states at_end;
    // While the map is drawn, the light comes from the map's sun. rnsl_set_planet_light uses rn_sun_position.
    const MTT_vector true_sun = rn_sun_position;
    rn_sun_position = slmp_objects[0].object.position;
    d3d_enable_light(true);
    d3d_set_render_state(D3D_LIGHTING, 1);
    d3d_clear_depth();
    for (int i = 0; i < slmp_draw_count; ++i) {
        SLMPT_object& o = *slmp_draw_list[i];
        if (o.slot == -1) continue;  // the marker of a ship: it is drawn later, with its label
        if (o.kind != SLMP_SUN && o.screen_radius < SMALLEST) continue;
        rnsl_set_planet_light();  // the object drawn before may have changed the material
        if (o.kind == SLMP_SUN)
            slmp_render_sun();
        else if (o.kind == SLMP_STATION)
            slmp_render_station(o);
        else
            slmp_render_planet(o);
    }
    rn_sun_position = true_sun;
}

static void place_ships() {
    slmp_place_ship_marker(0, *slmp_pos_marker);
    // tg_target_ship keeps its value when the player targets a planet or station afterwards. So the marker of
    // the last targeted ship stays on the map.
    const bool tracked = hwsh_player().equipment[HWSH_TRACKING_COMPUTER] > 0 && tg_target_type != TG_NONE &&
                         tg_target_ship > 0 && tg_target_ship < HWSH_MAX_SHIPS &&
                         hwsh_ships[tg_target_ship].object;
    slmp_target_marker->object.in_use = tracked;
    if (tracked) slmp_place_ship_marker(tg_target_ship, *slmp_target_marker);
}

// ---- labels. They are collected first and drawn at the end, because each change between 3D and 2D drawing
// costs time

constexpr uint32_t BLUE = 0x0000df, RED = 0xdf0000, NO_MARKER = 0xffffffff;

namespace {
// Kinds of labels, in the order in which they are drawn. The last kind lies on top.
enum SLMPT_layer { MOONS, PLANETS, PLACES, UNDER_POINTER };
struct SLMPT_label {
    SLMPT_layer layer;
    float depth;      // distance ahead of the camera; in each layer the nearest label is drawn last
    int32_t x, y;     // the point on the screen that the label names
    uint32_t marker;  // colour of a marker at this point, or NO_MARKER
    uint32_t fill;    // colour of the label's box
    char text[80];
    const char* second_line;  // null if there is none
};
}  // namespace
static SLMPT_label labels[SLMP_MAX_OBJECTS + PL_MAX_SETTLEMENTS + 1];
static int label_count;

// Returns the label, so that the caller can add a marker or a second line.
static SLMPT_label& add_label(SLMPT_layer layer, float depth, int32_t x, int32_t y, const char* text) {
    SLMPT_label& label = labels[label_count++];
    label = {layer, depth, x, y, NO_MARKER, 0, "", nullptr};
    ut_copy_text(label.text, sizeof label.text, text);
    return label;
}

static void draw_label(const SLMPT_label& label) {
    const int x = label.x, y = label.y;
    if (label.marker == NO_MARKER) {
        wn_draw_label({label.text, label.second_line}, x, y, label.fill);
        return;
    }
    constexpr int GAP = 12;  // pixels between the point and the label
    constexpr int UP = 3;    // pixels from the point up to the top of the text
    wn_draw_label({label.text, label.second_line}, x + GAP, y - UP, label.fill);
    rndd_draw_hline(x, x + GAP - 2, y, op_window_options.text);
    rndd_draw_marker(x, y, op_window_options.text, label.marker);
}

static void draw_labels() {
    std::stable_sort(labels, labels + label_count, [](const SLMPT_label& a, const SLMPT_label& b) {
        return a.layer != b.layer ? a.layer < b.layer : a.depth > b.depth;
    });
    for (int i = 0; i < label_count; ++i) draw_label(labels[i]);
    label_count = 0;
}

static const SLMPT_object* find_hovered() {
    if (slmpwn_det_mouse_over_win()) return nullptr;
    return slmp_find_object();
}

static void label_object(const SLMPT_object& o, bool hovered, bool show_name) {
    if (o.slot == -1) {  // the marker of a ship
        const bool own_ship = o.kind == SLMP_CURRENT_POSITION;
        add_label(PLANETS, o.depth, o.x, o.y, ln_text(own_ship ? "Current Position" : "Target Position"))
            .marker = own_ship ? BLUE : RED;
        return;
    }
    if (!show_name || o.kind == SLMP_STATION) return;
    const PLT_planet& body = pl_planets[o.slot];
    char name[sizeof SLMPT_label::text];
    if (o.slot == 0)
        gldb_det_star_name(gl_galaxy_db[sl_cur_star_id], name);
    else
        snprintf(name, sizeof name, "%s : %s", ln_text("Planet"), body.name);
    // The label stands at the upper right edge of the body. On a gas giant with a ring, it begins in front of
    // the planet.
    constexpr float EDGE = 0.79f, GIANTS_EDGE = 0.3f;  // distance to the right, and also upwards, in radii
    const int aside = int(o.screen_radius * (o.kind == SLMP_RINGED_GIANT ? GIANTS_EDGE : EDGE));
    add_label(hovered        ? UNDER_POINTER
              : body.moon_no ? MOONS
                             : PLANETS,
              o.depth, o.x + aside, o.y - aside, name);
}

// ---- points on the chosen body: its cities, and the destination of the autopilot

const char* slmp_det_autopilot_hint() {
    const HWSHT_ship& ship = hwsh_player();
    return ln_text(ship.mode != HWSH_FLYING_TO ? "'A' to engage Autopilot"
                   : ship.nav_stop             ? "Disengaging Autopilot"
                                               : "'A' to disengage current heading");
}

// If the point of the body's model lies on the far side of the body, adds no label and returns null.
static SLMPT_label* label_place(const SLMPT_object& o, const MTT_vector& point, const char* text) {
    MTT_vector view = rn_det_place(o.object, point) - slmp_view_pos;
    mt_unrotate_point(view, slmp_cam_pitch, slmp_cam_yaw, 0);
    // `view` is the point as the camera sees it, and z its depth. o.depth is the depth of the body's centre,
    // so a point behind it lies on the far side.
    if (view.z > o.depth || view.z <= 0) return nullptr;
    const float scale = slmp_focal_length / view.z;
    SLMPT_label& label =
        add_label(PLACES, view.z, d3d_screen_width / 2 + int32_t(view.x * scale),
                  d3d_screen_height / 2 + slmp_vertical_offset / 2 + int32_t(view.y * scale), text);
    label.marker = BLUE;
    label.fill = op_window_options.fill;
    return &label;
}

static void slmp_draw_city_markers(const SLMPT_object& o) {
    constexpr float SMALLEST = 100;  // pixels: bodies with a smaller radius get no markers
    const PLT_planet& body = pl_planets[o.slot];
    if (o.screen_radius < SMALLEST || !gldb_det_planet_explored(sl_cur_star_id, o.slot)) return;
    for (int i = 0; i < body.city_count; ++i)
        label_place(o, body.cities[i].site_position, body.cities[i].name);
}

static void slmp_draw_destination_marker(const SLMPT_object& o) {
    constexpr float SMALLEST = 50;  // pixels: a body with a smaller radius gets no marker
    const INT_d3d_poly_def* model = sp_find_model(o.object.model);
    if (slmp_dest_vertex == -1 || o.screen_radius < SMALLEST || !model) return;
    const D3DT_vertex& v = model->vertices[slmp_dest_vertex];
    if (SLMPT_label* label = label_place(o, {v.x, v.y, v.z}, ln_text(SLMP_DESTINATION_TEXT)))
        label->second_line = slmp_det_autopilot_hint();
}

int slmp_find_pointed_vertex() {
    if (slmp_sel_body == -1 || slmp_objects[slmp_sel_body].kind != SLMP_BODY) return -1;
    PLT_planet& body = pl_planets[slmp_sel_body];
    const GLT_use_drawables drawables(body, &slmp_objects[slmp_sel_body].object, nullptr);
    const int down = slmp_vertical_offset / 2;  // by so many pixels the whole picture is moved
    return slmp_find_vertex(body, slmp_view_pos, slmp_cam_pitch, slmp_cam_yaw,
                            {0, d3d_screen_width, down, d3d_screen_height + down, slmp_focal_length, false});
}

// ---- the frame

void slmp_display_solar_system_map() {
    UT_PERF("slmp_display_solar_system_map");
    const RNT_restore_states at_end;
    rndd_clip_to_screen();
    rn_reset_scene_values();
    slmp_place_camera();
    set_camera();
    d3d_clear_picture(0);
    rnsl_render_nebula();
    constexpr uint32_t WHITE = 0xffffff;
    rnsl_render_distant_stars(slmp_view_pos, WHITE);
    render_orbits();
    place_ships();
    slmp_project_map_objects();  // fills slmp_draw_list, also with the markers that place_ships has moved
    render_bodies();

    const bool show_names = di_key_held(kb_main_keys[KB_MAIN_SHOW_LABELS]);
    const SLMPT_object* const hovered = find_hovered();
    for (int i = 0; i < slmp_draw_count; ++i)
        label_object(*slmp_draw_list[i], slmp_draw_list[i] == hovered, show_names);
    // The chosen body shows its cities and the autopilot's destination. The sun and ringed giants have no
    // cities and no destination.
    if (slmp_sel_body != -1 && slmp_objects[slmp_sel_body].kind == SLMP_BODY) {
        slmp_draw_city_markers(slmp_objects[slmp_sel_body]);
        slmp_draw_destination_marker(slmp_objects[slmp_sel_body]);
    }
    draw_labels();

    // A label with the body's figures follows the mouse pointer. It isn't needed when the camera is close to
    // the body.
    constexpr float LARGEST = 100;  // radius of the body, pixels
    if (hovered && hovered->kind != SLMP_SUN && hovered->screen_radius < LARGEST)
        gl_draw_planet_label(pl_planets[hovered->slot], ct_cursor_x, ct_cursor_y);
}
