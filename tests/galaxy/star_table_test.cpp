// The star table (galaxy/gal_db.txt) and what the game computes from it: positions, brightness, owners.
#include <cmath>
#include <set>

#include "galaxy/galaxy.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "mesh/poly_def.h"
#include "scenes/galaxy.h"
#include "support/files.h"
#include "support/own_folder.h"

// Two lines of the game's star table: its heading, and the line of Gienah. Each test needs this star, because
// it is the aliens' home.
static const char* const HEADING = "HIP\n";
static const char* const GIENAH =
    " 59803    1a081          0004 ffff 001c 0002 42 08 03 12 15 48.36 -17 32 30.8   21.23   2.58 Gienah\n";

namespace {
// Loads a galaxy that has only the stars of this table, and Sol. The test gets a folder of its own.
struct Small_galaxy {
    Own_folder folder;
    explicit Small_galaxy(const std::string& table) {
        mt_init_tables();
        in_create_poly_defs();
        write_text("galaxy/gal_db.txt", table);
        gl_init();
    }
    ~Small_galaxy() { gl_star_count = 0; }
};
}  // namespace

// Returns a star's line in the star table, without the name at its end. `hip` is the star's Hipparcos number.
// `letter` says the spectral class, as a hexadecimal character code: 47 is a G. `parallax` is 1,000 divided
// by the distance in parsecs.
static std::string line_of(const char* hip, const char* letter = "47", const char* parallax = "100.00",
                           const char* magnitude = "1.00") {
    char line[100];
    snprintf(line, sizeof line,
             "%6s                   ffff ffff ffff ffff %s 02 05 00 00 00.0  +00 00 00.0  %6s   %s", hip,
             letter, parallax, magnitude);
    return line;
}

// Returns the star with this Hipparcos number.
static const GLT_galaxy_db& star_of(int hip) {
    return gl_galaxy_db[gldb_find_hip_id(hip)];
}

