// glazing.h: the glass of stations and cities, and the metal frames that hold the glass. Build glass and
// frame from the same faces, so that they fit each other.
#pragma once
#include "mesh/cylinder.h"
#include "mesh/sys_design.h"

// Bends a glass roof (a canopy) around the y axis, to an arc with this angle and radius. The models of glass
// roofs are half a pipe along z, with 6 lines of 7 vertices each.
inline void sd_bend_canopy(SDT_poly_def& canopy, int32_t angle, float radius) {
    constexpr int LINES = 6, VERTICES = 7;
    constexpr bool KEEP_ENDS = false, ANTICLOCKWISE = false;
    // sd_bend_vertex_rings can also bend a model about the x axis. The two zeros, an angle and a radius, turn
    // this off.
    sd_bend_vertex_rings(canopy.vertices, LINES, VERTICES, KEEP_ENDS, 0, ANTICLOCKWISE, 0, angle,
                         ANTICLOCKWISE, radius);
}

void sd_paint_as_glass(SDT_work_poly& work);
void sd_paint_as_frame(SDT_work_poly& work);
// Replaces each face by a metal frame around its edges. `inset` is the width of the frame, as a share of the
// way from a corner of the face to its middle.
void sd_cut_frame(SDT_work_poly& work, float inset = 0.1f);
