#include "ships/hw_ship_move.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/clock.h"
#include "base/options.h"
#include "device/input/di_lib.h"
#include "device/sound/sound_fx.h"
#include "galaxy/jump.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_loadout.h"
#include "surface/fractal.h"
#include "surface/fractal_query.h"
#include "ui/win.h"

void hwsh_advance_spin_angle(HWSHT_ship& ship) {
    if (ship.speed == 0)
        ship.ship.rotor_angle = 0;
    else
        ship.ship.rotor_angle =
            mt_wrap_angle(ship.ship.rotor_angle + std::clamp(1'000 * abs(int(ship.speed)), 1'000, 10'000));
}

void hwsh_keep_above_surface(HWSHT_ship& ship) {
    constexpr double LONGEST_PUSH = 40;
    const PLT_planet& planet = pl_planets[nv_local_planet];
    if (!planet.object) return;
    MTT_vector out = ship.object->position - planet.object->position;
    const double distance = mt_vector_length(out);
    if (fr_surface_active)
        fr_det_pos_altitude(ship.object->position, ship.altitude, &ship.surface_face);
    else  // without a loaded surface, the height above high mountains
        ship.altitude = float(distance - planet.radius - planet.terrain_height);
    const bool landing = hwsh_mode_within(ship.mode, HWSH_LANDING, HWSH_TAKE_OFF_LEAVING);
    const double depth = double(ship.radius) - ship.altitude;  // how deep the ship reaches into the ground
    if (landing || depth < 0 || op_user_options.no_surface_push) return;
    if (distance > 0) mt_divide_vector(out, distance);
    const double step = std::min(depth, LONGEST_PUSH);
    ship.object->position = mt_add_vector(ship.object->position, out, step);
}

// At present this is only called for the player's ship, so no other ship ever uses its afterburner.
static bool afterburner_is_on(const HWSHT_ship& ship, uint32_t shield_percent) {
    if (!ship.equipment[HWSH_AFTERBURNER]) return false;
    if (!hwsh_is_player(ship)) return shield_percent >= 100;
    return di_key_held(kb_tactical_keys[KB_TACTICAL_AFTERBURNER]) ||
           (op_joystick_sets_speed() && di_joystick_state.buttons[DI_AFTERBURNER_BUTTON]);
}

float hwsh_det_afterburner_speed(HWSHT_ship& ship) {
    const float top = float(hwsh_det_top_speed(ship));
    // Strength of the shield for each unit of the ship's surface area, times 100. Small ships can have far
    // more than 100.
    const uint32_t area = uint32_t(ship.surface_area), percent = uint32_t(uint64_t(ship.shield) * 100 / area);
    // When the afterburner is switched off, the ship slows down step by step to its normal top speed.
    if (!afterburner_is_on(ship, percent)) return std::max(top, ship.speed - ship.max_acceleration);
    if (ship.speed > top) {
        // The afterburner takes its energy from the shield.
        const uint32_t drain = std::clamp(percent / 100, 1u, 5u) * area / 100;
        ship.shield -= std::min(drain, ship.shield);
    }
    return top + std::min(float(percent) * top / 100, top);
}

// ---- jumps between systems

static constexpr uint32_t JUMP_TICKS = 100;  // time to leave a system, and time to arrive in the next

// Ships behind the title screen (HWSH_INTRODUCTION) stand still, and are always heard.
static void fly_jump(HWSHT_ship& ship, int sound) {
    constexpr float HEARD = 7'000;
    if (ship.index == 0) sc_set_view_mode(SC_VIEW_CIRCLING);
    const bool introduction = ship.purpose == HWSH_INTRODUCTION;
    if (ship.index != 0 && ship.mode_ticks == 0 && (introduction || ship.player_distance < HEARD))
        sx_create_sfx(sound, SX_FOLLOWS, int32_t(ship.index), ship.object->position, {});
    if (!introduction) hwmv_move(ship, ship.speed);
    ship.mode_ticks += ship.elapsed_ticks;
}

void hwshmv_jump_out(HWSHT_ship& ship) {
    fly_jump(ship, SX_JUMP_OUT);
    hwshld_draw_in_legs(ship);  // the jump may have begun during a landing, with the legs out
    if (ship.mode_ticks < JUMP_TICKS) return;
    if (ship.index != 0) {
        hw_delete_ship(ship);
        return;
    }
    wn_prepare_status();  // for the progress box that the next line shows
    sl_jump_to_solar_system(sl_dest_star_id, SL_VISIT, main_seconds);
    sc_screen_mode = SC_FLIGHT;
    sc_set_view_mode(SC_VIEW_CIRCLING);
    hwshin_start_arrival(ship);
}

void hwshmv_jump_in(HWSHT_ship& ship) {
    fly_jump(ship, SX_JUMP_IN);
    if (ship.mode_ticks < JUMP_TICKS) return;
    if (ship.index != 0) {
        ship.mode = HWSH_ENDED;
        return;
    }
    ship.mode = HWSH_BY_HAND;
    sc_set_view_mode(SC_VIEW_COCKPIT);
}

static void circle_player(float size) {
    constexpr int32_t FROM_ABOVE = MT_TURN - 45'000, START = 45'000, STEP = 300;
    const HWSHT_ship& ship = hwsh_player();
    const RNT_poly_object& o = *ship.object;
    MTT_vector offset = {0, 0, 15 * size}, down = {0, 1, 0};
    mt_rotate_point(offset, FROM_ABOVE, mt_wrap_angle(int64_t(ship.mode_ticks) * STEP + START), 0);
    for (MTT_vector* v : {&offset, &down}) mt_rotate_point(*v, o.x_angle, o.y_angle, o.z_angle);
    sc_camera_pos = o.position + offset;
    sc_look_along(o.position - sc_camera_pos, &down);
    sc_camera_speed = 0;
}

void hwshmv_set_orbit_view() {
    circle_player(hwsh_player().ship.size);
}

void hwex_set_chase_camera() {
    circle_player(hwsh_player().radius);
}
