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
    for (int32_t type : {0, 1, 2, 5, 6, 7, 10, 11, 15, 60, 61, 62, 20, 21, 30, 40, 41, 48})
        sd_load_profile(type);
    sd_load_wings();
    sd_load_profile(51);
    sd_load_profile(55);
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

int sdshpt_build_part(const SDSHT_ship_temp& temp, SDT_cyl_comp& part) {
    part.texture = int32_t(temp.hull_texture);
    return sd_create_distorted_cylinder(sd_part_poly_def, part);
}

int sdshpt_build_part(const SDSHT_ship_temp& temp, SDT_wing_comp& wing) {
    wing.texture = int32_t(temp.hull_texture);
    wing.radius = 0;
    return sd_create_wing(sd_part_poly_def, wing);
}

template <typename Record>
static int add_part(SDSHT_ship_temp& temp, uint32_t type, Record& record) {
    sdshpt_start_work_poly();
    return record.component = sdsh_set_ship_comp(temp.ship, type, INT_NO_MODEL, uint32_t(record.damage_limit),
                                                 {record.x, record.y, record.z}, record.radius);
}

int sdshpt_add_part(SDSHT_ship_temp& temp, uint32_t type, SDT_cyl_comp& part) {
    return add_part(temp, type, part);
}

int sdshpt_add_part(SDSHT_ship_temp& temp, uint32_t type, SDT_wing_comp& wing) {
    return add_part(temp, type, wing);
}

void sdshpt_finish_part(SDSHT_ship_temp& temp, int comp) {
    constexpr int MOST_SPHERES = 20;
    if (comp < 0) return;
    sdsh_set_comp_mesh(temp.ship, comp);
    sd_create_bounding_spheres(uint16_t(temp.ship.comps[comp].mesh), MOST_SPHERES);
}

int sdshpt_add_cylinder(SDSHT_ship_temp& temp, uint32_t type, SDT_cyl_comp& part) {
    if (sdshpt_build_part(temp, part)) return part.component = -1;
    const int comp = sdshpt_add_part(temp, type, part);
    sdshpt_finish_part(temp, comp);
    return comp;
}

void sdshpt_remap_by_style(const SDSHT_ship_temp& temp, SDSHPT_panel panel) {
    sd_remap_face_tex_coords(sd_part_poly_def.face_count, sd_part_poly_def.faces,
                             sdsh_tex_layouts[panel + temp.style]);
}

void sdshpt_set_ring(SDT_cyl_comp& part, int ring, double width, double height, double depth) {
    part.width[ring] = float(width);
    part.height[ring] = float(height);
    part.depth[ring] = float(depth);
}

void sdshpt_set_rings(SDT_cyl_comp& part, double width, double height, double depth) {
    for (int ring = 0; ring < 3; ++ring) sdshpt_set_ring(part, ring, width, height, depth);
}

void sdshpt_set_length(SDT_cyl_comp& part, double length) {
    part.length = part.top_length = part.bottom_length = float(length);
}

// ---- canopies and bridges

// Three spare words of a ship's file, which go with the canopy.
static void clear_spare_words(SDSHT_ship_temp& temp) {
    std::fill_n(temp.unused5, 3 * sizeof(int32_t), 0);
}

void sdshpt_set_canopy_defaults(SDSHT_ship_temp& temp) {
    clear_spare_words(temp);
    const double length = temp.cockpit.length, width = temp.cockpit.width[1], height = temp.cockpit.height[1];
    temp.canopy = {temp.canopy.kind,
                   0,
                   float(-0.3 * height),
                   float(-length / 2),
                   float(length / 2),
                   float(1.3 * length / 2),
                   float(width),
                   float(height),
                   0};
}

void sdshpt_set_bridge_defaults(SDSHT_ship_temp& temp) {
    clear_spare_words(temp);
    const double length = temp.cockpit.length, width = temp.cockpit.width[1], height = temp.cockpit.height[1];
    temp.canopy = {temp.canopy.kind,
                   0,
                   float(-0.6 * height),
                   float(-0.31 * length),
                   float(0.4 * height),
                   float(0.4 * height),
                   float(0.7 * width),
                   float(0.4 * length),
                   0};
}

// The open rear of both lies within the hull.
void sdshpt_fit_canopy(SDSHT_ship_temp& temp) {
    const float length = temp.cockpit.length, width = temp.cockpit.width[1], up = temp.cockpit.height[1];
    if (temp.engine.width > 0 && temp.engine.width < 1) {
        temp.canopy = {
            SDSH_CANOPY, 0, -0.45f * up, -0.12f * length, 0.7f * length, 0.91f * length, 0.6f * width,
            0.75f * up,  0};
    } else {
        const float half = std::min(0.7f * width, 0.38f * length);  // to the sides and ahead
        temp.canopy = {SDSH_BRIDGE_CANOPY, 0, -0.68f * up, -0.31f * length, 0.5f * up, 0.5f * up, half,
                       0.4f * length,      0};
    }
}

