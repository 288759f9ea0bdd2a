// Pairs of legs and arms. Each has three segments and ends in a foot or hand. The proportions are tuned by
// eye.
#include "life/animals/animal_local.h"

namespace {

struct Segment {
    int32_t profile;
    double length;         // as a share of the limb's length
    double width;          // as a share of the limb's width
    double height, depth;  // as shares of the limb's thickness
    double taper;          // width of the segment's end divided by that of its start
};
constexpr int SEGMENTS = 3;
struct Build {
    Segment segments[SEGMENTS];
    double end_scale;  // factor for the size of the foot or hand
};
// clang-format off
//                       profile           length width height  depth taper    end_scale
constexpr Build LEG = {{{SDAN_UPPER_LIMB, 1,     1,    1.4,   1,    1},
                        {SDAN_UPPER_LIMB, 1,     0.75, 0.8,   0.4,  1},
                        {SDAN_LOWER_LIMB, 0.625, 0.75, 1,     0.4,  0.5}}, 1};
constexpr Build ARM = {{{SDAN_UPPER_LIMB, 0.8,   0.8,  0.96,  0.8,  1},
                        {SDAN_UPPER_LIMB, 0.8,   0.6,  0.576, 0.32, 1},
                        {SDAN_LOWER_LIMB, 0.3,   0.6,  0.64,  0.32, 0.7}}, 0.8};
// Angles of a limb's three segments, and of its foot or hand, about the x axis while the animal stands.
using Pose = int32_t[SEGMENTS + 1];
constexpr Pose UPRIGHT   = {250'000, 290'000, 250'000, 0},
               SPRAWLING = { 30'000, 290'000, 270'000, 0},
               HANGING   = {280'000, 270'000, 250'000, 270'000};
// clang-format on

void add_feet(SDANT_animal_design& design, SDANT_region region, const SDANT_limb_param& limb, double scale) {
    SDANT_animal& animal = design.animal;
    const double length = limb.end_length * scale;
    const MTT_vector heel = {0, 0, float(-0.05 * length)};
    sdan_add_piece(design, {.mesh = limb.end,
                            .width = limb.end_width * scale,
                            .height = limb.end_height * scale,
                            .length = length,
                            .u = design.u_shift,
                            .position = heel});
    SDT_component& foot = sdan_finish_part(animal, SDAN_PART_FOOT, region);
    const float shin = animal.chains[region][SDAN_RIGHT].lengths[SEGMENTS - 1];
    foot.radius = float(shin / 4.0 * scale);  // nothing uses this radius
    sdan_add_left_part(animal, foot);
}

void create_pair(SDANT_animal_design& design, SDANT_region region, const SDANT_limb_param& limb,
                 const Build& build, const Pose& pose) {
    SDANT_animal& animal = design.animal;
    SDANT_chain& chain = animal.chains[region][SDAN_RIGHT];
    chain.root = limb.root;
    // y of the joint where the next segment begins, from the animal's origin (y points down)
    double joint_y = limb.root.y;
    for (int k = 0; k < SEGMENTS; ++k) {
        const Segment& s = build.segments[k];
        chain.lengths[k] = float(s.length * limb.length);
        // Segments that point down have angles above 180 degrees, and so a negative sine: joint_y grows.
        joint_y -= double(chain.lengths[k]) * in_sin_table[pose[k]];
        sdan_create_limb_segment(
            design, s.profile, chain.lengths[k],
            sdan_section(s.width * limb.width, s.height * limb.thickness, s.depth * limb.thickness), s.taper);
        sdan_add_left_part(animal, sdan_finish_part(animal, SDAN_PART_LIMB + k, region));
    }
    chain.foot_drop = float(joint_y);
    constexpr int JOINTS = SEGMENTS + 1;  // one for each segment, and one for the foot or hand
    for (int k = 0; k < JOINTS; ++k) chain.angles[k].x = pose[k];
    add_feet(design, region, limb, build.end_scale);
    sdan_add_left_chain(animal, region).paired = true;
}

}  // namespace

void sdan_create_limb_segment(const SDANT_animal_design& design, int32_t profile, double length,
                              const SDANT_section& section, double taper) {
    constexpr int SIDES = 6;
    SDT_cyl_comp segment = sdan_make_cylinder(profile, SIDES, length, section, section, section * taper);
    segment.suppress_top = 1;  // the upper end is scaled like the middle
    sdan_add_cylinder(design, segment);
}

void sdan_create_legs(SDANT_animal_design& design, SDANT_region region, const SDANT_limb_param& limb) {
    create_pair(design, region, limb, LEG, limb.sprawling ? SPRAWLING : UPRIGHT);
}

void sdan_create_arms(SDANT_animal_design& design, const SDANT_limb_param& limb) {
    create_pair(design, SDAN_FRONT_LIMBS, limb, ARM, HANGING);
}
