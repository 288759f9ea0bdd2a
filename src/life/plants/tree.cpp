// tree.cpp: grows a tree or plant from its parameters: trunk, branches and leaves, at four levels of detail.
// The proportions are tuned by eye.
#include <algorithm>
#include <cstdio>

#include "base/memory.h"
#include "base/utility.h"
#include "life/plants/tree_local.h"
#include "mesh/vertices.h"

VET_level* ve_levels;
int32_t ve_est_d3d_vertices;
char ve_tree_report[800];
static VET_part_model new_part;  // the cylinder or leaf that is added next

void ve_init() {
    if (ve_levels) return;
    ve_levels = in_malloc_array<VET_level>(VE_LEVELS, "Vegetation Work Models");
    ve_load_part_models();
}

static void place_new_part(int level, int32_t x_angle, int32_t y_angle, MTT_vector position) {
    sd_rotate_vertices(new_part.vertex_count, new_part.vertices, x_angle, y_angle, 0);
    sd_translate_vertices(new_part.vertex_count, new_part.vertices, position.x, position.y, position.z);
    ve_add_poly_def(new_part, ve_levels[level].model);
}

// ---- trunk and branches

static const VET_part_model& find_cylinder(uint8_t type, uint8_t otherwise) {
    return ve_cyl_models[(type >= VE_CYL_8 && type <= VE_CYL_1 ? type : otherwise) - 1];
}

void ve_create_trunk(const VET_tree_param& tree, float bottom_scale, float top_scale, int32_t x_angle,
                     int32_t y_angle) {
    const uint8_t types[VE_LEVELS] = {tree.trunk_cyl_type, VE_CYL_5, VE_CYL_3, VE_CYL_2};
    for (int level = 0; level < VE_LEVELS; ++level) {
        VET_level& grown = ve_levels[level];
        constexpr uint8_t IF_INVALID = VE_CYL_8;
        const VET_part_model& cylinder = find_cylinder(types[level], IF_INVALID);
        const int top =
            ve_distort_cyl(cylinder, new_part, top_scale, bottom_scale, tree.trunk_length, tree.bark_type);
        grown.trunk_tip.vertex = uint32_t(grown.model.vertex_count + top);
        place_new_part(level, x_angle, y_angle, grown.trunk_top);
        grown.trunk_top = new_part.vertices[top];
    }
}

static int choose_sub_branch_count(int level, const VET_tree_param& branch, int depth) {
    int count = branch.branch_min;
    if (branch.branch_max != branch.branch_min)
        count += mt_random_below(branch.branch_max - branch.branch_min);
    // The coarse levels have fewer branches.
    if (level < 2 || depth == 1) return count;
    return level == 2 && depth <= 3 ? count / 2 : 1;
}

// Returns the angle of branch number i, if the branches are spread evenly over a range whose middle is 0.
static int32_t det_spread(int32_t range, int gaps, int i) {
    return range / gaps * i - range / 2;
}

static int32_t choose_tilt(const VET_tree_param& branch, int i, int count) {
    const int32_t less = branch.x_rot_jit - mt_random_below(branch.x_rot_jit);
    const bool spread = branch.spread_evenly && count > 1;
    return branch.x_base - less + (spread ? det_spread(branch.x_rot_var, count - 1, i) : 0);
}

static int32_t choose_heading(const VET_tree_param& branch, int i, int count) {
    const int32_t heading = branch.y_angle + ve_jitter(branch.y_rot_jit);
    if (count == 1) return heading;
    const bool all_around = branch.y_rot_var > MT_TURN / 2;
    // Sub-branches all around the branch also have a gap between the last and the first.
    const int gaps = all_around ? count : count - 1;
    return heading + det_spread(branch.y_rot_var, gaps, i);
}

// Length, width and cylinder of the sub-branches follow from fields that ve_grow_branch has set in `branch`.
static VET_tree_param choose_sub_branch(const VET_tree_param& branch, int i, int count) {
    VET_tree_param child = branch;
    child.x_angle = child.x_base = mt_wrap_angle(choose_tilt(branch, i, count));
    child.y_angle = mt_wrap_angle(choose_heading(branch, i, count));
    return child;
}

