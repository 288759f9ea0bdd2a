// controls.h: takes the player's input in each frame, and decides who gets it: the help, a window, the
// current screen, or the keys that work on every screen.
#pragma once

// Reads the devices and passes the input on. Returns true if the current screen or one of its windows has
// used the input: then no key may take a screenshot. (The help doesn't count, because it only uses the
// mouse.)
bool get_user_input();
