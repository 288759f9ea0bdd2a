// fractal_mesh.h: a mesh of triangles that can be split into finer ones, and the tables that splitting needs.
//
// The ground of a planet is such a mesh. Asteroid rings, and the lawns of buildings and stations, use the
// same kind of mesh. Positions are in the mesh's own frame, whose origin is the planet's centre.
// FRT_fractal_poly and FRT_fractal_db take some megabytes each: allocate them with in_malloc, and clear only
// the part that is in use.
//
// A split turns each face into four. The middles of its three edges become new vertices, the midpoints. They
// are the corners of the middle child, which takes the place of its parent in `faces`. The other three
// children each keep one corner of the parent. They are called corner children and are added at the end.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FR_MAX_VERTICES = 64'000, FR_MAX_FACES = 68'000;
constexpr int FR_MAX_BASE_FACES = 12'000;  // faces of a planet's model, before any split
// A mesh may be split only while it has fewer vertices and faces than this. Otherwise the result may not fit.
constexpr int FR_VERTEX_SPLIT_LIMIT = 8'000, FR_FACE_SPLIT_LIMIT = 16'000;
constexpr int FR_MAX_VERTEX_EDGES = 12;  // greatest number of edges that meet in a vertex

constexpr uint8_t FR_VOLCANO_CRATER = 0x22;  // type of the faces at the top of a volcano, which hold the lava
constexpr uint16_t FR_NO_GROUP = 0xffff;     // FRT_face::group of a face that has no group yet

struct FRT_face {
    uint16_t group;       // index in fr_vb_groups of the group of faces with which this face is drawn
    uint8_t type;         // kind of ground: PLT_terrain (planets/planet_solid.h) or FR_VOLCANO_CRATER
    uint8_t orientation;  // 0 to 7: how square textures are turned here, so that neighbours match
    // Where this face lies in its base face (the face of the planet's model from which it was split). A base
    // face has path 1. In a split, the new face in the middle gets 4 x path, and those at the corners 1 to 3
    // get 4 x path + corner.
    uint16_t path;
    // Texture coordinates of the corners, in texels from 0 to 511. At first they belong to the planet's
    // texture. frts_colour_face replaces them by coordinates in the grain texture, which gives the ground its
    // fine structure.
    uint16_t tex[3][2];
    int32_t vertices[3];       // the corners; (second - first) x (third - first) points away from the planet
    uint32_t colour[3];        // 0xAARRGGBB, always white; alpha is the strength of the grain texture
    uint32_t water_colour[3];  // colours of the water over the corners, 0xAARRGGBB
    // How the water at each corner rises and falls. Corners with 0 are highest when corners with 1 are
    // lowest. Corners with values in between move less, and at 0.5 the water lies still.
    float variation[3];
};

struct FRT_fractal_poly {
    MTT_vector origin;  // position of the planet's centre in the world; moves with the floating origin
    int32_t x_angle, y_angle, z_angle;
    int32_t vertex_count, face_count;
    MTT_vector positions[FR_MAX_VERTICES];
    MTT_vector water_positions[FR_MAX_VERTICES];  // surface of the water above (or below) each vertex
    // Direction of each vertex from the planet's centre. Its length is 1, or a little less for vertices that
    // were added in the middle of an edge.
    MTT_vector directions[FR_MAX_VERTICES];
    MTT_vector view_positions[FR_MAX_VERTICES];  // positions in a viewer's frame (fr_det_view_positions)
    FRT_face faces[FR_MAX_FACES];
};

// Two numbers that identify a face. They are the same each time the ground is built. The faces of a mesh are
// sorted by `history`, and those with the same `history` by `path`: asteroids and animals rely on this order.
// When a face is split, one of the new faces lies in its middle and one at each corner.
struct FRT_lineage {
    uint32_t history;  // in which splits the face came from a corner, not from the middle
    uint32_t path;     // the base face, and the corner at which each split of `history` put the face
};

// The midpoint of an edge, in a table that has a row for each vertex (FRT_fractal_db::midpoints). The edge
// leads from the row's vertex to other_end.
struct FRT_midpoint {
    uint16_t other_end;  // a vertex; 0xffff if the entry is free
    uint16_t vertex;     // the edge's midpoint
};

