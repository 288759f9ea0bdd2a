// ship_status.h: four bars that show the condition of a ship: SHIELDS, ENGINES, CRITICAL and WINGS.
#pragma once
#include <cstdint>

struct HWSHT_ship;

// How much of each is undamaged, from 0 to 1. 0 also if the ship has no such components.
struct RNSHT_status {
    float shields, engines;
    float critical;  // the most damaged of fuselage, neck, cockpit and bridge: without these the ship is lost
    float wings;
};
RNSHT_status rnsh_det_ship_status(const HWSHT_ship& ship);

// Draws the bars below each other. The words have this colour and begin at (x, y); the bars begin 60 pixels
// to the right of them. All sizes are pixels.
void rnsh_draw_ship_status(const HWSHT_ship& ship, uint32_t colour, int x, int y, int bar_width);
