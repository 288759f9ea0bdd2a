// Builds the pieces of which an animal's parts consist: solids, ready-made meshes and skin.
#include <algorithm>

#include "device/picture/bmp_list.h"
#include "life/animals/animal_local.h"
#include "mesh/convert.h"
#include "mesh/model_file.h"
#include "mesh/sphere.h"
#include "mesh/vertices.h"

static SDT_poly_def meshes[SDAN_MESHES];

// Makes the round eye that all insects share.
static void create_eyeball(SDT_poly_def& part, int32_t type) {
    SDT_work_poly& work = sd_work_poly;
    constexpr float RADIUS = 10;
    // The sphere consists of pentagons. ROUND_CAPS moves their middles outwards, which makes it rounder.
    constexpr bool ROUND_CAPS = true;
    sdpg_create_base_sphere(work, RADIUS, ROUND_CAPS);
    // This rectangle of the texture (left, top, right, bottom) has the colour of the eyes.
    sd_set_face_tex_rect(work.face_count, work.faces, BM_ANIMAL_SKIN_SLOT, {0, 240, 9, 249});
    part.type = type;
    part.vertex_count = work.vertex_count;
    part.face_count = work.face_count;
    std::copy_n(work.vertices, part.vertex_count, part.vertices);
    std::copy_n(work.faces, part.face_count, part.faces);
}

void sdan_load_part_meshes() {
    for (int32_t profile :
         {SDAN_ROUND_BODY, SDAN_WAISTED_BODY, SDAN_SKULL, SDAN_JAW, SDAN_UPPER_LIMB, SDAN_LOWER_LIMB,
          SDAN_TAIL_TIP, SDAN_TAIL_SEGMENT, SDAN_NECK_SEGMENT, SDAN_SPARE_SEGMENT})
        sd_load_profile(profile);
    // `type` is a number that the part gets when it is read. Nothing uses these numbers, so it doesn't matter
    // that some are equal.
    // clang-format off
    constexpr struct { SDANT_mesh mesh; int32_t type; const char* path; } FILES[] = {
        {SDAN_PAW,            560, "objects/animal_foot1.txt"},
        {SDAN_HOOF,           561, "objects/animal_foot2.txt"},
        {SDAN_HAND,           570, "objects/animal_hand1.txt"},
        {SDAN_HORN,           600, "objects/animal_horn1.txt"},
        {SDAN_FEATHER,        620, "objects/animal_feather1.txt"},
        {SDAN_PLATE,          610, "objects/animal_plate1.txt"},
        {SDAN_RIGHT_EYE,      601, "objects/animal_reye1.txt"},
        {SDAN_LEFT_EYE,       600, "objects/animal_leye1.txt"},
        {SDAN_RIGHT_MANDIBLE, 611, "objects/animal_rmand1.txt"},
        {SDAN_LEFT_MANDIBLE,  610, "objects/animal_lmand1.txt"},
    };
    // clang-format on
    for (const auto& file : FILES) sd_read_part_file(file.path, file.type, meshes[file.mesh]);
    constexpr int32_t EYEBALL_TYPE = 602;
    create_eyeball(meshes[SDAN_EYEBALL], EYEBALL_TYPE);
}

// ---- solids, made by turning a profile around an axis

SDANT_section sdan_section(double width, double height, double depth) {
    return {float(width), float(height), float(depth)};
}

SDANT_section operator*(const SDANT_section& s, double factor) {
    return sdan_section(s.width * factor, s.height * factor, s.depth * factor);
}

SDANT_section sdan_section_at(const SDT_cyl_comp& cylinder, int where) {
    return {cylinder.width[where], cylinder.height[where], cylinder.depth[where]};
}

SDT_cyl_comp sdan_make_cylinder(int32_t profile, int sides, double length, const SDANT_section& start,
                                const SDANT_section& middle, const SDANT_section& end) {
    SDT_cyl_comp c;
    c.type = profile;
    c.segments = sides;
    c.distortion = SD_WIDTH;  // scales the solid to the widths, heights and depths below
    // top_length and bottom_length only count if the caller changes `distortion` to SD_WIDTH_LENGTH.
    c.length = c.top_length = c.bottom_length = float(length);
    int where = SDAN_START;
    for (const SDANT_section& section : {start, middle, end}) {
        c.width[where] = section.width;
        c.height[where] = section.height;
        c.depth[where++] = section.depth;
    }
    return c;
}

