// tree.cpp: grows trunks, branches and leaves, and turns a record of parameters into four models.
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

// Tilts new_part by x_angle, turns it to its heading y_angle, and adds it to the level's model at `position`.
static void add_new_part(int level, int32_t x_angle, int32_t y_angle, MTT_vector position) {
    sd_rotate_vertices(new_part.vertex_count, new_part.vertices, x_angle, y_angle, 0);
    sd_translate_vertices(new_part.vertex_count, new_part.vertices, position.x, position.y, position.z);
    ve_add_poly_def(new_part, ve_levels[level].model);
}

// ---- trunk and branches

// Returns the ready-made cylinder of this type. If the type is invalid, returns the cylinder of type
// `otherwise`.
static const VET_part_model& find_cylinder(uint8_t type, uint8_t otherwise) {
    return ve_cyl_models[(type >= VE_CYL_8 && type <= VE_CYL_1 ? type : otherwise) - 1];
}

// Adds one more segment to the top of a growing tree's trunk, in each of its models (one for each level of
// detail). bottom_scale and top_scale are the widths of its ends, as multiples of the ready-made cylinder's
// width. x_angle is its tilt from upright, and y_angle the direction in which it leans.
void ve_create_trunk(const VET_tree_param& tree, float bottom_scale, float top_scale, int32_t x_angle,
                     int32_t y_angle) {
    // The coarser the level, the fewer sides the cylinder has.
    const uint8_t types[VE_LEVELS] = {tree.trunk_cyl_type, VE_CYL_5, VE_CYL_3, VE_CYL_2};
    for (int level = 0; level < VE_LEVELS; ++level) {
        VET_level& grown = ve_levels[level];
        // If the type is unknown, find_cylinder returns the cylinder with 8 sides.
        const int tip = ve_distort_cyl(find_cylinder(types[level], VE_CYL_8), new_part, top_scale,
                                       bottom_scale, tree.trunk_length, tree.bark_type);
        // Leaves can grow from this vertex at the segment's top. The segment's vertices are appended to those
        // of the model.
        grown.trunk_tip.vertex = uint32_t(grown.model.vertex_count + tip);
        add_new_part(level, x_angle, y_angle, grown.trunk_top);  // stands on the segment before it
        grown.trunk_top = new_part.vertices[tip];                // where the next segment or a branch starts
    }
}

// Returns the number of sub-branches for a branch of generation `depth`: branch_min to branch_max - 1, or
// branch_min if the two are equal. (They are equal on all trees whose parameters the game has chosen.) Coarse
// levels of detail have fewer.
static int choose_sub_branch_count(int level, const VET_tree_param& branch, int depth) {
    int count = branch.branch_min;
    if (branch.branch_max != branch.branch_min)
        count += mt_random_below(branch.branch_max - branch.branch_min);
    if (level < 2 || depth == 1) return count;
    return level == 2 && depth <= 3 ? count / 2 : 1;
}

// Returns the parameters for sub-branch number i of `count` that grow from a branch. `branch` has the ranges:
// its fields x_... are about tilts (angles from upright), its fields y_... about headings (directions around
// the y axis). The sub-branches are spread evenly over these ranges, and then varied a little by chance. The
// caller sets length, width and cylinder.
static VET_tree_param choose_sub_branch(const VET_tree_param& branch, int i, int count) {
    // x_base is the usual tilt. The random part, below x_rot_jit, only makes it smaller.
    int32_t tilt = branch.x_base + mt_random_below(branch.x_rot_jit) - branch.x_rot_jit;
    int32_t heading = branch.y_angle;
    if (count > 1) {
        // Spread the tilts over the range x_rot_var, half of it on either side of the usual tilt.
        if (branch.spread_evenly) tilt += branch.x_rot_var / (count - 1) * i - branch.x_rot_var / 2;
        // Spread the headings over the range y_rot_var. If this is more than half a turn, the sub-branches
        // stand all around the branch, with as many gaps between them as sub-branches. Otherwise there is one
        // gap less.
        const int gaps = branch.y_rot_var > MT_TURN / 2 ? count : count - 1;
        heading += branch.y_rot_var / gaps * i - branch.y_rot_var / 2;
    }
    VET_tree_param child = branch;
    child.x_angle = child.x_base = mt_wrap_angle(tilt);
    child.y_angle = mt_wrap_angle(heading + ve_jitter(branch.y_rot_jit));
    return child;
}

