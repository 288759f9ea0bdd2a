#include "render/instances.h"

#include <algorithm>

#include "base/memory.h"
#include "device/picture/bmp.h"
#include "device/picture/shader_lib.h"
#include "render/render.h"

void rn_create_instances(RNT_instances& list, int room, const char* label) {
    list = {0, room, in_malloc_array<D3DT_matrix>(size_t(room), label),
            in_malloc_array<uint64_t>(size_t(room), label),
            in_malloc_array<D3DT_instance>(size_t(room), label)};
}

void rn_add_instance(RNT_instances& list, uint16_t model, const D3DT_matrix& world) {
    if (list.count == list.room || !sp_find_model(model)) return;
    list.worlds[list.count] = world;
    list.order[list.count] = uint64_t(model) << 32 | uint32_t(list.count);
    ++list.count;
}

void rn_add_instance(RNT_instances& list, uint16_t model, const MTT_vector& position, int32_t x, int32_t y,
                     int32_t z) {
    D3DT_matrix world;
    d3d_create_world_matrix(position, 1, x, y, z, world);
    rn_add_instance(list, model, world);
}

static void render_model(uint16_t row, uint16_t texture, const D3DT_instance* instances, int count) {
    const INT_d3d_poly_def* model = sp_find_model(row);
    D3DT_buffer *vertices, *indices;
    if (!model || sp_det_buffers(*model, vertices, indices)) return;
    const uint16_t slot = texture ? texture : model->texture;
    // Some pixel shaders read the texture a second time, as texture 1, with another filter.
    for (const int stage : {0, 1}) d3d_set_texture(stage, slot ? bm_textures[slot].texture : nullptr);
    d3d_draw_instances(vertices, indices, indices ? model->index_count : model->vertex_count, instances,
                       count);
}

void rn_render_instances(RNT_instances& list, uint16_t texture) {
    const RNT_restore_states at_end;
    d3d_set_vertex_shader(sh_shader(SH_INSTANCE_VS));
    std::sort(list.order, list.order + list.count);
    for (int i = 0; i < list.count;) {
        const uint64_t row = list.order[i] >> 32;
        int count = 0;
        for (; i < list.count && list.order[i] >> 32 == row; ++i)
            list.gathered[count++] = d3d_det_instance(list.worlds[uint32_t(list.order[i])]);
        render_model(uint16_t(row), texture, list.gathered, count);
    }
    list.count = 0;
}