SDT_cyl_comp sdan_make_tube(int32_t profile, int sides, double length, const SDANT_section& section) {
    SDT_cyl_comp c = sdan_make_cylinder(profile, sides, length, section, section, section);
    c.suppress_top = c.suppress_bottom = 1;  // the ends are scaled like the middle, not by their own sizes
    return c;
}

static void append_part(const SDANT_animal_design& design, int32_t u, int32_t v) {
    SDT_poly_def& part = sd_part_poly_def;
    sd_shift_face_tex_coords(part.face_count, part.faces, u, v);
    part.texture = design.texture;
    sd_add_poly_def_to_work_poly(part, sd_work_poly);
}

void sdan_add_cylinder(const SDANT_animal_design& design, SDT_cyl_comp& cylinder) {
    cylinder.texture = design.texture;
    if (sd_create_distorted_cylinder(sd_part_poly_def, cylinder) == 0) append_part(design, design.u_shift, 0);
}

// ---- ready-made meshes

void sdan_add_piece(const SDANT_animal_design& design, const SDANT_piece& p) {
    SDT_poly_def& part = sd_part_poly_def = meshes[p.mesh];
    sd_fit_vertices_to_size(part.vertex_count, part.vertices, float(p.width), float(p.height),
                            float(p.length));
    sd_rotate_vertices(part.vertex_count, part.vertices, p.tilt, 0, 0);
    sd_rotate_vertices(part.vertex_count, part.vertices, p.angles.x, p.angles.y, p.angles.z);
    sd_translate_vertices(part.vertex_count, part.vertices, p.position.x, p.position.y, p.position.z);
    append_part(design, p.u, p.v);
}

MTT_vector sdan_add_spike(const SDANT_animal_design& design, int32_t y_angle, double length, double width) {
    const SDANT_spine_row& spines = design.spines;
    constexpr int32_t LAY_DOWN = 90'000;  // the mesh of a horn stands upright: tilt it by 90 degrees
    sdan_add_piece(design,
                   {SDAN_HORN, width, length, width, spines.u, spines.v, {0, y_angle, 0}, {}, LAY_DOWN});
    MTT_vector tip = {0, 0, float(length)};
    mt_rotate_point(tip, 0, y_angle, 0);
    return tip;
}

void sdan_add_web(const SDANT_animal_design& design, int32_t u, std::initializer_list<MTT_vector> corners) {
    SDT_poly_def& part = sd_part_poly_def;
    part.vertex_count = int32_t(corners.size());
    std::copy(corners.begin(), corners.end(), part.vertices);
    part.face_count = 1;
    SDT_face& face = part.faces[0] = {};
    // The corners of a rectangle on the texture. append_part moves it by `u` to the chosen colour.
    const SDT_texel texels[4] = {{0, 29}, {9, 29}, {9, 10}, {0, 10}};
    for (uint32_t k = 0; k < corners.size(); ++k) {
        face.corners[k] = k;
        face.texels[k] = texels[k];
    }
    face.two_sided = 1;
    face.vertex_count = uint8_t(corners.size());
    constexpr int32_t NO_SHIFT_OF_V = 0;
    append_part(design, u, NO_SHIFT_OF_V);
}

// ---- parts

SDT_component& sdan_finish_part(SDANT_animal& animal, int32_t type, SDANT_region region) {
    SDT_component& part = animal.parts[animal.part_count++] = {};
    part.position = animal.chains[region][SDAN_RIGHT].root;
    part.type = type;
    part.joint = 2 * region + SDAN_RIGHT;
    part.mesh = INT_NO_MODEL;  // there is no older model to replace
    sd_prepare_d3d_structure(part.mesh, sd_work_poly);
    sd_empty_work_poly(sd_work_poly, "ANIMAL COMP");
    return part;
}

void sdan_add_left_part(SDANT_animal& animal, const SDT_component& right) {
    SDT_component& left = animal.parts[animal.part_count++] = right;
    left.position.x = -right.position.x;
    left.joint = right.joint + SDAN_LEFT;
}

SDANT_chain& sdan_add_left_chain(SDANT_animal& animal, SDANT_region region) {
    SDANT_chain& left = animal.chains[region][SDAN_LEFT] = animal.chains[region][SDAN_RIGHT];
    left.root.x = -left.root.x;
    left.mirrored = true;
    return left;
}
