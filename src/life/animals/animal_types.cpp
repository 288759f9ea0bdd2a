// The types of animals: which parts each type has, their sizes and places, and which animations they play.
// The proportions are tuned by eye.
//
// Every random number is drawn in a statement of its own, because the order of the draws decides what a
// planet's animals look like.
#include <cmath>

#include "device/picture/bmp_list.h"
#include "life/animals/animal_local.h"
#include "life/animals/animation.h"
#include "mesh/vertices.h"

namespace {

// ---- animations

// The names of the animations of one region of the body. Walkers have one for flying, too, but only the
// animal designer plays it.
struct Animations {
    const char *stand, *walk, *run, *fly;
};
// clang-format off
//                  stand                     walk                   run                   fly
constexpr Animations
    ARMS          = {"fr_arm_stand1",          "fr_arm_run1",         "fr_arm_run1",        "fr_arm_run1"},
    BIPED_LEGS    = {"bk_leg2_stand1",         "bk_leg_walk1",        "bk_leg2_run1",       "bk_leg_walk1"},
    FLIER_LEGS    = {"bk_leg2_stand1",         "bk_leg_walk1",        "bk_leg2_run1",       "bk_leg_fly1"},
    FORE_LEGS     = {"fr_leg_stand1",          "fr_leg_walk1",        "fr_leg_run1",        "fr_leg_run1"},
    HIND_LEGS     = {"bk_leg4_stand1",         "bk_leg_walk1",        "bk_leg4_run1",       "bk_leg_walk1"},
    INSECT_FRONT  = {"fr_leg_stand_insect1",   "fr_leg_walk_insect1", "fr_leg_run_insect1", "fr_leg_run_insect1"},
    INSECT_MIDDLE = {"md_leg_stand_insect1",   "md_leg_walk_insect1", "md_leg_run_insect1", "md_leg_walk_insect1"},
    INSECT_BACK   = {"bk_leg_stand_insect1",   "bk_leg_walk_insect1", "bk_leg_run_insect1", "bk_leg_walk_insect1"},
    WINGS         = {"wing_stand1",            "wing_run1",           "wing_run1",          "wing_fly1"},
    ANTENNAE      = {"ant_stand9_insect1",     "ant_run9_insect1",    "ant_run9_insect1",   "ant_run9_insect1"},

    BIPED_BODY    = {"body_stand1",            "body_run1",           "body_run1",          "body_run1"},
    FLIER_BODY    = {"body_stand1",            "body_run1",           "body_run1",          "body_fly1"},

    BIPED_TAIL    = {"tail4_stand1",           "tail4_run1",          "tail4_run1",         "tail4_run1"},
    FLIER_TAIL    = {"tail4_stand1",           "tail4_run1",          "tail4_run1",         "tail4_fly1"},
    FAN_TAIL      = {"tail_fan_stand1",        "tail_fan_run1",       "tail_fan_run1",      "tail_fan_fly1"},
    FIN_TAIL      = {"tail_fan_stand2",        "tail_fan_run2",       "tail_fan_run2",      "tail_fan_fly2"},
    HOOFED_TAIL   = {"tail4_stand3",           "tail4_run3",          "tail4_run3",         "tail4_run1"},
    RAISED_TAIL   = {"tail6_stand1",           "tail6_run1",          "tail6_run1",         "tail4_run2"},
    LOW_TAIL      = {"tail6_stand2",           "tail6_run2",          "tail6_run2",         "tail4_run2"},
    LEVEL_TAIL    = {"tail6_stand3",           "tail6_run3",          "tail6_run3",         "tail4_run2"},

