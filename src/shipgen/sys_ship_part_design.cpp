#include "shipgen/sys_ship_part_design.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "mesh/bounding_sphere.h"
#include "mesh/model_file.h"
#include "mesh/vertices.h"
#include "shipgen/ship_design.h"
#include "shipgen/sys_ship_weapon_design.h"

static SDT_poly_def feet[2];

void sdsh_load_ship_parts() {
    for (int32_t type : std::initializer_list<int32_t>{
             0, 1, 2,  // engines, one for each style of ships
             5, 6, 7,  // retro engines, one for each style
             SDSH_FIGHTER_HULL_PROFILE, SDSH_LARGE_HULL_PROFILE, SDSH_NOSED_HULL_PROFILE, SDSH_BRIDGE_PROFILE,
             SDSH_TOWER_TOP_PROFILE, SDSH_TOWER_PROFILE, SDSH_COWLING_PROFILE, SDSH_WING_COWLING_PROFILE,
             SDSH_TUBE_PROFILE, SDSH_COCKPIT_PROFILE, SDSH_COCKPIT2_PROFILE, SDSH_CANOPY_PROFILE})
        sd_load_profile(type);
    sd_load_wings();
    sd_load_profile(SDSH_UPPER_LEG_PROFILE);
    sd_load_profile(SDSH_LOWER_LEG_PROFILE);
    // The models get the types 56 and 57, which nothing else uses.
    sd_read_part_file("objects/ship_foot1.txt", 56, feet[0]);
    sd_read_part_file("objects/ship_foot2.txt", 57, feet[1]);
    sdshwp_load_mounts();
}

void sdshpt_start_work_poly() {
    const std::string name = sd_work_poly.name;
    sd_empty_work_poly(sd_work_poly, name.c_str());
    sd_add_poly_def_to_work_poly(sd_part_poly_def, sd_work_poly);
}

// ---- hull parts

int sdshpt_build_part(const SDSHT_ship_temp& ship_template, SDT_cyl_comp& part) {
    part.texture = int32_t(ship_template.hull_texture);
    return sd_create_distorted_cylinder(sd_part_poly_def, part);
}

int sdshpt_build_part(const SDSHT_ship_temp& ship_template, SDT_wing_comp& wing) {
    wing.texture = int32_t(ship_template.hull_texture);
    wing.radius = 0;
    return sd_create_wing(sd_part_poly_def, wing);
}

template <typename Record>
static int add_part(SDSHT_ship_temp& ship_template, uint32_t type, Record& record) {
    sdshpt_start_work_poly();
    return record.component =
               sdsh_set_ship_comp(ship_template.ship, type, INT_NO_MODEL, uint32_t(record.damage_limit),
                                  {record.x, record.y, record.z}, record.radius);
}

int sdshpt_add_part(SDSHT_ship_temp& ship_template, uint32_t type, SDT_cyl_comp& part) {
    return add_part(ship_template, type, part);
}

int sdshpt_add_part(SDSHT_ship_temp& ship_template, uint32_t type, SDT_wing_comp& wing) {
    return add_part(ship_template, type, wing);
}

void sdshpt_finish_part(SDSHT_ship_temp& ship_template, int comp) {
    constexpr int MAX_SPHERES = 20;
    if (comp < 0) return;
    sdsh_set_comp_mesh(ship_template.ship, comp);
    sd_create_bounding_spheres(uint16_t(ship_template.ship.comps[comp].mesh), MAX_SPHERES);
}

int sdshpt_add_cylinder(SDSHT_ship_temp& ship_template, uint32_t type, SDT_cyl_comp& part) {
    if (sdshpt_build_part(ship_template, part)) return part.component = -1;
    const int comp = sdshpt_add_part(ship_template, type, part);
    sdshpt_finish_part(ship_template, comp);
    return comp;
}

void sdshpt_remap_by_style(const SDSHT_ship_temp& ship_template, SDSHPT_panel panel) {
    sd_remap_face_tex_coords(sd_part_poly_def.face_count, sd_part_poly_def.faces,
                             sdsh_tex_layouts[panel + ship_template.style]);
}

