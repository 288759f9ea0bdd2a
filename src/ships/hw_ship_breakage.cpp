// hw_ship_breakage.cpp: damages components, destroys what is attached to them, and finds out what the ship
// can still do.
#include <algorithm>
#include <cmath>

#include "mesh/poly_def.h"
#include "ships/hw_ship_comps.h"
#include "ships/hw_ship_damage.h"

static void destroy(SDSHT_ship_comp& comp) {
    if (!hwshdm_is_destroyed(comp)) comp.damage = SDSH_EXPLODING;
}

void hwshdm_damage_component(SDSHT_ship_comp& comp, uint32_t damage) {
    if (hwshdm_is_destroyed(comp)) return;
    comp.damage = damage < comp.damage_limit - comp.damage ? comp.damage + damage : SDSH_EXPLODING;
}

bool hwshdm_damage_components_near(HWSHT_ship& ship, uint32_t damage, const MTT_vector& point) {
    bool reached = false;
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) {
        if (comp.type >= SDSH_FLAME || hwshdm_is_destroyed(comp)) continue;  // flames can't be damaged
        const MTT_vector offset = point - hwsh_det_world_point(ship, comp.position);
        if (std::max({fabsf(offset.x), fabsf(offset.y), fabsf(offset.z)}) >= comp.radius) continue;
        hwshdm_damage_component(comp, uint16_t(damage));
        reached = true;
    }
    return reached;
}

// ---- how components are attached to each other

namespace {
// If any component of type `parent` is destroyed, all components of type `child` are destroyed, too. JOINTS
// also lists indirect joints, like that of a foot and the upper leg, because hwshdm_propagate_destruction
// looks at each component only once.
struct Joint {
    uint32_t parent, child;
    bool parent_first;  // true: the child can't be repaired before the parent
};
}  // namespace
// clang-format off
static constexpr Joint JOINTS[] = {
    // parent                 child                 parent_first
    {SDSH_NECK,               SDSH_COCKPIT,         true},
    {SDSH_NECK,               SDSH_BRIDGE,          false},
    {SDSH_COCKPIT,            SDSH_BRIDGE,          false},
    {SDSH_UPPER_TAIL,         SDSH_LOWER_TAIL,      true},
    {SDSH_FRONT_UPPER_LEG,    SDSH_FRONT_LOWER_LEG, true},
    {SDSH_FRONT_UPPER_LEG,    SDSH_FRONT_FOOT,      false},
    {SDSH_FRONT_LOWER_LEG,    SDSH_FRONT_FOOT,      true},
    {SDSH_REAR_UPPER_LEG,     SDSH_REAR_LOWER_LEG,  true},
    {SDSH_REAR_UPPER_LEG,     SDSH_REAR_FOOT,       false},
    {SDSH_REAR_LOWER_LEG,     SDSH_REAR_FOOT,       true},
    {SDSH_FIN,                SDSH_FIN_WING,        true},
    {SDSH_FLAPPING_WING,      SDSH_RIGHT_WING_TIP,  true},
    {SDSH_LEFT_FLAPPING_WING, SDSH_LEFT_WING_TIP,   true},
};
// clang-format on

static bool is_wing_or_rotor(uint32_t type) {
    return type == SDSH_TOP_WING || type == SDSH_BOTTOM_WING ||
           (type >= SDSH_FIN_WING && type <= SDSH_LAST_FLAPPING_WING);
}

static bool is_pod_engine(uint32_t type) {  // the engines that sit in an engine pod, unlike retro engines
    return type == SDSH_ENGINE || type == SDSH_BOOSTER;
}

void hwshdm_destroy_components_of_type(HWSHT_ship& ship, int32_t type) {
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship))
        if (type == HWSHDM_EVERY_TYPE || comp.type == uint32_t(type)) destroy(comp);
}

// An engine pod is a cowling with engines inside. In a ship's list of components, the engines of a pod come
// first, then its cowling, then the mounting or wing that carries the pod. So the next three functions search
// the list backwards to find what belongs to a component.

static void hwshdm_destroy_cowling_engines(SDSHT_ship_comp* comps, int cowling) {
    for (int i = cowling - 1; i >= 0 && comps[i].type != SDSH_COWLING; --i)
        if (is_pod_engine(comps[i].type)) destroy(comps[i]);
}

static void hwshdm_destroy_mounting_parts(SDSHT_ship_comp* comps, int mounting) {
    for (int i = mounting - 1; i >= 0 && comps[i].type != SDSH_ENGINE_MOUNTING; --i)
        if (is_pod_engine(comps[i].type) || comps[i].type == SDSH_COWLING) destroy(comps[i]);
}

