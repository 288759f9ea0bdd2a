// glazing.h: the glass of stations and cities, and the metal frames that hold the glass. Build glass and
// frame from the same faces, so that they fit each other.
#pragma once
#include "mesh/sys_design.h"

// Gives all faces the texture of glass, or of metal frames.
void sd_paint_as_glass(SDT_work_poly& work);
void sd_paint_as_frame(SDT_work_poly& work);
// Replaces each face by a metal frame around its edges. `inset` is the width of the frame, as a share of the
// way from a corner of the face to its middle.
void sd_cut_frame(SDT_work_poly& work, float inset = 0.1f);
