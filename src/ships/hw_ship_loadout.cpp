#include "ships/hw_ship_loadout.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "galaxy/star_system.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "weapons/guns/guns.h"

// ---- the hold

const int32_t* hwsh_find_goods(const HWSHT_ship& ship, int group) {
    const int32_t* goods[EC_GROUPS] = {ship.commodities, ship.light_cannons, ship.heavy_cannons,
                                       ship.ordnance, ship.equipment};
    return goods[group];
}

int32_t* hwsh_find_goods(HWSHT_ship& ship, int group) {
    return const_cast<int32_t*>(hwsh_find_goods(std::as_const(ship), group));
}

int32_t hwsh_det_unit_mass(int group, int number) {
    switch (group) {
        case EC_GUNS: return hwgn_gun_defs[number].mass;
        case EC_BEAMS: return hwgnbm_beam_defs[number].mass;
        case EC_MISSILES: return hwms_missile_defs[number].mass;
        default: return 1;
    }
}

int32_t hwsh_det_cargo_mass(const HWSHT_ship& ship) {
    int64_t tons = 0;
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i)
            tons += int64_t(hwsh_find_goods(ship, group)[i]) * hwsh_det_unit_mass(group, i);
    return int32_t(tons);
}

static int32_t det_free_tons(const HWSHT_ship& ship) {
    return ship.ship.cargo_capacity - ship.cargo_mass;
}

static bool does_trade_pay(const HWSHT_ship& ship, const ECT_market_item& source,
                           const ECT_market_item& destination) {
    const bool spare = source.surplus > 0, lacking = destination.surplus < 0;
    if (ship.purpose == HWSH_SYSTEM_TRADE) return spare && lacking;  // they fly between two stations
    if (ship.purpose != HWSH_LOCAL_TRADE) return false;
    // Between a station and a city, the station's market doesn't count. The city must lack a good to buy it,
    // and have it to spare to sell it.
    const bool flies_to_city = ship.leg;
    return flies_to_city ? lacking : spare;
}

static int32_t draw_purchase(const HWSHT_ship& ship, const ECT_market_item& source,
                             const ECT_market_item& destination) {
    if (!does_trade_pay(ship, source, destination) || source.stock <= 0) return 0;
    const int64_t percent = 20 + mt_random() % 50;
    return int32_t(percent * source.stock / 100);
}

static int32_t draw_loot(const HWSHT_ship& ship, int32_t most) {
    const bool robs = hwsh_is_pirate(ship.purpose) || ship.purpose == HWSH_RAIDER;
    return most > 0 && robs && mt_random() % 10 == 0 ? mt_random() % most : 0;
}

void hwsh_load_cargo(HWSHT_ship& ship, ECT_market* source, const ECT_market* destination, bool change_stock) {
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    // Limits for the loot, in units of each good: commodities, guns, beam weapons and missiles.
    const int32_t most_loot[EC_EQUIPMENT] = {det_free_tons(ship) / 10, 5, 5, 20};
    for (int group = 0; group < EC_EQUIPMENT; ++group)
        for (int i = EC_GROUP[group].first_made; i < EC_GROUP[group].used; ++i) {
            const int32_t mass = hwsh_det_unit_mass(group, i), room = det_free_tons(ship) / mass;
            if (room <= 0) continue;
            const int item = EC_GROUP[group].first + i;  // index in the market's list
            const int32_t units =
                std::min(room, source ? draw_purchase(ship, source->items[item], destination->items[item])
                                      : draw_loot(ship, most_loot[group]));
            hwsh_find_goods(ship, group)[i] += units;
            ship.cargo_mass += units * mass;
            if (source && change_stock) source->items[item].stock -= units;
        }
    if (source && change_stock) hwsh_refresh_dock();  // the player may be looking at this market
}

void hwsh_unload_cargo(HWSHT_ship& ship, ECT_market& market, bool change_stock) {
    for (int group = 0; group < EC_EQUIPMENT; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i) {
            const int32_t units = std::exchange(hwsh_find_goods(ship, group)[i], 0);
            if (units > 0 && change_stock) market.items[EC_GROUP[group].first + i].stock += units;
        }
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    hwsh_refresh_dock();
}

// ---- missiles

namespace {
struct Arsenal {  // the missiles that a ship can be loaded with, as rows of the missile table
    int count;
    int32_t rows[HWMS_MISSILE_COUNT];
};
}  // namespace

static Arsenal find_arsenal(int race) {
    Arsenal arsenal = {};
    for (const HWMST_missile_def& missile : hwms_missile_defs)
        if (missile.rack_class >= 0 && missile.alien == (race == SL_ALIEN))
            arsenal.rows[arsenal.count++] = missile.type;
    // Ships of no race (SL_UNOWNED) choose from the first `count` missiles of the table. It begins with two
    // missiles that fit no rack, so this leaves out the last two human ones.
    if (race == SL_UNOWNED) std::iota(arsenal.rows, arsenal.rows + arsenal.count, 0);
    return arsenal;
}

