#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/input/di_local.h"
#include "device/input/force_feedback.h"
#include "device/input/input_fx.h"
#include "device/picture/d3d_lib.h"

namespace {

enum { X_AXIS, Y_AXIS, TWIST_AXIS, THROTTLE_AXIS };

// The tests use a joystick that SDL simulates. It has four axes (x, y, twist and throttle lever), but no
// force feedback.
struct joystick : testing::Test {
    static inline SDL_Joystick* device;
    static void SetUpTestSuite() {
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        ASSERT_EQ(d3d_open({800, 600, 32}, true), 0);
        ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_JOYSTICK), 0);
        constexpr int AXES = 4, BUTTONS = 12, HATS = 1;
        const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_FLIGHT_STICK, AXES, BUTTONS, HATS);
        ASSERT_EQ(index, 0);
        ASSERT_EQ(di_init(), 0);
        device = SDL_JoystickOpen(0);
    }
    static void TearDownTestSuite() {
        SDL_JoystickClose(device);
        di_close();
        d3d_close();
    }
    void SetUp() override { op_input_options = {}; }
    // Moves an axis (-32,768 to 32,767) and returns what the game reads then (-1,000 to 1,000).
    static const DIT_joystick_state& set(int axis, int value) {
        SDL_JoystickSetVirtualAxis(device, axis, Sint16(value));
        di_read_devices();
        return di_joystick_state;
    }
};

