// scanner_local.h: what the scanner's windows (scanner.cpp), lists and views share.
#pragma once
#include "career/economy.h"
#include "screens/scanner/scanner.h"
#include "surface/ring/fractal_ring.h"

constexpr int LR_ROW_CHARACTERS = 37;

struct LRT_material {
    int share;  // in an asteroid's composition
    int commodity;
};
constexpr LRT_material lr_materials[] = {{FRRG_FERROUS, EC_FERROUS_METALS},
                                         {FRRG_STRATEGIC, EC_STRATEGIC_METALS},
                                         {FRRG_PRECIOUS, EC_PRECIOUS_METALS},
                                         {FRRG_GEMSTONES, EC_GEMSTONES}};

// ---- the views of pane 1
void lr_reset_views();
void lr_ship_win_da_cb(WNT_pane& pane, int x, int y);
void lr_debris_win_da_cb(WNT_pane& pane, int x, int y);
void lr_asteroid_win_da_cb(WNT_pane& pane, int x, int y);
