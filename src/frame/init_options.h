// init_options.h: reads the player's settings at start-up, before the devices start.
#pragma once
#include "base/options.h"

// Reads all settings files into the records of base/options.h, and the player's keys into the key tables.
// Settings that are missing get their defaults, and values that are out of range are corrected.
void in_load_options();
extern bool in_default_settings;  // tests set this before start-up: all settings then get their defaults

// Each of these functions reads one settings file. in_load_options calls them.
void in_load_video_options();
void in_load_input_options();
void in_load_window_options();
void in_load_user_options();

// Correct values that are out of range. Most settings that no window offers aren't checked.
void in_limit_options(OPT_video_options& record);
void in_limit_options(OPT_input_options& record);
void in_limit_options(OPT_window_options& record);
void in_limit_options(OPT_user_options& record);
