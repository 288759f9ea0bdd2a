// hull_frame.cpp: builds the parts that ships of all types have: engines, fuselages, tails, cockpits and
// wings.
#include <cmath>

#include "base/maths.h"
#include "device/picture/bmp_list.h"
#include "mesh/vertices.h"
#include "shipgen/hulls_local.h"
#include "shipgen/sys_ship_engine_design.h"
#include "shipgen/sys_ship_weapon_design.h"

int sdshgn_random(int n) {
    return mt_rand() % n;
}

// ---- engines

void sdshgn_start_hull(SDSHT_ship_temp& ship_template, float base_z) {
    constexpr int NEW_SHIP_SKINS = 6;
    sdsh_clear_design_params(ship_template);
    // Nobody sees hull_texture, because ships are drawn with `skin`. But the random number must be drawn:
    // those after it depend on it.
    ship_template.hull_texture = uint32_t(BM_SHIP_SKIN_SLOT + sdshgn_random(NEW_SHIP_SKINS));
    ship_template.ship.skin = BM_SHIP_SKIN_SLOT + sdshwn_texture_map;
    ship_template.segments = 10;
    ship_template.base_z = base_z;
}

void sdshgn_make_engines(SDSHT_ship_temp& ship_template, const SDSHGNT_engines& sizes) {
    // Nothing reads the field `kind` of engines: it is only stored in ship files.
    constexpr uint32_t PLACEHOLDER = 1;  // the engines get their damage limits when the ship is complete
    sdshen_set_exhaust_meshes(ship_template);
    ship_template.engine = {.kind = 0,
                            .width = sizes.width,
                            .length = sizes.length,
                            .radius = 0,
                            .mesh = INT_NO_MODEL,
                            .damage_limit = PLACEHOLDER};
    sdshen_create_engine_mesh(ship_template, ship_template.engine);
    ship_template.booster = {.kind = 0,
                             .width = sizes.booster_width,
                             .length = sizes.booster_length,
                             .radius = 0,
                             .mesh = INT_NO_MODEL,
                             .damage_limit = PLACEHOLDER};
    sdshen_create_engine_mesh(ship_template, ship_template.booster);
    SDSHENT_retro_engine& retro = ship_template.retros[0] = {};
    retro.kind = 5;
    retro.width = sizes.retro_width;
    retro.length = sizes.retro_length;
    retro.damage_limit = PLACEHOLDER;
    sdshen_create_retro_engine_mesh(ship_template, retro);
}

const SDSHENT_engine_cluster& sdshgn_add_main_engines(SDSHT_ship_temp& ship_template, int cluster) {
    constexpr int REAR_LAYOUTS = 4;  // the layouts 0 to 3 are behind the fuselage
    SDSHENT_engine_cluster& engines = ship_template.clusters[cluster];
    engines.z = ship_template.base_z;
    engines.layout = sdshgn_random(REAR_LAYOUTS);
    sdshen_create_engine_cluster(ship_template, engines);
    return engines;
}

void sdshgn_add_side_pods(SDSHT_ship_temp& ship_template, const MTT_vector& position) {
    SDSHENT_engine_cluster &left = ship_template.clusters[SDSHGN_SIDE_PODS],
                           &right = ship_template.clusters[SDSHGN_SIDE_PODS + 1];
    left.layout = SDSHEN_LEFT_POD;
    left.x = position.x;
    left.y = position.y;
    left.z = position.z;
    left.strut_z = ship_template.base_z + sdsh_find_ship_type(ship_template.type).pod_strut;
    sdshen_create_engine_cluster(ship_template, left);
    right = left;
    right.layout = SDSHEN_RIGHT_POD;
    right.x = -left.x;
    sdshen_create_engine_cluster(ship_template, right);
}

void sdshgn_add_retro_engines(SDSHT_ship_temp& ship_template) {
    const MTT_vector& offset = ship_template.retros[0].offset;
    const SDT_cyl_comp& fuselage = ship_template.fuselage;  // the second and third are as wide as this one
    const double front = sdshgn_det_front(ship_template, 3);
    const double z = front - fabs(fuselage.top_mount_z);  // z of the attachment point near the front
    sdshen_add_retro_engines(ship_template,
                             {fuselage.width[SDSH_MIDDLE] + offset.x, offset.y, float(z + offset.z)});
}

