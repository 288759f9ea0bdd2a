#include "player/target.h"

#include "galaxy/star_system.h"
#include "render/render.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "surface/ring/fractal_ring.h"
#include "weapons/debris.h"

uint8_t tg_target_type = TG_NONE;
int32_t tg_target_ship, tg_target_station, tg_target_asteroid, tg_target_debris;
int32_t tg_target_planet = 1, tg_target_city, tg_target_town;
RNT_poly_object* tg_target_object;
int32_t tg_lock_counter;

void tg_set_target(uint8_t type, RNT_poly_object* object) {
    tg_target_type = type;
    tg_target_object = object;
    tg_lock_counter = 0;
}

void tg_clear_target() {
    tg_target_type = TG_NONE;
    tg_target_object = nullptr;
    tg_target_ship = tg_target_station = tg_target_asteroid = tg_target_debris = tg_target_city = 0;
    tg_target_planet = 1;
}

// Identifies the targeted asteroid, whose index in the lists changes.
static FRRGT_identity asteroid_identity;

void tg_set_target_asteroid(const FRRGT_asteroid& asteroid) {
    if (tg_find_target_asteroid() != &asteroid) tg_set_target(TG_ASTEROID, nullptr);
    asteroid_identity = frrg_det_identity(asteroid);
    tg_follow_asteroid();
}

FRRGT_asteroid* tg_find_target_asteroid() {
    return tg_target_type == TG_ASTEROID ? frrg_find_asteroid(asteroid_identity) : nullptr;
}

void tg_follow_asteroid() {
    if (const FRRGT_asteroid* asteroid = tg_find_target_asteroid())
        tg_target_asteroid = frrg_find_scan_asteroid(*asteroid);
    else if (tg_target_type == TG_ASTEROID)
        tg_set_target(TG_NONE, nullptr);
}

void tg_choose_ship(int slot) {
    if (tg_target_type != TG_SHIP || tg_target_ship != slot) tg_set_target(TG_SHIP, hwsh_ships[slot].object);
    tg_target_ship = slot;
}

void tg_choose_debris(int slot) {
    if (tg_target_type != TG_DEBRIS || tg_target_debris != slot)
        tg_set_target(TG_DEBRIS, &hwex_debris[slot].object);
    tg_target_debris = slot;
}

bool tg_det_target_place(TGT_place& place) {
    constexpr float SETTLEMENT_RADIUS = 1'000;
    switch (tg_target_type) {
        case TG_SHIP: {
            const HWSHT_ship& ship = hwsh_ships[tg_target_ship];
            if (!ship.object || !ship.object->in_use) return false;
            place = {ship.object->position, ship.radius};
            return true;
        }
        case TG_STATION: {
            const HWSTT_station& station = hwst_stations[tg_target_station];
            place = {station.position, station.radius};
            return station.in_use;
        }
        case TG_PLANET: {
            const PLT_planet& body = pl_planets[tg_target_planet];
            if (!body.object) return false;
            const INT_d3d_poly_def* model = sp_find_model(body.object->model);
            place = {body.object->position, model ? model->radius : body.radius};
            return true;
        }
        case TG_CITY:
        case TG_TOWN: {
            const PLT_planet& body = pl_planets[tg_target_planet];
            if (!body.object) return false;
            const int settlement =
                tg_target_type == TG_CITY ? tg_target_city : body.city_count + tg_target_town;
            place = {rn_det_place(*body.object, body.cities[settlement].site_position), SETTLEMENT_RADIUS};
            return true;
        }
        case TG_DEBRIS: {
            const HWEXT_debris& debris = hwex_debris[tg_target_debris];
            place = {debris.object.position, debris.radius};
            return debris.type != 0;
        }
        case TG_ASTEROID: {
            const FRRGT_asteroid* asteroid = tg_find_target_asteroid();
            if (asteroid) place = {asteroid->position, asteroid->size};
            return asteroid;
        }
        default: return false;
    }
}

bool tg_check_target(TGT_place& place) {
    if (tg_det_target_place(place)) return true;
    tg_set_target(TG_NONE, nullptr);
    return false;
}
