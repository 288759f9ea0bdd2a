// ship_templates.h: reads and writes ship templates, and builds ships from them.
//
// A template is stored in the file "ship_temps/sdsh_NAME.temp", as an exact copy of an SDSHT_ship_temp.
// Players can add files, so each file is checked when it is read. A name has at most 30 characters, no slash
// or backslash, and doesn't begin with a dot; other names are refused.
#pragma once
#include <string>
#include <vector>

#include "shipgen/ship_records.h"

// These functions write sdsh_ship_temp to a template file or read it. They return 0, or 1 after logging an
// error.
int sdsh_save_ship(const char* name);  // refuses a template that couldn't be loaded again
int sdsh_read_ship(const char* name);  // if the file is missing or bad, sdsh_ship_temp stays as it is
// Reads a template file into sdsh_ship_temp. If the file is missing, leaves sdsh_ship_temp as it is. If the
// file is bad, creates a new ship of the type sdshwn_ship_type there, and also returns 1.
int sdsh_load_ship(const char* name);
// Loads a ship file and, if that succeeds, writes it back. Only tests call this.
int sdsh_convert_ship_temp(const char* name);

// Builds all components of a ship from the parameters in its template, and fits weapons. The same parameters
// always give the same ship.
void sdsh_create_ship_from_temp(SDSHT_ship_temp& ship_template);
// Reads a template file, builds the ship and stores it in `ship`, which then owns the new models. If the file
// is missing or bad, logs an error, leaves `ship` alone and returns 1, otherwise 0. sdsh_ship_temp isn't
// changed.
int sdsh_create_ship_from_file(const char* name, SDSHT_ship& ship);
// For a ship that is only shown: calls sdsh_create_ship_from_file, but leaves the random generator as it is.
int sdsh_create_preview_ship(const char* name, SDSHT_ship& ship);
// Moves the ship that was just built in sdsh_ship_temp to `ship`, together with its models.
void sdsh_move_ship(SDSHT_ship& ship);
// Keeps a copy of sdsh_ship_temp and of the settings of the ship designer, while another ship is built in
// sdsh_ship_temp. The destructor restores both.
struct SDSHT_keep_design {
    SDSHT_keep_design();
    ~SDSHT_keep_design();
    const SDSHT_ship_temp design;
    const int32_t ship_type, texture_map;
    const std::string report;
};
// Updates a ship after a change of its template file. `built` is a ship newly built from that file, and must
// have the same components apart from weapons. Copies its positions, sizes and performance, but keeps the old
// ship's weapons and damage. Weapon mounts can become larger, but not smaller.
void sdsh_update_to_template(SDSHT_ship& ship, const SDSHT_ship& built);
// Deletes the ship's own models. Models of weapons and flames stay, because all ships share them.
void sdsh_free_ship_poly_defs(SDSHT_ship& ship);

struct SDSHT_ship_file {
    char name[31];  // without "sdsh_" and ".temp"
    // The list of ship designs to which the ship belongs: HWSH_LARGE_FREIGHTER and so on, -1 none.
    int32_t format;

    int32_t style;  // 0 human, 1 and 2 alien, -1 if the file can't be read
};
// `path` is the path of a template file, with its folder.
SDSHT_ship_file sdsh_det_ship_file_char(const char* path);
// False for ships that the player has added.
bool sdsh_comes_with_game(const char* name);
// Returns all ship files that can be read, sorted by name. Leaves out "Temp", a name for scratch files, and
// the trains of cities, which are built like ships.
std::vector<SDSHT_ship_file> sdsh_list_ship_files();
// Returns the format of ships with this type of hull, such as HWSH_LARGE_FREIGHTER, or -1 for the trains of
// cities.
int32_t sdsh_det_ship_format(int type, bool alien);
void sdsh_load_ships();  // called at start-up: loads no ship yet, but logs the names of all ship files
