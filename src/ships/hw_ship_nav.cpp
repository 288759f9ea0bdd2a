#include "ships/hw_ship_nav.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "galaxy/star_system.h"
#include "mesh/poly_def.h"
#include "player/navigation.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"

// An obstacle is in the way if the straight route passes its centre at less than 1.2 times its radius.
static constexpr double CORRIDOR = 1.2;

static const MTT_vector& centre_of(const PLT_planet& body) {
    return body.object->position;
}

static const PLT_planet& local_planet() {
    return pl_planets[nv_local_planet];
}

// Mountains don't count in this height, unlike in ship.altitude.
static double height_above_planet(const HWSHT_ship& ship) {
    return mt_det_distance(centre_of(local_planet()), ship.object->position) - local_planet().radius;
}

static void end_mode(HWSHT_ship& ship) {
    ship.nav_stage = HWSHNV_NEW;
    ship.mode = hwsh_is_player(ship) ? HWSH_BY_HAND : HWSH_ENDED;
}

// A ship can't reach a point inside the circle of its tightest turn: it would fly around the point. `radius`
// is the size of the object at the point.
static bool is_within_turn(const HWSHT_ship& ship, const MTT_vector& point, double speed, double radius = 0) {
    const double circle_diameter = speed * MT_TURN / (MT_PI * hwsh_det_turn_rate(ship));
    const MTT_vector way = point - ship.object->position;
    MTT_vector aside;  // its length is the distance between the point and the line along which the ship flies
    mt_cross_product(way, ship.object->heading, aside);
    // The circle touches the ship's course. For a point on the circle, the square of its distance is exactly
    // `circle_diameter` times the length of `aside`.
    return mt_dot_product(way, way) < (circle_diameter + radius) * mt_vector_length(aside);
}

static bool circles_around(const HWSHT_ship& ship, const MTT_vector& point) {
    // The ship has passed the point, and won't reach it on its next turn.
    return mt_dot_product(point - ship.object->position, ship.object->heading) < 0 &&
           is_within_turn(ship, point, ship.speed);
}

// ---- special rules for the player's ship. The autopilot turns the ship to its destination before the player
// takes over. Near a station the ship turns at a low speed, because it might hit the station otherwise.

// The way to the destination ends this far from its centre: nearer obstacles don't matter. But near its
// destination the player's ship avoids these, too, because there may be a station right in front of the
// destination.
static float det_stop_distance(const HWSHT_ship& ship) {
    const bool is_near = hwsh_is_player(ship) &&
                         mt_det_distance(ship.object->position, ship.dest_point) < 2.5 * ship.arrival_radius;
    return is_near ? 0 : 2 * ship.arrival_radius;
}

// The ship can't turn its nose to a destination inside its tightest turn. Nor can it turn to a squadron ship
// in formation, because that ship moves along with the player's.
static bool can_turn_to_destination(const HWSHT_ship& ship) {
    constexpr double IN_FORMATION = 1'500;  // distance between the hulls of two ships in formation
    if (circles_around(ship, ship.dest_point)) return false;
    if (ship.dest_kind != HWSH_TO_SHIP) return true;
    const double radii = double(ship.radius) + ship.arrival_radius;
    if (hwsh_ships[ship.dest_id].leader == int32_t(ship.index))
        return mt_det_distance(ship.object->position, ship.dest_point) > IN_FORMATION + radii;
    // Near its destination the ship turns at its normal top speed.
    return !is_within_turn(ship, ship.dest_point, hwsh_det_top_speed(ship), radii);
}

// The nose must point to the destination within 3 degrees. If the destination is a ship, 20 degrees are
// enough: it moves, and the nose would have to follow it for a long time.
static bool heads_for(const HWSHT_ship& ship, const MTT_vector& point, bool is_ship) {
    constexpr double COSINE_OF_20 = 0.94, COSINE_OF_3 = 0.9986;
    const RNT_poly_object& o = *ship.object;
    return mt_dot_product(o.heading, hwmv_det_direction(o.position, point)) >
           (is_ship ? COSINE_OF_20 : COSINE_OF_3);
}

