// station_design.h: the types of space station, which are put together from a common set of parts.
//
// The folder structures/ builds the models of stations, buildings and cities. Begin in
// station/station_design.h, buildings/building.h or cities/city.h.
//
// The folder structures/station/ builds the models of stations. Begin with this file. station_parts.cpp
// builds the parts once at start-up, station_placement.cpp arranges them in patterns such as a ring or a
// dome, and station_design.cpp says which patterns each type of station has.
//
// The axis of a station is its y axis, which points down: the top is at negative y, and the sections follow
// each other towards +y.
#pragma once
#include <cstdint>

#include "mesh/sys_design.h"

struct HWSTT_station;

enum SDSTT_type : int32_t {  // types of station: SDST_CROWN and SDST_SHORT_CROWN are alien, the others human
    SDST_THREE_RINGS,        // three rings of eight segments each
    SDST_TWO_RINGS,
    SDST_ONE_RING,
    SDST_BIOSPHERE,     // two rings, and between the rings two domes with trees
    SDST_THREE_WHEELS,  // a wheel has four large modules around its hub
    SDST_TWO_WHEELS,
    SDST_ONE_WHEEL,
    SDST_TWO_MODULES,    // two sections: a wheel with four large modules, and a ring of eight segments
    SDST_THREE_MODULES,  // three sections: two wheels with a ring between them
    SDST_EARTHWORK,      // a park under a large dome; below the dome a large ring, a small ring and a wheel
    SDST_CROWN,          // four curved hulls around a glazed hub
    SDST_SHORT_CROWN,    // four shorter curved hulls around a glazed hub
    SDST_TYPES,
};

// Types of components. A small component is drawn only up to a certain distance, which depends on its type.
enum : int32_t {
    SDST_TOP = 1,
    SDST_HUB,
    SDST_STRUCTURE,  // rings, modules, screens
    SDST_SPOKE,
    SDST_BOTTOM,
    SDST_BASE,  // what a dome stands on
    SDST_DOME,
    SDST_BIOSPHERE_TREE,  // a tree in a dome of SDST_BIOSPHERE
    SDST_GARDEN_TREE,     // a tree in a glazed segment of a ring, or in a glazed module
    SDST_LAWN_TREE,       // a tree in the large dome of SDST_EARTHWORK
    SDST_FITTING,         // discs, caps, lawns and other small things
    SDST_STRIP,           // a band of metal on a hull
    SDST_CANOPY,          // a glass roof over the docking bays
    SDST_FRAME,           // the metal frame that holds glass
};

enum : uint8_t {  // the passes in which the components are drawn
    SDST_PASS_GLASS = 2,
    SDST_PASS_HULL,
    SDST_PASS_SCREEN,
    SDST_PASS_TRIM,
    SDST_PASS_FRAME,
    SDST_PASS_PANE,  // the glass of canopies and hubs
};

// Returns the position of a component relative to the station. The component's angles swing it around the
// station's axis: comp.position is where it would be without them.
MTT_vector sdst_det_comp_position(const SDT_component& comp);

// ---- start-up
void sdst_load_station_parts();    // reads the model files
void sdst_create_station_parts();  // builds the parts of stations from these models

// ---- what each star system has of its own
// Replaces the three kinds of trees that grow in stations. Restarts the random generator.
void sdst_create_station_trees(int32_t seed);
// Returns the model with which a station's tree is drawn, as a row of the Poly Table. `finest` is the tree's
// finest model, `pixels` the size of one world unit on the screen.
uint16_t sdst_det_tree_model(uint16_t finest, float pixels);
// The trees of a station grow under glass. Returns the factor, at most 1, by which a tree must be shrunk to
// fit.
float sdst_det_tree_scale(const SDT_component& tree);
// Loads random skins into the six texture slots from BM_STATION_SKIN_SLOT on. Draws six random numbers.
void sdst_assign_station_textures();

constexpr int SDST_MAX_TEXTURES = 200;
extern char sdst_texture_names[SDST_MAX_TEXTURES][100];  // paths of all station skins, sorted
extern int sdst_texture_count;
void sdst_list_station_textures();  // fills the list of skins again, from their folder
// Loads a skin into a texture slot, and makes its lamps and windows shine. Returns 0, or 1 after logging an
// error.
int sdst_load_station_texture(const char* path, int slot);

// ---- a station
// Creates the components of a station. The record must have its type, position and angles. All its docking
// bays are free afterwards. Draws two random numbers for each tree.
void sdst_create_station(HWSTT_station& station);
// Creates a station that is only shown in the window of the station designer.
void sdst_create_design_station(HWSTT_station& station, int32_t type);
// Places the entrance and the docking bays again, after the station has moved or turned.
void sdst_set_station_dock_pos(HWSTT_station& station);
