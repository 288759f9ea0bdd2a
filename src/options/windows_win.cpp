// windows_win.cpp: the window WINDOWS OPTIONS: colours, time-outs and the pointer of all windows.
#include "base/options.h"
#include "base/utility.h"
#include "options/options_local.h"
#include "ui/win_util.h"

constexpr int SAVE = 100;
constexpr int SLIDER_WIDTH = 180, SLIDER_STEP = 45;  // pixels

// clang-format off
namespace {
static constexpr struct Colour {
    uint32_t OPT_window_options::*word;  // the setting, 0xTTRRGGBB
    uint32_t top_byte;  // TT, which the player can't change; 0xfe: the colour only tints and darkens what lies below
    const char* title;
    int first_slot;  // slots of the controls: three sliders from here on, then the frame around them
    int x, y;
} COLOURS[] = {
    {&OPT_window_options::primary,     0,    "WINDOW PRIMARY Colour",    8, 110,  40},
    {&OPT_window_options::secondary,   0,    "WINDOW SECONDARY Colour", 12, 320,  40},
    {&OPT_window_options::title,       0xff, "WINDOW TITLE Colour",     20, 530,  40},
    {&OPT_window_options::frame,       0,    "FRAME Colour",             0, 110, 200},
    {&OPT_window_options::text,        0xff, "WINDOW TEXT Colour",      32, 320, 200},
    {&OPT_window_options::fill,        0xfe, "FILL Colour",              4, 530, 200},
    {&OPT_window_options::button,      0,    "PUSH BUTTON Colour",      24, 110, 360},
    {&OPT_window_options::button_edge, 0,    "PUSH BUTTON EDGE Colour", 28, 320, 360},
};
}  // namespace
// clang-format on
static uint8_t channels[std::size(COLOURS)][3];  // values of the sliders for red, green and blue

void op_pack_window_colours() {
    for (size_t i = 0; i < std::size(COLOURS); ++i) {
        const auto [red, green, blue] = channels[i];
        op_window_options.*COLOURS[i].word =
            COLOURS[i].top_byte << 24 | uint32_t(red << 16 | green << 8 | blue);
    }
}

static void op_windows_win_cb(int, int component) {
    op_pack_window_colours();
    wnut_set_sprite_colours();
    if (component == SAVE)
        op_check_save(ut_save_file("user/window.sav", &op_window_options, sizeof op_window_options));
}

static void add_slider(WNT_pane& pane, int slot, const char* caption, int x, int y, WNT_value value,
                       int most) {
    wn_add_slider(pane, slot, caption, x, y, SLIDER_WIDTH, value, 0, most, 1).anchor = WN_CENTRE;
}

static void add_colour(WNT_pane& pane, const Colour& colour, uint8_t values[3]) {
    static const char* const CAPTIONS[3] = {"RED", "GREEN", "BLUE"};
    for (int i = 0; i < 3; ++i) {
        values[i] = uint8_t(op_window_options.*colour.word >> (16 - 8 * i));
        add_slider(pane, colour.first_slot + i, CAPTIONS[i], colour.x, colour.y + SLIDER_STEP * i, &values[i],
                   255);
    }
    wn_add_frame(pane, colour.first_slot + 3, colour.title, colour.first_slot, colour.first_slot + 2);
}

void op_create_windows_window() {
    OPT_window_options& o = op_window_options;
    wn_set_window(*op_wind_win, "WINDOWS OPTIONS", {20, 20, 700, 710}, WN_LEAST_SIZE);
    WNT_pane& p = wn_add_components(*op_wind_win, 0, {20, 20, 640, 660}, WN_FRAMED, op_windows_win_cb);
    for (size_t i = 0; i < std::size(COLOURS); ++i) add_colour(p, COLOURS[i], channels[i]);
    add_slider(p, 16, "Darkening Factor", 110, 520, &o.darkening, 100);
    add_slider(p, 17, "Error Message Timeout", 110, 565, &o.error_seconds, 100);
    add_slider(p, 18, "Info Message Timeout", 110, 610, &o.message_seconds, 100);
    wn_add_frame(p, 19, "TIMEOUTS & DARKENING", 16, 18);
    wn_add_check_box(p, 36, "LARGE MOUSE POINTER", 230, 520, &o.large_pointer);
    wn_add_button(p, SAVE, "SAVE", 230, 565, 100);
}
