// init.h: starts the game, in one fixed order, and shuts it down.
#pragma once
#include "device/picture/d3d_lib.h"

// Does everything from reading the settings to creating the first game. The current folder must be the game
// folder. On failure the program ends with a message. Tests and tools pass the display mode that they need,
// and always begin at the same date. With null the game uses the player's mode and the real date.
void in_start(const D3DT_mode* mode);
void in_shut_down();
