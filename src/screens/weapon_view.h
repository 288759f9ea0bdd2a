// weapon_view.h: a cannon or missile that the player looks at, in a shop or in the help: its model and
// figures.
//
// A weapon is a group of the market, EC_GUNS, EC_BEAMS or EC_MISSILES, and its row in that group's table.
#pragma once
#include <cstdint>

#include "ui/win.h"

uint16_t dcwp_find_weapon_model(int group, int number);  // row of the Poly Table

// ---- in the draw callback of a pane, whose corner is x and y. The angle moves on with each frame.
void dcwp_draw_weapon_view(const WNT_pane& pane, int x, int y, int group, int number, int32_t& angle);
// Over a view that is there already, from that corner.
void dcwp_draw_weapon_inset(int x, int y, int group, int number, int32_t& angle);
void dcwp_draw_missile_icon(int x, int y, int number);  // from the side

constexpr int DCWP_TEXT = 1'000;
// A line each for its name, its figures, the price and, unless that is null, the stock.
void dcwp_create_weapon_text(char (&text)[DCWP_TEXT], int group, int number, const char* price,
                             const char* stock);
void dcwp_draw_weapon_text(const WNT_pane& pane, int x, int y, const char* text);
