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

// The control method says which steering input turns the ship about which axis. The player can invert roll,
// pitch and yaw in the settings. But with the method OP_MOUSE_FLY_TO_POINTER they can only invert the roll by
// keys or mouse wheel, and with OP_JOYSTICK_PITCH_ROLL_YAW the setting for roll also inverts the yaw.
static void fly_by_hand(HWSHT_ship& ship) {
    const OPT_input_options& input = op_input_options;
    // -1 if the player has inverted this movement, otherwise 1
    const int32_t roll_sign = input.invert_roll ? -1 : 1, pitch_sign = input.invert_pitch ? -1 : 1,
                  yaw_sign = input.invert_yaw ? -1 : 1;
    // `across` is positive to the right, `twist` to the left. Of the angles for hwmv_rotate_ship, the roll is
    // positive to the right, and the yaw to the left.
    const int32_t across = ct_steer_horizontal, upwards = ct_steer_vertical;
    const int32_t twist = abs(ct_key_turn) > abs(ct_steer_twist) ? ct_key_turn : ct_steer_twist;

    if (ct_mouse_steer_off && !di_stick_steers()) {
        // The mouse doesn't steer now, for example because a menu, map or window needs it. With
        // OP_MOUSE_SCROLLING, keys and wheel still roll the ship.
        hwmv_rotate_ship(ship, input.control_method == OP_MOUSE_SCROLLING ? -roll_sign * twist : 0, 0, 0);
        return;
    }
    const int32_t roll_by_twist = -roll_sign * twist;
    switch (input.control_method) {
        case OP_MOUSE_PITCH_ROLL:
        case OP_JOYSTICK_PITCH_ROLL:
            hwmv_rotate_ship(ship, roll_sign * across, pitch_sign * upwards, yaw_sign * twist);
            break;
        case OP_MOUSE_PITCH_YAW:
        case OP_MOUSE_SCROLLING:
        case OP_JOYSTICK_PITCH_YAW:
            hwmv_rotate_ship(ship, roll_by_twist, pitch_sign * upwards, -yaw_sign * across);
            break;
        // The ship also rolls to the side to which it turns, as aeroplanes do. Adding a full turn (MT_TURN)
        // to the yaw changes nothing, but keeps the yaw from being 0: when all three angles are 0,
        // hwmv_rotate_ship levels the ship.
        case OP_MOUSE_FLY_TO_POINTER:
            hwmv_rotate_ship(ship, roll_by_twist ? roll_by_twist : across, upwards, MT_TURN - across);
            break;
        case OP_JOYSTICK_PITCH_ROLL_YAW:
            hwmv_rotate_ship(ship, roll_by_twist ? roll_by_twist : roll_sign * across, pitch_sign * upwards,
                             MT_TURN - roll_sign * across);
            break;
    }
}

static bool is_fit_to_fly(const HWSHT_ship& ship) {
    return !ship.disabled && (ship.wings_ok || !ship.has_wings);
}

void sc_move_player_ship() {
    HWSHT_ship& ship = hwsh_player();
    if (ship.mode != HWSH_BY_HAND) {
        hw_determine_move_ship(ship);  // may end the mode: the player then steers again
        // A ship that was a wreck and has been repaired in port isn't a wreck any more: the player can use it
        // again, and its shield charges from now on.
        if (hwsh_is_in_port(ship.mode) && is_fit_to_fly(ship)) ship.purpose = HWSH_NO_PURPOSE;
        if (ship.mode == HWSH_BY_HAND) {
            // The player takes over the controls: move the pointer to the middle, so that the ship doesn't
            // turn immediately. On a map the pointer stays where it is.
            if (!ct_mouse_steer_off) ct_centre_steering();
            nv_centre_origin();  // far from the origin, near objects would tremble while the ship turns
        }
    } else {
        ship.purpose = HWSH_NO_PURPOSE;  // a ship that the player can steer isn't a wreck any more
        // Fold the landing legs, which may still be out after a crash, a tow or a repair.
        ship.ship.front_legs.angle = ship.ship.rear_legs.angle = 0;
        fly_by_hand(ship);
    }
    hwex_operate_debris_beams(ship);  // the ship's collectors grab cargo that floats nearby
}

void sc_look_after_player() {
    HWSHT_ship& ship = hwsh_player();
    ship.heat_step = 1;
    ship.gun_heat = 0;
    ship.cargo_mass = hwsh_det_cargo_mass(ship);
    if (!op_user_options.repair_always) return;
    ship.shield = hwsh_det_full_shield(ship);
    hwshdm_repair_ship(ship);
}
