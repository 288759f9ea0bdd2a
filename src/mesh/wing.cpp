#include "mesh/wing.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "base/utility.h"
#include "mesh/model_file.h"

// The materials that a ship's texture has: rectangles with the left, top, right and bottom edge in pixels.
static constexpr SDT_texel_rect CANOPY = {149, 0, 255, 148}, WING = {0, 151, 139, 255},
                                LEG = {140, 0, 148, 95}, PANELS = {149, 151, 183, 207};
static constexpr SDT_texel_rect GLASS = {199, 119, 255, 148}, BRIDGE_WINDOWS = {149, 119, 197, 148};
// Panels of the second and third ship style, and metals of all three.
static constexpr SDT_texel_rect PANELS_2 = {184, 151, 218, 207}, PANELS_3 = {219, 151, 253, 207},
                                METAL_1 = {140, 20, 148, 39}, METAL_2 = {149, 20, 157, 39},
                                METAL_3 = {158, 20, 166, 39};
// Parts of the materials above: smaller rectangles of the texture.
static constexpr SDT_texel_rect MIDDLE_OF_PANELS = {153, 151, 178, 207},
                                MIDDLE_OF_PANELS_2 = {189, 151, 213, 207},
                                MIDDLE_OF_PANELS_3 = {225, 151, 247, 207};
static constexpr SDT_texel_rect TOP_OF_LEG = {142, 20, 148, 30}, FOOT_OF_LEG = {142, 80, 148, 90};
static constexpr SDT_texel_rect GLASS_WITHOUT_EDGE = {200, 119, 255, 148};

constexpr SDT_texel_remap sdsh_tex_layouts[SD_SHIP_LAYOUTS] = {
    // rows 0 to 6: canopies
    {CANOPY, GLASS},
    {CANOPY, BRIDGE_WINDOWS},
    {CANOPY, TOP_OF_LEG},
    {CANOPY, FOOT_OF_LEG},
    {CANOPY, METAL_1},
    {CANOPY, METAL_2},
    {CANOPY, METAL_3},
    // rows 7 to 14: wings
    {WING, GLASS_WITHOUT_EDGE},
    {WING, GLASS},
    {WING, MIDDLE_OF_PANELS},
    {WING, MIDDLE_OF_PANELS_2},
    {WING, MIDDLE_OF_PANELS_3},
    {WING, METAL_1},
    {WING, METAL_2},
    {WING, METAL_3},
    // rows 15 to 17: landing legs and weapon mounts, with the metals of the three ship styles
    {LEG, LEG},
    {LEG, {149, 0, 157, 95}},
    {LEG, {158, 0, 166, 95}},
    // rows 18 to 20: hulls, with the panels of the three ship styles
    {PANELS, PANELS},
    {PANELS, PANELS_2},
    {PANELS, PANELS_3},
    // rows 21 to 23: wings, with the panels of the three ship styles
    {PANELS, PANELS},
    {PANELS, PANELS_2},
    {PANELS, PANELS_3},
};

// The vertices of each wing model that middle_raise and tip_raise move. Each number is the first of four
// vertices, which form a cross-section of the wing; 0: none.
static constexpr struct {
    int middle_vertex, second_middle_vertex, tip_vertex;
} CROSS_SECTIONS[SD_WING_TYPES] = {
    {4, 0, 8}, {4, 8, 12}, {4, 8, 12}, {4, 8, 12}, {4, 0, 12}, {4, 0, 8}, {0, 0, 4}, {0, 0, 4},
};

static SDT_poly_def models[SD_WING_TYPES];

void sd_load_wings() {
    for (int i = 0; i < SD_WING_TYPES; ++i) {
        char path[40];
        snprintf(path, sizeof path, "objects/ship_wing%d.txt", i + 1);
        sd_read_part_file(path, i, models[i]);
    }
}

static void raise(SDT_poly_def& part, int first_vertex, float by) {
    if (first_vertex)
        for (int i = 0; i < 4; ++i) part.vertices[first_vertex + i].y += by;
}

static void turn(SDT_poly_def& part, int32_t angle) {
    for (int i = 0; i < part.vertex_count; ++i)
        mt_rotate_2d(part.vertices[i], in_cos_table[angle], in_sin_table[angle]);
}

