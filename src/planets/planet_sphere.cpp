#include "planets/planet_sphere.h"

#include <algorithm>

#include "base/memory.h"
#include "base/utility.h"
#include "device/picture/bmp_list.h"
#include "mesh/convert.h"
#include "mesh/sphere.h"

SDT_work_poly *pl_tiny_planet_mesh, *pl_small_planet_mesh, *pl_medium_planet_mesh, *pl_large_planet_mesh,
    *pl_temp_planet_mesh;
uint16_t pl_sun_corona = INT_NO_MODEL, pl_star_corona = INT_NO_MODEL;

void pl_init() {
    pl_tiny_planet_mesh = in_malloc_array<SDT_work_poly>(1, "Tiny Planet");
    pl_small_planet_mesh = in_malloc_array<SDT_work_poly>(1, "Small Planet");
    pl_medium_planet_mesh = in_malloc_array<SDT_work_poly>(1, "Medium Planet");
    pl_large_planet_mesh = in_malloc_array<SDT_work_poly>(1, "Large Planet");
    pl_temp_planet_mesh = in_malloc_array<SDT_work_poly>(1, "Temp Planet");
}

// First splits each face of the sphere into four, `splits` times.
static void finish_sphere(SDT_work_poly& mesh, const char* name, int splits) {
    for (int i = 0; i < splits; ++i) sdpg_subdivide_sphere(mesh);
    sd_det_vertex_normals(mesh);
    ut_copy_text(mesh.name, sizeof mesh.name, name);
}

void pl_create_planet_models() {
    constexpr bool ROUND_CAPS = true;  // the sphere's twelve pentagons bulge outwards instead of being flat
    sdpg_create_base_sphere(*pl_tiny_planet_mesh, PL_SPHERE_RADIUS, ROUND_CAPS);
    finish_sphere(*pl_tiny_planet_mesh, "TINY PLANET", 0);
    sdpg_create_base_sphere(*pl_small_planet_mesh, PL_SPHERE_RADIUS, ROUND_CAPS);
    finish_sphere(*pl_small_planet_mesh, "SMALL PLANET", 1);
    sdpg_create_planet_sphere(*pl_medium_planet_mesh, PL_SPHERE_RADIUS);
    finish_sphere(*pl_medium_planet_mesh, "MEDIUM PLANET", 3);
    sdpg_create_planet_sphere(*pl_large_planet_mesh, PL_SPHERE_RADIUS);
    finish_sphere(*pl_large_planet_mesh, "LARGE PLANET", 4);
}

// ---- coronas

static void turn(MTT_vector& v, int32_t about_x, int32_t about_y) {
    mt_rotate_about_x(v, in_cos_table[about_x], in_sin_table[about_x]);
    mt_rotate_about_y(v, in_cos_table[about_y], in_sin_table[about_y]);
}

// A spike is a triangle from the middle of the sun (vertex 0) to these two outer corners.
static void add_spike(SDT_work_poly& work, const MTT_vector& first, const MTT_vector& second) {
    // The texture is bright only in its middle. So the spike is bright at the sun and fades outwards.
    constexpr SDT_texel TEXELS[3] = {{128, 128}, {0, 0}, {254, 0}};
    SDT_face& face = work.faces[work.face_count++];
    face = {};
    face.vertex_count = 3;
    face.texture_a = face.texture_b = BM_STAR_GLOW_SLOT;
    std::copy_n(TEXELS, 3, face.texels);
    face.corners[1] = uint32_t(work.vertex_count);
    face.corners[2] = uint32_t(work.vertex_count + 1);
    for (const MTT_vector& v : {first, second}) {
        // pl_animate_sun_corona moves the vertices in each frame. It takes their directions from the normals.
        work.vertices[work.vertex_count] = work.normals[work.vertex_count] = v;
        ++work.vertex_count;
    }
    sd_det_face_normal(work.vertices, face);
}

// The width of a spike is its angle at the middle of the sun: least_angle, plus a random part of angle_range.
static void pl_create_corona(uint16_t& row, int spikes, int32_t least_angle, int32_t angle_range) {
    SDT_work_poly& work = sd_work_poly;
    sd_empty_work_poly(work, "CORONA");
    work.vertices[0] = {0, 0, 0};
    work.normals[0] = {0, -1, 0};
    work.vertex_count = 1;
    for (int i = 0; i < spikes; ++i) {
        const int32_t about_x = mt_random() % MT_TURN, about_y = mt_random() % MT_TURN;
        const int32_t angle = least_angle + mt_random() % angle_range, around = mt_random() % MT_TURN;
        // Directions of the spike's two outer corners. Turn them apart by `angle`, then turn both to a random
        // place around the sun.
        MTT_vector first = {0, -1, 0}, second = first;
        turn(second, angle, around);
        turn(first, about_x, about_y);
        turn(second, about_x, about_y);
        add_spike(work, first, second);
    }
    work.radius = 1.2f;                   // more than 1, because the moving spikes can become longer than 1
    work.size_count = work.vertex_count;  // the finished model needs room for this many vertices
    // Step 1 of sd_prepare_d3d_structure isn't needed: no vertex has to be split, and no face is two-sided.
    sd_create_d3d_structure(row, work);
}

void pl_create_coronas() {
    pl_create_corona(pl_sun_corona, 1'695, 4'000, 15'000);
    pl_create_corona(pl_star_corona, 45, 15'000, 15'000);
}

// Counts the steps of the animation: two in each frame, one for each corona.
static uint32_t pl_corona_counter;

// Moves the spikes of a corona for the next frame: each spike gets longer and shorter than `length` by
// `swing`, once in `period` steps. Each is `lead` steps ahead of the spike before it, so that they don't all
// move together.
static void pl_animate_sun_corona(uint16_t row, double length, double swing, uint32_t period, uint32_t lead) {
    INT_d3d_poly_def* corona = sp_find_model(row);
    if (!corona) return;
    ++pl_corona_counter;
    for (int i = 1; i < corona->vertex_count; ++i) {
        // How far this spike has come in its cycle of growing and shrinking, as an angle: a whole turn is one
        // cycle. Vertex 0 is the middle of the sun. All other vertices belong to spikes, two to each spike.
        const uint32_t phase = (lead * uint32_t((i - 1) / 2) + pl_corona_counter) % period * MT_TURN / period;
        const double size = length + swing * in_sin_table[phase];
        D3DT_vertex& v = corona->vertices[i];
        v.x = float(size * v.nx);  // the normal holds the direction of the spike's corner
        v.y = float(size * v.ny);
        v.z = float(size * v.nz);
    }
    if (corona->own_buffers)  // the graphics device draws a copy of the vertices: replace this copy, too
        d3d_copy_vert_to_vb(corona->vertex_buffer, uint32_t(corona->vertex_count), corona->vertices);
}

void pl_animate_coronas() {
    UT_PERF("pl_animate_sun_corona");
    pl_animate_sun_corona(pl_sun_corona, 1.05, 0.08, 100, 1);
    pl_animate_sun_corona(pl_star_corona, 1.15, 0.08, 25, 10);
}
