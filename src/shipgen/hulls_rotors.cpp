// hulls_rotors.cpp: generators for ships with two rotors. The rotors turn about the ship's long axis. Each
// rotor has two blades with engines under them.
#include "shipgen/hulls_local.h"

static void add_rotors(SDSHT_ship_temp& ship_template) {
    const uint32_t second_type = sdsh_find_ship_type(ship_template.type).moving_wings == SDSH_COUNTER_ROTORS
                                     ? SDSH_COUNTER_BLADE
                                     : SDSH_CROSSED_BLADE;
    sdshgn_choose_wing(ship_template, ship_template.rotors[0]);
    sdshgn_add_wing_pair(ship_template, ship_template.rotors, SDSH_ROTOR, SDSHGN_WING_ENGINES);
    ship_template.rotors2[0] = ship_template.rotors[0];
    sdshgn_add_wing_pair(ship_template, ship_template.rotors2, second_type, SDSHGN_SECOND_WING_ENGINES);
}

void sdshgn_create_small_rotor_fighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_fighter(ship_template);
    add_rotors(ship_template);
    sdshgn_add_extra_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_large_rotor_freighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_freighter(ship_template, SDSHGN_TWO_WAISTS);
    add_rotors(ship_template);
    sdshgn_add_extra_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_rotor_battleship(SDSHT_ship_temp& ship_template) {
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_BATTLESHIP);
    sdshgn_add_battleship_hull(ship_template);
    add_rotors(ship_template);
    sdshgn_finish_hull(ship_template);
}
