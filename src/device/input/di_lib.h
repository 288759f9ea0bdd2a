// di_lib.h: the state of keyboard, mouse and joystick in this frame and in the previous frame.
//
// di_read_devices updates it at the start of each frame. Even a key that goes down and up between two frames
// counts as down for one frame, so no input is lost.
//
// A key or button is "pressed" in the one frame in which it goes down, and "held" in every frame while it is
// down. In all arrays of keys and buttons, 0 means up and any other value means down.
#pragma once
#include <cstdint>
#include <vector>

#include "device/input/key_codes.h"
#include "device/input/key_maps.h"

// ---- keyboard
// The index is a key's code (key_codes.h).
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

// For text fields: the characters typed in this frame, with the player's keyboard layout. They are printable
// ASCII and the editing keys below, and end with a zero. A key that is held down repeats.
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
    int32_t x, y;  // position of the pointer in pixels of the picture, and always inside the picture
    // Movement since the last frame, in pixels of the window, even if the pointer is at an edge
    int32_t dx, dy;
    int32_t wheel;  // grows by 120 for each notch that the wheel is turned away from the player
    uint8_t buttons[DI_MOUSE_BUTTONS];  // index: DIT_button
};
extern DIT_mouse_state di_mouse_state, di_prev_mouse_state;
inline bool di_button_held(DIT_button b) {
    return di_mouse_state.buttons[b];
}
inline bool di_button_pressed(DIT_button b) {
    return di_mouse_state.buttons[b] && !di_prev_mouse_state.buttons[b];
}
// 1 in the frame in which a double click ends: the left button is released for the second time within the
// time that the player has set.
extern int32_t di_double_click;
// True in the frame in which the second press of a double click begins: the left button goes down again
// within the time that the player has set, at most DI_SAME_PLACE pixels from where it went down first. A
// third press within this time counts as a second press, too. But a key that is pressed in between may have
// opened something else there: after it, the next press is a first one.
extern bool di_second_press;
constexpr int DI_SAME_PLACE = 5;
// The game sees the left button as up until the player has released it and presses it again.
void di_ignore_press();
// Makes the press of this frame the first one of a double click, even if it was ignored.
void di_count_as_first_press();
void di_capture_mouse(bool on);  // for full screen: keeps the pointer in the window
void di_centre_pointer();

// ---- joystick. Without one, all values are 0 and the hat isn't pushed.
constexpr int DI_JOYSTICK_BUTTONS = 32;
enum { DI_FIRE_BUTTON = 0, DI_AFTERBURNER_BUTTON = 1 };
// Parts that a joystick can have: the stick itself, a stick that turns about its own axis, a throttle lever
enum { DI_STICK = 1, DI_TWIST = 2, DI_LEVER = 4, DI_ALL_PARTS = 7 };
struct DIT_joystick_state {
    // The stick, -1,000 to 1,000; x grows to the right, y towards the player; 0 in the dead zone
    int32_t x, y;
    int32_t z;    // the throttle lever, 0 (pulled back) to 1,000 (pushed forward)
    int32_t rz;   // how far the stick is twisted around its own axis, -1,000 to 1,000
    int32_t pov;  // direction of the hat in hundredths of a degree, clockwise from ahead; -1: not pushed
    uint8_t buttons[DI_JOYSTICK_BUTTONS];
    uint8_t parts;  // the parts that the joystick has: DI_STICK + DI_TWIST + DI_LEVER
};
extern DIT_joystick_state di_joystick_state, di_prev_joystick_state;

constexpr int DI_MAX_JOYSTICKS = 16;
struct DIT_joystick {
    char name[80];
    uint32_t type;  // SDL's number for the kind of device
};
struct DIT_joysticks {
    int32_t count;
    uint32_t changes;  // grows whenever a joystick is plugged in or out
    DIT_joystick device[DI_MAX_JOYSTICKS];
};
// All joysticks that are plugged in; only one of them is used, preferably a flight stick
extern DIT_joysticks di_joysticks;
extern int32_t di_joystick_ready;  // 1 if a joystick is used
// True if the player has chosen this in the options and a joystick with this part is plugged in.
bool di_stick_steers();
bool di_lever_sets_speed();
void di_set_joystick_param();  // applies the dead zones set in op_input_options

// ---- the input of a frame
// Everything from outside that affects a frame. Recordings store it, and tests can supply their own.
struct DIT_frame_input {
    uint32_t frame_ms;  // value of main_frame_ms in this frame
    int64_t date;       // value of main_date in this frame
    uint8_t keys[256];  // index: a key's code
    char typed_text[32];
    DIT_mouse_state mouse;
    DIT_joystick_state joystick;
    uint8_t close_window;  // 1: the player has clicked the window's close button
};

// Call it after the settings have been read. Fails if there can't be any input; the game can do without
// joysticks.
int di_init();
void di_close();
// Begins a frame: updates the states of keyboard, mouse and joystick, from the devices or from the recording
// that is being played.
void di_read_devices();
extern bool di_close_window;  // the player has clicked the window's close button; stays true
void di_clear_states();       // sets all keys and mouse buttons to "up"; called for a new game

// These two functions add text or a turn of the wheel to the input of the next frame. Tests and tools that
// play the game call them, because not every version of SDL lets a program send events for text and wheel.
// For keys and mouse movements, tests and tools send SDL events.
//
// Accented letters lose their accents, and characters that the game's font lacks are left out.
void di_type_text(const char* utf8);
void di_turn_wheel(int notches);

// From now on, adds the input of each frame to the list `frames`. Null ends the recording.
void di_record_input(std::vector<DIT_frame_input>* frames);
// Plays a recording: each frame takes the next record of the list `frames` as its input, in place of the
// devices, until the list ends. Null stops playing. Only tests and tools call this.
void di_play_input(const std::vector<DIT_frame_input>* frames);
// Returns the record that the next di_read_devices will play, or null if no recording is playing. The main
// loop sets its clocks from this record.
const DIT_frame_input* di_next_input();
