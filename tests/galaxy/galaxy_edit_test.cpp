// The star-system editor: how it changes the bodies of a system, and whether saved systems load unchanged.
#include "galaxy/galaxy_edit.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

#include "base/utility.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit_load.h"
#include "planets/planet_texture.h"
#include "planets/texture/texture_utility.h"
#include "scenes/editor.h"
#include "scenes/galaxy.h"
#include "support/own_folder.h"

// Each test has a folder of its own with Sol's system file, and begins with Sol's system in the editor.
struct galaxy_edit : testing::Test {
    static constexpr int PROXIMA = 70'890;         // Hipparcos number
    static constexpr int GAS_GIANT = 0, ROCK = 3;  // types of planets
    // Body numbers at Sol
    static constexpr int SUN = 0, MERCURY = 1, VENUS = 2, EARTH = 3, JUPITER = 5, SATURN = 6, URANUS = 7,
                         LUNA = 10;
    static inline const char* const SOL_FILE = "galaxy/systems/hip_0.txt";
    static void SetUpTestSuite() { scene_start_galaxy(); }
    Own_folder folder;
    void SetUp() override {
        std::filesystem::create_directories("galaxy/systems");
        std::filesystem::copy(folder.before / SOL_FILE, SOL_FILE);
        gledld_load_system_files();
        load(gl_sol_index);
    }
    // Puts the system of this star into the editor.
    static void load(int star) {
        sl_generate_solar_system(star, gl_planets, gl_preview_sun, gl_first_moon, gl_planet_count, 0,
                                 SL_PREVIEW);
    }
    // Returns the first body with this name, or the last body if none has it.
    static const PLT_planet& named(const std::string& name) {
        return *std::find_if(gl_planets, gl_planets + gl_planet_count - 1,
                             [&](const PLT_planet& body) { return body.name == name; });
    }
};

// Deleting or adding a planet shifts the numbers of all later bodies. Luna is body 10 and circles body 3,
// Charon is body 19 and circles body 9.
TEST_F(galaxy_edit, moons_keep_their_planets_and_gas_giants_are_renumbered) {
    ASSERT_FALSE(gled_delete_body(MERCURY));  // null: no error
    EXPECT_EQ(std::pair(named("Luna").body_id, named("Luna").parent), std::pair(9, 2));
    EXPECT_EQ(std::pair(named("Charon").body_id, named("Charon").parent), std::pair(18, 8));
    ASSERT_FALSE(gled_add_planet(1, GAS_GIANT));
    EXPECT_EQ(std::pair(named("Luna").body_id, named("Luna").parent), std::pair(10, 3));
    EXPECT_EQ(gl_planets[1].gas_giant_no, 0);
    EXPECT_EQ(named("Jupiter").gas_giant_no, 1);
    EXPECT_EQ(named("Neptune").gas_giant_no, 4);

    load(gl_sol_index);
    ASSERT_FALSE(gled_add_moon(SATURN, 1, PL_RED_DESERT));  // becomes Saturn's first moon, before Titan
    EXPECT_EQ(named("").body_id, 15) << "the new moon, which has no name yet";
    EXPECT_EQ(std::pair(named("Titan").body_id, named("Titan").moon_no), std::pair(16, 2));
    EXPECT_EQ(std::pair(named("Rhea").body_id, named("Rhea").moon_no), std::pair(17, 3));
}

