// building_parts.h: the models that the building types share, and the sizes that cities are planned by.
#pragma once
#include "structures/buildings/building.h"

enum SDBDT_part : uint8_t {  // "RW": the railway, "TW": towers
    SDBD_PILLAR1,
    SDBD_PYLON1,
    SDBD_RW_G_CANOPY1,  // glass
    SDBD_RW_F_CANOPY1,  // and its frame
    SDBD_RW_PILLAR1,
    SDBD_RW_BASE1,
    SDBD_RW_BASE2,
    SDBD_RW_BASE3,
    SDBD_SCREEN1,
    SDBD_FOUNDATION1,
    SDBD_FOUNDATION2,
    SDBD_SPACER1,
    SDBD_SPACER2,
    SDBD_SPACER3,
    SDBD_SPACER4,
    SDBD_SPACER5,
    SDBD_SPACER6,
    SDBD_SPACER7,
    SDBD_SPACER8,
    SDBD_SPACER9,
    SDBD_TERRACE1,
    SDBD_TERRACE2,
    SDBD_TERRACE_PILLAR1,
    SDBD_TW_BASE1,
    SDBD_TW_MID1,
    SDBD_TW_TOP1,
    SDBD_TW_MID3,
    SDBD_TW_TOP3,
    SDBD_TW_MID5,
    SDBD_TW_TOP5,
    SDBD_TW_MID6A,
    SDBD_TW_MID6B,
    SDBD_TW_MID6C,
    SDBD_TW_MID6D,
    SDBD_TW_MID6E,
    SDBD_TW_TOP6,
    SDBD_TW_RING1,
    SDBD_TIER1,
    SDBD_DISK1,
    SDBD_DISK2,
    SDBD_DISK3,
    SDBD_DISK4,
    SDBD_DISK5,
    SDBD_ELEVATOR1,
    SDBD_ELEVATOR2,
    SDBD_ELEVATOR3,
    SDBD_ELEVATOR4,
    SDBD_ELEVATOR5,
    SDBD_LPAD1,
    SDBD_LPAD1_TOP,  // of the pads
    SDBD_LPAD1_GLASS,
    SDBD_LPAD1_MESH,
    SDBD_EARTHWORK1A,
    SDBD_EARTHWORK2A,
    SDBD_EARTHWORK3A,
    SDBD_EARTHWORK4A,
    SDBD_EARTHWORK1B,
    SDBD_EARTHWORK2B,
    SDBD_EARTHWORK3B,
    SDBD_EARTHWORK4B,
    SDBD_GARDEN1,
    SDBD_GARDEN2,
    SDBD_DISK_GARDEN1,
    SDBD_DISK_GARDEN2,
    SDBD_TREE1,
    SDBD_TREE2,
    SDBD_TREE3,
    SDBD_PARTS
};

// Rows of the Poly Table, by level of detail; INT_NO_MODEL where a part has no model of its own for a level.
extern uint16_t sdbd_part_pd_ids[SDBD_PARTS][SDBD_LEVELS];

constexpr int32_t SDBD_CITY_BASE_PROFILE = 250;

// ---- the aliens' spires and disks
constexpr float sdbd_elevator_height = 8 * sdbd_unit_height;  // of one piece of a spire
constexpr float sdbd_elevator_radius = sdbd_unit_width;
constexpr float sdbd_disk_radius = 4 * sdbd_unit_width, sdbd_disk_inner_radius = sdbd_disk_radius - 10;
constexpr float sdbd_disk_height = 2 * sdbd_unit_height;
constexpr float sdbd_disk4_length = 3.5f * sdbd_disk_height;  // with its stem

// ---- the landing base of human cities: a leaning column with three pads
constexpr float sdbd_lpad_radius = 3 * sdbd_unit_width;     // of a pad
constexpr float sdbd_lpad_reach = 2.5f * sdbd_lpad_radius;  // from the origin to the column's foot
constexpr float sdbd_lpad_height = 20 * sdbd_unit_height;
constexpr int SDBD_LPAD_POINTS = 3;
extern MTT_vector sdbd_lpad_points[SDBD_LPAD_POINTS];  // the middle of each pad
extern float sdbd_lpad_extent;                         // radius of the whole