static void grow_sub_branches(int level, const VET_tree_param& branch, int count, const MTT_vector& base,
                              const MTT_vector& tip, int depth) {
    const MTT_vector along = tip - base;
    for (int i = 0; i < count; ++i) {
        const VET_tree_param child = choose_sub_branch(branch, i, count);
        // The last sub-branch always continues the branch at its tip.
        const bool at_tip = branch.branch_end || i == count - 1;
        ve_grow_branch(level, child, at_tip ? tip : mt_add_vector(base, along, mt_random_below(10) / 10.0),
                       depth);
    }
}

static float choose_length(const VET_tree_param& branch) {
    const int percent =
        int(100.0 * branch.branch_sht) + mt_random_below(std::max(int(100.0 * branch.branch_var), 1));
    return float(double(branch.branch_len) * percent / 100);
}

static const VET_part_model& find_branch_cylinder(int level, const VET_tree_param& branch, int depth) {
    const uint8_t types[VE_LEVELS] = {branch.branch_cyl_type, depth == 1 ? VE_CYL_3 : VE_CYL_2, VE_CYL_1,
                                      VE_CYL_1};
    return find_cylinder(types[level], VE_CYL_3);
}

void ve_grow_branch(int level, const VET_tree_param& branch, MTT_vector start, int depth) {
    if (depth > branch.max_recur) return;
    const int count = choose_sub_branch_count(level, branch, depth);
    const float length = choose_length(branch);
    const float bottom_width = branch.branch_rad, top_width = branch.branch_rad * branch.branch_red;
    const VET_part_model& cylinder = find_branch_cylinder(level, branch, depth);

    VET_level& grown = ve_levels[level];
    const int top = ve_distort_cyl(cylinder, new_part, top_width, bottom_width, length, branch.bark_type);
    grown.tips[depth - 1][grown.tip_counts[depth - 1]++] = {uint32_t(grown.model.vertex_count + top),
                                                            branch.x_angle, branch.y_angle};
    place_new_part(level, branch.x_angle, branch.y_angle, start);
    // The coarse levels don't draw thin branches. Only the faces are removed: the vertices are still needed
    // as places for leaves.
    constexpr int DEEPEST_DRAWN[VE_LEVELS] = {VE_MAX_RECUR, VE_MAX_RECUR, 2, 1};
    if (depth > DEEPEST_DRAWN[level]) grown.model.face_count -= new_part.face_count;

    VET_tree_param next = branch;  // what the sub-branches have in common
    next.branch_len = length;
    next.branch_rad = top_width;
    // The sub-branches get the next simpler cylinder.
    next.branch_cyl_type = uint8_t(cylinder.type < VE_CYL_3 ? cylinder.type + 1 : cylinder.type);
    const MTT_vector base = new_part.vertices[0], tip = new_part.vertices[top];
    grow_sub_branches(level, next, count, base, tip, depth + 1);
}

// ---- leaves

static int32_t choose_leaf_heading(const VET_tree_param& leaves, const VET_tip& tip, int i) {
    const int count = int(leaves.leaves_per_tip);
    if (count <= 1) return tip.y_angle;
    // Around a full circle there is also a gap between the last leaf and the first.
    const int gaps = leaves.leaf_spread >= MT_TURN ? count : count - 1;
    const int32_t heading = tip.y_angle + leaves.leaf_spread / gaps * i;
    return leaves.leaf_y_jit > 0 ? heading + ve_jitter(leaves.leaf_y_jit) : heading;
}

void ve_add_leaves(int level, const VET_tree_param& leaves, const VET_tip& tip, bool coarse) {
    for (int i = 0; i < int(leaves.leaves_per_tip); ++i) {
        const int32_t heading = choose_leaf_heading(leaves, tip, i);
        int32_t tilt = leaves.leaf_x_angle;
        if (leaves.leaf_x_jit > 0) tilt += ve_jitter(leaves.leaf_x_jit);
        const int stem = ve_distort_leaf(level, leaves, new_part, coarse);
        if (stem < 0) return;
        // Move the stem to the origin, turn the leaf about it, and place it at the tip.
        const MTT_vector at = new_part.vertices[stem];
        sd_translate_vertices(new_part.vertex_count, new_part.vertices, -at.x, -at.y, -at.z);
        place_new_part(level, mt_wrap_angle(tilt), mt_wrap_angle(heading),
                       ve_levels[level].model.vertices[tip.vertex]);
    }
}

