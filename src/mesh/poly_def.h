// poly_def.h: the finished models ("poly defs"), which can be drawn, and the Poly Table, which lists them.
//
// Objects name their model by its row in the table; they never keep a pointer. Most builders fill a working
// model and call sd_prepare_d3d_structure (convert.h). Builders that write vertices themselves get a poly def
// and a row from the functions below.
#pragma once
#include <cstddef>
#include <cstdint>

#include "device/picture/d3d_lib.h"

constexpr uint16_t INT_NO_MODEL = 0xffff;  // stands for "no model" where a row of the Poly Table is expected
constexpr int INT_MAX_SPHERES = 100;

struct INT_bounding_sphere {
    uint32_t vertex;  // the vertex of the model that is the sphere's centre
    float radius;
};

struct INT_d3d_poly_def {
    char name[32];
    uint8_t type;
    uint8_t mark;         // lets code that visits all models mark the visited ones; 0 in a new model
    uint8_t size_class;   // 1 to 8: the pool to which this record belongs (in_poly_classes); never changes
    int32_t own_buffers;  // 1: the model is drawn from the two buffers below, 0: from the arrays at the end
    D3DT_buffer *vertex_buffer, *index_buffer;
    int32_t vertex_count;  // 0: the record is free
    int32_t index_count;   // 0: there are no indices; each three vertices are a triangle
    int32_t face_count;
    int32_t sphere_count;
    float radius;  // greatest distance of a vertex from the origin
    INT_bounding_sphere spheres[INT_MAX_SPHERES];
    uint16_t texture;  // slot in bm_textures, 0 none
    D3DT_vertex* vertices;
    uint16_t* indices;
};

// There are eight pools of poly defs, for models of different sizes ("classes"). If a pool is full, a larger
// class is not used instead.
struct INT_poly_class {
    const char* label;
    int records, max_vertices, max_indices;
};
constexpr int INT_CLASSES = 8;
constexpr INT_poly_class in_poly_classes[INT_CLASSES + 1] = {
    {"", 0, 0, 0},  // unused: classes are numbered from 1
    {"Tiny Poly Defs", 1'600, 150, 600},
    {"Mini Poly Defs", 550, 300, 1'500},
    {"Small Poly Defs", 250, 580, 3'000},
    {"Midi Poly Defs", 120, 800, 4'000},
    {"Medium Poly Defs", 180, 1'500, 6'500},
    {"Big Poly Defs", 60, 3'500, 14'000},
    {"Large Poly Defs", 30, 7'000, 25'000},
    {"Huge Poly Defs", 1, 13'000, 44'000},
};
// Returns the bytes of a record, with its vertices and indices.
constexpr size_t in_det_poly_record_size(const INT_poly_class& c) {
    return sizeof(INT_d3d_poly_def) + c.max_vertices * sizeof(D3DT_vertex) + c.max_indices * sizeof(uint16_t);
}
extern INT_d3d_poly_def* in_poly_defs[INT_CLASSES + 1];  // the pools of models, one for each size class

constexpr int INT_POLY_TABLE_ROWS = 3'000;
struct INT_poly_table {
    uint8_t size_class;
    INT_d3d_poly_def* poly_def;  // null: the row is free
};
extern INT_poly_table* in_poly_table;

void in_create_poly_defs();  // allocates pools and table at start-up; later calls do nothing
void in_free_poly_defs();    // frees all models and table rows, even those made at start-up; for tests

// Finds a free poly def with room for `size_count` vertices. Returns 1 after logging an error if there is
// none, otherwise 0. The record counts as free until the caller sets its vertex_count: set it before you ask
// for another one.
int sp_find_free_poly_def(uint32_t size_count, INT_d3d_poly_def*& poly_def, uint8_t& size_class);
// Returns a free row of the Poly Table, from 51 to 2,999. If there is none, logs an error and returns
// INT_NO_MODEL. The row counts as free until the caller sets its poly_def.
uint16_t sp_find_free_poly_def_table();
// Returns null if the row is free.
INT_d3d_poly_def* sp_find_model(uint16_t row);
// Frees the model and its row in the Poly Table, if there is a model, and sets `row` to INT_NO_MODEL.
void sp_release_model(uint16_t& row);
void sp_report_model_size(const char* name, uint16_t row);  // writes a line to the diagnostics log

// Copies the model to buffers of the graphics device, so that it needn't be sent for each drawing. If that
// fails, sets own_buffers to 0: the model is then drawn from its arrays.
void sp_fill_static_buffers(INT_d3d_poly_def& poly_def);
extern int32_t in_use_static_buffers;  // 0 (only in tests): new models get no buffers of their own
// Finds the buffers from which a model is drawn. A model without buffers of its own is copied to shared
// buffers, which the next call may overwrite. `indices` becomes null if the model has none. Returns 1 after
// logging an error, otherwise 0.
int sp_det_buffers(const INT_d3d_poly_def& model, D3DT_buffer*& vertices, D3DT_buffer*& indices);