// If the wing has no engines, this destroys the nearest pod before it in the list, which hangs on another
// component.
static void hwshdm_destroy_wing_engines(SDSHT_ship_comp* comps, int wing) {
    int cowlings = 0;
    for (int i = wing - 1; i >= 0; --i) {
        // The second cowling belongs to another pod.
        if (comps[i].type == SDSH_COWLING && ++cowlings == 2) return;
        if (is_pod_engine(comps[i].type) || comps[i].type == SDSH_COWLING) destroy(comps[i]);
    }
}

// The workshop repairs the pod of another component even if the wing is still missing. So on the player's
// ship, a wing may destroy such a pod only when it breaks off, not again at each later hit. Other ships are
// always repaired completely, and in distant fights their wings break off without SDSH_EXPLODING.
static bool takes_pod_along(const HWSHT_ship& ship, int wing) {
    const bool breaks_off = ship.ship.comps[wing].damage == SDSH_EXPLODING;
    return breaks_off || !hwsh_is_player(ship);
}

// A weapon is lost if one of two components is destroyed: its visible gun (`weapon_comp`), or the component
// that carries its mount (`hull_comp`).
static void remove_lost_weapons(HWSHT_ship& ship) {
    SDSHT_ship_comp* comps = ship.ship.comps;
    const auto exists = [](int comp) { return comp >= 0 && comp < SDSH_MAX_COMPS; };
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
        SDSHWPT_weapon_pos& mount = ship.ship.mounts[i];
        if (mount.weapon == -1 || !exists(mount.hull_comp)) continue;
        const bool has_comp = exists(mount.weapon_comp);
        if (!hwshdm_is_destroyed(comps[mount.hull_comp]) &&
            !(has_comp && hwshdm_is_destroyed(comps[mount.weapon_comp])))
            continue;
        mount.weapon = -1;
        ship.turret_targets[i] = {-1, -1};  // the turret has no target
        if (has_comp) destroy(comps[mount.weapon_comp]);
    }
}

void hwshdm_propagate_destruction(HWSHT_ship& ship) {
    SDSHT_ship_comp* comps = ship.ship.comps;
    for (int i = 0; i < int(ship.ship.comp_count); ++i) {
        if (!hwshdm_is_destroyed(comps[i])) continue;
        const uint32_t type = comps[i].type;
        for (const Joint& joint : JOINTS)
            if (joint.parent == type) hwshdm_destroy_components_of_type(ship, int32_t(joint.child));
        if (type == SDSH_FUSELAGE) hwshdm_destroy_components_of_type(ship, HWSHDM_EVERY_TYPE);
        if (type == SDSH_COWLING) hwshdm_destroy_cowling_engines(comps, i);
        if (type == SDSH_ENGINE_MOUNTING) hwshdm_destroy_mounting_parts(comps, i);
        if (is_wing_or_rotor(type) && takes_pod_along(ship, i)) hwshdm_destroy_wing_engines(comps, i);
    }
    remove_lost_weapons(ship);
}

static bool is_first_of_type_destroyed(std::span<const SDSHT_ship_comp> comps, uint32_t type) {
    const auto first = std::ranges::find(comps, type, &SDSHT_ship_comp::type);
    return first != comps.end() && hwshdm_is_destroyed(*first);
}

static bool is_any_parent_destroyed(std::span<const SDSHT_ship_comp> comps, uint32_t type) {
    for (const Joint& joint : JOINTS) {
        if (joint.child != type || !joint.parent_first) continue;
        for (const SDSHT_ship_comp& comp : comps)
            if (comp.type == joint.parent && hwshdm_is_destroyed(comp)) return true;
    }
    return false;
}

bool hwshdm_det_parent_destroyed(const HWSHT_ship& ship, int comp) {
    const auto comps = sdsh_comps(ship.ship), later = comps.subspan(size_t(comp) + 1);
    const uint32_t type = comps[size_t(comp)].type;
    // A pod's engines are listed before the cowling around them: this is the next cowling in the list.
    if (is_pod_engine(type)) return is_first_of_type_destroyed(later, SDSH_COWLING);
    if (type != SDSH_COWLING) return is_any_parent_destroyed(comps, type);
    // The cowling is carried by a wing or rotor directly after it in the list, or by the next mounting. A
    // destroyed mounting counts even if a wing carries the cowling.
    const bool on_destroyed_wing =
        !later.empty() && is_wing_or_rotor(later[0].type) && hwshdm_is_destroyed(later[0]);
    return on_destroyed_wing || is_first_of_type_destroyed(later, SDSH_ENGINE_MOUNTING);
}

