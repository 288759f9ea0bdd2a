// tree_local.h: the tools with which the shapes of trees and plants are grown.
#pragma once
#include "life/plants/tree.h"
#include "mesh/sys_design.h"

// ---- chance. Draw each random number in a statement of its own: their order decides what grows on a planet.

// Returns a random number in a range of this width around 0.
inline int32_t ve_jitter(int32_t range) {
    return mt_random_below(range) - range / 2;
}

// ---- parts and working models (tree_mesh.cpp)
using VET_part_model = SDT_poly_def;  // a ready-made cylinder or leaf; its field `type` says which one
// Ready-made cylinders with 8, 5 and 3 sides. VE_CYL_2 is only two flat strips that cross, VE_CYL_1 a single
// strip. One edge of each cylinder lies on the y axis, from vertex 0 to the first vertex of the top. There
// the next segment of a trunk continues, and sub-branches begin.
enum : uint8_t { VE_CYL_8 = 1, VE_CYL_5, VE_CYL_3, VE_CYL_2, VE_CYL_1 };
enum : bool { VE_FINE_LEAVES = false, VE_COARSE_LEAVES = true };
constexpr uint8_t VE_ANY_LEAF = 255;  // a leaf_type that hasn't been chosen yet

extern VET_part_model ve_cyl_models[VE_CYL_1];  // the ready-made cylinders; index: type - 1
void ve_load_part_models();

// Copies the cylinder to `out`, and gives it this length and the texture of this bark. Multiplies its width
// at the top by top_scale, and at the bottom by bottom_scale. Returns the first vertex of its top, or logs an
// error and returns -1 if the cylinder's type is unknown.
int ve_distort_cyl(const VET_part_model& cylinder, VET_part_model& out, float top_scale, float bottom_scale,
                   float length, int bark_type);
// Builds a leaf in `out` from the parameters `leaf`. `coarse` allows the simplest leaves at the two coarsest
// levels of detail. Returns the vertex where the leaf is attached to its branch. If the leaf's type is
// unknown, logs an error and returns -1.
int ve_distort_leaf(int level, const VET_tree_param& leaf, VET_part_model& out, bool coarse);
// Appends a cylinder or leaf to a working model. Ends the program if the model is full.
void ve_add_poly_def(const VET_part_model& part, SDT_work_poly& work);
// Removes the vertices that no face uses. The others keep their order.
void ve_delete_unused_vert(SDT_work_poly& work);
struct VET_size {
    int32_t d3d_vertices;  // number of triangle vertices: three for each triangle
    float width, height;   // greatest distance from the y axis, and greatest distance upwards (along -y)
};
// Returns the size of the model, updates its normals and radius, and removes its bounding spheres.
VET_size ve_det_model_size(SDT_work_poly& work);
// Turns the normals of all leaves so that the plant is lit like one round volume, bright above and darker
// below. With normals of their own, leaves that happen to face downwards would be dark slabs among bright
// ones. `height` is that of the plant.
void ve_soften_leaf_light(SDT_work_poly& work, float height);
// Scales the model to this radius, and `size` by the same factor.
void ve_scale_model(SDT_work_poly& work, float radius, VET_size& size);
void ve_rotate_model(SDT_work_poly& work, int32_t x, int32_t y, int32_t z);
// Stores the finished model in the Poly Table, and frees the model that was in `row`.
void ve_create_d3d_structure(uint16_t& row, SDT_work_poly& work, int32_t d3d_vertices);

// ---- growing (tree.cpp)
// The tip of a branch or of the trunk: leaves can grow there.
struct VET_tip {
    uint32_t vertex;           // index in the working model
    int32_t x_angle, y_angle;  // tilt and heading of the branch
};
constexpr int VE_MAX_RECUR = 5;  // most generations of branches
// One level of detail of the tree that is growing. Each new branch is added to all four levels.
struct VET_level {
    SDT_work_poly model;
    VET_tip trunk_tip;
    MTT_vector trunk_top;              // where the next segment of the trunk, or its branches, start
    int32_t tip_counts[VE_MAX_RECUR];  // number of tips, by generation of branches
    VET_tip tips[VE_MAX_RECUR][SD_MAX_WORK_VERTICES / 8 + 1];  // every branch has at least 8 vertices
};
extern VET_level* ve_levels;  // one record for each of the VE_LEVELS detail levels
// Estimated number of triangle vertices at level 0, the finest. Trees get fewer branches until this number is
// small enough.
extern int32_t ve_est_d3d_vertices;

// Adds one more segment to the top of the trunk, at every level of detail. The scales are factors for the
// width of its ends. The segment is tilted from upright by x_angle, in the direction y_angle.
void ve_create_trunk(const VET_tree_param& tree, float bottom_scale, float top_scale, int32_t x_angle,
                     int32_t y_angle);
// Grows a branch from `start`, and all its sub-branches. `depth` is the generation of the branch, from 1.
void ve_grow_branch(int level, const VET_tree_param& branch, MTT_vector start, int depth = 1);
// Adds the leaves at the tip of one branch (or trunk) to the model for this level of detail. With
// VE_COARSE_LEAVES, leaves have only two triangles in the models 2 and 3, the coarsest. Small plants consist
// mostly of leaves and would seem to shrink: they need VE_FINE_LEAVES.
void ve_add_leaves(int level, const VET_tree_param& leaves, const VET_tip& tip,
                   bool coarse = VE_COARSE_LEAVES);

// ---- shapes (tree_shapes.cpp, plant_shapes.cpp)
void ve_randomise_tree(VET_tree_param& tree);  // gives all parameters but the type random values
void ve_grow_tree(const VET_tree_param& tree);
void ve_randomise_plant(VET_tree_param& plant);
void ve_grow_plant(const VET_tree_param& plant);

// These functions choose some of the parameters by chance, for trees and for plants.
void ve_set_leaf_breadth(VET_tree_param& tree);
// Chooses how far the leaves are bent. Also sets the number of leaves to one for each tip of a branch, and
// the angles of the leaves to 0.
void ve_set_leaf_curls(VET_tree_param& tree);
void ve_set_leaf_ring(VET_tree_param& tree);  // spreads leaves all around a tip, tilted up a little
void ve_set_leaf_steps(VET_tree_param& tree);
void ve_set_no_branches(VET_tree_param& tree);  // always sets the same values
uint8_t ve_choose_small_leaf();

// Returns the parameters for one ring of leaves, which are raised by the angle `tilt`. With 0 steps the
// leaves are the smallest; each step makes them larger.
VET_tree_param ve_det_leaf_ring(const VET_tree_param& tree, int32_t leaves, int steps, int32_t tilt);
// The coarse levels of detail leave out some of the rings of leaves. `ring` is the number of a ring, from 0.
inline bool ve_level_has_ring(int level, int ring) {
    return level < 2 || (level == 2 ? ring % 3 != 0 : ring % 2 == 1);
}
// Returns the parameters for one branch of the tree: a copy of `tree`, with a random heading close to
// `heading`. The usual tilt of the sub-branches (x_base) also varies at random.
VET_tree_param ve_det_branch(const VET_tree_param& tree, int32_t heading);
