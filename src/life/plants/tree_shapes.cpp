// tree_shapes.cpp: the ten types of tree: how the parameters of each type are chosen by chance, and how the
// type grows. All ranges are tuned by eye.
//
// Two types (0 and 1, 2 and 3, and so on) belong to each family of shapes. The second of them is the regular
// type: its sub-branches all start at the tip of a branch, and stand all around it.
//
// Some random numbers are drawn and not used. They must stay: without them, all later random numbers would
// change, and with them the trees of every planet.
#include <algorithm>

#include "base/utility.h"
#include "life/plants/tree_local.h"

namespace {
// The family of a tree is its type / 2.
enum Family {
    SPREAD,       // a short trunk with a wide crown
    TALL,         // a high trunk with side branches
    TALL_SPREAD,  // a zigzag trunk, which bends away from each side branch
    PALM,         // rings of leaves along the trunk and at its top, but no branches
    PALM_SPREAD   // rings of leaves along the trunk, and branches at its top
};
}  // namespace

static int det_type(const VET_tree_param& tree) {
    return tree.tree_type >= 0 && tree.tree_type < VE_TREE_TYPES ? tree.tree_type : 0;
}
static bool is_regular(const VET_tree_param& tree) {
    return det_type(tree) % 2;
}

// ---- leaves of trees and small plants

// The types 4 and 5 are left out: they are large leaves, which lie on their branch.
uint8_t ve_choose_small_leaf() {
    constexpr uint8_t TYPES[] = {1, 2, 3, 6};
    return TYPES[mt_random_below(4)];
}

void ve_set_leaf_breadth(VET_tree_param& tree) {
    tree.leaf_length = 1;
    tree.leaf_breadth = float(mt_random_below(40) / 100.0 + 0.8);
}

void ve_set_leaf_curls(VET_tree_param& tree) {
    mt_random();  // unused
    tree.curl_tip = float((mt_random_below(120) + 20) / 100.0);
    tree.curl_mid1 = tree.curl_mid2 = float(-(mt_random_below(60) + 40) / 100.0);
    tree.curl_edge = float((mt_random_below(40) + 20) / 100.0);
    mt_random();  // unused
    tree.leaves_per_tip = 1;
    tree.leaf_x_angle = tree.leaf_x_jit = tree.leaf_spread = tree.leaf_y_jit = 0;
}

