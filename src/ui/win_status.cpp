// win_status.cpp: the box that shows the progress of loading, and the start-up of the window toolkit.
#include <algorithm>
#include <cstdio>
#include <cstring>

#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "device/sound/music_fx.h"
#include "ui/language.h"
#include "ui/win_local.h"
#include "ui/win_util.h"

void wn_init() {
    rndd_load_font();
    wnut_set_sprite_colours();
    rndd_clip_to_screen();
}

// Showing every step of a progress bar on the screen would take longer than the loading itself.
static bool is_due(const char* text) {
    constexpr int STEPS_A_SECOND = 33;
    static char last_text[100];
    static int64_t next_time;  // value of sy_counter at which the box with the progress bar is drawn again
    const int64_t now = sy_counter();
    if (now < next_time && strcmp(text, last_text) == 0) return false;
    ut_copy_text(last_text, sizeof last_text, text);
    next_time = now + sy_counter_frequency() / STEPS_A_SECOND;
    return true;
}

void wn_draw_status(const char* text, int percent, WNT_status_place place) {
    UT_TRACE("%s", text);
    if (!is_due(text)) return;
    constexpr int width = 400, height = 50;
    const OPT_window_options& o = op_window_options;
    const int x = (d3d_screen_width - width) / 2;
    // At the bottom, the box lies below the game's name in the picture that is shown while the game loads.
    const int y = place == WN_STATUS_TOP      ? 50
                  : place == WN_STATUS_MIDDLE ? (d3d_screen_height - height) / 2
                                              : d3d_screen_height - 100;
    const RNDDT_clip before = rndd_get_clip();
    rndd_clip_to_screen();
    // The box must be opaque: each step of the progress bar is drawn over the previous step.
    wn_draw_bevel_box(x, y, width, height, o.frame, wn_mix_colours(WN_BLACK, o.secondary, 60));
    const char* shown = ln_text(text);
    const int length = std::min(int(strlen(shown)), (width - 20) / wn_char_width);
    const bool text_only = percent > 100;
    if (text_only) {
        rndd_draw_text(shown, length, o.text, x + 10, y + (height - wn_char_height) / 2);
    } else {
        // Between the bar's outline and its filling, 2 pixels stay free on every side. The filling's colour
        // changes a little from row to row.
        constexpr int bar_width = width - 20, bar_height = 15;
        const int filled = std::max(percent, 0) * (bar_width - 4) / 100;
        rndd_draw_text(shown, length, o.text, x + 10, y + 8);
        rndd_draw_clipped_box(x + 10, y + 25, bar_width, bar_height, o.primary);
        for (int row = 0; row < bar_height - 4; ++row)
            rndd_fill_box(x + 12, y + 27 + row, filled, 1, wn_mix_colours(o.frame, o.primary, 40 + row * 6));
        char percentage[16];
        snprintf(percentage, sizeof percentage, "%d%%", std::max(percent, 0));
        rndd_draw_text(percentage, o.text, x + width / 2 - 10, y + 27);
    }
    rndd_set_clip(before);
    d3d_flip_back_buffer();
    mx_pump();  // keeps the music playing while the game is loading
}

void (*wn_draw_status_backdrop)();

void wn_prepare_status() {
    if (wn_draw_status_backdrop) wn_draw_status_backdrop();
}