// `most_radii_aside` is how far to the side the station may be, in radii of the station.
static bool is_station_ahead(const HWSHT_ship& ship, float range, double most_radii_aside) {
    if (ship.near_station == -1 || ship.near_station_distance > range) return false;
    const HWSTT_station& station = hwst_stations[ship.near_station];
    const MTT_vector& heading = ship.object->heading;
    const MTT_vector way = station.position - ship.object->position;
    MTT_vector aside;
    mt_cross_product(way, heading, aside);
    return mt_dot_product(way, heading) > 0 && mt_vector_length(aside) < most_radii_aside * station.radius;
}

// The autopilot ends early if the ship can't turn to its destination. But it steers on if a station is close
// ahead, because the player might be unable to turn away in time.
static bool gives_up_turn(const HWSHT_ship& ship) {
    constexpr float CLOSE = 10'000;
    return !can_turn_to_destination(ship) && !is_station_ahead(ship, CLOSE, CORRIDOR);
}

namespace {
struct Final_turn {
    bool needed;  // the ship doesn't face its destination yet, so the autopilot goes on
    bool slow;    // while the ship turns, it flies no faster than its normal top speed
};
}  // namespace

static Final_turn det_final_turn(const HWSHT_ship& ship, bool to_waypoint, bool near_destination) {
    constexpr Final_turn NONE = {};
    constexpr float SLOW_TURN = 200'000;  // distance that a ship with a low turn rate covers while it turns
    constexpr double ANYWHERE_AHEAD = INFINITY;
    if (!hwsh_is_player(ship)) return NONE;  // other ships needn't face their destination
    if (near_destination && gives_up_turn(ship)) return NONE;
    const bool to_ship = !to_waypoint && ship.dest_kind == HWSH_TO_SHIP;
    // Whether the ship faces the point to which it flies now: a waypoint or its destination.
    const bool faces_point = heads_for(ship, to_waypoint ? ship.waypoint : ship.dest_point, to_ship);
    // A ship that faces the waypoint of a detour must still turn to its destination.
    const bool needed = !faces_point || ship.nav_stage == HWSHNV_DETOUR;
    // Near its destination the ship flies slowly until it needs no turn any more. Elsewhere it only turns
    // slowly if it might hit a station ahead.
    const bool slow =
        (needed && near_destination) || (!faces_point && is_station_ahead(ship, SLOW_TURN, ANYWHERE_AHEAD));
    // `slow` cuts the speed immediately. A ship that must stop or is very fast brakes step by step instead.
    const bool may_be_slow = !ship.nav_stop && ship.speed <= 2 * hwsh_det_top_speed(ship);
    return {needed, slow && may_be_slow};
}

// ---- the route

// A normal climb ends at this distance from the local planet's centre, in planet radii.
static constexpr double CLIMBED = 1.4;

void hwshnv_set_climb_point(HWSHT_ship& ship, double radii) {
    constexpr double MARGIN = 1.1;  // so that the ship surely gets as far as `radii`
    const MTT_vector& centre = centre_of(local_planet());
    ship.nav_stage = HWSHNV_CLIMB;
    ship.waypoint = mt_add_vector(centre, hwmv_det_direction(centre, ship.object->position),
                                  radii * MARGIN * local_planet().radius);
}

namespace {
struct Obstacle {  // a body or station between the ship and its destination
    MTT_vector centre;
    double radius, distance;
    bool station;
    // The ship flies around the obstacle from waypoint to waypoint. This is the least cosine of the angle
    // between the ship and its next waypoint, as seen from the obstacle's centre.
    double least_cosine;
};
}  // namespace
static constexpr double UP_TO_90_DEGREES = 0, UP_TO_45_DEGREES = 0.7;  // values of least_cosine

