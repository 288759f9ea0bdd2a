#include "player/screen_mode.h"

#include "ships/hw_ship.h"

uint32_t sc_screen_mode;
int32_t ct_paused;
uint8_t ct_command_lock;

uint32_t sc_det_docked_screen_mode() {
    switch (hwsh_player().mode) {
        case HWSH_DOCKED: return SC_DOCKED;
        case HWSH_LANDED_AT_CITY: return SC_LANDED_AT_CITY;
        default:  // SC_LANDED also during the flight to a city, the landing and the take-off
            return hwsh_mode_within(hwsh_player().mode, HWSH_LANDING, HWSH_TAKE_OFF_LEAVING) ? SC_LANDED
                                                                                             : SC_FLIGHT;
    }
}

static bool shows_dock() {
    return sc_screen_mode == SC_DOCKED || sc_screen_mode == SC_LANDED || sc_screen_mode == SC_LANDED_AT_CITY;
}

void sc_follow_ship() {
    if (shows_dock() || sc_screen_mode == SC_FLIGHT || sc_screen_mode == SC_TACTICAL)
        sc_screen_mode = sc_det_docked_screen_mode();
}

void sc_leave_dock_screen() {
    if (shows_dock()) sc_screen_mode = sc_det_docked_screen_mode();
}
