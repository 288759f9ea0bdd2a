#include "surface/fractal_near.h"

#include <cmath>

#include "base/memory.h"
#include "base/utility.h"
#include "life/plants/surface_vegetation.h"
#include "planets/planet_solid.h"
#include "surface/fractal.h"
#include "surface/fractal_grass.h"

FRNRT_near_face* frnr_near_faces;
int frnr_near_face_count;

static enum { COLLECT, SMALL_PLANTS, GRASS, SHOW } near_phase;  // what frnr_near_faces_sd does next

void frnr_init() {
    frnr_near_faces = in_malloc_array<FRNRT_near_face>(FRNR_MAX_FACES, "Near Faces");
}

void frnr_reset() {
    frnr_near_face_count = 0;
    near_phase = COLLECT;
    frgr_clear_grass();
}

static void add_near_face(int number) {
    const FRT_face& face = fr_fractal_poly->faces[number];
    FRNRT_near_face& copy = frnr_near_faces[frnr_near_face_count++];
    copy.type = face.type;
    copy.path = fr_fractal_db->lineage[number].path;
    for (int k = 0; k < 3; ++k) {
        copy.corners[k] = fr_fractal_poly->positions[face.vertices[k]];
        copy.heights[k] = fr_fractal_db->height[face.vertices[k]];
    }
}

int fr_det_near_faces_p1(const MTT_vector& viewer) {
    constexpr float REACH = 3'000;                     // greatest distance from the viewer along each axis
    if (fr_fractal_state < FR_PHASE_COLOUR) return 1;  // the faces may not all be split yet
    UT_PERF("fr_fractal_near_faces");
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    const MTT_vector at = fr_det_mesh_point(mesh, viewer);
    frnr_near_face_count = 0;
    int i = 0;
    for (; i < mesh.face_count && frnr_near_face_count < FRNR_MAX_FACES; ++i) {
        const MTT_vector& corner = mesh.positions[mesh.faces[i].vertices[0]];
        const bool near = fabsf(corner.x - at.x) < REACH && fabsf(corner.y - at.y) < REACH &&
                          fabsf(corner.z - at.z) < REACH;
        if (near && mesh.faces[i].type != PL_CLIFF) add_near_face(i);  // nothing grows on cliffs
    }
    if (frnr_near_face_count == FRNR_MAX_FACES)
        UT_WARNING("Near Face Overflow %d out %d faces", i, mesh.face_count);
    return 0;
}

void frnr_near_faces_sd(const MTT_vector& viewer) {
    switch (near_phase) {
        case COLLECT:
            // The ground isn't complete: try again in the next frame
            if (fr_det_near_faces_p1(viewer)) break;
            frve_begin_sm_vegetation();
            frgr_begin_grass();
            near_phase = SMALL_PLANTS;
            break;
        case SMALL_PLANTS:
            if (frve_create_sm_vegetation()) near_phase = GRASS;
            break;
        case GRASS:
            if (frgr_create_grass()) near_phase = SHOW;
            break;
        case SHOW:
            frgr_show_grass();
            frve_show_sm_vegetation();
            near_phase = COLLECT;
            break;
    }
}
