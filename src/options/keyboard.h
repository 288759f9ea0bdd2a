// keyboard.h: loads and saves the keys that the player has chosen (user/keyboard.sav), and finds keys with
// two meanings.
#pragma once

// Sets the keys in all eight tables of device/input/key_maps.h. Entries that are missing or invalid in the
// file keep their default.
void op_load_keyboard_map();
int op_save_keyboard_map();  // returns 0; on failure logs an error and returns 1

// Marks every entry whose key also does something else on the same screen with KB_CLASH.
void op_mark_all_key_clashes();
