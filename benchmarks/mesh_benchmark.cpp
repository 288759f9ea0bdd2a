// Building models. A star system has up to 24 planets, each built while the player waits.
#include <memory>

#include "benchmark.h"
#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "mesh/sphere.h"
#include "mesh/topology.h"

void benchmark_mesh() {
    in_create_poly_defs();
    SDT_work_poly& work = sd_work_poly;
    measure("a planet's sphere with 8,192 faces, from nothing", [&] {
        sdpg_create_planet_sphere(work, 5'000);
        for (int i = 0; i < 4; ++i) sdpg_subdivide_sphere(work);
    });
    sd_det_vertex_normals(work);
    const auto planet = std::make_unique<SDT_work_poly>(work);
    const auto start_anew = [&] { work = *planet; };
    measure(
        "splitting its seams", [&] { sdpg_prepare_d3d_poly(work); }, start_anew);
    uint16_t slot = INT_NO_MODEL;
    measure(
        "the same, and into a poly def", [&] { sd_prepare_d3d_structure(slot, work); }, start_anew);
    measure("its 100 bounding spheres", [&] { sd_create_bounding_spheres(slot, 100); });
    static SDT_face_neighbours lists[SD_MAX_WORK_FACES];
    measure(
        "the neighbours of its faces", [&] { sd_det_face_neighbours(work, lists); }, start_anew);
}
