// screen_mode.h: which screen the player looks at, and whether time stands still for him.
//
// player/ holds what the world has to know of the player: this, his camera, target, steering and messages,
// and the origin that floats with him. The screens above read it and write it. Begin here, then navigation.h.
#pragma once
#include <cstdint>

enum {  // screen modes: what is drawn and who gets the input
    SC_FLIGHT = 0,
    SC_SOLAR_MAP = 1,
    SC_GALACTIC_MAP = 2,
    SC_SHIP_INFORMATION = 3,
    SC_BLANK = 4,  // draws nothing, and has no input of its own: for tests and tools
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

uint32_t sc_det_docked_screen_mode();  // the screen that belongs to the player: flight, docked or landed
// His ship has docked, landed or taken off. Who looks at a map, a ship's data or a designer goes on there,
// and finds the right screen on his way back.
void sc_follow_ship();
void sc_leave_dock_screen();  // his ship was thrown out of its bay or landing; all other screens stay

extern int32_t ct_paused;        // the world stands still
extern uint8_t ct_command_lock;  // set to 1 by a key that must not repeat: no such key works for 4 frames
