// hw_ship_autopilot.cpp: sets the destinations of ships, and engages the player's autopilot.
#include <cstdio>

#include "base/utility.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "mesh/poly_def.h"
#include "planets/ring.h"
#include "player/command_results.h"
#include "player/navigation.h"
#include "player/target.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ui/language.h"

static constexpr float GROUND_RADIUS = 1'000;  // arrival_radius of destinations on the ground

void hwshnv_set_destination(HWSHT_ship& ship, int32_t kind, int32_t id, const MTT_vector& point,
                            float arrival_radius) {
    ship.dest_kind = kind;
    ship.dest_id = id;
    ship.dest_point = point;
    ship.arrival_radius = arrival_radius;
    ship.nav_stage = HWSHNV_NEW;
    ship.nav_stop = 0;
}

void hwshnv_cancel_destination(HWSHT_ship& ship) {
    ship.nav_stop = 1;
    ship.dest_kind = ship.dest_id = HWSH_NOWHERE;
}

void hwshnv_set_station_destination(HWSHT_ship& ship, int slot) {
    hwshnv_set_destination(ship, HWSH_TO_STATION, slot, hwst_stations[slot].position,
                           hwst_stations[slot].radius);
}

// Returns a position in the world. `point` is a point of the planet's model.
static MTT_vector det_point_above(const PLT_planet& planet, MTT_vector point) {
    constexpr double HEIGHT = 4'000;
    const RNT_poly_object& o = *planet.object;
    mt_rotate_point(point, o.x_angle, o.y_angle, o.z_angle);
    const double length = mt_vector_length(point), factor = length > 0 ? 1 + HEIGHT / length : 1;
    return mt_add_vector(o.position, point, factor);
}

static void set_settlement_destination(HWSHT_ship& ship, int planet, int settlement) {
    const PLT_planet& body = pl_planets[planet];
    hwshnv_set_destination(ship, HWSH_TO_SETTLEMENT, planet + (settlement << 16),
                           det_point_above(body, body.cities[settlement].site_position), GROUND_RADIUS);
}

void hwshnv_set_city_destination(HWSHT_ship& ship, int planet, int city) {
    set_settlement_destination(ship, planet, city);
}

void hwshnv_set_town_destination(HWSHT_ship& ship, int planet, int town) {
    // In the planet's list of settlements, the towns follow the cities.
    set_settlement_destination(ship, planet, pl_planets[planet].city_count + town);
}

void hwshnv_set_planet_destination(HWSHT_ship& ship, int planet) {
    constexpr int32_t SPREAD = 20'000;    // the random points are spread over 20 degrees
    constexpr float AREA_RADIUS = 2'000;  // the destination is the area around the point, with this radius
    const PLT_planet& body = pl_planets[planet];
    const MTT_vector& centre = body.object->position;
    if (!body.ring) {
        hwshnv_set_destination(ship, HWSH_TO_PLANET, planet, centre, body.radius);
        return;
    }
    const MTT_vector out = pl_det_surface_point(ship.object->position, body, SPREAD) - centre;
    const double middle = (double(body.ring_outer) + body.ring_inner) / 2;
    const MTT_vector point = mt_add_vector(centre, out, middle / mt_vector_length(out));
    hwshnv_set_destination(ship, HWSH_TO_PLANET, planet, point, AREA_RADIUS);
}

static int disengage(HWSHT_ship& ship) {
    hwshnv_cancel_destination(ship);
    return ship.mode == HWSH_FLYING_TO ? SC_SUCCESS : SC_NOT_IN_FREE_FLIGHT;
}

int hwshnv_fly_to_planet_point(HWSHT_ship& ship, int planet, int vertex) {
    if (ship.mode != HWSH_BY_HAND) return disengage(ship);
    const PLT_planet& body = pl_planets[planet];
    const INT_d3d_poly_def* model = sp_find_model(body.object->model);
    if (!model || vertex < 0 || vertex >= model->vertex_count) return SC_SUCCESS;
    const D3DT_vertex& v = model->vertices[vertex];
    hwshnv_set_destination(ship, HWSH_TO_PLANET_POINT, planet, det_point_above(body, {v.x, v.y, v.z}),
                           GROUND_RADIUS);
    ship.mode = HWSH_FLYING_TO;
    return SC_SUCCESS;
}

