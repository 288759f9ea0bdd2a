// fractal_cloud.cpp: creates the shapes of clouds and places the clouds over the ground.
#include "surface/weather/fractal_cloud.h"

#include <algorithm>

#include "base/clock.h"
#include "base/memory.h"
#include "base/utility.h"
#include "surface/fractal.h"

FRCLT_cloud_def frcl_cloud_defs[FRCL_DEFS];
FRCLT_cloud* frcl_shown_clouds;
int frcl_shown_cloud_count, frcl_face_cursor;

static FRCLT_cloud* frcl_build_clouds;  // the clouds for the ground that is being built
static int frcl_build_cloud_count;

void frcl_init() {
    frcl_build_clouds = in_malloc_array<FRCLT_cloud>(FRCL_MAX_CLOUDS, "Fractal Cloud");
    frcl_shown_clouds = in_malloc_array<FRCLT_cloud>(FRCL_MAX_CLOUDS, "Fractal Cloud");
    frcl_init_drawing();
}

void frcl_clear_clouds() {
    frcl_shown_cloud_count = 0;
    frcl_clear_visible_clouds();
    frcl_begin_clouds();
}

// ---- shapes

// A texture of clouds has four pictures. u and v are 0 or 0.5, and choose one of them.
static float choose_quarter() {
    return mt_random() % 2 ? 0.5f : 0;
}

// Clouds are larger on larger planets, and on planets with thick fog. The sizes are tuned by eye.
static void frcl_create_cloud_def(FRCLT_cloud_def& def) {
    constexpr double EARTH_RADIUS = 152'000;  // on a planet of this size, in clear air, the scale is 1
    const double scale =
        fr_planet->radius / EARTH_RADIUS / std::clamp(fr_planet->atmos.visibility, 0.3f, 1.0f);
    def.radius = 0;
    def.u = choose_quarter();
    def.v = choose_quarter();
    for (FRCLT_cloud_puff& puff : def.puffs) {
        puff.size = float((400 * (mt_random() % 1'000) / 1'000.0 + 1'050) * scale);
        const float distance = float(mt_random() % 1'000 * 2'100 / 1'000.0 + 20);
        const int32_t x_angle = mt_random() % MT_TURN;
        const int32_t y_angle = mt_random() % MT_TURN;
        puff.offset = {0, 0, distance};
        mt_rotate_point(puff.offset, x_angle, y_angle, 0);
        puff.u = choose_quarter();
        puff.v = choose_quarter();
        def.radius = std::max(def.radius, distance + puff.size);
    }
}

void frcl_create_cloud_defs() {
    mt_seed_random(fr_planet_salt);
    for (FRCLT_cloud_def& def : frcl_cloud_defs) frcl_create_cloud_def(def);
}

// ---- positions

void frcl_begin_clouds() {
    frcl_build_cloud_count = frcl_face_cursor = 0;
}

// `angles` turn the circle from the plane of x and y.
static MTT_vector choose_circle_point(float radius, const int32_t angles[3]) {
    MTT_vector point = {radius, 0, 0};
    mt_rotate_point(point, 0, 0, mt_random() % MT_TURN);
    mt_rotate_point(point, angles[0], angles[1], angles[2]);
    return point;
}

// Adds a circle of clouds over a face of the ground, or none. A face gets the same clouds each time the
// ground is built.
static void frcl_create_face_clouds(int face) {
    constexpr uint32_t FACES_PER_CIRCLE = 19;
    const uint32_t path = fr_fractal_db->lineage[face].path;  // a number that identifies the face
    if (path % FACES_PER_CIRCLE) return;
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    const MTT_vector up =
        fr_det_world_direction(mesh, mt_unit_vector(fr_det_face_centre(mesh, mesh.faces[face])));
    int32_t angles[3];  // these turn the z axis towards the planet's centre
    mt_det_vector_angles(mt_scale_vector(up, -1), nullptr, angles[0], angles[1], angles[2]);

    mt_seed_random(fr_planet_salt + int32_t(path));
    const int count = mt_random() % 5 + 5;
    const double spread = 1 + mt_random() % 100 / 100.0;
    for (int i = 0; i < count && frcl_build_cloud_count < FRCL_MAX_CLOUDS; ++i) {
        const int32_t def = mt_random() % FRCL_DEFS;
        const MTT_vector offset = choose_circle_point(float(spread * frcl_cloud_defs[def].radius), angles);
        frcl_build_clouds[frcl_build_cloud_count++] = {
            mt_add_vector(offset, up, FRCL_HEIGHT * fr_planet->radius), def};
    }
}

void frcl_create_clouds() {
    constexpr int FACES_PER_FRAME = 500;
    const int faces = fr_fractal_poly->face_count;
    if (!fr_planet->atmos_object) frcl_face_cursor = faces;  // without air, there are no clouds
    const int end = std::min(frcl_face_cursor + FACES_PER_FRAME, faces);
    while (frcl_face_cursor < end && frcl_build_cloud_count < FRCL_MAX_CLOUDS)
        frcl_create_face_clouds(frcl_face_cursor++);
    if (frcl_build_cloud_count == FRCL_MAX_CLOUDS) {
        UT_ERROR("Cloud overflow %d out of %d ( %d out of %d)", frcl_build_cloud_count, FRCL_MAX_CLOUDS,
                 frcl_face_cursor, faces);
        frcl_face_cursor = faces;
    }
    UT_TRACE("TICK %u NUMBER %d  %d", main_frame_ms, frcl_build_cloud_count, frcl_face_cursor);
}

void frcl_swap_cloud_buffers() {
    std::swap(frcl_build_clouds, frcl_shown_clouds);
    frcl_shown_cloud_count = frcl_build_cloud_count;
    frcl_clear_visible_clouds();
}
