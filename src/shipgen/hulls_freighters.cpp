// Large freighters, and the train that runs through cities.
#include "mesh/vertices.h"
#include "shipgen/hulls_local.h"

void sdshgn_create_single_fuselage_freighter(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_BATTLESHIP);
    t.retros[0].offset = {-4, 0, 7};
    sdshgn_add_nosed_fuselage(t, t.fuselage, sdshgn_add_main_engines(t));
    sdshgn_add_bridge_tower(t, t.fuselage);
    sdshgn_add_retro_engines(t);
    t.ship.dock_point = {0, 0, t.fuselage.z};
    sdshgn_finish_hull(t);
}

void sdshgn_create_triple_hull_freighter(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_BATTLESHIP);
    sdshgn_add_side_pods(t, {-40, -16, t.base_z - 2.5f});
    sdshgn_add_battleship_hull(t, 2);
    sdshgn_finish_hull(t);
}

void sdshgn_create_atmos_freighter(SDSHT_ship_temp& t) {
    sdshgn_build_freighter(t);
    sdshgn_add_fixed_wings(t);
    sdshgn_finish_hull(t);
}

void sdshgn_create_tailed_atmos_freighter(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_FREIGHTER);
    sdshgn_add_side_pods(t, {-20, -12, t.base_z - 2.5f});
    sdshgn_add_fuselage_row(t, t.clusters[0], 2, SDSHGN_ONE_WAIST);
    sdshgn_add_retro_engines(t);
    sdshgn_add_tails(t);
    sdshgn_add_neck(t);
    sdshgn_add_cockpit(t, true);
    sdshgn_add_freighter_legs(t);
    sdshgn_add_top_wings(t, sdsh_find_ship_type(t.type).wing_engines ? 3 : SDSHGN_NO_ENGINES);
    sdshgn_add_bottom_wings(t);
    sdshgn_finish_hull(t);
}

// ---- the train: a coach and its cab, without engines

static void add_cab(SDSHT_ship_temp& t) {
    constexpr int COACH_SIDE = -149;  // texels from the cockpit cell: the cab looks like the coach
    SDT_cyl_comp& cab = t.cockpit;
    sdshgn_start_part(t, cab, 40, SD_WIDTH_LENGTH);
    cab.suppress_top = 1;
    const SDSHGNT_ring front = sdshgn_find_ring(t.fuselage, 0), middle = sdshgn_find_ring(t.fuselage, 1);
    sdshgn_set_rings(cab, {0.5 * middle.width, 0.6 * middle.up, 0.5 * middle.down},
                     {middle.width, 1.3 * front.up, 1.2 * front.down}, front);
    sdshpt_set_length(cab, 0.4 * t.fuselage.length);
    cab.z = float(sdshgn_det_front(t) + cab.length);
    if (sdshpt_build_part(t, cab)) return;
    sd_shift_face_tex_coords(sd_part_poly_def.face_count, sd_part_poly_def.faces, COACH_SIDE, 0);
    sdshpt_set_bridge_defaults(t);
    sdshpt_add_bridge(t);
    sdshpt_finish_part(t, sdshpt_add_part(t, SDSH_COCKPIT, cab));
}

void sdshgn_create_train(SDSHT_ship_temp& t) {
    constexpr SDSHGNT_ring END = {4, 3, 4};
    sdshgn_start_hull(t, -12);
    SDT_cyl_comp& coach = t.fuselage;
    sdshgn_start_part(t, coach, 30, SD_WIDTH);
    sdshgn_set_rings(coach, END, sdshgn_draw_middle(END), END);
    sdshpt_set_length(coach, 24.0 * (20 + sdshgn_draw(10)) / 10);
    sdshgn_add_fuselage(t, coach);
    add_cab(t);
    sdshgn_finish_hull(t);
}
