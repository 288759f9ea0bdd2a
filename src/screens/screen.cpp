#include "screens/screen.h"

#include "device/di_lib.h"
#include "device/music_fx.h"
#include "device/snap.h"
#include "device/sound_fx.h"
#include "frame/clock.h"
#include "frame/controls.h"
#include "frame/demo.h"
#include "frame/utility.h"
#include "options/options.h"
#include "options/options_win.h"
#include "ships/hw_ship.h"
#include "ui/help.h"
#include "ui/language.h"

uint32_t sc_screen_mode;

uint32_t sc_det_docked_screen_mode() {
    switch (hwsh_ships[0].mode) {
        case HWSH_DOCKED: return SC_DOCKED;
        case HWSH_LANDED: return SC_LANDED;
        case HWSH_LANDED_AT_CITY: return SC_LANDED_AT_CITY;
        default: return SC_FLIGHT;
    }
}

void sc_draw_view_scene() {
    rndd_clip_to_screen();
    switch (sc_screen_mode) {
        case SC_FLIGHT: demo_draw_scene(); break;
    }
}

static void draw_paused() {
    const int x = d3d_screen_width - 10 * wn_char_width;
    const OPT_window_options& look = op_window_options;
    wn_draw_bevel_box(x - 2, 46, 8 * wn_char_width + 4, wn_char_height + 5, look.frame, look.secondary);
    rndd_draw_text(ln_text(" PAUSED"), look.text, x, 50);
}

void sc_draw_view_sprites() {
    switch (sc_screen_mode) {
        case SC_FLIGHT: demo_draw_sprites(); break;
    }
    if (op_options_active) op_draw_options();
    if (hl_help_shown) hl_draw_help_win();
    UT_TRACE("Drawing sprites");
    rndd_clip_to_screen();
    wn_draw_mouse_pointer();
    rndd_draw_number(main_fps, 0xffff00, d3d_screen_width - 30, 30);
    if (ct_paused) draw_paused();
}

// It comes after the 3D pass, so a frame shows the world as it was before.
void sc_move_objects() {
    UT_PERF("sc_move_objects");
    demo_move();
}

static void play_sounds() {
    UT_PERF("sx_sound_fx");
    if (!ct_paused && !op_options_active) {
        const MTT_vector& ahead = sc_camera_view_dir;
        const float speed = sc_camera_speed;
        sx_set_listener(sc_camera_pos, sc_camera_angles, {ahead.x * speed, ahead.y * speed, ahead.z * speed});
        sx_play_3d_sfx();
    }
    mx_update_music_fx();
    mx_pump();
}

static void take_screenshot(const KBT_key_map& key, bool input_taken) {
    if (!input_taken && di_key_pressed(key)) sn_screen_snapshot();
}

void sc_draw_view(bool input_taken) {
    {
        UT_PERF("sc_draw_view");
        ut_restart_trace_file();
        UT_TRACE("Start Screen Render>--------------------------------------");
        sc_draw_view_scene();
    }
    UT_TRACE("Moving objects and SFX");
    take_screenshot(kb_main_keys[KB_MAIN_SCREENSHOT_PLAIN], input_taken);
    {
        UT_PERF("General CPU actions");
        if (!ct_paused && !op_options_active) sc_move_objects();
        play_sounds();
    }
    UT_PERF("sc_draw_view_other");
    UT_TRACE("Drawing other stuff");
    sc_draw_view_sprites();
    UT_TRACE("END");
    take_screenshot(kb_main_keys[KB_MAIN_SCREENSHOT], input_taken);
}
