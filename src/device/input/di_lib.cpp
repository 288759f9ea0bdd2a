#include "device/input/di_lib.h"

#include <SDL.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <string>

#include "base/clock.h"
#include "base/letters.h"
#include "base/options.h"
#include "base/utility.h"
#include "device/input/di_local.h"
#include "device/picture/d3d_lib.h"

uint8_t di_key_state[256], di_prev_key_state[256];
char di_typed_text[32];
DIT_mouse_state di_mouse_state, di_prev_mouse_state;
int32_t di_double_click;
bool di_second_press;
DIT_joystick_state di_joystick_state, di_prev_joystick_state;
DIT_joysticks di_joysticks;
int32_t di_joystick_ready;
bool di_close_window;
static SDL_Joystick* joystick;  // the joystick that is used; null for none
static int joystick_rank;       // how well this joystick suits the game: 0 best, 2 worst (det_rank)

// ---- keys and buttons
// A key or button can change several times within a frame. Then the changes wait, and the game sees only one
// of them in each frame. So it notices every press.
namespace {
struct Switch {
    bool down;        // the real state of the key or button
    uint8_t changes;  // changes that the game hasn't seen yet
};
}  // namespace
static Switch key_switches[256], button_switches[DI_MOUSE_BUTTONS];

static void change_switch(Switch& s, bool down) {
    if (s.down == down) return;  // the key is held down and repeats
    s.down = down;
    // The game sees one change in each frame, and would react too late if more than two presses (four
    // changes) waited. So forget a press (two changes).
    if (++s.changes > 4) s.changes -= 2;
}

// `state` is what the game sees.
static void show_next_change(Switch& s, uint8_t& state) {
    if (!s.changes) return;
    --s.changes;
    // s.down is the state after all changes. If the game still has to see an odd number of changes, the state
    // that it sees now is the opposite.
    state = s.down != (s.changes % 2 == 1);
}

// ---- the pointer
static bool mouse_captured;
static DIT_mouse_state mouse;  // collected from SDL's events; its buttons are set in read_events
// The pointer's position in the window. Its position in the picture is mouse.x and mouse.y: the window can
// show the picture enlarged and with black borders.
static int pointer_x, pointer_y;

void di_capture_mouse(bool on) {
    if (on == mouse_captured) return;
    mouse_captured = on;
    // With this hint, SDL measures movements by moving the pointer back to the middle again and again. Under
    // X11 this gives the mouse the speed that the player has chosen for the desktop. Under Wayland programs
    // can't move the pointer: the hint would let the pointer stop at the screen's edge.
    const char* const driver = SDL_GetCurrentVideoDriver();
    SDL_SetHint(SDL_HINT_MOUSE_RELATIVE_MODE_WARP, driver && !strcmp(driver, "x11") ? "1" : "0");
    SDL_SetRelativeMouseMode(on ? SDL_TRUE : SDL_FALSE);
}

void di_centre_pointer() {
    // If there is no window, use the picture's size, so that tests steer in the same way without a window.
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    int width = d3d_screen_width, height = d3d_screen_height;
    if (window) SDL_GetWindowSize(window, &width, &height);
    if (!width) return;  // d3d_open hasn't been called yet
    pointer_x = width / 2;
    pointer_y = height / 2;
    // While the mouse isn't captured, pointer_x and pointer_y follow the desktop's own pointer. So move the
    // desktop's pointer as well.
    if (window && !mouse_captured) SDL_WarpMouseInWindow(window, pointer_x, pointer_y);
    d3d_window_to_picture(pointer_x, pointer_y, mouse.x, mouse.y);
}

// While the game has captured the mouse, the desktop doesn't move the pointer. So this function moves it, and
// keeps it inside the picture.
static void move_mouse(const SDL_MouseMotionEvent& e) {
    mouse.dx += e.xrel;
    mouse.dy += e.yrel;
    pointer_x = mouse_captured ? pointer_x + e.xrel : e.x;
    pointer_y = mouse_captured ? pointer_y + e.yrel : e.y;
    if (mouse_captured) {
        const D3DT_rect picture = d3d_det_picture_area();
        pointer_x = std::clamp(pointer_x, picture.left, picture.right - 1);
        pointer_y = std::clamp(pointer_y, picture.top, picture.bottom - 1);
    }
    d3d_window_to_picture(pointer_x, pointer_y, mouse.x, mouse.y);
}

