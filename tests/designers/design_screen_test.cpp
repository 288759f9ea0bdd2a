// The design screen and its window for designing cylinders, used with keys and mouse.
#include "designers/cylinder_win.h"
#include "designers/design_win.h"
#include "device/picture/d3d_lib.h"
#include "frame/main_loop.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/hand.h"
#include "screens/screen.h"
#include "support/own_game.h"
#include "support/picture.h"

struct design_screen : testing::Test {
    static inline Own_game* game;
    Hand hand{[] { scene_run_frames(1); }};

    static void SetUpTestSuite() { game = new Own_game; }
    static void TearDownTestSuite() { delete game; }
    void SetUp() override {
        sc_screen_mode = sc_det_docked_screen_mode();
        hand.key(SDL_SCANCODE_F9);
        ASSERT_EQ(sc_screen_mode, SC_DESIGN_MAIN);
    }
    static int count_controls(int pane) {  // returns how many controls the pane has
        const WNT_component* first = sdwn_cyl_comp_win->panes[pane].components;
        return int(std::count_if(first, first + WN_MAX_COMPONENTS, wn_in_use));
    }
};

TEST_F(design_screen, the_c_key_opens_and_closes_the_window_but_not_while_the_options_are_open) {
    EXPECT_TRUE(sdwn_cyl_comp_win->hidden);
    hand.key(SDL_SCANCODE_C, 4);
    EXPECT_FALSE(sdwn_cyl_comp_win->hidden);
    hand.key(SDL_SCANCODE_C);
    EXPECT_TRUE(sdwn_cyl_comp_win->hidden);
    for (SDL_Scancode key : {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_C, SDL_SCANCODE_ESCAPE}) hand.key(key);
    EXPECT_TRUE(sdwn_cyl_comp_win->hidden);
}

// F9 opens and closes the design screen.
TEST_F(design_screen, opening_the_screen_again_resets_the_design) {
    const WNT_win *window = sdwn_cyl_comp_win, *bar = sdwn_menubar_win;
    hand.key(SDL_SCANCODE_C);
    ASSERT_TRUE(scene_use_control(*sdwn_cyl_comp_win, "1:11=50"));
    EXPECT_EQ(sdwn_cyl_design.component.width[0], 50);
    hand.key(SDL_SCANCODE_F9);
    EXPECT_EQ(sc_screen_mode, SC_DOCKED);
    hand.key(SDL_SCANCODE_F9);
    EXPECT_EQ(sdwn_cyl_comp_win, window);
    EXPECT_EQ(sdwn_menubar_win, bar);
    EXPECT_TRUE(sdwn_cyl_comp_win->hidden);
    EXPECT_EQ(sdwn_cyl_design.component.width[0], 0);
}

TEST_F(design_screen, each_vertex_has_its_own_row_of_controls) {
    hand.key(SDL_SCANCODE_C);
    constexpr const char *PROFILE_TAB = "0:10", *TEXTURE_TAB = "0:11";
    // Each vertex of the profile has a row with two controls; above them is the number of vertices.
    for (const char* word : {PROFILE_TAB, "1:0=3"}) ASSERT_TRUE(scene_use_control(*sdwn_cyl_comp_win, word));
    EXPECT_EQ(count_controls(1), 1 + 2 * 3);
    ASSERT_TRUE(scene_use_control(*sdwn_cyl_comp_win, "1:0=5"));
    EXPECT_EQ(count_controls(1), 1 + 2 * 5);
    ASSERT_TRUE(scene_use_control(*sdwn_cyl_comp_win, TEXTURE_TAB));
    EXPECT_EQ(count_controls(1), 0);
    EXPECT_EQ(count_controls(2), 9);
}

TEST_F(design_screen, the_preview_shows_the_profile_in_its_full_size) {
    hand.key(SDL_SCANCODE_C);
    // Vertices of the profile, and where the preview must mark them.
    const struct {
        float height, length;
        int x, y;
    } points[] = {{0, 0, 10, 399}, {-2, -1, 46, 359}, {-4, -6, 226, 319}, {0, -10, 370, 399}};
    SDT_poly_def& profile = sdwn_cyl_design.profile;
    for (const auto& p : points) profile.vertices[profile.vertex_count++] = {0, p.height, p.length};
    sc_draw_view_scene();
    WNT_pane& preview = sdwn_cyl_comp_win->panes[4];
    preview.width = preview.max_width;  // the whole preview, even if the window has been cut
    preview.height = preview.max_height;
    preview.draw_2d(preview, 0, 0);
    for (const auto& p : points) {
        EXPECT_EQ(picture_pixel(p.x - 3, p.y - 2), 0xdfdf) << p.x;
        EXPECT_EQ(picture_pixel(p.x - 3, p.y + 3), 0xdfdf) << p.x;
    }
}

TEST_F(design_screen, the_menu_opens_the_alphabet_and_a_key_leads_back) {
    hand.click(150, 8);
    hand.click(150, 27);
    EXPECT_EQ(sc_screen_mode, SC_ALPHABET_DESIGNER);
    hand.key(SDL_SCANCODE_F9);
    EXPECT_EQ(sc_screen_mode, SC_DESIGN_MAIN);
}
