// fractal_mesh.h: a mesh that is split finer and finer, and the work tables that go with it.
//
// The ground of a planet is such a mesh; so are an asteroid ring and the earthworks of cities. Points lie in
// the mesh's own frame, around the planet's centre. Both records are some megabytes: take them from
// in_malloc, and clear only what is in use.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FR_MAX_VERTICES = 64'000, FR_MAX_FACES = 68'000;
constexpr int FR_MAX_BASE_FACES = 12'000;
// A mesh is split only while it has fewer of both: then the result fits.
constexpr int FR_VERTEX_SPLIT_LIMIT = 8'000, FR_FACE_SPLIT_LIMIT = 16'000;
constexpr int FR_MAX_VERTEX_EDGES = 12;  // edges that meet in a vertex, at most

constexpr uint8_t FR_VOLCANO_CRATER = 0x22;  // a face type beside those of PLT_terrain: the top of a volcano
constexpr uint16_t FR_NO_GROUP = 0xffff;

struct FRT_face {
    uint16_t group;       // in fr_vb_groups
    uint8_t type;         // PLT_terrain (planets/planet_solid.h) or FR_VOLCANO_CRATER
    uint8_t orientation;  // 0 to 7: how a square picture lies on it, so that neighbours join
    // Place in its base face, which has 1. A child has its parent's x 4, plus 1, 2, 3 at the parent's first,
    // second and third corner.
    uint16_t path;
    uint16_t tex[3][2];   // texels of the corners, 0 to 511; once it is coloured, in the atlas of grains
    int32_t vertices[3];  // (second - first) x (third - first) points away from the planet
    uint32_t colour[3], water_colour[3];  // 0xAARRGGBB; the first is white, its alpha the weight of the grain
    float variation[3];                   // around 0.5: how the water swings there
};

struct FRT_fractal_poly {
    MTT_vector origin;  // in the world; moves with the floating origin
    int32_t x_angle, y_angle, z_angle;
    int32_t vertex_count, face_count;
    MTT_vector positions[FR_MAX_VERTICES];
    MTT_vector water_positions[FR_MAX_VERTICES];  // the water's level above or below each
    MTT_vector directions[FR_MAX_VERTICES];       // from the centre; a midpoint has the mean of its ends'
    MTT_vector view_positions[FR_MAX_VERTICES];   // for a cull: see fr_det_view_positions
    FRT_face faces[FR_MAX_FACES];
};

// Names a face from one cycle to the next. The child in the middle keeps its parent's.
struct FRT_lineage {
    uint32_t history;  // 1 for a base face; a corner child has its parent's x 2, or 256 x 4^level
    uint32_t path;     // number of the base face; a corner child has its parent's x 4, plus 1, 2 or 3
};

struct FRT_midpoint {
    uint16_t other_end, vertex;  // the first is 0xffff in a free one
};

struct FRT_fractal_db {
    // by vertex
    FRT_midpoint midpoints[FR_VERTEX_SPLIT_LIMIT][FR_MAX_VERTEX_EDGES];  // of the split under way
    float height[FR_MAX_VERTICES];                                       // about 0 to 1; the sea lies at 0.5
    uint32_t seed[FR_MAX_VERTICES];              // number of the base vertex; a midpoint's ends added up
    MTT_vector vertex_normals[FR_MAX_VERTICES];  // unit vectors from FR_PHASE_FINISH_VERTICES on
    float texture_coords[FR_MAX_VERTICES][2];    // on the planet's picture, 0 to 1; likewise

    // by face
    FRT_lineage lineage[FR_MAX_FACES];
    int32_t base_face[FR_MAX_FACES];  // that it descends from
    // Its settlement among the planet's, its volcano and its crater; -1 none.
    int32_t city[FR_MAX_FACES], volcano[FR_MAX_FACES], crater[FR_MAX_FACES];
    MTT_vector face_normals[FR_MAX_FACES];  // once it is coloured

    // by vertex and by face of the base mesh
    int32_t base_to_active[FR_MAX_VERTICES];  // -1: not copied by this cull
    int32_t in_range[FR_MAX_BASE_FACES];      // 1: kept by this cycle's cull
    int32_t was_in_range[FR_MAX_BASE_FACES];  // and by that of the surface that is shown
};

// The number that a split of so many faces gives to a child of one: 0 is that in the middle, which takes its
// parent's place, 1 to 3 are those at its corners.
constexpr int fr_det_child_face(int face, int face_count, int child) {
    return child == 0 ? face : face_count + 3 * face + child - 1;
}

// ---- between the mesh's frame and the world
MTT_vector fr_det_world_direction(const FRT_fractal_poly& mesh, MTT_vector direction);
MTT_vector fr_det_world_point(const FRT_fractal_poly& mesh, const MTT_vector& point);
MTT_vector fr_det_mesh_point(const FRT_fractal_poly& mesh, const MTT_vector& world_point);
MTT_vector fr_det_face_centre(const FRT_fractal_poly& mesh, const FRT_face& face);  // in the mesh's frame

// Fills view_positions: each vertex turned into the world, moved by the offset and turned back by the view's
// angles. With `guard` no z is 0.
void fr_det_view_positions(FRT_fractal_poly& mesh, const MTT_vector& offset, const int32_t view_angles[3],
                           bool guard);

// ---- the midpoints of a split, so that both faces on an edge get the same one
void frts_clear_midpoints(FRT_fractal_db& db);  // before the first split, and after each
int frts_find_subdivided_vert(const FRT_fractal_db& db, int a, int b);  // 0 when the edge has none yet
int frts_det_subdivide_vert(const FRT_fractal_db& db, int a, int b);    // then `a`, after logging
void frts_log_vert_pair_subdivided(FRT_fractal_db& db, int a, int b, int midpoint);  // in the row of `a`
// The next vertex of the mesh becomes the edge's midpoint, known from both ends, with its seed and direction.
// Its position is the caller's to set.
int frts_add_midpoint(FRT_fractal_poly& mesh, FRT_fractal_db& db, int a, int b);
FRT_lineage frts_det_child_lineage(const FRT_lineage& parent, int level, int corner);  // corner 1 to 3
