// The designs and skins of ships that each star system chooses from the ship files.
#include "ships/hw_ship_designs.h"

#include <cstring>
#include <set>

#include "base/options.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "galaxy/star_system.h"
#include "player/options_user.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/shipyard.h"

// Each test has a folder with 15 ship files, from which a star system chooses its ship designs, and a galaxy
// of two stars.
struct ship_designs : Shipyard {
    const std::filesystem::path game = std::filesystem::current_path();
    Own_folder folder;
    Error_log errors;
    static inline GLT_galaxy_db stars[2];
    HWSHT_ship_database& database() { return *hwsh_ship_database; }

    void SetUp() override {
        std::filesystem::create_directory("ship_temps");
        std::filesystem::create_directory_symlink(game / "textures", "textures");
        gl_galaxy_db = stars;
        stars[0].hip = 71683;
        stars[1].hip = 8102;
        sl_system_race = SL_HUMAN;
        hwsh_create_pools();
        hwsh_free_ship_database();
        hwsh_player() = {};
        for (char* name : {sl_user_design_name, sl_jump_ship_name}) strcpy(name, "Tern");
        enum { HUMAN = 0, ALIEN = 1 };
        for (const char* name : {"Tern", "Swift", "Merlin", "Ouma", "Shrike"}) save(name, FIGHTER, HUMAN);
        for (const char* name : {"Vorr", "Ixil"}) save(name, FIGHTER, ALIEN);
        for (const char* name : {"Heron", "Stork", "Crane"}) save(name, FREIGHTER, HUMAN);
        save("Aurochs", LARGE_FREIGHTER, HUMAN);
        save("Ghorun", LARGE_ROTOR_FREIGHTER, ALIEN);
        save("Bastion", WARSHIP, HUMAN);
        save("train1", TRAIN, HUMAN);
        save("Temp", 0, HUMAN);
    }
    enum {  // types of hulls
        LARGE_FREIGHTER = 2,
        FREIGHTER = 3,
        TRAIN = 6,
        FIGHTER = 8,
        LARGE_ROTOR_FREIGHTER = 30,
        WARSHIP = 42
    };
    // Saves a new ship with this type of hull. Style 0 is human, 1 alien.
    static void save(const char* name, int type, int style) {
        SDSHT_ship_temp& t = create(type);
        strcpy(t.ship.name, name);
        t.style = style;
        t.ship.max_speed = 10;
        ASSERT_EQ(sdsh_save_ship(name), 0);
    }
    // Returns the names of all designs for one kind of ship: `format` is HWSH_HUMAN_FIGHTER, for example.
    std::vector<std::string> names(uint32_t format) {
        const int list = hwsh_det_design_list(format);
        std::vector<std::string> names;
        for (uint32_t i = 0; i < database().counts[list]; ++i)
            names.push_back(database().lists[list][i].name);
        return names;
    }
    // Returns the names of all designs and skins that the system has.
    std::string list_designs_and_skins() {
        std::string text;
        for (uint32_t format = 1; format <= HWSH_ALIEN_WARSHIP; format *= 2)
            for (const std::string& name : names(format)) text += name + " ";
        for (int i = 0; i < BM_SHIP_SKINS; ++i)
            text += std::string(bm_textures[BM_SHIP_SKIN_SLOT + i].path) + " ";
        return text;
    }
};

// Each star system chooses ship designs from the ship files, and skins from the textures, at random but
// always in the same way.
TEST_F(ship_designs, a_star_has_the_same_designs_and_skins_on_each_visit) {
    hwsh_init();
    hwsh_create_sys_ships(0);
    const std::string first = list_designs_and_skins();
    hwsh_create_sys_ships(1);
    EXPECT_NE(list_designs_and_skins(), first);
    hwsh_create_sys_ships(0);
    EXPECT_EQ(list_designs_and_skins(), first);
}

TEST_F(ship_designs, a_star_uses_no_file_twice_unless_there_are_too_few) {
    hwsh_init();
    hwsh_create_sys_ships(0);
    EXPECT_EQ(names(HWSH_HUMAN_FIGHTER).size(), 5u);
    const std::vector<std::string> fighters = names(HWSH_HUMAN_FIGHTER);
    EXPECT_EQ(std::set(fighters.begin(), fighters.end()).size(), 5u) << "no file is used twice";
    EXPECT_EQ(names(HWSH_HUMAN_FREIGHTER).size(), 4u);  // there are three files, so one is used twice
    EXPECT_EQ(names(HWSH_ALIEN_FREIGHTER).size(), 0u);  // there are no such files
    const int empty_list = hwsh_det_design_list(HWSH_ALIEN_FREIGHTER);
    EXPECT_EQ(database().lists[empty_list][0].type, SDSH_FREE_DESIGN) << "the list has no design";
    // The folder of ship files also has these two files. They must not become ships of a star system.
    const std::string all = list_designs_and_skins();
    EXPECT_EQ(all.find("train1"), std::string::npos) << "a train, which runs on the ground";
    EXPECT_EQ(all.find("Temp"), std::string::npos) << "the ship designer's temporary file";
    EXPECT_STREQ(database().user.name, "Tern") << "the player's ship";
    std::set<std::string> skins;
    for (int i = 0; i < BM_SHIP_SKINS; ++i) skins.insert(bm_textures[BM_SHIP_SKIN_SLOT + i].path);
    EXPECT_EQ(skins.size(), size_t(BM_SHIP_SKINS)) << "no skin is used twice";
}

