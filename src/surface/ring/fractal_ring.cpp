// fractal_ring.cpp: stores the asteroids of the loaded ring, and lists those near the player.
#include "surface/ring/fractal_ring.h"

#include <algorithm>
#include <cmath>

#include "base/memory.h"
#include "base/utility.h"
#include "player/target.h"
#include "render/poly_object.h"
#include "surface/ring/asteroid_models.h"
#include "surface/ring/fragments.h"
#include "surface/ring/ring_machine.h"
#include "surface/ring/ring_render.h"

std::span<FRRGT_asteroid> frrg_asteroids, frrg_act_asteroids;
std::span<FRRGT_near_asteroid> frrg_near_asteroids, frrg_scan_asteroids;
MTT_vector frrg_ring_normal;
float frrg_nearest_asteroid_dist = FRRG_NO_DISTANCE;

static FRRGT_asteroid* spare_set;  // unused memory for the next list of shown asteroids
static MTT_vector last_viewer;     // position of the viewer when the lists of near asteroids were made

template <typename T>
static std::span<T> create_list(const char* label) {
    return {in_malloc_array<T>(FRRG_MAX_ASTEROIDS, label), 0};
}

void frrg_init() {
    frrg_asteroids = create_list<FRRGT_asteroid>("Fractal Asteroids");
    frrg_act_asteroids = create_list<FRRGT_asteroid>("Active Asteroids1");
    spare_set = create_list<FRRGT_asteroid>("Active Asteroids2").data();
    frrg_near_asteroids = create_list<FRRGT_near_asteroid>("Near Asteroids");
    frrg_scan_asteroids = create_list<FRRGT_near_asteroid>("Scanner Asteroids");
    const int bytes = FRRG_MAX_ASTEROIDS * sizeof(FRRGT_asteroid);
    ut_diag("\nAsteroids %d %x", bytes, unsigned(bytes));
    frrg_init_models();
    frrg_init_render();
}

// ---- the ring

bool frrg_has_ring(const PLT_planet& body) {
    // INT_NO_MODEL: there was no room for the model of the ring or of its planet.
    return body.ring && body.object && body.model_slot != INT_NO_MODEL && body.object->model != INT_NO_MODEL;
}

double frrg_det_band_distance(const PLT_planet& body, const MTT_vector& point) {
    const RNT_poly_object& giant = *body.object;
    MTT_vector place = point - giant.position;
    mt_unrotate_point(place, giant.x_angle, giant.y_angle, giant.z_angle);
    const double out = mt_vector_length({place.x, 0, place.z});
    const double beside = std::max({body.ring_inner - out, out - body.ring_outer, 0.0});
    return sqrt(beside * beside + double(place.y) * place.y);
}

void frrg_forget_asteroids() {
    frrg_asteroids = frrg_asteroids.first(0);
    frrg_act_asteroids = frrg_act_asteroids.first(0);
    frrg_list_asteroids({});
    frrg_free_fragments();
}

void frrg_reposition(const MTT_vector& offset) {
    for (const auto set : {frrg_asteroids, frrg_act_asteroids})
        for (FRRGT_asteroid& asteroid : set) asteroid.position = asteroid.position + offset;
    last_viewer = last_viewer + offset;
}

// If an asteroid was already in the active set, it keeps its old record, with its damage.
void frrg_create_act_asteroids() {
    FRRGT_asteroid* next = spare_set;
    for (const FRRGT_asteroid& made : frrg_asteroids)
        *next++ = made.previous_slot < 0 ? made : frrg_act_asteroids[size_t(made.previous_slot)];
    const std::span<FRRGT_asteroid> merged = {spare_set, next};
    spare_set = frrg_act_asteroids.data();
    frrg_act_asteroids = merged;
    frrg_list_asteroids(last_viewer);  // the lists of near asteroids still point to the old records
}

// ---- lists of near asteroids

void frrg_list_asteroids(const MTT_vector& viewer) {
    UT_PERF("frrg_list_asteroids");
    last_viewer = viewer;  // for frrg_create_act_asteroids
    FRRGT_near_asteroid *near = frrg_near_asteroids.data(), *scanned = frrg_scan_asteroids.data();
    double least = double(FRRG_NO_DISTANCE) * FRRG_NO_DISTANCE;
    for (FRRGT_asteroid& asteroid : frrg_act_asteroids) {
        const double square = mt_det_square_distance(asteroid.position, viewer);
        least = std::min(least, square);
        const bool in_range = square < double(FRRG_SCAN_RANGE) * FRRG_SCAN_RANGE;
        if (!in_range || asteroid.destroyed) continue;
        const FRRGT_near_asteroid entry = {&asteroid, float(sqrt(square))};
        *scanned++ = entry;
        if (entry.distance < FRRG_NEAR_RANGE) *near++ = entry;
    }
    frrg_near_asteroids = {frrg_near_asteroids.data(), near};
    frrg_scan_asteroids = {frrg_scan_asteroids.data(), scanned};
    frrg_nearest_asteroid_dist = float(sqrt(least));
    tg_follow_asteroid();
}

// ---- queries

FRRGT_asteroid* frrg_find_asteroid(FRRGT_identity identity) {
    const auto found = std::ranges::lower_bound(frrg_act_asteroids, identity, {}, frrg_det_identity);
    const bool there = found != frrg_act_asteroids.end() && frrg_det_identity(*found) == identity;
    return there && !found->destroyed ? &*found : nullptr;
}

FRRGT_asteroid* frrg_find_nearest_asteroid(const MTT_vector& point, float* distance) {
    FRRGT_asteroid* nearest = nullptr;
    double least = 0;
    for (FRRGT_asteroid& asteroid : frrg_act_asteroids) {
        const double square = mt_det_square_distance(asteroid.position, point);
        if (asteroid.destroyed || (nearest && square >= least)) continue;
        nearest = &asteroid;
        least = square;
    }
    if (distance) *distance = float(sqrt(least));
    return nearest;
}

int frrg_find_scan_asteroid(const FRRGT_asteroid& asteroid) {
    const auto found = std::ranges::find(frrg_scan_asteroids, &asteroid, &FRRGT_near_asteroid::asteroid);
    return found == frrg_scan_asteroids.end() ? -1 : int(found - frrg_scan_asteroids.begin());
}
