// saves_local.h: what saving, checking and loading share. Only for the files of this folder.
#pragma once
#include <span>

#include "options/saves/load.h"
#include "options/saves/save.h"
#include "options/saves/save_image.h"

struct HWEXT_debris;
struct HWMST_missile;
struct HWSHSQLT_squadron_ship;

// Returns the first `count` records of an array, for loops.
template <typename Record, size_t ROOM, typename Count>
std::span<Record> sv_first_records(Record (&records)[ROOM], Count count) {
    return {records, size_t(count)};
}

// ---- fields that are the same in the game and in the file (save_fields.cpp). Each function copies them from
// the game into the record when saving, and back when loading. It leaves out what needs more than a copy,
// such as pointers.
enum SVT_direction { SV_SAVING, SV_LOADING };
void sv_copy_game_state(SVT_direction direction, SVT_game_state& saved);
void sv_copy_career(SVT_direction direction, SVT_save_header& saved, HWSHT_ship& ship);
void sv_copy_ship(SVT_direction direction, SVT_saved_ship& saved, HWSHT_ship& ship);
// Copies missile racks, weapons, and the damage of each component. Load them only into a ship that has the
// same components as the saved ship.
void sv_copy_fittings(SVT_direction direction, SVT_saved_ship& saved, HWSHT_ship& ship);
void sv_copy_missile(SVT_direction direction, SVT_saved_missile& saved, HWMST_missile& missile);
void sv_copy_planet(SVT_direction direction, SVT_saved_planet& saved, PLT_planet& body);
void sv_copy_squadron_ship(SVT_direction direction, SVT_saved_squadron_ship& saved,
                           HWSHSQLT_squadron_ship& entry);
void sv_copy_debris(SVT_direction direction, SVT_saved_debris& saved, HWEXT_debris& debris);

// Returns whether a ship in this attack phase flies attacks against another ship. Only then is its target
// saved: a freighter that defends itself with its turrets alone is loaded as being at peace.
bool sv_has_target(uint8_t attack_phase);
// Returns whether a ship in this attack phase attacks something that isn't a ship, such as an asteroid. The
// phase is saved, but loading ends the attack, because the file has no target for it.
bool sv_has_other_target(uint8_t attack_phase);

// The windows of five screens are saved. Returns the first window of a screen:
//   0 flight, 1 dock, 2 galactic map, 3 solar map, 4 information screen
constexpr int SV_WINDOW_LISTS = 5;
WNT_win* sv_find_window_list(int list);

// ---- checking a saved game before it is loaded
extern int ld_explored_count;  // how many stars the last checked file has in SVT_save_image::explored
// Bodies of the saved game's star system, as this system is today. The player may have edited the system
// since the game was saved.
extern PLT_planet* ld_preview_planets;
// Checks everything that will be loaded from a saved game: the whole world if the player has clicked LOAD, or
// only the player's ship and career for JUMP. Corrects angles and texts that are out of bounds. Returns null
// if there is no fault, otherwise a text for the error log that says what is wrong.
const char* ld_check_image(SVT_save_image& image, LDT_button button);
// Two results of ld_check_image for undamaged files. These texts are for the player. ld_edited_system: the
// player has edited the star system since the game was saved, so only the button JUMP can load the file.
// ld_lost_ship: the player's ship was destroyed.
extern const char *const ld_edited_system, *const ld_lost_ship;