// A refused change returns its reason as text. A system has at most nine planets, six of them gas giants, and
// the moons of a planet are numbered without gaps.
TEST_F(galaxy_edit, refused_changes_leave_the_system_alone) {
    const std::string before = scene_list_edited_system();
    EXPECT_STREQ(gled_delete_body(EARTH), "Planet's moons must be deleted first");
    EXPECT_STREQ(gled_delete_body(SUN), "Cannot delete Sun");
    EXPECT_STREQ(gled_delete_body(20), "Unrecognised Planet");  // the last body is 19
    EXPECT_STREQ(gled_add_planet(0, ROCK), "Cannot add a Sun");
    EXPECT_STREQ(gled_add_planet(1, ROCK), "Out of Sequence Main Planet") << "a tenth planet";
    EXPECT_STREQ(gled_add_moon(SUN, 1, GLED_SMALL_ROCK), "Cannot add a Moon to the Sun");
    const struct {
        int planet, place;  // place: number among the planet's moons, from 1
    } wrong_moons[] = {
        {URANUS, 3},   // Uranus has one moon, so the next must be number 2
        {URANUS, 0},   // the first moon has number 1, not 0
        {EARTH, 2},    // a rocky planet can have only one moon
        {JUPITER, 1},  // Jupiter already has three moons, as many as a gas giant can have
        {LUNA, 1},     // a moon can't have moons
    };
    for (const auto& [planet, place] : wrong_moons)
        EXPECT_STREQ(gled_add_moon(planet, place, GLED_SMALL_ROCK), "Out of Sequence Moon")
            << planet << " " << place;
    EXPECT_EQ(scene_list_edited_system(), before);

    // Makes room for other planets. Deletes the body with the highest number first, because a deletion
    // changes the numbers of all later bodies.
    for (int body : {LUNA, EARTH, VENUS, MERCURY}) ASSERT_FALSE(gled_delete_body(body));
    EXPECT_STREQ(gled_add_planet(gl_first_moon + 1, ROCK), "Out of Sequence Main Planet")
        << "among the moons";
    for (int i = 0; i < 2; ++i) ASSERT_FALSE(gled_add_planet(1, GAS_GIANT));
    EXPECT_STREQ(gled_add_planet(1, GAS_GIANT), "Out of Sequence Main Planet") << "a seventh gas giant";
}

// Makes one random change in the editor: adds or deletes a body, or sets a body's details or ring. Values are
// the least or the greatest that the editor's pages allow.
static void edit_at_random(std::minstd_rand& random) {
    const auto draw = [&](int count) { return int(random() % unsigned(count)); };  // from 0 to count - 1
    const auto draw_limit = [&](auto least, auto greatest) { return draw(2) ? least : greatest; };
    // The types that the player can choose for a new body. Moons of rocky planets are always small rocks, and
    // a gas giant can't be a moon.
    constexpr int TYPES[] = {GLED_SMALL_ROCK, PL_RED_ROCK, PL_RED_DESERT, PL_LIFE, galaxy_edit::GAS_GIANT};
    PLT_planet& body = gl_planets[1 + draw(gl_planet_count - 1)];
    const bool giant = pl_is_gas_giant(body.type);
    const int step = draw(5);
    if (step == 0) gled_add_planet(1 + draw(gl_first_moon), TYPES[draw(5)]);
    if (step == 1 && gled_can_add_moon(body)) {
        ASSERT_FALSE(gled_add_moon(body.body_id, 1 + draw(body.moon_count + 1), TYPES[giant ? draw(4) : 0]));
    }
    if (step == 2 && gl_planet_count > 2) gled_delete_body(body.body_id);
    if (step == 3) {
        const GLEDT_limits limits = gled_det_limits(body);
        GLEDT_details details = gled_get_details(body);
        details.radius = draw_limit(limits.least_radius, limits.greatest_radius);
        details.cities = draw_limit(0, limits.cities);
        details.towns = draw_limit(0, limits.towns);
        details.volcanoes = draw_limit(0, limits.volcanoes);
        snprintf(details.name, sizeof details.name, "World %d", draw(100));
        snprintf(details.settlements[draw(9)], sizeof details.name, "Port %d", draw(100));
        gled_set_details(body, details);
    }
    if (step == 4 && giant) {
        const float from = GLED_RING_FROM * body.radius, to = GLED_RING_TO * body.radius;
        constexpr float WIDTH = GLED_LEAST_RING_WIDTH;
        gled_set_ring(body, {.present = true,
                             .inner = draw_limit(from, to - WIDTH),
                             .outer = draw_limit(from + WIDTH, to),
                             .colours = {1, 2, 3}});
    }
}

