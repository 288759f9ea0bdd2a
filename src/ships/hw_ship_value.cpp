#include "ships/hw_ship_value.h"

#include <algorithm>

#include "base/utility.h"
#include "shipgen/ship_design.h"
#include "ships/hw_ship_loadout.h"

static double det_hull_factor(int type) {
    if (type == SDSH_TRAIN || type >= SDSH_TYPES) {  // trains have a type of hull, too, but aren't ships
        UT_ERROR("Unrecognised Ship Type %x", unsigned(type));
        return 1;
    }
    switch (sdsh_find_ship_type(type).ship_class) {
        case SDSH_LARGE_FREIGHTER: return 0.8;
        case SDSH_WARSHIP: return 1;
        default: return 2;  // ships that can land
    }
}

static double det_comp_factor(uint32_t type) {
    if (type == SDSH_LOWER_TAIL) return 0.1;
    if (type == SDSH_TOP_WING || type == SDSH_BOTTOM_WING ||
        (type >= SDSH_FIN && type <= SDSH_LAST_FLAPPING_WING))
        return 0.25;
    // A front foot has the factor 1. Don't correct this: it would change the prices that players know.
    if (type == SDSH_REAR_FOOT) return 5;
    if (type >= SDSH_ENGINE && type <= SDSH_RETRO) return 3;
    return sdsh_is_weapon(type) ? 0 : 1;  // the price of a weapon comes from the market instead
}

static HWSHT_comp_cost det_comp_cost(const SDSHT_ship_comp& comp, uint32_t value) {
    const uint64_t repair = comp.damage_limit ? uint64_t(comp.damage) * value / comp.damage_limit : 0;
    return {comp.damage, comp.damage_limit, value, uint32_t(repair)};
}

static void det_weapon_costs(HWSHT_ship& ship, const ECT_market& market) {
    ship.weapons_value = 0;
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts) {
        if (mount.weapon_comp < 0 || mount.weapon_comp >= SDSH_MAX_COMPS) continue;
        HWSHT_comp_cost& cost = ship.component_costs[mount.weapon_comp];
        cost = {};
        if (mount.weapon < 0) continue;
        const int group = mount.kind < SDSH_HEAVY_MOUNT ? EC_GUNS : EC_BEAMS;
        cost = det_comp_cost(ship.ship.comps[mount.weapon_comp],
                             uint16_t(market.items[EC_GROUP[group].first + mount.weapon].price));
        ship.weapons_value += cost.value;
    }
}

void hwsh_det_ship_cost(HWSHT_ship& ship, const ECT_market& market) {
    constexpr double DEAREST = 60'000;       // pounds, the highest price of a component
    constexpr double LARGEST_AREA = 60'000;  // square units; larger components aren't dearer
    const SDSHT_ship& design = ship.ship;
    const double price = market.items[EC_FERROUS_METALS].price / 10.0, hull = det_hull_factor(design.type);
    for (uint32_t i = 0; i < design.comp_count; ++i) {
        const SDSHT_ship_comp& comp = design.comps[i];
        const double area = std::min(3.0 * comp.radius * comp.radius, LARGEST_AREA);
        const double value = std::clamp(area * price * det_comp_factor(comp.type) * hull, 0.0, DEAREST);
        const bool is_flame = comp.type >= SDSH_FLAME;  // not a real component, so it costs nothing
        ship.component_costs[i] = is_flame ? HWSHT_comp_cost{} : det_comp_cost(comp, uint32_t(value));
    }
    det_weapon_costs(ship, market);

    HWSHT_comp_cost& totals = ship.cost_totals = {};
    for (uint32_t i = 0; i < design.comp_count; ++i) {
        const HWSHT_comp_cost& cost = ship.component_costs[i];
        totals.damage += cost.damage;
        totals.damage_limit += cost.damage_limit;
        totals.value += cost.value;
        totals.repair_cost += cost.repair_cost;
    }
}

int32_t hwsh_det_cargo_value(const HWSHT_ship& ship, const ECT_market& market) {
    int64_t value = 0;
    // The goods are listed in groups, and a market has one long list: each group begins at its `first` item.
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i)
            value += int64_t(hwsh_find_goods(ship, group)[i]) * market.items[EC_GROUP[group].first + i].price;
    int32_t missiles[HWMS_MISSILE_COUNT];
    hwsh_count_rack_missiles(ship, missiles);
    for (int i = 0; i < HWMS_MISSILE_COUNT; ++i)
        value += int64_t(missiles[i]) * market.items[EC_GROUP[EC_MISSILES].first + i].price;
    return int32_t(std::min<int64_t>(value, INT32_MAX));
}
