// command_results.h: the reasons why a command of the player can be refused, and the window that shows them.
#pragma once

struct WNT_win;
extern WNT_win* scwn_error_win;  // created and drawn by the flight screen

// Shows a text in the window "ERROR STATEMENT". The window closes after the time that the player has set.
void scwn_show_error(const char* message);

// Functions that carry out a command of the player return SC_SUCCESS, which is 0, or the reason for refusing
// it.
enum {
    SC_SUCCESS,
    SC_STATION_OUT_OF_RANGE,
    SC_TOO_CLOSE_TO_STATION,
    SC_NO_FREE_BAY,
    SC_CANNOT_DOCK,
    SC_CANNOT_LAND,
    SC_TOO_FAST_TO_LAND,
    SC_NO_ATMOSPHERE,
    SC_TOO_HIGH,
    SC_UNSUITABLE_TERRAIN,
    SC_GROUND_NOT_LEVEL,
    SC_POLYGONS_EXHAUSTED,
    SC_MISSILES_EXHAUSTED,
    SC_NO_SUCH_MAGAZINE,
    SC_MAGAZINE_EMPTY,
    SC_SALVAGE_FIELD_IN_USE,
    SC_NOTHING_TO_SALVAGE,
    SC_SALVAGE_TOO_LARGE,
    SC_MISSED_SALVAGE,
    SC_NO_TARGET,
    SC_LANDING_GEAR_DAMAGED,
    SC_NO_FUEL,
    SC_OUT_OF_RANGE,
    SC_CANNOT_AFFORD_REMOVAL,
    SC_RANK_TOO_LOW,
    SC_CRIMINAL_RECORD,
    SC_CANNOT_AFFORD_FINES,
    SC_SYSTEM_FILE_NOT_OPENED,
    SC_SYSTEM_FILE_NOT_CLOSED,
    SC_NO_SUCH_SHIP,
    SC_GAME_NOT_SAVED,
    SC_CARGO_TOO_HEAVY,
    SC_TOO_MANY_CONTRACTS,
    SC_SALVAGE_RELEASED,
    SC_WORMHOLE_WHILE_LANDED,
    SC_WORMHOLE_WHILE_DOCKED,
    SC_MISSILE_WHILE_DOCKED,
    SC_NO_SHIP_SELECTED,
    SC_NOT_IN_FREE_FLIGHT,
    SC_RESULTS
};
extern const char* const scwn_error_texts[SC_RESULTS];  // the reasons in English, in the order above
// Tells the player why a command was refused. With SC_SUCCESS, closes the window if it still shows the result
// of an earlier command, which the player would take for the result of this one.
void scwn_show_result(int result);
