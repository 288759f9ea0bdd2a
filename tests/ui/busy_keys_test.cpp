// Keys that the player presses while a menu or drop-down list is open, or while they type into a field.
#include "device/input/key_maps.h"
#include "dock/dock.h"
#include "frame/main_loop.h"
#include "options/options_win.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/hand.h"
#include "scenes/options.h"
#include "screens/screen_win.h"
#include "support/saves.h"
#include "ui/help.h"
#include "ui/win_local.h"

namespace {

using testing::SizeIs;

struct busy_keys : Saves {
    Hand hand{main_step};

    void SetUp() override {
        Saves::SetUp();
        dc_stock_win->hidden = 1;
    }
    void TearDown() override {
        op_options_active = 0;
        kb_load_default_key_maps();
        main_step();
        main_step();  // after two frames, no window uses the mouse or the keys any more
    }
    void open_dock_menu() {  // opens the first menu of the dock's menu bar
        constexpr int FIRST_MENU = 0, TITLE = -1;
        const WNT_area title = wn_menu_area(*dc_main_win, FIRST_MENU, TITLE);
        hand.click(title.x + 20, title.y + 5);
        ASSERT_EQ(wn_busy_win, dc_main_win);
    }
    // Clicks the window's first control of this kind, and returns it. If the control is a list, it is then
    // open. If it is a field, it waits for keys.
    const WNT_component& open_control(WNT_win& win, WNT_kind kind) {
        wn_show_window(win);
        main_step();
        int pane = 0, i = 0;
        while (win.panes[pane].kind != WN_COMPONENTS || win.panes[pane].components[i].kind != kind)
            if (++i == WN_MAX_COMPONENTS) {
                ++pane;
                i = 0;
            }
        int x = 0, y = 0;
        EXPECT_TRUE(scene_reach_control(win, pane, i, x, y));
        hand.click(x, y);
        EXPECT_EQ(wn_busy_win, &win);
        return win.panes[pane].components[i];
    }
};

// In the dock, S opens the stock exchange and F12 saves the game. list() returns the saved games.
TEST_F(busy_keys, a_key_closes_an_open_menu_and_also_does_its_usual_work) {
    open_dock_menu();
    hand.key(SDL_SCANCODE_S);
    EXPECT_EQ(wn_busy_win, nullptr);
    EXPECT_FALSE(dc_stock_win->hidden);

    open_dock_menu();
    hand.key(SDL_SCANCODE_F12);
    EXPECT_EQ(wn_busy_win, nullptr);
    EXPECT_THAT(list(), SizeIs(1));
}

TEST_F(busy_keys, escape_only_closes_an_open_menu) {
    open_dock_menu();
    hand.key(SDL_SCANCODE_ESCAPE);
    EXPECT_EQ(wn_busy_win, nullptr);
    EXPECT_FALSE(op_options_active);
    hand.key(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(op_options_active);
}

TEST_F(busy_keys, the_throttle_works_while_a_list_in_the_weapons_window_is_open) {
    constexpr int TABS_PANE = 0, TURRETS_TAB = 12;
    scene_fly_beside();
    hand.button(true, SDL_BUTTON_RIGHT);  // frees the mouse for the windows
    ASSERT_TRUE(scene_press_control(*scwn_weapons_win, TABS_PANE, TURRETS_TAB));
    open_control(*scwn_weapons_win, WN_CHOICE);
    hand.key(SDL_SCANCODE_EQUALS, 3);  // accelerates for 3 frames
    EXPECT_GT(player.speed, 0);
    EXPECT_EQ(wn_busy_win, nullptr) << "the key must also close the list";
    EXPECT_TRUE(di_button_held(DI_RIGHT)) << "the mouse is still free for the windows";
    hand.button(false, SDL_BUTTON_RIGHT);
}

// In flight, the mouse steers the ship. While the player holds the right button, the mouse moves the pointer
// instead.
TEST_F(busy_keys, clicks_work_in_the_help_while_the_right_button_frees_the_pointer_in_flight) {
    scene_fly_beside();  // leaves the dock and flies near Earth
    hand.key(SDL_SCANCODE_H);
    ASSERT_TRUE(hl_help_shown);
    hl_help_win->x = hl_help_win->y = 0;
    main_step();
    const int close_x = hl_help_win->width - 8, close_y = 7;
    hand.move(close_x, close_y);
    hand.button(true, SDL_BUTTON_RIGHT);
    hand.click(close_x, close_y);
    EXPECT_FALSE(hl_help_shown);
    hand.button(false, SDL_BUTTON_RIGHT);
}

// Every key closes an open menu. Here the mouse button goes down in the same frame as a key. The click must
// not reach what lies behind the menu.
TEST_F(busy_keys, a_click_together_with_a_key_hits_nothing_behind_the_open_menu) {
    open_dock_menu();
    SDL_Event key{};
    key.type = SDL_KEYDOWN;
    key.key.keysym.scancode = SDL_SCANCODE_S;
    SDL_PushEvent(&key);
    hand.button(true);  // also runs the frame in which the game sees key and button
    EXPECT_FALSE(di_button_held(DI_LEFT));
    key.type = SDL_KEYUP;
    SDL_PushEvent(&key);
    hand.button(false);
}

// At first F12 is the key that saves the game. Then the player chooses Z for saving.
TEST_F(busy_keys, the_save_key_works_in_a_text_field_unless_it_is_a_letter) {
    const WNT_component& field = open_control(*dc_ship_win, WN_TEXT_FIELD);
    hand.type("x");
    hand.key(SDL_SCANCODE_F12);
    EXPECT_THAT(list(), SizeIs(1));
    EXPECT_STREQ(field.text, "x");

    kb_main_keys[KB_MAIN_SAVE_GAME].key = DI_KEY_Z;
    open_control(*dc_ship_win, WN_TEXT_FIELD);
    hand.type("z");
    EXPECT_THAT(list(), SizeIs(1));
    EXPECT_STRNE(strchr(field.text, 'z'), nullptr);
}

TEST_F(busy_keys, a_key_field_that_waits_for_a_key_takes_f12) {
    open_control(*scene_open_options("keyboard"), WN_KEY_FIELD);
    hand.key(SDL_SCANCODE_F12);
    EXPECT_EQ(kb_main_keys[0].key, DI_KEY_F12);
    EXPECT_THAT(list(), SizeIs(0)) << "F12 must not save the game now";
}

}  // namespace
