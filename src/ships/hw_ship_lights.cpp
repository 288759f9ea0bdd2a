#include "ships/hw_ship_lights.h"

#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/poly_def.h"

uint16_t hwshpl_police_lights = INT_NO_MODEL, hwshpl_police_lights2 = INT_NO_MODEL;

// Creates the model of one police light: two cones of light, one inside the other, with their tips at 0, 0,
// 0. They open along the z axis, tilted by `tilt`. Their colour comes from a column (0 to 511) of the texture
// for shots. Returns the model's row in the Poly Table, or INT_NO_MODEL if there is no room.
static uint16_t create_light(int column, int32_t tilt) {
    constexpr int SEGMENTS = 18, INDICES = 2 * SEGMENTS * 3;  // a triangle for each segment of both cones
    constexpr MTT_vector RIMS[] = {{0.25f, 0, 1.2f}, {0.5f, 0, 1}};  // a point on the rim of each cone
    // Rows of the texture, as shares of its height: for the tip of both cones of light, and for their rims
    constexpr float BRIGHT = 249.0f / 512, DARK = 160.0f / 512;
    const uint16_t row = sp_find_free_poly_def_table();
    INT_d3d_poly_def* model;
    uint8_t size_class;
    if (row == INT_NO_MODEL || sp_find_free_poly_def(INDICES, model, size_class)) return INT_NO_MODEL;
    in_poly_table[row] = {size_class, model};

    model->vertex_count = model->index_count = model->face_count = model->sphere_count = 0;
    const auto add_vertex = [model, column](const MTT_vector& p, float texture_row) {
        // Position, normal (without effect, because the cones only glow), position in the texture.
        model->vertices[model->vertex_count++] = {p.x, p.y, p.z, 1, 0, 0, float(column) / 512, texture_row};
    };
    add_vertex({}, BRIGHT);  // the tip, vertex 0
    for (const MTT_vector& rim : RIMS)
        for (int i = 0; i <= SEGMENTS; ++i) {
            if (i < SEGMENTS)  // a triangle between the tip, this point of the rim and the next
                for (const int corner : {0, model->vertex_count, model->vertex_count + 1})
                    model->indices[model->index_count++] = uint16_t(corner);
            MTT_vector point = rim;
            mt_rotate_point(point, tilt, 0, i * MT_TURN / SEGMENTS);
            add_vertex(point, DARK);
        }
    model->radius = 1'000;  // not used: the cones are drawn whenever their ship is in the picture
    model->texture = BM_SHOTS_SLOT;
    ut_copy_text(model->name, sizeof model->name, "POLICE LIGHTS");
    sp_fill_static_buffers(*model);
    return row;
}

void hwshpl_create_police_lights() {
    hwshpl_police_lights = create_light(5, 30'000);  // tilted by 30 degrees, and the second light by -30
    hwshpl_police_lights2 = create_light(130, 330'000);
}
