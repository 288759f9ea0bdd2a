// controls.h: the player's input of a frame: the keys that work on every screen, and which
// handler the rest goes to.
#pragma once

// Reads the devices and passes them to the handler of the screen mode. Returns whether that one took the
// input, so that nobody else acts on it.
bool get_user_input();
