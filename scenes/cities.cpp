#include "scenes/cities.h"

#include <cmath>

#include "base/clock.h"
#include "player/screen_camera.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/patience.h"
#include "ships/hw_move.h"
#include "structures/cities/render_city.h"
#include "surface/fractal.h"

void scene_lay_out_cities() {
    // In spite of its name, frsd_cull_sd_fractal_poly_faces builds a little more of the ground.
    scene_repeat_until([] { return fr_fractal_state > FR_PHASE_CITIES; }, frsd_cull_sd_fractal_poly_faces);
}

MTT_vector scene_det_city_point(const SDT_component& frame, float x, float y, float height) {
    // The z axis of the frame points downwards.
    MTT_vector point = {x, y, -height};
    mt_rotate_point(point, frame.x_angle, frame.y_angle, frame.z_angle);
    return frame.world_position + point;
}

// Returns latitude and longitude of the ground below a world position.
static Ground_place det_place(const MTT_vector& point) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    MTT_vector up = hwmv_det_direction(mesh.origin, point);
    mt_unrotate_point(up, mesh.x_angle, mesh.y_angle, mesh.z_angle);
    return {asin(-up.y) * 180 / MT_PI, atan2(up.z, up.x) * 180 / MT_PI};
}

static void show_ground() {
    scene_build_ground();
    main_frame_count += FR_GROWING_FRAMES;  // new mountains rise over this many frames
}

void scene_hover_at(const MTT_vector& point) {
    scene_hold_ship(det_place(point), mt_det_distance(point, fr_fractal_poly->origin) - fr_planet->radius);
    show_ground();
}

void scene_view_city(const FRBDT_city& city, double distance, double sun) {
    const float height = frbd_city_db.alien ? 2'600 : 600;  // halfway up the tallest buildings, roughly
    const MTT_vector middle = scene_det_city_point(city.base, 0, 0, height);
    const Ground_place place = det_place(middle);
    constexpr double PITCH = 25;  // degrees downwards
    // Turns the ship first, and then moves it back from the middle of the buildings, against its heading.
    scene_hold_ship(place, 0, PITCH);
    RNT_poly_object& ship = *hwsh_player().object;
    ship.position = mt_add_vector(middle, ship.heading, -distance);
    sc_set_view_camera(SC_VIEW_OBJECT, ship, 0, 0);  // looks out of the ship
    scene_set_sun(place, sun);
    show_ground();
}

D3DT_counts scene_count_city_draws() {
    scene_draw_world();  // also sets the view for what is drawn next
    const D3DT_counts before = d3d_counts;
    constexpr bool INSIDE_ATMOSPHERE = true;
    // Draws the settlements a second time, alone.
    frbd_render_cities(INSIDE_ATMOSPHERE);
    D3DT_counts counts = {};
    counts.draws = d3d_counts.draws - before.draws;
    counts.triangles = d3d_counts.triangles - before.triangles;
    return counts;
}

// Some models list the corners of their triangles as indices, others have three vertices for each triangle.
Model_size scene_measure_model(uint16_t row) {
    const INT_d3d_poly_def* model = sp_find_model(row);
    if (!model) return {};
    Model_size size = {(model->index_count ? model->index_count : model->vertex_count) / 3, 0};
    const auto corner = [model](int i) {
        const D3DT_vertex& v = model->vertices[model->index_count ? model->indices[i] : i];
        return MTT_vector{v.x, v.y, v.z};
    };
    for (int i = 0; i < 3 * size.triangles; i += 3) {
        MTT_vector normal;  // its length is twice the area of the triangle
        mt_cross_product(corner(i + 1) - corner(i), corner(i + 2) - corner(i), normal);
        size.area += mt_vector_length(normal) / 2.0;
    }
    return size;
}