// ---- hull

using Cross_section = SDSHGNT_cross_section;

Cross_section sdshgn_get_cross_section(const SDT_cyl_comp& part, int which) {
    return {part.width[which], part.height[which], part.depth[which]};
}
static Cross_section cross_section_of(const SDSHENT_engine_cluster& engines) {
    return {engines.half_width, engines.up_height, engines.down_height};
}
constexpr Cross_section FIGHTER_NOSE = {2.5, 1.25, 2};

void sdshgn_set_cross_sections(SDT_cyl_comp& part, const Cross_section& front, const Cross_section& middle,
                               const Cross_section& rear) {
    const Cross_section* sections[] = {&front, &middle, &rear};
    for (int i = SDSH_FRONT; i <= SDSH_REAR; ++i)
        sdshpt_set_cross_section(part, i, sections[i]->width, sections[i]->up, sections[i]->down);
}

Cross_section sdshgn_random_middle(const Cross_section& rear, double up_factor) {
    const double width = rear.width * (10 + sdshgn_random(12)) / 10;
    const double up = rear.up * (12 + sdshgn_random(6)) / 10 * up_factor;
    return {width, up, rear.down * (12 + sdshgn_random(10)) / 10};
}

void sdshgn_start_part(const SDSHT_ship_temp& ship_template, SDT_cyl_comp& part, int32_t profile,
                       int32_t distortion) {
    part = {};
    part.segments = ship_template.segments;
    part.type = profile;
    part.distortion = distortion;
}

double sdshgn_det_front(const SDSHT_ship_temp& ship_template, int count) {
    double z = ship_template.base_z;
    for (const SDT_cyl_comp* part : {&ship_template.fuselage, &ship_template.fuselage2,
                                     &ship_template.fuselage3, &ship_template.fuselage4})
        if (count-- > 0) z += part->length;  // length 0: the ship doesn't have this fuselage
    return z;
}

void sdshgn_add_fuselage(SDSHT_ship_temp& ship_template, SDT_cyl_comp& part) {
    part.z = float(sdshgn_det_front(ship_template));  // the length of `part` counts, too
    if (sdshpt_build_part(ship_template, part)) return;
    const int comp = sdshpt_add_part(ship_template, SDSH_FUSELAGE, part);
    sdshwp_add_turret_mount(ship_template, part, comp);  // adds a heavy mount, in spite of its name
    sdshwp_plan_hull_mounts(ship_template, part, comp);
    sdshpt_finish_part(ship_template, comp);
}

void sdshgn_add_fighter_fuselage(SDSHT_ship_temp& ship_template, const SDSHENT_engine_cluster& engines) {
    SDT_cyl_comp& part = ship_template.fuselage;
    sdshgn_start_part(ship_template, part, SDSH_FIGHTER_HULL_PROFILE, SD_WIDTH);
    const Cross_section rear = cross_section_of(engines);
    sdshgn_set_cross_sections(part, FIGHTER_NOSE, sdshgn_random_middle(rear), rear);
    sdshpt_set_length(part, double(ship_template.booster.length) * (22 + sdshgn_random(18)) / 10);
    sdshgn_add_fuselage(ship_template, part);
}

void sdshgn_add_nosed_fuselage(SDSHT_ship_temp& ship_template, SDT_cyl_comp& part,
                               const SDSHENT_engine_cluster& engines) {
    sdshgn_start_part(ship_template, part, SDSH_NOSED_HULL_PROFILE, SD_WIDTH_LENGTH);
    sdshpt_scale_front_like_middle(part);
    const Cross_section rear = cross_section_of(engines);
    // FIGHTER_NOSE has no effect unless the player reshapes the fuselage in the ship designer.
    sdshgn_set_cross_sections(part, FIGHTER_NOSE, sdshgn_random_middle(rear), rear);
    sdshpt_set_length(part, double(ship_template.booster.length) * (22 + sdshgn_random(18)) / 10);
    sdshgn_add_fuselage(ship_template, part);
}

