#include "world/player_flight.h"

#include <gtest/gtest.h>

#include "base/options.h"
#include "player/steering.h"
#include "ships/hw_move.h"
#include "support/flight.h"

// The player moves the mouse or joystick by 100 horizontally and 50 vertically, and twists the joystick
// by 30. The control method decides which of these values turn the ship about which axis. After a tick, the
// ship must have the same angles as if hwmv_rotate_ship had turned it by the expected roll, pitch and yaw.
TEST(player_flight, each_control_method_turns_the_ship_in_its_own_way) {
    start_flight();
    const struct {
        int method;
        // Expected turn, in thousandths of a degree; 359'900 turns as far as -100
        int32_t roll, pitch, yaw;
        // Expected turn when the player has inverted all three axes in the options
        int32_t inverted_roll, inverted_pitch, inverted_yaw;
    } cases[] = {
        {OP_MOUSE_PITCH_ROLL, 100, 50, 30, -100, -50, -30},
        {OP_MOUSE_PITCH_YAW, -30, 50, -100, 30, -50, 100},
        {OP_MOUSE_FLY_TO_POINTER, -30, 50, 359'900, 30, 50, 359'900},
        {OP_MOUSE_SCROLLING, -30, 50, -100, 30, -50, 100},
        {OP_JOYSTICK_PITCH_ROLL, 100, 50, 30, -100, -50, -30},
        {OP_JOYSTICK_PITCH_YAW, -30, 50, -100, 30, -50, 100},
        {OP_JOYSTICK_PITCH_ROLL_YAW, -30, 50, 359'900, 30, -50, 100},
    };
    // Places the player's ship at fixed angles, calls `turn` for it, and returns its new angles.
    const auto turned = [](auto turn) {
        HWSHT_ship& ship = place_player(EARTH);
        ship.object->x_angle = 20'000;
        ship.object->z_angle = 50'000;
        hwmv_calc_axes(*ship.object);
        turn(ship);
        return std::array{ship.object->x_angle, ship.object->y_angle, ship.object->z_angle};
    };
    ct_mouse_steer_off = ct_key_turn = 0;
    ct_steer_horizontal = 100;
    ct_steer_vertical = 50;
    ct_steer_twist = 30;
    OPT_input_options& input = op_input_options;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.method);
        input.control_method = c.method;
        input.invert_roll = input.invert_pitch = input.invert_yaw = 0;
        const auto by_hand = [](HWSHT_ship&) { sc_move_player_ship(); };
        EXPECT_EQ(turned(by_hand),
                  turned([&c](HWSHT_ship& ship) { hwmv_rotate_ship(ship, c.roll, c.pitch, c.yaw); }));
        input.invert_roll = input.invert_pitch = input.invert_yaw = 1;
        EXPECT_EQ(turned(by_hand), turned([&c](HWSHT_ship& ship) {
                      hwmv_rotate_ship(ship, c.inverted_roll, c.inverted_pitch, c.inverted_yaw);
                  }));
    }
    input = {};
}
