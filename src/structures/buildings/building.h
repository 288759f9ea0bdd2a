// building.h: the building types of the current star system.
//
// The folder buildings/ creates them at each jump, from the star's number; structures/cities/ places them on
// a planet. Begin here. building_types.cpp lists the parts of each type, building_parts.h the models of these
// parts.
//
// A building type is small: one storey, one roof garden, one piece of railway track. A settlement stacks
// them. The z axis of a building points down: its origin is at its foot, and its top has a negative z.
#pragma once
#include <cstdint>

#include "device/picture/bmp_list.h"
#include "mesh/sys_design.h"

constexpr float sdbd_unit_width = 140;   // half the width of a storey, in world units
constexpr float sdbd_unit_height = 140;  // height of a storey, in world units
// How far mounds and lawns are sunk into the ground, and how far foundations rise above their origin
constexpr float sdbd_ground_offset = 10;

// Several types that differ only in shape share one name here: SDBD_MOUND + 3 is the fourth kind of mound.
enum SDBDT_type : uint8_t {
    SDBD_PODIUM,               // the paved ground under blocks and crossings
    SDBD_ROAD,                 // the paved ground under a road
    SDBD_MOUND,                // 8 types of grass-covered hills, which no settlement has
    SDBD_CORNER_TERRACE = 10,  // a storey at a corner between two roads, set back from both
    SDBD_EDGE_TERRACE,         // a storey beside one road, set back from it
    SDBD_BLOCK_STOREY,         // 3 types: a storey that fills its whole plot. Only the first is used
    SDBD_SQUARE_STOREY = 15,
    SDBD_ROUND_STOREY,
    SDBD_RING_STOREY,        // a storey of a round tower, with a ring that turns around it
    SDBD_BUTTRESSED_STOREY,  // 5 types: the buttresses become smaller from type to type
    SDBD_SQUARE_TOP = 23,
    SDBD_ROUND_TOP,
    SDBD_RING_TOP,
    SDBD_BUTTRESSED_TOP,
    SDBD_TRACK,        // a piece of the elevated railway: two glass tubes on a pylon
    SDBD_TRACK_PYLON,  // a pylon alone, which carries the track on the level above
    SDBD_TRACK_STOP,   // a railway stop with the track running into it
    SDBD_STOP_STOREY,  // a storey of a railway stop into which no track runs
    SDBD_STOP_ROOF,
    SDBD_ROOF_GARDEN,       // 6 types of garden, each a lawn with three trees
    SDBD_GROUND_DISK = 38,  // the types from here to SDBD_SPIRE_RING belong to alien settlements
    SDBD_STEM_DISK,
    SDBD_TOP_DISK,
    SDBD_SPIRE,
    SDBD_SPIRE_ARM,
    SDBD_SPIRE_FOOT,
    SDBD_SPIRE_RING,    // an eighth of the glass ring around a spire
    SDBD_LANDING_BASE,  // the landing pads of a human city
    SDBD_TYPES
};

// Kinds of components. The kind decides up to which detail level a component is drawn: small components are
// left out from far away.
enum : int32_t {
    // Components of this and all later kinds show shared models: that of a SDBDT_part, or of a part of
    // space stations. The model of an earlier kind belongs to a single building type, and is deleted with
    // this type.
    SDBD_FIRST_SHARED_COMP = 128,
    SDBD_CANOPY_COMP = 128,
    SDBD_PYLON_COMP = 129,
    SDBD_FOUNDATION_COMP = 131,
    SDBD_SPACER_COMP = 133,  // a slab between two storeys
    SDBD_TERRACE_COMP = 134,
    SDBD_EARTH_COMP = 135,
    SDBD_STOREY_COMP = 136,
    SDBD_STOP_COMP = 137,
    SDBD_TOP_COMP = 138,
    SDBD_RING_COMP = 139,  // a ring that turns around the building's axis
    SDBD_TREE_COMP = 140,
    SDBD_DISK_COMP = 142,
    SDBD_SPIRE_COMP = 143,
    SDBD_ARM_COMP = 144,
    SDBD_FOOT_COMP = 145,
    SDBD_PAD_COMP = 146,
};

constexpr int SDBD_MAX_PARTS = 80, SDBD_MAX_ROTATING = 10;
// A component has a model for each detail level; level 0 is the finest. Only trees have four different
// models. Storeys have two: the fine one, and a coarse one for all other levels. The frames of railway tubes
// have none for the coarse levels, as they can't be seen from far away.
constexpr int SDBD_LEVELS = 4;

struct SDBDT_building {
    int32_t part_count;
    // The building's components. `pass` says how each is drawn (an RNT_mode); z_angle turns it about the
    // vertical.
    SDT_component part[SDBD_MAX_PARTS];
    // The models of each component, as rows of the Poly Table
    uint16_t levels[SDBD_MAX_PARTS][SDBD_LEVELS];
    SDT_component whole;  // stands for all parts; only its radius and collision shape are used
    uint16_t texture;     // for models without a texture of their own
    int32_t rotating_count;
    int32_t rotating_part[SDBD_MAX_ROTATING];  // indices of the components that turn all the time
};
extern SDBDT_building* sdbd_build_db;  // one record for each SDBDT_type

// Texture slot of all buildings. Each star system loads another picture into this slot.
constexpr uint16_t sdbd_build_texture = BM_BUILDING_SLOT;

void sdbd_load_build_parts();  // called at start-up: allocates sdbd_build_db and reads the model files
// Replaces all building types by those of a star system. `seed` is the star's Hipparcos number. Restarts the
// random generator.
void sdbd_create_sys_build(int32_t seed);
// Gives the mounds the texture of the ground on this planet.
void sdbd_set_earthwork_texture(uint16_t texture);

struct SDSHT_ship;
extern SDSHT_ship sdbd_train_model;  // the model of all trains. Its components are the cars
void sdbd_load_trains();             // called at start-up: builds the model of the trains
