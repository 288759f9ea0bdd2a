// station_local.h: the record that a station is put together in, and the patterns.
#pragma once
#include "ships/hw_station.h"
#include "structures/station/station_design.h"
#include "structures/station/station_parts.h"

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
enum SDSTT_caps { SDST_LOWER_CAP = 1, SDST_UPPER_CAP, SDST_BOTH_CAPS };  // lower: at a module's least y
void sdst_add_ring8(int ring, SDSTT_pattern pattern);
void sdst_add_ring16(int ring, SDSTT_pattern pattern);
void sdst_add_biosphere(int ring);
void sdst_add_quarters(int ring, SDSTT_pattern pattern, SDSTT_caps caps, int list);
void sdst_add_small_quarters(int ring, int variant, int list);
void sdst_add_spokes(int ring, int32_t angle, int list);  // each two, opposite each other
void sdst_add_long_spokes(int ring, int32_t angle, int list);
void sdst_add_crown_spokes(int ring, int32_t angle, int list);
void sdst_add_short_crown_spokes(int ring, int32_t angle, int list);
