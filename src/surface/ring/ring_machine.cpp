// ring_machine.cpp: creates the asteroids around the player, with a little work each frame.
//
// The faces of the ring near the player are split until they are small, and each small face gets two
// asteroids. As the player moves, all asteroids are created again and again. Asteroids that are already in
// the active set are called old, the others new.
#include "surface/ring/ring_machine.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "planets/ring.h"
#include "ships/hw_ship.h"
#include "surface/fractal_local.h"
#include "surface/fractal_subdivide.h"
#include "surface/ring/asteroid_models.h"

int frrg_near_face_count;

static int frrg_face_cursor;  // index of the ring's next face on which asteroids are created
// Each created asteroid is looked for in the active set. Both sets are sorted by identity, so each search
// begins where the last one ended.
static size_t match_cursor;  // index in the active set where the next search begins
static int32_t last_match;   // index in the active set of the last asteroid found, -1 at first
static int old_count;        // number of created asteroids that are in the active set already
static int types_built;
// Asteroids are created again and again, each time with the same errors. So errors are only logged for the
// first set of asteroids that has some.
static bool found_error, log_no_more;

// Notes that the present set has an error. Returns whether to log the error.
static bool note_error() {
    found_error = true;
    return !log_no_more;
}

// ---- loading

static void add_base_face(FRT_fractal_poly& mesh, const SDT_face& quad, int a, int b, int c) {
    FRT_face& face = mesh.faces[mesh.face_count++];
    face = {};
    face.type = quad.kind;
    int k = 0;
    for (const int corner : {a, b, c}) {
        face.tex[k][0] = quad.texels[corner].u;
        face.tex[k][1] = quad.texels[corner].v;
        face.vertices[k++] = int32_t(quad.corners[corner]);
    }
}

// Copies the model of the ring, a flat band of quads, into the base mesh, with each quad as two triangles.
static void frrg_init_fractal(PLT_planet& body) {
    SDT_work_poly& model = sd_work_poly;
    plrg_create_ring_model(body, model);
    FRT_fractal_poly& base = *fr_fractal_poly_next;
    base.vertex_count = model.vertex_count;
    base.face_count = 0;
    std::copy_n(model.vertices, model.vertex_count, base.positions);
    std::copy_n(model.normals, model.vertex_count, base.directions);
    for (const SDT_face& quad : std::span(model.faces, size_t(model.face_count))) {
        add_base_face(base, quad, 0, 1, 3);
        add_base_face(base, quad, 1, 2, 3);
    }
    fr_set_planet(body);
    // This is the area of a sphere, and too large for a flat ring. But the value has no effect while a ring
    // is loaded.
    fr_base_face_area = float(4 * MT_PI * body.ring_outer * body.ring_outer / base.face_count);
    frrg_ring_normal = fr_det_world_direction(base, model.faces[0].normal);
    UT_TRACE("End of Init Fractal");
}

void frrg_load_fractal(PLT_planet& body) {
    UT_TRACE("Loading Fractal");
    fr_planet_type = body.type;
    fr_load_pending = true;
    frrg_init_fractal(body);
    fr_fractal_state = FRRG_PHASE_COLOURS;
    found_error = log_no_more = false;
    UT_TRACE("Fractal Loaded");
}

// ---- the faces of the ring near the player

static double det_selection_radius(const FRT_fractal_poly& base, const MTT_vector& viewer) {
    constexpr double WHOLE_RING = 1e8;
    double least = WHOLE_RING;  // distance from the viewer to the nearest vertex
    for (int i = 0; i < base.vertex_count; ++i)
        least = std::min(least, mt_det_distance(viewer, base.positions[i]));
    const double reach = fr_planet->ring_outer / 5.0;
    // Too far away for asteroids: choose all faces. They are too many to be split into small ones, and only
    // small faces get asteroids.
    if (reach <= least) return WHOLE_RING;
    // A ring with few faces has large ones: even the middle of the nearest face can be far away. The factor 3
    // is never used, because all rings have at least 180 faces.
    return reach * (base.face_count <= 90 ? 3 : base.face_count <= 180 ? 1.5 : 1);
}

static void copy_face(int number) {
    FRT_fractal_poly& mesh = *fr_fractal_poly;
    fr_fractal_db->lineage[mesh.face_count] = fr_det_base_lineage(number);
    FRT_face& face = mesh.faces[mesh.face_count++] = fr_fractal_poly_next->faces[number];
    for (int32_t& vertex : face.vertices) vertex = fr_copy_base_vertex(vertex);
}

