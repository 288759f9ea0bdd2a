// The world is the same with and without visits to the designers.
#include <sys/wait.h>
#include <unistd.h>

#include "base/clock.h"
#include "base/utility.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "planets/planet_sphere.h"
#include "player/screen_mode.h"
#include "scenes/ground.h"
#include "shipgen/ship_design.h"
#include "support/designers.h"
#include "world/world.h"

// Of all models, in whichever rows they lie.
static uint64_t sum_models() {
    uint64_t sum = 0;
    for (uint16_t row = 0; row < INT_POLY_TABLE_ROWS; ++row) {
        const INT_d3d_poly_def* m = sp_find_model(row);
        if (!m || row == pl_sun_corona || row == pl_star_corona) continue;
        sum += ut_add_to_checksum(m->texture, m->vertices, size_t(m->vertex_count) * sizeof *m->vertices);
    }
    return sum;
}

// The world's sum after a jump, and that of the ships, stations, trees and animals made since the visit.
// In a program of its own, so that each run starts from nothing. 0 when it fails.
static uint64_t sum_after(void (*visit)()) {
    constexpr int WITH_LIFE = 71'683;  // on its body 2
    int ends[2];
    uint64_t sum = 0;
    if (pipe(ends)) return 0;
    const pid_t child = fork();
    if (child == 0) {
        {
            d3d_no_window = true;
            const Own_game game;
            paint_the_world_small();
            const uint32_t last_frame = main_frame_count + 500;
            visit();
            if (main_frame_count > last_frame) _exit(1);
            scene_run_frames(int(last_frame - main_frame_count));
            const uint64_t models = sum_models();
            sl_jump_to_solar_system(gldb_find_hip_id(WITH_LIFE), SL_VISIT, 0);
            scene_run_frames(100);
            sum = rec_det_world_sum();
            if (!scene_enter_ground(WITH_LIFE, 2)) _exit(1);
            scene_run_frames(150);  // until all that lives there is made
            sum += sum_models() - models;
        }
        _exit(write(ends[1], &sum, sizeof sum) < 0);
    }
    close(ends[1]);
    if (read(ends[0], &sum, sizeof sum) != sizeof sum) sum = 0;
    close(ends[0]);
    waitpid(child, nullptr, 0);
    return sum;
}

TEST(designers_and_world, all_their_buttons_leave_its_sum_alone) {
    const uint64_t idle = sum_after([] { ds_enter(SC_TEXTURE_DESIGNER); });
    ASSERT_NE(idle, 0u);
    const uint64_t busy = sum_after([] {
        sdshwn_ship_type = sdshwn_texture_map = 4;
        for (const DST_designer& designer : ds_designers()) {
            ds_enter(designer.mode);
            press_buttons(designer, [](std::string_view caption) { return !caption.starts_with("SAVE"); });
        }
    });
    EXPECT_EQ(busy, idle);
}
