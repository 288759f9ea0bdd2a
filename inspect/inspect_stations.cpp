// inspect_stations.cpp: commands that draw space stations as the game shows them, and list the stations of
// star systems.
#include <cstdio>
#include <cstdlib>

#include "device/picture/bmp_list.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "galaxy/star_system.h"
#include "inspect.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/stations.h"
#include "structures/station/station_design.h"

static void render_cell(int cell, int columns, int width, int height, float focal_length) {
    const int left = cell % columns * width, top = cell / columns * height;
    rn_render_scene({.left = left,
                     .right = left + width,
                     .top = top,
                     .bottom = top + height,
                     .focal_length = focal_length,
                     .in_window = false});
}

// stations FILE.png: draws a sheet with a station of each type.
int inspect_stations(const Arguments& arguments) {
    constexpr int COLUMNS = 4, ROWS = (SDST_TYPES + COLUMNS - 1) / COLUMNS, EDGE = 480;
    scene_start_game(COLUMNS * EDGE, ROWS * EDGE);
    for (int type = 0; type < SDST_TYPES; ++type) {
        HWSTT_station& station = scene_make_station(type);
        station.texture = uint16_t(BM_STATION_SKIN_SLOT + type % BM_STATION_SKINS);
        // Angles in thousandths of a degree: from the direction of the sun, and above the station's middle
        scene_look_at_station(station, {.from_sun = 35'000, .elevation = 15'000});
        constexpr float FOCAL_LENGTH = 1.1f * EDGE;
        render_cell(type, COLUMNS, EDGE, EDGE, FOCAL_LENGTH);
    }
    return save_picture(arguments[0]);
}

// station TYPE FILE.png: draws a station from its sunlit side, from its dark side, from below and from one of
// its docking bays.
int inspect_station(const Arguments& arguments) {
    constexpr int COLUMNS = 2, WIDTH = 960, HEIGHT = 720;  // WIDTH and HEIGHT: of each of the four pictures
    constexpr float FOCAL_LENGTH = 1.15f * HEIGHT, WIDE_ANGLE = 0.8f * HEIGHT;
    scene_start_game(COLUMNS * WIDTH, 2 * HEIGHT);
    const HWSTT_station& station = scene_make_station(atoi(arguments[0].c_str()));
    constexpr Scene_station_view VIEWS[] = {{.from_sun = 35'000, .elevation = 15'000},
                                            {.from_sun = 150'000, .elevation = 10'000},
                                            {.from_sun = -40'000, .elevation = -45'000}};
    int cell = 0;
    for (const Scene_station_view& view : VIEWS) {
        scene_look_at_station(station, view);
        render_cell(cell++, COLUMNS, WIDTH, HEIGHT, FOCAL_LENGTH);
    }
    scene_look_from_bay(station);
    render_cell(cell, COLUMNS, WIDTH, HEIGHT, WIDE_ANGLE);
    return save_picture(arguments[1]);
}

// Prints the station in this slot:
// - a line for the station: Hipparcos number of the star, slot, body to which the station belongs, type,
//   number of parts, radius, texture, distance from the body, and whether the station's lower end points to
//   the body (1 if it does so exactly; the value is the cosine of the angle between the two directions)
// - a line for each part: type, pass in which it is drawn, position and angle
// - a line for each item that is traded: price and stock in the station; price, stock and surplus on the body
static void print_station(int slot) {
    const HWSTT_station& station = hwst_stations[slot];
    const PLT_planet& body = pl_planets[station.planet];
    const MTT_vector to_body = body.object->position - station.position;
    const double distance = mt_vector_length(to_body);
    // In spite of its name, station.up is the direction of the station's lower end.
    printf("station\t%d\t%d\t%d\t%d\t%d\t%.2f\t%d\t%.1f\t%.5f\n", sl_cur_hip_id, slot, station.planet,
           station.type, station.part_count, station.radius, station.texture, distance,
           mt_dot_product(station.up, to_body) / distance);
    for (int i = 0; i < station.part_count; ++i) {
        const SDT_component& part = station.world_parts[i];
        printf("part\t%d\t%d\t%.2f\t%.2f\t%.2f\t%d\n", part.type, part.pass, part.position.x, part.position.y,
               part.position.z, part.y_angle);
    }
    for (const ECT_group& group : EC_GROUP)
        for (int i = group.first; i < group.first + group.used; ++i) {
            const ECT_market_item &own = station.market.items[i], &planet = body.market.items[i];
            printf("item\t%d\t%d\t%d\t%d\t%d\n", own.price, own.stock, planet.price, planet.stock,
                   planet.surplus);
        }
}

// station-list TICKS HIP...: prints the stations of these stars after they have turned for this number of
// ticks.
int inspect_station_list(const Arguments& arguments) {
    d3d_no_window = true;
    scene_start_game();
    for (size_t i = 1; i < arguments.size(); ++i) {
        constexpr uint32_t TIME = 0;  // decides where the bodies are on their orbits
        sl_jump_to_solar_system(find_star(arguments[i]), SL_VISIT, TIME);
        for (int tick = atoi(arguments[0].c_str()); tick > 0; --tick) hwst_rotate_stations();
        for (int slot = 0; slot < HWST_MAX_STATIONS; ++slot)
            if (hwst_stations[slot].in_use) print_station(slot);
    }
    return 0;
}
