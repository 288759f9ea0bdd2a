// roles.cpp: functions for ships of several roles, such as traders, pirates and police.
#include <algorithm>

#include "base/options.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/roles_local.h"

bool hwsh_has_arrived(const HWSHT_ship& ship) {
    // When a ship near the player has slowed down to its top speed, its stage becomes HWSHNV_NEW. In the next
    // tick the ship has arrived again, now slowly enough. The 2.0 lets it speed up a little in this tick.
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
