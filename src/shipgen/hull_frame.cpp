// The parts that hulls of all families are made of.
#include <cmath>

#include "base/maths.h"
#include "device/picture/bmp_list.h"
#include "mesh/vertices.h"
#include "shipgen/hulls_local.h"
#include "shipgen/sys_ship_engine_design.h"
#include "shipgen/sys_ship_weapon_design.h"

int sdshgn_draw(int n) {
    return mt_rand() % n;
}

// ---- engines

void sdshgn_start_hull(SDSHT_ship_temp& t, float base_z) {
    constexpr int NEW_SHIP_SKINS = 6;
    sdsh_clear_design_params(t);
    t.hull_texture = uint32_t(BM_SHIP_SKIN_SLOT + sdshgn_draw(NEW_SHIP_SKINS));
    t.ship.skin = BM_SHIP_SKIN_SLOT + sdshwn_texture_map;
    t.segments = 10;
    t.base_z = base_z;
}

void sdshgn_make_engines(SDSHT_ship_temp& t, const SDSHGNT_engines& sizes) {
    sdshen_set_exhaust_meshes(t);
    t.engine = {0, sizes.width, sizes.length, 0, INT_NO_MODEL, 1};
    sdshen_create_engine_mesh(t, t.engine);
    t.booster = {0, sizes.booster_width, sizes.booster_length, 0, INT_NO_MODEL, 1};
    sdshen_create_engine_mesh(t, t.booster);
    SDSHENT_retro_engine& retro = t.retros[0] = {};
    retro.kind = 5;
    retro.width = sizes.retro_width;
    retro.length = sizes.retro_length;
    retro.damage_limit = 1;
    sdshen_create_retro_engine_mesh(t, retro);
}

const SDSHENT_engine_cluster& sdshgn_add_main_engines(SDSHT_ship_temp& t, int cluster) {
    SDSHENT_engine_cluster& engines = t.clusters[cluster];
    engines.z = t.base_z;
    engines.layout = sdshgn_draw(4);
    sdshen_create_engine_cluster(t, engines);
    return engines;
}

void sdshgn_add_side_pods(SDSHT_ship_temp& t, const MTT_vector& position) {
    constexpr int LEFT_POD = 10, RIGHT_POD = 20;
    SDSHENT_engine_cluster &left = t.clusters[0], &right = t.clusters[1];
    left.layout = LEFT_POD;
    left.x = position.x;
    left.y = position.y;
    left.z = position.z;
    left.strut_z = t.base_z + sdsh_find_ship_type(t.type).pod_strut;
    sdshen_create_engine_cluster(t, left);
    right = left;
    right.layout = RIGHT_POD;
    right.x = -left.x;
    sdshen_create_engine_cluster(t, right);
}

void sdshgn_add_retro_engines(SDSHT_ship_temp& t) {
    const MTT_vector& offset = t.retros[0].offset;
    const double z = sdshgn_det_front(t, 3) - fabs(t.fuselage.top_mount_z);
    sdshen_add_retro_engines(t, {t.fuselage.width[1] + offset.x, offset.y, float(z + offset.z)});
}

// ---- hull

using Ring = SDSHGNT_ring;

Ring sdshgn_find_ring(const SDT_cyl_comp& part, int i) {
    return {part.width[i], part.height[i], part.depth[i]};
}
static Ring ring_of(const SDSHENT_engine_cluster& engines) {
    return {engines.half_width, engines.up_height, engines.down_height};
}
constexpr Ring FIGHTER_NOSE = {2.5, 1.25, 2};

void sdshgn_set_rings(SDT_cyl_comp& part, const Ring& front, const Ring& middle, const Ring& rear) {
    const Ring* rings[] = {&front, &middle, &rear};
    for (int i = 0; i < 3; ++i) sdshpt_set_ring(part, i, rings[i]->width, rings[i]->up, rings[i]->down);
}

Ring sdshgn_draw_middle(const Ring& rear, double up_factor) {
    const double width = rear.width * (10 + sdshgn_draw(12)) / 10;
    const double up = rear.up * (12 + sdshgn_draw(6)) / 10 * up_factor;
    return {width, up, rear.down * (12 + sdshgn_draw(10)) / 10};
}

void sdshgn_start_part(const SDSHT_ship_temp& t, SDT_cyl_comp& part, int32_t profile, int32_t distortion) {
    part = {};
    part.segments = t.segments;
    part.type = profile;
    part.distortion = distortion;
}

double sdshgn_det_front(const SDSHT_ship_temp& t, int fuselages) {
    double z = t.base_z;
    for (const SDT_cyl_comp* part : {&t.fuselage, &t.fuselage2, &t.fuselage3, &t.fuselage4})
        if (fuselages-- > 0) z += part->length;
    return z;
}

