// init_options.h: reads the player's settings at start-up, before anything that depends on them.
#pragma once
#include "base/options.h"

// Fills the records of base/options.h and the key maps. A file that is missing, of another size or another
// version gives its record every default; a value out of the range of its control is brought into it.
void in_load_options();
extern bool in_default_settings;  // set before start-up: as if there were no files

// The readers, one for each file, in the order in which in_load_options calls them. The key maps have theirs
// between the second and the third.
void in_load_video_options();
void in_load_input_options();
void in_load_window_options();
void in_load_user_options();

// What the readers do to values that are out of range.
void in_limit_options(OPT_video_options& record);
void in_limit_options(OPT_input_options& record);
void in_limit_options(OPT_window_options& record);
void in_limit_options(OPT_user_options& record);
