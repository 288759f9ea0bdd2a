// System files, which describe a star system by hand: how they are read, checked and written.
#include <gtest/gtest.h>

#include <cstring>

#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/star_system.h"
#include "planets/texture/texture_utility.h"
#include "scenes/galaxy.h"
#include "support/files.h"
#include "support/own_folder.h"

// Hipparcos number of a star without a system file. The first planet of its random system is Aetolia.
constexpr int STAR = 70890;

namespace {
// Gives the star STAR a file with this text, which describes its planets and moons, and generates them. The
// file lies in a folder of its own.
struct Star_with_file {
    Own_folder folder;
    Error_log log;
    explicit Star_with_file(const std::string& file) {
        write_text("galaxy/systems/hip_70890.txt", file);
        gledld_load_system_files();
        generate();
    }
    ~Star_with_file() {
        std::filesystem::remove_all("galaxy");
        gledld_load_system_files();  // forgets the deleted file
    }
    void generate() {
        sl_generate_solar_system(gldb_find_hip_id(STAR), gl_planets, gl_preview_sun, gl_first_moon,
                                 gl_planet_count, 0, SL_PREVIEW);
    }
    // Returns true if the game has ignored the star's system file, and has made a random system instead: then
    // planet 1 is Aetolia.
    bool is_random() const { return std::strcmp(gl_planets[1].name, "Aetolia") == 0; }
};
}  // namespace

// Returns the entry of one body in a system file.
static std::string body(const std::string& lines) {
    return "START_PLANET\n" + lines + "\n";
}

TEST(system_file, sol_has_its_real_planets_and_enough_stations) {
    gl_star_count = 0;  // makes scene_start_galaxy load the game's own files again
    scene_start_galaxy();
    sl_generate_solar_system(gl_sol_index, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count, 0,
                             SL_PREVIEW);
    EXPECT_EQ(gl_planet_count, 20);
    EXPECT_EQ(gl_first_moon, 10);
    EXPECT_STREQ(gl_planets[3].name, "Earth");
    EXPECT_STREQ(gl_planets[3].cities[0].name, "London");
    EXPECT_STREQ(tx_life_planet_temp.templates[gl_planets[3].text_temp].name, "life01_temperate");
    EXPECT_EQ(gl_planets[6].ring, 1);     // Saturn
    EXPECT_EQ(gl_planets[10].parent, 3);  // Luna circles Earth
    int stations = 0;
    for (int i = 1; i < gl_planet_count; ++i) stations += gl_planets[i].station_type != -1;
    EXPECT_GE(stations, 10) << "a new game begins at a random station";
}