// The result is the nearest point only roughly: `length` lacks the stop distance, so `route` becomes longer
// than a unit vector.
static MTT_vector det_nearest_route_point(const HWSHT_ship& ship, const MTT_vector& centre) {
    const MTT_vector& from = ship.object->position;
    MTT_vector route = ship.dest_point - from;
    const double length = mt_vector_length(route) - det_stop_distance(ship);
    if (length > 0) mt_divide_vector(route, length);  // 0 or less only if the ship is inside the obstacle
    double cosine = mt_dot_product(hwmv_det_direction(from, centre), route);
    if (cosine == 0) cosine = 0.0001;  // keeps the result from being exactly the ship's position
    // The route ends at the destination.
    return mt_add_vector(from, route, std::min(cosine * mt_det_distance(from, centre), length));
}

// Returns the direction from the obstacle's centre to a waypoint beside it.
static MTT_vector det_detour_side(const HWSHT_ship& ship, const MTT_vector& centre, double radius,
                                  double least_cosine) {
    const MTT_vector to_centre = hwmv_det_direction(ship.object->position, centre);
    // If the route leads right through the obstacle's centre, the ship passes the obstacle on `any_side`,
    // which is the same side in each tick. It is perpendicular to `to_centre` and to an axis that isn't
    // nearly parallel to `to_centre`.
    MTT_vector any_side;
    mt_cross_product(to_centre, fabsf(to_centre.y) < 0.9f ? MTT_vector{0, 1, 0} : MTT_vector{1, 0, 0},
                     any_side);
    // Returns the direction of v, or of `any_side` if v is too short to have a clear direction.
    const auto det_side = [&any_side](const MTT_vector& v, double least_length) {
        return hwmv_det_direction({}, mt_vector_length(v) > least_length ? v : any_side);
    };
    // Begin with the side on which the straight route passes the obstacle. While this side is too far around
    // the obstacle, halve the angle between the side and the ship.
    MTT_vector side = det_side(det_nearest_route_point(ship, centre) - centre, 0.01 * radius);
    for (int i = 0; i < 10 && -mt_dot_product(side, to_centre) < least_cosine; ++i)
        side = det_side(mt_scale_vector(side - to_centre, 0.5), 0.01);
    return side;
}

// Sends the ship to a waypoint beside the obstacle, `radii_away` times the obstacle's radius away from its
// centre.
static void set_detour_point(HWSHT_ship& ship, const MTT_vector& centre, double radius, double radii_away,
                             double least_cosine) {
    const MTT_vector side = det_detour_side(ship, centre, radius, least_cosine);
    ship.nav_stage = HWSHNV_DETOUR;
    ship.waypoint = mt_add_vector(centre, side, radius * radii_away);
}

// A ship without wings must stay above HWSH_ATMOSPHERE. Routes pass a body at 1.2 times its radius
// (CORRIDOR), which is too low at a small body. So the ship plans its route with a larger radius, unless the
// destination itself lies so low.
static double det_radius_without_wings(const PLT_planet& body, const MTT_vector& destination) {
    constexpr double STRAYS = 4'000;  // ships can fly this much lower than planned
    const double lowest = body.radius + HWSH_ATMOSPHERE + STRAYS;
    if (mt_det_distance(centre_of(body), destination) < lowest) return body.radius;
    return std::max<double>(body.radius, lowest / CORRIDOR);
}