// Changes, saves and loads the systems of 200 stars. Three of four stars are at most 700 places from Sol in
// the list of stars. Every fourth is chosen at random from the whole list.
TEST_F(galaxy_edit, systems_edited_at_random_load_as_they_were_saved) {
    std::minstd_rand random(1);
    std::vector<PLT_planet> edited;
    for (int i = 0; i < 200; ++i) {
        const int star = i % 4 ? gl_sol_index + (i - 100) * 7 : int(random() % unsigned(gl_star_count));
        SCOPED_TRACE(gl_galaxy_db[star].hip);
        load(star);
        for (int step = 0; step < 30; ++step) edit_at_random(random);
        edited.assign(gl_planets, gl_planets + gl_planet_count);
        const int first_moon = gl_first_moon;
        ASSERT_STREQ(gled_save_system(), nullptr);
        load(star);
        ASSERT_EQ(gl_planet_count, int(edited.size()));
        ASSERT_EQ(gl_first_moon, first_moon);
        // Returns the values that a system file keeps. In systems that nobody owns, settlements don't count:
        // the game removes them when it loads the system.
        const auto kept = [](const PLT_planet& b) {
            const bool owned = b.race != SL_UNOWNED;
            return std::tuple(b.body_id, b.type, b.parent, b.parent_radius, b.moon_no, b.moon_count,
                              b.gas_giant_no, b.radius, b.ring * int(b.ring_inner),
                              b.ring * int(b.ring_outer), b.volcano_count, owned * b.city_count,
                              owned * b.base_count);
        };
        for (int n = 1; n < gl_planet_count; ++n) {
            const PLT_planet &was = edited[size_t(n)], &is = gl_planets[n];
            ASSERT_EQ(kept(is), kept(was));
            // A body without a name of its own is called by its body number ("4"). The editor has changed the
            // numbers of some bodies, but such a name is only brought up to date when the system is loaded.
            // So compare only real names.
            ASSERT_TRUE(!isalpha(was.name[0]) || !strcmp(is.name, was.name)) << is.name;
            for (int k = 0; k < is.city_count + is.base_count; ++k)
                ASSERT_TRUE(!was.cities[k].name[0] || !strcmp(is.cities[k].name, was.cities[k].name)) << k;
        }
    }
}

TEST_F(galaxy_edit, stations_stay_when_a_system_is_saved) {
    const auto list_stations = [] {
        std::vector<int> types;
        for (int i = 1; i < gl_planet_count; ++i) types.push_back(gl_planets[i].station_type);
        return types;
    };
    for (int star = gl_sol_index; star < gl_sol_index + 300; star += 3) {
        load(star);
        const std::vector<int> stations = list_stations();
        // Writes back the unchanged details of every second body, as a click on "APPLY SETTINGS" does.
        for (int i = 1; i < gl_planet_count; ++i)
            if (i % 2) gled_set_details(gl_planets[i], gled_get_details(gl_planets[i]));
        ASSERT_STREQ(gled_save_system(), nullptr);
        load(star);
        EXPECT_EQ(list_stations(), stations) << gl_galaxy_db[star].hip;
    }
}

// By default a gas giant with a ring has a station, and one without a ring has none. The test chooses the
// opposite in the editor.
TEST_F(galaxy_edit, a_chosen_station_is_saved_even_where_the_game_would_choose_otherwise) {
    for (const bool wanted : {true, false}) {  // should the giant have a station?
        SCOPED_TRACE(wanted);
        load(gldb_find_hip_id(PROXIMA));
        PLT_planet& giant = *std::find_if(gl_planets, gl_planets + gl_planet_count, [](const PLT_planet& b) {
            return pl_is_gas_giant(b.type) && b.station_type != -1;
        });
        const int number = giant.body_id;
        GLEDT_ring ring = gled_get_ring(giant);
        ring.present = !wanted;
        gled_set_ring(giant, ring);
        GLEDT_details details = gled_get_details(giant);
        details.station = wanted;
        gled_set_details(giant, details);
        ASSERT_STREQ(gled_save_system(), nullptr);
        load(gldb_find_hip_id(PROXIMA));
        EXPECT_EQ(gl_planets[number].station_type != -1, wanted);
    }
}

// Two systems that a file can't hold: the nebula of the first one uses a texture template whose name contains
// a blank, and the second one has no planets.
TEST_F(galaxy_edit, a_system_that_could_not_be_loaded_again_is_not_saved) {
    const auto size = std::filesystem::file_size(SOL_FILE);
    TXT_template& nebula = tx_nebula_temp.templates[1];
    const char letter = std::exchange(nebula.name[2], ' ');
    gl_planets[0].nebula_temp = 1;
    EXPECT_TRUE(strstr(gled_save_system(), "has a blank"));
    nebula.name[2] = letter;

    while (gl_planet_count > 1) ASSERT_FALSE(gled_delete_body(gl_planet_count - 1));
    EXPECT_STREQ(gled_save_system(), "System Verification Failed");
    EXPECT_EQ(std::filesystem::file_size(SOL_FILE), size) << "the old file has changed";
}

TEST_F(galaxy_edit, saving_over_a_folder_reports_that_the_file_was_not_closed) {
    std::filesystem::remove(SOL_FILE);
    std::filesystem::create_directory(SOL_FILE);
    EXPECT_STREQ(gled_save_system(), "FAILED TO CLOSE SYSTEM FILE");
}
