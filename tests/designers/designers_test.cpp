// Rules for all designers, the screens on which the player designs ships, textures, buildings and so on: they
// have random numbers of their own, delete their old models, and each control can be used.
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
    ct_paused = 1;  // so that the world itself draws none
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

// Visits each designer a hundred times. Each visit makes a new design: it presses REGENERATE or APPLY, or
// chooses another type of animal. The models and textures of the old design must be deleted.
TEST_F(designers, use_no_more_models_after_a_hundred_visits_than_after_one) {
    for (const DST_designer& designer : ds_designers()) {
        const auto choose_animal = [&designer](int type) {  // other designers have no such choice
            if (designer.mode != SC_ANIMAL_DESIGNER) return;
            EXPECT_TRUE(scene_set_control(scene_find_designer_window("MAIN WINDOW"), 0, 10, type));
        };
        const auto visit = [&](int number) {
            ds_enter(designer.mode);
            press_buttons(designer, [](std::string_view c) { return c == "REGENERATE" || c == "APPLY"; });
            choose_animal(1 + number % 5);
            scene_run_frames(1);
        };
        // Opens the designer again and returns how many models and textures are in use. This number can
        // depend on the random numbers with which the designer makes a model. So uses the same ones on each
        // call.
        const auto open_and_count = [&] {
            {
                // While `own` exists, random numbers are those of the designers, not those of the world.
                const DST_own_state own;
                mt_reseed(1);
                if (designer.enter) designer.enter();
            }
            // This call also runs a frame of the world, which needs the world's own random numbers again.
            choose_animal(0);
            return std::pair(count_models(), std::ranges::count_if(bm_textures, [](const BMT_texture& t) {
                                 return t.texture;
                             }));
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
    // The buttons that choose the type of a layer. Each type has other controls.
    for (const char* type : {"1:6", "1:70", "1:7", "1:5"}) {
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
