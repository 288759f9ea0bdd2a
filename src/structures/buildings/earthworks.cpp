// earthworks.cpp: builds the grass-covered hills (mounds), the lawns and the trees of settlements. Lawns lie
// in roof gardens and in the gardens of the disks in which aliens live.
#include "galaxy/star_system.h"
#include "life/plants/vegetation.h"
#include "structures/buildings/building_local.h"
#include "structures/earthwork_mesh.h"
#include "structures/station/station_parts.h"

static constexpr float HALF_WIDTH = sdbd_unit_width, STOREY_HEIGHT = sdbd_unit_height;

// `width` is how far the mesh reaches to each side.
static FRT_fractal_poly& sdbd_load_earthwork_mesh(const SDT_poly_def& model, float storeys, float width) {
    constexpr uint8_t GRASS = 3;
    sdbd_start_part();
    FRT_fractal_poly& mesh = sdbd_begin_earthwork(model, GRASS);
    for (int i = 0; i < mesh.vertex_count; ++i) {
        MTT_vector& v = mesh.positions[i];
        mesh.directions[i] = mt_unit_vector(v);  // sdbd_subdivide_earthwork adds bumps in this direction
        v = {v.x * width, v.y * width, v.z * STOREY_HEIGHT * storeys - sdbd_ground_offset};
    }
    return mesh;
}

// Returns how far a vertex at the foot of a mound reaches outwards, compared with an even foot. Some vertices
// are dented (less than 1), so that the mound isn't regular.
static float det_foot_reach(int vertex, bool model_a) {
    if (vertex == 5 || vertex == 7) return model_a ? 0.9f : 0.7f;
    return vertex == 6 && model_a ? 0.8f : 1;
}

static void create_mound(SDBDT_part part, float spread, float roughness, float storeys) {
    const bool model_a = part < SDBD_EARTHWORK1B;
    FRT_fractal_poly& mesh =
        sdbd_load_earthwork_mesh(model_a ? sdbd_models.earth_a : sdbd_models.earth_b, storeys, HALF_WIDTH);
    // Vertices 0 to 3 are the corners of the top, all others stand around the foot. Move the foot outwards.
    constexpr int FIRST_FOOT_VERTEX = 4;
    for (int i = FIRST_FOOT_VERTEX; i < mesh.vertex_count; ++i) {
        const float reach = det_foot_reach(i, model_a);
        MTT_vector& v = mesh.positions[i];
        const bool dented = reach < 1;  // such a vertex also stays lower than the others
        v = {v.x * reach * spread, v.y * reach * spread, dented ? v.z : 0};
    }
    constexpr int PASSES = 2;  // how often each triangle is split into four
    sdbd_subdivide_earthwork(PASSES, spread, roughness, storeys);
    sdbd_finish_part(part);
}

// The caller stores the lawn with sdbd_finish_part.
static void make_lawn(const SDT_poly_def& model, float width, float roughness) {
    constexpr float ONE_STOREY = 1;
    FRT_fractal_poly& mesh = sdbd_load_earthwork_mesh(model, ONE_STOREY, width);
    for (int i = 0; i < mesh.vertex_count; ++i) {
        const bool upper_side = mesh.positions[i].z > 0;
        if (upper_side) mesh.positions[i].z = STOREY_HEIGHT / 10;  // makes the lawn flat
        mesh.directions[i] = {0, 0, 1};                            // bumps rise straight up
    }
    constexpr int PASSES = 1;
    constexpr float MODEL_RADIUS = 1;  // has no effect
    sdbd_subdivide_earthwork(PASSES, MODEL_RADIUS, roughness, ONE_STOREY);
}

static void create_mounds() {
    // Parts whose names end in A are made from the model earth_a, those in B from earth_b.
    // Part, width of the foot divided by that of the top, roughness, height in storeys
    create_mound(SDBD_EARTHWORK1A, 4.75f, 50, 3);
    create_mound(SDBD_EARTHWORK2A, 4.75f, 30, 3);
    create_mound(SDBD_EARTHWORK3A, 3.75f, 22, 4);
    create_mound(SDBD_EARTHWORK4A, 2.75f, 28, 8);
    create_mound(SDBD_EARTHWORK1B, 4.75f, 50, 3);
    create_mound(SDBD_EARTHWORK2B, 4.75f, 30, 3);
    create_mound(SDBD_EARTHWORK3B, 3.75f, 22, 5);
    create_mound(SDBD_EARTHWORK4B, 2.75f, 28, 8);
}

static void create_lawns() {
    for (const SDBDT_part part : {SDBD_GARDEN1, SDBD_GARDEN2}) {
        const float roughness = part == SDBD_GARDEN1 ? 10 : 20;
        make_lawn(sdbd_models.garden, HALF_WIDTH, roughness);
        sdbd_finish_part(part);
    }
    for (const SDBDT_part part : {SDBD_DISK_GARDEN1, SDBD_DISK_GARDEN2}) {
        constexpr float ROUGHNESS = 10;
        make_lawn(sdst_earth_model, 3.8f * HALF_WIDTH, ROUGHNESS);
        sdbd_round_earthwork(3.3 * HALF_WIDTH, 3.8 * HALF_WIDTH);
        sdbd_finish_part(part);
    }
}

void sdbd_create_earthworks(int32_t seed) {
    create_mounds();
    create_lawns();
    static_assert(SDBD_LEVELS == VE_LEVELS);
    // The random trees of a star system are numbered: 0 to 2 grow in stations, 22 to 24 in settlements.
    constexpr int FIRST_TREE = 22;
    // Trees of aliens must be small enough for the glass roofs over their gardens.
    const float scale = sl_system_race == SL_ALIEN ? 0.6f : 1;
    for (int i = 0; i < 3; ++i)
        ve_create_building_tree(seed, FIRST_TREE + i, sdbd_part_models[SDBD_TREE1 + i], scale);
}

void sdbd_set_earthwork_texture(uint16_t texture) {
    for (int part = SDBD_EARTHWORK1A; part <= SDBD_EARTHWORK4B; ++part)
        if (INT_d3d_poly_def* model = sp_find_model(sdbd_part_models[part][0])) model->texture = texture;
}
