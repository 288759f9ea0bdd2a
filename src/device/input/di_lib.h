// di_lib.h: keyboard, mouse and joystick as they are in this frame and were in the last one.
//
// di_read_devices runs once a frame, first of all. It takes every event that waits, so what a player does
// between two frames is never lost: a key that goes down and up again still counts as down for one frame.
// A key or button is pressed when it is down now and was up before; it is held while it is down.
#pragma once
#include <cstdint>
#include <vector>

#include "device/input/key_codes.h"
#include "device/input/key_maps.h"

// ---- keyboard, by the codes of key_codes.h; not 0: down
extern uint8_t di_key_state[256], di_prev_key_state[256];
inline bool di_key_held(int key) {
    return di_key_state[key & 255];
}
inline bool di_key_pressed(int key) {
    return di_key_state[key & 255] && !di_prev_key_state[key & 255];
}
inline bool di_key_held(const KBT_key_map& entry) {
    return di_key_held(entry.key);
}
inline bool di_key_pressed(const KBT_key_map& entry) {
    return di_key_pressed(entry.key);
}

// What was typed in this frame, for text fields: printable ASCII as the player's layout gives it, and the
// keys that edit, zero-ended. Keys held down repeat.
enum DIT_typed_key : char {
    DI_TYPED_LEFT = 1,
    DI_TYPED_RIGHT,
    DI_TYPED_UP,
    DI_TYPED_DOWN,
    DI_TYPED_HOME,
    DI_TYPED_END,
    DI_TYPED_BACKSPACE = '\b',
    DI_TYPED_RETURN = '\n',
    DI_TYPED_DELETE = 127,
};
extern char di_typed_text[32];

// ---- mouse
enum DIT_button { DI_LEFT, DI_RIGHT, DI_MIDDLE, DI_MOUSE_BUTTONS };
struct DIT_mouse_state {
    int32_t x, y;    // the pointer, in pixels of the picture and never outside it
    int32_t dx, dy;  // moved since the last frame, in the window's pixels; goes on when an edge stops it
    int32_t wheel;   // a running position, 120 a notch, more when turned away from the player
    uint8_t buttons[DI_MOUSE_BUTTONS];  // not 0: down
};
extern DIT_mouse_state di_mouse_state, di_prev_mouse_state;
inline bool di_button_held(DIT_button b) {
    return di_mouse_state.buttons[b];
}
inline bool di_button_pressed(DIT_button b) {
    return di_mouse_state.buttons[b] && !di_prev_mouse_state.buttons[b];
}
// 1 in the frame in which the left button is let go for the second time within the set time.
extern int32_t di_double_click;
// On: the pointer can't leave the window, and movements count on when it stops at an edge. For full screen.
void di_capture_mouse(bool on);
void di_centre_pointer();  // there it is until the mouse moves

// ---- joystick. Without one everything here stays 0.
constexpr int DI_JOYSTICK_BUTTONS = 32;
enum { DI_STICK = 1, DI_TWIST = 2, DI_LEVER = 4, DI_ALL_PARTS = 7 };
struct DIT_joystick_state {
    int32_t x, y;  // -1,000 to 1,000, dead zone and saturation applied; x right, y towards the player
    int32_t z;     // throttle lever, 0 (pulled back) to 1,000 (pushed forward)
    int32_t rz;    // twist, -1,000 to 1,000
    int32_t pov;   // hat: -1 at rest, else its direction in hundredths of a degree, clockwise from ahead
    uint8_t buttons[DI_JOYSTICK_BUTTONS];  // not 0: down; 0 fires, 1 is the afterburner
    uint8_t parts;                         // that it has: DI_STICK and so on
};
extern DIT_joystick_state di_joystick_state, di_prev_joystick_state;

constexpr int DI_MAX_JOYSTICKS = 16;
struct DIT_joystick {
    char name[80];
    uint32_t type;  // kind of device, printed in hexadecimal by the input window
};
struct DIT_joysticks {
    int32_t count;
    uint32_t changes;  // how often the list was made
    DIT_joystick device[DI_MAX_JOYSTICKS];
};
extern DIT_joysticks di_joysticks;  // those plugged in: a flight stick is used first, a lever last
extern int32_t di_joystick_ready;   // 1: one is in use
// Whether they do, by the player's settings. While stick or lever is missing, mouse and keys do their work.
bool di_stick_steers();
bool di_lever_sets_speed();
// Dead zones as op_input_options has them. Does nothing without a joystick.
void di_set_joystick_param();

// ---- one frame
// Everything that enters a frame from outside. Live play, recordings and tests all go through it.
struct DIT_frame_input {
    uint32_t frame_ms;  // the clocks of base/clock.h
    int64_t date;
    uint8_t keys[256];  // down in this frame
    char typed_text[32];
    DIT_mouse_state mouse;
    DIT_joystick_state joystick;
    uint8_t close_window;  // the window's close button
};

int di_init();  // after the settings are read; 0, or 1 after logging
void di_close();
// Reads all devices, or the recording being played, and makes their states those of this frame.
void di_read_devices();
extern bool di_close_window;  // the window's close button was used; stays set
void di_clear_states();       // nothing is down, in this frame and the last; a new game begins like this

// For the hands of tests and tools, which push keys, buttons and movements into SDL's queue: not every SDL
// takes text and wheel there. Both are seen in the next frame.
void di_type_text(const char* utf8);  // letters lose their accents, as in all texts of the game
void di_turn_wheel(int notches);

// What every frame takes in is added to the list; null ends it.
void di_record_input(std::vector<DIT_frame_input>* frames);
// Takes the place of the devices, a record a frame, until it ends or null is given.
void di_play_input(const std::vector<DIT_frame_input>* frames);
// The record that the next di_read_devices takes, null in live play: the main loop sets its clocks by it.
const DIT_frame_input* di_next_input();