// ---- double clicks
static bool press_ignored;  // the player still holds the left button, but the game sees it as up
// The first press of the last click or double click: where it was, and for how many milliseconds it has been
// over
static int32_t first_x, first_y;
constexpr uint32_t LONG_AGO = 1'000'000;
static uint32_t first_press_age = LONG_AGO;
static bool clicked;  // there has been a click before, which can be the first of a double click

void di_ignore_press() {
    press_ignored = true;
    di_mouse_state.buttons[DI_LEFT] = 0;
}

void di_count_as_first_press() {
    press_ignored = di_second_press = clicked = false;
    di_mouse_state.buttons[DI_LEFT] = 1;
    first_press_age = 0;
    first_x = di_mouse_state.x;
    first_y = di_mouse_state.y;
}

static void find_second_press(uint32_t frame_ms) {
    // A frame in which the game loads something can last for seconds, and presses made meanwhile are only
    // seen afterwards. If all of this time counted, the second press of a double click on LOAD would be a
    // click on whatever is there after loading.
    constexpr uint32_t LONGEST_FRAME = 100;
    static uint32_t last_frame_ms;
    first_press_age = std::min(first_press_age + std::min(frame_ms - last_frame_ms, LONGEST_FRAME), LONG_AGO);
    last_frame_ms = frame_ms;
    di_second_press = false;
    for (int key = 0; key < 256; ++key)
        if (di_key_pressed(key)) first_press_age = LONG_AGO;
    if (!di_button_pressed(DI_LEFT)) return;
    const int32_t x = di_mouse_state.x, y = di_mouse_state.y;
    di_second_press = first_press_age < uint32_t(op_input_options.double_click_time) &&
                      abs(x - first_x) <= DI_SAME_PLACE && abs(y - first_y) <= DI_SAME_PLACE;
    if (di_second_press) return;
    first_press_age = 0;
    first_x = x;
    first_y = y;
}

// ---- the joystick
static int dead_zone, twist_dead_zone;           // per cent
static int twist_axis = -1, throttle_axis = -1;  // SDL's numbers for these axes; -1 for none

void di_set_joystick_param() {
    if (!di_joystick_ready) return;
    dead_zone = std::clamp(op_input_options.joystick_dead_zone, 1, 100);
    twist_dead_zone = std::clamp(op_input_options.twist_dead_zone, 1, 100);
}

// Returns -1 if SDL doesn't know the game pad.
static int det_right_x_axis(int device) {
    SDL_GameController* pad = SDL_IsGameController(device) ? SDL_GameControllerOpen(device) : nullptr;
    if (!pad) return -1;
    const SDL_GameControllerButtonBind bind =
        SDL_GameControllerGetBindForAxis(pad, SDL_CONTROLLER_AXIS_RIGHTX);
    SDL_GameControllerClose(pad);
    return bind.bindType == SDL_CONTROLLER_BINDTYPE_AXIS ? bind.value.axis : -1;
}

static void close_joystick() {
    ff_close();
    if (joystick) SDL_JoystickClose(joystick);
    joystick = nullptr;
    di_joystick_ready = 0;
}

static void list_joysticks() {
    di_joysticks.count = 0;
    ++di_joysticks.changes;
    for (int i = 0; i < SDL_NumJoysticks() && di_joysticks.count < DI_MAX_JOYSTICKS; ++i) {
        DIT_joystick& device = di_joysticks.device[di_joysticks.count++];
        const char* name = SDL_JoystickNameForIndex(i);
        ut_copy_text(device.name, sizeof device.name, name ? name : "Joystick");
        device.type = uint32_t(SDL_JoystickGetDeviceType(i));
    }
}

