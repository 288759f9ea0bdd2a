// ogg_vorbis.h: turns an Ogg Vorbis file into samples, piece by piece.
#pragma once
#include <cstdint>

int ogg_open(const char* path);  // 0, or 1 after logging
// Writes up to `count` samples for each channel and says how many channels (1 or 2) and samples a second
// there are. Returns how many were written; 0 at the end.
int ogg_fill(int16_t* samples, int count, int& channels, int& rate);
void ogg_close();
