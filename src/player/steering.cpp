#include "player/steering.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/maths.h"
#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/input/pointer.h"
#include "device/picture/init_screen.h"
#include "player/screen_mode.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_move.h"
#include "ui/help.h"
#include "ui/win.h"

int32_t ct_steer_horizontal, ct_steer_vertical, ct_steer_twist, ct_key_turn;
int32_t ct_look_pitch, ct_look_yaw;
int32_t ct_mouse_steer_off;
int32_t ct_throttle_stop;
float ct_lever_thrust;

static const OPT_input_options& input = op_input_options;

// With the setting "Velocity vs.Turn Rate" a fast ship turns more slowly, but always with at least a fifth of
// its usual rate.
static int32_t det_turn_rate() {
    const HWSHT_ship& ship = hwsh_player();
    const double top = hwsh_det_top_speed(ship);
    const double speed = top > 0 ? std::min(fabs(ship.speed) / top, 1.0) : 0;
    return int32_t(lround(hwsh_det_turn_rate(ship) * (1 - 0.8 * speed * input.speed_turn_rate / 100)));
}

static int32_t towards(int32_t from, int32_t to, int32_t step) {
    return from < to ? std::min(from + step, to) : std::max(from - step, to);
}

// ---- after braking: ct_throttle_stop

static int rest_frames;          // frames since the player last pushed the throttle in the blocked direction
static int second_press_frames;  // how long the braking key is held, if pressed after the ship has stopped

void ct_stop_throttle(int way) {
    ct_throttle_stop = way;
    rest_frames = second_press_frames = 0;
}

bool ct_push_throttle(int way) {
    if (way != ct_throttle_stop) return true;
    rest_frames = 0;
    return false;
}

bool ct_push_throttle_by_key(int way, bool pressed) {
    constexpr int LONGEST_TAP = 6;  // frames
    if (way == ct_throttle_stop) {
        if (pressed || second_press_frames) ++second_press_frames;
        if (second_press_frames > LONGEST_TAP) ct_throttle_stop = 0;
    }
    return ct_push_throttle(way);
}

static void count_rest_frame() {
    // Players who brake with the mouse wheel make pauses between its notches. Such a pause isn't the end of
    // braking yet.
    constexpr int LONGEST_PAUSE = 4;  // frames
    second_press_frames = 0;
    if (ct_throttle_stop && ++rest_frames > LONGEST_PAUSE) ct_throttle_stop = 0;
}

// ---- the mouse wheel
//
// A notch takes effect over several frames, so that neither the view nor the ship jumps.
static int32_t wheel_left;  // movement that hasn't taken effect yet; a notch adds 60 at the usual sensitivity
constexpr int32_t MOST_IN_FRAME = 15;  // the most movement that takes effect in a frame

static int32_t take_wheel() {
    wheel_left = std::clamp(wheel_left + ct_det_wheel_step(), -600, 600);  // at most ten notches
    const int32_t movement = std::clamp(wheel_left, -MOST_IN_FRAME, MOST_IN_FRAME);
    wheel_left -= movement;
    return movement;
}

static void look_by_wheel(int32_t movement) {
    constexpr int32_t LOOK_STEP = 1'000, LOOK_BACK = 5'000, FARTHEST = 90'000;  // thousandths of a degree
    ct_look_pitch = towards(ct_look_pitch, 0, LOOK_BACK);
    if (movement)
        ct_look_yaw = std::clamp(ct_look_yaw + movement * LOOK_STEP, -FARTHEST, FARTHEST);
    else
        ct_look_yaw = towards(ct_look_yaw, 0, LOOK_BACK);
}

static void push_throttle_by_wheel(int32_t movement) {
    HWSHT_ship& ship = hwsh_player();
    if (!movement || ship.mode != HWSH_BY_HAND) return;
    const bool works = ct_push_throttle(movement > 0 ? 1 : -1);
    if (works) ship.acceleration = ship.max_acceleration * float(movement) / (2 * MOST_IN_FRAME);
}

static void use_wheel(int32_t turn_rate) {
    const int32_t movement = take_wheel();
    look_by_wheel(input.wheel_use == OP_WHEEL_VIEW ? movement : 0);
    if (ct_paused) return;
    if (input.wheel_use == OP_WHEEL_ROLL_YAW) ct_steer_twist = -turn_rate * movement / MOST_IN_FRAME;
    if (input.wheel_use == OP_WHEEL_THROTTLE) push_throttle_by_wheel(movement);
}

