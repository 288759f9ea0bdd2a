#include "ships/hw_ship_dock.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "player/command_results.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target_lists.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_introduction.h"

// The docking bays form a circle around the station's axis, which is the y axis of the station's own frame.
// The station's `entrance` is the centre of this circle. Bay 0 lies at the angle 0, bay 1 at BAY_ANGLE, and
// so on. In spite of its name, the station's vector `up` points down.
static constexpr int32_t BAY_ANGLE = MT_TURN / HWST_BAYS;
static constexpr double STEP = 5;  // units a tick that a ship moves while the station guides it

// Returns the vector from the point `from` to the ship, in the station's own frame.
static MTT_vector det_local_position(const HWSHT_ship& ship, const HWSTT_station& station,
                                     const MTT_vector& from) {
    MTT_vector position = ship.object->position - from;
    mt_unrotate_point(position, station.x_angle, station.y_angle, station.z_angle);
    return position;
}

static int32_t det_angle_about_axis(const MTT_vector& local) {
    return mt_wrap_angle(int64_t(atan2(double(local.x), double(local.z)) * MT_TURN / (2 * MT_PI)));
}

// ---- bays

static bool has_bay(const HWSHT_ship& ship) {
    return ship.station >= 0 && ship.bay >= 0;
}

void hwshdk_check_bays(int station) {
    for (HWSTT_bay& bay : hwst_stations[station].bays) {
        if (bay.ship == -1) continue;
        const HWSHT_ship& ship = hwsh_ships[bay.ship];
        if (!ship.object || !ship.object->in_use ||
            !hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DOCK_WAITING))
            bay.ship = -1;
    }
}

void hwshdk_release_bay(HWSHT_ship& ship) {
    if (has_bay(ship)) {
        int32_t& holder = hwst_stations[ship.station].bays[ship.bay].ship;
        // If hwshdk_check_bays has freed the bay, another ship may have it now.
        if (holder == int32_t(ship.index)) holder = -1;
    }
    ship.station = ship.bay = -1;
}

void hwshdk_release_unused_bay(HWSHT_ship& ship) {
    if (!hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_LAUNCHING)) hwshdk_release_bay(ship);
}

static bool take_bay(HWSHT_ship& ship, int station, int bay) {
    if (hwst_stations[station].bays[bay].ship != -1) return false;
    hwshdk_release_bay(ship);
    hwst_stations[station].bays[bay].ship = int32_t(ship.index);
    ship.station = station;
    ship.bay = bay;
    return true;
}

// Makes the ship level with the station, and points its nose at the station's axis. `smoothly` is
// HWMV_SMOOTHLY (turns by one step) or HWMV_IMMEDIATELY. Returns true when the turn is finished.
static bool hwshdk_face_station_axis(HWSHT_ship& ship, bool smoothly) {
    const HWSTT_station& station = hwst_stations[ship.station];
    return hwmv_align_to_pair(ship, station.up, hwmv_det_direction(ship.object->position, station.position),
                              HWMV_BELLY_FIRST, HWMV_EXACTLY, smoothly);
}

void hwshdk_place_in_bay(HWSHT_ship& ship) {
    if (!has_bay(ship)) return;
    const HWSTT_station& station = hwst_stations[ship.station];
    const MTT_vector& point = station.bays[ship.bay].point;
    // The ship's dock_point, in its cockpit or at its front end, comes to the centre of the bay.
    ship.object->position =
        mt_add_vector(point, hwmv_det_direction(station.entrance, point), ship.ship.dock_point.z);
    hwshdk_face_station_axis(ship, HWMV_IMMEDIATELY);
}

void hwshdk_place_docked_ships() {
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && ship.mode == HWSH_DOCKED) hwshdk_place_in_bay(ship);
}

// ---- asking for a bay

static int find_station_in_range(const MTT_vector& position) {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i) {
        const HWSTT_station& station = hwst_stations[i];
        if (station.part_count > 0 && mt_det_distance(position, station.position) < 1.8 * station.radius)
            return i;
    }
    return -1;
}

static bool may_ask_for_bay(uint8_t mode) {
    // A wreck can dock, too, if it drifts near a station.
    const bool wreck = hwsh_mode_within(mode, HWSH_TUMBLING_PITCH, HWSH_DRIFTING);
    return wreck || mode == HWSH_BY_HAND || mode == HWSH_DOCKING || mode == HWSH_DOCK_ASKING;
}