static int32_t draw_missile(const Arsenal& arsenal, uint32_t rack_class) {
    for (;;) {
        const int32_t row = arsenal.rows[mt_random() % arsenal.count];
        const HWMST_missile_def& missile = hwms_missile_defs[row];
        if (missile.rack_class == int32_t(rack_class) && missile.kind != HWMS_CLUSTER) return row;
    }
}

// Replaces the missiles in the rack by the largest cluster missiles that fit.
static void load_clusters(HWSHT_missile_rack& rack, const Arsenal& arsenal) {
    int32_t largest = 0;  // class of the largest cluster missile found so far
    for (const int32_t row : std::span(arsenal.rows, arsenal.count)) {
        const HWMST_missile_def& missile = hwms_missile_defs[row];
        if (missile.kind != HWMS_CLUSTER || missile.rack_class > int32_t(rack.missile_class) ||
            missile.rack_class < largest)
            continue;
        largest = missile.rack_class;
        std::fill_n(rack.missiles, rack.loaded, row);
    }
}

static uint32_t det_missile_count(uint32_t capacity, int weapon_grade) {
    if (weapon_grade < 1 || weapon_grade > 5) return 0;
    return weapon_grade == 1 ? capacity / 2 : capacity;
}

static void remove_missile_racks(HWSHT_ship& ship) {
    for (HWSHT_missile_rack& rack : ship.missile_racks) {
        rack = {.capacity = 0, .loaded = 0, .mount = -1, .missile_class = 0, .missiles = {}};
        std::ranges::fill(rack.missiles, -1);
    }
    ship.missile_rack_count = 0;
}

void hwsh_load_missile_racks(HWSHT_ship& ship, int weapon_grade, int race) {
    constexpr uint32_t CAPACITY[] = {5, 8, 10, 10, 10, 10};  // missiles in a rack, by its class
    const Arsenal arsenal = find_arsenal(race);
    remove_missile_racks(ship);
    uint32_t& count = ship.missile_rack_count;
    for (int i = 0; i < SDSH_MAX_MOUNTS && count < HWSH_MAX_RACKS; ++i) {
        // The kind of a heavy mount is SDSH_HEAVY_MOUNT plus its size class.
        const int kind = ship.ship.mounts[i].kind;
        if (kind < SDSH_HEAVY_MOUNT) continue;
        HWSHT_missile_rack& rack = ship.missile_racks[count++];
        rack.mount = i;
        rack.missile_class = uint32_t(std::min(kind - SDSH_HEAVY_MOUNT, 5));
        rack.capacity = CAPACITY[rack.missile_class];
        rack.loaded = det_missile_count(rack.capacity, weapon_grade);
        for (uint32_t k = 0; k < rack.loaded; ++k)
            rack.missiles[k] = draw_missile(arsenal, rack.missile_class);
    }
    // Ships with three racks or more, and half of those with two, carry cluster missiles in the last rack, to
    // defend themselves against other missiles. Ships of no race never do.
    const bool spares_a_rack = count > 2 || (count == 2 && mt_random() % 2);
    if (spares_a_rack && race != SL_UNOWNED) load_clusters(ship.missile_racks[count - 1], arsenal);
}

void hwsh_count_rack_missiles(const HWSHT_ship& ship, int32_t counts[HWMS_MISSILE_COUNT]) {
    std::fill_n(counts, HWMS_MISSILE_COUNT, 0);
    for (const HWSHT_missile_rack& rack : std::span(ship.missile_racks, ship.missile_rack_count))
        for (const int32_t row : std::span(rack.missiles, rack.loaded))
            if (row >= 0 && row < HWMS_MISSILE_COUNT) ++counts[row];
}

void hwsh_take_off_weapon(SDSHT_ship& ship, SDSHWPT_weapon_pos& mount) {
    mount.weapon = -1;
    if (mount.weapon_comp >= 0) ship.comps[mount.weapon_comp].damage = SDSH_REMOVED;
}

void hwsh_stow_weapons(HWSHT_ship& ship) {
    for (SDSHWPT_weapon_pos& mount : ship.ship.mounts) {
        const int group = mount.kind < SDSH_HEAVY_MOUNT ? EC_GUNS : EC_BEAMS;
        if (mount.weapon >= 0) ++hwsh_find_goods(ship, group)[mount.weapon];
        hwsh_take_off_weapon(ship.ship, mount);
    }
    int32_t missiles[HWMS_MISSILE_COUNT];
    hwsh_count_rack_missiles(ship, missiles);
    for (int i = 0; i < HWMS_MISSILE_COUNT; ++i) ship.ordnance[i] += missiles[i];
    for (HWSHT_missile_rack& rack : ship.missile_racks) rack.loaded = 0;
}

// ---- equipment

void hwsh_fit_debris_collectors(HWSHT_ship& ship, bool alien) {
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
        SDSHWPT_weapon_pos& mount = ship.ship.mounts[i];
        // Heavy mounts have size classes from 0 to 8. For other mounts `size` is negative.
        const int size = mount.kind - SDSH_HEAVY_MOUNT;
        if (size < 0 || size > 8 || mount.weapon_comp < 0 || !sdshwp_test_weapon_pos(ship.ship, i)) continue;
        mount.weapon = hwgnbm_find_beam(HWGN_COLLECTOR, alien, size);
        SDSHT_ship_comp& comp = ship.ship.comps[mount.weapon_comp];
        comp.mesh = hwgnbm_beam_defs[mount.weapon].model_slot;  // the visible weapon on the hull
        comp.damage = 0;
    }
}

