// keyboard.h: keeps the player's key maps in user/keyboard.sav, and finds keys that are bound twice.
#pragma once

// Sets all eight tables of device/input/key_maps.h. What the file lacks or has wrong keeps its default.
void op_load_keyboard_map();
int op_save_keyboard_map();  // 0, or 1 after logging

// Sets the mark of every entry: KB_CLASH where its key does something else on the same screen too.
void op_mark_all_key_clashes();
