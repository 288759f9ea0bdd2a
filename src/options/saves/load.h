// load.h: reads saved games. A file is checked before anything is touched, so one that is refused leaves the
// running game as it was. Each reader then puts what to tell the player, in English, into `text`.
#pragma once
#include <cstdint>
#include <string>

struct HWSHT_ship;

// Both return 0, or 1 when the file is refused.
int ld_load_game(const char* path, std::string& text);  // the whole world, as it was
// Only the player's ship, messages, contracts and what he has explored. He arrives in the saved system.
int ld_load_game_jump(const char* path, std::string& text);

enum LDT_reader { LD_LOAD, LD_JUMP };
int ld_check_file(const char* path, LDT_reader reader, std::string& text);  // their first step

// ---- from the header alone
int32_t ld_det_save_assets(const char* path, std::string& text);            // pounds; 0 when it tells none
int ld_load_status(const char* path, std::string& text, HWSHT_ship& ship);  // points and statistics. 0, or 1
