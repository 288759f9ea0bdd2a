#include "mesh/poly_def.h"

#include "base/memory.h"
#include "base/utility.h"

INT_d3d_poly_def* in_poly_defs[INT_CLASSES + 1];
INT_poly_table* in_poly_table;
int32_t in_use_static_buffers = 1;

// Each pool is one piece of memory: all records, then their vertices, then their indices.
void in_create_poly_defs() {
    if (in_poly_table) return;
    for (int size_class = 1; size_class <= INT_CLASSES; ++size_class) {
        const INT_poly_class& c = in_poly_classes[size_class];
        const size_t records_size = c.records * sizeof(INT_d3d_poly_def);
        const size_t vertices_size = c.records * c.max_vertices * sizeof(D3DT_vertex);
        const size_t indices_size = c.records * c.max_indices * sizeof(uint16_t);
        char* pool = static_cast<char*>(in_malloc(records_size + vertices_size + indices_size, c.label));
        auto* records = reinterpret_cast<INT_d3d_poly_def*>(pool);
        auto* vertices = reinterpret_cast<D3DT_vertex*>(pool + records_size);
        auto* indices = reinterpret_cast<uint16_t*>(pool + records_size + vertices_size);
        for (int i = 0; i < c.records; ++i) {
            records[i].size_class = uint8_t(size_class);
            records[i].vertices = vertices + size_t(i) * c.max_vertices;
            records[i].indices = indices + size_t(i) * c.max_indices;
        }
        in_poly_defs[size_class] = records;
    }
    in_poly_table = in_malloc_array<INT_poly_table>(INT_POLY_TABLE_ROWS, "Poly Table");
}

void in_free_poly_defs() {
    for (int size_class = 1; size_class <= INT_CLASSES; ++size_class)
        for (int i = 0; i < in_poly_classes[size_class].records; ++i)
            in_poly_defs[size_class][i].vertex_count = 0;
    for (int row = 0; row < INT_POLY_TABLE_ROWS; ++row) in_poly_table[row] = {};
}

int sp_find_free_poly_def(uint32_t size_count, INT_d3d_poly_def*& poly_def, uint8_t& size_class) {
    poly_def = nullptr;
    int number = 1;  // of the size class
    while (number <= INT_CLASSES && size_count > uint32_t(in_poly_classes[number].max_vertices)) ++number;
    if (number > INT_CLASSES) {
        UT_ERROR("Polygon too Big %u", size_count);
        return 1;
    }
    size_class = uint8_t(number);
    const int records = in_poly_classes[number].records;
    const size_t record_size = in_det_poly_record_size(in_poly_classes[number]);  // only for the log
    for (int i = 0; i < records; ++i) {
        INT_d3d_poly_def& free = in_poly_defs[number][i];
        if (free.vertex_count) continue;  // the record is in use
        UT_TRACE("Free Poly %u %zx %d %zu", size_count, uintptr_t(&free), records, record_size);
        free.own_buffers = 0;  // don't draw from the record's own buffers: they still contain its last model
        free.index_count = free.face_count = free.sphere_count = 0;
        poly_def = &free;
        return 0;
    }
    UT_ERROR("Unable to Find Free Poly %u %d %d", size_count, number, records);
    return 1;
}

uint16_t sp_find_free_poly_def_table() {
    constexpr int LAST_RESERVED = 50;  // rows 0 to 50 are reserved, but nothing uses them
    int row = INT_POLY_TABLE_ROWS - 1;
    while (row > LAST_RESERVED && in_poly_table[row].poly_def) --row;
    if (row > LAST_RESERVED) return uint16_t(row);
    UT_ERROR("Unable to Find Free Poly Def");
    return INT_NO_MODEL;
}

INT_d3d_poly_def* sp_find_model(uint16_t row) {
    return row < INT_POLY_TABLE_ROWS ? in_poly_table[row].poly_def : nullptr;
}

void sp_release_model(uint16_t& row) {
    if (INT_d3d_poly_def* poly_def = sp_find_model(row)) {
        poly_def->vertex_count = 0;
        in_poly_table[row].poly_def = nullptr;
    }
    row = INT_NO_MODEL;
}

void sp_fill_static_buffers(INT_d3d_poly_def& p) {
    p.own_buffers = 0;
    if (!in_use_static_buffers) return;
    const INT_poly_class& c = in_poly_classes[p.size_class];
    // The buffers stay with the record: its next model uses them again.
    if (!p.vertex_buffer)
        p.vertex_buffer = d3d_create_vertex_buffer(c.max_vertices * sizeof(D3DT_vertex), D3D_MODEL_FORMAT);
    if (!p.index_buffer) p.index_buffer = d3d_create_index_buffer(c.max_indices * sizeof(uint16_t));
    if (!p.vertex_buffer || !p.index_buffer) return;
    if (d3d_copy_vert_to_vb(p.vertex_buffer, uint32_t(p.vertex_count), p.vertices)) return;
    if (d3d_copy_index_to_ib(p.index_buffer, uint32_t(p.index_count), p.indices)) return;
    p.own_buffers = 1;
}

int sp_det_buffers(const INT_d3d_poly_def& model, D3DT_buffer*& vertices, D3DT_buffer*& indices) {
    vertices = model.vertex_buffer;
    indices = model.index_count ? model.index_buffer : nullptr;
    if (model.own_buffers) return 0;
    // The shared buffers can be filled again before the previous model is drawn: the graphics device gives
    // them new memory for each copy.
    constexpr INT_poly_class LARGEST = in_poly_classes[INT_CLASSES];  // classes are numbered from 1
    static D3DT_buffer* shared_vertices =
        d3d_create_vertex_buffer(LARGEST.max_vertices * sizeof(D3DT_vertex), D3D_MODEL_FORMAT);
    static D3DT_buffer* shared_indices = d3d_create_index_buffer(LARGEST.max_indices * sizeof(uint16_t));
    vertices = shared_vertices;
    indices = model.index_count ? shared_indices : nullptr;
    return d3d_copy_vert_to_vb(vertices, uint32_t(model.vertex_count), model.vertices) ||
           (indices && d3d_copy_index_to_ib(indices, uint32_t(model.index_count), model.indices));
}

void sp_report_model_size(const char* name, uint16_t row) {
    if (const INT_d3d_poly_def* model = sp_find_model(row))
        ut_diag("\n%-20.20s : No Vert %5d  Indexed %5d", name, model->vertex_count, model->index_count);
    else
        ut_diag("\n%-20.20s : NOT USED", name);
}
