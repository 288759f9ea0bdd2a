#include "scenes/galaxy.h"

#include "base/maths.h"
#include "galaxy/galaxy.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/name.h"
#include "mesh/poly_def.h"
#include "planets/nebula.h"
#include "planets/planet.h"
#include "planets/texture/texture_utility.h"
#include "ships/hw_station.h"

void scene_start_galaxy() {
    if (gl_star_count) return;
    mt_init_tables();
    in_create_poly_defs();
    gl_init();
    nm_load_city_names();
    txut_load_templates();
    gledld_load_system_files();
}

int scene_find_star(long hip) {
    return hip >= 0 && hip < GL_MAX_STARS ? gl_hip_index[hip] : -1;
}

void scene_enter_system(int hip, uint32_t time) {
    scene_leave_system();
    sl_cur_star_id = gldb_find_hip_id(hip);
    sl_cur_hip_id = hip;
    sl_generate_solar_system(sl_cur_star_id, pl_planets, *sl_suns, sl_planet_count_nomoons, pl_planet_count,
                             time, SL_CURRENT_SYSTEM);
}

void scene_leave_system() {
    for (int i = 0; i < SL_MAX_BODIES; ++i) pl_delete_planet(pl_planets[i]);
    nb_delete_nebulae();
    hwst_clear_stations();
}