static bool must_leave_station_first(const HWSHT_ship& ship, const HWSTT_station& station) {
    if (ship.mode == HWSH_DOCK_ASKING) return false;  // hwst_avoid_station asks for ships inside the station
    const bool player_is_wreck = hwsh_is_player(ship) && ship.mode != HWSH_BY_HAND;
    if (player_is_wreck) return false;  // a wreck can't fly out of the station
    return mt_det_distance(ship.object->position, station.position) < 0.8 * station.radius;
}

static bool take_nearest_bay(HWSHT_ship& ship, int station_slot) {
    const HWSTT_station& station = hwst_stations[station_slot];
    const int facing = det_angle_about_axis(det_local_position(ship, station, station.position)) / BAY_ANGLE;
    // Begins with the bay that faces the ship, and goes on with the neighbours on both sides.
    for (int aside = 0; aside <= HWST_BAYS / 2; ++aside)
        for (const int bay : {facing + aside, facing - aside + HWST_BAYS})
            if (take_bay(ship, station_slot, bay % HWST_BAYS)) return true;
    return false;
}

int hwshdk_request_docking(HWSHT_ship& ship) {
    const bool is_docking = hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DOCK_ENTERING);
    if (ship.index == 0 && is_docking) return SC_SUCCESS;  // the player has pressed the key again
    if (!may_ask_for_bay(ship.mode)) return SC_CANNOT_DOCK;
    const int slot = find_station_in_range(ship.object->position);
    if (slot < 0) return SC_STATION_OUT_OF_RANGE;
    if (must_leave_station_first(ship, hwst_stations[slot])) return SC_TOO_CLOSE_TO_STATION;
    hwshdk_check_bays(slot);
    if (!take_nearest_bay(ship, slot)) return SC_NO_FREE_BAY;
    ship.mode = HWSH_DOCK_TURNING;
    return SC_SUCCESS;
}

int hwshdk_dock_at_station(HWSHT_ship& ship, int station) {
    if (station < 0 || station >= HWST_MAX_STATIONS || !hwst_stations[station].in_use) return SC_NO_FREE_BAY;
    hwshdk_check_bays(station);
    for (int bay = 0; bay < HWST_BAYS; ++bay) {
        if (!take_bay(ship, station, bay)) continue;
        ship.mode = HWSH_DOCKED;
        ship.speed = ship.acceleration = 0;
        hwshdk_place_in_bay(ship);
        return SC_SUCCESS;
    }
    return SC_NO_FREE_BAY;
}

uint32_t hwshdk_draw_stay() {
    return uint32_t(60 + mt_random() % 120) * 10;
}

// ---- flying in

void hwshdk_fly_to_station(HWSHT_ship& ship) {
    if (ship.dest_id < 0 || ship.dest_id >= HWST_MAX_STATIONS) {  // the destination was cancelled
        ship.mode = HWSH_ENDED;
        return;
    }
    const HWMVT_aim aim = hwmv_steer_to(ship, hwst_stations[ship.dest_id].position);
    hwmv_level_ship(ship);
    hwmv_approach(ship, aim.distance, hwsh_det_top_speed(ship));
    hwshdk_request_docking(ship);  // succeeds when the ship is close enough
}

void hwshdk_turn_to_station(HWSHT_ship& ship) {
    if (!hwshdk_face_station_axis(ship, HWMV_SMOOTHLY)) return;
    ship.mode = HWSH_DOCK_LINING_UP;
    ship.speed = ship.acceleration = 0;
}

// Turns the point `to` one step around the station's axis, towards the ship's bay. `to_turn` is the angle of
// the bay minus that of the ship.
static void step_around_axis(MTT_vector& to, int32_t to_turn) {
    const int32_t step = abs(to_turn) > 300 ? 200 : 100;
    // Takes the shorter way round.
    const bool angle_grows = to_turn < -MT_TURN / 2 || (to_turn > 0 && to_turn < MT_TURN / 2);
    mt_rotate_point(to, 0, angle_grows ? step : MT_TURN - step, 0);
}

// If the ship (at `from`) is near the station's axis, moves the point `to` one step away from the axis.
// Otherwise a ship straight above or below the station would hang there: in each tick it would move one step
// towards the height of the bays, and one step back, away from the centre.
static void step_off_axis(MTT_vector& to, const MTT_vector& from, const MTT_vector& bay) {
    constexpr double NEAR_AXIS = 300;  // units
    MTT_vector out = {from.x, 0, from.z};
    if (mt_vector_length(out) >= NEAR_AXIS) return;
    if (mt_vector_length(out) == 0) out = {bay.x, 0, bay.z};  // exactly on the axis: towards the ship's bay
    to = mt_add_vector(to, out, STEP / mt_vector_length(out));
}

