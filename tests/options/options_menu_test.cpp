// The options menu as the player works it: keys and clicks, and what they change.
#include "options/options_win.h"

#include "base/system.h"
#include "base/utility.h"
#include "support/own_folder.h"
#include "support/windows.h"
#include "ui/help.h"

struct options_menu : Windows {
    void SetUp() override {
        Windows::SetUp();
        open(1280, 1024);
        op_input_options = {};
        static bool built = (op_init(), true);
        (void)built;
        op_init_control_methods();
        hand.key(SDL_SCANCODE_ESCAPE);
        ASSERT_TRUE(op_options_active);
    }
    void TearDown() override {
        op_options_active = 0;
        op_quit_request = 0;
        Windows::TearDown();
    }
    // The window's controls lie 40 to the right and 140 below the menu's corner, which is that of the screen.
    void open_input() {
        hand.click(130, 187);
        op_draw_options();  // now it knows how far it can be scrolled
        hand.move(200, 300);
        hand.wheel(9);
    }
    void click_input(int x, int y) { hand.click(40 + 20 + x, 40 + 120 + y); }
};

TEST_F(options_menu, resume_and_escape_close_it_quit_ends_the_game) {
    hand.click(130, 287);
    EXPECT_FALSE(op_options_active);
    hand.key(SDL_SCANCODE_ESCAPE);
    hand.key(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(op_options_active);
    hand.click(280, 247);
    EXPECT_FALSE(op_quit_request) << "closed, it takes no clicks";
    hand.key(SDL_SCANCODE_ESCAPE);
    hand.click(280, 247);
    EXPECT_TRUE(op_quit_request);
}

TEST_F(options_menu, lies_in_front_of_a_window_that_was_left_open) {
    hand.click(130, 247);  // PREFERENCES, which then covers QUIT
    ASSERT_FALSE(op_pref_win->hidden);
    hand.key(SDL_SCANCODE_ESCAPE);
    hand.key(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(op_options_active);
    EXPECT_FALSE(op_pref_win->hidden);
    hand.click(280, 247);
    EXPECT_TRUE(op_quit_request);
    op_pref_win->hidden = 1;
}

TEST_F(options_menu, works_beside_the_open_help_which_lies_above_it) {
    hand.key(SDL_SCANCODE_H);
    ASSERT_TRUE(hl_help_shown);
    hl_help_win->x = 200;
    hl_help_win->y = 60;
    hand.click(280, 247);  // on QUIT, but the help covers it
    EXPECT_FALSE(op_quit_request);
    hand.click(130, 287);  // RESUME, beside it
    EXPECT_FALSE(op_options_active);
    hand.key(SDL_SCANCODE_H);
}

TEST_F(options_menu, input_options_change_at_once_and_are_saved) {
    const Own_folder folder;
    open_input();
    click_input(30, 44 + 2 * 11 + 6);  // the third control method
    EXPECT_EQ(op_input_options.control_method, OP_MOUSE_FLY_TO_POINTER);
    click_input(285, 47);
    EXPECT_EQ(op_input_options.invert_pitch, 1);
    hand.click(40 + 15 + 70, 40 + 460 + 27);
    EXPECT_EQ(sy_file_size("user/input.sav"), int64_t(sizeof(OPT_input_options)));
    OPT_input_options saved;
    ut_load_file("user/input.sav", &saved, sizeof saved);
    EXPECT_EQ(saved.control_method, OP_MOUSE_FLY_TO_POINTER);
}

TEST_F(options_menu, one_of_the_wheel_boxes_is_always_ticked) {
    open_input();
    hand.wheel(-3);
    constexpr int SCROLLED = 3 * 3 * wn_char_height;
    for (const int use : {2, 2, 0, 1}) {
        click_input(30, 365 + 20 * use + 7 - SCROLLED);
        EXPECT_EQ(op_input_options.wheel_use, use);
    }
}

TEST_F(options_menu, a_joystick_without_twist_is_not_asked_for_it) {
    open_input();
    di_joystick_ready = 1;
    op_init_control_methods();
    click_input(30, 44 + 4 * 11 + 6);
    EXPECT_EQ(op_input_options.control_method, OP_JOYSTICK_PITCH_ROLL);
    EXPECT_EQ(op_input_options.twist_sensitivity, 0);
    // Without a joystick the saved method stays until the player chooses another one.
    di_joystick_ready = 0;
    op_init_control_methods();
    click_input(285, 47);
    EXPECT_EQ(op_input_options.control_method, OP_JOYSTICK_PITCH_ROLL);
}

TEST_F(options_menu, a_twist_at_rest_stays_in_use) {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    ASSERT_EQ(SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_FLIGHT_STICK, 4, 12, 1), 0);
    open_input();
    hand.frame();
    op_init_control_methods();
    click_input(30, 44 + 4 * 11 + 6);
    EXPECT_EQ(op_input_options.control_method, OP_JOYSTICK_PITCH_ROLL);
    EXPECT_GT(op_input_options.twist_sensitivity, 0);
    SDL_JoystickDetachVirtual(0);
    hand.frame();
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}
