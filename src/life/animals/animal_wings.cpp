// Wings of skin or of feathers. A wing has two bones, which reach outwards along -z, and a tip with fingers
// or feathers that spread like a fan. The wing's width (its chord) reaches backwards along +x. The
// proportions are tuned by eye.
#include <cmath>

#include "life/animals/animal_local.h"

constexpr int BONES = 2;
constexpr double BONE_LENGTH = 0.2;  // length of each bone as a share of wing.span

SDANT_wing_param sdan_init_wing_param(const SDANT_animal_design& design) {
    SDANT_wing_param wing;
    wing.feathered = mt_random() % 2 == 0;
    wing.span = 2 * design.body.length;
    enum Shape { EVEN, WIDENING, NOTCHED, NARROWING };  // notched: narrower in the middle
    // clang-format off
    // `chord`: width of the wing at the body, as a share of the body's length.
    constexpr struct { SDANT_wing_style style; double chord; Shape shape; } KINDS[] = {
        {SDAN_POINTED_WING, 0.6, EVEN},
        {SDAN_SWEPT_WING,   0.6, EVEN},
        {SDAN_ROUND_WING,   0.6, EVEN},
        {SDAN_POINTED_WING, 0.6, WIDENING},
        {SDAN_POINTED_WING, 0.6, NOTCHED},
        {SDAN_SWEPT_WING,   0.6, NARROWING},
        {SDAN_POINTED_WING, 1.1, NOTCHED},
        {SDAN_SWEPT_WING,   1.2, NARROWING},
    };
    // clang-format on
    const auto& kind = KINDS[mt_random() % 8];
    wing.style = kind.style;
    auto& [inner, middle, outer] = wing.chords;
    inner = middle = outer = float(kind.chord * design.body.length);
    if (kind.shape == WIDENING) middle = outer = float((sdan_random(11, 20) + 1) * inner);
    if (kind.shape == NOTCHED) middle = float((1 - sdan_random(11, 30)) * inner);
    if (kind.shape == NARROWING) {
        middle = float(0.9 * inner);
        outer = float(0.9 * middle);
    }
    return wing;
}

namespace {
// A feather at the tip of a wing, or a finger if the wing is made of skin.
struct Finger {
    int32_t angle;  // direction on the spread wing: 0 is outwards, 90,000 backwards
    double length;
};
}  // namespace
// Finger 0 points backwards, the last finger outwards. The tip of the wing is built pointing towards the
// body, and the animations turn it outwards.
static Finger det_finger(const SDANT_wing_param& wing, int number, int count) {
    constexpr int32_t FAN = 90'000;
    const int32_t angle = FAN - number * (FAN / (count - 1));
    const double wrist_width = wing.chords[BONES];
    if (wing.style == SDAN_ROUND_WING) {
        // The length grows by the same step from finger to finger. Feathers are one step longer than bones.
        const int steps = number + wing.feathered;
        return {angle, wrist_width + steps * (wing.span - wrist_width) / count};
    }
    // About how far the finger reaches outwards, up to wing.span. Squaring `share` makes the wing pointed.
    const double share = double(number) / (count - 1);
    const double outwards = wing.span * share * share;
    if (wing.style == SDAN_POINTED_WING)  // only the length follows from `outwards`; the fan stays even
        return {angle, sqrt(wrist_width * wrist_width + outwards * outwards)};
    // SDAN_SWEPT_WING: `backwards` and `outwards` are the way from the wrist to the tip of the finger.
    const double backwards = wrist_width * in_sin_table[angle];
    constexpr double TWO_PI = 6.283185308;
    return {int32_t(atan2(backwards, outwards) * MT_TURN / TWO_PI),
            sqrt(backwards * backwards + outwards * outwards)};
}

static void add_bone_with_skin(SDANT_animal_design& design, const SDANT_wing_param& wing, int bone) {
    constexpr double THICKNESS[BONES] = {0.04, 0.03};  // as a share of the wing's width at the body
    const float length = float(BONE_LENGTH * wing.span);
    const SDANT_section section = SDANT_section{1, 1, 1} * (THICKNESS[bone] * wing.chords[0]);
    sdan_create_limb_segment(design, SDAN_UPPER_LIMB, length, section, SDAN_NO_TAPER);
    const float start_width = wing.chords[bone], end_width = wing.chords[bone + 1];
    const int32_t colour = design.spines.u;
    sdan_add_web(design, colour, {{}, {start_width, 0, 0}, {end_width, 0, -length}, {0, 0, -length}});
    sdan_finish_part(design.animal, SDAN_PART_WING + bone, SDAN_WINGS);
}

