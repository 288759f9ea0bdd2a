// Tests which vapour trails of ships are drawn.
#include "render/render_weapons.h"

#include "base/options.h"
#include "player/screen_camera.h"
#include "player/steering.h"
#include "support/stage.h"

struct render_weapons : Stage {
    // Draws all trails and returns the number of triangles.
    static uint32_t count_trail_triangles() {
        const uint32_t before = d3d_counts.triangles;
        rnsh_render_vapour_trails(FRCL_EITHER_SIDE);
        return d3d_counts.triangles - before;
    }
};

// When the player looks aside or back from the cockpit, the trails of their own ship would look wrong. The
// trails of other ships are always drawn.
TEST_F(render_weapons, the_players_own_trails_are_hidden_when_looking_aside_or_back) {
    const SCT_keep_camera keep;
    const struct {
        const char* name;
        uint8_t view_mode;
        bool rear_view, arcade;
        int32_t pitch, yaw;  // where the player looks, thousandths of a degree
        bool own;            // are the trails of the player's ship drawn?
    } views[] = {
        {"ahead", SC_VIEW_COCKPIT, false, false, 0, 0, true},
        {"to the right", SC_VIEW_COCKPIT, false, false, 0, 60'000, false},
        {"a little to the left", SC_VIEW_COCKPIT, false, false, 0, -1'000, false},
        {"down", SC_VIEW_COCKPIT, false, false, 80'000, 0, false},
        {"Rear View", SC_VIEW_REMOTE, true, false, 0, 0, false},
        {"Observation Camera", SC_VIEW_REMOTE, false, false, 0, 60'000, true},
        {"to the right in arcade mode", SC_VIEW_COCKPIT, false, true, 0, 60'000, true},
    };
    // Flies the player's ship for 50 ticks, so that it has a full trail.
    play("player Tern turned 30 speed 9\nticks 50");
    const uint32_t own = count_trail_triangles();
    EXPECT_GT(own, 0u);
    // Adds another ship and lets it fly, too, so that there are the trails of two ships.
    play("ship Shrike at 0 0 -500 speed 9\nticks 50");
    const uint32_t all = count_trail_triangles();
    EXPECT_GT(all, own);
    for (const auto& view : views) {
        sc_set_view_mode(view.view_mode);
        scwn_rear_view = view.rear_view;
        op_user_options.arcade_mode = view.arcade;
        ct_look_pitch = view.pitch;
        ct_look_yaw = view.yaw;
        sc_set_player_camera();
        EXPECT_EQ(count_trail_triangles(), view.own ? all : all - own) << view.name;
    }
    scwn_rear_view = op_user_options.arcade_mode = ct_look_pitch = ct_look_yaw = 0;
}
