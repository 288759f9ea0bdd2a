// hw_ship_loadout.h: what a ship carries (cargo, missiles, equipment), its shield and its service history.
//
// Set the purpose of a new ship first. Then give it its equipment, cargo, criminal record and history, in
// this order: the cargo gets the room that the equipment leaves, and the history contains the crimes.
#pragma once
#include "career/economy.h"
#include "ships/hw_ship.h"

// ---- cargo

// Returns the ship's own array for a group of goods, EC_COMMODITIES to EC_EQUIPMENT. The array has the number
// of units for each item of the group, in the order of the market.
int32_t* hwsh_find_goods(HWSHT_ship& ship, int group);
const int32_t* hwsh_find_goods(const HWSHT_ship& ship, int group);
int32_t hwsh_det_unit_mass(int group, int number);    // tons that one unit of an item weighs
int32_t hwsh_det_cargo_mass(const HWSHT_ship& ship);  // tons of cargo and equipment, without fitted weapons

enum : bool {
    HWSH_KEEP_STOCK = false,   // the market's stock doesn't change
    HWSH_CHANGE_STOCK = true,  // the market's stock changes by what the ship loads or unloads
};
// Loads a ship with cargo that suits its purpose. Traders load goods at the market `source` that they can
// sell at `destination`. For a trader between a station and a city, set `leg` first. If both markets are
// null, pirates and alien raiders get random loot, and other ships nothing.
void hwsh_load_cargo(HWSHT_ship& ship, ECT_market* source, const ECT_market* destination, bool change_stock);
// Unloads all cargo, but not the ship's equipment. With HWSH_KEEP_STOCK the goods are gone.
void hwsh_unload_cargo(HWSHT_ship& ship, ECT_market& market, bool change_stock);

// ---- weapons and missiles

// Removes the mount's weapon from the ship, but doesn't put it into the hold.
void hwsh_take_off_weapon(SDSHT_ship& ship, SDSHWPT_weapon_pos& mount);
// Moves all fitted weapons and all missiles of the ship into its hold.
void hwsh_stow_weapons(HWSHT_ship& ship);

constexpr int HWSH_EMPTY_RACKS = 0;  // a weapon grade
// Gives the ship a missile rack for each heavy mount, at most five, and loads missiles of the race, SL_HUMAN
// or SL_ALIEN. With SL_UNOWNED the ship gets human missiles, but no VENDETTA or FURY. Weapon grade
// HWSH_EMPTY_RACKS leaves the racks empty, 1 fills half of each rack, and 2 to 5 fill them.
void hwsh_load_missile_racks(HWSHT_ship& ship, int weapon_grade, int race);
// Counts the missiles in all racks of the ship, for each row of the missile table.
void hwsh_count_rack_missiles(const HWSHT_ship& ship, int32_t counts[HWMS_MISSILE_COUNT]);

// ---- equipment
void hwsh_fit_equipment(HWSHT_ship& ship);  // fits shield units and the equipment that suits its purpose
// Replaces the weapons on the ship's heavy mounts by debris collectors, of human or alien make. These are
// beams that pull in floating cargo. Leaves out mounts on which a weapon would hit the ship's own hull.
void hwsh_fit_debris_collectors(HWSHT_ship& ship, bool alien);
// Returns the mount of a working debris collector, or -1.
int hwsh_find_debris_collector(const HWSHT_ship& ship);

// ---- the shield
int32_t hwsh_det_surface_area(const HWSHT_ship& ship);  // area that the shield covers, at least 1
uint32_t hwsh_det_full_shield(const HWSHT_ship& ship);  // strength of the shield when it is fully charged
void hwsh_recharge_shields(HWSHT_ship& ship);  // charges the shield for the ticks since the last move
// Fits as many shield units as the ship's purpose asks for and its cargo hold has room for, fully charged.
void hwsh_fit_shield_units(HWSHT_ship& ship);

// ---- service history
void hwsh_generate_ship_history(HWSHT_ship& ship);  // invents a past: ships destroyed, contracts and so on
