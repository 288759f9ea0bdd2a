#include "player/target.h"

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
