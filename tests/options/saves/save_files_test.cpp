// The files of saved games: their names, what protects them from being lost, and the windows LOAD GAME and
// RECYCLE BIN.
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <set>

#include "base/clock.h"
#include "base/utility.h"
#include "career/contracts/employment.h"
#include "dock/dock.h"
#include "frame/main_loop.h"
#include "options/options_win.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/hand.h"
#include "scenes/options.h"
#include "screens/title.h"
#include "ships/hw_ship_damage.h"
#include "support/saves.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

struct save_files : Saves {
    Hand hand{main_step};

    // Clicks a control of the window's first pane.
    void click(WNT_win* win, int component) {
        int x, y;
        wn_raise_windows(*win);
        ASSERT_TRUE(scene_reach_control(*win, 0, component, x, y));
        op_input_options.double_click_time = 0;  // clicks that follow each other quickly all count
        hand.click(x, y);
    }
    static std::vector<std::string> rows(const WNT_win* win) {  // returns the listed files
        const WNT_component& list = win->panes[0].components[OP_SAVES_LIST];
        std::vector<std::string> texts;
        for (int i = 0; i < list.row_count; ++i) texts.emplace_back(list.rows[i].text, 26);
        return texts;
    }
    // Closes the error window and returns its text, or "" if it wasn't open.
    static std::string take_error() {
        return std::exchange(op_error_win->hidden, 1) ? "" : op_error_win->error_text;
    }
};

// A saved game is named after its date and time. The player saves two games at 23:59:58. The first one gets
// this time as its name. The name 23:59:59 belongs to a file in the recycle bin, so the other game is named
// 00:00:00.
TEST_F(save_files, a_saved_game_is_named_by_local_time_and_never_replaces_another) {
    setenv("TZ", "TEST-2", 1);  // a time zone two hours ahead of UTC
    tzset();
    main_date = 1'798'754'398;  // two seconds before the year ends in that zone
    write_text("user/recycle/game_23_59_59T31_12_26.sav", "");
    for (int i = 0; i < 2; ++i) ASSERT_EQ(sv_save_game(SV_BY_PLAYER), 0);
    EXPECT_THAT(list(), ElementsAre("game_00_00_00T01_01_27.sav", "game_23_59_58T31_12_26.sav"));
    EXPECT_EQ(sy_file_size(sv_last_path), 17'012'260);
}

// Four processes save at the same time, as if the player had started four games. Each has another amount of
// money.
TEST_F(save_files, games_that_are_saved_in_the_same_second_get_a_file_each) {
    std::vector<pid_t> games;
    for (const int cash : {1, 2, 3, 4}) {
        player.cash = cash;
        games.push_back(fork());
        if (!games.back()) _exit(sv_save_game(SV_EMERGENCY));
    }
    for (const pid_t game : games) {
        int status = 0;
        waitpid(game, &status, 0);
        EXPECT_EQ(status, 0);
    }
    std::set<int> loaded;
    for (const std::string& name : list()) {
        EXPECT_EQ(load("user/saves/" + name), "");
        loaded.insert(int(player.cash));
    }
    EXPECT_THAT(loaded, ElementsAre(1, 2, 3, 4));
}

