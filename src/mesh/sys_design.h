// sys_design.h: what models are made of before they can be drawn.
//
// mesh/ holds the tools for models: read, turn, weld, cut, make ready to draw. Begin here, then poly_def.h.
//
// A part (SDT_poly_def) is one small piece, fresh from a generator or a model file. Parts are appended to a
// working model (SDT_work_poly), nearly always the shared sd_work_poly; convert.h turns that into a poly def.
#pragma once
#include <cstdint>

#include "base/maths.h"
#include "mesh/poly_def.h"

constexpr int SD_MAX_PART = 300;              // vertices and faces of a part
constexpr int SD_MAX_WORK_VERTICES = 13'000;  // of a working model
constexpr int SD_MAX_WORK_FACES = 12'000;

struct SDT_texel {
    uint16_t u, v;  // pixels of the face's texture
};

// Corners run around the face; seen from the front (corner 2 - corner 1) x (last corner - corner 1) points at
// the viewer. A quad is drawn as the triangles of corners 1, 2, 4 and 3, 4, 2.
struct SDT_face {
    uint8_t type;          // as in its model file: 0 textured, 1 plain, 2 plain with kind 1
    uint8_t flat;          // not 0: adds nothing to the normals of its vertices
    uint8_t layout;        // how it lies in a texture grid (sphere.h)
    uint8_t two_sided;     // not 0: drawn from both sides
    uint8_t kind;          // meaning set by the builders of planets and ground
    uint8_t vertex_count;  // 3 or 4
    uint16_t texture_a;    // slot in bm_textures, 0 none; its size scales the texels
    uint16_t texture_b;
    MTT_vector normal;
    SDT_texel texels[4];
    uint32_t corners[4];  // vertices
};

struct SDT_poly_def {
    int32_t type;
    int32_t vertex_count, face_count;
    float radius;  // greatest distance of a vertex from the origin
    MTT_vector vertices[SD_MAX_PART];
    SDT_face faces[SD_MAX_PART];
    uint16_t texture;  // slot in bm_textures, 0 none
};

struct SDT_work_poly {
    char name[32];
    uint8_t type;
    int32_t vertex_count, face_count, sphere_count;
    float radius;
    // What the poly def must have room for: the indices after appending or insetting, the vertices after
    // sdpg_prepare_d3d_poly.
    int32_t size_count;
    MTT_vector vertices[SD_MAX_WORK_VERTICES];
    MTT_vector normals[SD_MAX_WORK_VERTICES];
    SDT_face faces[SD_MAX_WORK_FACES];
    INT_bounding_sphere spheres[INT_MAX_SPHERES];
    uint16_t texture;  // of the part appended last
};

extern SDT_work_poly sd_work_poly;     // every builder's, one after the other
extern SDT_poly_def sd_part_poly_def;  // where generators put the part that is appended next

// Collision shape of a placed part. Kinds: -1 none, 0 sphere, 1 box, 4 to 7 further shapes.
struct SDT_comp_bounds {
    int32_t kind;
    int32_t x_angle, y_angle, z_angle;
    MTT_vector low, high;  // corners of the box around the part and its origin
    float radius;
    float first_size, second_size;  // by kind
};

// A placed part of a building, station or animal.
struct SDT_component {
    MTT_vector position;
    MTT_vector world_position;          // worked out by its owner
    int32_t x_angle, y_angle, z_angle;  // thousandths of a degree; z turns with the whole
    uint16_t mesh;                      // row of the Poly Table
    float radius;                       // animals: length of a foot
    SDT_comp_bounds bounds;
    int32_t type;
    int32_t joint;  // animals: its joint record
    uint8_t pass;   // when the renderer draws it
};
// Starts one, not turned, and hands the value on to `out`. Our builders fill theirs themselves.
void sd_init_component(SDT_component& component, int32_t type, int32_t value, int32_t& out,
                       const MTT_vector& position, float radius);

void sd_empty_work_poly(SDT_work_poly& work, const char* name);  // no vertices, no faces
// Appends the part, whose texture all its faces get, and works out normals, radius and size count anew. When
// it doesn't fit, nothing changes but the log: 1, else 0.
int sd_add_poly_def_to_work_poly(const SDT_poly_def& part, SDT_work_poly& work);
// Appends the source, if both sums stay below 300; otherwise nothing happens.
void sd_merge_poly_defs(SDT_poly_def& to, const SDT_poly_def& from);

void sd_det_face_normal(const MTT_vector* vertices, SDT_face& face);
void sd_det_vertex_normals(SDT_work_poly& work);      // from the normals of the faces around each
int32_t sd_count_indices(const SDT_work_poly& work);  // 3 a triangle, 6 a quad, twice that when two-sided
float sd_det_radius(int count, const MTT_vector* vertices);  // greatest distance from the origin
