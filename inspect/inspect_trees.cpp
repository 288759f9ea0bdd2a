// inspect_trees.cpp: commands that show the trees and plants of a planet: their designs, and a forest.
#include <cmath>
#include <cstdio>

#include "device/picture/shader_lib.h"
#include "inspect.h"
#include "life/plants/surface_vegetation.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "sheet.h"

constexpr int CELL = 160;             // width and height of a picture, in pixels
constexpr int COLUMNS = 3, ROWS = 7;  // designs side by side and below each other on the sheet

// Prints a line about the design of a tree or plant: "tree" or "plant", number, type, type of bark, size,
// height and width with all leaves, and the number of triangles at each of the four levels of detail. The
// last value is the next random number: if it has changed, the game now creates the design in another way.
static void print_design(const char* kind, int number, const VET_vegetation_entry& design) {
    const VET_tree_param& p = design.param;
    printf("%s\t%d\t%d\t%d\t%.2f\t%.1f\t%.1f", kind, number, p.tree_type, p.bark_type, p.size, p.leaf_height,
           p.leaf_width);
    for (const VET_lod& lod : design.lods) printf("\t%d", lod.d3d_vertices / 3);
    printf("\t%d\n", mt_random());
}

// Draws the design at its four levels of detail, side by side. `place` is 0 for the first design, 1 for the
// second, and so on; they fill the sheet column by column. The numbers for the size and distance of the
// design were tuned by eye.
static void draw_design(int place, const VET_vegetation_entry& design) {
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_AMBIENT, 0x606060);
    const float radius = 10 * design.param.size;
    RNT_poly_object object;
    object.position = {0, design.param.leaf_height / 2, float(0.85 * radius / tan(HALF_FIELD))};
    object.x_angle = 75'000;  // sets the model upright, and tips it, so that it is seen from a little above
    for (int level = 0; level < VE_LEVELS; ++level) {
        set_cell_view({(place / ROWS * VE_LEVELS + level) * CELL, place % ROWS * CELL, CELL, CELL});
        object.model = design.lods[level].poly_index;
        rn_render_poly_colour_key(object);
    }
}

// trees HIP BODY [FILE.png]: prints all designs of trees and plants on the planet, and draws them. A design
// depends only on star, body and the design's number.
int inspect_trees(const Arguments& arguments) {
    const bool with_picture = arguments.size() > 2;
    d3d_no_window = !with_picture;
    start_picture(COLUMNS * VE_LEVELS * CELL, ROWS * CELL);
    sh_load_shaders();
    ve_init();
    const int hip = atoi(arguments[0].c_str()), body = atoi(arguments[1].c_str());
    VET_vegetation_entry design;
    for (int i = 0; i < VE_PLANET_TREES + VE_PLANET_PLANTS; ++i) {
        const bool tree = i < VE_PLANET_TREES;
        const int number = tree ? i : i - VE_PLANET_TREES;
        (tree ? ve_create_planet_tree : ve_create_planet_plant)(hip, body, number, design);
        print_design(tree ? "tree" : "plant", number, design);
        draw_design(i, design);
    }
    return with_picture ? save_picture(arguments[2]) : 0;
}

// forest HIP BODY LAT LON HEIGHT FILE.png: draws the trees that stand at a place, seen from this height above
// the ground. Prints how many trees there are, how many trees and plants are visible, draw calls and
// triangles for them, and the milliseconds for the whole picture.
int inspect_forest(const Arguments& arguments) {
    scene_start_game();
    enter_ground(arguments);
    constexpr double PITCH_DOWN = 10, SUN_HEIGHT = 60;  // degrees
    scene_view_ground(read_ground_place(arguments, 2), atof(arguments[4].c_str()), PITCH_DOWN, SUN_HEIGHT);
    const double milliseconds = time_ground_frame();
    const int result = save_picture(arguments[5]);

    // Draws only the trees and plants, to count their triangles.
    const D3DT_counts before = d3d_counts;
    const FRVET_counts shown = frve_cull_vegetation();
    frve_render_vegetation();
    printf("%d\t%d\t%d\t%u\t%u\t%.1f\n", frve_trees.count, shown.trees, shown.plants,
           d3d_counts.draws - before.draws, d3d_counts.triangles - before.triangles, milliseconds);
    return result;
}
