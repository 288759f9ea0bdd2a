// station_parts.h: the models that all stations are made of, and some buildings too.
#pragma once
#include "mesh/sys_design.h"

// clang-format off
enum class SDSTT_part_id {
    // along the axis
    TOP1, TOP2, TOP_DOME, TOP_FRAME2, TOP_GLASS2, BOTTOM,
    CENTRE1, CENTRE_TALL, CENTRE3, CENTRE_FRAME1, CENTRE_GLASS1,
    // around it: each as a hull, and as frame, glass and floor of a garden
    RING1, RING_FRAME1, RING_GLASS1, RING_BASE1,
    BIG_RING, BIG_RING_FRAME, BIG_RING_GLASS, BIG_RING_BASE,
    MODULE, MODULE_FRAME, MODULE_GLASS, MODULE_BASE,
    SMALL_QUARTER1, SMALL_QUARTER2,
    SPOKE1, SPOKE2, SPOKE3, SPOKE4, SPOKE5, SPOKE6,
    // trim
    STRIP_R1, STRIP_RIM1, BIG_STRIP, BIG_STRIP_RIM, MODULE_STRIP, MODULE_STRIP_RIM, SPOKE_COLLAR,
    SPACER_R1, SPACER_R2, SPACER_R3, SPACER_C3, MODULE_CAP,
    SPARE_DISC, DISC1, DISC2, DISC3, DISC4, DISC5, COMP_RING1, BIG_COMP_RING,
    // domes and their lawns
    BS1, BS_GLASS1, BS_FRAME1, BASE_DISC, DOME_GLASS, DOME_FRAME, EARTHWORK1, EARTHWORK2,
    // over the bays, and on top
    CANOPY_GLASS1, CANOPY_FRAME1, CANOPY_GLASS16, CANOPY_FRAME16, CANOPY_GLASS3, CANOPY_FRAME3,
    SCREEN1, TOWER1, TOWER2,
    TREE1, TREE2, TREE3,
    COUNT
};
// clang-format on
constexpr int SDST_TREES = 3;

struct SDSTT_part {
    uint16_t mesh = INT_NO_MODEL;
    float radius = 10;  // for its components; lawns and trees keep this one
    SDT_comp_bounds bounds = {};
};
SDSTT_part& sdst_part(SDSTT_part_id id);
inline SDSTT_part_id sdst_tree(int number) {
    return SDSTT_part_id(int(SDSTT_part_id::TREE1) + number);
}

// Model files that are used as they are: a half pipe, a panel, and the disc that lawns are made from.
extern SDT_poly_def sdst_canopy_model, sdst_screen_model, sdst_earth_model;
