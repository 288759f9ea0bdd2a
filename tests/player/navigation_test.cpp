#include "player/navigation.h"

#include <gtest/gtest.h>

#include "device/sound/sound_fx.h"
#include "player/screen_camera.h"
#include "render/render.h"
#include "ships/hw_ship.h"

// Positions are single-precision numbers, which are less exact far from the origin. So when the player's ship
// is more than 1,000,000 units away, the whole world is moved until the ship is at the origin: moons, sounds
// and the camera.
TEST(navigation, the_world_is_moved_back_when_the_player_is_far_from_the_origin) {
    rn_init();
    hwsh_create_pools();
    RNT_poly_object &player = *rn_take_polygon(), &moon = *rn_take_polygon();
    hwsh_player().object = &player;
    MTT_vector& sound = sx_sound_fx[7].position;
    sound = {900'000, 50, -20};
    sc_camera_pos = {999'990, 3'000, 0};
    // The game moves the world when the player is more than 1,000,000 units away from the origin.
    player.position = {999'999, 0, 0};
    nv_update_origin();
    EXPECT_EQ(sound.x, 900'000);
    player.position = {1'000'000, 3'000, 0};
    nv_update_origin();
    EXPECT_EQ(sound.x, -100'000);
    EXPECT_EQ(sound.y, -2'950);
    EXPECT_EQ(sound.z, -20);
    EXPECT_EQ(sc_camera_pos.x, -10);
    EXPECT_EQ(moon.position.x, -1'000'000);
    EXPECT_EQ(mt_vector_length(player.position), 0);
    player.position = {0, 0, 2'000'000};
    nv_update_origin();
    // The game has moved the world twice. nv_origin_offset is the sum of both distances, nv_origin_reference
    // the player's position before the second move.
    EXPECT_EQ(nv_origin_offset.x, 1'000'000);
    EXPECT_EQ(nv_origin_offset.z, 2'000'000);
    EXPECT_EQ(nv_origin_reference.x, 0);
    EXPECT_EQ(nv_origin_reference.z, 2'000'000);
}