static void frrg_select_near_faces(const MTT_vector& world_viewer) {
    const FRT_fractal_poly& base = *fr_fractal_poly_next;
    FRT_fractal_db& db = *fr_fractal_db;
    const MTT_vector viewer = fr_det_mesh_point(base, world_viewer);
    const double radius = det_selection_radius(base, viewer);
    fr_fractal_poly->vertex_count = fr_fractal_poly->face_count = 0;
    std::fill_n(db.base_to_active, base.vertex_count, -1);
    double least = radius;
    for (int b = 0; b < base.face_count; ++b) {
        const double distance = mt_det_distance(viewer, fr_det_face_centre(base, base.faces[b]));
        db.in_range[b] = distance < radius;
        if (!db.in_range[b]) continue;
        // frsd_group_faces needs a corner of the nearest face.
        if (distance < least) least = distance, fr_nearest_corner = base.positions[base.faces[b].vertices[0]];
        copy_face(b);
    }
    frrg_near_face_count = fr_fractal_poly->face_count;
}

static void start_cycle() {
    UT_PERF("fr_fractal_p1");
    frrg_select_near_faces(hwsh_player().object->position);
    fr_subdiv_level = FR_BASE_LEVEL;
    fr_level_area = fr_base_face_area;
    frrg_asteroids = frrg_asteroids.first(0);
    frrg_face_cursor = old_count = 0;
    match_cursor = 0;
    last_match = -1;
}

// At present this has no effect: groups are for drawing faces, and a ring is drawn as asteroids.
static void group_faces() {
    UT_PERF("fr_fractal_p3");
    frsd_group_faces();
}

constexpr int FINEST_RING_LEVEL = FR_FINEST_LEVEL + 1;  // a ring is split once more than the ground
constexpr float FLAT = 0;       // amplitude for a split that doesn't move the new vertices
constexpr int TILE_SIZE = 256;  // side of the square texture on each face, in texels

// Returns false if the faces are already small enough or too many: then nothing is split.
static bool split_faces() {
    UT_PERF("fr_fractal_p4");
    if (!fr_can_split(FINEST_RING_LEVEL)) return false;
    FRT_fractal_poly& mesh = *fr_fractal_poly;
    fr_faces_before_split = mesh.face_count;
    // In spite of its name, this function splits the faces.
    frtssm_cull_fractal_poly_faces(mesh, *fr_fractal_db, fr_subdiv_level++, FLAT, TILE_SIZE);
    fr_level_area /= 4;
    return true;
}

// ---- asteroids on the faces

namespace {
struct Range {         // the range of a random number
    int least, count;  // the number is `least` to `least` + `count` - 1
};
}  // namespace

// About four of a hundred asteroids consist mainly of strategic metals, two of gemstones, two of precious
// metals, and all others of iron.
static const Range* det_material_ranges(const FRRGT_asteroid& asteroid) {
    constexpr Range TRACE = {0, 5}, LITTLE = {5, 5}, SOME = {10, 10}, MOST = {50, 50};
    // In each list: gemstones, iron, strategic metals, precious metals
    static constexpr Range GEMSTONES[] = {MOST, TRACE, TRACE, LITTLE},
                           PRECIOUS[] = {LITTLE, TRACE, TRACE, MOST},
                           STRATEGIC[] = {TRACE, SOME, MOST, TRACE}, IRON[] = {TRACE, MOST, SOME, TRACE};
    // This number never changes for an asteroid. Like path, it is a multiple of 4, plus 0 or 1. So of the
    // numbers below 7, only 0, 1, 4 and 5 occur.
    const uint32_t number = asteroid.path % 100;
    return number == 0 ? GEMSTONES : number == 1 ? PRECIOUS : number < 7 ? STRATEGIC : IRON;
}

static void choose_composition(FRRGT_asteroid& asteroid) {
    const Range* ranges = det_material_ranges(asteroid);
    int amounts[FRRG_MATERIALS], sum = 0;
    for (int i = 0; i < FRRG_MATERIALS; ++i)
        sum += amounts[i] = ranges[i].least + mt_random() % ranges[i].count;
    int rest = 100;  // all amounts are rounded down, so a few per cent are left; they become iron
    for (int i = 0; i < FRRG_MATERIALS; ++i)
        rest -= asteroid.composition[i] = uint8_t(amounts[i] * 100 / sum);
    asteroid.composition[FRRG_FERROUS] += uint8_t(rest);
}

