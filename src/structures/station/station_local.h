// station_local.h: the parts of stations, the record that one is put together in, and the patterns.
#pragma once
#include "ships/hw_station.h"
#include "structures/station/station_design.h"

// ---- parts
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

// ---- the station being built
struct SDSTT_ring {          // a section of the axis
    int32_t last_core;       // the last component of its hub
    float height;            // along the axis
    uint32_t turning_count;  // components right after that one turn with the ring
};
struct SDSTT_station {
    float radius;
    int32_t comp_count;
    SDT_component comps[HWST_MAX_PARTS];
    int32_t ring_count;
    MTT_vector entrance;
    SDSTT_ring rings[HWST_MAX_RINGS];
};
extern SDSTT_station sdst_station;

// ---- patterns: each appends components. These stand still,
constexpr float SDST_HUB_HEIGHT = 500, SDST_TALL_HUB_HEIGHT = 800;
void sdst_add_top();
void sdst_add_crown_top();
void sdst_add_bottom(int rings);
void sdst_add_hub(int ring);  // the hubs give their ring its height
void sdst_add_tall_hub(int ring);
void sdst_add_framed_hub(int ring);
void sdst_add_canopy_ring8(float y);
void sdst_add_canopy_ring16(float y);
void sdst_add_canopy_ring36(float y);
void sdst_add_earthwork(float y);

// and these turn: with the ring that `list` names, or else with their own.
enum SDSTT_pattern { SDST_PLAIN, SDST_GARDENS, SDST_MIXED };
enum SDSTT_caps {
    SDST_LOWER_CAP = 1,
    SDST_UPPER_CAP = 2,
    SDST_BOTH_CAPS = 3
};  // at a module's least, greatest y
void sdst_add_ring8(int ring, SDSTT_pattern pattern);
void sdst_add_ring16(int ring, SDSTT_pattern pattern);
void sdst_add_biosphere(int ring);
void sdst_add_quarters(int ring, SDSTT_pattern pattern, SDSTT_caps caps, int list);
void sdst_add_small_quarters(int ring, int variant, int list);
void sdst_add_spokes(int ring, int32_t angle, int list);  // each two, opposite each other
void sdst_add_long_spokes(int ring, int32_t angle, int list);
void sdst_add_crown_spokes(int ring, int32_t angle, int list);
void sdst_add_short_crown_spokes(int ring, int32_t angle, int list);