// The game uses the joystick with the lowest rank. Most flight sticks get 1, because SDL recognises only a
// few.
static int det_rank(const DIT_joystick& device) {
    return device.type == SDL_JOYSTICK_TYPE_FLIGHT_STICK ? 0
           : device.type == SDL_JOYSTICK_TYPE_THROTTLE   ? 2
                                                         : 1;
}

static int choose_joystick() {
    const DIT_joystick* first = di_joysticks.device;
    return int(std::ranges::min_element(first, first + di_joysticks.count, {}, det_rank) - first);
}

// Axes 0 and 1 are the stick. SDL doesn't say what the other axes of a joystick are, so this function guesses
// from the number of axes.
static void find_axes(int device, int axes) {
    const bool pad = SDL_JoystickGetType(joystick) == SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    // On a game pad the sideways axis of the right stick serves as the twist.
    const int right_x = pad ? det_right_x_axis(device) : -1;
    twist_axis = right_x >= 0 ? right_x
                 : axes <= 3  ? -1  // a joystick with three axes has a lever, but no twist
                 : pad        ? 3   // the usual number of the right stick's axis
                              : 2;
    throttle_axis = pad        ? -1  // game pads have no lever
                    : axes > 3 ? 3
                    : axes > 2 ? 2
                               : -1;
}

static void open_joystick() {
    close_joystick();
    op_input_options.force_feedback = 0;  // ff_open sets this to 1 if the joystick can push back
    list_joysticks();
    if (!di_joysticks.count) {
        ut_diag("Joystick : none\n");
        return;
    }
    const int chosen = choose_joystick();
    const DIT_joystick& device = di_joysticks.device[chosen];
    joystick = SDL_JoystickOpen(chosen);  // di_joysticks has the same order as SDL's own list
    if (!joystick) {
        UT_ERROR("Failed to open joystick %s : %s", device.name, SDL_GetError());
        return;
    }
    di_joystick_ready = 1;
    joystick_rank = det_rank(device);  // a better joystick that is plugged in later replaces this one
    const int axes = SDL_JoystickNumAxes(joystick);
    find_axes(chosen, axes);
    di_set_joystick_param();
    ff_open(joystick);
    ut_diag("Joystick : %s, %d axes\n", device.name, axes);
}

// The game keeps its joystick, unless this joystick is gone or a better one is plugged in now.
static void change_joysticks() {
    const bool lost = di_joystick_ready && !SDL_JoystickGetAttached(joystick);
    if (lost) UT_ERROR("Joystick was unplugged");
    list_joysticks();
    if (lost || !di_joystick_ready || det_rank(di_joysticks.device[choose_joystick()]) < joystick_rank)
        open_joystick();
}

static int32_t read_axis(int axis, int dead_per_cent) {
    if (axis < 0) return 0;  // the joystick lacks this axis
    const double position = SDL_JoystickGetAxis(joystick, axis) / 32767.0;
    // As shares of the stick's movement. Worn sticks don't get any farther than FULL. LARGEST_DEAD_ZONE is
    // smaller, so that the stick still works with it.
    constexpr double FULL = 0.95, LARGEST_DEAD_ZONE = 0.94;
    const double dead = dead_per_cent / 100.0 * LARGEST_DEAD_ZONE;
    const double value = std::min(1.0, (std::abs(position) - dead) / (FULL - dead));
    return value <= 0 ? 0 : int32_t(position < 0 ? -1000 * value : 1000 * value);
}

