// Computes the markets of a star system: supply and demand, then prices, then stocks.
#include "career/economy.h"

#include <algorithm>

#include "base/clock.h"
#include "base/maths.h"
#include "base/utility.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_names.h"
#include "galaxy/star_system.h"
#include "ships/hw_ship.h"
#include "ships/hw_station.h"
#include "ui/language.h"
#include "weapons/weapon_tables.h"

static_assert(std::ranges::all_of(EC_GROUP, [](const ECT_group& group) { return group.used <= group.size; }),
              "a group of goods is full: docs/house.md tells how to make room");

// clang-format off
constexpr ECT_commodity_def ec_commodity_defs[EC_COMMODITY_COUNT] = {
    {"Deuterium",                20,  80},
    {"Ferrous Metals",           30,  70},
    {"Strategic Metals",         70, 150},
    {"Precious Metals",         200, 350},
    {"Gemstones",               220, 360},
    {"Inorganic Chemicals",      60, 120},
    {"Hydrocarbons",             60, 120},
    {"Food",                     20,  80},
    {"Polymers",                 70, 160},
    {"Ceramics",                 60, 150},
    {"Textiles",                 40, 100},
    {"Building Materials",       30,  80},
    {"Industrial Materials",     30,  80},
    {"Consumer Goods",          100, 170},
    {"Pharmaceuticals",         200, 380},
    {"Electronic Parts",        180, 250},
    {"Machine Tools",           220, 400},
    {"Communication Equipment", 230, 380},
};

static_assert(EC_EQUIPMENT_COUNT == HWSH_EQUIPMENT);
constexpr ECT_commodity_def ec_equipment_defs[EC_EQUIPMENT_COUNT] = {
    {"Shield Unit",                1'000,  1'000},
    {"Enhanced SR Scanners",       2'000,  3'000},
    {"Enhanced LR Scanners",       3'000,  4'000},
    {"Signal Interpreter",         5'000,  7'000},
    {"Tracking Computer",          4'000,  6'000},
    {"Trading Computer",           1'000,  2'000},
    {"Enhanced Trading Computer", 10'000, 12'000},
    {"Afterburner",                5'000,  7'000},
    {"Trajectory Computer",        1'000,  3'000},
    {"Observation Camera",         2'000,  4'000},
    {"Debris Analyser",            4'000,  6'000},
    {"Asteroid Analyser",          5'000,  8'000},
};
// clang-format on
static_assert(ec_commodity_defs[EC_COMMODITY_COUNT - 1].name[0] &&
                  ec_equipment_defs[EC_EQUIPMENT_COUNT - 1].name[0],
              "ec_commodity_defs or ec_equipment_defs lacks a row");

const char* ec_find_good_name(int group, int number) {
    switch (group) {
        case EC_COMMODITIES: return ln_text(ec_commodity_defs[number].name);
        case EC_GUNS: return hwgn_gun_defs[number].name;
        case EC_BEAMS: return hwgnbm_beam_defs[number].name;
        case EC_MISSILES: return hwms_missile_defs[number].name;
        default: return ln_text(ec_equipment_defs[number].name);
    }
}

void ec_det_price_range(int group, int number, int& low, int& high) {
    auto store = [&](const auto& row) {
        low = row.low_price;
        high = row.high_price;
    };
    switch (group) {
        case EC_COMMODITIES: return store(ec_commodity_defs[number]);
        case EC_GUNS: return store(hwgn_gun_defs[number]);
        case EC_BEAMS: return store(hwgnbm_beam_defs[number]);
        case EC_MISSILES: return store(hwms_missile_defs[number]);
        default: return store(ec_equipment_defs[number]);
    }
}

// ---- random numbers
//
// All markets depend on the order in which random numbers are drawn. C++ doesn't say in which order an
// expression calls two functions, so no formula below calls random_below() twice in one expression. The
// helpers below draw their numbers in separate steps.

// The result has 64 bits, because callers multiply it.
static int64_t random_below(int range) {
    return mt_random_below(range);
}

static int64_t random_product(int range1, int base1, int range2, int base2) {
    const int64_t a = random_below(range1) + base1;
    return a * (random_below(range2) + base2);
}

static int64_t random_share(int64_t sum, int spread, int range, int base) {
    sum += random_below(spread);
    return sum / (random_below(range) + base);
}

// Some bodies produce several times as much of a good as others.
static int64_t random_boom(int chance, int base) {
    return random_below(chance) == 0 ? random_below(3) + base : 1;
}

