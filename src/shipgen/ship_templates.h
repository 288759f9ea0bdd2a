// ship_templates.h: ship designs as files, "ship_temps/sdsh_NAME.temp", and the ships that are built from
// them.
//
// A file holds an SDSHT_ship_temp, without its meshes. What a file says is checked when it is read. A name
// has at most 30 characters, no slash or backslash, and no dot in front; others are refused.
#pragma once
#include <string>
#include <vector>

#include "shipgen/ship_records.h"

// These work on sdsh_ship_temp. 0, or 1 and an entry.
int sdsh_save_ship(const char* name);  // refuses a design that couldn't be loaded
int sdsh_read_ship(const char* name);  // whatever is wrong with the file, the design in work stays
// Without such a file the design in work stays; a bad file leaves a new ship of sdshwn_ship_type there.
int sdsh_load_ship(const char* name);
// Loads a ship file and, if that succeeds, writes it back. Only tests call this.
int sdsh_convert_ship_temp(const char* name);

// Builds all components of a design from its part records; the same records make the same ship.
void sdsh_create_ship_from_temp(SDSHT_ship_temp& temp);
// Loads, builds and copies, with the meshes, which now belong to that ship. 0; when there is no good file 1,
// an entry, and the ship as it was. The design in work stays.
int sdsh_create_ship_from_file(const char* name, SDSHT_ship& ship);
// The same for those who only look: the random generator stays as it is too.
int sdsh_create_ship_aside(const char* name, SDSHT_ship& ship);
// Hands the design in work over to a ship, as that does: for new ones.
void sdsh_move_ship(SDSHT_ship& ship);
// While one of these lives, sdsh_ship_temp is free for ships of the world: the ship designer's design and
// settings wait here.
struct SDSHT_keep_design {
    SDSHT_keep_design();
    ~SDSHT_keep_design();
    const SDSHT_ship_temp design;
    const int32_t ship_type, texture_map;
    const std::string report;
};
// For a ship whose file may have changed, though not its list of hull components: it takes the places and
// sizes of the one just built, and keeps its weapons and damage. Returns whether any differed.
bool sdsh_take_places(SDSHT_ship& ship, const SDSHT_ship& built);
// Gives back the meshes that only this ship has. Weapons and flames are shared by all.
void sdsh_free_ship_poly_defs(SDSHT_ship& ship);

struct SDSHT_ship_file {
    char name[31];   // that loads it
    int32_t format;  // list of the ship database that it is for, HWSH_LARGE_FREIGHTER and so on; -1 none
    int32_t style;   // 0 human, 1 and 2 alien; -1 unreadable
};
SDSHT_ship_file sdsh_det_ship_file_char(const char* path);
bool sdsh_is_of_the_game(const char* name);  // not one that the player has added
// The good ones, sorted; without the ship designer's scratch file and the trains of cities.
std::vector<SDSHT_ship_file> sdsh_list_ship_files();
int32_t sdsh_det_ship_format(int type, bool alien);  // of a hull type; -1 for trains
void sdsh_load_ships();  // start-up: writes the names of all files to the diagnostics log
