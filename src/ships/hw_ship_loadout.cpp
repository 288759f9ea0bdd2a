#include "ships/hw_ship_loadout.h"

#include <algorithm>

#include "career/economy.h"

int32_t hwsh_det_cargo_mass(const HWSHT_ship& ship) {
    int64_t tons = 0;
    for (const int32_t units : ship.commodities) tons += units;
    for (const int32_t units : ship.equipment) tons += units;
    for (int i = 0; i < HWGN_GUN_COUNT; ++i) tons += int64_t(ship.light_cannons[i]) * hwgn_gun_defs[i].mass;
    for (int i = 0; i < HWGNBM_BEAM_COUNT; ++i)
        tons += int64_t(ship.heavy_cannons[i]) * hwgnbm_beam_defs[i].mass;
    for (int i = 0; i < HWMS_MISSILE_COUNT; ++i)
        tons += int64_t(ship.ordnance[i]) * hwms_missile_defs[i].mass;
    return int32_t(tons);
}

void hwsh_fill_with_fuel(HWSHT_ship& ship) {
    const int32_t room = ship.ship.cargo_capacity - hwsh_det_cargo_mass(ship);
    ship.commodities[EC_DEUTERIUM] += std::max(room, 0);
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
}

// ---- the shield

static constexpr uint32_t UNIT_STRENGTH = 10'000;

int32_t hwsh_det_surface_area(const HWSHT_ship& ship) {
    // Who is hit, and how fast a ship may fly, is worked out in parts of it.
    return std::max(int32_t(MT_PI * ship.radius * ship.radius), 1);
}

uint32_t hwsh_det_full_shield(const HWSHT_ship& ship) {
    return UNIT_STRENGTH * uint32_t(std::max(ship.equipment[HWSH_SHIELD_UNITS], 0));
}

void hwsh_recharge_shields(HWSHT_ship& ship) {
    ship.surface_area = hwsh_det_surface_area(ship);
    if (ship.purpose != HWSH_WRECK && ship.shield < hwsh_det_full_shield(ship))
        ship.shield += ship.elapsed_ticks * uint32_t(ship.equipment[HWSH_SHIELD_UNITS]);
}

static bool is_fighting_purpose(int32_t purpose) {
    return purpose == HWSH_PIRATE || purpose == HWSH_POLICE ||
           (purpose >= HWSH_RAIDER && purpose <= HWSH_ALIEN_NAVY) ||
           (purpose >= HWSH_NAVY_RAID && purpose <= HWSH_ALIEN_NAVY_WARSHIP_RAID);
}

void hwsh_fit_shield_units(HWSHT_ship& ship) {
    ship.surface_area = hwsh_det_surface_area(ship);
    ship.equipment[HWSH_SHIELD_UNITS] = 0;
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    if (ship.purpose != HWSH_FOR_SALE) {
        const bool fights = is_fighting_purpose(ship.purpose);
        const int32_t capacity = ship.ship.cargo_capacity, for_area = ship.surface_area / 10'000;
        const int32_t wanted = fights ? std::max(for_area * 4, 3) : std::max(for_area * 2, 2);
        const int32_t most = std::min(fights ? capacity * 3 / 4 : capacity / 3, capacity - ship.cargo_mass);
        ship.equipment[HWSH_SHIELD_UNITS] = std::clamp(wanted, 0, std::max(most, 0));
        ship.cargo_mass += ship.equipment[HWSH_SHIELD_UNITS];
    }
    ship.shield = hwsh_det_full_shield(ship);
}
