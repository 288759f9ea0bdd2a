// stage.h: runs a script that puts ships and debris into empty space and says what happens to them.
// `tools/inspect stage FILE` runs such a script; inspect/stages/ has examples.
//
// Each line of a script is a command:
//
//     player Tern speed 10                  gives the player a ship of the design "Tern", with a speed of 10
//     ship Ixil at 0 0 500 turned 180       adds another ship, 500 units ahead, which faces the player
//     arm player with LASER C-5
//     press left button for 20 frames       fires the guns
//
// The table COMMANDS in stage.cpp lists all commands. The lines of a recorded run (frame/recording.h) are
// commands, too; "screen" must then be the first line. "#" begins a comment.
//
// The script plays on the "stage": open space in sunlight, far from all bodies, and empty at first. The
// player's ship is at its origin and is flown by hand from the cockpit.
#pragma once
#include <cstdio>
#include <string>

#include "base/maths.h"

struct HWSHT_ship;

// Runs a script, of one or more lines. The first call starts the game, with default settings. If a line isn't
// valid, prints it to standard error and returns false.
bool scene_play(const std::string& lines);

// Adds a ship at rest, without equipment. weapon_grade is 0 to 5; 5 gives the best weapons. Returns null if
// there is no such design or no free slot.
HWSHT_ship* scene_add_ship(const std::string& design, int weapon_grade, const MTT_vector& position);

// The file to which the script commands "print" and "shape" write; at first standard output.
extern FILE* scene_output;
// The script command "picture" calls this function, which must write the picture and return 0 on success.
extern int (*scene_save_picture)(const std::string& path);
