// animal_local.h: what the builders of an animal's parts share.
//
// A builder gathers pieces in sd_work_poly and closes them into a part. animal_types.cpp calls the builders.
#pragma once
#include <initializer_list>

#include "life/animals/animal.h"

constexpr int SDAN_SIDES = 10;  // of body, neck, head and tail

enum : int32_t {  // rows of sd_cyl_profile_table
    SDAN_ROUND_BODY = 500,
    SDAN_WAISTED_BODY = 501,
    SDAN_TAIL_TIP = 520,
    SDAN_TAIL_SEGMENT = 521,
    SDAN_NECK_SEGMENT = 522,
    SDAN_SPARE_SEGMENT = 523,
    SDAN_UPPER_LIMB = 551,
    SDAN_LOWER_LIMB = 555,
    SDAN_SKULL = 580,
    SDAN_JAW = 590,
};
enum SDANT_mesh {  // copied whole
    SDAN_PAW,
    SDAN_HOOF,
    SDAN_HAND,
    SDAN_HORN,
    SDAN_FEATHER,
    SDAN_PLATE,
    SDAN_RIGHT_EYE,
    SDAN_LEFT_EYE,
    SDAN_RIGHT_MANDIBLE,
    SDAN_LEFT_MANDIBLE,
    SDAN_EYEBALL,
    SDAN_MESHES
};
void sdan_load_part_meshes();

inline double sdan_draw(int count, double divisor = 1) {  // 0 to count - 1, divided
    return mt_random() % count / divisor;
}

// ---- pieces (animal_pieces.cpp): each is appended to sd_work_poly

struct SDANT_section {           // across a turned part, from its axis
    float width, height, depth;  // sideways, up, down
};
SDANT_section sdan_section(double width, double height, double depth);
SDANT_section operator*(const SDANT_section& section, double factor);
enum { SDAN_START, SDAN_MIDDLE, SDAN_END };
SDANT_section sdan_section_at(const SDT_cyl_comp& cylinder, int where);

// The record of a turned piece that reaches from the origin along -z.
SDT_cyl_comp sdan_make_cylinder(int32_t profile, int sides, double length, const SDANT_section& start,
                                const SDANT_section& middle, const SDANT_section& end);
SDT_cyl_comp sdan_make_tube(int32_t profile, int sides, double length, const SDANT_section& section);
void sdan_add_cylinder(const SDANT_animal_design& design, SDT_cyl_comp& cylinder);

struct SDANT_piece {
    SDANT_mesh mesh;
    double width, height, length;  // how far it reaches along x, y and z
    int32_t u = 0, v = 0;          // added to its texels
    SDT_joint_angles angles = {};
    MTT_vector position = {};
    int32_t tilt = 0;  // about x, before the angles
};
void sdan_add_piece(const SDANT_animal_design& design, const SDANT_piece& piece);
// A ray of a fin or a finger of a wing: a horn along z, turned about y. Returns its tip.
MTT_vector sdan_add_spike(const SDANT_animal_design& design, int32_t y_angle, double length, double width);
// Skin between three or four corners, in the colour of the spines at that u.
void sdan_add_web(const SDANT_animal_design& design, int32_t u, std::initializer_list<MTT_vector> corners);

// ---- parts
// Makes the pieces so far a part of the region's right, or only, chain, and empties sd_work_poly.
SDT_component& sdan_close_part(SDANT_animal& animal, int32_t type, SDANT_region region);
void sdan_add_left_part(SDANT_animal& animal, const SDT_component& right);    // with the same model
SDANT_chain& sdan_add_left_chain(SDANT_animal& animal, SDANT_region region);  // the right one's mirror image

// ---- animal_spines.cpp
void sdan_init_spine_row(SDANT_animal_design& design, float length, float height);  // draws those of its back
void sdan_create_spine_row(const SDANT_animal_design& design, const SDANT_spine_row& row);

// ---- animal_limbs.cpp
struct SDANT_limb_param {             // of the right one
    double length, width, thickness;  // of the upper segment
    MTT_vector root;
    SDANT_mesh end;
    double end_length, end_width, end_height;
    bool sprawling = false;  // its knee above the hip, as an insect's
};
void sdan_create_legs(SDANT_animal_design& design, SDANT_region region, const SDANT_limb_param& limb);
void sdan_create_arms(SDANT_animal_design& design, const SDANT_limb_param& limb);
void sdan_create_limb_segment(const SDANT_animal_design& design, int32_t profile, double length,
                              const SDANT_section& section, double taper);

// ---- animal_head.cpp
struct SDANT_head_param {
    bool insect;
    double neck_length;  // each segment is a tenth of it
    int neck_segments;   // 6 at most; with fewer than 4 there is no head
    double head_length;
    MTT_vector root;
};
void sdan_create_head_and_neck(SDANT_animal_design& design, const SDANT_head_param& head);

// ---- animal_tail.cpp
enum SDANT_tail_kind { SDAN_LONG_TAIL, SDAN_SEGMENTED_TAIL, SDAN_FIN_TAIL, SDAN_FAN_TAIL };
struct SDANT_tail_param {
    SDANT_tail_kind kind;
    double length;
    int segments;  // long: 4 to 6; segmented: 6 or 9
    MTT_vector root;
    SDANT_section base, swell = {};  // where it joins the body; what a segmented one grows towards
    const float* spread = nullptr;   // fin and fan: five lengths from the middle outwards, in tail lengths
};
SDANT_tail_param sdan_set_flyer_tail(const SDANT_animal_design& design, bool feathered,
                                     const MTT_vector& root);
void sdan_create_tail(SDANT_animal_design& design, const SDANT_tail_param& tail);

// ---- animal_wings.cpp
enum SDANT_wing_style { SDAN_POINTED_WING, SDAN_SWEPT_WING, SDAN_ROUND_WING };
struct SDANT_wing_param {  // of the right one
    bool feathered;
    SDANT_wing_style style;  // of its tip
    float span;
    float chords[3];  // from front to back: at the body, at the elbow, at the wrist
};
SDANT_wing_param sdan_init_wing_param(const SDANT_animal_design& design);  // draws them
void sdan_create_wings(SDANT_animal_design& design, const SDANT_wing_param& wing, const MTT_vector& root);

// ---- animal_types.cpp: everything of an animal of that type but its radius and speeds
void sdan_create_animal(SDANT_animal_design& design, SDANT_type type);
