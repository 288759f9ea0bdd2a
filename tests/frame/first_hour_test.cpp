// The first hour of docs/playing.md, word for word, by keys and mouse.
#include "scenes/first_hour.h"

#include <gtest/gtest.h>

#include "device/picture/d3d_lib.h"
#include "scenes/game_folder.h"
#include "scenes/pilot.h"
#include "ships/hw_ship.h"
#include "support/own_folder.h"

// Each in a process of its own, as a game starts once.
static bool play(int64_t date) {
    d3d_no_window = true;
    try {
        scene_play_first_hour(date, 2);
    } catch (const Pilot_stuck& stuck) {
        std::cerr << "he failed to " << stuck.why;
        return false;
    }
    const HWSHT_ship& player = hwsh_player();
    for (const std::string& entry : scene_list_errors()) std::cerr << entry;
    return !player.damage_total && player.cash > 10'000 && scene_list_errors().empty();
}

TEST(first_hour, ends_unhurt_and_richer_wherever_it_begins) {
    constexpr int64_t AT_SATURN = 1'000'000'000, AT_TRITON = AT_SATURN + 2;
    for (const int64_t date : {AT_SATURN, AT_TRITON}) {
        const Own_folder folder;
        std::filesystem::current_path(folder.before);  // where the data lies
        ASSERT_TRUE(scene_enter_game_folder(folder.path));
        EXPECT_EXIT(_exit(!play(date)), testing::ExitedWithCode(0), "") << "began at " << date;
    }
}
