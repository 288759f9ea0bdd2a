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

// Returns the index of the nearest city if it is near enough, otherwise -1. What counts is the distance to
// the city's centre, to its first landing pad or, at human cities, to the column that carries the pads.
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

// Returns the position in the world of a point on or above a landing pad. `point` is the offset from the
// pad's middle; a positive z lies below the pad.
static MTT_vector det_pad_point(const FRBDT_landing_pad& pad, const PLT_planet& planet, MTT_vector point) {
    int32_t x, y, z;
    mt_det_vector_angles(hwmv_det_direction(pad.position, planet.object->position), nullptr, x, y, z);
    mt_rotate_point(point, x, y, z);
    return pad.position + point;
}

// Searches a landing pad for a place where a ship of this size has room, and writes it to `spot`. Returns
// false if there is none.
static bool find_spot_on_pad(const FRBDT_landing_pad& pad, const PLT_planet& planet, float size,
                             MTT_vector& spot) {
    constexpr int STEPS = 40;  // looks at 41 x 41 points
    const float step = 2 * pad.width / STEPS;
    for (int j = 0; j <= STEPS; ++j)
        for (int k = 0; k <= STEPS; ++k) {
            const float x = float(j) * step - pad.width, y = float(k) * step - pad.width;
            // The pad is round, and pad.width is its radius. A ship near the pad's edge would stick out. Pad
            // and ship both count as 10 per cent smaller than they are.
            if (0.9 * pad.width <= hypot(double(x), double(y)) + 0.9 * size) continue;
            // The surface of the pad is `height` above its centre, and -z is up.
            spot = det_pad_point(pad, planet, {x, y, -pad.height});
            const bool taken = co_det_landing_ship_in_radius(spot, size) || co_det_ship_in_radius(spot, size);
            if (!taken) return true;
        }
    return false;
}

// Finds a free landing spot in the city: sets land_point to the spot, and land_stage to the index of its pad.
// Without a free spot, sets land_point to a point above the city and returns false.
bool hwshld_find_landing_spot(HWSHT_ship& ship) {
    const PLT_planet& planet = pl_planets[ship.land_planet];
    const FRBDT_city* city = hwshld_find_city(ship);
    ship.land_stage = 0;
    if (!city) {  // the city isn't loaded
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
    // All pads are full. land_point becomes a point above the middle of the first pad.
    ship.land_point = det_pad_point(city->pads[0], planet, {0, 0, -1.5f * city->pads[0].height});
    return false;
}

// Sets the ship's landing site to the city that is its destination. The lower 16 bits of dest_id hold the
// body, the upper 16 bits the settlement.
static void choose_destination_as_landing_site(HWSHT_ship& ship) {
    ship.land_planet = ship.dest_id & 0xffff;
    ship.land_settlement = ship.dest_id >> 16;
}

// Puts the ship on a free landing spot of the city that is its destination. Returns false if there is none.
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

// Returns whether the point lies on the landing pad, or at most 30 units above or below it.
static bool is_on_pad(const FRBDT_landing_pad& pad, const MTT_vector& point) {
    constexpr float LEAN = 30;  // pads aren't exactly level, so their edges are a little higher or lower
    const MTT_vector away = point - pad.position;
    const double height = mt_dot_product(away, hwshld_det_down(pad.position));
    return mt_vector_length(away) < pad.width && fabs(height) < LEAN;
}

// In older saved games the landing bases of human cities (the columns that carry the landing pads) stood
// elsewhere. Moves each ship that uses such a base to the same spot of the base at its new position.
void hwshld_follow_moved_pads() {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        const bool descending = hwsh_mode_within(ship.mode, HWSH_CITY_FLYING_OVER, HWSH_CITY_DESCENDING),
                   leaving = hwsh_mode_within(ship.mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LIFTING);
        if (!ship.object || !(descending || leaving || ship.mode == HWSH_LANDED_AT_CITY)) continue;
        const FRBDT_city* city = hwshld_find_city(ship);
        if (!city || frbd_city_db.alien || ship.land_stage >= city->pad_count) continue;
        const FRBDT_landing_pad& pad = city->pads[ship.land_stage];  // land_stage: index of the landing pad
        if (is_on_pad(pad, ship.land_point)) continue;  // this pad hasn't moved since the game was saved
        const SDT_component former = frbd_det_former_landing_base(ship.land_settlement),
                            &base = city->landing_base;
        // Returns where a point of the former landing base is now.
        const auto move = [&](MTT_vector point) {
            point = point - former.world_position;
            mt_unrotate_point(point, former.x_angle, former.y_angle, former.z_angle);
            mt_rotate_point(point, base.x_angle, base.y_angle, base.z_angle);
            return base.world_position + point;
        };
        const MTT_vector spot = move(ship.land_point);
        if (!is_on_pad(pad, spot)) continue;  // then land_point wasn't at the pad's old position either
        ship.land_point = spot;
        ship.object->position = move(ship.object->position);
        ship.land_normal = hwshld_det_down(ship.object->position);
    }
}

