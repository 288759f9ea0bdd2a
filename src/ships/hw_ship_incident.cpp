#include "ships/hw_ship_incident.h"

#include "galaxy/star_system.h"
#include "ships/hw_move.h"
#include "surface/fractal.h"

static MTT_vector det_place_between_planets() {
    const int inner = 1 + mt_random() % (sl_planet_count_nomoons - 2);
    const MTT_vector &sun = pl_planets[0].object->position, &planet = pl_planets[inner].object->position;
    const double middle =
        (mt_det_distance(sun, planet) + mt_det_distance(sun, pl_planets[inner + 1].object->position)) / 2;
    return mt_add_vector(sun, hwmv_det_direction(sun, planet), middle + mt_random() % 65'000);
}

MTT_vector hwshin_det_spawn_position(const MTT_vector* reference) {
    if (!reference && sl_planet_count_nomoons > 2) return det_place_between_planets();
    MTT_vector offset = {0, 0, float(7'000 + mt_random() % 3'000)};
    mt_rotate_point(offset, 0, mt_random() % MT_TURN, 0);
    const MTT_vector place = mt_add_vector(reference ? *reference : hwsh_ships[0].object->position, offset);
    if (frrg_ring_active || !fr_surface_active) return place;
    const MTT_vector& centre = fr_planet->object->position;
    const double too_low = HWSH_ATMOSPHERE - (mt_det_distance(centre, place) - fr_planet->radius);
    return too_low > 0 ? mt_add_vector(place, hwmv_det_direction(centre, place), too_low) : place;
}

void hwshin_start_arrival(HWSHT_ship& ship) {
    ship.mode = HWSH_JUMPING_IN;
    ship.mode_ticks = 0;
    ship.speed = float(hwsh_det_top_speed(ship));
    ship.acceleration = 0;
}
