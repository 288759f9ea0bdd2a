// Which components hang on which, and what a ship can still do without those that are destroyed.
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
        if (comp.type >= SDSH_FLAME || hwshdm_is_destroyed(comp)) continue;
        const MTT_vector way = point - hwsh_det_world_point(ship, comp.position);
        if (std::max({fabsf(way.x), fabsf(way.y), fabsf(way.z)}) >= comp.radius) continue;
        hwshdm_damage_component(comp, uint16_t(damage));
        reached = true;
    }
    return reached;
}

// ---- what hangs on what

namespace {
// Every child goes with any parent of that type.
struct Joint {
    uint32_t parent, child;
    bool holds_repair;  // the child can't be repaired before the parent
};
}  // namespace
// clang-format off
static constexpr Joint JOINTS[] = {
    {SDSH_NECK,              SDSH_COCKPIT,           true},
    {SDSH_NECK,              SDSH_BRIDGE,            false},
    {SDSH_COCKPIT,           SDSH_BRIDGE,            false},
    {SDSH_UPPER_TAIL,        SDSH_LOWER_TAIL,        true},
    {SDSH_FRONT_UPPER_LEG,   SDSH_FRONT_LOWER_LEG,   true},
    {SDSH_FRONT_UPPER_LEG,   SDSH_FRONT_FOOT,        false},
    {SDSH_FRONT_LOWER_LEG,   SDSH_FRONT_FOOT,        true},
    {SDSH_REAR_UPPER_LEG,    SDSH_REAR_LOWER_LEG,    true},
    {SDSH_REAR_UPPER_LEG,    SDSH_REAR_FOOT,         false},
    {SDSH_REAR_LOWER_LEG,    SDSH_REAR_FOOT,         true},
    {SDSH_FIN,               SDSH_FIN_WING,          true},
    {SDSH_FLAPPING_WING,     SDSH_FLAPPING_WING + 2, true},  // a wing and its tip, right and left
    {SDSH_FLAPPING_WING + 1, SDSH_FLAPPING_WING + 3, true},
};
// clang-format on

static bool is_wing(uint32_t type) {  // or a rotor
    return type == SDSH_TOP_WING || type == SDSH_BOTTOM_WING ||
           (type >= SDSH_FIN_WING && type <= SDSH_LAST_FLAPPING_WING);
}

static bool is_pod_engine(uint32_t type) {
    return type == SDSH_ENGINE || type == SDSH_BOOSTER;
}

void hwshdm_destroy_components_of_type(HWSHT_ship& ship, int32_t type) {
    for (SDSHT_ship_comp& comp : sdsh_comps(ship.ship))
        if (type == -1 || comp.type == uint32_t(type)) destroy(comp);
}

// A pod's engines are listed before its cowling, and that before the mounting or wing that carries it. So
// these three look back from a component.
static void hwshdm_destroy_cowling_engines(SDSHT_ship_comp* comps, int cowling) {
    for (int i = cowling - 1; i >= 0 && comps[i].type != SDSH_COWLING; --i)
        if (is_pod_engine(comps[i].type)) destroy(comps[i]);
}

static void hwshdm_destroy_mounting_parts(SDSHT_ship_comp* comps, int mounting) {
    for (int i = mounting - 1; i >= 0 && comps[i].type != SDSH_ENGINE_MOUNTING; --i)
        if (is_pod_engine(comps[i].type) || comps[i].type == SDSH_COWLING) destroy(comps[i]);
}

static void hwshdm_destroy_wing_engines(SDSHT_ship_comp* comps, int wing) {
    int cowlings = 0;
    for (int i = wing - 1; i >= 0; --i) {
        if (comps[i].type == SDSH_COWLING && ++cowlings == 2) return;
        if (is_pod_engine(comps[i].type) || comps[i].type == SDSH_COWLING) destroy(comps[i]);
    }
}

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
        ship.turret_targets[i] = {-1, -1};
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
        if (type == SDSH_FUSELAGE) hwshdm_destroy_components_of_type(ship, -1);
        if (type == SDSH_COWLING) hwshdm_destroy_cowling_engines(comps, i);
        if (type == SDSH_ENGINE_MOUNTING) hwshdm_destroy_mounting_parts(comps, i);
        if (is_wing(type)) hwshdm_destroy_wing_engines(comps, i);
    }
    remove_lost_weapons(ship);
}

