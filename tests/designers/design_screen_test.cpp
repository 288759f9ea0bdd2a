// The design screen (key F9), from which the player reaches other designers, and its window for designing
// cylinders. The tests use both with keys and mouse.
#include "designers/cylinder_win.h"
#include "designers/design_win.h"
#include "device/picture/d3d_lib.h"
#include "frame/main_loop.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/hand.h"
#include "screens/screen.h"
#include "support/control_words.h"
#include "support/own_game.h"
#include "support/picture.h"

// Each test begins with the design screen open and its window closed. The key C opens and closes this window.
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
    // While the options are open, C must not open the cylinder window. ESCAPE opens and closes the options.
    for (SDL_Scancode key : {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_C, SDL_SCANCODE_ESCAPE}) hand.key(key);
    EXPECT_TRUE(sdwn_cyl_comp_win->hidden);
}

// The key C opens the window for designing cylinders, and F9 closes and opens the whole screen. This must
// reset the design, but not make new windows.
TEST_F(design_screen, opening_the_screen_again_resets_the_design) {
    const WNT_win *window = sdwn_cyl_comp_win, *bar = sdwn_menubar_win;
    hand.key(SDL_SCANCODE_C);
    constexpr const char* TOP_WIDTH = "1:11";  // control 11 in pane 1: how wide the cylinder is at its top
    ASSERT_TRUE(scene_use_control(*sdwn_cyl_comp_win, set(TOP_WIDTH, 50)));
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
    // Controls of the window for designing cylinders: "0:10" is control 10 in pane 0.
    constexpr const char *PROFILE_TAB = "0:10", *TEXTURE_TAB = "0:11", *VERTEX_COUNT = "1:0";
    const auto use = [](const std::string& word) {
        ASSERT_TRUE(scene_use_control(*sdwn_cyl_comp_win, word));
    };
    constexpr int SETTINGS = 1, BELOW_PREVIEW = 2;  // panes
    // The first control sets the number of vertices. Below it, each vertex has a row with two controls.
    use(PROFILE_TAB);
    use(set(VERTEX_COUNT, 3));
    EXPECT_EQ(count_controls(SETTINGS), 1 + 2 * 3);
    use(set(VERTEX_COUNT, 5));
    EXPECT_EQ(count_controls(SETTINGS), 1 + 2 * 5);
    use(TEXTURE_TAB);
    EXPECT_EQ(count_controls(SETTINGS), 0);
    EXPECT_EQ(count_controls(BELOW_PREVIEW), 9) << "these controls are the same on each tab";
}

// The profile is the line that is turned around an axis to make a solid. The preview stretches the profile to
// fill a strip of the window, and marks each vertex with a cross. Heights and lengths are negative: the
// height -4 must be at the top of the strip, and the length -10 at its right end.
TEST_F(design_screen, the_preview_shows_the_profile_in_its_full_size) {
    hand.key(SDL_SCANCODE_C);
    const struct {
        float height, length;  // position of a vertex: above the axis of the solid, and along it
        int x, y;              // pixel at which the vertex must be marked
    } points[] = {{0, 0, 10, 399}, {-2, -1, 46, 359}, {-4, -6, 226, 319}, {0, -10, 370, 399}};
    SDT_poly_def& profile = sdwn_cyl_design.profile;
    for (const auto& p : points) profile.vertices[profile.vertex_count++] = {0, p.height, p.length};
    sc_draw_view_scene();
    WNT_pane& preview = sdwn_cyl_comp_win->panes[4];
    preview.width = preview.max_width;  // shows the whole preview, without scrolling
    preview.height = preview.max_height;
    preview.draw_2d(preview, 0, 0);
    // A cross reaches from 2 pixels above the vertex to 3 pixels below it.
    constexpr uint32_t CROSS_COLOUR = 0xdfdf;
    for (const auto& p : points) {
        EXPECT_EQ(picture_pixel(p.x - 3, p.y - 2), CROSS_COLOUR) << "upper left end of the cross at " << p.x;
        EXPECT_EQ(picture_pixel(p.x - 3, p.y + 3), CROSS_COLOUR) << "lower left end of the cross at " << p.x;
    }
}

TEST_F(design_screen, the_menu_opens_the_alphabet_and_a_key_leads_back) {
    hand.click(150, 8);   // the menu DESIGNERS
    hand.click(150, 27);  // the menu's first entry
    EXPECT_EQ(sc_screen_mode, SC_ALPHABET_DESIGNER);
    hand.key(SDL_SCANCODE_F9);
    EXPECT_EQ(sc_screen_mode, SC_DESIGN_MAIN);
}
