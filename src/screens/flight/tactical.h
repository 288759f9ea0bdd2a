// tactical.h: the tactical screen: the player's ship from a camera that he turns around it. Windows, marks
// and commands are those of flight.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWSHT_ship;

// ---- the camera, in the ship's frame; saved
extern float scwn_tactical_distance;  // 2 to 50 times the ship's size
extern int32_t scwn_tactical_pitch;   // within 80 degrees of level
extern int32_t scwn_tactical_yaw;
extern int32_t scwn_tactical_steering;  // 1: the player has steered in this frame

void scwn_init_view_angles();     // start-up
void scwn_set_tactical_camera();  // for each pass; a ship that flies low and isn't steered levels meanwhile
void scwn_get_tactical_input();   // the camera's keys, middle button and wheel; keypad or joystick steer

// Turns it a step, its belly towards that unit vector. Whether it is level.
bool scwn_level_ship(HWSHT_ship& ship, const MTT_vector& down);