// Tables for building a mesh
struct FRT_fractal_db {
    // ---- an entry for each vertex
    // For each vertex, the midpoints of the edges that end there, while faces are being split. So the
    // midpoint of an edge is stored twice, once for each end.
    FRT_midpoint midpoints[FR_VERTEX_SPLIT_LIMIT][FR_MAX_VERTEX_EDGES];
    float height[FR_MAX_VERTICES];   // height value of the ground: about 0 to 1, with the sea's level at 0.5
    uint32_t seed[FR_MAX_VERTICES];  // random seed. Base vertex: its index; midpoint: sum of both ends' seeds
    // Sums of the normals of the faces around each vertex. FR_PHASE_FINISH_VERTICES gives them length 1.
    MTT_vector vertex_normals[FR_MAX_VERTICES];
    // Coordinates on the planet's texture, 0 to 1. FR_PHASE_FINISH_VERTICES sets them.
    float texture_coords[FR_MAX_VERTICES][2];

    // ---- an entry for each face
    FRT_lineage lineage[FR_MAX_FACES];
    int32_t base_face[FR_MAX_FACES];  // index of the face of the planet's model from which the face was split
    int32_t city[FR_MAX_FACES];     // index in PLT_planet::cities of the settlement on this face, -1 for none
    int32_t volcano[FR_MAX_FACES];  // index in fr_volcanoes of the volcano on this face, -1 for none
    int32_t crater[FR_MAX_FACES];   // index in fr_craters of the crater on this face, -1 for none
    MTT_vector face_normals[FR_MAX_FACES];  // set by frts_colour_face

    // ---- an entry for each vertex or face of the planet's model: which of them have been copied into the
    // mesh, because they lie within the horizon
    int32_t base_to_active[FR_MAX_VERTICES];  // index of the vertex's copy, -1 if it hasn't been copied
    int32_t in_range[FR_MAX_BASE_FACES];      // 1 if the face has been copied, otherwise 0
    // A copy of in_range, made when the ground is shown. At present nothing reads it.
    int32_t was_in_range[FR_MAX_BASE_FACES];
};

// Returns the index of one of the four faces that replace a face in a split. Child 0 lies in the middle and
// takes the old index, 1 to 3 lie at the corners. `face_count` is the number of faces before the split.
constexpr int fr_det_child_face(int face, int face_count, int child) {
    return child == 0 ? face : face_count + 3 * face + child - 1;
}

// ---- conversions between positions in a mesh and in the world
MTT_vector fr_det_world_direction(const FRT_fractal_poly& mesh, MTT_vector direction);
MTT_vector fr_det_world_point(const FRT_fractal_poly& mesh, const MTT_vector& point);
MTT_vector fr_det_mesh_point(const FRT_fractal_poly& mesh, const MTT_vector& world_point);
MTT_vector fr_det_face_centre(const FRT_fractal_poly& mesh, const FRT_face& face);  // mean of its corners

// Computes view_positions of all vertices, for a viewer who looks along the z axis. `offset` leads from the
// viewer to the mesh's origin. If `guard` is true, a z of 0 becomes 0.0001, for callers that divide by z.
void fr_det_view_positions(FRT_fractal_poly& mesh, const MTT_vector& offset, const int32_t view_angles[3],
                           bool guard);

// ---- the table of midpoints. It ensures that two faces with a common edge get the same midpoint.
void frts_clear_midpoints(FRT_fractal_db& db);  // call this before the first split and after each split
// Returns the midpoint of the edge from vertex a to vertex b, or 0 if the edge has none yet.
int frts_find_subdivided_vert(const FRT_fractal_db& db, int a, int b);
// Returns the midpoint of an edge that must have one. If it has none, logs an error and returns `a`.
int frts_det_subdivide_vert(const FRT_fractal_db& db, int a, int b);
// Stores the midpoint of the edge from a to b in the row db.midpoints[a]. The row for b needs a second call.
// If there is no room, logs an error.
void frts_log_vert_pair_subdivided(FRT_fractal_db& db, int a, int b, int midpoint);
// Adds a vertex for the middle of the edge from a to b, and returns its index. The caller must set its
// position, which may be above or below the edge.
int frts_add_midpoint(FRT_fractal_poly& mesh, FRT_fractal_db& db, int a, int b);

// The lineage of a face of the planet's or ring's model, before any split
constexpr FRT_lineage fr_det_base_lineage(int base_face) {
    return {1, uint32_t(base_face)};
}
// The lineage of the new face at corner 1, 2 or 3 of a face that is split. The new face in the middle keeps
// that of its parent. `level` is the detail level before the split.
FRT_lineage frts_det_child_lineage(const FRT_lineage& parent, int level, int corner);
