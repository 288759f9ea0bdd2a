// Every kind of control in a window, used with mouse and keys.
#include <algorithm>
#include <cstring>

#include "frame/controls.h"
#include "player/screen_mode.h"
#include "support/windows.h"
#include "ui/win_local.h"

namespace {

constexpr int PANE = 1, SLOT = 7;                    // numbers of the pane and of the tested control in it
constexpr int X = 100, Y = 60;                       // position of the control in its pane
constexpr int SCREEN_X = 20 + X, SCREEN_Y = 20 + Y;  // position on the screen: the pane is at 20, 20

WNT_value watched;  // the variable that the tested control changes
struct Seen {       // one call of the pane's callback
    int pane, component;
    double value;  // value of `watched` at that moment
};
std::vector<Seen> callback_calls;

// The game calls this function when the player uses a control of the tests' pane.
void note(int pane, int component) {
    callback_calls.push_back({pane, component, wn_get_value(watched)});
}

struct window_controls : Windows {
    WNT_pane* pane;
    WNT_win* win;

    void SetUp() override {
        Windows::SetUp();
        win = &add("TEST", {0, 0, 600, 440});
        pane = &wn_add_components(*win, PANE, {20, 20, 540, 380}, WN_FRAMED, note);
        callback_calls.clear();
        watched = {};
        draw();  // panes are laid out when they are drawn
    }
    // point_at moves the pointer to this distance from the control's top left corner. click_at also clicks
    // there.
    void point_at(int x, int y = 5) { hand.move(SCREEN_X + x, SCREEN_Y + y); }
    void click_at(int x, int y = 5) { hand.click(SCREEN_X + x, SCREEN_Y + y); }
};

// A value between two guards. Fails the test if the game has changed a guard.
template <typename T>
struct Guarded {
    T before = T(77), value, after = T(77);
    ~Guarded() { EXPECT_TRUE(before == T(77) && after == T(77)) << "wrote past its value"; }
};

TEST_F(window_controls, values_are_clamped_and_written_before_the_callback_is_called) {
    const struct {
        const char* what;
        bool spin;  // a spin: a number with buttons for steps of 1, 10 and 100; otherwise a slider
        double start, minimum, maximum, step;
        int click;     // where to click: pixels from the left edge of a control that is 200 wide
        double value;  // expected afterwards
        size_t calls;  // how often the callback must be called
    } cases[] = {
        {"slider down", false, 50, 0, 100, 5, 3, 45, 1},
        {"slider up", false, 50, 0, 100, 5, 197, 55, 1},
        {"slider up at its end", false, 100, 0, 100, 5, 197, 100, 0},
        {"slider up to its end", false, 98, 0, 100, 5, 197, 100, 1},
        {"slider, start of the track", false, 50, 10, 100, 5, 18, 10, 1},
        {"slider, middle of the track", false, 0, 0, 100, 5, 100, 50, 1},
        {"slider without steps", false, 50, 0, 100, 0, 197, 50, 0},
        {"spin, 100 down", true, 500, 0, 1000, 2, 5, 300, 1},
        {"spin, 10 down", true, 500, 0, 1000, 2, 20, 480, 1},
        {"spin, 1 down", true, 500, 0, 1000, 2, 34, 498, 1},
        {"spin, 1 up", true, 500, 0, 1000, 2, 165, 502, 1},
        {"spin, 10 up", true, 500, 0, 1000, 2, 180, 520, 1},
        {"spin, 100 up", true, 950, 0, 1000, 2, 195, 1000, 1},
        {"spin, its number", true, 500, 0, 1000, 2, 100, 500, 0},
    };
    for (const auto& c : cases) {
        const auto check = [&](auto type) {
            using T = decltype(type);
            Guarded<T> guarded{};
            guarded.value = T(c.start);
            watched = &guarded.value;  // note() stores this value in callback_calls after each click
            callback_calls.clear();
            if (c.spin)
                wn_add_spin(*pane, SLOT, "Value", X, Y, 200, &guarded.value, c.minimum, c.maximum, c.step);
            else
                wn_add_slider(*pane, SLOT, "Value", X, Y, 200, &guarded.value, c.minimum, c.maximum, c.step);
            click_at(c.click);
            EXPECT_NEAR(double(guarded.value), c.value, 0.01) << c.what;
            ASSERT_EQ(callback_calls.size(), c.calls) << c.what;
            for (const Seen& s : callback_calls) {
                EXPECT_TRUE(s.pane == PANE && s.component == SLOT) << c.what;
                EXPECT_NEAR(s.value, c.value, 0.01) << c.what;
            }
        };
        check(int32_t{});
        check(float{});
        check(int16_t{});
        if (c.maximum <= 127) check(int8_t{});
    }
}

// Controls compute with double numbers, but their variables can be as small as a byte.
TEST_F(window_controls, values_that_are_too_large_for_their_type_are_clamped) {
    Guarded<uint8_t> byte{};
    Guarded<int16_t> word{};
    wn_set_value(&byte.value, 300);
    wn_set_value(&word.value, -1e9);
    EXPECT_EQ(byte.value, 255);
    EXPECT_EQ(word.value, -32'768);
    wn_set_value(&byte.value, -1);
    EXPECT_EQ(byte.value, 0);
}

TEST_F(window_controls, slider_follows_the_pointer_and_a_held_arrow_repeats_its_step) {
    int32_t value = 50;
    wn_add_slider(*pane, SLOT, "Value", X, Y, 200, &value, 0, 100, 1);
    point_at(100);
    hand.button(true);
    point_at(140, 220);  // the slider follows even when the pointer is far below it
    EXPECT_GT(value, 65);
    hand.move(630, 300);  // to the right of the slider's end
    EXPECT_EQ(value, 100);
    hand.button(false);
    point_at(60);
    EXPECT_EQ(value, 100);

    point_at(3);  // the left arrow
    hand.button(true);
    EXPECT_EQ(value, 99);
    for (int i = 0; i < 60; ++i) frame();
    EXPECT_LT(value, 85);
    hand.button(false);
}

TEST_F(window_controls, buttons_call_their_callback_once_and_labels_never) {
    int32_t number = 3;
    const struct {
        const char* what;
        void (*add)(WNT_pane& pane, int32_t* number);
        size_t calls;
    } cases[] = {
        {"button", [](WNT_pane& p, int32_t*) { wn_add_button(p, SLOT, "FIND", X, Y, 80); }, 1},
        {"push button",
         [](WNT_pane& p, int32_t*) { wn_add_push_button(p, SLOT, "QUIT", X, Y, WN_FIT_CAPTION); }, 1},
        {"option", [](WNT_pane& p, int32_t*) { wn_add_option(p, SLOT, "ROTATE ", X, Y, false); }, 1},
        {"chosen option", [](WNT_pane& p, int32_t*) { wn_add_option(p, SLOT, "ROTATE ", X, Y, true); }, 1},
        {"drawn row",
         [](WNT_pane& p, int32_t*) {
             wn_add_drawn_row(p, SLOT, {X, Y, 100, 40}, 5, [](int, int, int, int, int) {});
         },
         1},
        {"label", [](WNT_pane& p, int32_t*) { wn_add_label(p, SLOT, "LABEL", X, Y); }, 0},
        {"bar", [](WNT_pane& p, int32_t* n) { wn_add_bar(p, SLOT, "Velocity", X, Y, 100, n, 10); }, 0},
        {"free slot", [](WNT_pane& p, int32_t*) { wn_add_button(p, SLOT, "A", X, Y, 80).kind = WN_FREE; }, 0},
    };
    for (const auto& c : cases) {
        c.add(*pane, &number);
        callback_calls.clear();
        click_at(10);
        EXPECT_EQ(callback_calls.size(), c.calls) << c.what;
    }
    // If the control has a callback, the pane's callback isn't called.
    static int own;
    wn_add_button(*pane, SLOT, "FIND", X, Y, 80).callback = [](int, int component) { own = component; };
    callback_calls.clear();
    click_at(10);
    EXPECT_EQ(own, SLOT);
    EXPECT_TRUE(callback_calls.empty());
}

// Adds three options below each other and clicks them in turn. A click only calls the option's callback,
// which must choose the option. The clicked window is wn_busy_win.
TEST_F(window_controls, only_one_option_of_a_group_is_chosen) {
    for (int i = 0; i < 3; ++i)
        wn_add_option(*pane, SLOT + i, "ROTATE ", X, Y + 20 * i, i == 0).callback = [](int, int component) {
            wn_choose_option(wn_busy_win->panes[PANE], SLOT, SLOT + 2, component);
        };
    for (int chosen : {2, 1, 1, 0}) {
        click_at(5, 5 + 20 * chosen);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(pane->components[SLOT + i].kind, i == chosen ? WN_OPTION_ON : WN_OPTION_OFF) << chosen;
    }
}

// The window calls note() after each click on a control. A Guarded value fails the test if the game writes
// beside it.
TEST_F(window_controls, check_box_switches_its_value_on_and_off) {
    Guarded<int32_t> word{};
    Guarded<uint8_t> byte{};
    word.value = 5;  // with every value except 0, the box has its check mark
    byte.value = 0;
    watched = &word.value;
    wn_add_check_box(*pane, SLOT, "Rear View", X, Y, &word.value);
    wn_add_check_box(*pane, SLOT + 1, "Rear View", X, Y + 20, &byte.value);
    click_at(5);
    EXPECT_EQ(word.value, 0);
    click_at(40);  // a click on the caption also works
    EXPECT_EQ(word.value, 1);
    ASSERT_EQ(callback_calls.size(), 2u);
    EXPECT_EQ(callback_calls[1].value, 1);
    click_at(5, 25);
    EXPECT_EQ(byte.value, 1);
}

TEST_F(window_controls, list_selects_the_row_under_the_pointer) {
    WNT_row rows[30];
    for (int i = 0; i < 30; ++i) rows[i] = {"row", 100 + i};  // text and value
    // Shows 10 of the 30 rows, 20 characters wide.
    WNT_component& list = wn_add_list(*pane, SLOT, X, Y, 20, 10, rows, 30, 0);
    const int row = wn_char_height;
    click_at(10, 3 * row + 4);
    EXPECT_EQ(list.selected, 3);
    EXPECT_EQ(callback_calls.size(), 2u) << "at the press and at the release";

    hand.wheel(-1);  // turned towards the player, it scrolls down
    EXPECT_GT(list.scroll, 0);
    list.scroll = 0;
    click_at(20 * wn_char_width + 10, 10 * row - 3);  // the lower arrow of the scroll bar
    EXPECT_EQ(list.scroll, 1);
    EXPECT_EQ(list.selected, 3);
    click_at(10, 4);  // the first visible row
    EXPECT_EQ(list.selected, 1);

    list.row_count = 4;
    list.scroll = 0;
    click_at(10, 8 * row);  // below the last row
    EXPECT_EQ(list.selected, 3);
    list.row_count = 0;
    callback_calls.clear();
    click_at(10, 4);  // in an empty list
    EXPECT_TRUE(std::all_of(callback_calls.begin(), callback_calls.end(),
                            [](const Seen& s) { return s.component == SLOT; }));

    list.row_count = 30;
    // wn_set_list_selection selects the row with this value, and returns 1 if there is no such row. Row 0 has
    // the value 100.
    EXPECT_EQ(wn_set_list_selection(list, 112), 0);
    EXPECT_EQ(list.selected, 12);
    EXPECT_EQ(wn_set_list_selection(list, 5), 1);
    EXPECT_EQ(list.selected, 12);
}

// If the pointer moves slightly during a short press on an arrow of the scroll bar, the list must scroll by
// only one row. Only a movement that begins on the knob drags the knob.
TEST_F(window_controls, scroll_bar_steps_by_its_arrows_and_follows_its_dragged_knob) {
    WNT_row rows[100] = {};
    // Shows 12 of the 100 rows, 20 characters wide.
    WNT_component& list = wn_add_list(*pane, SLOT, X, Y, 20, 12, rows, 100, 0);
    const int bar = SCREEN_X + 20 * wn_char_width + 12, top = SCREEN_Y;  // x of the scroll bar, y of its top
    list.scroll = 50;
    hand.move(bar, top + 6);  // the upper arrow
    hand.button(true);
    hand.move(bar, top + 7);
    EXPECT_EQ(list.scroll, 49);
    hand.button(false);
    hand.move(bar, top + 60);  // the knob of the scroll bar
    hand.button(true);
    hand.move(bar, 450);
    EXPECT_EQ(list.scroll, 88) << "the last rows";
    hand.button(false);

    // The scroll bar of a pane stands at the right of the pane.
    constexpr int LEFT = 20, TOP = 20, WIDTH = 200, HEIGHT = 100;
    const std::string lines(100, '\n');
    WNT_pane& text = wn_add_text(*win, PANE + 1, {LEFT, TOP, WIDTH, HEIGHT}, WN_FRAMED, lines.c_str());
    draw();
    hand.click(LEFT + WIDTH + 8, TOP + HEIGHT - 6);  // the lower arrow
    EXPECT_EQ(text.scroll_y, wn_char_height);
}

// At a quarter of its range, a slider or bar has another colour on the left than in the middle and on the
// right. In a list, the selected row has another background than the others.
TEST_F(window_controls, show_their_value_and_their_selected_row) {
    constexpr int WIDTH = 400, MIDDLE = 150, RIGHT = 370;  // MIDDLE: beside the number in the middle of a bar
    int32_t value = 25;
    WNT_row rows[3] = {};
    wn_add_slider(*pane, SLOT, "", X, Y, WIDTH, &value, 0, 100, 1);
    wn_add_bar(*pane, SLOT + 1, "", X, Y + 40, WIDTH, &value, 100);
    wn_add_list(*pane, SLOT + 2, X, Y + 80, 20, 3, rows, 3, 1);
    draw();
    for (const int y : {0, 40}) {
        const auto pixel = [y](int x) { return picture_pixel(SCREEN_X + x, SCREEN_Y + y + 5); };
        EXPECT_NE(pixel(50), pixel(MIDDLE)) << y;
        EXPECT_EQ(pixel(RIGHT), pixel(MIDDLE)) << y;
    }
    const auto background = [](int row) {
        return picture_pixel(SCREEN_X + 50, SCREEN_Y + 80 + row * wn_char_height + 5);
    };
    EXPECT_NE(background(1), background(0));
    EXPECT_EQ(background(2), background(0));
}

TEST_F(window_controls, list_shows_whole_rows_beside_its_scroll_bar) {
    WNT_row rows[20] = {};
    for (WNT_row& row : rows) strcpy(row.text, "123456789X");
    // Shows 5 of the 20 rows, 10 characters wide. No row is selected.
    WNT_component& list = wn_add_list(*pane, SLOT, X, Y, 10, 5, rows, 20, -1);
    // Returns the number of white pixels in the list: they belong to its text.
    const auto count_white = [] {
        draw();
        std::vector<uint32_t> picture;
        d3d_read_picture(picture);
        int count = 0;
        for (int y = SCREEN_Y; y < SCREEN_Y + 50; ++y)
            for (int x = SCREEN_X; x < SCREEN_X + 10 * wn_char_width + 3; ++x)
                count += picture[size_t(y * 640 + x)] == 0xffffff;
        return count;
    };
    const int with_scroll_bar = count_white();
    list.row_count = 5;  // these rows fit, so there is no scroll bar
    EXPECT_EQ(count_white(), with_scroll_bar) << "the scroll bar must not cover text";
}

TEST_F(window_controls, drop_down_list_opens_over_other_controls) {
    const WNT_row modes[] = {{"Turrets DISABLED", 10}, {"Defensive", 20}, {"Selected", 30}};
    int32_t mode = 20;
    watched = &mode;
    WNT_component& choice = wn_add_choice(*pane, SLOT, "", X, Y, modes, 3, &mode);
    wn_add_button(*pane, SLOT + 1, "BELOW", X, Y + 20, 150);
    EXPECT_EQ(choice.selected, 1);
    click_at(10);
    EXPECT_EQ(wn_busy_win, win) << "the list is open";
    constexpr int CONTROL_HEIGHT = 14, BORDER = 2;  // the list opens below the control
    const int third_row = CONTROL_HEIGHT + BORDER + 2 * wn_char_height;
    click_at(10, third_row + 4);
    EXPECT_EQ(mode, 30);
    ASSERT_EQ(callback_calls.size(), 1u);
    EXPECT_TRUE(callback_calls[0].component == SLOT && callback_calls[0].value == 30);

    click_at(10);
    hand.click(500, 400);  // a click elsewhere closes the list and changes nothing
    EXPECT_EQ(mode, 30);
    EXPECT_EQ(wn_busy_win, nullptr);
    EXPECT_EQ(callback_calls.size(), 1u);
}

TEST_F(window_controls, text_field_gets_every_key_until_it_is_left) {
    const struct {
        const char* what;
        void (*leave)(Hand& hand);
    } ways_to_leave[] = {
        {"Return", [](Hand& h) { h.key(SDL_SCANCODE_RETURN); }},
        {"Escape", [](Hand& h) { h.key(SDL_SCANCODE_ESCAPE); }},
        {"a click elsewhere", [](Hand& h) { h.click(500, 400); }},
    };
    for (const auto& way : ways_to_leave) {
        struct {  // room for 8 letters, and a guard behind them that must not change
            char text[9] = "ab";
            char guard = 'G';
        } name;
        hl_help_shown = 0;
        ct_paused = 0;
        wn_add_text_field(*pane, SLOT, "NAME", X, Y, name.text, 8);
        click_at(4 + 2 * wn_char_width);  // clicks into the field, behind its text "ab"
        hand.type("h P7");  // outside of a field, these keys open the help, pause the game and open a window
        EXPECT_STREQ(name.text, "abh P7") << way.what;
        EXPECT_TRUE(input_taken) << "nothing else may use the input of this frame";
        hand.key(SDL_SCANCODE_HOME);
        hand.key(SDL_SCANCODE_DELETE);
        hand.type("P");
        EXPECT_STREQ(name.text, "Pbh P7") << way.what;
        hand.key(SDL_SCANCODE_END);
        hand.key(SDL_SCANCODE_BACKSPACE);
        hand.type("hhhhhhhh");  // more letters than there is room for
        EXPECT_STREQ(name.text, "Pbh Phhh") << way.what;
        EXPECT_EQ(name.guard, 'G');
        EXPECT_EQ(hl_help_shown + ct_paused, 0) << way.what;

        way.leave(hand);
        EXPECT_EQ(wn_busy_win, nullptr) << way.what;
        hand.type("h");
        EXPECT_STREQ(name.text, "Pbh Phhh") << way.what;
        EXPECT_EQ(hl_help_shown, 1) << "the key works again after " << way.what;
    }
    hl_help_shown = 0;
    EXPECT_EQ(op_quit_request, 0) << "Escape only left the field";
}

TEST_F(window_controls, typing_ends_when_the_screen_changes) {
    char text[9] = "";
    wn_add_text_field(*pane, SLOT, "NAME", X, Y, text, 8);
    click_at(4);
    // Reads the input of three frames without passing it to the window, as if another screen had opened.
    for (int i = 0; i < 3; ++i) get_user_input();
    EXPECT_EQ(wn_busy_win, nullptr);
}

TEST_F(window_controls, key_field_stores_the_next_key) {
    int32_t key = DI_KEY_A;
    watched = &key;
    wn_add_key_field(*pane, SLOT, X, Y, &key);
    click_at(5);
    hand.key(SDL_SCANCODE_ESCAPE);  // leaves the field without a change
    EXPECT_EQ(key, DI_KEY_A);
    click_at(5);
    hand.key(SDL_SCANCODE_H);
    EXPECT_EQ(key, DI_KEY_H);
    EXPECT_EQ(hl_help_shown, 0) << "H usually opens the help";
    ASSERT_EQ(callback_calls.size(), 1u);
    EXPECT_EQ(callback_calls[0].value, DI_KEY_H);
}

TEST_F(window_controls, text_with_several_lines_can_be_edited) {
    char text[21] = "first\nsecond";
    wn_add_editable_text(*win, 2, {20, 300, 300, 60}, text, 20);
    draw();
    hand.click(20 + 4 + 2 * wn_char_width, 300 + 3 + wn_char_height + 4);  // puts the cursor into "se|cond"
    hand.type("X");
    hand.key(SDL_SCANCODE_UP);      // to "fir|st"
    hand.key(SDL_SCANCODE_RETURN);  // begins a new line there
    EXPECT_STREQ(text, "fir\nst\nseXcond");
    hand.type("0123456789");
    EXPECT_STREQ(text, "fir\n012345st\nseXcond") << "there is room for 20 letters";
    draw();
}

// A callback may remove all controls of its pane and add others, while the player still holds the mouse
// button on the old control.
TEST_F(window_controls, callback_may_rebuild_the_pane) {
    static WNT_pane* rebuilt;
    rebuilt = pane;
    static int32_t value;
    value = 5;
    wn_add_slider(*pane, SLOT, "Value", X, Y, 200, &value, 0, 100, 1).callback = [](int, int) {
        wn_clear_components(*rebuilt);
        wn_add_label(*rebuilt, SLOT, "GONE", X, Y);
    };
    point_at(197);  // the slider's right arrow
    hand.button(true);
    for (int i = 0; i < 30; ++i) frame();
    EXPECT_EQ(value, 6) << "one step, as the slider is gone after it";
    hand.button(false);
    draw();
}

// The first press of a double click opens a drop-down list, closes it, or puts another control in the place
// of the clicked one. The second press must not undo that, or use what lies there now.
TEST_F(window_controls, the_second_press_of_a_double_click_uses_nothing_else) {
    op_input_options.double_click_time = 500;
    const auto double_click_at = [&](int x, int y) {
        click_at(x, y);
        hand.button(true);
        hand.button(false);
        hand.key(SDL_SCANCODE_Z);  // after a key, the next press is a first one again
    };
    const WNT_row modes[] = {{"Disabled", 10}, {"Defensive", 20}, {"Selected", 30}};
    int32_t mode = 10, box = 0;
    watched = &mode;
    wn_add_choice(*pane, SLOT, "", X, Y, modes, 3, &mode);
    constexpr int SECOND_ROW = 30;  // pixels below the upper edge of the closed list
    wn_add_check_box(*pane, SLOT + 1, "Never Target Police", X, Y + SECOND_ROW - 8, &box);
    click_at(10);
    hand.button(true);
    hand.button(false);
    EXPECT_EQ(wn_busy_win, win) << "the list is open";
    double_click_at(10, SECOND_ROW);
    EXPECT_EQ(mode, 20);
    EXPECT_EQ(box, 0);
    double_click_at(10, SECOND_ROW);
    EXPECT_EQ(box, 1) << "the box changes once";

    static WNT_pane* rebuilt;
    rebuilt = pane;
    wn_clear_components(*pane);
    WNT_component& step = wn_add_button(*pane, SLOT, "NEXT", X, Y, 80);
    step.each_press_counts = 1;
    callback_calls.clear();
    double_click_at(10, 5);
    EXPECT_EQ(callback_calls.size(), 2u);
    step.callback = [](int, int) {
        wn_clear_components(*rebuilt);
        wn_add_button(*rebuilt, SLOT + 1, "DELETE ALL", X, Y, 80).each_press_counts = 1;
    };
    double_click_at(10, 5);
    EXPECT_EQ(callback_calls.size(), 2u) << "DELETE ALL must not be pressed";
}

// The player misses a button, or clicks it while a menu or drop-down list is open, which only closes that.
// Then the player clicks again at once. The button works, but a double click on it uses it only once.
TEST_F(window_controls, a_click_right_after_a_miss_counts) {
    op_input_options.double_click_time = 500;
    const WNT_row modes[] = {{"Disabled", 10}, {"Defensive", 20}};
    int32_t mode = 10;
    pane->max_height = 300;  // leaves room for another pane
    WNT_pane& below = wn_add_components(*win, PANE + 1, {20, 360, 200, 40}, WN_BARE, note);
    wn_add_button(below, SLOT, "BUY", 0, 0, 80);
    wn_add_button(*pane, SLOT, "BUY", X, Y, 80);
    wn_add_choice(*pane, SLOT + 1, "", X, Y + 100, modes, 2, &mode);
    WNT_win& bar = add("bar", {});
    wn_set_menu_bar(bar);
    wn_add_menu(bar, 20, "MAIN");
    wn_add_menu_item(bar, "RAISE", [] {});
    draw();
    constexpr int BAR = 17;  // height of the menu bar, below which the window moves
    const struct {
        const char* what;
        int x, y;                // where the player clicks to open something
        int first_click;         // x of the click that doesn't use the button yet, from the button's edge
        int button_x, button_y;  // the button's corner, before the menu bar moves the window
    } cases[] = {{"a miss", 639, 479, -2, SCREEN_X, SCREEN_Y},
                 {"a miss beside the pane", 639, 479, -2, 20, 360},
                 {"an open list", SCREEN_X + 10, SCREEN_Y + BAR + 105, 2, SCREEN_X, SCREEN_Y},
                 {"an open menu", 25, 5, 2, SCREEN_X, SCREEN_Y}};
    for (const auto& c : cases) {
        callback_calls.clear();
        hand.click(c.x, c.y);
        hand.click(c.button_x + c.first_click, c.button_y + BAR + 5);
        EXPECT_EQ(callback_calls.size(), 0u) << c.what;
        for (int i = 0; i < 2; ++i) hand.click(c.button_x + 2, c.button_y + BAR + 5);
        EXPECT_EQ(callback_calls.size(), 1u) << c.what;
        EXPECT_EQ(wn_busy_win, nullptr);
        hand.key(SDL_SCANCODE_Z);  // after a key, the next press is a first one again
    }
}

// The crosses of two windows lie at the same place, in front of a button.
TEST_F(window_controls, fast_clicks_close_one_window_after_the_other_and_hit_nothing_else) {
    op_input_options.double_click_time = 500;
    wn_add_button(*pane, SLOT, "BUY", X, Y, 80);
    WNT_win* front[] = {&add("A", {20, SCREEN_Y, 120, 100}), &add("B", {20, SCREEN_Y, 120, 100})};
    for (WNT_win* window : front) window->close_box = 1;
    draw();
    const WNT_area cross = wn_close_button_area(*front[0]);
    const auto click = [&] { hand.click(cross.x + cross.width / 2, cross.y + cross.height / 2); };
    click();
    EXPECT_EQ(front[0]->hidden + front[1]->hidden, 1);
    click();
    EXPECT_EQ(front[0]->hidden + front[1]->hidden, 2);
    click();
    EXPECT_EQ(callback_calls.size(), 0u);
    hand.key(SDL_SCANCODE_Z);
    click();
    EXPECT_EQ(callback_calls.size(), 1u) << "the button lies there";
}

}  // namespace