// ---- flying one tick of a mode

// Moves the ship for one tick towards the city that is its destination, and begins the landing near it. If
// the city isn't loaded, nobody can see the ship, and it counts as landed immediately.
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
    ship.land_normal = hwshld_det_down(ship.object->position);  // points down, in spite of its name
}

// Returns the city where the ship is landing. If the city is no longer loaded, makes the ship climb away and
// returns null.
static const FRBDT_city* find_city_or_leave(HWSHT_ship& ship) {
    const FRBDT_city* city = hwshld_find_city(ship);
    if (!city) ship.mode = HWSH_TAKE_OFF_CLIMBING;
    return city;
}

// Lets a ship that wants to land in a city climb for one tick, up to the height at which ships fly across the
// city. There it chooses a free landing spot, or gives up the landing.
void hwshld_climb_to_approach(HWSHT_ship& ship) {
    const FRBDT_city* city = find_city_or_leave(ship);
    if (!city) return;                             // the city isn't loaded any more, and the ship climbs away
    const FRBDT_landing_pad& pad = city->pads[0];  // the ship hasn't chosen its pad yet
    const double distance =
        mt_det_distance(ship.object->position, pl_planets[ship.land_planet].object->position);
    // The ship's height above the landing pad. pad.distance + pad.height is the distance between the pad's
    // surface and the planet's centre.
    ship.land_height = float(distance - (double(pad.height) + pad.distance));
    if (ship.land_height > hwshld_det_approach_height()) {
        ship.mode = hwshld_find_landing_spot(ship) ? HWSH_CITY_FLYING_OVER : HWSH_TAKE_OFF_CLIMBING;
        ship.land_flag = 0;  // the ship isn't backing away from the spire beside the pads
        return;
    }
    ship.land_height += ship.max_speed;
    move(ship, ship.land_normal, -ship.max_speed);  // up, because land_normal points down
    ship.speed = -ship.max_speed;                   // a negative speed lights the retro engines
    ship.acceleration = 0;
}

// Returns the point straight above `point`, at the height at which ships fly across the city.
static MTT_vector det_point_above(const HWSHT_ship& ship, const MTT_vector& point) {
    return mt_add_vector(point, ship.land_normal, -hwshld_det_approach_height());
}

// Turns a direction from the frame of the landing pad, in which z is vertical, into the world.
static MTT_vector det_world_direction(const FRBDT_landing_pad& pad, MTT_vector direction) {
    mt_rotate_point(direction, pad.x_angle, pad.y_angle, pad.z_angle);
    return direction;
}

