// star_labels.h: the label boxes of stars and planets, on both maps and in flight.
//
// They are drawn in 2D, over all that is there. Draw them together after the last 3D draw: each change
// between the two costs time.
#pragma once
#include <cstdint>

struct PLT_planet;
struct RNT_view;

// Beside that point of the screen. The fuel is what a jump there would take.
void gl_draw_star_label(int star, int x, int y, bool show_fuel);
void gl_draw_planet_label(const PLT_planet& body, int x, int y);

// In flight, while "Show Labels" is held: names the 100 brightest stars of the sky. The scene calls it after
// its last 3D draw.
void gl_draw_sky_labels(const RNT_view& view);