// Moves the ship one step towards the place in front of its bay, outside the station: along the station's
// axis, away from the axis and around it at the same time.
void hwshdk_line_up_bay(HWSHT_ship& ship) {
    constexpr int32_t IN_LINE = 200;  // greatest difference between the angles of the ship and its bay
    const HWSTT_station& station = hwst_stations[ship.station];
    // The ship's positions before and after this step, relative to the centre of the circle of bays.
    const MTT_vector from = det_local_position(ship, station, station.entrance);
    MTT_vector to = from;

    const bool level = fabsf(from.y) <= STEP;  // at the height of the bays
    to.y = level ? 0 : float(from.y - copysign(STEP, from.y));

    const double distance = mt_vector_length(from);
    const bool clear = distance >= 1.1 * station.radius;  // outside the station
    if (!clear && distance > 0) to = mt_add_vector(to, from, STEP / distance);
    step_off_axis(to, from, station.bays[ship.bay].local_point);

    const int32_t to_turn = ship.bay * BAY_ANGLE - det_angle_about_axis(from);
    if (abs(to_turn) > IN_LINE) step_around_axis(to, to_turn);
    mt_rotate_point(to, station.x_angle, station.y_angle, station.z_angle);
    ship.object->position = station.entrance + to;

    const bool faces = hwshdk_face_station_axis(ship, HWMV_SMOOTHLY);
    if (level && clear && faces && abs(to_turn) <= IN_LINE) ship.mode = HWSH_DOCK_ENTERING;
}

static double det_bay_distance(const HWSHT_ship& ship) {
    const HWSTT_station& station = hwst_stations[ship.station];
    return mt_det_distance(station.entrance, station.bays[ship.bay].point);
}

static void open_dock_screen() {
    sc_set_view_mode(SC_VIEW_DOCKED);
    hwsh_enter_dock();
}

static bool has_reached_bay(const HWSHT_ship& ship) {
    const MTT_vector& entrance = hwst_stations[ship.station].entrance;
    const float cockpit_ahead = ship.ship.dock_point.z;  // distance from the ship's centre
    return mt_det_distance(ship.object->position, entrance) - cockpit_ahead < det_bay_distance(ship);
}

void hwshdk_enter_bay(HWSHT_ship& ship) {
    MTT_vector& position = ship.object->position;
    const MTT_vector& centre_of_bays = hwst_stations[ship.station].entrance;
    const bool inside = has_reached_bay(ship);
    if (!inside) position = mt_add_vector(position, hwmv_det_direction(position, centre_of_bays), STEP);
    hwshdk_face_station_axis(ship, HWMV_SMOOTHLY);
    if (!inside) return;
    ship.mode = HWSH_DOCKED;
    if (!hwsh_is_player(ship)) return;
    sc_follow_ship();  // chooses the screen for a docked ship
    open_dock_screen();
}

void hwshdk_docked(HWSHT_ship& ship) {
    if (hwsh_is_player(ship)) return;
    ship.mode_ticks += ship.far ? ship.elapsed_ticks : 1;
    if (ship.mode_ticks <= ship.mode_limit) return;
    hwshdm_repair_ship(ship);
    ship.mode = HWSH_ENDED;
    ship.mode_ticks = 0;
}

// ---- flying out

