// inspect_cities.cpp: commands that list and draw the types of buildings of a star system, and the cities of
// a planet.
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "device/picture/bmp.h"
#include "galaxy/jump.h"
#include "inspect.h"
#include "render/projection.h"
#include "render/render.h"
#include "scenes/cities.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "sheet.h"
#include "structures/buildings/render_building.h"

// ---- buildings

// Cells of the picture with all types of building
constexpr int COLUMNS = 8, ROWS = (SDBD_TYPES + COLUMNS - 1) / COLUMNS;
constexpr int CELL = 240;  // width and height of a cell, in pixels

static void draw_types() {
    d3d_clear_picture(0x405870);
    D3DT_matrix view;
    d3d_create_world_matrix({0, 0, 0}, 1, 0, 0, 0, view);
    d3d_set_transform(D3D_VIEW, view);
    rn_sun_position = {-1e6f, -1e6f, -1e6f};  // the light comes from the upper left (y points down)
    rn_set_sun_light(1, 1);
    d3d_enable_light(true);
    d3d_set_render_state(D3D_AMBIENT, rn_packed_ambient());
    for (int i = 0; i < SDBD_TYPES; ++i) {
        const SDBDT_building& type = sdbd_build_db[i];
        const SDT_comp_bounds& box = type.whole.bounds;
        // Turns the building so that the viewer looks down at one of its corners. The two directions are as
        // the viewer sees them: x to the right, y down, and z away from the viewer. In the building's model,
        // they are +z and +y.
        int32_t x_angle = 0, y_angle = 0, z_angle = 0;
        const MTT_vector from_roof_to_foot = {0, 0.9f, 0.436f}, along_one_wall = {0.5f, -0.378f, 0.78f};
        mt_det_vector_angles(from_roof_to_foot, &along_one_wall, x_angle, y_angle, z_angle);
        MTT_vector middle = mt_scale_vector(box.low + box.high, 0.5);
        mt_rotate_point(middle, x_angle, y_angle, z_angle);
        const float distance = float(0.5 * mt_det_distance(box.low, box.high) / tan(HALF_FIELD));
        set_cell_view({i % COLUMNS * CELL, i / COLUMNS * CELL, CELL, CELL});
        rnbd_render_building(type, MTT_vector{0, 0, distance} - middle, RN_FINEST, x_angle, y_angle, z_angle);
    }
}

// buildings HIP [FILE.png]: prints the texture of all buildings in the system, and a line for each part of
// each type of building: type, part, type of the part, pass in which it is drawn, x, y, z, triangles and
// area.
int inspect_buildings(const Arguments& arguments) {
    const bool with_picture = arguments.size() > 1;
    d3d_no_window = !with_picture;  // without a picture, the game needn't draw anything
    scene_start_game(COLUMNS * CELL, ROWS * CELL);
    constexpr uint32_t TIME = 0;  // decides where the bodies are on their orbits
    sl_jump_to_solar_system(find_star(arguments[0]), SL_VISIT, TIME);
    printf("texture\t%s\n", strrchr(bm_textures[sdbd_build_texture].path, '/') + 1);
    for (int type = 0; type < SDBD_TYPES; ++type)
        for (int i = 0; i < sdbd_build_db[type].part_count; ++i) {
            const SDT_component& part = sdbd_build_db[type].part[i];
            const Model_size size = scene_measure_model(part.mesh);
            printf("%d\t%d\t%d\t%d\t%.1f\t%.1f\t%.1f\t%d\t%.0f\n", type, i, part.type, part.pass,
                   part.position.x, part.position.y, part.position.z, size.triangles, size.area);
        }
    if (!with_picture) return 0;
    draw_types();
    return save_picture(arguments[1]);
}

// ---- settlements

// cities HIP BODY: prints a line for each settlement: number, "city" or "town", the face of the planet's
// model on which it stands, radius, landing pads, trains, number of buildings, and the types of all
// buildings. Leaves out footings (foundations), whose records follow those of the buildings.
int inspect_cities(const Arguments& arguments) {
    d3d_no_window = true;
    scene_start_game();
    enter_ground(arguments);
    scene_lay_out_cities();
    for (int i = 0; i < frbd_city_db.count(); ++i) {
        const FRBDT_city& city = frbd_city_db.cities[i];
        const int buildings = city.building_count - city.footing_count;
        printf("%d\t%s\t%d\t%.1f\t%d\t%d\t%d\t", i, i < frbd_city_db.city_count ? "city" : "town",
               city.site_face, city.radius, city.pad_count, city.end_train - city.first_train, buildings);
        for (int k = 0; k < buildings; ++k)
            printf(k ? " %d" : "%d", frbd_act_buildings[city.first_building + k].type);
        printf("\n");
    }
    return 0;
}

// city HIP BODY NUMBER DISTANCE SUN FILE.png: draws the settlement NUMBER from this distance. Prints draw
// calls and triangles of the settlements, and the milliseconds for the whole picture.
int inspect_city(const Arguments& arguments) {
    scene_start_game();
    enter_ground(arguments);
    scene_lay_out_cities();
    const int number = atoi(arguments[2].c_str());
    if (number < 0 || number >= frbd_city_db.count()) {
        fprintf(stderr, "inspect: that body has %d settlements\n", frbd_city_db.count());
        return 1;
    }
    scene_view_city(frbd_city_db.cities[number], atof(arguments[3].c_str()), atof(arguments[4].c_str()));
    const D3DT_counts counts = scene_count_city_draws();

    scene_wait_for_drawing();  // so that only the next picture is measured
    const double milliseconds = scene_time(scene_finish_world);
    printf("%u\t%u\t%.1f\n", counts.draws, counts.triangles, milliseconds);
    return save_picture(arguments[5]);
}
