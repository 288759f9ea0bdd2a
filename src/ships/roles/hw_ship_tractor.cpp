// hw_ship_tractor.cpp: the tractor beam. With this beam a ship, the tug, catches a wreck and carries it.
#include <algorithm>

#include "device/picture/bmp_list.h"
#include "galaxy/star_system.h"
#include "mesh/poly_def.h"
#include "player/command_results.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_wreckage.h"
#include "ships/roles/roles_local.h"
#include "surface/fractal.h"

// ---- catching a wreck and letting it go

MTT_vector hwshsv_det_towing_point(const HWSHT_ship& tug) {
    return hwsh_det_world_point(tug, {0, 1.5f * tug.radius, 0});
}

void hwshsv_lock_beam(HWSHT_ship& tug, HWSHT_ship& wreck, float distance, float ratio) {
    tug.tractor = {HWSHSV_PULLING, 1, int32_t(wreck.index), distance, ratio, 0};
    wreck.mode = HWSH_TOWED;
    wreck.order_a_kind = HWSH_TO_SHIP;
    wreck.order_a_id = int32_t(tug.index);
}

int hwshsv_engage_tractor_beam(HWSHT_ship& tug) {
    constexpr float CLOSE = 3;  // greatest distance between tug and wreck, divided by the sum of their radii
    constexpr double COSINE_BELOW = 0.5;  // the wreck is at most 60 degrees from straight below the tug
    if (hwshsv_is_towing(tug)) return SC_SALVAGE_FIELD_IN_USE;
    if (tug.near_ship == -1 || tug.near_ship_ratio > CLOSE) return SC_NOTHING_TO_SALVAGE;
    HWSHT_ship& wreck = hwsh_ships[tug.near_ship];
    if (0.7 * wreck.radius > tug.radius) return SC_SALVAGE_TOO_LARGE;
    if (!wreck.object || !hwshsv_is_adrift(wreck)) return SC_NOTHING_TO_SALVAGE;
    if (mt_dot_product(hwmv_det_direction(tug.object->position, wreck.object->position),
                       hwsh_det_belly_direction(tug)) < COSINE_BELOW)
        return SC_MISSED_SALVAGE;
    hwshsv_lock_beam(tug, wreck, tug.near_ship_distance, tug.near_ship_ratio);
    return SC_SUCCESS;
}

static void set_adrift(HWSHT_ship& wreck, const HWSHT_ship& tug) {
    wreck.mode = HWSH_DRIFTING;
    wreck.mode_ticks = 0;
    wreck.mode_limit = uint32_t(500 + mt_random() % 1'000);  // ticks until the wreck stands still
    wreck.speed = tug.speed;
}

static HWSHT_ship* find_wreck(const HWSHT_ship& tug) {  // null if the ship in the beam is no wreck
    HWSHT_ship& wreck = hwsh_ships[tug.tractor.wreck];
    return wreck.object && wreck.purpose == HWSH_WRECK ? &wreck : nullptr;
}

void hwshsv_release_salvage(HWSHT_ship& tug) {
    if (!hwshsv_is_towing(tug)) return;
    tug.tractor.state = HWSHSV_FADING;
    // The wreck drifts on, unless it has been destroyed or is leaving the system.
    if (HWSHT_ship* wreck = find_wreck(tug); wreck && wreck->mode == HWSH_TOWED) set_adrift(*wreck, tug);
    if (hwsh_is_player(tug)) scwn_show_result(SC_SALVAGE_RELEASED);
}

void hwshsv_dislodge_salvage(HWSHT_ship& wreck) {
    if (wreck.mode != HWSH_TOWED || wreck.order_a_id == -1) return;
    HWSHT_ship& tug = hwsh_ships[wreck.order_a_id];
    if (hwsh_is_player(tug)) scwn_show_error("SALVAGE DISLODGED");
    set_adrift(wreck, tug);
    tug.tractor.state = HWSHSV_FADING;
}

// ---- moving a towed wreck by one tick

// A tug can't keep a wreck up in the air of a planet, so both sink.
static void hwshsv_sink_to_planet(HWSHT_ship& tug, HWSHT_ship& wreck) {
    constexpr float STEP = 20, GROUND = 250;
    const MTT_vector down = hwmv_det_direction(tug.object->position, fr_planet->object->position);
    for (RNT_poly_object* o : {tug.object, wreck.object})
        o->position = mt_add_vector(o->position, down, STEP);
    if (tug.altitude < GROUND) hwshwr_crash(tug, down);
    if (wreck.altitude >= GROUND) return;
    hwshsv_release_salvage(tug);
    hwshwr_crash(wreck, down);
}

static void hwshsv_pull_salvage(HWSHT_ship& tug, HWSHT_ship& wreck) {
    constexpr double STEP = 4;   // world units by which the wreck comes closer in a tick
    constexpr double CLOSE = 5;  // within this distance, the wreck has reached the point below the tug
    const RNT_poly_object& t = *tug.object;
    RNT_poly_object& w = *wreck.object;
    w.position = mt_add_vector(w.position, t.heading, tug.speed);  // the wreck moves as far as the tug has
    const MTT_vector point = hwshsv_det_towing_point(tug);
    const double distance = mt_det_distance(w.position, point);
    w.position =
        distance > CLOSE ? mt_add_vector(w.position, hwmv_det_direction(w.position, point), STEP) : point;

    const int32_t rate = hwsh_det_turn_rate(wreck);  // both the least and the greatest step of each turn
    w.x_angle = mt_turn_angle(w.x_angle, t.x_angle, rate, rate);
    w.y_angle = mt_turn_angle(w.y_angle, t.y_angle, rate, rate);
    w.z_angle = mt_turn_angle(w.z_angle, t.z_angle, rate, rate);
    if (distance < CLOSE && w.x_angle == t.x_angle && w.y_angle == t.y_angle && w.z_angle == t.z_angle)
        tug.tractor.state = HWSHSV_HOLDING;
}

static void hwshsv_hold_salvage(const HWSHT_ship& tug, RNT_poly_object& wreck) {
    wreck.position = hwshsv_det_towing_point(tug);
    wreck.x_angle = tug.object->x_angle;
    wreck.y_angle = tug.object->y_angle;
    wreck.z_angle = tug.object->z_angle;
}

static void carry(HWSHT_ship& tug) {
    HWSHT_ship* wreck = find_wreck(tug);
    if (!wreck) return hwshsv_release_salvage(tug);
    // `ticks` brightens the beam and moves rings of light along it. At the full strength and at twice the
    // full strength the beam looks the same, so nobody sees that `ticks` starts again.
    if (++tug.tractor.ticks > 2 * HWSHSV_FULL_STRENGTH) tug.tractor.ticks = HWSHSV_FULL_STRENGTH;
    if (hwshmv_is_over_ground(tug)) hwshsv_sink_to_planet(tug, *wreck);
    if (!hwshsv_is_towing(tug)) return;  // low above the ground the tug may have lost the wreck
    if (tug.tractor.state == HWSHSV_PULLING)
        hwshsv_pull_salvage(tug, *wreck);
    else
        hwshsv_hold_salvage(tug, *wreck->object);
    hwmv_calc_axes(*wreck->object);
}

static void hwshsv_fade_tractor_beam(HWSHT_tractor& beam) {
    beam.ticks = std::clamp(beam.ticks, 1, HWSHSV_FULL_STRENGTH) - 1;
    if (beam.ticks < 3) beam.state = HWSHSV_OFF;  // nearly invisible
}

void hwshsv_move_tractor_beams() {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        if (hwshsv_is_towing(ship))
            carry(ship);
        else if (ship.tractor.state == HWSHSV_FADING)
            hwshsv_fade_tractor_beam(ship.tractor);
    }
}

