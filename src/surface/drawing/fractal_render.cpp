#include "surface/drawing/fractal_render.h"

#include <cmath>

#include "base/utility.h"
#include "life/animals/herds.h"
#include "life/plants/surface_vegetation.h"
#include "planets/planet_solid.h"
#include "render/render.h"
#include "render/render_debris.h"
#include "render/render_solar_sys.h"
#include "structures/cities/render_city.h"
#include "surface/drawing/fractal_land.h"
#include "surface/drawing/fractal_light.h"
#include "surface/fractal.h"
#include "surface/fractal_grass.h"
#include "surface/fractal_wave.h"
#include "surface/weather/fractal_cloud.h"

float frrn_atmos_height, frrn_view_altitude;

bool frrn_is_in_atmosphere() {
    return frrn_view_altitude <= frrn_atmos_height;
}

bool frrn_shows_land() {
    return fr_surface_active && fr_viewer.relief_growth > 0;
}

void frrn_set_mesh_transform() {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    D3DT_matrix world;
    d3d_create_world_matrix(mesh.origin, 1, mesh.x_angle, mesh.y_angle, mesh.z_angle, world);
    d3d_set_transform(D3D_WORLD, world);
}

void frrn_set_centre_transform(const MTT_vector& position, int32_t x_angle, int32_t y_angle,
                               int32_t z_angle) {
    D3DT_matrix world;
    d3d_create_world_matrix(fr_fractal_poly->origin + position, 1, x_angle, y_angle, z_angle, world);
    d3d_set_transform(D3D_WORLD, world);
}

static void begin_pass() {
    // For a planet without air, use the height of its mountains instead of the height of the air.
    frrn_atmos_height = fr_planet->atmos_object ? fr_viewer.air_thickness : fr_planet->terrain_height;
    frrn_view_altitude = 1.1f * fr_viewer.altitude;
    d3d_clear_depth();
    d3d_enable_light(true);
    d3d_set_render_state(D3D_LIGHTING, 1);
}

// At this scale, the planet's smooth sphere lies completely below the land, even where the sea is deepest.
static float det_sunken_scale() {
    const double sea_floor = plsl_det_ground_radius(*fr_planet, 0) / fr_planet->radius;
    // The middle of a face lies nearer to the planet's centre than its corners. `dip` is an upper limit for
    // this difference, in planet radii: the more faces, the smaller.
    const double dip = 20.0 / fr_fractal_poly_next->face_count;
    return float(sea_floor - dip);
}

// The planet's smooth sphere is visible beyond the edge of the land. While the camera comes nearer, the
// sphere shrinks, so that it never covers the sea floor.
static void draw_sphere() {
    constexpr float LOWEST = 0.01f;  // up to this altitude, in planet radii, the land hides the sphere
    if (fr_viewer.altitude <= LOWEST * fr_planet->radius) return;
    const RNT_restore_states at_end;
    // If the sky is drawn afterwards (in_shell), the sphere writes no depth, so that the air of the sky can
    // cover it.
    d3d_set_render_state(D3D_DEPTH_WRITE, !fr_viewer.in_shell);
    rnsl_set_planet_light();
    rnsl_render_sphere(*fr_planet, std::lerp(1.0f, det_sunken_scale(), fr_viewer.relief_growth));
}

// The land comes first, because the graphics card spends hardly any time on parts of sphere and sky that the
// land hides.
static void draw_land_and_sky(bool under_water) {
    frrn_draw_d3d_fractal_poly(under_water);
    draw_sphere();
    if (fr_viewer.in_shell) frrn_draw_sky();
}

static void draw_air_from_outside() {
    if (fr_viewer.in_shell) return;  // draw_land_and_sky has drawn the air
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_FOG, 0);
    rnsl_set_planet_light();
    rnsl_render_planet_atmos(*fr_planet);
}

static void draw_plants() {
    UT_PERF("fr_render_fractal_p2");
    frrn_set_ground_light(0.2f);  // plants and animals have only weak highlights
    frve_cull_vegetation();
    frve_render_vegetation();
    frgr_render_grass();
}

static void draw_animals() {
    UT_PERF("fr_render_fractal_p3");
    frrn_set_ground_light(0.2f);
    fran_cull_animal();
    fran_move_animals();  // does nothing for views in windows
    fran_render_animal();
}

// What glows behind the clouds is drawn before them, what glows in front of the clouds after them.
static void draw_objects_and_clouds(bool secondary_view) {
    UT_PERF("fr_render_fractal_p6");
    draw_air_from_outside();
    frrn_set_ground_light(1);
    rn_render_scene_objects();
    const bool over_clouds = frcl_shown_cloud_count && frcl_shows_clouds();
    rn_render_glow(over_clouds ? FRCL_BEHIND : FRCL_EITHER_SIDE);
    rndb_render_particles(true);  // those behind the clouds; rn_render_scene draws the others later
    frcl_render_clouds(secondary_view);
    if (over_clouds) rn_render_glow(FRCL_IN_FRONT);
}

void frrn_render_fractal_planet(bool secondary_view) {
    UT_PERF("fr_render_fractal");
    const RNT_restore_states at_end;
    {
        UT_PERF("fr_render_fractal_p1");
        begin_pass();
        draw_land_and_sky(true);  // true: water will be drawn over the land
    }
    if (frrn_is_in_atmosphere()) {
        draw_plants();
        draw_animals();
    }
    {
        UT_PERF("fr_render_fractal_p4");
        frrn_draw_d3d_fractal_w_poly();
        rnwv_render_waves(secondary_view);
    }
    {
        UT_PERF("fr_render_fractal_p5");
        frrn_set_city_light();
        const bool with_ponds = frrn_is_in_atmosphere();  // from higher up, ponds can't be seen
        frbd_render_cities(with_ponds);
    }
    draw_objects_and_clouds(secondary_view);
}

void frrn_render_env_map() {
    const RNT_restore_states at_end;
    begin_pass();
    draw_land_and_sky(false);  // false: no water covers the sea floor, so it gets the colours of the sea
    frrn_set_ground_light(1);
    frbd_cull_city_bases();
    frbd_render_city_bases();
    draw_air_from_outside();
}
