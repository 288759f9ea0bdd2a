// screen_mode.h: which screen the player looks at, and whether the game is paused.
//
// player/ holds what the world has to know about the player: the screen mode, camera, target, steering and
// messages, and the floating origin, which moves with the player's ship. The screens read and change these.
// Begin here, then navigation.h.
#pragma once
#include <cstdint>

// Screen modes: each decides what is drawn and which part of the program handles the input.
enum {
    SC_FLIGHT = 0,
    SC_SOLAR_MAP = 1,
    SC_GALACTIC_MAP = 2,
    SC_SHIP_INFORMATION = 3,
    SC_BLANK = 4,  // draws nothing and reads no input: for tests and tools
    SC_VEGETATION_DESIGNER = 5,
    SC_SHIP_DESIGNER = 6,
    SC_STATION_DESIGNER = 7,
    SC_DOCKED = 8,
    SC_BUILDING_DESIGNER = 9,
    SC_LANDED = 10,
    SC_LANDED_AT_CITY = 11,
    SC_ANIMAL_DESIGNER = 12,
    SC_TARGET_INFORMATION = 13,
    SC_TACTICAL = 14,
    SC_ALPHABET_DESIGNER = 15,
    SC_TEXTURE_DESIGNER = 16,
    SC_SYSTEM_EDITOR = 17,
    SC_TITLE = 18,
    SC_DESIGN_MAIN = 19,
};
extern uint32_t sc_screen_mode;

// Returns the screen that goes with what the player's ship is doing: SC_FLIGHT, SC_DOCKED, SC_LANDED or
// SC_LANDED_AT_CITY.
uint32_t sc_det_docked_screen_mode();
// Call this when the player's ship has docked, landed or taken off: shows the screen for this situation. If a
// map, a ship's data or a designer is open, leaves it open: closing it leads to the right screen.
void sc_follow_ship();
// Call this when the player's ship was thrown out of its bay or off its landing pad. If the dock's screen is
// open, the flight screen takes its place.
void sc_leave_dock_screen();

extern int32_t ct_paused;  // 1: the game is paused, and no ticks are made
// Commands such as launching a missile or docking set this to 1. Then the keys that work on every screen
// (maps, help, menu and so on) do nothing for 4 frames, until this is 0 again.
extern uint8_t ct_command_lock;