// ---- supply and demand of commodities

// Returns the body's surface area. The unit is the surface of a sphere with a radius of 50,000. Computed in
// single precision: callers cut off the fraction, so another rounding would change markets that players know.
static float det_area(const PLT_planet& planet) {
    const float square = planet.radius * planet.radius;
    const float surface = square * 3.1415927f * 4;
    return surface / 31'415'926'784.0f;
}

// A gas giant only has the minerals of its ring.
static void ec_det_gas_giant_economy(PLT_planet& planet) {
    if (!planet.ring) return;
    // random_product(5'000, 10, 7, 2): a random number from 10 to 5,009, times a random number from 2 to 8
    ECT_market_item* item = planet.market.items;
    item[EC_FERROUS_METALS].supply = uint32_t(random_product(5'000, 10, 7, 2));
    item[EC_STRATEGIC_METALS].supply = uint32_t(random_product(4'000, 10, 4, 2));
    item[EC_PRECIOUS_METALS].supply = uint32_t(random_product(1'000, 10, 3, 2));
    item[EC_GEMSTONES].supply = uint32_t(random_product(500, 10, 6, 1));
    item[EC_INORGANIC_CHEMICALS].supply = uint32_t(random_product(5'000, 10, 4, 4));
}

// Sets the supply of the goods that are made of raw materials, and the demand for all commodities. The raw
// materials are the commodities from EC_DEUTERIUM to EC_FOOD. Their supply must be set already.
static void det_processed_goods(PLT_planet& planet) {
    ECT_market_item* item = planet.market.items;
    const int64_t people = planet.population;
    auto supply = [item](int commodity, int64_t amount) {
        return int64_t(item[commodity].supply = uint32_t(amount));
    };
    auto demand = [item](int commodity, int64_t amount) { item[commodity].demand = uint32_t(amount); };
    const int64_t ferrous = item[EC_FERROUS_METALS].supply, strategic = item[EC_STRATEGIC_METALS].supply;
    const int64_t precious = item[EC_PRECIOUS_METALS].supply, gems = item[EC_GEMSTONES].supply;
    const int64_t chemicals = item[EC_INORGANIC_CHEMICALS].supply, oil = item[EC_HYDROCARBONS].supply;
    int64_t n;

    // The supply of a product is a random share of the supply of all its materials.
    // random_share(sum, 60, 4, 2): the sum and up to 59 units more, divided by a random number from 2 to 5
    // random_boom(3, 4): a random number from 4 to 6 in one case of three, otherwise 1
    const int64_t polymers = supply(EC_POLYMERS, random_share(chemicals + oil, 60, 4, 2));
    const int64_t ceramics = supply(EC_CERAMICS, random_share(chemicals, 30, 4, 1));
    const int64_t textiles = supply(EC_TEXTILES, random_share(chemicals + polymers, 60, 4, 2));
    const int64_t buildings = supply(EC_BUILDING_MATERIALS, random_share(chemicals + ferrous, 60, 3, 1));
    n = random_share(chemicals + polymers + ferrous + strategic, 100, 4, 2);
    const int64_t industry = supply(EC_INDUSTRIAL_MATERIALS, n);
    n = random_share(ferrous + precious + gems + polymers, 100, 4, 4);
    const int64_t consumer = supply(EC_CONSUMER_GOODS, n * random_boom(3, 4));
    n = random_share(chemicals + oil + polymers, 100, 3, 4);
    const int64_t medicine = supply(EC_PHARMACEUTICALS, n * random_boom(5, 5));
    n = random_share(strategic + precious + chemicals + polymers, 100, 4, 4);
    const int64_t electronics = supply(EC_ELECTRONIC_PARTS, n * random_boom(5, 4));
    n = random_share(strategic + ferrous + ceramics + electronics, 100, 4, 4);
    const int64_t tools = supply(EC_MACHINE_TOOLS, n * random_boom(5, 4));
    n = random_share(strategic + precious + ceramics + electronics, 100, 4, 4);
    const int64_t radios = supply(EC_COMMUNICATION_EQUIPMENT, n * random_boom(5, 4));

    // The factories need materials for the products above. The population (`people`) needs goods, too.
    n = polymers + ceramics + textiles / 2 + consumer / 2 + medicine / 2 + electronics / 2 + tools;
    demand(EC_DEUTERIUM, n * 3);
    demand(EC_FERROUS_METALS, tools / 2 + consumer / 2 + industry + buildings);
    demand(EC_STRATEGIC_METALS, (radios + tools + electronics + industry) / 2);
    demand(EC_PRECIOUS_METALS, (radios + electronics + consumer) / 2);
    demand(EC_GEMSTONES, consumer / 5 + people / (random_below(5'000) + 20'000));
    n = electronics + medicine + 3 * industry + 3 * buildings + textiles + ceramics + polymers;
    demand(EC_INORGANIC_CHEMICALS, n / 6);
    demand(EC_HYDROCARBONS, (5 * polymers + medicine) / 6);
    demand(EC_FOOD, people / (random_below(200) + 500) * 4);
    demand(EC_POLYMERS, (textiles + 2 * industry + consumer / 2 + medicine) / 5);
    demand(EC_CERAMICS, tools + radios + people / (random_below(3'000) + 19'900));
    demand(EC_TEXTILES, people / (random_below(1'000) + 9'600));
    demand(EC_BUILDING_MATERIALS, people / (random_below(500) + 5'600));
    demand(EC_INDUSTRIAL_MATERIALS, (consumer + electronics + tools + radios) / 4);
    demand(EC_CONSUMER_GOODS, people / (random_below(300) + 5'000));
    demand(EC_PHARMACEUTICALS, people / (random_below(300) + 6'000));
    demand(EC_ELECTRONIC_PARTS, tools + radios + people / (random_below(1'000) + 9'900));
    demand(EC_MACHINE_TOOLS, (consumer + electronics + textiles + radios) / 4);
    demand(EC_COMMUNICATION_EQUIPMENT, people / (random_below(1'000) + 9'600));
}

static void ec_det_large_rock_economy(PLT_planet& planet) {
    const float area = det_area(planet);
    const int64_t whole = int64_t(area), ores = int64_t(1.5f * area);
    ECT_market_item* item = planet.market.items;
    item[EC_FERROUS_METALS].supply = uint32_t((random_below(1'000) + 50) * ores);
    item[EC_STRATEGIC_METALS].supply = uint32_t((random_below(400) + 10) * ores);
    item[EC_PRECIOUS_METALS].supply = uint32_t((random_below(400) + 5) * ores);
    item[EC_GEMSTONES].supply = uint32_t((random_below(200) + 5) * ores);
    item[EC_INORGANIC_CHEMICALS].supply = uint32_t((random_below(1'500) + 70) * ores);
    item[EC_HYDROCARBONS].supply = uint32_t((random_below(100) + 20) * whole);
    det_processed_goods(planet);
}

// A planet without continents is all sea: it has much deuterium and few minerals. On all other planets, each
// further continent leaves less deuterium.
static void ec_det_life_planet_economy(PLT_planet& planet) {
    const float area = det_area(planet);
    const int64_t whole = int64_t(area), eighth = int64_t(area / 8), third = int64_t(area / 3);
    // Random worlds have up to 3 continents, but a system file may give a planet more. With more than 8 the
    // formula for deuterium would become negative.
    const int continents = std::min(planet.continent_count, 8);
    ECT_market_item* item = planet.market.items;
    if (continents == 0) {
        item[EC_DEUTERIUM].supply = uint32_t((random_below(5'000) + 14'000) * whole);
        item[EC_FERROUS_METALS].supply = uint32_t((random_below(200) + 10) * eighth);
        item[EC_STRATEGIC_METALS].supply = uint32_t((random_below(100) + 5) * eighth);
        item[EC_PRECIOUS_METALS].supply = uint32_t(random_below(50) * eighth);
        item[EC_GEMSTONES].supply = uint32_t(random_below(80) * eighth);
        item[EC_INORGANIC_CHEMICALS].supply = uint32_t((random_below(200) + 10) * eighth);
        item[EC_HYDROCARBONS].supply = uint32_t(random_below(1'000) * third);
        item[EC_FOOD].supply = uint32_t((random_below(10'000) + 3'000) * whole);
    } else {
        item[EC_DEUTERIUM].supply = uint32_t((13'000 - 1'500 * continents + random_below(10'000)) * whole);
        item[EC_FERROUS_METALS].supply = uint32_t((random_below(1'000) + 500) * whole);
        item[EC_STRATEGIC_METALS].supply = uint32_t((random_below(400) + 100) * whole);
        item[EC_PRECIOUS_METALS].supply = uint32_t((random_below(200) + 5) * whole);
        item[EC_GEMSTONES].supply = uint32_t((random_below(200) + 5) * whole);
        item[EC_INORGANIC_CHEMICALS].supply = uint32_t((random_below(1'000) + 500) * whole);
        item[EC_HYDROCARBONS].supply = uint32_t((random_below(1'400) + 200) * whole);
        item[EC_FOOD].supply = uint32_t((random_below(20'000) + 5'000) * whole);
    }
    det_processed_goods(planet);
}

// ---- weapons and equipment

namespace {
struct Materials {
    int commodities[4];  // -1 for none
    int spread;          // a random number below this is added to the total supply of the materials
};
}  // namespace
constexpr Materials CANNON = {{EC_STRATEGIC_METALS, EC_CERAMICS, EC_ELECTRONIC_PARTS, EC_GEMSTONES}, 30},
                    MISSILE = {{EC_STRATEGIC_METALS, EC_INORGANIC_CHEMICALS, EC_ELECTRONIC_PARTS,
                                EC_HYDROCARBONS},
                               60},
                    MACHINE = {{EC_STRATEGIC_METALS, EC_CERAMICS, EC_ELECTRONIC_PARTS, -1}, 60},
                    ELECTRONICS = {{EC_ELECTRONIC_PARTS, EC_COMMUNICATION_EQUIPMENT, -1, -1}, 60};

static const Materials& find_materials(int group, int number) {
    switch (group) {
        case EC_GUNS: return CANNON;
        case EC_BEAMS: return hwgnbm_beam_defs[number].kind == HWGN_COLLECTOR ? MACHINE : CANNON;
        case EC_MISSILES: return MISSILE;
        default: return number == HWSH_SHIELD_UNITS || number == HWSH_AFTERBURNER ? MACHINE : ELECTRONICS;
    }
}

constexpr int HUMAN = SL_HUMAN, ALIEN = SL_ALIEN, ANYBODY = 2;  // who makes a product

static int find_maker(int group, int number) {
    switch (group) {
        case EC_GUNS: return hwgn_gun_defs[number].alien ? ALIEN : HUMAN;
        case EC_BEAMS: return hwgnbm_beam_defs[number].alien ? ALIEN : HUMAN;
        case EC_MISSILES: return hwms_missile_defs[number].alien ? ALIEN : HUMAN;
        default: return ANYBODY;
    }
}

static uint32_t choose_supply(const ECT_market_item* commodities, const Materials& materials) {
    int64_t sum = 0;
    for (const int commodity : materials.commodities)
        sum += commodity < 0 ? 0 : commodities[commodity].supply;
    return uint32_t(random_share(sum, materials.spread, 4, 1));
}

// raider_level says how many alien raiders there are, 0 to 5.
static void set_weapon_supply(ECT_market_item* items, int race, int raider_level) {
    for (int group = EC_GUNS; group < EC_GROUPS; ++group)
        for (int i = EC_GROUP[group].first_made; i < EC_GROUP[group].used; ++i) {
            const int maker = find_maker(group, i);
            uint32_t& supply = items[EC_GROUP[group].first + i].supply;
            if (maker == ANYBODY || maker == race)
                supply = choose_supply(items, find_materials(group, i));
            else if (maker == ALIEN && race == HUMAN && raider_level > 3)
                supply = uint32_t(random_below(raider_level / 2));  // brought by strong raiders
        }
}

// Humans want alien weapons more than their own. Aliens want human weapons less than their own.
static void set_weapon_demand(ECT_market_item* items, int race, int64_t people) {
    for (int group = EC_GUNS; group < EC_GROUPS; ++group)
        for (int i = EC_GROUP[group].first_made; i < EC_GROUP[group].used; ++i) {
            const int maker = find_maker(group, i);
            if (maker != ANYBODY && race == SL_UNOWNED) continue;
            const int64_t buyers = maker == ALIEN && race == HUMAN ? 3 * people : people;
            const int base = maker == HUMAN && race == ALIEN ? 40'000 : 20'000;
            items[EC_GROUP[group].first + i].demand = uint32_t(buyers / (random_below(10'000) + base));
        }
}

// The supply of the commodities must be set already.
static void ec_det_weapon_economy(PLT_planet& planet) {
    const int race = sl_det_system_race(planet.star_index);
    const int raider_level = gldb_det_raider_level(planet.star_index);
    const int64_t people = planet.population;
    ECT_market_item* items = planet.market.items;
    for (int i = EC_GROUP[EC_GUNS].first; i < EC_MARKET_ITEMS; ++i) items[i] = {};
    set_weapon_supply(items, race, raider_level);
    set_weapon_demand(items, race, people);
}

static void ec_det_planet_economy(PLT_planet& planet) {
    // A desert or a body of rock whose radius is smaller than this produces and needs no commodities.
    constexpr float LARGE = 36'000;
    for (int i = 0; i < EC_GROUP[EC_COMMODITIES].size; ++i)
        planet.market.items[i].supply = planet.market.items[i].demand = 0;
    const int type = planet.type;
    if (pl_is_gas_giant(type)) {
        ec_det_gas_giant_economy(planet);
    } else if (type == PL_LIFE) {
        ec_det_life_planet_economy(planet);
    } else if (pl_is_rock(type) || pl_is_desert(type)) {
        if (planet.radius >= LARGE) ec_det_large_rock_economy(planet);
    } else if (!pl_is_sun(type)) {  // suns produce nothing
        UT_ERROR("Unrecognised Planet Type %d", type);
    }
    ec_det_weapon_economy(planet);  // bodies without commodities may make a few weapons, too
}

// ---- prices and stocks

// The supply, demand and surplus of the body are added to the totals of the system.
static void ec_det_surplus(ECT_market& market, ECT_market& total) {
    for (const ECT_group& group : EC_GROUP)
        for (int i = group.first; i < group.first + group.used; ++i) {
            ECT_market_item &item = market.items[i], &sum = total.items[i];
            item.surplus = int32_t(item.supply - item.demand);
            sum.supply += item.supply;
            sum.demand += item.demand;
            sum.surplus += item.surplus;
        }
}

// Returns the price of a good in the whole system: `low` if nobody needs it, `high` if nobody produces it,
// and the middle between them if supply and demand are equal.
static int32_t ec_det_system_price(const ECT_market_item& item, int low, int high) {
    const int64_t half = (high - low) / 2, supply = item.supply, demand = item.demand;
    if (demand < supply) return int32_t(low + half - (half - half * demand / supply));
    if (demand == 0) return low;
    return int32_t(low + half + (half - half * supply / demand));
}

// A planet that produces more than it needs is a little cheaper than the whole system, one that produces less
// is a little dearer: by at most a twentieth of the range from `low` to `high`.
static int32_t ec_det_planet_price(const ECT_market_item& item, int32_t system_price, int low, int high) {
    const int64_t half = (high - low) / 2, supply = item.supply, demand = item.demand;
    int64_t change = 0;
    if (demand == 0)
        // Nobody on the planet needs the good: it keeps the system's price
        change = 0;
    else if (supply == 0)
        // Without a supply, a small demand raises the price most, and a demand of 1,000 units or more doesn't
        // raise it. This is odd, but it stays, because players know these prices.
        change = std::max<int64_t>((half - half * demand / 1'000) / 10, 0);
    else if (demand < supply)
        change = -((half - half * demand / supply) / 10);
    else
        change = (half - half * supply / demand) / 10;
    return int32_t(system_price + change);
}

// Most stocks begin within 10 % of the supply. Small ones vary more.
static void ec_det_stock(ECT_market_item& item) {
    if (item.supply == 0) return;
    const int64_t supply = item.supply;
    int64_t change = mt_random() % supply;
    change = supply >= 31 ? change / 10 : supply >= 21 ? change / 5 : change % 3;
    if (random_below(2) == 0) change = -change;
    item.base_stock = int32_t(supply);
    item.stock = int32_t(std::max<int64_t>(supply + change, 0));
}

// Seeds the random generator from the time since the player's last jump, rounded down to full hours. On
// arrival in a system this time is 0, so the player finds the same stocks on every visit. On the galactic
// map, the stocks of other systems change from hour to hour.
static void seed_by_the_hour() {
    mt_reseed(main_seconds / 3'600 * 3'600);
}

static void ec_vary_stock(ECT_market_item& item) {
    if (item.stock <= 0) return;
    int64_t change = item.stock / (random_below(4) + 8);
    if (random_below(2) == 0) change = -change;
    item.stock = int32_t(std::max<int64_t>(item.stock + change, 0));
}

static void ec_det_city_economy(const PLT_planet& planet, PLT_city& city) {
    city.market = planet.market;
    for (const ECT_group& group : EC_GROUP)
        for (int k = 0; k < group.used; ++k) ec_vary_stock(city.market.items[group.first + k]);
}

// Sets the stocks of a body. The sun (body 0) only gets some fuel: ec_sum_system_markets later replaces its
// stocks by the sums of all other bodies.
static void det_planet_stocks(PLT_planet& planet) {
    ECT_market_item* items = planet.market.items;
    for (const ECT_group& group : EC_GROUP) {
        for (int i = group.first; i < group.first + group.used; ++i) {
            items[i].base_stock = items[i].stock = 0;
            if (planet.body_id != 0) ec_det_stock(items[i]);
        }
        // Every body sells some fuel, so that no ship is stranded. This must be done before the next group,
        // because the order of the random draws decides about all stocks.
        if (&group == &EC_GROUP[EC_COMMODITIES] && items[EC_DEUTERIUM].stock == 0)
            items[EC_DEUTERIUM].base_stock = items[EC_DEUTERIUM].stock = int32_t(10 + random_below(40));
    }
}

void ec_sum_system_markets(PLT_planet* planets, int count) {
    for (int i = 0; i < EC_MARKET_ITEMS; ++i) {
        int64_t sum = 0;
        for (int body = 1; body < count; ++body) sum += planets[body].market.items[i].stock;
        planets[0].market.items[i].stock = int32_t(std::min<int64_t>(sum, INT32_MAX));
    }
}

void ec_det_system_economy(PLT_planet* planets, int count) {
    ECT_market& system = planets[0].market;
    mt_seed_random(planets[0].hip_id);
    for (int i = 0; i < count; ++i) ec_det_planet_economy(planets[i]);

    // Each moon also gets minerals: the supply of its planet, divided by the number of moons. The planet
    // still keeps its whole supply.
    for (int i = 0; i < count; ++i) {
        const PLT_planet& parent = planets[planets[i].parent];
        if (planets[i].parent == 0 || parent.moon_count == 0) continue;
        for (int c = EC_FERROUS_METALS; c <= EC_INORGANIC_CHEMICALS; ++c)
            planets[i].market.items[c].supply += parent.market.items[c].supply / parent.moon_count;
    }

    for (int i = 0; i < count; ++i)
        // `system` is also the market of the sun (body 0). So the first round adds the sun's market to
        // itself, and the few weapons that the sun "produces" count twice. Don't correct this: it would
        // change the prices that players know.
        ec_det_surplus(planets[i].market, system);

    for (int g = 0; g < EC_GROUPS; ++g)
        for (int k = 0; k < EC_GROUP[g].used; ++k) {
            const int item = EC_GROUP[g].first + k;
            int low, high;
            ec_det_price_range(g, k, low, high);
            system.items[item].price = ec_det_system_price(system.items[item], low, high);
            for (int i = 1; i < count; ++i) {
                ECT_market_item& own = planets[i].market.items[item];
                own.price = ec_det_planet_price(own, system.items[item].price, low, high);
            }
        }

    for (int i = 0; i < count; ++i) det_planet_stocks(planets[i]);

    seed_by_the_hour();
    for (int i = 0; i < count; ++i)
        for (int c = 0; c < planets[i].city_count; ++c) ec_det_city_economy(planets[i], planets[i].cities[c]);
    ec_sum_system_markets(planets, count);
}

// With these prices it pays to carry goods between the planet and its station.
static void set_station_price(ECT_market_item& item) {
    item.price += item.surplus > 0 ? item.price / 10 : -(item.price / 10);
}

static void ec_det_station_item(ECT_market_item& item) {
    set_station_price(item);
    ec_vary_stock(item);
}

void ec_det_station_economy(int slot, const PLT_planet* planets) {
    HWSTT_station& station = hwst_stations[slot];
    station.market = planets[station.planet].market;
    seed_by_the_hour();
    for (const ECT_group& group : EC_GROUP)
        for (int k = 0; k < group.used; ++k) ec_det_station_item(station.market.items[group.first + k]);
}

bool ec_find_open_market(const PLT_planet& body, ECT_market& market) {
    market = body.market;  // cities have the prices of their planet
    if (body.city_count > 0) return true;
    if (body.station_type == -1) return false;
    if (body.station_slot != -1)
        market = hwst_stations[body.station_slot].market;
    else  // the body is in another system, whose stations don't exist now
        for (ECT_market_item& item : market.items) set_station_price(item);
    return true;
}