void sdshgn_add_fuselage(SDSHT_ship_temp& t, SDT_cyl_comp& part) {
    part.z = float(sdshgn_det_front(t));
    if (sdshpt_build_part(t, part)) return;
    const int comp = sdshpt_add_part(t, SDSH_FUSELAGE, part);
    sdshwp_add_turret_mount(t, part, comp);
    sdshwp_plan_hull_mounts(t, part, comp);
    sdshpt_finish_part(t, comp);
}

void sdshgn_add_fighter_fuselage(SDSHT_ship_temp& t, const SDSHENT_engine_cluster& engines) {
    SDT_cyl_comp& part = t.fuselage;
    sdshgn_start_part(t, part, 10, SD_WIDTH);
    const Ring rear = ring_of(engines);
    sdshgn_set_rings(part, FIGHTER_NOSE, sdshgn_draw_middle(rear), rear);
    sdshpt_set_length(part, double(t.booster.length) * (22 + sdshgn_draw(18)) / 10);
    sdshgn_add_fuselage(t, part);
}

void sdshgn_add_nosed_fuselage(SDSHT_ship_temp& t, SDT_cyl_comp& part,
                               const SDSHENT_engine_cluster& engines) {
    sdshgn_start_part(t, part, 15, SD_WIDTH_LENGTH);
    part.suppress_top = 1;
    const Ring rear = ring_of(engines);
    sdshgn_set_rings(part, FIGHTER_NOSE, sdshgn_draw_middle(rear), rear);
    sdshpt_set_length(part, double(t.booster.length) * (22 + sdshgn_draw(18)) / 10);
    sdshgn_add_fuselage(t, part);
}

void sdshgn_add_fuselage_row(SDSHT_ship_temp& t, const SDSHENT_engine_cluster& engines, int count,
                             SDSHGNT_waist waist) {
    SDT_cyl_comp& main = t.fuselage;
    sdshgn_start_part(t, main, 11, SD_WIDTH_LENGTH);
    const Ring end = ring_of(engines);
    sdshgn_set_rings(main, end, sdshgn_draw_middle(end, 1.2), end);
    const double length = t.booster.length * (22 + sdshgn_draw(18)) / 10 * 0.5;
    main.length = float(length);
    main.top_length = float(1.2 * main.length);
    main.bottom_length = float(0.75 * main.length);
    sdshgn_add_fuselage(t, main);

    const Ring front = {0.8 * end.width, end.up, 1.1 * end.down};
    for (SDT_cyl_comp* part : {&t.fuselage2, &t.fuselage3}) {
        if (--count <= 0) break;
        sdshgn_start_part(t, *part, 11, SD_WIDTH_LENGTH);
        sdshgn_set_rings(*part, front, sdshgn_find_ring(main, 1), waist == SDSHGN_TWO_WAISTS ? front : end);
        part->length = main.length;
        part->top_length = main.top_length;
        part->bottom_length = main.bottom_length;
        sdshgn_add_fuselage(t, *part);
    }
}

// A loop from the rear of the fuselage to its underside or, with the flag, the other way round, and a long
// spike from there to the front.
void sdshgn_add_tails(SDSHT_ship_temp& t) {
    t.tail_flip = uint8_t(sdshgn_draw(2));
    const Ring rear = sdshgn_find_ring(t.fuselage, 2);
    const double loop = 2 * rear.down, side = t.tail_flip ? -1 : 1;

    SDT_cyl_comp& upper = t.upper_tail;
    sdshgn_start_part(t, upper, 30, SD_TAPER);
    sdshgn_set_rings(upper, rear * 0.6, rear, rear);
    sdshpt_set_length(upper, t.fuselage.length);
    upper.bend_x_angle = 180'000;
    upper.bend_x_anticlockwise = !t.tail_flip;
    upper.bend_x_radius = float(loop);
    upper.z_angle = 180'000;
    upper.y = float(side * loop);
    upper.z = t.base_z;
    sdshpt_add_cylinder(t, SDSH_UPPER_TAIL, upper);

    SDT_cyl_comp& lower = t.lower_tail;
    sdshgn_start_part(t, lower, 30, SD_TAPER);
    sdshgn_set_rings(lower, {0, 0, 0}, sdshgn_find_ring(upper, 0), sdshgn_find_ring(upper, 0));
    sdshpt_set_length(lower, 3.0 * t.fuselage.length);
    lower.z_angle = 180'000;
    lower.y = float(side * 2 * loop);
    lower.z = lower.length + t.base_z;
    if (sdshpt_build_part(t, lower)) return;
    const int comp = sdshpt_add_part(t, SDSH_LOWER_TAIL, lower);
    sdshwp_add_hull_gun_mount(t, lower, comp);
    sdshpt_finish_part(t, comp);
}