// Each system has two designs of large freighters. Among the ship files of these tests, only "Aurochs" is a
// human one and only "Ghorun" an alien one. So a human or alien system uses its only file twice, and an
// unowned system uses both files.
TEST_F(ship_designs, the_owner_of_a_system_decides_its_large_freighters) {
    hwsh_init();
    hwsh_create_sys_ships(0);
    EXPECT_EQ(names(HWSH_LARGE_FREIGHTER), std::vector<std::string>(2, "Aurochs"));
    sl_system_race = SL_ALIEN;
    hwsh_create_sys_ships(0);
    EXPECT_EQ(names(HWSH_LARGE_FREIGHTER), std::vector<std::string>(2, "Ghorun"));
    sl_system_race = SL_UNOWNED;
    hwsh_create_sys_ships(0);
    EXPECT_EQ(names(HWSH_LARGE_FREIGHTER).size(), 2u);
    EXPECT_NE(names(HWSH_LARGE_FREIGHTER)[0], names(HWSH_LARGE_FREIGHTER)[1]);
    EXPECT_EQ(names(HWSH_HUMAN_FIGHTER).size(), 3u) << "fewer than the 5 of a human system";
}

// The player's ship is a "Tern". Tests what the game does if the file with this design is lost, and if only
// its first 100 bytes are left. The other designs and skins in the star system must stay the same.
TEST_F(ship_designs, a_lost_or_damaged_ship_file_is_replaced_by_a_new_ship_that_flies) {
    hwsh_init();
    hwsh_create_sys_ships(0);
    const std::string with_file = list_designs_and_skins();
    for (const bool damaged : {false, true}) {
        const std::string path = "ship_temps/sdsh_Tern.temp", file = read_text(path);
        std::filesystem::remove(path);
        if (damaged) write_text(path, file.substr(0, 100));
        hwsh_create_sys_ships(0);
        EXPECT_EQ(list_designs_and_skins(), with_file) << damaged;
        const SDSHT_ship& ship = database().user;  // the player's ship
        EXPECT_STREQ(ship.name, "Tern");
        EXPECT_GT(ship.comp_count, 30u);
        EXPECT_GT(ship.max_speed, 0);
        EXPECT_GT(ship.max_acceleration, 0);
        EXPECT_GT(ship.turn_rate, 0);
        write_text(path, file);
    }
    EXPECT_NE(errors.text().find("ship_temps/sdsh_Tern.temp"), std::string::npos);
}

TEST_F(ship_designs, the_players_ship_keeps_its_chosen_skin_in_every_system) {
    strcpy(op_user_options.ship_skin, "textures/ships/ship_olive.bmp");
    hwsh_init();
    const auto skin = [] { return std::string(bm_textures[hwsh_player().ship.skin].path); };
    EXPECT_EQ(skin(), "textures/ships/ship_olive.bmp");
    for (int star : {0, 1, 0}) {
        hwsh_create_sys_ships(star);
        EXPECT_EQ(skin(), "textures/ships/ship_olive.bmp");
        EXPECT_EQ(hwsh_player().ship.skin, BM_SHIP_SKIN_SLOT);
    }
    // If the chosen file is missing, the ship gets the first skin of the list.
    opus_load_ship_skin("textures/ships/gone.bmp");
    EXPECT_EQ(skin(), hwsh_list_ship_textures()[0]);
    EXPECT_EQ(op_user_options.ship_skin, hwsh_list_ship_textures()[0]);
}

// A ship's formats are the kinds of ship that it can be listed as: human fighter, alien fighter, large
// freighter and so on. The type of its hull decides the formats.
TEST_F(ship_designs, the_type_of_a_hull_decides_its_formats) {
    hwsh_init();
    hwsh_create_sys_ships(0);
    HWSHT_ship ship = {};
    const struct {
        uint8_t type;  // type of the hull
        uint32_t formats;
    } cases[] = {{FIGHTER, HWSH_HUMAN_FIGHTER | HWSH_ALIEN_FIGHTER},
                 {LARGE_FREIGHTER, HWSH_LARGE_FREIGHTER},
                 {TRAIN, 0},              // trains don't fly
                 {SDSH_FREE_DESIGN, 0}};  // a record without a design
    for (const auto& c : cases) {
        ship.ship.type = c.type;
        EXPECT_EQ(hwsh_det_design_formats(ship), c.formats) << int(c.type);
    }
}
