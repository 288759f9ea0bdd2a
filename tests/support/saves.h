// saves.h: for tests that save and load. Each test begins a new game without saved games, in a temporary game
// folder.
#pragma once
#include <gmock/gmock.h>

#include <cstring>
#include <memory>

#include "base/options.h"
#include "base/system.h"
#include "frame/init.h"
#include "frame/init_game.h"
#include "galaxy/jump.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "options/saves/save_image.h"
#include "player/navigation.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "scenes/saves.h"
#include "ships/hw_ship_incident.h"
#include "support/files.h"
#include "support/own_folder.h"

using Image = std::unique_ptr<SVT_save_image>;

struct Saves : testing::Test {
    static inline std::unique_ptr<Own_folder> folder;
    HWSHT_ship& player = hwsh_player();

    static void start(int width, int height) {
        folder = std::make_unique<Own_folder>();
        // scene_enter_game_folder fills the new folder with links to the game's data, which are in the folder
        // where the test program was started.
        std::filesystem::current_path(folder->before);
        if (!scene_enter_game_folder(folder->path)) abort();
        scene_start_game(width, height);
    }
    static void SetUpTestSuite() {
        d3d_no_window = true;
        start(1280, 1024);
    }
    static void TearDownTestSuite() {
        in_shut_down();
        folder.reset();
    }
    void SetUp() override {
        for (const char* path : {SV_SAVES_FOLDER, SV_RECYCLE_FOLDER}) {
            std::filesystem::remove_all(path);
            sy_make_folder(path);
        }
        op_user_options.repair_always = hwshin_incidents_off = false;
        in_restart_game();
    }

    // Returns what a saved game would hold if the player saved now.
    static Image take_image() {
        sv_fill_image(SV_EMERGENCY);
        return std::make_unique<SVT_save_image>(*sv_save_image);
    }
    // Writes the first `size` bytes of a saved game into a file and returns its path.
    static const char* write(const SVT_save_image& image, size_t size = sizeof(SVT_save_image)) {
        std::ofstream("user/test.sav", std::ios::binary).write((const char*)&image, std::streamsize(size));
        return "user/test.sav";
    }
    // Loads a saved game. Returns "" on success, otherwise the message that the player sees.
    static std::string load(const std::string& path, LDT_button button = LD_LOAD) {
        std::string text;
        const int refused = (button == LD_LOAD ? ld_load_game : ld_load_game_jump)(path.c_str(), text);
        EXPECT_EQ(refused, !text.empty());
        return text;
    }
    // Returns why a game couldn't be loaded or saved: the last line of the error log.
    static std::string last_logged_error() {
        const std::string log = read_text("error_fl.txt");
        return log.substr(log.rfind('\n'));
    }
    static std::vector<std::string> list(const char* path = SV_SAVES_FOLDER) {
        return sy_list_files(path, "", "");
    }

    // Clears the fields of a saved game that loading doesn't restore, so that two saved games can be
    // compared.
    static void drop_what_is_not_restored(SVT_save_image& image) {
        SVT_game_state& state = image.state;
        state.hover_ship = 0;
        const auto ships = std::span(image.ships, size_t(state.ship_count));
        const auto lost = std::ranges::remove(ships, uint32_t(-1), &SVT_saved_ship::design);
        std::ranges::fill(lost, SVT_saved_ship{});
        state.ship_count -= int32_t(lost.size());
        for (SVT_saved_ship& ship : ships) ship.surface_face = 0;
        image.ships[0].cargo_mass = 0;
        for (SVT_saved_window& window : image.windows)
            if (window.list == 0)  // the windows of the flight screen, which the game itself opens and closes
                window.hidden = 0;
        if (image.ships[0].mode == HWSH_DOCKED || image.ships[0].mode == HWSH_LANDED_AT_CITY)
            for (int i = SV_YARD_VIEW; i < SV_VIEWS; ++i) image.views.ships[i] = {};
    }
    // Saves, jumps to another star, loads, and saves again. Expects both saved games to be equal.
    static void expect_loading_restores_world() {
        const Image before = take_image();
        const char* path = write(*before);
        const int planet = nv_local_planet;
        sl_jump_to_solar_system(gl_alien_home_index, SL_VISIT, 77);
        ASSERT_EQ(load(path), "") << last_logged_error();
        EXPECT_EQ(nv_local_planet, planet);
        EXPECT_EQ(gl_near_index[0], sl_cur_star_id) << "contracts lead to its neighbours";
        const Image after = take_image();
        drop_what_is_not_restored(*before);
        drop_what_is_not_restored(*after);
        if (!memcmp(before.get(), after.get(), sizeof *after)) return;
        const char *a = (const char*)before.get(), *b = (const char*)after.get();
        const auto at = std::mismatch(a, a + sizeof *before, b).first - a;
        const auto section = std::ranges::upper_bound(SV_SECTION_OFFSETS, at) - SV_SECTION_OFFSETS - 1;
        ADD_FAILURE() << "they differ in section " << section << " at byte "
                      << at - (section < 0 ? 0 : SV_SECTION_OFFSETS[section]);
    }
};
