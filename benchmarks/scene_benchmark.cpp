// The 3D pass of whole frames at 1280 x 1024, drawing included: with software OpenGL all of it is our time.
// Each line also holds the read-back that waits for the drawing; the first is nothing else.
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

// With the body in the middle, from the side of the sun.
static void measure_view(const char* what, int body, float radii) {
    const PLT_planet& b = pl_planets[body];
    const MTT_vector place = b.object->position;
    rn_reposition({-place.x, -place.y, -place.z});
    MTT_vector to = body ? pl_planets[0].object->position : MTT_vector{0, 0, 1};
    mt_divide_vector(to, mt_vector_length(to) / (b.radius * radii));
    sc_camera_pos = to;
    mt_det_vector_angles({-to.x, -to.y, -to.z}, nullptr, sc_camera_angles[0], sc_camera_angles[1],
                         sc_camera_angles[2]);
    measure(what, scene_finish_world);
}

void benchmark_scene() {
    d3d_no_window = false;
    scene_start_game();
    measure("clear and read back", [] {
        d3d_clear_picture(0);
        scene_wait_for_drawing();
    });
    scene_fly_beside();
    scene_remove_other_ships();
    hwst_clear_stations();
    sl_generate_solar_system(gl_sol_index, pl_planets, *sl_suns, sl_planet_count_nomoons, pl_planet_count, 0,
                             SL_CURRENT_SYSTEM);
    measure("stars of a new system", [] { gl_create_distant_stars(gl_sol_index); });
    measure_view("open space: a planet with air from 40 radii", 3, 40);
    measure_view("the same from 4 radii", 3, 4);
    measure_view("the same, its air fills the picture", 3, 1.3f);
    measure_view("a giant with rings from 4 radii", 6, 4);
    measure_view("the sun fills the picture", 0, 1.5f);

    gl_init_galactic_map();
    measure("the galactic map", [] {
        gl_draw_galactic_map();
        scene_wait_for_drawing();
    });
    measure("a system's row of bodies in its window", [] {
        glwn_draw_galaxy_win();
        scene_wait_for_drawing();
    });
    measure("a click on a star: its system is made and painted", [] { gl_select_star(gl_sol_index); });

    slmp_init_solar_system_map();
    measure("the solar-system map", [] {
        slmp_display_solar_system_map();
        scene_wait_for_drawing();
    });
    slmp_select_body(3);
    slmpwn_show_body(3);
    measure("the same at a planet, its page beside the row of bodies", [] {
        slmp_display_solar_system_map();
        slmpwn_draw_solar_win();
        scene_wait_for_drawing();
    });
    in_shut_down();
}
