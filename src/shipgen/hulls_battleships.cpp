// hulls_battleships.cpp: generators for battleships with fixed wings.
#include "shipgen/hulls_local.h"

void sdshgn_create_battleship(SDSHT_ship_temp& ship_template) {
    constexpr int FUSELAGES = 3;  // without the foremost fuselage, which has a nose and is added separately
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_BATTLESHIP);
    sdshgn_skip_random();
    sdshgn_add_side_pods(ship_template, {.x = -40, .y = -16, .z = ship_template.base_z - 2.5f});
    const SDSHENT_engine_cluster& engines =
        sdshgn_add_main_engines(ship_template, SDSHGN_MAIN_ENGINES_BETWEEN_PODS);
    sdshgn_add_fuselage_row(ship_template, engines, FUSELAGES, SDSHGN_TWO_WAISTS);
    sdshgn_add_nosed_fuselage(ship_template, ship_template.fuselage4, engines);
    sdshgn_add_bridge_tower(ship_template, ship_template.fuselage4);
    sdshgn_add_retro_engines(ship_template);
    sdshgn_add_top_wings(ship_template);
    sdshgn_add_bottom_wings(ship_template);
    // Without a cockpit the docking point stays at the ship's centre until the ship is built from its
    // template.
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_wing_engine_battleship(SDSHT_ship_temp& ship_template) {
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_BATTLESHIP);
    sdshgn_add_battleship_hull(ship_template);
    sdshgn_skip_random();
    sdshgn_choose_wing(ship_template, ship_template.top_wings[0]);
    sdshgn_add_wing_pair(ship_template, ship_template.top_wings, SDSH_TOP_WING, SDSHGN_WING_ENGINES);
    // The bottom wings lie at the same place as the top wings.
    ship_template.bottom_wings[0] = ship_template.top_wings[0];
    sdshgn_add_wing_pair(ship_template, ship_template.bottom_wings, SDSH_BOTTOM_WING,
                         SDSHGN_SECOND_WING_ENGINES);
    sdshgn_finish_hull(ship_template);
}
