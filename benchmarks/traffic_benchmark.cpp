// traffic_benchmark.cpp: how long it takes to create the ships of a star system, and to move them when the
// pool of ships is full.
#include "benchmark.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/population.h"
#include "scenes/game.h"
#include "scenes/roles.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_patrol.h"
#include "world/world.h"

// The ships have no purpose (such as trader or pirate), so they never do anything else.
static void send_ships_to_planets(int count) {
    constexpr uint32_t ALL_FORMATS = 127;  // a bit for each list of ship designs
    constexpr uint8_t WEAPON_GRADE = 3;
    scene_remove_other_ships();
    for (int i = 1; i <= count; ++i) {
        const MTT_vector position = {float(i % 23 * 2'000), float(i / 23 * 2'000), 0};  // in rows of 23 ships
        HWSHT_ship& ship =
            hwsh_ships[hwsh_generate_ship(&position, ALL_FORMATS, HWSH_ANY_DESIGN, WEAPON_GRADE, nullptr)];
        hwshnv_set_planet_destination(ship, 4 + i % 6);  // Mars (4) or a planet beyond it, far away
        ship.mode = HWSH_FLYING_TO;
    }
}

// Ships without a purpose have no handler that flies their mode, so this function does it.
static void move_ships() {
    hwshmv_move_system_ships();
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i)
        if (hwsh_ships[i].object) hwshmv_move_ship_mode(hwsh_ships[i]);
}

static void fill_with_pirates() {
    scene_remove_other_ships();
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i)
        scene_add_role("Swift", HWSH_PIRATE, {float(i % 23 * 2'000), float(i / 23 * 2'000), 0});
}

static void search_for_prey() {
    hwshcb_count_attackers();
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) hwshpt_choose_target(hwsh_ships[i]);
}

void benchmark_traffic() {
    scene_start_game();
    scene_visit_system(gl_sol_index);
    hwshdk_dock_player(1);  // at the station in slot 1
    measure("1,000 ticks of Sol's system with its usual ships", [] {
        for (int i = 0; i < 1'000; ++i) sc_move_objects();
    });
    measure("creating the ships of Sol's system", sl_create_sys_ships,
            {.before_each_run = scene_remove_other_ships});
    scene_fly_beside();  // the next ships are created around the player: near ships take more time
    measure("a tick of 499 near ships that fly to planets", move_ships,
            {.before_each_run = [] { send_ships_to_planets(499); }});
    measure("a tick of 250 such ships", move_ships, {.before_each_run = [] { send_ships_to_planets(250); }});
    fill_with_pirates();
    measure("499 pirates look for prey and find none", search_for_prey);
}
