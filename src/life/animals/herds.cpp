// Whenever the ground around the player is rebuilt, creates the animals on it again. Animals that existed
// before go on with what they were doing.
#include "life/animals/herds.h"

#include <algorithm>
#include <vector>

#include "base/clock.h"
#include "base/memory.h"
#include "base/utility.h"
#include "life/animals/herds_local.h"
#include "planets/planet_solid.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"

FRANT_herd fran_active;
int fran_face_cursor;
static FRANT_herd created;  // animals of the surface that is being built; not shown yet
// Memory for a list of animals that isn't in use. The next list of shown animals is written here, while
// fran_active still holds the old one.
static FRANT_animal* spare_pool;
// The animal in fran_active with which link_to_predecessor will compare the next new animal.
static int next_old_animal;

void fran_init() {
    if (spare_pool) return;
    created.animals = in_malloc_array<FRANT_animal>(FRAN_MAX_ANIMALS, "Fractal animal");
    fran_active.animals = in_malloc_array<FRANT_animal>(FRAN_MAX_ANIMALS, "Active Fractal Animal1");
    spare_pool = in_malloc_array<FRANT_animal>(FRAN_MAX_ANIMALS, "Active Fractal Animal2");
    fran_init_views();
}

void fran_forget_animals() {
    fran_active.count = 0;
    fran_begin_cycle();
    fran_empty_views();
}

void fran_reposition(const MTT_vector& offset) {
    const auto shift = [&offset](MTT_vector& point) { point = point + offset; };
    for (const FRANT_herd& herd : {fran_active, created})
        for (int i = 0; i < herd.count; ++i) {
            FRANT_animal& animal = herd.animals[i];
            shift(animal.position);
            shift(animal.target);
            for (MTT_vector& corner : animal.corners) shift(corner);
            for (MTT_vector& neighbour : animal.neighbours) shift(neighbour);
        }
}

bool fran_add_animal_design(int32_t hip, int32_t body_no, SDANT_animal_db& db) {
    if (db.count == SDAN_PLANET_ANIMALS) return true;
    sdan_create_planet_animal(hip, body_no, db.count, db.designs[db.count]);
    ++db.count;
    return false;
}

// Herds are sorted by this number.
static uint64_t rank_of(const FRT_lineage& id) {
    return uint64_t(id.history) << 32 | id.path;
}

// ---- creating the animals of new ground, while the old ground and its animals are still shown

void fran_begin_cycle() {
    fran_face_cursor = next_old_animal = created.count = 0;
    for (int i = 0; i < fran_active.count; ++i) fran_active.animals[i].link = -1;
}

// Returns the design of the animal that lives on a face of the ground, or -1 if none lives there. Walkers and
// some fliers live on flat green land, only fliers on rocks and shores. The face's path, which is always the
// same for this piece of ground, serves as a random number.
static int det_design(int face_no) {
    constexpr double LEAST_FLATNESS = 0.7;  // cosine of the steepest slope on which walkers live
    const FRT_face& face = fr_fractal_poly->faces[face_no];
    const FRT_fractal_db& db = *fr_fractal_db;
    const auto [lowest, highest] =
        std::minmax({db.height[face.vertices[0]], db.height[face.vertices[1]], db.height[face.vertices[2]]});
    const uint32_t path = db.lineage[face_no].path;
    constexpr int FLIERS = SDAN_PLANET_ANIMALS - SDAN_FIRST_FLIER;
    const int flier = SDAN_FIRST_FLIER + int(path % FLIERS);

    if (face.type == PL_GRASS || face.type == PL_TUNDRA) {
        // The cosine of the slope: `directions` point upwards, away from the planet's centre.
        const double flatness =
            mt_dot_product(db.face_normals[face_no], fr_fractal_poly->directions[face.vertices[0]]);
        if (flatness <= LEAST_FLATNESS || lowest < fr_planet->animal_level_low ||
            highest > fr_planet->rock_level)
            return -1;
        // 0 to 8: the design number of a walker; 9: a flier.
        const int choice = int(path % (SDAN_FIRST_FLIER + 1));
        return choice < SDAN_FIRST_FLIER ? choice : flier;
    }
    constexpr int SHORES = 8;  // there are eight types of shore, from PL_SHORE on
    const bool wild = face.type == PL_ROCK || (face.type >= PL_SHORE && face.type < PL_SHORE + SHORES) ||
                      face.type == PL_CLIFF || face.type == PL_COAST;
    return wild && highest < fr_planet->snow_level ? flier : -1;
}

