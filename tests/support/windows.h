// windows.h: for tests that draw windows and use them with mouse and keys. The picture has 640 x 480 pixels.
#pragma once
#include "base/options.h"
#include "device/input/di_lib.h"
#include "frame/controls.h"
#include "player/screen_mode.h"
#include "scenes/hand.h"
#include "ships/hw_ship.h"
#include "support/picture.h"
#include "ui/help.h"
#include "ui/language.h"
#include "ui/win_build.h"

struct Windows : Picture {
    static inline std::vector<WNT_win*> table;
    static inline bool input_taken;  // whether the windows took the last frame's input
    Hand hand{frame};

    void SetUp() override {
        open(640, 480);
        hwsh_create_pools();  // get_user_input needs the player's ship
        di_init();
        bm_load_bmp_files();
        wn_init();
        ln_init();
        if (!hl_help_win) hl_init();
        sc_screen_mode = SC_BLANK;
        table.clear();
        input_taken = false;
        op_input_options.double_click_time = 0;  // no time passes between clicks, but each of them counts
        hand.move(639, 479);
    }
    void TearDown() override {
        frame();  // a window that still holds the mouse or the keys lets go of them
        frame();
        op_input_options = {};
        di_close();
        Picture::TearDown();
    }
    // Lets the game read the input of one frame and pass it to the test's windows.
    static void frame() {
        get_user_input();
        input_taken = wn_table_get_user_input(table.data(), int(table.size()));
    }
    // Adds a window on top of the others.
    static WNT_win& add(const char* caption, const WNT_box& place) {
        static WNT_win* made[16];  // windows can't be deleted, so all tests use the same ones
        if (!made[table.size()]) made[table.size()] = wn_new_window("test");
        WNT_win& win = *made[table.size()];
        wn_set_window(win, caption, place);
        table.push_back(&win);
        std::sort(table.begin(), table.end(), wn_compare_depth);
        std::rotate(table.begin(), std::find(table.begin(), table.end(), &win) + 1, table.end());
        wn_link_windows(table.data(), int(table.size()));
        return win;
    }
    static void draw() { wn_draw_window_table(table.data(), int(table.size())); }
    static void clear(uint32_t colour) {
        d3d_set_view_port({0, 0, d3d_screen_width, d3d_screen_height});
        d3d_clear_picture(colour);
    }
};
