// fractal_sites.h: the volcanoes of the surface that is shown. Their shapes, and those of craters and of the
// ground under settlements, are made in fractal_sites.cpp.
#pragma once
#include "base/maths.h"

struct FRT_crater {
    float depth, jitter;  // height values: what its profile is scaled by, and how rough it is
};

struct FRT_volcano {
    FRT_crater shape;
    float top;         // height value
    float lava_level;  // radius
    MTT_vector vent;   // on the lava, in the mesh's frame
};
extern FRT_volcano* fr_volcanoes_done;  // PL_MAX_VOLCANOES of them
extern int fr_volcano_done_count;

void frts_erupt_volcanoes();  // once a tick
