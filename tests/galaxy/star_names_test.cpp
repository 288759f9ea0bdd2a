// Names of stars and bodies: finding a star by the name that the player types, and choosing the name to show.
#include "galaxy/star_names.h"

#include "base/utility.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "scenes/galaxy.h"

TEST(star_names, a_typed_name_finds_its_star) {
    scene_start_galaxy();
    const struct {
        const char* typed;
        int hip;  // Hipparcos number of the star that should be found, -1 for none
    } cases[] = {
        {"sol", 0},
        {"  SOL ", 0},
        {"Sirius", 32349},
        {"32349", 32349},
        {"HD 48915", 32349},
        {"hd48915", 32349},
        {"alpha canis majoris", 32349},
        {"61 Cygni", 104217},
        {"61 cygni a", 104217},
        {"Menkar", 14135},  // not the star "Men"
        {"men", 71680},
        {"17 tauri", 17499},          // "tau" isn't the Greek letter here
        {"54 piscium", 3093},         // "pi" isn't the Greek letter here
        {"proxima centauri", 70890},  // "xi" isn't the Greek letter here
        {"alphacentauri", 71683},
        {"65535 cygni", -1},    // 65535 is GL_NO_NUMBER: stars without a number must not match
        {"hd 4294967295", -1},  // as an int32_t this is -1, which means that a star has no HD number
        {"", -1},
        {"nowhere", -1},
    };
    for (const auto& c : cases) {
        const int star = gldb_find_star_name(c.typed);
        EXPECT_EQ(star == -1 ? -1 : gl_galaxy_db[star].hip, c.hip) << c.typed;
    }
}

TEST(star_names, a_star_shows_the_best_known_of_its_names) {
    GLT_galaxy_db star = {};
    star.hip = 7;
    // The star has no number in any other catalogue.
    star.hd = -1;
    star.dm = GL_NO_DM;
    star.flamsteed = star.bayer_no = star.constellation = star.greek = GL_NO_NUMBER;
    char text[GL_STAR_NAME_SIZE];
    const auto name = [&] {
        gldb_det_star_name(star, text);
        return std::string(text);
    };
    // The star gets one kind of name after the other, from the least known kind to the best known. Each new
    // name must be shown immediately.
    EXPECT_EQ(name(), "Hi7");
    star.hd = 48915;
    EXPECT_EQ(name(), "HD48915");
    // Number 748 in zone -38 of the Cordoba catalogue ("CD"). Bit 31 is the sign of the zone, and 2 stands
    // for the catalogue.
    star.dm = 1u << 31 | 2 << 29 | 38 << 16 | 748;
    EXPECT_EQ(name(), "CD-38 0748");
    star.constellation = 31;  // Cygnus
    EXPECT_EQ(name(), "CD-38 0748") << "the constellation alone is no name";
    star.flamsteed = 61;
    EXPECT_EQ(name(), "61 Cygni ");
    star.greek = 15;  // Pi
    EXPECT_EQ(name(), "Pi Cygni ");
    star.bayer_no = 5;
    EXPECT_EQ(name(), "Pi 5 Cygni ");
    ut_copy_text(star.name, sizeof star.name, "Swan");
    EXPECT_EQ(name(), "Swan");
}

// The game shows the name of the star, the number of the planet, and the body's own name. A name that begins
// with a digit isn't shown, because it is only a number. A moon gets a letter behind the number of its
// planet: Rhea is the second moon of planet 6, so it is "6B".
TEST(star_names, bodies_are_named_after_their_star) {
    scene_start_galaxy();
    const struct {
        int body, parent, moon;    // body number; for a moon also its planet, and its number among the moons
        const char *name, *shown;  // the body's own name, and the expected text
    } cases[] = {
        {3, 0, 0, "Earth", "SOL 3 ( Earth)"}, {3, 0, 0, "3", "SOL 3"}, {16, 6, 2, "Rhea", "SOL 6B ( Rhea)"}};
    for (const auto& c : cases) {
        static PLT_planet body;
        body.body_id = c.body;
        body.parent = c.parent;
        body.moon_no = c.moon;
        ut_copy_text(body.name, sizeof body.name, c.name);
        char text[GL_PLANET_NAME_SIZE];
        gldb_det_planet_name(gl_sol_index, body, text);
        EXPECT_STREQ(text, c.shown);
    }
}