// ---- what a damaged ship can still do

// For simplicity, legs and wings count as if they weren't turned.
static float det_remaining_radius(const SDSHT_ship& design) {
    double farthest = 0;
    for (const SDSHT_ship_comp& comp : sdsh_comps(design)) {
        if (comp.type >= SDSH_FLAME || hwshdm_is_destroyed(comp)) continue;  // flames aren't solid
        const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh));
        for (int i = 0; model && i < model->vertex_count; ++i) {
            const D3DT_vertex& v = model->vertices[i];
            const MTT_vector point = comp.position + MTT_vector{v.x, v.y, v.z};
            farthest = std::max(farthest, mt_dot_product(point, point));
        }
    }
    return float(sqrt(farthest));
}

namespace {
struct Condition {  // what is left of a ship
    // How many components of each type the ship has, and how many of these are destroyed. Weapons don't
    // count.
    uint8_t present[SDSH_LIGHT_CANNON] = {}, destroyed[SDSH_LIGHT_CANNON] = {};
    bool explodes = false;  // components are about to explode
    bool has_wings = false, has_lost_wing = false;
};
}  // namespace

static uint32_t det_percent(const Condition& condition, uint32_t type) {
    const auto &present = condition.present, &destroyed = condition.destroyed;
    return present[type] ? uint32_t((present[type] - destroyed[type]) * 100 / present[type]) : 0;
}

// The damage of all components is added up in damage_total and damage_limit.
static Condition count_components(HWSHT_ship& ship) {
    Condition condition;
    ship.damage_total = ship.damage_limit = 0;
    for (const SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) {
        const bool gone = hwshdm_is_destroyed(comp);
        condition.explodes |= comp.damage == SDSH_EXPLODING;
        ship.damage_total += gone ? comp.damage_limit : comp.damage;
        ship.damage_limit += comp.damage_limit;
        if (comp.type >= SDSH_LIGHT_CANNON) continue;  // a weapon or a flame
        ++condition.present[comp.type];
        condition.destroyed[comp.type] += gone;
        // The small wing on a fin doesn't count, because it doesn't carry the ship.
        if (!is_wing_or_rotor(comp.type) || comp.type == SDSH_FIN_WING) continue;
        condition.has_wings = true;
        condition.has_lost_wing |= gone;
    }
    return condition;
}

void hwshdm_assess_components(HWSHT_ship& ship) {
    const Condition condition = count_components(ship);
    const auto &present = condition.present, &destroyed = condition.destroyed;
    ship.retro_percent = det_percent(condition, SDSH_RETRO);
    ship.engine_percent = det_percent(condition, SDSH_ENGINE);
    ship.booster_percent = det_percent(condition, SDSH_BOOSTER);
    constexpr uint32_t LEAST_PERCENT = 30;  // with fewer working engines and boosters, the ship is disabled
    ship.wrecked = destroyed[SDSH_FUSELAGE] != 0;
    ship.disabled = destroyed[SDSH_COCKPIT] || destroyed[SDSH_BRIDGE] ||
                    (ship.engine_percent < LEAST_PERCENT && ship.booster_percent < LEAST_PERCENT);

    // Only ships that can land count as ships with legs and wings. Ships of these three formats are too
    // large.
    const bool too_large = ship.format & (HWSH_LARGE_FREIGHTER | HWSH_HUMAN_WARSHIP | HWSH_ALIEN_WARSHIP);
    ship.has_legs = !too_large && (present[SDSH_FRONT_UPPER_LEG] || present[SDSH_REAR_UPPER_LEG]);
    ship.legs_ok = ship.has_legs && !destroyed[SDSH_FRONT_LOWER_LEG] && !destroyed[SDSH_REAR_LOWER_LEG];
    ship.has_wings = ship.has_legs && condition.has_wings;
    ship.wings_ok = ship.has_wings && !condition.has_lost_wing;
    if (condition.explodes) ship.radius = det_remaining_radius(ship.ship);
}

void hwshdm_assess_repairs(HWSHT_ship& ship) {
    hwshdm_assess_components(ship);
    const bool whole = std::ranges::none_of(sdsh_comps(ship.ship), [](const SDSHT_ship_comp& comp) {
        return comp.type < SDSH_LIGHT_CANNON && hwshdm_is_destroyed(comp);
    });
    ship.radius = whole ? ship.ship.size : det_remaining_radius(ship.ship);
}
