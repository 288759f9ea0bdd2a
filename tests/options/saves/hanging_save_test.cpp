// The emergency save may hang, as all may in a damaged program. A suite of its own: it waits in real time.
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
    // In the place where it will write lies a pipe that nobody reads.
    ASSERT_EQ(sv_save_game(SV_EMERGENCY), 0);
    std::filesystem::remove(sv_last_path);
    const auto hang = [] {
        mkfifo(sy_temporary_path(sv_last_path).c_str(), 0600);
        raise(SIGSEGV);
    };

    const auto start = std::chrono::steady_clock::now();
    EXPECT_EXIT(hang(), testing::ExitedWithCode(1), "");
    const std::chrono::duration<double> waited = std::chrono::steady_clock::now() - start;
    EXPECT_GT(waited.count(), 9.5);
    EXPECT_LT(waited.count(), 19) << "that is the limit of the whole handler";
    EXPECT_TRUE(std::filesystem::is_empty(SV_SAVES_FOLDER));
}

}  // namespace
