// fractal_lightning.h: lightning between the clouds and the ground, on planets with thick air.
//
// A bolt is created as a tree of short segments, and then flickers for one to three seconds. Lightning
// only changes the picture, not the simulation. So bolts strike and disappear while the picture is drawn.
#pragma once
#include <cstdint>

#include "base/maths.h"

constexpr int FRLI_BOLTS = 3, FRLI_MAX_SEGMENTS = 375;

// Lightning is drawn as strands: chains of segments. Its branches are strands, too.
struct FRLIT_segment {
    int32_t predecessor;  // index of the previous segment; its own index if a bolt or fork begins here
    MTT_vector point;     // end of the segment, relative to the bolt's start
    MTT_vector sides[2];  // two directions of length 1, at right angles to the strand and to each other
    float half_width;     // half the width of the ribbons that are drawn along the strand
    bool strand_end;      // true for the last segment of a strand
};

struct FRLIT_lightning {
    uint32_t flash_age;     // frames since the bolt has struck, from 1 on; 0 while it waits
    uint32_t flash_length;  // frames for which the bolt is visible
    uint32_t wait_count;    // frames that the bolt has waited
    uint32_t wait_length;  // frames to wait before it strikes; 0 means that the times haven't been chosen yet
    MTT_vector start;      // position of its cloud, relative to the planet's centre along the world's axes
    int segment_count;
    FRLIT_segment segments[FRLI_MAX_SEGMENTS];
};
extern FRLIT_lightning* frli_lightning;  // array of FRLI_BOLTS bolts

void frli_init();   // start-up: allocates memory for the bolts of lightning
void frli_clear();  // removes all bolts of lightning; called when a planet is loaded

// Creates the segments of a bolt that begins at `start`, a position relative to the planet's centre, and
// reaches down to the ground. Half of the bolts have a fork: a second strand that isn't a branch.
void frli_create_lightning(FRLIT_lightning& bolt, const MTT_vector& start);
// Lets all bolts wait, strike or disappear; does nothing while the game is paused. Call this once a frame.
void frli_update_lightning();
// Draws all bolts that are visible now. `secondary_view` is true for additional views in the same frame. In
// the main view, this function first calls frli_update_lightning.
void frli_render_lightning(bool secondary_view);