// ---- the mouse

// With OP_MOUSE_SCROLLING, each movement of the mouse goes on turning the ship for a while, less in each
// frame. drag_x and drag_y are the part of the movement that is left, in pixels.
static double drag_x, drag_y;

// With OP_MOUSE_SCROLLING, moving the mouse turns the ship. With all other control methods, the pointer's
// distance from the middle of the screen turns the ship.
static void read_mouse(int32_t turn_rate) {
    const int32_t turn_per_pixel = input.mouse_sensitivity * 5;  // thousandths of a degree
    const auto limit = [turn_rate](double step) {
        return int32_t(std::clamp(step, -double(turn_rate), double(turn_rate)));
    };
    if (input.control_method == OP_MOUSE_SCROLLING) {
        constexpr double KEPT = 0.75;  // share of the movement that goes on in the next frame
        const double most = double(turn_rate) / turn_per_pixel;  // pixels of movement for the fastest turn
        drag_x = std::clamp(drag_x * KEPT + di_mouse_state.dx, -most, most);
        drag_y = std::clamp(drag_y * KEPT + di_mouse_state.dy, -most, most);
        ct_steer_horizontal = limit(drag_x * turn_per_pixel);
        ct_steer_vertical = limit(drag_y * turn_per_pixel);
        return;
    }
    // Returns how far the pointer is outside the dead zone, the middle of the screen, where it doesn't steer.
    const auto outside = [](int32_t offset) {
        return offset > 0 ? std::max(offset - input.mouse_dead_zone, 0)
                          : std::min(offset + input.mouse_dead_zone, 0);
    };
    ct_steer_horizontal = limit(double(outside(ct_cursor_x - in_centre_x)) * turn_per_pixel);
    ct_steer_vertical = limit(double(outside(ct_cursor_y - in_centre_y)) * turn_per_pixel);
    // With OP_MOUSE_FLY_TO_POINTER the nose follows the pointer. With all other methods, pulling the mouse
    // back lifts the nose, as with a stick.
    if (input.control_method == OP_MOUSE_FLY_TO_POINTER) ct_steer_vertical = -ct_steer_vertical;
}

// ---- the joystick