// ---- the model of the beam

uint16_t hwshsv_tractor_beam = INT_NO_MODEL;

// The ring lies around the y axis. Its cross-section is a flat diamond, dark at the outer and the inner edge
// and bright between them.
void hwshsv_create_tractor_beam() {
    constexpr int SEGMENTS = 18;
    // The four corners of the ring's cross-section: at its outer edge, at its inner edge, and two between
    // them.
    constexpr MTT_vector SECTION[] = {{0, 0, 1}, {0, 0, 0.75f}, {0, -0.05f, 0.85f}, {0, 0.05f, 0.85f}};
    // Triangles, three numbers each, between a cross-section (vertices 0 to 3) and the next (4 to 7).
    constexpr int CORNERS[] = {0, 4, 2, 2, 4, 6, 2, 6, 1, 1, 6, 5, 0, 3, 4, 3, 7, 4, 3, 1, 7, 1, 5, 7};
    // The ring takes its colours from two pixels of the texture for shots, a dark and a bright one. Both are
    // in the same column. The texture is 512 pixels wide and high.
    constexpr float COLUMN = 120.0f / 512, DARK = 0, BRIGHT = 40.0f / 512;
    const uint16_t row = sp_find_free_poly_def_table();
    INT_d3d_poly_def* model;
    uint8_t size_class;
    hwshsv_tractor_beam = INT_NO_MODEL;
    if (row == INT_NO_MODEL || sp_find_free_poly_def(SEGMENTS * std::size(CORNERS), model, size_class))
        return;
    in_poly_table[row] = {size_class, model};

    model->vertex_count = model->index_count = model->face_count = model->sphere_count = 0;
    for (int i = 0; i <= SEGMENTS; ++i) {
        if (i < SEGMENTS)
            for (const int corner : CORNERS) model->indices[model->index_count++] = uint16_t(4 * i + corner);
        for (MTT_vector p : SECTION) {
            const float texture_row = p.y == 0 ? DARK : BRIGHT;  // y is 0 at the outer and inner edge
            mt_rotate_point(p, 0, i * MT_TURN / SEGMENTS, 0);
            // position, normal, position in the texture
            model->vertices[model->vertex_count++] = {p.x, p.y, p.z, 1, 0, 0, COLUMN, texture_row};
        }
    }
    model->radius = 1'000;  // has no effect: the size of a ring is set when it is drawn
    model->texture = BM_SHOTS_SLOT;
    ut_copy_text(model->name, sizeof model->name, "TRACTOR BEAM");
    sp_fill_static_buffers(*model);
    hwshsv_tractor_beam = row;
}