void sdshpt_set_cross_section(SDT_cyl_comp& part, int which, double width, double height, double depth) {
    part.width[which] = float(width);
    part.height[which] = float(height);
    part.depth[which] = float(depth);
}

void sdshpt_set_all_cross_sections(SDT_cyl_comp& part, double width, double height, double depth) {
    for (int which = 0; which < 3; ++which) sdshpt_set_cross_section(part, which, width, height, depth);
}

void sdshpt_set_length(SDT_cyl_comp& part, double length) {
    part.length = part.top_length = part.bottom_length = float(length);
}

// ---- canopies and bridges

// Has no effect: these words are only stored in ship files, and nothing reads them.
static void clear_spare_words(SDSHT_ship_temp& ship_template) {
    std::fill_n(ship_template.unused5, 3 * sizeof(int32_t), 0);
}

void sdshpt_set_canopy_defaults(SDSHT_ship_temp& ship_template) {
    clear_spare_words(ship_template);
    const double length = ship_template.cockpit.length, width = ship_template.cockpit.width[SDSH_MIDDLE],
                 height = ship_template.cockpit.height[SDSH_MIDDLE];
    ship_template.canopy = {.kind = ship_template.canopy.kind,
                            .x = 0,
                            .y = float(-0.3 * height),
                            .z = float(-length / 2),
                            .length = float(length / 2),
                            .middle_length = float(1.3 * length / 2),
                            .width = float(width),
                            .height = float(height),
                            .layout = 0};
}

void sdshpt_set_bridge_defaults(SDSHT_ship_temp& ship_template) {
    clear_spare_words(ship_template);
    const double length = ship_template.cockpit.length, width = ship_template.cockpit.width[SDSH_MIDDLE],
                 height = ship_template.cockpit.height[SDSH_MIDDLE];
    ship_template.canopy = {.kind = ship_template.canopy.kind,
                            .x = 0,
                            .y = float(-0.6 * height),
                            .z = float(-0.31 * length),
                            .length = float(0.4 * height),
                            .middle_length = float(0.4 * height),
                            .width = float(0.7 * width),
                            .height = float(0.4 * length),
                            .layout = 0};
}

// The open lower side of the canopy lies inside the cockpit.
static SDSHT_canopy make_low_canopy(float cockpit_length, float cockpit_width, float cockpit_height) {
    return {.kind = SDSH_CANOPY,
            .x = 0,
            .y = -0.45f * cockpit_height,
            .z = -0.12f * cockpit_length,
            .length = 0.7f * cockpit_length,
            .middle_length = 0.91f * cockpit_length,
            .width = 0.6f * cockpit_width,
            .height = 0.75f * cockpit_height,
            .layout = 0};
}

static SDSHT_canopy make_bridge(float cockpit_length, float cockpit_width, float cockpit_height) {
    return {.kind = SDSH_BRIDGE_CANOPY,
            .x = 0,
            .y = -0.68f * cockpit_height,
            .z = -0.31f * cockpit_length,
            .length = 0.5f * cockpit_height,
            .middle_length = 0.5f * cockpit_height,  // has no effect on a bridge
            .width = std::min(0.7f * cockpit_width, 0.38f * cockpit_length),
            .height = 0.4f * cockpit_length,
            .layout = 0};
}

void sdshpt_fit_canopy(SDSHT_ship_temp& ship_template) {
    const SDT_cyl_comp& cockpit = ship_template.cockpit;
    // Fighters have engines with a radius below 1, other ships engines with a radius of 2 or 4. Trains have
    // none.
    const bool is_fighter = ship_template.engine.width > 0 && ship_template.engine.width < 1;
    const auto make = is_fighter ? make_low_canopy : make_bridge;
    ship_template.canopy = make(cockpit.length, cockpit.width[SDSH_MIDDLE], cockpit.height[SDSH_MIDDLE]);
}

namespace {
struct Segments {
    int first, count;
};
}  // namespace

