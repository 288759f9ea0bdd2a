// station_design.h: the twelve kinds of space station, put together from one set of parts.
//
// structures/ builds the models of stations, buildings and cities. Begin in station/station_design.h,
// buildings/building.h or cities/city.h.
//
// structures/station/ builds what a station looks like. Begin here; station_parts.cpp makes the parts once,
// station_placement.cpp sets them in patterns, and station_design.cpp tells which patterns each kind has.
//
// A station's axis is y, and its sections are stacked from its top towards +y.
#pragma once
#include <cstdint>

#include "mesh/sys_design.h"

struct HWSTT_station;

enum SDSTT_type : int32_t {  // types of station: ten human ones, then two alien ones
    SDST_THREE_RINGS,
    SDST_TWO_RINGS,
    SDST_ONE_RING,
    SDST_BIOSPHERE,  // two rings, and two domes with trees between them
    SDST_THREE_WHEELS,
    SDST_TWO_WHEELS,
    SDST_ONE_WHEEL,
    SDST_TWO_MODULES,
    SDST_THREE_MODULES,
    SDST_EARTHWORK,
    SDST_CROWN,
    SDST_SHORT_CROWN,
    SDST_TYPES,  // the number of types
};

enum : int32_t {  // types of components; they choose from how far one is seen
    SDST_TOP = 1,
    SDST_HUB,
    SDST_STRUCTURE,  // rings, modules, screens
    SDST_SPOKE,
    SDST_BOTTOM,
    SDST_BASE,  // of a dome
    SDST_DOME,
    SDST_BIOSPHERE_TREE,
    SDST_GARDEN_TREE,
    SDST_LAWN_TREE,
    SDST_FITTING,
    SDST_STRIP,
    SDST_CANOPY,
    SDST_FRAME,
};

enum : uint8_t {  // their passes: how they are drawn
    SDST_PASS_GLASS = 2,
    SDST_PASS_HULL,
    SDST_PASS_SCREEN,
    SDST_PASS_TRIM,
    SDST_PASS_FRAME,
    SDST_PASS_PANE,  // glass of canopies and hubs
};

// Where a component's model has its origin, in the station's frame: its angles swing it around the station's
// centre. Trees on the lawn, and what stands on the axis, only turn where they are.
MTT_vector sdst_det_comp_position(const SDT_component& comp);

// ---- start-up
void sdst_load_station_parts();    // the model files
void sdst_create_station_parts();  // the models made of them

// ---- what each star system has of its own
void sdst_create_station_trees(int32_t seed);  // restarts the random generator
// The model to draw for a station's tree, where a unit is so many pixels on the screen.
uint16_t sdst_det_tree_model(uint16_t finest, float pixels);
// How large a station's tree is drawn: no larger than the room between its lawn and the glass. At most 1.
float sdst_det_tree_scale(const SDT_component& tree);
// Loads skins, chosen at random from sdst_texture_names, into the slots from BM_STATION_SKIN_SLOT on.
void sdst_assign_station_textures();

constexpr int SDST_MAX_TEXTURES = 200;
extern char sdst_texture_names[SDST_MAX_TEXTURES][100];  // paths, sorted
extern int sdst_texture_count;
void sdst_list_station_textures();
int sdst_load_station_texture(const char* path, int slot);  // with its windows lit; 0, or 1 after logging

// ---- a station
// Builds the record's type, where it stands; all its bays are free. Trees take two random numbers each.
void sdst_create_station(HWSTT_station& station);
// The same for a record that isn't part of the world, in the designer's skin. Takes one random number more.
void sdst_create_design_station(HWSTT_station& station, int32_t type);
void sdst_set_station_dock_pos(HWSTT_station& station);  // entrance and bays, after it has moved
