// Plays a player's whole career with keys and mouse alone, from the title screen on. In the middle the player
// saves, quits, and goes on in a second sitting.
#include "scenes/career.h"

#include <gtest/gtest.h>

#include <fstream>

#include "base/clock.h"
#include "frame/init.h"
#include "frame/own_game_folder.h"
#include "world/world.h"

// Starts the game, plays these chapters of the player's career, and shuts the game down. Writes a line for
// each chapter into the report: its name, the number of the last frame, the world's checksum, and how often
// the chapter was tried. Returns false if a chapter failed; the reason is on standard error.
static bool play(std::span<const Career_chapter> chapters, const std::filesystem::path& report) {
    d3d_no_window = true;
    scene_start_career(800, 600);
    bool good = true;
    for (const Career_chapter& chapter : chapters) {
        const int tries = scene_play_chapter(chapter);
        good = tries > 0 && scene_list_errors().empty();
        for (const std::string& error : scene_list_errors()) std::cerr << error;
        if (!good) break;
        std::ofstream(report, std::ios::app) << chapter.name << '\t' << main_frame_count << '\t' << std::hex
                                             << rec_det_world_sum() << '\t' << tries << '\n';
    }
    in_shut_down();
    return good;
}

// The career is played in two sittings: in between, the player saves and quits.
TEST(career, can_be_played_from_the_title_to_a_new_game) {
    const Own_game_folder folder;
    ASSERT_TRUE(folder.has_data);
    // .ci/run compares the reports of two builds.
    const std::filesystem::path report = folder.before / "../career.txt";
    std::filesystem::remove(report);
    // The game can be started only once in a process, so the first part of the career runs in a new process.
    ASSERT_EXIT(_exit(!play(scene_first_sitting, report)), testing::ExitedWithCode(0), "");
    EXPECT_TRUE(play(scene_second_sitting, report));
}
