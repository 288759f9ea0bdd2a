// Trails in the picture.
#include "render/render_weapons.h"

#include "player/screen_camera.h"
#include "support/stage.h"

struct render_weapons : Stage {
    static uint32_t count_trail_triangles() {
        const uint32_t before = d3d_counts.triangles;
        rnsh_render_vapour_trails(FRCL_EITHER_SIDE);
        return d3d_counts.triangles - before;
    }
};

TEST_F(render_weapons, the_rear_view_leaves_out_the_trails_of_the_player_alone) {
    const SCT_keep_camera keep;
    const auto count_in_view = [](bool rear) {
        sc_view_mode = SC_VIEW_REMOTE;
        scwn_rear_view = rear;
        return count_trail_triangles();
    };
    play("player Tern 3 0 0 0 0 0 0 9\nticks 50");
    const uint32_t own = count_in_view(false);
    EXPECT_GT(own, 0u);
    EXPECT_EQ(count_in_view(true), 0u);
    play("ship Shrike 3 0 0 -500 0 0 0 9\nrack 1 11 1\nticks 50");
    const uint32_t all = count_in_view(false);
    EXPECT_GT(all, own);
    EXPECT_EQ(count_in_view(true), all - own);
    scwn_rear_view = 0;
}