TEST_F(joystick, axes_have_a_dead_zone_and_reach_their_ends) {
    EXPECT_TRUE(di_joystick_ready);
    ASSERT_EQ(di_joysticks.count, 1);
    EXPECT_STRNE(di_joysticks.device[0].name, "");
    EXPECT_EQ(set(X_AXIS, 0).parts, DI_ALL_PARTS) << "it has a stick, a twist and a throttle lever";
    // Dead zones in per cent of the way from the middle to the end. From 95 % on, the stick counts as fully
    // deflected.
    op_input_options.joystick_dead_zone = 20;
    op_input_options.twist_dead_zone = 60;
    di_set_joystick_param();
    EXPECT_EQ(set(X_AXIS, 0).x, 0);
    EXPECT_EQ(set(X_AXIS, 32'767 * 18 / 100).x, 0);
    EXPECT_NEAR(set(X_AXIS, 32'767 * 57 / 100).x, 500, 15) << "halfway between the dead zone and 95 %";
    EXPECT_EQ(set(X_AXIS, 32'000).x, 1'000);
    EXPECT_EQ(set(X_AXIS, -32'768).x, -1'000);
    EXPECT_EQ(set(Y_AXIS, -32'768).y, -1'000);
    EXPECT_EQ(set(TWIST_AXIS, 32'767 / 2).rz, 0);
    EXPECT_EQ(set(TWIST_AXIS, 32'767).rz, 1'000);
    EXPECT_EQ(set(THROTTLE_AXIS, 32'767).z, 0) << "the throttle lever is pulled back";
    EXPECT_EQ(set(THROTTLE_AXIS, -32'768).z, 1'000);
    // Even with the widest dead zone the end of the axis still works.
    op_input_options.joystick_dead_zone = 100;
    di_set_joystick_param();
    EXPECT_EQ(set(X_AXIS, 30'000).x, 0);
    EXPECT_EQ(set(X_AXIS, 32'767).x, 1'000);
}

TEST_F(joystick, buttons_and_hat_are_read) {
    constexpr int BUTTON = 1, HAT = 0;  // SDL's numbers; this button switches the afterburner on
    SDL_JoystickSetVirtualButton(device, BUTTON, 1);
    SDL_JoystickSetVirtualHat(device, HAT, SDL_HAT_RIGHTDOWN);
    di_read_devices();
    EXPECT_TRUE(di_joystick_state.buttons[DI_AFTERBURNER_BUTTON] &&
                !di_prev_joystick_state.buttons[DI_AFTERBURNER_BUTTON]);
    EXPECT_EQ(di_joystick_state.pov, 13'500);  // hundredths of a degree, clockwise from straight ahead
    SDL_JoystickSetVirtualButton(device, BUTTON, 0);
    SDL_JoystickSetVirtualHat(device, HAT, SDL_HAT_CENTERED);
    di_read_devices();
    EXPECT_TRUE(!di_joystick_state.buttons[DI_AFTERBURNER_BUTTON] &&
                di_prev_joystick_state.buttons[DI_AFTERBURNER_BUTTON]);
    EXPECT_EQ(di_joystick_state.pov, -1);
}

TEST_F(joystick, a_push_comes_from_where_the_ship_was_hit) {
    // Only the horizontal direction counts. A hit from straight above or below counts as a hit from ahead,
    // and so does a position that isn't a number.
    const struct {
        MTT_vector hit;  // where the ship was hit: x right, -y up, z ahead
        int x, y;        // the side from which the force must push the joystick: x right, y back
    } cases[] = {{{0, 0, 5}, 0, -1'000},   {{0, 0, -5}, 0, 1'000},  {{3, 0, 0}, 1'000, 0},
                 {{-1, 7, 1}, -707, -707}, {{0, -9, 0}, 0, -1'000}, {{NAN, 0, 0}, 0, -1'000}};
    for (const auto& c : cases) {
        const SDL_HapticConstant e = ix_det_const_force(c.hit, 0.5f, 0.3f).constant;  // half force, 0.3 s
        EXPECT_EQ(e.direction.dir[0], c.x);
        EXPECT_EQ(e.direction.dir[1], c.y);
        EXPECT_EQ(e.length, 300u);
        EXPECT_EQ(e.level, 16'383) << "half of 32,767, the greatest force";
    }
    EXPECT_EQ(ix_det_const_force({1, 0, 0}, -7, 1).constant.level, -32'767) << "-7 is cut off at -1";
    EXPECT_GT(ix_det_recoil(IX_PLASMA).periodic.magnitude, ix_det_recoil(IX_RAIL_GUN).periodic.magnitude);
    // At 100 per cent, a spring pushes the stick back as strongly as SDL allows.
    const SDL_HapticCondition spring = ff_det_condition(SDL_HAPTIC_SPRING, 100).condition;
    EXPECT_EQ(spring.right_coeff[1], 32'767);
    EXPECT_EQ(spring.left_sat[0], 65'534);
}

// The simulated joystick can't push back.
TEST_F(joystick, functions_for_force_feedback_do_nothing_without_it) {
    di_close();
    di_init();
    EXPECT_EQ(op_input_options.force_feedback, 0);
    op_input_options.force_feedback = 1;  // a settings file may still have it switched on
    op_input_options.gun_force = 1;
    op_input_options.control_method = OP_JOYSTICK_PITCH_ROLL;
    ff_recreate_conditions();
    ff_start_conditions();
    ix_create_ifx(IX_RAIL_GUN);
    ix_create_const_force_ifx(IX_HIT, {0, 0, 1}, 1, 1);
    ix_check_fx_playing();
    // Checks that no effect has started.
    EXPECT_FALSE(
        std::any_of(ix_input_fx, ix_input_fx + IX_SLOTS, [](const IXT_input_fx& f) { return f.in_use; }));
    ix_stop_all_input_fx();
    ff_stop_conditions();
    ff_release_conditions();
}

// Replaces the joystick by a gamepad while the game runs. The twist of a joystick is the field `rz`.
TEST_F(joystick, a_gamepad_that_is_plugged_in_later_twists_with_its_right_stick) {
    SDL_JoystickDetachVirtual(0);
    di_read_devices();
    EXPECT_FALSE(di_joystick_ready || di_joystick_state.parts);
    constexpr int AXES = 6, BUTTONS = 12, HATS = 0;
    ASSERT_EQ(SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, AXES, BUTTONS, HATS), 0);
    SDL_JoystickClose(device);
    device = SDL_JoystickOpen(0);
    di_read_devices();
    EXPECT_TRUE(di_joystick_ready);
    EXPECT_EQ(di_joystick_state.parts, DI_STICK | DI_TWIST);
    EXPECT_EQ(set(SDL_CONTROLLER_AXIS_RIGHTY, 32'767).rz, 0);
    EXPECT_EQ(set(SDL_CONTROLLER_AXIS_RIGHTX, 32'767).rz, 1'000);
}

// If there are several devices, the game prefers one that SDL knows as a flight stick. It uses a throttle
// lever only if there is nothing else. All other devices are equally good. When a device is plugged in, the
// game changes to it only if it is better than the device in use.
TEST_F(joystick, a_known_flight_stick_is_used_first_and_a_throttle_lever_last) {
    while (SDL_NumJoysticks() > 0) SDL_JoystickDetachVirtual(0);
    // Adds a simulated device with 3 axes and 12 buttons, and returns it.
    const auto plug_in = [](SDL_JoystickType type) {
        const int index = SDL_JoystickAttachVirtual(type, 3, 12, 0);
        SDL_Joystick* const plugged = SDL_JoystickOpen(index);
        di_read_devices();
        return plugged;
    };
    // Moves the device's first axis and returns whether the game notices that.
    const auto is_used = [](SDL_Joystick* stick) {
        for (const int position : {0, 32'767}) {
            SDL_JoystickSetVirtualAxis(stick, 0, Sint16(position));
            di_read_devices();
            if (di_joystick_state.x != (position ? 1'000 : 0)) return false;
        }
        return true;
    };
    SDL_Joystick* const lever = plug_in(SDL_JOYSTICK_TYPE_THROTTLE);
    EXPECT_TRUE(is_used(lever)) << "there is no other device";
    // SDL doesn't know the type of most flight sticks.
    SDL_Joystick* const unknown = plug_in(SDL_JOYSTICK_TYPE_UNKNOWN);
    EXPECT_TRUE(is_used(unknown)) << "any other device is better than a lever";
    SDL_Joystick* const pad = plug_in(SDL_JOYSTICK_TYPE_GAMECONTROLLER);
    EXPECT_TRUE(is_used(unknown) && !is_used(pad)) << "a gamepad is no better than the device in use";
    // Chooses again among the throttle lever, the unknown device and the gamepad, as when the game starts.
    di_close();
    di_init();
    EXPECT_TRUE(is_used(unknown)) << "the first device in the list that isn't a lever";
    SDL_Joystick* const stick = plug_in(SDL_JOYSTICK_TYPE_FLIGHT_STICK);
    EXPECT_TRUE(is_used(stick));
    for (SDL_Joystick* plugged : {lever, unknown, pad, stick}) SDL_JoystickClose(plugged);
}

}  // namespace
