// hulls_winged.cpp: generators for ships with wings on an upright fin, and for ships with wings that beat.
#include "shipgen/hulls_local.h"

// ---- wings on a fin

// Returns the point of the fin at which wings are attached.
static MTT_vector add_fin(SDSHT_ship_temp& ship_template) {
    MTT_vector wing_root = {0, 0, 0};
    SDT_wing_comp& fin = ship_template.fin;
    sdshgn_choose_wing(ship_template, fin);
    fin.angle = 90'000;    // sets the fin upright
    fin.rotate_first = 0;  // otherwise the fin would be turned twice, and lie flat
    if (sdshpt_build_part(ship_template, fin)) return wing_root;
    sdshpt_finish_part(ship_template, sdshpt_add_part(ship_template, SDSH_FIN, fin));
    sdsh_det_fin_wing_pos(fin, wing_root);
    return wing_root;
}

static void add_fin_wings(SDSHT_ship_temp& ship_template, const MTT_vector& root, int cluster) {
    SDT_wing_comp& wing = ship_template.fin_wings[0];
    sdshgn_choose_wing(ship_template, wing);
    sdshgn_bend_wing(wing);
    wing.x = root.x, wing.y = root.y, wing.z = root.z;
    sdshgn_add_wing_pair(ship_template, ship_template.fin_wings, SDSH_FIN_WING, cluster);
}

static void add_fin_and_wings(SDSHT_ship_temp& ship_template) {
    const int engines = sdsh_find_ship_type(ship_template.type).wing_engines;
    const MTT_vector root = add_fin(ship_template);
    if (engines == 4) sdshgn_skip_random();
    add_fin_wings(ship_template, root, engines == 4 ? SDSHGN_SECOND_WING_ENGINES : SDSHGN_NO_ENGINES);
    if (engines) sdshgn_skip_random();
    sdshgn_add_top_wings(ship_template, engines ? SDSHGN_WING_ENGINES : SDSHGN_NO_ENGINES);
    sdshgn_add_bottom_wings(ship_template);
}

void sdshgn_create_fin_wing_fighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_fighter(ship_template);
    add_fin_and_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_fin_wing_freighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_freighter(ship_template);
    add_fin_and_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

// ---- wings that beat, with engines under them

static void add_flapping_wings(SDSHT_ship_temp& ship_template) {
    sdshgn_skip_random();
    sdshgn_choose_wing(ship_template, ship_template.rotors[0]);
    sdshgn_add_wing_pair(ship_template, ship_template.rotors, SDSH_FLAPPING_WING, SDSH_LEFT_FLAPPING_WING,
                         SDSHGN_WING_ENGINES);
}

static void add_second_pair(SDSHT_ship_temp& ship_template) {
    if (sdsh_find_ship_type(ship_template.type).moving_wings != SDSH_FOUR_FLAP) return;
    ship_template.rotors2[0] = ship_template.rotors[0];
    // The types are swapped, so that this pair goes up while the first pair goes down.
    sdshgn_add_wing_pair(ship_template, ship_template.rotors2, SDSH_LEFT_FLAPPING_WING, SDSH_FLAPPING_WING,
                         SDSHGN_SECOND_WING_ENGINES);
}

static void add_outer_flaps(SDSHT_ship_temp& ship_template) {
    ship_template.rotors2[0] = ship_template.rotors[0];
    ship_template.rotors2[0].x = ship_template.rotors[0].span;  // at the tip of the inner wing
    sdshgn_add_wing_pair(ship_template, ship_template.rotors2, SDSH_RIGHT_WING_TIP, SDSH_LEFT_WING_TIP,
                         SDSHGN_SECOND_WING_ENGINES);
}

void sdshgn_create_flapping_fighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_fighter(ship_template);
    add_flapping_wings(ship_template);
    add_second_pair(ship_template);
    sdshgn_add_extra_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_flapping_freighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_freighter(ship_template);
    add_flapping_wings(ship_template);
    add_second_pair(ship_template);
    sdshgn_add_extra_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_joint_flap_fighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_fighter(ship_template);
    add_flapping_wings(ship_template);
    add_outer_flaps(ship_template);
    sdshgn_add_extra_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_joint_flap_freighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_freighter(ship_template);
    add_flapping_wings(ship_template);
    add_outer_flaps(ship_template);
    sdshgn_add_extra_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}
