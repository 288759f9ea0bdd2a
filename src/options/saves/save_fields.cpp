// save_fields.cpp: which variable of the game belongs to which field of a saved game. The same lists of
// fields serve for saving and for loading.
#include <algorithm>
#include <type_traits>

#include "career/contracts/employment.h"
#include "dock/dock.h"
#include "galaxy/jump.h"
#include "galaxy/population.h"
#include "options/saves/saves_local.h"
#include "player/navigation.h"
#include "player/screen_mode.h"
#include "screens/flight/tactical.h"
#include "screens/information/info.h"
#include "screens/screen_win.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_squadron.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map_win.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"

// Copies one field or array: `live`, from the running game, into `saved` when saving, and back when loading.
template <typename Saved, typename Live>
static void copy(SVT_direction direction, Saved& saved, Live& live) {
    if constexpr (std::is_array_v<Saved>) {
        static_assert(std::extent_v<Saved> == std::extent_v<Live>);
        for (size_t i = 0; i < std::extent_v<Saved>; ++i) copy(direction, saved[i], live[i]);
    } else if (direction == SV_SAVING) {
        saved = Saved(live);
    } else {
        live = Live(saved);
    }
}

// Copies a field that has the same name in `saved` and in `live`.
#define COPY(field) copy(direction, saved.field, live.field)

void sv_copy_game_state(SVT_direction direction, SVT_game_state& saved) {
    // A saved game holds how many ships of these roles the system had when the player arrived. The order of
    // the roles must never change.
    constexpr int ROLES[] = {HWSH_ROLE_FOR_SALE,       HWSH_ROLE_SYSTEM_TRADE, HWSH_ROLE_LOCAL_TRADE,
                             HWSH_ROLE_GALACTIC_TRADE, HWSH_ROLE_POLICE,       HWSH_ROLE_PIRATE,
                             HWSH_ROLE_RAIDER,         HWSH_ROLE_NAVY,         HWSH_ROLE_ALIEN_NAVY};
    static int32_t turret_row;  // not used: only kept for the next saved game
    copy(direction, saved.planet, nv_local_planet);
    copy(direction, saved.screen_mode, sc_screen_mode);
    copy(direction, saved.origin_offset, nv_origin_offset);
    copy(direction, saved.origin_reference, nv_origin_reference);
    copy(direction, saved.ship_tick, hwshmv_ship_tick);
    copy(direction, saved.far_cursor, hwshmv_far_cursor);
    copy(direction, saved.altitude_cursor, hwshmv_altitude_cursor);
    copy(direction, saved.tactical_pitch, scwn_tactical_pitch);
    copy(direction, saved.tactical_yaw, scwn_tactical_yaw);
    copy(direction, saved.tactical_distance, scwn_tactical_distance);
    copy(direction, saved.tactical_steering, scwn_tactical_steering);
    copy(direction, saved.turret_row, turret_row);
    copy(direction, saved.entry_seconds, sl_entry_seconds);
    for (size_t i = 0; i < std::size(ROLES); ++i)
        copy(direction, saved.ship_counts[i], sl_sys_ship_counts[ROLES[i]]);
}

void sv_copy_career(SVT_direction direction, SVT_save_header& saved, HWSHT_ship& ship) {
    copy(direction, saved.police_points, mi_find_employment(ship, MI_POLICE)[MI_POINTS]);
    copy(direction, saved.navy_points, mi_find_employment(ship, MI_NAVY)[MI_POINTS]);
    for (int i = HWSH_SHIPS_DESTROYED; i < HWSH_HISTORY; ++i)
        copy(direction, saved.statistics[i - HWSH_SHIPS_DESTROYED], ship.history[i]);
}

static void copy_object(SVT_direction direction, SVT_saved_object& saved, RNT_poly_object& live) {
    COPY(position), COPY(scale);
    COPY(x_angle), COPY(y_angle), COPY(z_angle);
    COPY(world_z), COPY(world_yz), COPY(heading);
}

