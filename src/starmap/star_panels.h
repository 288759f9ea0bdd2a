// star_panels.h: the texts about stars and bodies in the windows of both maps. They leave out what the player
// hasn't explored.
#pragma once
#include "career/economy.h"

struct PLT_planet;

constexpr int GLIN_BLOCK = 501;     // room for five rows of 100 characters, and the ending zero
constexpr int GLIN_PANEL = 16'000;  // room for any page with its list of goods

// These write a page about a star or a planet. With `market`, the page ends with the list of goods: the
// player needs a trading computer to see that.
void glin_draw_star_physics(int star, const PLT_planet& system, bool market, char text[GLIN_PANEL]);
void glin_draw_planet_physics(int star, const PLT_planet& body, bool market, char text[GLIN_PANEL]);
void glin_draw_market_list(const ECT_market& market, char text[GLIN_PANEL]);  // adds the list to the text

// These write a block of text about a star: its names and catalogue numbers, and who owns the system. The
// identity also has the star's position, and all of its numbers.
void glin_draw_star_identity(int star, char text[GLIN_BLOCK]);
void glin_draw_star_summary(int star, char text[GLIN_BLOCK]);
