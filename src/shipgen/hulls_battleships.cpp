// Battleships without rotors.
#include "shipgen/hulls_local.h"

void sdshgn_create_battleship(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_BATTLESHIP);
    sdshgn_draw(1);
    sdshgn_add_side_pods(t, {-40, -16, t.base_z - 2.5f});
    const SDSHENT_engine_cluster& engines = sdshgn_add_main_engines(t, 2);
    sdshgn_add_fuselage_row(t, engines, 3, SDSHGN_TWO_WAISTS);
    sdshgn_add_nosed_fuselage(t, t.fuselage4, engines);
    sdshgn_add_bridge_tower(t, t.fuselage4);
    sdshgn_add_retro_engines(t);
    sdshgn_add_top_wings(t);
    sdshgn_add_bottom_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_wing_engine_battleship(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_BATTLESHIP);
    sdshgn_add_battleship_hull(t);
    sdshgn_draw(1);
    sdshgn_draw_wing(t, t.top_wings[0]);
    sdshgn_add_wing_pair(t, t.top_wings, SDSH_TOP_WING, SDSH_TOP_WING, 1);
    t.bottom_wings[0] = t.top_wings[0];
    sdshgn_add_wing_pair(t, t.bottom_wings, SDSH_BOTTOM_WING, SDSH_BOTTOM_WING, 3);
    sdshgn_finish_hull(t);
}
