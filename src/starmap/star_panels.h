// star_panels.h: writes the texts about stars and bodies for windows of the galactic map and the solar-system
// map. If the player hasn't explored a system or body, the text says so, and leaves out who lives there.
#pragma once
#include "career/economy.h"

struct PLT_planet;

constexpr int GLIN_BLOCK = 501;     // room for five rows of 100 characters, and the ending zero
constexpr int GLIN_PANEL = 16'000;  // room for any page with its list of goods

// These two functions write a page about a star or a planet. Star -1 stands for the star at which the player
// is. `system` is the record of the star's sun, which also holds the population, cities and market of the
// whole system. If `market` is true, the page ends with the list of goods that the market sells: the caller
// checks whether the player has the trading computer that this list needs.
void glin_draw_star_physics(int star, const PLT_planet& system, bool market, char text[GLIN_PANEL]);
void glin_draw_planet_physics(int star, const PLT_planet& body, bool market, char text[GLIN_PANEL]);
void glin_draw_market_list(const ECT_market& market, char text[GLIN_PANEL]);  // adds the list to the text

// These two functions write a block of text about a star: its names, its numbers in star catalogues, its
// spectral class, and how dangerous its system is. glin_draw_star_identity also writes the star's position,
// and more catalogue numbers than the other function.
void glin_draw_star_identity(int star, char text[GLIN_BLOCK]);
void glin_draw_star_summary(int star, char text[GLIN_BLOCK]);
