#include "player/spawn.h"

#include <cmath>

#include "device/picture/init_screen.h"
#include "galaxy/sky.h"
#include "galaxy/star_system.h"
#include "player/screen_camera.h"
#include "render/render.h"

SPT_star sp_stars[SP_STARS];

// New specks appear at most this far ahead of the camera.
static constexpr float STAR_DISTANCE = 130;

// Has a random generator of its own, because what is drawn must not change the random numbers of the world.
static double random_unit() {
    static MTT_random_state own = {1, 0};
    const MTT_random_state world = mt_save_random_state();
    mt_restore_random_state(own);
    const double unit = mt_rand() / 32'768.0;
    own = mt_save_random_state();
    mt_restore_random_state(world);
    return unit;
}

void sp_create_star(SPT_star& star, float distance, int focal_length, int centre_x, int centre_y) {
    const double depth = distance * (0.1 + 0.9 * random_unit());
    const double x = (random_unit() * 2 - 1) * centre_x, y = (random_unit() * 2 - 1) * centre_y;
    MTT_vector offset = {float(x / focal_length * depth), float(y / focal_length * depth), float(depth)};
    mt_rotate_point(offset, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    star.position = sc_camera_pos + offset;
    star.brightness = float(0.3 + 0.7 * random_unit());
    star.in_use = 1;
}

void sp_create_stars() {
    for (SPT_star& star : sp_stars)
        sp_create_star(star, STAR_DISTANCE, in_focal_length, in_centre_x, in_centre_y);
}

void sp_renew_stars() {
    for (SPT_star& star : sp_stars) {
        const MTT_vector way = star.position - sc_camera_pos;
        const bool passed = mt_dot_product(way, sc_camera_view_dir) < 0;
        if (!star.in_use || passed || mt_vector_length(way) > 1.5f * STAR_DISTANCE)
            sp_create_star(star, STAR_DISTANCE, in_focal_length, in_centre_x, in_centre_y);
    }
}

void sp_create_sky_stars() {
    gl_create_distant_stars(sl_cur_star_id);
}

int sp_find_free_line(int first) {
    int line = first;
    while (line < RN_MAX_LINES && in_lines[line].in_use) ++line;
    return line;
}
