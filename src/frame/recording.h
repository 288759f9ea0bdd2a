// recording.h: a run of the game as a text file. It holds all that enters the frames from outside: clock,
// keys, mouse, joystick, and the settings that the run began with. Played back it gives the same run again,
// with or without a window.
//
// A line "RECORD" in user/debug.txt has the game write user/run.txt. Runs can also be written by hand; each
// line says what changes, and stays so:
//
//     screen 1280 1024
//     frames 100            a hundred frames of 30 ms pass
//     key A 1               down, until "key A 0"; a number means a code of device/input/key_codes.h
//     mouse 640 512         the pointer goes there
//     button 0 1            left; 1 right, 2 middle
//     wheel 120             a notch away from the player; a running sum
//     typed 72 105          characters for text fields, in the next frame only
//     stick 0 -1000 0 0 -1  x, y, throttle, twist, hat; a sixth number says which parts the joystick has
//     trigger 0 1           button of the joystick
//     close                 the window's close button
//     newcomer 500000       it is played in a new game folder, and he begins with so many pounds
//
// "#" begins a comment. The game itself also writes "settings" (a record's words, a table's keys), "date"
// (seconds since 1970), "started" (the date of start-up) and "frame", which passes after so many
// milliseconds. A number that no device or settings file could give makes no sense.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "device/input/di_lib.h"
#include "device/picture/d3d_lib_screen.h"

struct RECT_run {
    D3DT_mode mode = {1280, 1024, 32};
    std::vector<DIT_frame_input> frames;
    int32_t newcomer_cash = -1;  // -1: no such line
};
// Reads a run. The next start-up takes its settings, if it has any, in place of the player's. 0, or 1 after
// telling on standard error which line makes no sense.
int rec_load_run(const char* path, RECT_run& run);
void rec_use_settings();  // start-up, after in_load_options
// The same line by line: changes the input, or adds frames of it to the run. Whether the line made sense.
bool rec_read_line(const std::string& text, DIT_frame_input& in, RECT_run& run);
DIT_frame_input rec_at_rest();  // the input that every run begins with

// Writes every frame from here on, at once, so that a fault is in the file.
void rec_start(const char* path, int32_t newcomer_cash = -1);
void rec_write_frame();  // each frame, once the devices are read
void rec_stop();
