// plant_shapes.cpp: the three types of small plant: how their parameters are chosen by chance, and how they
// grow. All ranges are tuned by eye.
//
// Some random numbers are drawn and not used. They must stay: without them, all later random numbers would
// change, and with them the plants of every planet.
#include "life/plants/tree_local.h"

enum { ROSETTE, STALKS, STEM };  // leaves on the ground; leaves on thin stalks; leaves around a stem

// ---- chance

static void ve_set_leaf_plant(VET_tree_param& plant) {
    plant.leaf_type = ve_choose_small_leaf();
    ve_set_leaf_breadth(plant);
    mt_random();  // unused: each ring of leaves sets its own leaf size
    ve_set_leaf_curls(plant);
}

static void choose_stalks(VET_tree_param& plant) {
    mt_random();                                 // unused
    mt_random();                                 // unused
    plant.branch_len = plant.branch_sht = 1.5f;  // a stalk is as long as the product of the two
    plant.branch_var = 0.1f;
    plant.branch_rad = float(mt_random_below(3) / 10.0 + 0.02);
    plant.branch_red = 1;
    plant.x_base = 10'000;  // without effect: stalks have no sub-branches
    plant.x_angle = mt_random_below(30'000) + 20'000;
    plant.max_recur = plant.side_recur = 1;  // no sub-branches
    mt_random();                             // unused
}

// Estimates the number of triangle vertices, usually much too low. At present nothing shows this number.
static int32_t estimate_vertices(const VET_tree_param& plant) {
    constexpr int LEAF = 8, STALK = 24, STEM_SEGMENT = 72;
    const int count = int(plant.main_branches);  // a rosette's rings of leaves, or the number of stalks
    if (plant.tree_type == ROSETTE) return plant.branch_max * LEAF * count;
    if (plant.tree_type == STEM) return plant.side_rings * LEAF * count + STEM_SEGMENT * plant.trunk_segments;
    const int leaves = count * count + count;  // on the stalks, and on the ground
    return LEAF * leaves + STALK * count;
}

void ve_randomise_plant(VET_tree_param& plant) {
    const int type = plant.tree_type == STALKS || plant.tree_type == STEM ? plant.tree_type : ROSETTE;
    plant = {};
    plant.tree_type = type;
    plant.bark_type = mt_random_below(9);
    plant.base_size = 2;
    plant.size = float(mt_random_below(40) / 20.0 + plant.base_size);
    plant.trunk_cyl_type = VE_CYL_8;
    plant.side_cyl_type = VE_CYL_3;
    plant.branch_cyl_type = type == ROSETTE ? VE_CYL_5 : VE_CYL_3;
    if (type == STEM) {
        plant.trunk_segments = uint8_t(mt_random_below(3) + 1);
        plant.trunk_taper = 0.7f;
        plant.trunk_length = float(mt_random_below(10) / 10.0 + 0.5);
    }
    plant.main_branches = uint32_t(mt_random_below(type == ROSETTE ? 3 : 4) + 3);
    plant.spread_evenly = 1;
    plant.branch_min = plant.branch_max = mt_random_below(4) + 3;
    ve_set_no_branches(plant);
    if (type != ROSETTE) {
        choose_stalks(plant);  // plants with a stem don't need this, but later random numbers depend on it
        plant.side_rings = type == STEM ? mt_random_below(3) + 2 : 1;
        plant.side_count = plant.side_rings;  // without effect: only trees use it
    }
    ve_est_d3d_vertices = estimate_vertices(plant);
    ve_set_leaf_plant(plant);
    ve_set_leaf_ring(plant);
    ve_set_leaf_steps(plant);
}

// ---- growing

// Gives each model a vertex at the origin, from which the leaves of plants without a trunk grow.
static void add_ground_point() {
    for (int level = 0; level < VE_LEVELS; ++level) {
        ve_levels[level].model.vertices[0] = {};
        ve_levels[level].model.vertex_count = 1;
    }
}

// At which levels of detail a ring of leaves appears: the coarse levels can leave out rings
enum : bool { SOME_DETAIL_LEVELS, ALL_DETAIL_LEVELS };

constexpr int SMALLEST_LEAVES = 0;

// Grows rings of leaves at the tip of the trunk. The larger `first_size`, the larger the leaves of the first
// ring. Returns the random seed of the last ring.
static int32_t grow_rings(const VET_tree_param& plant, int count, int first_size, bool all_levels) {
    constexpr int32_t STEEPER = 10'000;   // by 10 degrees from ring to ring
    const int leaves = plant.branch_max;  // in a ring
    int32_t seed = mt_random();           // replaced below, but later random numbers depend on this call
    for (int i = 0; i < count; ++i) {
        seed = mt_random();
        const VET_tree_param ring = ve_det_leaf_ring(plant, leaves, first_size + i, i * STEEPER);
        for (int level = 0; level < VE_LEVELS; ++level) {
            if (!all_levels && !ve_level_has_ring(level, i)) continue;
            mt_seed_random(seed);  // the same leaves at each level
            ve_add_leaves(level, ring, ve_levels[level].trunk_tip, VE_FINE_LEAVES);
        }
    }
    return seed;
}

static void ve_create_plant_rosette(const VET_tree_param& plant) {
    add_ground_point();
    grow_rings(plant, int(plant.main_branches), SMALLEST_LEAVES, SOME_DETAIL_LEVELS);
}

static void add_stalk_leaves(const VET_tree_param& plant, VET_tree_param stalk, int number) {
    constexpr double SIZE = 0.4;                 // leaves on stalks are smaller than leaves on the ground
    stalk.leaves_per_tip = plant.main_branches;  // as many leaves as the plant has stalks
    stalk.leaf_length = float((plant.leaf_length_step + 1.0) * SIZE);
    stalk.leaf_size = float((plant.leaf_size_step + 1.0) * SIZE);
    for (int level = 0; level < VE_LEVELS; ++level) {
        const VET_level& grown = ve_levels[level];
        constexpr int STALK_GENERATION = 0;  // stalks are the first generation of branches
        if (number < grown.tip_counts[STALK_GENERATION])
            ve_add_leaves(level, stalk, grown.tips[STALK_GENERATION][number], VE_FINE_LEAVES);
    }
}

static void ve_create_plant_stalks(const VET_tree_param& plant) {
    add_ground_point();
    const int32_t last_seed = grow_rings(plant, plant.side_rings, SMALLEST_LEAVES, ALL_DETAIL_LEVELS);
    mt_seed_random(last_seed);  // must stay: the shapes of the stalks on known planets depend on it
    const int count = int(plant.main_branches);
    for (int i = 0; i < count; ++i) {
        const int32_t heading = MT_TURN / count * i;
        const VET_tree_param stalk = ve_det_branch(plant, heading);
        constexpr MTT_vector GROUND = {};
        for (int level = 0; level < VE_LEVELS; ++level) ve_grow_branch(level, stalk, GROUND);
        add_stalk_leaves(plant, stalk, i);
    }
}

static void ve_create_plant_stem(const VET_tree_param& plant) {
    for (int k = 0; k < plant.trunk_segments; ++k)
        ve_create_trunk(plant, 1, plant.trunk_taper, plant.trunk_x_angle, plant.trunk_y_angle);
    grow_rings(plant, plant.side_rings, plant.trunk_segments, SOME_DETAIL_LEVELS);
}

void ve_grow_plant(const VET_tree_param& plant) {
    switch (plant.tree_type) {
        case STALKS: return ve_create_plant_stalks(plant);
        case STEM: return ve_create_plant_stem(plant);
        default: return ve_create_plant_rosette(plant);
    }
}
