// Tests what holds for all designers, the screens on which the player designs ships, textures, buildings and
// so on.
#include "designers/designers.h"

#include "designers/ship/ship_designer.h"
#include "player/screen_mode.h"
#include "shipgen/ship_design.h"
#include "support/designers.h"
#include "support/models.h"
#include "ui/win_local.h"

struct designers : Designer_test {};

// Designing draws random numbers. They must not come from the world's generator, or the world would change.
TEST_F(designers, have_random_numbers_of_their_own) {
    ct_paused = 1;  // so that the world itself draws no random numbers
    const uint32_t state = mt_random_state;
    for (const DST_designer& designer : ds_designers()) {
        ds_enter(designer.mode);
        scene_run_frames(3);
        EXPECT_EQ(mt_random_state, state) << designer.mode;
    }
    ds_enter(SC_SHIP_DESIGNER);
    int x, y;
    constexpr int GENERATE = 7;
    ASSERT_TRUE(scene_reach_control(*sdshwn_main_win, 0, GENERATE, x, y));
    for (int i = 0; i < 2; ++i) {
        const float radius = sdsh_ship_temp.hull_radius;
        hand.click(x, y);
        EXPECT_NE(sdsh_ship_temp.hull_radius, radius);
    }
    EXPECT_EQ(mt_random_state, state);
    ct_paused = 0;
}

// Chooses this type of animal and runs a frame, if this is the designer of animals.
static void choose_animal(const DST_designer& designer, int type) {
    if (designer.mode != SC_ANIMAL_DESIGNER) return;
    EXPECT_TRUE(scene_set_control(scene_find_designer_window("MAIN WINDOW"), 0, 10, type));
}

// Opens a designer with the same random numbers at every call, so that it always makes the same models.
static void open_with_fixed_random_numbers(const DST_designer& designer) {
    const DST_own_state own;  // while it exists, random numbers are those of the designers, not of the world
    mt_reseed(1);
    if (designer.enter) designer.enter();
}

static auto count_textures() {
    return std::ranges::count_if(bm_textures, [](const BMT_texture& t) { return t.texture; });
}

// Visits each designer a hundred times. Each visit makes a new design: it presses REGENERATE or APPLY, or
// chooses another type of animal. The models and textures of the old design must be deleted.
TEST_F(designers, use_no_more_models_after_a_hundred_visits_than_after_one) {
    for (const DST_designer& designer : ds_designers()) {
        const auto visit = [&](int number) {
            ds_enter(designer.mode);
            press_buttons(designer, [](std::string_view c) { return c == "REGENERATE" || c == "APPLY"; });
            choose_animal(designer, 1 + number % 5);
            scene_run_frames(1);
        };
        const auto open_and_count = [&] {
            open_with_fixed_random_numbers(designer);
            choose_animal(designer, 0);
            return std::pair(count_models(), count_textures());
        };
        visit(0);
        const auto first = open_and_count();
        for (int i = 0; i < 100; ++i) visit(i);
        EXPECT_EQ(open_and_count(), first) << designer.mode;
    }
}

// If two controls set the same variable, one of them doesn't do what its caption says.
TEST_F(designers, have_no_two_controls_for_the_same_value) {
    for (const DST_designer& designer : ds_designers()) {
        ds_enter(designer.mode);
        for (const WNT_win* win : designer.windows) expect_own_values(*win);
    }
    ds_enter(SC_TEXTURE_DESIGNER);
    // The type of a layer decides which controls there are. These buttons choose the type ("PANE:CONTROL").
    constexpr const char *VORONOI = "1:6", *GAS_BANDS = "1:70", *TERRAIN = "1:7", *PERLIN = "1:5";
    for (const char* type : {VORONOI, GAS_BANDS, TERRAIN, PERLIN}) {
        use("TEXTURE 1", {type});
        expect_own_values(scene_find_designer_window("TEXTURE 1"));
    }
}

// Windows can be larger than the picture. Each control must then be reached by scrolling.
TEST_F(designers, can_be_used_completely_on_a_small_screen) {
    for (const DST_designer& designer : ds_designers()) {
        ds_enter(designer.mode);
        for (WNT_win* win : std::vector(designer.windows.begin(), designer.windows.end())) {
            scene_show_only(*win);
            scene_run_frames(1);
            for (int pane = 0; pane < WN_PANES; ++pane)
                for (int slot = 0; win->panes[pane].kind == WN_COMPONENTS && slot < WN_MAX_COMPONENTS;
                     ++slot) {
                    int x, y;
                    if (!wn_takes_mouse(win->panes[pane].components[slot])) continue;
                    EXPECT_TRUE(scene_reach_control(*win, pane, slot, x, y))
                        << win->name << " " << pane << ":" << slot;
                }
        }
    }
}
