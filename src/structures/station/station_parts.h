// station_parts.h: the models from which all stations are built. Alien settlements use some of them, too.
#pragma once
#include "mesh/sys_design.h"

// clang-format off
enum class SDSTT_part_id {
    // parts along the station's axis: tops, the bottom, and hubs (CENTRE)
    TOP1, TOP2, TOP_DOME, TOP_FRAME2, TOP_GLASS2, BOTTOM,
    CENTRE1, CENTRE_TALL, CENTRE3, CENTRE_FRAME1, CENTRE_GLASS1,
    // parts around the axis: segments of rings, and modules. Some segments and modules are closed hulls; others
    // are gardens under glass, which consist of a FRAME, GLASS and a floor (BASE)
    RING1, RING_FRAME1, RING_GLASS1, RING_BASE1,
    BIG_RING, BIG_RING_FRAME, BIG_RING_GLASS, BIG_RING_BASE,
    MODULE, MODULE_FRAME, MODULE_GLASS, MODULE_BASE,
    // the curved hulls of alien stations, long and short
    SMALL_QUARTER1, SMALL_QUARTER2,
    SPOKE1, SPOKE2, SPOKE3, SPOKE4, SPOKE5, SPOKE6,
    // strips on hulls, and spacers, caps and discs, which hide the joints
    STRIP_R1, STRIP_RIM1, BIG_STRIP, BIG_STRIP_RIM, MODULE_STRIP, MODULE_STRIP_RIM, SPOKE_COLLAR,
    SPACER_R1, SPACER_R2, SPACER_R3, SPACER_C3, MODULE_CAP,
    SPARE_DISC, DISC1, DISC2, DISC3, DISC4, DISC5, COMP_RING1, BIG_COMP_RING,
    // domes with their bases and lawns. BS stands for biosphere
    BS1, BS_GLASS1, BS_FRAME1, BASE_DISC, DOME_GLASS, DOME_FRAME, EARTHWORK1, EARTHWORK2,
    // glass roofs (CANOPY) over the docking bays, and the screens and masts (TOWER) on top of a station
    CANOPY_GLASS1, CANOPY_FRAME1, CANOPY_GLASS16, CANOPY_FRAME16, CANOPY_GLASS3, CANOPY_FRAME3,
    SCREEN1, TOWER1, TOWER2,
    TREE1, TREE2, TREE3,
    COUNT
};
// clang-format on
constexpr int SDST_TREES = 3;

struct SDSTT_part {
    uint16_t mesh = INT_NO_MODEL;  // the part's model, as a row of the Poly Table
    float radius = 10;             // stays 10 for parts without a collision shape, except for strips
    SDT_comp_bounds bounds = {};
};
SDSTT_part& sdst_part(SDSTT_part_id id);
inline SDSTT_part_id sdst_tree(int number) {
    return SDSTT_part_id(int(SDSTT_part_id::TREE1) + number);
}

// Models that aren't made from profiles: a half pipe, a flat screen, and a disc from which lawns are made.
extern SDT_poly_def sdst_canopy_model, sdst_screen_model, sdst_earth_model;