void sdshgn_add_neck(SDSHT_ship_temp& t) {
    SDT_cyl_comp& neck = t.neck;
    sdshgn_start_part(t, neck, 30, SD_TAPER);
    const Ring rear = sdshgn_find_ring(t.fuselage, 0);
    sdshgn_set_rings(neck, rear * 0.6, rear, rear);
    sdshpt_set_length(neck, double(t.fuselage.length) * (2 + sdshgn_draw(8)) / 10);
    neck.y_skew = float(neck.length / 2.0 * sdshgn_draw(5) / 5);
    neck.z = float(sdshgn_det_front(t) + neck.length);
    sdshpt_add_cylinder(t, SDSH_NECK, neck);
}

void sdshgn_add_cockpit(SDSHT_ship_temp& t, bool with_bridge) {
    SDT_cyl_comp& cockpit = t.cockpit;
    sdshgn_start_part(t, cockpit, 40, SD_WIDTH_LENGTH);
    cockpit.suppress_top = 1;
    const Ring hull = sdshgn_find_ring(t.fuselage, 1), neck = sdshgn_find_ring(t.neck, 0);
    sdshgn_set_rings(cockpit, {0.5 * hull.width, 0.6 * hull.up, 0.5 * hull.down},
                     {0.4 * hull.width, 1.3 * neck.up, 1.2 * neck.down}, neck);
    sdshpt_set_length(cockpit, 0.4 * t.fuselage.length);
    while (2 * cockpit.width[1] < cockpit.length) {  // no needles
        cockpit.width[1] = float(cockpit.width[1] * 1.1);
        cockpit.height[1] = float(cockpit.height[1] * 1.05);
        cockpit.depth[1] = float(cockpit.depth[1] * 1.05);
    }
    cockpit.y = t.neck.y_skew;
    cockpit.z = float(sdshgn_det_front(t) + t.neck.length + cockpit.length);
    if (sdshpt_build_part(t, cockpit)) return;
    if (with_bridge) {
        sdshpt_set_bridge_defaults(t);
        sdshpt_add_bridge(t);
    }
    sdshpt_finish_part(t, sdshpt_add_part(t, SDSH_COCKPIT, cockpit));
}

void sdshgn_add_bridge_tower(SDSHT_ship_temp& t, const SDT_cyl_comp& fuselage) {
    SDT_cyl_comp& tower = t.bridge;
    sdshgn_start_part(t, tower, 62, SD_WIDTH);
    tower.suppress_top = tower.suppress_bottom = 1;
    tower.wrap_texture = 0;
    const double width = 0.75 * fuselage.width[1], up = fuselage.height[1];
    const Ring ring = {width, 0.3 * width, 0.5 * width};
    sdshgn_set_rings(tower, ring, ring, ring);
    sdshpt_set_length(tower, 0.6 * up);
    tower.x_angle = 90'000;
    tower.y = float(-0.8 * up);
    tower.z = float(fuselage.z - 0.75 * fuselage.length);
    if (sdshpt_build_part(t, tower)) return;
    const int comp = sdshpt_add_part(t, SDSH_BRIDGE, tower);
    sdsh_add_tower_top(t);
    sdshpt_finish_part(t, comp);
}

void sdshgn_finish_hull(SDSHT_ship_temp& t) {
    sdsh_det_ship_radius(t);
    t.ship.size = t.hull_radius;
    if (t.cockpit.type != -1) t.ship.dock_point = {0, t.neck.y_skew, t.cockpit.z};
}

// ---- wings

void sdshgn_draw_wing(const SDSHT_ship_temp& t, SDT_wing_comp& wing) {
    wing = {};
    wing.wing_type = sdshgn_draw(SD_WING_TYPES);
    wing.span = float((double(t.fuselage.length) + t.neck.length) * (30 + sdshgn_draw(10)) / 40);
    wing.chord = fabsf(t.fuselage.top_mount_z - t.fuselage.bottom_mount_z);
}