    BIPED_HEAD    = {"head_neck4_stand1",      "head_neck4_run1",     "head_neck4_run1",    "head_neck4_run1"},
    FLIER_HEAD    = {"head_neck4_stand1",      "head_neck4_run1",     "head_neck4_run1",    "head_neck4_fly1"},
    LOW_HEAD      = {"head_neck4_stand3",      "head_neck4_run3",     "head_neck4_run3",    "head_neck4_run1"},
    PROUD_HEAD    = {"head_neck4_stand4",      "head_neck4_run4",     "head_neck4_run4",    "head_neck4_run1"},
    CRANING_HEAD  = {"head_neck6_stand1",      "head_neck6_run1",     "head_neck6_run1",    "head_neck4_run1"},
    TALL_HEAD     = {"head_neck6_stand2",      "head_neck6_run2",     "head_neck6_run2",    "head_neck4_run1"},
    HOOFED_HEAD   = {"head_neck4_stand5",      "head_neck4_run5",     "head_neck4_run5",    "head_neck4_run1"},
    STOCKY_HEAD   = {"head_neck4_stand5",      "head_neck4_run3",     "head_neck4_run3",    "head_neck4_run1"},
    INSECT_HEAD   = {"head_neck4_mand_stand3", "head_neck4_run3",     "head_neck4_run3",    "head_neck4_run1"};
// clang-format on

// At first the animal runs, because its radius is measured in this pose.
void set_animations(SDANT_animal& animal, SDANT_region region, const Animations& names) {
    int motion = SDAN_STAND;
    for (const char* name : {names.stand, names.walk, names.run, names.fly})
        animal.motions[motion++].animations[region] = sdan_find_animation(name);
    animal.states[region].animation = animal.motions[SDAN_RUN].animations[region];
}

// ---- bodies

float random_trunk_length() {
    return float(7.5 * (22 + sdan_random(18)) / 10);
}

double random_foot_scale() {
    return 1 + sdan_random(10, 10);
}

SDANT_section random_shoulders(double least_width) {
    const double width = least_width + sdan_random(11, 10);
    const double height = 1.25 + 0.2 * sdan_random(11, 10);
    const double depth = 4 + 1.4 * sdan_random(11, 10);
    return sdan_section(width, height, depth);
}

// Limits of a random factor, in tenths: {12, 21} is 1.2, 1.3 and so on, up to 2.1.
struct Tenths {
    int least, most;
};
struct Bulge {  // by which factors the belly is larger than the shoulders
    Tenths width = {12, 21}, height = {12, 17}, depth = {12, 21};
};
SDANT_section random_belly(const SDANT_section& shoulders, const Bulge& bulge = {}) {
    const auto widen = [](double size, const Tenths& by) {
        return size * (by.least + sdan_random(by.most - by.least + 1)) / 10;
    };
    const double width = widen(shoulders.width, bulge.width);
    const double height = widen(shoulders.height, bulge.height);
    const double depth = widen(shoulders.depth, bulge.depth);
    return sdan_section(width, height, depth);
}

// The measures of a finished body, to which limbs, neck and tail are fitted.
struct Trunk {
    double length, width, height;
    double front;          // z of the body's front end
    double shoulder, hip;  // how far behind the front end the front legs and back legs are attached
    SDANT_section rump;    // cross-section of the rear end
};
struct Body {
    float length;
    SDANT_section shoulders, belly;  // cross-sections of the front end and the middle
    int32_t profile = SDAN_ROUND_BODY;
    double underside = 0.7;  // length of the underside as a share of the body's length
};
// Where the animal's origin lies: in the middle of its body, or between its hips
enum Origin { IN_MIDDLE, ON_HIPS };
Trunk create_body(SDANT_animal_design& design, const Body& body, Origin origin) {
    const SDANT_section rump = {body.shoulders.width, body.shoulders.height,
                                float(1.1 * body.shoulders.depth)};
    SDT_cyl_comp& cylinder = design.body;
    cylinder = sdan_make_cylinder(body.profile, SDAN_SIDES, body.length, body.shoulders, body.belly, rump);
    cylinder.distortion = SD_WIDTH_LENGTH;  // the underside (bottom_length) has a length of its own
    cylinder.bottom_length = float(body.underside * body.length);
    sdan_add_cylinder(design, cylinder);
    sdan_init_spine_row(design, body.length, body.shoulders.height);
    sdan_create_spine_row(design, design.spines);

    // The body's front end was built at the origin. Move the body forwards, until its hips or its middle lie
    // there.
    const float hip = fabsf(cylinder.bottom_mount_z), front = origin == ON_HIPS ? hip : body.length / 2;
    sd_translate_vertices(sd_work_poly.vertex_count, sd_work_poly.vertices, 0, 0, front);
    sd_work_poly.radius = sd_det_radius(sd_work_poly.vertex_count, sd_work_poly.vertices);
    sdan_finish_part(design.animal, SDAN_PART_BODY, SDAN_BODY);
    return {.length = body.length,
            .width = body.belly.width,
            .height = body.belly.height,
            .front = front,
            .shoulder = fabsf(cylinder.top_mount_z),
            .hip = hip,
            .rump = rump};
}

MTT_vector at(double x, double y, double z) {
    return {float(x), float(y), float(z)};
}

struct Neck {
    double length;  // ten times the length of a segment
    int segments;
    double root_z;  // where along the body the neck is attached
};
void create_head_and_neck(SDANT_animal_design& design, const Trunk& t, const Neck& neck) {
    sdan_create_head_and_neck(design, {.insect = design.animal.type == SDAN_INSECT,
                                       .neck_length = neck.length,
                                       .neck_segments = neck.segments,
                                       .head_length = t.length / 2,
                                       .root = at(0, 0, neck.root_z)});
}

// ---- on two legs

SDANT_limb_param random_biped_limb(const Trunk& t, double root_z, SDANT_mesh end, double end_height) {
    const double length = 0.4 * t.length, width = 0.2 * t.width, scale = random_foot_scale();
    return {.length = length,
            .width = width,
            .thickness = 0.05 * t.length,
            .root = at(-0.7 * t.width, 0.8 * t.height, root_z),  // on the right, below the body's axis
            .end = end,
            .end_length = 0.5 * length * scale,
            .end_width = 2.625 * width * scale,
            .end_height = end_height * width * scale};
}

// If the animal's type is SDAN_FAN_FLIER, also replaces `tail` by a tail that matches the wings.
void create_flier_wings(SDANT_animal_design& design, const Trunk& t, SDANT_tail_param& tail) {
    const SDANT_wing_param wing = sdan_init_wing_param(design);
    sdan_create_wings(design, wing, at(-0.7 * t.width, 0.8 * t.height, t.front - t.shoulder));
    set_animations(design.animal, SDAN_WINGS, WINGS);
    if (design.animal.type != SDAN_FAN_FLIER) return;
    tail = sdan_set_flyer_tail(design, wing.feathered, tail.root);
    set_animations(design.animal, SDAN_TAIL, wing.feathered ? FAN_TAIL : FIN_TAIL);
}

void set_two_legged_animations(SDANT_animal& animal) {
    const bool flier = sdan_is_flier(animal);
    set_animations(animal, SDAN_BODY, flier ? FLIER_BODY : BIPED_BODY);
    set_animations(animal, SDAN_BACK_LIMBS, flier ? FLIER_LEGS : BIPED_LEGS);
    set_animations(animal, SDAN_TAIL, flier ? FLIER_TAIL : BIPED_TAIL);
    set_animations(animal, SDAN_HEAD, flier ? FLIER_HEAD : BIPED_HEAD);
    if (!flier) set_animations(animal, SDAN_FRONT_LIMBS, ARMS);
}

void create_two_legged(SDANT_animal_design& design) {
    SDANT_animal& animal = design.animal;
    const bool flier = sdan_is_flier(animal);
    constexpr SDANT_section SHOULDERS = {.width = 2.5f, .height = 1.25f, .depth = 4};
    const SDANT_section belly = random_belly(SHOULDERS);
    const Trunk t = create_body(design, {random_trunk_length(), SHOULDERS, belly}, ON_HIPS);
    set_two_legged_animations(animal);

    constexpr double HIP_Z = 0;                             // because the animal's origin lies there
    constexpr double PAW_HEIGHT = 0.8, HAND_HEIGHT = 0.75;  // in proportion to the width of the limb
    sdan_create_legs(design, SDAN_BACK_LIMBS, random_biped_limb(t, HIP_Z, SDAN_PAW, PAW_HEIGHT));

    SDANT_tail_param tail = {.kind = SDAN_LONG_TAIL,
                             .length = t.length,
                             .segments = 4,
                             .root = at(0, 0, t.front - t.length),
                             .base = t.rump};
    if (flier) {
        create_flier_wings(design, t, tail);
    } else {
        const double shoulder_z = t.front - t.shoulder;
        sdan_create_arms(design, random_biped_limb(t, shoulder_z, SDAN_HAND, HAND_HEIGHT));
    }
    sdan_create_tail(design, tail);

    create_head_and_neck(design, t, {.length = t.length, .segments = 4, .root_z = t.front});
}

// ---- animals on four and six legs. Their bodies have no animation and always keep the same pitch: a
// positive pitch lowers the nose.

// Only for animals whose origin lies in the middle of the body.
double det_rear_end(const Trunk& t) {
    return -t.front;
}

// Returns how much shorter the legs under the low end of a tilted body are, as a share of their length. The
// result is positive if these are the front legs, and negative if they are the back legs.
double det_slope(int32_t pitch) {
    // The front legs count as one upper segment of a leg away from the back legs. A leg is 2.625 times as
    // long as its upper segment.
    return in_sin_table[pitch] / 2.625;
}

// sdan_create_legs sets foot_drop as if the body were level. Corrects it for a body that slopes.
void adjust_foot_drops(SDANT_animal& animal, double lower_by, double factor = 1) {
    for (SDANT_region region : {SDAN_FRONT_LIMBS, SDAN_MIDDLE_LIMBS, SDAN_BACK_LIMBS})
        for (SDANT_chain& chain : animal.chains[region])
            // Skip limbs that the animal doesn't have.
            if (chain.lengths[0] > 0) chain.foot_drop = float((chain.foot_drop + lower_by) * factor);
}

void set_four_legged_animations(SDANT_animal& animal, const Animations& tail, const Animations& head) {
    set_animations(animal, SDAN_BACK_LIMBS, HIND_LEGS);
    set_animations(animal, SDAN_FRONT_LIMBS, FORE_LEGS);
    set_animations(animal, SDAN_TAIL, tail);
    set_animations(animal, SDAN_HEAD, head);
}

// The variants of an animal on four legs whose body slopes: nose down, nose up, and nose up with a long neck
// and tail. `underside` and the lengths are shares of the body's length.
// clang-format off
constexpr struct Sloping {
    int32_t least_pitch;  bool nose_down;
    double underside, tail_length;  int tail_segments;  double neck_length;  int neck_segments;
    Animations tail, head;
} SLOPING[] = {
    {20'000, true,  0.7,    1,      6,        1,      4,        RAISED_TAIL, LOW_HEAD},
    {10'000, false, 1.1,    1,      4,        1,      4,        LOW_TAIL,    PROUD_HEAD},
    {     0, false, 1.1,    1.8,    6,        2,      6,        LEVEL_TAIL,  CRANING_HEAD},
};
// clang-format on

void create_sloping_legs(SDANT_animal_design& design, const Trunk& t, bool nose_down, double slope,
                         double girth, double foot) {
    // `out`: distance of the legs from the body's axis; `behind`: how far behind the body's front end the
    // legs are attached.
    const auto add_legs = [&](SDANT_region region, double scale, double thickness, double out,
                              double behind) {
        sdan_create_legs(design, region,
                         {.length = 0.4 * t.length * scale,
                          .width = 0.2 * t.width * scale,
                          .thickness = thickness * t.length * scale,
                          .root = at(-out * t.width, 0.8 * t.height, t.front - behind),
                          .end = SDAN_PAW,
                          .end_length = 0.2 * t.length * foot,
                          .end_width = 0.7 * girth * foot,
                          .end_height = 0.4 * girth * foot});
    };
    // If the nose points up, `slope` is negative and the back legs are shorter.
    add_legs(SDAN_BACK_LIMBS, nose_down ? 1 : 1 + slope, 0.08, 0.7, t.hip);
    add_legs(SDAN_FRONT_LIMBS, nose_down ? 1 - slope : 1, 0.05, 0.5, t.shoulder);
    const double lower_by = -slope * t.length / 2;
    adjust_foot_drops(design.animal, lower_by);
}

void create_sloping(SDANT_animal_design& design) {
    constexpr int LONG_NECKED = 2;  // the only variant whose girth is random
    const int number = mt_random() % 3;
    const Sloping& v = SLOPING[number];
    const int32_t tilt = v.least_pitch + mt_random() % 20'000;
    const int32_t pitch = mt_wrap_angle(v.nose_down ? tilt : -tilt);
    const float length = random_trunk_length();
    const double girth = 2.5 + (number == LONG_NECKED ? sdan_random(11, 10) : 0);
    const double foot = random_foot_scale();
    const SDANT_section shoulders = random_shoulders(girth);
    const Trunk t = create_body(
        design, {length, shoulders, random_belly(shoulders), SDAN_ROUND_BODY, v.underside}, IN_MIDDLE);
    design.animal.rest_angles.x = pitch;
    create_sloping_legs(design, t, v.nose_down, det_slope(pitch), girth, foot);
    sdan_create_tail(design, {.kind = SDAN_LONG_TAIL,
                              .length = v.tail_length * t.length,
                              .segments = v.tail_segments,
                              .root = at(0, 0, det_rear_end(t)),
                              .base = t.rump});
    create_head_and_neck(
        design, t, {.length = v.neck_length * t.length, .segments = v.neck_segments, .root_z = t.front});
    set_four_legged_animations(design.animal, v.tail, v.head);
}

// The variants of an animal on four hoofs: long legs with a very long neck, long legs with a normal neck, and
// stocky. Lengths, and the place of the neck's root, are shares of the body's length.
// clang-format off
constexpr struct Hoofed {
    int32_t profile;  bool leggy;
    double tail_length, neck_length;  int neck_segments;  double neck_root;
    Animations head;
} HOOFED[] = {
    {SDAN_WAISTED_BODY, true,  0.7, 2,   6, 0.4, TALL_HEAD},
    {SDAN_WAISTED_BODY, true,  0.7, 1,   4, 0.4, HOOFED_HEAD},
    {SDAN_ROUND_BODY,   false, 0.6, 0.5, 4, 0.5, STOCKY_HEAD},
};
// clang-format on

void create_hoofed_legs(SDANT_animal_design& design, const Trunk& t, double length) {
    const auto add_legs = [&](SDANT_region region, double width, double thickness, double x, double z) {
        sdan_create_legs(design, region,
                         {.length = length,
                          .width = width,
                          .thickness = thickness * t.length,
                          .root = at(x, 0.5 * t.height, z),
                          .end = SDAN_HOOF,
                          .end_length = 0.075 * t.length,
                          .end_width = 1.75,
                          .end_height = 1.4});
    };
    const double thigh = 0.3 * t.width, arm = 0.2 * t.width;
    // x of the right legs. Right is -x, but hind_x is positive: the two hind legs have changed sides. That
    // must stay, because players know how these animals walk.
    const double hind_x = 1.5 * thigh, front_x = 1.6 * arm - t.width;
    add_legs(SDAN_BACK_LIMBS, thigh, 0.08, hind_x, det_rear_end(t));
    add_legs(SDAN_FRONT_LIMBS, arm, 0.06, front_x, t.front - t.shoulder);
}

void create_hoofed(SDANT_animal_design& design) {
    const Hoofed& v = HOOFED[mt_random() % 3];
    mt_random();  // unused, but later random numbers depend on it
    const float length = random_trunk_length();
    const double leg = v.leggy ? 0.4 * length * (1 + sdan_random(40, 100)) : 0.3 * length;
    mt_random();  // unused, too
    constexpr double LEAST_WIDTH = 3.5;
    constexpr Bulge LOW_BELLY = {.depth = {18, 23}};  // in tenths of the depth of the shoulders
    const SDANT_section shoulders = random_shoulders(LEAST_WIDTH);
    const SDANT_section belly = random_belly(shoulders, LOW_BELLY);
    const Trunk t = create_body(design, {length, shoulders, belly, v.profile}, IN_MIDDLE);
    create_hoofed_legs(design, t, leg);
    sdan_create_tail(design, {.kind = SDAN_LONG_TAIL,
                              .length = v.tail_length * t.length,
                              .segments = 4,
                              .root = at(0, -0.5 * t.rump.height, det_rear_end(t)),
                              .base = t.rump * 0.5});
    create_head_and_neck(
        design, t,
        {.length = v.neck_length * t.length, .segments = v.neck_segments, .root_z = v.neck_root * t.length});
    set_four_legged_animations(design.animal, HOOFED_TAIL, v.head);
}

// The legs under the low end of the body are shorter, in proportion to `shorter`.
void create_insect_legs(SDANT_animal_design& design, const Trunk& t, bool nose_down, double shorter,
                        double foot) {
    // `share`: length of the legs as a share of the length of the longest legs; `out`: their distance from
    // the body's axis; `behind`: how far behind the body's front end they are attached.
    const auto add_legs = [&](SDANT_region region, double share, double width, double thickness, double out,
                              double behind) {
        const double scale = 1.5 * share;
        sdan_create_legs(design, region,
                         {.length = 0.5 * t.length * scale,
                          .width = width * t.width * scale,
                          .thickness = thickness * t.length * scale,
                          .root = at(-out * t.width, 1.9 * t.height, t.front - behind),
                          .end = SDAN_PAW,
                          .end_length = 0.2 * t.length * foot,
                          .end_width = 1.75 * foot,
                          .end_height = foot,
                          .sprawling = true});
    };
    add_legs(SDAN_BACK_LIMBS, nose_down ? 1 : 1 - shorter, 0.2, 0.04, 0.7, 1.5 * t.hip);
    add_legs(SDAN_MIDDLE_LIMBS, nose_down ? 1 - shorter : 1, 0.15, 0.03, 0.8, t.hip);
    add_legs(SDAN_FRONT_LIMBS, nose_down ? 1 - 2.6 * shorter : 1, 0.13, 0.02, 0.5, 0.5 * t.shoulder);
    const double lower_by = -shorter * t.length / 2;  // negative for both pitches: the body always comes down
    adjust_foot_drops(design.animal, lower_by, nose_down ? 0.9 : 1);
}

void set_insect_animations(SDANT_animal& animal, bool nose_down) {
    set_animations(animal, SDAN_BACK_LIMBS, INSECT_BACK);
    set_animations(animal, SDAN_MIDDLE_LIMBS, INSECT_MIDDLE);
    set_animations(animal, SDAN_FRONT_LIMBS, INSECT_FRONT);
    set_animations(animal, SDAN_TAIL, nose_down ? RAISED_TAIL : LEVEL_TAIL);
    set_animations(animal, SDAN_HEAD, INSECT_HEAD);
    set_animations(animal, SDAN_ANTENNAE, ANTENNAE);
}

constexpr struct Abdomen {
    double length;         // as a share of the trunk's length
    double width, height;  // decide how far the abdomen swells; 1 would be as thick as the trunk's rear end
} ABDOMENS[] = {{1, 2, 3.5}, {2, 1.5, 2}, {2, 2, 2.2}, {2, 1.5, 3.5}};

void create_insect(SDANT_animal_design& design) {
    const bool nose_down = mt_random() % 2 == 0;
    const int32_t lean = mt_random() % 20'000;
    const int32_t pitch = nose_down ? 20'000 + lean : mt_wrap_angle(-lean);
    const float length = random_trunk_length();
    const Abdomen& abdomen = ABDOMENS[mt_random() % 4];
    const double foot = random_foot_scale();
    constexpr double LEAST_WIDTH = 2.5;
    const SDANT_section shoulders = random_shoulders(LEAST_WIDTH);
    constexpr Bulge BELLY = {.width = {12, 31}, .height = {12, 26}};  // in tenths of the shoulders' sizes
    const SDANT_section belly = random_belly(shoulders, BELLY);
    const Trunk t = create_body(design, {length, shoulders, belly}, IN_MIDDLE);
    design.animal.rest_angles.x = pitch;
    create_insect_legs(design, t, nose_down, fabs(det_slope(pitch)), foot);
    // The abdomen is a swollen tail.
    sdan_create_tail(design, {.kind = SDAN_SEGMENTED_TAIL,
                              .length = abdomen.length * t.length,
                              .segments = nose_down ? 9 : 6,
                              .root = at(0, 0, det_rear_end(t)),
                              .base = t.rump,
                              .swell = sdan_section(abdomen.width * t.rump.width,
                                                    abdomen.height * t.rump.height, t.rump.depth)});
    create_head_and_neck(design, t, {.length = t.length / 2, .segments = 4, .root_z = t.front});
    set_insect_animations(design.animal, nose_down);
}

}  // namespace

void sdan_create_animal(SDANT_animal_design& design, SDANT_type type) {
    design.animal.type = type;
    design.animal.half_cycle = true;
    design.texture = uint16_t(BM_ANIMAL_SKIN_SLOT + mt_random() % BM_ANIMAL_SKINS);
    design.u_shift = 100 * (mt_random() % 2);  // one of the two skins on the texture, 100 texels apart
    switch (type) {
        case SDAN_SLOPING: return create_sloping(design);
        case SDAN_HOOFED: return create_hoofed(design);
        case SDAN_INSECT: return create_insect(design);
        default: return create_two_legged(design);
    }
}
