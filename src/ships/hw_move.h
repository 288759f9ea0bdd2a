// hw_move.h: the steps from which all flight manoeuvres are made: speeding up, turning and aiming.
//
// A ship turns by at most its turn rate in each tick. So a function that turns a ship makes one step towards
// the wanted direction, and returns true once the ship has reached it.
#pragma once
#include "ships/hw_ship.h"

// Computes the vectors `heading`, `forward` and `up` of a drawable from its angles.
void hwmv_calc_axes(RNT_poly_object& object);
void hwmv_move(HWSHT_ship& ship, double distance);  // moves the ship along its heading

constexpr float HWMV_SPEED_STEP = 0.1f;  // change of speed in one tick, in most manoeuvres
void hwmv_speed_up(HWSHT_ship& ship);    // adds HWMV_SPEED_STEP to the speed, up to the ship's top speed
// Moves the ship by one tick towards a goal at this distance ahead. Brakes if the ship couldn't stop in time
// otherwise, and speeds up while there is twice the distance that it needs to stop.
void hwmv_approach(HWSHT_ship& ship, double distance, double top_speed);
// Returns the unit vector that points from one position to the other, or 0, 0, 0 if the two are the same.
MTT_vector hwmv_det_direction(const MTT_vector& from, const MTT_vector& to);

// ---- turning

// Rolls the ship about its heading until its top faces the direction.
bool hwmv_turn_to_vector(HWSHT_ship& ship, const MTT_vector& direction);
// Rolls a ship that flies low over a loaded surface until its top points away from the ground. Returns true
// without a turn if the ship is higher.
bool hwmv_level_near_planet(HWSHT_ship& ship);
// Rolls the ship until it is level with what is near: the ground, a station or a planet.
bool hwmv_level_ship(HWSHT_ship& ship);

enum : bool {
    HWMV_ROUGHLY = false,  // a ship within 2 degrees of the wanted attitude has reached it
    HWMV_EXACTLY = true,   // a ship turns until its angles are exactly the wanted ones
};
// Turns the ship until its belly faces the direction, a unit vector. `exactly`: HWMV_ROUGHLY or HWMV_EXACTLY.
bool hwmv_align_up(HWSHT_ship& ship, const MTT_vector& direction, bool exactly);

enum : bool {
    HWMV_NOSE_FIRST = false,   // the nose points exactly in its direction, the belly as nearly as possible
    HWMV_BELLY_FIRST = true,   // the belly faces exactly its direction, the nose as nearly as possible
    HWMV_IMMEDIATELY = false,  // sets the ship's angles without turning it there step by step
    HWMV_SMOOTHLY = true,      // turns the ship by one step
};
// Turns the ship until its belly and its nose face these two directions, both unit vectors. `belly_first`
// decides which of them counts if they aren't perpendicular.
bool hwmv_align_to_pair(HWSHT_ship& ship, const MTT_vector& belly, const MTT_vector& nose, bool belly_first,
                        bool exactly, bool smoothly);

// Flies one tick of the player's ship while the player steers it: turns it about its own axes by these
// angles, applies the throttle and moves the ship. A positive roll banks to the right, a positive pitch lifts
// the nose, and a positive yaw turns to the left.
void hwmv_rotate_ship(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw);

// ---- aiming
struct HWMVT_aim {
    float distance;  // to the point that the object aims at
    // hwmv_det_aim_angles writes the object's wanted angles here. Each turning step then replaces them by the
    // angles that are still to turn, -180,000 to 180,000.
    int32_t x_angle, y_angle;
};
// Returns the distance to the point, and the angles that the object needs to face it.
HWMVT_aim hwmv_det_aim_angles(const RNT_poly_object& object, const MTT_vector& point);
// Turns the object towards the aim by at most `rate`. Replaces the wanted angles in `aim` by those that are
// still to turn.
void hwmv_step_aim_angles(int32_t rate, RNT_poly_object& object, HWMVT_aim& aim);
// Turns the ship one step towards the point. Returns the distance and the angles that are still to turn.
HWMVT_aim hwmv_steer_to(HWSHT_ship& ship, const MTT_vector& point);
HWMVT_aim hwmv_steer_away(HWSHT_ship& ship,
                          const MTT_vector& point);  // turns it one step away from the point
// Returns whether less than 3 degrees are still to turn. From then on ships also level their wings.
bool hwmv_is_in_line(const HWMVT_aim& remaining);

bool hwmv_det_spheres_touch(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius);

// Creates a streak of light at a random point of the ship, as ships have them when they arrive from light
// speed. Returns 1 if the pool of shots is full, otherwise 0.
int hwmv_emit_streak(HWSHT_ship& ship);

// ---- flying one tick of a mode
void hwmv_arrive_from_light_speed(HWSHT_ship& ship);  // one tick of the mode HWSH_ARRIVING
void hwmv_coast_after_arrival(HWSHT_ship& ship);      // one tick of the mode HWSH_COASTING
// One tick of the mode HWSH_DESTROYED: blows up the ship's components, then deletes the ship. The player's
// ship stays.
void hwmv_destroyed(HWSHT_ship& ship);
