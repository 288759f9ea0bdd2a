// hw_move.h: the steps from which all flight manoeuvres are made: speeding up, turning and aiming.
//
// A ship turns by at most its turn rate in each tick. So a function that turns a ship makes one step towards
// the wanted direction, and returns true once the ship has reached it.
#pragma once
#include "ships/hw_ship.h"

// Computes the vectors `heading`, `world_z` and `world_yz` of a drawable from its angles.
void hwmv_calc_axes(RNT_poly_object& object);
void hwmv_move(HWSHT_ship& ship, double distance);  // moves the ship along its heading

constexpr float HWMV_SPEED_STEP = 0.1f;  // change of speed in one tick, in most manoeuvres
void hwmv_speed_up(HWSHT_ship& ship);    // adds HWMV_SPEED_STEP to the speed, up to the ship's top speed
// Moves the ship ahead by one tick, so that it can stop after this distance. Brakes if the ship would
// otherwise fly too far, and speeds up while the distance is more than twice what the ship needs to stop.
void hwmv_approach(HWSHT_ship& ship, double distance, double top_speed);
// Returns the unit vector that points from one position to the other, or 0, 0, 0 if the two are the same.
MTT_vector hwmv_det_direction(const MTT_vector& from, const MTT_vector& to);

// ---- turning. Each function turns the ship by one step, and returns true when the turn is finished.

// Rolls the ship one step about its heading, to turn its top towards the direction. Returns true when the top
// points there.
bool hwmv_turn_to_vector(HWSHT_ship& ship, const MTT_vector& direction);
// Makes a ship level if it flies low above the ground: rolls it one step, to turn its top away from the
// ground. Returns true when the ship is level. If the ship flies higher, or steeply up or down, returns true
// without rolling it.
bool hwmv_level_near_planet(HWSHT_ship& ship);
// Rolls the ship one step, to make it level with what is near: the ground, a station or a planet. Returns
// true when the ship is level, or if the player steers it.
bool hwmv_level_ship(HWSHT_ship& ship);

enum : bool {
    HWMV_ROUGHLY = false,  // the turn is finished when all angles are within 2 degrees of the wanted ones
    HWMV_EXACTLY = true,   // the turn is finished when the angles are exactly the wanted ones
};
// Turns the ship one step, to point its belly in this direction (a unit vector). Returns true when the belly
// points there. `exactly` is HWMV_ROUGHLY or HWMV_EXACTLY.
bool hwmv_align_up(HWSHT_ship& ship, const MTT_vector& direction, bool exactly);

enum : bool {
    HWMV_NOSE_FIRST = false,   // the nose gets exactly its wanted direction, the belly nearly
    HWMV_BELLY_FIRST = true,   // the belly gets exactly its wanted direction, the nose nearly
    HWMV_IMMEDIATELY = false,  // the ship gets its new angles immediately
    HWMV_SMOOTHLY = true,      // the ship turns by one step
};
// Turns the ship so that its belly and its nose point in these two directions, both unit vectors. If they
// aren't perpendicular, only one of them can be exact: `belly_first` says which. `exactly` is HWMV_ROUGHLY or
// HWMV_EXACTLY, `smoothly` is HWMV_IMMEDIATELY or HWMV_SMOOTHLY. Returns true when the turn is finished.
bool hwmv_align_to_pair(HWSHT_ship& ship, const MTT_vector& belly, const MTT_vector& nose, bool belly_first,
                        bool exactly, bool smoothly);

// Flies one tick of the player's ship while the player steers it: turns it about its own axes by these
// angles, applies the throttle and moves the ship. A positive roll banks to the right, a positive pitch lifts
// the nose, and a positive yaw turns to the left.
void hwmv_rotate_ship(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw);

// ---- aiming
struct HWMVT_aim {
    float distance;  // distance to the point that the object aims at
    // Before a turning step: the angles at which the object would face the point. Afterwards: how far it must
    // still turn, -180,000 to 180,000.
    int32_t x_angle, y_angle;
};
// Returns the distance to the point, and the angles that the object needs to face it.
HWMVT_aim hwmv_det_aim_angles(const RNT_poly_object& object, const MTT_vector& point);
// Turns the object one step, by at most `rate`, to the angles in `aim`. Then writes to `aim` how far the
// object must still turn.
void hwmv_step_aim_angles(int32_t rate, RNT_poly_object& object, HWMVT_aim& aim);
// Turns the ship one step towards the point. Returns the distance of the point, and the angles that the ship
// must still turn.
HWMVT_aim hwmv_steer_to(HWSHT_ship& ship, const MTT_vector& point);
// Turns the ship one step away from the point. Returns the angles that it must still turn.
HWMVT_aim hwmv_steer_away(HWSHT_ship& ship, const MTT_vector& point);
// Returns whether the ship must turn by less than 3 degrees to face its aim. Only then do ships also roll, to
// become level.
bool hwmv_is_in_line(const HWMVT_aim& remaining);

bool hwmv_det_spheres_touch(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius);

// Creates a streak of light at a random point of the ship. Ships that arrive from light speed have such
// streaks. Returns 0, or 1 if the pool of sparks is full.
int hwmv_emit_streak(HWSHT_ship& ship);

// ---- flying one tick of a mode
void hwmv_arrive_from_light_speed(HWSHT_ship& ship);  // flies one tick of the mode HWSH_ARRIVING
void hwmv_coast_after_arrival(HWSHT_ship& ship);      // flies one tick of the mode HWSH_COASTING
// Flies one tick of the mode HWSH_DESTROYED: blows up the ship's components, then deletes the ship. The
// player's ship stays.
void hwmv_destroyed(HWSHT_ship& ship);
