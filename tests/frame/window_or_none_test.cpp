// Whether the game draws a picture or not, equal input must always lead to the same world. Each run needs
// a process of its own, because the game can be started only once.
#include <gtest/gtest.h>

#include <fstream>

#include "base/clock.h"
#include "device/picture/d3d_lib.h"
#include "frame/main_loop.h"
#include "player/screen_mode.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "scenes/pilot.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "world/world.h"

// Flies, visits the galactic map and flies on. Writes the world's checksum after each frame into
// user/sums.txt, to compare the ship's course with and without pictures. On the map, the player moves the
// mouse pointer into a corner: back in flight, this turns the ship. If `draws` is false, the game draws
// nothing. Returns false if the map didn't open or close.
static bool visit_the_map(const std::filesystem::path& folder, bool draws) {
    constexpr int EARTH = 3;
    if (!scene_enter_game_folder(folder)) return false;
    d3d_no_window = !draws;
    scene_start_game(640, 480);
    scene_fly_beside(EARTH);
    std::ofstream sums("user/sums.txt");
    pilot_frame = [&sums] {  // `sums` lives long enough: the process ends after this function, visit_the_map
        main_step();
        sums << main_frame_count << '\t' << rec_det_world_sum() << '\n';
    };
    pilot_press(SDL_SCANCODE_F2);
    if (sc_screen_mode != SC_GALACTIC_MAP) return false;
    pilot_point_at(600, 400);
    pilot_press(SDL_SCANCODE_F2);
    pilot_wait(10);
    return sc_screen_mode == SC_FLIGHT;
}

TEST(window_or_none, the_ship_flies_the_same_course_after_the_map) {
    const Own_folder folder;
    // Go back to the folder with the game's data files, because visit_the_map creates links to them.
    std::filesystem::current_path(folder.before);
    const std::filesystem::path drawn = folder.path / "drawn", undrawn = folder.path / "undrawn";
    ASSERT_EXIT(_exit(!visit_the_map(drawn, true)), testing::ExitedWithCode(0), "");
    ASSERT_EXIT(_exit(!visit_the_map(undrawn, false)), testing::ExitedWithCode(0), "");
    EXPECT_EQ(read_text(drawn / "user/sums.txt"), read_text(undrawn / "user/sums.txt"));
}