// Grows a branch from `start` at one level of detail, and then its sub-branches by calling itself. `depth` is
// the generation of the branch, from 1; after max_recur generations nothing grows.
void ve_grow_branch(int level, const VET_tree_param& branch, MTT_vector start, int depth) {
    if (depth > branch.max_recur) return;
    const int count = choose_sub_branch_count(level, branch, depth);
    // The branch's length as a percentage of the length of the branch from which it grows.
    const int percent =
        int(100.0 * branch.branch_sht) + mt_random_below(std::max(int(100.0 * branch.branch_var), 1));
    const float length = float(double(branch.branch_len) * percent / 100);
    const float top_radius = branch.branch_rad * branch.branch_red;
    // The coarser the level, the fewer sides the cylinder has.
    const uint8_t types[VE_LEVELS] = {branch.branch_cyl_type, depth == 1 ? VE_CYL_3 : VE_CYL_2, VE_CYL_1,
                                      VE_CYL_1};
    const VET_part_model& cylinder = find_cylinder(types[level], VE_CYL_3);

    VET_level& grown = ve_levels[level];
    const int tip_vertex =
        ve_distort_cyl(cylinder, new_part, top_radius, branch.branch_rad, length, branch.bark_type);
    grown.tips[depth - 1][grown.tip_counts[depth - 1]++] = {uint32_t(grown.model.vertex_count + tip_vertex),
                                                            branch.x_angle, branch.y_angle};
    add_new_part(level, branch.x_angle, branch.y_angle, start);
    // The coarse levels don't draw thin branches. Only the faces are removed: the vertices are still needed
    // as places for leaves.
    constexpr int DEEPEST_DRAWN[VE_LEVELS] = {VE_MAX_RECUR, VE_MAX_RECUR, 2, 1};
    if (depth > DEEPEST_DRAWN[level]) grown.model.face_count -= new_part.face_count;

    const MTT_vector base = new_part.vertices[0], tip = new_part.vertices[tip_vertex];
    const MTT_vector along = tip - base;
    for (int i = 0; i < count; ++i) {
        VET_tree_param child = choose_sub_branch(branch, i, count);
        child.branch_len = length;
        child.branch_rad = top_radius;
        child.branch_cyl_type = uint8_t(cylinder.type < VE_CYL_3 ? cylinder.type + 1 : cylinder.type);
        // The last sub-branch always continues the branch at its tip.
        const bool at_tip = branch.branch_end || i == count - 1;
        ve_grow_branch(level, child, at_tip ? tip : mt_add_vector(base, along, mt_random_below(10) / 10.0),
                       depth + 1);
    }
}

// ---- leaves

// Adds the leaves at the tip of a branch or trunk to the tree's model for one level of detail. The leaves are
// spread evenly over the angle leaf_spread around the tip, and varied by chance (ve_jitter). `coarse` allows
// simpler leaves at the coarse levels.
void ve_add_leaves(int level, const VET_tree_param& leaves, const VET_tip& tip, bool coarse) {
    const int count = int(leaves.leaves_per_tip);
    for (int i = 0; i < count; ++i) {
        int32_t heading = tip.y_angle, tilt = leaves.leaf_x_angle;
        if (count > 1) {
            // Around a full circle there are as many gaps between leaves as leaves, otherwise one gap less.
            const int gaps = leaves.leaf_spread >= MT_TURN ? count : count - 1;
            heading += leaves.leaf_spread / gaps * i;
            if (leaves.leaf_y_jit > 0) heading += ve_jitter(leaves.leaf_y_jit);
        }
        if (leaves.leaf_x_jit > 0) tilt += ve_jitter(leaves.leaf_x_jit);
        const int anchor = ve_distort_leaf(level, leaves, new_part, coarse);
        if (anchor < 0) return;                           // unknown type of leaf; the error is logged
        const MTT_vector at = new_part.vertices[anchor];  // the point of the leaf that is moved to the tip
        sd_translate_vertices(new_part.vertex_count, new_part.vertices, -at.x, -at.y, -at.z);
        add_new_part(level, mt_wrap_angle(tilt), mt_wrap_angle(heading),
                     ve_levels[level].model.vertices[tip.vertex]);
    }
}