static void add_rearmost_of_row(SDSHT_ship_temp& ship_template, const Cross_section& end) {
    SDT_cyl_comp& main = ship_template.fuselage;
    sdshgn_start_part(ship_template, main, SDSH_LARGE_HULL_PROFILE, SD_WIDTH_LENGTH);
    // The middle of this fuselage reaches further up than in a ship with a single fuselage, by this factor.
    constexpr double FURTHER_UP = 1.2;
    sdshgn_set_cross_sections(main, end, sdshgn_random_middle(end, FURTHER_UP), end);
    const double length = ship_template.booster.length * (22 + sdshgn_random(18)) / 10 * 0.5;
    constexpr double UPPER_EDGE = 1.2, LOWER_EDGE = 0.75;
    sdshpt_set_slanted_length(main, float(length), UPPER_EDGE, LOWER_EDGE);
    sdshgn_add_fuselage(ship_template, main);
}

void sdshgn_add_fuselage_row(SDSHT_ship_temp& ship_template, const SDSHENT_engine_cluster& engines, int count,
                             SDSHGNT_waist waist) {
    const Cross_section wide = cross_section_of(engines);
    add_rearmost_of_row(ship_template, wide);
    const SDT_cyl_comp& main = ship_template.fuselage;
    const Cross_section narrow = {0.8 * wide.width, wide.up, 1.1 * wide.down};
    for (SDT_cyl_comp* part : {&ship_template.fuselage2, &ship_template.fuselage3}) {
        if (--count <= 0) break;
        sdshgn_start_part(ship_template, *part, SDSH_LARGE_HULL_PROFILE, SD_WIDTH_LENGTH);
        sdshgn_set_cross_sections(*part, narrow, sdshgn_get_cross_section(main, SDSH_MIDDLE),
                                  waist == SDSHGN_TWO_WAISTS ? narrow : wide);
        part->length = main.length;
        part->top_length = main.top_length;
        part->bottom_length = main.bottom_length;
        sdshgn_add_fuselage(ship_template, *part);
    }
}

// Adds half a circle with this radius, whose middle lies at `middle_y`. Its thick end meets the rear of the
// fuselage at y = 0, and its thin end lies at twice `middle_y`.
static void add_upper_tail(SDSHT_ship_temp& ship_template, double radius, double middle_y) {
    const Cross_section rear = sdshgn_get_cross_section(ship_template.fuselage, SDSH_REAR);
    SDT_cyl_comp& tail = ship_template.upper_tail;  // "upper" also if it hangs under the ship
    sdshgn_start_part(ship_template, tail, SDSH_TUBE_PROFILE, SD_TAPER);
    // The tail is as thick as the fuselage where it is attached, and thinner at its other end.
    sdshgn_set_cross_sections(tail, rear * 0.6, rear, rear);
    sdshpt_set_length(tail, ship_template.fuselage.length);  // only used if the player straightens the tail
    tail.bend_x_angle = 180'000;                             // bends it to half a circle
    tail.bend_x_anticlockwise = !ship_template.tail_flip;
    tail.bend_x_radius = float(radius);
    tail.z_angle = 180'000;  // turns the tail upside down: otherwise its thin end would meet the fuselage
    tail.y = float(middle_y);
    tail.z = ship_template.base_z;
    sdshpt_add_cylinder(ship_template, SDSH_UPPER_TAIL, tail);
}

// Adds a long spike that points ahead, with a mount for a gun at its rear end.
static void add_lower_tail(SDSHT_ship_temp& ship_template, double y) {
    SDT_cyl_comp& tail = ship_template.lower_tail;
    sdshgn_start_part(ship_template, tail, SDSH_TUBE_PROFILE, SD_TAPER);
    // In front the spike is a point. At its rear it meets the thin end of the upper tail, and is as thick.
    const Cross_section rear = sdshgn_get_cross_section(ship_template.upper_tail, SDSH_FRONT);
    sdshgn_set_cross_sections(tail, {0, 0, 0}, rear, rear);
    sdshpt_set_length(tail, 3.0 * ship_template.fuselage.length);
    tail.z_angle = 180'000;  // turned like the upper tail, so that the ends of both tails fit together
    tail.y = float(y);
    tail.z = tail.length + ship_template.base_z;
    if (sdshpt_build_part(ship_template, tail)) return;
    const int comp = sdshpt_add_part(ship_template, SDSH_LOWER_TAIL, tail);
    sdshwp_add_hull_gun_mount(ship_template, tail, comp);
    sdshpt_finish_part(ship_template, comp);
}

