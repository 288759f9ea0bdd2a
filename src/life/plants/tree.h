// tree.h: grows a tree or small plant from a record of parameters, as four models with different levels of
// detail.
//
// life/plants/ holds trees and small plants. Begin here. vegetation.h chooses the trees and plants of each
// planet, and the trees in stations and settlements. surface_vegetation.h plants them on the ground.
//
// Trees and plants grow along -y. The finished models are turned by the angles that the caller gives. All
// random numbers come from mt_random: with the same seed, a tree is always the same. The owner of a design (a
// VET_vegetation_entry) also owns its models.
#pragma once
#include <cstdint>

#include "mesh/poly_def.h"

constexpr int VE_LEVELS = 4;  // levels of detail: 0 is the finest, 3 the coarsest
constexpr int VE_TREE_TYPES = 10, VE_PLANT_TYPES = 3;
constexpr int VE_FREE = 255;  // the tree_type of an empty design

// Describes a tree or small plant. Lengths are in the units of the ready-made cylinders and leaves, those of
// the finished model in world units, angles in thousandths of a degree. While a tree grows, each branch gets
// a copy of this record: the fields that speak of "this branch" describe the single branch that has the copy.
struct VET_tree_param {
    // Trees: 0 and 1 spread widely, 2 and 3 are tall, 4 and 5 have a zigzag trunk, 6 and 7 are palms, 8 and 9
    // palms with branches. Small plants: 0 is a rosette of leaves, 1 has stalks, 2 a stem. An unknown number
    // counts as 0.
    int32_t tree_type = VE_FREE;
    float base_size;                // the smallest possible `size`
    float size;                     // a tenth of the finished model's radius
    float height, width;            // size of the tree before it gets leaves and is scaled
    float leaf_height, leaf_width;  // size of the finished model (not of a leaf)
    // Number of branches at the top of the trunk. For palms: number of rings of leaves there. For small
    // plants: number of rings of leaves, or number of stalks.
    uint32_t main_branches;

    // ---- trunk
    float trunk_length;  // length of each segment of the trunk
    uint8_t trunk_segments;
    uint8_t side_start;     // the first segment of the trunk that has side branches or a ring of leaves
    uint8_t side_cyl_type;  // the ready-made cylinder for side branches (VE_CYL_8 and so on)
    int32_t side_rings;     // small plants with stalks or a stem: number of rings of leaves
    int32_t side_count;     // number of side branches or leaves on each segment of the trunk
    int32_t side_recur;     // generations of branches on the sides of the trunk, 0 to 5
    float trunk_taper;      // the smaller it is, the more the trunk narrows towards its top
    uint8_t trunk_cyl_type;
    int32_t trunk_x_angle, trunk_y_angle;

    // ---- branches
    int32_t x_angle;        // tilt of this branch from upright
    int32_t x_base;         // usual tilt of the sub-branches of this branch
    int32_t x_rot_var;      // range over which the tilts of the sub-branches are spread
    int32_t x_rot_jit;      // random part of the tilt, at least 1
    uint8_t spread_evenly;  // 1: the tilts of the sub-branches are spread over x_rot_var; 0: they aren't
    int32_t y_angle;        // heading of this branch: direction around the y axis
    int32_t y_rot_var;      // range over which the headings of the sub-branches are spread
    int32_t y_rot_jit;      // random part of the heading, at least 1
    // Length of the branch from which this branch grows. For a branch that grows from the trunk: a random
    // length.
    float branch_len;
    float branch_sht;  // least length of this branch, as a share of branch_len
    float branch_var;  // greatest random addition to branch_sht
    // Width at the bottom of this branch: a factor for the width of the cylinder model from which it is made.
    float branch_rad;
    float branch_red;         // width at the top as a share of the width at the bottom
    uint8_t branch_cyl_type;  // cylinder that forms this branch in the finest model (VE_CYL_5…)
    // Each branch has at least branch_min sub-branches, and fewer than branch_max, unless both are equal.
    // (The game always makes them equal.) Palms and plants: branch_max is the number of leaves in a ring.
    int32_t branch_min, branch_max;
    int32_t bark_type;   // 0 to 8: which of the barks on the texture
    uint8_t branch_end;  // 1: all sub-branches start at the tip of the branch
    int32_t max_recur;   // generations of branches, 0 to 5

    // ---- leaves
    uint8_t has_leaves;        // 1: there are leaves at the tips of branches
    uint8_t leaves_last_only;  // 1: only the last generation of branches has leaves
    uint8_t leaf_type;         // 1 to 6; 255: not chosen yet
    uint32_t leaves_per_tip;
    float leaf_length, leaf_breadth;  // factors that stretch the leaf model along and across
    float leaf_size;                  // factor that then enlarges the stretched leaf in all directions
    float curl_tip, curl_mid1, curl_mid2, curl_edge;  // how far the points of a leaf are bent down
    int32_t leaf_x_angle, leaf_x_jit;                 // tilt of the leaves, and its random part
    int32_t leaf_spread, leaf_y_jit;  // range of the headings of the leaves, and the random part of a heading
    float leaf_size_step, leaf_length_step;  // growth of leaf_size and leaf_length from one ring to the next
};

// The model for one level of detail.
struct VET_lod {
    uint16_t poly_index = INT_NO_MODEL;  // row of the Poly Table, or INT_NO_MODEL
    int32_t d3d_vertices = 0;            // number of triangle vertices: three for each triangle
};

// A design: the parameters of a tree or plant, and its finished models.
struct VET_vegetation_entry {
    VET_tree_param param = {};
    VET_lod lods[VE_LEVELS];
};

void ve_init();  // reads the ready-made cylinders and leaves at start-up; further calls do nothing
// Returns the slot of the texture that contains all barks and leaves.
uint16_t ve_det_texture();

// How a tree or plant gets its parameters. VE_RANDOMISE: all parameters but tree_type are chosen by chance,
// and replace the parameters in the record. VE_KEEP: the parameters in the record are used.
enum VET_params { VE_RANDOMISE, VE_KEEP };
// These two functions grow a tree or small plant from design.param, which VE_RANDOMISE fills first. They
// replace the models of the design. The new models have the radius 10 x param.size x scale (for plants, scale
// is 1), and are turned by the angles x, y and z.
void ve_create_tree(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z,
                    float scale);
void ve_create_plant(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z);
void ve_release_design(VET_vegetation_entry& design);  // frees the models and empties the design

// A text with the numbers of vertices and faces of the last tree that was made. The next tree overwrites it.
extern char ve_tree_report[800];
