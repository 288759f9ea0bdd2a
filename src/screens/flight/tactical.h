// tactical.h: the tactical screen. It shows the player's ship from a camera that the player turns around it.
// It has most marks and commands of the flight screen, all its windows, and the COMMAND CONSOLE.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWSHT_ship;

// ---- the camera. Its angles are relative to the player's ship, in thousandths of a degree. Saved games hold
// these values.
extern float scwn_tactical_distance;  // from the camera to the ship: 2 to 50 times the ship's size
extern int32_t scwn_tactical_pitch;   // at most 80 degrees up or down
extern int32_t scwn_tactical_yaw;
extern int32_t scwn_tactical_steering;  // 1: the player has steered in this frame

void scwn_init_view_angles();  // start-up
// Places the camera. If the ship flies low and the player doesn't steer it, also turns the ship level by one
// step.
void scwn_set_tactical_camera();
// Keys, the middle mouse button and the wheel move the camera. A joystick steers the ship; the mouse doesn't.
void scwn_get_tactical_input();

// Turns the ship one step towards level flight. The ship's underside has to point along the unit vector
// `down`. Returns true if the ship is level, or less than 3 degrees away from level flight.
bool scwn_level_ship(HWSHT_ship& ship, const MTT_vector& down);
