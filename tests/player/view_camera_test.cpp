// The position of the camera in flight, relative to the player's ship.
#include <gtest/gtest.h>

#include <cmath>

#include "base/options.h"
#include "player/screen_camera.h"
#include "player/steering.h"
#include "player/target.h"
#include "ships/hw_move.h"

// The ship is turned about all three axes. The tests check where the camera is as seen from the ship: x
// points to the ship's right, y down and z ahead.
struct view_camera : testing::Test {
    static constexpr float SIZE = 10;  // of the ship
    RNT_poly_object object, target;

    void SetUp() override {
        mt_init_tables();
        hwsh_create_pools();
        op_user_options = {};
        ct_look_pitch = ct_look_yaw = scwn_rear_view = scwn_rem_view_angle = 0;
        tg_clear_target();
        object.position = {5'000, -300, 70};
        turn(20'000, 130'000, 300'000);
        hwsh_player() = {};
        hwsh_player().object = &object;
        hwsh_player().speed = 7;
    }
    void TearDown() override {
        hwsh_player() = hwsh_ships[1] = {};
        op_user_options = {};
    }
    void turn(int32_t x, int32_t y, int32_t z) {
        object.x_angle = x;
        object.y_angle = y;
        object.z_angle = z;
        hwmv_calc_axes(object);
    }
    // Converts a direction in the world into the same direction as seen from the ship.
    MTT_vector det_seen_from_ship(MTT_vector v) const {
        mt_unrotate_point(v, object.x_angle, object.y_angle, object.z_angle);
        return v;
    }
    // Returns the camera's position as seen from the ship.
    MTT_vector place() const { return det_seen_from_ship(sc_camera_pos - object.position); }
    // Returns how far the ship is from the middle of the picture: the sine of the angle between the view and
    // the direction to the ship, or 1 if the ship is behind the camera.
    double off_middle() const {
        const MTT_vector to_ship = object.position - sc_camera_pos;
        MTT_vector across;
        mt_cross_product(to_ship, sc_camera_view_dir, across);
        return mt_dot_product(to_ship, sc_camera_view_dir) > 0
                   ? mt_vector_length(across) / mt_vector_length(to_ship)
                   : 1;
    }
};

TEST_F(view_camera, has_the_right_position_in_each_mode) {
    // The arcade camera is behind the ship and above it. set_arcade_view computes this height from the size
    // of the ship and the player's setting for the height (50). It also tilts the camera down a little, which
    // raises the camera by another 0.08 units.
    const double arcade_height = SIZE * 50 / 125.0 + SIZE * 0.25 + 0.08;
    const struct {
        uint8_t mode;
        uint32_t ticks;                      // how long the view has lasted
        bool arcade;                         // whether the player has chosen the camera behind the ship
        double ahead, up, aside, tolerance;  // expected position of the camera, seen from the ship
    } cases[] = {
        {SC_VIEW_COCKPIT, 0, false, 0, 0, 0, 0.01},
        {SC_VIEW_COCKPIT, 0, true, -25, arcade_height, 0, 0.02},
        {SC_VIEW_TO_LIGHT_SPEED, 0, false, 120, 20, 0, 0.01},
        {SC_VIEW_TO_LIGHT_SPEED, 75, false, 0, 20, 0, 0.01},
        {SC_VIEW_LIGHT_SPEED, 150, false, -120, 20, 0, 0.01},
        {SC_VIEW_FLY_BY, 0, false, 80, 20, -20, 0.01},
        {SC_VIEW_REMOTE, 0, false, 70 * cos(20 * MT_PI / 180), 70 * sin(20 * MT_PI / 180), 0, 0.01},
        {SC_VIEW_OBJECT, 0, false, 0, 0, 0, 0.01},
        {200, 0, false, 0, 0, 0, 0.01},  // an unknown mode
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(int(c.mode) * 1'000 + c.ticks);
        op_user_options.arcade_mode = c.arcade;
        sc_set_view_camera(c.mode, object, c.ticks, SIZE);
        const MTT_vector p = place();
        EXPECT_NEAR(p.z, c.ahead, c.tolerance);
        EXPECT_NEAR(-p.y, c.up, c.tolerance);
        EXPECT_NEAR(p.x, c.aside, c.tolerance);
        EXPECT_EQ(sc_camera_speed, c.mode == SC_VIEW_COCKPIT ? 7 : 0);
        if (mt_vector_length(p) > 1 && !c.arcade) {
            EXPECT_LT(off_middle(), 1e-4);
        }
    }
}

// An arriving ship flies past below the camera, which keeps the ship in view. From one tick to the next the
// camera must never turn by more than 10 degrees. While the ship is right below, the camera rolls by half a
// turn, so that the ship isn't upside down in the picture afterwards.
TEST_F(view_camera, passes_an_arriving_ship_without_sudden_turns) {
    MTT_vector before[2];  // where the camera's axes pointed in the previous tick
    for (uint32_t ticks = 0; ticks <= 200; ++ticks) {
        sc_set_view_camera(SC_VIEW_LIGHT_SPEED, object, ticks, SIZE);
        MTT_vector axes[2] = {{0, 0, 1}, {0, 1, 0}};  // ahead and down, as seen from the camera
        for (int i = 0; i < 2; ++i) {
            mt_rotate_point(axes[i], sc_camera_angles[0], sc_camera_angles[1], sc_camera_angles[2]);
            if (ticks) {
                EXPECT_GT(mt_dot_product(axes[i], before[i]), cos(10 * MT_PI / 180)) << ticks;
            }
            before[i] = axes[i];
        }
        const bool camera_rolls = ticks >= 40 && ticks <= 110;
        if (!camera_rolls) {
            const MTT_vector down_in_picture = det_seen_from_ship(axes[1]);
            EXPECT_GT(down_in_picture.y, 0.5) << "the ship is upside down in tick " << ticks;
        }
    }
}
