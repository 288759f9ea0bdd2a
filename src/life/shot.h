// shot.h: a shot, beam or missile as trees and animals meet it.
//
// life/ holds what lives on planets: begin with plants/tree.h or animals/animal.h. Weapons fill this
// record each tick and hand it to both.
#pragma once
#include "base/maths.h"

enum LFT_shot_kind {
    LF_ROUND,    // of a rail gun or plasma cannon: used up by its first hit
    LF_BEAM,     // of a laser: hits all along it
    LF_MISSILE,  // hits all that it has met in this tick
};

struct LFT_shot {
    LFT_shot_kind kind;
    MTT_vector position;  // in the world; of a beam where it starts
    int32_t x_angle, y_angle, z_angle;
    float reach;       // the way that it has come in this tick; of a beam its range
    int32_t damage;    // to hulls
    float length = 0;  // a hit by a beam leaves here how far that is to be drawn
};

// Whether it hits something of that radius. A beam also gets its length, and a glow where it ends.
bool lf_shot_hits(LFT_shot& shot, const MTT_vector& centre, float radius);
// Against the animals, then the trees of the surface that is shown; whether it hit any.
bool lf_det_hits(LFT_shot& shot);
