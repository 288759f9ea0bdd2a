// scanner_local.h: shared by the files of the scanner: its windows (scanner.cpp), lists and views.
#pragma once
#include "career/economy.h"
#include "screens/scanner/scanner.h"
#include "surface/ring/fractal_ring.h"

constexpr int LR_ROW_CHARACTERS = 37;  // width of the list, in characters

struct LRT_material {  // a material that asteroids consist of
    int share;         // index in FRRGT_asteroid::composition, which holds its share in per cent
    int commodity;     // the commodity that miners sell it as: EC_FERROUS_METALS and so on
};
constexpr LRT_material lr_materials[] = {{FRRG_FERROUS, EC_FERROUS_METALS},
                                         {FRRG_STRATEGIC, EC_STRATEGIC_METALS},
                                         {FRRG_PRECIOUS, EC_PRECIOUS_METALS},
                                         {FRRG_GEMSTONES, EC_GEMSTONES}};

// ---- the pictures of what is selected, and the lines of text below them
void lr_reset_views();  // turns the models back to their first angles; call it when another page is opened
// The next three functions draw the selected ship, debris or asteroid, and write a text about it. x and y are
// the pane's corner on the screen.
void lr_ship_win_da_cb(WNT_pane& pane, int x, int y);
void lr_debris_win_da_cb(WNT_pane& pane, int x, int y);
void lr_asteroid_win_da_cb(WNT_pane& pane, int x, int y);