bool hwshdm_det_parent_destroyed(const HWSHT_ship& ship, int comp) {
    const auto comps = sdsh_comps(ship.ship), later = comps.subspan(size_t(comp) + 1);
    const auto next_is_destroyed = [later](uint32_t type) {
        const auto next = std::ranges::find(later, type, &SDSHT_ship_comp::type);
        return next != later.end() && hwshdm_is_destroyed(*next);
    };
    const uint32_t type = comps[size_t(comp)].type;
    if (is_pod_engine(type)) return next_is_destroyed(SDSH_COWLING);
    if (type == SDSH_COWLING)
        return next_is_destroyed(SDSH_ENGINE_MOUNTING) ||
               (!later.empty() && is_wing(later[0].type) && hwshdm_is_destroyed(later[0]));
    for (const Joint& joint : JOINTS) {
        if (joint.child != type || !joint.holds_repair) continue;
        for (const SDSHT_ship_comp& other : comps)
            if (other.type == joint.parent && hwshdm_is_destroyed(other)) return true;
    }
    return false;
}

// ---- what still works

// Of what is left. Legs and wings count as they lie in their models, however they are turned.
static float det_extent(const SDSHT_ship& design) {
    double farthest = 0;
    for (const SDSHT_ship_comp& comp : sdsh_comps(design)) {
        if (comp.type >= SDSH_FLAME || hwshdm_is_destroyed(comp)) continue;
        const INT_d3d_poly_def* model = sp_find_model(uint16_t(comp.mesh));
        for (int i = 0; model && i < model->vertex_count; ++i) {
            const D3DT_vertex& v = model->vertices[i];
            const MTT_vector point = comp.position + MTT_vector{v.x, v.y, v.z};
            farthest = std::max(farthest, mt_dot_product(point, point));
        }
    }
    return float(sqrt(farthest));
}

void hwshdm_assess_components(HWSHT_ship& ship) {
    uint8_t present[SDSH_LIGHT_CANNON] = {}, destroyed[SDSH_LIGHT_CANNON] = {};  // by type
    bool explodes = false, wings = false, wing_lost = false;
    ship.damage_total = ship.damage_limit = 0;
    for (const SDSHT_ship_comp& comp : sdsh_comps(ship.ship)) {
        const bool gone = hwshdm_is_destroyed(comp);
        explodes |= comp.damage == SDSH_EXPLODING;
        ship.damage_total += gone ? comp.damage_limit : comp.damage;
        ship.damage_limit += comp.damage_limit;
        if (comp.type >= SDSH_LIGHT_CANNON) continue;
        ++present[comp.type];
        destroyed[comp.type] += gone;
        if (!is_wing(comp.type) || comp.type == SDSH_FIN_WING) continue;  // that one carries nothing
        wings = true;
        wing_lost |= gone;
    }
    const auto percent = [&](uint32_t type) {
        return present[type] ? uint32_t((present[type] - destroyed[type]) * 100 / present[type]) : 0;
    };
    ship.retro_percent = percent(SDSH_RETRO);
    ship.engine_percent = percent(SDSH_ENGINE);
    ship.booster_percent = percent(SDSH_BOOSTER);
    constexpr uint32_t LEAST_PERCENT = 30;
    ship.wrecked = destroyed[SDSH_FUSELAGE] != 0;
    ship.disabled = destroyed[SDSH_COCKPIT] || destroyed[SDSH_BRIDGE] ||
                    (ship.engine_percent < LEAST_PERCENT && ship.booster_percent < LEAST_PERCENT);

    const bool too_large = ship.format & (HWSH_LARGE_FREIGHTER | HWSH_HUMAN_WARSHIP | HWSH_ALIEN_WARSHIP);
    ship.has_legs = !too_large && (present[SDSH_FRONT_UPPER_LEG] || present[SDSH_REAR_UPPER_LEG]);
    ship.legs_ok = ship.has_legs && !destroyed[SDSH_FRONT_LOWER_LEG] && !destroyed[SDSH_REAR_LOWER_LEG];
    ship.has_wings = ship.has_legs && wings;
    ship.wings_ok = ship.has_wings && !wing_lost;
    if (explodes) ship.radius = det_extent(ship.ship);
}

void hwshdm_assess_repairs(HWSHT_ship& ship) {
    hwshdm_assess_components(ship);
    const bool whole = std::ranges::none_of(sdsh_comps(ship.ship), [](const SDSHT_ship_comp& comp) {
        return comp.type < SDSH_LIGHT_CANNON && hwshdm_is_destroyed(comp);
    });
    ship.radius = whole ? ship.ship.size : det_extent(ship.ship);
}
