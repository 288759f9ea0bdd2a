#include "ships/hw_ship_land_city.h"

#include <cfloat>
#include <cmath>

#include "player/navigation.h"
#include "player/screen_mode.h"
#include "render/render.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_land.h"
#include "structures/cities/city.h"
#include "weapons/collision/collision.h"

const FRBDT_city* hwshld_find_city(const HWSHT_ship& ship) {
    const FRBDT_city_db& db = frbd_city_db;
    const bool loaded = ship.land_planet == db.planet;
    return loaded && ship.land_settlement >= 0 && ship.land_settlement < db.city_count
               ? &db.cities[ship.land_settlement]
               : nullptr;
}

static void move(HWSHT_ship& ship, const MTT_vector& direction, double distance) {
    ship.object->position = mt_add_vector(ship.object->position, direction, distance);
}

// ---- choosing a city and a landing spot

int hwshld_find_landing_city(const HWSHT_ship& ship) {
    const MTT_vector& position = ship.object->position;
    const MTT_vector ground = mt_add_vector(position, hwshld_det_down(position), ship.altitude);
    int nearest = -1;
    double least = DBL_MAX;
    for (int i = 0; i < frbd_city_db.city_count; ++i) {
        const FRBDT_city& city = frbd_city_db.cities[i];
        double distance = std::min(mt_det_distance(ground, city.base.world_position),
                                   mt_det_distance(ground, city.pads[0].position));
        // landing_base is the column that carries the pads. It may stand far outside the city.
        if (!frbd_city_db.alien)
            distance = std::min(distance, mt_det_distance(ground, city.landing_base.world_position));
        if (distance < least) least = distance, nearest = i;
    }
    return nearest >= 0 && least < 2.0 * frbd_city_db.cities[nearest].radius ? nearest : -1;
}

// Returns the position in the world of a point on or above a landing pad. `point` is relative to
// pad.position, and -z is up.
static MTT_vector det_pad_point(const FRBDT_landing_pad& pad, const PLT_planet& planet, MTT_vector point) {
    int32_t x, y, z;
    mt_det_vector_angles(hwmv_det_direction(pad.position, planet.object->position), nullptr, x, y, z);
    mt_rotate_point(point, x, y, z);
    return pad.position + point;
}

static bool find_spot_on_pad(const FRBDT_landing_pad& pad, const PLT_planet& planet, float size,
                             MTT_vector& spot) {
    constexpr int STEPS = 40;  // looks at 41 x 41 points
    const float step = 2 * pad.width / STEPS;
    for (int j = 0; j <= STEPS; ++j)
        for (int k = 0; k <= STEPS; ++k) {
            const float x = float(j) * step - pad.width, y = float(k) * step - pad.width;
            // Skips points where the ship would stick out over the pad's edge. The pad is round, and
            // pad.width is its radius. Pad and ship both count as 10 per cent smaller than they are.
            if (0.9 * pad.width <= hypot(double(x), double(y)) + 0.9 * size) continue;
            // The surface of the pad is `height` above its position.
            spot = det_pad_point(pad, planet, {x, y, -pad.height});
            const bool taken = co_det_landing_ship_in_radius(spot, size) || co_det_ship_in_radius(spot, size);
            if (!taken) return true;
        }
    return false;
}

bool hwshld_find_landing_spot(HWSHT_ship& ship) {
    const PLT_planet& planet = pl_planets[ship.land_planet];
    const FRBDT_city* city = hwshld_find_city(ship);
    ship.land_stage = 0;
    if (!city) {
        const PLT_city& site = planet.cities[ship.land_settlement];
        ship.land_point =
            rn_det_place(*planet.object, mt_scale_vector(site.site_dir, site.site_outer_radius));
        return false;
    }
    for (int p = 0; p < city->pad_count; ++p) {
        MTT_vector spot;
        if (!find_spot_on_pad(city->pads[p], planet, ship.ship.size, spot)) continue;
        ship.land_stage = p;
        ship.land_point = spot;
        return true;
    }
    // All pads are full.
    ship.land_point = det_pad_point(city->pads[0], planet, {0, 0, -1.5f * city->pads[0].height});
    return false;
}

// The lower 16 bits of dest_id hold the body, the upper 16 bits the settlement.
static void choose_destination_as_landing_site(HWSHT_ship& ship) {
    ship.land_planet = ship.dest_id & 0xffff;
    ship.land_settlement = ship.dest_id >> 16;
}

bool hwshld_place_on_landing_site(HWSHT_ship& ship) {
    choose_destination_as_landing_site(ship);
    if (ship.land_planet >= pl_planet_count || !pl_planets[ship.land_planet].object ||
        ship.land_settlement < 0 || ship.land_settlement >= PL_MAX_SETTLEMENTS)
        return false;  // the destination is no city, and the ship stays where it is
    const bool found = hwshld_find_landing_spot(ship);
    ship.object->position = ship.land_point;
    ship.land_normal = hwmv_det_direction(ship.land_point, pl_planets[ship.land_planet].object->position);
    return found;
}

// ---- saved games