// Removes the faces of some segments (slices around the axis) from a solid that has `all` segments. The faces
// of a solid are sorted by segment.
static void remove_segments(SDT_poly_def& part, int all, const Segments& removed) {
    const int faces = part.face_count / all, begin = std::min(removed.first, all) * faces,
              end = std::min(removed.first + removed.count, all) * faces;
    std::copy(part.faces + end, part.faces + part.face_count, part.faces + begin);
    part.face_count -= end - begin;
}

static int build_canopy(const SDSHT_ship_temp& ship_template, SDT_poly_def& part) {
    const SDSHT_canopy& c = ship_template.canopy;
    SDT_cyl_comp canopy;
    canopy.segments = ship_template.segments;
    canopy.texture = int32_t(ship_template.hull_texture);
    canopy.type = SDSH_CANOPY_PROFILE;
    canopy.distortion = SD_WIDTH_LENGTH;
    sdshpt_scale_front_like_middle(canopy);
    sdshpt_set_all_cross_sections(canopy, c.width, c.height, 0);  // 0: flat below
    canopy.length = canopy.bottom_length = c.length;
    canopy.top_length = c.middle_length;  // sets how far back the canopy's front slope reaches
    return sd_create_distorted_cylinder(part, canopy);
}

void sdshpt_add_canopy(const SDSHT_ship_temp& ship_template) {
    const SDSHT_canopy& c = ship_template.canopy;
    SDT_poly_def part;
    if (build_canopy(ship_template, part)) return;
    // Leave out the two lowest of usually 10 segments: they lie inside the cockpit.
    remove_segments(part, ship_template.segments, {.first = 4, .count = 2});
    sd_translate_vertices(part.vertex_count, part.vertices, c.x, c.y, c.z);
    sd_remap_face_tex_coords(part.face_count, part.faces, sdsh_tex_layouts[c.layout]);
    sd_merge_poly_defs(sd_part_poly_def, part);
}

static int build_bridge(const SDSHT_ship_temp& ship_template, int sides, SDT_poly_def& part) {
    const SDSHT_canopy& c = ship_template.canopy;
    SDT_cyl_comp bridge;
    bridge.segments = sides;
    bridge.texture = int32_t(ship_template.hull_texture);
    bridge.type = SDSH_BRIDGE_PROFILE;
    bridge.distortion = SD_WIDTH;
    // How far the bridge reaches from its upright axis.
    const float to_the_sides = c.width, back = c.height, ahead = c.width;
    sdshpt_set_uniform_size(bridge, to_the_sides, back, ahead);
    sdshpt_set_length(bridge, c.length);
    bridge.wrap_texture = 0;   // each side shows the whole texture
    bridge.x_angle = 270'000;  // sets the bridge upright
    return sd_create_distorted_cylinder(part, bridge);
}

void sdshpt_add_bridge(const SDSHT_ship_temp& ship_template) {
    constexpr int SIDES = 7;
    const SDSHT_canopy& c = ship_template.canopy;
    SDT_poly_def part;
    if (build_bridge(ship_template, SIDES, part)) return;
    // Leave out the last and the first side: they meet at the rear of the bridge, inside the cockpit.
    remove_segments(part, SIDES, {.first = SIDES - 1, .count = 1});
    remove_segments(part, SIDES - 1, {.first = 0, .count = 1});
    sd_translate_vertices(part.vertex_count, part.vertices, c.x, c.y, c.z);
    sd_merge_poly_defs(sd_part_poly_def, part);
}

void sdshpt_fix_flat_face_tex(SDT_poly_def& part) {
    constexpr SDT_texel PLAIN = {142, 0};
    const auto is_level = [&part](uint32_t corner) { return part.vertices[corner].y == 0; };
    for (SDT_face* face = part.faces; face < part.faces + part.face_count; ++face)
        if (face->vertex_count == 3 || std::ranges::all_of(face->corners, is_level))
            std::ranges::fill(face->texels, PLAIN);
}