// If the new animal is already shown (in fran_active), links both records to each other, so that it can go on
// with what it was doing. New animals come in the order of fran_active, so each search goes on where the last
// one ended. `face` is only for the log.
static void link_to_predecessor(FRANT_animal& animal, int face) {
    const uint64_t rank = rank_of(animal.id);
    FRANT_animal* const active = fran_active.animals;
    while (next_old_animal < fran_active.count && rank_of(active[next_old_animal].id) < rank)
        ++next_old_animal;
    animal.link = -1;
    if (next_old_animal == fran_active.count || rank_of(active[next_old_animal].id) != rank) return;
    if (active[next_old_animal].link != -1)
        UT_ERROR("Non Unique animal ID %x-%x %x", animal.id.history, animal.id.path, unsigned(face));
    animal.link = next_old_animal;
    active[next_old_animal].link = created.count;  // the index that the new animal will have
}

static MTT_vector det_standing_position(const FRANT_animal& animal, const MTT_vector& point) {
    return mt_add_vector(fr_det_world_point(*fr_fractal_poly, point), animal.down,
                         -sdan_standing_height(*animal.slot.animal));
}

static void set_corners(FRANT_animal& animal, int face_no) {
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    int32_t beyond[3];  // third corners of the neighbouring faces, -1 if there is no neighbour
    fr_find_adj_hist_face_vert(mesh, face_no, beyond);
    for (int k = 0; k < 3; ++k) {
        animal.corners[k] = det_standing_position(animal, mesh.positions[mesh.faces[face_no].vertices[k]]);
        animal.neighbours[k] =
            beyond[k] < 0 ? animal.corners[k] : det_standing_position(animal, mesh.positions[beyond[k]]);
    }
}