// Finds the nearest body or station that is in the way of the straight route.
static bool find_obstacle(const HWSHT_ship& ship, int destination_body, Obstacle& found) {
    const MTT_vector& from = ship.object->position;
    int32_t x_angle, y_angle, z_angle;
    mt_det_vector_angles(ship.dest_point - from, nullptr, x_angle, y_angle, z_angle);
    found.distance = 1e11;  // farther away than any obstacle
    bool any = false;
    const bool falls = hwshmv_falls_when_low(ship);
    const auto look_at = [&](const MTT_vector& centre, double radius, bool station, double least_cosine) {
        constexpr double STATION_RANGE = 100'000;
        MTT_vector v = centre - from;
        const double distance = mt_vector_length(v);
        const double half_width = CORRIDOR * radius;
        if (distance >= found.distance || (station && distance >= STATION_RANGE)) return;
        mt_unrotate_point(v, x_angle, y_angle, z_angle);  // now v.z is the distance along the route
        if (v.z <= 0 || fabs(v.x) >= half_width || fabs(v.y) >= half_width) return;
        found = {centre, radius, distance, station, least_cosine};
        any = true;
    };
    for (int i = 0; i < pl_planet_count; ++i) {
        const PLT_planet& body = pl_planets[i];
        // A planet is no obstacle for a ship that flies to the planet itself. But it can be one on the way to
        // a city on its far side.
        if (!body.object || (ship.dest_kind == HWSH_TO_PLANET && i == destination_body)) continue;
        const double radius = falls ? det_radius_without_wings(body, ship.dest_point) : body.radius;
        // Halfway between two waypoints a ship comes closest to the body. So a ship that must keep out of the
        // atmosphere gets waypoints that are closer together.
        look_at(centre_of(body), radius, false, radius > body.radius ? UP_TO_45_DEGREES : UP_TO_90_DEGREES);
    }
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (hwst_stations[i].in_use && !(ship.dest_kind == HWSH_TO_STATION && i == ship.dest_id))
            look_at(hwst_stations[i].position, hwst_stations[i].radius, true, UP_TO_90_DEGREES);
    return any;
}

// A ship ignores these obstacles:
// - obstacles behind the destination
// - bodies, when the destination is near
// - stations, when the destination is near and on the ground
// - stations close to the ship, when the destination is near and is another ship
static bool must_avoid(const HWSHT_ship& ship, const Obstacle& obstacle, double distance_left,
                       bool to_ground) {
    constexpr double ALMOST_THERE = 20'000, ALMOST_DOWN = 10'000;
    if (to_ground && distance_left < ALMOST_DOWN) return false;
    const bool already_beside_it = ship.dest_kind == HWSH_TO_SHIP && obstacle.distance < ALMOST_THERE;
    if (distance_left < ALMOST_THERE && (!obstacle.station || already_beside_it)) return false;
    return obstacle.distance - obstacle.radius < distance_left;
}

// A ship needs a new waypoint when it has nearly reached the old one, or would fly in circles around it.
static bool keeps_waypoint(const HWSHT_ship& ship) {
    const double distance_left = mt_det_distance(ship.object->position, ship.waypoint);
    return distance_left > 500 && ship.speed > 0 && distance_left / ship.speed > 3 &&
           !circles_around(ship, ship.waypoint);
}

// The cosine is 1 if the ship is straight above its destination.
static double cosine_over_planet(const HWSHT_ship& ship) {
    const MTT_vector& centre = centre_of(local_planet());
    return mt_dot_product(hwmv_det_direction(centre, ship.dest_point),
                          hwmv_det_direction(centre, ship.object->position));
}

static void go_around_planet(HWSHT_ship& ship) {
    constexpr double RADII_AWAY = 1.5;
    set_detour_point(ship, centre_of(local_planet()), local_planet().radius, RADII_AWAY, UP_TO_45_DEGREES);
}

