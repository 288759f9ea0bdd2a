// economy.h: the markets of planets, moons, cities and stations: what each good costs and how much is there.
//
// career/ holds the rules by which the player earns his living: markets and contracts. Begin here.
//
// Markets are made with a star system, from its star's Hipparcos number. Afterwards only the stock moves.
#pragma once
#include <cstdint>

#include "weapons/weapon_tables.h"

struct ECT_market_item {
    uint32_t supply, demand;  // units that the body produces and consumes
    int32_t surplus;          // supply - demand
    int32_t price;            // pounds a unit, for buying and selling
    int32_t base_stock;       // what the stock drifts back to
    int32_t stock;            // units on sale, never below 0
};

enum {             // commodities; saved games and cargo adrift count them: a new one is the last
    EC_DEUTERIUM,  // the fuel of jumps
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

// Items of a market lie in groups; within its group a good has the number of its row in the group's table.
enum { EC_COMMODITIES, EC_GUNS, EC_BEAMS, EC_MISSILES, EC_EQUIPMENT, EC_GROUPS };
struct ECT_group {
    int first, size;  // place in the market, and in saved games: moved, older ones hold other goods
    int used;         // rows of its table; the slots behind them stay empty
    int first_made;   // the rows before it are sparks
    int first_sold;   // those before it, which clusters release, are in no shop
};
constexpr int EC_EQUIPMENT_COUNT = 12;
// clang-format off
constexpr ECT_group EC_GROUP[EC_GROUPS] = {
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
const char* ec_find_good_name(int group, int number);  // as the player reads it

struct PLT_planet;

// Makes the markets of all bodies and cities of a system; record 0 gets the system's totals and prices.
// Restarts the random generator.
void ec_det_system_economy(PLT_planet* planets, int count);
// A station trades as its planet does, a tenth dearer in what that has too much of and a tenth cheaper in all
// else. Restarts the random generator.
void ec_det_station_economy(int slot, const PLT_planet* planets);
// What a visitor of that body finds, also in a system that is only looked at: its cities' prices or, where
// there are none, its station's. False when it has neither.
bool ec_find_open_market(const PLT_planet& body, ECT_market& market);
// Sets record 0's stocks to the sums of the other bodies'.
void ec_sum_system_markets(PLT_planet* planets, int count);
// The lowest and highest price of a good, in pounds.
void ec_det_price_range(int group, int number, int& low, int& high);

// Once a tick. Every 50th takes the next city or station of the system and moves its stocks part of the way
// back to their base; that restarts the random generator. True when the player is trading where they moved.
bool ec_update_system_economy(PLT_planet* planets, int count);
extern uint32_t ec_update_counter;               // ticks since the last step
extern uint32_t ec_drift_planet, ec_drift_city;  // where that was
