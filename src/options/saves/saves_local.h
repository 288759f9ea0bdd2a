// saves_local.h: what saving, checking and loading share.
#pragma once
#include <span>

#include "options/saves/load.h"
#include "options/saves/save.h"
#include "options/saves/save_image.h"

struct HWEXT_debris;
struct HWMST_missile;
struct HWSHSQLT_squadron_ship;

template <typename Record, size_t ROOM, typename Count>
std::span<Record> sv_used(Record (&records)[ROOM], Count count) {
    return {records, size_t(count)};
}

// ---- the fields that go both ways as they are (save_fields.cpp). Pointers, and what one way does to a
// field, are the saver's and the loader's.
enum SVT_way { SV_SAVING, SV_LOADING };
void sv_carry_game_state(SVT_way way, SVT_game_state& saved);
void sv_carry_career(SVT_way way, SVT_save_header& saved, HWSHT_ship& ship);
void sv_carry_ship(SVT_way way, SVT_saved_ship& saved, HWSHT_ship& ship);
void sv_carry_fittings(SVT_way way, SVT_saved_ship& saved, HWSHT_ship& ship);  // what must fit its design
void sv_carry_missile(SVT_way way, SVT_saved_missile& saved, HWMST_missile& missile);
void sv_carry_planet(SVT_way way, SVT_saved_planet& saved, PLT_planet& body);
void sv_carry_squadron_ship(SVT_way way, SVT_saved_squadron_ship& saved, HWSHSQLT_squadron_ship& entry);
void sv_carry_debris(SVT_way way, SVT_saved_debris& saved, HWEXT_debris& debris);

bool sv_has_target(uint8_t attack_phase);  // a ship's target is saved in these phases only
// One that is no ship: the phase is saved, and dropped by a load.
bool sv_has_lost_target(uint8_t attack_phase);

constexpr int SV_WINDOW_LISTS = 5;
WNT_win* sv_find_window_list(int list);  // the first window of flight, dock, the maps, the information screen

// ---- the image of a file that has passed ld_check_file
extern int ld_explored_count;           // words of that section that the file holds
extern PLT_planet* ld_preview_planets;  // SL_MAX_BODIES of them, for the checks
// Brings angles and texts into their bounds, and checks all else that this reader will take (load_check.cpp).
// Null, or what is wrong.
const char* ld_check_image(SVT_save_image& image, LDT_reader reader);
// What it says of sound files that this reader can't take: the world no longer fits its system, which leaves
// JUMP, or the player's ship was lost.
extern const char *const ld_edited_system, *const ld_lost_ship;
