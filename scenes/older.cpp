#include "scenes/older.h"

#include <algorithm>

#include "planets/older/ground_levels.h"
#include "planets/planet.h"
#include "planets/planet_sphere.h"

PLT_planet& scene_create_plain_body(int type) {
    static PLT_planet body;
    pl_clear_planet(body);
    body.type = uint8_t(type);
    body.radius = PL_SPHERE_RADIUS;
    *pl_temp_planet_mesh = *pl_medium_planet_mesh;
    return body;
}

SDT_work_poly& scene_grow_level_world(int32_t seed, uint8_t* levels) {
    // The wall of a crater consists of CRATER_RINGS circles of vertices, and stays below the level HIGHEST.
    constexpr int CONTINENTS = 9, HIGHEST = 9, CRATERS = 12, CRATER_RINGS = 4;
    SDT_work_poly& mesh = *pl_temp_planet_mesh = *pl_large_planet_mesh;
    std::fill_n(levels, SD_MAX_WORK_VERTICES, 0);
    mt_seed_random(seed);
    for (int continent = 0; continent < CONTINENTS; ++continent) {
        int grown = 0;  // plsl_grow_terrain_level counts the raised vertices; the number isn't needed
        const uint32_t middle = uint32_t(mt_random() % mesh.vertex_count);
        const int middle_level = 3 + mt_random() % 5;
        plsl_grow_terrain_level(grown, middle, middle_level, levels, mesh);
    }
    // Makes steep slopes gentler, from the highest level down: land rises at most 9 levels above the middle
    // of its continent, so none is higher than 2 * HIGHEST. Every third level gets a rough edge.
    for (int level = 2 * HIGHEST; level > 1; --level) {
        const bool smooth = level % 3;
        plsl_spread_terrain_level(level, smooth, levels, mesh);
    }
    for (int i = 0; i < CRATERS; ++i)
        pl_create_crater(levels, mesh, mt_random() % mesh.face_count, HIGHEST, CRATER_RINGS);

    for (int i = 0; i < mesh.vertex_count; ++i)
        mesh.vertices[i] = mt_scale_vector(mesh.vertices[i], 1 + levels[i] * PLSL_LEVEL_HEIGHT);
    for (SDT_face* face = mesh.faces; face < mesh.faces + mesh.face_count; ++face) {
        const int highest_corner =
            std::max({levels[face->corners[0]], levels[face->corners[1]], levels[face->corners[2]]});
        face->kind = highest_corner == 0  ? PL_SEA
                     : highest_corner < 4 ? PL_GRASS
                     : highest_corner < 6 ? PL_TUNDRA
                     : highest_corner < 8 ? PL_ROCK
                                          : PL_SNOW;
    }
    return mesh;
}