// Sends a ship that has just left its bay to a point above the station, on the opposite side. `out` points
// from the station's axis to the ship.
static void start_departure(HWSHT_ship& ship, const HWSTT_station& station, const MTT_vector& out) {
    ship.mode = HWSH_DEPARTING;
    ship.mode_ticks = 0;
    ship.dest_point = mt_add_vector(mt_add_vector(station.entrance, out, -1'500), station.up, -2'500);
    ship.land_normal = station.up;  // depart() keeps the ship's belly in this direction
}

void hwshdk_launch_ship(HWSHT_ship& ship) {
    if (hwsh_is_player(ship) && ship.mode != HWSH_LAUNCHING) {  // the launch begins
        sc_screen_mode = SC_FLIGHT;
        sc_set_view_mode(SC_VIEW_COCKPIT);
        ct_centre_steering();
    }
    // Without a bay, the ship is outside the station already.
    if (!has_bay(ship)) {
        ship.mode = hwsh_is_player(ship) ? HWSH_BY_HAND : HWSH_ENDED;
        return;
    }
    ship.mode = HWSH_LAUNCHING;
    const HWSTT_station& station = hwst_stations[ship.station];
    MTT_vector& position = ship.object->position;
    const MTT_vector& centre_of_bays = station.entrance;
    const MTT_vector out = hwmv_det_direction(centre_of_bays, position);
    if (mt_det_distance(centre_of_bays, position) < 2 * det_bay_distance(ship)) {  // not clear of the station
        position = mt_add_vector(position, out, STEP);
        return;
    }
    hwmv_calc_axes(*ship.object);
    hwshdk_release_bay(ship);
    if (hwsh_is_player(ship)) {
        ship.mode = HWSH_BY_HAND;
        return;
    }
    start_departure(ship, station, out);
}

enum : bool { NORMAL_SPEED = false, HIGH_SPEED = true };

static void depart(HWSHT_ship& ship, bool fast) {
    const double near_point = fast ? 500 : 4'000;  // distance from dest_point at which the mode ends
    RNT_poly_object& o = *ship.object;
    // The ship flies straight towards the point, even while its nose still turns there.
    const MTT_vector ahead = o.heading = hwmv_det_direction(o.position, ship.dest_point);
    const double distance = mt_det_distance(o.position, ship.dest_point);
    if (fast) {
        ship.acceleration = 0.5f;
        ship.speed = std::min(ship.speed + ship.acceleration, 30 * ship.max_speed);
        hwmv_move(ship, ship.speed);
    } else {
        hwmv_approach(ship, distance, hwsh_det_top_speed(ship));
    }
    hwmv_align_to_pair(ship, ship.land_normal, ahead, HWMV_NOSE_FIRST, HWMV_EXACTLY, HWMV_SMOOTHLY);
    if (distance >= near_point) return;
    ship.mode = HWSH_ENDED;
    ship.mode_ticks = 0;
    hwshdk_release_bay(ship);
}

void hwshdk_depart(HWSHT_ship& ship) {
    depart(ship, NORMAL_SPEED);
}

void hwshdk_depart_fast(HWSHT_ship& ship) {
    depart(ship, HIGH_SPEED);
}

void hwst_avoid_station(HWSHT_ship& ship) {
    if (ship.near_station == -1) {
        ship.mode = HWSH_ENDED;
        return;
    }
    constexpr float CLEAR_RATIO = 2.5f;   // distance, divided by the sum of the radii of ship and station
    constexpr float NEAR_MIDDLE = 2'000;  // distance from the station's centre
    hwmv_steer_away(ship, hwst_stations[ship.near_station].position);
    hwmv_speed_up(ship);
    hwmv_move(ship, ship.speed);
    if (ship.near_station_ratio > CLEAR_RATIO) ship.mode = HWSH_ENDED;
    if (ship.near_station_distance > NEAR_MIDDLE) return;
    // In the middle of the station there is no room to fly away, so the ship docks if a bay is free. This
    // mode lets it ask from inside the station.
    ship.mode = HWSH_DOCK_ASKING;
    if (hwshdk_request_docking(ship) != SC_SUCCESS) ship.mode = HWSH_AVOIDING_STATION;
}

// ---- the player in port

void (*hwsh_enter_dock)() = [] {};
void (*hwsh_refresh_dock)() = [] {};
void (*hwsh_refresh_shipyard)() = [] {};
void (*hwsh_refresh_workshops)() = [] {};

void hwshdk_show_dock() {
    sc_screen_mode = SC_DOCKED;
    open_dock_screen();
}

int hwshdk_dock_player(int station) {
    HWSHT_ship& player = hwsh_player();
    if (const int refusal = hwshdk_dock_at_station(player, station)) return refusal;
    // Makes the station's centre the origin of the world: nv_centre_origin moves the origin to the player's
    // ship, and then puts all docked ships into their bays again.
    player.object->position = hwst_stations[station].position;
    nv_centre_origin();
    tgls_build_target_lists();
    hwshdk_show_dock();
    return SC_SUCCESS;
}

void hwshdk_set_docked_view() {
    const HWSHT_ship& player = hwsh_player();
    if (!has_bay(player)) return;
    const HWSTT_station& station = hwst_stations[player.station];
    const MTT_vector out = hwmv_det_direction(station.entrance, station.bays[player.bay].point);
    // Behind the title screen, the camera begins farther away and comes nearer.
    const double distance = 2.5 * station.radius + (sc_screen_mode == SC_TITLE ? scin_title_distance : 0);
    // The camera stands a little higher than the station's centre.
    sc_camera_pos =
        mt_add_vector(mt_add_vector(station.position, out, distance), station.up, -0.25 * station.radius);
    sc_look_along(hwmv_det_direction(sc_camera_pos, station.position), &station.up);
    sc_camera_speed = 0;
}