int hwsh_find_debris_collector(const HWSHT_ship& ship) {
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
        const SDSHWPT_weapon_pos& mount = ship.ship.mounts[i];
        if (hwgn_is_heavy(mount) && hwgn_det_weapon_kind(mount) == HWGN_COLLECTOR && mount.weapon_comp >= 0 &&
            !hwshdm_is_destroyed(ship.ship.comps[mount.weapon_comp]))
            return i;
    }
    return -1;
}

static void fit(HWSHT_ship& ship, std::initializer_list<int> items) {
    for (const int item : items) {
        if (det_free_tons(ship) <= 0 || ship.equipment[item]) continue;
        ship.equipment[item] = 1;
        ++ship.cargo_mass;  // each item weighs 1 ton
    }
}

void hwsh_fit_equipment(HWSHT_ship& ship) {
    const int32_t purpose = ship.purpose;
    hwsh_fit_shield_units(ship);
    if (purpose == HWSH_FOR_SALE || purpose == HWSH_NO_PURPOSE) return;
    if (hwsh_is_fighting(purpose))
        fit(ship, {HWSH_SHORT_RANGE_SCANNERS, HWSH_LONG_RANGE_SCANNERS, HWSH_AFTERBURNER,
                   HWSH_SIGNAL_INTERPRETER, HWSH_TRACKING_COMPUTER, HWSH_TRAJECTORY_COMPUTER});
    if (purpose <= HWSH_LOCAL_TRADE)  // the first purposes are those of traders
        fit(ship, {HWSH_TRADING_COMPUTER, HWSH_ENHANCED_TRADING_COMPUTER});
    // fit() tests again whether the item fits. Here the tests keep random numbers from being drawn in vain,
    // which would change all later ones.
    for (int item = HWSH_SHORT_RANGE_SCANNERS; item <= HWSH_OBSERVATION_CAMERA; ++item)
        if (det_free_tons(ship) > 0 && !ship.equipment[item] && mt_random() % 3 == 0) fit(ship, {item});

    if ((hwsh_is_pirate(purpose) || purpose == HWSH_RAIDER) && mt_random() % 2 == 0) {
        hwsh_fit_debris_collectors(ship, purpose == HWSH_RAIDER);
        fit(ship, {HWSH_DEBRIS_ANALYSER});
    } else if (purpose == HWSH_MINING || purpose == HWSH_SCAVENGER) {
        hwsh_fit_debris_collectors(ship, sl_system_race != SL_HUMAN);
        fit(ship, {HWSH_ASTEROID_ANALYSER, HWSH_DEBRIS_ANALYSER});
    }
}

// ---- the shield

static constexpr uint32_t UNIT_STRENGTH = 10'000;  // shield strength that each shield unit adds

int32_t hwsh_det_surface_area(const HWSHT_ship& ship) {
    // At least 1, because the strength of the shield is divided by this area.
    return std::max(mt_truncate(MT_PI * ship.radius * ship.radius), 1);
}

uint32_t hwsh_det_full_shield(const HWSHT_ship& ship) {
    return UNIT_STRENGTH * uint32_t(std::max(ship.equipment[HWSH_SHIELD_UNITS], 0));
}

void hwsh_recharge_shields(HWSHT_ship& ship) {
    ship.surface_area = hwsh_det_surface_area(ship);
    if (ship.purpose != HWSH_WRECK && ship.shield < hwsh_det_full_shield(ship))
        ship.shield += ship.elapsed_ticks * uint32_t(ship.equipment[HWSH_SHIELD_UNITS]);
}

void hwsh_fit_shield_units(HWSHT_ship& ship) {
    ship.surface_area = hwsh_det_surface_area(ship);
    ship.equipment[HWSH_SHIELD_UNITS] = 0;
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    if (ship.purpose != HWSH_FOR_SALE) {
        const bool fights = hwsh_is_fighting(ship.purpose);
        // Each shield unit takes 1 ton of the capacity, and covers 10,000 units of area. So `for_area` shield
        // units cover the ship's surface once.
        const int32_t capacity = ship.ship.cargo_capacity, for_area = ship.surface_area / 10'000;
        const int32_t wanted = fights ? std::max(for_area * 4, 3) : std::max(for_area * 2, 2);
        const int32_t most =
            std::min(fights ? int32_t(int64_t(capacity) * 3 / 4) : capacity / 3, capacity - ship.cargo_mass);
        ship.equipment[HWSH_SHIELD_UNITS] = std::clamp(wanted, 0, std::max(most, 0));
        ship.cargo_mass += ship.equipment[HWSH_SHIELD_UNITS];
    }
    ship.shield = hwsh_det_full_shield(ship);
}
