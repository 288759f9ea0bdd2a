// init.h: start-up in its one fixed order, and the way out.
#pragma once
#include "device/picture/d3d_lib.h"

// From the settings to the first frame, in the working folder. A failure ends the program with a message. A
// mode given here takes the place of the player's: tests and tools set their size themselves.
void in_start(const D3DT_mode* mode);
void in_shut_down();
