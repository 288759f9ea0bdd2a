// hw_move.h: how ships turn and move. All manoeuvres are made of these steps.
//
// A turning step turns the ship by at most its turning rate and returns whether it has come round.
#pragma once
#include "ships/hw_ship.h"

// The three vectors of a drawable, from its angles: heading is where it flies; forward and up are the world's
// z axis, and that plus its y axis, as the ship sees them.
void hwmv_calc_axes(RNT_poly_object& object);
void hwmv_move(HWSHT_ship& ship, double distance);  // along its heading

constexpr float HWMV_SPEED_STEP = 0.1f;  // a tick, in most manoeuvres
void hwmv_speed_up(HWSHT_ship& ship);    // by that step, up to its top speed
// Moves it towards something so far ahead: brakes when it couldn't stop in time, and speeds up while it could
// do so twice.
void hwmv_approach(HWSHT_ship& ship, double distance, double top_speed);
MTT_vector hwmv_det_direction(const MTT_vector& from, const MTT_vector& to);  // a unit vector, or 0

// ---- turning
// About the heading, until the ship's top faces the direction.
bool hwmv_turn_to_vector(HWSHT_ship& ship, const MTT_vector& direction);
bool hwmv_level_near_planet(HWSHT_ship& ship);  // its top away from the ground, near which it flies
bool hwmv_level_ship(HWSHT_ship& ship);         // by whatever is near
// Until the ship's belly faces the direction, a unit vector. `force`: turns on within the last 2 degrees.
bool hwmv_align_up(HWSHT_ship& ship, const MTT_vector& direction, bool force);
// Until the ship flies along b with its belly towards a, both unit vectors. Where they aren't square to each
// other b holds, with `swap` a. Without `smooth` the ship stands so at once.
bool hwmv_align_to_pair(HWSHT_ship& ship, const MTT_vector& a, const MTT_vector& b, bool swap, bool force,
                        bool smooth);

// The player's ship under his hand: turns it about its own axes by these steps, works the throttle and moves
// it. Positive: banks right, lifts the nose, turns left.
void hwmv_rotate_ship(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw);

// ---- aiming
struct HWMVT_aim {
    float distance;
    int32_t x_angle, y_angle;
};
HWMVT_aim hwmv_det_aim_angles(const RNT_poly_object& object, const MTT_vector& point);
// Turns the object towards the aim and leaves there what remains to turn, -180,000 to 180,000.
void hwmv_step_aim_angles(int32_t rate, RNT_poly_object& object, HWMVT_aim& aim);
// Both at the ship's turning rate, and its heading follows. Gives the distance, and what remains to turn.
HWMVT_aim hwmv_steer_to(HWSHT_ship& ship, const MTT_vector& point);
HWMVT_aim hwmv_steer_away(HWSHT_ship& ship, const MTT_vector& point);
bool hwmv_is_in_line(const HWMVT_aim& remaining);  // within 3 degrees: now it can level its wings

bool hwmv_det_spheres_touch(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius);

int hwmv_emit_streak(HWSHT_ship& ship);  // of light, from any point of it; 0, or 1 when there is no room

// ---- one tick of a mode
void hwmv_arrive_from_light_speed(HWSHT_ship& ship);  // HWSH_ARRIVING
void hwmv_coast_after_arrival(HWSHT_ship& ship);      // HWSH_COASTING
void hwmv_destroyed(HWSHT_ship& ship);                // HWSH_DESTROYED: all but the player's are deleted
