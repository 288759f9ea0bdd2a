#include "weapons/collectors.h"

#include <cstdlib>

#include "device/sound/sound_fx.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_combat.h"
#include "weapons/guns/guns.h"

bool hwex_det_collector_can_take(int collector_row, uint32_t debris_type) {
    if (collector_row < 0 || collector_row >= HWGNBM_BEAM_COUNT ||
        debris_type - HWEX_HUMAN_CONTAINER >= HWEX_DEBRIS_TYPES)
        return false;
    const HWGNBMT_beam_def& collector = hwgnbm_beam_defs[collector_row];
    return collector.kind == HWGN_COLLECTOR &&
           hwex_det_capacity(debris_type) <=
               hwex_det_capacity(HWEX_HUMAN_CONTAINER + uint32_t(collector.size_class));
}

static bool is_working_collector(const HWSHT_ship& ship, int mount_index) {
    if (mount_index < 0 || mount_index >= SDSH_MAX_MOUNTS || hwsh_is_in_port(ship.mode)) return false;
    const SDSHWPT_weapon_pos& mount = ship.ship.mounts[mount_index];
    return hwgn_is_heavy(mount) && hwgn_det_weapon_kind(mount) == HWGN_COLLECTOR &&
           hwgn_mount_works(ship, mount);
}

static float det_reach(const HWSHT_ship& ship, int mount) {
    return float(hwgnbm_beam_defs[ship.ship.mounts[mount].weapon].life_or_reach);
}

static bool fits_into_hold(const HWSHT_ship& ship, const HWEXT_cargo& cargo) {
    return int64_t(cargo.tons_per_unit) * cargo.units <= int64_t(ship.ship.cargo_capacity) - ship.cargo_mass;
}

// Returns the piece of debris in this slot if the collector can take it, at whatever distance, otherwise
// null.
static HWEXT_debris* find_collectable(const HWSHT_ship& ship, int mount, int32_t slot) {
    if (slot < 0 || slot >= HWEX_MAX_DEBRIS) return nullptr;
    HWEXT_debris& debris = hwex_debris[slot];
    const bool takes = hwex_det_collector_can_take(ship.ship.mounts[mount].weapon, debris.type);
    return takes && !debris.pull_state && fits_into_hold(ship, debris.cargo) ? &debris : nullptr;
}

// ---- pulling debris in

// Makes the collector pull in this piece, if the piece lies in the collector's cone: within 45 degrees of the
// direction halfway between ahead and down.
static void grab(HWSHT_ship& ship, int mount, HWEXT_debris& debris) {
    constexpr MTT_vector CONE_AXIS = {0, 0.707107f, 0.707107f};
    constexpr double CONE_COSINE = 0.7;
    const RNT_poly_object& o = *ship.object;
    const MTT_vector from = hwsh_det_world_point(ship, ship.ship.mounts[mount].position);
    MTT_vector direction = hwmv_det_direction(from, debris.object.position);
    mt_unrotate_point(direction, o.x_angle, o.y_angle, o.z_angle);
    if (mt_dot_product(direction, CONE_AXIS) <= CONE_COSINE) return;

    debris.pull_state = 1;
    debris.collector = &ship;
    debris.collector_mount = mount;
    debris.pull_tick = 0;
    debris.pull_time = 60;
    debris.pull_distance = float(mt_det_distance(from, debris.object.position));
    debris.pull_direction = direction;
    // Nothing reads these angles, but saved games contain them.
    mt_det_vector_angles(direction, nullptr, debris.pull_angles[0], debris.pull_angles[1],
                         debris.pull_angles[2]);
    sx_create_sfx(SX_COLLECTOR, SX_FIXED, SX_NO_OWNER, o.position, o.heading);
}

void hwex_operate_debris_beam(HWSHT_ship& ship, int mount) {
    if (!is_working_collector(ship, mount)) return;
    for (const HWSHT_debris_contact& near : ship.near_debris)
        if (HWEXT_debris* debris = find_collectable(ship, mount, near.debris);
            debris && near.distance < det_reach(ship, mount))
            grab(ship, mount, *debris);
}

void hwex_operate_debris_beams(HWSHT_ship& ship) {
    if (ship.far || ship.near_debris[0].debris == -1) return;  // distant ships list no debris
    for (int mount = 0; mount < SDSH_MAX_MOUNTS; ++mount) hwex_operate_debris_beam(ship, mount);
}

