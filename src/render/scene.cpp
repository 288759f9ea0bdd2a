// scene.cpp: draws the 3D scene of a frame, in this order:
// 1. the nebula and the distant stars,
// 2. sun, planets and moons, the farthest first,
// 3. the surface of the local planet, if it is loaded,
// 4. solid objects: ships, stations, missiles, debris,
// 5. what glows, then particles, and the star streaks of the cockpit view.
#include <algorithm>

#include "base/options.h"
#include "base/utility.h"
#include "device/picture/env_mapping.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_debris.h"
#include "render/render_ship.h"
#include "render/render_solar_sys.h"
#include "render/render_station.h"
#include "render/render_weapons.h"
#include "surface/drawing/fractal_light.h"
#include "surface/drawing/fractal_render.h"
#include "surface/fractal.h"
#include "surface/ring/ring_render.h"
#include "surface/weather/fractal_cloud.h"

static void set_camera() {
    const float width = float(rn_view.right - rn_view.left), height = float(rn_view.bottom - rn_view.top);
    // The matrix scales x and y. The 1 in row 2, column 3 passes on z, the distance by which x and y are then
    // divided. The shaders also compute the depth from this distance, so the matrix has no entry for the
    // depth.
    D3DT_matrix projection;
    projection.m[0][0] = 2 * rn_view.focal_length / width;
    projection.m[1][1] = -2 * rn_view.focal_length / height;  // -y is up
    projection.m[2][2] = projection.m[3][3] = 0;
    projection.m[2][3] = 1;
    d3d_set_transform(D3D_PROJECTION, projection);
    d3d_set_view_port({rn_view.left, rn_view.top, int32_t(width), int32_t(height)});
    d3d_set_view_transform(sc_camera_pos, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
}

// Used while the player is near the ring of asteroids around fr_planet. This ring isn't drawn here, but later
// (frrg_render_fractal_planet). Doesn't clear the depth buffer, so that fr_planet hides the asteroids behind
// it.
static void render_planet_at_ring(const PLT_planet& body) {
    rnsl_render_sphere(body, 1);
    rnsl_render_planet_atmos(body);
    if (body.ring && &body != fr_planet) rnsl_render_ring(body, 1);
}

namespace {
struct Seen_body {
    float distance;  // from the camera
    const PLT_planet* body;
};
}  // namespace

// Lists the bodies that the camera sees, the farthest first, and returns their number. Leaves out a planet
// whose surface is drawn instead.
static int list_seen_bodies(Seen_body* seen) {
    // scpj_project culls objects that are tiny or outside the view. Larger radii keep bodies visible: the
    // sun's glow can be over ten times as large as the sun, and a planet shall be visible from five times as
    // far as another object of its size.
    constexpr float SUN_FACTOR = 13, PLANET_FACTOR = 5;
    int count = 0;
    for (int i = 0; i < pl_planet_count; ++i) {
        if (!pl_planets[i].object || (&pl_planets[i] == fr_planet && frrn_shows_land())) continue;
        RNT_cull_object object = {};
        object.object = pl_planets[i].object;
        object.radius = pl_planets[i].outer_radius * (i == 0 ? SUN_FACTOR : PLANET_FACTOR);
        scpj_project(object);
        if (!object.culled) seen[count++] = {mt_vector_length(object.view), &pl_planets[i]};
    }
    std::stable_sort(seen, seen + count,
                     [](const Seen_body& a, const Seen_body& b) { return a.distance > b.distance; });
    return count;
}

// The farthest body comes first, because each body clears the depth buffer.
static void render_bodies() {
    Seen_body seen[SL_MAX_BODIES];
    const int count = list_seen_bodies(seen);
    d3d_enable_light(true);
    d3d_set_render_state(D3D_LIGHTING, 1);
    for (int i = 0; i < count; ++i) {
        if (seen[i].body == pl_planets) {  // body 0 is the sun
            rnsl_render_sun(*seen[i].body, sl_suns->colour);
            continue;
        }
        rnsl_set_planet_light();
        if (frrg_ring_active)
            render_planet_at_ring(*seen[i].body);
        else
            rnsl_render_planet(*seen[i].body, rn_clear_colour);
    }
}

// Transparent objects come last, so that solid objects can be seen through them.
void rn_render_scene_objects() {
    constexpr bool FADING = true;
    rnsh_render_ships();
    rnst_render_stations();
    rnwp_render_missiles();
    rndb_render_debris();
    rndb_render_fragments(!FADING);
    rnst_render_glass();
    rndb_render_fragments(FADING);
}

void rn_render_glow(FRCLT_side side) {
    rnsh_render_vapour_trails(side);
    rnsh_render_flames(side);
    rnsh_render_police_lights(side);
    rnsh_render_tractor_beams(side);
    rnwp_render_gun_fire(side);
}

static void begin_view(const RNT_view& view) {
    rn_view = view;
    rn_reset_scene_values();
    if (pl_planets[0].object) rn_sun_position = pl_planets[0].object->position;
    fr_set_atmos_lighting(sc_camera_pos);
    op_video_options.w_buffer = 0;  // switches its check box off again: the setting has no effect
    set_camera();
    d3d_clear_picture(rn_clear_colour);
    rnsl_render_nebula();
    // fr_set_atmos_lighting has set rn_ambient_value: to a light grey, or to 0 if a planet's air hides the
    // stars.
    const bool shows_stars = (rn_ambient_value & 0xff) > 0x80;
    if (shows_stars) rnsl_render_distant_stars(sc_camera_pos, rn_star_colour);
    render_bodies();
}

// Near a planet or in a ring, the functions of surface/ draw the ships, stations and so on: what lies behind
// clouds or water must be drawn before them.
void rn_render_scene(const RNT_view& view) {
    UT_PERF("rn_render_scene");
    const RNT_view whole = rn_view;
    const RNT_restore_states keep;
    begin_view(view);
    rnsh_aim_shade_light();
    if (frrg_ring_active)
        frrg_render_fractal_planet();
    else if (frrn_shows_land())
        frrn_render_fractal_planet(view.in_window);
    else {
        rn_render_scene_objects();
        rn_render_glow(FRCL_EITHER_SIDE);  // the side of the clouds doesn't matter in space
    }
    rndb_render_particles(false);  // all but those behind clouds, which have been drawn before the clouds
    // Specks of dust that show how fast the ship flies
    if (sc_screen_mode == SC_FLIGHT && sc_view_mode == SC_VIEW_COCKPIT) rn_render_stars();

    d3d_set_view_port(keep.before.view_port);  // `keep` doesn't restore the view port and the matrices
    d3d_set_transform(D3D_PROJECTION, keep.before.transforms[D3D_PROJECTION]);
    if (view.in_window) rn_view = whole;  // this was only a small view inside of the whole picture
}

void rn_render_env_map(const MTT_vector& centre, int32_t x_angle, int32_t y_angle) {
    UT_PERF("rn_render_env_map");
    const RNT_view whole = rn_view;
    const RNT_restore_states keep;
    const SCT_keep_camera camera;  // restores the camera at the end
    // SC_VIEW_OBJECT ignores the last two arguments.
    sc_set_view_camera(SC_VIEW_OBJECT, {.position = centre, .x_angle = x_angle, .y_angle = y_angle}, 0, 0);
    sc_camera_view_dir = {0, 0, 1};
    mt_rotate_point(sc_camera_view_dir, x_angle, y_angle, 0);
    begin_view({.left = 0,
                .right = EM_EDGE,
                .top = 0,
                .bottom = EM_EDGE,
                .focal_length = EM_EDGE / 2,  // the camera sees 90 degrees, a sixth of everything around it
                .in_window = true});
    if (frrg_ring_active)
        frrg_render_env_map();
    else if (frrn_shows_land())
        frrn_render_env_map();
    rnsh_set_sunlit_hull_states();  // has no effect: stations set these states themselves
    rnst_render_stations();
    d3d_set_transform(D3D_PROJECTION, keep.before.transforms[D3D_PROJECTION]);
    rn_view = whole;
}
