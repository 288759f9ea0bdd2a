#include "starmap/life_pages.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "life/animals/animation.h"
#include "life/animals/render_animal.h"
#include "life/plants/vegetation.h"
#include "render/projection.h"
#include "render/render.h"
#include "starmap/body_view.h"
#include "ui/language.h"
#include "ui/win_build.h"
#include "ui/win_util.h"

static void add_buttons(WNT_pane& list, int first, int count, const char* caption_format, int x) {
    for (int i = 0; i < count; ++i) {
        char caption[WN_CAPTION + 1];
        snprintf(caption, sizeof caption, ln_text(caption_format), i + 1);
        constexpr int TOP = 10, STEP = 20, WIDTH = 100;  // pixels
        wn_add_push_button(list, first + i, caption, x, TOP + STEP * i, WIDTH);
    }
}

static void light_button(WNT_pane& list, int chosen) {
    for (int i = 0; i < WN_MAX_COMPONENTS; ++i) list.components[i].lit = i == chosen;
}

// ---- flora

VET_vegetation_entry gl_preview_plant;
static MTT_vector plant_place;  // where the chosen plant stands, relative to the camera

// Returns the distance from which all of a plant can be seen while it turns about its upright axis (z).
// `middle` is the z of the plant's middle. At a distance of 1, the camera sees everything up to
// WN_VIEW_TANGENT above and below the middle of the view, and a little more to each side.
static double det_plant_distance(const INT_d3d_poly_def& model, float middle) {
    constexpr double MARGIN = 1.08;                          // leaves some room above and below the plant
    double distance = 0.6 * model.radius / WN_VIEW_TANGENT;  // never nearer, whatever the plant's shape is
    for (int i = 0; i < model.vertex_count; ++i) {
        const D3DT_vertex& v = model.vertices[i];
        const double from_axis = std::hypot(v.x, v.y);
        // As the plant turns, the vertex moves on a circle around the axis. `for_front` is the distance from
        // which the vertex is in the view when it is nearest. At the distance `for_side`, the circle is as
        // wide as the view is high, so it fits: the view is wider than high.
        const double for_front = from_axis + MARGIN * fabs(v.z - middle) / WN_VIEW_TANGENT,
                     for_side = from_axis / WN_VIEW_TANGENT;
        distance = std::max({distance, for_front, for_side});
    }
    return distance;
}

// In the plant's model z points down, in the view y does.
static MTT_vector det_plant_place(const INT_d3d_poly_def& model) {
    const auto [top, bottom] =
        std::minmax_element(model.vertices, model.vertices + model.vertex_count,
                            [](const D3DT_vertex& a, const D3DT_vertex& b) { return a.z < b.z; });
    const float middle = (top->z + bottom->z) / 2;
    return {0, -middle, float(det_plant_distance(model, middle))};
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
    // lods[0] is the plant's finest model.
    if (const INT_d3d_poly_def* model = sp_find_model(gl_preview_plant.lods[0].poly_index))
        plant_place = det_plant_place(*model);
}

void gl_draw_plant(int32_t turn) {
    const RNT_restore_states at_end;
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    RNT_poly_object plant;
    plant.model = gl_preview_plant.lods[0].poly_index;
    plant.position = plant_place;
    plant.x_angle = 90'000;  // upright
    plant.y_angle = turn;
    rn_render_poly_colour_key(plant);
}

// ---- fauna

SDANT_animal_design gl_preview_animal;
static SDANT_anim_slot animal_gait = {&gl_preview_animal.animal, 0, SDAN_STAND, 0};
static MTT_vector animal_place;  // where the chosen animal stands, relative to the camera

static SDANT_motion_id det_show_gait(const SDANT_animal& animal) {
    if (sdan_is_flier(animal)) return SDAN_FLY;
    return animal.type == SDAN_SLOPING || animal.type == SDAN_HOOFED ? SDAN_WALK : SDAN_RUN;
}

// While the animal moves, it stays within an upright cylinder. Returns the least distance at which the view
// shows all of this cylinder. `low` is how far below the middle of the view the animal stands.
static double det_distance_of_cylinder(const RNANT_extent& cylinder, float low) {
    constexpr double MARGIN = 1.04;  // leaves some room between the animal and the edges of the view
    // How far the camera sees up and sideways from the middle of the view, at a distance of 1
    const double half_height = WN_VIEW_TANGENT / MARGIN,
                 half_width = half_height * GL_LARGE_VIEW / wnut_det_view_height(GL_LARGE_VIEW);
    // At this distance, the sides of the cylinder touch the left and right edges of the view.
    const double for_sides = cylinder.radius * std::hypot(1, half_width) / half_width;
    // The ends of the cylinder, measured down from the middle of the view
    const float bottom = cylinder.bottom + low, top = cylinder.top + low;
    const float reach = std::max(bottom, -top);
    // At this distance, the front of the cylinder touches the upper or lower edge of the view.
    const double for_front = cylinder.radius + reach / half_height;
    return std::max(for_sides, for_front);
}

static MTT_vector det_animal_place(SDANT_animal& animal, uint8_t motion) {
    const float low = 0.2f * animal.radius;
    // At this distance, a ball with the animal's radius is as high as the view. Nearer, the animal would look
    // too large.
    const double nearest = double(animal.radius) / WN_VIEW_TANGENT;
    const double distance = det_distance_of_cylinder(rnan_det_animal_extent(animal, motion), low);
    return {0, low, float(std::max(nearest, distance))};
}

void gl_show_fauna_page(WNT_pane& list, int32_t hip, int body) {
    add_buttons(list, GL_FIRST_ANIMAL, SDAN_PLANET_ANIMALS, "Animal %d", 10);
    gl_choose_animal(list, GL_FIRST_ANIMAL, hip, body);
}

void gl_choose_animal(WNT_pane& list, int component, int32_t hip, int body) {
    const int number = component - GL_FIRST_ANIMAL;
    if (number < 0 || number >= SDAN_PLANET_ANIMALS) return;
    light_button(list, component);
    sdan_create_planet_animal(hip, body, number, gl_preview_animal);
    animal_gait.motion = det_show_gait(gl_preview_animal.animal);
    animal_place = det_animal_place(gl_preview_animal.animal, animal_gait.motion);
}

void gl_draw_animal(int32_t turn) {
    sdan_animate_animal(animal_gait);
    rnan_render_animal(gl_preview_animal.animal, animal_place, RN_FINEST, 0, turn, 0);
}
