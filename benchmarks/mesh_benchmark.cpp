// mesh_benchmark.cpp: building models. A star system has up to 30 planets and moons, and the player waits
// while each is built.
#include <memory>

#include "benchmark.h"
#include "mesh/bounding_sphere.h"
#include "mesh/convert.h"
#include "mesh/sphere.h"
#include "mesh/topology.h"

void benchmark_mesh() {
    in_create_poly_defs();
    SDT_work_poly& work = sd_work_poly;  // the model that is being built
    measure("building a planet's sphere with 8,192 faces", [&] {
        constexpr float RADIUS = 5'000;
        sdpg_create_planet_sphere(work, RADIUS);
        for (int i = 0; i < 4; ++i) sdpg_subdivide_sphere(work);  // each time, a face becomes four
    });
    sd_det_vertex_normals(work);
    // `measure` runs each of the functions below several times. They change the model, so it is made a plain
    // sphere again before each run.
    const auto planet = std::make_unique<SDT_work_poly>(work);
    const auto restore_sphere = [&] { work = *planet; };
    // A vertex has only one position on the texture. So a vertex whose faces show different parts of the
    // texture is split.
    measure("splitting the seams of its texture", [&] { sdpg_prepare_d3d_poly(work); },
            {.before_each_run = restore_sphere});
    uint16_t slot = INT_NO_MODEL;
    measure("splitting the seams and making a model that can be drawn",
            [&] { sd_prepare_d3d_structure(slot, work); }, {.before_each_run = restore_sphere});
    measure("creating 100 bounding spheres for it", [&] { sd_create_bounding_spheres(slot, 100); });
    static SDT_face_neighbours lists[SD_MAX_WORK_FACES];
    measure("finding the neighbours of its faces", [&] { sd_det_face_neighbours(work, lists); },
            {.before_each_run = restore_sphere});
}
