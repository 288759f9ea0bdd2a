// How animals move: animations/sdan_*.anim. Each file is a function from the moment in its cycle to a pose.
//
// Angles are degrees here. A piece reaches along -z of its joint: x 270 hangs down, less swings forwards, and
// necks and heads are turned round by y 180, so that their x lifts them.
#include <array>
#include <cmath>
#include <memory>

#include "content.h"
#include "life/animals/animation.h"

namespace {

struct Angles {
    double x = 0, y = 0, z = 0;
};
using Pose = std::array<Angles, SD_JOINTS>;
using Mover = std::function<Pose(double t)>;  // t runs from 0 to 1, and on into the next cycle

constexpr uint32_t STRIDE_FRAMES = 24, REST_FRAMES = 120;

double wave(double t) {
    return sin(2 * MT_PI * t);
}

// Rises smoothly from 0 to 1, stays, and falls back, between these moments of the cycle.
double spell(double t, double from, double to, double easing) {
    const auto ease = [](double x) { return x <= 0 ? 0 : x >= 1 ? 1 : x * x * (3 - 2 * x); };
    t -= floor(t);
    return ease((t - from) / easing) * ease((to - t) / easing);
}

// What all of a standing animal keeps to: it looks to one side and to the other, then grazes.
double looking(double t) {
    return spell(t, 0.02, 0.24, 0.08) - spell(t, 0.2, 0.44, 0.09);
}
double grazing(double t) {
    return spell(t, 0.44, 0.98, 0.16);
}

// ---- limbs

struct Step {
    double swing;  // 1 forwards, -1 back
    double lift;   // 0 on the ground
};
// The foot goes back on the ground at an even pace, or it would slide, and forwards through the air.
Step step(double t) {
    t -= floor(t);
    return t < 0.5 ? Step{1 - 4 * t, 0} : Step{4 * t - 3, wave(t - 0.5)};
}

// Swings that match the speeds over the ground.
constexpr double RUN = 31, WALK = 22;

Mover leg(double swing, double bend = 1) {
    return [=](double t) {
        const Step s = step(t);
        const double hip = -swing * s.swing, lift = bend * s.lift;
        return Pose{{{250 + hip - 25 * lift}, {290 + hip + 35 * lift}, {250 + hip + 15 * lift}, {25 * lift}}};
    };
}

// Feet stay where they are while the knees give a little.
Mover standing_leg(double give) {
    return [=](double t) {
        const double bend = give * grazing(t) + 0.6 * wave(2 * t);
        return Pose{{{250 - bend}, {290 + bend}, {250}, {}}};
    };
}

Pose trailing_leg(double t) {
    const double dangle = 4 * wave(t - 0.3);
    return {{{305 + dangle}, {350 + dangle}, {335 + 2 * dangle}, {135 + 2 * dangle}}};
}

Pose folded_arm(double swing, double claw) {
    return {{{310 + swing}, {190 + swing + claw}, {220 + swing + claw}, {300 + 2 * claw}}};
}

// They swing about the hip's y and lift by x; `shift` makes two tripods of the six.
Mover insect_leg(double y, double swing, double shift) {
    return [=](double t) {
        const Step s = step(t + shift);
        const double turn = y + swing * s.swing, lift = 0.5 * swing * s.lift;
        return Pose{{{30 + lift, turn}, {290 + lift, turn}, {270 + 0.5 * lift, turn}, {0, turn + 180}}};
    };
}

Mover standing_insect_leg(double y, double tap) {
    return [=](double t) {
        const double lift = tap * spell(t, 0.1, 0.3, 0.1) + 0.5 * wave(2 * t);
        return Pose{{{30 + lift, y}, {290 + lift, y}, {270, y}, {0, y + 180}}};
    };
}

// ---- wings. The tip is turned the other way round, so its x counts downwards.

Pose wing(double inner, double outer, double tip, double sweep) {
    return {{{inner, 90 - 0.3 * sweep}, {outer, 90 - 0.6 * sweep}, {-tip, 270 - sweep, 180}}};
}

Mover beating_wing(double beat, double sweep) {
    return [=](double t) {
        return wing(12 + beat * wave(t), 2 + 1.1 * beat * wave(t - 0.09), -2 + 1.05 * beat * wave(t - 0.2),
                    sweep + 0.2 * beat * wave(t + 0.2));
    };
}

Pose resting_wing(double t) {
    const double stretch = spell(t, 0.05, 0.45, 0.15);
    return wing(42 - 15 * stretch, -15 + 20 * stretch, -8 + 15 * stretch + wave(2 * t), 62 - 35 * stretch);
}

// ---- tails

struct Tail {
    double x, curl;  // of the first joint, and more for each further one
    double sway, bob;
};
// Waves run from the root to the tip, and grow on the way.
Mover tail(Tail c, int sways = 1) {
    return [=](double t) {
        Pose pose;
        for (int k = 0; k < 9; ++k) {
            const double late = 0.08 * k, growth = 1 + 0.35 * std::min(k, 5);
            pose[k] = {c.x + c.curl * k + c.bob * growth * wave(2 * t - late),
                       c.sway * growth * wave(sways * t - late)};
        }
        return pose;
    };
}

// A stub, a middle piece and four to the right; joints 6 to 9 are the same again, which the game mirrors.
Mover fan(double x, double spread, double breathing, double roll) {
    return [=](double t) {
        const double pitch = x + 5 * wave(t - 0.25), apart = spread + breathing * wave(t);
        Pose pose = {{{pitch}, {pitch, 0, roll}}};
        for (int k = 1; k <= 4; ++k) pose[1 + k] = pose[5 + k] = {pitch - 0.7 * k, k * apart, roll};
        return pose;
    };
}
Mover feathers(double x, double spread) {
    return fan(x, spread, 0.15 * spread, 90);
}
Mover fin(double x, double spread) {  // at 20 its three fans meet
    return fan(x, spread, 1, 0);
}

// ---- heads

struct Neck {
    int segments;
    double root, top;  // x of its first and last segment
    double head;
};
Pose neck_pose(const Neck& n, double turn, double gape) {
    Pose pose;
    for (int k = 0; k < n.segments; ++k) {
        const double along = k / (n.segments - 1.0);
        pose[k] = {n.root + (n.top - n.root) * along, 180 + 0.6 * turn * (k + 1) / n.segments};
    }
    pose[SDAN_SKULL_JOINT] = {n.head, 180 + turn};
    pose[SDAN_JAW_JOINT] = {n.head - 1 - gape, 180 + turn};
    return pose;
}

// It nods with each footfall, and the head a little later.
Mover nodding(Neck n, double nod, int nods = 2) {
    return [=](double t) {
        const double dip = nod * wave(nods * t), late = 0.6 * nod * wave(nods * t - 0.2);
        return neck_pose({n.segments, n.root + 0.5 * dip, n.top + dip, n.head + late}, 2 * wave(t),
                         1 + wave(t));
    };
}

Mover browsing(Neck up, Neck down) {
    return [=](double t) {
        const double g = grazing(t), eating = spell(t, 0.56, 0.88, 0.05);
        const auto mix = [g](double a, double b) { return a + (b - a) * g; };
        const Neck n = {up.segments, mix(up.root, down.root), mix(up.top, down.top),
                        mix(up.head, down.head) + 2.5 * eating * wave(10 * t)};
        return neck_pose(n, 38 * looking(t) + 7 * eating * wave(3 * t),
                         5 * eating * (1 + wave(10 * t + 0.25)));
    };
}

Pose insect_head(double t) {
    Pose pose = browsing({4, 20, 10, -15}, {4, 5, -10, -32})(t);
    const Angles skull = pose[SDAN_SKULL_JOINT];
    pose[SDAN_JAW_JOINT] = {skull.x, skull.y + 10 + 12 * grazing(t) * wave(8 * t)};
    return pose;
}

Mover antenna(double x, double feeling, int times) {
    return [=](double t) {
        Pose pose;
        for (int k = 0; k < 9; ++k) {
            const double late = 0.06 * k, reach = feeling * (0.5 + 0.12 * k);
            pose[k] = {x - 6 * k + reach * wave(times * t - late),
                       200 + reach * wave((times + 1) / 2 * t - late + 0.3)};
        }
        return pose;
    };
}

// ---- the files

// clang-format off
const struct { const char* name; Mover mover; } MOVERS[] = {
    {"none",                   [](double) { return Pose{}; }},

    {"body_run1",              [](double t) { return Pose{{{-5 + 2 * wave(2 * t), 2 * wave(t + 0.25), 2.5 * wave(t)}}}; }},
    {"body_stand1",            [](double t) { return Pose{{{-12 + 24 * grazing(t) + 0.6 * wave(2 * t), 4 * looking(t)}}}; }},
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

    // The game puts the front legs half a cycle out of step; here that is undone, and given to the middle ones.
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
    {"tail_fan_run1",          feathers( 8,  7)},
    {"tail_fan_stand1",        feathers( 4,  5)},
    {"tail_fan_fly1",          feathers( 0, 10)},
    {"tail_fan_run2",          fin( 8, 17)},
    {"tail_fan_stand2",        fin( 4, 14)},
    {"tail_fan_fly2",          fin( 0, 19)},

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

void make_animation(const std::string& path, const std::string& name, const Mover& mover) {
    const auto has = [&name](const char* word) { return name.find(word) != std::string::npos; };
    const auto angle = [](double degrees) { return mt_wrap_angle(llround(degrees * 1'000)); };
    const auto block = std::make_unique<SDANT_animation>();
    block->frame_count = has("stand") ? REST_FRAMES : STRIDE_FRAMES;
    if ((has("leg") || has("arm")) && (has("run") || has("walk"))) block->pairing_offset = STRIDE_FRAMES / 2;
    for (uint32_t frame = 0; frame < block->frame_count; ++frame) {
        const Pose pose = mover(double(frame) / block->frame_count);
        for (int k = 0; k < SD_JOINTS; ++k)
            block->frames[frame].joints[k] = {angle(pose[k].x), angle(pose[k].y), angle(pose[k].z)};
    }
    write_file(path, block.get(), sizeof *block);
}

}  // namespace

void add_animations(std::vector<Job>& jobs) {
    for (const auto& file : MOVERS)
        jobs.push_back({sdan_animation_path(file.name),
                        [&file](const std::string& path) { make_animation(path, file.name, file.mover); }});
}
