// How mouse, wheel, joystick and keys steer the player's ship. The tests simulate the devices.
#include "player/steering.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/picture/init_screen.h"
#include "frame/controls.h"
#include "frame/flight_keys.h"
#include "player/screen_mode.h"
#include "screens/screen_win.h"
#include "ships/hw_move.h"
#include "support/flight.h"
#include "world/player_flight.h"

// Values of the ship (see start_flight in support/flight.h)
constexpr int TOP_SPEED = 10, TURN_RATE = 2'500;  // turning rate: thousandths of a degree in each frame

struct steering : testing::Test {
    DIT_frame_input hand{};  // the state of all devices: held keys, position of the pointer and so on

    static void SetUpTestSuite() {
        start_flight();  // the windows need a ship
        scwn_window_init();
    }
    void SetUp() override {
        d3d_screen_width = 1280;
        d3d_screen_height = 1024;
        in_set_screen_layout();
        start_flight();
        op_input_options = {};
        hand.mouse.x = in_centre_x;
        hand.mouse.y = in_centre_y;
        hand.joystick.pov = -1;
        di_clear_states();
        frames(1);
        ct_centre_steering();
        place_player(EARTH);
        hwmv_calc_axes(*hwsh_player().object);
    }
    // Passes the state of the devices to the game and moves the ship, for this many frames.
    void frames(int count) {
        for (; count; --count) {
            const std::vector<DIT_frame_input> in = {hand};
            di_play_input(&in);
            get_user_input();
            di_play_input(nullptr);
            sc_move_player_ship();
        }
    }
    void move_mouse(int x, int y) {  // the position is counted from the middle of the picture
        hand.mouse.dx = in_centre_x + x - hand.mouse.x;
        hand.mouse.dy = in_centre_y + y - hand.mouse.y;
        hand.mouse.x = in_centre_x + x;
        hand.mouse.y = in_centre_y + y;
        frames(1);
        hand.mouse.dx = hand.mouse.dy = 0;
    }
    // Holds the key of a command (KB_TACTICAL_ACCELERATE…) down until release() is called.
    void hold(int key) { hand.keys[kb_tactical_keys[key].key] = true; }
    void release(int key) { hand.keys[kb_tactical_keys[key].key] = false; }
    // The key that starts a flight in one direction, and the key that brakes it to a standstill.
    struct Keys {
        int start, stop;
    };
    static constexpr Keys AHEAD = {KB_TACTICAL_ACCELERATE, KB_TACTICAL_DECELERATE},
                          BACKWARDS = {KB_TACTICAL_DECELERATE, KB_TACTICAL_ACCELERATE};
    // Sets the ship moving with `start`, and stops it with `stop`. The player still holds `stop` afterwards.
    void start_then_hold_stop(const Keys& keys) {
        hold(keys.start);
        frames(20);
        release(keys.start);
        hold(keys.stop);
        frames(60);
        EXPECT_EQ(hwsh_player().speed, 0);
    }

    // In which directions the ship has turned: 1 yes, 0 not at all, -1 in the opposite direction.
    struct Turn {
        int nose_right = 0, nose_up = 0, rolled_right = 0;
        bool operator==(const Turn&) const = default;
    };
    static Turn turned() {  // returns how the ship has turned since SetUp
        const RNT_poly_object& o = *hwsh_player().object;
        MTT_vector nose = {0, 0, 1}, top = {0, -1, 0};
        for (MTT_vector* v : {&nose, &top}) mt_rotate_point(*v, o.x_angle, o.y_angle, o.z_angle);
        const auto sign = [](float x) { return fabsf(x) < 5e-3f ? 0 : x < 0 ? -1 : 1; };
        return {sign(nose.x), sign(-nose.y), sign(top.x)};
    }
};

static void PrintTo(const steering::Turn& t, std::ostream* out) {
    *out << "nose right " << t.nose_right << ", up " << t.nose_up << ", rolled right " << t.rolled_right;
}

