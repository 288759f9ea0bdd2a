// Ships whose wings grow from a fin or flap.
#include "shipgen/hulls_local.h"

// ---- fins

static void add_fin(SDSHT_ship_temp& t, MTT_vector& wing_root) {
    SDT_wing_comp& fin = t.fin;
    sdshgn_draw_wing(t, fin);
    fin.angle = 90'000;
    fin.rotate_first = 0;
    if (sdshpt_build_part(t, fin)) return;
    sdshpt_finish_part(t, sdshpt_add_part(t, SDSH_FIN, fin));
    sdsh_det_fin_wing_pos(fin, wing_root);
}

static void add_fin_and_wings(SDSHT_ship_temp& t) {
    const int engines = sdsh_find_ship_type(t.type).wing_engines;
    MTT_vector root = {0, 0, 0};
    add_fin(t, root);
    if (engines == 4) sdshgn_draw(1);
    SDT_wing_comp& wing = t.fin_wings[0];
    sdshgn_draw_wing(t, wing);
    sdshgn_draw_wing_bends(wing);
    wing.x = root.x, wing.y = root.y, wing.z = root.z;
    sdshgn_add_wing_pair(t, t.fin_wings, SDSH_FIN_WING, SDSH_FIN_WING, engines == 4 ? 3 : SDSHGN_NO_ENGINES);

    if (engines) sdshgn_draw(1);
    sdshgn_add_top_wings(t, engines ? 1 : SDSHGN_NO_ENGINES);
    sdshgn_add_bottom_wings(t);
}

void sdshgn_create_fin_wing_fighter(SDSHT_ship_temp& t) {
    sdshgn_build_fighter(t);
    add_fin_and_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_fin_wing_freighter(SDSHT_ship_temp& t) {
    sdshgn_build_freighter(t);
    add_fin_and_wings(t);
    sdshgn_finish_hull(t);
}

// ---- flapping wings: all have engines

static void add_flapping_wings(SDSHT_ship_temp& t) {
    sdshgn_draw(1);
    sdshgn_draw_wing(t, t.rotors[0]);
    sdshgn_add_wing_pair(t, t.rotors, SDSH_FLAPPING_WING, SDSH_FLAPPING_WING + 1, 1);
}

static void add_second_pair(SDSHT_ship_temp& t) {  // of ships with four: it beats against the first
    if (sdsh_find_ship_type(t.type).moving_wings != SDSH_FOUR_FLAP) return;
    t.rotors2[0] = t.rotors[0];
    sdshgn_add_wing_pair(t, t.rotors2, SDSH_FLAPPING_WING + 1, SDSH_FLAPPING_WING, 3);
}

static void add_outer_flaps(SDSHT_ship_temp& t) {  // jointed to the tips of the first
    t.rotors2[0] = t.rotors[0];
    t.rotors2[0].x = t.rotors[0].span;
    sdshgn_add_wing_pair(t, t.rotors2, SDSH_FLAPPING_WING + 2, SDSH_FLAPPING_WING + 3, 3);
}

void sdshgn_create_flapping_fighter(SDSHT_ship_temp& t) {
    sdshgn_build_fighter(t);
    add_flapping_wings(t);
    add_second_pair(t);
    sdshgn_add_extra_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_flapping_freighter(SDSHT_ship_temp& t) {
    sdshgn_build_freighter(t);
    add_flapping_wings(t);
    add_second_pair(t);
    sdshgn_add_extra_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_joint_flap_fighter(SDSHT_ship_temp& t) {
    sdshgn_build_fighter(t);
    add_flapping_wings(t);
    add_outer_flaps(t);
    sdshgn_add_extra_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_joint_flap_freighter(SDSHT_ship_temp& t) {
    sdshgn_build_freighter(t);
    add_flapping_wings(t);
    add_outer_flaps(t);
    sdshgn_add_extra_wings(t);
    sdshgn_finish_hull(t);
}
