// sys_design.h: the records of models that are still being built.
//
// The folder mesh/ holds the tools for building models. Begin here, then read poly_def.h.
//
// A part (SDT_poly_def) is a small piece of geometry, made by a function or read from a file. Parts are
// appended to a working model (SDT_work_poly), nearly always the shared sd_work_poly. When the working model
// is complete, convert.h turns it into a finished model, which can be drawn.
#pragma once
#include <cstdint>
#include <utility>

#include "base/maths.h"
#include "mesh/poly_def.h"

constexpr int SD_MAX_PART = 300;  // greatest number of vertices, and of faces, in a part
constexpr int SD_MAX_WORK_VERTICES = 13'000;
constexpr int SD_MAX_WORK_FACES = 12'000;

struct SDT_texel {
    uint16_t u, v;  // pixels of the face's texture
};

// A triangle or quad. Its normal is the cross product of the edges from corner 0 to corner 1 and from corner
// 0 to the last corner. A quad is drawn as two triangles: corners 0, 1, 3 and 2, 3, 1.
struct SDT_face {
    // 0: the face has a texture. 1 or 2: it has none. The difference between 1 and 2 only matters in model
    // files: there, 2 also sets the field `kind` to 1.
    uint8_t type;
    uint8_t flat;          // not 0: the face doesn't influence the normals (the shading) of its vertices
    uint8_t layout;        // read only by sdpg_set_face_tex_layout, so it has no effect in the game
    uint8_t two_sided;     // not 0: the face can be seen from both sides
    uint8_t kind;          // its meaning is up to the code that builds the planet or surface
    uint8_t vertex_count;  // 3 or 4
    uint16_t texture_a;    // slot in bm_textures, 0 none
    uint16_t texture_b;    // read from model files and kept, but not drawn
    MTT_vector normal;
    SDT_texel texels[4];  // texture coordinates of each corner, in pixels of texture_a
    uint32_t corners[4];  // indices of the model's vertices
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
    // How many vertices to reserve for the finished model. While the model is being built, this is its number
    // of indices, which is always enough. sdpg_prepare_d3d_poly sets the exact number.
    int32_t size_count;
    MTT_vector vertices[SD_MAX_WORK_VERTICES];
    MTT_vector normals[SD_MAX_WORK_VERTICES];
    SDT_face faces[SD_MAX_WORK_FACES];
    INT_bounding_sphere spheres[INT_MAX_SPHERES];
    uint16_t texture;  // texture of the part that was appended last
};

extern SDT_work_poly sd_work_poly;     // shared by all builders, which use it one after the other
extern SDT_poly_def sd_part_poly_def;  // also shared: the part that is being made and will be appended next

// The collision shape of a component.
struct SDT_comp_bounds {
    int32_t kind;  // CO_BOX, CO_CYLINDER and so on (weapons/collision/collision.h); -1: nothing collides
    int32_t x_angle, y_angle, z_angle;
    MTT_vector low, high;  // corners of the smallest box that contains the model and its origin
    float radius;
    float first_size, second_size;  // depend on `kind`: for CO_TUBE, the inner and the outer radius
};

// A component: one placed piece of a building, station or animal.
struct SDT_component {
    MTT_vector position;
    MTT_vector world_position;          // computed by the code that uses the component
    int32_t x_angle, y_angle, z_angle;  // thousandths of a degree
    uint16_t mesh;                      // the model: a row of the Poly Table (poly_def.h)
    float radius;                       // size of the model; in animals only set for feet and hands
    SDT_comp_bounds bounds;
    int32_t type;
    int32_t joint;   // only in animals: the limb, wing, neck or tail to which the piece belongs
    uint8_t pass;    // the rendering pass in which the component is drawn
    uint8_t shrink;  // trees in stations: by how many percent the tree is shrunk to fit under the glass
};
// Initialises a component that isn't turned. Also copies `value` to `out`. Nothing calls this function.
void sd_init_component(SDT_component& component, int32_t type, int32_t value, int32_t& out,
                       const MTT_vector& position, float radius);

// Removes all vertices and faces, and sets the name.
void sd_empty_work_poly(SDT_work_poly& work, const char* name);
// Appends the part and its texture to the working model, and updates the model's normals, radius and size. If
// the part doesn't fit, logs an error, changes nothing and returns 1, otherwise 0.
int sd_add_poly_def_to_work_poly(const SDT_poly_def& part, SDT_work_poly& work);
// Appends `from` to the part `to`. Does nothing if `to` would then have 300 or more vertices or faces.
void sd_merge_poly_defs(SDT_poly_def& to, const SDT_poly_def& from);

void sd_det_face_normal(const MTT_vector* vertices, SDT_face& face);  // sets face.normal
// Reverses the order of the face's corners, so that it can be seen from the other side. Doesn't change its
// normal.
inline void sd_reverse_corners(SDT_face& face) {
    std::swap(face.corners[1], face.corners[face.vertex_count - 1]);
    std::swap(face.texels[1], face.texels[face.vertex_count - 1]);
}
// Sets the normal of each vertex to the average direction of the faces around it.
void sd_det_vertex_normals(SDT_work_poly& work);
// Returns how many indices are needed to draw the model: 3 for a triangle, 6 for a quad, and twice as many if
// the face is two-sided.
int32_t sd_count_indices(const SDT_work_poly& work);
float sd_det_radius(int count, const MTT_vector* vertices);  // returns the greatest distance from the origin
