// Files with texture templates: how they are read, checked and saved.
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "base/maths.h"
#include "base/utility.h"
#include "planets/texture/texture_utility.h"
#include "support/own_folder.h"

namespace fs = std::filesystem;

// Returns the bytes of a file.
static std::string read(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Returns a template that passes all checks.
static TXT_template make_good() {
    TXT_template t;
    txut_make_plain_template(t, "good", 0x102030, 0xffffff);
    return t;
}

// Each test has an empty list for templates of the type TX_TERRAIN (the ground of planets). It has room for
// five templates, which are read from the folder "templates".
struct texture_files : testing::Test {
    static constexpr int OK = 0, FAILED = 1;  // results of loading and saving
    TXT_template pool[5];
    TXT_template_list list = {"templates", 5, TX_TERRAIN, pool, 0};
};

// The file of a star system may name a template by the beginning of its name. So no name may be the beginning
// of another.
static void expect_distinct_names(const TXT_template_list& list) {
    for (int i = 0; i < list.count; ++i)
        for (int k = 0; k < list.count; ++k) {
            const std::string_view name = list.templates[i].name, other = list.templates[k].name;
            EXPECT_TRUE(i == k || !other.starts_with(name)) << name;
        }
}

TEST_F(texture_files, all_templates_of_the_game_can_be_loaded) {
    mt_init_tables();
    txut_init_painters();
    txut_load_templates();
    const struct {
        const TXT_template_list& list;
        int least;  // how many templates the list must have at least
    } cases[] = {{tx_life_planet_temp, 8}, {tx_desert_planet_temp, 8}, {tx_rock_planet_temp, 8},
                 {tx_gas_planet_temp, 8},  {tx_nebula_temp, 8},        {tx_planet_atmos_temp, 6}};
    for (const auto& c : cases) {
        EXPECT_GE(c.list.count, c.least) << c.list.folder;
        size_t files = 0;
        for (const auto& entry : fs::directory_iterator(c.list.folder)) files += entry.is_regular_file();
        EXPECT_EQ(size_t(c.list.count), files);
        expect_distinct_names(c.list);
    }
    for (const TXT_template& t : tx_sun_temp) EXPECT_TRUE(strstr(t.name, "_star")) << t.name;
}

// On solid planets, the noise of the texture is also the height of the ground. Computes this noise for each
// template and 20 seeds, at 2,000 points that are spread evenly over the planet.
TEST_F(texture_files, planets_have_sea_and_ground_to_build_on) {
    mt_init_tables();
    txut_init_painters();
    txut_load_templates();
    constexpr int SEEDS = 20, POINTS = 2'000;
    static TXT_generator g;
    static TXT_noise_table table;
    for (const TXT_template_list* list : {&tx_life_planet_temp, &tx_desert_planet_temp, &tx_rock_planet_temp})
        for (int i = 0; i < list->count; ++i) {
            const TXT_template& t = list->templates[i];
            const TXT_settings& s = t.layers[0].settings;
            double all_land = 0;
            for (int seed = 0; seed < SEEDS; ++seed) {
                txut_set_temp_generator(t, seed * 8'192 + 777, g, table);
                g.raw_output = 1;
                int land = 0, high = 0;    // points on land, and points as high as rock or snow
                double highest_noise = 0;  // of all points
                for (int k = 0; k < POINTS; ++k) {
                    // The points lie on a spiral from pole to pole. From one to the next the spiral turns by
                    // the golden angle, 2.399963 radians, which spreads them evenly.
                    const double y = 1 - (2 * k + 1.0) / POINTS, r = sqrt(1 - y * y), turn = k * 2.399963;
                    const float height = txgn_det_fractal_noise(float(r * cos(turn) + 1), float(y + 1),
                                                                float(r * sin(turn) + 1), 0, g, table);
                    land += height >= s.start_beach;
                    high += height >= s.start_rock;
                    highest_noise = std::max(highest_noise, double(height));
                }
                all_land += double(land) / POINTS / SEEDS;
                EXPECT_GT(land - high, POINTS / 10) << t.name << " has no room for cities, seed " << seed;
                EXPECT_GT(high, POINTS / 100) << t.name << " has no room for mountain towns, seed " << seed;
                // A mountain's height grows with the square of how far its noise exceeds that of the sea. If
                // there is noise above 1, the game divides all heights by the highest noise.
                const double above_sea = 2 * (highest_noise - 0.5);  // 0.5 is the noise at the sea
                const double highest_mountain = above_sea * above_sea / std::max(highest_noise, 1.0);
                constexpr double END_OF_AIR = 2;  // in units of PL_MOUNTAIN_HEIGHT, as is highest_mountain
                EXPECT_LT(highest_mountain, END_OF_AIR) << t.name << " seed " << seed;
            }
            EXPECT_GT(all_land, 0.25) << t.name;
            EXPECT_LT(all_land, 0.5) << t.name;
        }
}

// Each case makes a folder with three files: one with a fault, one that is too short, and a good one.
TEST_F(texture_files, bad_template_files_are_skipped) {
    const struct {
        const char* fault;  // for the message if the test fails
        void (*spoil)(TXT_template&);
    } cases[] = {
        {"stripes instead of terrain", [](TXT_template& t) { t.layers[0].type = TX_BANDS; }},
        {"too many colours", [](TXT_template& t) { t.layers[2].settings.band_count = 41; }},
        {"positions of colours that fall", [](TXT_template& t) { t.layers[0].bands[0].position = 2; }},
        {"no colour at the end", [](TXT_template& t) { t.layers[0].bands[1].position = 0.5f; }},
        {"colour out of range", [](TXT_template& t) { t.layers[0].bands[0].red = 1e9f; }},
        {"a frequency that isn't a number", [](TXT_template& t) { t.layers[1].settings.frequency = NAN; }},
        {"too wide", [](TXT_template& t) { t.layers[3].width = 0x10000; }},
        {"too many octaves", [](TXT_template& t) { t.layers[0].settings.octaves = 4'000'000'000u; }},
        {"endless name", [](TXT_template& t) { memset(t.name, 'x', sizeof t.name); }},
    };
    for (const auto& c : cases) {
        Own_folder folder;
        fs::create_directory("templates");
        TXT_template bad = make_good();
        c.spoil(bad);
        const TXT_template good = make_good();
        ut_save_file("templates/a.tmp", &bad, sizeof bad);
        ut_save_file("templates/b.tmp", &good, sizeof good - 1);  // a byte too short
        ut_save_file("templates/c.tmp", &good, sizeof good);
        txut_load_temp_files(list);
        EXPECT_EQ(list.count, 1) << c.fault;
        EXPECT_STREQ(pool[0].name, "good") << c.fault;
    }
}

TEST_F(texture_files, an_empty_folder_gives_a_default_template) {
    Own_folder folder;
    txut_load_temp_files(list);
    ASSERT_EQ(list.count, 1);
    EXPECT_TRUE(txut_check_template(pool[0]));
}

// The texture designer loads the file temp_earth.tmp and saves it as temp_good.tmp. Both files must have the
// same bytes, even in fields that the game doesn't use.
TEST_F(texture_files, loading_and_saving_a_template_changes_no_byte) {
    mt_init_tables();
    txut_init_painters();
    Own_folder folder;
    fs::create_directories("textures/templates");
    TXT_template t = make_good();  // its name is "good", like that of the saved file
    t.layers[1].reserved[5] = 0x12345678;
    t.steps[2].reserved[7] = 0x9abcdef0;
    t.layers[3].settings.chebyshev = t.layers[3].settings.unused1 = 1;
    ut_save_file("textures/templates/temp_earth.tmp", &t, sizeof t);
    const std::string before = read("textures/templates/temp_earth.tmp");
    EXPECT_EQ(before.size(), 5'936u) << "the size of the record in files";

    ut_copy_text(tx_work_temp.name, sizeof tx_work_temp.name, "earth");
    TXT_generator* layers = &tx_text_generators[1];  // generator 0 is for the finished texture
    ASSERT_EQ(txut_load_temp(tx_work_temp, layers, tx_blend_steps), OK);
    EXPECT_STREQ(tx_work_temp.name, "earth") << "the name of the file counts, not that in the record";
    ut_copy_text(tx_work_temp.name, sizeof tx_work_temp.name, "good");
    ASSERT_EQ(txut_save_temp(layers, tx_blend_steps), OK);
    EXPECT_EQ(read("textures/templates/temp_good.tmp"), before);
    EXPECT_EQ(txut_list_temp_files(), (std::vector<std::string>{"earth", "good"}));
}

// The texture designer works on tx_work_temp, whose name becomes a part of the file's name.
TEST_F(texture_files, names_with_paths_are_refused) {
    mt_init_tables();
    txut_init_painters();
    Own_folder folder;
    // The file of the name "a/b" would be temp_a/b.tmp. Make this folder, so that the file could be saved if
    // the name weren't refused.
    fs::create_directories("textures/templates/temp_a");
    TXT_generator* layers = &tx_text_generators[1];  // generator 0 is for the finished texture
    for (const char* name : {"", "a/b", "a\\b", ".hidden", "../x"}) {
        ut_copy_text(tx_work_temp.name, sizeof tx_work_temp.name, name);
        EXPECT_EQ(txut_save_temp(layers, tx_blend_steps), FAILED) << name;
        EXPECT_EQ(txut_load_temp(tx_work_temp, layers, tx_blend_steps), FAILED) << name;
    }
    int files = 0;
    for (const auto& entry : fs::recursive_directory_iterator(folder.path)) files += entry.is_regular_file();
    EXPECT_EQ(files, 0);
}