// The lower the ship is, the more exactly it must be above its destination. A ship that already flies
// straight down may stray a little.
static bool can_fly_straight_down(const HWSHT_ship& ship, bool already_does) {
    constexpr double COSINE_OF_25 = 0.9, COSINE_OF_14 = 0.97, COSINE_OF_8 = 0.99;  // degrees
    const double cosine = cosine_over_planet(ship), height = height_above_planet(ship);
    if (already_does && cosine > COSINE_OF_25) return true;
    if (height > 10'000) return cosine > COSINE_OF_14;
    return height > 2'000 && cosine > COSINE_OF_8;
}

// Plans the last part of the flight to a point above the ground: straight down, or around the planet first.
static void approach_surface_point(HWSHT_ship& ship, double distance_left) {
    if (distance_left < local_planet().radius / 10 ||
        can_fly_straight_down(ship, ship.nav_stage == HWSHNV_DESCEND)) {
        ship.nav_stage = HWSHNV_DESCEND;
    } else if (ship.nav_stage != HWSHNV_AROUND || !keeps_waypoint(ship)) {
        go_around_planet(ship);
        ship.nav_stage = HWSHNV_AROUND;
    }
}

// Plans the last part of the flight to another ship. Returns false if that ship isn't near the ground.
static bool approach_ship_near_planet(HWSHT_ship& ship) {
    const PLT_planet& planet = local_planet();
    if (mt_det_distance(centre_of(planet), ship.dest_point) - planet.radius > 10'000) return false;
    if (can_fly_straight_down(ship, ship.nav_stage == HWSHNV_STRAIGHT))
        ship.nav_stage = HWSHNV_STRAIGHT;
    else if (ship.nav_stage != HWSHNV_DETOUR || !keeps_waypoint(ship))
        go_around_planet(ship);
    return true;
}

// The last part of a flight, the descent, begins at this distance from the destination.
static constexpr double USUAL_DESCENT_DISTANCE = 300'000;

static int det_destination_body(const HWSHT_ship& ship, bool to_ground) {
    if (to_ground) return ship.dest_id & 0xffff;  // the upper bits are the settlement's index
    return ship.dest_kind == HWSH_TO_PLANET ? ship.dest_id : -1;
}

// Plans the flight to another ship while this ship is close to a planet. Returns false if the ship can fly as
// if there were no planet.
static bool plan_route_to_ship(HWSHT_ship& ship, double height, double distance_left,
                               double descent_distance) {
    // If the other ship is nearer than the ground, the planet can't be in the way.
    if (distance_left < height && height < USUAL_DESCENT_DISTANCE) {
        ship.nav_stage = HWSHNV_STRAIGHT;
        return true;
    }
    if (distance_left >= descent_distance) return false;
    const double radius = local_planet().radius;
    const bool climbs = ship.nav_stage == HWSHNV_CLIMB_HIGH && height + radius < HWSHNV_CLIMBED_HIGH * radius;
    return climbs || approach_ship_near_planet(ship);
}

static void avoid_obstacles(HWSHT_ship& ship, int destination_body, double distance_left, bool to_ground) {
    constexpr double RADII_AWAY = 2;
    Obstacle obstacle;
    if (find_obstacle(ship, destination_body, obstacle) &&
        must_avoid(ship, obstacle, distance_left, to_ground))
        set_detour_point(ship, obstacle.centre, obstacle.radius, RADII_AWAY, obstacle.least_cosine);
    else
        ship.nav_stage = HWSHNV_STRAIGHT;
}

// The ship climbs first, because low above the ground it can only fly straight to points nearby.
static void plan_descent(HWSHT_ship& ship, double distance_left) {
    if (ship.nav_stage == HWSHNV_NEW)
        hwshnv_set_climb_point(ship, CLIMBED);
    else
        approach_surface_point(ship, distance_left);
}

// Sets nav_stage. If the ship must climb or avoid an obstacle first, also sets the waypoint.
static void plan_route(HWSHT_ship& ship) {
    const bool to_ground = ship.dest_kind == HWSH_TO_SETTLEMENT || ship.dest_kind == HWSH_TO_PLANET_POINT;
    const int destination_body = det_destination_body(ship, to_ground);
    const double radius = local_planet().radius;
    // At giant planets the descent begins farther out, because heavy ships turn slowly.
    const double descent_distance = std::max(USUAL_DESCENT_DISTANCE, radius);
    const double height = height_above_planet(ship), from_centre = height + radius;
    const double distance_left =
        mt_det_distance(ship.object->position, ship.dest_point) - det_stop_distance(ship);
    const uint8_t stage = ship.nav_stage;

    if (ship.dest_kind == HWSH_TO_SHIP && height < descent_distance &&
        plan_route_to_ship(ship, height, distance_left, descent_distance))
        return;
    const bool still_climbs = (stage == HWSHNV_CLIMB && from_centre < CLIMBED * radius) ||
                              (stage == HWSHNV_CLIMB_HIGH && from_centre < HWSHNV_CLIMBED_HIGH * radius);
    if (to_ground && destination_body == nv_local_planet && distance_left < descent_distance) {
        if (!still_climbs) plan_descent(ship, distance_left);
        return;
    }
    if (stage == HWSHNV_NEW) ship.nav_stage = HWSHNV_STRAIGHT;
    const bool is_low = from_centre < 1.1 * radius;
    if (is_low && stage != HWSHNV_CLIMB_HIGH) {
        hwshnv_set_climb_point(ship, CLIMBED);
        return;
    }
    if (!still_climbs) avoid_obstacles(ship, destination_body, distance_left, to_ground);
}

// ---- speed

// On a long flight a ship may accelerate up to this many times as much as normally (max_acceleration),
// because destinations can be very far away.
static constexpr double MOST_ACCELERATION = 1'000;

// Far away from planets, ships reach this limit only on the longest flights.
static double det_speed_limit(const HWSHT_ship& ship) {
    constexpr double LOW = 50'000, LEAST = 30;
    double height = height_above_planet(ship);
    if (height > LOW) return height >= 350'000 ? 500'000 : 1'000;
    const PLT_planet& planet = local_planet();
    if (planet.atmos_object) {
        // In the atmosphere and a little above it (up to 1.2 times its thickness) ships fly at the speed
        // LEAST. Only from there on does the speed limit grow with the height.
        const INT_d3d_poly_def* air = sp_find_model(planet.atmos_object->model);
        if (air) height -= 1.2 * (double(air->radius) * planet.atmos_object->scale - planet.radius);
    }
    return std::max(height, 0.0) * 500 / LOW + LEAST;
}

// Returns in how many ticks the ship, at its present speed, reaches the place where it must have stopped.
// This is twice the destination's radius plus `margin` away from the destination.
static double det_ticks_left(const HWSHT_ship& ship, double margin) {
    double distance = mt_det_distance(ship.object->position, ship.dest_point);
    // A ship that still climbs may be close to its destination, and must be able to speed up there.
    if (ship.nav_stage != HWSHNV_CLIMB && ship.nav_stage != HWSHNV_CLIMB_HIGH)
        distance -= 2 * ship.arrival_radius + margin;
    double destination_speed = 0;  // how fast the destination moves away from the ship
    if (ship.dest_kind == HWSH_TO_SHIP) {
        const HWSHT_ship& other = hwsh_ships[ship.dest_id];
        destination_speed = other.speed * mt_dot_product(other.object->heading, ship.object->heading);
    }
    // If the ship isn't faster than its destination, assume that it comes closer at a tenth of its speed.
    const double closing_speed =
        ship.speed <= destination_speed ? ship.speed / 10 : ship.speed - destination_speed;
    return closing_speed > 0 ? std::max(0.95 * distance / closing_speed, 0.0) : 0;
}

// Returns how many ticks the ship needs to change from speeding up to braking, and to brake to a standstill.
static double det_ticks_to_stop(const HWSHT_ship& ship, double acceleration_step) {
    double braking = MOST_ACCELERATION * ship.max_acceleration;  // speed that the ship can lose in a tick
    if (ship.speed < 100 * braking) {  // a ship that could stop within 100 ticks brakes gently
        braking /= 10;
        if (ship.speed < braking) braking = 1;  // a ship that could stop within a tick loses 1 unit a tick
    }
    if (ship.acceleration < -braking) braking = fabs(ship.acceleration);
    return ship.speed / braking + std::max((braking + ship.acceleration) / acceleration_step, 0.0);
}

// Sets the ship's acceleration and speed for this move, so that the ship can turn to the angles in `aim` and
// stop in time. For `margin` see det_ticks_left.
static void control_speed(HWSHT_ship& ship, double margin, const HWMVT_aim& aim) {
    const double base = ship.max_acceleration, most = MOST_ACCELERATION * base;
    const double ticks = ship.far ? ship.elapsed_ticks : 1;  // length of this move
    // How much the acceleration can change in this move: more for a fast ship.
    const double acceleration_step =
        ship.far || ship.speed > 100 ? 50 * base : std::max(0.1 * ship.speed * base, base);

    const double ticks_left = det_ticks_left(ship, margin);
    const int32_t x_turn = abs(mt_det_shortest_turn(ship.object->x_angle, aim.x_angle)),
                  y_turn = abs(mt_det_shortest_turn(ship.object->y_angle, aim.y_angle));
    const bool can_turn = std::max(x_turn, y_turn) / hwsh_det_turn_rate(ship) <= ticks_left;
    const bool can_stop = det_ticks_to_stop(ship, acceleration_step) <= 0.9 * ticks_left;

    const double speed_limit = det_speed_limit(ship);
    const float before = ship.speed;
    const bool stands = before <= 0;
    double acceleration = ship.acceleration;
    if (ship.nav_stop || !(stands || (can_turn && can_stop && before <= speed_limit))) {
        acceleration = std::min(acceleration, 0.0) - acceleration_step;  // brakes
    } else if (stands || before <= 0.8 * speed_limit) {
        // A near ship brakes less and less. A distant ship (ticks > 1) stops braking immediately.
        if (acceleration < 0 && ticks > 1) acceleration = 0;
        acceleration += acceleration_step;
    } else {
        acceleration = std::min(acceleration, 0.0);  // near the speed limit, the ship doesn't speed up
    }
    ship.acceleration = float(std::clamp(acceleration, -most, most));
    ship.speed = float(before + ticks * ship.acceleration);

    if (before > speed_limit && ship.speed <= speed_limit) ship.acceleration = 0;  // has braked enough
    // A ship that brakes stops at the speed 0. A ship that was already flying backwards goes on speeding up,
    // unless it has to stop (nav_stop).
    if (ship.speed < 0 && (before >= 0 || ship.nav_stop)) {
        ship.speed = ship.acceleration = 0;
        if (ship.nav_stop) end_mode(ship);
    }
}

// ---- flying one tick

// The player can't see a distant ship, so this puts it near its destination, at its top speed.
static void skip_to_arrival(HWSHT_ship& ship) {
    constexpr double NEAR = 10'000;
    MTT_vector out;  // from the destination to the ship's new position
    double radius;   // of the destination
    if (ship.nav_stage == HWSHNV_DESCEND) {
        const PLT_planet& planet = pl_planets[ship.dest_id & 0xffff];  // the lower 16 bits are the body
        out = hwmv_det_direction(centre_of(planet), ship.dest_point);
        radius = planet.radius;  // has no effect, because destinations on the ground are small
    } else {
        out = hwmv_det_direction(ship.dest_point, ship.object->position);
        radius = ship.arrival_radius;
    }
    const bool is_small = 2 * ship.arrival_radius <= NEAR;
    ship.object->position = mt_add_vector(ship.dest_point, out, is_small ? NEAR : 2 * radius);
    ship.acceleration = 0;
    ship.speed = float(hwsh_det_top_speed(ship));
}

// Sets dest_point to where the other ship is now. If the other ship leads this ship's squadron, sets
// dest_point to this ship's place in the formation. Returns the other ship's speed.
static double follow_destination_ship(HWSHT_ship& ship) {
    const HWSHT_ship& other = hwsh_ships[ship.dest_id];
    if (!other.object) {
        hwshnv_cancel_destination(ship);
        return 0;
    }
    ship.dest_point = ship.dest_id == ship.leader ? hwsh_det_world_point(other, ship.formation_offset)
                                                  : other.object->position;
    return other.speed;
}

static bool flies_to_waypoint(uint8_t stage) {
    return stage == HWSHNV_DETOUR || stage == HWSHNV_CLIMB || stage == HWSHNV_CLIMB_HIGH ||
           stage == HWSHNV_AROUND;
}

// A ship that has arrived slows down to its normal top speed, which is far below the speed of a long flight.
// Then its flight ends.
static void slow_down(HWSHT_ship& ship) {
    constexpr float STEP = 5;
    ship.acceleration = -STEP;
    ship.speed -= STEP;
    if (ship.speed >= hwsh_det_top_speed(ship)) return;
    ship.speed = float(hwsh_det_top_speed(ship));
    ship.acceleration = 0;
    ship.nav_stage = HWSHNV_NEW;
    if (ship.mode == HWSH_FLYING_TO) end_mode(ship);  // other modes look for the arrival themselves
}

// A ship near the player has arrived when it is slow enough, unless it still climbs. A distant ship skips the
// last part of its way.
static void check_arrival(HWSHT_ship& ship) {
    const bool on_last_part = ship.nav_stage == HWSHNV_STRAIGHT || ship.nav_stage == HWSHNV_DETOUR ||
                              ship.nav_stage == HWSHNV_DESCEND;
    if (ship.far) {
        if (!on_last_part) return;
        skip_to_arrival(ship);
        ship.nav_stage = HWSHNV_ARRIVED;
    } else if (ship.speed < 50 && (on_last_part || ship.nav_stage == HWSHNV_AROUND)) {
        ship.nav_stage = HWSHNV_ARRIVED;
    }
}

static double det_arrival_distance(const HWSHT_ship& ship, bool squadron) {
    // The flight of a distant ship ends far away from its destination: skip_to_arrival then moves the ship
    // over the rest of the way.
    const double usual_distance = ship.far ? 200'000 : squadron ? 1'000 : 14'000;
    return std::max<double>(2.5 * ship.arrival_radius, usual_distance);
}

static void turn_and_move(HWSHT_ship& ship, HWMVT_aim& aim) {
    const int32_t ticks = ship.far ? int32_t(ship.elapsed_ticks) : 1;
    hwmv_step_aim_angles(hwsh_det_turn_rate(ship) * ticks, *ship.object, aim);
    hwmv_calc_axes(*ship.object);
    if (hwmv_is_in_line(aim)) hwmv_level_ship(ship);
    hwmv_move(ship, double(ship.speed) * ticks);
}

void hwshnv_fly_to_destination(HWSHT_ship& ship) {
    // How far before its destination a ship stops.
    constexpr double SQUADRON_MARGIN = 500, USUAL_MARGIN = 4'000;
    const bool squadron = ship.purpose == HWSH_POLICE_SQUADRON || ship.purpose == HWSH_NAVY_SQUADRON;
    const double target_speed = ship.dest_kind == HWSH_TO_SHIP ? follow_destination_ship(ship) : 0;
    if (ship.nav_stage != HWSHNV_ARRIVED) plan_route(ship);

    const RNT_poly_object& o = *ship.object;
    const bool to_waypoint = flies_to_waypoint(ship.nav_stage);
    const double arrival_distance = det_arrival_distance(ship, squadron);
    const auto is_near = [&] { return mt_det_distance(o.position, ship.dest_point) < arrival_distance; };
    const Final_turn final_turn = det_final_turn(ship, to_waypoint, is_near());

    HWMVT_aim aim = hwmv_det_aim_angles(o, to_waypoint ? ship.waypoint : ship.dest_point);
    if (ship.nav_stage == HWSHNV_ARRIVED)
        slow_down(ship);
    else if (final_turn.slow)
        hwmv_speed_up(ship);  // also cuts a higher speed to the normal top speed
    else
        control_speed(ship, squadron ? SQUADRON_MARGIN : USUAL_MARGIN, aim);
    turn_and_move(ship, aim);

    // The flight goes on while the destination is a fast ship, and while the autopilot still has to turn the
    // player's ship.
    const bool may_arrive = target_speed < 100 && !final_turn.needed;
    if (may_arrive && is_near()) check_arrival(ship);
}
