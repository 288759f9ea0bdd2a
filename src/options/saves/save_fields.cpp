// save_fields.cpp: which field of the world is which field of a saved game. One list serves both ways.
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

template <typename Saved, typename Live>
static void carry(SVT_way way, Saved& saved, Live& live) {
    if constexpr (std::is_array_v<Saved>) {
        static_assert(std::extent_v<Saved> == std::extent_v<Live>);
        for (size_t i = 0; i < std::extent_v<Saved>; ++i) carry(way, saved[i], live[i]);
    } else if (way == SV_SAVING) {
        saved = Saved(live);
    } else {
        live = Live(saved);
    }
}

// Fields that have the same name in `saved` and in `live`.
#define CARRY(field) carry(way, saved.field, live.field)

void sv_carry_game_state(SVT_way way, SVT_game_state& saved) {
    constexpr int ROLES[] = {HWSH_ROLE_FOR_SALE,       HWSH_ROLE_SYSTEM_TRADE, HWSH_ROLE_LOCAL_TRADE,
                             HWSH_ROLE_GALACTIC_TRADE, HWSH_ROLE_POLICE,       HWSH_ROLE_PIRATE,
                             HWSH_ROLE_RAIDER,         HWSH_ROLE_NAVY,         HWSH_ROLE_ALIEN_NAVY};
    static int32_t turret_row;
    carry(way, saved.planet, nv_local_planet);
    carry(way, saved.screen_mode, sc_screen_mode);
    carry(way, saved.origin_offset, nv_origin_offset);
    carry(way, saved.origin_reference, nv_origin_reference);
    carry(way, saved.ship_tick, hwshmv_ship_tick);
    carry(way, saved.far_cursor, hwshmv_far_cursor);
    carry(way, saved.altitude_cursor, hwshmv_altitude_cursor);
    carry(way, saved.tactical_pitch, scwn_tactical_pitch);
    carry(way, saved.tactical_yaw, scwn_tactical_yaw);
    carry(way, saved.tactical_distance, scwn_tactical_distance);
    carry(way, saved.tactical_steering, scwn_tactical_steering);
    carry(way, saved.turret_row, turret_row);
    carry(way, saved.entry_seconds, sl_entry_seconds);
    for (size_t i = 0; i < std::size(ROLES); ++i)
        carry(way, saved.ship_counts[i], sl_sys_ship_counts[ROLES[i]]);
}

void sv_carry_career(SVT_way way, SVT_save_header& saved, HWSHT_ship& ship) {
    carry(way, saved.police_points, mi_find_employment(ship, MI_POLICE)[MI_POINTS]);
    carry(way, saved.navy_points, mi_find_employment(ship, MI_NAVY)[MI_POINTS]);
    for (int i = HWSH_SHIPS_DESTROYED; i < HWSH_HISTORY; ++i)
        carry(way, saved.statistics[i - HWSH_SHIPS_DESTROYED], ship.history[i]);
}

static void carry_object(SVT_way way, SVT_saved_object& saved, RNT_poly_object& live) {
    CARRY(position), CARRY(scale);
    CARRY(x_angle), CARRY(y_angle), CARRY(z_angle);
    CARRY(forward), CARRY(up), CARRY(heading);
}

void sv_carry_ship(SVT_way way, SVT_saved_ship& saved, HWSHT_ship& live) {
    constexpr int REGISTRATION = 37;  // characters
    CARRY(index), CARRY(format), CARRY(design), CARRY(user);
    for (int i = 0; i < REGISTRATION; ++i) CARRY(registration[i]);
    carry(way, saved.skin, live.ship.skin);
    carry_object(way, saved.object, *live.object);

    CARRY(move_tick), CARRY(elapsed_ticks);
    CARRY(last_speed), CARRY(speed), CARRY(acceleration), CARRY(max_speed), CARRY(max_acceleration);
    CARRY(altitude), CARRY(surface_face);
    CARRY(land_height), CARRY(land_normal), CARRY(land_gear_reach), CARRY(land_point), CARRY(land_flag);
    CARRY(land_settlement), CARRY(land_planet), CARRY(land_stage);
    carry(way, saved.front_legs_angle, live.ship.front_legs.angle);
    carry(way, saved.rear_legs_angle, live.ship.rear_legs.angle);

    CARRY(weapon_grade), CARRY(gun_heat), CARRY(aim_distance), CARRY(shield), CARRY(surface_area);
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) CARRY(turret_targets[i].kind), CARRY(turret_targets[i].ship);
    CARRY(cash), CARRY(cargo_mass);
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i)
            carry(way, saved.goods[EC_GROUP[group].first + i], hwsh_find_goods(live, group)[i]);

    CARRY(mode), CARRY(mode_ticks), CARRY(mode_limit), CARRY(attack_phase);
    CARRY(nav_stage), CARRY(nav_stop), CARRY(dest_kind), CARRY(dest_id);
    CARRY(dest_point), CARRY(waypoint), CARRY(arrival_radius);
    CARRY(purpose), CARRY(first_purpose), CARRY(leg);
    CARRY(order_a_kind), CARRY(order_a_id), CARRY(order_b_kind), CARRY(order_b_id);
    CARRY(wreck_timer), CARRY(player_distance), CARRY(far), CARRY(attacker_count), CARRY(missile_timer);
    CARRY(mission_id), CARRY(mission_target), CARRY(station), CARRY(bay);
    CARRY(tractor), CARRY(lights_angle), CARRY(leader), CARRY(formation_offset), CARRY(radius);

    CARRY(offences), CARRY(common_assault), CARRY(police_assault);
    CARRY(piracy), CARRY(murder), CARRY(police_murder), CARRY(crime_status), CARRY(end_stated);
    CARRY(history);
}