TEST_F(steering, the_ship_turns_as_the_control_method_says) {
    const struct {
        int method;
        Turn right;   // how the ship turns when the player moves the mouse to the right
        Turn pulled;  // how the ship turns when the player pulls the mouse back
    } cases[] = {
        {OP_MOUSE_PITCH_ROLL, {.rolled_right = 1}, {.nose_up = 1}},
        {OP_MOUSE_PITCH_YAW, {.nose_right = 1}, {.nose_up = 1}},
        {OP_MOUSE_FLY_TO_POINTER, {.nose_right = 1, .rolled_right = 1}, {.nose_up = -1}},
        {OP_MOUSE_SCROLLING, {.nose_right = 1}, {.nose_up = 1}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.method);
        SetUp();
        op_input_options.control_method = c.method;
        frames(20);
        EXPECT_EQ(turned(), Turn{}) << "without a movement of the mouse the ship doesn't turn";
        move_mouse(60, 0);
        EXPECT_EQ(turned(), c.right);
        SetUp();  // puts ship and mouse back to where they were
        op_input_options.control_method = c.method;
        move_mouse(0, 60);
        EXPECT_EQ(turned(), c.pulled);
    }
}

TEST_F(steering, the_ship_turns_faster_the_farther_the_pointer_is_from_the_middle) {
    // Up to 10 pixels from the middle are without effect. Each further pixel turns the ship by 25 thousandths
    // of a degree in each frame, up to its turning rate.
    const struct {
        int offset;  // distance of the pointer from the middle of the screen, in pixels
        int step;    // by which the ship then turns in each frame, in thousandths of a degree
    } cases[] = {{-10, 0},     {10, 0},          {11, 25},          {-30, -500},
                 {109, 2'475}, {500, TURN_RATE}, {-500, -TURN_RATE}};
    for (const auto& c : cases) {
        move_mouse(c.offset, 0);
        EXPECT_EQ(ct_steer_horizontal, c.step) << c.offset;
    }
    // With this setting the ship turns more slowly at high speed: at full speed, only a fifth of the rate
    // remains.
    op_input_options.speed_turn_rate = 100;
    hwsh_player().speed = TOP_SPEED;
    move_mouse(500, 0);
    EXPECT_EQ(ct_steer_horizontal, TURN_RATE / 5);
}

// With the scrolling method, each movement of the mouse turns the ship for a moment. Ten movements must turn
// the ship ten times as far as one, and then the ship must stop turning.
TEST_F(steering, with_the_scrolling_method_the_ship_turns_as_far_as_the_mouse_moves) {
    op_input_options.control_method = OP_MOUSE_SCROLLING;
    move_mouse(4, 0);
    frames(30);
    const int32_t one_movement = hwsh_player().object->y_angle;
    EXPECT_GT(one_movement, 0);
    for (int i = 2; i <= 10; ++i) move_mouse(4 * i, 0);  // by 4 pixels each time
    frames(30);
    EXPECT_NEAR(hwsh_player().object->y_angle, 10 * one_movement, one_movement / 2);
    const int32_t end = hwsh_player().object->y_angle;
    frames(30);
    EXPECT_EQ(hwsh_player().object->y_angle, end);
}

TEST_F(steering, the_mouse_does_not_steer_while_it_is_free_for_the_windows) {
    op_input_options.control_method = OP_MOUSE_PITCH_YAW;
    move_mouse(300, 0);
    const auto turns = [this] {  // whether the ship turns
        frames(1);               // the ship follows a new input only in the next frame
        const int32_t before = hwsh_player().object->y_angle;
        frames(1);
        return hwsh_player().object->y_angle != before;
    };
    EXPECT_TRUE(turns());
    hold(KB_TACTICAL_SUPPRESS_MOUSE);
    EXPECT_FALSE(turns());
    release(KB_TACTICAL_SUPPRESS_MOUSE);
    // While the right button is held, the mouse doesn't steer. With the setting right_click_control, it
    // steers only then.
    hand.mouse.buttons[DI_RIGHT] = 1;
    EXPECT_FALSE(turns());
    op_input_options.right_click_control = 1;
    EXPECT_TRUE(turns());
    hand.mouse.buttons[DI_RIGHT] = 0;
    EXPECT_FALSE(turns());
}

// ct_key_turn is how far the key turns the ship in this frame. It is negative for a clockwise turn, and grows
// up to the ship's turning rate.
TEST_F(steering, keys_roll_the_ship_and_the_roll_stops_after_release) {
    op_input_options.control_method = OP_MOUSE_PITCH_YAW;
    hold(KB_TACTICAL_TURN_CLOCKWISE);
    frames(12);
    EXPECT_EQ(ct_key_turn, -TURN_RATE);
    EXPECT_EQ(turned(), (Turn{.rolled_right = 1}));
    release(KB_TACTICAL_TURN_CLOCKWISE);
    frames(5);
    EXPECT_EQ(ct_key_turn, 0);
}

// A key turns the ship, faster in each frame up to its turning rate. Then the player opens a map while
// holding the key. The game isn't paused, but the keys now belong to the map: the turn must get slower and
// stop within a few frames.
TEST_F(steering, a_held_key_stops_turning_the_ship_when_a_map_opens) {
    op_input_options.control_method = OP_JOYSTICK_PITCH_YAW;
    hold(KB_TACTICAL_TURN_CLOCKWISE);
    frames(12);  // long enough for the full turning rate
    sc_screen_mode = SC_GALACTIC_MAP;
    ct_start_steering();
    EXPECT_GT(ct_key_turn, -TURN_RATE) << "the turn gets slower immediately";
    for (int i = 0; i < 4; ++i) ct_start_steering();
    EXPECT_EQ(ct_key_turn, 0);
    sc_screen_mode = SC_FLIGHT;
}

// The key that brakes also makes the ship fly backwards. A ship that has braked must stand still until the
// player presses the key again.
TEST_F(steering, braking_stops_at_zero_speed_until_the_key_is_pressed_again) {
    HWSHT_ship& ship = hwsh_player();
    hold(KB_TACTICAL_ACCELERATE);
    frames(40);
    EXPECT_EQ(ship.speed, TOP_SPEED);
    release(KB_TACTICAL_ACCELERATE);
    frames(40);
    EXPECT_EQ(ship.speed, TOP_SPEED);
    hold(KB_TACTICAL_DECELERATE);
    frames(60);
    EXPECT_EQ(ship.speed, 0);
    release(KB_TACTICAL_DECELERATE);
    frames(6);
    hold(KB_TACTICAL_DECELERATE);
    frames(60);
    EXPECT_EQ(ship.speed, -TOP_SPEED);
}

// Players who brake by tapping a key keep tapping for a moment after the ship has stopped. These taps must
// not make it fly in the other direction.
TEST_F(steering, quick_taps_on_the_key_that_stopped_the_ship_keep_it_at_rest) {
    const HWSHT_ship& ship = hwsh_player();
    for (const Keys& keys : {AHEAD, BACKWARDS})
        for (const int down : {1, 2, 4})  // frames
            for (const int up : {1, 2, 3}) {
                SCOPED_TRACE(testing::Message()
                             << keys.start << ": " << down << " frames down, " << up << " up");
                SetUp();
                start_then_hold_stop(keys);
                for (int tap = 0; tap < 20; ++tap) {
                    release(keys.stop);
                    frames(up);
                    hold(keys.stop);
                    frames(down);
                    ASSERT_EQ(ship.speed, 0) << tap;
                }
                release(keys.stop);
                frames(10);
                hold(keys.stop);
                frames(2);
                EXPECT_NE(ship.speed, 0) << "pressed after a pause, the key moves the ship immediately";
                release(keys.stop);
            }
}

// The player stops the ship and then flies on in the same direction. However quickly they change from one key
// to the other, the ship must react immediately.
TEST_F(steering, a_stopped_ship_can_immediately_fly_on_in_the_same_direction) {
    const auto speed_in_direction_of = [](const Keys& keys) {
        return keys.start == AHEAD.start ? hwsh_player().speed : -hwsh_player().speed;
    };
    for (const Keys& keys : {AHEAD, BACKWARDS}) {
        for (const int pause : {0, 1, 2, 4, 10}) {  // frames in which no key is held
            SCOPED_TRACE(testing::Message() << keys.start << " pause " << pause);
            SetUp();
            start_then_hold_stop(keys);
            release(keys.stop);
            frames(pause);
            hold(keys.start);
            frames(40);
            EXPECT_EQ(speed_in_direction_of(keys), TOP_SPEED);
            release(keys.start);
        }
        for (const int both : {1, 3, 40}) {  // frames in which both keys are held
            SCOPED_TRACE(testing::Message() << keys.start << " both " << both);
            SetUp();
            start_then_hold_stop(keys);
            hold(keys.start);
            frames(both);
            EXPECT_GT(speed_in_direction_of(keys), 0);
            release(keys.stop);
            frames(40);
            EXPECT_EQ(speed_in_direction_of(keys), TOP_SPEED);
            release(keys.start);
        }
    }
}

// While the player still holds the key that has stopped the ship (keys.stop), they press keys.start for a
// moment. The ship moves, and keys.stop must stop it again. Only if the player releases keys.stop and presses
// it again does the ship fly in the opposite direction.
TEST_F(steering, a_key_that_is_still_held_stops_the_ship_again) {
    const HWSHT_ship& ship = hwsh_player();
    for (const Keys& keys : {AHEAD, BACKWARDS}) {
        SetUp();
        start_then_hold_stop(keys);
        hold(keys.start);
        frames(6);
        EXPECT_NE(ship.speed, 0);
        release(keys.start);
        frames(60);
        EXPECT_EQ(ship.speed, 0);
        release(keys.stop);
        frames(1);
        hold(keys.stop);
        frames(10);
        EXPECT_NE(ship.speed, 0) << "pressed again, the key moves the ship within 10 frames (300 ms)";
        release(keys.stop);
    }
}

// The player opens a map and closes it again while still holding the key that has stopped the ship.
TEST_F(steering, a_brake_held_through_a_map_does_not_send_the_ship_backwards) {
    start_then_hold_stop(AHEAD);
    sc_screen_mode = SC_GALACTIC_MAP;
    for (int i = 0; i < 20; ++i) ct_start_steering();
    sc_screen_mode = SC_FLIGHT;
    frames(20);
    EXPECT_EQ(hwsh_player().speed, 0);
    release(KB_TACTICAL_DECELERATE);
}

// The player controls the engines only while flying by hand (HWSH_BY_HAND). In manoeuvres such as flying to a
// target and docking, the ship controls them itself. In all other modes the engines must stop, even if the
// player holds the key to accelerate.
TEST_F(steering, the_engines_stop_in_modes_without_a_throttle) {
    const struct {
        uint8_t mode;
        bool key_held;  // whether the player holds the key to accelerate
        bool stop;      // whether the engines must stop
    } cases[] = {{HWSH_DESTROYED, true, true},   {HWSH_LANDED, true, true},
                 {HWSH_DRIFTING, false, true},   {HWSH_JUMPING_OUT, false, true},
                 {HWSH_FLYING_TO, false, false}, {HWSH_DOCKING, false, false}};
    HWSHT_ship& ship = hwsh_player();
    for (const auto& c : cases) {
        ship.mode = c.mode;
        ship.acceleration = 0.5f;
        di_key_state[kb_tactical_keys[KB_TACTICAL_ACCELERATE].key] = c.key_held;
        ct_start_steering();
        EXPECT_EQ(ship.acceleration == 0, c.stop) << int(c.mode);
    }
}

constexpr int NOTCH = 120;  // what the mouse wheel's position changes by with each notch

TEST_F(steering, the_wheel_turns_the_view_or_sets_the_speed_or_rolls_the_ship) {
    // Each notch of the wheel turns the view by 60 degrees, up to 90 degrees to each side. When the wheel
    // stands still, the view returns to straight ahead automatically.
    hand.mouse.wheel += NOTCH;
    frames(4);
    EXPECT_EQ(ct_look_yaw, 60'000);
    frames(12);
    EXPECT_EQ(ct_look_yaw, 0);
    hand.mouse.wheel -= 10 * NOTCH;
    frames(10);
    EXPECT_EQ(ct_look_yaw, -90'000);

    SetUp();
    op_input_options.wheel_use = OP_WHEEL_THROTTLE;  // a notch adds 1.2 to the speed
    hand.mouse.wheel += NOTCH;
    frames(10);
    EXPECT_NEAR(hwsh_player().speed, 1.2, 1e-5);
    EXPECT_EQ(ct_look_yaw, 0);
    hand.mouse.wheel -= NOTCH;
    frames(4);
    ASSERT_EQ(hwsh_player().speed, 0);
    hand.mouse.wheel += NOTCH;
    frames(10);
    EXPECT_NEAR(hwsh_player().speed, 1.2, 1e-5)
        << "turned in the other direction, the wheel works immediately";
    hand.mouse.wheel -= 4 * NOTCH;
    frames(30);
    EXPECT_EQ(hwsh_player().speed, 0) << "the ship stops before it can fly backwards";
    ct_paused = 1;
    hand.mouse.wheel += NOTCH;
    frames(10);
    ct_paused = 0;
    EXPECT_EQ(hwsh_player().speed, 0) << "the wheel doesn't work while the game is paused";

    SetUp();
    op_input_options.wheel_use = OP_WHEEL_ROLL_YAW;
    op_input_options.control_method = OP_MOUSE_PITCH_YAW;
    hand.mouse.wheel += NOTCH;
    frames(10);
    EXPECT_EQ(turned(), (Turn{.rolled_right = 1}));
}

TEST_F(steering, each_invert_setting_inverts_only_its_own_axis) {
    const auto pull = [this](int x, int y) {  // moves the mouse and waits five frames
        move_mouse(x, y);
        frames(5);
    };
    const struct {
        const char* what;
        int32_t OPT_input_options::*setting;
        int method;
        // Moves mouse or wheel. Returns 1 if the ship or the view turns as usual, and -1 if it turns in the
        // opposite direction.
        std::function<int()> act;
    } cases[] = {
        {"pitch", &OPT_input_options::invert_pitch, OP_MOUSE_PITCH_ROLL,
         [&] { return pull(0, 60), turned().nose_up; }},
        {"yaw", &OPT_input_options::invert_yaw, OP_MOUSE_PITCH_YAW,
         [&] { return pull(60, 0), turned().nose_right; }},
        {"roll", &OPT_input_options::invert_roll, OP_MOUSE_PITCH_ROLL,
         [&] { return pull(60, 0), turned().rolled_right; }},
        // A notch of the wheel turns the view by 60 degrees.
        {"wheel", &OPT_input_options::invert_wheel, OP_MOUSE_PITCH_ROLL,
         [&] { return hand.mouse.wheel += NOTCH, frames(4), ct_look_yaw / 60'000; }},
    };
    for (const auto& c : cases)
        for (const int inverted : {0, 1}) {
            SetUp();
            op_input_options.control_method = c.method;
            op_input_options.*c.setting = inverted;
            EXPECT_EQ(c.act(), inverted ? -1 : 1) << c.what;
        }
}

// The stick goes from -1,000 to 1,000. At either end, it turns the ship by 2.5 degrees in each frame. The
// throttle lever goes from 0 to 1,000, which is the full speed of 10. The hat, a small switch on top of the
// stick, turns the view.
TEST_F(steering, the_joystick_steers_and_turns_the_view_and_sets_the_speed) {
    OPT_input_options& input = op_input_options;
    input.control_method = OP_JOYSTICK_PITCH_ROLL;
    hand.joystick.parts = DI_ALL_PARTS;
    hand.joystick.x = 500;
    hand.joystick.y = 1'000;
    frames(1);
    EXPECT_EQ(ct_steer_horizontal, 1'250) << "thousandths of a degree: half of 2.5 degrees";
    EXPECT_EQ(ct_steer_vertical, 2'500);
    EXPECT_EQ(turned(), (Turn{.nose_up = 1, .rolled_right = 1}));
    hand.joystick.x = hand.joystick.y = 0;
    hand.joystick.pov = 31'500;  // the player pushes the hat up and left: 315 degrees
    frames(20);
    EXPECT_EQ(ct_look_yaw, -90'000) << "as far to the left as possible";
    EXPECT_EQ(ct_look_pitch, -80'000) << "as far up as possible";
    hand.joystick.pov = -1;  // the hat is let go
    frames(20);
    EXPECT_EQ(ct_look_yaw, 0);
    input.joystick_throttle = 1;
    hand.joystick.z = 500;
    frames(30);
    EXPECT_EQ(hwsh_player().speed, 5);
    input.invert_throttle = 1;
    hand.joystick.z = 250;
    frames(1);
    EXPECT_GT(ct_lever_thrust, 0) << "while the ship accelerates, its engine is heard";
    frames(29);
    EXPECT_EQ(hwsh_player().speed, 7.5);
    EXPECT_EQ(ct_lever_thrust, 0);
}

// In the settings, the player has chosen the joystick for steering and its throttle lever for the speed.
// Without a lever, the keys must set the speed. Without a stick, the mouse must steer: moved to the right, it
// rolls the ship to the right.
TEST_F(steering, mouse_and_keys_work_if_the_joystick_is_missing) {
    HWSHT_ship& ship = hwsh_player();
    op_input_options.control_method = OP_JOYSTICK_PITCH_ROLL;
    op_input_options.joystick_throttle = 1;
    hand.joystick.parts = DI_STICK;  // a gamepad, which has no throttle lever
    frames(1);
    hold(KB_TACTICAL_ACCELERATE);
    frames(5);
    EXPECT_GT(ship.speed, 0);
    release(KB_TACTICAL_ACCELERATE);
    move_mouse(60, 0);
    EXPECT_EQ(turned(), Turn{}) << "the stick steers, not the mouse";
    hand.joystick.parts = 0;  // the gamepad has switched itself off, so the mouse steers
    frames(2);
    EXPECT_EQ(turned(), (Turn{.rolled_right = 1}));
}
