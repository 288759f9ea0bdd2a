// The continuous beams of plasma cannons.
#include "weapons/beams.h"

#include "support/stage.h"

struct beams : Stage {};

// While a beam exists, its model takes up a row of the Poly Table. This row must be free again afterwards.
TEST_F(beams, a_beam_that_hits_nothing_grows_to_its_full_length_and_ends) {
    // `segments` is the number of segments that the beam has at its full length. It grows by one segment a
    // tick.
    for (const auto& [cannon, segments] :
         {std::pair{"PLASMA CANNON C-1", 17}, {"ALIEN PLASMA CANNON C-1", 22}}) {
        const uint16_t free_row = sp_find_free_poly_def_table();
        // The beam is deleted 16 ticks after it has reached its full length. Stop one tick before this.
        play("arm player with " + std::string(cannon) + "\nbeam from player\nticks " +
             std::to_string(segments + 15));
        ASSERT_TRUE(hwbm_beams[0].object);
        EXPECT_EQ(sp_find_model(hwbm_beams[0].object->model)->vertex_count, 3 + 6 * segments)
            << "a triangle at the muzzle, and 6 vertices for each segment";
        play("ticks 1");
        EXPECT_FALSE(hwbm_beams[0].object);
        EXPECT_EQ(sp_find_free_poly_def_table(), free_row);
    }
}

// In each tick, a plasma beam takes 200 points of shield and a tenth of a unit of speed from the ship that it
// holds.
TEST_F(beams, a_beam_drains_shield_and_speed_for_15_ticks) {
    play(
        "ship Tern at 150 0 150 speed 5\n"
        "shield ship 1 with 10000\n"
        "target ship 1\n"
        "arm player with PLASMA CANNON C-1\n"
        "beam from player\n"
        "ticks 60");
    EXPECT_EQ(hwsh_ships[1].shield, 10'000u - 15 * 200);
    EXPECT_NEAR(hwsh_ships[1].speed, 5 - 15 * 0.1, 0.001);
    EXPECT_EQ(hwsh_ships[1].damage_total, 0u);

    // A second beam holds the ship. The ship is destroyed, and deleted after its explosion: then the beam
    // ends.
    play("beam from player\nticks 15");
    ASSERT_EQ(hwbm_beams[0].state, HWBM_HOLDING);
    play("destroy ship 1");
    hw_delete_ship(hwsh_ships[1]);
    play("ticks 1");
    EXPECT_EQ(hwbm_beams[0].state, HWBM_ENDING);
}
