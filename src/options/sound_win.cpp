// sound_win.cpp: the window SOUND EFFECT OPTIONS: a volume and a TEST button for each sound file.
#include <algorithm>

#include "device/sound/sound_fx.h"
#include "options/options_local.h"

enum { FILES_PANE, SAVE_PANE };
enum { NAME, VOLUME, TEST, SLOTS_A_FILE };  // each sound file has three controls in the window
constexpr int MOST_FILES = 64, SAVE = 20;

static void opsx_sound_win_cb(int pane, int component) {
    sx_det_loudnesses();  // the player may have moved a slider
    if (pane == FILES_PANE && component % SLOTS_A_FILE == TEST) sx_test_sound_fx(component / SLOTS_A_FILE);
    if (pane == SAVE_PANE && component == SAVE) op_check_save(sx_save_settings());
}

void opsx_create_sound_window() {
    WNT_win& win = *op_sound_win;
    wn_set_window(win, "SOUND EFFECT OPTIONS", {20, 20, 546, 470}, WN_LEAST_SIZE);
    WNT_pane& files = wn_add_components(win, FILES_PANE, {15, 20, 496, 380}, WN_FRAMED, opsx_sound_win_cb);
    for (int i = 0; i < std::min(sx_settings.count, MOST_FILES); ++i) {
        WVT_sound_fx_setting& file = sx_settings.file[i];
        const int slot = i * SLOTS_A_FILE, y = 30 + 48 * i;
        wn_add_label(files, slot + NAME, file.name, 10, y);
        wn_add_slider(files, slot + VOLUME, "Volume", 150, y, 150, &file.volume, 0, 100, 1);
        wn_add_push_button(files, slot + TEST, "TEST", 330, y, 70);
    }
    WNT_pane& buttons = wn_add_components(win, SAVE_PANE, {15, 390, 496, 50}, WN_BARE, opsx_sound_win_cb);
    wn_add_push_button(buttons, SAVE, "SAVE", 0, 30, 120);
}