// ---- the autopilot

char hwshnv_auto_pilot_text[200];

// The text looks like "Autopilot Engaged : Ship CAB-394".
static void write_text(const char* what, const char* which) {
    snprintf(hwshnv_auto_pilot_text, sizeof hwshnv_auto_pilot_text, "%s : %s %s",
             ln_text("Autopilot Engaged"), what, which);
}

static void write_text_with_planet(const char* name, const char* planet) {
    char on_planet[GL_PLANET_NAME_SIZE + 4];
    snprintf(on_planet, sizeof on_planet, "( %s)", planet);
    write_text(name, on_planet);
}

static bool set_target_ship_destination(HWSHT_ship& ship) {
    const HWSHT_ship& target = hwsh_ships[tg_target_ship];
    const bool in_tow = hwshsv_is_towing(ship) && ship.tractor.wreck == tg_target_ship;
    if (!target.object || &target == &ship || in_tow) return false;
    char registration[8];
    ut_copy_text(registration, sizeof registration, target.registration);
    write_text(ln_text("Ship"), registration);
    hwshnv_set_destination(ship, HWSH_TO_SHIP, tg_target_ship, target.object->position, target.radius);
    return true;
}

// The target's name goes to hwshnv_auto_pilot_text. Returns false if the ship can't fly to the target.
static bool set_target_destination(HWSHT_ship& ship) {
    const PLT_planet& body =
        pl_planets[tg_target_type == TG_STATION ? hwst_stations[tg_target_station].planet : tg_target_planet];
    char planet[GL_PLANET_NAME_SIZE];  // name of the targeted body, or of the body where the target is
    if (body.name[0])
        ut_copy_text(planet, sizeof planet, body.name);
    else
        gldb_det_planet_name(sl_cur_star_id, body, planet);
    switch (tg_target_type) {
        case TG_SHIP: return set_target_ship_destination(ship);
        case TG_STATION:
            if (!hwst_stations[tg_target_station].in_use) return false;
            write_text_with_planet(ln_text("Space Station"), planet);
            hwshnv_set_station_destination(ship, tg_target_station);
            return true;
        case TG_PLANET:
            if (!body.object) return false;
            write_text(ln_text("Planet"), planet);
            hwshnv_set_planet_destination(ship, tg_target_planet);
            return true;
        case TG_CITY:
            if (!body.object) return false;
            write_text_with_planet(body.cities[tg_target_city].name, planet);
            hwshnv_set_city_destination(ship, tg_target_planet, tg_target_city);
            return true;
        case TG_TOWN:
            if (!body.object) return false;
            write_text_with_planet(body.cities[body.city_count + tg_target_town].name, planet);
            hwshnv_set_town_destination(ship, tg_target_planet, tg_target_town);
            return true;
        default: return false;
    }
}

int hwshnv_auto_pilot_request(HWSHT_ship& ship) {
    UT_TRACE("Auto Pilot %x %x", tg_target_type, unsigned(tg_target_ship));
    if (ship.mode != HWSH_BY_HAND) return disengage(ship);
    if (!set_target_destination(ship)) return SC_NO_TARGET;
    ship.mode = HWSH_FLYING_TO;
    return SC_SUCCESS;
}

void hwshnv_avoid_planet(HWSHT_ship& ship) {
    if (ship.mode != HWSH_FLYING_TO) return;
    const PLT_planet& planet = pl_planets[nv_local_planet];
    if (mt_det_distance(ship.object->position, planet.object->position) >=
        HWSHNV_CLIMBED_HIGH * planet.radius)
        return;
    hwshnv_set_climb_point(ship, HWSHNV_CLIMBED_HIGH);
    ship.nav_stage = HWSHNV_CLIMB_HIGH;
}
