// inspect_ground.cpp: commands that show the surface of planets: its measurements, its picture, a descent and
// a landing.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "base/options.h"
#include "device/picture/d3d_lib.h"
#include "inspect.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "ships/hw_ship_land.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"
#include "surface/weather/fractal_cloud.h"

void enter_ground(const Arguments& arguments) {
    if (scene_enter_ground(atoi(arguments[0].c_str()), atoi(arguments[1].c_str()))) return;
    fprintf(stderr, "inspect: star %s has no body %s with ground\n", arguments[0].c_str(),
            arguments[1].c_str());
    exit(1);
}

Ground_place read_ground_place(const Arguments& arguments, size_t first) {
    return {atof(arguments[first].c_str()), atof(arguments[first + 1].c_str())};
}

double time_ground_frame() {
    scene_finish_world();  // the first picture takes longer, because it sends the models to the graphics card
    return scene_time(scene_finish_world);
}

namespace {
struct Ground_below {  // what the game says about the ground below a position
    int failures;      // 0 if all fields are valid, 1 if the altitude or the normal is unknown, 2 if both are
    float altitude;
    MTT_vector normal;
    int32_t type;  // of the ground
};
}  // namespace

static Ground_below probe_ground(const MTT_vector& position) {
    Ground_below answer = {};
    answer.failures = fr_det_pos_altitude(position, answer.altitude, &answer.type) +
                      fr_det_pos_normal(position, answer.normal);
    return answer;
}

// The game builds the ground around the ship again and again. Each time takes many steps. Lets the game do
// this once, and returns how many of the steps have changed the ground below the position. That should be 0,
// because the ship hasn't moved.
static int count_unsteady_steps(const MTT_vector& position) {
    const Ground_below first = probe_ground(position);
    int steps = 0;
    do {
        frsd_cull_sd_fractal_poly_faces();  // in spite of its name, does one step of building the ground
        const Ground_below now = probe_ground(position);
        steps +=
            now.failures || now.altitude != first.altitude || mt_det_distance(now.normal, first.normal) > 0;
    } while (fr_fractal_state != FR_PHASE_CYCLE_START);
    return steps;
}

// Returns how high above sea level the ground is at the latitude and longitude of this point.
static double det_ground_height(const MTT_vector& point) {
    const MTT_vector from_centre = fr_det_mesh_point(*fr_fractal_poly, point);
    // Distances from the planet's centre. The altitude is how high the point is above the ground.
    const double to_point = sqrt(mt_dot_product(from_centre, from_centre));
    const double to_ground = to_point - probe_ground(point).altitude;
    return to_ground - fr_planet->radius;
}

// Returns the angle between the ground's normal and the vertical, in degrees.
static double det_slope(const MTT_vector& normal, const MTT_vector& up) {
    MTT_vector cross;
    mt_cross_product(normal, up, cross);
    return atan2(mt_vector_length(cross), mt_dot_product(normal, up)) * 180 / MT_PI;
}

// ground HIP BODY ALT LAT LON [LAT LON]...: builds the ground at these places, as for a ship at this
// altitude. Prints a line for each place, with these values:
// - latitude, longitude, height of the ground, its type, and its slope in degrees
// - for the model of the ground: number of coarse faces, how many times they were split, number of faces and
//   vertices after that
// - number of clouds
// - how often the ground changes while the game builds it again (count_unsteady_steps); this should be 0
int inspect_ground(const Arguments& arguments) {
    if (arguments.size() % 2 == 0) {
        fprintf(stderr, "inspect: each latitude needs its longitude\n");
        return 2;
    }
    d3d_no_window = true;
    scene_start_game();
    enter_ground(arguments);
    for (size_t i = 3; i < arguments.size(); i += 2) {
        const Ground_place place = read_ground_place(arguments, i);
        scene_hold_ship(place, atof(arguments[2].c_str()));
        scene_build_ground();
        const MTT_vector up = scene_det_up(place);
        const MTT_vector at_sea_level = mt_add_vector(fr_fractal_poly->origin, up, fr_planet->radius);
        const double ground_height = det_ground_height(at_sea_level);
        const MTT_vector just_above = mt_add_vector(at_sea_level, up, ground_height + 1);
        const Ground_below answer = probe_ground(just_above);
        // The ground's model is made finer by splitting each of its faces into four, several times. So `faces
        // >> 2 * splits` is the number of faces before that.
        const int splits = fr_shown_level - FR_BASE_LEVEL, faces = fr_fractal_poly->face_count;
        printf("%s\t%s\t%.2f\t%d\t%.2f\t%d\t%d\t%d\t%d\t%d\t", arguments[i].c_str(), arguments[i + 1].c_str(),
               ground_height, answer.type, det_slope(answer.normal, up), faces >> 2 * splits, splits, faces,
               fr_fractal_poly->vertex_count, frcl_shown_cloud_count);
        printf("%d\n", count_unsteady_steps(just_above));
    }
    return 0;
}

