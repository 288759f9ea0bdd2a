// inspect_ships.cpp: commands that draw spacecraft: new random ships of each type, and the ships of the ship
// templates.
#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/system.h"
#include "device/picture/bmp_list.h"
#include "frame/init_designs.h"
#include "inspect.h"
#include "mesh/vertices.h"
#include "render/render.h"
#include "render/render_ship.h"
#include "sheet.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "ships/hw_ship_comps.h"
#include "weapons/sys_weapon_design.h"

namespace {

struct View {
    // Angles of the camera: down from the horizon, and around the ship. Thousandths of a degree.
    int32_t x_angle, y_angle;
};
constexpr View QUARTER = {25'000, 215'000}, SIDE = {0, 270'000}, BELOW = {335'000, 325'000},
               TOP = {90'000, 270'000};

// Starts only the parts of the game that are needed to create and draw ships.
void start(int width, int height) {
    start_picture(width, height);
    rn_init();
    d3d_set_render_state(D3D_AMBIENT, 0x606060);
    sd_init_design_library();
    sdwd_init();
}

// Creates a random ship in sdsh_ship_temp.
void create_ship(int type, int seed) {
    sdshwn_ship_type = type;
    mt_seed_random(seed);
    sdsh_create_ship();
}

// Returns the box that contains the whole ship with its flames, in the frame of the camera. `view` is the
// matrix that turns world coordinates into those of the camera.
SDT_box det_extent(const SDSHT_ship& ship, const D3DT_matrix& view) {
    constexpr float FLAME = 7;  // length of a flame, in widths of its engine
    D3DT_matrix transforms[SDSH_MAX_COMPS];
    hwsh_det_comp_places(ship, transforms);
    std::vector<MTT_vector> points;
    for (uint32_t i = 0; i < ship.comp_count; ++i) {
        const SDSHT_ship_comp& comp = ship.comps[i];
        const D3DT_matrix m = transforms[i] * view;  // from the component's own frame to that of the camera
        // Adds a point that is given in the component's own frame.
        const auto add = [&](float x, float y, float z) {
            const auto at = [&](int c) { return x * m.m[0][c] + y * m.m[1][c] + z * m.m[2][c] + m.m[3][c]; };
            points.push_back({at(0), at(1), at(2)});
        };
        const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh));
        // The component types from SDSH_FLAME on are flames. Of a flame, adds only the point at its end, and
        // leaves out the flames of retro engines.
        if (comp.type == SDSH_FLAME || comp.type == SDSH_BOOSTER_FLAME) add(0, 0, -FLAME * comp.scale);
        if (!model || comp.type >= SDSH_FLAME) continue;
        for (int k = 0; k < model->vertex_count; ++k)
            add(model->vertices[k].x, model->vertices[k].y, model->vertices[k].z);
    }
    return sd_det_vertex_bounds(int(points.size()), points.data());
}

constexpr int EDGE = 600;  // width and height of each of the four pictures of a ship

// Draws the ship with its landing legs out.
void draw_ship(SDSHT_ship& ship, const D3DT_view_port& port, const View& view) {
    ship.front_legs.angle = ship.front_legs.angle_limit;
    ship.rear_legs.angle = ship.rear_legs.angle_limit;

    // Moves the camera back until all of the ship is seen.
    d3d_set_view_transform({}, view.x_angle, view.y_angle, 0);
    const SDT_box box = det_extent(ship, d3d_states().transforms[D3D_VIEW]);
    const float half_size = std::max(box.max_x - box.min_x, box.max_y - box.min_y) / 2;
    constexpr double MARGIN = 1.05;  // leaves some room around the ship
    // The distance is measured from the near end of the ship (min_z), which appears largest.
    const double distance = MARGIN * half_size / tan(HALF_FIELD) - box.min_z;
    MTT_vector camera = {(box.min_x + box.max_x) / 2, (box.min_y + box.max_y) / 2, float(-distance)};
    mt_rotate_point(camera, view.x_angle, view.y_angle, 0);
    set_cell_view(port);
    d3d_set_view_transform(camera, view.x_angle, view.y_angle, 0);

    D3DT_light light = d3d_states().light;
    light.direction = {0.5f, 0.7f, 0.6f};  // the light comes from above the camera, a little from the left
    mt_rotate_point(light.direction, view.x_angle, view.y_angle, 0);
    d3d_set_light(light);
    constexpr float ACCELERATION = 0.05f, SPEED = 1;  // the length of the flames depends on both
    rnsh_render_comp_ship(ship, {}, 0, 0, 0, ACCELERATION, SPEED);
}

int draw_sides(SDSHT_ship& ship, const std::string& file) {
    const View views[] = {QUARTER, SIDE, BELOW, TOP};
    for (int i = 0; i < 4; ++i) draw_ship(ship, {i % 2 * EDGE, i / 2 * EDGE, EDGE, EDGE}, views[i]);
    return save_picture(file);
}

}  // namespace

// ship TYPE SEED FILE.png: draws a new ship of this type from four sides.
int inspect_ship(const Arguments& arguments) {
    start(2 * EDGE, 2 * EDGE);
    create_ship(atoi(arguments[0].c_str()), atoi(arguments[1].c_str()));
    return draw_sides(sdsh_ship_temp.ship, arguments[2]);
}

// template NAME FILE.png: draws the ship of a ship template from four sides.
int inspect_template(const Arguments& arguments) {
    start(2 * EDGE, 2 * EDGE);
    static SDSHT_ship ship;
    if (sdsh_create_ship_from_file(arguments[0].c_str(), ship)) {
        fprintf(stderr, "inspect: no ship %s\n", arguments[0].c_str());
        return 1;
    }
    return draw_sides(ship, arguments[1]);
}

static Sheet start_sheet(int ships) {
    const Sheet sheet = {.columns = 9, .edge = 210};
    start(sheet.width(), sheet.height(ships));
    return sheet;
}

static void add_ship(Sheet& sheet, SDSHT_ship& ship, const std::string& caption) {
    constexpr size_t LONGEST = 28;  // characters that fit below a cell
    draw_ship(ship, sheet.picture(), QUARTER);
    sheet.end_cell(caption.substr(0, LONGEST));
}

// ships FILE.png: draws a sheet with a new ship of each type.
int inspect_ships(const Arguments& arguments) {
    Sheet sheet = start_sheet(SDSH_TYPES);
    for (int type = 0; type < SDSH_TYPES; ++type) {
        create_ship(type, type + 1);
        add_ship(sheet, sdsh_ship_temp.ship, std::to_string(type) + " " + sdshwn_ship_types[type].name);
    }
    return save_picture(arguments[0]);
}

// templates FILE.png: draws a sheet with the ships of all ship templates. The ships show all skins in turn.
int inspect_templates(const Arguments& arguments) {
    const std::vector<std::string> files = sy_list_files("ship_temps", "sdsh_", ".temp");
    Sheet sheet = start_sheet(int(files.size()));
    for (const std::string& file : files) {
        static SDSHT_ship ship;
        const std::string name = file.substr(5, file.size() - 10);     // without "sdsh_" and ".temp"
        if (sdsh_create_ship_from_file(name.c_str(), ship)) continue;  // the file is bad, and was logged
        ship.skin = ship.skins[sheet.cell % BM_SHIP_SKINS];
        add_ship(sheet, ship, name);
        sdsh_free_ship_poly_defs(ship);
    }
    return save_picture(arguments[0]);
}
