// cylinder.h: makes solids by turning a profile around the z axis: hulls, engines, landing legs, rings of
// stations, storeys of buildings, bodies of animals.
//
// A profile is a line of n points from one end of the axis (the "top") to the other (the "bottom"). The solid
// consists of segments: slices around the axis, as of an orange. Vertex j * n + k is point k of segment j.
// All vertices with the same k are a cross-section.
//
// A profile is stored as a part that holds one segment: its first n vertices are the points, the next n are
// the same points on the other side of the segment, and its faces lie between them.
#pragma once
#include <cstddef>

#include "mesh/sys_design.h"
#include "mesh/wing.h"

// Values of SDT_cyl_comp::distortion: which of the sizes in this record give the solid its shape.
enum {
    SD_WIDTH,         // top, middle and bottom have sizes of their own
    SD_WIDTH_LENGTH,  // like SD_WIDTH, but one cross-section is slanted, not at right angles to the axis
    // The size changes evenly from the top to the bottom. The bottom gets the middle size of the record. The
    // top differs from the bottom by as much as the record's top size differs from its bottom size.
    SD_TAPER,
    SD_TAPER_WIDTH_LENGTH  // SD_TAPER and SD_WIDTH_LENGTH together
};

// Describes a solid. Ship files contain this record as it is here. `width`, `height` and `depth` have three
// sizes each: for the top of the solid (the first three points of the profile), its middle, and its bottom
// (the last three points). Angles are thousandths of a degree.
struct SDT_cyl_comp {
    int32_t unused1 = 0;
    int32_t segments = 0;     // around the axis, at least 3
    int32_t texture = 0;      // slot in bm_textures
    int32_t type = -1;        // type of the profile in sd_cyl_profile_table; -1: a ship has no such part
    int32_t distortion = -1;  // which sizes below shape the solid (SD_WIDTH…); -1: only `length`
    int32_t suppress_top = 0,
            suppress_bottom = 0;  // 1: this end is scaled like the middle, not by its own size
    float x = 0, y = 0, z = 0;    // position in the ship; used by the ship builder only
    // Results: z of the two points where other parts are attached, one near each end of the solid.
    float top_mount_z = 0, bottom_mount_z = 0;
    float width[3] = {};   // how far the top, the middle and the bottom reach towards -x and +x
    float height[3] = {};  // how far they reach towards -y
    float depth[3] = {};   // how far they reach towards +y
    float length = 0;      // along z
    // With SD_WIDTH_LENGTH, these lengths replace `length` at the upper edge (-y) and the lower edge of one
    // cross-section (SDT_cyl_profile::length_vertex), so that it is slanted.
    float top_length = 0, bottom_length = 0;
    float x_skew = 0, y_skew = 0;              // shift of the top along x and y; decreases to 0 at the bottom
    float move_x = 0, move_y = 0, move_z = 0;  // shift of the whole solid after turning it
    // The solid is bent along an arc with this angle and radius, about the x axis and then about the y axis.
    int32_t bend_x_angle = 0, bend_x_anticlockwise = 0;
    float bend_x_radius = 0;
    int32_t bend_y_angle = 0, bend_y_anticlockwise = 0;
    float bend_y_radius = 0;
    int32_t x_angle = 0, y_angle = 0, z_angle = 0;  // turns the finished solid
    // 1: one side of the solid shows the texture, the other side its mirror image. 0: each segment shows the
    // whole texture, every second segment mirrored.
    int32_t wrap_texture = 1;
    float radius = 0;                         // result: greatest distance of a vertex from the origin
    int32_t component = 0, damage_limit = 0;  // used by the ship builder only
    SDT_wing_mount fins[2] = {};              // fins on the solid; they aren't turned or bent with the solid
    int32_t unused2[22] = {};
};
static_assert(sizeof(SDT_cyl_comp) == 368 && offsetof(SDT_cyl_comp, move_x) == 104 &&
              offsetof(SDT_cyl_comp, wrap_texture) == 152 && offsetof(SDT_cyl_comp, fins) == 168);

// These functions build a solid in `part`, replacing its content. If that is impossible, they log an error,
// leave the part alone and return 1, otherwise 0.

// Builds the solid that `cylinder` describes. An unknown type is logged and gets the profile of a ship's
// hull. On failure cylinder.radius is 0: ships leave out such parts.
int sd_create_distorted_cylinder(SDT_poly_def& part, SDT_cyl_comp& cylinder);
// Does the same, but with this profile instead of the profile that cylinder.type names.
int sd_distort_profile(const SDT_poly_def& profile, SDT_poly_def& part, SDT_cyl_comp& cylinder);
// Builds a simple solid, scaled to this radius and length, for weapons and debris. It lies around the z axis,
// from z = -length to 0.
int sd_lathe_profile(const SDT_poly_def& profile, SDT_poly_def& part, int segments, float radius,
                     float length);

struct SDT_cyl_profile {
    int32_t type;
    const char* model;  // the profile's file is "objects/MODEL.txt"
    // The segments in which SDT_cyl_comp::bottom_length moves a vertex, to slant the solid. 0 is the lowest
    // segment, 1 the two beside it.
    int32_t depth_length[3];
    // The segments in which SDT_cyl_comp::top_length moves a vertex. 0 is the highest segment.
    int32_t height_length[3];
    // The two points of the profile where other parts can be attached. top_mount is the index of a point.
    // bottom_mount counts backwards: 1 is the last point. Both are 0 if nothing is attached to such solids.
    int32_t top_mount, bottom_mount;
    int32_t length_vertex;  // the point of the profile that top_length and bottom_length move
};
constexpr int SD_CYL_PROFILES = 78;
extern const SDT_cyl_profile sd_cyl_profile_table[SD_CYL_PROFILES];
// Reads the profile of this type, from which solids are made. Each subsystem calls this at start-up for the
// profiles that it uses.
void sd_load_profile(int32_t type);
// Returns the profile of this type, or null if there is no such type or its file hasn't been read.
const SDT_poly_def* sd_find_profile(int32_t type);

// ---- changing finished solids

// Bends a solid along an arc, first about the x axis and then about the y axis. An angle of 0 doesn't bend
// it. With `keep_ends`, the caps that close the solid stay flat.
void sd_bend_vertex_rings(MTT_vector* vertices, int segments, int cross_sections, bool keep_ends,
                          int32_t angle_x, bool anticlockwise_x, float radius_x, int32_t angle_y,
                          bool anticlockwise_y, float radius_y);
// Changes the outline of a solid (its shape as seen along the z axis), for example to a square. `outline` has
// a point for each of the `count` segments. The segment is scaled so that its outermost vertices get the x
// and y of this point.
void sd_shape_segments_to_outline(SDT_poly_def& part, const MTT_vector* outline, int count);
// Replaces the faces of sd_work_poly by some of the faces of sd_part_poly_def. The part's faces form a grid,
// and are sorted by column. Of each column, copies the rows from `first_row` to `last_row`.
void sd_select_face_columns(int columns, int rows, int first_row, int last_row);
