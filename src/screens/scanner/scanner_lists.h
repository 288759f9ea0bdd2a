// scanner_lists.h: the rows of the scanner's open page. They list all ships, debris or asteroids within
// range, in the order that the player has chosen.
#pragma once
#include <cstdint>

#include "surface/ring/fractal_ring.h"
#include "ui/win.h"

// What the rows are sorted by. If the open page doesn't offer this order, its rows are sorted by slot.
enum : int32_t { LR_BY_RANGE, LR_BY_ACTIVITY, LR_BY_SHIP_TYPE, LR_BY_MASS, LR_BY_CONTENTS };
extern int32_t lr_sort_key;

constexpr int LR_MAX_ROWS = 500;
// The rows of the open page's list. The value of a row is the slot of the ship or debris, or the index of the
// asteroid in frrg_scan_asteroids.
extern WNT_row lr_rows[LR_MAX_ROWS];
extern int32_t lr_row_count;
extern int32_t lr_selected;  // `value` of the selected row; -1: no row is selected
// The identity of the selected asteroid. Its index in frrg_scan_asteroids changes from frame to frame.
extern FRRGT_identity lr_selected_asteroid;

// These functions write the rows of one page.
void lr_list_ships();  // the player's own ship always comes first
void lr_list_debris();
void lr_list_asteroids();

// Finds a ship by its registration among the ships that the scanner lists. Returns its slot, or -1 if there
// is none. The player can type the registration in capitals or small letters, with or without its dash.
int lr_find_registration(const char* text);
