// ogg_vorbis.h: reads Ogg Vorbis music files, part by part.
#pragma once
#include <cstdint>

int ogg_open(const char* path);  // closes the previous file; fails if the file can't be played
// Writes up to `count` samples for each channel. Sets `channels` to 1 or 2, and `rate` to the samples per
// second. Returns the number of samples written for each channel; 0 at the end of the file.
int ogg_fill(int16_t* samples, int count, int& channels, int& rate);
void ogg_close();