// Stars are sorted by x. For each parsec of x, gl_x_index has the index of the first star.
TEST(star_table, the_whole_galaxy_is_loaded_and_sorted) {
    scene_start_galaxy();
    EXPECT_EQ(gl_star_count, 115'759);
    EXPECT_STREQ(star_of(GL_ALIEN_HOME_HIP).name, "Gienah");
    // Stars that mark the border of human space in gl_create_border_stars
    for (int hip : {60866, 54400, 60994, 63257, 64150, 64262, 63467, 59827, 61633, 55705, 55013,
                    60965, 54418, 61329, 64895, 64754, 65121, 62016, 61878, 61632, 56489, 57688})
        EXPECT_NE(gl_hip_index[hip], -1) << "border star " << hip;

    std::set<uint32_t> star_numbers;
    for (int i = 0; i < gl_star_count; ++i) {
        const GLT_galaxy_db& star = gl_galaxy_db[i];
        star_numbers.insert(star.hip ? star.star_no : GL_MAX_STARS);  // Sol has no number of its own
        ASSERT_EQ(gl_hip_index[star.hip], i);
        if (i) {
            const GLT_galaxy_db& last = gl_galaxy_db[i - 1];
            ASSERT_TRUE(last.x < star.x || (last.x == star.x && last.hip < star.hip)) << i;
        }
        const int parsec = int(std::floor(star.x)) + 1'000;  // gl_x_index begins at x = -1,000
        ASSERT_LE(gl_x_index[parsec], i);
        ASSERT_EQ(int(std::floor(gl_galaxy_db[gl_x_index[parsec]].x)) + 1'000, parsec);
    }
    EXPECT_EQ(star_numbers.size(), size_t(gl_star_count)) << "a star was lost while sorting";

    const GLT_galaxy_db& sol = gl_galaxy_db[gl_sol_index];
    EXPECT_EQ(sol.hip, 0);
    EXPECT_EQ(sol.x * sol.x + sol.y * sol.y + sol.z * sol.z, 0);
    // Sirius is 2.64 parsecs away and more than 20 times as bright as the sun. Despite its name, the field
    // `parallax` holds the distance.
    constexpr int SIRIUS = 32349;
    const GLT_galaxy_db& sirius = star_of(SIRIUS);
    EXPECT_NEAR(sirius.parallax, 2.64, 0.01);
    EXPECT_NEAR(sl_det_sol_distance(gl_hip_index[SIRIUS]), 2.64, 0.01);
    EXPECT_NEAR(sirius.luminosity, 22, 2);
}

// The columns are: Hipparcos number; then, in hexadecimal, the Henry Draper, Durchmusterung, Flamsteed and
// Bayer numbers, constellation, Greek letter, and the letter, subclass and luminosity class of the spectrum;
// then right ascension, declination, parallax, magnitude and name. ff and ffff mean "not known".
TEST(star_table, columns_are_read_by_their_position) {
    const Small_galaxy galaxy(
        std::string(HEADING) + GIENAH +
        "    11    36db2 c0262de4 003d 0005 001f 0003 4b ff ff 06 45 09.0  -00 30 00.0  100.00   7.00 A name "
        "of "
        "thirty-one characters\n"
        "    12          ffffffff ffff ffff ffff ffff 47 02 05 00 00 00.0  +90 00 00.0 -100.00  -1.50\n"
        "    13                   ffff ffff ffff ffff 47 02 05 06 00 00.0  +00 00 00.0  100.00   1.00");
    ASSERT_EQ(gl_star_count, 5);

    const GLT_galaxy_db& star = star_of(11);
    EXPECT_EQ(star.hd, 0x36db2);
    EXPECT_EQ(star.dm, 0xc0262de4u);
    EXPECT_EQ(star.flamsteed, 61);
    EXPECT_EQ(star.bayer_no, 5);
    EXPECT_EQ(star.constellation, 31);
    EXPECT_EQ(star.greek, 3);
    EXPECT_FLOAT_EQ(star.ra, 6.7525f);
    EXPECT_FLOAT_EQ(star.dc, -0.5f) << "the sign stands before a zero";
    EXPECT_STREQ(star.name, "A name of thirty-one character");
    // The table has ff (unknown) for subclass and luminosity class. The game guesses 5 for both; the f marks
    // a guess.
    EXPECT_EQ(star.spectra[0].subclass, 0xf5);
    EXPECT_EQ(star.spectra[0].luminosity, 0xf5) << "magnitude 7 and class K: a dwarf, class V";

    const GLT_galaxy_db& pole = star_of(12);
    EXPECT_EQ(pole.hd, -1);
    EXPECT_STREQ(pole.name, "") << "the name of the previous star is gone";
    EXPECT_FLOAT_EQ(pole.parallax, 10) << "the distance in parsecs, although the table has -100";
    EXPECT_FLOAT_EQ(pole.abs_mag, -1.5);
    EXPECT_NEAR(pole.z, 10, 1e-5);
    // This star is 10 parsecs away, at 6 hours of right ascension: on the y axis.
    EXPECT_FLOAT_EQ(star_of(13).y, 10) << "the last line has no line feed";
}

TEST(star_table, lines_may_end_with_a_carriage_return) {
    std::string line = GIENAH;
    line.insert(line.size() - 1, "\r");
    const Small_galaxy galaxy("HIP\r\n" + line);
    EXPECT_STREQ(star_of(59803).name, "Gienah");
}

TEST(star_table, unusable_stars_are_left_out) {
    const std::string useless[] = {
        line_of(""),                            // no Hipparcos number
        line_of("0"),                           // the number of Sol, which isn't in the table
        line_of("130000"),                      // greater than all Hipparcos numbers
        line_of("14", "ff"),                    // unknown spectral class
        line_of("14", "47", ""),                // no parallax, so the distance isn't known
        line_of("14", "47", "0.00"),            // infinitely far away
        line_of("14", "47", "1.00"),            // 1,000 parsecs away, which is too far
        line_of("14", "47", "100.00", "0.00"),  // 0 means that the magnitude isn't known
        line_of("14").substr(0, 85),            // ends before the magnitude
    };
    std::string table = std::string(HEADING) + GIENAH;
    for (const std::string& line : useless) table += line + "\n";
    const Small_galaxy galaxy(table);
    EXPECT_EQ(gl_star_count, 2) << "Sol and Gienah";
}

TEST(star_table, the_first_of_two_stars_with_one_number_keeps_it) {
    const std::string line = line_of("17") + " ";  // all columns but the name
    const Small_galaxy galaxy(std::string(HEADING) + GIENAH + line + "One\n" + line + "Two\n");
    EXPECT_EQ(gl_star_count, 4);
    EXPECT_STREQ(star_of(17).name, "One");
}

TEST(star_table, an_unusable_table_ends_the_program) {
    const Own_folder folder;
    const auto start_with = [](const char* table) {
        write_text("galaxy/gal_db.txt", table);
        gl_init();
    };
    const auto fails = testing::ExitedWithCode(1);
    EXPECT_EXIT(gl_init(), fails, "Unable to open File galaxy/gal_db.txt");
    EXPECT_EXIT(start_with(HEADING), fails, "59803");  // the aliens' home star is missing
    EXPECT_EXIT(start_with("HIP\n    14 \n"), fails, "No Right Ascension for entry 0");
    EXPECT_EXIT(start_with("HIP\n    14                   ffff ffff ffff ffff 47 02 05 00 00 00.0\n"), fails,
                "No Declination for entry 0");
    EXPECT_EXIT(start_with(std::string(1'000'000, 'x').c_str()), fails, "No line ends");
}

// Humans own the systems within 30 parsecs of Sol, aliens those within 30 parsecs of their home star. If both
// home stars are that near, the nearer one counts. The test moves star 17 to different places.
TEST(star_table, the_nearer_home_star_owns_a_system_and_distance_sets_its_dangers) {
    const Small_galaxy galaxy(std::string(HEADING) + GIENAH + line_of("17"));
    const int star = gl_hip_index[17];
    // Moves the star to this position, in parsecs from a home star.
    const auto place = [star](int home, float x, float y) {
        gl_galaxy_db[star].x = gl_galaxy_db[home].x + x;
        gl_galaxy_db[star].y = gl_galaxy_db[home].y + y;
        gl_galaxy_db[star].z = gl_galaxy_db[home].z;
    };
    GLT_galaxy_db& alien = gl_galaxy_db[gl_alien_home_index];
    alien.x = 50;
    alien.y = alien.z = 0;

    place(gl_sol_index, -30, 0);
    EXPECT_EQ(sl_det_system_race(star), SL_HUMAN);
    place(gl_sol_index, -30.01f, 0);
    EXPECT_EQ(sl_det_system_race(star), SL_UNOWNED);
    place(gl_sol_index, 25, 10);  // as far from Sol as from the aliens' home star
    EXPECT_EQ(sl_det_system_race(star), SL_ALIEN);
    float home, sol;  // distances from `star` to the home star of its owners, and to Sol
    place(gl_alien_home_index, 10, 0);
    EXPECT_EQ(sl_det_system_race(star, &home, &sol), SL_ALIEN);
    EXPECT_EQ(home, 10);
    EXPECT_EQ(sol, 60);

    alien.x = 100;  // so far away that the aliens own none of the systems in the next table
    const struct {
        float distance;                    // from Sol, in parsecs; beyond 30, nobody owns the system
        int navy, raiders, crime, police;  // levels from 0 (none) to 5 (very high)
    } levels[] = {{7.9f, 0, 0, 1, 5}, {8, 1, 1, 2, 4},  {12, 2, 2, 3, 4}, {16, 3, 3, 3, 3},
                  {18, 3, 3, 4, 3},   {20, 4, 4, 4, 2}, {24, 5, 5, 5, 1}, {35, 1, 1, 1, 0}};
    for (const auto& level : levels) {
        place(gl_sol_index, -level.distance, 0);
        EXPECT_EQ(gldb_det_navy_level(star), level.navy) << level.distance;
        EXPECT_EQ(gldb_det_raider_level(star), level.raiders) << level.distance;
        EXPECT_EQ(gldb_det_crime_level(star), level.crime) << level.distance;
        EXPECT_EQ(gldb_det_police_level(star), level.police) << level.distance;
    }
    // A system of the aliens, 10 parsecs from their home star and 27 from Sol.
    alien.x = 25;
    place(gl_alien_home_index, 0, 10);
    EXPECT_EQ(gldb_det_navy_level(star), 1) << "follows from the distance to the owner's home star";
    EXPECT_EQ(gldb_det_raider_level(star), 5) << "follows from the distance to Sol";
}
