// roles.cpp: functions for ships of several roles, such as traders, pirates and police.
#include <algorithm>

#include "base/options.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/roles_local.h"

bool hwsh_has_arrived(const HWSHT_ship& ship) {
    // A ship that has slowed down flies at exactly its top speed. The 2.0 lets this count as slow enough.
    return ship.nav_stage == HWSHNV_ARRIVED &&
           ship.speed < (ship.max_speed + 2.0) * op_user_options.speed_multiplier;
}

void hwsh_leave_system(HWSHT_ship& ship) {
    ship.mode = HWSH_JUMPING_OUT;
    ship.mode_ticks = 0;
}

void hwsh_change_speed(HWSHT_ship& ship, float step) {
    ship.acceleration = step;
    ship.speed = step > 0 ? std::min(ship.speed + step, float(hwsh_det_top_speed(ship)))
                          : std::max(ship.speed + step, 0.0f);
}
