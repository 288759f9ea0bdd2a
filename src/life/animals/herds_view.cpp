// Finds out which animals are near enough to be moved, which can be hit, and which are visible. Draws the
// visible animals.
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
    int detail;  // 0 (finest) to 3
};
}  // namespace
static Visible* visible;  // the animals that fran_render_animal will draw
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

static int det_detail(double pixels) {
    return pixels < 20 ? 3 : pixels < 35 ? 2 : pixels < 45 ? 1 : 0;
}

void fran_cull_animal() {
    UT_PERF("fran_cull_animal");
    constexpr double LARGEST = 150;  // no animal has a larger radius
    constexpr double NEAR = 10'000;  // distance from the camera within which an animal can be hit
    UT_TRACE("Start Cull Animal %d TICK %u", fran_active.count, main_frame_ms);
    const bool main_view = !rn_view.in_window;
    // Beyond this distance, even the largest animal would be too small on the screen: the player chooses from
    // which size on animals are drawn.
    const double smallest = op_user_options.min_animal_size;  // pixels
    const auto range = float(LARGEST * rn_view.focal_length / smallest);
    visible_count = 0;
    if (main_view) fran_near_count = 0;
    int in_range = 0;
    for (int i = 0; i < fran_active.count; ++i) {
        FRANT_animal& animal = fran_active.animals[i];
        const MTT_vector offset = animal.position - sc_camera_pos;
        const bool awake =
            fabsf(offset.x) < range && fabsf(offset.y) < range && fabsf(offset.z) < range && !animal.dead;
        if (main_view) animal.awake = awake;  // views in windows don't change what moves and what can be hit
        if (!awake) continue;
        ++in_range;
        if (main_view && mt_dot_product(offset, offset) < NEAR * NEAR)
            fran_near_animals[fran_near_count++] = &animal;
        const double pixels = scpj_det_screen_radius(offset, animal.slot.animal->radius, smallest);
        if (pixels > 0) visible[visible_count++] = {&animal, det_detail(pixels)};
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
        // Animations, too, move on only once in each frame.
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
