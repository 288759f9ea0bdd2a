// economy.h: the markets of planets, moons, cities and stations: what each good costs and how much is there.
//
// career/ holds the rules by which the player earns money: markets and contracts. Begin here.
//
// The markets of a star system are created at random from the Hipparcos number of its star, so they are the
// same on every visit. After that, only the stocks change.
#pragma once
#include <cstdint>

#include "weapons/weapon_tables.h"

struct ECT_market_item {
    uint32_t supply, demand;  // units that the body produces and consumes
    int32_t surplus;          // supply - demand
    int32_t price;            // pounds a unit, for buying and selling
    int32_t base_stock;       // the stock slowly returns to this number
    int32_t stock;            // units on sale, never below 0
};

// Commodities. Saved games hold these numbers, so add new commodities at the end.
enum {
    EC_DEUTERIUM,  // fuel for jumps to other stars
    EC_FERROUS_METALS,
    EC_STRATEGIC_METALS,
    EC_PRECIOUS_METALS,
    EC_GEMSTONES,
    EC_INORGANIC_CHEMICALS,
    EC_HYDROCARBONS,
    EC_FOOD,
    EC_POLYMERS,
    EC_CERAMICS,
    EC_TEXTILES,
    EC_BUILDING_MATERIALS,
    EC_INDUSTRIAL_MATERIALS,
    EC_CONSUMER_GOODS,
    EC_PHARMACEUTICALS,
    EC_ELECTRONIC_PARTS,
    EC_MACHINE_TOOLS,
    EC_COMMUNICATION_EQUIPMENT,
    EC_COMMODITY_COUNT
};

// The goods of a market come in five groups. Within its group, a good has the same number as in the table of
// the group, for example the gun table.
enum { EC_COMMODITIES, EC_GUNS, EC_BEAMS, EC_MISSILES, EC_EQUIPMENT, EC_GROUPS };
struct ECT_group {
    // The group's first item in ECT_market::items, and its number of items. Saved games depend on both
    // numbers.
    int first, size;
    int used;  // how many of the items are goods; the items after them are empty
    // The first good that factories make. This is 0 except for guns: the gun table begins with sparks, which
    // aren't guns.
    int first_made;
    // The first good that can be bought. The missile table begins with two small missiles that aren't for
    // sale: they only come out of cluster missiles.
    int first_sold;
};
constexpr int EC_EQUIPMENT_COUNT = 12;
// clang-format off
constexpr ECT_group EC_GROUP[EC_GROUPS] = {
    // The columns are the members of ECT_group: first, size, used, first_made, first_sold.
    {  0, 18, EC_COMMODITY_COUNT, 0,                0},
    { 18, 60, HWGN_GUN_COUNT,     HWGN_SPARK_COUNT, HWGN_SPARK_COUNT},
    { 78, 20, HWGNBM_BEAM_COUNT,  0,                0},
    { 98, 50, HWMS_MISSILE_COUNT, 0,                HWMS_RELEASED_COUNT},
    {148, 30, EC_EQUIPMENT_COUNT, 0,                0},
};
// clang-format on
constexpr int EC_MARKET_ITEMS = 178;

struct ECT_market {
    ECT_market_item items[EC_MARKET_ITEMS];
};
static_assert(sizeof(ECT_market) == 4'272,
              "markets lie in saved games: write the new size here, and see options/saves/save_image.h");

struct ECT_commodity_def {
    char name[32];
    uint16_t low_price, high_price;  // pounds
};
extern const ECT_commodity_def ec_commodity_defs[EC_COMMODITY_COUNT], ec_equipment_defs[EC_EQUIPMENT_COUNT];
const char* ec_find_good_name(int group, int number);  // in the player's language

struct PLT_planet;

// Creates the markets of all bodies and cities of a system. Record 0, the sun, gets the sums of the whole
// system, and prices that follow from them. Restarts the random generator.
void ec_det_system_economy(PLT_planet* planets, int count);
// Creates the market of the station in this slot from the market of its planet. Goods of which the planet
// produces more than it needs cost a tenth more at the station, all others a tenth less. Restarts the random
// generator.
void ec_det_station_economy(int slot, const PLT_planet* planets);
// Copies the market that a visitor of the body finds: the market of its cities or, if it has no city, of its
// station. Works for bodies of other systems, too. Returns false if the body has neither.
bool ec_find_open_market(const PLT_planet& body, ECT_market& market);
// Sets the stocks of the sun (record 0) to the sums of the stocks of all other bodies.
void ec_sum_system_markets(PLT_planet* planets, int count);
// The limits of a good's price in a whole system, in pounds. Single markets can go a little beyond them.
void ec_det_price_range(int group, int number, int& low, int& high);

// Call this in each tick. Every 50th call restarts the random generator and moves the stocks of one city a
// part of the way back to base_stock, city after city. Each planet's station has its turn together with the
// planet's first city. Returns true if stocks have changed in the market where the player is trading.
bool ec_update_system_economy(PLT_planet* planets, int count);
extern uint32_t ec_update_counter;               // ticks since the last change of stocks
extern uint32_t ec_drift_planet, ec_drift_city;  // body and city whose stocks changed last
