// Necks and heads: one kind of head with a jaw and teeth, another for insects. A head is built with its snout
// towards -z; the animations turn it forwards. The proportions are tuned by eye.
#include <algorithm>
#include <cmath>

#include "life/animals/animal_local.h"

// Returns a vertex of the skull or jaw, which must be the first piece in the working model. `side` counts the
// segments around the axis from the top, `point` the points of the profile from the neck to the snout.
static MTT_vector point_of(const SDT_cyl_comp& cylinder, int side, int point) {
    // The part that stores the profile has two vertices for each point.
    const int points = sd_find_profile(cylinder.type)->vertex_count / 2;
    return sd_work_poly.vertices[side * points + point];
}

static SDT_cyl_comp add_shape(const SDANT_animal_design& design, int32_t profile, double length,
                              const SDANT_section& start, const SDANT_section& middle,
                              const SDANT_section& end) {
    SDT_cyl_comp cylinder = sdan_make_cylinder(profile, SDAN_SIDES, length, start, middle, end);
    cylinder.distortion = SD_WIDTH_LENGTH;
    sdan_add_cylinder(design, cylinder);
    return cylinder;
}

// ---- what grows on a skull

static void sdan_create_eyes(const SDANT_animal_design& design, const SDT_cyl_comp& skull, bool insect) {
    const double width = skull.width[SDAN_MIDDLE], height = skull.height[SDAN_MIDDLE];
    SDANT_piece eye = {
        .mesh = SDAN_RIGHT_EYE, .width = 0.6 * width, .height = 0.375 * height, .length = 0.375 * height};
    if (insect)
        eye = {
            .mesh = SDAN_EYEBALL, .width = 0.525 * width, .height = 0.675 * height, .length = 0.45 * width};
    // Each of the two skins on the texture (u_shift chooses one) shows four colours for the eyes of insects,
    // 10 texels apart, and two for the eyes of other animals, 20 texels apart.
    eye.u = design.u_shift + (insect ? mt_random() % 4 * 10 : mt_random() % 2 * 20);
    // The right eye looks sideways. Round eyes needn't be turned.
    eye.angles.y = insect ? 0 : 260'000;
    constexpr int EYE_POINT = 4;  // point of the skull's profile at the eyes, counted from the neck
    constexpr int BESIDE_TOP = 1, OTHER_SIDE = SDAN_SIDES - 1;  // the two segments beside the skull's top
    eye.position = point_of(skull, BESIDE_TOP, EYE_POINT);
    sdan_add_piece(design, eye);

    if (!insect) eye.mesh = SDAN_LEFT_EYE;
    eye.angles.y = MT_TURN - eye.angles.y;
    eye.position = point_of(skull, OTHER_SIDE, EYE_POINT);
    sdan_add_piece(design, eye);
}

enum Head_kind : bool { JAW_HEAD, INSECT_HEAD };

namespace {
struct Teeth {
    int count;
    double size;
    double fang;  // size of the foremost tooth of a row divided by the size of the other teeth
};
}  // namespace
// The mesh of a tooth is a small horn, which points up.
static void add_tooth(const SDANT_animal_design& design, double size, const SDT_joint_angles& angles,
                      const MTT_vector& position) {
    constexpr int TEXEL = 256;  // u and v of a texel with the colour of teeth
    sdan_add_piece(design, {.mesh = SDAN_HORN,
                            .width = 0.075 * size,
                            .height = 0.75 * size,
                            .length = 0.075 * size,
                            .u = TEXEL,
                            .v = TEXEL,
                            .angles = angles,
                            .position = position});
}