static void read_joystick(DIT_joystick_state& state) {
    state = {};
    state.pov = -1;
    if (!di_joystick_ready) return;
    state.parts = uint8_t(DI_STICK | (twist_axis >= 0 ? DI_TWIST : 0) | (throttle_axis >= 0 ? DI_LEVER : 0));
    state.x = read_axis(0, dead_zone);
    state.y = read_axis(1, dead_zone);
    state.rz = read_axis(twist_axis, twist_dead_zone);
    // The lever has no middle, so it has no dead zone. SDL's axis goes from -32,768 (pushed forward) to
    // 32,767 (pulled back).
    if (throttle_axis >= 0) state.z = (32767 - SDL_JoystickGetAxis(joystick, throttle_axis)) * 1000 / 65535;
    if (SDL_JoystickNumHats(joystick) > 0) {
        const int hat = SDL_JoystickGetHat(joystick, 0);
        const int x = !!(hat & SDL_HAT_RIGHT) - !!(hat & SDL_HAT_LEFT);
        const int y = !!(hat & SDL_HAT_UP) - !!(hat & SDL_HAT_DOWN);
        static const int32_t direction[3][3] = {// [y + 1][x + 1]
                                                {22500, 18000, 13500},
                                                {27000, -1, 9000},
                                                {31500, 0, 4500}};
        state.pov = direction[y + 1][x + 1];
    }
    const int buttons = std::min(SDL_JoystickNumButtons(joystick), DI_JOYSTICK_BUTTONS);
    for (int i = 0; i < buttons; ++i) state.buttons[i] = SDL_JoystickGetButton(joystick, i);
}

bool di_stick_steers() {
    return op_uses_joystick() && di_joystick_state.parts & DI_STICK;
}

bool di_lever_sets_speed() {
    return op_joystick_sets_speed() && di_joystick_state.parts & DI_LEVER;
}

int di_init() {
    first_press_age = LONG_AGO;
    if (SDL_InitSubSystem(SDL_INIT_EVENTS) != 0) {
        UT_ERROR("Failed to start input : %s", SDL_GetError());
        return 1;
    }
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        UT_ERROR("Failed to start joysticks : %s", SDL_GetError());
    else
        open_joystick();
    return 0;
}

void di_close() {
    close_joystick();
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER | SDL_INIT_EVENTS);
}

// ---- the input of a frame
// Each frame's input is added to this list; null: nothing is recorded.
static std::vector<DIT_frame_input>* recording;
static const std::vector<DIT_frame_input>* playing;  // input comes from this list; null: nothing is played
static size_t next_played;                           // index in `playing`

void di_record_input(std::vector<DIT_frame_input>* frames) {
    recording = frames;
}

void di_play_input(const std::vector<DIT_frame_input>* frames) {
    playing = frames;
    next_played = 0;
}

const DIT_frame_input* di_next_input() {
    return playing && next_played < playing->size() ? &(*playing)[next_played] : nullptr;
}

static char typed_key(int key) {
    switch (key) {
        case DI_KEY_LEFT: return DI_TYPED_LEFT;
        case DI_KEY_RIGHT: return DI_TYPED_RIGHT;
        case DI_KEY_UP: return DI_TYPED_UP;
        case DI_KEY_DOWN: return DI_TYPED_DOWN;
        case DI_KEY_HOME: return DI_TYPED_HOME;
        case DI_KEY_END: return DI_TYPED_END;
        case DI_KEY_BACKSPACE: return DI_TYPED_BACKSPACE;
        case DI_KEY_DELETE: return DI_TYPED_DELETE;
        case DI_KEY_RETURN:
        case DI_KEY_PAD_ENTER: return DI_TYPED_RETURN;
        default: return 0;
    }
}

static std::string typed;  // characters typed since the last frame

static void add_typed(char c) {
    if (c && typed.size() + 1 < sizeof di_typed_text) typed += c;
}

void di_type_text(const char* utf8) {
    const std::string text = utf8;
    for (size_t at = 0; at < text.size();) {
        const uint32_t c = lt_next_character(text, at);
        constexpr const char* IF_NONE = "";
        const std::string letters = c < 0x80 ? std::string(1, char(c)) : lt_plain_letters(c, IF_NONE);
        for (const char letter : letters)
            if (letter >= ' ' && letter <= '~') add_typed(letter);
    }
}

void di_turn_wheel(int notches) {
    mouse.wheel += 120 * notches;
}

