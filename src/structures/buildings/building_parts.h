// building_parts.h: the models that the building types share, and the sizes that other files need to place
// buildings.
#pragma once
#include "structures/buildings/building.h"

// The parts: models from which the building types are put together. RW stands for the railway, TW for towers,
// LPAD for the landing pads of human cities; ELEVATOR parts make the spires of aliens.
enum SDBDT_part : uint8_t {
    SDBD_PILLAR1,  // a pillar; no building type uses it
    SDBD_PYLON1,
    SDBD_RW_G_CANOPY1,  // the glass of the tubes in which trains run
    SDBD_RW_F_CANOPY1,  // the frame of these tubes
    SDBD_RW_PILLAR1,    // a pillar of a railway stop; no building type uses it
    SDBD_RW_BASE1,      // a railway stop with the track running into it
    SDBD_RW_BASE2,      // a storey of a railway stop into which no track runs
    SDBD_RW_BASE3,      // the roof of a railway stop
    SDBD_SCREEN1,       // an advertisement; no building type uses it
    SDBD_FOUNDATION1,
    SDBD_FOUNDATION2,
    SDBD_SPACER1,  // spacers are flat slabs: floors, ceilings, and the pods on the rim of alien disks
    SDBD_SPACER2,
    SDBD_SPACER3,
    SDBD_SPACER4,
    SDBD_SPACER5,
    SDBD_SPACER6,
    SDBD_SPACER7,
    SDBD_SPACER8,
    SDBD_SPACER9,
    SDBD_TERRACE1,         // a terrace at a corner of a block
    SDBD_TERRACE2,         // a terrace at an edge of a block
    SDBD_TERRACE_PILLAR1,  // a pillar of a terrace; no building type uses it
    SDBD_TW_BASE1,         // a storey that fills its whole plot
    SDBD_TW_MID1,          // a storey of a square tower
    SDBD_TW_TOP1,          // the top of a square tower
    SDBD_TW_MID3,          // a storey of a round tower
    SDBD_TW_TOP3,          // the top of a round tower
    SDBD_TW_MID5,          // a storey of a round tower with a ring
    SDBD_TW_TOP5,          // the top of a round tower with a ring
    SDBD_TW_MID6A,         // a storey of a tower with buttresses; 6B to 6E have smaller buttresses
    SDBD_TW_MID6B,
    SDBD_TW_MID6C,
    SDBD_TW_MID6D,
    SDBD_TW_MID6E,
    SDBD_TW_TOP6,    // the top of a tower with buttresses
    SDBD_TW_RING1,   // the ring that turns around SDBD_TW_MID5
    SDBD_TIER1,      // an oval platform; no building type uses it
    SDBD_DISK1,      // a disk (a round house of aliens) that stands on the ground
    SDBD_DISK2,      // the frame of the glass roof over the garden in a disk
    SDBD_DISK3,      // the glass of this roof
    SDBD_DISK4,      // a disk with a stem below it
    SDBD_DISK5,      // a disk with only four sides; no building type uses it
    SDBD_ELEVATOR1,  // the shaft of a spire
    SDBD_ELEVATOR2,  // the frame of the lens, a bulge of glass in the middle of the shaft
    SDBD_ELEVATOR3,  // the glass in this frame
    SDBD_ELEVATOR4,  // the arm that carries a disk
    SDBD_ELEVATOR5,  // one of the spire's feet
    SDBD_LPAD1,      // the column of a landing base, with its three pads and their terminals
    SDBD_LPAD1_TOP,  // the painted surfaces of the three pads
    SDBD_LPAD1_GLASS,
    SDBD_LPAD1_MESH,   // the frame of the glass roofs
    SDBD_EARTHWORK1A,  // mounds: the number is the shape, the letter the model from which it is made
    SDBD_EARTHWORK2A,
    SDBD_EARTHWORK3A,
    SDBD_EARTHWORK4A,
    SDBD_EARTHWORK1B,
    SDBD_EARTHWORK2B,
    SDBD_EARTHWORK3B,
    SDBD_EARTHWORK4B,
    SDBD_GARDEN1,
    SDBD_GARDEN2,
    SDBD_DISK_GARDEN1,  // a lawn for the gardens of alien houses (disks)
    SDBD_DISK_GARDEN2,
    SDBD_TREE1,
    SDBD_TREE2,
    SDBD_TREE3,
    SDBD_PARTS
};

// The models of each part, one for each detail level, as rows of the Poly Table. Level 0 is the finest. A
// level without a model of its own holds INT_NO_MODEL.
extern uint16_t sdbd_part_models[SDBD_PARTS][SDBD_LEVELS];

// Number of the profile for the round ground slab of a human city
constexpr int32_t SDBD_CITY_BASE_PROFILE = 250;

// ---- the aliens' spires and disks
// In names, a spire is called an elevator. It consists of pieces with this height and radius.
constexpr float sdbd_elevator_height = 8 * sdbd_unit_height, sdbd_elevator_radius = sdbd_unit_width;
constexpr float sdbd_disk_radius = 4 * sdbd_unit_width, sdbd_disk_inner_radius = sdbd_disk_radius - 10;
constexpr float sdbd_disk_height = 2 * sdbd_unit_height;
constexpr float sdbd_disk4_length = 3.5f * sdbd_disk_height;  // height of a disk with the stem below it

// ---- the landing base of human cities: a leaning column with three round landing pads
constexpr float sdbd_lpad_radius = 3 * sdbd_unit_width;     // radius of one pad
constexpr float sdbd_lpad_reach = 2.5f * sdbd_lpad_radius;  // from the origin to the foot of the column
constexpr float sdbd_lpad_height = 20 * sdbd_unit_height;
constexpr int SDBD_LPAD_POINTS = 3;
extern MTT_vector sdbd_lpad_points[SDBD_LPAD_POINTS];  // the centre of each pad's surface
extern float sdbd_lpad_extent;                         // how far the landing base reaches from its origin
