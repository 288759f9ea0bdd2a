// poly_def.h: the models that are drawn ("poly defs") and the Poly Table, whose rows name them.
//
// Objects keep a row, never a pointer. Most builders fill a working model and leave the rest to
// sd_prepare_d3d_structure (convert.h); those who write vertices themselves take a poly def and a row here.
#pragma once
#include <cstddef>
#include <cstdint>

#include "device/picture/d3d_lib.h"

constexpr uint16_t INT_NO_MODEL = 0xffff;  // a row that names no model
constexpr int INT_MAX_SPHERES = 100;

struct INT_bounding_sphere {
    uint32_t vertex;  // its centre, a vertex of the model
    float radius;
};

struct INT_d3d_poly_def {
    char name[32];
    uint8_t type;
    uint8_t mark;         // of whoever walks over models; cleared when the model is built
    uint8_t size_class;   // 1 to 8, fixed
    int32_t own_buffers;  // 1: drawn from the two buffers below, 0: from the arrays
    D3DT_buffer *vertex_buffer, *index_buffer;
    int32_t vertex_count;  // 0: the record is free
    int32_t index_count;   // 0: the vertices are a plain list of triangles
    int32_t face_count;
    int32_t sphere_count;
    float radius;  // greatest distance of a vertex from the origin
    INT_bounding_sphere spheres[INT_MAX_SPHERES];
    uint16_t texture;  // slot in bm_textures, 0 none
    D3DT_vertex* vertices;
    uint16_t* indices;
};

// Poly defs lie in eight pools by size. A full pool doesn't spill into the next.
struct INT_poly_class {
    const char* label;
    int records, max_vertices, max_indices;
};
constexpr int INT_CLASSES = 8;
constexpr INT_poly_class in_poly_classes[INT_CLASSES + 1] = {
    {"", 0, 0, 0},  // classes count from 1
    {"Tiny Poly Defs", 1'600, 150, 600},
    {"Mini Poly Defs", 550, 300, 1'500},
    {"Small Poly Defs", 250, 580, 3'000},
    {"Midi Poly Defs", 120, 800, 4'000},
    {"Medium Poly Defs", 180, 1'500, 6'500},
    {"Big Poly Defs", 60, 3'500, 14'000},
    {"Large Poly Defs", 30, 7'000, 25'000},
    {"Huge Poly Defs", 1, 13'000, 44'000},
};
constexpr size_t in_det_poly_record_size(const INT_poly_class& c) {  // bytes, with vertices and indices
    return sizeof(INT_d3d_poly_def) + c.max_vertices * sizeof(D3DT_vertex) + c.max_indices * sizeof(uint16_t);
}
extern INT_d3d_poly_def* in_poly_defs[INT_CLASSES + 1];  // the records of each class

constexpr int INT_POLY_TABLE_ROWS = 3'000;
struct INT_poly_table {
    uint8_t size_class;
    INT_d3d_poly_def* poly_def;  // null: the row is free
};
extern INT_poly_table* in_poly_table;

void in_create_poly_defs();  // start-up: pools and table; further calls do nothing
void in_free_poly_defs();    // every record and row, those made at start-up too; for tests

// A free record for that many vertices and its class. 0, or 1 and an entry when its class is full or there is
// none so large. The record is yours as soon as its vertex count is set: ask for the next one after that.
int sp_find_free_poly_def(uint32_t size_count, INT_d3d_poly_def*& poly_def, uint8_t& size_class);
// A free row between 51 and 2,999, INT_NO_MODEL and an entry when there is none. Taken once its pointer is
// set.
uint16_t sp_find_free_poly_def_table();
// The model of a row, null when the row names none.
INT_d3d_poly_def* sp_find_model(uint16_t row);
// Gives row and record back; a row without a model is left alone. Leaves INT_NO_MODEL.
void sp_release_model(uint16_t& row);
void sp_report_model_size(const char* name, uint16_t row);  // a line in the diagnostics log

// Sends vertices and indices to the record's own buffers, which are made at the first call, and sets
// own_buffers: 0 when that fails or in_use_static_buffers is 0. The model is then drawn from its arrays.
void sp_fill_static_buffers(INT_d3d_poly_def& poly_def);
extern int32_t in_use_static_buffers;  // 1 from start-up on
// The buffers to draw a model from: its own, or shared ones that hold it until the next call. No indices when
// it has none. 0, or 1 after logging.
int sp_det_buffers(const INT_d3d_poly_def& model, D3DT_buffer*& vertices, D3DT_buffer*& indices);
