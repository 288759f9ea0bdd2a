#include "scenes/options.h"

#include <algorithm>

#include "base/options.h"
#include "frame/main_loop.h"
#include "options/options_win.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/game.h"
#include "scenes/patience.h"

WNT_win* scene_open_options(const std::string& name) {
    // The windows in the order of SCENE_OPTIONS_WINDOWS: first the menu, then the windows that its entries
    // open, in the order of OPT_menu_entry
    WNT_win* const windows[] = {op_main_win,  op_video_win, op_wind_win,  op_diag_win,
                                op_music_win, op_sound_win, op_input_win, op_keyboard_win,
                                op_ship_win,  op_pref_win,  op_load_win,  op_recycle_win};
    const auto found = std::ranges::find(SCENE_OPTIONS_WINDOWS, name);
    if (found == std::end(SCENE_OPTIONS_WINDOWS)) return nullptr;
    const int place = int(found - SCENE_OPTIONS_WINDOWS);
    if (!op_options_active) op_toggle_options();
    scene_run_frames(1);
    if (place > 0) scene_press_control(*op_main_win, 0, OP_MENU_VIDEO + place - 1);
    return windows[place];
}

void scene_leave_title() {
    if (sc_screen_mode != SC_TITLE) return;
    scene_press_control(*scene_open_options("menu"), 0, OP_MENU_RESTART);
    scene_repeat_until([] { return sc_screen_mode != SC_TITLE; }, main_step);
}