void sv_copy_ship(SVT_direction direction, SVT_saved_ship& saved, HWSHT_ship& live) {
    constexpr int REGISTRATION = 37;  // characters of a registration in a saved game, with the 0 at the end
    COPY(index), COPY(format), COPY(design), COPY(user);
    for (int i = 0; i < REGISTRATION; ++i) COPY(registration[i]);
    copy(direction, saved.skin, live.ship.skin);
    copy_object(direction, saved.object, *live.object);

    COPY(move_tick), COPY(elapsed_ticks);
    COPY(last_speed), COPY(speed), COPY(acceleration), COPY(max_speed), COPY(max_acceleration);
    COPY(altitude), COPY(surface_face);
    COPY(land_height), COPY(land_normal), COPY(land_gear_reach), COPY(land_point), COPY(land_flag);
    COPY(land_settlement), COPY(land_planet), COPY(land_stage);
    copy(direction, saved.front_legs_angle, live.ship.front_legs.angle);
    copy(direction, saved.rear_legs_angle, live.ship.rear_legs.angle);

    COPY(weapon_grade), COPY(gun_heat), COPY(aim_distance), COPY(shield), COPY(surface_area);
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) COPY(turret_targets[i].kind), COPY(turret_targets[i].ship);
    COPY(cash), COPY(cargo_mass);
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i)
            copy(direction, saved.goods[EC_GROUP[group].first + i], hwsh_find_goods(live, group)[i]);

    COPY(mode), COPY(mode_ticks), COPY(mode_limit), COPY(attack_phase);
    COPY(nav_stage), COPY(nav_stop), COPY(dest_kind), COPY(dest_id);
    COPY(dest_point), COPY(waypoint), COPY(arrival_radius);
    COPY(purpose), COPY(first_purpose), COPY(leg);
    COPY(order_a_kind), COPY(order_a_id), COPY(order_b_kind), COPY(order_b_id);
    COPY(wreck_timer), COPY(player_distance), COPY(far), COPY(attacker_count), COPY(missile_timer);
    COPY(mission_id), COPY(mission_target), COPY(station), COPY(bay);
    COPY(tractor), COPY(lights_angle), COPY(leader), COPY(formation_offset), COPY(radius);

    COPY(offences), COPY(common_assault), COPY(police_assault);
    COPY(piracy), COPY(murder), COPY(police_murder), COPY(crime_status), COPY(end_stated);
    COPY(history);
}

void sv_copy_fittings(SVT_direction direction, SVT_saved_ship& saved, HWSHT_ship& live) {
    COPY(missile_rack_count), COPY(missile_racks);
    copy(direction, saved.mounts, live.ship.mounts);
    for (int i = 0; i < SDSH_MAX_COMPS; ++i) {
        copy(direction, saved.comps[i].damage, live.ship.comps[i].damage);
        copy(direction, saved.comps[i].damage_limit, live.ship.comps[i].damage_limit);
    }
}

bool sv_has_target(uint8_t attack_phase) {
    return attack_phase == HWSHCB_APPROACH ||
           (attack_phase >= HWSHCB_CLOSE_IN && attack_phase <= HWSHCB_RUN_OUT);
}

bool sv_has_other_target(uint8_t attack_phase) {
    return attack_phase == HWSHCB_MINING || attack_phase == HWSHCB_OTHER_TARGET;
}

void sv_copy_missile(SVT_direction direction, SVT_saved_missile& saved, HWMST_missile& live) {
    copy_object(direction, saved.object, live.object);
    COPY(speed), COPY(state), COPY(target_type), COPY(at_outlaw), COPY(target), COPY(age);
}

void sv_copy_planet(SVT_direction direction, SVT_saved_planet& saved, PLT_planet& live) {
    if (live.object) copy(direction, saved.position, live.object->position);
    if (live.atmos_object) copy(direction, saved.atmos_position, live.atmos_object->position);
    COPY(spin_angle), COPY(orbit_angle), COPY(market);
    for (int i = 0; i < PL_MAX_SETTLEMENTS; ++i) COPY(cities[i].market);
}

void sv_copy_squadron_ship(SVT_direction direction, SVT_saved_squadron_ship& saved,
                           HWSHSQLT_squadron_ship& live) {
    COPY(ship_index), COPY(status), COPY(saved_purpose), COPY(selected);
}

void sv_copy_debris(SVT_direction direction, SVT_saved_debris& saved, HWEXT_debris& live) {
    COPY(type), COPY(radius), COPY(strength), COPY(age), COPY(travelled), COPY(altitude), COPY(planet);
    copy(direction, saved.position, live.object.position);
    copy(direction, saved.group, live.cargo.group);
    copy(direction, saved.item, live.cargo.item);
    copy(direction, saved.tons_per_unit, live.cargo.tons_per_unit);
    copy(direction, saved.units, live.cargo.units);
    copy(direction, saved.capacity, live.cargo.capacity);
    COPY(start_speeds);
    for (int i = 0; i < 2; ++i) {
        HWEXT_motion& motion = i == 0 ? live.thrown : live.drift;
        copy(direction, saved.directions[i], motion.direction);
        copy(direction, saved.speeds[i], motion.speed);
        copy(direction, saved.top_speeds[i], motion.top_speed);
        copy(direction, saved.changes[i], motion.acceleration);
    }
    // How the collector beam of a ship pulls the piece in
    COPY(pull_state), COPY(pull_tick), COPY(pull_time), COPY(collector_mount);
    COPY(pull_direction), COPY(pull_angles), COPY(pull_distance);
}

WNT_win* sv_find_window_list(int list) {
    WNT_win* const any_window[SV_WINDOW_LISTS] = {scwn_radar_win, dc_main_win, glwn_system_win,
                                                  slmpwn_system_win, in_option_win};
    WNT_win* first = any_window[list];
    while (first->previous) first = first->previous;
    return first;
}
