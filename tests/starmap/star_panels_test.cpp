// The texts about stars and planets that the galactic map and the solar-system map show.
#include "starmap/star_panels.h"

#include <cstring>

#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "ships/hw_ship.h"
#include "support/bodies.h"
#include "support/files.h"
#include "support/goods.h"
#include "support/own_folder.h"
#include "ui/language.h"

struct star_panels : testing::Test {
    static inline char text[GLIN_PANEL];                             // the page of a star or planet
    static constexpr bool WITH_GOODS = true, WITHOUT_GOODS = false;  // does the page list what is sold?
    // What glin_draw_star_summary or glin_draw_star_identity writes: five rows of text. Each row has 99
    // characters and a line break.
    static inline char block[GLIN_BLOCK];
    // Each row of `block` has three columns. The second begins at character 37, the third at character 65.
    static constexpr size_t MIDDLE = 37, RIGHT = 65;
    int star;  // an unexplored star without inhabitants
    // start_bodies also loads the font. The test with translated texts needs it.
    static void SetUpTestSuite() { start_bodies(); }
    void SetUp() override {
        gldb_init_explore_db();
        sl_cur_star_id = gl_sol_index;
        star = gldb_find_hip_id(11'767);  // Polaris
    }
    // Returns whether the page in `text` contains these words.
    static bool says(const char* words) { return strstr(text, words) != nullptr; }
    static std::string row(int n) { return std::string(block + 100 * n, 99); }  // returns a row of `block`
};

TEST_F(star_panels, a_stars_page_has_population_and_market_only_if_the_star_is_explored) {
    PLT_planet& sun = gl_planets[0];  // the sun's record also holds the totals of the whole star system
    sun = {};
    sun.population = 3'100'000'000u;
    sun.city_count = 12;
    strcpy(sun.description, "Home.");
    constexpr int CURRENT_STAR = -1;  // stands for the star where the player is: Sol, which is explored
    glin_draw_star_physics(CURRENT_STAR, sun, WITHOUT_GOODS, text);
    EXPECT_STREQ(text,
                 "\nSOL\n"
                 "\nSPECTRA      G2V"
                 "\nRADIUS       1.000000 that of SOL"
                 "\nLUMINOSITY   1.000000 that of SOL"
                 "\nABS MAG      4.800000"
                 "\nSTAR TYPE    Yellow Dwarf"
                 "\nTEMPERATURE  5800 Kelvin\n\n"
                 "\nPopulation               : 3100000000"
                 "\nNumber of Cities         : 12"
                 "\n\nHome.\n\n");
    glin_draw_star_physics(star, sun, WITH_GOODS, text);  // Polaris, which isn't explored
    EXPECT_TRUE(says("Kelvin\n\n\nUNEXPLORED SYSTEM"));
    EXPECT_TRUE(says(("RADIUS       " + std::to_string(gl_galaxy_db[star].radius) + " ").c_str()));
    EXPECT_TRUE(says(("LUMINOSITY   " + std::to_string(gl_galaxy_db[star].luminosity) + " ").c_str()));
    EXPECT_FALSE(says("Population"));
    gl_explore_db[gl_galaxy_db[star].hip] = 1;  // the player has been there
    glin_draw_star_physics(star, sun, WITH_GOODS, text);
    EXPECT_TRUE(says("Population"));
    EXPECT_TRUE(says("COMMODITY"));
}

// A spectral class is a letter and a subclass from 0 to 9, as in "F5". The star table also has lower-case
// letters. Only the low four bits of a subclass count, so 0xf5 is 5.
TEST_F(star_panels, the_spectral_class_gives_colour_and_temperature) {
    const struct {
        uint8_t letter, subclass;
        const char* type;
        const char* temperature;
    } cases[] = {{'F', 5, "Green Dwarf", " 6750 "},
                 {'m', 0xf5, "Red Dwarf", " 2750 "},
                 {'O', 9, "Blue Dwarf", " 26500 "},
                 {'X', 2, "UNKNOWN Dwarf", " 20700 "}};
    GLT_galaxy_db& s = gl_galaxy_db[star];
    const GLT_spectra before = s.spectra[0];
    for (const auto& c : cases) {
        constexpr uint8_t DWARF = 5;  // luminosity class V
        s.spectra[0] = {c.letter, c.subclass, DWARF};
        glin_draw_star_physics(star, gl_planets[0], WITHOUT_GOODS, text);
        EXPECT_TRUE(says(c.type)) << text;
        EXPECT_TRUE(says(c.temperature)) << text;
    }
    s.spectra[0] = before;
}

TEST_F(star_panels, long_periods_are_shown_in_a_larger_unit) {
    constexpr uint32_t DAY = 86'400, YEAR = 356 * DAY;  // seconds; the game counts 356 days as a year
    const struct {
        uint32_t orbit, day;  // how long the planet needs for an orbit and for a turn, in seconds
        const char *orbit_text, *day_text;
    } cases[] = {{YEAR, DAY, ": 356.0 Days", ": 24.0 Hours"},
                 {YEAR + 1, DAY + 3'600, ": 1.0 Years", ": 1.0 Days"},
                 {YEAR / 2 * 5, 5'400, ": 2.5 Years", ": 1.5 Hours"}};
    PLT_planet& body = gl_planets[2];
    body = {};
    body.body_id = 2;
    body.radius = 61'234.9f;
    for (const auto& c : cases) {
        body.orbit_period = c.orbit;
        body.day_length = c.day;
        glin_draw_planet_physics(star, body, WITH_GOODS, text);
        EXPECT_TRUE(says(c.orbit_text)) << text;
        EXPECT_TRUE(says(c.day_text)) << text;
    }
    EXPECT_TRUE(says("Radius                   : 61234\n"));
    gl_explore_db[gl_galaxy_db[star].hip] = 1 << 1;  // now only planet 1 is explored, but `body` is planet 2
    glin_draw_planet_physics(star, body, WITH_GOODS, text);
    EXPECT_TRUE(says("\n\nUNEXPLORED PLANET"));
}

TEST_F(star_panels, lists_of_goods_have_columns) {
    static ECT_market market;
    const ECT_group& guns = EC_GROUP[EC_GUNS];
    const int rail_gun = guns.first + guns.first_sold;  // the first gun that can be bought
    market.items[EC_DEUTERIUM].price = 42;
    market.items[EC_DEUTERIUM].stock = 1'234;
    market.items[rail_gun].price = 7'000;
    market.items[EC_GROUP[EC_EQUIPMENT].first + HWSH_ASTEROID_ANALYSER].stock = 3;
    text[0] = 0;
    glin_draw_market_list(market, text);
    // \b is a vertical line in the window font, \243 the pound sign.
    EXPECT_TRUE(says("\nDeuterium                \b 1234       \b \24342   "));
    EXPECT_TRUE(says("\nRAILGUN C-1              \b 0          \b \2437000 "));
    EXPECT_TRUE(says("\nAsteroid Analyser        \b 3          \b \2430 "));
    int rows = 0;
    for (const char* line = strchr(text, '\n'); line; line = strchr(line + 1, '\n')) {
        const size_t length = strcspn(line + 1, "\n");
        if (length == 0) continue;
        ++rows;  // each row must have a vertical line (\b) or a crossing (\f) in columns 26 and 39
        EXPECT_TRUE(strchr("\b\f", line[26])) << rows;
        EXPECT_TRUE(strchr("\b\f", line[39])) << rows;
    }
    const int headings = 2 * EC_GROUPS;  // each group has a row of captions, and a line below it
    EXPECT_EQ(rows,
              headings + count_sold_goods({EC_COMMODITIES, EC_GUNS, EC_BEAMS, EC_MISSILES, EC_EQUIPMENT}));
}

TEST_F(star_panels, each_level_is_shown_beside_its_caption) {
    static const char* const LEVELS[] = {"NONE", "Very Low", "Low", "Moderate", "High", "Very High"};
    int checked = 0;  // stars
    for (int i = 0; i < gl_star_count && checked < 5; ++i) {
        const int crime = gldb_det_crime_level(i), police = gldb_det_police_level(i),
                  raiders = gldb_det_raider_level(i);
        // Levels of crime, police and raiders are shown only for human systems. Use systems with three
        // different levels: otherwise the test wouldn't notice if two levels were exchanged.
        if (sl_det_system_race(i) != SL_HUMAN || crime == police || police == raiders || raiders == crime)
            continue;
        ++checked;
        glin_draw_star_summary(i, block);
        const auto line = [](const char* caption, int level) {
            std::string text = caption;
            text.resize(18, ' ');
            return text + LEVELS[level] + " ";
        };
        const std::string wanted[] = {line("CRIME LEVEL", crime), line("POLICING LEVEL", police),
                                      line("ALIEN RAIDERS", raiders)};
        // The third column shows the levels of crime, police and raiders in its rows 2 to 4.
        for (int n = 0; n < 3; ++n) EXPECT_EQ(row(2 + n).substr(RIGHT, wanted[n].size()), wanted[n]);
    }
    EXPECT_GT(checked, 0);
}

// A long translation in one column must not move the other two.
TEST_F(star_panels, a_summary_has_five_rows_however_long_its_translation_is) {
    constexpr int SIRIUS = 32'349;  // Hipparcos number
    glin_draw_star_identity(gldb_find_hip_id(SIRIUS), block);
    EXPECT_EQ(strlen(block), 500u);  // five rows of 100 characters
    EXPECT_EQ(row(0).substr(0, MIDDLE), "COMMON NAME    Sirius                ");
    EXPECT_EQ(row(1).substr(0, MIDDLE), "BAYER          Alpha Canis Majoris   ");
    EXPECT_EQ(row(4).substr(0, 21), "STAR ID        58179 ");
    EXPECT_EQ(row(1).substr(MIDDLE, 17), "             Y 2.") << "the star's position, in parsecs";
    EXPECT_EQ(row(3).substr(RIGHT, 28), "POLICING LEVEL    Very High ");
    sl_cur_star_id = gldb_find_hip_id(SIRIUS);
    glin_draw_star_identity(sl_cur_star_id, block);
    EXPECT_EQ(row(3).substr(MIDDLE, 22), "DISTANCE     0.000000 ")
        << "the distance is counted from the player's star";
    glin_draw_star_summary(star, block);  // Polaris
    EXPECT_EQ(row(2).substr(RIGHT, 18), "UNEXPLORED SYSTEM ");

    // Translate two texts of the star's summary by very long texts, in the third and the first column.
    const Own_folder folder;
    write_text("language/Long/general/a.txt", "TEXT {UNEXPLORED SYSTEM} {" + std::string(90, 'x') +
                                                  "}\nTEXT {HIPPARCOS} {" + std::string(95, 'h') + "}\n");
    ln_det_available_language_pack();
    lnld_load_language_pack("Long");
    glin_draw_star_summary(star, block);
    lnld_load_language_pack("");  // English again
    EXPECT_EQ(strlen(block), 500u);
    for (int i = 1; i < 5; ++i) EXPECT_EQ(block[100 * i - 1], '\n') << i;
    EXPECT_EQ(row(2).substr(RIGHT), std::string(99 - RIGHT, 'x')) << "cut off at the end of the row";
}
