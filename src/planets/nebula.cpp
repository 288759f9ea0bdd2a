#include "planets/nebula.h"

#include <algorithm>
#include <vector>

#include "base/maths.h"
#include "base/utility.h"
#include "mesh/sphere.h"
#include "planets/planet.h"
#include "planets/planet_local.h"
#include "planets/planet_sphere.h"
#include "planets/texture/texture_utility.h"

uint16_t nb_bnebula_poly_def = INT_NO_MODEL;

// Patches that grow at random over a sphere: a ring around the equator, up to 15 blobs, then single spots
// until a fifth is covered.
//
// They made a second, dimmer nebula, which is not shown. But its random numbers come before the choice of the
// template, and without them every system would have another sky.
static void grow_dim_nebula(float seed_radius) {
    constexpr int LEVELS = 32, BLOB_RADIUS = 1;
    constexpr uint8_t UNTOUCHED = 1, SEED = 255;
    const SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, 10, "NEBULA");
    std::vector<uint8_t> bands(size_t(mesh.vertex_count), UNTOUCHED);
    int grown = 0;
    const auto grow = [&](int vertex, int limit) {
        int calls = 0;
        sdpg_grow_random_band(grown, limit, uint32_t(vertex), false, LEVELS, calls, bands.data(), mesh);
    };
    const auto grow_around = [&](int32_t y_angle, int32_t z_angle, float radius) {
        MTT_vector middle = {10, 0, 0};
        mt_rotate_point(middle, 0, y_angle, z_angle);
        for (int i = 0; i < mesh.vertex_count; ++i) {
            if (mt_det_distance(middle, mesh.vertices[i]) >= radius) continue;
            bands[size_t(i)] = SEED;
            grow(i, grown + mt_random() % 5 + 1);
        }
    };
    for (int32_t angle = 0; angle < MT_TURN; angle += 8'000) grow_around(angle, 0, seed_radius);
    for (int blobs = mt_random() % 16; blobs > 0; --blobs) {
        const int32_t y = mt_random() % 340'000 + 10'000, z = mt_random() % 60'000 + 10'000;
        grow_around(y, mt_random() % 2 ? z : MT_TURN - z, BLOB_RADIUS);
    }
    const int enough = mesh.vertex_count / 5;
    while (grown < enough) grow(mt_random() % mesh.vertex_count, enough);

    // Each corner of a face that was reached moves a little, along three axes.
    std::vector<bool> used(bands.size());
    for (int i = 0; i < mesh.face_count; ++i) {
        const uint32_t* c = mesh.faces[i].corners;
        if (bands[c[0]] != UNTOUCHED || bands[c[1]] != UNTOUCHED || bands[c[2]] != UNTOUCHED)
            used[c[0]] = used[c[1]] = used[c[2]] = true;
    }
    for (auto moves = 3 * std::count(used.begin(), used.end(), true); moves > 0; --moves) mt_random();
}

int nb_choose_template(int32_t hip) {
    mt_seed_random(hip);
    mt_random();  // the colour of the dim nebula
    grow_dim_nebula(float(mt_random() % 15'000 + 1) / 15'000 * 2 + 1);
    return mt_random() % tx_nebula_temp.count;
}

void nb_generate_nebulae() {
    constexpr double RADIUS = 8'000'000;
    const bool named = sl_nebula_temp >= 0 && sl_nebula_temp < tx_nebula_temp.count;
    const int chosen = named ? sl_nebula_temp : nb_choose_template(sl_cur_hip_id);

    UT_TRACE("Generating Bright Nebula");
    SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, RADIUS, "NEBULA");
    pl_set_texture(mesh, NB_TEXTURE);
    pl_convert_body(mesh, nb_bnebula_poly_def);
    txut_create_text_map(tx_nebula_temp.templates[chosen], bm_textures[NB_TEXTURE], sl_cur_hip_id);
}

void nb_delete_nebulae() {
    sp_release_model(nb_bnebula_poly_def);
}
