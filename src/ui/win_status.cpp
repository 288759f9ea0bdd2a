// win_status.cpp: the loading-status box.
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

// A bar moves on once in a frame's time: presenting every step would take longer than the work that it shows.
static bool is_due(const char* text) {
    constexpr int STEPS_A_SECOND = 33;
    static char last_text[100];
    static int64_t next_step;
    const int64_t now = sy_counter();
    if (now < next_step && strcmp(text, last_text) == 0) return false;
    ut_copy_text(last_text, sizeof last_text, text);
    next_step = now + sy_counter_frequency() / STEPS_A_SECOND;
    return true;
}

void wn_draw_status(const char* text, int percent, WNT_status_place place) {
    UT_TRACE("%s", text);
    if (!is_due(text)) return;
    constexpr int width = 400, height = 50;
    const OPT_window_options& o = op_window_options;
    const int x = (d3d_screen_width - width) / 2;
    const int y = place == WN_STATUS_TOP      ? 50
                  : place == WN_STATUS_MIDDLE ? (d3d_screen_height - height) / 2
                                              : d3d_screen_height - 100;  // below the title
    const RNDDT_clip before = rndd_get_clip();
    rndd_clip_to_screen();
    // Opaque, as one box after the other is drawn over the same picture.
    wn_draw_bevel_box(x, y, width, height, o.frame, wn_mix(0, o.secondary, 60));
    const char* shown = ln_text(text);
    const int length = std::min(int(strlen(shown)), (width - 20) / wn_char_width);
    if (percent > 100) {
        rndd_draw_text(shown, length, o.text, x + 10, y + (height - wn_char_height) / 2);
    } else {
        const int inner = width - 20, filled = std::max(percent, 0) * (inner - 4) / 100;
        rndd_draw_text(shown, length, o.text, x + 10, y + 8);
        rndd_draw_clipped_box(x + 10, y + 25, inner, 15, o.primary);
        for (int row = 0; row < 11; ++row)
            rndd_fill_box(x + 12, y + 27 + row, filled, 1, wn_mix(o.frame, o.primary, 40 + row * 6));
        char figure[16];
        snprintf(figure, sizeof figure, "%d%%", std::max(percent, 0));
        rndd_draw_text(figure, o.text, x + width / 2 - 10, y + 27);
    }
    rndd_set_clip(before);
    d3d_flip_back_buffer();
    mx_pump();
}

void (*wn_draw_status_backdrop)();

void wn_prepare_status() {
    if (wn_draw_status_backdrop) wn_draw_status_backdrop();
}