static void fran_position_animal(int face_no, int design) {
    constexpr double FLIERS_START = 800;  // height above the ground
    const FRT_fractal_poly& mesh = *fr_fractal_poly;
    SDANT_animal& kind = sdan_animal_db.designs[design].animal;
    FRANT_animal& animal = created.animals[created.count] = {};
    animal.id = fr_fractal_db->lineage[face_no];
    // Each animal starts at another frame: otherwise all wings would beat at the same time.
    animal.slot = {&kind, uint8_t(design), SDAN_STAND, uint16_t(animal.id.path * 7)};
    animal.last_target = FRAN_WITHIN;
    animal.duration = uint16_t(mt_random() % 30 + 3);  // ticks until it first moves

    const MTT_vector centre = fr_det_face_centre(mesh, mesh.faces[face_no]);
    animal.down = mt_unit_vector(mt_scale_vector(fr_det_world_direction(mesh, centre), -1));
    mt_det_vector_angles(animal.down, nullptr, animal.x_angle, animal.y_angle, animal.z_angle);
    animal.x_angle = mt_wrap_angle(animal.x_angle + 270'000);  // from looking down to looking ahead

    set_corners(animal, face_no);
    animal.position = det_standing_position(animal, centre);
    if (sdan_is_flier(kind)) animal.position = mt_add_vector(animal.position, animal.down, -FLIERS_START);
    animal.target = animal.position;
    link_to_predecessor(animal, face_no);
    ++created.count;
}

static void fran_create_face_animal(int face_no) {
    // Faces are split into four. Only the middle one of the four can have an animal: its FRT_face::path is a
    // multiple of 4. (The path in `lineage` is another number.)
    if (fr_fractal_poly->faces[face_no].path % 4 != 0) return;
    const int design = det_design(face_no);
    if (design >= 0) fran_position_animal(face_no, design);
}

bool fran_create_animals() {
    constexpr int FACES_A_STEP = 400;
    const int faces = fr_fractal_poly->face_count;
    if (fr_planet_type != PL_LIFE || fr_subdiv_level < FR_FINEST_LEVEL) return true;
    UT_TRACE("TICK %u NUMBER %d  %d", main_frame_ms, fran_face_cursor, created.count);
    const int end = std::min(fran_face_cursor + FACES_A_STEP, faces);
    while (fran_face_cursor < end && created.count < FRAN_MAX_ANIMALS)
        fran_create_face_animal(fran_face_cursor++);
    if (created.count < FRAN_MAX_ANIMALS) return fran_face_cursor == faces;
    UT_ERROR("Animal overflow %d out of %d ( %d out of %d)", created.count, FRAN_MAX_ANIMALS,
             fran_face_cursor, faces);
    return true;
}

// ---- the merge

// There should be no faces with the same lineage. Logs each pair of them in both orders.
static void log_faces_of_one_lineage() {
    std::vector<std::pair<uint64_t, int>> faces;  // lineage as a single number, and index of the face
    for (int i = 0; i < fr_fractal_poly->face_count; ++i)
        faces.push_back({rank_of(fr_fractal_db->lineage[i]), i});
    std::sort(faces.begin(), faces.end());
    // Sorting has put faces with the same number side by side: from `first` to `end` - 1.
    for (size_t first = 0, end = 0; first < faces.size(); first = end) {
        while (end < faces.size() && faces[end].first == faces[first].first) ++end;
        const FRT_lineage& id = fr_fractal_db->lineage[faces[first].second];
        for (size_t a = first; a < end; ++a)
            for (size_t b = first; b < end; ++b)
                if (a != b)
                    UT_ERROR("NON UNIQUE HIST %x-%x %x %x ---------------------", id.history, id.path,
                             unsigned(faces[a].second), unsigned(faces[b].second));
    }
}

// If a herd isn't sorted, link_to_predecessor doesn't recognise its animals when the ground is built again.
static void check_order(const FRANT_herd& herd) {
    for (int i = 1; i < herd.count; ++i) {
        const FRT_lineage &a = herd.animals[i - 1].id, &b = herd.animals[i].id;
        if (rank_of(a) >= rank_of(b))
            UT_ERROR("Out of order faces %x-%x %x-%x", a.history, a.path, b.history, b.path);
    }
}

// `old` is the record of the same animal on the old ground, or null. The animal keeps its state, but from now
// on it walks between the corners of its new triangle.
static FRANT_animal det_merged_animal(const FRANT_animal& fresh, const FRANT_animal* old) {
    FRANT_animal animal = old ? *old : fresh;
    std::copy_n(fresh.corners, 3, animal.corners);
    std::copy_n(fresh.neighbours, 3, animal.neighbours);
    animal.link = -1;
    return animal;
}

// The result lies in spare_pool. `retained` counts the animals that already lived on the old ground.
static FRANT_herd merge_herds(int& retained) {
    FRANT_herd merged = {spare_pool, 0};
    retained = 0;
    for (int i = 0; i < created.count; ++i) {
        const FRANT_animal& fresh = created.animals[i];
        const FRANT_animal* old = fresh.link < 0 ? nullptr : &fran_active.animals[fresh.link];
        // By a fault, several new animals can have the same id, and so the same `old`. Keep only the last of
        // them, whose index is old->link.
        if (old && old->link != i) continue;
        merged.animals[merged.count++] = det_merged_animal(fresh, old);
        retained += old != nullptr;
    }
    return merged;
}

void fran_create_act_animals() {
    int retained;
    const FRANT_herd merged = merge_herds(retained);
    check_order(fran_active);  // link_to_predecessor has searched this herd
    // merge_herds leaves out animals if faces of the ground have the same id. Log these faces.
    if (merged.count != created.count) {
        UT_ERROR("Retained + New Animal Mismatch %d + %d = %d ( Prev %d)", retained, merged.count - retained,
                 created.count, fran_active.count);
        log_faces_of_one_lineage();
    }
    UT_TRACE("Active Animals %d Retained %d", merged.count, retained);
    spare_pool = fran_active.animals;  // the old list's memory will hold the next list
    fran_active = merged;
    created.count = 0;
    fran_empty_views();
}
