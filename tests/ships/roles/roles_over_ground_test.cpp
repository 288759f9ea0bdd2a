// Wrecks, tugs and squadrons near the ground of a planet.
#include "player/command_results.h"
#include "scenes/roles.h"
#include "ships/hw_ship_land.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "support/ground.h"
#include "world/world.h"

struct roles_over_ground : Over_earth {
    static HWSHT_ship& player() { return hwsh_player(); }
    // Adds a wreck where the player's tractor beam can take it: below the ship.
    static HWSHT_ship& add_wreck_below() {
        HWSHT_ship& wreck = *scene_add_role("Swift", HWSH_PIRATE, hwshsv_det_towing_point(player()));
        scene_disable_ship(wreck);
        return wreck;
    }
    static void pass(int ticks) {
        while (ticks--) sc_move_objects();
    }
};

// Two ships of the squadron follow the player. One of these ships loses its wings: it can't hover, and falls
// as a wreck.
TEST_F(roles_over_ground, a_squadron_hovers_while_the_player_lands) {
    scene_hover(MEADOW, 4'000);
    scene_lend_squadron(2);
    HWSHT_ship &whole = hwsh_ships[1], &wingless = hwsh_ships[2];
    ASSERT_EQ(hwshld_request_landing(player()), SC_SUCCESS);
    pass(30);
    ASSERT_EQ(whole.mode, HWSH_FORMATION_HOVERING);
    const MTT_vector place = whole.object->position;
    wingless.wings_ok = 0;
    hwshsql_fly_formation(wingless);
    EXPECT_TRUE(hwshsv_is_adrift(wingless));
    pass(30);
    EXPECT_EQ(whole.mode, HWSH_FORMATION_HOVERING);
    EXPECT_EQ(mt_det_distance(whole.object->position, place), 0);
    player().mode = HWSH_BY_HAND;  // the player flies on
    pass(1);
    EXPECT_EQ(whole.mode, HWSH_FORMATION_CLOSING) << "the ship returns to its place beside the player";
    hwshsql_squadron_count = 0;  // the next test begins without a squadron
}

// In each tick the wreck falls by 0.2 units more than before, up to 20 units a tick. It explodes below an
// altitude of 450.
TEST_F(roles_over_ground, a_wreck_falls_faster_and_faster_and_explodes_above_the_ground) {
    scene_hover(MEADOW, 3'000);
    HWSHT_ship& wreck = add_wreck_below();
    pass(1);
    const float start = wreck.altitude;
    pass(99);
    // In 100 ticks the wreck has fallen by 0.2 + 0.4 + 0.6 units and so on, up to 20 in the last tick.
    EXPECT_NEAR(start - wreck.altitude, 0.2 * 100 * 101 / 2, 30);
    for (int tick = 0; tick < 100 && wreck.mode != HWSH_DESTROYED; ++tick) pass(1);
    EXPECT_EQ(wreck.mode, HWSH_DESTROYED);
    EXPECT_NEAR(wreck.altitude, 420, 30);
}

// The player tows a wreck, and both ships sink by 20 units a tick. The ship that first comes below an
// altitude of 250 is destroyed, and the other ship is free.
TEST_F(roles_over_ground, a_tug_with_a_wreck_sinks_and_is_destroyed_below_250) {
    scene_hover(MEADOW, 3'000);
    HWSHT_ship& wreck = add_wreck_below();
    pass(1);
    ASSERT_EQ(hwshsv_engage_tractor_beam(player()), SC_SUCCESS);
    const float start = player().altitude;
    pass(50);
    EXPECT_NEAR(start - player().altitude, 50 * 20, 30);
    EXPECT_EQ(wreck.mode, HWSH_TOWED);

    // First the wreck comes too near the ground.
    wreck.altitude = 249;
    hwshsv_move_tractor_beams();
    EXPECT_EQ(wreck.mode, HWSH_DESTROYED);
    EXPECT_FALSE(hwshsv_is_towing(player()));
    pass(1);
    ASSERT_EQ(player().mode, HWSH_BY_HAND);

    // Then the player tows another wreck, and the player's ship comes too near the ground.
    const HWSHT_ship& next = add_wreck_below();
    pass(1);
    ASSERT_EQ(hwshsv_engage_tractor_beam(player()), SC_SUCCESS);
    player().altitude = 249;
    hwshsv_move_tractor_beams();
    EXPECT_EQ(player().mode, HWSH_DESTROYED);
    EXPECT_TRUE(hwshsv_is_adrift(next));
}