// Turned solids have their faces segment by segment.
static void remove_segments(SDT_poly_def& part, int segments, int first, int count) {
    const int faces = part.face_count / segments, begin = std::min(first, segments) * faces,
              end = std::min(first + count, segments) * faces;
    std::copy(part.faces + end, part.faces + part.face_count, part.faces + begin);
    part.face_count -= end - begin;
}

void sdshpt_add_canopy(const SDSHT_ship_temp& temp) {
    const SDSHT_canopy& c = temp.canopy;
    SDT_cyl_comp canopy;
    canopy.segments = temp.segments;
    canopy.texture = int32_t(temp.hull_texture);
    canopy.type = 48;
    canopy.distortion = SD_WIDTH_LENGTH;
    canopy.suppress_top = 1;
    sdshpt_set_rings(canopy, c.width, c.height, 0);
    canopy.length = canopy.bottom_length = c.length;
    canopy.top_length = c.middle_length;

    SDT_poly_def part;
    if (sd_create_distorted_cylinder(part, canopy)) return;
    remove_segments(part, canopy.segments, 4, 2);  // its flat side, inside the cockpit
    sd_translate_vertices(part.vertex_count, part.vertices, c.x, c.y, c.z);
    sd_remap_face_tex_coords(part.face_count, part.faces, sdsh_tex_layouts[c.layout]);
    sd_merge_poly_defs(sd_part_poly_def, part);
}

