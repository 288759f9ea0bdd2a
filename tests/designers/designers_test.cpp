// What holds for all designers: their random numbers, and what they leave behind.
#include "designers/designers.h"

#include "designers/ship/ship_designer.h"
#include "player/screen_mode.h"
#include "shipgen/ship_design.h"
#include "support/designers.h"
#include "support/models.h"
#include "ui/win_local.h"

struct designers : Designer_test {};

TEST_F(designers, draw_their_own_numbers_while_the_game_is_paused) {
    ct_paused = 1;
    const uint32_t state = mt_random_state;
    for (const DST_designer& designer : ds_designers()) {
        ds_enter(designer.mode);
        scene_run_frames(3);
        EXPECT_EQ(mt_random_state, state) << designer.mode;
    }
    ds_enter(SC_SHIP_DESIGNER);
    int x, y;
    ASSERT_TRUE(scene_reach_control(*sdshwn_main_win, 0, 7, x, y));  // GENERATE
    for (int i = 0; i < 2; ++i) {
        const float radius = sdsh_ship_temp.hull_radius;
        hand.click(x, y);
        EXPECT_NE(sdsh_ship_temp.hull_radius, radius);
    }
    EXPECT_EQ(mt_random_state, state);
    ct_paused = 0;
}

TEST_F(designers, a_hundred_visits_take_no_more_than_one) {
    for (const DST_designer& designer : ds_designers()) {
        const auto choose_animal = [&designer](int type) {
            if (designer.mode != SC_ANIMAL_DESIGNER) return;
            EXPECT_TRUE(scene_set_control(scene_find_designer_window("MAIN WINDOW"), 0, 10, type));
        };
        const auto visit = [&](int number) {
            ds_enter(designer.mode);
            press_buttons(designer, [](std::string_view c) { return c == "REGENERATE" || c == "APPLY"; });
            choose_animal(1 + number % 5);
            scene_run_frames(1);
        };
        const auto count = [&] {
            {
                const DST_own_state own;
                mt_reseed(1);  // the same thing, of as many models
                if (designer.enter) designer.enter();
            }
            choose_animal(0);
            return std::pair(count_models(), std::ranges::count_if(bm_textures, [](const BMT_texture& t) {
                                 return t.texture;
                             }));
        };
        visit(0);
        const auto first = count();
        for (int i = 0; i < 100; ++i) visit(i);
        EXPECT_EQ(count(), first) << designer.mode;
    }
}

TEST_F(designers, each_control_edits_a_value_of_its_own) {
    for (const DST_designer& designer : ds_designers()) {
        ds_enter(designer.mode);
        for (const WNT_win* win : designer.windows) expect_own_values(*win);
    }
    ds_enter(SC_TEXTURE_DESIGNER);
    for (const char* type : {"1:6", "1:70", "1:7", "1:5"}) {  // their settings differ
        use("TEXTURE 1", {type});
        expect_own_values(scene_find_designer_window("TEXTURE 1"));
    }
}

TEST_F(designers, every_control_can_be_reached_on_a_small_screen) {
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
