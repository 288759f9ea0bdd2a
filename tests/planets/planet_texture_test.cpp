// Textures of planets and suns: how a body chooses its template, and what is painted.
#include "planets/planet_texture.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "base/utility.h"
#include "galaxy/galaxy_db.h"
#include "planets/nebula.h"
#include "planets/planet.h"
#include "planets/texture/texture_utility.h"
#include "scenes/galaxy.h"
#include "scenes/game_folder.h"
#include "support/own_folder.h"

// Each test has a body of Sol's system, and a texture of 64 x 64 pixels to paint. `pixels` is the memory of
// `texture`.
struct planet_texture : testing::Test {
    static void SetUpTestSuite() {
        scene_start_galaxy();
        txut_init_painters();
    }
    std::vector<uint32_t> pixels = std::vector<uint32_t>(64 * 64);
    BMT_texture texture = {
        .width = 64, .height = 64, .flags = 0, .pixels = pixels.data(), .path = "", .texture = nullptr};
    PLT_planet body;
    planet_texture() {
        pl_clear_planet(body);
        body.star_index = gl_sol_index;
        body.hip_id = 0;
        body.body_id = 3;
    }
    ~planet_texture() { d3d_release_texture(texture.texture); }
};

// A body's texture is painted from a template (text_temp) and a random seed (text_seed). If the body's record
// doesn't have them yet, they are chosen first, always in the same way.
TEST_F(planet_texture, a_body_has_the_same_texture_at_every_visit) {
    pltx_create_life_planet_text(body, texture);
    const int chosen = body.text_temp, seed = body.text_seed;
    EXPECT_EQ(seed, body.body_id * SL_BODY_SEED_STEP);
    EXPECT_TRUE(chosen >= 0 && chosen < tx_life_planet_temp.count);
    const std::vector<uint32_t> first = pixels;
    mt_random();  // the texture must not depend on the state of the random generator
    body.text_temp = body.text_seed = -1;
    pltx_create_life_planet_text(body, texture);
    EXPECT_EQ(body.text_temp, chosen);
    EXPECT_EQ(pixels, first);

    // The files of star systems can choose another template for a body.
    body.text_temp = (chosen + 1) % tx_life_planet_temp.count;
    pltx_create_life_planet_text(body, texture);
    EXPECT_EQ(body.text_temp, (chosen + 1) % tx_life_planet_temp.count);
    EXPECT_NE(pixels, first);
}

TEST_F(planet_texture, a_temperate_planet_has_blue_seas_and_green_land) {
    const auto& all = tx_life_planet_temp;
    const TXT_template* temperate =
        std::find_if(all.templates, all.templates + all.count,
                     [](const TXT_template& t) { return std::string(t.name) == "life01_temperate"; });
    ASSERT_NE(temperate, all.templates + all.count);
    txut_create_text_map(*temperate, texture, body.body_id * SL_BODY_SEED_STEP);
    int blue = 0, green = 0;
    for (const uint32_t p : pixels) {
        const int r = int(p >> 16 & 255), g = int(p >> 8 & 255), b = int(p & 255);
        blue += b > g && b > 2 * r;
        green += g > r && g > b;
    }
    EXPECT_GT(blue, 64 * 64 / 4);
    EXPECT_GT(green, 64 * 64 / 10);
}

