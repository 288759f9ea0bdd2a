// hw_ship_designs.h: the ship designs and skins of the current star system. They are chosen with the star's
// number as the seed, so each visit finds the same ones.
#pragma once
#include <string>
#include <vector>

#include "ships/hw_ship.h"

// Prepares this module at start-up: lists the ship templates and gives the player's ship its skin.
void hwsh_init();

// Loads the skins and designs of a system into hwsh_ship_database, at each jump. The player's ship gets the
// design sl_user_design_name, and a wreck that comes along sl_jump_ship_name.
void hwsh_create_sys_ships(int star);

// ---- steps of hwsh_create_sys_ships, which loading a game also needs
void hwsh_free_ship_database();  // deletes all designs and their models
// Builds the design of this name into `place`, which must be free. If there is no good file of this name,
// builds a simple ship of the format instead, gives it the name and returns false.
bool hwsh_load_design(const char* name, uint32_t format, SDSHT_ship& place);
// Returns the index of the format's list in hwsh_ship_database->lists and counts.
int hwsh_det_design_list(uint32_t format);

// Values of a ship's field `design` if its design is in none of the lists.
constexpr uint32_t HWSH_NO_DESIGN = uint32_t(-1);  // the player has sold this ship, and its design with it
constexpr uint32_t HWSH_SECOND_DESIGN = uint32_t(-2);  // the design is hwsh_ship_database->second
// Fills the record of a new ship, whose slot and format must be set and all else cleared: copies the design,
// fits weapons and shield, and sets all fields to what a ship has at the start.
void hwsh_build_ship(HWSHT_ship& ship, RNT_poly_object& object, const SDSHT_ship& design,
                     uint8_t weapon_grade);

// Makes this the design of the player's ship, after the player has bought a ship. The models of the old
// design stay until the next jump, because the sold ship still uses them.
void hwsh_replace_user_design(const SDSHT_ship& design);

// Returns the formats (one bit each) of all lists that have a design with the same type of hull as this ship.
uint32_t hwsh_det_design_formats(const HWSHT_ship& ship);

// ---- skins
std::vector<std::string> hwsh_list_ship_textures();  // returns the paths of all ship skins
// Loads random skins for the current system into the texture slots for ships. The skin of the player's ship
// stays.
void hwsh_load_ship_textures();
