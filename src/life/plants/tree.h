// tree.h: grows one tree or plant from a record of parameters, in four levels of detail at once.
//
// life/plants/ holds what grows. Begin here; vegetation.h has the seeded designs of planets, stations and
// buildings, surface_vegetation.h stands them on the ground.
//
// A design grows along -y until its final turn. All its chance comes from mt_random: seed that first, and it
// is the same every time. Whoever has a design owns its models; no other design touches them.
#pragma once
#include <cstdint>

#include "mesh/poly_def.h"

constexpr int VE_LEVELS = 4;  // of detail: hi, medium, low, tiny
constexpr int VE_TREE_TYPES = 10, VE_PLANT_TYPES = 3;
constexpr int VE_FREE = 255;  // tree_type of a design that wasn't made yet

// Lengths are in units of the part models, angles in thousandths of a degree. Each branch gets a copy, in
// which the fields marked * describe that branch.
struct VET_tree_param {
    // Trees: 0 and 1 spreading, 2 and 3 tall, 4 and 5 zigzag, 6 and 7 palms, 8 and 9 palms with branches.
    // Plants: 0 rosette, 1 stalks, 2 stem. Any other is grown as 0.
    int32_t tree_type = VE_FREE;
    float base_size, size;          // size: a tenth of the finished model's radius
    float height, width;            // before the tips got their leaves and before scaling
    float leaf_height, leaf_width;  // of the finished model
    uint32_t main_branches;         // at the trunk's top; also crown rings, leaf rings and stalks

    // ---- trunk
    float trunk_length;  // of each segment
    uint8_t trunk_segments;
    uint8_t side_start;  // first segment with side branches or a whorl of leaves
    uint8_t side_cyl_type;
    int32_t side_rings;  // plants: rings of leaves
    int32_t side_count;  // branches or leaves of a segment
    int32_t side_recur;  // max_recur of side branches
    float trunk_taper;   // top by bottom
    uint8_t trunk_cyl_type;
    int32_t trunk_x_angle, trunk_y_angle;

    // ---- branches
    int32_t x_angle, x_base;       // * tilt from upright, and that around which sub-branches spread
    int32_t x_rot_var, x_rot_jit;  // how far they spread, and by chance; jitters are 1 at least
    uint8_t spread_evenly;         // 0: all take x_base
    int32_t y_angle;               // * heading
    int32_t y_rot_var, y_rot_jit;
    float branch_len;                // * of its parent
    float branch_sht, branch_var;    // each generation is so much shorter, plus so much by chance
    float branch_rad;                // * at its bottom
    float branch_red;                // top by bottom
    uint8_t branch_cyl_type;         // * at level 0
    int32_t branch_min, branch_max;  // sub-branches; palms and plants: leaves of a ring
    int32_t bark_type;               // 0 to 8
    uint8_t branch_end;              // 1: all sub-branches start at the tip
    int32_t max_recur;               // generations of branches, 0 to 5

    // ---- leaves
    uint8_t has_leaves, leaves_last_only;  // at the tips of branches; only at those of the last generation
    uint8_t leaf_type;                     // 1 to 6; 255: still to be chosen
    uint32_t leaves_per_tip;
    float leaf_length, leaf_breadth, leaf_size;
    float curl_tip, curl_mid1, curl_mid2, curl_edge;
    int32_t leaf_x_angle, leaf_x_jit;
    int32_t leaf_spread, leaf_y_jit;         // of their headings around the tip
    float leaf_size_step, leaf_length_step;  // from one whorl or ring to the next
};

struct VET_lod {
    uint16_t poly_index = INT_NO_MODEL;  // row of the Poly Table; none when the pools were full (logged)
    int32_t d3d_vertices = 0;            // three for each triangle
};

struct VET_vegetation_entry {  // a design
    VET_tree_param param = {};
    VET_lod lods[VE_LEVELS];
};

void ve_init();             // start-up: reads the cylinders and leaves; further calls do nothing
uint16_t ve_det_texture();  // slot in bm_textures of the one picture with all barks and leaves

enum VET_params { VE_RANDOMISE, VE_KEEP };  // draw all but tree_type anew, or grow the record as it is
// Both give the design's old models back and make new ones of radius 10 x size x scale, turned by the angles.
void ve_create_tree(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z,
                    float scale);
void ve_create_plant(VET_vegetation_entry& design, VET_params params, int32_t x, int32_t y, int32_t z);
void ve_release_design(VET_vegetation_entry& design);  // its models; it is VE_FREE afterwards

extern char ve_tree_report[800];  // vertices and faces of the tree made last, by anybody; copy it to keep it
