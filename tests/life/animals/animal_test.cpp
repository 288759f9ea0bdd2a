// Designs of animals: the same seed always gives the same animal, no part of it is missing, and deleting a
// design also deletes its models.
#include <gtest/gtest.h>
#include <algorithm>
#include <set>

#include "device/picture/bmp_list.h"
#include "support/files.h"
#include "support/menagerie.h"
#include "support/models.h"
#include "support/own_folder.h"
#include "support/shipyard.h"

namespace {

struct animal : Menagerie {};

// Returns the radius of the animal while it runs.
float det_running_radius(SDANT_animal& made) {
    return rnan_det_animal_extent(made, SDAN_RUN).radius;
}

// Players know the animals of their planets, so these must stay as they are.
constexpr int STAR = 12345, PLANET = 2;

TEST_F(animal, a_planet_always_has_the_same_types_of_animals) {
    std::string types;  // a digit for each of the 15 animals: its SDANT_type
    for (int i = 0; i < SDAN_PLANET_ANIMALS; ++i) types += char('0' + create(STAR, PLANET, i).type);
    EXPECT_EQ(types, "201332132554444");
}

TEST_F(animal, a_planet_always_has_animals_of_the_same_size) {
    const struct {
        int number, texture, parts;
        float body_length, standing_height;
        int32_t next_random;  // the first random number after the animal has been created
    } cases[] = {
        {12, 61, 25, 29.25f, 30.16f, 1830250701}, {0, 57, 27, 27.00f, 31.18f, 2027372045},
        {1, 60, 27, 29.25f, 30.26f, 2134668500},  {2, 58, 31, 29.25f, 30.28f, 447684309},
        {3, 60, 56, 24.00f, 21.61f, 447684309},   {9, 62, 31, 23.25f, 24.54f, 551838348},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.number);
        const SDANT_animal& made = create(STAR, PLANET, c.number);
        EXPECT_EQ(mt_random(), c.next_random);
        EXPECT_EQ(design.texture, c.texture);
        EXPECT_EQ(made.part_count, c.parts);
        EXPECT_EQ(design.body.length, c.body_length);
        EXPECT_NEAR(sdan_standing_height(made), c.standing_height, 0.005);
    }
}

TEST_F(animal, an_animal_of_an_unknown_type_becomes_a_biped) {
    constexpr int UNKNOWN = 17;
    EXPECT_EQ(compose(UNKNOWN).type, SDAN_BIPED);
}

// Expects that the model of this part of an animal has the animal's texture and isn't inside out. Feet must
// not be too large.
void expect_faultless_model(const SDT_component& part) {
    const INT_d3d_poly_def* model = sp_find_model(part.mesh);
    ASSERT_TRUE(model);
    EXPECT_EQ(model->texture, Menagerie::design.texture);
    // The volume of a model that is inside out is negative. Flat feathers have a volume of 0.
    EXPECT_GT(det_volume(*model), -0.01);
    if (part.type == SDAN_PART_FOOT) {
        EXPECT_LT(model->radius, Menagerie::design.body.length / 2) << "the foot is too large";
    }
}

// Creates 120 animals of all types. Only the trunk of an animal may be rigid: all other parts need an
// animation for each motion, such as walking.
TEST_F(animal, every_part_has_a_model_and_an_animation_for_each_motion) {
    const Own_folder folder;
    const Error_log log;
    const std::string empty = log.text();
    for (int seed = 0; seed < 120; ++seed) {
        const SDANT_animal& made = compose(seed % SDAN_TYPES, seed);
        for (int i = 0; i < made.part_count; ++i) {
            const SDT_component& part = made.parts[i];
            SCOPED_TRACE(testing::Message() << "seed " << seed << " part " << part.type);
            expect_faultless_model(part);
            for (const SDANT_motion& motion : made.motions)
                EXPECT_TRUE(motion.animations[sdan_region_of(part)] || part.type == SDAN_PART_BODY);
        }
    }
    EXPECT_EQ(log.text(), empty);
}

// Creates an insect, and then creates and deletes the animals of a hundred planets, each at another star
// (`hip` is the star's number). The insect must keep its models meanwhile.
TEST_F(animal, the_animals_of_a_hundred_planets_leave_no_models_behind) {
    SDANT_animal& insect = compose(SDAN_INSECT);
    const int parts = insect.part_count;
    const float radius = det_running_radius(insect);
    const int before = count_models();
    for (int hip = 1; hip <= 100; ++hip) {
        // To save time, only every 20th planet gets all its animals. The others get the animals 0, 7 and 14.
        const int step = hip % 20 == 0 ? 1 : 7;
        for (int i = 0; i < SDAN_PLANET_ANIMALS; i += step)
            sdan_create_planet_animal(hip, 3, i, sdan_animal_db.designs[i]);
        // An animal of planet 4 takes the place of planet 3's first animal, whose models must be freed.
        sdan_create_planet_animal(hip, 4, 0, sdan_animal_db.designs[0]);
        sdan_clear_animal_db(sdan_animal_db);
        ASSERT_EQ(count_models(), before);
    }
    EXPECT_EQ(insect.part_count, parts);
    EXPECT_EQ(det_running_radius(insect), radius);
}

TEST_F(animal, a_scaled_animal_keeps_its_shape) {
    for (int type = 0; type < SDAN_TYPES; ++type) {
        SDANT_animal& made = compose(type);
        const SDANT_animal before = made;
        const auto det_foot_size = [&made] {
            return sp_find_model(placed(made, SDAN_BACK_LIMBS, SDAN_PART_FOOT).mesh)->radius;
        };
        const float radius = det_running_radius(made), foot_size = det_foot_size();
        sdan_scale_animal(design, 2);  // `made` is the animal of this design
        EXPECT_FLOAT_EQ(det_running_radius(made), 2 * radius);
        EXPECT_FLOAT_EQ(det_foot_size(), 2 * foot_size);
        EXPECT_FLOAT_EQ(made.radius, 2 * before.radius);
        EXPECT_FLOAT_EQ(sdan_standing_height(made), 2 * sdan_standing_height(before));
    }
}

// The animals have six skins, and their folder has six files. The game can load these files again in a random
// order, so that the animals swap their skins. Tries this first with a folder that has one file too few: the
// old skins must stay where they are.
TEST_F(animal, skins_are_shuffled_if_there_are_enough_files) {
    const auto skins = [] {
        std::vector<std::string> paths;
        for (int i = 0; i < BM_ANIMAL_SKINS; ++i) paths.push_back(bm_textures[BM_ANIMAL_SKIN_SLOT + i].path);
        return paths;
    };
    const std::vector<std::string> before = skins();
    {
        const Own_folder folder;
        for (int i = 1; i < BM_ANIMAL_SKINS; ++i)
            write_text("textures/animals/" + std::to_string(i) + ".bmp", "");
        sdan_load_animal_textures();
        EXPECT_EQ(skins(), before);
    }
    mt_seed_random(5);
    sdan_load_animal_textures();
    EXPECT_NE(skins(), before);
    EXPECT_TRUE(std::ranges::is_permutation(skins(), before));
}

}  // namespace