// The hat is the small switch on top of the joystick.
static void look_by_hat() {
    // thousandths of a degree
    constexpr int32_t STEP = 1'000, FARTHEST_PITCH = 80'000, FARTHEST_YAW = 90'000;
    // `pov` is the direction of the hat in hundredths of a degree, clockwise from the top. It is -1 if the
    // hat is let go, or switched off by a sensitivity of 0. In a diagonal direction, two of the four
    // variables below are 1.
    const int32_t step = input.pov_sensitivity * STEP, pov = step ? di_joystick_state.pov : -1;
    const int up = (pov >= 0 && pov <= 4'500) || pov >= 31'500, down = pov >= 13'500 && pov <= 22'500;
    const int right = pov >= 4'500 && pov <= 13'500, left = pov >= 22'500 && pov <= 31'500;
    const int32_t back = std::max(step, 5 * STEP);  // how fast the view returns
    ct_look_pitch = up || down
                        ? std::clamp(ct_look_pitch + (down - up) * step, -FARTHEST_PITCH, FARTHEST_PITCH)
                        : towards(ct_look_pitch, 0, back);
    ct_look_yaw = left || right ? std::clamp(ct_look_yaw + (right - left) * step, -FARTHEST_YAW, FARTHEST_YAW)
                                : towards(ct_look_yaw, 0, back);
}

static void read_joystick(int32_t turn_rate) {
    // `way` is the position of the stick, -1,000 to 1,000. At the usual sensitivity, 50, a stick pushed to
    // its end turns the ship at its full rate.
    const auto step = [turn_rate](int32_t way, int32_t sensitivity) {
        return std::clamp(turn_rate * way / 1'000 * sensitivity / 50, -turn_rate, turn_rate);
    };
    const DIT_joystick_state& stick = di_joystick_state;
    ct_steer_horizontal = step(stick.x, input.joystick_sensitivity);
    ct_steer_vertical = step(stick.y, input.joystick_sensitivity);
    ct_steer_twist = -step(stick.rz, input.twist_sensitivity);  // positive: anticlockwise

    HWSHT_ship& ship = hwsh_player();
    if (!di_lever_sets_speed() || ship.mode != HWSH_BY_HAND) return;
    const int32_t lever = input.invert_throttle ? 1'000 - stick.z : stick.z;  // 0 to 1,000
    const float wanted = hwsh_det_afterburner_speed(ship) * float(lever) / 1'000;
    const float faster = std::clamp(wanted - ship.speed, -ship.max_acceleration, ship.max_acceleration);
    ship.speed += faster;
    ct_lever_thrust = fabsf(faster);
}

// ---- keys

static void read_turn_keys() {
    int held = 0;                     // 1: the key for anticlockwise, -1: the other key, 0: none or both
    if (sc_screen_mode == SC_FLIGHT)  // on other screens these keys do other things
        held = di_key_held(kb_tactical_keys[KB_TACTICAL_TURN_ANTICLOCKWISE]) -
               di_key_held(kb_tactical_keys[KB_TACTICAL_TURN_CLOCKWISE]);
    const int32_t turn_rate = det_turn_rate(), growth = turn_rate / 10;  // ten frames to the full rate
    // When the player lets go of the key, or presses the key for the other direction, the turn ends faster
    // than it began.
    const bool ends = held * ct_key_turn < 0 || !held;
    ct_key_turn = towards(ct_key_turn, held * turn_rate, ends ? 3 * growth : growth);
}

// ---- a frame

static void centre_pointer() {
    di_centre_pointer();
    ct_cursor_x = in_centre_x;
    ct_cursor_y = in_centre_y;
    drag_x = drag_y = 0;
}

static bool mouse_is_off() {
    if (sc_screen_mode != SC_FLIGHT || ct_paused || di_stick_steers()) return true;
    if (op_options_active || hl_help_shown) return true;
    if (wn_is_typing()) return true;
    if (di_key_held(kb_tactical_keys[KB_TACTICAL_SUPPRESS_MOUSE])) return true;
    // The right button suspends the steering. With the setting right_click_control, the mouse only steers
    // while the player holds this button.
    return di_button_held(DI_RIGHT) != (input.right_click_control != 0);
}

// The first range of modes leads from the flight to a destination to docking and leaving a station, the
// second from the flight to a city to the end of a take-off.
static bool manoeuvre_sets_throttle(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_FLYING_TO, HWSH_DOCK_ASKING) ||
           hwsh_mode_within(mode, HWSH_CITY_FLYING_TO, HWSH_TAKE_OFF_LEAVING);
}

// Returns whether the player holds a throttle key, other than the one that is blocked after braking. Also
// ends the block when the player has let go of this key for a few frames.
static bool read_throttle_keys() {
    const bool ahead = di_key_held(kb_tactical_keys[KB_TACTICAL_ACCELERATE]),
               back = di_key_held(kb_tactical_keys[KB_TACTICAL_DECELERATE]);
    const bool ahead_blocked = ct_throttle_stop == 1, back_blocked = ct_throttle_stop == -1;
    const bool holds_blocked_key = (ahead && ahead_blocked) || (back && back_blocked);
    if (!holds_blocked_key) count_rest_frame();
    return (ahead && !ahead_blocked) || (back && !back_blocked);
}

void ct_start_steering() {
    ct_steer_horizontal = ct_steer_vertical = ct_steer_twist = 0;
    ct_lever_thrust = 0;
    const bool was_off = ct_mouse_steer_off;
    ct_mouse_steer_off = mouse_is_off();
    // When the player returns from a menu, map or window, move the pointer to the middle, or the ship would
    // turn.
    if (was_off && !ct_mouse_steer_off) centre_pointer();
    if (!ct_paused) read_turn_keys();
    HWSHT_ship& ship = hwsh_player();
    const bool player_sets_throttle = read_throttle_keys();
    const bool throttle_is_used =
        ship.mode == HWSH_BY_HAND ? player_sets_throttle : manoeuvre_sets_throttle(ship.mode);
    if (!throttle_is_used) ship.acceleration = 0;  // silences the engines, also on the ground or in a wreck
}

void ct_read_steering() {
    const int32_t turn_rate = det_turn_rate();
    if (di_stick_steers())
        look_by_hat();
    else
        use_wheel(turn_rate);  // while paused, only turns the view
    if (ct_paused) return;
    if (di_stick_steers())
        read_joystick(turn_rate);
    else if (!ct_mouse_steer_off)
        read_mouse(turn_rate);
}

void ct_centre_steering() {
    centre_pointer();
    ct_steer_horizontal = ct_steer_vertical = ct_steer_twist = ct_key_turn = 0;
    ct_look_pitch = ct_look_yaw = 0;
    wheel_left = 0;
}