void sv_carry_fittings(SVT_way way, SVT_saved_ship& saved, HWSHT_ship& live) {
    CARRY(missile_rack_count), CARRY(missile_racks);
    carry(way, saved.mounts, live.ship.mounts);
    for (int i = 0; i < SDSH_MAX_COMPS; ++i) {
        carry(way, saved.comps[i].damage, live.ship.comps[i].damage);
        carry(way, saved.comps[i].damage_limit, live.ship.comps[i].damage_limit);
    }
}

bool sv_has_target(uint8_t attack_phase) {
    return attack_phase == HWSHCB_APPROACH ||
           (attack_phase >= HWSHCB_CLOSE_IN && attack_phase <= HWSHCB_RUN_OUT);
}

bool sv_has_lost_target(uint8_t attack_phase) {
    return attack_phase == HWSHCB_MINING || attack_phase == HWSHCB_OTHER_TARGET;
}

void sv_carry_missile(SVT_way way, SVT_saved_missile& saved, HWMST_missile& live) {
    carry_object(way, saved.object, live.object);
    CARRY(speed), CARRY(state), CARRY(target_type), CARRY(at_outlaw), CARRY(target), CARRY(age);
}

void sv_carry_planet(SVT_way way, SVT_saved_planet& saved, PLT_planet& live) {
    if (live.object) carry(way, saved.position, live.object->position);
    if (live.atmos_object) carry(way, saved.atmos_position, live.atmos_object->position);
    CARRY(spin_angle), CARRY(orbit_angle), CARRY(market);
    for (int i = 0; i < PL_MAX_SETTLEMENTS; ++i) CARRY(cities[i].market);
}

void sv_carry_squadron_ship(SVT_way way, SVT_saved_squadron_ship& saved, HWSHSQLT_squadron_ship& live) {
    CARRY(ship_index), CARRY(status), CARRY(saved_purpose), CARRY(selected);
}

void sv_carry_debris(SVT_way way, SVT_saved_debris& saved, HWEXT_debris& live) {
    CARRY(type), CARRY(radius), CARRY(strength), CARRY(age), CARRY(travelled), CARRY(altitude), CARRY(planet);
    carry(way, saved.position, live.object.position);
    carry(way, saved.group, live.cargo.group);
    carry(way, saved.item, live.cargo.item);
    carry(way, saved.tons_per_unit, live.cargo.tons_per_unit);
    carry(way, saved.units, live.cargo.units);
    carry(way, saved.capacity, live.cargo.capacity);
    CARRY(start_speeds);
    for (int i = 0; i < 2; ++i) {
        HWEXT_motion& motion = i == 0 ? live.thrown : live.drift;
        carry(way, saved.directions[i], motion.direction);
        carry(way, saved.speeds[i], motion.speed);
        carry(way, saved.top_speeds[i], motion.top_speed);
        carry(way, saved.changes[i], motion.acceleration);
    }
    CARRY(pull_state), CARRY(pull_tick), CARRY(pull_time), CARRY(collector_mount);
    CARRY(pull_direction), CARRY(pull_angles), CARRY(pull_distance);
}

WNT_win* sv_find_window_list(int list) {
    WNT_win* const members[SV_WINDOW_LISTS] = {scwn_radar_win, dc_main_win, glwn_system_win,
                                               slmpwn_system_win, in_option_win};
    WNT_win* first = members[list];
    while (first->previous) first = first->previous;
    return first;
}
