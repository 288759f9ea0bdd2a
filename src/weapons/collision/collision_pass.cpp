#include "weapons/collision/collision_pass.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <span>

#include "base/utility.h"
#include "device/input/input_fx.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "structures/cities/city_collision.h"
#include "weapons/collision/collision.h"
#include "weapons/collision/collision_rocks.h"
#include "weapons/collision/packed.h"
#include "weapons/debris.h"

// A "ratio" is the distance of two objects divided by the sum of their radii. NO_RATIO means "far away".
static constexpr float NO_RATIO = 10'000;

static float det_ratio(double distance, double radii) {
    return radii != 0 ? float(distance / radii) : NO_RATIO;  // two destroyed ships have radii of 0
}

void cobd_create_collision_ifx(const HWSHT_ship& ship, float impulse, const MTT_vector& direction) {
    if (&ship != &hwsh_player() || ship.radius == 0) return;
    MTT_vector force = mt_scale_vector(direction, impulse);
    mt_unrotate_point(force, ship.object->x_angle, ship.object->y_angle, ship.object->z_angle);
    constexpr float SECONDS = 1;
    // A negative impulse reverses both the direction and the strength, so the hit still comes from
    // `direction`.
    ix_create_const_force_ifx(IX_COLLISION, force, std::min(impulse / ship.radius, 1.0f), SECONDS);
}

// ---- ship against ship

// Ships whose position is no longer a number, after a faulty calculation, are deleted.
static void forget_near_ships() {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        ship.near_ship = -1;
        ship.near_ship_distance = ship.radius * NO_RATIO;
        ship.near_ship_ratio = NO_RATIO;
        // If the position isn't a number, the distance from the player isn't a number, either.
        if (!ship.object || hwsh_is_player(ship) || !std::isnan(ship.player_distance)) continue;
        const MTT_vector& at = ship.object->position;
        UT_ERROR("Invalid Ship position %d %f %f %f", int(ship.index), at.x, at.y, at.z);
        hw_delete_ship(ship);
    }
}

// Collisions never push the ships on the title screen, because each has its place in the picture.
static bool is_on_title_screen(const HWSHT_ship& ship) {
    return ship.purpose == HWSH_INTRODUCTION;
}

static bool is_towed_by(const HWSHT_ship& wreck, const HWSHT_ship& tug) {
    return wreck.mode == HWSH_TOWED && wreck.order_a_id == int32_t(tug.index);
}

static void push(HWSHT_ship& ship, const MTT_vector& direction, double distance, double impulse) {
    if (ship.mode == HWSH_DOCKED || ship.mode == HWSH_LANDED || ship.mode == HWSH_LANDED_AT_CITY) return;
    ship.object->position = mt_add_vector(ship.object->position, direction, distance);
    cobd_create_collision_ifx(ship, float(impulse), direction);
}

static void collide_ships(HWSHT_ship& a, HWSHT_ship& b) {
    COT_contact contact;
    if (is_towed_by(a, b) || is_towed_by(b, a) || is_on_title_screen(a) || is_on_title_screen(b)) return;
    if (!co_det_object_collision(co_det_ship_object(a), co_det_ship_object(b), contact)) return;
    const double a_speed = fabs(a.speed), b_speed = fabs(b.speed);
    hwshsv_dislodge_salvage(a);  // a towed wreck breaks loose from its tug
    hwshsv_dislodge_salvage(b);
    const double both = a_speed * a.radius + b_speed * b.radius;
    if (both == 0) return;
    // Each ship moves by 1.5 times the average speed of the two, so that they surely separate. In this
    // average the larger and faster ship has the greater weight.
    constexpr double REBOUND = 1.5;
    const double a_weight = REBOUND * a_speed * a.radius / both,
                 b_weight = REBOUND * b_speed * b.radius / both;
    const double distance = a_speed * a_weight + b_speed * b_weight;
    // The last argument is how strongly the player's joystick feels the push. It depends on the other ship.
    push(a, contact.normal, -distance, -(b_weight * b_speed));
    push(b, contact.normal, distance, a_weight * a_speed);
}

// In this function and the next, i, j and `other` are indices in the arrays of `ships`, not slots.
static void note_if_nearest(COT_packed& ships, int i, int other, float distance, double radii) {
    HWSHT_ship& ship = hwsh_ships[ships.slot[i]];
    // -1: no other ship is stored yet, so this one is the nearest at whatever distance.
    if (!(distance < ships.reach[i]) && ship.near_ship != -1) return;
    ship.near_ship = ships.slot[other];
    ship.near_ship_distance = ships.reach[i] = distance;
    ship.near_ship_ratio = det_ratio(distance, radii);
}

static void compare_ships(COT_packed& ships, int i, int j) {
    const float distance = float(mt_det_distance(co_packed_position(ships, i), co_packed_position(ships, j)));
    const double radii = double(ships.radius[i]) + ships.radius[j];
    note_if_nearest(ships, i, j, distance, radii);
    note_if_nearest(ships, j, i, distance, radii);
    if (!(distance < radii)) return;
    HWSHT_ship &a = hwsh_ships[ships.slot[i]], &b = hwsh_ships[ships.slot[j]];
    collide_ships(a, b);
    co_move_packed(ships, i, a.object->position);  // the collision may have moved both ships
    co_move_packed(ships, j, b.object->position);
}

