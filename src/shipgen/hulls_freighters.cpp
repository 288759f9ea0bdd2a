// hulls_freighters.cpp: generators for large freighters, and for the trains that run through cities.
#include "mesh/vertices.h"
#include "shipgen/hulls_local.h"

void sdshgn_create_single_fuselage_freighter(SDSHT_ship_temp& ship_template) {
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_BATTLESHIP);
    ship_template.retros[0].offset = {.x = -4, .y = 0, .z = 7};  // inwards and ahead of their usual position
    sdshgn_add_nosed_fuselage(ship_template, ship_template.fuselage, sdshgn_add_main_engines(ship_template));
    sdshgn_add_bridge_tower(ship_template, ship_template.fuselage);
    sdshgn_add_retro_engines(ship_template);
    // sdshgn_finish_hull only sets the docking point of ships with a cockpit.
    ship_template.ship.dock_point = {0, 0, ship_template.fuselage.z};
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_triple_hull_freighter(SDSHT_ship_temp& ship_template) {
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_BATTLESHIP);
    sdshgn_add_side_pods(ship_template, {.x = -40, .y = -16, .z = ship_template.base_z - 2.5f});
    sdshgn_add_battleship_hull(ship_template, SDSHGN_MAIN_ENGINES_BETWEEN_PODS);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_atmos_freighter(SDSHT_ship_temp& ship_template) {
    sdshgn_build_freighter(ship_template);
    sdshgn_add_fixed_wings(ship_template);
    sdshgn_finish_hull(ship_template);
}

void sdshgn_create_tailed_atmos_freighter(SDSHT_ship_temp& ship_template) {
    constexpr int FUSELAGES = 2;
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_FREIGHTER);
    sdshgn_add_side_pods(ship_template, {.x = -20, .y = -12, .z = ship_template.base_z - 2.5f});
    const SDSHENT_engine_cluster& left_pod = ship_template.clusters[SDSHGN_SIDE_PODS];
    sdshgn_add_fuselage_row(ship_template, left_pod, FUSELAGES, SDSHGN_ONE_WAIST);
    sdshgn_add_retro_engines(ship_template);
    sdshgn_add_tails(ship_template);
    sdshgn_add_neck(ship_template);
    sdshgn_add_cockpit(ship_template, SDSHGN_WITH_BRIDGE);
    sdshgn_add_freighter_legs(ship_template);
    sdshgn_add_wings_beside_pods(ship_template);
    sdshgn_finish_hull(ship_template);
}

// ---- trains for cities. They are built like ships without engines: the coach (a railway car) is the
// fuselage, and the driver's cab is the cockpit.

static void set_cab_shape(const SDSHT_ship_temp& ship_template, SDT_cyl_comp& cab) {
    sdshgn_start_part(ship_template, cab, SDSH_COCKPIT_PROFILE, SD_WIDTH_LENGTH);
    sdshpt_scale_front_like_middle(cab);
    const SDT_cyl_comp& coach = ship_template.fuselage;
    const SDSHGNT_cross_section coach_front = sdshgn_get_cross_section(coach, SDSH_FRONT),
                                coach_middle = sdshgn_get_cross_section(coach, SDSH_MIDDLE);
    // `front` has no effect unless the player reshapes the cab in the ship designer.
    const SDSHGNT_cross_section front = {0.5 * coach_middle.width, 0.6 * coach_middle.up,
                                         0.5 * coach_middle.down},
                                middle = {coach_middle.width, 1.3 * coach_front.up, 1.2 * coach_front.down};
    sdshgn_set_cross_sections(cab, front, middle, coach_front);
    sdshpt_set_length(cab, 0.4 * coach.length);
    cab.z = float(sdshgn_det_front(ship_template) + cab.length);
}

static void add_cab(SDSHT_ship_temp& ship_template) {
    SDT_cyl_comp& cab = ship_template.cockpit;
    set_cab_shape(ship_template, cab);
    if (sdshpt_build_part(ship_template, cab)) return;
    // Show the picture of a coach in place of that of a cockpit. In the train's texture, the two pictures are
    // this many pixels apart.
    constexpr int FROM_COCKPIT_TO_COACH = -149;
    sd_shift_face_tex_coords(sd_part_poly_def.face_count, sd_part_poly_def.faces, FROM_COCKPIT_TO_COACH, 0);
    // The roof of the cab is the same part as the bridge of larger ships.
    sdshpt_set_bridge_defaults(ship_template);
    sdshpt_add_bridge(ship_template);
    sdshpt_finish_part(ship_template, sdshpt_add_part(ship_template, SDSH_COCKPIT, cab));
}

void sdshgn_create_train(SDSHT_ship_temp& ship_template) {
    constexpr SDSHGNT_cross_section COACH_END = {4, 3, 4};
    constexpr float REAR_Z = -12;

    sdshgn_start_hull(ship_template, REAR_Z);
    SDT_cyl_comp& coach = ship_template.fuselage;
    sdshgn_start_part(ship_template, coach, SDSH_TUBE_PROFILE, SD_WIDTH);
    sdshgn_set_cross_sections(coach, COACH_END, sdshgn_random_middle(COACH_END), COACH_END);
    sdshpt_set_length(coach, 24.0 * (20 + sdshgn_random(10)) / 10);
    sdshgn_add_fuselage(ship_template, coach);
    add_cab(ship_template);
    sdshgn_finish_hull(ship_template);
}
