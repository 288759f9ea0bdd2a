// ship_status.h: four bars that show the condition of a ship: SHIELDS, ENGINES, CRITICAL and WINGS.
#pragma once
#include <cstdint>

struct HWSHT_ship;

// The undamaged share of these parts of a ship, from 0 to 1. If the ship has no wings, for example, `wings`
// is 0.
struct RNSHT_status {
    float shields, engines;
    float critical;  // the most damaged of fuselage, neck, cockpit and bridge: without these the ship is lost
    float wings;
};
RNSHT_status rnsh_det_ship_status(const HWSHT_ship& ship);

// Draws a bar for each value of RNSHT_status, one below the other, with its name on the left. The first name
// begins at (x, y), and the bars 60 pixels to its right. `colour` is the colour of the names. All sizes are
// in pixels.
void rnsh_draw_ship_status(const HWSHT_ship& ship, uint32_t colour, int x, int y, int bar_width);