static void co_det_ship_ship_collision() {
    UT_TRACE("Start Determining Collisions");
    UT_PERF("co_det_ship_ship_collision");
    forget_near_ships();
    // `reach` is the distance from each ship to the nearest other ship that was found until now.
    static COT_packed ships;
    co_pack_ships(ships);
    std::fill_n(ships.reach, ships.count, INFINITY);
    for (int i = 0; i < ships.count; ++i) {
        // Skips ships that neither touch ship i, nor can be its nearest ship, nor can have it as their
        // nearest.
        const auto find_next = [i](int last) {
            return co_find_packed(ships, last + 1, co_packed_position(ships, i), ships.radius[i],
                                  ships.reach[i]);
        };
        for (int j = find_next(i); j < ships.count; j = find_next(j)) compare_ships(ships, i, j);
    }
}

// ---- ship against debris

static MTT_vector turn_at_random(MTT_vector direction) {
    int32_t angles[3];
    for (int32_t& angle : angles) angle = mt_random() % 20'000;  // up to 20 degrees
    mt_rotate_point(direction, angles[0], angles[1], angles[2]);
    return direction;
}

static COT_collision_object det_debris_object(const HWEXT_debris& debris) {
    return {debris.object.position, debris.radius};
}

// Looking for debris takes time, so a large ship whose nearest debris is far away does it more rarely.
static bool is_scan_due(const HWSHT_ship& ship) {
    const HWSHT_debris_contact& nearest = ship.near_debris[0];
    const bool is_urgent = nearest.debris == -1 || nearest.distance < 2'000 || ship.radius < 50 || ship.user;
    return ship.debris_scan_ticks >= (is_urgent ? 2 : 8);
}

// near_debris holds the four nearest pieces, the nearest first.
static void note_debris(HWSHT_ship& ship, const HWSHT_debris_contact& contact) {
    HWSHT_debris_contact* const end = std::end(ship.near_debris);
    HWSHT_debris_contact* const place = std::find_if(
        ship.near_debris, end,
        [&](const HWSHT_debris_contact& c) { return c.debris == -1 || c.distance > contact.distance; });
    if (place == end) return;
    std::copy_backward(place, end - 1, end);
    *place = contact;
}

static void throw_if_touched(const HWSHT_ship& ship, const COT_collision_object& ship_object,
                             HWEXT_debris& debris) {
    COT_contact contact;
    if (!co_det_object_collision(ship_object, det_debris_object(debris), contact)) return;
    // The piece gets faster than the ship, so that the two separate.
    debris.thrown.speed = std::max(fabsf(ship.speed), fabsf(debris.thrown.speed)) + 0.5f;
    debris.thrown.direction = turn_at_random(contact.normal);
}

// `loose` lists the pieces that no debris collector is pulling in.
static void scan_debris(HWSHT_ship& ship, const COT_packed& loose) {
    constexpr float THROWING_RANGE = 4'000;  // from the player; farther away, ships fly through debris
    const COT_collision_object object = co_det_ship_object(ship);
    const HWSHT_debris_contact& fourth = std::end(ship.near_debris)[-1];  // the farthest piece in the record
    for (int i = 0;; ++i) {
        // Skip pieces that neither touch the ship nor belong to the four nearest.
        i = co_find_packed(loose, i, object.position, object.radius,
                           fourth.debris == -1 ? INFINITY : fourth.distance);
        if (i == loose.count) return;
        const float distance = float(mt_det_distance(object.position, co_packed_position(loose, i)));
        const double radii = double(object.radius) + loose.radius[i];
        note_debris(ship, {loose.slot[i], distance, det_ratio(distance, radii)});
        if (distance < radii && ship.player_distance <= THROWING_RANGE)
            throw_if_touched(ship, object, hwex_debris[loose.slot[i]]);
    }
}

static void co_det_ship_debris_collision() {
    UT_TRACE("Start Determining Collisions");
    UT_PERF("co_det_ship_debris_collision");
    static COT_packed loose;
    co_pack_debris(loose);
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        ++ship.debris_scan_ticks;
        if (!ship.object || is_on_title_screen(ship) || !(ship.far || is_scan_due(ship))) continue;
        for (HWSHT_debris_contact& contact : ship.near_debris) contact.debris = -1;
        if (ship.far) continue;  // distant ships only forget their debris
        ship.debris_scan_ticks = 0;
        scan_debris(ship, loose);
    }
}

// ---- stations

