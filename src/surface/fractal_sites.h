// fractal_sites.h: the volcanoes of the surface that is shown. fractal_sites.cpp also shapes craters and the
// ground under settlements.
#pragma once
#include "base/maths.h"

// The shape of a crater or volcano. Height values have no unit: 0.5 is the level of the sea, and 1 a high
// mountain.
struct FRT_crater {
    float rise;    // height value: how far the rim or top rises above the face
    float jitter;  // the ground is made rough by random changes of up to half of this height value
};

struct FRT_volcano {
    FRT_crater shape;
    float top;         // height value that no point of the mountain exceeds
    float lava_level;  // distance of the lava from the planet's centre
    MTT_vector vent;   // position on the lava where the volcano erupts, relative to the planet's centre
};
extern FRT_volcano* fr_volcanoes_done;  // volcanoes on the surface that is shown; room for PL_MAX_VOLCANOES
extern int fr_volcano_done_count;

void frts_erupt_volcanoes();  // each tick: all volcanoes that are shown throw out some particles