// Adds a row of teeth along the right and left edge of a skull or jaw (`bone`), from the snout to the cheeks.
static void sdan_create_horns(const SDANT_animal_design& design, const SDT_cyl_comp& bone,
                              const Teeth& teeth) {
    const int32_t half_turn = bone.type == SDAN_SKULL ? 180'000 : 0;  // the teeth of a skull point down
    const SDT_joint_angles angles = {350'000, 0, half_turn};          // 350'000: they lean by 10 degrees
    constexpr int AT_SNOUT = 6, AT_CHEEK = 5;  // places along the bone, counted from the neck
    for (int edge : {3, SDAN_SIDES - 3}) {     // places around the bone, counted from its top
        MTT_vector position = point_of(bone, edge, AT_SNOUT);
        const MTT_vector row = point_of(bone, edge, AT_CHEEK) - position;
        position.x = float(0.9 * position.x);  // a little inwards from the edge
        for (int i = 0; i < teeth.count; ++i) {
            const double size = teeth.size * (i == 0 ? teeth.fang : 1);
            add_tooth(design, size, angles, position);
            position = mt_add_vector(position, row, 1.0 / teeth.count);
        }
    }
}

namespace {
struct Head_spines {
    int rows, in_each_row;
    int32_t from_top;  // angle around the skull's axis, from the top of the skull to the first row
    double height;
    double girth;  // width of a spine divided by its height
};
}  // namespace
static void set_spines(SDANT_spine_row& row, const Head_spines& spines) {
    row.rows = spines.rows;
    row.items = spines.in_each_row;
    row.row_start_angle = spines.from_top;
    row.row_end_angle = spines.rows > 1 ? MT_TURN - spines.from_top : spines.from_top;
    row.first_size = row.middle_size = row.last_size = float(spines.height);
    row.width_factor = row.depth_factor = float(spines.girth * spines.height);
}

static void choose_comb(SDANT_spine_row& row, double skull_height) {
    set_spines(row,
               {.rows = 1, .in_each_row = 4, .from_top = 0, .height = 2.5 * skull_height, .girth = 0.05});
    const bool falling = mt_random() % 2;
    row.first_size = float((falling ? 3 : 2) * skull_height);
    row.last_size = float((falling ? 2 : 3) * skull_height);
}

static void choose_spikes(SDANT_spine_row& row, double skull_height, const SDT_cyl_comp& skull) {
    const int32_t from_top = 90'000 - mt_random() % 45'000;
    set_spines(
        row, {.rows = 2, .in_each_row = 1, .from_top = from_top, .height = 3 * skull_height, .girth = 0.075});
    // 45'000 leans backwards here, because the snout points towards -z.
    const int32_t least_tilt = mt_random() % 2 ? 45'000 : 315'000;
    row.item_start_angle = row.item_end_angle = least_tilt + mt_random() % 20'000;
    row.web = false;
    row.start_y = float(-skull_height / 1.2);
    constexpr int BESIDE_TOP = SDAN_SIDES - 1, AT_CHEEK = 5;
    // The row reaches from the neck (z = 0) to the cheeks. Its only spike stands in the middle.
    row.length = fabsf(point_of(skull, BESIDE_TOP, AT_CHEEK).z);
    row.u = 0;  // the spikes have a colour of their own
    row.v = 200;
}

static void choose_crest(SDANT_spine_row& row, double skull_height) {
    const int32_t from_top = 60'000 - mt_random() % 45'000;
    set_spines(row,
               {.rows = 2, .in_each_row = 3, .from_top = from_top, .height = 2 * skull_height, .girth = 0.1});
    row.item_start_angle = row.item_end_angle = 45'000;
}

static void sdan_create_head_spines(const SDANT_animal_design& design, const SDT_cyl_comp& skull) {
    const double skull_height = skull.height[SDAN_MIDDLE];
    constexpr int TOP = 0, CROWN = 3;
    const float crown_z = point_of(skull, TOP, CROWN).z;
    SDANT_spine_row row = design.spines;
    row.plates = false;
    row.web = true;
    row.start_y = 0;
    // With these two values the first spine stands at the neck, and the others in front of it.
    row.extra_step = crown_z;
    row.length = -fabsf(crown_z);
    // A comb has skin between its spines. It is more frequent on animals that have such skin on their backs.
    if ((design.spines.web && mt_random() % 10 < 7) || mt_random() % 5 == 0)
        choose_comb(row, skull_height);
    else if (mt_random() % 3 == 0)
        choose_spikes(row, skull_height, skull);
    else if (mt_random() % 3 == 0)
        choose_crest(row, skull_height);
    else
        return;
    sdan_create_spine_row(design, row);
}

// ---- whole heads

namespace {
struct Snout {
    double width, height;  // size of the snout, as shares of the neck's width
};
}  // namespace
static Snout choose_random_snout(const Snout& flat, const Snout& round) {
    const int choice = mt_random() % 3;
    if (choice == 1) return {0.6, (sdan_random(20) + 15) / 10};  // a tall beak
    return choice == 0 ? flat : round;
}

static Teeth choose_upper_teeth(double neck_height) {
    Teeth teeth;
    teeth.count = mt_random() % 5 + 1;  // on each side of the mouth
    teeth.size = (sdan_random(6, 5) + 0.4) * 1.25 * neck_height;
    teeth.fang = sdan_random(11, 10) + 1.5;
    return teeth;
}

// Some animals whose upper fangs are small have tusks: lower teeth that are larger than the upper ones.
static Teeth choose_lower_teeth(const Teeth& upper) {
    const bool tusks = mt_random() % 5 == 0 && upper.fang < 2;
    Teeth lower = upper;
    lower.size *= sdan_random(6, 5) + tusks;
    lower.fang *= sdan_random(6, 5) + tusks;
    if (0.3 * upper.size > lower.size) lower.count = 0;
    return lower;
}

// Skull and jaw are two parts, so that the mouth can open.
static void sdan_create_jaw_head(SDANT_animal_design& design, double length, const SDANT_section& neck) {
    const double w = neck.width, h = neck.height, d = neck.depth;
    constexpr Snout FLAT = {.width = 0.6, .height = 0.6}, ROUND = {.width = 0.7, .height = 0.63};
    const Snout snout = choose_random_snout(FLAT, ROUND);
    const Teeth upper_teeth = choose_upper_teeth(h), lower_teeth = choose_lower_teeth(upper_teeth);

    // Width, height above the axis, and depth below it. Negative numbers leave room for the mouth: the skull
    // ends above the axis, and the jaw begins below it.
    const SDANT_section at_neck = sdan_section(w, h, 0.75 * d);
    const SDANT_section in_middle = sdan_section(1.5 * w, 2.5 * h, -0.25 * h);
    const SDANT_section at_snout = sdan_section(snout.width * w, snout.height * w, -0.25 * h);
    const SDT_cyl_comp skull = add_shape(design, SDAN_SKULL, length, at_neck, in_middle, at_snout);
    sdan_create_eyes(design, skull, JAW_HEAD);
    sdan_create_horns(design, skull, upper_teeth);
    sdan_create_head_spines(design, skull);
    sdan_finish_part(design.animal, SDAN_PART_SKULL, SDAN_HEAD);

    // The jaw is a little narrower and shorter than the skull (0.95, 0.98).
    const SDANT_section jaw_at_neck = sdan_section(w, 0, 0.5 * d);
    const SDANT_section jaw_middle = sdan_section(0.95 * 1.5 * w, -0.06 * d, 0.3 * d);
    const SDANT_section jaw_tip =
        sdan_section(0.95 * skull.width[SDAN_END], 0.7 * jaw_middle.height, 0.7 * jaw_middle.depth);
    const SDT_cyl_comp jaw = add_shape(design, SDAN_JAW, 0.98 * length, jaw_at_neck, jaw_middle, jaw_tip);
    sdan_create_horns(design, jaw, lower_teeth);
    sdan_finish_part(design.animal, SDAN_PART_JAW, SDAN_HEAD);
}

// The mandibles (the pincers of an insect's mouth) are parts of their own, so that they can move.
static void sdan_create_mandibles(SDANT_animal_design& design, const SDT_cyl_comp& skull) {
    const int32_t colour = 200 + mt_random() % 2 * 10;  // texture coordinate of one of two colours
    const double additional_width = sdan_random(11, 40);
    const double share_of_skull = sdan_random(11, 10) + 0.6;
    SDANT_piece mandible = {.mesh = SDAN_RIGHT_MANDIBLE,
                            .width = 0.75 * skull.width[SDAN_MIDDLE] + additional_width,
                            .height = 0.5 * skull.height[SDAN_MIDDLE],
                            .length = share_of_skull * skull.length,
                            .u = colour,
                            .v = 40};
    mandible.angles.y = 180'000;  // half a turn, because the mesh points away from the snout
    mandible.position.y = float(0.75 * mandible.height);
    sdan_add_piece(design, mandible);
    sdan_finish_part(design.animal, SDAN_PART_RIGHT_MANDIBLE, SDAN_HEAD);

    mandible.mesh = SDAN_LEFT_MANDIBLE;  // the position stays the same: the mesh itself lies on the left
    sdan_add_piece(design, mandible);
    sdan_finish_part(design.animal, SDAN_PART_LEFT_MANDIBLE, SDAN_HEAD);
}

static void sdan_create_antennae(SDANT_animal_design& design, const SDT_cyl_comp& skull) {
    constexpr int SEGMENTS = 9, SIDES = 4;
    constexpr struct {
        double length, width;       // of a segment, as a share of the skull's size
        double narrowing, growing;  // factors for width and length from one segment to the next
    } KINDS[] = {
        {0.5, 0.1, 0.9, 1},    // thin
        {0.5, 0.2, 0.8, 1},    // stout
        {0.25, 0.1, 0.9, 1.2}  // thin, with segments that grow longer towards the tip
    };
    const auto& kind = KINDS[mt_random() % 3];
    SDANT_animal& animal = design.animal;
    SDANT_chain& joints = animal.chains[SDAN_ANTENNAE][SDAN_RIGHT];
    joints.root = {float(-0.25 * skull.width[SDAN_MIDDLE]), float(-0.6 * skull.height[SDAN_MIDDLE]),
                   float(-0.8 * skull.length)};
    SDANT_section thickness = SDANT_section{1, 1, 1} * (kind.width * skull.width[SDAN_MIDDLE]);
    double length = kind.length * skull.length;
    for (int i = 0; i < SEGMENTS; ++i) {
        length *= kind.growing;
        SDT_cyl_comp segment = sdan_make_cylinder(SDAN_UPPER_LIMB, SIDES, length, thickness, thickness,
                                                  thickness * kind.narrowing);
        sdan_add_cylinder(design, segment);
        const SDT_component& right = sdan_finish_part(animal, SDAN_PART_ANTENNA + i, SDAN_ANTENNAE);
        sdan_add_left_part(animal, right);
        joints.lengths[i] = segment.length;
        thickness = sdan_section_at(segment, SDAN_END);
    }
    sdan_add_left_chain(animal, SDAN_ANTENNAE);
}

static void sdan_create_insect_head(SDANT_animal_design& design, double head_length,
                                    const SDANT_section& neck) {
    constexpr Snout FLAT = {.width = 1.6, .height = 0.6}, ROUND = {.width = 1.7, .height = 1.53};
    const Snout snout = choose_random_snout(FLAT, ROUND);
    const double height = 2.5 * neck.height;
    const SDANT_section at_neck = sdan_section(neck.width, neck.height, 0.75 * neck.depth);
    const SDANT_section in_middle = sdan_section(2.5 * neck.width, height, 0.7 * height);
    const SDANT_section at_snout =
        sdan_section(snout.width * neck.width, snout.height * neck.width, 0.7 * height);
    const SDT_cyl_comp skull = add_shape(design, SDAN_SKULL, head_length, at_neck, in_middle, at_snout);
    sdan_create_eyes(design, skull, INSECT_HEAD);
    sdan_create_head_spines(design, skull);
    sdan_finish_part(design.animal, SDAN_PART_SKULL, SDAN_HEAD);
    sdan_create_mandibles(design, skull);
    sdan_create_antennae(design, skull);
}

void sdan_create_head_and_neck(SDANT_animal_design& design, const SDANT_head_param& head) {
    constexpr int FEWEST_SEGMENTS = 4, MOST_SEGMENTS = 6;
    SDANT_chain& chain = design.animal.chains[SDAN_HEAD][SDAN_RIGHT];
    chain.root = head.root;
    SDANT_section section = sdan_section_at(design.body, SDAN_START);
    for (int k = 0; k < std::min(head.neck_segments, MOST_SEGMENTS); ++k) {
        if (k > 0) section = section * 0.95;
        const double length = 0.1 * head.neck_length;
        SDT_cyl_comp segment = sdan_make_tube(SDAN_NECK_SEGMENT, SDAN_SIDES, length, section);
        sdan_add_cylinder(design, segment);
        sdan_finish_part(design.animal, SDAN_PART_NECK + k, SDAN_HEAD);
        chain.lengths[k] = segment.length;
    }
    // No animal has such a neck.
    if (head.neck_segments < FEWEST_SEGMENTS || head.neck_segments > MOST_SEGMENTS) return;
    chain.lengths[SDAN_SKULL_JOINT] = float(head.head_length);
    (head.insect ? sdan_create_insect_head : sdan_create_jaw_head)(design, head.head_length, section);
}
