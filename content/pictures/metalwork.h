// metalwork.h: paints plates, hatches, windows, wear and dirt on hulls, stations, buildings and weapons. An
// area is a rectangle of the surface, in texels.
#pragma once
#include "picture.h"

struct Plating {  // how add_plates divides an area
    uint32_t seed;
    int smallest = 9, largest = 34;  // length of a plate's sides in texels
    float tones = 0.1f;              // how much plates differ in brightness
    float seam = 0.8f;               // depth of the seams between plates, in texels
    float fittings = 0.35f;          // share of the plates with a hatch, a vent, rivets or a raised cover
};
// Divides the area into metal plates with seams between them. There is no seam along the edge of the area,
// because the game shows the area beside its mirror image or beside another picture.
void add_plates(Surface& surface, Cell area, const Plating& plating);

// Adds rivets along all four edges, two texels inside the area and `gap` texels apart.
void add_rivets(Surface& surface, Cell area, int gap);
void add_hatch(Surface& surface, Cell area);
// Adds dark slots: `upright` ones from top to bottom, otherwise from left to right.
void add_vent(Surface& surface, Cell area, bool upright = false);
// Paints a smooth, slightly raised panel over whatever was there.
void add_panel(Surface& surface, Cell area, Colour colour);
struct Windows {
    uint32_t seed;
    int width = 2, height = 2, pitch_x = 4, pitch_y = 6;  // size, and distance from one window to the next
    float lit = 0.7f;                                     // share of the windows that are lit
    Colour light = {1, 0.86f, 0.56f};
};
// Fills the area with rows of windows. Leaves out those that the surface's left or right edge would cut off.
void add_windows(Surface& surface, Cell area, const Windows& windows);
void add_hazard_band(Surface& surface, Cell area);  // slanting yellow and black stripes
// Paints a mark through which the surface shows a little.
void add_stripe(Surface& surface, const Shape& shape, Colour colour);

struct Wear {  // how old a surface looks: chips, dirt and streaks run from 0 (as new) to 1
    uint32_t seed;
    float chips = 0.5f;                    // paint that has come off at raised edges
    float dirt = 0.5f;                     // dull patches, and dark seams
    float streaks = 0.5f;                  // long marks of dirt from top to bottom
    Colour metal = {0.62f, 0.63f, 0.66f};  // what shows where paint has come off
};
// Makes a surface look old: paint comes off at raised edges, and dirt collects in seams. What is added after
// this call looks new.
void add_wear(Surface& surface, const Wear& wear);
