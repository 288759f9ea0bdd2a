// star_labels.h: boxes with the name and figures of a star or planet, for both maps and the flight view.
//
// Draw all labels together, after the last 3D model: each change between 3D and 2D drawing costs time.
#pragma once
#include <cstdint>

struct PLT_planet;
struct RNT_view;

// These functions draw a label beside this point of the screen. Star -1 gets no label. With `show_fuel`, the
// label of a star also says how much fuel a jump to this star would take.
void gl_draw_star_label(int star, int x, int y, bool show_fuel);
void gl_draw_planet_label(const PLT_planet& body, int x, int y);

// In flight, while the key "Show Labels" is held: names the 100 brightest stars of the sky. Call it after the
// last 3D model.
void gl_draw_sky_labels(const RNT_view& view);