void sdsh_add_tower_top(const SDSHT_ship_temp& ship_template) {
    const SDT_cyl_comp& tower = ship_template.bridge;
    SDT_cyl_comp top;
    top.segments = 10;
    top.texture = int32_t(ship_template.hull_texture);
    top.type = SDSH_TOWER_TOP_PROFILE;
    top.distortion = SD_WIDTH;
    sdshpt_set_uniform_size(top, 1.1 * tower.width[SDSH_MIDDLE], 1.1 * tower.height[SDSH_MIDDLE],
                            0.4 * tower.depth[SDSH_MIDDLE]);
    sdshpt_set_length(top, 0.3 * tower.length);
    top.x_angle = 90'000;  // sets the top upright
    top.wrap_texture = 0;

    if (sd_create_distorted_cylinder(sd_part_poly_def, top)) return;
    // Move the top to the upper half of the tower (-y is up).
    sd_translate_vertices(sd_part_poly_def.vertex_count, sd_part_poly_def.vertices, 0,
                          float(-0.52 * tower.length), 0);
    sd_add_poly_def_to_work_poly(sd_part_poly_def, sd_work_poly);
}

// ---- landing legs

namespace {
struct Leg_pair {
    SDSHT_leg &right, &left;
    SDSHT_leg_state& state;
    uint32_t upper_type;  // component type of the upper legs. Lower legs and feet have the next two types
};
}  // namespace

static Leg_pair find_legs(SDSHT_ship_temp& ship_template, SDSHPT_legs which) {
    if (which == SDSH_FRONT_LEGS)
        return {ship_template.front_right_leg, ship_template.front_left_leg, ship_template.ship.front_legs,
                SDSH_FRONT_UPPER_LEG};
    return {ship_template.rear_right_leg, ship_template.rear_left_leg, ship_template.ship.rear_legs,
            SDSH_REAR_UPPER_LEG};
}

// Adds the part in sd_part_poly_def on the right and on the left side of the ship. Each side has a model of
// its own.
static void add_both_sides(SDSHT_ship_temp& ship_template, uint32_t type, SDT_cyl_comp& right,
                           SDT_cyl_comp& left) {
    sdshpt_finish_part(ship_template, sdshpt_add_part(ship_template, type, right));
    left = right;
    left.x = -left.x;
    sdshpt_finish_part(ship_template, sdshpt_add_part(ship_template, type, left));
}

// Adds the foot in sd_part_poly_def, without bounding spheres.
static void add_foot(SDSHT_ship_temp& ship_template, uint32_t type, SDSHT_foot& foot) {
    sdshpt_start_work_poly();
    foot.component = sdsh_set_ship_comp(ship_template.ship, type, INT_NO_MODEL, foot.damage_limit,
                                        foot.position, foot.radius);
    sdsh_set_comp_mesh(ship_template.ship, foot.component);
}

