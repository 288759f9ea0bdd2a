// recording.h: records a run of the game in a text file, and plays it back.
//
// The file holds what enters a frame from outside: time, keys, mouse, joystick, and the settings with which
// the run began. When it is played back, exactly the same happens again, with or without a window. The file
// doesn't hold saved games, the player's own designs and pictures, and edited star systems: if a run uses
// them, they must be in the game folder when it is played back.
//
// A run begins at the title, as the game does. In a test that sets in_skip_title, it begins in the dock.
//
// With a line "RECORD" in user/debug.txt the game writes its run to user/run.txt. Runs can also be written by
// hand. Only the lines "frames" and "frame" let time pass. The other lines say what changes before the next
// frame. A pressed key, for example, stays pressed until another line releases it:
//
//     screen 1280 1024
//     frames 100            lets a hundred frames of 30 ms pass
//     key A 1               presses a key, until "key A 0"; a number is a code of device/input/key_codes.h
//     mouse 640 512         moves the pointer to this position. Two more numbers may follow: how far the
//                           mouse was moved. Without them, the mouse moves as far as the pointer.
//     button 0 1            presses a mouse button: 0 left, 1 right, 2 middle
//     wheel 120             turns the wheel to this position: a notch away from the player adds 120
//     typed 72 105          types these characters into a text field, in the next frame only
//     stick 0 -1000 0 0 -1  moves the joystick: x, y, throttle, twist, hat. A sixth number is optional and
//                           says which of these parts the joystick has.
//     trigger 0 1           presses a button of the joystick
//     close                 clicks the window's close button
//     newcomer 500000       plays the run in a new game folder, where the player begins with this many pounds
//
// "#" begins a comment. The game itself also writes "settings" (all words of a settings record, or the keys
// of a key table), "date" (in seconds since 1970), "started" (the date of start-up) and "frame" (one frame of
// this many milliseconds). A line with a number that no device or settings file could produce is refused.
//
// After a new setting or key has been added to the game, the "settings" lines of older recordings are
// refused. So delete these lines when a recording becomes a test. The run then uses the settings of the game
// folder: let the test set those that matter.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "device/input/di_lib.h"
#include "device/picture/d3d_lib_screen.h"

struct RECT_run {
    D3DT_mode mode = {1280, 1024, 32};
    std::vector<DIT_frame_input> frames;
    // The line "newcomer" of the file: pounds with which a new player begins. -1 without such a line
    int32_t newcomer_cash = -1;
};
// Reads a recording from a file. If the recording has settings, the next start-up uses them in place of the
// player's settings. If a line makes no sense, prints it to standard error and returns 1. Only tests and
// tools call this.
int rec_load_run(const char* path, RECT_run& run);
// Start-up: applies the settings of the loaded recording. Call it after in_load_options.
void rec_use_settings();
// Reads one line of a recording: changes the input `in`, or adds frames with this input to `run`. Returns
// false if the line makes no sense.
bool rec_read_line(const std::string& text, DIT_frame_input& in, RECT_run& run);
// Returns the input with which every recording begins: nothing is pressed or moved.
DIT_frame_input rec_at_rest();

// Begins to record. Each frame is written to the file immediately, so that the file is complete even if the
// game crashes. If `newcomer_cash` isn't negative, the recording will be played in a new game folder, where
// the player begins with this many pounds.
void rec_start(const char* path, int32_t newcomer_cash = -1);
// If the game is being recorded, writes the input of the current frame to the file. Called after the devices
// were read.
void rec_write_frame();
void rec_stop();
