#include "designers/tree_designer.h"

#include <algorithm>
#include <cstring>

#include "base/utility.h"
#include "designers/designers.h"
#include "render/render.h"

VET_vegetation_entry vewn_tree;
int32_t vewn_level_shown;
DCT_ship_view vewn_view;
WNT_win* vewn_windows[1];
static char report[sizeof ve_tree_report];  // text about the tree, for the window

enum { CHOICE, VIEW, REPORT };   // panes: choice of type and level, view buttons, text about the tree
constexpr int TYPE = 10;         // slot of the slider for the type
constexpr int FIRST_LEVEL = 20;  // slot of the first button for a level of detail
// From the finest level of detail to the coarsest. The slots are in another order.
static constexpr struct {
    int slot;
    const char* caption;
} LEVEL_BUTTONS[VE_LEVELS] = {{20, "HI   "}, {22, "MED  "}, {21, "LOW  "}, {23, "TINY "}};

// clang-format off
static const DCT_view_angles VIEW_ANGLES = {
    // x, y, z
    {      0, DC_KEEP,       0},  // rotate
    {DC_KEEP, DC_KEEP, DC_KEEP},  // 3D
    { 90'000, 180'000,       0},  // top
    { 90'000,       0,       0},  // bottom
    {      0,  90'000,       0},  // side
    {      0, 180'000,       0},  // front
    {      0,       0,       0},  // rear
};
// clang-format on

// ---- the tree

// A sphere around the tree at all levels of detail. It decides where the tree is drawn, so that the tree
// doesn't jump when the player chooses another level.
static MTT_vector sphere_middle;
static double sphere_radius;

static void measure_tree() {
    const INT_d3d_poly_def* finest = sp_find_model(vewn_tree.lods[0].poly_index);
    // The origin is at the foot of the tree, and y points down. So the radius of a model, the greatest
    // distance of a vertex from the origin, is about the height of the tree.
    sphere_middle = {0, finest ? -finest->radius / 2 : 0, 0};
    sphere_radius = 0;
    for (const VET_lod& lod : vewn_tree.lods) {
        const INT_d3d_poly_def* model = sp_find_model(lod.poly_index);
        for (int i = 0; model && i < model->vertex_count; ++i) {
            const D3DT_vertex& v = model->vertices[i];
            sphere_radius = std::max(sphere_radius, double(mt_det_distance(sphere_middle, {v.x, v.y, v.z})));
        }
    }
}

void vewn_create_tree() {
    ve_create_tree(vewn_tree, VE_RANDOMISE, 0, 0, 0, 1);  // upright (all angles 0), in the usual size
    strcpy(report, ve_tree_report);
    measure_tree();
}

void ve_draw_vegetation() {
    ds_start_scene();
    dc_turn_view(vewn_view);  // only if the player has chosen "rotate"
    // White, with faint highlights. The colours are diffuse, ambient, specular and emissive.
    d3d_set_material({{1, 1, 1, 0.5f}, {1, 1, 1, 1}, {0.2f, 0.2f, 0.2f, 0.2f}, {}, 50});
    d3d_set_light(d3d_make_point_light({}, 1, 0.3f));  // at the camera
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);     // leaves are seen from both sides
    rn_set_blending(D3D_BLEND_ONE, D3D_BLEND_ZERO);    // opaque
    RNT_poly_object tree;
    tree.model = vewn_tree.lods[vewn_level_shown].poly_index;
    tree.x_angle = vewn_view.x_angle;
    tree.y_angle = vewn_view.y_angle;
    tree.z_angle = vewn_view.z_angle;
    tree.position = ds_place_model(sphere_middle, sphere_radius, tree.x_angle, tree.y_angle, tree.z_angle);
    tree.address = D3D_ADDRESS_MIRROR;  // the texture repeats beyond its edges, mirrored
    rn_render_poly_colour_key(tree);    // leaves out the black texels between the leaves
}

// ---- the window

static void vewn_main_win_cb(int pane, int component) {
    WNT_pane& p = vewn_windows[0]->panes[pane];
    if (pane == VIEW) return dc_use_view_control(p, component, vewn_view, VIEW_ANGLES);
    if (component == TYPE) return vewn_create_tree();
    vewn_level_shown = p.components[component].item;
    wn_choose_option(p, FIRST_LEVEL, FIRST_LEVEL + VE_LEVELS - 1, component);
}

void vewn_create_windows() {
    vewn_tree = {};
    vewn_tree.param.tree_type = 0;  // an empty design has the type VE_FREE, which the slider can't show
    vewn_level_shown = 0;
    vewn_view = {.x_angle = 0};  // the tree is seen from the side, not slightly from above

    WNT_win& win = *(vewn_windows[0] = wn_new_window("vewn_main_win"));
    // Position and size, then the smallest and the largest size that the player can give the window.
    wn_set_window(win, "MAIN", {20, 20, 360, 530}, WN_LEAST_SIZE, {360, 550});
    WNT_pane& p = wn_add_components(win, CHOICE, {20, 20, 320, 100}, WN_FRAMED, vewn_main_win_cb);
    wn_add_slider(p, TYPE, "TREE TYPE", 10, 20, 200, &vewn_tree.param.tree_type, 0, VE_TREE_TYPES - 1, 1);
    for (int level = 0; level < VE_LEVELS; ++level) {
        const auto [slot, caption] = LEVEL_BUTTONS[level];
        wn_add_option(p, slot, caption, 10 + 70 * level, 50, level == vewn_level_shown).item = level;
    }
    dc_create_ship_view_pane(win, VIEW, vewn_view, DC_WITHOUT_LANDING_GEAR, 20, 340, vewn_main_win_cb);
    wn_add_text(win, REPORT, {20, 140, 310, 180}, WN_FRAMED, report);
    wn_link_windows(vewn_windows, 1);
}

void vewn_draw_design_win() {
    UT_TRACE("Start Drawing Options");
    ds_draw_window_table(vewn_windows);
}

bool vewn_get_user_input() {
    return wn_table_get_user_input(vewn_windows, 1);
}
