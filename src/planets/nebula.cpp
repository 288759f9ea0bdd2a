#include "planets/nebula.h"

#include "frame/maths.h"
#include "frame/utility.h"
#include "planets/planet.h"
#include "planets/planet_local.h"
#include "planets/planet_sphere.h"
#include "planets/texture_utility.h"

uint16_t nb_bnebula_poly_def = INT_NO_MODEL;

void nb_generate_nebulae() {
    constexpr double RADIUS = 8'000'000;
    UT_TRACE("Generating Bright Nebula");
    SDT_work_poly& mesh = pl_copy_sphere(*pl_medium_planet_mesh, RADIUS, "NEBULA");
    pl_set_texture(mesh, NB_TEXTURE);
    pl_convert_body(mesh, nb_bnebula_poly_def);

    mt_seed_random(sl_cur_hip_id);
    const int drawn = mt_random() % tx_nebula_temp.count;
    const bool named = sl_nebula_temp >= 0 && sl_nebula_temp < tx_nebula_temp.count;
    txut_create_text_map(tx_nebula_temp.templates[named ? sl_nebula_temp : drawn], bm_textures[NB_TEXTURE],
                         sl_cur_hip_id);
}

void nb_delete_nebulae() {
    sp_release_model(nb_bnebula_poly_def);
}
