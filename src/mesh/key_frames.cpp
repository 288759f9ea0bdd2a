#include "mesh/key_frames.h"

#include "base/maths.h"

int32_t sd_det_angle_step(int32_t from, int32_t to, int32_t steps) {
    if (steps <= 0) return 0;
    constexpr int32_t HALF = MT_TURN / 2;
    int32_t way = to - from;
    if (way >= HALF)
        way -= MT_TURN;  // half a turn goes the other way round
    else if (way <= -HALF)
        way += MT_TURN;
    return way / steps;
}

static void interpolate(int32_t from, int32_t step, int32_t i, int32_t& out) {
    out = from + i * step;
    if (out < 0) out += MT_TURN;
    if (out >= MT_TURN) out -= MT_TURN;
}

// Fills the frames between the first one and the one so many steps later.
static void sd_interpolate_angles(SDT_frame* first, int32_t steps) {
    for (int joint = 0; joint < SD_JOINTS; ++joint) {
        const SDT_joint_angles &from = first->joints[joint], &to = first[steps].joints[joint];
        const SDT_joint_angles step = {sd_det_angle_step(from.x, to.x, steps),
                                       sd_det_angle_step(from.y, to.y, steps),
                                       sd_det_angle_step(from.z, to.z, steps)};
        for (int32_t i = 1; i < steps; ++i) {
            SDT_joint_angles& out = first[i].joints[joint];
            interpolate(from.x, step.x, i, out.x);
            interpolate(from.y, step.y, i, out.y);
            interpolate(from.z, step.z, i, out.z);
        }
    }
}

void sd_expand_key_frames(int32_t key_count, const SDT_frame* keys, int32_t frame_count, SDT_frame* frames) {
    if (key_count <= 0 || key_count >= 999 || frame_count <= 0) return;
    // Single precision, so a key can land a frame early: 7 keys over 30 frames close on frame 29.
    const float spacing = float(double(frame_count) / key_count);
    frames[0] = keys[0];
    int32_t previous = 0;
    for (int32_t i = 1; i <= key_count; ++i) {
        const int32_t at = int32_t(i * double(spacing));
        frames[at] = keys[i % key_count];
        if (at > previous + 1) sd_interpolate_angles(frames + previous, at - previous);
        previous = at;
    }
}
