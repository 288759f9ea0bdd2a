// metalwork.h: plates, fittings, wear and dirt for all that was built: hulls, stations, houses, weapons.
#pragma once
#include "picture.h"

// Cuts the area into plates with seams between them. No seam runs along the area's own edge, where the
// texture is mirrored or meets its neighbour.
struct Plating {
    uint32_t seed;
    int smallest = 9, largest = 34;  // length of a plate's sides in texels
    float tones = 0.1f;              // how much plates differ in brightness
    float seam = 0.8f;               // depth
    float fittings = 0.35f;  // share of the plates that carry a hatch, a vent, rivets or a raised cover
};
void add_plates(Surface& surface, Cell area, const Plating& plating);

void add_rivets(Surface& surface, Cell area, int gap);             // along the inside of the area's edge
void add_hatch(Surface& surface, Cell area);                       // a lid with hinges and a handle
void add_vent(Surface& surface, Cell area, bool upright = false);  // dark slots between slats
// Smooth and slightly raised; covers what was there.
void add_panel(Surface& surface, Cell area, Colour colour);
// Rows of lit windows, each with a frame; some are dark. Pitch: from one window to the next.
struct Windows {
    uint32_t seed;
    int width = 2, height = 2, pitch_x = 4, pitch_y = 6;
    float lit = 0.7f;  // share
    Colour light = {1, 0.86f, 0.56f};
};
void add_windows(Surface& surface, Cell area, const Windows& windows);
void add_hazard_band(Surface& surface, Cell area);                     // yellow and black, slanting
void add_stripe(Surface& surface, const Shape& shape, Colour colour);  // paint, a little worn

// Time's work. Do it last, when the relief stands: paint comes off at edges, dirt settles in seams.
struct Wear {
    uint32_t seed;
    float chips = 0.5f;    // paint lost at edges, 0 to 1
    float dirt = 0.5f;     // dull patches and dark seams
    float streaks = 0.5f;  // along v, the way the wind blows or water runs
    Colour metal = {0.62f, 0.63f, 0.66f};
};
void add_wear(Surface& surface, const Wear& wear);
