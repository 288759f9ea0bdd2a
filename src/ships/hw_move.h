// hw_move.h: how ships turn and move. All manoeuvres are made of these steps.
//
// Each turns by at most the ship's turning rate a tick and returns whether the ship has come round.
#pragma once
#include "ships/hw_ship.h"

void hwmv_calc_axes(RNT_poly_object& object);       // forward, up and heading from the angles
void hwmv_move(HWSHT_ship& ship, double distance);  // along its heading

// ---- turning
// About the heading, until the ship's up side points away from the direction.
bool hwmv_turn_to_vector(HWSHT_ship& ship, const MTT_vector& direction);
bool hwmv_level_near_planet(HWSHT_ship& ship);  // with the ground below; at once when there is none
bool hwmv_level_ship(HWSHT_ship& ship);         // with what is near
// `force`: also when it is within 2 degrees already.
bool hwmv_align_up(HWSHT_ship& ship, const MTT_vector& up, bool force);
bool hwmv_align_to_pair(HWSHT_ship& ship, const MTT_vector& a, const MTT_vector& b, bool swap, bool force,
                        bool smooth);

// The player's ship by hand: turns it about its own axes by these steps, works the throttle and moves it.
// Positive: banks right, lifts the nose, turns left.
void hwmv_rotate_ship(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw);

// ---- aiming
struct HWMVT_aim {
    float distance;
    int32_t x_angle, y_angle, z_angle;
};
HWMVT_aim hwmv_det_aim_angles(const RNT_poly_object& object, const MTT_vector& point);
// Turns the object towards the aim; leaves there what remains to turn.
void hwmv_step_aim_angles(int32_t rate, RNT_poly_object& object, HWMVT_aim& aim);

bool hwmv_det_spheres_touch(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius);

// ---- one tick of a mode
void hwmv_arrive_from_light_speed(HWSHT_ship& ship);  // HWSH_ARRIVING
void hwmv_coast_after_arrival(HWSHT_ship& ship);      // HWSH_COASTING