static void sdan_create_membrane_wing(SDANT_animal_design& design, const SDANT_wing_param& wing) {
    constexpr int FINGERS = 6;
    for (int bone = 0; bone < BONES; ++bone) add_bone_with_skin(design, wing, bone);
    MTT_vector previous_fingertip = {};
    for (int i = 0; i < FINGERS; ++i) {
        const Finger finger = det_finger(wing, i, FINGERS);
        const MTT_vector fingertip =
            sdan_add_spike(design, finger.angle, finger.length, 0.04 * wing.chords[0]);
        if (i > 0) sdan_add_web(design, design.spines.u, {{}, fingertip, previous_fingertip});
        previous_fingertip = fingertip;
    }
    sdan_finish_part(design.animal, SDAN_PART_WING + BONES, SDAN_WINGS);
}

static void sdan_add_feather(const SDANT_animal_design& design, double wing_width, const Finger& feather,
                             double z) {
    const SDT_joint_angles angles = {0, feather.angle, 0};
    const MTT_vector quill = {0, 0, float(z)};
    sdan_add_piece(design, {SDAN_FEATHER, 0.2 * wing_width, 0.1 * wing_width, feather.length, design.u_shift,
                            0, angles, quill});
}

static void add_bone_with_feathers(SDANT_animal_design& design, const SDANT_wing_param& wing, int bone) {
    constexpr int FEATHERS = 5;
    constexpr int32_t BACKWARDS = 90'000;
    // Thickness of the bone, from its axis sideways, up and down, as shares of the wing's width at the body
    constexpr SDANT_section THICKNESS[BONES] = {{0.12f, 0.08f, 0.08f}, {0.09f, 0.05f, 0.05f}};
    const double length = BONE_LENGTH * wing.span;
    sdan_create_limb_segment(design, SDAN_UPPER_LIMB, length, THICKNESS[bone] * wing.chords[0],
                             SDAN_NO_TAPER);
    // Each feather is as long as the wing is wide at this place.
    const double start_width = wing.chords[bone];
    const double growth = (wing.chords[bone + 1] - start_width) / FEATHERS;
    for (int j = 0; j < FEATHERS; ++j) {
        const Finger feather = {.angle = BACKWARDS, .length = start_width + j * growth};
        sdan_add_feather(design, start_width, feather, -j * length / FEATHERS);
    }
    sdan_finish_part(design.animal, SDAN_PART_WING + bone, SDAN_WINGS);
}

static void sdan_create_feathered_wing(SDANT_animal_design& design, const SDANT_wing_param& wing) {
    constexpr int TIP_FEATHERS = 10;
    for (int bone = 0; bone < BONES; ++bone) add_bone_with_feathers(design, wing, bone);
    const double wrist_width = wing.chords[BONES];
    for (int i = 0; i < TIP_FEATHERS; ++i)
        sdan_add_feather(design, wrist_width, det_finger(wing, i, TIP_FEATHERS), 0);
    sdan_finish_part(design.animal, SDAN_PART_WING + BONES, SDAN_WINGS);
}

void sdan_create_wings(SDANT_animal_design& design, const SDANT_wing_param& wing, const MTT_vector& root) {
    SDANT_animal& animal = design.animal;
    SDANT_chain& chain = animal.chains[SDAN_WINGS][SDAN_RIGHT];
    chain.root = root;
    chain.lengths[0] = chain.lengths[1] = float(BONE_LENGTH * wing.span);
    const int first = animal.part_count;
    (wing.feathered ? sdan_create_feathered_wing : sdan_create_membrane_wing)(design, wing);
    for (int k = 0; k <= BONES; ++k) sdan_add_left_part(animal, animal.parts[first + k]);
    sdan_add_left_chain(animal, SDAN_WINGS);
}
