// The continuous beams of plasma cannons.
#include "weapons/beams.h"

#include "support/stage.h"

struct beams : Stage {};

// Each beam needs a model and a row of the Poly Table, which must be free again afterwards.
TEST_F(beams, a_beam_that_hits_nothing_grows_to_its_full_length_and_ends) {
    // `row` is the type of the beam weapon, `segments` the full length of its beam.
    for (const auto& [row, segments] : {std::pair{0, 17}, {6, 22}}) {
        const uint16_t free_row = sp_find_free_poly_def_table();
        // Arms the player's ship with this beam weapon and fires its beam, until one tick before the end.
        play("guns 0 -1 " + std::to_string(row) + "\nbeam 0\nticks " + std::to_string(segments + 15));
        ASSERT_TRUE(hwbm_beams[0].object);
        EXPECT_EQ(sp_find_model(hwbm_beams[0].object->model)->vertex_count, 3 + 6 * segments);
        play("ticks 1");
        EXPECT_FALSE(hwbm_beams[0].object);
        EXPECT_EQ(sp_find_free_poly_def_table(), free_row);
    }
}

// A plasma beam takes 200 units of shield and a tenth of a unit of speed per tick.
TEST_F(beams, a_beam_drains_shield_and_speed_for_15_ticks) {
    // Fires a beam at a ship 150 units ahead and 150 to the right, which is the locked target.
    play("ship Tern 3 150 0 150 0 0 0 5\nshield 1 10000\ntarget 1\nguns 0 -1 0\nbeam 0\nticks 60");
    EXPECT_EQ(hwsh_ships[1].shield, 10'000u - 15 * 200);
    EXPECT_NEAR(hwsh_ships[1].speed, 3.5, 0.001);
    EXPECT_EQ(hwsh_ships[1].damage_total, 0u);

    // If the ship that it holds is deleted, the beam ends.
    play("beam 0\nticks 15");
    ASSERT_EQ(hwbm_beams[0].state, HWBM_HOLDING);
    play("destroy 1");
    hw_delete_ship(hwsh_ships[1]);
    play("ticks 1");
    EXPECT_EQ(hwbm_beams[0].state, HWBM_ENDING);
}
