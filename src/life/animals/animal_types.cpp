// The six body plans: what each has, how large, where, and which animations it plays.
//
// Every draw stands in a statement of its own: their order decides what a planet's animals look like.
#include <cmath>

#include "device/picture/bmp_list.h"
#include "life/animals/animal_local.h"
#include "life/animals/animation.h"
#include "mesh/vertices.h"

namespace {

// ---- animations

struct Cycles {
    const char *stand, *walk, *run, *fly;
};
// clang-format off
constexpr Cycles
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

// A new animal runs.
void set_cycles(SDANT_animal& animal, SDANT_region region, const Cycles& cycles) {
    int motion = SDAN_STAND;
    for (const char* name : {cycles.stand, cycles.walk, cycles.run, cycles.fly})
        animal.motions[motion++].animations[region] = sdan_find_animation(name);
    animal.states[region].animation = animal.motions[SDAN_RUN].animations[region];
}

// ---- bodies

float draw_length() {
    return float(7.5 * (22 + sdan_draw(18)) / 10);
}

double draw_foot_scale() {
    return 1 + sdan_draw(10, 10);
}

SDANT_section draw_shoulders(double least_width) {
    const double width = least_width + sdan_draw(11, 10);
    const double height = 1.25 + 0.2 * sdan_draw(11, 10);
    const double depth = 4 + 1.4 * sdan_draw(11, 10);
    return sdan_section(width, height, depth);
}

struct Tenths {
    int least, choices;
};
struct Bulge {  // of the belly over the shoulders
    Tenths width = {12, 10}, height = {12, 6}, depth = {12, 10};
};
SDANT_section draw_belly(const SDANT_section& shoulders, const Bulge& bulge = {}) {
    const auto widen = [](double size, const Tenths& by) {
        return size * (by.least + sdan_draw(by.choices)) / 10;
    };
    const double width = widen(shoulders.width, bulge.width);
    const double height = widen(shoulders.height, bulge.height);
    const double depth = widen(shoulders.depth, bulge.depth);
    return sdan_section(width, height, depth);
}

struct Trunk {  // the measures that all else goes by
    double length, width, height;
    double front;          // z of its front end
    double shoulder, hip;  // how far behind that they lie
    SDANT_section rump;
};
struct Body {
    float length;
    SDANT_section shoulders, belly;
    int32_t profile = SDAN_ROUND_BODY;
    double underside = 0.7;  // how far back the belly's lowest point is drawn
};
// The origin lies in its middle, or with `on_hips` between the legs.
Trunk create_body(SDANT_animal_design& design, const Body& body, bool on_hips) {
    const SDANT_section rump = {body.shoulders.width, body.shoulders.height,
                                float(1.1 * body.shoulders.depth)};
    SDT_cyl_comp& cylinder = design.body;
    cylinder = sdan_make_cylinder(body.profile, SDAN_SIDES, body.length, body.shoulders, body.belly, rump);
    cylinder.distortion = SD_WIDTH_LENGTH;
    cylinder.bottom_length = float(body.underside * body.length);
    sdan_add_cylinder(design, cylinder);
    sdan_init_spine_row(design, body.length, body.shoulders.height);
    sdan_create_spine_row(design, design.spines);

    const float hip = fabsf(cylinder.bottom_mount_z), front = on_hips ? hip : body.length / 2;
    sd_translate_vertices(sd_work_poly.vertex_count, sd_work_poly.vertices, 0, 0, front);
    sd_work_poly.radius = sd_det_radius(sd_work_poly.vertex_count, sd_work_poly.vertices);
    sdan_close_part(design.animal, SDAN_PART_BODY, SDAN_BODY);
    return {body.length, body.belly.width, body.belly.height, front, fabsf(cylinder.top_mount_z), hip, rump};
}

MTT_vector at(double x, double y, double z) {
    return {float(x), float(y), float(z)};
}

// ---- on two legs

SDANT_limb_param draw_biped_limb(const Trunk& t, double z, SDANT_mesh end, double end_height) {
    const double length = 0.4 * t.length, width = 0.2 * t.width, scale = draw_foot_scale();
    return {length,
            width,
            0.05 * t.length,
            at(-0.7 * t.width, 0.8 * t.height, z),
            end,
            0.5 * length * scale,
            2.625 * width * scale,
            end_height * width * scale};
}

// Bipeds have arms where fliers have wings.
void create_two_legged(SDANT_animal_design& design) {
    SDANT_animal& animal = design.animal;
    const bool flier = sdan_is_flier(animal);
    constexpr SDANT_section SHOULDERS = {2.5f, 1.25f, 4};
    const SDANT_section belly = draw_belly(SHOULDERS);
    const Trunk t = create_body(design, {draw_length(), SHOULDERS, belly}, true);
    set_cycles(animal, SDAN_BODY, flier ? FLIER_BODY : BIPED_BODY);

    sdan_create_legs(design, SDAN_BACK_LIMBS, draw_biped_limb(t, 0, SDAN_PAW, 0.8));
    set_cycles(animal, SDAN_BACK_LIMBS, flier ? FLIER_LEGS : BIPED_LEGS);

    SDANT_tail_param tail = {SDAN_LONG_TAIL, t.length, 4, at(0, 0, t.front - t.length), t.rump};
    set_cycles(animal, SDAN_TAIL, flier ? FLIER_TAIL : BIPED_TAIL);
    if (flier) {
        const SDANT_wing_param wing = sdan_init_wing_param(design);
        sdan_create_wings(design, wing, at(-0.7 * t.width, 0.8 * t.height, t.front - t.shoulder));
        set_cycles(animal, SDAN_WINGS, WINGS);
        if (animal.type == SDAN_FAN_FLIER) {
            tail = sdan_set_flyer_tail(design, wing.feathered, tail.root);
            set_cycles(animal, SDAN_TAIL, wing.feathered ? FAN_TAIL : FIN_TAIL);
        }
    } else {
        sdan_create_arms(design, draw_biped_limb(t, t.front - t.shoulder, SDAN_HAND, 0.75));
        set_cycles(animal, SDAN_FRONT_LIMBS, ARMS);
    }
    sdan_create_tail(design, tail);

    sdan_create_head_and_neck(design, {false, t.length, 4, t.length / 2, at(0, 0, t.front)});
    set_cycles(animal, SDAN_HEAD, flier ? FLIER_HEAD : BIPED_HEAD);
}

// ---- on four and six. Their bodies have no animation and keep their pitch; above 0 lowers the nose.

// The share by which the legs under the low end are shorter.
double det_slope(int32_t pitch) {
    return in_sin_table[pitch] / 2.625;
}

void adjust_foot_drops(SDANT_animal& animal, double offset, double factor) {
    for (SDANT_region region : {SDAN_FRONT_LIMBS, SDAN_MIDDLE_LIMBS, SDAN_BACK_LIMBS})
        for (SDANT_chain& chain : animal.chains[region])
            if (chain.lengths[0] > 0) chain.foot_drop = float((chain.foot_drop + offset) * factor);
}

void create_sloping(SDANT_animal_design& design) {
    // clang-format off
    constexpr struct Variant {
        int32_t least_pitch, sense;
        double underside, tail_length;  int tail_segments;  double neck_length;  int neck_segments;
        Cycles tail, head;
    } VARIANTS[] = {
        {20'000,  1, 0.7, 1,   6, 1, 4, RAISED_TAIL, LOW_HEAD},
        {10'000, -1, 1.1, 1,   4, 1, 4, LOW_TAIL,    PROUD_HEAD},
        {     0, -1, 1.1, 1.8, 6, 2, 6, LEVEL_TAIL,  CRANING_HEAD},
    };
    // clang-format on
    SDANT_animal& animal = design.animal;
    const int number = mt_random() % 3;
    const Variant& v = VARIANTS[number];
    const int32_t pitch = mt_wrap_angle(v.sense * (v.least_pitch + mt_random() % 20'000));
    const float length = draw_length();
    const double girth = 2.5 + (number == 2 ? sdan_draw(11, 10) : 0);
    const double foot = draw_foot_scale();
    const SDANT_section shoulders = draw_shoulders(girth);
    const Trunk t =
        create_body(design, {length, shoulders, draw_belly(shoulders), SDAN_ROUND_BODY, v.underside}, false);
    animal.rest_angles.x = pitch;

    const auto add_legs = [&](SDANT_region region, double scale, double thickness, double out,
                              double behind) {
        sdan_create_legs(design, region,
                         {0.4 * t.length * scale, 0.2 * t.width * scale, thickness * t.length * scale,
                          at(-out * t.width, 0.8 * t.height, t.front - behind), SDAN_PAW,
                          0.2 * t.length * foot, 0.7 * girth * foot, 0.4 * girth * foot});
    };
    const double slope = det_slope(pitch);
    add_legs(SDAN_BACK_LIMBS, v.sense < 0 ? 1 + slope : 1, 0.08, 0.7, t.hip);
    add_legs(SDAN_FRONT_LIMBS, v.sense > 0 ? 1 - slope : 1, 0.05, 0.5, t.shoulder);
    adjust_foot_drops(animal, -slope * t.length / 2, 1);
    sdan_create_tail(design,
                     {SDAN_LONG_TAIL, v.tail_length * t.length, v.tail_segments, at(0, 0, -t.front), t.rump});
    sdan_create_head_and_neck(
        design, {false, v.neck_length * t.length, v.neck_segments, t.length / 2, at(0, 0, t.front)});

    set_cycles(animal, SDAN_BACK_LIMBS, HIND_LEGS);
    set_cycles(animal, SDAN_FRONT_LIMBS, FORE_LEGS);
    set_cycles(animal, SDAN_TAIL, v.tail);
    set_cycles(animal, SDAN_HEAD, v.head);
}

void create_hoofed(SDANT_animal_design& design) {
    // clang-format off
    constexpr struct Variant {
        int32_t profile;  bool leggy;
        double tail_length, neck_length;  int neck_segments;  double neck_root;
        Cycles head;
    } VARIANTS[] = {
        {SDAN_WAISTED_BODY, true,  0.7, 2,   6, 0.4, TALL_HEAD},
        {SDAN_WAISTED_BODY, true,  0.7, 1,   4, 0.4, HOOFED_HEAD},
        {SDAN_ROUND_BODY,   false, 0.6, 0.5, 4, 0.5, STOCKY_HEAD},
    };
    // clang-format on
    SDANT_animal& animal = design.animal;
    const Variant& v = VARIANTS[mt_random() % 3];
    mt_random();  // where the others draw their pitch
    const float length = draw_length();
    const double leg = v.leggy ? 0.4 * length * (1 + sdan_draw(40, 100)) : 0.3 * length;
    mt_random();  // and the size of their feet
    const SDANT_section shoulders = draw_shoulders(3.5);
    const Trunk t =
        create_body(design, {length, shoulders, draw_belly(shoulders, {.depth = {18, 6}}), v.profile}, false);

    const auto add_legs = [&](SDANT_region region, double width, double thickness, double x, double z) {
        sdan_create_legs(design, region,
                         {leg, width, thickness * t.length, at(x, 0.5 * t.height, z), SDAN_HOOF,
                          0.075 * t.length, 1.75, 1.4});
    };
    const double thigh = 0.3 * t.width, arm = 0.2 * t.width;
    add_legs(SDAN_BACK_LIMBS, thigh, 0.08, 1.5 * thigh, -t.front);
    add_legs(SDAN_FRONT_LIMBS, arm, 0.06, 1.6 * arm - t.width, t.front - t.shoulder);
    sdan_create_tail(design, {SDAN_LONG_TAIL, v.tail_length * t.length, 4,
                              at(0, -0.5 * t.rump.height, -t.front), t.rump * 0.5});
    sdan_create_head_and_neck(design, {false, v.neck_length * t.length, v.neck_segments, t.length / 2,
                                       at(0, 0, v.neck_root * t.length)});

    set_cycles(animal, SDAN_BACK_LIMBS, HIND_LEGS);
    set_cycles(animal, SDAN_FRONT_LIMBS, FORE_LEGS);
    set_cycles(animal, SDAN_TAIL, HOOFED_TAIL);
    set_cycles(animal, SDAN_HEAD, v.head);
}

void create_insect(SDANT_animal_design& design) {
    constexpr struct Abdomen {
        double length, width, height;  // in those of the body and its end
    } ABDOMENS[] = {{1, 2, 3.5}, {2, 1.5, 2}, {2, 2, 2.2}, {2, 1.5, 3.5}};
    SDANT_animal& animal = design.animal;
    const bool nose_down = mt_random() % 2 == 0;
    const int32_t lean = mt_random() % 20'000;
    const int32_t pitch = nose_down ? 20'000 + lean : mt_wrap_angle(-lean);
    const float length = draw_length();
    const Abdomen& abdomen = ABDOMENS[mt_random() % 4];
    const double foot = draw_foot_scale();
    const SDANT_section shoulders = draw_shoulders(2.5);
    const Trunk t =
        create_body(design, {length, shoulders, draw_belly(shoulders, {{12, 20}, {12, 15}})}, false);
    animal.rest_angles.x = pitch;

    const auto add_legs = [&](SDANT_region region, double share, double width, double thickness, double out,
                              double behind) {
        const double scale = 1.5 * share;
        sdan_create_legs(design, region,
                         {0.5 * t.length * scale, width * t.width * scale, thickness * t.length * scale,
                          at(-out * t.width, 1.9 * t.height, t.front - behind), SDAN_PAW,
                          0.2 * t.length * foot, 1.75 * foot, foot, true});
    };
    const double slope = det_slope(pitch);
    add_legs(SDAN_BACK_LIMBS, nose_down ? 1 : 1 + slope, 0.2, 0.04, 0.7, 1.5 * t.hip);
    add_legs(SDAN_MIDDLE_LIMBS, nose_down ? 1 - slope : 1, 0.15, 0.03, 0.8, t.hip);
    add_legs(SDAN_FRONT_LIMBS, nose_down ? 1 - 2.6 * slope : 1, 0.13, 0.02, 0.5, 0.5 * t.shoulder);
    adjust_foot_drops(animal, (nose_down ? -slope : slope) * t.length / 2, nose_down ? 0.9 : 1);
    sdan_create_tail(
        design,
        {SDAN_SEGMENTED_TAIL, abdomen.length * t.length, nose_down ? 9 : 6, at(0, 0, -t.front), t.rump,
         sdan_section(abdomen.width * t.rump.width, abdomen.height * t.rump.height, t.rump.depth)});
    sdan_create_head_and_neck(design, {true, t.length / 2, 4, t.length / 2, at(0, 0, t.front)});

    set_cycles(animal, SDAN_BACK_LIMBS, INSECT_BACK);
    set_cycles(animal, SDAN_MIDDLE_LIMBS, INSECT_MIDDLE);
    set_cycles(animal, SDAN_FRONT_LIMBS, INSECT_FRONT);
    set_cycles(animal, SDAN_TAIL, nose_down ? RAISED_TAIL : LEVEL_TAIL);
    set_cycles(animal, SDAN_HEAD, INSECT_HEAD);
    set_cycles(animal, SDAN_ANTENNAE, ANTENNAE);
}

}  // namespace

void sdan_create_animal(SDANT_animal_design& design, SDANT_type type) {
    design.animal.type = type;
    design.animal.half_cycle = true;
    design.texture = uint16_t(BM_ANIMAL_SKIN_SLOT + mt_random() % BM_ANIMAL_SKINS);
    design.u_shift = 100 * (mt_random() % 2);
    switch (type) {
        case SDAN_SLOPING: return create_sloping(design);
        case SDAN_HOOFED: return create_hoofed(design);
        case SDAN_INSECT: return create_insect(design);
        default: return create_two_legged(design);
    }
}