static void collide_with_station(HWSHT_ship& ship, const HWSTT_station& station) {
    COT_collision_object structure = co_det_station_object(station), probe = co_det_ship_object(ship);
    // co_det_station_object leaves the angles at 0, but alien stations are turned.
    structure.x_angle = station.x_angle;
    structure.y_angle = station.y_angle;
    structure.z_angle = station.z_angle;
    MTT_vector correction = {};
    float depth;
    if (!co_det_structure_collision(structure, probe, correction, depth)) return;
    ship.object->position = probe.position;
    hwshsv_dislodge_salvage(ship);
    cobd_create_collision_ifx(ship, depth, mt_scale_vector(correction, -1));  // towards the station
}

namespace {
// What note_stations compares with each ship. The records of the stations are large, so going through them
// again and again would be slow.
struct Station_sphere {
    int slot;
    MTT_vector position;
    float radius;
};
}  // namespace

// The station would push out ships that dock or leave.
static bool may_hit_stations(const HWSHT_ship& ship) {
    return !ship.far && !is_on_title_screen(ship) &&
           !hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_DEPARTING_FAST);
}

// Stores the nearest station in the record of every ship. With `collide`, also pushes ships out of stations.
static void note_stations(bool collide) {
    Station_sphere stations[HWST_MAX_STATIONS];
    size_t count = 0;
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (hwst_stations[i].part_count)
            stations[count++] = {i, hwst_stations[i].position, hwst_stations[i].radius};

    for (HWSHT_ship& ship : hwsh_all_slots()) {
        ship.near_station = -1;
        ship.near_station_distance = 1e10f;
        ship.near_station_ratio = 100;  // far away
        if (!ship.object) continue;
        const bool may_collide = collide && may_hit_stations(ship);
        for (const Station_sphere& station : std::span(stations, count)) {
            const float distance = float(mt_det_distance(ship.object->position, station.position));
            const double radii = double(ship.radius) + station.radius;
            if (ship.near_station == -1 || distance < ship.near_station_distance) {
                ship.near_station = station.slot;
                ship.near_station_distance = distance;
                ship.near_station_ratio = det_ratio(distance, radii);
            }
            // The exact test is slow, so it is only done for a ship close to the station.
            if (may_collide && 2 * radii > distance) collide_with_station(ship, hwst_stations[station.slot]);
        }
    }
}

void co_det_near_stations() {
    note_stations(false);
}

static void co_det_ship_station_collision() {
    UT_TRACE("Start Determining Collisions");
    UT_PERF("co_det_ship_station_collision");
    note_stations(true);
}

// co_vert_list2 must hold the collision spheres of the station.
static void bounce_off_station(HWEXT_debris& debris) {
    co_create_bsphere_vert_list(det_debris_object(debris), co_vert_list1);
    COT_contact contact;
    // `normal` points from the piece to the station, so the piece flies off in about the opposite direction.
    if (co_det_list_collision(co_vert_list1, co_vert_list2, contact))
        debris.thrown.direction = mt_scale_vector(turn_at_random(contact.normal), -1);
}

// Only the station nearest to the player stops debris: it drifts through all others.
static void co_det_debris_station_collision() {
    UT_TRACE("Start Determining Collisions");
    UT_PERF("co_det_debris_station_collision");
    constexpr float OUT_OF_SIGHT = 5'000;  // distance from the player
    const int32_t nearest = hwsh_player().near_station;
    const COT_collision_object station =
        nearest >= 0 ? co_det_station_object(hwst_stations[nearest]) : COT_collision_object{};
    bool station_is_listed = false;  // whether co_vert_list2 holds the spheres of the station
    for (HWEXT_debris& debris : std::span(hwex_debris, HWEX_MAX_DEBRIS)) {
        // phases[0] counts the ticks since this piece was last tested. Type 0: the record is free.
        if (++debris.phases[0] < 4 || !debris.type) continue;
        debris.phases[0] = 0;
        if (!station.part_count ||
            !co_det_boxes_overlap(debris.object.position, debris.radius, station.position, station.radius))
            continue;
        const bool cannot_bounce = debris.thrown.speed == 0;  // bouncing only turns this movement
        // Delete a piece that would drift through the station. If the player could see this or has targeted
        // the piece, let it drift through.
        if (cannot_bounce && debris.player_distance >= OUT_OF_SIGHT && !hwex_is_target(debris)) {
            hwex_delete_debris(int(debris.slot));
            continue;
        }
        if (!station_is_listed) co_create_bsphere_vert_list(station, co_vert_list2);
        station_is_listed = true;
        bounce_off_station(debris);
    }
}

// The order of the steps matters, because each step moves objects that the next one tests.
void co_det_collision() {
    UT_TRACE("Start Determining Collisions");
    UT_PERF("co_det_collision");
    co_det_ship_ship_collision();
    {  // measures the time of the next two steps together
        UT_PERF("co_det_ship_asteroid_collision");
        co_det_ship_asteroid_collision();       // with fragments of asteroids
        co_det_ship_ring_asteroid_collision();  // with whole asteroids
    }
    co_det_ship_debris_collision();
    co_det_ship_station_collision();
    cobd_det_ship_city_collision();
    co_det_debris_station_collision();
    co_det_asteroid_asteroid_collision();
    co_det_asteroid_station_collision();
    UT_TRACE("End Determining Collisions");
}
