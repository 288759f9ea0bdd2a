// The designers are the screens on which the player designs ships, textures, buildings and so on. Using them
// must not change the world: not even one random number may be different afterwards.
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

// Returns a checksum of all models, whatever their order in the table of models is. The coronas of the sun
// and the stars are left out, because they move.
static uint64_t sum_models() {
    uint64_t sum = 0;
    for (uint16_t row = 0; row < INT_POLY_TABLE_ROWS; ++row) {
        const INT_d3d_poly_def* m = sp_find_model(row);
        if (!m || row == pl_sun_corona || row == pl_star_corona) continue;
        sum += ut_add_to_checksum(m->texture, m->vertices, size_t(m->vertex_count) * sizeof *m->vertices);
    }
    return sum;
}

// Starts the game in a new process, calls `visit`, and jumps to a planet with life. Returns a checksum of the
// world and of all ships, stations, plants and animals that were made after the visit, or 0 if that failed.
static uint64_t checksum_after(void (*visit)()) {
    constexpr int WITH_LIFE = 71'683;  // Hipparcos number of a star; there is life on its body 2
    constexpr uint32_t FRAMES = 500;   // from the start of the game to the jump; the same in all runs
    int ends[2];  // of a pipe, through which the new process sends the checksum: 0 to read, 1 to write
    uint64_t sum = 0;
    if (pipe(ends)) return 0;
    const pid_t child = fork();
    if (child == 0) {
        {
            d3d_no_window = true;
            const Own_game game;
            paint_the_world_small();
            const uint32_t last_frame = main_frame_count + FRAMES;
            visit();
            if (main_frame_count > last_frame) _exit(1);
            scene_run_frames(int(last_frame - main_frame_count));
            // The checksum leaves out the models that exist now: `visit` may have changed some that only the
            // designer screens show.
            const uint64_t present_models = sum_models();
            sl_jump_to_solar_system(gldb_find_hip_id(WITH_LIFE), SL_VISIT, 0);
            scene_run_frames(100);
            sum = rec_det_world_sum();
            if (!scene_enter_ground(WITH_LIFE, 2)) _exit(1);
            scene_run_frames(150);  // until all plants and animals are made
            sum += sum_models() - present_models;
        }
        _exit(write(ends[1], &sum, sizeof sum) < 0);
    }
    close(ends[1]);
    if (read(ends[0], &sum, sizeof sum) != sizeof sum) sum = 0;
    close(ends[0]);
    waitpid(child, nullptr, 0);
    return sum;
}

// Runs the game twice: once the player presses all buttons of all designers, except those that save files,
// and once no button at all. Both runs must lead to the same world.
TEST(designers_and_world, no_button_of_a_designer_changes_the_world) {
    const uint64_t without_buttons = checksum_after([] { ds_enter(SC_TEXTURE_DESIGNER); });
    ASSERT_NE(without_buttons, 0u);
    const uint64_t with_buttons = checksum_after([] {
        // Choose another type of ship and another skin in the ship designer. The ships that fly in the game
        // must not change.
        sdshwn_ship_type = sdshwn_texture_map = 4;
        for (const DST_designer& designer : ds_designers()) {
            ds_enter(designer.mode);
            press_buttons(designer, [](std::string_view caption) { return !caption.starts_with("SAVE"); });
        }
    });
    EXPECT_EQ(with_buttons, without_buttons);
}