static void read_events(DIT_frame_input& in) {
    mouse.dx = mouse.dy = 0;
    SDL_Event e;
    while (SDL_PollEvent(&e)) {
        switch (e.type) {
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                if (const int key = di_key_of_scancode(e.key.keysym.scancode)) {
                    change_switch(key_switches[key], e.type == SDL_KEYDOWN);
                    if (e.type == SDL_KEYDOWN) add_typed(typed_key(key));
                }
                break;
            case SDL_TEXTINPUT: di_type_text(e.text.text); break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP: {
                const int button = e.button.button == SDL_BUTTON_LEFT     ? DI_LEFT
                                   : e.button.button == SDL_BUTTON_RIGHT  ? DI_RIGHT
                                   : e.button.button == SDL_BUTTON_MIDDLE ? DI_MIDDLE
                                                                          : -1;
                if (button >= 0) change_switch(button_switches[button], e.type == SDL_MOUSEBUTTONDOWN);
                break;
            }
            case SDL_MOUSEMOTION: move_mouse(e.motion); break;
            case SDL_WINDOWEVENT:
                // The release of a button may go to the other window. SDL itself releases the keys.
                if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                    for (Switch& button : button_switches) change_switch(button, false);
                break;
            case SDL_MOUSEWHEEL: di_turn_wheel(e.wheel.y); break;
            case SDL_JOYDEVICEADDED:
            case SDL_JOYDEVICEREMOVED: change_joysticks(); break;
            case SDL_QUIT: in.close_window = 1; break;
        }
    }
    typed.copy(in.typed_text, sizeof in.typed_text - 1);
    typed.clear();
    // Begin with the keys and buttons as the game saw them last, because it sees only one change of each in a
    // frame.
    memcpy(in.keys, di_key_state, sizeof in.keys);
    for (int i = 0; i < 256; ++i) show_next_change(key_switches[i], in.keys[i]);
    memcpy(mouse.buttons, di_mouse_state.buttons, sizeof mouse.buttons);
    for (int i = 0; i < DI_MOUSE_BUTTONS; ++i) show_next_change(button_switches[i], mouse.buttons[i]);
    in.mouse = mouse;
    read_joystick(in.joystick);
}

static void set_states(const DIT_frame_input& in) {
    memcpy(di_prev_key_state, di_key_state, sizeof di_key_state);
    memcpy(di_key_state, in.keys, sizeof di_key_state);
    memcpy(di_typed_text, in.typed_text, sizeof di_typed_text);
    di_prev_mouse_state = di_mouse_state;
    di_mouse_state = in.mouse;
    press_ignored = press_ignored && in.mouse.buttons[DI_LEFT];
    if (press_ignored) di_mouse_state.buttons[DI_LEFT] = 0;
    di_prev_joystick_state = di_joystick_state;
    di_joystick_state = in.joystick;
    if (in.close_window) di_close_window = true;
    find_second_press(in.frame_ms);

    // A third click within the time for a double click is a double click again.
    static uint32_t last_click;  // when the last click was, in milliseconds
    di_double_click = 0;
    if (di_prev_mouse_state.buttons[DI_LEFT] && !di_mouse_state.buttons[DI_LEFT]) {
        di_double_click = clicked && in.frame_ms - last_click <= uint32_t(op_input_options.double_click_time);
        clicked = true;
        last_click = in.frame_ms;
    }
}

void di_read_devices() {
    DIT_frame_input in{};
    if (const DIT_frame_input* played = di_next_input()) {
        in = *played;
        if (d3d_screen_width > 0) {  // the picture may have been larger when the input was recorded
            in.mouse.x = std::min(in.mouse.x, d3d_screen_width - 1);
            in.mouse.y = std::min(in.mouse.y, d3d_screen_height - 1);
        }
        ++next_played;
    } else {
        in.frame_ms = main_frame_ms;
        in.date = main_date;
        read_events(in);
    }
    if (recording) recording->push_back(in);
    set_states(in);
}

void di_clear_states() {
    memset(di_key_state, 0, sizeof di_key_state);
    memset(di_prev_key_state, 0, sizeof di_prev_key_state);
    memset(di_mouse_state.buttons, 0, sizeof di_mouse_state.buttons);
    di_prev_mouse_state = di_mouse_state;
    di_typed_text[0] = 0;
    di_double_click = 0;
}
