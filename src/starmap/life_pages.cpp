#include "starmap/life_pages.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "life/plants/vegetation.h"
#include "render/render.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

// A column of buttons with the word and their numbers from 1.
static void add_buttons(WNT_pane& list, int first, int count, const char* caption_format, int x) {
    for (int i = 0; i < count; ++i) {
        char caption[WN_CAPTION + 1];
        snprintf(caption, sizeof caption, ln_text(caption_format), i + 1);
        wn_add_push_button(list, first + i, caption, x, 10 + 20 * i, 100);
    }
}

static void light_button(WNT_pane& list, int chosen) {
    for (int i = 0; i < WN_MAX_COMPONENTS; ++i) list.components[i].lit = i == chosen;
}

// ---- flora

VET_vegetation_entry gl_preview_plant;
static MTT_vector plant_place;

// In the middle of the view, and far enough for all of it to show however it turns.
static MTT_vector det_plant_place(const INT_d3d_poly_def& model) {
    constexpr double MARGIN = 1.08;
    const auto [top, bottom] =
        std::minmax_element(model.vertices, model.vertices + model.vertex_count,
                            [](const D3DT_vertex& a, const D3DT_vertex& b) { return a.z < b.z; });
    const float middle = (top->z + bottom->z) / 2;
    double distance = 0.6 * model.radius / WN_VIEW_TANGENT;
    for (int i = 0; i < model.vertex_count; ++i) {
        const D3DT_vertex& v = model.vertices[i];
        const double reach = std::hypot(v.x, v.y);
        distance = std::max(
            {distance, reach + MARGIN * fabs(v.z - middle) / WN_VIEW_TANGENT, reach / WN_VIEW_TANGENT});
    }
    return {0, -middle, float(distance)};
}

void gl_show_flora_page(WNT_pane& list, int32_t hip, int body) {
    add_buttons(list, GL_FIRST_TREE, VE_PLANET_TREES, "Tree %d", 10);
    add_buttons(list, GL_FIRST_PLANT, VE_PLANET_PLANTS, "Plant %d", 170);
    gl_choose_plant(list, GL_FIRST_TREE, hip, body);
}

void gl_choose_plant(WNT_pane& list, int component, int32_t hip, int body) {
    const int tree = component - GL_FIRST_TREE, plant = component - GL_FIRST_PLANT;
    if (tree >= 0 && tree < VE_PLANET_TREES)
        ve_create_planet_tree(hip, body, tree, gl_preview_plant);
    else if (plant >= 0 && plant < VE_PLANET_PLANTS)
        ve_create_planet_plant(hip, body, plant, gl_preview_plant);
    else
        return;
    light_button(list, component);
    if (const INT_d3d_poly_def* model = sp_find_model(gl_preview_plant.lods[0].poly_index))
        plant_place = det_plant_place(*model);
}

void gl_draw_plant(int32_t turn) {
    const RNT_keep_states keep;
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    RNT_poly_object plant;
    plant.model = gl_preview_plant.lods[0].poly_index;
    plant.position = plant_place;
    plant.x_angle = 90'000;  // upright
    plant.y_angle = turn;
    rn_render_poly_colour_key(plant);
}