void ve_set_leaf_ring(VET_tree_param& tree) {
    tree.leaf_x_angle = mt_random_below(30'000) + 330'000;
    tree.leaf_spread = MT_TURN;
    tree.leaf_x_jit = tree.leaf_y_jit = 10'000;
}

void ve_set_leaf_steps(VET_tree_param& tree) {
    tree.leaf_size_step = float((mt_random_below(10) + 1) / 15.0);
    tree.leaf_length_step = 0;
}

VET_tree_param ve_det_leaf_ring(const VET_tree_param& tree, int32_t leaves, int steps, int32_t tilt) {
    VET_tree_param ring = tree;
    ring.leaves_per_tip = uint32_t(leaves);
    ring.leaf_x_angle = mt_wrap_angle(tree.leaf_x_angle - tilt);
    ring.leaf_length = float(steps * double(tree.leaf_length_step) + 1);
    ring.leaf_size = float(steps * double(tree.leaf_size_step) + 1);
    return ring;
}

static void ve_set_leaf_palm(VET_tree_param& tree) {
    tree.leaf_type = uint8_t(mt_random_below(6) + 1);
    ve_set_leaf_breadth(tree);
    tree.leaf_size = float((mt_random_below(30) + 10) / (double(tree.trunk_length) / tree.trunk_taper));
    ve_set_leaf_curls(tree);
}

// ---- chance

// Greatest number of triangle vertices of trunk and branches together, at the finest level of detail. Leaves
// are added later, and aren't counted here.
constexpr int BRANCH_BUDGET = 3'000;
// For estimates of triangle vertices. In fact, these pieces have 48, 30, 18 and 24 of them.
constexpr int TRUNK = 72;   // a segment of the trunk
constexpr int BRANCH = 45;  // a branch that grows from the trunk
constexpr int TWIG = 27;    // a branch that grows from another branch
constexpr int FROND = 8;    // a leaf of a palm

// Estimates the number of triangle vertices of a tree without leaves. `branches` is the number of branches
// that grow from the trunk, generation 1. In each further generation, every branch has `sub_branches`.
static int32_t ve_det_d3d_estimate(int sub_branches, int generations, int branches, int trunk_segments) {
    int twigs = 0;
    for (int i = 1; i < generations; ++i) twigs = (twigs + 1) * sub_branches;
    return twigs * branches * TWIG + branches * BRANCH + trunk_segments * TRUNK;
}

static void trace_estimate(const char* function, const char* mark, const VET_tree_param& tree) {
    ut_log_trace(function, "%sNumber Main %u\nRecur Count %d\nMax Branch %d\nD3D Vert %d", mark,
                 tree.main_branches, tree.max_recur, tree.branch_max, ve_est_d3d_vertices);
}

namespace {
struct Sizes {
    int least, below;
};
}  // namespace
static void choose_size(VET_tree_param& tree, const Sizes& sizes) {
    tree.base_size = float(sizes.least);
    tree.size = float(mt_random_below(10 * (sizes.below - sizes.least)) / 10.0 + sizes.least);
}

// If each branch has only two sub-branches, the number of generations changes, too.
static void choose_forks(VET_tree_param& tree, int least, int most) {
    tree.branch_min = tree.branch_max = mt_random_below(most - least + 1) + least;
    if (!is_regular(tree)) mt_random();  // unused
    if (tree.branch_min == 2) tree.max_recur = is_regular(tree) ? 2 : std::max(tree.max_recur, 4);
}

static void choose_branch_angles(VET_tree_param& tree, int32_t tilt_range) {
    const bool regular = is_regular(tree);
    tree.x_angle = tree.x_base = mt_random_below(tilt_range) + 30'000;
    if (regular) tree.x_base -= mt_random_below(15'000) + 10'000;
    const int32_t random_part = regular ? 10'000 : 30'000;
    tree.x_rot_var = mt_random_below(regular ? 15'000 : 30'000);
    tree.x_rot_jit = mt_random_below(random_part) + 10'000;
    tree.y_rot_var = regular ? MT_TURN : mt_random_below(30'000) * tree.branch_max;
    tree.y_rot_jit = mt_random_below(random_part) + 10'000;
}

namespace {
// Ranges for the first branches of a tree, which grow from its trunk.
struct First_branches {
    double shortest;     // least length; the greatest is 7.5
    int32_t tilt_range;  // the branches lean by 30 degrees plus a random angle below tilt_range
};
}  // namespace
static void choose_branches(VET_tree_param& tree, const First_branches& first) {
    const int for_long_trunk = tree.trunk_length > 4.5 ? 2 : 0;  // added to all lengths
    constexpr double LONGEST = 7.5;
    const int lengths = int(LONGEST - first.shortest) + 1;  // number of possible lengths
    tree.branch_len = float(mt_random_below(lengths) + first.shortest + for_long_trunk);
    tree.branch_sht = float(mt_random_below(5) / 10.0 + 0.5);
    tree.branch_var = float(mt_random_below(5) / 10.0 + 0.1);
    tree.branch_rad = float(mt_random_below(3) / 10.0 + 0.7);
    tree.branch_red = float(mt_random_below(3) / 10.0 + 0.7);
    tree.branch_end = uint8_t(is_regular(tree) ? 1 : mt_random_below(2));
    choose_branch_angles(tree, first.tilt_range);
}

// The only angle that has an effect is y_rot_jit: it varies the headings of a small plant's stalks.
void ve_set_no_branches(VET_tree_param& tree) {
    tree.branch_len = tree.branch_sht = tree.branch_var = tree.branch_rad = tree.branch_red = 0;
    tree.branch_end = 0;
    tree.x_angle = tree.x_base = tree.x_rot_var = tree.y_rot_var = 30'000;
    tree.x_rot_jit = tree.y_rot_jit = 10'000;
}

static void fit_spreading_tree(VET_tree_param& tree) {
    const auto estimate = [&tree] {
        constexpr int TRUNK_SEGMENTS = 1;
        return ve_det_d3d_estimate(tree.branch_max, tree.max_recur, int(tree.main_branches), TRUNK_SEGMENTS);
    };
    while (estimate() > BRANCH_BUDGET) --tree.max_recur;
    ve_est_d3d_vertices = estimate();
    trace_estimate("ve_create_tree_spread1", "", tree);
}

static void randomise_spread(VET_tree_param& tree) {
    const bool regular = is_regular(tree);
    choose_size(tree, {.least = 10, .below = 20});
    tree.trunk_segments = 1;
    tree.trunk_taper = 0.8f;
    tree.trunk_length = float(mt_random_below(6) + 1);
    if (mt_random_below(4) == 0 && tree.trunk_length > 2) {
        tree.trunk_x_angle = mt_random_below(10'000);
        tree.trunk_y_angle = mt_random_below(MT_TURN);
    }
    tree.main_branches = uint32_t(mt_random_below(4) + 2);
    tree.max_recur = mt_random_below(3) + 3;
    tree.spread_evenly = !regular;
    choose_forks(tree, regular ? 3 : 2, 5);
    fit_spreading_tree(tree);
    choose_branches(tree, {.shortest = 1.5, .tilt_range = regular ? 50'000 : 40'000});
}

static void estimate_tall_tree(const VET_tree_param& tree, Family family) {
    constexpr int NO_TRUNK = 0;
    // Number of triangle vertices in the side branches of one segment of the trunk: `side_count` branches on
    // a tall tree, one branch on a zigzag tree.
    const int sides_of_segment =
        family == TALL ? ve_det_d3d_estimate(tree.branch_max, tree.side_recur, tree.side_count, NO_TRUNK)
                       : ve_det_d3d_estimate(tree.branch_max, tree.max_recur, 1, NO_TRUNK);
    const int trunk_and_top =
        ve_det_d3d_estimate(tree.branch_max, tree.max_recur, int(tree.main_branches), tree.trunk_segments);
    ve_est_d3d_vertices = (tree.trunk_segments - tree.side_start) * sides_of_segment + trunk_and_top;
}

static void simplify_tall_tree(VET_tree_param& tree, Family family) {
    const int segments_with_sides = tree.trunk_segments - tree.side_start;
    // A few segments keep their side branches until nothing else can be simplified.
    const bool few_segments = segments_with_sides <= (family == TALL ? 4 : 3);
    if (tree.branch_max > 3)
        --tree.branch_max;
    else if (tree.max_recur > 3)
        --tree.max_recur;
    else if (few_segments && tree.branch_max > 2)
        --tree.branch_max;
    else
        ++tree.side_start;  // one segment fewer has side branches
}

static void fit_tall_tree(VET_tree_param& tree, Family family) {
    const char* function = family == TALL ? "ve_create_tree_tall1" : "ve_create_tree_tall_spread1";
    estimate_tall_tree(tree, family);
    while (ve_est_d3d_vertices > BRANCH_BUDGET) {
        simplify_tall_tree(tree, family);
        estimate_tall_tree(tree, family);
        trace_estimate(function, "", tree);
    }
    tree.branch_min = std::min(tree.branch_min, tree.branch_max);
    // The tree isn't simplified any further: an "X" marks its values in the log.
    ut_log_trace(function, "X Trunkl %d\nRecur Count %d\nMax Branch %d\nStart %d", tree.trunk_segments,
                 tree.side_recur, tree.side_count, tree.side_start);
    trace_estimate(function, "X ", tree);
}

static void randomise_tall(VET_tree_param& tree) {
    const bool regular = is_regular(tree);
    choose_size(tree, {.least = 15, .below = 30});
    tree.trunk_segments = uint8_t(mt_random_below(5) + 4);
    tree.trunk_length = float(mt_random_below(6) + 1);
    tree.side_start = uint8_t(mt_random_below(3) + 1);
    mt_random();  // unused
    mt_random();  // unused
    tree.side_recur = 2;
    tree.side_count = 2;
    tree.side_rings = 2;  // without effect: only small plants have these rings
    tree.main_branches = uint32_t(mt_random_below(regular ? 2 : 3) + 2);
    tree.max_recur = mt_random_below(regular ? 2 : 3) + 2;
    tree.spread_evenly = !regular;
    choose_forks(tree, 2, 4);
    fit_tall_tree(tree, TALL);
    choose_branches(tree, {.shortest = 2.5, .tilt_range = 40'000});
}

static void randomise_tall_spread(VET_tree_param& tree) {
    choose_size(tree, {.least = 15, .below = 27});
    tree.trunk_segments = uint8_t(mt_random_below(3) + 3);
    tree.trunk_length = float(mt_random_below(6) + 1);
    tree.main_branches = uint32_t(mt_random_below(2) + 2);
    tree.max_recur = mt_random_below(is_regular(tree) ? 2 : 3) + 2;
    choose_forks(tree, 2, 4);
    fit_tall_tree(tree, TALL_SPREAD);
    choose_branches(tree, {.shortest = 1.5, .tilt_range = 30'000});
}

static void choose_palm_leaves(VET_tree_param& tree) {
    ve_set_leaf_palm(tree);
    ve_set_leaf_ring(tree);
    // On half of all palms of type 7, the leaves are bent upwards instead of down.
    if (tree.tree_type == 7 && mt_random_below(2) == 0)
        for (float* curl : {&tree.curl_tip, &tree.curl_mid1, &tree.curl_mid2, &tree.curl_edge})
            *curl = -*curl;
    ve_set_leaf_steps(tree);
}

static void make_bare_trunk(VET_tree_param& tree) {
    tree.trunk_segments = uint8_t(mt_random_below(4) + 6);
    tree.side_start = tree.trunk_segments;  // no segment has this number, so none gets a ring of leaves
    tree.main_branches += 3;
    tree.branch_max += 3;
}

static void randomise_palm(VET_tree_param& tree) {
    const bool second_type = is_regular(tree);  // of the two types of this palm
    choose_size(tree, {.least = 15, .below = 25});
    tree.trunk_segments = uint8_t(mt_random_below(8) + 8);
    tree.trunk_length = float(second_type ? mt_random_below(2) + 2 : mt_random_below(3) + 1);
    tree.side_start = uint8_t(mt_random_below(3) + 1);
    tree.side_count = mt_random_below(4) + 3;
    tree.side_rings = tree.side_count;  // without effect: only small plants use it
    tree.main_branches = uint32_t(second_type ? 2 : mt_random_below(3) + 3);
    tree.branch_min = tree.branch_max = mt_random_below(4) + 3;
    if (!second_type && mt_random_below(4) == 0) make_bare_trunk(tree);
    // ve_est_d3d_vertices is only for the tree designer here: palms always have few enough vertices.
    const int32_t trunk = (tree.side_count * FROND + TRUNK) * tree.trunk_segments;
    const int32_t crown = tree.branch_max * FROND * int(tree.main_branches);
    ve_est_d3d_vertices = trunk + crown;
    ve_set_no_branches(tree);
    choose_palm_leaves(tree);
}

static void randomise_palm_spread(VET_tree_param& tree) {
    const bool regular = is_regular(tree);
    choose_size(tree, {.least = 15, .below = regular ? 25 : 30});
    tree.trunk_segments = uint8_t(mt_random_below(4) + 6);
    tree.trunk_length = float(mt_random_below(3) + 1);
    tree.side_start = uint8_t(mt_random_below(3) + 1);
    tree.side_count = mt_random_below(3) + 3;
    tree.side_rings = tree.side_count;  // without effect: only small plants use it
    tree.main_branches = uint32_t(mt_random_below(2) + 2);
    tree.max_recur = mt_random_below(2) + 2;
    tree.spread_evenly = !regular;
    choose_forks(tree, 2, 3);
    // ve_est_d3d_vertices is only for the tree designer here: palms always have few enough vertices.
    const int32_t leaves = tree.side_count * FROND * tree.trunk_segments;
    const int32_t wood =
        ve_det_d3d_estimate(tree.branch_max, tree.max_recur, int(tree.main_branches), tree.trunk_segments);
    ve_est_d3d_vertices = leaves + wood;
    choose_branches(tree, {.shortest = 1.5, .tilt_range = 60'000});
    choose_palm_leaves(tree);
}

// ---- growing

VET_tree_param ve_det_branch(const VET_tree_param& tree, int32_t heading) {
    VET_tree_param branch = tree;
    branch.x_base = mt_wrap_angle(tree.x_base + ve_jitter(tree.x_rot_jit));
    branch.y_angle = mt_wrap_angle(heading + ve_jitter(tree.y_rot_jit));
    return branch;
}

// All levels use the same seed, so that they look alike.
static void grow_branch(const VET_tree_param& branch) {
    const int32_t seed = mt_random();
    for (int level = 0; level < VE_LEVELS; ++level) {
        mt_seed_random(seed);
        ve_grow_branch(level, branch, ve_levels[level].trunk_top);
    }
}

static void grow_main_branches(const VET_tree_param& tree) {
    const int count = int(tree.main_branches);
    for (int i = 0; i < count; ++i) grow_branch(ve_det_branch(tree, MT_TURN / count * i));
}

// After each segment, calls grow_sides(number, has_sides) to grow its side branches or leaves. The lowest
// segments and the last one have none. `lean` and `heading` are the direction of the next segment:
// references, because grow_sides can change them.
static void grow_segments(const VET_tree_param& tree, const int32_t& lean, const int32_t& heading,
                          auto grow_sides) {
    const float taper = float(1 - (1.0 - tree.trunk_taper) / tree.trunk_segments);
    // All segments have equally wide tops, but each has a narrower bottom than the segment below. So the
    // trunk isn't smooth; this must stay, because players know these trees.
    float bottom_width = 1;
    for (int k = 0; k < tree.trunk_segments; ++k) {
        ve_create_trunk(tree, bottom_width, taper, lean, heading);
        const bool has_sides = k >= tree.side_start && k < tree.trunk_segments - 1;
        grow_sides(k, has_sides);
        bottom_width *= taper;
    }
}

static void ve_create_tree_spread1(const VET_tree_param& tree) {
    constexpr float BOTTOM_WIDTH = 1, TOP_WIDTH = 0.8f;
    ve_create_trunk(tree, BOTTOM_WIDTH, TOP_WIDTH, tree.trunk_x_angle, tree.trunk_y_angle);
    grow_main_branches(tree);
}

// Grows the side branches on one segment of a tall tree's trunk. Random trees have two. The first has the
// same heading on all segments. The heading of the second grows by 120 degrees from segment to segment.
static void grow_side_branches(const VET_tree_param& tree, int segment, int32_t first_heading) {
    for (int j = 0; j < tree.side_count; ++j) {
        const int32_t from_first = (segment * 120'000 + MT_TURN / tree.side_count) * j;
        VET_tree_param branch = ve_det_branch(tree, from_first + first_heading);
        branch.branch_cyl_type = tree.side_cyl_type;
        branch.max_recur = tree.side_recur;
        grow_branch(branch);
    }
}

static void ve_create_tree_tall1(const VET_tree_param& tree) {
    const int32_t first_heading = mt_random_below(MT_TURN);
    grow_segments(tree, tree.trunk_x_angle, tree.trunk_y_angle, [&](int segment, bool has_sides) {
        if (has_sides) grow_side_branches(tree, segment, first_heading);
    });
    grow_main_branches(tree);
}

static void ve_create_tree_tall_spread1(const VET_tree_param& tree) {
    int32_t lean = 0, heading = mt_random_below(MT_TURN);  // direction of the next segment
    grow_segments(tree, lean, heading, [&](int, bool has_sides) {
        if (!has_sides) return;
        grow_branch(ve_det_branch(tree, heading));
        lean = mt_wrap_angle(tree.x_base + ve_jitter(tree.x_rot_jit));
        mt_random();  // unused
        heading = mt_wrap_angle(heading + MT_TURN / 2 + ve_jitter(45'000));
    });
    grow_main_branches(tree);
}

static void grow_palm_ring(const VET_tree_param& tree, int segment, int32_t seed) {
    // The higher the ring, the larger its leaves; on palms of type 7, the smaller.
    const int steps_above_smallest = tree.tree_type == 7 ? tree.trunk_segments - segment : segment;
    const int32_t heading = segment * 20'000;  // each ring is turned a little around the trunk
    constexpr int32_t NO_TILT = 0;
    for (int level = 0; level < VE_LEVELS; ++level) {
        if (!ve_level_has_ring(level, segment)) continue;
        mt_seed_random(seed);  // the same leaves at each level
        const int leaves = level < 2 ? tree.side_count : tree.side_count / 2;
        ve_add_leaves(level, ve_det_leaf_ring(tree, leaves, steps_above_smallest, NO_TILT),
                      {.vertex = ve_levels[level].trunk_tip.vertex, .x_angle = 0, .y_angle = heading});
    }
}

static void grow_palm_trunk(const VET_tree_param& tree) {
    mt_random();  // unused
    grow_segments(tree, tree.trunk_x_angle, tree.trunk_y_angle, [&tree](int segment, bool has_ring) {
        const int32_t seed = mt_random();  // also drawn if it isn't used: later random numbers depend on it
        if (has_ring) grow_palm_ring(tree, segment, seed);
    });
}

static void grow_crown_ring(const VET_tree_param& tree, int ring) {
    const bool second_type = is_regular(tree);
    // From ring to ring, the leaves get larger. On the second type of palm, all leaves have the same size.
    const int steps_above_smallest = second_type ? 1 : ring + tree.trunk_segments;
    const int32_t tilt = ring * (second_type ? 45'000 : 10'000);  // the leaves of higher rings point up more
    for (int level = 0; level < VE_LEVELS; ++level) {
        if (!ve_level_has_ring(level, ring)) continue;
        const bool coarsest = level == VE_LEVELS - 1;
        const int leaves = coarsest ? tree.side_count / 2 : tree.branch_max;
        ve_add_leaves(level, ve_det_leaf_ring(tree, leaves, steps_above_smallest, tilt),
                      ve_levels[level].trunk_tip);
    }
}

static void ve_create_tree_palm1(const VET_tree_param& tree) {
    grow_palm_trunk(tree);
    for (int i = 0; i < int(tree.main_branches); ++i) {
        mt_seed_random(mt_random());  // must stay: the palms of known planets depend on it
        grow_crown_ring(tree, i);
    }
}

static void ve_create_tree_palm_spread1(const VET_tree_param& tree) {
    grow_palm_trunk(tree);
    grow_main_branches(tree);
}

// ---- the families

constexpr struct {
    void (*randomise)(VET_tree_param&);
    void (*grow)(const VET_tree_param&);
} FAMILIES[VE_TREE_TYPES / 2] = {
    /* SPREAD      */ {randomise_spread, ve_create_tree_spread1},
    /* TALL        */ {randomise_tall, ve_create_tree_tall1},
    /* TALL_SPREAD */ {randomise_tall_spread, ve_create_tree_tall_spread1},
    /* PALM        */ {randomise_palm, ve_create_tree_palm1},
    /* PALM_SPREAD */ {randomise_palm_spread, ve_create_tree_palm_spread1},
};

void ve_randomise_tree(VET_tree_param& tree) {
    const int type = det_type(tree);
    tree = {};
    tree.tree_type = type;
    tree.leaf_type = VE_ANY_LEAF;
    tree.bark_type = mt_random_below(9);
    tree.trunk_taper = 0.7f;
    tree.trunk_cyl_type = VE_CYL_8;
    tree.branch_cyl_type = VE_CYL_5;
    tree.side_cyl_type = VE_CYL_3;
    tree.spread_evenly = 1;
    FAMILIES[type / 2].randomise(tree);
}

void ve_grow_tree(const VET_tree_param& tree) {
    FAMILIES[det_type(tree) / 2].grow(tree);
}
