// Plays with random keys and clicks, as a monkey would. Each run needs a process of its own, because the game
// can be started only once.
#include "scenes/monkey.h"

#include <gtest/gtest.h>

#include "frame/init.h"
#include "frame/main_loop.h"
#include "frame/recording.h"
#include "scenes/game_folder.h"
#include "ships/hw_ship.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "world/world.h"

constexpr uint32_t SEED = 1;
constexpr int FRAMES = 3'000;

// Plays in this game folder and writes the world's checksum into user/world.txt there. Returns false if there
// were errors in the log.
static bool run_monkey(const std::filesystem::path& folder) {
    if (!scene_enter_game_folder(folder)) return false;
    const Monkey_report report = scene_run_monkey(SEED, FRAMES);
    for (const std::string& error : report.errors) std::cerr << error;
    std::ofstream("user/world.txt") << report.world;
    return report.errors.empty();
}

// Plays two runs with the same seed, each in a game folder and a process of its own: both must press the same
// keys. Then plays the recording of the first run, which must lead to the same world as the run itself.
TEST(monkey, causes_no_errors_and_its_run_can_be_repeated_by_seed_and_by_recording) {
    const Own_folder folder;
    // Own_folder has changed the working directory. Go back to the folder with the game's data files, because
    // each run creates a folder with links to them.
    std::filesystem::current_path(folder.before);
    d3d_no_window = true;
    for (const char* name : {"first", "second"})
        ASSERT_EXIT(_exit(!run_monkey(folder.path / name)), testing::ExitedWithCode(0), "");
    const std::filesystem::path first = folder.path / "first/user";
    EXPECT_TRUE(read_text(first / "run.txt") == read_text(folder.path / "second/user/run.txt"));

    // Plays the recording, in this process.
    RECT_run run;
    ASSERT_EQ(rec_load_run((first / "run.txt").c_str(), run), 0);
    ASSERT_EQ(run.frames.size(), size_t(FRAMES));
    ASSERT_TRUE(scene_enter_game_folder(folder.path / "played"));
    in_start(&run.mode);
    hwsh_player().cash = run.newcomer_cash;  // the recorded player began with a random amount of money
    di_play_input(&run.frames);
    while (di_next_input()) main_step();
    EXPECT_EQ(std::to_string(rec_det_world_sum()), read_text(first / "world.txt"));
    di_play_input(nullptr);
    in_shut_down();
}