// surface HIP BODY LAT LON HEIGHT PITCH SUN FILE.png [grass] [waves] [hires]: draws the view from this height
// above the ground, PITCH degrees down. The last three words switch on grass, waves, and finer textures of
// the ground.
int inspect_surface(const Arguments& arguments) {
    scene_start_game();
    for (size_t i = 8; i < arguments.size(); ++i) {
        if (arguments[i] == "grass") {
            op_user_options.grass = 1;
        } else if (arguments[i] == "waves") {
            op_user_options.waves = 1;
        } else if (arguments[i] == "hires") {
            scene_use_finer_ground();
        } else {
            fprintf(stderr, "inspect: %s is none of grass, waves and hires\n", arguments[i].c_str());
            return 2;
        }
    }
    enter_ground(arguments);
    scene_view_ground(read_ground_place(arguments, 2), atof(arguments[4].c_str()), atof(arguments[5].c_str()),
                      atof(arguments[6].c_str()));
    scene_draw_world();
    return save_picture(arguments[7]);
}

// descent HIP BODY LAT LON SUN FILE.png: flies from orbit down to a place. Prints for each frame its number,
// the height above the ground, and how many faces the model of the ground has. Writes one picture with all
// frames, scaled down.
int inspect_descent(const Arguments& arguments) {
    constexpr int WIDTH = SCENE_SMALL_WIDTH, HEIGHT = SCENE_SMALL_HEIGHT, COLUMNS = 32;
    constexpr int REDUCTION = 5;  // frames are drawn this many times as large, and then scaled down
    scene_start_game(REDUCTION * WIDTH, REDUCTION * HEIGHT);
    enter_ground(arguments);
    const std::vector<Descent_frame> frames =
        scene_descend(read_ground_place(arguments, 2), atof(arguments[4].c_str()));
    const size_t rows = (frames.size() + COLUMNS - 1) / COLUMNS;
    std::vector<uint32_t> sheet(rows * HEIGHT * COLUMNS * WIDTH);
    for (size_t i = 0; i < frames.size(); ++i) {
        printf("%zu\t%.2f\t%d\n", i, frames[i].height, frames[i].faces);
        for (size_t y = 0; y < HEIGHT; ++y)
            std::copy_n(frames[i].pixels[y], WIDTH,
                        &sheet[((i / COLUMNS * HEIGHT + y) * COLUMNS + i % COLUMNS) * WIDTH]);
    }
    write_png(arguments[5], sheet.data(), COLUMNS * WIDTH, int(rows) * HEIGHT);
    return 0;
}

// land HIP BODY LAT LON HEIGHT: lands the player's ship from this height, and takes off again. Prints a line
// whenever the ship's mode changes: frame, mode, screen mode, view mode, altitude, and how far the landing
// legs reach below the ship's centre, which is the same in each line.
int inspect_land(const Arguments& arguments) {
    d3d_no_window = true;
    scene_start_game();
    enter_ground(arguments);
    scene_hover(read_ground_place(arguments, 2), atof(arguments[4].c_str()));
    const std::vector<Landing_step> steps = scene_land_and_take_off();
    if (steps.empty())  // landing was refused: asks for it again, to print the reason
        printf("refused\t%d\n", hwshld_request_landing(hwsh_player()));
    for (const Landing_step& step : steps)
        printf("%d\t%d\t%d\t%d\t%.2f\t%.2f\n", step.frame, step.mode, step.screen_mode, step.view_mode,
               double(step.altitude), double(hwsh_player().land_gear_reach));
    return 0;
}