// The branches of generation 0 grow from the trunk.
static void ve_add_tree_leaves(const VET_tree_param& tree) {
    if (!tree.has_leaves || tree.max_recur == 0) return;
    // The coarse levels have fewer leaves: at level 2 only every second tip, at level 3 every fifth.
    constexpr int TIP_STEPS[VE_LEVELS] = {1, 1, 2, 5};
    const int32_t seed = mt_random();  // the same for all levels, so that they look alike
    for (int generation = tree.leaves_last_only ? tree.max_recur - 1 : 0; generation < tree.max_recur;
         ++generation)
        for (int level = 0; level < VE_LEVELS; ++level) {
            mt_seed_random(seed);
            const VET_level& grown = ve_levels[level];
            for (int i = 0; i < grown.tip_counts[generation]; i += TIP_STEPS[level])
                ve_add_leaves(level, tree, grown.tips[generation][i]);
        }
}

static void set_tip_leaf(VET_tree_param& tree) {
    ve_set_leaf_breadth(tree);
    const double width = tree.width, height = tree.height;
    // Tall trees get large leaves, and slender branches small ones. (The width cancels out of this formula,
    // but without it the result would be rounded differently.)
    const double slenderness = double(tree.branch_len) / tree.branch_rad;
    tree.leaf_size = float(width / 3 * height / width * 20 / slenderness);
    for (const double largest : {height / 2, width * 3 / 16})
        while (tree.leaf_size > largest) tree.leaf_size = float(tree.leaf_size / 1.5);
    ve_set_leaf_curls(tree);
    for (float* curl : {&tree.curl_tip, &tree.curl_mid1, &tree.curl_mid2, &tree.curl_edge})
        *curl = float(*curl * (height / width));
}

static void ve_set_leaf_single(VET_tree_param& tree) {
    if (tree.leaf_type == VE_ANY_LEAF) tree.leaf_type = mt_random_below(2) ? 5 : 4;  // the two large leaves
    set_tip_leaf(tree);
}