// Adds leaves to the tips of all branches of a tree, in each of its models (one for each level of detail).
// Branches of generation 0 grow from the trunk, branches of generation 1 from generation 0, and so on.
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

// Chooses shape and size of a tree's leaves, in proportion to the bare tree, whose width and height are
// known. The formulas are tuned by eye.
static void set_tip_leaf(VET_tree_param& tree) {
    ve_set_leaf_breadth(tree);
    const double width = tree.width, height = tree.height;
    // Tall trees and thick branches get large leaves. The width cancels out of this formula, but without it
    // the result would be rounded differently.
    tree.leaf_size = float(width / 3 * height / width * 20 / (double(tree.branch_len) / tree.branch_rad));
    // Makes the leaves smaller until four of them fit into twice the height and into three quarters of the
    // width.
    for (const double room : {2 * height, 0.75 * width})
        while (room < 4.0 * tree.leaf_size) tree.leaf_size = float(tree.leaf_size / 1.5);
    ve_set_leaf_curls(tree);
    // The leaves of tall, narrow trees are bent more.
    for (float* curl : {&tree.curl_tip, &tree.curl_mid1, &tree.curl_mid2, &tree.curl_edge})
        *curl = float(*curl * (height / width));
}

// Gives the tree one large leaf for each tip.
static void ve_set_leaf_single(VET_tree_param& tree) {
    if (tree.leaf_type == VE_ANY_LEAF) tree.leaf_type = mt_random_below(2) ? 5 : 4;
    set_tip_leaf(tree);
}

// Gives the tree several small leaves for each tip: as many as the budget (the number of leaves that the tree
// can have) allows for all tips, but at most 5.
static void ve_set_leaf_cluster(VET_tree_param& tree, int budget, int tips) {
    if (tree.leaf_type == VE_ANY_LEAF) tree.leaf_type = ve_choose_small_leaf();
    set_tip_leaf(tree);
    tree.leaves_per_tip = uint32_t(std::min(budget / tips, 5));
    const bool all_around = tree.leaves_per_tip > 2;
    tree.leaf_spread = all_around ? MT_TURN : mt_random_below(45'000) + 45'000;  // else 45 to 90 degrees
    tree.leaf_y_jit = all_around ? 10'000 : 20'000;
}

// Decides how many leaves a random tree gets, so that its model doesn't have too many vertices: none, one
// large leaf for each tip of a branch, or a cluster of small leaves for each tip. `d3d_vertices` is the
// number of triangle vertices that the bare tree has, and tip_counts the number of tips of each generation of
// branches.
static void ve_det_leaf_type(VET_tree_param& tree, const int32_t tip_counts[VE_MAX_RECUR],
                             int32_t d3d_vertices) {
    constexpr int WHOLE_TREE = 7'000, LEAF = 48;                           // triangle vertices
    const int budget = std::max(WHOLE_TREE - d3d_vertices, 0) / LEAF;      // greatest number of leaves
    const int last = tree.max_recur ? tip_counts[tree.max_recur - 1] : 0;  // tips of the last generation
    int all = 0;                                                           // tips of all generations
    for (int i = 0; i < VE_MAX_RECUR; ++i) all += tip_counts[i];
    tree.has_leaves = 0;
    if (last == 0) return;
    UT_TRACE("Branch %d Tips %d Leaves %d D3D %d", all, last, budget, d3d_vertices);
    if (budget < last) return;  // not even enough for the last generation: a bare tree
    tree.has_leaves = 1;
    // budget / all is the number of leaves that each tip can have. 1: each tip gets a single leaf.
    const bool single_for_all = budget / all == 1;
    // Or there is one leaf for each tip of the last generation: then only these tips get a leaf.
    tree.leaves_last_only = !single_for_all && budget / last == 1;
    // In all other cases each tip gets a cluster of budget / all leaves. This can also be 0: then the tree
    // stays bare, although has_leaves is 1.
    if (single_for_all || tree.leaves_last_only)
        ve_set_leaf_single(tree);
    else
        ve_set_leaf_cluster(tree, budget, all);
}

// ---- whole designs

static void ve_clear_tip_counts() {
    for (int level = 0; level < VE_LEVELS; ++level) std::fill_n(ve_levels[level].tip_counts, VE_MAX_RECUR, 0);
}

// Empties the working models of all four levels of detail.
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

// Last step of growing a tree or plant: scales its four working models (one for each level of detail), turns
// them by the angles x, y and z, because they have grown along -y, and stores them in the design. Also stores
// the width and height of one of the finished models, that of measured_level, in leaf_width and leaf_height.
// (In spite of their names, they aren't the size of a leaf.)
static void finish(VET_vegetation_entry& design, int measured_level, int32_t x, int32_t y, int32_t z,
                   float scale) {
    for (int level = 0; level < VE_LEVELS; ++level) {
        SDT_work_poly& model = ve_levels[level].model;
        VET_size size = ve_det_model_size(model);  // width, height and number of triangle vertices
        // param.size is a tenth of the radius that the model gets; `scale` makes trees in stations and
        // buildings larger or smaller. ve_scale_model also changes the width and height in `size`.
        ve_scale_model(model, float(design.param.size * 10.0 * scale), size);
        ve_rotate_model(model, x, y, z);
        design.lods[level].d3d_vertices = size.d3d_vertices;
        ve_create_d3d_structure(design.lods[level].poly_index, model, size.d3d_vertices);
        if (level != measured_level) continue;
        design.param.leaf_width = size.width;
        design.param.leaf_height = size.height;
    }
}

// Writes the sizes of the finished tree's models to ve_tree_report.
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
        // The estimate (made before the tree grew) is only for the finest level.
        if (level == 0) end += snprintf(end, ESTIMATE_ROOM, " ( Ext. %d)", ve_est_d3d_vertices);
    }
}

