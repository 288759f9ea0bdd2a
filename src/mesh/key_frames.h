// key_frames.h: fills the frames between the key frames of an animation.
//
// Angles are thousandths of a degree. Joints turn the shorter way from one key frame to the next.
#pragma once
#include <cstdint>

struct SDT_joint_angles {
    int32_t x, y, z;
};
constexpr int SD_JOINTS = 12;
struct SDT_frame {
    SDT_joint_angles joints[SD_JOINTS];
};

// Returns by how much an angle changes in each of `steps` equal steps, or 0 if there are no steps.
int32_t sd_det_angle_step(int32_t from, int32_t to, int32_t steps);

// Spreads the key frames evenly over an animation and fills the frames between them. `frames` needs
// frame_count + 1 entries: the last is a copy of the first key frame, so that the animation can be repeated.
// (Rounding can put this copy one frame earlier.) Does nothing unless there are 1 to 998 key frames and at
// least one frame.
void sd_expand_key_frames(int32_t key_count, const SDT_frame* keys, int32_t frame_count, SDT_frame* frames);
