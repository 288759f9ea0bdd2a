// The options menu, used with keys and clicks, and the window INPUT OPTIONS.
#include "options/options_win.h"

#include "base/system.h"
#include "base/utility.h"
#include "support/own_folder.h"
#include "support/windows.h"
#include "ui/help.h"

struct options_menu : Windows {
    // Where to click for the buttons of the menu.
    static constexpr int LEFT_COLUMN = 130, RIGHT_COLUMN = 280;
    static constexpr int INPUT_Y = 187, PREFERENCES_Y = 247, QUIT_Y = 247, RESUME_Y = 287;
    // In the window INPUT OPTIONS: the list of control methods (y of the first row, and height of a row), and
    // the check box for inverting the pitch.
    static constexpr int METHOD_X = 30, FIRST_METHOD = 50, METHOD = 11;
    static constexpr int INVERT_X = 285, INVERT_Y = 47;

    void SetUp() override {
        Windows::SetUp();
        open(1280, 1024);
        op_input_options = {};
        static bool built = (op_init(), true);  // builds the windows before the first test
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
    // Opens the window INPUT OPTIONS and scrolls it to its top.
    void open_input() {
        hand.click(LEFT_COLUMN, INPUT_Y);
        op_draw_options();    // computes how far the window can be scrolled
        hand.move(200, 300);  // onto the window
        hand.wheel(9);
    }
    // Clicks in the window INPUT OPTIONS, at this position in one of its panes.
    void click_input(int x, int y, int pane_number = 0) {
        const WNT_pane& pane = op_input_win->panes[pane_number];
        hand.click(op_input_win->x + pane.x + x, op_input_win->y + pane.y + y);
    }
    void click_invert_pitch() { click_input(INVERT_X, INVERT_Y); }
    // Chooses a control method: OP_MOUSE_PITCH_ROLL and so on.
    void choose_method(int method) { click_input(METHOD_X, FIRST_METHOD + method * METHOD); }
};

// The menu is open when the test begins.
TEST_F(options_menu, resume_and_escape_close_the_menu_and_quit_ends_the_game) {
    hand.click(LEFT_COLUMN, RESUME_Y);
    EXPECT_FALSE(op_options_active);
    hand.key(SDL_SCANCODE_ESCAPE);  // opens the menu again
    hand.key(SDL_SCANCODE_ESCAPE);  // closes the menu
    EXPECT_FALSE(op_options_active);
    hand.click(RIGHT_COLUMN, QUIT_Y);
    EXPECT_FALSE(op_quit_request) << "a closed menu ignores clicks";
    hand.key(SDL_SCANCODE_ESCAPE);  // opens the menu
    hand.click(RIGHT_COLUMN, QUIT_Y);
    EXPECT_TRUE(op_quit_request);
}

TEST_F(options_menu, lies_in_front_of_a_window_that_was_left_open) {
    hand.click(LEFT_COLUMN, PREFERENCES_Y);  // opens a window that covers the button QUIT
    ASSERT_FALSE(op_pref_win->hidden);
    hand.key(SDL_SCANCODE_ESCAPE);  // closes the options menu
    hand.key(SDL_SCANCODE_ESCAPE);  // opens the options menu again
    ASSERT_TRUE(op_options_active);
    EXPECT_FALSE(op_pref_win->hidden);
    hand.click(RIGHT_COLUMN, QUIT_Y);
    EXPECT_TRUE(op_quit_request);
    op_pref_win->hidden = 1;
}

// The help covers a part of the menu. Clicks on this part must not reach the menu.
TEST_F(options_menu, works_where_the_open_help_does_not_cover_it) {
    hand.key(SDL_SCANCODE_H);  // opens the help
    ASSERT_TRUE(hl_help_shown);
    hl_help_win->x = 200;
    hl_help_win->y = 60;
    hand.click(RIGHT_COLUMN, QUIT_Y);  // the help covers this button
    EXPECT_FALSE(op_quit_request);
    hand.click(LEFT_COLUMN, RESUME_Y);  // the help doesn't cover this button
    EXPECT_FALSE(op_options_active);
    hand.key(SDL_SCANCODE_H);  // closes the help
}

TEST_F(options_menu, input_options_change_immediately_and_are_saved) {
    const Own_folder folder;
    open_input();
    choose_method(OP_MOUSE_FLY_TO_POINTER);
    EXPECT_EQ(op_input_options.control_method, OP_MOUSE_FLY_TO_POINTER);
    click_invert_pitch();
    EXPECT_EQ(op_input_options.invert_pitch, 1);
    constexpr int BUTTONS = 2;     // the last pane
    click_input(65, 27, BUTTONS);  // SAVE
    EXPECT_EQ(sy_file_size("user/input.sav"), int64_t(sizeof(OPT_input_options)));
    OPT_input_options saved;
    ut_load_file("user/input.sav", &saved, sizeof saved);
    EXPECT_EQ(saved.control_method, OP_MOUSE_FLY_TO_POINTER);
}

TEST_F(options_menu, exactly_one_use_of_the_mouse_wheel_is_always_chosen) {
    open_input();
    hand.wheel(-3);
    constexpr int SCROLLED = 3 * 3 * wn_char_height;  // each notch of the wheel scrolls by three lines
    constexpr int FIRST_BOX = 365 + 7, BOX = 20;      // y of the first check box, distance between two
    for (const int use : {OP_WHEEL_ROLL_YAW, OP_WHEEL_ROLL_YAW, OP_WHEEL_VIEW, OP_WHEEL_THROTTLE}) {
        click_input(30, FIRST_BOX + BOX * use - SCROLLED);
        EXPECT_EQ(op_input_options.wheel_use, use);
    }
}

// Twisting a joystick (turning it about its own axis) turns the ship, too. When the player begins to steer
// with a joystick that can't be twisted, the sensitivity of the twist becomes 0.
TEST_F(options_menu, twist_is_switched_off_for_a_joystick_that_cannot_be_twisted) {
    open_input();
    di_joystick_ready = 1;      // a joystick without DI_TWIST in di_joystick_state.parts
    op_init_control_methods();  // offers the methods for a joystick
    choose_method(OP_JOYSTICK_PITCH_ROLL);
    EXPECT_EQ(op_input_options.control_method, OP_JOYSTICK_PITCH_ROLL);
    EXPECT_EQ(op_input_options.twist_sensitivity, 0);
    // If the joystick is missing later, the control method stays until the player chooses another one.
    di_joystick_ready = 0;
    op_init_control_methods();
    click_invert_pitch();  // another setting: must not change the method
    EXPECT_EQ(op_input_options.control_method, OP_JOYSTICK_PITCH_ROLL);
}

// A joystick that can be twisted is recognised even before the player has twisted it.
TEST_F(options_menu, twist_stays_on_for_a_joystick_that_can_be_twisted) {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    constexpr int AXES = 4, BUTTONS = 12, HATS = 1;  // the fourth axis is the twist
    ASSERT_EQ(SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_FLIGHT_STICK, AXES, BUTTONS, HATS), 0);
    open_input();
    hand.frame();               // finds the joystick
    op_init_control_methods();  // offers the methods for a joystick
    choose_method(OP_JOYSTICK_PITCH_ROLL);
    EXPECT_EQ(op_input_options.control_method, OP_JOYSTICK_PITCH_ROLL);
    EXPECT_GT(op_input_options.twist_sensitivity, 0);
    SDL_JoystickDetachVirtual(0);
    hand.frame();
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}
