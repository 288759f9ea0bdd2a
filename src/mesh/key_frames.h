// key_frames.h: spreads the key frames of an animation over a longer table of frames. Angles are thousandths
// of a degree and turn the shorter way.
#pragma once
#include <cstdint>

struct SDT_joint_angles {
    int32_t x, y, z;
};
constexpr int SD_JOINTS = 12;
struct SDT_frame {
    SDT_joint_angles joints[SD_JOINTS];
};

int32_t sd_det_angle_step(int32_t from, int32_t to, int32_t steps);  // 0 when there are no steps
// Frames 0 to frame_count, the last of them a copy of key frame 0: the animation loops. Nothing happens
// unless there are 1 to 998 key frames and a frame to fill.
void sd_expand_key_frames(int32_t key_count, const SDT_frame* keys, int32_t frame_count, SDT_frame* frames);
