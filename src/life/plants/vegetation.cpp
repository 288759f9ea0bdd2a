#include "life/plants/vegetation.h"

#include <utility>

#include "base/utility.h"

VET_vegetation_db ve_planet_vegetation;

// Trees grow along -y. The finished model is turned by one of these angles about the x axis: then the tree
// stands along -z (on the ground) or +z (in a station).
constexpr int32_t ON_THE_GROUND = 270'000, IN_A_STATION = 90'000;

// Returns a random type from 0 to types - 1. `skipped` makes the trees of one planet differ: it's the number
// of random numbers that are drawn first and not used.
static int32_t choose_type(int32_t seed, int second_seed, int skipped, int types) {
    mt_seed_random(int32_t(uint32_t(seed) + uint32_t(second_seed) * 8'192));
    for (int i = 0; i < skipped; ++i) mt_random();
    return mt_random() % types;
}

void ve_create_planet_tree(int32_t hip, int body, int number, VET_vegetation_entry& design) {
    design.param.tree_type = choose_type(hip, body, number, VE_TREE_TYPES);
    constexpr float SCALE = 1;
    ve_create_tree(design, VE_RANDOMISE, ON_THE_GROUND, 0, 0, SCALE);
}

void ve_create_planet_plant(int32_t hip, int body, int number, VET_vegetation_entry& design) {
    // A planet has more trees than this. But the number must stay, because players know these plants.
    constexpr int SKIPPED_FOR_TREES = 10;
    design.param.tree_type = choose_type(hip, body, SKIPPED_FOR_TREES + number, VE_PLANT_TYPES);
    ve_create_plant(design, VE_RANDOMISE, ON_THE_GROUND, 0, 0);
}

void ve_init_planet_vegetation_db(VET_vegetation_db& table) {
    UT_TRACE("Initiating Vegetation");
    table.tree_count = table.plant_count = 0;
    for (VET_vegetation_entry& tree : table.trees) ve_release_design(tree);
    for (VET_vegetation_entry& plant : table.plants) ve_release_design(plant);
}

// Growing a tree is slow, so the call after it creates nothing and only counts the tree.
bool frve_add_vegetation_design(int32_t hip, int body, VET_vegetation_db& table) {
    if (table.tree_count < VE_PLANET_TREES) {
        VET_vegetation_entry& tree = table.trees[table.tree_count];
        if (tree.param.tree_type == VE_FREE)
            ve_create_planet_tree(hip, body, table.tree_count, tree);
        else
            ++table.tree_count;
        return false;
    }
    if (table.plant_count == VE_PLANET_PLANTS) return true;
    ve_create_planet_plant(hip, body, table.plant_count, table.plants[table.plant_count]);
    ++table.plant_count;
    return false;
}

void ve_create_planet_vegetation(int32_t hip, int body, VET_vegetation_db& table) {
    ve_init_planet_vegetation_db(table);
    while (!frve_add_vegetation_design(hip, body, table)) {
    }
}

static void create_system_tree(int32_t seed, int j, int32_t x_angle, float scale, uint16_t rows[VE_LEVELS]) {
    VET_vegetation_entry design;
    for (int i = 0; i < VE_LEVELS; ++i) sp_release_model(rows[i]);
    design.param.tree_type = choose_type(seed, j, 0, VE_TREE_TYPES);
    ve_create_tree(design, VE_RANDOMISE, x_angle, 0, 0, scale);
    // `rows` keeps the new models: ve_release_design doesn't free them.
    for (int i = 0; i < VE_LEVELS; ++i) std::swap(rows[i], design.lods[i].poly_index);
    ve_release_design(design);
}

void ve_create_station_tree(int32_t seed, int j, uint16_t rows[VE_LEVELS]) {
    constexpr float SCALE = 1.5f;
    create_system_tree(seed, j, IN_A_STATION, SCALE, rows);
}

void ve_create_building_tree(int32_t seed, int j, uint16_t rows[VE_LEVELS], float scale) {
    create_system_tree(seed, j, ON_THE_GROUND, scale, rows);
}