TEST_F(save_files, a_full_disk_is_reported_and_leaves_no_file) {
    rlimit usual, small;  // a limit on the size of files, in bytes, simulates the full disk
    getrlimit(RLIMIT_FSIZE, &usual);
    small = {5'000'000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    hand.key(SDL_SCANCODE_F12);  // saves the game
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_THAT(list(), IsEmpty());
    EXPECT_THAT(scene_list_error(*dc_error_win), HasSubstr("FAILED TO SAVE GAME"));
    EXPECT_THAT(last_logged_error(), HasSubstr("pos 5000000"));
}

// Puts a file where the folder for saved games should be. F12 saves the game.
TEST_F(save_files, a_file_that_cannot_be_created_is_reported_with_the_reason) {
    std::filesystem::remove(SV_SAVES_FOLDER);
    write_text(SV_SAVES_FOLDER, "");
    hand.key(SDL_SCANCODE_F12);
    EXPECT_THAT(scene_list_error(*dc_error_win), HasSubstr("FAILED TO SAVE GAME"));
    EXPECT_THAT(last_logged_error(), HasSubstr("Not a directory"));
    EXPECT_EQ(ut_save_file("user/saves/settings.sav", "", 1), 1);
    EXPECT_THAT(last_logged_error(), HasSubstr("settings.sav : Error  - Not a directory"));
    std::filesystem::remove(SV_SAVES_FOLDER);
}

TEST_F(save_files, a_lost_game_is_not_saved) {
    hwshdm_destroy_all_components(player, nullptr);
    hand.key(SDL_SCANCODE_F12);  // would save the game
    EXPECT_THAT(list(), IsEmpty());
    EXPECT_THAT(scene_list_error(*scwn_error_win), HasSubstr("FAILED TO SAVE GAME"));
}

// The game crashes five times, and tries to save each time. The first four crashes must leave no file: on the
// title screen, in the middle of a jump, without the ship designs (then saving crashes, too), and after the
// player's ship was destroyed.
TEST_F(save_files, a_crash_saves_the_game_unless_the_world_is_incomplete) {
#ifdef CORVANE_SANITIZE
    GTEST_SKIP() << "builds with sanitizers have no crash handler";
#endif
    const auto crash = [](void (*prepare)()) {  // crashes in a new process after calling `prepare`
        EXPECT_EXIT((prepare(), raise(SIGSEGV)), testing::ExitedWithCode(1), "");
    };
    crash(scin_init_title);
    crash([] { new SLT_rebuilding; });  // as in a jump: the world is incomplete while this object exists
    crash([] { hwsh_ship_database = nullptr; });  // without ship designs, the attempt to save crashes, too
    crash([] { hwsh_player().mode = HWSH_DESTROYED; });
    EXPECT_THAT(list(), IsEmpty());
    crash([] { hwsh_player().cash = 99; });
    ASSERT_THAT(list(), ElementsAre(testing::StartsWith("CRASH")));
    EXPECT_EQ(load("user/saves/" + list()[0]), "");
    EXPECT_EQ(player.cash, 99);
}

// F12 saves. DELETE moves a saved game into the recycle bin, RESTORE moves it back, PURGE empties the bin.
TEST_F(save_files, the_player_saves_deletes_restores_loads_jumps_and_purges) {
    player.cash = 1'234;
    hand.key(SDL_SCANCODE_F12);
    in_restart_game();
    scin_init_title();
    hand.key(SDL_SCANCODE_F12);
    ASSERT_THAT(list(), SizeIs(1)) << "on the title screen there is no game to save";
    const std::string name = list()[0];

    hand.key(SDL_SCANCODE_ESCAPE);  // opens the menu
    click(op_main_win, OP_MENU_LOAD_GAME);
    click(op_load_win, OP_SAVES_DELETE);
    EXPECT_THAT(rows(op_load_win), IsEmpty());
    click(op_load_win, OP_SAVES_LOAD);  // without effect, as the list is empty
    click(op_main_win, OP_MENU_RECYCLE_BIN);
    click(op_recycle_win, OP_BIN_RESTORE);
    EXPECT_THAT(list(SV_RECYCLE_FOLDER), IsEmpty());
    EXPECT_EQ(sc_screen_mode, SC_TITLE);

    click(op_load_win, OP_SAVES_LOAD);
    // Star, screen mode, mode of the ship, its design, and cash.
    EXPECT_THAT(scene_list_state(), testing::StartsWith("0\t8\t36\tTern\t1234\t"));
    EXPECT_TRUE(op_options_active);
    click(op_load_win, OP_SAVES_JUMP);
    EXPECT_EQ(player.mode, HWSH_JUMPING_IN);

    // The bin has a file of the same name already, so DELETE must leave the saved game where it is.
    write_text("user/recycle/" + name, "older");
    write_text("user/recycle/other.sav", "");
    click(op_load_win, OP_SAVES_DELETE);
    EXPECT_THAT(list(), SizeIs(1));
    EXPECT_EQ(read_text("user/recycle/" + name), "older") << "moving a file must not replace another one";
    click(op_recycle_win, OP_BIN_PURGE);
    EXPECT_THAT(list(SV_RECYCLE_FOLDER), IsEmpty());
    EXPECT_THAT(list(), SizeIs(1));
}

TEST_F(save_files, after_a_file_is_moved_the_next_one_is_selected) {
    // There is a saved game for each of the first 30 days of January. The functions below name a game by its
    // day. The windows LOAD GAME and RECYCLE BIN list the newest game first, and don't have room for all
    // games.
    const auto day = [](const std::string& name) { return std::stoi(name.substr(14, 2)); };
    const auto name = [](int n) {
        return "game_12_00_00T" + std::string(n < 10 ? "0" : "") + std::to_string(n) + "_01_26.sav";
    };
    const auto select = [&](WNT_win* win, int n) {
        const std::vector<std::string> shown = rows(win);
        const auto row = std::ranges::find(shown, n, day) - shown.begin();
        ASSERT_TRUE(scene_set_control(*win, 0, OP_SAVES_LIST, double(row)));
    };
    const auto selected = [&](WNT_win* win) {
        const WNT_component& list = win->panes[0].components[OP_SAVES_LIST];
        return list.row_count ? day(list.rows[list.selected].text) : 0;
    };
    for (int n = 1; n <= 30; ++n) write_text("user/saves/" + name(n), "");
    scene_open_options("recycle");
    scene_open_options("load");

    const struct {
        WNT_win* win;
        int chosen;          // the game that the player selects: game 1 was saved on 1 January, and so on
        int button, clicks;  // the button that the player then clicks, and how often
        // Games that must be selected after the clicks, in LOAD GAME and RECYCLE BIN. 0: the list is empty
        int then_load, then_bin;
    } steps[] = {
        {op_load_win, 4, OP_SAVES_DELETE, 2, 2, 4},      // deletes games 4 and 3
        {op_load_win, 2, OP_SAVES_DELETE, 2, 5, 4},      // deletes games 2 and 1, the last in the list
        {op_load_win, 30, OP_SAVES_DELETE, 1, 29, 4},    // deletes game 30, the first in the list
        {op_recycle_win, 3, OP_BIN_RESTORE, 1, 29, 2},   // restores game 3, in the middle of the bin
        {op_recycle_win, 1, OP_BIN_RESTORE, 2, 29, 4},   // restores games 1 and 2, at the end of the bin
        {op_recycle_win, 30, OP_BIN_RESTORE, 2, 29, 0},  // restores games 30 and 4, so the bin is empty
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(std::to_string(step.chosen) + " in " + step.win->name);
        select(step.win, step.chosen);
        for (int i = 0; i < step.clicks; ++i) click(step.win, step.button);
        EXPECT_EQ(selected(op_load_win), step.then_load);
        EXPECT_EQ(selected(op_recycle_win), step.then_bin);
    }
    EXPECT_THAT(list(), SizeIs(30));

    // The player selects the game of day 20. Then a newer game is saved, which moves all others one row down
    // in the list. Still, after DELETE the game below day 20 must be selected: day 19.
    const char* newest = "user/saves/game_12_00_00T31_01_26.sav";
    select(op_load_win, 20);
    write_text(newest, "");
    click(op_load_win, OP_SAVES_DELETE);
    EXPECT_EQ(selected(op_load_win), 19);
    click(op_recycle_win, OP_BIN_RESTORE);
    std::filesystem::remove(newest);

    // When the player deletes the oldest games one by one, the list stays scrolled to its end, where the
    // selection is.
    select(op_load_win, 1);
    const WNT_component& shown = op_load_win->panes[0].components[OP_SAVES_LIST];
    wn_show_list_selection(op_load_win->panes[0].components[OP_SAVES_LIST]);
    for (int i = 0; i < 4; ++i) {
        click(op_load_win, OP_SAVES_DELETE);
        EXPECT_EQ(shown.scroll, shown.row_count - shown.rows_shown);
    }
    click(op_recycle_win, OP_BIN_PURGE);
    const std::vector<std::string> left = list();
    EXPECT_THAT(left, SizeIs(26));
    EXPECT_EQ(day(left.front()), 5);
}

// "game_23_00_00T01_12_25" was saved at 23:00:00 on 1 December 2025. The names of emergency saves begin with
// "CRASH". The list has room for 200 files, but there are 255: 250 old games, four newer ones, and a file
// whose name has no date.
TEST_F(save_files, the_list_begins_with_undated_files_and_always_has_the_newest) {
    const std::string old_game = "user/saves/game_00_00_00T01_01_20";  // saved on 1 January 2020
    for (int i = 0; i < 250; ++i) write_text(old_game + std::to_string(i) + ".sav", "");
    const std::string long_name(200, 'z');
    for (const std::string name : {"game_23_00_00T01_12_25", "game_01_00_00T01_01_26",
                                   "game_00_00_00T30_11_25", "CRASH02_00_00T01_01_26", long_name.c_str()})
        write_text("user/saves/" + name + ".sav", "junk");
    std::vector<std::string> shown = rows(scene_open_options("load"));
    EXPECT_EQ(shown.size(), 200u);
    shown.resize(5);
    EXPECT_THAT(shown, ElementsAre(long_name.substr(0, 26), "CRASH02:00:00 01/01/26.sav",
                                   "game_01:00:00 01/01/26.sav", "game_23:00:00 01/12/25.sav",
                                   "game_00:00:00 30/11/25.sav"));
    // Tries to load the first file, which is selected.
    click(op_load_win, OP_SAVES_LOAD);
    EXPECT_EQ(take_error(), "Incompatible Save Game Version");
}

// The button ASSETS makes the player as rich as the player of a saved game, who may have owned a better ship.
// The current ship stays, so the player gets the difference as cash. The ranks of the saved game are copied,
// too.
TEST_F(save_files, assets_become_cash_and_the_career_is_kept) {
    const Image image = take_image();
    // What the player owns at the beginning of a game: the ship and £10,000
    const int32_t own = image->header.assets;
    ASSERT_GT(own, player.cash) << "the value of the ship is included";
    // The saved career: points with both employers, and the number of ships destroyed.
    image->header.police_points = 30;
    image->header.navy_points = -5;
    image->header.statistics[0] = 40;
    mi_find_employment(player, MI_NAVY)[MI_POINTS] = 7;
    // A text file isn't a saved game. If it begins with "Text", the game reads these letters as this version.
    constexpr int32_t TEXT_FILE = 0x7478'6554;
    const struct {
        int32_t version, assets;  // of the saved game; `assets`: what its player owned, in pounds
        const char* answer;       // what the player reads after pressing ASSETS
    } cases[] = {{1, own, "Legacy Save File - No Assets held"},
                 {4, own - 1, "Assets too small to transfer"},
                 {4, own, "Assets Transfered - Cash £10000"},
                 {2, own + 500, "Assets Transfered - Cash £10500"},
                 {TEXT_FILE, own + 900, "Incompatible Save Game Version"}};
    for (const auto& c : cases) {
        image->header.version = c.version;
        image->header.assets = c.assets;
        constexpr size_t HEADER = 164;  // bytes; the button ASSETS reads only this part of the file
        std::filesystem::rename(write(*image, HEADER), "user/saves/a.sav");
        click(scene_open_options("load"), OP_SAVES_ASSETS);
        EXPECT_EQ(take_error(), c.answer);
    }
    EXPECT_EQ(player.cash, 10'500);
    EXPECT_EQ(mi_find_employment(player, MI_POLICE)[MI_POINTS], 30);
    EXPECT_EQ(mi_find_employment(player, MI_NAVY)[MI_POINTS], 0) << "nobody can have less than 0 points";
    EXPECT_EQ(player.history[HWSH_SHIPS_DESTROYED], 40);
    player.cash = INT32_MAX;
    EXPECT_EQ(take_image()->header.assets, INT32_MAX) << "cash and ship are more than the number can hold";
}

}  // namespace
