// fractal_tessellate.cpp: splits the faces of the ground: first every edge gets a midpoint, then each face is
// replaced by four.
//
// The height of a midpoint comes from the same random pattern (noise) that paints the planet's texture, so
// ground and texture match.
#include <algorithm>

#include "planets/planet_solid.h"
#include "planets/texture/texture_noise.h"
#include "surface/fractal_local.h"

// ---- midpoints

void frts_set_water_vert(const FRT_face& face, int vertex, float radius) {
    const bool rock = pl_is_rock(fr_planet_type);
    // The sea's level is the planet's radius. Rock planets have no seas: there the water lies deep in the
    // ground.
    double level = rock ? 0.8 * fr_planet->radius : fr_planet->radius;
    if (face.type == FR_VOLCANO_CRATER) {
        level = fr_lava_level;
    } else if (face.type == PL_VOLCANO) {
        // Under the slopes of a volcano, lava stands as high as in the crater, but at least this deep in the
        // ground, so that it is hidden.
        constexpr double COVER = 500;
        level = std::min(radius - COVER, double(fr_lava_level));
        if (!rock) level = std::max(level, double(fr_planet->radius));  // not below the sea
    }
    fr_fractal_poly->water_positions[vertex] = mt_scale_vector(fr_fractal_poly->directions[vertex], level);
}

static void set_height(const FRT_face& face, int vertex, float height) {
    const double radius = plsl_det_ground_radius(*fr_planet, height);
    fr_fractal_db->height[vertex] = height;
    fr_fractal_poly->positions[vertex] = mt_scale_vector(fr_fractal_poly->directions[vertex], radius);
    frts_set_water_vert(face, vertex, float(radius));
}

float frts_det_natural_height(const MTT_vector& up) {
    // The noise needs coordinates of at least 0, so 1 is added.
    return txgn_det_fractal_noise(up.x + 1, up.y + 1, up.z + 1, TXGN_START, fr_surface_text_gen,
                                  *fr_noise_table);
}

void frts_subdivide_vert(const FRT_face& face, int a, int b) {
    if (frts_find_subdivided_vert(*fr_fractal_db, a, b)) return;
    const int vertex = frts_add_midpoint(*fr_fractal_poly, *fr_fractal_db, a, b);
    set_height(face, vertex, frts_det_natural_height(fr_fractal_poly->directions[vertex]));
}

void frts_subdivide_vert_level(const FRT_face& face, int a, int b, float level, float jitter, float ceiling) {
    int vertex = frts_find_subdivided_vert(*fr_fractal_db, a, b);
    if (!vertex) vertex = frts_add_midpoint(*fr_fractal_poly, *fr_fractal_db, a, b);
    const uint32_t seed = fr_fractal_db->seed[vertex];
    // A random number from 0 to 31, the same each time the ground is built. Don't change the formula, however
    // odd it looks: the ground would change with it.
    const int32_t salt =
        fr_planet_salt + (fr_planet_salt > 8) + (fr_planet_salt > 16) + (fr_planet_salt > 24);
    const uint32_t chance = (uint32_t(salt) - (seed + (seed >> 8) + (seed >> 16))) & 31;
    set_height(face, vertex, std::min(float(level + (chance / 31.0 - 0.5) * jitter), ceiling));
}

void frts_lower_vert(const FRT_face& face, int a, int b, double radius) {
    const int vertex = frts_find_subdivided_vert(*fr_fractal_db, a, b);
    if (mt_vector_length(fr_fractal_poly->positions[vertex]) > radius)
        set_height(face, vertex, plsl_det_terrain_height(*fr_planet, radius));
}

void frts_subdivide_face_verts(const FRT_face& face) {
    for (int k = 0; k < 3; ++k) frts_subdivide_vert(face, face.vertices[k], face.vertices[(k + 1) % 3]);
}

void frts_subdivide_all_verts() {
    for (int i = 0; i < fr_fractal_poly->face_count; ++i) {
        const FRT_face& face = fr_fractal_poly->faces[i];
        switch (face.type) {
            case PL_SETTLEMENT: frtsct_subdivide_city_vertices(i); break;
            case PL_CRATER: frtscr_subdivide_crater_vertices(i); break;
            case PL_VOLCANO:
            case FR_VOLCANO_CRATER: frts_subdivide_volcano_vertices(i); break;
            default: frts_subdivide_face_verts(face);
        }
    }
}

// ---- faces

static void inherit_data(int face, int parent, int level, int corner) {
    FRT_fractal_db& db = *fr_fractal_db;
    db.lineage[face] = frts_det_child_lineage(db.lineage[parent], level, corner);
    for (int32_t* link : {db.base_face, db.city, db.volcano, db.crater}) link[face] = link[parent];
}

// `face_count` is the number of faces before the split, `level` their detail level.
static void split_face(int number, int face_count, int level) {
    const FRT_fractal_db& db = *fr_fractal_db;
    const FRT_face parent = fr_fractal_poly->faces[number];
    const int a = parent.vertices[0], b = parent.vertices[1], c = parent.vertices[2];
    const int ab = frts_det_subdivide_vert(db, a, b), bc = frts_det_subdivide_vert(db, b, c),
              ca = frts_det_subdivide_vert(db, c, a);
    // The new face in the middle first, then those at the corners a, b and c
    const struct {
        int32_t vertices[3];
        int orientation;  // turns square textures so that neighbours match (frts_det_square_corners)
    } children[4] = {{{bc, ca, ab}, 1}, {{a, ab, ca}, 0}, {{ab, b, bc}, 2}, {{ca, bc, c}, 3}};
    const int mirrored = parent.orientation > 3 ? 4 : 0;  // orientations 4 to 7 are 0 to 3, mirrored
    for (int k = 0; k < 4; ++k) {
        const int child = fr_det_child_face(number, face_count, k);
        FRT_face& face = fr_fractal_poly->faces[child];
        face = parent;
        std::copy_n(children[k].vertices, 3, face.vertices);
        face.orientation = uint8_t(mirrored + children[k].orientation);
        face.path = uint16_t(parent.path * 4 + k);
        if (k > 0) inherit_data(child, number, level, k);  // child 0 has its parent's index, and so its data
    }
}

void frts_split_faces(int level) {
    const int face_count = fr_fractal_poly->face_count;
    for (int i = 0; i < face_count; ++i) split_face(i, face_count, level);
    fr_fractal_poly->face_count = 4 * face_count;
    frts_clear_midpoints(*fr_fractal_db);
}
