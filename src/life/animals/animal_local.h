// animal_local.h: what the builders of an animal's parts share.
//
// A builder adds pieces to the working model (sd_work_poly) and then calls sdan_finish_part, which makes them
// one part of the animal. animal_types.cpp calls the builders.
#pragma once
#include <initializer_list>

#include "life/animals/animal.h"

constexpr int SDAN_SIDES = 10;  // segments around the axis of body, neck, head and tail

// The profiles of an animal's solid pieces: their types in sd_cyl_profile_table.
enum : int32_t {
    SDAN_ROUND_BODY = 500,
    SDAN_WAISTED_BODY = 501,
    SDAN_TAIL_TIP = 520,
    SDAN_TAIL_SEGMENT = 521,
    SDAN_NECK_SEGMENT = 522,
    SDAN_SPARE_SEGMENT = 523,  // no animal has such a segment
    SDAN_UPPER_LIMB = 551,
    SDAN_LOWER_LIMB = 555,
    SDAN_SKULL = 580,
    SDAN_JAW = 590,
};
// Ready-made meshes, which are only scaled, turned and moved.
enum SDANT_mesh {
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
// Reads the files of all ready-made meshes and profiles for animals. Called at start-up.
void sdan_load_part_meshes();

// Returns a random whole number from 0 to count - 1, divided by `divisor`: sdan_random(11, 10) is 0 to 1 in
// steps of 0.1.
inline double sdan_random(int count, double divisor = 1) {
    return mt_random() % count / divisor;
}

// ---- pieces (animal_pieces.cpp): each is appended to sd_work_poly

// A cross-section of a solid: how far it reaches from the axis.
struct SDANT_section {
    float width, height, depth;  // sideways, up, down
};
SDANT_section sdan_section(double width, double height, double depth);
SDANT_section operator*(const SDANT_section& section, double factor);
enum { SDAN_START, SDAN_MIDDLE, SDAN_END };  // places along a solid's axis, each with a cross-section
SDANT_section sdan_section_at(const SDT_cyl_comp& cylinder, int where);

// Returns the description of a solid that reaches from the origin along -z. sdan_add_cylinder builds it.
// `sides` is the number of segments around its axis.
SDT_cyl_comp sdan_make_cylinder(int32_t profile, int sides, double length, const SDANT_section& start,
                                const SDANT_section& middle, const SDANT_section& end);
// Returns the description of a solid with the same cross-section from end to end.
SDT_cyl_comp sdan_make_tube(int32_t profile, int sides, double length, const SDANT_section& section);
// Builds the solid that `cylinder` describes and appends it to sd_work_poly. Sets its top_mount_z and
// bottom_mount_z: where other parts can be attached. If the solid can't be built, logs an error and adds
// nothing.
void sdan_add_cylinder(const SDANT_animal_design& design, SDT_cyl_comp& cylinder);

// A ready-made mesh with its size and place.
struct SDANT_piece {
    SDANT_mesh mesh;
    double width, height, length;  // size along x, y and z
    int32_t u = 0, v = 0;          // added to the texture coordinates, in texels
    SDT_joint_angles angles = {};
    MTT_vector position = {};
    int32_t tilt = 0;  // turns the mesh about the x axis, before `angles` are applied
};
void sdan_add_piece(const SDANT_animal_design& design, const SDANT_piece& piece);
// Adds a thin spike that begins at the origin, to hold the skin of a fin or wing. At the angle 0 it points
// along z; y_angle turns it about the y axis. Returns the position of its tip.
MTT_vector sdan_add_spike(const SDANT_animal_design& design, int32_t y_angle, double length, double width);
// Adds skin between three or four corners. `u` chooses the colour of the skin.
void sdan_add_web(const SDANT_animal_design& design, int32_t u, std::initializer_list<MTT_vector> corners);

// ---- parts
// Makes one new part of the animal from all pieces in sd_work_poly, and returns this part. Empties
// sd_work_poly for the next part. If the region has a right and a left side, the part belongs to the right
// side.
SDT_component& sdan_finish_part(SDANT_animal& animal, int32_t type, SDANT_region region);
// Adds a copy of a right limb's part to the left limb. Both parts use the same model.
void sdan_add_left_part(SDANT_animal& animal, const SDT_component& right);
// Copies the joints of the region's right limb, wing or antenna to the left one, as a mirror image. Returns
// the left joints.
SDANT_chain& sdan_add_left_chain(SDANT_animal& animal, SDANT_region region);

// ---- animal_spines.cpp
// Chooses the spines on the animal's back by chance, for a back of this length and height.
void sdan_init_spine_row(SDANT_animal_design& design, float length, float height);
// Adds the horns or plates that `row` describes to sd_work_poly.
void sdan_create_spine_row(const SDANT_animal_design& design, const SDANT_spine_row& row);

// ---- animal_limbs.cpp
// The size of a leg or arm, and where it is attached. Describes the right limb; the left one is its mirror
// image.
struct SDANT_limb_param {
    double length, width, thickness;           // of a leg's upper segment; all others are in proportion
    MTT_vector root;                           // where the limb is attached to the body
    SDANT_mesh end;                            // paw, hoof or hand
    double end_length, end_width, end_height;  // size of a paw or hoof; a hand gets 0.8 times this size
    bool sprawling = false;                    // the knee is above the hip, as on an insect
};
void sdan_create_legs(SDANT_animal_design& design, SDANT_region region, const SDANT_limb_param& limb);
void sdan_create_arms(SDANT_animal_design& design, const SDANT_limb_param& limb);
// Adds one segment of a limb to sd_work_poly. `taper` is the width of the segment's end divided by the width
// of its start.
void sdan_create_limb_segment(const SDANT_animal_design& design, int32_t profile, double length,
                              const SDANT_section& section, double taper);
constexpr double SDAN_NO_TAPER = 1;

// ---- animal_head.cpp
struct SDANT_head_param {
    bool insect;
    double neck_length;  // ten times the length of a segment
    int neck_segments;   // 4 to 6
    double head_length;
    MTT_vector root;  // where the neck is attached to the body
};
void sdan_create_head_and_neck(SDANT_animal_design& design, const SDANT_head_param& head);

// ---- animal_tail.cpp
enum SDANT_tail_kind { SDAN_LONG_TAIL, SDAN_SEGMENTED_TAIL, SDAN_FIN_TAIL, SDAN_FAN_TAIL };
struct SDANT_tail_param {
    SDANT_tail_kind kind;
    double length;
    int segments;  // long tails have 4 to 6 segments, segmented tails 6 or 9
    MTT_vector root;
    SDANT_section base;        // cross-section where the tail joins the body
    SDANT_section swell = {};  // segmented tails: decides how thick the thickest segments are
    // Fins and fans: how long the tail is at five places from its middle outwards, divided by `length`.
    const float* spread = nullptr;
};
// Returns the measures of a flier's tail: a fan of feathers if `feathered` is true, otherwise a fin of skin.
// Chooses its shape by chance.
SDANT_tail_param sdan_set_flyer_tail(const SDANT_animal_design& design, bool feathered,
                                     const MTT_vector& root);
void sdan_create_tail(SDANT_animal_design& design, const SDANT_tail_param& tail);

// ---- animal_wings.cpp
enum SDANT_wing_style { SDAN_POINTED_WING, SDAN_SWEPT_WING, SDAN_ROUND_WING };
// The size and shape of the right wing. The left one is its mirror image.
struct SDANT_wing_param {
    bool feathered;          // true: a wing of feathers; false: of skin
    SDANT_wing_style style;  // shape of the tip
    float span;              // how far the wing reaches outwards from its wrist
    float chords[3];         // width of the wing, from front to back: at the body, the elbow and the wrist
};
SDANT_wing_param sdan_init_wing_param(const SDANT_animal_design& design);  // chooses the wing by chance
void sdan_create_wings(SDANT_animal_design& design, const SDANT_wing_param& wing, const MTT_vector& root);

// ---- animal_types.cpp
// Builds a random animal of this type in an empty design. The caller sets its radius and speeds, which follow
// from the finished parts.
void sdan_create_animal(SDANT_animal_design& design, SDANT_type type);