// Lets the game paint the texture of a body. Then paints the template that the body's type should use, and
// expects the same pixels. For numbers that aren't types of bodies, nothing must be painted.
TEST_F(planet_texture, every_type_of_body_is_painted_from_its_own_templates) {
    enum { GIANT, ROCK, LIFE, DESERT, SUN, NONE };
    const struct {
        int type, kind;
    } cases[] = {{0, GIANT},  {2, GIANT}, {3, ROCK}, {5, ROCK}, {6, LIFE},  {7, DESERT},
                 {8, DESERT}, {9, NONE},  {20, SUN}, {26, SUN}, {27, NONE}, {255, NONE}};
    constexpr int SLOT = 122;     // a texture slot of planets
    bm_textures[SLOT] = texture;  // what is painted into this texture arrives in `pixels`
    for (const auto& c : cases) {
        std::fill(pixels.begin(), pixels.end(), 0x123456);
        body.type = uint8_t(c.type);
        body.texture_slot = SLOT;
        body.text_temp = 0;  // paint from the first template for this type of body
        body.text_seed = 0;
        pltx_create_system_texts(&body, 1);
        const std::vector<uint32_t> by_game = pixels;
        if (c.kind == NONE) {
            EXPECT_EQ(std::count(by_game.begin(), by_game.end(), 0x123456u), 64 * 64) << c.type;
            continue;
        }
        const TXT_template* wanted[] = {tx_gas_planet_temp.templates, tx_rock_planet_temp.templates,
                                        tx_life_planet_temp.templates, tx_desert_planet_temp.templates,
                                        &tx_sun_temp[c.kind == SUN ? c.type - PL_FIRST_SUN : 0]};
        // Planets are painted with the seed text_seed, which is 0 here. Suns ignore text_seed: their seed
        // follows from the star and the body number.
        const int32_t seed = c.kind == SUN ? pl_det_planet_seed(body) : 0;
        txut_create_text_map(*wanted[c.kind], texture, seed);  // paints into `pixels` again
        EXPECT_EQ(pixels, by_game) << c.type;
    }
    d3d_release_texture(bm_textures[SLOT].texture);
    bm_textures[SLOT] = {};
}

// Lists the templates that the game chooses for the planets and nebulae of 50 stars. Then adds a template
// file to each folder, deletes another file, and loads the folders again. The list must stay the same: the
// game never chooses an added template, and replaces a deleted one by a plain template with the same name.
TEST_F(planet_texture, template_files_that_players_add_or_delete_change_no_planet) {
    constexpr int SLOT = 122;
    bm_textures[SLOT] = texture;
    body.texture_slot = SLOT;
    const TXT_template_list* const lists[] = {&tx_gas_planet_temp, &tx_rock_planet_temp, &tx_life_planet_temp,
                                              &tx_desert_planet_temp, &tx_nebula_temp};
    const auto list_pictures = [&] {  // returns the names of the chosen templates
        std::vector<std::string> names;
        for (body.hip_id = 1; body.hip_id <= 50; ++body.hip_id) {
            for (const int type : {0, 3, 6, 7}) {
                body.type = uint8_t(type);
                body.seed = body.seed2 = body.gas_seed = body.gas_seed2 = body.text_temp = -1;
                pltx_create_system_texts(&body, 1);
                names.push_back(pltx_det_templates(type)->templates[body.text_temp].name);
            }
            mt_seed_random(body.hip_id);
            names.push_back(tx_nebula_temp.templates[nb_choose_template()].name);
        }
        return names;
    };
    const std::vector<std::string> pictures = list_pictures();
    const Own_folder folder;
    std::filesystem::current_path(folder.before);
    ASSERT_TRUE(scene_enter_game_folder(folder.path));
    std::vector<std::string> own_names;
    for (const TXT_template_list* list : lists) {
        TXT_template own = list->templates[0];
        // Shortens the name: "life01_temperate" would become "life". So the name sorts before the names of
        // the game's templates.
        own.name[4] = 0;
        own_names.push_back(own.name);
        const std::string begins = std::string(list->folder) + "/temp_";
        ut_save_file((begins + own.name + ".tmp").c_str(), &own, sizeof own);
        std::filesystem::remove(begins + list->templates[1].name + ".tmp");
    }
    txut_load_templates();
    EXPECT_EQ(list_pictures(), pictures);
    // The file of a star system can name the template for a body. pltx_find_template must also find the
    // templates that were added here.
    for (size_t i = 0; i < own_names.size(); ++i) {
        const int found = pltx_find_template(*lists[i], own_names[i].c_str());
        ASSERT_NE(found, -1);
        EXPECT_EQ(lists[i]->templates[found].name, own_names[i]);
    }
    std::filesystem::current_path(folder.before);
    txut_load_templates();
    d3d_release_texture(bm_textures[SLOT].texture);
    bm_textures[SLOT] = {};
}
