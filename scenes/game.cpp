#include "scenes/game.h"

#include "base/system.h"
#include "device/picture/init_screen.h"
#include "frame/init.h"
#include "frame/init_game.h"
#include "frame/main_loop.h"
#include "galaxy/star_system.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target_lists.h"
#include "render/render.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"

void scene_start_game(int width, int height) {
    const D3DT_mode mode = {width, height, 32};
    in_skip_title = true;
    in_start(&mode);
}

void (*scene_watch_frame)();

void scene_run_frames(int count) {
    for (int i = 0; i < count; ++i) {
        main_step();
        if (scene_watch_frame) scene_watch_frame();
    }
}

void scene_remove_other_ships() {
    hwshin_incidents_off = true;
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i)
        if (hwsh_ships[i].object) hw_delete_ship(hwsh_ships[i]);
}

void scene_take_the_controls() {
    tgls_build_target_lists();
    nv_det_local_planet();
    sc_screen_mode = SC_FLIGHT;
    sc_set_view_mode(SC_VIEW_COCKPIT);
    ct_centre_steering();
}

HWSHT_ship& scene_fly_beside(int body) {
    HWSHT_ship& ship = hwsh_player();
    hwshdk_release_bay(ship);
    ship.mode = HWSH_BY_HAND;
    ship.speed = ship.acceleration = 0;
    RNT_poly_object& o = *ship.object;
    o.position = pl_planets[body].object->position + MTT_vector{4 * pl_planets[body].radius, 0, 0};
    o.x_angle = o.z_angle = 0;
    o.y_angle = 270'000;  // towards -x, where the body is
    hwmv_calc_axes(o);
    nv_centre_origin();
    scene_take_the_controls();
    return ship;
}

void scene_place_ship(const MTT_vector& position, const MTT_vector& ahead, const MTT_vector& belly) {
    HWSHT_ship& ship = hwsh_player();
    RNT_poly_object& object = *ship.object;
    object.position = position;
    mt_det_vector_angles(ahead, &belly, object.x_angle, object.y_angle, object.z_angle);
    hwmv_calc_axes(object);
    ship.speed = ship.acceleration = 0;
    sc_set_view_camera(SC_VIEW_OBJECT, object, 0, 0);  // looks out of the ship
}

void scene_move_to_origin(const PLT_planet& body) {
    const MTT_vector position = body.object->position;
    rn_reposition({-position.x, -position.y, -position.z});
}

// ---- drawing and timing

void scene_draw_world() {
    constexpr bool INSIDE_WINDOW = false;
    rn_render_scene({0, d3d_screen_width, 0, d3d_screen_height, float(in_focal_length), INSIDE_WINDOW});
}

// Reads the picture back from the graphics card, which returns it only when everything is drawn.
void scene_wait_for_drawing() {
    static std::vector<uint32_t> pixels;
    d3d_read_picture(pixels);
}

void scene_finish_world() {
    scene_draw_world();
    scene_wait_for_drawing();
}

double scene_time(const std::function<void()>& work) {
    const int64_t start = sy_counter();
    work();
    return 1'000 * double(sy_counter() - start) / double(sy_counter_frequency());
}
