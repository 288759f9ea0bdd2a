// Players can add skins (textures for ships, stations, buildings and animals) as bitmap files. These tests
// add files that can't be read, before the game starts and while it runs.
#include <gmock/gmock.h>
#include <sys/stat.h>

#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "frame/init.h"
#include "frame/own_game_folder.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "life/animals/animal.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "player/options_user.h"
#include "scenes/game.h"
#include "ships/hw_ship.h"
#include "structures/station/station_design.h"
#include "support/files.h"

namespace {

using testing::HasSubstr;

// Where skins are, below textures/, with the beginning of their file names.
constexpr const char* FOLDERS[] = {"ships/ship_", "stations/", "building/build", "animals/"};
constexpr const char* OWN_SKIN = "textures/ships/ship_zebra.bmp";

struct players_pictures : testing::Test {
    Own_game_folder folder;
    // The contents of two bitmap files. The game can't read the second file, because it has 32 bits for each
    // pixel.
    std::string good, with_32_bits;

    void SetUp() override {
        d3d_no_window = true;
        ASSERT_TRUE(folder.has_data);
        good = with_32_bits = read_text("textures/ships/ship_olive.bmp");
        constexpr size_t BITS = 28;  // where the header has the number of bits for each pixel
        with_32_bits[BITS] = 32;
    }
    static void write_picture(const std::string& path, const std::string& picture) {
        // If this is a link to the game's own file, writing would change that file.
        std::filesystem::remove(path);
        write_text(path, picture);
    }
    // Adds bad files to each folder. Their names begin with 0, so that the game reads them first.
    void add_bad_pictures(const std::string& name) {
        for (const std::string folder : FOLDERS) {
            const std::string path = "textures/" + folder + "0" + name;
            write_picture(path + "a.bmp", with_32_bits);
            write_picture(path + "b.bmp", good.substr(0, 5'000));
            write_picture(path + "c.bmp", "");
            write_picture(path + "d.bmp", good);
            write_picture(path + "d.col", "red\n");  // faulty: a line needs an old and a new colour
        }
    }
    static void visit_some_systems() {
        for (const int star : {gl_sol_index, gl_alien_home_index, gl_sol_index}) {
            sl_jump_to_solar_system(star, SL_VISIT, 77);  // 77 seconds after the start; any time will do
            scene_run_frames(3);
        }
    }
};

// Bad files are there before the game starts, and more come while it runs. The error log must name them all.
TEST_F(players_pictures, that_cannot_be_read_are_left_out) {
    // The test also damages skins that came with the game: all skins for ships except five, and one skin each
    // for animals, buildings and stations.
    const std::vector<std::string> skins = sy_list_files("textures/ships", "ship_", ".bmp");
    for (size_t i = 0; i < skins.size() - 5; ++i) write_picture("textures/ships/" + skins[i], with_32_bits);
    add_bad_pictures("before");
    for (const char* own : {"animals/animal1", "building/build1", "stations/azure"})
        write_picture(std::string("textures/") + own + ".bmp", with_32_bits);
    scene_start_game(800, 600);
    visit_some_systems();
    EXPECT_STREQ(bm_textures[BM_ANIMAL_SKIN_SLOT].path, "textures/animals/animal1.bmp")
        << "a skin that models need by name keeps its slot";

    add_bad_pictures("while");
    visit_some_systems();
    sdan_load_animal_textures();
    const std::string errors = read_text("error_fl.txt");
    for (const std::string folder : FOLDERS)
        for (const char* what : {"beforea.bmp has neither 8 nor 24", "whileb.bmp is cut short",
                                 "whilec.bmp is no bitmap", "whiled.col : not two colours"})
            EXPECT_THAT(errors, HasSubstr("textures/" + folder + "0" + what));

    // The player chooses a skin for the ship and saves, and then the file of the skin is damaged.
    write_picture(OWN_SKIN, good);
    opus_load_ship_skin(OWN_SKIN);
    const auto skin_in_use = [] { return std::string(bm_textures[hwsh_player().ship.skin].path); };
    ASSERT_EQ(skin_in_use(), OWN_SKIN);
    ASSERT_EQ(sv_save_game(SV_BY_PLAYER), 0);
    const std::string saved = sv_last_path;
    for (const auto load : {ld_load_game, ld_load_game_jump}) {
        std::string text;
        write_picture(OWN_SKIN, good);
        opus_load_ship_skin(OWN_SKIN);
        EXPECT_EQ(load(saved.c_str(), text), 0) << text;
        EXPECT_EQ(skin_in_use(), OWN_SKIN);
        write_picture(OWN_SKIN, with_32_bits);
        EXPECT_EQ(load(saved.c_str(), text), 0) << text;
        EXPECT_NE(skin_in_use(), OWN_SKIN);
        scene_run_frames(3);
    }

    // A station keeps its skin if a new one can't be read.
    const int slot = BM_DESIGNER_STATION_SLOT;
    ASSERT_EQ(sdst_load_station_texture("textures/stations/bronze.bmp", slot), 0);
    EXPECT_EQ(sdst_load_station_texture(OWN_SKIN, slot), 1);
    EXPECT_STREQ(bm_textures[slot].path, "textures/stations/bronze.bmp");
    in_shut_down();
}

// Opening a named pipe would wait for ever for somebody to write into it.
TEST_F(players_pictures, named_pipes_among_the_files_do_not_stop_the_game) {
    ASSERT_EQ(mkfifo("textures/ships/ship_pipe.bmp", 0600), 0);
    EXPECT_TRUE(sy_list_files("textures/ships", "ship_pipe", ".bmp").empty());
    ASSERT_EQ(mkfifo("textures/ships/ship_olive.col", 0600), 0);
    EXPECT_THAT(bm_list_textures("ships", "ship_olive"), testing::SizeIs(1));
    BMT_texture skin = {};
    EXPECT_TRUE(bm_read_skin("textures/ships/ship_olive.bmp", BM_NO_PIXELS, BM_NO_TEXTURE, skin));
    ASSERT_EQ(mkfifo("user/pipe.sav", 0600), 0);
    EXPECT_EQ(ut_load_file("user/pipe.sav", &skin, sizeof skin), 1);
}

}  // namespace
