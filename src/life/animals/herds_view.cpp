// Which animals are awake, near and in sight, and drawing these.
#include <cmath>

#include "base/clock.h"
#include "base/memory.h"
#include "base/options.h"
#include "base/utility.h"
#include "life/animals/herds_local.h"
#include "life/animals/render_animal.h"
#include "player/screen_camera.h"
#include "render/projection.h"

namespace {
struct Visible {
    FRANT_animal* animal;
    int detail;
};
}  // namespace
static Visible* visible;
static int visible_count;

FRANT_animal** fran_near_animals;
int fran_near_count;
FRANT_counts fran_counts;

void fran_init_views() {
    visible = in_malloc_array<Visible>(FRAN_MAX_ANIMALS, "Visible Animal");
    fran_near_animals = in_malloc_array<FRANT_animal*>(FRAN_MAX_ANIMALS, "Near Animal");
}

void fran_empty_views() {
    visible_count = fran_near_count = 0;
}

// `way`: from the camera.
static void add_if_in_sight(FRANT_animal& animal, MTT_vector way) {
    constexpr float NEAREST = 5;
    mt_unrotate_point(way, sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
    if (way.z <= NEAREST) return;
    const double scale = double(rn_view.focal_length) / way.z, radius = animal.slot.animal->radius * scale;
    if (radius <= op_user_options.min_animal_size ||
        fabs(way.x * scale) - radius >= (rn_view.right - rn_view.left) / 2 ||
        fabs(way.y * scale) - radius >= (rn_view.bottom - rn_view.top) / 2)
        return;
    visible[visible_count++] = {&animal, radius < 20 ? 3 : radius < 35 ? 2 : radius < 45 ? 1 : 0};
}

void fran_cull_animal() {
    UT_PERF("fran_cull_animal");
    constexpr double LARGEST = 150;  // radius of an animal
    constexpr double NEAR = 10'000;  // within this it can be hit
    UT_TRACE("Start Cull Animal %d TICK %u", fran_active.count, main_frame_ms);
    const bool main_view = !rn_view.in_window;
    const auto range = float(LARGEST * rn_view.focal_length / op_user_options.min_animal_size);
    visible_count = 0;
    if (main_view) fran_near_count = 0;
    int in_range = 0;
    for (int i = 0; i < fran_active.count; ++i) {
        FRANT_animal& animal = fran_active.animals[i];
        const MTT_vector way = animal.position - sc_camera_pos;
        const bool awake =
            fabsf(way.x) < range && fabsf(way.y) < range && fabsf(way.z) < range && !animal.dead;
        if (main_view) animal.awake = awake;
        if (!awake) continue;
        ++in_range;
        if (main_view && mt_dot_product(way, way) < NEAR * NEAR)
            fran_near_animals[fran_near_count++] = &animal;
        add_if_in_sight(animal, way);
    }
    if (main_view) fran_counts = {in_range, visible_count};
    UT_TRACE("End Cull ANIMAL %d %d out of %d TICK %u", visible_count, in_range, fran_active.count,
             main_frame_ms);
}

void fran_move_animals() {
    UT_PERF("fran_move_animals");
    if (rn_view.in_window) return;
    for (int i = 0; i < fran_active.count; ++i)
        if (fran_active.animals[i].awake) fran_move_animal(fran_active.animals[i]);
}

void fran_render_animal() {
    UT_PERF("fran_render_animal");
    UT_TRACE("Start Render animal : TICK %u", main_frame_ms);
    for (int i = 0; i < visible_count; ++i) {
        FRANT_animal& a = *visible[i].animal;
        if (rn_view.in_window)
            sdan_pose_animal(a.slot);
        else
            sdan_animate_animal(a.slot);
        int32_t x, y, z;
        fran_det_shown_angles(a, x, y, z);
        rnan_add_animal(*a.slot.animal, a.position, visible[i].detail, x, y, z);
    }
    rnan_render_added_animals();
}
