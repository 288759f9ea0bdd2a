// cylinder.h: turns a profile about the z axis and shapes the solid: hulls, engines, legs, station rings,
// storeys, animal bodies.
//
// A profile is a part with 2n vertices: the first n are the points of a line from one end of the axis to the
// other, and its faces are those of one segment. Vertex j * n + k of the solid is point k in segment j.
#pragma once
#include <cstddef>

#include "mesh/sys_design.h"
#include "mesh/wing.h"

enum { SD_WIDTH, SD_WIDTH_LENGTH, SD_TAPER, SD_TAPER_WIDTH_LENGTH };  // distortion types

// Lies in ship files as it is here; comp = {} brings the defaults back. Sizes of three are those of the first
// three points, of the middle ones and of the last three. Angles are thousandths of a degree.
struct SDT_cyl_comp {
    int32_t unused1 = 0;
    int32_t segments = 0;     // around the axis, 3 at least
    int32_t texture = 0;      // slot in bm_textures
    int32_t type = -1;        // row of sd_cyl_profile_table
    int32_t distortion = -1;  // SD_WIDTH and so on; -1 keeps the profile's own size across
    int32_t suppress_top = 0, suppress_bottom = 0;  // that end takes the middle sizes
    float x = 0, y = 0, z = 0;                      // where the ship's builder puts it
    float top_mount_z = 0, bottom_mount_z = 0;      // written by the generator: z of the row's mount vertices
    float width[3] = {};                            // along x
    float height[3] = {};                           // along y, where y < 0
    float depth[3] = {};                            // along y elsewhere
    float length = 0;
    // Of the row's length vertex, in the segments around the first and around the one opposite.
    float top_length = 0, bottom_length = 0;
    float x_skew = 0, y_skew = 0;              // sideways shift, growing towards the first point
    float move_x = 0, move_y = 0, move_z = 0;  // after turning
    int32_t bend_x_angle = 0, bend_x_anticlockwise = 0;
    float bend_x_radius = 0;
    int32_t bend_y_angle = 0, bend_y_anticlockwise = 0;
    float bend_y_radius = 0;
    int32_t x_angle = 0, y_angle = 0, z_angle = 0;
    int32_t wrap_texture = 1;  // 1: once around each half, 0: on each segment, every second one mirrored
    float radius = 0;          // written by the generator: greatest distance of a vertex from the origin
    int32_t component = 0, damage_limit = 0;  // the ship builder's
    SDT_wing_mount fins[2] = {};              // not turned or bent with the solid
    int32_t unused2[22] = {};
};
static_assert(sizeof(SDT_cyl_comp) == 368 && offsetof(SDT_cyl_comp, move_x) == 104 &&
              offsetof(SDT_cyl_comp, wrap_texture) == 152 && offsetof(SDT_cyl_comp, fins) == 168);

// Replaces the part by the solid. Fewer than 3 segments, or more vertices or faces than a part holds, are
// refused: an entry, 1, the part as it was and the record's radius 0, by which ships drop a section.
// Otherwise 0.
int sd_create_distorted_cylinder(SDT_poly_def& part, SDT_cyl_comp& cylinder);
// The same with a profile of the caller's in place of that of the record's type.
int sd_distort_profile(const SDT_poly_def& profile, SDT_poly_def& part, SDT_cyl_comp& cylinder);
// The plain way, for weapons and debris: turned to that radius and length.
int sd_lathe_profile(const SDT_poly_def& profile, SDT_poly_def& part, int segments, float radius,
                     float length);

struct SDT_cyl_profile {
    int32_t type;
    const char* model;  // "objects/MODEL.txt"
    // How far from the segment opposite the first one those lie that take the bottom length, and how far from
    // the first one those that take the top length.
    int32_t depth_length[3], height_length[3];
    int32_t top_mount, bottom_mount, length_vertex;
};
constexpr int SD_CYL_PROFILES = 78;
extern const SDT_cyl_profile sd_cyl_profile_table[SD_CYL_PROFILES];
// Reads the model of that row. Each subsystem loads its own at start-up, before anything is built from them.
void sd_load_profile(int32_t type);
const SDT_poly_def* sd_find_profile(int32_t type);  // null when it has no row or isn't loaded

// ---- on turned solids
// Bends a grid of segments × rings along an arc; with keep_ends the end rings go with their neighbours.
void sd_bend_vertex_rings(MTT_vector* vertices, int segments, int rings, bool keep_ends, int32_t angle_x,
                          bool anticlockwise_x, float radius_x, int32_t angle_y, bool anticlockwise_y,
                          float radius_y);
// Gives each of the part's segments the direction and size of one outline vector.
void sd_shape_segments_to_outline(SDT_poly_def& part, const MTT_vector* outline, int count);
// Leaves those rows of faces of sd_part_poly_def, a grid of columns × rows, in sd_work_poly.
void sd_select_face_columns(int columns, int rows, int first_row, int last_row);
