// Plays the first hour as docs/playing.md describes it, with keys and mouse.
#include "scenes/first_hour.h"

#include <gtest/gtest.h>

#include "device/picture/d3d_lib.h"
#include "frame/own_game_folder.h"
#include "scenes/pilot.h"
#include "ships/hw_ship.h"

// Starts a new game on this date and plays its first hour. Returns true if the ship is undamaged at the end,
// the player has earned money and the error log is empty. Call it in a new process, because the game can be
// started only once.
static bool ends_richer_and_undamaged(int64_t date) {
    constexpr int LOADS = 2;  // of ore, which the player sells
    constexpr int FIRST_CASH = 10'000;
    d3d_no_window = true;
    try {
        scene_play_first_hour(date, LOADS);
    } catch (const Pilot_stuck& stuck) {
        std::cerr << "the player failed to " << stuck.why;
        return false;
    }
    const HWSHT_ship& player = hwsh_player();
    for (const std::string& error : scene_list_errors()) std::cerr << error;
    return !player.damage_total && player.cash > FIRST_CASH && scene_list_errors().empty();
}

TEST(first_hour, leaves_the_ship_undamaged_and_the_player_richer) {
    // The date, in seconds since 1970, decides at which station the player begins.
    constexpr int64_t AT_SATURN = 1'000'000'000, AT_TRITON = AT_SATURN + 2;
    for (const int64_t date : {AT_SATURN, AT_TRITON}) {  // each date in a new process and a new folder
        const Own_game_folder folder;
        ASSERT_TRUE(folder.has_data);
        EXPECT_EXIT(_exit(!ends_richer_and_undamaged(date)), testing::ExitedWithCode(0), "")
            << "began at " << date;
    }
}
