// readings.h: what target window, scanner, console and information screen tell of things, and how they write
// it.
#pragma once
#include <cstdint>

#include "base/maths.h"

struct HWEXT_debris;

struct SCT_text {  // a line; what is too long for it is cut
    char text[100];
};
[[gnu::format(printf, 1, 2)]] SCT_text sc_write(const char* format, ...);
SCT_text sc_write_whole(double number);  // without its fraction; a system is wider than 32 bits can count
SCT_text sc_write_speed(float speed);    // with tenths, not rounded; as if the speed multiplier were 1

double sc_det_range(const MTT_vector& position);  // from the player's ship

const char* sc_det_contents_name(const HWEXT_debris& debris);  // in the player's language
uint32_t sc_det_debris_mass(const HWEXT_debris& debris);       // tons
float sc_det_debris_speed(const HWEXT_debris& debris);