// The file describes a planet with life (type 6), a desert planet (7), a gas giant (0) and a moon of the gas
// giant. Keywords may come in any order and can be abbreviated, and of two equal ones the last counts.
TEST(system_file, values_in_the_file_are_used_and_the_others_chosen_at_random) {
    scene_start_galaxy();
    const Star_with_file star(
        "# a remark\nSYSTEM_RACE 1\nSYSTEM_TEXT_TEMP temp_nebula03.tmp DESCRIPTION\n{Two\nlines}\n" +
        body("PLANET_TYPE 6 PLANET_NAME \"Long Name\" PLANET_RADIUS 1.5 PLANET_RADIUS 150000.0 NO_CITY 0 "
             "NO_CONT 2 CITY_NAME Thule ATMOS_TYPE 5 FOG_COLOUR 0xffffffff") +
        body("PLANET_TYPE 7 PLANET_TEXT_TEMP temp_desert05_mesas.tmp") +
        body("PLANET_TEXT_TEMP temp_giant02.tmp PLANET_TYPE 0 RIN 1800000 3300000 PLANET_RADIUS 1460000") +
        body("PLANET_PARENT 3 PLANET_TYPE 5\nPLANET_NAME Last"));
    EXPECT_EQ(star.log.text().find("galaxy/systems"), std::string::npos) << star.log.text();
    ASSERT_EQ(gl_planet_count, 5);
    EXPECT_EQ(gl_first_moon, 4);
    EXPECT_EQ(gl_planets[0].system_race, SL_ALIEN);
    EXPECT_STREQ(gl_planets[0].description, "Two\nlines");

    const PLT_planet &life = gl_planets[1], &desert = gl_planets[2], &giant = gl_planets[3];
    // Texture templates, as indexes in their lists; -1: not chosen yet
    EXPECT_EQ(gl_planets[0].nebula_temp, 2);
    EXPECT_EQ(life.text_temp, -1);
    EXPECT_EQ(desert.text_temp, 4);
    EXPECT_EQ(giant.text_temp, 1);

    EXPECT_STREQ(life.name, "Long Name");
    EXPECT_EQ(life.radius, 150'000);
    EXPECT_EQ(life.continent_count, 2);
    EXPECT_EQ(life.city_count, 0) << "a given 0 is a number like others";
    EXPECT_EQ(life.base_count, 2);  // not given: one town for each continent
    EXPECT_STREQ(life.cities[0].name, "Thule");
    EXPECT_EQ(life.atmos_type_req, 105);  // ATMOS_TYPE 5; the textures of the air begin at slot 100
    EXPECT_EQ(life.fog_colour, 0xffffffff);
    EXPECT_STREQ(desert.name, "2");
    EXPECT_GE(desert.radius, 145'000);
    EXPECT_EQ(desert.city_count, 1);
    EXPECT_EQ(desert.base_count, 0);
    EXPECT_EQ(giant.ring_inner, 1'800'000);
    EXPECT_EQ(giant.ring_outer, 3'300'000);
    EXPECT_EQ(giant.moon_count, 1);
    EXPECT_STREQ(gl_planets[4].name, "Last") << "the last word of the file counts";
    EXPECT_EQ(gl_planets[4].moon_no, 1);
    EXPECT_GT(gl_planets[4].orbit_radius, giant.radius * 4);
}

TEST(system_file, without_an_owner_in_the_file_the_nearest_home_star_decides) {
    scene_start_galaxy();
    const Star_with_file star(body("PLANET_TYPE 6"));
    EXPECT_FALSE(star.is_random());
    EXPECT_EQ(gl_planets[0].system_race, SL_HUMAN);
    EXPECT_NE(gl_planets[1].station_type, -1);
}

TEST(system_file, an_absurd_number_of_continents_still_gives_a_sound_market) {
    scene_start_galaxy();
    const Star_with_file star(body("PLANET_TYPE 6 NO_CONTINENT 1500000000 NO_CITY 1 NO_BASE 0"));
    EXPECT_FALSE(star.is_random());
    const ECT_market_item& fuel = gl_planets[1].market.items[EC_DEUTERIUM];
    EXPECT_GT(fuel.stock, 1'000);
    EXPECT_LT(fuel.supply, 1'000'000u);
}

// Each case is a system file and the messages that the error log must then contain.
TEST(system_file, serious_faults_are_logged_and_the_random_system_is_used) {
    scene_start_galaxy();
    const std::string giant = body("PLANET_TYPE 0 PLANET_RADIUS 1000000"), rock = body("PLANET_TYPE 3");
    const auto ringed = [](const char* ring) {
        return body("PLANET_TYPE 0 PLANET_RADIUS 1000000 RING " + std::string(ring));
    };
    const auto repeat = [](int count, const std::string& text) {
        std::string all;
        while (count--) all += text;
        return all;
    };
    const std::string moon = "PLANET_TYPE 3 PLANET_PARENT ";  // the number of the moon's planet follows
    const struct {
        std::string file;
        std::vector<const char*> messages;
    } cases[] = {
        {"", {"Illegal number of Main Planets 0"}},
        {repeat(10, rock), {"Illegal number of Main Planets 10"}},
        {repeat(7, giant), {"Illegal number of Gas Giant Planets 7 ( 6 = max)"}},
        {rock + body("PLANET_TYPE 12") + body("PLANET_TYPE 3 PLANET_RADIUS 1") + body(moon + "5000"),
         {"Illegal Planet Type ( 12) for Planet 2 : galaxy/systems/hip_70890.txt, body 2",
          "Rock Planet 3 is too small : 1.000000 < 20000.000000", "body 3",
          "Illegal Parent ID ( 5000) for Moon ( 4)", "body 4"}},
        {rock + body(moon + "-1"), {"Illegal Parent ID ( -1) for Moon ( 2)"}},
        {rock + body(moon + "2"), {"Illegal Parent ID ( 2) for Moon ( 2)"}},
        {giant + body(moon + "1") + rock, {"Illegal Parent ID ( 0) for Moon ( 3)"}},
        {rock + body(moon + "1") + body(moon + "1"), {"Too many moons ( 2 > 1) for Planet 1"}},
        {giant + repeat(4, body(moon + "1")), {"Too many moons ( 4 > 3) for Planet 1"}},
        {giant + body("PLANET_TYPE 1 PLANET_PARENT 1"), {"Illegal Planetary Moon Type ( 1) for Planet 2"}},
        {body("PLANET_TYPE 3 PLANET_RADIUS 100000") + body(moon + "1 PLANET_RADIUS 150000"),
         {"Moon is too Large ( 150000.000000 > 29000.000000)for Parent Planet 1"}},
        {body("PLANET_TYPE 3 PLANET_RADIUS 29000"), {"is too large : 29000.000000 >= 29000.000000"}},
        {body("PLANET_TYPE 3 PLANET_RADIUS 30000"), {"is too small : 30000.000000 < 72000.000000"}},
        {body("PLANET_TYPE 6 NO_CITY 1000000000 NO_BASE 1000000000"),
         {"has too many cities 1000000000 > 6", "has too many bases 1000000000 > 4"}},
        {body("PLANET_TYPE 6 NO_CONTINENT 1500000000 NO_BASE 0"), {"has too many cities"}},
        {body("PLANET_TYPE 8 NO_VOLCANO 9"), {"Desert Planet 1 has too many volcanoes 9 > 8"}},
        {ringed("1100000 3000000"), {"Inner Ring Radius too small ( 1100000.000000 < 1200000.000000)"}},
        {ringed("1300000 4100000"), {"Outer Ring Radius too large ( 4100000.000000 > 4000000.000000)"}},
        {ringed("1300000 1300000"), {"Inner Ring Radius >= Outer"}},
        {body("PLANET_TYPE 3 PLANET_RADIUS 1.5e5"), {"Unexpected Lexeme 1.5e5", "Failed to Load System"}},
        {body("PLANET_TEXT_TEMP temp_life01.tmp PLANET_TYPE 7"),
         {"Unable to Find texture template temp_life01.tmp"}},
        {"SYSTEM_TEXT_TEMP x\n" + rock, {"Unable to Find texture template x.tmp"}},
        {"START_PLANET PLANET_TYPE", {"Unexpected Lexeme  :", "Failed to Load System"}},
        {body("PLANET_NAME \"never ends"), {"Illegal Planet Type ( 255)"}},
        {"DESCRIPTION without a brace " + rock, {"Illegal number of Main Planets 0"}},
        {std::string("\xff\0\x01 START_PLANET", 16), {"Illegal number of Main Planets 0"}},
    };
    for (const auto& c : cases) {
        const Star_with_file star(c.file);
        const std::string log = star.log.text();
        for (const char* message : c.messages)
            EXPECT_NE(log.find(message), std::string::npos) << c.file << "\nwants: " << message << log;
        EXPECT_TRUE(star.is_random()) << c.file;
        EXPECT_EQ(gl_planet_count, 15) << "the random system has the sun and 14 other bodies";
    }
}

// Each case is a faulty line for a planet, and the message that the error log must then contain.
TEST(system_file, small_faults_are_logged_and_the_file_is_still_used) {
    scene_start_galaxy();
    const std::string long_name(40, 'x');
    const struct {
        std::string file;
        const char* message;
    } cases[] = {
        // RING would give the planet a ring if the game read it as a setting, not as a part of the name.
        {"PLANET_NAME \"" + long_name + " RING\"", "String too Long"},
        {"DESCRIPTION {" + std::string(6'000, 'y') + "}",
         "yyy ( max len = 5000) : galaxy/systems/hip_70890.txt, body 1"},
        {"ATMOS_TYPE -50", "Illegal Atmosphere Type -50"},
        {"NO_CITY -3", "Illegal number -3 for NO_CITY"},
        {"SYSTEM_RACE", "Unexpected Lexeme SYSTEM_RACE"},
        {"nonsense", "Unexpected Lexeme nonsense"},
        {[] {
             std::string names;
             for (int i = 0; i < 25; ++i) names += "CITY_NAME \"A City\" ";
             return names;
         }(),
         "Too many City Names"},
    };
    for (const auto& c : cases) {
        const Star_with_file star(body("PLANET_TYPE 6\n" + c.file));
        EXPECT_NE(star.log.text().find(c.message), std::string::npos) << c.file << star.log.text();
        EXPECT_EQ(gl_planet_count, 2) << c.file;
        EXPECT_EQ(gl_planets[1].atmos_type_req, -1) << "the illegal type of atmosphere was used";
        EXPECT_EQ(gl_planets[1].ring, 0) << "a word of the planet's name was read as a setting";
    }
}

// Damages copies of Sol's file: changes or deletes characters at random places, and cuts off the end of every
// tenth copy. Later copies are damaged at more places.
TEST(system_file, a_randomly_damaged_file_still_gives_a_system_with_valid_bodies) {
    scene_start_galaxy();
    const std::string sol = read_text("galaxy/systems/hip_0.txt");
    ASSERT_FALSE(sol.empty());
    mt_reseed(1);
    for (int i = 0; i < 300; ++i) {
        std::string file = sol;
        for (int k = 0; k < 1 + i / 20; ++k) {
            const size_t at = size_t(mt_random()) % file.size();
            switch (mt_random() % 3) {
                case 0: file[at] = char(mt_random()); break;
                case 1: file[at] = char('0' + mt_random() % 10); break;
                default: file.erase(at, size_t(mt_random()) % 20);
            }
        }
        if (i % 10 == 0) file.resize(size_t(mt_random()) % file.size());
        // Generating a system reseeds the random generator, which this test uses as well.
        const MTT_random_state random = mt_save_random_state();
        const Star_with_file star(file);
        ASSERT_GE(gl_planet_count, 2) << file;
        for (int k = 0; k < gl_planet_count; ++k) ASSERT_NE(gl_planets[k].type, PL_EMPTY) << file;
        mt_restore_random_state(random);
    }
}

// Makes the random systems of four stars, and changes them: they get long texts with characters that have a
// meaning in system files, and other texture templates. Then saves the systems, loads them again and compares
// them.
TEST(system_file, a_saved_system_loads_again) {
    scene_start_galaxy();
    for (int hip : {70890, 53740, 11767, 32349}) {
        SCOPED_TRACE(hip);
        const Own_folder folder;
        const Error_log log;
        std::filesystem::create_directories("galaxy/systems");
        gledld_load_system_files();
        const int star = gldb_find_hip_id(hip);
        const auto make = [star] {
            sl_generate_solar_system(star, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count, 0,
                                     SL_PREVIEW);
        };
        make();
        // The longest possible texts. Quotation marks and braces would end a text in the file, so saving must
        // replace them.
        ut_copy_text(gl_planets[1].name, 31, "A \"name\" with thirty letters..");
        memset(gl_planets[0].description, 'x', PL_MAX_DESCRIPTION - 1);
        gl_planets[0].description[5] = '}';
        gl_planets[0].nebula_temp = 3;
        for (int i = 1; i < gl_planet_count; ++i) gl_planets[i].text_temp = i % 8;
        for (int i = 1; i < gl_planet_count; ++i)
            if (!pl_is_gas_giant(gl_planets[i].type)) gl_planets[i].atmos_type_req = 100 + i % 6;
        // A file with a similar name must not be taken for the star's own.
        write_text("galaxy/systems/" + ("hip_" + std::to_string(hip)) + " old.txt", body("PLANET_TYPE 3"));
        static PLT_planet before[SL_MAX_BODIES];
        memcpy(static_cast<void*>(before), gl_planets, sizeof before);
        const int count = gl_planet_count;
        ASSERT_STREQ(gled_save_system(), nullptr);

        make();
        ASSERT_EQ(gl_planet_count, count) << log.text();
        EXPECT_EQ(strlen(gl_planets[0].description), size_t(PL_MAX_DESCRIPTION - 1));
        EXPECT_STREQ(gl_planets[1].name, "A 'name' with thirty letters..");
        for (int i = 0; i < count; ++i) {
            const PLT_planet &was = before[i], &is = gl_planets[i];
            SCOPED_TRACE(i);
            EXPECT_EQ(is.type, was.type);
            EXPECT_EQ(is.radius, was.radius);
            EXPECT_EQ(is.text_temp, was.text_temp);
            EXPECT_EQ(is.nebula_temp, was.nebula_temp);
            EXPECT_EQ(is.atmos_type_req, was.atmos_type_req);
            EXPECT_EQ(is.parent, was.parent);
            EXPECT_EQ(is.ring, was.ring);
            EXPECT_EQ(is.ring ? int(is.ring_outer) : 0, was.ring ? int(was.ring_outer) : 0);
            EXPECT_TRUE(i == 1 || !strcmp(is.name, was.name))
                << is.name;  // the name of body 1 is compared above
            EXPECT_EQ(is.continent_count, was.continent_count);
            EXPECT_EQ(is.island_count, was.island_count);
            EXPECT_EQ(is.volcano_count, was.volcano_count);
            EXPECT_EQ(is.city_count, was.city_count);
            EXPECT_EQ(is.base_count, was.base_count);
            EXPECT_EQ(is.system_race, was.system_race);
            EXPECT_EQ(is.station_type == -1, was.station_type == -1);
            for (int k = 0; i && k < is.city_count + is.base_count; ++k)
                EXPECT_STREQ(is.cities[k].name, was.cities[k].name);
        }
    }
}

TEST(system_file, a_failed_save_is_reported) {
    scene_start_galaxy();
    const Star_with_file star(body("PLANET_TYPE 6"));
    std::filesystem::remove_all("galaxy");
    EXPECT_STREQ(gled_save_system(), "FAILED TO OPEN SYSTEM FILE");
}
