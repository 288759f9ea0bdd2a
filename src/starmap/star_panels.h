// star_panels.h: what the maps' windows write about a star or a body. What the player hasn't explored is left
// out.
#pragma once
#include "career/economy.h"

struct PLT_planet;

constexpr int GLIN_BLOCK = 501;     // five rows of 100 characters and a zero
constexpr int GLIN_PANEL = 16'000;  // room for any page with its market list

// Pages of text. The market list is for ships that carry a trading computer.
void glin_draw_star_physics(int star, const PLT_planet& system, bool market, char text[GLIN_PANEL]);
void glin_draw_planet_physics(int star, const PLT_planet& body, bool market, char text[GLIN_PANEL]);
void glin_draw_market_list(const ECT_market& market, char text[GLIN_PANEL]);  // appends

// Names and numbers in three columns, and the same in short.
void glin_draw_star_identity(int star, char text[GLIN_BLOCK]);
void glin_draw_star_summary(int star, char text[GLIN_BLOCK]);
