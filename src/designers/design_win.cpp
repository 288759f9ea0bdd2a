#include "designers/design_win.h"

#include "base/utility.h"
#include "designers/cylinder_win.h"
#include "designers/designers.h"
#include "device/input/di_lib.h"
#include "ui/win_build.h"

WNT_win *sdwn_cyl_comp_win, *sdwn_menubar_win;
WNT_win* sdwn_windows[2];

static void sdwn_create_menubar_win(WNT_win& bar) {
    wn_set_menu_bar(bar);
    wn_add_menu(bar, 20, "COMPONENTS");
    wn_add_menu_item(bar, "CYLINDER COMPONENT   <C>", sdwn_cyl_comp_win);
    wn_add_menu(bar, 140, "DESIGNERS");
    for (const DST_designer& designer : ds_designers())
        if (designer.menu_item) wn_add_menu_item(bar, designer.menu_item, ds_enter, designer.mode);
}

void sdwn_window_init() {
    // Windows exist until the game ends, so they are allocated only once.
    if (!sdwn_cyl_comp_win) {
        sdwn_cyl_comp_win = wn_new_window("sdwn_cyl_comp_win");
        sdwn_menubar_win = wn_new_window("sdwn_menubar_win");
    }
    sdwn_create_cyl_comp_win(*sdwn_cyl_comp_win);
    sdwn_create_menubar_win(*sdwn_menubar_win);
    sdwn_windows[0] = sdwn_cyl_comp_win;
    sdwn_windows[1] = sdwn_menubar_win;
    wn_link_windows(sdwn_windows, int(std::size(sdwn_windows)));
}

void sdwn_draw_design() {
    UT_TRACE("Start");
    ds_start_scene();
}

void sdwn_draw_design_win() {
    UT_TRACE("Start");
    ds_draw_window_table(sdwn_windows);
    UT_TRACE("END");
}

bool sdwn_win_get_user_input() {
    const bool used = wn_table_get_user_input(sdwn_windows, int(std::size(sdwn_windows)));
    // While the player uses a window, C may be a letter that they type.
    if (!wn_busy_win && di_key_pressed(DI_KEY_C)) wn_toggle_window(*sdwn_cyl_comp_win);
    return used;
}
