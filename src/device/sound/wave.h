// wave.h: reads WAV files.
#pragma once
#include <cstdint>
#include <vector>

struct WVT_wave {
    int32_t rate;  // samples a second
    std::vector<int16_t> samples;
};

// Reads an uncompressed WAV file with 8 or 16 bits. Two channels are mixed into one, because OpenAL can't
// give a sound with two channels a position in the world. If the file can't be read, logs an error, and
// `wave` has no samples.
int wv_read_wav_file(const char* path, WVT_wave& wave);
