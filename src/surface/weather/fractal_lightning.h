// fractal_lightning.h: bolts between the clouds and the ground, where the air is thick.
//
// A bolt is grown once, as a tree of short segments, and flickers for a second or three. It lives with the
// picture, not with the ticks of the world.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FRLI_BOLTS = 3, FRLI_MAX_SEGMENTS = 375;

struct FRLIT_segment {
    int32_t predecessor;  // the root of a strand names itself
    MTT_vector point;     // from the bolt's start
    MTT_vector sides[2];  // unit vectors across the strand and each other
    float width;          // half of it
    bool strand_end;
};

struct FRLIT_lightning {
    uint32_t flash_age, flash_length;  // frames; the first is 0 until it strikes
    uint32_t wait_count, wait_length;
    MTT_vector start;  // in a cloud: from the planet's centre, along the world's axes
    int segment_count;
    FRLIT_segment segments[FRLI_MAX_SEGMENTS];
};
extern FRLIT_lightning* frli_lightning;  // FRLI_BOLTS of them

void frli_init();   // start-up: the pool
void frli_clear();  // with each load

void frli_create_lightning(FRLIT_lightning& bolt, const MTT_vector& start);
void frli_update_lightning();                     // a frame of waiting, striking and flashing
void frli_render_lightning(bool secondary_view);  // for the clouds' pass; does that too, in the main view
