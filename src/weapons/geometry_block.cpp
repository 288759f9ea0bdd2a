#include "weapons/geometry_block.h"

#include "base/memory.h"

void hw_init_block(HWT_trail_poly_def& block, const char* label, int vertices, int indices,
                   uint16_t texture) {
    if (!block.vertices) {
        const size_t bytes = size_t(vertices) * sizeof(D3DT_vertex) + size_t(indices) * sizeof(uint16_t);
        block.vertices = static_cast<D3DT_vertex*>(in_malloc(bytes, label));
        block.indices = reinterpret_cast<uint16_t*>(block.vertices + vertices);
    }
    // The size class is for the buffers that some blocks, like those of vapour trails, later get on the
    // graphics device.
    block.size_class = 1;
    while (in_poly_classes[block.size_class].max_vertices < vertices) ++block.size_class;
    // own_buffers 0: the block is drawn from its arrays. Buffers on the graphics device would still hold the
    // old shapes.
    block.vertex_count = block.index_count = block.own_buffers = 0;
    block.radius = 1'000;  // nothing reads the radius of a block
    block.texture = texture;
}

void hw_move_vertex(D3DT_vertex& vertex, const MTT_vector& way, double factor) {
    vertex.x = float(vertex.x + way.x * factor);
    vertex.y = float(vertex.y + way.y * factor);
    vertex.z = float(vertex.z + way.z * factor);
}

void hw_reposition_block(HWT_trail_poly_def& block, const MTT_vector& offset) {
    for (int i = 0; i < block.vertex_count; ++i) hw_move_vertex(block.vertices[i], offset);
    if (block.own_buffers) sp_fill_static_buffers(block);
}
