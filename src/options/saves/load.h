// load.h: loads saved games, either the whole world (LOAD) or only the player's career (JUMP).
//
// A file is checked before anything changes, so the running game goes on unharmed if the file is refused.
// These files are refused:
//   - files of another version, because their fields may lie elsewhere. JUMP also reads SV_JUMP_VERSION
//   - files that end before the list of explored stars, which lies near the end of a whole file
//   - damaged files: they contain numbers that the game can't use, such as a slot beyond the end of a pool
//   - for LOAD: files whose star system has been edited since, because the saved world no longer fits it
//   - for JUMP: files in which the player's ship is exploding
// Every function here that can fail writes the reason into `text`, in English, for the player to read.
#pragma once
#include <cstdint>
#include <string>

struct HWSHT_ship;

// LOAD: replaces the world by the saved world. Returns 0, or 1 if the file was refused.
int ld_load_game(const char* path, std::string& text);
// JUMP: loads only the player's ship, messages, contracts and explored stars. The ship arrives at the star
// where the game was saved, in a newly created system. Returns 0, or 1 if the file was refused.
int ld_load_game_jump(const char* path, std::string& text);

enum LDT_button { LD_LOAD, LD_JUMP };  // the button with which the player loads a saved game
// The first step of ld_load_game and ld_load_game_jump: reads a saved game into sv_save_image, and checks
// everything that will be loaded from it. Returns 0. If the file is refused, returns 1 and writes the reason
// into `text`.
int ld_check_file(const char* path, LDT_button button, std::string& text);

// ---- for the button that gives the player the assets and the career of a saved game. These functions read
// only the header of the file.

// Returns the player's cash and the value of ship and cargo, in pounds. If the file can't be read or is too
// old to hold this sum, returns 0 and writes the reason into `text`.
int32_t ld_det_save_assets(const char* path, std::string& text);
// Copies the player's points with police and navy, and the statistics, from the file into the ship. Returns
// 0. If the file can't be read or is too old to hold them, returns 1 and writes the reason into `text`.
int ld_load_status(const char* path, std::string& text, HWSHT_ship& ship);
