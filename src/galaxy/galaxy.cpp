#include "galaxy/galaxy.h"

#include "base/memory.h"
#include "base/utility.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/sky.h"
#include "galaxy/star_system.h"

void gl_init() {
    gl_galaxy_db = in_malloc_array<GLT_galaxy_db>(GL_MAX_STARS, "Galaxy DB");
    gl_explore_db = in_malloc_array<uint32_t>(GL_MAX_STARS, "Galaxy Explore DB");
    gl_x_index = in_malloc_array<int>(GL_X_SLICES, "Galaxy X Position");
    gl_planets = in_malloc_array<PLT_planet>(SL_MAX_BODIES, "GL Planets");
    gl_hip_index = in_malloc_array<int>(GL_MAX_STARS, "Hipparcos Indexes");
    gl_galactic_index = in_malloc_array<int>(GL_MAX_STARS, "Galactic Indexes");
    gl_near_index = in_malloc_array<int>(GL_MAX_STARS, "Galactic Near Indexes");
    pl_planets = in_malloc_array<PLT_planet>(SL_MAX_BODIES, "Planets");
    sl_suns = in_malloc_array<SLT_sun>(1, "Suns");

    // Don't change the order of these steps: the indexes need the stars, and the two home stars are found by
    // the Hipparcos index.
    gldbaa_read_galaxy_file("galaxy/gal_db.txt", gl_galaxy_db);
    gldb_create_hipparcos_table();
    gldb_create_x_index();
    constexpr int SOL_HIP = 0;
    gl_sol_index = gldb_find_hip_id(SOL_HIP);
    gl_alien_home_index = gldb_find_hip_id(GL_ALIEN_HOME_HIP);
    if (gl_alien_home_index == -1)
        UT_FATAL("The star table lacks the alien home star, Hipparcos ID %d", GL_ALIEN_HOME_HIP);
    sl_cur_star_id = gl_sol_index;
    sl_cur_hip_id = SOL_HIP;
    gled_init();
    gl_init_sky();
}
