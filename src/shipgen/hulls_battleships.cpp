// hulls_battleships.cpp: generators for battleships with fixed wings.
#include "shipgen/hulls_local.h"

// Creates a battleship with four fuselages in a row. The foremost fuselage has a nose, and a bridge on a
// tower.
void sdshgn_create_battleship(SDSHT_ship_temp& ship_template) {
    constexpr int FUSELAGES = 3;  // without the foremost fuselage, which has a nose and is added separately
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_BATTLESHIP);
    sdshgn_skip_random();  // without this unused number, each seed would make other ships
    // Pods with engines: 40 to the left and the right of the hull's axis, 16 above it (-y is up), and 2.5
    // behind the hull's rear end.
    sdshgn_add_side_pods(ship_template, {.x = -40, .y = -16, .z = ship_template.base_z - 2.5f});
    const SDSHENT_engine_cluster& engines =
        sdshgn_add_main_engines(ship_template, SDSHGN_MAIN_ENGINES_BETWEEN_PODS);
    // TWO_WAISTS: fuselages that are narrower at both ends.
    sdshgn_add_fuselage_row(ship_template, engines, FUSELAGES, SDSHGN_TWO_WAISTS);
    sdshgn_add_nosed_fuselage(ship_template, ship_template.fuselage4, engines);
    sdshgn_add_bridge_tower(ship_template, ship_template.fuselage4);
    sdshgn_add_retro_engines(ship_template);
    sdshgn_add_top_wings(ship_template);
    sdshgn_add_bottom_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

// Creates a battleship with four wings of the same size and engines under each wing.
void sdshgn_create_wing_engine_battleship(SDSHT_ship_temp& ship_template) {
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_BATTLESHIP);
    sdshgn_add_battleship_hull(ship_template);
    sdshgn_skip_random();  // without this unused number, each seed would make other ships
    sdshgn_choose_wing(ship_template, ship_template.top_wings[0]);
    sdshgn_add_wing_pair(ship_template, ship_template.top_wings, SDSH_TOP_WING, SDSHGN_WING_ENGINES);
    ship_template.bottom_wings[0] = ship_template.top_wings[0];
    sdshgn_add_wing_pair(ship_template, ship_template.bottom_wings, SDSH_BOTTOM_WING,
                         SDSHGN_SECOND_WING_ENGINES);
    sdshgn_finish_hull(ship_template);
}
