// weapon_view.h: shows a cannon or missile in a shop or in the help: its model, and its data (damage, weight,
// price…).
//
// `group` is a group of the market: EC_GUNS (light cannons), EC_BEAMS (heavy cannons) or EC_MISSILES.
// `number` is the weapon's row in the table of this group.
#pragma once
#include <cstdint>

#include "ui/win.h"

// Returns a row of the Poly Table.
uint16_t dcwp_find_weapon_model(int group, int number);

// ---- drawing a weapon. Call these functions in the drawing function of a pane, in each frame. Each call
// adds a step to `angle`, so that the weapon turns.
// Draws the weapon in front of the stars. x and y are the pane's corner on the screen.
void dcwp_draw_weapon_view(const WNT_pane& pane, int x, int y, int group, int number, int32_t& angle);
// Draws a small picture of the weapon over a finished view. x, y: top left corner of the small picture.
void dcwp_draw_weapon_inset(int x, int y, int group, int number, int32_t& angle);
void dcwp_draw_missile_icon(int x, int y, int number);  // seen from its side; doesn't turn

constexpr int DCWP_TEXT = 1'000;  // room for the text of a weapon
// Writes the weapon's name, and below it one line each for its damage, weight, price and so on. The last line
// is the quantity in stock. It is left out if `stock` is null.
void dcwp_create_weapon_text(char (&text)[DCWP_TEXT], int group, int number, const char* price,
                             const char* stock);
void dcwp_draw_weapon_text(const WNT_pane& pane, int x, int y, const char* text);
