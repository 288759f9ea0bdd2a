// keyboard.h: loads and saves the keys that the player has chosen (user/keyboard.sav), and finds keys with
// two meanings.
#pragma once

// Sets the keys in all eight tables of device/input/key_maps.h. Entries that are missing or invalid in the
// file keep their default.
void op_load_keyboard_map();
int op_save_keyboard_map();  // returns 0; on failure logs an error and returns 1

// Finds all keys that do two things on the same screen, and marks their entries with KB_CLASH.
void op_mark_all_key_clashes();
