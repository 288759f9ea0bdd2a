// tree_local.h: what the shapes of trees and plants are grown with.
#pragma once
#include "life/plants/tree.h"
#include "mesh/sys_design.h"

// ---- chance. One draw a statement: their order makes the world.
inline int32_t ve_jitter(int32_t range) {  // around 0
    return mt_random_below(range) - range / 2;
}

// ---- parts and working models (tree_mesh.cpp)
using VET_part_model = SDT_poly_def;  // a cylinder or a leaf; `type` tells which
enum : uint8_t { VE_CYL_8 = 1, VE_CYL_5, VE_CYL_3, VE_CYL_2, VE_CYL_1 };  // by their faces
constexpr uint8_t VE_ANY_LEAF = 255;

extern VET_part_model ve_cyl_models[VE_CYL_1];  // by type - 1
void ve_load_part_models();

// Both return a vertex of the part: the tip, and where the leaf is attached. -1 for an unknown type (logged).
int ve_distort_cyl(const VET_part_model& cylinder, VET_part_model& out, float top_scale, float bottom_scale,
                   float length, int bark_type);
int ve_distort_leaf(int level, const VET_tree_param& leaf, VET_part_model& out, bool coarse);
void ve_add_poly_def(const VET_part_model& part, SDT_work_poly& work);  // a full model ends the program
void ve_delete_unused_vert(SDT_work_poly& work);                        // the others keep their order
struct VET_size {
    int32_t d3d_vertices;
    float width, height;  // farthest from the y axis, and along -y
};
VET_size ve_det_model_size(SDT_work_poly& work);  // also its normals and radius
void ve_scale_model(SDT_work_poly& work, float radius, VET_size& size);
void ve_rotate_model(SDT_work_poly& work, int32_t x, int32_t y, int32_t z);
void ve_create_d3d_structure(uint16_t& row, SDT_work_poly& work, int32_t d3d_vertices);

// ---- growing (tree.cpp)
struct VET_tip {
    uint32_t vertex;  // of the level's working model
    int32_t x_angle, y_angle;
};
constexpr int VE_MAX_RECUR = 5;
struct VET_level {  // of detail, while it grows
    SDT_work_poly model;
    VET_tip trunk_tip;
    MTT_vector trunk_top;                                      // where the next segment and branches start
    int32_t tip_counts[VE_MAX_RECUR];                          // by generation
    VET_tip tips[VE_MAX_RECUR][SD_MAX_WORK_VERTICES / 8 + 1];  // every branch takes 8 vertices or more
};
extern VET_level* ve_levels;         // VE_LEVELS of them
extern int32_t ve_est_d3d_vertices;  // of level 0, as the shape reckoned it before growing

// One more segment on top of the trunk, at every level.
void ve_create_trunk(const VET_tree_param& tree, float bottom_scale, float top_scale, int32_t x_angle,
                     int32_t y_angle);
void ve_grow_branch(int level, const VET_tree_param& branch, MTT_vector start, int depth = 1);
// Coarse ones have two triangles from level 2 on. Small plants would shrink by that: they are all leaf.
void ve_add_leaves(int level, const VET_tree_param& leaves, const VET_tip& tip, bool coarse = true);

// ---- shapes (tree_shapes.cpp, plant_shapes.cpp)
void ve_randomise_tree(VET_tree_param& tree);  // all but its type
void ve_grow_tree(const VET_tree_param& tree);
void ve_randomise_plant(VET_tree_param& plant);
void ve_grow_plant(const VET_tree_param& plant);

// What several of them share.
void ve_set_leaf_breadth(VET_tree_param& tree);
void ve_set_leaf_curls(VET_tree_param& tree);  // one leaf a tip, not turned
void ve_set_leaf_ring(VET_tree_param& tree);   // leaves all around, rising a little
void ve_set_leaf_steps(VET_tree_param& tree);
void ve_set_no_branches(VET_tree_param& tree);
uint8_t ve_draw_small_leaf();  // a type that is attached at its end
// The record of one ring: so many leaves, grown by so many steps.
VET_tree_param ve_det_leaf_ring(const VET_tree_param& tree, int32_t leaves, int steps, int32_t tilt);
// The coarse levels leave rings out.
inline bool ve_level_has_ring(int level, int ring) {
    return level < 2 || (level == 2 ? ring % 3 != 0 : ring % 2 == 1);
}
// A copy of the record with its tilt and that heading varied by chance.
VET_tree_param ve_det_branch(const VET_tree_param& tree, int32_t heading);
