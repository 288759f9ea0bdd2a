// scanner_local.h: what the scanner's windows (scanner.cpp), lists and views share.
#pragma once
#include "screens/scanner/scanner.h"

constexpr int LR_ROW_CHARACTERS = 37;

// ---- the views of pane 1
void lr_reset_views();
void lr_ship_win_da_cb(WNT_pane& pane, int x, int y);
void lr_debris_win_da_cb(WNT_pane& pane, int x, int y);
void lr_asteroid_win_da_cb(WNT_pane& pane, int x, int y);
