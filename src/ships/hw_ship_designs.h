// hw_ship_designs.h: the designs and skins that the ships of a star system have. The star's number chooses
// them, so each visit finds the same ones.
#pragma once
#include <string>
#include <vector>

#include "ships/hw_ship.h"

// Start-up: lists the ship templates, and gives the player's ship its skin.
void hwsh_init();

// At each jump: loads the system's skins, then fills hwsh_ship_database. The designs named by
// sl_user_design_name and sl_jump_ship_name take its first two places.
void hwsh_create_sys_ships(int star);

// ---- its steps, also for saved games
void hwsh_free_ship_database();
// Builds a design into a place of the database that is free. Without a good template of that name it gets a
// new ship of the format, which bears the name: then false.
bool hwsh_load_design(const char* name, uint32_t format, SDSHT_ship& place);
int hwsh_det_design_list(uint32_t format);  // its place in hwsh_ship_database->lists and counts

// A ship's `design` where it is in no list: the one that the player has sold; the database's `second`.
constexpr uint32_t HWSH_NO_DESIGN = uint32_t(-1), HWSH_SECOND_DESIGN = uint32_t(-2);
// What hwsh_generate_ship makes of a cleared record, once that has its slot and its format.
void hwsh_build_ship(HWSHT_ship& ship, RNT_poly_object& object, const SDSHT_ship& design,
                     uint8_t weapon_grade);

// The player has bought a ship of this system. No model is freed before the next jump.
void hwsh_replace_user_design(const SDSHT_ship& design);

// Formats of all lists that hold a design with the type of this ship's hull.
uint32_t hwsh_det_design_formats(const HWSHT_ship& ship);

// ---- skins
std::vector<std::string> hwsh_list_ship_textures();  // paths of all
// Draws the system's skins with mt_random: slots 31 to 44, where the player's stays in use.
void hwsh_load_ship_textures();
