// force_feedback.h: the forces that a joystick has all the time: a spring draws it to the middle, friction
// resists its movement. All of this does nothing while op_input_options.force_feedback is 0.
#pragma once

void ff_start_conditions();
void ff_stop_conditions();
void ff_release_conditions();
void ff_recreate_conditions();  // with the strengths and the overall force of op_input_options
