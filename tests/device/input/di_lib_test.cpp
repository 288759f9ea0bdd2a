#include "device/input/di_lib.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>

#include "base/clock.h"
#include "base/options.h"
#include "device/picture/d3d_lib.h"

namespace {

void push_key(SDL_Scancode key, bool down) {
    SDL_Event e{};
    e.type = down ? SDL_KEYDOWN : SDL_KEYUP;
    e.key.keysym.scancode = key;
    SDL_PushEvent(&e);
}
void push_button(int button, bool down) {
    SDL_Event e{};
    e.type = down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
    e.button.button = uint8_t(button);
    SDL_PushEvent(&e);
}
void push_motion(int x, int y, int dx, int dy) {
    SDL_Event e{};
    e.type = SDL_MOUSEMOTION;
    e.motion.windowID = 1;
    e.motion.x = x;
    e.motion.y = y;
    e.motion.xrel = dx;
    e.motion.yrel = dy;
    SDL_PushEvent(&e);
}

// Opens a window of 800 x 600 pixels. The tests put events into SDL's queue, as a keyboard and a mouse do.
struct di_lib : testing::Test {
    static void SetUpTestSuite() {
        ASSERT_EQ(d3d_open({800, 600, 32}, true), 0);
        ASSERT_EQ(di_init(), 0);
    }
    static void TearDownTestSuite() {
        d3d_close();
        di_close();
    }
    void SetUp() override {  // two long frames, so that presses of the test before are forgotten
        next_frame(10'000);
        next_frame(10'000);
    }
    static void next_frame(int ms = 30) {
        main_frame_ms += uint32_t(ms);
        di_read_devices();
    }
};

// Returns a letter for the state of a key in each of the next frames: p just pressed, h held, r just
// released, . up.
std::string next_states(int key, int frames) {
    std::string text;
    for (int i = 0; i < frames; ++i) {
        if (i) di_lib::next_frame();
        const bool now = di_key_state[key], before = di_prev_key_state[key];
        text += now ? (before ? 'h' : 'p') : (before ? 'r' : '.');
    }
    return text;
}

// The game sees at most one change of a key in each frame. Later changes wait, but never more than two
// presses.
TEST_F(di_lib, up_to_two_presses_within_a_frame_are_seen) {
    const struct {
        const char* events;  // within one frame: d the key goes down, u it goes up
        const char* seen;    // the key in the next four frames: p just pressed, h held, r just released, . up
    } cases[] = {{"d", "phhh"}, {"du", "pr.."}, {"dud", "prph"}, {"dudu", "prpr"}, {"dudududududu", "prpr"}};
    for (const auto& c : cases) {
        for (const char* e = c.events; *e; ++e) push_key(SDL_SCANCODE_HOME, *e == 'd');
        next_frame();
        const std::string seen = next_states(DI_KEY_HOME, 4);
        EXPECT_EQ(seen, c.seen) << c.events;
        push_key(SDL_SCANCODE_HOME, false);
        for (int i = 0; i < 6; ++i) next_frame();
        EXPECT_FALSE(di_key_held(DI_KEY_HOME)) << c.events;
    }
}

// While a key is held, SDL reports it as pressed again and again.
TEST_F(di_lib, a_held_key_that_repeats_is_pressed_only_once) {
    push_key(SDL_SCANCODE_A, true);
    next_frame();
    EXPECT_TRUE(di_key_pressed(DI_KEY_A));
    for (int i = 0; i < 5; ++i) {
        push_key(SDL_SCANCODE_A, true);
        next_frame();
        EXPECT_TRUE(di_key_held(DI_KEY_A) && !di_key_pressed(DI_KEY_A));
    }
    push_key(SDL_SCANCODE_A, false);
    next_frame();
    EXPECT_FALSE(di_key_held(DI_KEY_A));
}

TEST_F(di_lib, a_cleared_key_is_up_until_it_is_pressed_again) {
    push_key(SDL_SCANCODE_A, true);
    next_frame();
    di_clear_states();
    EXPECT_EQ(next_states(DI_KEY_A, 2), "..");  // up in both frames, although the key is held
    push_key(SDL_SCANCODE_A, false);
    next_frame();
    EXPECT_EQ(next_states(DI_KEY_A, 2), "..");
    push_key(SDL_SCANCODE_A, true);
    next_frame();
    EXPECT_EQ(next_states(DI_KEY_A, 2), "ph");  // just pressed, then held
    push_key(SDL_SCANCODE_A, false);
}

// A button that is released over another program's window would stay down for the game.
TEST_F(di_lib, buttons_go_up_when_the_window_loses_the_focus) {
    push_button(SDL_BUTTON_LEFT, true);
    next_frame();
    EXPECT_TRUE(di_button_held(DI_LEFT));
    SDL_Event e{};
    e.type = SDL_WINDOWEVENT;
    e.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&e);
    next_frame();
    EXPECT_FALSE(di_button_held(DI_LEFT));
}

TEST_F(di_lib, the_second_press_of_a_double_click_is_near_the_first_and_soon_after_it) {
    const auto press = [](int x) {  // returns whether this is a second press
        push_motion(x, 50, 1, 0);
        push_button(SDL_BUTTON_LEFT, true);
        next_frame();
        const bool second = di_second_press;
        push_button(SDL_BUTTON_LEFT, false);
        next_frame();
        return second;
    };
    const struct {
        int frames, ms;  // between the presses: how many frames there are, and how long each of them lasts
        int pixels;      // between the presses
        bool second;
    } cases[] = {{5, 30, 0, true},  {14, 30, 0, true},  {15, 30, 0, false}, {5, 30, 5, true},
                 {5, 30, 6, false}, {1, 5'000, 0, true}};  // at last, the first press has loaded something
    for (const auto& c : cases) {
        for (int i = 0; i < 20; ++i) next_frame();
        EXPECT_FALSE(press(100));
        for (int i = 0; i < c.frames; ++i) next_frame(c.ms);
        EXPECT_EQ(press(100 + c.pixels), c.second) << c.frames << " frames, " << c.pixels << " pixels";
    }
}

// In a recorded run, the button stays down as long as the player has held it.
TEST_F(di_lib, an_ignored_press_stays_ignored_until_the_release) {
    std::vector<DIT_frame_input> frames(7);
    for (const int down : {0, 1, 2, 4, 5}) frames[size_t(down)].mouse.buttons[DI_LEFT] = 1;
    di_play_input(&frames);
    next_frame();
    di_ignore_press();
    std::string seen;
    for (int i = 1; i < 7; ++i) {
        next_frame();
        seen += di_button_pressed(DI_LEFT) ? 'p' : di_button_held(DI_LEFT) ? 'h' : '.';
    }
    EXPECT_EQ(seen, "...ph.");
    di_play_input(nullptr);
    next_frame();
}

TEST_F(di_lib, movement_wheel_and_buttons_of_the_mouse_are_read) {
    constexpr int NOTCH = 120;  // what the wheel's position changes by with each notch
    const int wheel = di_mouse_state.wheel;
    push_motion(100, 50, 7, -2);
    push_motion(107, 48, 7, -2);
    di_turn_wheel(-1);
    di_turn_wheel(3);
    push_button(SDL_BUTTON_RIGHT, true);
    push_button(SDL_BUTTON_RIGHT, false);
    push_button(SDL_BUTTON_MIDDLE, true);
    next_frame();
    EXPECT_EQ(di_mouse_state.x, 107);
    EXPECT_EQ(di_mouse_state.y, 48);
    EXPECT_EQ(di_mouse_state.dx, 14);
    EXPECT_EQ(di_mouse_state.dy, -4);
    EXPECT_EQ(di_mouse_state.wheel, wheel + (3 - 1) * NOTCH);
    EXPECT_TRUE(di_button_pressed(DI_RIGHT) && di_button_pressed(DI_MIDDLE) && !di_button_held(DI_LEFT));
    next_frame();
    EXPECT_EQ(di_mouse_state.dx, 0);
    EXPECT_TRUE(!di_button_held(DI_RIGHT) && di_button_held(DI_MIDDLE) && !di_button_pressed(DI_MIDDLE));
    push_button(SDL_BUTTON_MIDDLE, false);
}

TEST_F(di_lib, the_pointer_allows_for_the_black_bars) {
    EXPECT_EQ(SDL_ShowCursor(SDL_QUERY), SDL_DISABLE) << "the game draws a pointer of its own";
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_SetWindowSize(window, 1'000, 600);  // the picture is 800 wide: a black bar of 100 on either side
    for (const auto& [in_window, in_picture] : {std::pair(40, 0), std::pair(130, 30), std::pair(950, 799)}) {
        push_motion(in_window, 70, 1, 0);
        next_frame();
        EXPECT_EQ(di_mouse_state.x, in_picture);
        EXPECT_EQ(di_mouse_state.y, 70);
    }
    SDL_SetWindowSize(window, 800, 600);
}

// While the game has captured the mouse, it computes the pointer's position from the movements. The picture
// is 800 pixels wide.
TEST_F(di_lib, a_captured_pointer_stops_at_the_edge_and_turns_back_immediately) {
    di_capture_mouse(true);
    push_motion(0, 0, -5'000, -5'000);  // to the upper left corner
    next_frame();
    push_motion(0, 0, 900, 20);
    next_frame();
    EXPECT_EQ(di_mouse_state.x, 799);
    EXPECT_EQ(di_mouse_state.y, 20);
    EXPECT_EQ(di_mouse_state.dx, 900);
    push_motion(0, 0, -10, 0);
    next_frame();
    EXPECT_EQ(di_mouse_state.x, 789);
    di_capture_mouse(false);
}

// In a double click, the button is released twice within double_click_time milliseconds.
TEST_F(di_lib, the_time_of_a_double_click_is_measured_by_the_frame_clock) {
    // Clicks, and releases the button this many milliseconds after the last release. Returns whether the game
    // takes this for a double click.
    const auto click = [](int ms_after_last) {
        di_lib::next_frame(ms_after_last - 2 * 15);  // the two frames below take 15 ms each
        push_button(SDL_BUTTON_LEFT, true);
        push_button(SDL_BUTTON_LEFT, false);
        // In each frame the game sees only one change of a button: first the press, then the release.
        di_lib::next_frame(15);
        EXPECT_FALSE(di_double_click);
        di_lib::next_frame(15);
        return di_double_click != 0;
    };
    op_input_options.double_click_time = 400;
    EXPECT_FALSE(click(5'000));
    EXPECT_TRUE(click(400));
    EXPECT_FALSE(click(401));
    next_frame();
    EXPECT_FALSE(di_double_click);
}

TEST_F(di_lib, typed_text_has_only_letters_of_the_games_font_and_is_cut_if_too_long) {
    // "zäß漢!" in UTF-8. The font has no ä and ß, which become a and ss, and nothing like the fourth letter.
    const char* const text = "z\xc3\xa4\xc3\x9f\xe6\xbc\xa2!";
    di_type_text(text);
    next_frame();
    EXPECT_STREQ(di_typed_text, "zass!");
    next_frame();
    EXPECT_STREQ(di_typed_text, "");
    for (int i = 0; i < 40; ++i) di_type_text(text);  // more than di_typed_text can hold
    next_frame();
    EXPECT_EQ(strlen(di_typed_text), sizeof di_typed_text - 1);
}

TEST_F(di_lib, a_recording_plays_back_the_same_states) {
    struct Seen {  // everything that the game can read from the devices in a frame
        uint8_t keys[256], last_keys[256];
        DIT_mouse_state mouse;
        int double_click;
        uint32_t ms;
    };
    const auto look = [] {
        Seen s{};
        memcpy(s.keys, di_key_state, 256);
        memcpy(s.last_keys, di_prev_key_state, 256);
        s.mouse = di_mouse_state;
        s.double_click = di_double_click;
        s.ms = main_frame_ms;
        return s;
    };
    std::vector<DIT_frame_input> frames;
    std::vector<Seen> live;
    di_record_input(&frames);
    for (int i = 0; i < 40; ++i) {
        if (i % 5 == 0) push_key(SDL_SCANCODE_W, i % 2);
        if (i % 4 == 1) push_button(SDL_BUTTON_LEFT, true), push_button(SDL_BUTTON_LEFT, false);
        push_motion(i, 2 * i, 1, 2);
        next_frame(20 + i);
        live.push_back(look());
    }
    // Ends the recording. Then releases the key and lets time pass, so that keys and clock differ from those
    // in the recording.
    di_record_input(nullptr);
    push_key(SDL_SCANCODE_W, false);
    for (int i = 0; i < 3; ++i) next_frame(5'000);

    di_play_input(&frames);
    for (size_t i = 0; i < live.size(); ++i) {
        const DIT_frame_input* next = di_next_input();
        ASSERT_TRUE(next);
        main_frame_ms = next->frame_ms;
        push_key(SDL_SCANCODE_Q, i % 2);  // a real key press must change nothing during playback
        di_read_devices();
        const Seen now = look();
        EXPECT_EQ(memcmp(&now, &live[i], sizeof now), 0) << i;
    }
    EXPECT_FALSE(di_next_input());
    di_play_input(nullptr);
}

TEST_F(di_lib, the_close_button_of_the_window_is_reported) {
    EXPECT_FALSE(di_close_window);
    SDL_Event e{};
    e.type = SDL_QUIT;
    SDL_PushEvent(&e);
    next_frame();
    next_frame();
    EXPECT_TRUE(di_close_window);
}

}  // namespace
