// inspect_bodies.cpp: commands that draw the sky of a star, and bodies of star systems, as the game shows
// them.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "galaxy/galaxy_db.h"
#include "galaxy/sky.h"
#include "galaxy/star_system.h"
#include "inspect.h"
#include "mesh/poly_def.h"
#include "planets/near_planet.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "scenes/game.h"
#include "ships/hw_station.h"
#include "ui/render_dd.h"

int find_star(const std::string& hip) {
    char* end;
    const int star = scene_find_star(strtol(hip.c_str(), &end, 10));
    if (star >= 0 && !*end) return star;
    fprintf(stderr, "inspect: no star has the Hipparcos number %s\n", hip.c_str());
    exit(1);
}

static void enter_system(int star) {
    scene_enter_system(gl_galaxy_db[star].hip);
    hwst_clear_stations();  // they would stay behind when the planets are moved
    gl_create_distant_stars(star);
}

// `down` is the direction of the picture's lower edge.
static void look_along(const MTT_vector& direction, const MTT_vector& down) {
    mt_det_vector_angles(direction, &down, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
}

// sky HIP RA DEC FILE.png: draws the sky as seen from this star, in the direction given by right ascension
// (hours) and declination (degrees).
int inspect_sky(const Arguments& arguments) {
    scene_start_game();
    enter_system(find_star(arguments[0]));
    pl_planet_count = 0;  // no body hides the sky
    const double ra = atof(arguments[1].c_str()) * MT_PI / 12, dc = atof(arguments[2].c_str()) * MT_PI / 180;
    sc_camera_pos = {};
    // North is up.
    look_along({float(cos(dc) * cos(ra)), float(cos(dc) * sin(ra)), float(sin(dc))}, {0, 0, -1});
    scene_draw_world();
    return save_picture(arguments[3]);
}

// Draws the scene as seen from the point in this direction and at this distance from the origin, looking at
// the origin.
static void look_from(const MTT_vector& direction, float distance, const RNT_view& view) {
    sc_camera_pos = {direction.x * distance, direction.y * distance, direction.z * distance};
    look_along({-direction.x, -direction.y, -direction.z}, {0, 1, 0});
    rn_render_scene(view);
}

// `radii` is the distance of the camera from the body's centre, in radii of the body. If `turn` is 0, the sun
// is behind the camera; otherwise the camera moves around the body by this angle, in thousandths of a degree.
static void look_at_body(PLT_planet& body, float radii, int32_t turn, const RNT_view& view) {
    scene_move_to_origin(body);                             // positions are exact only near the origin
    MTT_vector direction = pl_planets[0].object->position;  // from the body to the sun
    const float distance = mt_vector_length(direction);
    if (distance > 0)
        mt_divide_vector(direction, distance);
    else
        direction = {0, 0, -1};  // the body is the sun itself
    mt_rotate_point(direction, 0, turn, 0);
    direction.y -= 0.25f;  // a little from above: y points down
    mt_divide_vector(direction, mt_vector_length(direction));
    look_from(direction, body.outer_radius * radii, view);
}

// The camera is on the side of the moon that faces away from its planet.
static void look_past_moon(PLT_planet& moon, const PLT_planet& planet, const RNT_view& view) {
    scene_move_to_origin(moon);
    MTT_vector direction = planet.object->position;
    mt_divide_vector(direction, -mt_vector_length(direction));  // points away from the planet
    direction.y -= 0.15f;                                       // a little from above
    look_from(direction, moon.outer_radius * 8, view);
}

// Paints the picture with which the body is shown from nearby. In the game this takes many frames.
static void finish_detail_picture(const PLT_planet& body) {
    const int32_t nearest[3] = {body.body_id, -1, -1};
    plnr_update_near_planets(nearest);
    do plnr_paint_near_planets();
    while (plnr_near_planets[0].state != PLNRT_near_planet::FINISHED);
}

// body HIP NUMBER FILE.png [RADII]: draws a body three times: lit from the front, from the side and from
// behind. RADII is the distance of the camera from the body's centre, in radii of the body; 4 if it is
// missing.
int inspect_body(const Arguments& arguments) {
    constexpr int EDGE = 640;  // width and height of each of the three pictures
    scene_start_game(3 * EDGE, EDGE);
    enter_system(find_star(arguments[0]));
    const int number = atoi(arguments[1].c_str());
    if (number < 0 || number >= pl_planet_count || !pl_planets[number].object) {
        fprintf(stderr, "inspect: the system has the bodies 0 to %d\n", pl_planet_count - 1);
        return 1;
    }
    PLT_planet& body = pl_planets[number];
    finish_detail_picture(body);
    const float radii = arguments.size() > 3 ? float(atof(arguments[3].c_str())) : 4;
    for (int i = 0; i < 3; ++i)  // each time a quarter of the way round
        look_at_body(body, radii, i * 90'000,
                     {.left = i * EDGE,
                      .right = (i + 1) * EDGE,
                      .top = 0,
                      .bottom = EDGE,
                      .focal_length = 1.8f * EDGE,
                      .in_window = false});
    return save_picture(arguments[2]);
}

// The bodies that inspect_bodies draws: each type once, and more of the types that vary most.
static const struct {
    const char* caption;
    int hip, body;  // catalogue number of the star, and number of the body in its system
    int planet;     // 0, or the planet that is seen behind this moon
} SHEET[] = {
    {"red rock", 0, 4, 0},
    {"brown rock", 4, 1, 0},
    {"grey rock", 3, 1, 0},
    {"life", 0, 3, 0},
    {"life", 3, 3, 0},
    {"life", 5, 2, 0},

    {"red desert", 2, 2, 0},
    {"brown desert", 2, 1, 0},
    {"brown desert, thick air", 0, 2, 0},
    {"rock with air", 0, 13, 0},
    {"small moon", 0, 12, 0},
    {"moon before its planet", 0, 16, 6},

    {"gas giant 0", 6, 4, 0},
    {"gas giant 1", 0, 5, 0},
    {"gas giant 2", 0, 7, 0},
    {"ringed giant", 0, 6, 0},
    {"ringed giant", 5, 4, 0},
    {"sun, class O", 26727, 0, 0},

    {"sun, class B", 24436, 0, 0},
    {"sun, class A", 32349, 0, 0},
    {"sun, class F", 37279, 0, 0},
    {"sun, class G", 0, 0, 0},
    {"sun, class K", 16537, 0, 0},
    {"sun, class M", 70890, 0, 0},
};

// bodies FILE.png: draws all bodies of the table SHEET.
int inspect_bodies(const Arguments& arguments) {
    constexpr int COLUMNS = 6, EDGE = 300, CAPTION = 16, COUNT = int(std::size(SHEET));
    constexpr int WIDTH = COLUMNS * EDGE, HEIGHT = (COUNT + COLUMNS - 1) / COLUMNS * (EDGE + CAPTION);
    std::vector<uint32_t> sheet(size_t(WIDTH) * HEIGHT), picture;
    scene_start_game(640, 480);
    // Indices of SHEET, sorted by star, so that each system is entered only once
    std::vector<int> order(COUNT);
    for (int i = 0; i < COUNT; ++i) order[size_t(i)] = i;
    std::stable_sort(order.begin(), order.end(), [](int a, int b) { return SHEET[a].hip < SHEET[b].hip; });
    int last_hip = -1;
    for (const int i : order) {
        const auto& cell = SHEET[i];
        if (cell.hip != last_hip) enter_system(find_star(std::to_string(cell.hip)));
        last_hip = cell.hip;

        // The sheet is larger than the screen. So each body and its caption are drawn in the upper left
        // corner of the screen, and then copied into their cell of the sheet.
        const RNT_view view = {.left = 0,
                               .right = EDGE,
                               .top = 0,
                               .bottom = EDGE,
                               .focal_length = 1.8f * EDGE,
                               .in_window = false};
        constexpr int RADII = 4;      // distance of the camera from the body, in radii of the body
        constexpr int TURN = 45'000;  // 45 degrees: the sunlight comes obliquely from behind the camera
        PLT_planet& body = pl_planets[cell.body];
        if (cell.planet)
            look_past_moon(body, pl_planets[cell.planet], view);
        else
            look_at_body(body, RADII, TURN, view);
        rndd_clip_to_screen();
        rndd_fill_box(0, EDGE, EDGE, CAPTION, 0);
        rndd_draw_text(cell.caption, 0xd0d8e0, 4, EDGE);
        d3d_read_picture(picture);
        uint32_t* cell_pixels = &sheet[size_t(i / COLUMNS * (EDGE + CAPTION) * WIDTH + i % COLUMNS * EDGE)];
        for (int y = 0; y < EDGE + CAPTION; ++y)
            std::copy_n(&picture[size_t(y * d3d_screen_width)], EDGE, cell_pixels + y * WIDTH);
    }
    write_png(arguments[0], sheet.data(), WIDTH, HEIGHT);
    return 0;
}
