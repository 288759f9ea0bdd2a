#include "mesh/key_frames.h"

#include "base/maths.h"

int32_t sd_det_angle_step(int32_t from, int32_t to, int32_t steps) {
    if (steps <= 0) return 0;
    constexpr int32_t HALF = MT_TURN / 2;
    int32_t difference = to - from;
    if (difference >= HALF)  // half a turn forwards becomes half a turn backwards
        difference -= MT_TURN;
    else if (difference <= -HALF)
        difference += MT_TURN;
    return difference / steps;
}

static void interpolate(int32_t from, int32_t step, int32_t i, int32_t& out) {
    out = from + i * step;
    if (out < 0) out += MT_TURN;
    if (out >= MT_TURN) out -= MT_TURN;
}

// first[0] and first[steps] must be set already.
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
    constexpr int32_t MOST_KEYS = 998;
    if (key_count <= 0 || key_count > MOST_KEYS || frame_count <= 0) return;
    // The spacing is rounded to single precision, so some key frames come one frame earlier than they should.
    const float spacing = float(double(frame_count) / key_count);
    frames[0] = keys[0];
    int32_t previous = 0;
    for (int32_t i = 1; i <= key_count; ++i) {
        const int32_t frame = int32_t(i * double(spacing));
        frames[frame] = keys[i % key_count];  // the first key frame also ends the animation
        if (frame > previous + 1) sd_interpolate_angles(frames + previous, frame - previous);
        previous = frame;
    }
}
