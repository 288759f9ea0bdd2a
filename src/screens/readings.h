// readings.h: the numbers that the game shows about ships and debris, such as distance, speed and mass, and
// how they are written. The target window, the scanner, the command console and the information screen all
// use these functions.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWEXT_debris;

struct SCT_text {  // a line of text; what doesn't fit is cut off
    char text[100];
};
[[gnu::format(printf, 1, 2)]] SCT_text sc_write(const char* format, ...);
// Writes the number without its fraction. For distances, which can be too large for 32 bits.
SCT_text sc_write_whole(double number);
// Writes a speed with one decimal. Further decimals are cut off, not rounded. The player's setting "speed
// multiplier" makes all ships faster, but doesn't change the speeds that are shown.
SCT_text sc_write_speed(float speed);

double sc_det_range(const MTT_vector& position);  // distance from the player's ship, world units

// These functions return the name of the cargo in a piece of debris (in the player's language), its mass in
// tons, and its speed in world units a tick.
const char* sc_det_contents_name(const HWEXT_debris& debris);
uint32_t sc_det_debris_mass(const HWEXT_debris& debris);
float sc_det_debris_speed(const HWEXT_debris& debris);
