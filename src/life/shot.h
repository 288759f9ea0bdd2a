// shot.h: describes a shot, beam or missile to the trees and animals that it can hit.
//
// life/ holds what lives on planets: begin with plants/tree.h or animals/animal.h. Each tick, weapons fill an
// LFT_shot and pass it to lf_det_hits.
#pragma once
#include "base/maths.h"

enum LFT_shot_kind {
    LF_ROUND,    // a single round of a rail gun or plasma cannon: it ends at the first thing that it hits
    LF_BEAM,     // a laser beam: it hits everything along its length
    LF_MISSILE,  // a missile: it hits everything that it has touched in this tick
};

struct LFT_shot {
    LFT_shot_kind kind;
    MTT_vector position;  // world position; for a beam, where it starts
    int32_t x_angle, y_angle, z_angle;
    float reach;       // how far the shot has moved in this tick; for a beam, its range
    int32_t damage;    // in the same points as damage to a ship; an animal dies at 10, a tree at 100
    float length = 0;  // result for a beam that has hit: the length at which the beam is drawn
};

// Returns whether the shot hits a sphere. If a beam hits, also sets shot.length and shows a flash at the hit.
bool lf_shot_hits(LFT_shot& shot, const MTT_vector& centre, float radius);
// Damages the animals and trees on the loaded surface that the shot hits, and returns whether it has hit any.
// A round that has hit an animal doesn't reach the trees.
bool lf_det_hits(LFT_shot& shot);
