// wave.h: reads WAV files.
#pragma once
#include <cstdint>
#include <vector>

struct WVT_wave {
    int32_t rate;  // samples a second
    std::vector<int16_t> samples;
};

// Reads an uncompressed file of 8 or 16 bits, one or two channels; two are mixed into one, since only such
// sounds have a place. Returns 0, or 1 after logging, with no samples.
int wv_read_wav_file(const char* path, WVT_wave& wave);