// Returns the direction in which the ship flies around the spire, the tall tower beside the landing pads.
// `to_spire` is the vector from the ship to the spire, in the frame of the landing pad. `distance` is its
// length.
static MTT_vector det_direction_around(const HWSHT_ship& ship, const FRBDT_landing_pad& pad,
                                       const MTT_vector& spire, const MTT_vector& to_spire, double distance) {
    // The ship flies to a point that is 30 degrees further around the spire, and 100 units farther from the
    // spire than the ship is now.
    MTT_vector from_spire = mt_unit_vector(mt_scale_vector(to_spire, -1));
    mt_rotate_point(from_spire, 0, 0, 30'000);
    const MTT_vector further_on = mt_add_vector(spire, det_world_direction(pad, from_spire), distance + 100);
    return hwmv_det_direction(ship.object->position, further_on);
}

// Returns the direction in which the ship flies towards its landing spot without hitting the tall spire
// beside the landing pads. `direction` leads straight to the spot.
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

    // If the ship is too near the spire, it backs away until there is enough room. Meanwhile land_flag is 1.
    constexpr int TOO_NEAR = 400, ENOUGH_ROOM = 600;
    const int wanted_distance = ship.land_flag ? ENOUGH_ROOM : TOO_NEAR;
    ship.land_flag = level_distance < wanted_distance && cosine > 0.1 && level_distance < distance_to_go;
    if (ship.land_flag) return det_world_direction(pad, mt_unit_vector({-to_spire.x, -to_spire.y, 0}));

    // The spire is in the way if it is nearer than the landing spot, and less than 45 degrees off the route.
    constexpr double COSINE_OF_45 = 0.7;
    if (cosine <= COSINE_OF_45 || distance >= distance_to_go) return direction;
    return det_direction_around(ship, pad, spire, to_spire, distance);
}

// Turns the ship one step, until its belly points to the ground and its tail to the spire beside the pad.
// Returns true when the ship points there.
static bool turn_tail_to_spire(HWSHT_ship& ship, const FRBDT_landing_pad& pad) {
    const MTT_vector& position = ship.object->position;
    const MTT_vector belly = hwshld_det_down(position), nose = hwmv_det_direction(pad.obstacle, position);
    return hwmv_align_to_pair(ship, belly, nose, HWMV_BELLY_FIRST, HWMV_ROUGHLY, HWMV_SMOOTHLY);
}

// Flies a landing ship one tick across the city, to the point above its landing spot. There the ship begins
// to descend.
void hwshld_fly_over_spot(HWSHT_ship& ship) {
    const FRBDT_city* city = find_city_or_leave(ship);
    if (!city) return;  // the city isn't loaded any more, and the ship climbs away
    const FRBDT_landing_pad& pad = city->pads[ship.land_stage];  // land_stage: index of the landing pad
    const MTT_vector &position = ship.object->position, target = det_point_above(ship, ship.land_point);
    const double distance = mt_det_distance(position, target);
    MTT_vector direction = hwmv_det_direction(position, target);
    // At a spaceport a spire rises beside the pads, up to the planet's station.
    if (pad.port) direction = hwshld_avoid_pad_obstacle(ship, pad, direction, distance);
    move(ship, direction, std::min<double>(distance, ship.max_speed));
    ship.speed = -ship.max_speed / 2;  // a negative speed lights the retro engines
    ship.acceleration = 0;
    if (distance >= ship.max_speed) return;
    // At a spaceport the ship turns its tail to the spire before it descends, so that it can later take off
    // straight ahead.
    if (!pad.port || turn_tail_to_spire(ship, pad)) ship.mode = HWSH_CITY_DESCENDING;
}

// Lets a ship that is above its landing spot in a city descend for one tick, more slowly near the ground.
// When the player's ship has landed, opens the screen of the city's dock.
void hwshld_descend_to_spot(HWSHT_ship& ship) {
    const MTT_vector direction = hwmv_det_direction(ship.object->position, ship.land_point);
    // The distance between the feet of the landing legs and the ground.
    const double gap = mt_det_distance(ship.object->position, ship.land_point) - ship.land_gear_reach;
    ship.acceleration = 0;
    if (gap >= ship.max_speed) {  // the ship needs more than one tick to reach the ground
        move(ship, direction, gap < 200 ? ship.max_speed / 2 : ship.max_speed);
        // This speed doesn't move the ship. It decides how long the flames of its retro engines are: longest
        // from 200 to 50 units above the ground, and short at the end.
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

// Counts how often a building has pushed the ship back. After 100 pushes the ship gives up and climbs away.
void hwshld_count_building_pushes(HWSHT_ship& ship, bool pushed) {
    constexpr uint32_t PATIENCE = 100;
    // In these two modes mode_ticks isn't a time: it counts how often a building has pushed the ship back.
    if (ship.mode != HWSH_CITY_CLIMBING && ship.mode != HWSH_CITY_FLYING_OVER) return;
    if (!pushed || ++ship.mode_ticks < PATIENCE) return;
    ship.mode = HWSH_TAKE_OFF_CLIMBING;
    ship.mode_ticks = 0;
}
