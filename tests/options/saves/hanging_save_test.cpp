// When the game crashes, it tries to save. In a damaged program this can hang, so there is a time limit. The
// test really waits for that limit. It has a file of its own so that other tests can run meanwhile.
#include <sys/stat.h>

#include <chrono>
#include <csignal>

#include "base/system.h"
#include "support/saves.h"

namespace {

using hanging_save = Saves;

TEST_F(hanging_save, the_program_ends_after_ten_seconds_and_leaves_no_file) {
#ifdef CORVANE_SANITIZE
    GTEST_SKIP() << "builds with sanitizers have no crash handler";
#endif
    // Finds out the name of the next saved game: files are named after the date in the game, which stands
    // still here.
    ASSERT_EQ(sv_save_game(SV_EMERGENCY), 0);
    std::filesystem::remove(sv_last_path);
    // Crashes the game, which then tries to save. Saving hangs, because a pipe that nobody reads stands in
    // place of the file.
    const auto hang = [] {
        mkfifo(sy_temporary_path(sv_last_path).c_str(), 0600);
        raise(SIGSEGV);
    };

    const auto start = std::chrono::steady_clock::now();
    EXPECT_EXIT(hang(), testing::ExitedWithCode(1), "");
    const std::chrono::duration<double> waited = std::chrono::steady_clock::now() - start;
    EXPECT_GT(waited.count(), 9.5);
    EXPECT_LT(waited.count(), 19)
        << "the second time limit, 20 seconds for the whole crash handler, must not be needed";
    EXPECT_TRUE(std::filesystem::is_empty(SV_SAVES_FOLDER));
}

}  // namespace
