#include "weapons/collision/collision_rocks.h"

#include <algorithm>
#include <cmath>

#include "base/utility.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "surface/ring/fragments.h"
#include "weapons/collision/collision.h"
#include "weapons/collision/collision_pass.h"

// Objects that collide are moved apart. The distance is their speed times this factor, so that they surely
// separate.
static constexpr double REBOUND = 1.5;

static COT_collision_object det_fragment_object(const FRRGT_fragment_group& fragment) {
    return {fragment.object->position, fragment.radius};
}

static void move(RNT_poly_object& object, const MTT_vector& direction, double distance) {
    object.position = mt_add_vector(object.position, direction, distance);
}

// A wreck in tow that hits a rock breaks loose from its tug.
static bool hit_rock(HWSHT_ship& ship, const COT_collision_object& rock, COT_contact& contact) {
    if (!co_det_boxes_overlap(ship.object->position, ship.radius, rock.position, rock.radius) ||
        !co_det_object_collision(co_det_ship_object(ship), rock, contact))
        return false;
    hwshsv_dislodge_salvage(ship);
    return true;
}

static void collide_with_fragment(HWSHT_ship& ship, FRRGT_fragment_group& fragment) {
    COT_contact contact;
    if (!hit_rock(ship, det_fragment_object(fragment), contact)) return;
    // How much each object counts in the average speed below: like a momentum, but with the radius in place
    // of the mass.
    const double ship_impact = fabs(ship.speed) * ship.radius,
                 rock_impact = fabs(fragment.speed) * fragment.radius;
    const double both = ship_impact + rock_impact;
    if (both == 0) return;
    const double ship_weight = REBOUND * ship_impact / both, rock_weight = REBOUND * rock_impact / both;
    // The ship and the fragment move by their average speed, times REBOUND, which is part of the weights.
    // `normal` points from the ship to the fragment.
    const double distance = fragment.speed * rock_weight + ship.speed * ship_weight;
    move(*ship.object, contact.normal, -distance);
    move(*fragment.object, contact.normal, distance);
    const double impulse = rock_weight * ship.speed;
    cobd_create_collision_ifx(ship, float(impulse), contact.normal);
}

void co_det_ship_asteroid_collision() {
    UT_TRACE("Start Determining Collisions");
    if (std::ranges::none_of(frrg_fragments, [](const auto& fragment) { return fragment.object; })) return;
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object || ship.far) continue;
        for (FRRGT_fragment_group& fragment : frrg_fragments)
            if (fragment.object) collide_with_fragment(ship, fragment);
    }
}

// A quick test. It compares the ship with the first asteroid only, because all others are near the first.
static bool may_touch_near_asteroids(const HWSHT_ship& ship) {
    // All asteroids of the list lie within FRRG_NEAR_RANGE of one point, so two asteroids can be twice this
    // range apart. The remaining 0.1 is for their radii.
    constexpr float SPREAD = 2.1f * FRRG_NEAR_RANGE;
    const MTT_vector& first = frrg_near_asteroids[0].asteroid->position;
    return co_det_boxes_overlap(ship.object->position, ship.radius, first, SPREAD);
}

void co_det_ship_ring_asteroid_collision() {
    UT_TRACE("Start Determining Collisions");
    if (frrg_near_asteroids.empty()) return;
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object || ship.far || !may_touch_near_asteroids(ship)) continue;
        for (const FRRGT_near_asteroid& near : frrg_near_asteroids) {
            const FRRGT_asteroid& asteroid = *near.asteroid;
            COT_contact contact;
            if (asteroid.destroyed || !hit_rock(ship, {asteroid.position, asteroid.size}, contact)) continue;
            move(*ship.object, contact.normal, -REBOUND * ship.speed);
            cobd_create_collision_ifx(ship, float(REBOUND * ship.speed), contact.normal);
        }
    }
}

// Each pair is tested in both orders, so fragments that still touch after the first push get a second one.
void co_det_asteroid_asteroid_collision() {
    UT_TRACE("Start Determining Collisions");
    for (FRRGT_fragment_group& a : frrg_fragments)
        for (FRRGT_fragment_group& b : frrg_fragments) {
            COT_contact contact;
            if (!a.object || !b.object || &a == &b ||
                !co_det_object_collision(det_fragment_object(a), det_fragment_object(b), contact))
                continue;
            // REBOUND times the average speed, in which the larger fragment counts more.
            const double distance =
                REBOUND * (double(a.speed) * a.radius + double(b.speed) * b.radius) / (a.radius + b.radius);
            move(*a.object, contact.normal, -distance);
            move(*b.object, contact.normal, distance);
        }
}

void co_det_asteroid_station_collision() {
    UT_TRACE("Start Determining Collisions");
    for (FRRGT_fragment_group& fragment : frrg_fragments)
        for (int i = 0; i < HWST_MAX_STATIONS && frrg_is_drifting(fragment); ++i) {
            const HWSTT_station& station = hwst_stations[i];
            COT_contact contact;
            if (station.part_count && co_det_object_collision(det_fragment_object(fragment),
                                                              co_det_station_object(station), contact))
                fragment.mode = FRRG_EXPLODING;
        }
}
