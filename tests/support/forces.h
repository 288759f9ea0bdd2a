// forces.h: for tests of the forces in the player's joystick. The tests' joystick can produce every force:
// see guns_test.cpp.
#pragma once
#include <SDL.h>
#include <gtest/gtest.h>

#include "base/options.h"
#include "device/input/di_local.h"
#include "device/input/input_fx.h"
#include "ships/hw_ship.h"
#include "weapons/collision/collision_pass.h"

inline SDL_HapticEffect newest_force;  // the last force that the game has sent to the joystick

// Runs the collisions of a tick. Returns false if no obstacle pushes the player's ship to a side, ahead or
// back. Otherwise expects that the joystick is pushed from where the obstacle is.
inline bool feel_obstacle() {
    const RNT_poly_object& o = *hwsh_player().object;
    const OPT_input_options before = op_input_options;
    op_input_options.force_feedback = op_input_options.collision_force = 1;
    ix_stop_all_input_fx();
    ff_device = reinterpret_cast<SDL_Haptic*>(&newest_force);  // any pointer but null: there is a joystick
    MTT_vector to_obstacle = o.position;
    co_det_collision();
    to_obstacle = to_obstacle - o.position;  // the ship has moved away from the obstacle
    ff_device = nullptr;
    op_input_options = before;
    mt_unrotate_point(to_obstacle, o.x_angle, o.y_angle, o.z_angle);
    if (hypot(to_obstacle.x, to_obstacle.z) <= fabsf(to_obstacle.y)) return false;
    const auto& felt = newest_force.constant.direction.dir;
    const SDL_HapticEffect wanted = ix_det_const_force(to_obstacle, 1, 1);
    EXPECT_NEAR(felt[0], wanted.constant.direction.dir[0], 5);
    EXPECT_NEAR(felt[1], wanted.constant.direction.dir[1], 5);
    return true;
}
