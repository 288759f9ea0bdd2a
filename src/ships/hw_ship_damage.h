// hw_ship_damage.h: hits, broken components, wrecks, kills and repairs.
//
// A weapon that hits calls hwshdm_register_hit, adds its damage to components, then calls
// hwshdm_process_damage. A component that has just reached its limit has the damage SDSH_EXPLODING until
// then. An attacker may be null.
#pragma once
#include "ships/hw_ship.h"

// ---- components
inline bool hwshdm_is_destroyed(const SDSHT_ship_comp& comp) {
    return comp.damage >= comp.damage_limit || comp.damage == SDSH_EXPLODING;
}
void hwshdm_damage_component(SDSHT_ship_comp& comp, uint32_t damage);  // nothing when it is destroyed already
// A blast, at a point of the world; whether it reached a component. Only 16 bits of the damage count.
bool hwshdm_damage_components_near(HWSHT_ship& ship, uint32_t damage, const MTT_vector& point);
void hwshdm_destroy_components_of_type(HWSHT_ship& ship, int32_t type);  // -1: of every type
void hwshdm_propagate_destruction(HWSHT_ship& ship);  // what hangs on a destroyed one goes too, weapons also
bool hwshdm_det_parent_destroyed(const HWSHT_ship& ship, int comp);  // then it can't be repaired yet

// What still works: `wrecked` to `damage_limit` of the record, and its radius while components explode.
void hwshdm_assess_components(HWSHT_ship& ship);
void hwshdm_assess_repairs(HWSHT_ship& ship);  // the same after any repair: its radius grows back

// ---- hits
// Also charges the crime.
void hwshdm_register_hit(HWSHT_ship& victim, HWSHT_ship& attacker, uint32_t damage);
void hwshdm_drain_shield(HWSHT_ship& ship, int32_t damage);  // down to 0
void hwshdm_prune_hit_list(HWSHT_ship& ship);                // forgets who is gone, far off or long quiet
// Blows up what was destroyed. The ship may become a wreck, or go into HWSH_DESTROYED; it stays in its slot.
void hwshdm_process_damage(HWSHT_ship& ship, HWSHT_ship* attacker);
void hwshdm_destroy_all_components(HWSHT_ship& ship, HWSHT_ship* attacker);
void hwshdm_damage_random_components(HWSHT_ship& ship, HWSHT_ship* attacker);
void hwshdm_explode_components(HWSHT_ship& ship);  // those that are about to
void hwshdm_make_wreck(HWSHT_ship& ship);          // it loses its purpose and orders, and tumbles

void hwshdm_repair_ship(HWSHT_ship& ship);  // but not one for sale, and lost weapons stay lost
