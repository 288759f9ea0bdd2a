#include "scenes/traffic.h"

#include "scenes/game.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "base/options.h"
#include "galaxy/jump.h"
#include "player/command_results.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target_lists.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_station.h"
#include "world/world.h"

static void run_undrawn_frame() {
    sc_screen_mode = SC_BLANK;
    scene_run_frames(1);
    sc_screen_mode = sc_det_docked_screen_mode();  // in spite of its name, also the right screen in flight
}

void scene_visit_system(int star) {
    op_user_options.passive_aliens = op_user_options.passive_pirates = 1;
    run_undrawn_frame();   // sets the date, on which the offers of contracts depend
    sl_entry_seconds = 0;  // decides where the bodies stand: always at the same places
    sl_jump_to_solar_system(star, SL_VISIT, sl_entry_seconds);
    hwsh_player().speed = hwsh_player().acceleration = 0;
    hwshin_incidents_off = false;
    hwshin_restart_incident_clock();
}

// ---- watching the other ships

namespace {
// What a ship was doing in the last tick.
struct Seen {
    std::string registration;  // shows whether a new ship has taken the slot; empty: the slot was free
    int purpose, mode;
    int leg;   // for a trader: 0 or 1, the end of the route to which the ship was flying
    int stay;  // number of ticks since purpose or mode have changed
};
}  // namespace

static void count_events(const HWSHT_ship& ship, const Seen& last, Scene_census& census) {
    const bool is_new = last.registration != ship.registration;  // a new ship in the same slot
    // A destroyed ship can exist for some more ticks, but is counted only once.
    if (ship.mode == HWSH_DESTROYED)
        census.kills += is_new || last.mode != ship.mode || last.purpose != ship.purpose;
    if (is_new) return;
    census.dockings += last.mode == HWSH_DOCK_ENTERING && ship.mode == HWSH_DOCKED;
    census.wrecks += last.purpose != HWSH_WRECK && ship.purpose == HWSH_WRECK;
    // A trader flies to and fro between the two ends of its route. When it has traded at one end, `leg`
    // changes to the other.
    const bool is_trader = ship.purpose >= HWSH_SYSTEM_TRADE && ship.purpose <= HWSH_LOCAL_TRADE;
    census.trades += is_trader && last.purpose == ship.purpose && last.leg != ship.leg;
}

// `seen` is what the ship did in the last tick, and becomes what the ship is doing now.
static void count_in_group(const HWSHT_ship& ship, Seen& seen, Scene_census& census) {
    const bool is_unchanged =
        seen.registration == ship.registration && seen.purpose == ship.purpose && seen.mode == ship.mode;
    seen = {ship.registration, ship.purpose, ship.mode, ship.leg, is_unchanged ? seen.stay + 1 : 0};
    Scene_census::Group& group = census.groups[{ship.purpose, ship.mode}];
    ++group.now;
    group.longest_stay = std::max(group.longest_stay, seen.stay);
}

// `seen` has a record for each slot. The player's ship, in slot 0, isn't watched.
static void watch_ships(std::vector<Seen>& seen, Scene_census& census) {
    for (auto& [purpose_and_mode, group] : census.groups) group.now = 0;
    for (size_t slot = 1; slot < seen.size(); ++slot) {
        const HWSHT_ship& ship = hwsh_ships[slot];
        if (ship.object) {
            count_events(ship, seen[slot], census);
            count_in_group(ship, seen[slot], census);
        } else {
            seen[slot].registration.clear();
        }
    }
}

Scene_census scene_take_census(int ticks, void (*after_tick)(int tick)) {
    Scene_census census;
    std::vector<Seen> seen(HWSH_MAX_SHIPS);
    watch_ships(seen, census);  // what the ships are doing before the first tick
    for (int tick = 0; tick < ticks; ++tick) {
        census.milliseconds += scene_time(run_undrawn_frame);
        if (after_tick) after_tick(tick);
        watch_ships(seen, census);
    }
    census.milliseconds /= std::max(ticks, 1);
    return census;
}

// ---- docking

HWSHT_ship& scene_stand_at_station(int slot, const MTT_vector& point) {
    const HWSTT_station& station = hwst_stations[slot];
    HWSHT_ship& ship = hwsh_player();
    RNT_poly_object& o = *ship.object;
    hwshdk_release_bay(ship);
    ship.mode = HWSH_BY_HAND;
    ship.speed = ship.acceleration = 0;
    // Positions are exact only near the origin, so the origin moves to the station first.
    o.position = station.position;
    nv_centre_origin();

    MTT_vector offset = mt_scale_vector(point, station.radius);
    mt_rotate_point(offset, station.x_angle, station.y_angle, station.z_angle);
    o.position = station.position + offset;
    o.x_angle = o.y_angle = o.z_angle = 0;
    hwmv_calc_axes(o);
    scene_take_the_controls();
    return ship;
}

MTT_vector scene_det_place_at_station(const HWSHT_ship& ship, int slot) {
    const HWSTT_station& station = hwst_stations[slot];
    MTT_vector place = ship.object->position - station.position;
    mt_unrotate_point(place, station.x_angle, station.y_angle, station.z_angle);
    return place;
}

// Returns -1 if it takes too long.
static int count_ticks_until(uint8_t mode) {
    for (int ticks = 0; ticks < 20'000; ++ticks) {
        if (hwsh_player().mode == mode) return ticks;
        sc_move_objects();
    }
    return -1;
}

Scene_docking scene_dock_and_launch(int station, const MTT_vector& point) {
    HWSHT_ship& ship = scene_stand_at_station(station, point);
    Scene_docking docking = {};
    docking.answer = hwshdk_request_docking(ship);
    if (docking.answer != SC_SUCCESS) return docking;
    docking.bay = ship.bay;
    docking.ticks_in = count_ticks_until(HWSH_DOCKED);
    docking.place = scene_det_place_at_station(ship, station);
    hwshdk_launch_ship(ship);
    docking.ticks_out = count_ticks_until(HWSH_BY_HAND);
    return docking;
}

// ---- damage

void scene_destroy_components(HWSHT_ship& ship, std::span<const int> comps) {
    for (const int number : comps) {
        SDSHT_ship_comp& comp = ship.ship.comps[number];
        hwshdm_damage_component(comp, comp.damage_limit);
        // These are the steps of hwshdm_process_damage that don't make the ship a wreck or destroy it.
        hwshdm_propagate_destruction(ship);
        hwshdm_assess_components(ship);
        hwshdm_explode_components(ship);
    }
}