void sdshpt_add_bridge(const SDSHT_ship_temp& temp) {
    const SDSHT_canopy& c = temp.canopy;
    SDT_cyl_comp bridge;
    bridge.segments = 7;
    bridge.texture = int32_t(temp.hull_texture);
    bridge.type = 60;
    bridge.distortion = SD_WIDTH;
    bridge.suppress_top = bridge.suppress_bottom = 1;
    sdshpt_set_rings(bridge, c.width, c.height, c.width);
    sdshpt_set_length(bridge, c.length);
    bridge.wrap_texture = 0;
    bridge.x_angle = 270'000;  // upright

    SDT_poly_def part;
    if (sd_create_distorted_cylinder(part, bridge)) return;
    remove_segments(part, bridge.segments, bridge.segments - 1, 1);
    remove_segments(part, bridge.segments - 1, 0, 1);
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

void sdsh_add_tower_top(const SDSHT_ship_temp& temp) {
    const SDT_cyl_comp& tower = temp.bridge;
    SDT_cyl_comp top;
    top.segments = 10;
    top.texture = int32_t(temp.hull_texture);
    top.type = 61;
    top.distortion = SD_WIDTH;
    top.suppress_top = top.suppress_bottom = 1;
    sdshpt_set_rings(top, 1.1 * tower.width[1], 1.1 * tower.height[1], 0.4 * tower.depth[1]);
    sdshpt_set_length(top, 0.3 * tower.length);
    top.x_angle = 90'000;
    top.wrap_texture = 0;
    if (sd_create_distorted_cylinder(sd_part_poly_def, top)) return;
    sd_translate_vertices(sd_part_poly_def.vertex_count, sd_part_poly_def.vertices, 0,
                          float(-0.52 * tower.length), 0);
    sd_add_poly_def_to_work_poly(sd_part_poly_def, sd_work_poly);
}

// ---- landing legs

namespace {
struct Leg_pair {
    SDSHT_leg &right, &left;
    SDSHT_leg_state& state;
    uint32_t upper_type;  // that of the lower leg and of the foot follow
};
}  // namespace

static Leg_pair find_legs(SDSHT_ship_temp& t, SDSHPT_legs which) {
    if (which == SDSH_FRONT_LEGS)
        return {t.front_right_leg, t.front_left_leg, t.ship.front_legs, SDSH_FRONT_UPPER_LEG};
    return {t.rear_right_leg, t.rear_left_leg, t.ship.rear_legs, SDSH_REAR_UPPER_LEG};
}

// The part that lies in sd_part_poly_def, at the right and, in a mesh of its own, at the left.
static void add_both_sides(SDSHT_ship_temp& temp, uint32_t type, SDT_cyl_comp& right, SDT_cyl_comp& left) {
    sdshpt_finish_part(temp, sdshpt_add_part(temp, type, right));
    left = right;
    left.x = -left.x;
    sdshpt_finish_part(temp, sdshpt_add_part(temp, type, left));
}

static void add_foot(SDSHT_ship_temp& temp, uint32_t type, SDSHT_foot& foot) {
    sdshpt_start_work_poly();
    foot.component =
        sdsh_set_ship_comp(temp.ship, type, INT_NO_MODEL, foot.damage_limit, foot.position, foot.radius);
    sdsh_set_comp_mesh(temp.ship, foot.component);
}

static void sdshpt_set_leg_motion(SDSHT_leg_state& state, const SDSHT_leg& leg) {
    state = {1, 5'000, 190'000, leg.upper.length, leg.lower.length, 0, 60'000};
}

// Builds all six components from the right leg's record. The foot's top lies so far below the leg's end.
static void add_leg_pair(SDSHT_ship_temp& temp, const Leg_pair& legs, float foot_top) {
    SDSHT_leg &right = legs.right, &left = legs.left;
    if (!sdshpt_build_part(temp, right.upper)) add_both_sides(temp, legs.upper_type, right.upper, left.upper);
    if (!sdshpt_build_part(temp, right.lower)) {
        sdshpt_remap_by_style(temp, SDSH_TRIM_PANEL);
        add_both_sides(temp, legs.upper_type + 1, right.lower, left.lower);
    }

    SDSHT_foot& foot = right.foot;
    SDT_poly_def& part = sd_part_poly_def = feet[foot.kind == 1];
    part.texture = uint16_t(temp.hull_texture);
    sd_fit_vertices_to_size(part.vertex_count, part.vertices, foot.width, foot.height, foot.length);
    sd_translate_vertices(part.vertex_count, part.vertices, 0, foot.height + foot_top,
                          foot.z - foot.length / 2);
    sdshpt_remap_by_style(temp, SDSH_TRIM_PANEL);
    add_foot(temp, legs.upper_type + 2, foot);
    left.foot = foot;
    left.foot.position.x = -foot.position.x;
    add_foot(temp, legs.upper_type + 2, left.foot);
    sdshpt_set_leg_motion(legs.state, right);
}

void sdshpt_create_leg_pair(SDSHT_ship_temp& temp, SDSHPT_legs which, float z_shift) {
    const Leg_pair legs = find_legs(temp, which);
    SDSHT_leg& leg = legs.right;
    const SDT_cyl_comp& hull = temp.fuselage;
    const double width = hull.width[1];
    const double stretch = temp.lower_tail.type != -1 && !temp.tail_flip ? 1.2 : 1;  // that tail hangs low
    legs.left.absent = leg.absent = 0;

    leg.upper = {};
    leg.upper.segments = 6;
    leg.upper.type = 51;
    leg.upper.distortion = SD_WIDTH;
    leg.upper.suppress_top = 1;
    sdshpt_set_rings(leg.upper, 0.2 * width, 0.2 * width, 0.25 * width);
    sdshpt_set_length(leg.upper, 0.4 * hull.length * stretch);
    leg.upper.x = float(0.7 * width);
    leg.upper.y = float(0.8 * hull.height[1]);
    leg.upper.z =
        float(double(hull.length) + temp.base_z + z_shift - 0.1 * hull.length - fabs(hull.top_mount_z));

    leg.lower = {};
    leg.lower.segments = 6;
    leg.lower.type = 55;
    leg.lower.distortion = SD_WIDTH;
    leg.lower.suppress_top = 1;
    sdshpt_set_rings(leg.lower, 0.15 * width, 0.15 * width, 0.1875 * width);
    sdshpt_set_length(leg.lower, 0.5 * hull.length * stretch);
    leg.lower.wrap_texture = 0;
    leg.lower.x = leg.upper.x;
    leg.lower.y = leg.upper.y;
    leg.lower.z = leg.upper.z;

    const float leg_width = leg.lower.width[1], length = leg.lower.length;
    leg.foot = {};
    leg.foot.position = {leg.lower.x, leg.lower.y, leg.lower.z};
    leg.foot.radius = float(0.25 * length);
    leg.foot.length = float(0.3 * length);
    leg.foot.width = float(3.5 * leg_width);
    leg.foot.height = leg_width;
    add_leg_pair(temp, legs, 0);
}

void sdshpt_rebuild_leg_pair(SDSHT_ship_temp& temp, SDSHPT_legs which, const MTT_vector& position) {
    const Leg_pair legs = find_legs(temp, which);
    SDSHT_leg& leg = legs.right;
    for (SDT_cyl_comp* part : {&leg.upper, &leg.lower}) {
        part->x = position.x;
        part->y = position.y;
        part->z = position.z;
    }
    leg.foot.position = position;
    add_leg_pair(temp, legs, -leg.foot.height / 2);
}
