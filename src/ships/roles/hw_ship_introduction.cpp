#include "ships/roles/hw_ship_introduction.h"

#include <algorithm>

#include "base/utility.h"
#include "ships/hw_ship_move.h"

SCINT_camera scin_title_camera;
float scin_title_distance;

// Puts the ship at this offset from the camera: x to the right, y down, z ahead.
static void place(HWSHT_ship& ship, MTT_vector offset) {
    const int32_t* angles = scin_title_camera.angles;
    mt_rotate_point(offset, angles[0], angles[1], angles[2]);
    ship.object->position = scin_title_camera.position + offset;
}

// Puts the ship on the line from the middle of the view (`share` is 0) to its final position (`share` is 1).
static void place_on_way(HWSHT_ship& ship, double share) {
    // In the middle of the view the ship is nearer to the camera, and looks larger.
    const MTT_vector middle = {0, 0, float(ship.land_normal.z / 2.6)};
    place(ship, mt_mix_vectors(middle, ship.land_normal, share));
}

void hwshin_intro_wait(HWSHT_ship& ship) {
    place(ship, {0, 0, -10'000});  // behind the camera
}

void hwshin_intro_show(HWSHT_ship& ship) {
    if (ship.mode == HWSH_INTRO_SHOWING) ++ship.mode_ticks;  // jumps count their own ticks
    place_on_way(ship, 0);
}

void hwshin_intro_glide(HWSHT_ship& ship) {
    place_on_way(ship, double(std::min(++ship.mode_ticks, HWSHIN_GLIDE_TICKS)) / HWSHIN_GLIDE_TICKS);
}

void hwshin_intro_hold(HWSHT_ship& ship) {
    ++ship.mode_ticks;
    place(ship, ship.land_normal);
}

// Ships of the title screen don't normally fly in these modes. After one of them, the ship simply stays in
// HWSH_ENDED.
static bool ends_without_error(uint8_t mode) {
    return hwsh_mode_within(mode, HWSH_FLYING_TO, HWSH_EVADING) ||
           hwsh_mode_within(mode, HWSH_DOCKED, HWSH_DEPARTING_FAST) ||
           hwsh_mode_within(mode, HWSH_SALVAGING, HWSH_SALVAGE_LAST) || mode == HWSH_JUMPING_OUT ||
           mode == HWSH_PATROL_WAITING;
}

void hwshin_introduction(HWSHT_ship& ship) {
    constexpr int32_t TILT = 30'000, SPIN = 3'000;  // thousandths of a degree; SPIN is added in each tick
    const uint8_t previous_mode = ship.mode;
    ship.object->x_angle = TILT;
    ship.object->y_angle = mt_wrap_angle(ship.object->y_angle + SPIN);
    hwshmv_move_ship_mode(ship);
    if (!ship.object || ship.purpose != HWSH_INTRODUCTION) return;
    // While the ship jumps in or out, hwshin_intro_show keeps it in the middle of the view.
    if (hwsh_mode_within(ship.mode, HWSH_JUMPING_OUT, HWSH_JUMPING_IN)) return hwshin_intro_show(ship);
    if (ship.mode != HWSH_ENDED || ends_without_error(previous_mode)) return;
    ship.mode_ticks = 0;
    if (previous_mode == HWSH_JUMPING_IN) {
        ship.mode = HWSH_INTRO_SHOWING;
        return;
    }
    UT_ERROR("UNKNOWN MODE %x -> %x ( Ship ID %x)", previous_mode, ship.mode, ship.index);
    ship.mode = HWSH_JUMPING_OUT;
}