static void change_material(SDT_poly_def& wing, int32_t remap_row) {
    if (remap_row <= 0 || remap_row > SD_SHIP_LAYOUTS - SD_FIRST_WING_LAYOUT) return;
    sd_remap_face_tex_coords(wing.face_count, wing.faces,
                             sdsh_tex_layouts[SD_FIRST_WING_LAYOUT + remap_row - 1]);
}

void sd_add_mounted_wing(SDT_poly_def& part, const SDT_wing_mount& mount, int32_t texture, int32_t angle,
                         bool mirror, const MTT_vector& at) {
    SDT_wing_comp wing;
    wing.texture = texture;
    wing.wing_type = mount.wing_type;
    wing.span = mount.span;
    wing.chord = mount.chord;
    wing.middle_raise = mount.middle_raise;
    wing.tip_raise = mount.tip_raise;
    wing.angle = angle;
    wing.mirror = mirror;
    wing.mount_z = mount.z;  // has no effect: the position is `at`
    wing.rotate_first = 0;   // turn the wing only once, at the end (rotate_last)
    SDT_poly_def wing_part;
    if (sd_create_wing(wing_part, wing)) return;
    sd_translate_vertices(wing_part.vertex_count, wing_part.vertices, at.x, at.y, at.z);
    change_material(wing_part, mount.remap_row);
    sd_merge_poly_defs(part, wing_part);
}

static void sd_add_sub_wings(SDT_poly_def& part, const SDT_wing_comp& parent, const SDT_wing_mount& mount,
                             const MTT_vector root) {
    if (mount.count == 0) return;
    const MTT_vector at = {parent.mirror ? root.x - mount.x : root.x + mount.x, root.y + mount.y,
                           root.z + mount.z};
    sd_add_mounted_wing(part, mount, parent.texture, mount.angle, parent.mirror, at);
    if (mount.count != 1)
        sd_add_mounted_wing(part, mount, parent.texture, MT_TURN - mount.angle, parent.mirror, at);
}

static void mirror_wing(SDT_poly_def& part) {
    for (int i = 0; i < part.vertex_count; ++i) part.vertices[i].x = -part.vertices[i].x;
    // The mirrored faces can be seen only from inside the wing: turn them over.
    for (int i = 0; i < part.face_count; ++i) sd_reverse_corners(part.faces[i]);
}

static void shape_wing(SDT_poly_def& part, const SDT_wing_comp& wing, double span_scale, double chord_scale) {
    if (wing.rotate_first == 1) turn(part, wing.angle);
    for (int i = 0; i < part.vertex_count; ++i) {
        MTT_vector& v = part.vertices[i];
        v = {float(v.x * span_scale), float(v.y * chord_scale), float(v.z * chord_scale)};
    }
    const auto& sections = CROSS_SECTIONS[wing.wing_type];
    raise(part, sections.middle_vertex, wing.middle_raise);
    raise(part, sections.second_middle_vertex, wing.middle_raise);
    raise(part, sections.tip_vertex, wing.tip_raise);
    if (wing.rotate_last == 1) turn(part, wing.angle);
}

int sd_create_wing(SDT_poly_def& part, SDT_wing_comp& wing) {
    if (wing.wing_type < 0 || wing.wing_type >= SD_WING_TYPES) {
        UT_ERROR("Unrecognised Wing Type %d", wing.wing_type);
        return 1;
    }
    const auto& sections = CROSS_SECTIONS[wing.wing_type];
    const SDT_poly_def& model = models[wing.wing_type];
    // The model's own length and width, read from the positions of two of its vertices.
    const double model_span = fabs(model.vertices[sections.tip_vertex + 1].x),
                 model_chord = fabs(model.vertices[2].z);
    if (model_span == 0 || model_chord == 0) {
        UT_ERROR("The model of Wing Type %d has no size", wing.wing_type);
        return 1;
    }
    part = model;
    shape_wing(part, wing, wing.span / model_span, wing.chord / model_chord);
    part.texture = uint16_t(wing.texture);
    for (int i = 0; i < part.face_count; ++i)
        part.faces[i].texture_a = part.faces[i].texture_b = part.texture;
    if (wing.mirror) mirror_wing(part);
    if (sections.middle_vertex)
        sd_add_sub_wings(part, wing, wing.sub_wings[0], part.vertices[sections.middle_vertex]);
    sd_add_sub_wings(part, wing, wing.sub_wings[1], part.vertices[sections.tip_vertex]);
    part.radius = wing.radius = sd_det_radius(part.vertex_count, part.vertices);
    return 0;
}
