// Plays a recorded run of 5,000 ticks and records it again. It must always lead to the same world.
#include "frame/recording.h"

#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <fstream>

#include "base/options.h"
#include "frame/init.h"
#include "frame/init_game.h"
#include "frame/main_loop.h"
#include "galaxy/star_system.h"
#include "ships/hw_ship.h"
#include "world/world.h"

// In this run the player buys fuel, launches, flies by hand, turns the view, pauses the game, lets the
// autopilot fly to another planet, and jumps to the nearest star on the map. "key S 1" presses the key S, and
// "key S 0" releases it; "button 0" is the left mouse button, and "frames" lets time pass. frame/recording.h
// explains all lines.
static const char* const RUN = R"(
screen 800 600
key S 1             # the stock exchange
frames 1
key S 0
mouse 429 125       # ten tons of Deuterium
frames 2
button 0 1
frames 1
button 0 0
frames 1
mouse 400 300
frames 5
key U 1             # launches the ship
frames 1
key U 0
frames 349
mouse 460 250       # to the right and up
key - 1             # slower
frames 200
key - 0
mouse 400 300
wheel 360           # turns the view
frames 40
key Q 1
frames 25
key Q 0
key Left Ctrl 1     # the mouse no longer steers the ship
mouse 700 100
frames 10
mouse 400 300
frames 1
key Left Ctrl 0
key Space 1         # pauses the game
frames 1
key Space 0
frames 10
key Space 1         # goes on
frames 1
key Space 0
key P 1             # the next body
frames 1
key P 0
frames 1
key P 1
frames 1
key P 0
frames 1
key A 1             # the autopilot
frames 1
key A 0
frames 1500
key F2 1            # the galactic map
frames 1
key F2 0
frames 2
mouse 367 314       # a star
frames 2
button 0 1
frames 1
button 0 0
frames 2
key W 1             # the jump
frames 1
key W 0
frames 2849
)";

// The world's checksum after the run. It must be the same in each build, and changes only with the rules of
// the world: if you have changed a rule on purpose, copy the value that the test prints.
static constexpr uint64_t WORLD = 0xf3ad'f36d'496b'0397;

struct recording : testing::Test {
    static inline std::filesystem::path folder;
    static inline RECT_run run;

    // Returns the path of a file in the test's folder. Writes `text` into the file, unless `text` is empty.
    static std::string file(const char* name, const std::string& text = "") {
        const std::string path = folder / name;
        if (!text.empty()) std::ofstream(path) << text;
        return path;
    }
    static void SetUpTestSuite() {
        std::string name = std::filesystem::temp_directory_path() / "corvane_XXXXXX";
        folder = mkdtemp(name.data());
    }
    static void TearDownTestSuite() { std::filesystem::remove_all(folder); }
};

TEST_F(recording, refuses_lines_that_make_no_sense) {
    for (const char* line : {"key Nowhere 1", "mouse 5", "button 7 1", "frames", "jump 3", "screen 0 0",
                             "frames -1", "mouse -1 5", "stick 2000 0 0 0 -1", "settings input 4 0",
                             "settings keys7 1 2 3 4 5 256", "settings sky 1"}) {
        testing::internal::CaptureStderr();
        EXPECT_EQ(rec_load_run(file("bad", std::string("frames 1\n") + line).c_str(), run), 1) << line;
        EXPECT_NE(testing::internal::GetCapturedStderr().find("line 2"), std::string::npos) << line;
    }
}

// Plays the recorded input RUN, and records it again at the same time. At the end the world must have the
// checksum WORLD, and the new recording must hold the same input.
TEST_F(recording, plays_to_the_same_world_and_is_written_as_it_was_read) {
    ASSERT_EQ(rec_load_run(file("run", RUN).c_str(), run), 0);
    d3d_no_window = true;
    in_skip_title = true;  // the run begins in the dock
    in_start(&run.mode);
    op_input_options = {};  // the folder may have settings of other tests
    kb_load_default_key_maps();
    // Pirates and aliens mustn't attack, because the recorded input doesn't defend the ship.
    op_user_options.passive_pirates = op_user_options.passive_aliens = 1;
    const uint32_t start = hwshmv_ship_tick;
    rec_start(file("again").c_str());
    di_play_input(&run.frames);
    while (di_next_input()) main_step();
    di_play_input(nullptr);
    rec_stop();
    EXPECT_EQ(hwshmv_ship_tick - start, 5'000u);
    EXPECT_EQ(sl_cur_hip_id, 71683) << "Alpha Centauri";
    EXPECT_EQ(rec_det_world_sum(), WORLD) << "now 0x" << std::hex << rec_det_world_sum();

    RECT_run again;
    op_input_options.mouse_sensitivity = 99;  // the recording must bring back the setting with which it began
    ASSERT_EQ(rec_load_run(file("again").c_str(), again), 0);
    ASSERT_EQ(again.frames.size(), run.frames.size());
    for (size_t i = 0; i < run.frames.size(); ++i)
        ASSERT_EQ(memcmp(&again.frames[i], &run.frames[i], sizeof run.frames[i]), 0) << "frame " << i;
    rec_use_settings();
    EXPECT_EQ(op_input_options.mouse_sensitivity, OPT_input_options().mouse_sensitivity);
    in_shut_down();
}