// Returns -1 if the asteroid is new. Call this in the order of the identities, because each search begins
// where the last one ended. `face` is only for the log.
static int32_t find_in_active_set(const FRRGT_asteroid& asteroid, int face) {
    const auto active = frrg_act_asteroids;
    const FRRGT_identity identity = frrg_det_identity(asteroid);
    while (match_cursor < active.size() && frrg_det_identity(active[match_cursor]) < identity) ++match_cursor;
    if (match_cursor == active.size() || frrg_det_identity(active[match_cursor]) != identity) return -1;
    // If the last search found this asteroid, too, two created asteroids have the same identity.
    const bool found_before = int32_t(match_cursor) == last_match;
    if (!found_before)
        ++old_count;
    else if (note_error())
        UT_ERROR("Non Unique asteroid ID %x-%x %x", asteroid.history, asteroid.path, face);
    return last_match = int32_t(match_cursor);
}

// Creates an asteroid at this point of the ring, or in one of 14 layers below it. `variant` is 0 or 1.
// `face` is the small face on which the point lies.
static void frrg_position_asteroid(const MTT_vector& point, int type, int variant, int face) {
    constexpr uint32_t LAYERS = 15, LAYER_GAP = 60;  // the gap is in world units
    // Make the list one longer: its memory has room for FRRG_MAX_ASTEROIDS.
    frrg_asteroids = {frrg_asteroids.data(), frrg_asteroids.size() + 1};
    FRRGT_asteroid& asteroid = frrg_asteroids.back() = {};
    asteroid.type = uint8_t(type);
    asteroid.variant = uint8_t(variant);
    asteroid.size = frrg_asteroid_db[type].large[variant].size;  // the small shapes are for fragments
    // An asteroid is identified by the small face on which it is created, and by its variant, 0 or 1.
    asteroid.history = fr_fractal_db->lineage[face].history;
    asteroid.path = fr_fractal_db->lineage[face].path * 4 + uint32_t(variant);
    asteroid.strength = frrg_draw_strength(asteroid.size);
    choose_composition(asteroid);
    asteroid.position = mt_add_vector(fr_det_world_point(*fr_fractal_poly, point), frrg_ring_normal,
                                      -double(asteroid.path % LAYERS * LAYER_GAP));
    // If the asteroid is shown already, its old record, which knows its damage, will replace this one.
    asteroid.previous_slot = find_in_active_set(asteroid, face);
}

// Where the two asteroids of a face stand depends on the face's path. With only one pattern, they would stand
// in rows.
static void det_asteroid_places(int face, const MTT_vector& centre, MTT_vector& first, MTT_vector& second) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    const auto towards = [&](int corner) {
        return mt_mix_vectors(centre, mesh.positions[mesh.faces[face].vertices[corner]], 0.5);
    };
    first = towards(0), second = towards(1);
    switch (fr_fractal_db->lineage[face].path % 4) {  // 3: leaves the two places as they are
        case 0: first = centre; break;
        case 1:
            first = mt_mix_vectors(first, second, 0.5);
            second = mt_mix_vectors(second, towards(2), 0.5);
            break;
        case 2: second = towards(2); break;
    }
}

static void frrg_create_face_asteroids(int number) {
    const MTT_vector centre = fr_det_face_centre(*fr_fractal_poly, fr_fractal_poly->faces[number]);
    const double inner = fr_planet->ring_inner, width = fr_planet->ring_outer - inner;
    const int column =
        std::max(mt_truncate((mt_vector_length(centre) - inner) * FRRG_COLUMNS / width), 0) % FRRG_COLUMNS;
    if (frrg_ring_colours[0][column] == 0) return;  // a gap in the ring
    MTT_vector first, second;
    det_asteroid_places(number, centre, first, second);
    // 12 neighbouring columns have the same type of asteroid. After 20 types, the last 16 columns have the
    // first types again.
    const int type = column / 12 % FRRG_TYPES;
    frrg_position_asteroid(first, type, 0, number);
    frrg_position_asteroid(second, type, 1, number);
}

// Returns true when there is no more to do.
static bool frrg_create_asteroids() {
    UT_PERF("fr_fractal_p5");
    static_assert(FRRG_MAX_ASTEROIDS % 2 == 0,
                  "each face adds two asteroids, but the loop looks for one free place");
    const int faces = fr_fractal_poly->face_count;
    UT_TRACE("TICK %u NUMBER %d  %zu", main_frame_ms, frrg_face_cursor, frrg_asteroids.size());
    if (fr_subdiv_level < FINEST_RING_LEVEL) return true;  // the faces are too large for asteroids
    const int end = std::min(frrg_face_cursor + op_user_options.asteroid_create, faces);
    while (frrg_face_cursor < end && frrg_asteroids.size() < FRRG_MAX_ASTEROIDS)
        frrg_create_face_asteroids(frrg_face_cursor++);
    const bool pool_full = frrg_asteroids.size() >= FRRG_MAX_ASTEROIDS;
    if (pool_full && note_error())
        UT_ERROR("Asteroid overflow %zu out of %d ( %d out of %d)", frrg_asteroids.size(), FRRG_MAX_ASTEROIDS,
                 frrg_face_cursor, faces);
    return pool_full || frrg_face_cursor == faces;
}

