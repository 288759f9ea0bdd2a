// stage.h: an empty stage in space, which a few lines of text fill with ships, debris and events.
// `tools/inspect stage FILE` plays such a text; inspect/stages/ has examples.
//
// The empty stage is open space in sunlight, far from all bodies. The player's ship is at the origin and is
// flown by hand from the cockpit. The table in stage.cpp lists the lines that can be used. The lines of a
// recorded run (frame/recording.h) can be used, too; "screen" must then be the first line. "#" begins a
// comment.
#pragma once
#include <cstdio>
#include <string>

#include "base/maths.h"

struct HWSHT_ship;

// Follows these lines of text, one after the other. The first call starts the game, with default settings. If
// a line isn't valid, prints it to standard error and returns false.
bool scene_play(const std::string& lines);

// Adds a ship at rest, without equipment. weapon_grade is 0 to 5; 5 gives the best weapons. Returns null if
// there is no such design or no free slot.
HWSHT_ship* scene_add_ship(const std::string& design, int weapon_grade, const MTT_vector& position);

// Where "print" and "shape", two of the lines that scene_play follows, write to; at first standard output.
extern FILE* scene_output;
// A line "picture" calls this function, which must write the picture and return 0 on success.
extern int (*scene_save_picture)(const std::string& path);
