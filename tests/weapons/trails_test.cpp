// The trails of vapour behind ships. Each trail consists of segments, one for each of the last ticks.
#include "weapons/trails.h"

#include "support/stage.h"

struct trails : Stage {
    // Returns how many components of this type leave a trail behind the player's ship.
    static int count_trailing(uint32_t type) {
        const HWSHT_ship& ship = hwsh_player();
        int count = 0;
        for (uint32_t i = 0; i < ship.ship.comp_count; ++i)
            count += ship.ship.comps[i].type == type && ship.trail_slots2[i] != -1;
        return count;
    }
};

// These are the main engines in forward flight, and the retro engines when the ship flies backwards.
TEST_F(trails, only_the_engines_that_push_the_ship_leave_trails) {
    for (const int speed : {10, 0, -3}) {
        play("clear\nplayer Tern 0 0 0 0 0 0 0 " + std::to_string(speed) + "\nticks 50");
        EXPECT_EQ(count_trailing(SDSH_FLAME) > 0, speed > 0);
        EXPECT_EQ(count_trailing(SDSH_RETRO_FLAME) > 0, speed < 0);
        EXPECT_EQ(hwvp_count_segments(),
                  12 * (count_trailing(SDSH_FLAME) + count_trailing(SDSH_BOOSTER_FLAME) +
                        count_trailing(SDSH_RETRO_FLAME)));
    }
}

// The front of each segment must be the back of the next one.
TEST_F(trails, segments_of_a_trail_join_without_a_gap_until_the_engine_breaks) {
    // The ship is turned by 30 degrees and flies ahead at a speed of 10.
    play("player Tern 0 0 0 0 0 30000 0 10\nticks 20");
    for (int period = 1; period < hwvp_current_buffer; ++period)
        for (int i = 0; i < 4; ++i) {
            const D3DT_vertex &front = hwvp_trail_poly_defs[period].vertices[i],
                              &back = hwvp_trail_poly_defs[period + 1].vertices[4 + i];
            EXPECT_EQ(mt_det_distance(hw_det_place(front), hw_det_place(back)), 0);
            EXPECT_NE(front.v, hwvp_trail_poly_defs[period].vertices[4 + i].v);
        }
    const int before = count_trailing(SDSH_FLAME);
    play("break 0 0\nticks 1");
    EXPECT_EQ(count_trailing(SDSH_FLAME), before - 1);
}

TEST_F(trails, trails_do_not_fold_back_when_the_flames_grow) {
    // The ship flies towards +z, and the key accelerates it. A segment that folds back on itself would flash.
    play("player Tern 0 0 0 0 0 0 0 4\nticks 40\nkey = 1");
    for (int i = 0; i < 12; ++i) {
        play("frames 1");
        for (const HWT_trail_poly_def& block : hwvp_trail_poly_defs)
            for (int v = 0; v < block.vertex_count; v += 8)
                ASSERT_GT(block.vertices[v].z, block.vertices[v + 4].z - 0.01f) << "frame " << i;
    }
    play("key = 0");
}

TEST_F(trails, a_tick_adds_at_most_799_segments) {
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) scene_add_ship("Tern", 0, {100 * float(i), 0, 0})->speed = 5;
    play("ticks 3");
    EXPECT_EQ(hwvp_count_segments(), 799);
}
