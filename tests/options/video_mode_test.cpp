// Changing the size of the picture while the game runs. Nothing else may change.
#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include <memory>

#include "base/clock.h"
#include "base/memory.h"
#include "base/options.h"
#include "device/picture/init_screen.h"
#include "frame/init_options.h"
#include "frame/main_loop.h"
#include "options/options_win.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/ground.h"
#include "scenes/hand.h"
#include "scenes/options.h"
#include "screens/screen_win.h"
#include "support/own_game.h"
#include "support/picture.h"
#include "surface/drawing/fractal_buffers.h"
#include "world/world.h"

struct video_mode : testing::Test {
    static constexpr int LIST = 60, SAVE = 98, APPLY = 99;  // controls of the window VIDEO OPTIONS
    static constexpr int SMALL = 0, LARGE = 3;              // rows in its list of modes
    static inline std::unique_ptr<Own_game> game;
    static inline Hand hand{main_step};

    static void SetUpTestSuite() { game = std::make_unique<Own_game>(); }
    static void TearDownTestSuite() { game.reset(); }
    void SetUp() override { fly_to_a_still_view(); }
    void TearDown() override { op_options_active = 0; }

    // Changes to the mode in this row of the list. Rows 0, 2 and 3 are 800 x 600, 1024 x 768 and 1152 x 864.
    static void apply(int row) {
        WNT_win& win = *scene_open_options("video");
        ASSERT_TRUE(scene_set_control(win, 0, LIST, row));
        int x, y;
        ASSERT_TRUE(scene_reach_control(win, 0, APPLY, x, y));
        op_input_options.double_click_time = 0;  // clicks that follow each other quickly all count
        hand.click(x, y);
        ASSERT_EQ(d3d_screen_width, d3d_list_modes()[size_t(row)].width);
    }
};

// Returns the world's checksum, the numbers of OpenGL objects and the allocated memory. None of them may
// change with the size of the picture.
static std::vector<uint64_t> det_what_must_stay() {
    uint64_t textures = 0, buffers = 0, targets = 0;
    for (GLuint name = 1; name < 10'000; ++name) {
        textures += glIsTexture(name);
        buffers += glIsBuffer(name);
        targets += glIsFramebuffer(name) + glIsRenderbuffer(name);
    }
    // The checksum includes the clock, which also runs while the options are open.
    main_seconds = 0;
    return {rec_det_world_sum(), textures, buffers, targets, in_malloc_total};
}

// Opens each screen in turn and changes the size of the picture several times, with the options menu.
TEST_F(video_mode, a_change_of_mode_changes_neither_the_world_nor_the_memory_in_use) {
    const struct {
        const char* screen;
        void (*enter)();
    } cases[] = {
        {"flight", [] {}},
        {"solar map", [] { hand.key(SDL_SCANCODE_F1); }},
        {"galactic map", [] { hand.key(SDL_SCANCODE_F2); }},
        {"title", [] { sc_screen_mode = SC_TITLE; }},
        {"docked, in a new game", [] { op_restart_game(); }},
        {"over a planet",
         [] {
             scene_fly_beside();
             // Luna has no animals and no lightning, which would move even while the options are open.
             constexpr int SOL = 0, LUNA = 10;  // Hipparcos number and body number
             scene_enter_ground(SOL, LUNA);
             scene_view_ground({20, 30}, 3'000, 20, 40);  // any place will do
         }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.screen);
        c.enter();
        apply(1);  // the first picture of each screen allocates memory, which doesn't count as a change
        const std::vector<uint64_t> before = det_what_must_stay();
        for (const int size : {0, 1, 0}) apply(size);
        EXPECT_EQ(det_what_must_stay(), before);
        op_toggle_options();  // closes the menu, which apply() has opened
    }
    EXPECT_GT(fr_vb_groups_drawn[0].land_corners, 0) << "the ground is still drawn";
}

// Changes from 800 x 600 to a larger picture and back. The menu, which was moved to the right in the larger
// picture, must come back into sight.
TEST_F(video_mode, changing_the_mode_back_gives_the_same_picture) {
    const auto draw = [] {
        op_video_win->hidden = 1;
        hand.move(600, 400);
        return picture_part(0, 50, 700, 600);  // without the corner that shows the frame rate
    };
    // The game usually paints the texture of a planet in small parts, over many frames. Now it paints the
    // whole texture in a single frame, so that the planets don't change while pictures are compared.
    op_user_options.near_planet_texels = 1'000'000;
    scene_open_options("menu");
    scene_run_frames(4);
    const std::vector<uint32_t> before = draw();
    apply(LARGE);
    op_main_win->x = 880;  // outside of the smaller picture
    apply(SMALL);
    EXPECT_LE(op_main_win->x + op_main_win->width, 800);
    op_main_win->x = 20;  // where the menu was at first
    const std::vector<uint32_t> after = draw();
    int differing = 0;
    for (size_t i = 0; i < before.size(); ++i) differing += after[i] != before[i];
    EXPECT_LT(differing, 500) << "only the streaks of the stars differ";
}

TEST_F(video_mode, only_the_applied_mode_is_saved) {
    apply(2);  // 1,024 x 768
    WNT_win& win = *op_video_win;
    // If the player presses APPLY without having selected another mode, nothing must happen. Applying a mode
    // would set the number of bits to 32, so the test sets another number before.
    op_video_options.bits = 0;
    scene_press_control(win, 0, APPLY);
    EXPECT_EQ(op_video_options.bits, 0);
    op_video_options.bits = 32;

    scene_set_control(win, 0, LIST, LARGE);  // selected, but not applied
    constexpr int SELECTED_MODE = 62;        // slot of the label that shows the selected mode
    EXPECT_STREQ(win.panes[0].components[SELECTED_MODE].caption, "1152 x 864  x 32");
    scene_press_control(win, 0, SAVE);
    op_video_options = {};
    in_load_options();
    EXPECT_EQ(in_det_display_mode().width, 1'024);
}

// A saved game holds the positions of windows. If the player changes the size of the picture before loading,
// they no longer fit: the radar would be in the middle of a larger picture.
TEST_F(video_mode, positions_of_windows_are_loaded_only_for_the_same_picture_size) {
    const auto load = [](const std::string& path) {
        std::string refusal;
        op_options_active = 0;
        EXPECT_EQ(ld_load_game(path.c_str(), refusal), 0) << refusal;
    };
    for (const auto& [saved_in, loaded_in] : {std::pair(SMALL, LARGE), {LARGE, SMALL}}) {
        SCOPED_TRACE(saved_in);
        apply(saved_in);
        scwn_radar_win->x = 100;
        scwn_radar_win->y = 50;
        ASSERT_EQ(sv_save_game(SV_BY_PLAYER), 0);
        const std::string path = sv_last_path;

        apply(loaded_in);
        const int x = scwn_radar_win->x, y = scwn_radar_win->y;
        ASSERT_GT(y, 50);
        load(path);
        EXPECT_EQ(std::pair(scwn_radar_win->x, scwn_radar_win->y), std::pair(x, y));

        apply(saved_in);
        load(path);
        EXPECT_EQ(std::pair(scwn_radar_win->x, scwn_radar_win->y), std::pair(100, 50));
    }
}
