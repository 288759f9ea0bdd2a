#include "player/command_results.h"

#include "ui/language.h"
#include "ui/win.h"
#include "ui/win_build.h"

WNT_win* scwn_error_win;

const char* const scwn_error_texts[SC_RESULTS] = {
    "SUCCESS",
    "Space Station is out of Range",
    "Too Close to Space Station infra structure",
    "No free docking ports available",
    "Unable to Request Docking",
    "Unable to Request Landing",
    "Velocity to high to Land",
    "Not within Planetary Atmosphere",
    "Altitude too high",
    "Unsuitable terrain",
    "Ground not level",
    "Polygons Exhausted",
    "Missiles Exhausted",
    "Illegal Missile Magazine",
    "Missile Magazine Empty",
    "Salvage field currently in use",
    "Nothing nearby to Salvage",
    "Salvage object is too large",
    "Missed Salvage",
    "No Target",
    "Landing Gear Damaged",
    "Insufficient Fuel to reach destination",
    "Destination out of range \n\nMax distance 8 Parsecs",
    "Cannot afford to remove & repair weapon",
    "You have not attained sufficient rank",
    "You must clear your criminal record",
    "Cannot afford to pay fines",
    "FAILED TO OPEN SYSTEM FILE",
    "FAILED TO CLOSE SYSTEM FILE",
    "Unable to Find Spacecraft",
    "FAILED TO SAVE GAME",
    "Cannot undock. Cargo capacity exceeded",
    "You have accepted too many Contracts",
    "Salvage Release",
    "Cannot open Wormhole whilst Landed",
    "Cannot open Wormhole whilst Docked",
    "Cannot launch Missiles whilst Docked",
    "No Spacecraft selected",
    "The autopilot only works in free flight.\nLaunch, or wait until you can steer.",
};

static bool shows_result;  // the window shows the result of a command, and no other error

void scwn_show_error(const char* message) {
    shows_result = false;
    wn_show_error(*scwn_error_win, ln_text(message));
}

void scwn_show_result(int result) {
    if (result != SC_SUCCESS)
        scwn_show_error(scwn_error_texts[result]);
    else if (shows_result)
        scwn_error_win->hidden = 1;
    shows_result = result != SC_SUCCESS;
}
