// force_feedback.h: two forces that a joystick can have all the time: a spring pulls the stick to the centre,
// and friction resists its movement. These functions do nothing if the joystick can't push back.
#pragma once

void ff_start_conditions();
void ff_stop_conditions();
void ff_release_conditions();  // deletes spring and friction from the joystick
// Creates the joystick's spring and friction again, with the strengths that the player has set
// (op_input_options). These two forces don't act until ff_start_conditions is called.
void ff_recreate_conditions();
