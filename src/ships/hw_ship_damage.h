// hw_ship_damage.h: what happens to a ship that is hit: broken components, wrecks, kills and repairs.
//
// A weapon that hits a ship makes three calls: hwshdm_register_hit, then hwshdm_damage_component, which sets
// the damage of a destroyed component to SDSH_EXPLODING, and at last hwshdm_process_damage, which blows up
// these components. Where `attacker` is a pointer, null means that nobody is to blame.
#pragma once
#include "ships/hw_ship.h"

// ---- components
inline bool hwshdm_is_destroyed(const SDSHT_ship_comp& comp) {
    return comp.damage >= comp.damage_limit || comp.damage == SDSH_EXPLODING;
}
void hwshdm_damage_component(SDSHT_ship_comp& comp, uint32_t damage);  // no effect on a destroyed component
// Damages all components near a blast at this point of the world. `damage` must be less than 65,536. Returns
// whether the blast has reached any component.
bool hwshdm_damage_components_near(HWSHT_ship& ship, uint32_t damage, const MTT_vector& point);
constexpr int32_t HWSHDM_EVERY_TYPE = -1;
// Destroys all components of a type: SDSH_COCKPIT and so on, or HWSHDM_EVERY_TYPE.
void hwshdm_destroy_components_of_type(HWSHT_ship& ship, int32_t type);
// Destroys every component and weapon that is attached to a destroyed component.
void hwshdm_propagate_destruction(HWSHT_ship& ship);
// Returns whether the component `comp` is attached to a destroyed component. Then `comp` can't be repaired
// before the component that carries it.
bool hwshdm_det_parent_destroyed(const HWSHT_ship& ship, int comp);

// Finds out what the ship can still do, from the damage of its components: sets the fields `wrecked`,
// `disabled`, `legs_ok`, `engine_percent` and so on. If components are about to explode, the ship's radius no
// longer includes them.
void hwshdm_assess_components(HWSHT_ship& ship);
// Call this after a repair. Finds out what the ship can do now, and computes its radius, which includes the
// repaired components again.
void hwshdm_assess_repairs(HWSHT_ship& ship);

// ---- hits

// Adds a hit to the victim's hit list. If the hit is a crime, also adds it to the attacker's criminal record.
// Doesn't damage the victim.
void hwshdm_register_hit(HWSHT_ship& victim, HWSHT_ship& attacker, uint32_t damage);
void hwshdm_drain_shield(HWSHT_ship& ship, int32_t damage);  // takes the damage from the shield, down to 0
// The hit list of a ship holds the ships that have hit it. Removes attackers that are gone, wrecked or far
// away, or whose last hit was more than three minutes ago.
void hwshdm_prune_hit_list(HWSHT_ship& ship);
// Applies the consequences of damage: blows up destroyed components, turns a disabled ship into a wreck, and
// a ship without a fuselage into a cloud of debris. If the attacker is the player's ship, the player gets a
// message about a disabled or destroyed ship. A destroyed ship gets the mode HWSH_DESTROYED, and is deleted
// when it moves next, unless it is the player's.
void hwshdm_process_damage(HWSHT_ship& ship, HWSHT_ship* attacker);
void hwshdm_destroy_all_components(HWSHT_ship& ship, HWSHT_ship* attacker);
// Damages all components at random, and destroys some. For ships that the player has to rescue.
void hwshdm_damage_random_components(HWSHT_ship& ship, HWSHT_ship* attacker);
void hwshdm_explode_components(HWSHT_ship& ship);  // blows up the components that are SDSH_EXPLODING
// Turns the ship into a tumbling wreck without orders. If the ship was towing another wreck, it lets that
// wreck go.
void hwshdm_make_wreck(HWSHT_ship& ship);

// Repairs all components of the ship, but doesn't replace lost weapons. Ships for sale stay as they are.
void hwshdm_repair_ship(HWSHT_ship& ship);
