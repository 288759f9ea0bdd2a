// Windows as a whole: their order, moving and resizing them, menus, 3D views, and what is drawn at their
// edges.
#include <algorithm>

#include "base/clock.h"
#include "device/picture/bmp_list.h"
#include "support/windows.h"
#include "ui/win_util.h"

namespace {

int clicked;  // the number of the last button pressed

struct windows : Windows {
    void SetUp() override {
        Windows::SetUp();
        clicked = 0;
    }
    // Adds a window that is filled by one button, which sets `clicked` to its number.
    static WNT_win& add_window(const char* caption, const WNT_box& place, int number) {
        WNT_win& win = add(caption, place);
        WNT_pane& pane = wn_add_components(win, 0, {10, 20, place.width - 20, place.height - 40}, WN_FRAMED,
                                           [](int, int component) { clicked = component; });
        wn_add_button(pane, number, "PRESS", 10, 10, place.width - 40).height = place.height - 60;
        return win;
    }
};

TEST_F(windows, the_front_window_gets_the_click_and_a_clicked_window_comes_to_the_front) {
    WNT_win& back = add_window("BACK", {50, 50, 200, 200}, 1);
    WNT_win& front = add_window("FRONT", {150, 100, 200, 200}, 2);
    WNT_win& error = add_window("ERROR", {300, 250, 200, 200}, 3);
    error.always_on_top = 1;
    draw();
    hand.click(200, 150);
    EXPECT_EQ(clicked, 2);
    hand.click(100, 100);
    EXPECT_EQ(clicked, 1);
    EXPECT_GT(back.depth, front.depth);
    hand.click(200, 150);
    EXPECT_EQ(clicked, 1) << "both windows lie there, and BACK is now in front";
    EXPECT_GT(error.depth, back.depth) << "a window that is always on top stays there";
    // These functions search the list of windows that begins with `back`.
    EXPECT_EQ(wnut_det_top_window(back, 200, 150), &back);
    EXPECT_FALSE(wnut_det_mouse_over_windows(back, 20, 20));

    clicked = 0;
    hand.click(20, 20);
    EXPECT_FALSE(input_taken) << "there is no window";
    hand.move(200, 150);
    EXPECT_FALSE(input_taken) << "pointing at a window isn't input";
    hand.button(true, SDL_BUTTON_RIGHT);
    EXPECT_TRUE(input_taken) << "no click may reach what lies behind a window";
    EXPECT_EQ(clicked, 0);
    hand.button(false, SDL_BUTTON_RIGHT);
}

TEST_F(windows, can_be_moved_resized_rolled_up_and_closed) {
    WNT_win& win = add_window("WINDOW", {50, 50, 200, 200}, 1);
    win.min_width = win.min_height = 100;
    win.max_width = win.max_height = 250;
    win.close_box = 1;
    draw();
    hand.drag(100, 55, 300, 105);  // the window's title bar
    EXPECT_TRUE(win.x == 250 && win.y == 100);
    hand.drag(445, 295, 630, 470);  // the window's lower right corner
    EXPECT_TRUE(win.width == 250 && win.height == 250);
    hand.drag(495, 345, 260, 120);  // the lower right corner again
    EXPECT_TRUE(win.width == 100 && win.height == 100);

    win.rolled_up_x = 20;
    win.rolled_up_y = 400;
    hand.click(250 + 100 - 21, 107);  // the button that rolls up the window
    EXPECT_TRUE(win.rolled_up);
    hand.click(300, 150);
    EXPECT_FALSE(input_taken) << "a rolled-up window covers nothing but its tab";
    hand.drag(40, 405, 60, 300);  // the tab of the rolled-up window
    EXPECT_TRUE(win.rolled_up_x == 40 && win.rolled_up_y == 295 && win.x == 250);
    wn_show_window(win);
    EXPECT_FALSE(win.rolled_up);
    hand.click(250 + 100 - 8, 107);  // the close button
    EXPECT_TRUE(win.hidden);
    hand.click(300, 150);
    EXPECT_FALSE(input_taken);
    win.rolled_up = 1;
    wn_toggle_window(win);
    EXPECT_FALSE(win.hidden || win.rolled_up);
    win.rolled_up = 1;
    wn_toggle_window(win);
    EXPECT_FALSE(win.hidden || win.rolled_up) << "a rolled-up window counts as closed, so the key opens it";
    wn_toggle_window(win);
    EXPECT_TRUE(win.hidden);
}

// In flight, the mouse button fires the ship's guns. If the player has closed a window with this button, the
// guns must not fire until the button is released.
TEST_F(windows, a_press_that_closes_a_window_belongs_to_the_window_until_the_release) {
    WNT_win& win = add_window("WINDOW", {50, 50, 200, 200}, 1);
    win.close_box = 1;
    draw();
    hand.move(250 - 8, 57);  // the close button
    hand.button(true);
    EXPECT_TRUE(win.hidden);
    frame();
    EXPECT_TRUE(input_taken) << "the button is still held";
    hand.button(false);
    frame();
    EXPECT_FALSE(input_taken);
}

// A press in a window can lead from a map to the flight, where the mouse button fires the ship's guns. They
// must not fire before the player has released the button and presses it again.
TEST_F(windows, a_press_in_a_window_is_not_seen_by_the_screen_that_it_opens) {
    add_window("WINDOW", {50, 50, 200, 200}, 1);
    draw();
    hand.move(100, 100);
    hand.button(true);
    table.clear();  // the game has no windows now, as if another screen had opened
    for (int i = 0; i < 3; ++i) frame();
    EXPECT_FALSE(di_button_held(DI_LEFT));
    hand.button(false);
    hand.button(true);
    EXPECT_TRUE(di_button_held(DI_LEFT)) << "the player has pressed it again";
    hand.button(false);
}

TEST_F(windows, menu_bar_stays_on_top_and_opens_the_chosen_window) {
    WNT_win& win = add_window("OPTIONS", {10, 5, 300, 200}, 1);
    WNT_win& hidden = add_window("MESSAGES", {10, 50, 100, 100}, 2);
    hidden.hidden = hidden.rolled_up = 1;
    WNT_win& bar = add("", {0, 0, 0, 0});
    wn_set_menu_bar(bar);
    wn_add_menu(bar, 20, "MAIN");
    wn_add_menu_item(bar, "RAISE", [] { clicked = 50; });
    wn_add_menu(bar, 120, "CONTACTS");
    wn_add_menu_item(bar, "SCANNER   <L>", &win);
    wn_add_menu_item(bar, "MESSAGES  <M>", &hidden);
    wn_raise_windows(win);
    draw();
    hand.click(130, 8);  // the menu CONTACTS
    EXPECT_EQ(wn_busy_win, &bar);
    draw();
    constexpr int ROW = 17;              // height of the bar and of each entry
    hand.click(140, ROW + 2 + ROW + 5);  // the second entry, MESSAGES
    EXPECT_FALSE(hidden.hidden || hidden.rolled_up);
    EXPECT_GT(hidden.depth, win.depth);
    EXPECT_GT(bar.depth, hidden.depth);

    // The player can also press the mouse button on the menu MAIN, and release it on the menu's first entry.
    hand.move(30, 8);
    hand.button(true);
    hand.move(30, ROW + 8);
    hand.button(false);
    EXPECT_EQ(clicked, 50);
    // The pointer opens CONTACTS as soon as it gets there from MAIN. The click that follows must not close
    // it.
    hand.click(30, 8);
    hand.click(130, 8);
    EXPECT_EQ(wn_busy_win, &bar);
    hand.click(150, 8);  // but the next click does
    EXPECT_EQ(wn_busy_win, nullptr);
    hand.click(30, 8);
    hand.click(400, 300);  // a click elsewhere closes the menu
    EXPECT_EQ(wn_busy_win, nullptr);
}

TEST_F(windows, stay_below_the_menu_bar_wherever_they_are_put) {
    constexpr int BAR = 17;  // height of the menu bar
    WNT_win& win = add_window("OPTIONS", {100, 50, 300, 200}, 1);
    WNT_win& radar = add_window("RADAR", {100, 50, 300, 200}, 2);
    wn_set_menu_bar(add("", {0, 0, 0, 0}));
    draw();
    // Drags a window, or the tab of a rolled-up window, down by this much. Returns how far it has moved.
    const auto move = [this](int& y, int by) {
        const int from = y;
        hand.drag(150, y + 5, 150, y + 5 + by);
        draw();
        return y - from;
    };
    radar.hidden = 1;  // the radar would cover the other window
    move(win.y, -100);
    EXPECT_EQ(win.y, BAR);
    EXPECT_EQ(move(win.y, 40), 40);

    win.rolled_up = 1;
    win.rolled_up_x = 100;
    win.y = win.rolled_up_y = 0;  // behind the menu bar, where an older saved game may have put the window
    draw();
    EXPECT_EQ(move(win.rolled_up_y, 40), 40);
    win.rolled_up = 0;
    EXPECT_EQ(move(win.y, 40), 40);

    for (const int height : {600, 480}) {  // both are more than the room below the menu bar
        radar.y = 0;
        radar.height = height;
        radar.hidden = 0;
        draw();
        EXPECT_EQ(radar.y, BAR);
        EXPECT_EQ(radar.y + radar.height, d3d_screen_height);
    }
}

TEST_F(windows, error_window_closes_when_its_time_is_up) {
    WNT_win& win = add("", {0, 0, 0, 0});
    wn_set_error_window(win);
    WNT_win& other = add("MAP", {0, 0, 640, 480});
    op_window_options.error_seconds = 2;
    op_window_options.message_seconds = 50;  // for messages that aren't errors
    main_seconds = 100;
    wn_show_error(win, "Cannot undock. Cargo capacity exceeded");
    wn_raise_windows(other);
    EXPECT_GT(win.depth, other.depth) << "no other window may cover an error";
    main_seconds = 102;
    draw();
    EXPECT_FALSE(win.hidden) << "the clock counts whole seconds: the 2 seconds may not be over yet";
    // A jump into another system restarts the clock: the window gets its 2 seconds again.
    main_seconds = 0;
    wn_restart_time_outs();
    draw();
    EXPECT_FALSE(win.hidden);
    main_seconds = 3;
    draw();
    EXPECT_TRUE(win.hidden) << "the 2 seconds are certainly over";
    op_window_options.error_seconds = 0;
    wn_show_error(win, "Nobody sees this");
    EXPECT_TRUE(win.hidden);
    op_window_options = {};
}

// The player corrects what was wrong and clicks the button again. The old error must not stand there as if it
// had happened again.
TEST_F(windows, error_window_closes_when_the_player_does_something_else) {
    static WNT_win* error;
    static bool refuses;
    WNT_win& win = add("FILES", {0, 0, 200, 200});
    WNT_pane& pane = wn_add_components(win, 0, {20, 20, 100, 100}, WN_BARE, [](int, int) {
        if (refuses) wn_show_error(*error, "Refused");
    });
    wn_add_button(pane, 0, "SAVE", 10, 10, 80);
    wn_set_error_window(*(error = &add("", {0, 0, 0, 0})));
    draw();
    for (const bool refused : {true, false, true, false}) {
        refuses = refused;
        hand.click(refused ? 50 : 90, 40);  // not at the same place, as that would be a double click
        EXPECT_EQ(error->hidden, !refused);
    }
}

TEST_F(windows, are_moved_into_the_screen_when_they_open) {
    WNT_win& win = add("WINDOW", {600, 400, 200, 200});
    wn_show_window(win);
    EXPECT_TRUE(win.x == 600 && win.y == 400) << "an open window stays where it is";
    win.hidden = 1;
    wn_show_window(win);
    EXPECT_TRUE(win.x == 440 && win.y == 280);
}

TEST_F(windows, a_page_opens_beside_the_window_that_it_belongs_to) {
    WNT_win& system = add("SYSTEM", {20, 40, 500, 150});  // the page BODY belongs to this window
    WNT_win& page = add("BODY", {30, 60, 400, 200});
    page.hidden = 1;
    wnut_show_beside(page, system);
    EXPECT_FALSE(page.hidden);
    EXPECT_GE(page.y, 40 + 150) << "below the other window";
    EXPECT_LE(page.y + 200, 480) << "within the screen";
    page.y = 60;  // as if the player had moved the page while it was open
    wnut_show_beside(page, system);
    EXPECT_EQ(page.y, 60);
    // If the window SYSTEM is closed or rolled up, the page needn't keep clear of it, and opens where the
    // page was last.
    for (const bool rolled_up : {false, true}) {
        system.rolled_up = rolled_up;
        system.hidden = !rolled_up;
        page.hidden = 1;
        wnut_show_beside(page, system);
        EXPECT_EQ(page.y, 60);
    }
    system.hidden = system.rolled_up = 0;
    system.height = 300;  // leaves no room for the page below the window SYSTEM
    page.hidden = 1;
    wnut_show_beside(page, system);
    EXPECT_EQ(page.y, 60) << "the page opens where it was";
}

// ---- drawing

// Windows are transparent, but text behind a window must not disturb the text in the window.
TEST_F(windows, texts_behind_a_window_hardly_shine_through) {
    wn_add_text(add("BACK", {50, 50, 300, 200}), 0, {10, 20, 280, 150}, WN_BARE, "########################");
    // Returns the greatest brightness where the text is.
    const auto find_brightest = [] {
        uint32_t brightest = 0;
        for (uint32_t pixel : picture_part(70, 70, 200, 90)) brightest = std::max(brightest, pixel & 0xff);
        return brightest;
    };
    draw();
    EXPECT_GT(find_brightest(), 200u);
    add("FRONT", {60, 40, 300, 200});
    clear(0);
    draw();
    EXPECT_LT(find_brightest(), 40u);
}

TEST_F(windows, labels_stay_on_the_screen) {
    // Returns whether a rectangle has a white pixel.
    const auto has_white = [](int left, int top, int right, int bottom) {
        const std::vector<uint32_t> part = picture_part(left, top, right, bottom);
        return std::any_of(part.begin(), part.end(), [](uint32_t p) { return picture_near(p, 0xffffff); });
    };
    // Two lines of text (null is left out) begin so near to the lower right corner that they don't fit. They
    // must move to the left and up until they do.
    clear(0);
    wn_draw_label({"########", nullptr, "##"}, 630, 475, 0);
    const int width = 8 * wn_char_width, height = 2 * wn_char_height;
    EXPECT_TRUE(has_white(640 - width - 2, 480 - height - 1, 640 - width + 5, 480 - height + 5));
    EXPECT_TRUE(has_white(640 - width - 2, 480 - wn_char_height, 640 - width + 5, 480));
    clear(0);
    wn_draw_label({"########"}, 640, 100, 0);  // the labelled object is outside the screen
    EXPECT_FALSE(has_white(500, 90, 640, 120));
}

// Fills a window with every kind of control and pane, each too large for its place, and puts the window at
// all edges of the picture.
TEST_F(windows, nothing_is_drawn_outside_a_window_that_hangs_over_an_edge) {
    static char field[31] = "A text that is long enough";
    static int32_t number = 50;
    static WNT_row rows[20];
    WNT_win& win = add("A CAPTION THAT IS LONGER THAN ITS WINDOW IS WIDE", {0, 0, 200, 200});
    win.close_box = 1;
    const char* text = "Lines of text\nthat run on and on and on, far beyond the pane\n\n\n\n\n\n\n\n\nend";
    WNT_pane& pane = wn_add_components(win, 0, {10, 20, 180, 90}, WN_FRAMED, nullptr);
    wn_add_slider(pane, 0, "Slider", -10, 10, 150, &number, 0, 100, 1);
    wn_add_spin(pane, 1, "Spin", 100, 10, 150, &number, 0, 100, 1);
    wn_add_text_field(pane, 2, "Field", 10, 40, field, 30);
    wn_add_list(pane, 3, 10, 60, 30, 10, rows, 20, 0);
    wn_add_choice(pane, 4, "Choice", 10, 70, rows, 20, &number);
    wn_add_frame(pane, 5, "A frame around all of them", 0, 4);
    wn_add_text(win, 1, {10, 120, 180, 40}, WN_FRAMED, text);
    // This pane draws far beyond its own edges.
    wn_add_draw_area(win, 2, {10, 170, 180, 20}, WN_BARE, nullptr, [](WNT_pane&, int x, int y) {
        rndd_draw_line(x - 5'000, y - 4'000, x + 5'000, y + 4'000, 0xff0000, 0xff0000, 0xff0000);
        rndd_draw_line(x, INT32_MIN, x, INT32_MAX, 0xff0000);
        rndd_draw_circle(x + 90, y, 300, 0xff0000);
        rndd_fill_box(INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX, 0xff0000);
        rndd_draw_sprite(x + 170, y + 10, bm_textures[BM_CONTROLS_SLOT]);
        rndd_draw_text("text at the edge", 0xff0000, x - 30, y + 15);
    });
    // Positions of the window: over each edge of the picture, over two corners, and outside of the picture.
    constexpr int places[][2] = {{-100, 140},  {540, 140}, {220, -100}, {220, 380},
                                 {-100, -100}, {540, 380}, {700, 600}};
    for (const auto& place : places) {
        win.x = place[0];
        win.y = place[1];
        clear(0x305070);
        draw();
        std::vector<uint32_t> picture;
        d3d_read_picture(picture);
        int outside = 0, inside = 0;  // pixels that aren't in the colour of the background
        for (int y = 0; y < 480; ++y)
            for (int x = 0; x < 640; ++x) {
                const bool in = x >= win.x && x < win.x + 200 && y >= win.y && y < win.y + 200;
                if (picture[size_t(y * 640 + x)] != 0x305070) ++(in ? inside : outside);
            }
        EXPECT_EQ(outside, 0) << place[0] << ", " << place[1];
        EXPECT_EQ(inside > 0, place[0] < 640) << place[0] << ", " << place[1];
    }
}

// Makes the window smaller than its panes. Nothing may be drawn outside it.
TEST_F(windows, panes_are_cut_when_the_window_is_made_smaller) {
    static int32_t number = 50;
    static char notes[100] = "Some notes\nin three\nlines";
    WNT_win& win = add("WINDOW", {100, 100, 400, 300});
    WNT_pane& pane = wn_add_components(win, 0, {20, 20, 160, 260}, WN_BARE, nullptr);
    wn_add_slider(pane, 0, "Slider", 10, 30, 140, &number, 0, 100, 1);
    wn_add_button(pane, 1, "FAR BELOW", 10, 200, 100);
    wn_add_editable_text(win, 1, {200, 20, 100, 30}, notes, 99);
    wn_add_text(win, 2, {200, 200, 100, 40}, WN_FRAMED, notes);
    for (const auto& size : {WNT_size{250, 250}, {210, 120}, {50, 50}}) {
        win.width = size.width;
        win.height = size.height;
        clear(0x305070);
        draw();
        std::vector<uint32_t> picture;
        d3d_read_picture(picture);
        int outside = 0;  // pixels outside the window that aren't in the colour of the background
        for (int y = 0; y < 480; ++y)
            for (int x = 0; x < 640; ++x)
                outside += !(x >= 100 && x < 100 + size.width && y >= 100 && y < 100 + size.height) &&
                           picture[size_t(y * 640 + x)] != 0x305070;
        EXPECT_EQ(outside, 0) << size.width << " x " << size.height;
    }
}

// Draws a 3D view with three white squares: one in the middle, one 80 units to the right and one 80 units up.
void draw_points(WNT_pane& pane, int x, int y) {
    const WNT_view view = wnut_set_d3d_clipped_view_port(x, y, pane.width);
    if (!view.port.width) return;  // the view is outside of the screen
    d3d_clear_picture(0x202020);
    d3d_reset_states();
    d3d_set_view_transform({0, 0, 0}, 0, 0, 0);
    d3d_set_render_state(D3D_CULL, D3D_CULL_NONE);
    d3d_set_render_state(D3D_LIGHTING, 0);
    wnut_set_d3d_clipped_view_port(x, y, pane.width);  // again: d3d_reset_states has undone the first call
    const float distance = 100 / view.tangent;  // at this distance, half the view's height is 100 units
    // Draws a square with its middle at x, y.
    const auto draw_square = [&](float middle_x, float middle_y) {
        constexpr float HALF = 6;  // half of the square's width
        D3DT_vertex corners[4] = {};
        for (int i = 0; i < 4; ++i) {
            corners[i].x = middle_x + (i == 1 || i == 2 ? HALF : -HALF);
            corners[i].y = middle_y + (i >= 2 ? HALF : -HALF);
            corners[i].z = distance;
        }
        d3d_draw_primitive(D3D_TRIANGLE_FAN, D3D_MODEL_FORMAT, corners, 4);
    };
    draw_square(0, 0);
    draw_square(80, 0);
    draw_square(0, -80);  // up
}

TEST_F(windows, a_3d_view_in_a_half_covered_window_is_cut_but_does_not_move) {
    WNT_win& win = add("VIEW", {100, 100, 300, 300});
    wn_add_draw_area(win, 0, {0, 14, 300, 248}, WN_BARE, draw_points, nullptr);
    // draw_points draws three white squares: one in the middle of the view, one to the right and one above.
    // The position of the middle square in the window, and its distance from each of the others, in pixels.
    constexpr int middle_x = 150, middle_y = 14 + 124, reach = 99;
    const struct {
        int x, y;                   // position of the window
        bool middle, right, upper;  // which of the three white squares can be seen
    } cases[] = {{100, 100, true, true, true},
                 {-160, 100, false, true, false},
                 {400, 100, true, false, true},
                 {100, -70, true, true, false},
                 {100, 400, false, false, true}};
    for (const auto& c : cases) {
        win.x = c.x;
        win.y = c.y;
        clear(0);
        draw();
        const int x = c.x + middle_x, y = c.y + middle_y;
        const auto white = [](int px, int py) {
            return px >= 0 && px < 640 && py >= 0 && py < 480 && picture_pixel_is(px, py, 0xffffff);
        };
        EXPECT_EQ(white(x, y), c.middle) << c.x << ", " << c.y;
        EXPECT_EQ(white(x + reach, y), c.right) << c.x << ", " << c.y;
        EXPECT_EQ(white(x, y - reach), c.upper) << c.x << ", " << c.y;
        for (int sign : {-1, 1}) EXPECT_FALSE(white(x + reach + sign * 12, y)) << "the square is too large";
    }
    // Now another window covers the right half of the view.
    win.x = win.y = 100;
    WNT_win& cover = add("COVER", {280, 150, 200, 200});
    clear(0);
    draw();
    EXPECT_TRUE(picture_pixel_is(100 + middle_x, 100 + middle_y, 0xffffff));
    EXPECT_FALSE(picture_pixel_is(100 + middle_x + reach, 100 + middle_y, 0xffffff));
    EXPECT_TRUE(picture_pixel_is(cover.x + 100, cover.y, op_window_options.frame));
}

TEST_F(windows, font_has_rules_that_join_a_pound_sign_and_a_marker) {
    clear(0);
    rndd_clip_to_screen();
    // Control characters draw rules (straight lines). Here three lines of text make a cross: \10 is a
    // vertical rule, \7 a horizontal one, and \14 a crossing. Characters are 7 x 11 pixels large.
    const char* const lines[] = {"\10", "\7\14\7", "\10"};
    for (int i = 0; i < 3; ++i) rndd_draw_text(lines[i], 0xffffffff, i == 1 ? 10 : 17, 10 + 11 * i);
    rndd_draw_text("£", 0xffffffff, 100, 10);  // must be one character, not the two bytes of UTF-8
    std::vector<uint32_t> picture;
    d3d_read_picture(picture);
    const auto lit = [&](int x, int y) { return picture[size_t(y * 640 + x)] != 0; };
    // Find the horizontal and the vertical line of the cross. Neither line may have a gap between one
    // character and the next.
    int row = 0, column = 0;
    while (row < 11 && !lit(10, 21 + row)) ++row;
    while (column < 7 && !lit(17 + column, 10)) ++column;
    ASSERT_TRUE(row < 11 && column < 7);
    for (int x = 10; x < 31; ++x) EXPECT_TRUE(lit(x, 21 + row)) << x;
    for (int y = 10; y < 43; ++y) EXPECT_TRUE(lit(17 + column, y)) << y;
    int pound = 0, beside = 0;  // lit pixels of the pound sign, and of the space to its right
    for (int y = 10; y < 21; ++y)
        for (int x = 100; x < 114; ++x) (x < 107 ? pound : beside) += lit(x, y);
    EXPECT_GT(pound, 10);
    EXPECT_EQ(beside, 0);

    // A marker is a white circle with a radius of 4 pixels, here filled with blue.
    rndd_draw_marker(200, 100, 0xffffff, 0x0000df);
    d3d_read_picture(picture);
    for (int side : {-1, 1}) {
        EXPECT_EQ(picture[size_t(100 * 640 + 200 + 4 * side)], 0xffffffu) << "the circle is closed";
        EXPECT_EQ(picture[size_t((100 + 4 * side) * 640 + 200)], 0xffffffu);
        EXPECT_EQ(picture[size_t(100 * 640 + 200 + 2 * side)], 0x0000dfu);
    }
}

TEST_F(windows, loading_box_is_shown_immediately) {
    clear(0x405060);
    const uint32_t flushes = d3d_counts.layer_flushes;
    wn_draw_status("CREATING GALACTIC DB", 50, WN_STATUS_BOTTOM);  // 50 per cent
    EXPECT_EQ(d3d_counts.layer_flushes, flushes + 1) << "the box doesn't wait for the end of the frame";
    const int x = (640 - 400) / 2, y = 480 - 100;  // the box is 400 wide and begins 100 above the lower edge
    EXPECT_TRUE(picture_pixel_is(x + 200, y, op_window_options.frame));
    EXPECT_TRUE(picture_pixel_is(x - 1, y + 25, 0x405060));
    EXPECT_FALSE(picture_near(picture_pixel(x + 40, y + 32), picture_pixel(x + 360, y + 32), 20))
        << "half of the bar is filled";
}

}  // namespace
