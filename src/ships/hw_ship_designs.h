// hw_ship_designs.h: the ship designs and skins of the current star system. They are chosen at random, with
// the star's number as the seed, so each visit finds the same designs.
#pragma once
#include <string>
#include <vector>

#include "ships/hw_ship.h"

// Prepares this module at start-up: lists the ship templates and gives the player's ship its skin.
void hwsh_init();

// Loads the skins and ship designs of a star system, at each jump. Also loads the design of the player's ship
// (from the file sl_user_design_name) and of the wreck that the player is towing (from sl_jump_ship_name).
void hwsh_create_sys_ships(int star);

// ---- steps of hwsh_create_sys_ships, which loading a game also needs
void hwsh_free_ship_database();  // deletes all designs and their models
// Builds the ship design of this name in the record `place`, which must be free. If the design's file is
// missing or damaged, builds a simple ship of this format instead, gives it the name and returns false.
bool hwsh_load_design(const char* name, uint32_t format, SDSHT_ship& place);
// Returns the index of the list in hwsh_ship_database->lists that has the designs of this format. The format
// of a list is 1u << index. For an unknown format, returns the last index.
int hwsh_det_design_list(uint32_t format);

// A ship's field `design` is normally the index of its design in one of the lists of hwsh_ship_database. It
// has one of these two values if the design is in none of the lists.
constexpr uint32_t HWSH_NO_DESIGN = uint32_t(-1);      // for ships that the player has sold
constexpr uint32_t HWSH_SECOND_DESIGN = uint32_t(-2);  // for a wreck that the player towed into the system
// Builds a new ship from a design: copies the design, fits weapons, missiles and shield, and sets all other
// fields to their start values. `ship` must be a cleared record in which only `index`, `format` and `design`
// are set. `weapon_grade` says how well the ship is armed, from 0 (not at all) to 5.
void hwsh_build_ship(HWSHT_ship& ship, RNT_poly_object& object, const SDSHT_ship& design,
                     uint8_t weapon_grade);

// Call this when the design of a ship (`ship.ship`) has changed. Computes what the ship's record holds
// because of the design: top speed, acceleration, radius, landing height and what the ship can do.
void hwsh_update_to_design(HWSHT_ship& ship);
// Does the same for a ship that has got another hull. Removes the weapons with which the design is shown, and
// all missiles.
void hwsh_update_to_new_hull(HWSHT_ship& ship);

// Replaces the design of the player's ship, after the player has bought another ship. The models of the old
// design stay until the next jump, because the ship that the player has sold still uses them.
void hwsh_replace_user_design(const SDSHT_ship& design);

// Returns which kinds of ships in this system have the same type of hull as this ship: HWSH_HUMAN_FIGHTER and
// so on, one bit for each.
uint32_t hwsh_det_design_formats(const HWSHT_ship& ship);

// ---- skins
std::vector<std::string> hwsh_list_ship_textures();  // returns the paths of all ship skins
// Loads random skins for the ships of the current system into their texture slots. The player's ship keeps
// its skin.
void hwsh_load_ship_textures();
