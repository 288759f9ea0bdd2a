// force_feedback.h: two forces that a joystick can have all the time: a spring pulls the stick to the centre,
// and friction resists its movement. SDL calls them conditions. These functions do nothing if the joystick
// can't push back.
#pragma once

void ff_start_conditions();
void ff_stop_conditions();
void ff_release_conditions();  // deletes the two forces from the joystick
// Creates the two forces again, with the strengths that the player has set (op_input_options). They don't act
// until ff_start_conditions is called.
void ff_recreate_conditions();
