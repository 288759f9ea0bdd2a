// Rotor craft: two rotors of two blades turn about the ship's long axis, with engines under every blade.
#include "shipgen/hulls_local.h"

static void add_rotors(SDSHT_ship_temp& t) {
    // Counter rotors turn against each other, the others together, a quarter turn apart.
    const uint32_t second =
        sdsh_find_ship_type(t.type).moving_wings == SDSH_COUNTER_ROTORS ? SDSH_ROTOR + 1 : SDSH_ROTOR + 2;
    sdshgn_draw_wing(t, t.rotors[0]);
    sdshgn_add_wing_pair(t, t.rotors, SDSH_ROTOR, SDSH_ROTOR, 1);
    t.rotors2[0] = t.rotors[0];
    sdshgn_add_wing_pair(t, t.rotors2, second, second, 3);
}

void sdshgn_create_small_rotor_fighter(SDSHT_ship_temp& t) {
    sdshgn_build_fighter(t);
    add_rotors(t);
    sdshgn_add_extra_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_large_rotor_freighter(SDSHT_ship_temp& t) {
    sdshgn_build_freighter(t, SDSHGN_TWO_WAISTS);
    add_rotors(t);
    sdshgn_add_extra_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_rotor_battleship(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_BATTLESHIP);
    sdshgn_add_battleship_hull(t);
    add_rotors(t);
    sdshgn_finish_hull(t);
}
