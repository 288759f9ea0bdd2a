// One life, from the title to its end and a new one, by keys and mouse alone.
#include "scenes/career.h"

#include <gtest/gtest.h>

#include <fstream>

#include "base/clock.h"
#include "frame/init.h"
#include "scenes/game_folder.h"
#include "support/own_folder.h"
#include "world/world.h"

// From start-up to the way out. What went wrong is told on standard error; each chapter's last frame, the
// world's sum and how many times he tried go into the report.
static bool play(std::span<const Career_chapter> sitting, const std::filesystem::path& report) {
    d3d_no_window = true;
    scene_start_career(800, 600);
    bool good = true;
    for (const Career_chapter& chapter : sitting) {
        const int tries = scene_play_chapter(chapter);
        good = tries > 0 && scene_list_errors().empty();
        for (const std::string& entry : scene_list_errors()) std::cerr << entry;
        if (!good) break;
        std::ofstream(report, std::ios::app) << chapter.name << '\t' << main_frame_count << '\t' << std::hex
                                             << rec_det_world_sum() << '\t' << tries << '\n';
    }
    in_shut_down();
    return good;
}

TEST(career, is_played_from_the_title_to_a_new_game) {
    const Own_folder folder;
    std::filesystem::current_path(folder.before);  // where the data lies
    ASSERT_TRUE(scene_enter_game_folder(folder.path));
    const std::filesystem::path report = folder.before / "../career.txt";  // check reads it
    std::filesystem::remove(report);
    ASSERT_EXIT(_exit(!play(scene_first_sitting, report)), testing::ExitedWithCode(0), "");
    EXPECT_TRUE(play(scene_second_sitting, report));
}
