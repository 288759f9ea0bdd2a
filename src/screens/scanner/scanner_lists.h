// scanner_lists.h: the rows of the scanner's page: what it reaches, in the order that the player has chosen.
#pragma once
#include <cstdint>

#include "surface/ring/fractal_ring.h"
#include "ui/win.h"

// An order that a page doesn't offer leaves its rows in that of their slots.
enum : int32_t { LR_BY_RANGE, LR_BY_ACTIVITY, LR_BY_SHIP_TYPE, LR_BY_MASS, LR_BY_CONTENTS };
extern int32_t lr_sort_key;

constexpr int LR_MAX_ROWS = 500;
extern WNT_row lr_rows[LR_MAX_ROWS];  // their values are slots in the pool of the page's kind
extern int32_t lr_row_count;
extern int32_t lr_selected;  // such a slot, -1 none
// The slots of asteroids are their places in frrg_scan_asteroids, which change. This names the selected one.
extern FRRGT_identity lr_selected_asteroid;

void lr_list_ships();  // the player's is always the first
void lr_list_debris();
void lr_list_asteroids();

// The slot of the first listed ship with that registration, in any case and with or without its dash; -1
// none.
int lr_find_registration(const char* text);