// The asteroids must be sorted by identity: functions that look for an asteroid rely on it.
static void check_order() {
    const auto wrong = std::ranges::adjacent_find(frrg_asteroids, std::greater_equal(), frrg_det_identity);
    if (wrong == frrg_asteroids.end() || !note_error()) return;
    UT_ERROR("Out of order faces %x-%x %x-%x", wrong[0].history, wrong[0].path, wrong[1].history,
             wrong[1].path);
}

static void log_equal_lineages() {
    const FRT_lineage* lineage = fr_fractal_db->lineage;
    const auto det_identity = [lineage](int face) {
        return std::pair(lineage[face].history, lineage[face].path);
    };
    std::vector<int> faces(size_t(fr_fractal_poly->face_count));
    std::iota(faces.begin(), faces.end(), 0);
    std::ranges::stable_sort(faces, {}, det_identity);
    for (size_t i = 1; i < faces.size(); ++i)
        if (det_identity(faces[i - 1]) == det_identity(faces[i]))
            UT_ERROR("NON UNIQUE HIST %x-%x %x %x ---------------------", lineage[faces[i]].history,
                     lineage[faces[i]].path, faces[i - 1], faces[i]);
}

// Each created asteroid must be either old or new. If these two counts don't add up, some asteroids have the
// same identity.
static void check_count() {
    const int new_count = int(std::ranges::count(frrg_asteroids, -1, &FRRGT_asteroid::previous_slot));
    const int made = int(frrg_asteroids.size());
    if (old_count + new_count == made || !note_error()) return;
    UT_ERROR("Retained + New Asteroid Mismatch %d + %d = %d ( Prev %d)", old_count, new_count, made,
             int(frrg_act_asteroids.size()));
    log_equal_lineages();
}

static void replace_active_set() {
    UT_PERF("fr_fractal_p6");
    check_order();
    check_count();
    frrg_create_act_asteroids();
}

static void end_cycle() {
    UT_PERF("fr_fractal_end");
    std::copy_n(fr_fractal_db->in_range, fr_fractal_poly_next->face_count, fr_fractal_db->was_in_range);
    fr_shown_level = fr_subdiv_level;
    ++fr_cycle_count;
    fr_load_pending = false;
    frrg_ring_active = true;
    log_no_more = found_error;
}

// ---- the builder

// Returns the phase for the next frame: `phase` again if there is more to do in it.
static FRT_phase do_phase(FRT_phase phase) {
    switch (phase) {
        // Once for each ring: the colours and shapes of its asteroids
        case FRRG_PHASE_COLOURS:
            frrg_read_ring_colours(*fr_planet);
            types_built = 0;
            return FRRG_PHASE_MODELS;
        case FRRG_PHASE_MODELS:
            frrg_create_shaded_asteroid(types_built++);
            return types_built < FRRG_TYPES ? phase : FR_PHASE_CYCLE_START;
        // Again and again while the player moves
        case FR_PHASE_CYCLE_START: start_cycle(); return FR_PHASE_CLEAR_NORMALS;
        case FR_PHASE_CLEAR_NORMALS: return FR_PHASE_GROUPS;  // a ring needs no normals
        case FR_PHASE_GROUPS: group_faces(); return FR_PHASE_TESSELLATE;
        case FR_PHASE_TESSELLATE: return split_faces() ? phase : FRRG_PHASE_ASTEROIDS;
        case FRRG_PHASE_ASTEROIDS: return frrg_create_asteroids() ? FRRG_PHASE_MERGE : phase;
        case FRRG_PHASE_MERGE: replace_active_set(); return FR_PHASE_SHOW;
        case FR_PHASE_SHOW: end_cycle(); return FR_PHASE_CYCLE_START;
        default: return FR_PHASE_CYCLE_START;
    }
}

void frrg_cull_sd_fractal_poly_faces() {
    UT_TRACE("State Machine %x", fr_fractal_state);
    fr_fractal_state = do_phase(fr_fractal_state);
    UT_TRACE("State Machine %x Done", fr_fractal_state);
}
