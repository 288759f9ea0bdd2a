// How animals move: the files animations/sdan_*.anim. A movement is a function that returns the pose of a
// limb at each moment of its cycle; a file holds these poses frame by frame.
//
// A limb has three segments and a foot. Their angles are in degrees, about the x, y and z axis of the body:
// a segment doesn't turn with the one before it. At 0, segments point backwards, but the toes of a foot
// ahead. So a leg hangs down at an angle x of 270, and a smaller angle swings it forwards, while a larger
// angle x of a foot turns its toes down. Necks and heads have an angle y of 180, so that they point ahead; a
// larger angle x lifts them. Most angles and times were tuned by eye.
#include <array>
#include <cmath>
#include <memory>

#include "content.h"
#include "life/animals/animation.h"

namespace {

struct Angles {
    double x = 0, y = 0, z = 0;
};
using Pose = std::array<Angles, SD_JOINTS>;      // angles of a limb's joints, from the body outwards
using Movement = std::function<Pose(double t)>;  // t: 0 to 1 for the first cycle, 1 to 2 for the next

constexpr uint32_t STRIDE_FRAMES = 24, REST_FRAMES = 120;  // length of a cycle when moving and when standing

double wave(double t) {
    return sin(2 * MT_PI * t);
}

// Returns 1 between two moments of the cycle and 0 outside them. The value rises smoothly after `from` and
// falls before `to`, each within the time `easing`.
double raised_between(double t, double from, double to, double easing) {
    const auto ease = [](double x) { return x <= 0 ? 0 : x >= 1 ? 1 : x * x * (3 - 2 * x); };
    t -= floor(t);  // the time within the cycle
    return ease((t - from) / easing) * ease((to - t) / easing);
}

// ---- standing animals: in each cycle they look around first and then graze. Body, legs and head use these
// two functions, so that they move together.

// Returns where the animal looks: 1 to one side, -1 to the other side, 0 ahead, with smooth changes.
double det_looking(double t) {
    return raised_between(t, 0.02, 0.24, 0.08) - raised_between(t, 0.2, 0.44, 0.09);
}
// Returns how far the animal has lowered its head to graze, from 0 (not at all) to 1 (its mouth is on the
// ground).
double det_grazing(double t) {
    return raised_between(t, 0.44, 0.98, 0.16);
}

// ---- limbs

struct Step {
    double swing;  // from 1, the foot is far in front, to -1, far behind
    double lift;   // 0 while the foot is on the ground, up to 1
};
// On the ground, the foot moves back at a constant speed, since it would slide otherwise; then it swings
// forwards through the air.
Step det_step(double t) {
    t -= floor(t);
    return t < 0.5 ? Step{1 - 4 * t, 0} : Step{4 * t - 3, wave(t - 0.5)};
}

// How far legs swing forwards and back, in degrees. This angle fits the animal's speed, so that feet don't
// slide.
constexpr double RUN = 31, WALK = 22;

// `swing` is how far the leg swings, in degrees, and `bend` how much it bends while it is in the air.
Movement leg(double swing, double bend = 1) {
    return [=](double t) {
        const Step s = det_step(t);
        const double backwards = -swing * s.swing, lift = bend * s.lift;
        return Pose{{{250 + backwards - 25 * lift},
                     {290 + backwards + 35 * lift},
                     {250 + backwards + 15 * lift},
                     {25 * lift}}};
    };
}

// The foot stays where it is, and the knee always sways a little. While the animal grazes, the leg bends
// more: its two upper segments turn by `give` degrees.
Movement standing_leg(double give) {
    return [=](double t) {
        const double bend = give * det_grazing(t) + 0.6 * wave(2 * t);
        return Pose{{{250 - bend}, {290 + bend}, {250}, {}}};
    };
}

// The legs of a flying animal: they point backwards and swing a little.
Pose trailing_leg(double t) {
    const double dangle = 4 * wave(t - 0.3);
    return {{{305 + dangle}, {350 + dangle}, {335 + 2 * dangle}, {135 + 2 * dangle}}};
}

// The arm is held bent in front of the chest. `swing` turns the arm but not the hand, `claw` all parts below
// the upper arm.
Pose folded_arm(double swing, double claw) {
    return {{{310 + swing}, {190 + swing + claw}, {220 + swing + claw}, {300 + 2 * claw}}};
}

// The leg points to the side at the angle `y` and swings by `swing` degrees in both directions. It steps
// earlier by `shift`, a part of the cycle, so that not all legs are in the air at the same time.
Movement insect_leg(double y, double swing, double shift) {
    return [=](double t) {
        const Step s = det_step(t + shift);
        const double turn = y + swing * s.swing, lift = 0.5 * swing * s.lift;
        return Pose{{{30 + lift, turn}, {290 + lift, turn}, {270 + 0.5 * lift, turn}, {0, turn + 180}}};
    };
}

// The leg taps the ground once in each cycle, for which it is lifted by `tap` degrees.
Movement standing_insect_leg(double y, double tap) {
    return [=](double t) {
        const double lift = tap * raised_between(t, 0.1, 0.3, 0.1) + 0.5 * wave(2 * t);
        return Pose{{{30 + lift, y}, {290 + lift, y}, {270, y}, {0, y + 180}}};
    };
}

// ---- wings

// All parameters are in degrees: how far the three bones are raised, and how far the wing is swept back. The
// outermost bone is turned by 180 degrees, so its angle x needs the opposite sign.
Pose wing(double inner, double outer, double tip, double sweep) {
    return {{{inner, 90 - 0.3 * sweep}, {outer, 90 - 0.6 * sweep}, {-tip, 270 - sweep, 180}}};
}

// `beat` is how far the wing moves up and down, and `sweep` how far it is swept back, in degrees. The outer
// bones follow the inner one a little later.
Movement beating_wing(double beat, double sweep) {
    return [=](double t) {
        return wing(12 + beat * wave(t), 2 + 1.1 * beat * wave(t - 0.09), -2 + 1.05 * beat * wave(t - 0.2),
                    sweep + 0.2 * beat * wave(t + 0.2));
    };
}

// The wing is half folded, and stretched once in each cycle.
Pose resting_wing(double t) {
    const double stretch = raised_between(t, 0.05, 0.45, 0.15);
    return wing(42 - 15 * stretch, -15 + 20 * stretch, -8 + 15 * stretch + wave(2 * t), 62 - 35 * stretch);
}

// ---- tails

struct Tail {
    double x, curl;    // in degrees: how far the tail is raised at its root, and what each further joint adds
    double sway, bob;  // how far the tail moves sideways, and up and down, in degrees
};
// Waves run from the tail's root to its tip and become larger on the way. In each cycle, the tail swings
// sideways `sways` times, and up and down twice.
Movement tail(Tail shape, int sways = 1) {
    return [=](double t) {
        Pose pose;
        for (int joint = 0; joint < 9; ++joint) {
            // How much later than the tail's root this joint moves, and how many times as far
            const double late = 0.08 * joint, growth = 1 + 0.35 * std::min(joint, 5);
            const double raised = shape.x + shape.curl * joint + shape.bob * growth * wave(2 * t - late);
            const double turned_aside = shape.sway * growth * wave(sways * t - late);
            pose[joint] = {raised, turned_aside};
        }
        return pose;
    };
}

// A tail that spreads like a fan: joints 0 and 1 are its root and its middle feather, joints 2 to 5 the
// feathers on the right. Joints 6 to 9 get the same angles; the game mirrors them for the left. In degrees:
// `x` is how far the fan is raised, `spread` the angle between two feathers, `opening` how much that angle
// changes in a cycle, and `roll` how far each feather is turned about its own axis.
Movement fan(double x, double spread, double opening, double roll) {
    return [=](double t) {
        const double pitch = x + 5 * wave(t - 0.25), between_feathers = spread + opening * wave(t);
        Pose pose = {{{pitch}, {pitch, 0, roll}}};
        for (int k = 1; k <= 4; ++k)
            pose[1 + k] = pose[5 + k] = {pitch - 0.7 * k, k * between_feathers, roll};
        return pose;
    };
}
Movement feather_fan(double x, double spread) {
    return fan(x, spread, 0.15 * spread, 90);
}
// With a spread of 20 degrees, the three parts of the fin touch each other.
Movement fin_fan(double x, double spread) {
    return fan(x, spread, 1, 0);
}

// ---- heads

struct Neck {
    int segments;
    // Angles about the x axis, in degrees: of the lowest segment, of the highest segment, and of the skull
    double root_angle, top_angle, head_angle;
};
// `turn` is how far the animal looks to the side, `gape` how far its mouth is open, both in degrees.
Pose neck_pose(const Neck& n, double turn, double gape) {
    constexpr double AHEAD = 180;
    constexpr double TURN_OF_NECK = 0.6;  // the top of the neck turns less than the head
    constexpr double ALWAYS_OPEN = 1;     // degrees by which the mouth is open at least
    Pose pose;
    for (int k = 0; k < n.segments; ++k) {
        const double along = k / (n.segments - 1.0);
        pose[k] = {n.root_angle + (n.top_angle - n.root_angle) * along,
                   AHEAD + TURN_OF_NECK * turn * (k + 1) / n.segments};
    }
    pose[SDAN_SKULL_JOINT] = {n.head_angle, AHEAD + turn};
    pose[SDAN_JAW_JOINT] = {n.head_angle - ALWAYS_OPEN - gape, AHEAD + turn};
    return pose;
}

// The neck of a walking animal nods by `nod` degrees, `nods` times in a cycle (once with each step), and the
// head follows a little later.
Movement nodding(Neck n, double nod, int nods = 2) {
    return [=](double t) {
        const double dip = nod * wave(nods * t), head_dip = 0.6 * nod * wave(nods * t - 0.2);
        return neck_pose({n.segments, n.root_angle + 0.5 * dip, n.top_angle + dip, n.head_angle + head_dip},
                         2 * wave(t), 1 + wave(t));
    };
}

// The neck of a standing animal moves between two poses: `up` to look around, and `down` to graze.
Movement browsing(Neck up, Neck down) {
    return [=](double t) {
        const double lowered = det_grazing(t);
        // The animal eats with quick movements of head and jaw.
        const double eating = raised_between(t, 0.56, 0.88, 0.05);
        const auto mix = [lowered](double a, double b) { return a + (b - a) * lowered; };
        const Neck n = {up.segments, mix(up.root_angle, down.root_angle), mix(up.top_angle, down.top_angle),
                        mix(up.head_angle, down.head_angle) + 2.5 * eating * wave(10 * t)};
        const double turn_to_side = 38 * det_looking(t) + 7 * eating * wave(3 * t);
        const double mouth_open = 5 * eating * (1 + wave(10 * t + 0.25));
        return neck_pose(n, turn_to_side, mouth_open);
    };
}

// An insect's jaws open sideways.
Pose insect_head(double t) {
    // The two poses are for looking around and for grazing.
    Pose pose = browsing({4, 20, 10, -15}, {4, 5, -10, -32})(t);
    const Angles skull = pose[SDAN_SKULL_JOINT];
    pose[SDAN_JAW_JOINT] = {skull.x, skull.y + 10 + 12 * det_grazing(t) * wave(8 * t)};
    return pose;
}

// The antenna feels its way. `x` is the angle at its root, `feeling` how far it moves, in degrees, and
// `times` how often in a cycle.
Movement antenna(double x, double feeling, int times) {
    constexpr double AHEAD = 180, ASIDE = 20;  // degrees about the y axis
    return [=](double t) {
        Pose pose;
        for (int k = 0; k < 9; ++k) {
            // Each joint moves a little later than the joint before it.
            const double late = 0.06 * k, sway = feeling * (0.5 + 0.12 * k);
            // A whole number of waves, so that the movement ends each cycle where it began
            const int times_sideways = (times + 1) / 2;
            pose[k] = {x - 6 * k + sway * wave(times * t - late),
                       AHEAD + ASIDE + sway * wave(times_sideways * t - late + 0.3)};
        }
        return pose;
    };
}

// ---- the files

// clang-format off
// The movement in each file sdan_NAME.anim. Names say the part of the body ("bk" back, "fr" front, "md" middle) and
// what the animal does.
const struct { const char* name; Movement movement; } MOVERS[] = {
    {"none",                   [](double) { return Pose{}; }},

    {"body_run1",              [](double t) { return Pose{{{-5 + 2 * wave(2 * t), 2 * wave(t + 0.25), 2.5 * wave(t)}}}; }},
    {"body_stand1",            [](double t) { return Pose{{{-12 + 24 * det_grazing(t) + 0.6 * wave(2 * t), 4 * det_looking(t)}}}; }},
    {"body_fly1",              [](double t) { return Pose{{{-3 + 2.5 * wave(t + 0.25)}}}; }},

    {"bk_leg2_run1",           leg(RUN)},
    {"bk_leg4_run1",           leg(RUN)},
    {"fr_leg_run1",            leg(RUN)},
    {"bk_leg_walk1",           leg(WALK, 0.8)},
    {"fr_leg_walk1",           leg(WALK, 0.8)},
    {"bk_leg2_stand1",         standing_leg(2)},
    {"bk_leg4_stand1",         standing_leg(0)},
    {"fr_leg_stand1",          standing_leg(0)},
    {"bk_leg_fly1",            trailing_leg},
    {"fr_arm_run1",            [](double t) { return folded_arm(-10 * wave(t + 0.25), 4 * wave(2 * t)); }},
    {"fr_arm_stand1",          [](double t) { return folded_arm(2 * wave(2 * t), 5 * wave(3 * t)); }},

    // The columns are the direction of the leg, how far it swings, and how much earlier it steps. The game adds half a
    // cycle for front legs, so they step together with the back legs, in turn with the middle legs.
    {"fr_leg_run_insect1",     insect_leg(125, 22, 0.5)},
    {"md_leg_run_insect1",     insect_leg( 90, 22, 0.5)},
    {"bk_leg_run_insect1",     insect_leg( 55, 22, 0)},
    {"fr_leg_walk_insect1",    insect_leg(125, 16, 0.5)},
    {"md_leg_walk_insect1",    insect_leg( 90, 16, 0.5)},
    {"bk_leg_walk_insect1",    insect_leg( 55, 16, 0)},
    {"fr_leg_stand_insect1",   standing_insect_leg(125, 8)},
    {"md_leg_stand_insect1",   standing_insect_leg( 90, 0)},
    {"bk_leg_stand_insect1",   standing_insect_leg( 55, 0)},
    {"ant_run9_insect1",       antenna(46,  6, 2)},
    {"ant_stand9_insect1",     antenna(40, 14, 3)},

    {"wing_stand1",            resting_wing},
    {"wing_run1",              beating_wing(14, 25)},
    {"wing_fly1",              beating_wing(30, 0)},

    // The number after the braces is how often the tail swings sideways in a cycle.
    //                                 x  curl sway bob
    {"tail4_run1",             tail({  4,   1,   7, 2})},
    {"tail4_run2",             tail({ -6,   2,   7, 2})},
    {"tail4_run3",             tail({ 10, -14,   9, 5})},
    {"tail4_walk1",            tail({ -6,  -2,   6, 1})},
    {"tail4_fly1",             tail({ -2,   1,   3, 2})},
    {"tail4_stand1",           tail({ -4,   2,   8, 1}, 2)},
    {"tail4_stand3",           tail({-20, -15,  14, 1}, 3)},
    {"tail6_run1",             tail({ 20,  -4,   4, 1.5})},
    {"tail6_run2",             tail({-14,   5,   7, 2})},
    {"tail6_run3",             tail({ -8,   2,   4, 1.5})},
    {"tail6_stand1",           tail({ 18,  -5,   5, 1}, 2)},
    {"tail6_stand2",           tail({-20,   5,   9, 1}, 2)},
    {"tail6_stand3",           tail({-10,   2,   5, 1}, 2)},
    {"tail_fan_run1",          feather_fan( 8,  7)},
    {"tail_fan_stand1",        feather_fan( 4,  5)},
    {"tail_fan_fly1",          feather_fan( 0, 10)},
    {"tail_fan_run2",          fin_fan( 8, 17)},
    {"tail_fan_stand2",        fin_fan( 4, 14)},
    {"tail_fan_fly2",          fin_fan( 0, 19)},

    //                          segments root top head
    {"head_neck4_run1",        nodding({4, 22, 38, -10}, 4)},
    {"head_neck4_run2",        nodding({4, 15, 25,  -5}, 4)},
    {"head_neck4_run3",        nodding({4,  5, 25, -12}, 3)},
    {"head_neck4_run4",        nodding({4, 30, 42, -10}, 4)},
    {"head_neck4_run5",        nodding({4, 25, 45, -22}, 5)},
    {"head_neck6_run1",        nodding({6, 22, 55, -10}, 3)},
    {"head_neck6_run2",        nodding({6, 38, 62, -18}, 4)},
    {"head_neck4_fly1",        nodding({4,  8, 12,  -6}, 3, 1)},
    //                                   looking about     grazing
    {"head_neck4_stand1",      browsing({4, 28, 50, -12}, {4, -12, -25, -42})},
    {"head_neck4_stand2",      browsing({4, 20, 40, -10}, {4,  -5, -20, -35})},
    {"head_neck4_stand3",      browsing({4,  5, 30, -10}, {4, -15, -20, -35})},
    {"head_neck4_stand4",      browsing({4, 32, 50, -12}, {4,   5, -35, -55})},
    {"head_neck4_stand5",      browsing({4, 25, 50, -20}, {4, -10, -40, -58})},
    {"head_neck6_stand1",      browsing({6, 25, 62, -10}, {6,   5, -35, -50})},
    {"head_neck6_stand2",      browsing({6, 40, 68, -15}, {6,  -8, -42, -55})},
    {"head_neck4_mand_stand3", insect_head},
};
// clang-format on
static_assert(std::size(MOVERS) == SDAN_ANIMATIONS);

// The animation's name decides how long the cycle is, and whether the legs of a pair take turns (in "run" and
// "walk"): then the left leg is half a cycle ahead.
void make_animation(const std::string& path, const std::string& name, const Movement& movement) {
    const auto has = [&name](const char* word) { return name.find(word) != std::string::npos; };
    // The game's unit is thousandths of a degree.
    const auto angle = [](double degrees) { return mt_wrap_angle(llround(degrees * 1'000)); };
    const auto block = std::make_unique<SDANT_animation>();
    block->frame_count = has("stand") ? REST_FRAMES : STRIDE_FRAMES;
    if ((has("leg") || has("arm")) && (has("run") || has("walk"))) block->pairing_offset = STRIDE_FRAMES / 2;
    for (uint32_t frame = 0; frame < block->frame_count; ++frame) {
        const Pose pose = movement(double(frame) / block->frame_count);
        for (int k = 0; k < SD_JOINTS; ++k)
            block->frames[frame].joints[k] = {angle(pose[k].x), angle(pose[k].y), angle(pose[k].z)};
    }
    write_file(path, block.get(), sizeof *block);
}

}  // namespace

void add_animations(std::vector<Job>& jobs) {
    for (const auto& file : MOVERS)
        jobs.push_back({sdan_animation_path(file.name), [&file](const std::string& path) {
                            make_animation(path, file.name, file.movement);
                        }});
}