void sdshgn_draw_wing_bends(SDT_wing_comp& wing) {
    wing.middle_raise = float(-(sdshgn_draw(40) / 10.0) * 0.25);
    wing.tip_raise = float(sdshgn_draw(50) / 10.0 * 0.25);
    wing.angle = sdshgn_draw(20'000);
}

static void add_wing(SDSHT_ship_temp& t, SDT_wing_comp& wing, uint32_t type, SDSHENT_engine_cluster* engines,
                     int32_t layout) {
    if (engines) {
        engines->layout = layout;
        sdshen_create_engine_cluster(t, *engines);
    }
    if (sdshpt_build_part(t, wing)) return;
    const int comp = sdshpt_add_part(t, type, wing);
    sdsh_add_wing_gun_mount(t, wing, comp);
    sdshpt_finish_part(t, comp);
    if (engines) sdshen_add_wing_engine(t, wing, *engines);
}

void sdshgn_add_wing_pair(SDSHT_ship_temp& t, SDT_wing_comp* pair, uint32_t right_type, uint32_t left_type,
                          int cluster) {
    constexpr int32_t RIGHT_ENGINES = 50, LEFT_ENGINES = 60;
    const bool engines = cluster != SDSHGN_NO_ENGINES;
    add_wing(t, pair[0], right_type, engines ? &t.clusters[cluster] : nullptr, RIGHT_ENGINES);
    pair[1] = pair[0];
    pair[1].mirror = 1;
    pair[1].x = -pair[0].x;
    add_wing(t, pair[1], left_type, engines ? &t.clusters[cluster + 1] : nullptr, LEFT_ENGINES);
}

void sdshgn_add_top_wings(SDSHT_ship_temp& t, int cluster) {
    SDT_wing_comp& wing = t.top_wings[0];
    sdshgn_draw_wing(t, wing);
    sdshgn_draw_wing_bends(wing);
    wing.x = float(t.fuselage.width[1] * 7 / 8.0);
    wing.z = float(sdshgn_det_front(t, 2) - fabs(t.fuselage.top_mount_z));
    sdshgn_add_wing_pair(t, t.top_wings, SDSH_TOP_WING, SDSH_TOP_WING, cluster);
}

void sdshgn_add_bottom_wings(SDSHT_ship_temp& t, int cluster) {
    if (sdshgn_draw(3) == 0) return;
    SDT_wing_comp& wing = t.bottom_wings[0] = t.top_wings[0];
    wing.wing_type = sdshgn_draw(SD_WING_TYPES);
    wing.span = float(double(wing.span) * (20 + sdshgn_draw(10)) / 40);
    sdshgn_draw_wing_bends(wing);
    wing.angle = MT_TURN - 20'000 - wing.angle;
    sdshgn_add_wing_pair(t, t.bottom_wings, SDSH_BOTTOM_WING, SDSH_BOTTOM_WING, cluster);
}

void sdshgn_add_fixed_wings(SDSHT_ship_temp& t) {
    const int engines = sdsh_find_ship_type(t.type).wing_engines;
    sdshgn_add_top_wings(t, engines ? 1 : SDSHGN_NO_ENGINES);
    sdshgn_add_bottom_wings(t, engines == 4 ? 3 : SDSHGN_NO_ENGINES);
}

void sdshgn_add_extra_wings(SDSHT_ship_temp& t) {
    if (sdsh_find_ship_type(t.type).extra_wings) sdshgn_add_top_wings(t);
}

// ---- most of a ship

void sdshgn_build_fighter(SDSHT_ship_temp& t) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_FIGHTER);
    sdshgn_add_fighter_fuselage(t, sdshgn_add_main_engines(t));
    sdshgn_add_retro_engines(t);
    sdshgn_add_neck(t);
    sdshgn_add_cockpit(t, false);
    sdshpt_create_leg_pair(t, SDSH_FRONT_LEGS, 0);
}

void sdshgn_build_freighter(SDSHT_ship_temp& t, SDSHGNT_waist waist) {
    sdshgn_start_hull(t, -6);
    sdshgn_make_engines(t, SDSHGN_FREIGHTER);
    sdshgn_add_fuselage_row(t, sdshgn_add_main_engines(t), 2, waist);
    sdshgn_add_retro_engines(t);
    sdshgn_add_neck(t);
    sdshgn_add_cockpit(t, true);
    sdshgn_add_freighter_legs(t);
}

void sdshgn_add_freighter_legs(SDSHT_ship_temp& t) {
    sdshpt_create_leg_pair(t, SDSH_FRONT_LEGS, t.fuselage2.length);
    sdshpt_create_leg_pair(t, SDSH_REAR_LEGS, 0);
}

void sdshgn_add_battleship_hull(SDSHT_ship_temp& t, int cluster) {
    sdshgn_add_fuselage_row(t, sdshgn_add_main_engines(t, cluster), 3, SDSHGN_TWO_WAISTS);
    sdshgn_add_retro_engines(t);
    sdshgn_add_neck(t);
    sdshgn_add_cockpit(t, true);
}