void sdshgn_add_tails(SDSHT_ship_temp& ship_template) {
    ship_template.tail_flip = uint8_t(sdshgn_random(2));
    const double radius = 2 * double(ship_template.fuselage.depth[SDSH_REAR]);
    const double middle_y = ship_template.tail_flip ? -radius : radius;  // -y is up
    add_upper_tail(ship_template, radius, middle_y);
    add_lower_tail(ship_template, 2 * middle_y);
}

void sdshgn_add_neck(SDSHT_ship_temp& ship_template) {
    SDT_cyl_comp& neck = ship_template.neck;
    sdshgn_start_part(ship_template, neck, SDSH_TUBE_PROFILE, SD_TAPER);
    const Cross_section rear = sdshgn_get_cross_section(ship_template.fuselage, SDSH_FRONT);
    sdshgn_set_cross_sections(neck, rear * 0.6, rear, rear);
    sdshpt_set_length(neck, double(ship_template.fuselage.length) * (2 + sdshgn_random(8)) / 10);
    neck.y_skew = float(neck.length / 2.0 * sdshgn_random(5) / 5);  // how much lower its front end lies
    neck.z = float(sdshgn_det_front(ship_template) + neck.length);
    sdshpt_add_cylinder(ship_template, SDSH_NECK, neck);
}

// Makes the cockpit at least as wide as it is long.
static void widen_slender_cockpit(SDT_cyl_comp& cockpit) {
    while (2 * cockpit.width[SDSH_MIDDLE] < cockpit.length) {
        cockpit.width[SDSH_MIDDLE] = float(cockpit.width[SDSH_MIDDLE] * 1.1);
        cockpit.height[SDSH_MIDDLE] = float(cockpit.height[SDSH_MIDDLE] * 1.05);
        cockpit.depth[SDSH_MIDDLE] = float(cockpit.depth[SDSH_MIDDLE] * 1.05);
    }
}

void sdshgn_add_cockpit(SDSHT_ship_temp& ship_template, SDSHGNT_bridge bridge) {
    SDT_cyl_comp& cockpit = ship_template.cockpit;
    sdshgn_start_part(ship_template, cockpit, SDSH_COCKPIT_PROFILE, SD_WIDTH_LENGTH);
    sdshpt_scale_front_like_middle(cockpit);
    const Cross_section hull = sdshgn_get_cross_section(ship_template.fuselage, SDSH_MIDDLE),
                        neck = sdshgn_get_cross_section(ship_template.neck, SDSH_FRONT);
    // `front` has no effect unless the player reshapes the cockpit in the ship designer.
    const Cross_section front = {0.5 * hull.width, 0.6 * hull.up, 0.5 * hull.down},
                        middle = {0.4 * hull.width, 1.3 * neck.up, 1.2 * neck.down};
    sdshgn_set_cross_sections(cockpit, front, middle, neck);
    sdshpt_set_length(cockpit, 0.4 * ship_template.fuselage.length);
    widen_slender_cockpit(cockpit);
    cockpit.y = ship_template.neck.y_skew;
    const double front_of_neck = sdshgn_det_front(ship_template) + ship_template.neck.length;
    cockpit.z = float(front_of_neck + cockpit.length);
    if (sdshpt_build_part(ship_template, cockpit)) return;
    if (bridge) {
        sdshpt_set_bridge_defaults(ship_template);
        sdshpt_add_bridge(ship_template);
    }
    sdshpt_finish_part(ship_template, sdshpt_add_part(ship_template, SDSH_COCKPIT, cockpit));
}

