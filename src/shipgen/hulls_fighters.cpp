// Small fighters with fixed wings.
#include "shipgen/hulls_local.h"

void sdshgn_create_small_fighter(SDSHT_ship_temp& t) {
    sdshgn_build_fighter(t);
    sdshgn_add_fixed_wings(t);
    sdshgn_finish_hull(t);
}

// Deepest at the rear, where the tails grow.
static void add_tailed_fuselage(SDSHT_ship_temp& t) {
    SDT_cyl_comp& part = t.fuselage;
    sdshgn_start_part(t, part, 30, SD_WIDTH);
    const SDSHENT_engine_cluster& pod = t.clusters[0];
    const SDSHGNT_ring front = {pod.half_width, pod.up_height, pod.down_height};
    sdshgn_set_rings(part, front, sdshgn_draw_middle(front), {front.width, front.up, 2.5 * front.down});
    sdshpt_set_length(part, double(t.booster.length) * (20 + sdshgn_draw(10)) / 10);
    sdshgn_add_fuselage(t, part);
}

void sdshgn_create_small_tailed_fighter(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -12);
    SDSHGNT_engines sizes = SDSHGN_FIGHTER;
    sizes.booster_length = 4.5f;
    sdshgn_make_engines(t, sizes);
    sdshgn_add_side_pods(t, {-4, -1, -14.5f});
    add_tailed_fuselage(t);
    sdshgn_add_retro_engines(t);
    sdshgn_add_tails(t);
    sdshgn_add_neck(t);
    sdshgn_add_cockpit(t, false);
    sdshpt_create_leg_pair(t, SDSH_FRONT_LEGS, 0);
    sdshgn_add_top_wings(t, sdsh_find_ship_type(t.type).wing_engines ? 3 : SDSHGN_NO_ENGINES);
    sdshgn_add_bottom_wings(t);
    sdshgn_finish_hull(t);
}
