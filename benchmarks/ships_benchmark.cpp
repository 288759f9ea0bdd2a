// ships_benchmark.cpp: building ship designs. The player waits while a jump builds about twenty designs, each
// of which should take 20 ms at most.
#include "benchmark.h"
#include "frame/init_designs.h"
#include "shipgen/ship_design.h"
#include "shipgen/ship_templates.h"
#include "weapons/sys_weapon_design.h"

void benchmark_ships() {
    in_create_poly_defs();
    sd_init_design_library();
    sdwd_init();
    const struct {
        int type;
        const char* what;
    } ships[] = {{8, "a fighter, rebuilt"},
                 {27, "the freighter with the most parts, rebuilt"},
                 {42, "a battleship, rebuilt"}};
    for (const auto& ship : ships) {
        sdshwn_ship_type = ship.type;
        sdsh_create_ship();  // chooses random parameters, from which the ship is then built again
        measure(ship.what, [] { sdsh_create_ship_from_temp(sdsh_ship_temp); });
    }
}
