#include "world/player_flight.h"

#include <cstdlib>

#include "base/maths.h"
#include "base/options.h"
#include "device/input/di_lib.h"
#include "player/navigation.h"
#include "player/steering.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "weapons/collectors.h"

static void fly_by_hand(HWSHT_ship& ship) {
    const OPT_input_options& input = op_input_options;
    const int32_t R = input.invert_roll ? -1 : 1, P = input.invert_pitch ? -1 : 1,
                  Y = input.invert_yaw ? -1 : 1;
    const int32_t H = ct_steer_horizontal, V = ct_steer_vertical;
    const int32_t T = abs(ct_key_turn) > abs(ct_steer_twist) ? ct_key_turn : ct_steer_twist;

    if (ct_mouse_steer_off && !di_stick_steers()) {
        hwmv_rotate_ship(ship, input.control_method == OP_MOUSE_SCROLLING ? -R * T : 0, 0, 0);
        return;
    }
    const int32_t roll_by_twist = -R * T;
    switch (input.control_method) {
        case OP_MOUSE_PITCH_ROLL:
        case OP_JOYSTICK_PITCH_ROLL: hwmv_rotate_ship(ship, R * H, P * V, Y * T); break;
        case OP_MOUSE_PITCH_YAW:
        case OP_MOUSE_SCROLLING:
        case OP_JOYSTICK_PITCH_YAW: hwmv_rotate_ship(ship, roll_by_twist, P * V, -Y * H); break;
        // Banks into the turn. The whole turn about the yaw axis keeps the ship from levelling itself.
        case OP_MOUSE_FLY_TO_POINTER:
            hwmv_rotate_ship(ship, roll_by_twist ? roll_by_twist : H, V, MT_TURN - H);
            break;
        case OP_JOYSTICK_PITCH_ROLL_YAW:
            hwmv_rotate_ship(ship, roll_by_twist ? roll_by_twist : R * H, P * V, MT_TURN - R * H);
            break;
    }
}

static bool is_fit_to_fly(const HWSHT_ship& ship) {
    return !ship.disabled && (ship.wings_ok || !ship.has_wings);
}

void sc_move_player_ship() {
    HWSHT_ship& ship = hwsh_ships[0];
    if (ship.mode != HWSH_BY_HAND) {
        hw_determine_move_ship(ship);
        // Repaired there he is no wreck any more, and his shield charges while he waits.
        if (hwsh_is_in_port(ship.mode) && is_fit_to_fly(ship)) ship.purpose = HWSH_NO_PURPOSE;
        if (ship.mode == HWSH_BY_HAND) {
            // Wherever the mouse has gone meanwhile, he gets the ship back calm. On a map it stays there.
            if (!ct_mouse_steer_off) ct_centre_steering();
            nv_centre_origin();  // far from it, what is near would tremble as he turns
        }
    } else {
        ship.purpose = HWSH_NO_PURPOSE;
        ship.ship.front_legs.angle = ship.ship.rear_legs.angle = 0;  // also after a fall, a tow and a repair
        fly_by_hand(ship);
    }
    hwex_operate_debris_beams(ship);
}

void sc_look_after_player() {
    HWSHT_ship& ship = hwsh_ships[0];
    ship.heat_step = 1;
    ship.gun_heat = 0;
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    if (!op_user_options.repair_always) return;
    ship.shield = hwsh_det_full_shield(ship);
    hwshdm_repair_ship(ship);
}
