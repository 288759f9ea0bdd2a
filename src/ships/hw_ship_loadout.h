// hw_ship_loadout.h: what a ship carries: cargo, missiles, equipment, its shield, and its past.
//
// A new ship gets its purpose first, then equipment, cargo, its criminal record and its history.
#pragma once
#include "career/economy.h"
#include "ships/hw_ship.h"

// ---- the hold
// The ship's counts of a group of goods, EC_COMMODITIES to EC_EQUIPMENT, in the order of the market.
int32_t* hwsh_find_goods(HWSHT_ship& ship, int group);
const int32_t* hwsh_find_goods(const HWSHT_ship& ship, int group);
int32_t hwsh_det_unit_mass(int group, int number);    // tons
int32_t hwsh_det_cargo_mass(const HWSHT_ship& ship);  // tons

enum : bool {
    HWSH_KEEP_STOCK = false,   // goods come from nowhere, or vanish
    HWSH_CHANGE_STOCK = true,  // goods move between the ship and the stock of the market
};
// Traders buy at the source what their destination lacks. Without markets pirates and raiders get loot, and
// others nothing.
void hwsh_load_cargo(HWSHT_ship& ship, ECT_market* source, const ECT_market* destination,
                     bool take_from_stock);
void hwsh_unload_cargo(HWSHT_ship& ship, ECT_market& market, bool add_to_stock);  // all but its equipment

// ---- missiles
// A rack for each of the first heavy mounts. Grade 1 fills them half, 2 to 5 wholly, with the missiles of
// SL_HUMAN or SL_ALIEN; SL_UNOWNED has the plainer human ones.
void hwsh_load_missile_racks(HWSHT_ship& ship, int weapon_grade, int race);
void hwsh_count_rack_missiles(const HWSHT_ship& ship, int32_t counts[HWMS_MISSILE_COUNT]);

// ---- equipment
void hwsh_fit_equipment(HWSHT_ship& ship);                      // by its purpose; shield units too
void hwsh_fit_debris_collectors(HWSHT_ship& ship, bool alien);  // in place of its plasma cannons
int hwsh_find_debris_collector(const HWSHT_ship& ship);         // the mount of one that works, -1 none

// ---- the shield
int32_t hwsh_det_surface_area(const HWSHT_ship& ship);  // that it covers; never 0
uint32_t hwsh_det_full_shield(const HWSHT_ship& ship);  // by its shield units
void hwsh_recharge_shields(HWSHT_ship& ship);           // a tick; also renews the surface area
void hwsh_fit_shield_units(HWSHT_ship& ship);           // as its purpose wants and the hold allows

// ---- its past
void hwsh_generate_ship_history(HWSHT_ship& ship);  // as if it had flown for a while
