#include "life/animals/animal.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "base/utility.h"
#include "device/picture/bmp.h"
#include "device/picture/bmp_list.h"
#include "life/animals/animal_local.h"
#include "life/animals/animation.h"
#include "life/animals/render_animal.h"

SDANT_animal_db sdan_animal_db;

// ---- skins

static std::vector<std::string> sdan_list_animal_textures() {
    std::vector<std::string> paths = bm_list_textures("animals", "");
    bm_log_textures("ANIMAL TEXTURES", paths);
    return paths;
}

void sdan_load_animal_textures() {
    std::vector<std::string> paths = sdan_list_animal_textures();
    if (paths.size() < BM_ANIMAL_SKINS) {
        UT_ERROR("Only %zu of %d animal textures found", paths.size(), BM_ANIMAL_SKINS);
        return;
    }
    for (int i = 0; i < BM_ANIMAL_SKINS; ++i) {
        // The chosen path is moved to the end and removed, so that no skin is chosen twice.
        std::swap(paths[size_t(mt_random()) % paths.size()], paths.back());
        bm_read_skin(paths.back().c_str(), BM_NO_PIXELS, BM_MAKE_TEXTURE,
                     bm_textures[BM_ANIMAL_SKIN_SLOT + i]);
        paths.pop_back();
    }
}

void sdan_init() {
    sdan_list_animal_textures();  // only for the log
    sdan_load_part_meshes();
    sdan_load_animations();
    rnan_init();
}

// ---- designs

// The result is only roughly right, because the parts are placed as in the first animation frame, but not
// turned.
static float sdan_det_animal_radius(SDANT_animal& animal) {
    sdan_apply_animation_frame(animal, 0);
    double greatest_square = 0;
    for (int i = 0; i < animal.part_count; ++i) {
        SDT_component& part = animal.parts[i];
        rnan_place_animal_comps(animal, part);
        const INT_d3d_poly_def* model = sp_find_model(part.mesh);
        for (int k = 0; model && k < model->vertex_count; ++k) {
            const D3DT_vertex& v = model->vertices[k];
            const MTT_vector point = part.world_position + MTT_vector{v.x, v.y, v.z};
            greatest_square = std::max(greatest_square, mt_dot_product(point, point));
        }
    }
    return float(sqrt(greatest_square));
}

static void sdan_set_motion_speeds(SDANT_animal& animal) {
    animal.motions[SDAN_WALK].speed = sdan_standing_height(animal) / 15;
    animal.motions[SDAN_RUN].speed = sdan_standing_height(animal) / 10;
    animal.motions[SDAN_FLY].speed = animal.radius / 10;
}

void sdan_compose_animal(SDANT_animal_design& design, int32_t type) {
    sdan_release_part_meshes(design);
    design = {};
    sd_empty_work_poly(sd_work_poly, "ANIMAL COMP");
    sdan_create_animal(design, type >= 0 && type < SDAN_TYPES ? SDANT_type(type) : SDAN_BIPED);
    design.animal.radius = sdan_det_animal_radius(design.animal);
    sdan_set_motion_speeds(design.animal);
}

// The types from which planets choose their walking and flying animals. Don't add types here: with another
// number of choices, most planets would get other animals than those that players know.
static constexpr SDANT_type WALKERS[] = {SDAN_BIPED, SDAN_SLOPING, SDAN_HOOFED, SDAN_INSECT},
                            FLIERS[] = {SDAN_LONG_FLIER, SDAN_FAN_FLIER};

void sdan_create_planet_animal(int32_t hip, int32_t body_no, int index, SDANT_animal_design& design) {
    mt_seed_random(int32_t(uint32_t(hip) + uint32_t(body_no) * 8'192));
    // Skips one random number for each earlier animal: otherwise all animals of the planet would be alike.
    for (int i = 0; i < index; ++i) mt_random();
    const size_t random = size_t(mt_random());
    const bool walks = index < SDAN_FIRST_FLIER;
    sdan_compose_animal(design,
                        walks ? WALKERS[random % std::size(WALKERS)] : FLIERS[random % std::size(FLIERS)]);
}

void sdan_release_part_meshes(SDANT_animal_design& design) {
    SDANT_animal& animal = design.animal;
    for (int i = 0; i < animal.part_count; ++i) sp_release_model(animal.parts[i].mesh);
    animal.part_count = 0;
}

void sdan_clear_animal_db(SDANT_animal_db& db) {
    db.count = 0;
    for (SDANT_animal_design& design : db.designs) sdan_release_part_meshes(design);
}

static void scale_model(INT_d3d_poly_def& model, float factor) {
    model.radius *= factor;
    for (int i = 0; i < model.vertex_count; ++i) {
        D3DT_vertex& v = model.vertices[i];
        for (float* coordinate : {&v.x, &v.y, &v.z}) *coordinate *= factor;
    }
    for (int i = 0; i < model.sphere_count; ++i) model.spheres[i].radius *= factor;
    if (model.own_buffers) sp_fill_static_buffers(model);  // updates the copy on the graphics card
}

void sdan_scale_animal(SDANT_animal_design& design, float factor) {
    SDANT_animal& animal = design.animal;
    for (int i = 0; i < animal.part_count; ++i) {
        SDT_component& part = animal.parts[i];
        part.position = mt_add_vector({}, part.position, factor);
        part.radius *= factor;
        INT_d3d_poly_def* model = sp_find_model(part.mesh);
        // A left part shares the model of the right part, which must be scaled only once. Parts in the
        // middle, such as the trunk, count as right parts.
        if (model && sdan_side_of(part) == SDAN_RIGHT) scale_model(*model, factor);
    }
    for (auto& pair : animal.chains)
        for (SDANT_chain& chain : pair) {
            chain.root = mt_add_vector({}, chain.root, factor);
            for (float& length : chain.lengths) length *= factor;
            chain.foot_drop *= factor;
        }
    animal.radius *= factor;
    sdan_set_motion_speeds(animal);
}
