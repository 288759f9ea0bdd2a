// scene_benchmark.cpp: how long it takes to draw the 3D scene and both maps at 1280 x 1024 pixels. The
// times for drawing include waiting for the graphics card. The first line that is printed shows how long the
// waiting takes alone.
#include "benchmark.h"
#include "frame/init.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/sky.h"
#include "galaxy/star_system.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "scenes/game.h"
#include "ships/hw_station.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_win.h"

// `distance` is the distance of the camera from the body's centre, in radii of the body.
static void measure_view(const char* what, int body_number, float distance) {
    const PLT_planet& body = pl_planets[body_number];
    scene_move_to_origin(body);

    // Places the camera between the body and the sun, so that the sunlit side is seen. The sun itself can be
    // seen from any direction.
    MTT_vector camera = body_number ? pl_planets[0].object->position : MTT_vector{0, 0, 1};
    mt_divide_vector(camera, mt_vector_length(camera) / (body.radius * distance));
    sc_camera_pos = camera;
    mt_det_vector_angles({-camera.x, -camera.y, -camera.z}, nullptr, sc_camera_angles[0], sc_camera_angles[1],
                         sc_camera_angles[2]);
    measure(what, scene_finish_world);
}

void benchmark_scene() {
    constexpr int SUN = 0, EARTH = 3, SATURN = 6;
    d3d_no_window = false;
    scene_start_game();
    measure("clearing the picture and waiting for the graphics card", [] {
        d3d_clear_picture(0);
        scene_wait_for_drawing();
    });
    scene_fly_beside();
    scene_remove_other_ships();
    hwst_clear_stations();
    // Creates the system again for the time 0, so that the bodies always stand at the same places.
    sl_generate_solar_system(gl_sol_index, pl_planets, *sl_suns, sl_planet_count_nomoons, pl_planet_count, 0,
                             SL_CURRENT_SYSTEM);
    measure("creating the distant stars of a system", [] { gl_create_distant_stars(gl_sol_index); });
    measure_view("open space with a small planet", EARTH, 40);
    measure_view("a planet with an atmosphere, from a distance of 4 radii", EARTH, 4);
    measure_view("the planet from so near that its atmosphere fills the picture", EARTH, 1.3f);
    measure_view("a gas giant with rings, from a distance of 4 radii", SATURN, 4);
    measure_view("the sun fills the picture", SUN, 1.5f);

    gl_init_galactic_map();
    measure("the galactic map", [] {
        gl_draw_galactic_map();
        scene_wait_for_drawing();
    });
    measure("the window of a system with its row of bodies", [] {
        glwn_draw_galaxy_win();
        scene_wait_for_drawing();
    });
    measure("a click on a star, which creates and paints its system", [] { gl_select_star(gl_sol_index); });

    slmp_init_solar_system_map();
    measure("the solar-system map", [] {
        slmp_display_solar_system_map();
        scene_wait_for_drawing();
    });
    slmp_select_body(EARTH);
    slmpwn_show_body(EARTH);
    measure("the solar-system map with the page of a planet and the row of bodies", [] {
        slmp_display_solar_system_map();
        slmpwn_draw_solar_win();
        scene_wait_for_drawing();
    });
    in_shut_down();
}
