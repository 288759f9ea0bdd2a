// stage.h: the game on an empty stage, which a few lines of text fill with ships, debris and what happens to
// them. `tools/inspect stage FILE` plays such a text; inspect/stages/ has some.
//
// The empty stage is open space in sunlight, far from all bodies. The player stands at the origin and flies
// by hand from the cockpit. The lines of a recorded run work (frame/recording.h; "screen" only as the first,
// and frames pass at once), and those of the table in stage.cpp. "#" begins a comment.
#pragma once
#include <cstdio>
#include <string>

#include "base/maths.h"

struct HWSHT_ship;

// Follows the lines. The first call starts the game, with default settings. False after telling on standard
// error which line makes no sense.
bool scene_play(const std::string& lines);

// What the line "ship" does. Null when there is no such template, or no room.
HWSHT_ship* scene_add_ship(const std::string& design, int weapon_grade, const MTT_vector& position);

extern FILE* scene_output;                                  // of "print" and "shape"; standard output
extern int (*scene_save_picture)(const std::string& path);  // for "picture"; 0 when it is written