static bool is_on_pad(const FRBDT_landing_pad& pad, const MTT_vector& point) {
    constexpr float LEAN = 30;  // pads aren't exactly level, so their edges are a little higher or lower
    const MTT_vector away = point - pad.position;
    const double height = mt_dot_product(away, hwshld_det_down(pad.position));
    return mt_vector_length(away) < pad.width && fabs(height) < LEAN;
}

void hwshld_follow_moved_pads() {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        const bool descending = hwsh_mode_within(ship.mode, HWSH_CITY_FLYING_OVER, HWSH_CITY_DESCENDING),
                   leaving = hwsh_mode_within(ship.mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LIFTING);
        if (!ship.object || !(descending || leaving || ship.mode == HWSH_LANDED_AT_CITY)) continue;
        const FRBDT_city* city = hwshld_find_city(ship);
        if (!city || frbd_city_db.alien || ship.land_stage >= city->pad_count) continue;
        const FRBDT_landing_pad& pad = city->pads[ship.land_stage];
        if (is_on_pad(pad, ship.land_point)) continue;  // this pad hasn't moved since the game was saved
        const SDT_component former = frbd_det_former_landing_base(ship.land_settlement),
                            &base = city->landing_base;
        // Returns where a point of the former landing base is now.
        const auto det_new_place = [&](MTT_vector point) {
            point = point - former.world_position;
            mt_unrotate_point(point, former.x_angle, former.y_angle, former.z_angle);
            mt_rotate_point(point, base.x_angle, base.y_angle, base.z_angle);
            return base.world_position + point;
        };
        const MTT_vector spot = det_new_place(ship.land_point);
        if (!is_on_pad(pad, spot)) continue;  // then land_point wasn't at the pad's old position either
        ship.land_point = spot;
        ship.object->position = det_new_place(ship.object->position);
        ship.land_normal = hwshld_det_down(ship.object->position);
    }
}

// ---- flying one tick of a mode

void hwshld_fly_to_city(HWSHT_ship& ship) {
    constexpr float NEAR = 4'500;  // distance from the landing pad at which the landing begins
    choose_destination_as_landing_site(ship);
    const FRBDT_city* city = hwshld_find_city(ship);
    if (ship.land_planet != nv_local_planet || !city) {  // the player can't see the ship land
        ship.mode = HWSH_LANDED_AT_CITY;
        return;
    }
    const HWMVT_aim aim = hwmv_steer_to(ship, city->pads[0].position);
    hwmv_level_near_planet(ship);
    hwmv_approach(ship, aim.distance, ship.max_speed);
    if (aim.distance >= NEAR) return;
    ship.mode = HWSH_LANDING;
    ship.mode_ticks = 0;
    ship.land_normal = hwshld_det_down(ship.object->position);
}

static const FRBDT_city* find_city_or_leave(HWSHT_ship& ship) {
    const FRBDT_city* city = hwshld_find_city(ship);
    if (!city) ship.mode = HWSH_TAKE_OFF_CLIMBING;
    return city;
}

void hwshld_climb_to_approach(HWSHT_ship& ship) {
    const FRBDT_city* city = find_city_or_leave(ship);
    if (!city) return;
    const FRBDT_landing_pad& pad = city->pads[0];  // the ship hasn't chosen its pad yet
    const double distance =
        mt_det_distance(ship.object->position, pl_planets[ship.land_planet].object->position);
    // pad.distance + pad.height is the distance between the pad's surface and the planet's centre.
    ship.land_height = float(distance - (double(pad.height) + pad.distance));
    if (ship.land_height > hwshld_det_approach_height()) {
        ship.mode = hwshld_find_landing_spot(ship) ? HWSH_CITY_FLYING_OVER : HWSH_TAKE_OFF_CLIMBING;
        ship.land_flag = 0;
        return;
    }
    ship.land_height += ship.max_speed;
    move(ship, ship.land_normal, -ship.max_speed);  // up, because land_normal points down
    ship.speed = -ship.max_speed;                   // a negative speed lights the retro engines
    ship.acceleration = 0;
}

static MTT_vector det_point_above(const HWSHT_ship& ship, const MTT_vector& point) {
    return mt_add_vector(point, ship.land_normal, -hwshld_det_approach_height());
}

// Turns a direction from the frame of the landing pad, in which z is vertical, into the world.
static MTT_vector det_world_direction(const FRBDT_landing_pad& pad, MTT_vector direction) {
    mt_rotate_point(direction, pad.x_angle, pad.y_angle, pad.z_angle);
    return direction;
}

