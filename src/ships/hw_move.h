// hw_move.h: the steps from which all flight manoeuvres are made: speeding up, turning and aiming.
//
// A ship turns by at most its turn rate in each tick. So a function that turns a ship makes one step towards
// the wanted direction, and returns true once the ship has reached it.
#pragma once
#include "ships/hw_ship.h"

// Computes the vectors `heading`, `world_z` and `world_yz` of a drawable from its angles. The last two are
// the world's directions (0, 0, 1) and (0, 1, 1), as seen from the drawable.
void hwmv_calc_axes(RNT_poly_object& object);
void hwmv_move(HWSHT_ship& ship, double distance);  // moves the ship along its heading

constexpr float HWMV_SPEED_STEP = 0.1f;  // change of speed in one tick, in most manoeuvres
void hwmv_speed_up(HWSHT_ship& ship);    // adds HWMV_SPEED_STEP to the speed, up to the ship's top speed
// Moves the ship ahead by one tick, so that it can stop after this distance. Brakes if the ship would
// otherwise fly too far, and speeds up while stopping would take less than half as long as flying there.
void hwmv_approach(HWSHT_ship& ship, double distance, double top_speed);
// Returns the unit vector that points from one position to the other, or 0, 0, 0 if the two are the same.
MTT_vector hwmv_det_direction(const MTT_vector& from, const MTT_vector& to);

// ---- turning. Each function turns the ship by one step, and returns true when the turn is finished.

// Rolls the ship about its heading, to turn its top towards the direction.
bool hwmv_turn_to_vector(HWSHT_ship& ship, const MTT_vector& direction);
// Rolls a ship that flies low above the ground, to turn its top away from the ground. If the ship flies
// higher, or steeply up or down, returns true without rolling it.
bool hwmv_level_near_planet(HWSHT_ship& ship);
// Rolls the ship to make it level with what is near: the ground, a station or a planet. Away from the ground
// and from stations, the player's ship only rolls while the autopilot flies it, and turns its side to a
// planet. If nothing is near, other ships don't roll, and the result is false. Only tests read the result.
bool hwmv_level_ship(HWSHT_ship& ship);

enum : bool {
    HWMV_ROUGHLY = false,  // the turn is finished when all angles are within 2 degrees of the wanted ones
    HWMV_EXACTLY = true,   // the turn is finished when the angles are exactly the wanted ones
};
// Points the ship's belly in this direction (a unit vector). `exactly` is HWMV_ROUGHLY or HWMV_EXACTLY.
bool hwmv_align_up(HWSHT_ship& ship, const MTT_vector& direction, bool exactly);

enum : bool {
    HWMV_NOSE_FIRST = false,   // the nose gets exactly its wanted direction, the belly nearly
    HWMV_BELLY_FIRST = true,   // the belly gets exactly its wanted direction, the nose nearly
    HWMV_IMMEDIATELY = false,  // the ship gets its new angles immediately
    HWMV_SMOOTHLY = true,      // the ship turns by one step
};
// Points the ship's belly and nose in these two directions, both unit vectors. If they aren't perpendicular,
// only one of them can be exact: `belly_first` says which. `smoothly` is HWMV_IMMEDIATELY or HWMV_SMOOTHLY.
bool hwmv_align_to_pair(HWSHT_ship& ship, const MTT_vector& belly, const MTT_vector& nose, bool belly_first,
                        bool exactly, bool smoothly);

// Flies one tick of the player's ship while the player steers it: turns it about its own axes by these
// angles, applies the throttle and moves the ship. A positive roll banks to the right, a positive pitch lifts
// the nose, and a positive yaw turns to the left. If all three are 0, the ship levels itself, unless the
// player has switched that off. To prevent this, pass a full turn (MT_TURN) in place of a 0.
void hwmv_rotate_ship(HWSHT_ship& ship, int32_t roll, int32_t pitch, int32_t yaw);

// ---- aiming
struct HWMVT_aim {
    float distance;  // distance to the point that the object aims at
    // Before a turning step: the angles at which the object would face the point. Afterwards: how far it must
    // still turn, -180,000 to 180,000.
    int32_t x_angle, y_angle;
};
HWMVT_aim hwmv_det_aim_angles(const RNT_poly_object& object, const MTT_vector& point);
// Turns the object by at most `rate` towards the angles in `aim`. Then writes to `aim` how far the object
// must still turn.
void hwmv_step_aim_angles(int32_t rate, RNT_poly_object& object, HWMVT_aim& aim);
// Turn the ship one step towards the point, or away from it. Return how far the ship must still turn.
HWMVT_aim hwmv_steer_to(HWSHT_ship& ship, const MTT_vector& point);
HWMVT_aim hwmv_steer_away(HWSHT_ship& ship, const MTT_vector& point);
// Returns whether less than 3 degrees are left to turn. Most manoeuvres only then also level the ship.
bool hwmv_is_in_line(const HWMVT_aim& remaining);

bool hwmv_det_spheres_touch(const MTT_vector& a, float a_radius, const MTT_vector& b, float b_radius);

// Creates a streak of light that flies ahead from a random point of the ship's hull. Ships that arrive from
// light speed have such streaks. Fails if there are too many sparks or lines.
int hwmv_emit_streak(HWSHT_ship& ship);

// ---- flying one tick of a mode
void hwmv_arrive_from_light_speed(HWSHT_ship& ship);  // HWSH_ARRIVING
void hwmv_coast_after_arrival(HWSHT_ship& ship);      // HWSH_COASTING
// HWSH_DESTROYED: blows up the ship's components, then deletes the ship. The player's ship stays.
void hwmv_destroyed(HWSHT_ship& ship);