static void sdshpt_set_leg_motion(SDSHT_leg_state& state, const SDSHT_leg& leg) {
    state = {.present = 1,
             .upper_angle = 5'000,
             .lower_angle = 190'000,
             .upper_length = leg.upper.length,
             .lower_length = leg.lower.length,
             .angle = 0,
             .angle_limit = 60'000};
}

// Builds the foot in sd_part_poly_def, and moves it down by `shift`.
static void build_foot(const SDSHT_ship_temp& ship_template, const SDSHT_foot& foot, float shift) {
    SDT_poly_def& part = sd_part_poly_def = feet[foot.kind == 1];
    part.texture = uint16_t(ship_template.hull_texture);
    sd_fit_vertices_to_size(part.vertex_count, part.vertices, foot.width, foot.height, foot.length);
    sd_translate_vertices(part.vertex_count, part.vertices, 0, foot.height + shift, foot.z - foot.length / 2);
    sdshpt_remap_by_style(ship_template, SDSH_TRIM_PANEL);
}

// Builds the six components of a pair from the parameters of the right leg. `foot_shift` says how far the
// feet are moved down.
static void add_leg_pair(SDSHT_ship_temp& ship_template, const Leg_pair& legs, float foot_shift) {
    SDSHT_leg &right = legs.right, &left = legs.left;
    const uint32_t lower_type = legs.upper_type + 1, foot_type = legs.upper_type + 2;
    // Each model is built once, in sd_part_poly_def, and then added on both sides of the ship.
    if (!sdshpt_build_part(ship_template, right.upper))  // 0: no error
        add_both_sides(ship_template, legs.upper_type, right.upper, left.upper);
    if (!sdshpt_build_part(ship_template, right.lower)) {
        sdshpt_remap_by_style(ship_template, SDSH_TRIM_PANEL);
        add_both_sides(ship_template, lower_type, right.lower, left.lower);
    }
    build_foot(ship_template, right.foot, foot_shift);
    add_foot(ship_template, foot_type, right.foot);
    left.foot = right.foot;
    left.foot.position.x = -right.foot.position.x;
    add_foot(ship_template, foot_type, left.foot);
    sdshpt_set_leg_motion(legs.state, right);
}

// Sets the parameters of an upper or a lower leg. `depth` says how far its lower side is away from its axis,
// `width` how far the other sides are.
static void set_leg_part(SDT_cyl_comp& part, int32_t profile, double width, double depth, double length) {
    part = {};
    part.segments = 6;
    part.type = profile;
    part.distortion = SD_WIDTH;
    sdshpt_scale_front_like_middle(part);
    sdshpt_set_all_cross_sections(part, width, width, depth);
    sdshpt_set_length(part, length);
}

static void set_foot(SDSHT_leg& leg) {
    const float leg_width = leg.lower.width[SDSH_MIDDLE], length = leg.lower.length;
    leg.foot = {};
    leg.foot.position = {leg.lower.x, leg.lower.y, leg.lower.z};
    leg.foot.radius = float(0.25 * length);
    leg.foot.length = float(0.3 * length);
    leg.foot.width = float(3.5 * leg_width);
    leg.foot.height = leg_width;
}

void sdshpt_create_leg_pair(SDSHT_ship_temp& ship_template, SDSHPT_legs which, float ahead) {
    const Leg_pair legs = find_legs(ship_template, which);
    SDSHT_leg& leg = legs.right;  // add_leg_pair makes the left leg from it
    const SDT_cyl_comp& hull = ship_template.fuselage;
    const double width = hull.width[SDSH_MIDDLE];
    // A tail that hangs below the ship needs longer legs.
    const double stretch = ship_template.lower_tail.type != -1 && !ship_template.tail_flip ? 1.2 : 1;
    legs.left.absent = leg.absent = 0;

    set_leg_part(leg.upper, SDSH_UPPER_LEG_PROFILE, 0.2 * width, 0.25 * width, 0.4 * hull.length * stretch);
    set_leg_part(leg.lower, SDSH_LOWER_LEG_PROFILE, 0.15 * width, 0.1875 * width,
                 0.5 * hull.length * stretch);
    leg.lower.wrap_texture = 0;
    // The leg's two parts have the position at which the leg is attached to the fuselage: a little behind the
    // wings.
    const double front_to_wings = fabs(hull.top_mount_z), behind_wings = 0.1 * hull.length;
    leg.upper.x = leg.lower.x = float(0.7 * width);
    leg.upper.y = leg.lower.y = float(0.8 * hull.height[SDSH_MIDDLE]);
    leg.upper.z = leg.lower.z =
        float(double(hull.length) + ship_template.base_z + ahead - behind_wings - front_to_wings);
    set_foot(leg);
    constexpr float FOOT_SHIFT = 0;
    add_leg_pair(ship_template, legs, FOOT_SHIFT);
}

void sdshpt_rebuild_leg_pair(SDSHT_ship_temp& ship_template, SDSHPT_legs which, const MTT_vector& position) {
    const Leg_pair legs = find_legs(ship_template, which);
    SDSHT_leg& leg = legs.right;  // add_leg_pair makes the left leg from it
    for (SDT_cyl_comp* part : {&leg.upper, &leg.lower}) {
        part->x = position.x;
        part->y = position.y;
        part->z = position.z;
    }
    leg.foot.position = position;
    // Half a foot higher than the feet that sdshpt_create_leg_pair makes (-y is up)
    const float foot_shift = -leg.foot.height / 2;
    add_leg_pair(ship_template, legs, foot_shift);
}
