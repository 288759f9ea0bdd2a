// hulls_fighters.cpp: generators for small fighters with fixed wings.
#include "shipgen/hulls_local.h"

void sdshgn_create_small_fighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_fighter(ship_template);
    sdshgn_add_fixed_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

// The rear end of the fuselage, where the tails begin, reaches far down.
static void add_tailed_fuselage(SDSHT_ship_temp& ship_template) {
    SDT_cyl_comp& part = ship_template.fuselage;
    sdshgn_start_part(ship_template, part, SDSH_TUBE_PROFILE, SD_WIDTH);
    const SDSHENT_engine_cluster& pod = ship_template.clusters[SDSHGN_SIDE_PODS];
    const SDSHGNT_cross_section front = {pod.half_width, pod.up_height, pod.down_height};
    sdshgn_set_cross_sections(part, front, sdshgn_random_middle(front),
                              {front.width, front.up, 2.5 * front.down});
    sdshpt_set_length(part, double(ship_template.booster.length) * (20 + sdshgn_random(10)) / 10);
    sdshgn_add_fuselage(ship_template, part);
}

void sdshgn_create_small_tailed_fighter(SDSHT_ship_temp& ship_template) {
    constexpr float REAR_Z = -12;  // further back than on most ships, whose rear end is at -6
    sdshgn_start_hull(ship_template, REAR_Z);
    SDSHGNT_engines sizes = SDSHGN_FIGHTER;
    sizes.booster_length = 4.5f;
    sdshgn_make_engines(ship_template, sizes);
    sdshgn_add_side_pods(ship_template, {.x = -4, .y = -1, .z = REAR_Z - 2.5f});
    add_tailed_fuselage(ship_template);
    sdshgn_add_retro_engines(ship_template);
    sdshgn_add_tails(ship_template);
    sdshgn_add_neck(ship_template);
    sdshgn_add_cockpit(ship_template, SDSHGN_NO_BRIDGE);
    sdshpt_create_leg_pair(ship_template, SDSH_FRONT_LEGS);  // the only pair of landing legs
    sdshgn_add_wings_beside_pods(ship_template);
    sdshgn_finish_hull(ship_template);
}
