#include "scenes/galaxy.h"

#include "base/maths.h"
#include "galaxy/galaxy.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/name.h"
#include "mesh/poly_def.h"
#include "planets/texture/texture_utility.h"

void scene_start_galaxy() {
    if (gl_star_count) return;
    mt_init_tables();
    in_create_poly_defs();
    gl_init();
    nm_load_city_names();
    txut_load_templates();
    gledld_load_system_files();
}