// At a spaceport (pad.port) a spire rises beside the pads, up to the planet's station. Returns the direction
// in which the ship flies around this spire. `spire` is a point on its axis, `to_spire` the vector from the
// ship to this point, in the frame of the landing pad, and `distance` the length of this vector.
static MTT_vector det_direction_around(const HWSHT_ship& ship, const FRBDT_landing_pad& pad,
                                       const MTT_vector& spire, const MTT_vector& to_spire, double distance) {
    // The ship flies to a point that is 30 degrees further around the spire, and 100 units farther from the
    // spire than the ship is now.
    MTT_vector from_spire = mt_unit_vector(mt_scale_vector(to_spire, -1));
    mt_rotate_point(from_spire, 0, 0, 30'000);
    const MTT_vector further_on = mt_add_vector(spire, det_world_direction(pad, from_spire), distance + 100);
    return hwmv_det_direction(ship.object->position, further_on);
}

// Returns the direction in which the ship flies towards its landing spot without hitting the spire.
// `direction` leads straight to the spot.
static MTT_vector hwshld_avoid_pad_obstacle(HWSHT_ship& ship, const FRBDT_landing_pad& pad,
                                            const MTT_vector& direction, double distance_to_go) {
    // The point of the spire's axis at the height at which ships fly across the city.
    const MTT_vector spire = det_point_above(ship, pad.obstacle);
    MTT_vector to_spire = spire - ship.object->position;
    const double distance = mt_vector_length(to_spire);
    // Cosine of the angle between the spire and the route: 1 if the spire is straight ahead.
    const double cosine = mt_dot_product(mt_unit_vector(to_spire), direction);
    mt_unrotate_point(to_spire, pad.x_angle, pad.y_angle, pad.z_angle);  // into the frame of the landing pad
    const double level_distance = hypot(double(to_spire.x), double(to_spire.y));

    // If the ship flies towards the spire and is too near it, it backs away until there is enough room.
    // Meanwhile land_flag is 1.
    constexpr int TOO_NEAR = 400, ENOUGH_ROOM = 600;
    const int wanted_distance = ship.land_flag ? ENOUGH_ROOM : TOO_NEAR;
    ship.land_flag = level_distance < wanted_distance && cosine > 0.1 && level_distance < distance_to_go;
    if (ship.land_flag) return det_world_direction(pad, mt_unit_vector({-to_spire.x, -to_spire.y, 0}));

    // The spire is in the way if it is nearer than the landing spot, and less than 45 degrees off the route.
    constexpr double COSINE_OF_45 = 0.7;
    if (cosine <= COSINE_OF_45 || distance >= distance_to_go) return direction;
    return det_direction_around(ship, pad, spire, to_spire, distance);
}

static bool turn_tail_to_spire(HWSHT_ship& ship, const FRBDT_landing_pad& pad) {
    const MTT_vector& position = ship.object->position;
    const MTT_vector belly = hwshld_det_down(position), nose = hwmv_det_direction(pad.obstacle, position);
    return hwmv_align_to_pair(ship, belly, nose, HWMV_BELLY_FIRST, HWMV_ROUGHLY, HWMV_SMOOTHLY);
}

void hwshld_fly_over_spot(HWSHT_ship& ship) {
    const FRBDT_city* city = find_city_or_leave(ship);
    if (!city) return;
    const FRBDT_landing_pad& pad = city->pads[ship.land_stage];
    const MTT_vector &position = ship.object->position, target = det_point_above(ship, ship.land_point);
    const double distance = mt_det_distance(position, target);
    MTT_vector direction = hwmv_det_direction(position, target);
    if (pad.port) direction = hwshld_avoid_pad_obstacle(ship, pad, direction, distance);
    move(ship, direction, std::min<double>(distance, ship.max_speed));
    ship.speed = -ship.max_speed / 2;
    ship.acceleration = 0;
    if (distance >= ship.max_speed) return;
    // The tail must point to the spire, so that the ship can later take off straight ahead.
    if (!pad.port || turn_tail_to_spire(ship, pad)) ship.mode = HWSH_CITY_DESCENDING;
}

void hwshld_descend_to_spot(HWSHT_ship& ship) {
    const MTT_vector direction = hwmv_det_direction(ship.object->position, ship.land_point);
    // The distance between the feet of the landing legs and the ground.
    const double gap = mt_det_distance(ship.object->position, ship.land_point) - ship.land_gear_reach;
    ship.acceleration = 0;
    if (gap >= ship.max_speed) {
        move(ship, direction, gap < 200 ? ship.max_speed / 2 : ship.max_speed);
        // This speed doesn't move the ship. It decides how long the flames of its retro engines are.
        ship.speed = -ship.max_speed / (gap < 50 ? 4 : gap < 200 ? 1 : 2);
        return;
    }
    move(ship, direction, gap);
    ship.speed = 0;
    ship.mode = HWSH_LANDED_AT_CITY;
    if (!hwsh_is_player(ship)) return;
    sc_follow_ship();  // chooses the screen for a landed ship
    hwsh_enter_dock();
}

void hwshld_count_building_pushes(HWSHT_ship& ship, bool pushed) {
    constexpr uint32_t PATIENCE = 100;
    // In these two modes mode_ticks isn't a time: it counts how often a building has pushed the ship back.
    if (ship.mode != HWSH_CITY_CLIMBING && ship.mode != HWSH_CITY_FLYING_OVER) return;
    if (!pushed || ++ship.mode_ticks < PATIENCE) return;
    ship.mode = HWSH_TAKE_OFF_CLIMBING;
    ship.mode_ticks = 0;
}
