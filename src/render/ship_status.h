// ship_status.h: four bars that tell how a ship is: SHIELDS, ENGINES, CRITICAL and WINGS.
#pragma once
#include <cstdint>

struct HWSHT_ship;

struct RNSHT_status {  // what is left, 0 to 1; 0 of what the ship doesn't have
    float shields, engines;
    float critical;  // of the worst of fuselage, neck, cockpit and bridge
    float wings;
};
RNSHT_status rnsh_det_ship_status(const HWSHT_ship& ship);

// Four lines of text height: the words in that colour, the bars 60 pixels right of them.
void rnsh_draw_ship_status(const HWSHT_ship& ship, uint32_t colour, int x, int y, int bar_width);
