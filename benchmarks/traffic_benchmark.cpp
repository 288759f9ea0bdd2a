// The ships of a system: making them, and the most that their driver has to move.
#include "benchmark.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/population.h"
#include "scenes/game.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"

// Without a purpose, so that none of them ever does anything else.
static void send_ships_to_planets(int count) {
    scene_remove_other_ships();
    for (int i = 1; i <= count; ++i) {
        const MTT_vector place = {float(i % 23 * 2'000), float(i / 23 * 2'000), 0};
        HWSHT_ship& ship = hwsh_ships[hwsh_generate_ship(&place, 127, -1, 3, nullptr)];
        hwshnv_set_planet_destination(ship, 4 + i % 6);
        ship.mode = HWSH_FLYING_TO;
    }
}

static void move_ships() {
    hwshmv_move_system_ships();
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i)
        if (hwsh_ships[i].object) hwshmv_move_ship_mode(hwsh_ships[i]);
}

void benchmark_traffic() {
    scene_start_game();
    scene_visit_system(gl_sol_index);
    measure("the ships of Sol are made", sl_create_sys_ships, scene_remove_other_ships);
    scene_fly_beside();
    measure("a tick of 499 near ships that fly to planets", move_ships, [] { send_ships_to_planets(499); });
    measure("the same with 250", move_ships, [] { send_ships_to_planets(250); });
}