// Always returns false, so that hwex_pull_debris can return this result.
static bool let_go(HWEXT_debris& debris) {
    debris.pull_state = 0;
    debris.collector = nullptr;
    return false;
}

bool hwex_pull_debris(HWEXT_debris& debris) {
    HWSHT_ship* ship = debris.collector;
    if (!ship || !ship->object || !is_working_collector(*ship, debris.collector_mount)) return let_go(debris);
    const double distance_left =
        double(debris.pull_time - debris.pull_tick) / debris.pull_time * debris.pull_distance;
    // The piece stays in the same direction in the ship's frame. So if the ship turns, the piece swings
    // around with it.
    const MTT_vector& mount = ship->ship.mounts[debris.collector_mount].position;
    debris.object.position =
        hwsh_det_world_point(*ship, mt_add_vector(mount, debris.pull_direction, distance_left));
    if (++debris.pull_tick < debris.pull_time) return true;

    // The piece has arrived. The hold may have been filled in the meantime.
    ship->cargo_mass = hwsh_det_cargo_mass(*ship);
    if (!fits_into_hold(*ship, debris.cargo)) return let_go(debris);
    if (int32_t* count = hwex_find_hold_count(*ship, debris.cargo.group, debris.cargo.item))
        *count += int32_t(debris.cargo.units);
    ship->cargo_mass = hwsh_det_cargo_mass(*ship);
    hwex_delete_debris(int(debris.slot));
    return true;
}

// ---- pirates and alien raiders, which fly to debris to collect it

bool hwex_det_debris_target(HWSHT_ship& ship) {
    constexpr float FARTHEST = 10'000;
    const int mount = hwsh_find_debris_collector(ship);
    if (!is_working_collector(ship, mount)) return false;
    for (const HWSHT_debris_contact& near : ship.near_debris) {
        const HWEXT_debris* debris = find_collectable(ship, mount, near.debris);
        // Debris with a planet is falling to the ground.
        if (!debris || near.distance >= FARTHEST || debris->planet != -1) continue;
        ship.order_b_kind = HWSH_TO_DEBRIS;
        ship.order_b_id = near.debris;
        return true;
    }
    return false;
}

// Flies the ship one tick towards a point just above the piece of debris, so that the piece gets into the
// cone of the collector. Returns the ship's distance from this point.
static float fly_over(HWSHT_ship& ship, const HWEXT_debris& debris, float reach) {
    constexpr int32_t IN_LINE = 10'000;  // thousandths of a degree
    const RNT_poly_object& o = *ship.object;
    MTT_vector above = {0, -0.2f * reach, 0};  // in the ship's frame, where y points down
    mt_rotate_point(above, o.x_angle, o.y_angle, o.z_angle);
    const HWMVT_aim aim = hwmv_steer_to(ship, debris.object.position + above);
    // When the point lies ahead, the ship also rolls until its top points up (y is down).
    if (abs(aim.x_angle) < IN_LINE && abs(aim.y_angle) < IN_LINE) hwmv_turn_to_vector(ship, {0, -1, 0});
    hwshmv_check_low_altitude(ship);  // keeps the ship from hitting the ground
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
    return aim.distance;
}

// Returns null if the ship can't collect the piece any more.
static const HWEXT_debris* find_chosen_debris(const HWSHT_ship& ship, int mount) {
    if (ship.order_b_kind != HWSH_TO_DEBRIS || !is_working_collector(ship, mount)) return nullptr;
    return find_collectable(ship, mount, ship.order_b_id);
}

void hwex_attack_debris(HWSHT_ship& ship) {
    constexpr float NEAR_STATION = 1.3f;  // distance / (radius of ship + radius of station)
    constexpr uint32_t FIGHTS_FROM = 10;  // per cent of damage
    if (hwshcb_fight_back(ship, FIGHTS_FROM)) return;
    if (ship.near_station != -1 && ship.near_station_ratio < NEAR_STATION) {
        ship.mode = HWSH_AVOIDING_STATION;
        return;
    }
    const int mount = hwsh_find_debris_collector(ship);
    const HWEXT_debris* debris = find_chosen_debris(ship, mount);
    if (!debris) {
        ship.mode = HWSH_ENDED;
        return;
    }
    const float reach = det_reach(ship, mount);
    const float distance = fly_over(ship, *debris, reach);
    if (distance >= 2 * reach) return;  // surely out of the collector's reach
    hwex_operate_debris_beam(ship, mount);
    if (debris->pull_state) ship.mode = HWSH_ENDED;
}
