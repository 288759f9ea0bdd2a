// Mouse, wheel, joystick and keys as they come in from the devices, and what the ship does.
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

struct steering : testing::Test {
    DIT_frame_input hand{};  // what is held, and where the pointer is

    static void SetUpTestSuite() {
        start_flight();  // the radar asks what the ship carries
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
    void frames(int count) {
        for (; count; --count) {
            const std::vector<DIT_frame_input> in = {hand};
            di_play_input(&in);
            get_user_input();
            di_play_input(nullptr);
            sc_move_player_ship();
        }
    }
    void move_mouse(int x, int y) {  // from the middle
        hand.mouse.dx = in_centre_x + x - hand.mouse.x;
        hand.mouse.dy = in_centre_y + y - hand.mouse.y;
        hand.mouse.x = in_centre_x + x;
        hand.mouse.y = in_centre_y + y;
        frames(1);
        hand.mouse.dx = hand.mouse.dy = 0;
    }
    void hold(int key, bool down = true) { hand.keys[kb_tactical_keys[key].key] = down; }
    void brake_to_standstill(int on, int stop) {  // from full speed; the key that stops is still held
        hold(on);
        frames(20);
        hold(on, false);
        hold(stop);
        frames(60);
        EXPECT_EQ(hwsh_player().speed, 0);
    }

    // How far the ship has turned from the start: its nose right and up, its top right.
    struct Turn {
        int nose_right, nose_up, top_right;  // -1, 0 or 1
        bool operator==(const Turn&) const = default;
    };
    static Turn turned() {
        const RNT_poly_object& o = *hwsh_player().object;
        MTT_vector nose = {0, 0, 1}, top = {0, -1, 0};
        for (MTT_vector* v : {&nose, &top}) mt_rotate_point(*v, o.x_angle, o.y_angle, o.z_angle);
        const auto sign = [](float x) { return fabsf(x) < 5e-3f ? 0 : x < 0 ? -1 : 1; };
        return {sign(nose.x), sign(-nose.y), sign(top.x)};
    }
};

static void PrintTo(const steering::Turn& t, std::ostream* out) {
    *out << "nose right " << t.nose_right << ", up " << t.nose_up << ", top right " << t.top_right;
}

TEST_F(steering, the_ship_follows_the_mouse) {
    const struct {
        int method;
        Turn right, pulled;
    } cases[] = {
        {OP_MOUSE_PITCH_ROLL, {0, 0, 1}, {0, 1, 0}},
        {OP_MOUSE_PITCH_YAW, {1, 0, 0}, {0, 1, 0}},
        {OP_MOUSE_FLY_TO_POINTER, {1, 0, 1}, {0, -1, 0}},
        {OP_MOUSE_SCROLLING, {1, 0, 0}, {0, 1, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.method);
        SetUp();
        op_input_options.control_method = c.method;
        frames(20);
        EXPECT_EQ(turned(), (Turn{0, 0, 0})) << "at rest";
        move_mouse(60, 0);
        EXPECT_EQ(turned(), c.right);
        SetUp();
        op_input_options.control_method = c.method;
        move_mouse(0, 60);
        EXPECT_EQ(turned(), c.pulled);
    }
}

TEST_F(steering, the_farther_the_pointer_the_faster_the_turn_up_to_the_ships_rate) {
    const struct {
        int offset, step;
    } cases[] = {{-10, 0}, {10, 0}, {11, 25}, {-30, -500}, {109, 2'475}, {500, 2'500}, {-500, -2'500}};
    for (const auto& c : cases) {
        move_mouse(c.offset, 0);
        EXPECT_EQ(ct_steer_horizontal, c.step) << c.offset;
    }
    // At full speed the setting leaves a fifth of it.
    op_input_options.speed_turn_rate = 100;
    hwsh_player().speed = 10;
    move_mouse(500, 0);
    EXPECT_EQ(ct_steer_horizontal, 500);
}

TEST_F(steering, scrolling_turns_as_far_as_the_mouse_moves) {
    op_input_options.control_method = OP_MOUSE_SCROLLING;
    move_mouse(4, 0);
    frames(30);
    const int32_t small = hwsh_player().object->y_angle;
    EXPECT_GT(small, 0);
    for (int i = 2; i <= 10; ++i) move_mouse(4 * i, 0);
    frames(30);
    EXPECT_NEAR(hwsh_player().object->y_angle, 10 * small, small / 2);
    const int32_t end = hwsh_player().object->y_angle;
    frames(30);
    EXPECT_EQ(hwsh_player().object->y_angle, end);
}

TEST_F(steering, the_mouse_lets_go_when_it_should) {
    op_input_options.control_method = OP_MOUSE_PITCH_YAW;
    move_mouse(300, 0);
    const auto turns = [this] {
        frames(1);  // the first one is calm
        const int32_t before = hwsh_player().object->y_angle;
        frames(1);
        return hwsh_player().object->y_angle != before;
    };
    EXPECT_TRUE(turns());
    hold(KB_TACTICAL_SUPPRESS_MOUSE);
    EXPECT_FALSE(turns());
    hold(KB_TACTICAL_SUPPRESS_MOUSE, false);
    hand.mouse.buttons[DI_RIGHT] = 1;
    EXPECT_FALSE(turns());
    op_input_options.right_click_control = 1;
    EXPECT_TRUE(turns());
    hand.mouse.buttons[DI_RIGHT] = 0;
    EXPECT_FALSE(turns());
}

TEST_F(steering, keys_roll_and_come_to_rest) {
    op_input_options.control_method = OP_MOUSE_PITCH_YAW;
    hold(KB_TACTICAL_TURN_CLOCKWISE);
    frames(12);
    EXPECT_EQ(ct_key_turn, -2'500);
    EXPECT_EQ(turned(), (Turn{0, 0, 1}));
    hold(KB_TACTICAL_TURN_CLOCKWISE, false);
    frames(5);
    EXPECT_EQ(ct_key_turn, 0);
}

TEST_F(steering, a_key_held_into_a_map_turns_the_ship_no_further) {
    op_input_options.control_method = OP_JOYSTICK_PITCH_YAW;
    hold(KB_TACTICAL_TURN_CLOCKWISE);
    frames(12);
    sc_screen_mode = SC_GALACTIC_MAP;
    ct_start_steering();
    EXPECT_GT(ct_key_turn, -2'500);
    for (int i = 0; i < 4; ++i) ct_start_steering();
    EXPECT_EQ(ct_key_turn, 0);
    sc_screen_mode = SC_FLIGHT;
}

TEST_F(steering, the_throttle_stops_at_rest_until_the_key_is_let_go) {
    HWSHT_ship& ship = hwsh_player();
    hold(KB_TACTICAL_ACCELERATE);
    frames(40);
    EXPECT_EQ(ship.speed, 10);
    hold(KB_TACTICAL_ACCELERATE, false);
    frames(40);
    EXPECT_EQ(ship.speed, 10);
    hold(KB_TACTICAL_DECELERATE);
    frames(60);
    EXPECT_EQ(ship.speed, 0);
    hold(KB_TACTICAL_DECELERATE, false);
    frames(6);
    hold(KB_TACTICAL_DECELERATE);
    frames(60);
    EXPECT_EQ(ship.speed, -10);
}

// Whoever brakes by tapping the key goes on for a moment after the ship has stopped.
TEST_F(steering, quick_taps_on_the_key_that_stopped_the_ship_keep_it_at_rest) {
    const HWSHT_ship& ship = hwsh_player();
    for (const bool astern : {false, true}) {
        const int on = astern ? KB_TACTICAL_DECELERATE : KB_TACTICAL_ACCELERATE;
        const int stop = astern ? KB_TACTICAL_ACCELERATE : KB_TACTICAL_DECELERATE;
        for (const int down : {1, 2, 4})
            for (const int up : {1, 2, 3}) {
                SCOPED_TRACE(testing::Message() << astern << ": " << down << " frames down, " << up << " up");
                SetUp();
                brake_to_standstill(on, stop);
                for (int tap = 0; tap < 20; ++tap) {
                    hold(stop, false);
                    frames(up);
                    hold(stop);
                    frames(down);
                    ASSERT_EQ(ship.speed, 0) << tap;
                }
                hold(stop, false);
                frames(10);
                hold(stop);
                frames(2);
                EXPECT_NE(ship.speed, 0) << "after a pause the key works at once";
                hold(stop, false);
            }
    }
}

// From ahead and from astern, and however his fingers change over.
TEST_F(steering, at_a_standstill_only_the_key_that_stopped_the_ship_rests) {
    const HWSHT_ship& ship = hwsh_player();
    for (const int way : {1, -1})
        for (const int pause :
             {-40, -3, -1, 0, 1, 2, 4, 10}) {  // frames between the two keys; below 0 both are held
            SCOPED_TRACE(testing::Message() << way << " " << pause);
            SetUp();
            const int on = way > 0 ? KB_TACTICAL_ACCELERATE : KB_TACTICAL_DECELERATE;
            const int stop = way > 0 ? KB_TACTICAL_DECELERATE : KB_TACTICAL_ACCELERATE;
            brake_to_standstill(on, stop);
            if (pause < 0) {
                hold(on);
                frames(-pause);
                EXPECT_GT(way * ship.speed, 0);
                hold(stop, false);
            } else {
                hold(stop, false);
                frames(pause);
                hold(on);
            }
            frames(40);
            EXPECT_EQ(ship.speed, way * 10);
            hold(on, false);
        }
}

// Holding the brake, he rolls a little nearer with the other key. Also backwards.
TEST_F(steering, a_key_that_is_still_held_stops_the_ship_again) {
    const HWSHT_ship& ship = hwsh_player();
    for (const bool astern : {false, true}) {
        SetUp();
        const int on = astern ? KB_TACTICAL_DECELERATE : KB_TACTICAL_ACCELERATE;
        const int stop = astern ? KB_TACTICAL_ACCELERATE : KB_TACTICAL_DECELERATE;
        brake_to_standstill(on, stop);
        hold(on);
        frames(6);
        EXPECT_NE(ship.speed, 0);
        hold(on, false);
        frames(60);
        EXPECT_EQ(ship.speed, 0);
        hold(stop, false);
        frames(1);
        hold(stop);
        frames(10);
        EXPECT_NE(ship.speed, 0) << "let go and held anew, it works within 300 ms";
        hold(stop, false);
    }
}

TEST_F(steering, a_brake_held_through_a_map_does_not_send_the_ship_backwards) {
    brake_to_standstill(KB_TACTICAL_ACCELERATE, KB_TACTICAL_DECELERATE);
    sc_screen_mode = SC_GALACTIC_MAP;
    for (int i = 0; i < 20; ++i) ct_start_steering();
    sc_screen_mode = SC_FLIGHT;
    frames(20);
    EXPECT_EQ(hwsh_player().speed, 0);
    hold(KB_TACTICAL_DECELERATE, false);
}

TEST_F(steering, the_engines_rest_where_nobody_works_the_throttle) {
    const struct {
        uint8_t mode;
        bool key_held, rest;
    } cases[] = {{HWSH_DESTROYED, true, true},   {HWSH_LANDED, true, true},
                 {HWSH_DRIFTING, false, true},   {HWSH_JUMPING_OUT, false, true},
                 {HWSH_FLYING_TO, false, false}, {HWSH_DOCKING, false, false}};
    HWSHT_ship& ship = hwsh_player();
    for (const auto& c : cases) {
        ship.mode = c.mode;
        ship.acceleration = 0.5f;
        di_key_state[kb_tactical_keys[KB_TACTICAL_ACCELERATE].key] = c.key_held;
        ct_start_steering();
        EXPECT_EQ(ship.acceleration == 0, c.rest) << int(c.mode);
    }
}

TEST_F(steering, the_wheel_looks_aside_sets_the_speed_or_rolls) {
    hand.mouse.wheel += 120;
    frames(4);
    EXPECT_EQ(ct_look_yaw, 60'000);
    frames(12);
    EXPECT_EQ(ct_look_yaw, 0);
    hand.mouse.wheel -= 1'200;
    frames(10);
    EXPECT_EQ(ct_look_yaw, -90'000);

    SetUp();
    op_input_options.wheel_use = OP_WHEEL_THROTTLE;
    hand.mouse.wheel += 120;
    frames(10);
    EXPECT_NEAR(hwsh_player().speed, 1.2, 1e-5);
    EXPECT_EQ(ct_look_yaw, 0);
    hand.mouse.wheel -= 120;
    frames(4);
    ASSERT_EQ(hwsh_player().speed, 0);
    hand.mouse.wheel += 120;
    frames(10);
    EXPECT_NEAR(hwsh_player().speed, 1.2, 1e-5) << "turned back it works at once";
    hand.mouse.wheel -= 480;
    frames(30);
    EXPECT_EQ(hwsh_player().speed, 0) << "it stops before it flies backwards";
    ct_paused = 1;
    hand.mouse.wheel += 120;
    frames(10);
    ct_paused = 0;
    EXPECT_EQ(hwsh_player().speed, 0) << "the time stands still";
    SetUp();
    op_input_options.wheel_use = OP_WHEEL_ROLL_YAW;
    op_input_options.control_method = OP_MOUSE_PITCH_YAW;
    hand.mouse.wheel += 120;
    frames(10);
    EXPECT_EQ(turned(), (Turn{0, 0, 1}));
}

TEST_F(steering, each_box_turns_round_what_it_names) {
    using Box = int32_t OPT_input_options::*;
    const auto pull = [this](int x, int y) {
        move_mouse(x, y);
        frames(5);
    };
    const struct {
        const char* what;
        Box box;
        int method;
        std::function<int()> act;  // 1 without it, -1 with it
    } cases[] = {
        {"pitch", &OPT_input_options::invert_pitch, OP_MOUSE_PITCH_ROLL,
         [&] { return pull(0, 60), turned().nose_up; }},
        {"yaw", &OPT_input_options::invert_yaw, OP_MOUSE_PITCH_YAW,
         [&] { return pull(60, 0), turned().nose_right; }},
        {"roll", &OPT_input_options::invert_roll, OP_MOUSE_PITCH_ROLL,
         [&] { return pull(60, 0), turned().top_right; }},
        {"wheel", &OPT_input_options::invert_wheel, OP_MOUSE_PITCH_ROLL,
         [&] { return hand.mouse.wheel += 120, frames(4), ct_look_yaw / 60'000; }},
    };
    for (const auto& c : cases)
        for (const int ticked : {0, 1}) {
            SetUp();
            op_input_options.control_method = c.method;
            op_input_options.*c.box = ticked;
            EXPECT_EQ(c.act(), ticked ? -1 : 1) << c.what;
        }
}

TEST_F(steering, the_joystick_steers_looks_and_sets_the_speed) {
    OPT_input_options& input = op_input_options;
    input.control_method = OP_JOYSTICK_PITCH_ROLL;
    hand.joystick.parts = DI_ALL_PARTS;
    hand.joystick.x = 500;
    hand.joystick.y = 1'000;
    frames(1);
    EXPECT_EQ(ct_steer_horizontal, 1'250);
    EXPECT_EQ(ct_steer_vertical, 2'500);
    EXPECT_EQ(turned(), (Turn{0, 1, 1}));
    hand.joystick.x = hand.joystick.y = 0;
    hand.joystick.pov = 31'500;  // ahead and left
    frames(20);
    EXPECT_EQ(ct_look_yaw, -90'000);
    EXPECT_EQ(ct_look_pitch, -80'000);
    hand.joystick.pov = -1;
    frames(20);
    EXPECT_EQ(ct_look_yaw, 0);
    input.joystick_throttle = 1;
    hand.joystick.z = 500;
    frames(30);
    EXPECT_EQ(hwsh_player().speed, 5);
    input.invert_throttle = 1;
    hand.joystick.z = 250;
    frames(1);
    EXPECT_GT(ct_lever_thrust, 0) << "the engine is heard";
    frames(29);
    EXPECT_EQ(hwsh_player().speed, 7.5);
    EXPECT_EQ(ct_lever_thrust, 0);
}

TEST_F(steering, mouse_and_keys_take_over_for_a_joystick_that_is_missing) {
    HWSHT_ship& ship = hwsh_player();
    op_input_options.control_method = OP_JOYSTICK_PITCH_ROLL;
    op_input_options.joystick_throttle = 1;
    hand.joystick.parts = DI_STICK;  // a pad, which has no lever
    frames(1);
    hold(KB_TACTICAL_ACCELERATE);
    frames(5);
    EXPECT_GT(ship.speed, 0);
    hold(KB_TACTICAL_ACCELERATE, false);
    move_mouse(60, 0);
    EXPECT_EQ(turned(), (Turn{0, 0, 0}));
    hand.joystick.parts = 0;  // it fell asleep
    frames(2);
    EXPECT_EQ(turned(), (Turn{0, 0, 1}));
}
