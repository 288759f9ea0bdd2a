// station_local.h: the record in which a station is put together, and the functions that add patterns of
// components to it.
#pragma once
#include "ships/hw_station.h"
#include "structures/station/station_design.h"
#include "structures/station/station_parts.h"

// ---- the station being built
// A section of the station's axis: a hub, which stands still, with the ring, the modules or the domes that
// turn around it.
struct SDSTT_ring {
    int32_t last_hub_component;  // index of the hub's last component
    float height;                // of the hub
    uint32_t turning_count;  // number of components that turn; in the list they follow the hub's components
};
struct SDSTT_station {
    float radius;
    int32_t comp_count;
    SDT_component comps[HWST_MAX_PARTS];
    int32_t section_count;
    // The circle of docking bays: y is its position on the station's axis, and -z its radius. Copied to
    // HWSTT_station::bay_offset
    MTT_vector entrance;
    SDSTT_ring sections[HWST_MAX_RINGS];  // from the top of the station downwards
};
extern SDSTT_station sdst_station;

// ---- the parts of a station that don't turn
// Each function adds components to sdst_station. `y` is a position on the station's axis. `section` is the
// index of a section of this axis, 0 at the top. The functions that add a hub also set the height of its
// section.
constexpr float SDST_HUB_HEIGHT = 500, SDST_TALL_HUB_HEIGHT = 800;
void sdst_add_top();
void sdst_add_crown_top();
void sdst_add_bottom(int section_count);  // below the last section
void sdst_add_hub(int section);
void sdst_add_tall_hub(int section);
void sdst_add_framed_hub(int section);
void sdst_add_canopy_ring8(float y);
void sdst_add_canopy_ring16(float y);
void sdst_add_canopy_ring36(float y);
void sdst_add_earthwork(float y);  // y must be -100: the parts around the dome have fixed positions

// ---- the parts of a station that turn around its axis
// Each function adds components at one `section` of the station's axis. They turn together with the turning
// parts of this section or, if the function has this parameter, of `turning_section`. Hubs don't turn.
enum SDSTT_pattern { SDST_PLAIN, SDST_GARDENS, SDST_MIXED };  // closed hulls, gardens under glass, or both
// Which ends of a module are closed by a cap: the end towards the top of the station (with the lower y), the
// end towards the bottom, or both.
enum SDSTT_caps { SDST_TOP_CAP = 1, SDST_BOTTOM_CAP, SDST_BOTH_CAPS };
void sdst_add_ring8(int section, SDSTT_pattern pattern);
void sdst_add_ring16(int section, SDSTT_pattern pattern);
void sdst_add_biosphere(int section);
// Adds four modules around the hub.
void sdst_add_quarters(int section, SDSTT_pattern pattern, SDSTT_caps caps, int turning_section);
enum SDSTT_hulls { SDST_LONG_HULLS, SDST_SHORT_HULLS };
// Adds the four curved hulls of an alien station.
void sdst_add_small_quarters(int section, SDSTT_hulls hulls, int turning_section);
// Each of these functions adds two opposite spokes to a hub. `angle` is the direction of the first spoke.
// Crown spokes are those of alien stations.
void sdst_add_spokes(int section, int32_t angle, int turning_section);
void sdst_add_long_spokes(int section, int32_t angle, int turning_section);
void sdst_add_crown_spokes(int section, int32_t angle, int turning_section);
void sdst_add_short_crown_spokes(int section, int32_t angle, int turning_section);
