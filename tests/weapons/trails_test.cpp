// The trails of vapour behind ships. Every three ticks a trail gets a new segment. A trail keeps its last 12
// segments.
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

// The main engines push the ship ahead, the retro engines backwards. A component of type SDSH_FLAME is the
// flame of a main engine.
TEST_F(trails, only_the_engines_that_push_the_ship_leave_trails) {
    for (const int speed : {10, 0, -3}) {
        play("clear\nplayer Tern unarmed speed " + std::to_string(speed) + "\nticks 50");
        EXPECT_EQ(count_trailing(SDSH_FLAME) > 0, speed > 0);
        EXPECT_EQ(count_trailing(SDSH_RETRO_FLAME) > 0, speed < 0);
        const int trail_count = count_trailing(SDSH_FLAME) + count_trailing(SDSH_BOOSTER_FLAME) +
                                count_trailing(SDSH_RETRO_FLAME);
        EXPECT_EQ(hwvp_count_segments(), 12 * trail_count) << "each trail has 12 segments";
    }
}

// The back of a new segment must meet the front of the segment before it. A segment has 8 vertices: 0 to 3 at
// the front, 4 to 7 at the back.
TEST_F(trails, segments_of_a_trail_join_without_a_gap_until_the_engine_breaks) {
    play("player Tern unarmed turned 30 speed 10\nticks 20");
    // Each model holds one segment of every trail, and begins with the trail of the same engine. Follows this
    // trail from its oldest segment to the newest.
    for (int model = 1; model < hwvp_current_buffer; ++model) {
        const D3DT_vertex* older = hwvp_trail_poly_defs[model].vertices;
        const D3DT_vertex* newer = hwvp_trail_poly_defs[model + 1].vertices;
        for (int i = 0; i < 4; ++i) {
            const D3DT_vertex &front = older[i], &back = older[4 + i], &newer_back = newer[4 + i];
            EXPECT_EQ(mt_det_distance(hw_det_place(front), hw_det_place(newer_back)), 0);
            EXPECT_NE(front.v, back.v) << "the texture runs along the trail";
        }
    }
    const int before = count_trailing(SDSH_FLAME);
    play("break component 0 of player\nticks 1");  // an engine
    EXPECT_EQ(count_trailing(SDSH_FLAME), before - 1);
}

// The newest segment of a trail grows with the engine's flame, and can then cover the whole previous segment.
// Even then, the front of each segment must stay ahead of its back.
TEST_F(trails, trails_do_not_fold_back_when_the_flames_grow) {
    constexpr int VERTICES = 8, BACK = 4;  // a segment has 8 vertices; from number 4 on they are at its back
    // The ship flies towards +z. The key "=" accelerates it, so that the flames grow.
    play("player Tern unarmed speed 4\nticks 40\nkey = 1");
    for (int i = 0; i < 12; ++i) {
        play("frames 1");
        for (const HWT_trail_poly_def& block : hwvp_trail_poly_defs)
            for (int segment = 0; segment < block.vertex_count; segment += VERTICES)
                ASSERT_GT(block.vertices[segment].z, block.vertices[segment + BACK].z - 0.01f)
                    << "frame " << i;
    }
    play("key = 0");
}

TEST_F(trails, a_tick_adds_at_most_799_segments) {
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) scene_add_ship("Tern", 0, {100 * float(i), 0, 0})->speed = 5;
    play("ticks 3");
    EXPECT_EQ(hwvp_count_segments(), 799);
}
