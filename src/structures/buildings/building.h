// building.h: the 46 building types of the current star system.
//
// buildings/ makes them, anew from the star's seed at each jump; structures/cities/ stands them on a planet.
// Begin here. building_types.cpp tells which parts each type has, building_parts.h lists the parts' models.
//
// A type is small: one storey, one roof garden, one piece of track. Its z axis points down, so what stands on
// its origin rises towards -z.
#pragma once
#include <cstdint>

#include "device/picture/bmp_list.h"
#include "mesh/sys_design.h"

constexpr float sdbd_unit_width = 140;   // half the width of a storey
constexpr float sdbd_unit_height = 140;  // of a storey
constexpr float sdbd_ground_offset = 10;

enum SDBDT_type : uint8_t {
    SDBD_PODIUM,  // the ground of a city: below houses and crossings, and below roads
    SDBD_ROAD,
    SDBD_MOUND,                // eight of them
    SDBD_CORNER_TERRACE = 10,  // floors of a block
    SDBD_EDGE_TERRACE,
    SDBD_BLOCK_STOREY,  // three alike
    SDBD_SQUARE_STOREY = 15,
    SDBD_ROUND_STOREY,
    SDBD_RING_STOREY,
    SDBD_BUTTRESSED_STOREY,  // five, with ever smaller buttresses
    SDBD_SQUARE_TOP = 23,
    SDBD_ROUND_TOP,
    SDBD_RING_TOP,
    SDBD_BUTTRESSED_TOP,
    SDBD_TRACK,  // the elevated railway
    SDBD_TRACK_PYLON,
    SDBD_TRACK_STOP,
    SDBD_STOP_STOREY,
    SDBD_STOP_ROOF,
    SDBD_ROOF_GARDEN,       // six
    SDBD_GROUND_DISK = 38,  // from here to the ring: the aliens' settlements
    SDBD_STEM_DISK,
    SDBD_TOP_DISK,
    SDBD_SPIRE,
    SDBD_SPIRE_ARM,
    SDBD_SPIRE_FOOT,
    SDBD_SPIRE_RING,  // an eighth of it
    SDBD_LANDING_BASE,
    SDBD_TYPES
};

enum : int32_t {                   // component types of the parts; they tell from how far away a part is seen
    SDBD_FIRST_SHARED_COMP = 128,  // a part of a lower type owns its model
    SDBD_CANOPY_COMP = 128,
    SDBD_PYLON_COMP = 129,
    SDBD_FOUNDATION_COMP = 131,
    SDBD_SPACER_COMP = 133,
    SDBD_TERRACE_COMP = 134,
    SDBD_EARTH_COMP = 135,
    SDBD_STOREY_COMP = 136,
    SDBD_STOP_COMP = 137,
    SDBD_TOP_COMP = 138,
    SDBD_RING_COMP = 139,
    SDBD_TREE_COMP = 140,
    SDBD_DISK_COMP = 142,
    SDBD_SPIRE_COMP = 143,
    SDBD_ARM_COMP = 144,
    SDBD_FOOT_COMP = 145,
    SDBD_PAD_COMP = 146,
};

constexpr int SDBD_MAX_PARTS = 80, SDBD_MAX_ROTATING = 10;
// A part has a model for each distance, the finest first. Only trees have four different ones; storeys and
// their like have a coarse twin, and what is too thin to be seen from afar has none there.
constexpr int SDBD_LEVELS = 4;

struct SDBDT_building {
    int32_t part_count;
    SDT_component part[SDBD_MAX_PARTS];  // `pass` is an RNT_mode; z_angle turns it about the vertical
    uint16_t levels[SDBD_MAX_PARTS][SDBD_LEVELS];  // rows of the Poly Table; the first is the part's mesh
    SDT_component whole;                           // radius and collision shape around all parts
    uint16_t texture;                              // for models that have none
    int32_t rotating_count;
    int32_t rotating_part[SDBD_MAX_ROTATING];
};
extern SDBDT_building* sdbd_build_db;  // SDBD_TYPES of them

constexpr uint16_t sdbd_build_texture = BM_BUILDING_SLOT;  // each star system loads another file into it

void sdbd_load_build_parts();                       // start-up: the pool, profiles and models
void sdbd_create_sys_build(int32_t seed);           // the star's Hipparcos number; seeds the random generator
void sdbd_set_earthwork_texture(uint16_t texture);  // mounds take the ground of the planet they are on

struct SDSHT_ship;
extern SDSHT_ship sdbd_train_model;
void sdbd_load_trains();  // start-up