static void ve_set_leaf_cluster(VET_tree_param& tree, int most_leaves, int tips) {
    if (tree.leaf_type == VE_ANY_LEAF) tree.leaf_type = ve_choose_small_leaf();
    set_tip_leaf(tree);
    tree.leaves_per_tip = uint32_t(std::min(most_leaves / tips, 5));  // can be 0: then the tree stays bare
    const bool all_around = tree.leaves_per_tip > 2;
    tree.leaf_spread = all_around ? MT_TURN : mt_random_below(45'000) + 45'000;
    tree.leaf_y_jit = all_around ? 10'000 : 20'000;
}

// Chooses the leaves of a random tree so that its model doesn't get too many vertices. `d3d_vertices` is
// their number without leaves.
static void ve_det_leaf_type(VET_tree_param& tree, const int32_t tip_counts[VE_MAX_RECUR],
                             int32_t d3d_vertices) {
    constexpr int WHOLE_TREE = 7'000, LEAF = 48;  // triangle vertices: the limit, and twice those of a leaf
    const int most_leaves = std::max(WHOLE_TREE - d3d_vertices, 0) / LEAF;
    const int outermost_tips = tree.max_recur ? tip_counts[tree.max_recur - 1] : 0;
    int all_tips = 0;
    for (int i = 0; i < VE_MAX_RECUR; ++i) all_tips += tip_counts[i];
    tree.has_leaves = 0;
    if (outermost_tips == 0) return;
    UT_TRACE("Branch %d Tips %d Leaves %d D3D %d", all_tips, outermost_tips, most_leaves, d3d_vertices);
    const int for_each_tip = most_leaves / all_tips, for_each_outermost_tip = most_leaves / outermost_tips;
    if (for_each_outermost_tip == 0) return;  // a bare tree
    tree.has_leaves = 1;
    const bool one_for_each = for_each_tip == 1;
    tree.leaves_last_only = !one_for_each && for_each_outermost_tip == 1;
    if (one_for_each || tree.leaves_last_only)
        ve_set_leaf_single(tree);
    else
        ve_set_leaf_cluster(tree, most_leaves, all_tips);
}

// ---- whole designs

static void ve_clear_tip_counts() {
    for (int level = 0; level < VE_LEVELS; ++level) std::fill_n(ve_levels[level].tip_counts, VE_MAX_RECUR, 0);
}

static void clear_levels() {
    for (int level = 0; level < VE_LEVELS; ++level) {
        VET_level& grown = ve_levels[level];
        sd_empty_work_poly(grown.model, "VEGETATION");
        grown.model.texture = ve_det_texture();
        grown.trunk_tip = {};
        grown.trunk_top = {};
    }
    ve_clear_tip_counts();
}

// The design gets the width and height of the model for measured_level. Only tests and tools read them.
static void finish(VET_vegetation_entry& design, int measured_level, int32_t x, int32_t y, int32_t z,
                   float scale) {
    const float radius = float(design.param.size * 10.0 * scale);
    for (int level = 0; level < VE_LEVELS; ++level) {
        SDT_work_poly& model = ve_levels[level].model;
        VET_size size = ve_det_model_size(model);
        ve_soften_leaf_light(model, size.height);
        ve_scale_model(model, radius, size);
        ve_rotate_model(model, x, y, z);
        // Trees grow from the inside to the outside. They are drawn the other way round, which is faster:
        // what lies behind other leaves is skipped.
        std::reverse(model.faces, model.faces + model.face_count);
        design.lods[level].d3d_vertices = size.d3d_vertices;
        ve_create_d3d_structure(design.lods[level].poly_index, model, size.d3d_vertices);
        if (level != measured_level) continue;
        design.param.leaf_width = size.width;  // of the whole model, in spite of the name
        design.param.leaf_height = size.height;
    }
}

static void write_report(const VET_vegetation_entry& design) {
    constexpr const char* HEADINGS[VE_LEVELS] = {
        "\nHi Resolution Tree\n------------------",
        "\n\nMed Resolution Tree\n-------------------",
        "\n\nLow Resolution Tree\n-------------------",
        "\n\nTiny Resolution Tree\n--------------------",
    };
    constexpr size_t LEVEL_ROOM = sizeof ve_tree_report / VE_LEVELS, ESTIMATE_ROOM = 24;  // characters
    char* end = ve_tree_report;  // end of the text that is written already
    for (int level = 0; level < VE_LEVELS; ++level) {
        const SDT_work_poly& model = ve_levels[level].model;
        end += snprintf(
            end, LEVEL_ROOM,
            "%s\nNumber of Vertices      : %d\nNumber of Faces         : %d\nNumber of D3D Vertices  : %d",
            HEADINGS[level], model.vertex_count, model.face_count, design.lods[level].d3d_vertices);
        // The number of vertices was estimated before the tree grew, but only for the finest level.
        if (level == 0) end += snprintf(end, ESTIMATE_ROOM, " ( Ext. %d)", ve_est_d3d_vertices);
    }
}

void ve_create_tree(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z,
                    float scale) {
    VET_tree_param& tree = design.param;
    clear_levels();
    if (params == VE_RANDOMISE) ve_randomise_tree(tree);
    ve_grow_tree(tree);  // trunk and branches
    const VET_size bare = ve_det_model_size(ve_levels[0].model);
    tree.width = bare.width;
    tree.height = bare.height;
    UT_TRACE("Number D3D Vert First Pass : %d", bare.d3d_vertices);
    // The number of leaves depends on the size of the bare tree.
    if (params == VE_RANDOMISE) ve_det_leaf_type(tree, ve_levels[0].tip_counts, bare.d3d_vertices);
    ve_add_tree_leaves(tree);
    // The coarser levels don't draw thin branches. Their vertices were only kept as places for leaves.
    for (int level = 1; level < VE_LEVELS; ++level) ve_delete_unused_vert(ve_levels[level].model);
    constexpr int MEASURED_LEVEL = 0;
    finish(design, MEASURED_LEVEL, x, y, z, scale);
    UT_TRACE("Number D3D Vert Second Pass : %d", design.lods[0].d3d_vertices);
    write_report(design);
}

void ve_create_plant(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z) {
    clear_levels();
    if (params == VE_RANDOMISE) ve_randomise_plant(design.param);
    ve_grow_plant(design.param);
    for (int level = 0; level < VE_LEVELS; ++level) ve_delete_unused_vert(ve_levels[level].model);
    constexpr int MEASURED_LEVEL = VE_LEVELS - 1;
    constexpr float SCALE = 1;
    finish(design, MEASURED_LEVEL, x, y, z, SCALE);
    UT_TRACE("Number D3D Vert  : %d", design.lods[0].d3d_vertices);
}

void ve_release_design(VET_vegetation_entry& design) {
    for (VET_lod& lod : design.lods) sp_release_model(lod.poly_index);
    design = {};
}
