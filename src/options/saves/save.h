// save.h: writes the whole world into a new file of user/saves/, named by the clock.
#pragma once
#include <cstdint>

struct HWSHT_ship;
struct SVT_save_image;

constexpr const char *SV_SAVES_FOLDER = "user/saves", *SV_RECYCLE_FOLDER = "user/recycle";

extern SVT_save_image* sv_save_image;  // every save, load and preview passes through it

void sv_init();          // start-up: the image
void sv_follow_clock();  // each frame: the emergency save may not ask for the time zone

enum : bool {
    SV_BY_PLAYER = false,
    SV_EMERGENCY =
        true,  // by the crash handler: allocates nothing, takes no lock, logs nothing, black picture
};
// Writes a new file, never over an old one. Returns 0, or 1 if no file was written. `emergency` is
// SV_BY_PLAYER or SV_EMERGENCY.
int sv_save_game(bool emergency);
extern char sv_last_path[64];  // of the last save

void sv_fill_image(bool emergency);  // the first step of a save: all but the time
// What the ship and all that it carries would fetch at station 0, in pounds; 0 when there is no such station.
int64_t sv_det_ship_assets(HWSHT_ship& ship);