void sdshgn_add_bridge_tower(SDSHT_ship_temp& ship_template, const SDT_cyl_comp& fuselage) {
    SDT_cyl_comp& tower = ship_template.bridge;
    sdshgn_start_part(ship_template, tower, SDSH_TOWER_PROFILE, SD_WIDTH);
    tower.wrap_texture = 0;  // each side shows the whole texture
    const double width = 0.75 * fuselage.width[SDSH_MIDDLE], up = fuselage.height[SDSH_MIDDLE];
    const double ahead = 0.3 * width, back = 0.5 * width;
    sdshpt_set_uniform_size(tower, width, ahead, back);
    sdshpt_set_length(tower, 0.6 * up);
    tower.x_angle = 90'000;  // sets the tower upright
    tower.y = float(-0.8 * up);
    tower.z = float(fuselage.z - 0.75 * fuselage.length);
    if (sdshpt_build_part(ship_template, tower)) return;
    const int comp = sdshpt_add_part(ship_template, SDSH_BRIDGE, tower);
    sdsh_add_tower_top(ship_template);
    sdshpt_finish_part(ship_template, comp);
}

void sdshgn_finish_hull(SDSHT_ship_temp& ship_template) {
    sdsh_det_ship_radius(ship_template);
    ship_template.ship.size = ship_template.hull_radius;
    if (ship_template.cockpit.type != -1)
        ship_template.ship.dock_point = {0, ship_template.neck.y_skew, ship_template.cockpit.z};
}

// ---- wings

void sdshgn_choose_wing(const SDSHT_ship_temp& ship_template, SDT_wing_comp& wing) {
    wing = {};
    wing.wing_type = sdshgn_random(SD_WING_TYPES);
    wing.span = float((double(ship_template.fuselage.length) + ship_template.neck.length) *
                      (30 + sdshgn_random(10)) / 40);
    // The wing is as wide as the piece of the fuselage between the points where other parts are attached.
    wing.chord = fabsf(ship_template.fuselage.top_mount_z - ship_template.fuselage.bottom_mount_z);
}

