// Uses the help screen and the MESSAGES window in the way that a player does.
#include "ui/help.h"

#include "player/messages.h"
#include "screens/message_win.h"
#include "support/windows.h"
#include "ui/help_local.h"

namespace {

using help = Windows;

TEST_F(help, opens_and_closes_with_its_key_and_its_close_button) {
    constexpr int WIDTH = 600;  // of the window
    hand.key(SDL_SCANCODE_H);
    EXPECT_TRUE(hl_help_shown);
    hand.key(SDL_SCANCODE_H);
    EXPECT_FALSE(hl_help_shown);
    hand.key(SDL_SCANCODE_H);
    WNT_win& win = *hl_help_win;
    win.x = win.y = 0;
    win.width = WIDTH;
    hl_draw_help_win();
    hand.click(WIDTH - 8, 7);  // the close button
    EXPECT_FALSE(hl_help_shown);
    hand.key(SDL_SCANCODE_H);
    EXPECT_TRUE(hl_help_shown && !win.hidden) << "it can be opened again";
    hand.key(SDL_SCANCODE_H);
}

TEST_F(help, every_page_fits_its_pane_and_names_only_keys_that_exist) {
    WNT_component& list = hl_help_win->panes[0].components[0];  // the titles of the pages
    for (list.selected = 0; list.selected < list.row_count; ++list.selected) {
        hl_help_win->panes[0].callback(0, 0);  // opens the selected page
        hl_draw_help_win();
        const std::string text = hl_help_win->panes[1].text;
        const char* title = list.rows[list.selected].text;
        EXPECT_GT(text.size(), 100u) << title;
        // Pages name keys as <Insert>: each such name must belong to one of the 255 key codes.
        for (size_t at = text.find('<'); at != std::string::npos; at = text.find('<', at + 1)) {
            const std::string name = text.substr(at + 1, text.find('>', at) - at - 1);
            int key = 1;
            while (key < 256 && name != di_key_name(key)) ++key;
            EXPECT_LT(key, 256) << title << ": " << name;
        }
        EXPECT_LE(hl_help_win->panes[1].content_width, hl_help_win->panes[1].max_width) << title;
    }
    list.selected = 0;
}

// Formats a page for 17 characters in a line. <Accelerate> becomes the name of its key.
TEST_F(help, long_lines_in_lists_and_tables_continue_below_their_text) {
    const std::string shown = hl_format_page(
        "One two three\nfour\n\n 1  Press <Accelerate> now and\nwait\n 2  Done\n Camera   sees\nall of it",
        kb_tactical_keys, 17);
    EXPECT_EQ(shown,
              "One two three\nfour\n\n"
              " 1  Press <=> now\n    and wait\n 2  Done\n"
              " Camera   sees\n          all of\n          it\n");
}

// Several screens have a window MESSAGES. All these windows show the same list and the same message. The
// newest message is at the top of the list.
TEST_F(help, messages_can_be_read_and_deleted_in_every_window) {
    constexpr int LIST = 10;  // the control with the list of messages
    // In pixels: where the first row of the list and the button DELETE begin, and the height of a row.
    constexpr int FIRST_ROW = 40, DELETE_BUTTON = 20 + 424, ROW = 11;
    mg_init();
    mg_clear();
    for (const char* subject : {"first", "second", "third"}) mg_add_message(subject, "Police", "body");
    static WNT_win *one, *two;
    one = &add("", {0, 0, 0, 0});
    two = &add("", {0, 0, 0, 0});
    mg_create_msg_win(*one, [](int pane, int component) { mg_msg_win_cb(*one, pane, component); });
    mg_create_msg_win(*two, [](int pane, int component) { mg_msg_win_cb(*two, pane, component); });
    two->hidden = 1;
    one->x = one->y = 0;
    draw();
    hand.click(60, FIRST_ROW + ROW + 5);  // the second message
    EXPECT_EQ(std::string(mg_current_text).find("second"), 0u);
    EXPECT_EQ(two->panes[0].components[LIST].selected, 1);
    hand.click(60, DELETE_BUTTON + 5);
    EXPECT_EQ(mg_count, 2);
    EXPECT_EQ(std::string(mg_current_text).find("first"), 0u) << "shows the next message in the list";
    hand.click(60, DELETE_BUTTON + 5);
    hand.click(60, DELETE_BUTTON + 5);
    hand.click(60, DELETE_BUTTON + 5);  // there is nothing left to delete
    EXPECT_EQ(mg_count, 0);
    EXPECT_STREQ(mg_current_text, "");
    EXPECT_EQ(two->panes[0].components[LIST].row_count, 0);
}

}  // namespace
