// glazing.h: the glass of stations and cities, and the frames that hold it. Both are made from the same
// faces, so they fit.
#pragma once
#include "mesh/sys_design.h"

void sd_paint_as_glass(SDT_work_poly& work);
void sd_paint_as_frame(SDT_work_poly& work);
void sd_cut_frame(SDT_work_poly& work, float inset = 0.1f);  // leaves a painted frame around each face
