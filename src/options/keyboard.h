// keyboard.h: keeps the player's key maps in user/keyboard.sav.
#pragma once

// Sets all eight tables of device/input/key_maps.h. What the file lacks or has wrong keeps its default.
void op_load_keyboard_map();
int op_save_keyboard_map();  // 0, or 1 after logging