void sdshgn_bend_wing(SDT_wing_comp& wing) {
    // -y is up: the middle is raised, the tip lowered.
    wing.middle_raise = float(-(sdshgn_random(40) / 10.0) * 0.25);
    wing.tip_raise = float(sdshgn_random(50) / 10.0 * 0.25);
    wing.angle = sdshgn_random(20'000);  // sd_create_wing turns the wing by this angle twice
}

// Builds a wing with its gun mount, and engines under it unless `engines` is null. The engines must come
// before the wing in the list of components: hwsh_find_carrier relies on that.
static void add_wing(SDSHT_ship_temp& ship_template, SDT_wing_comp& wing, uint32_t type,
                     SDSHENT_engine_cluster* engines, int32_t layout) {
    if (engines) {
        engines->layout = layout;
        sdshen_create_engine_cluster(ship_template, *engines);
    }
    if (sdshpt_build_part(ship_template, wing)) return;
    const int comp = sdshpt_add_part(ship_template, type, wing);
    sdsh_add_wing_gun_mount(ship_template, wing, comp);
    sdshpt_finish_part(ship_template, comp);
    if (engines) sdshen_add_wing_engine(ship_template, wing, *engines);
}

void sdshgn_add_wing_pair(SDSHT_ship_temp& ship_template, SDT_wing_comp* pair, uint32_t right_type,
                          uint32_t left_type, int cluster) {
    const bool engines = cluster != SDSHGN_NO_ENGINES;
    add_wing(ship_template, pair[0], right_type, engines ? &ship_template.clusters[cluster] : nullptr,
             SDSHEN_RIGHT_WING);
    pair[1] = pair[0];
    pair[1].mirror = 1;
    pair[1].x = -pair[0].x;
    add_wing(ship_template, pair[1], left_type, engines ? &ship_template.clusters[cluster + 1] : nullptr,
             SDSHEN_LEFT_WING);
}

void sdshgn_add_top_wings(SDSHT_ship_temp& ship_template, int cluster) {
    SDT_wing_comp& wing = ship_template.top_wings[0];
    sdshgn_choose_wing(ship_template, wing);
    sdshgn_bend_wing(wing);
    // 7 / 8: the end of the wing is hidden in the hull.
    wing.x = float(ship_template.fuselage.width[SDSH_MIDDLE] * 7 / 8.0);
    wing.z = float(sdshgn_det_front(ship_template, 2) - fabs(ship_template.fuselage.top_mount_z));
    sdshgn_add_wing_pair(ship_template, ship_template.top_wings, SDSH_TOP_WING, cluster);
}

void sdshgn_add_bottom_wings(SDSHT_ship_temp& ship_template, int cluster) {
    if (sdshgn_random(3) == 0) return;
    SDT_wing_comp& wing = ship_template.bottom_wings[0] = ship_template.top_wings[0];
    wing.wing_type = sdshgn_random(SD_WING_TYPES);
    wing.span = float(double(wing.span) * (20 + sdshgn_random(10)) / 40);
    sdshgn_bend_wing(wing);
    wing.angle = MT_TURN - 20'000 - wing.angle;  // slopes down
    sdshgn_add_wing_pair(ship_template, ship_template.bottom_wings, SDSH_BOTTOM_WING, cluster);
}

void sdshgn_add_fixed_wings(SDSHT_ship_temp& ship_template) {
    const int engines = sdsh_find_ship_type(ship_template.type).wing_engines;
    sdshgn_add_top_wings(ship_template, engines ? SDSHGN_WING_ENGINES : SDSHGN_NO_ENGINES);
    sdshgn_add_bottom_wings(ship_template, engines == 4 ? SDSHGN_SECOND_WING_ENGINES : SDSHGN_NO_ENGINES);
}

void sdshgn_add_extra_wings(SDSHT_ship_temp& ship_template) {
    if (sdsh_find_ship_type(ship_template.type).extra_wings) sdshgn_add_top_wings(ship_template);
}

// ---- ships without wings, to which several generators add different wings

void sdshgn_build_fighter(SDSHT_ship_temp& ship_template) {
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_FIGHTER);
    sdshgn_add_fighter_fuselage(ship_template, sdshgn_add_main_engines(ship_template));
    sdshgn_add_retro_engines(ship_template);
    sdshgn_add_neck(ship_template);
    sdshgn_add_cockpit(ship_template, SDSHGN_NO_BRIDGE);
    sdshpt_create_leg_pair(ship_template, SDSH_FRONT_LEGS);  // the only pair of landing legs
}

void sdshgn_build_freighter(SDSHT_ship_temp& ship_template, SDSHGNT_waist waist) {
    constexpr int FUSELAGES = 2;
    sdshgn_start_hull(ship_template, SDSHGN_REAR_Z);
    sdshgn_make_engines(ship_template, SDSHGN_FREIGHTER);
    sdshgn_add_fuselage_row(ship_template, sdshgn_add_main_engines(ship_template), FUSELAGES, waist);
    sdshgn_add_retro_engines(ship_template);
    sdshgn_add_neck(ship_template);
    sdshgn_add_cockpit(ship_template, SDSHGN_WITH_BRIDGE);
    sdshgn_add_freighter_legs(ship_template);
}

void sdshgn_add_freighter_legs(SDSHT_ship_temp& ship_template) {
    sdshpt_create_leg_pair(ship_template, SDSH_FRONT_LEGS, ship_template.fuselage2.length);
    sdshpt_create_leg_pair(ship_template, SDSH_REAR_LEGS);
}

void sdshgn_add_battleship_hull(SDSHT_ship_temp& ship_template, int cluster) {
    constexpr int FUSELAGES = 3;
    sdshgn_add_fuselage_row(ship_template, sdshgn_add_main_engines(ship_template, cluster), FUSELAGES,
                            SDSHGN_TWO_WAISTS);
    sdshgn_add_retro_engines(ship_template);
    sdshgn_add_neck(ship_template);
    sdshgn_add_cockpit(ship_template, SDSHGN_WITH_BRIDGE);
}