// Grows a tree and replaces the four models of the design (one for each level of detail; 0 is the finest):
// first trunk and branches, then leaves. With VE_RANDOMISE, first replaces all its parameters but the type by
// random ones, and later chooses as many leaves as the tree can have without too many vertices. The finished
// models are scaled by `scale` and turned by the angles x, y and z.
void ve_create_tree(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z,
                    float scale) {
    VET_tree_param& tree = design.param;
    clear_levels();
    if (params == VE_RANDOMISE) ve_randomise_tree(tree);
    ve_grow_tree(tree);
    const VET_size bare = ve_det_model_size(ve_levels[0].model);  // the tree without leaves
    tree.width = bare.width;
    tree.height = bare.height;
    UT_TRACE("Number D3D Vert First Pass : %d", bare.d3d_vertices);
    if (params == VE_RANDOMISE) ve_det_leaf_type(tree, ve_levels[0].tip_counts, bare.d3d_vertices);
    ve_add_tree_leaves(tree);
    // The coarser levels don't draw thin branches, but kept their vertices as places for leaves. The leaves
    // have been added now: remove these vertices.
    for (int level = 1; level < VE_LEVELS; ++level) ve_delete_unused_vert(ve_levels[level].model);
    constexpr int MEASURED_LEVEL = 0;  // the design also stores the size of this level's model
    finish(design, MEASURED_LEVEL, x, y, z, scale);
    UT_TRACE("Number D3D Vert Second Pass : %d", design.lods[0].d3d_vertices);
    write_report(design);
}

// Grows a small plant and replaces the models of the design.
void ve_create_plant(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z) {
    clear_levels();
    if (params == VE_RANDOMISE) ve_randomise_plant(design.param);
    ve_grow_plant(design.param);
    for (int level = 0; level < VE_LEVELS; ++level) ve_delete_unused_vert(ve_levels[level].model);
    constexpr int MEASURED_LEVEL = VE_LEVELS - 1;  // the design also stores the size of this level's model
    constexpr float SCALE = 1;
    finish(design, MEASURED_LEVEL, x, y, z, SCALE);
    UT_TRACE("Number D3D Vert  : %d", design.lods[0].d3d_vertices);
}

void ve_release_design(VET_vegetation_entry& design) {
    for (VET_lod& lod : design.lods) sp_release_model(lod.poly_index);
    design = {};
}
