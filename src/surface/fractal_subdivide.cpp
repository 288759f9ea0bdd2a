#include "surface/fractal_subdivide.h"

#include <cmath>

#include "base/system.h"
#include "base/utility.h"
#include "surface/fractal.h"

static void frtssm_subdivide_vert(FRT_fractal_poly& mesh, FRT_fractal_db& db, int a, int b,
                                  double amplitude) {
    if (frts_find_subdivided_vert(db, a, b)) return;  // the neighbouring face has added the vertex
    const int midpoint = frts_add_midpoint(mesh, db, a, b);
    const uint32_t seed = db.seed[midpoint];
    const int32_t salt = fr_planet_salt;
    // A random number from 0 to 255 that depends only on the planet and the midpoint's seed. Don't change the
    // formula, however odd it looks: the ground would change with it.
    const uint32_t key = uint32_t(salt) + (salt > 6) + (salt > 12) + (salt > 18);
    const uint32_t chance = (key - (seed + (seed >> 5) + (seed >> 10))) & 255;
    const MTT_vector sum = mesh.positions[a] + mesh.positions[b];
    mesh.positions[midpoint] = mt_add_vector({sum.x / 2, sum.y / 2, sum.z / 2}, mesh.directions[midpoint],
                                             (chance / 255.0 - 0.2) * amplitude * 0.2);
}

// `last` is the greatest coordinate in the square texture that each face shows.
static void split_face(FRT_fractal_poly& mesh, FRT_fractal_db& db, int number, int level, uint16_t last) {
    const FRT_face parent = mesh.faces[number];
    // `which` is 0 for the new face in the middle, and 1 to 3 for those at the corners.
    const auto set_child = [&parent, last](FRT_face& child, int which, int a, int b, int c) {
        child = parent;
        child.path = uint16_t(parent.path * 4 + which);
        child.vertices[0] = a, child.vertices[1] = b, child.vertices[2] = c;
        child.tex[0][0] = child.tex[0][1] = child.tex[1][1] = child.tex[2][0] = 0;
        child.tex[1][0] = child.tex[2][1] = last;
    };
    int middle[3];  // midpoints of the edges 0-1, 1-2 and 2-0
    for (int k = 0; k < 3; ++k)
        middle[k] = frts_det_subdivide_vert(db, parent.vertices[k], parent.vertices[(k + 1) % 3]);
    for (int k = 0; k < 3; ++k) {
        db.lineage[mesh.face_count] = frts_det_child_lineage(db.lineage[number], level, k + 1);
        set_child(mesh.faces[mesh.face_count++], k + 1, parent.vertices[k], middle[k], middle[(k + 2) % 3]);
    }
    set_child(mesh.faces[number], 0, middle[1], middle[2], middle[0]);  // replaces the parent
}

int frtssm_cull_fractal_poly_faces(FRT_fractal_poly& mesh, FRT_fractal_db& db, int level, float amplitude,
                                   int tile_size) {
    const int faces = mesh.face_count;
    UT_TRACE("DIVISIONS %d %d %d TICK %d", mesh.vertex_count, level, faces,
             int(sy_counter() / (sy_counter_frequency() / 1'000)));
    if (mesh.vertex_count > FR_VERTEX_SPLIT_LIMIT || faces > FR_FACE_SPLIT_LIMIT) {
        UT_ERROR("Too large to subdivide: %d vertices, %d faces", mesh.vertex_count, faces);
        return faces;
    }
    for (int j = 0; j < faces; ++j) {
        const int32_t* corners = mesh.faces[j].vertices;
        for (int k = 0; k < 3; ++k)  // ldexp halves the amplitude with each level
            frtssm_subdivide_vert(mesh, db, corners[k], corners[(k + 1) % 3], ldexp(amplitude, -level));
    }
    // The last texel of a square texture is tile_size - 1.
    for (int j = 0; j < faces; ++j) split_face(mesh, db, j, level, uint16_t(tile_size - 1));
    frts_clear_midpoints(db);
    return mesh.face_count;
}
