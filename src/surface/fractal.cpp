// fractal.cpp: loads and unloads the surface of a planet.
#include "surface/fractal.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "base/utility.h"
#include "life/animals/herds.h"
#include "life/plants/surface_vegetation.h"
#include "planets/planet.h"
#include "render/poly_object.h"
#include "structures/cities/city.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/fractal_local.h"
#include "surface/fractal_near.h"
#include "surface/fractal_wave.h"
#include "surface/ring/ring_machine.h"
#include "surface/weather/fractal_cloud.h"
#include "surface/weather/fractal_lightning.h"

PLT_planet* fr_planet;
uint8_t fr_planet_type;
bool fr_load_pending, fr_surface_active, frrg_ring_active;
int32_t fr_planet_salt;
bool fr_planet_water;
float fr_base_face_area, fr_min_view_radius;
FRT_fractal_poly *fr_fractal_poly_next, *fr_fractal_poly;
FRT_fractal_db* fr_fractal_db;

static void allocate_meshes() {
    fr_fractal_poly_next = in_malloc_array<FRT_fractal_poly>(1, "Fractal Poly");
    fr_fractal_poly = in_malloc_array<FRT_fractal_poly>(1, "Fractal Poly");
    fr_fractal_db = in_malloc_array<FRT_fractal_db>(1, "Fractal DB");
    // Make the operating system provide the memory now, and not in the middle of a flight.
    for (FRT_fractal_poly* mesh : {fr_fractal_poly_next, fr_fractal_poly}) mem_touch(mesh, sizeof *mesh);
    mem_touch(fr_fractal_db, sizeof *fr_fractal_db);
}

void fr_init() {
    allocate_meshes();
    fr_init_texture_pools();
    fr_init_queries();
    frnr_init();
    frve_init();
    fran_init();
    frts_init_sites();
    frbd_create_pools();
    frwv_init();
    frcl_init();
    frli_init();
    fr_create_vb();
    fr_create_ib();
}

static void copy_model(const SDT_work_poly& model, FRT_fractal_poly& mesh) {
    mesh.vertex_count = model.vertex_count;
    mesh.face_count = model.face_count;
    std::copy_n(model.vertices, model.vertex_count, mesh.positions);
    // These normals were computed when the model was still a sphere: they point away from the centre.
    std::copy_n(model.normals, model.vertex_count, mesh.directions);
    for (int i = 0; i < model.face_count; ++i) {
        const SDT_face& from = model.faces[i];
        FRT_face& face = mesh.faces[i];
        face = {};
        face.group = FR_NO_GROUP;
        face.type = from.kind;
        face.orientation = from.layout & 0x0f;  // layouts are 0 to 7, so the mask has no effect
        face.path = 1;
        for (int k = 0; k < 3; ++k) {
            face.tex[k][0] = from.texels[k].u;
            face.tex[k][1] = from.texels[k].v;
            face.vertices[k] = int32_t(from.corners[k]);
        }
    }
}

void fr_set_planet(PLT_planet& body) {
    fr_fractal_poly->vertex_count = fr_fractal_poly->face_count = 0;
    for (FRT_fractal_poly* mesh : {fr_fractal_poly_next, fr_fractal_poly}) {
        mesh->origin = body.object->position;
        mesh->x_angle = body.object->x_angle;
        mesh->y_angle = body.object->y_angle;
        mesh->z_angle = body.object->z_angle;
    }
    frts_clear_midpoints(*fr_fractal_db);  // the old planet's ground may have been in the middle of a split

    fr_planet = &body;
    fr_planet_salt = body.hip_id + SL_BODY_SEED_STEP * body.body_id;
}

// Up to this distance from the player, there are few enough faces for all four splits.
static float det_safe_view_radius() {
    constexpr double PARTS = 256;  // faces that four splits make of each face of the planet's model
    return float(0.8 * sqrt(FR_MAX_FACES / PARTS * fr_base_face_area / MT_PI));  // 0.8 leaves some room
}

static void fr_load_fractal_mesh(PLT_planet& body) {
    const SDT_work_poly& model = pl_generate_planet_poly_def(body);
    const uint16_t ground_texture = model.faces[0].texture_a;
    copy_model(model, *fr_fractal_poly_next);
    fr_set_planet(body);
    fr_planet_water = pl_has_air(body);  // seas and lava exist only under air
    fr_base_face_area = float(12.566371 * body.radius * body.radius / model.face_count);  // 4 pi r^2 / faces
    fr_min_view_radius = det_safe_view_radius();
    frwv_reset_waves();
    frnr_reset();
    fr_init_surface_texture();
    sdbd_set_earthwork_texture(ground_texture);  // for mounds of earth, which no settlement has
}

void fr_load_fractal(PLT_planet& body) {
    UT_TRACE("Loading Fractal");
    fr_leave_fractal();
    if (frrg_has_ring(body)) return frrg_load_fractal(body);
    if (!fr_has_ground(body)) return;
    fr_planet_type = body.type;
    // Forget the old planet's designs of plants and animals
    ve_init_planet_vegetation_db(ve_planet_vegetation);
    sdan_clear_animal_db(sdan_animal_db);
    fr_load_fractal_mesh(body);
    fr_load_pending = true;
    fr_restart_builder();
    UT_TRACE("Fractal Loaded");
}

bool fr_has_ground(const PLT_planet& body) {
    const bool solid = !pl_is_gas_giant(body.type) && !pl_is_sun(body.type);
    // INT_NO_MODEL: there was no room for the body's model.
    return solid && !body.ring && body.object && body.object->model != INT_NO_MODEL;
}

void fr_leave_fractal() {
    fr_surface_active = frrg_ring_active = fr_load_pending = false;
    fr_planet = nullptr;
    fran_forget_animals();
    frbd_forget_cities();
    frrg_forget_asteroids();
}

void fr_reposition(const MTT_vector& offset) {
    if (!fr_planet) return;
    // What isn't moved here is relative to the planet's centre.
    for (MTT_vector* position : {&fr_fractal_poly->origin, &fr_fractal_poly_next->origin, &fr_view_pos})
        *position = *position + offset;
    fran_reposition(offset);
    frrg_reposition(offset);
}
