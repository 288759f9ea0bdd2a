// save.h: saves the game: writes the whole world into a new file of the folder user/saves/.
#pragma once
#include <cstdint>

struct HWSHT_ship;
struct SVT_save_image;

// Folder of the saved games, and the recycle bin: the folder of the games that the player has deleted.
constexpr const char *SV_SAVES_FOLDER = "user/saves", *SV_RECYCLE_FOLDER = "user/recycle";

// A buffer for one saved game, allocated at start-up. Saving a game, loading a game and reading a file's
// header all overwrite this buffer.
extern SVT_save_image* sv_save_image;

void sv_init();  // allocates the buffers for saving and loading; called once, at start-up
// Remembers the offset of the player's time zone. Called in each frame, because an emergency save mustn't ask
// the operating system for it.
void sv_follow_clock();

enum : bool {
    SV_BY_PLAYER = false,
    // The crash handler saves the game. It must not allocate memory, wait for a lock or write to the log. In
    // the list of saved games, this game has a black picture.
    SV_EMERGENCY = true,
};
// Saves the game in a new file, whose name is the current date and time. Never replaces a file. Returns 0, or
// 1 if the file couldn't be written. Logs an error then, except in an emergency. `emergency` is SV_BY_PLAYER
// or SV_EMERGENCY.
int sv_save_game(bool emergency);
extern char sv_last_path[64];  // path of the file that the last save has written, or tried to

// Fills sv_save_image with the state of the game, except for the time of the save. The first step of
// sv_save_game.
void sv_fill_image(bool emergency);
// Returns what the ship and its cargo are worth at the prices of station 0, in pounds, minus the cost of
// repairs. Returns 0 if the system has no station 0. Also updates cost_totals and component_costs in the
// ship.
int64_t sv_det_ship_assets(HWSHT_ship& ship);
