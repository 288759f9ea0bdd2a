#include "frame/main_loop.h"

#include "base/clock.h"
#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/input/di_lib.h"
#include "device/input/input_fx.h"
#include "device/picture/d3d_lib.h"
#include "frame/controls.h"
#include "frame/init_game.h"
#include "options/saves/save.h"
#include "render/advert.h"
#include "screens/screen.h"
#include "screens/screen_introduction.h"
#include "weapons/guns/guns.h"

static void game_main() {
    UT_PERF("game_main");
    sv_follow_clock();   // remembers the time zone, for the date of a game that is saved after a crash
    hwgn_start_frame();  // rail guns and plasma cannons may each jolt the joystick once in a frame
    const bool input_taken = get_user_input();
    if (sc_game_is_over()) in_restart_game();
    ad_update_ship_advert();    // turns the ship in the advertisements on stations
    sc_draw_view(input_taken);  // makes one tick of the world, and draws it
    d3d_flip_back_buffer(D3D_WAIT_FOR_SCREEN);
    ix_check_fx_playing();  // removes forces of the joystick that have ended
}

static uint32_t second_end;          // value of main_frame_ms at which the current second ends
static uint16_t frames_this_second;  // frames since this second began

static void set_clock(uint32_t milliseconds, int64_t date) {
    main_frame_ms = milliseconds;
    main_date = date;
    if (main_frame_count++ == 0) second_end = milliseconds + 1'000;  // the first second begins now
    if (milliseconds >= second_end) {
        main_fps = frames_this_second;
        frames_this_second = 0;
        // A frame that took several seconds, such as the frame of a jump to another star, counts as only one
        // second. Otherwise messages that are shown for some seconds would disappear before the player has
        // seen them.
        ++main_seconds;
        // The next second ends 1,000 ms after this second. If that moment is over already, because the frame
        // took very long, the next second begins now.
        second_end = second_end + 1'000 > milliseconds ? second_end + 1'000 : milliseconds + 1'000;
    }
    ++frames_this_second;
}

void main_frame(uint32_t milliseconds, int64_t date) {
    const DIT_frame_input* played = di_next_input();  // from a recorded run, with its time and date, or null
    if (played)
        set_clock(played->frame_ms, played->date);
    else
        set_clock(milliseconds, date);
    game_main();
}

void main_step() {
    const uint32_t milliseconds = main_frame_count == 0 ? 0 : main_frame_ms + MAIN_FRAME_MS;
    main_frame(milliseconds, MAIN_FIRST_DATE + milliseconds / 1'000);
}

void main_run() {
    // By how much sy_counter grows in a millisecond
    const int64_t millisecond = sy_counter_frequency() / 1'000;
    int64_t start = sy_counter();
    while (!op_quit_request && !di_close_window) {
        if (d3d_is_in_background()) {
            const int64_t wait_start = sy_counter();
            d3d_wait_in_background();
            start += sy_counter() - wait_start;  // the game's clock leaves out this wait
        }
        const int64_t frame_start = sy_counter();
        main_frame(uint32_t((frame_start - start) / millisecond), sy_date());
        sy_sleep_until(frame_start + MAIN_FRAME_MS * millisecond);
    }
}
