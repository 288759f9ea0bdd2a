// wav_file.h: makes small sound files for tests.
#pragma once
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <string>

#include "support/files.h"

// Returns the lowest `bytes` bytes of a value, the lowest first.
inline std::string little_endian(uint32_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += char(value >> 8 * i);
    return text;
}

// Returns the contents of a WAV file with these samples.
inline std::string wav_bytes(const std::string& samples, int channels, int bits, int rate) {
    const std::string format =
        little_endian(1, 2) + little_endian(uint32_t(channels), 2) + little_endian(uint32_t(rate), 4) +
        little_endian(uint32_t(rate * channels * bits / 8), 4) +
        little_endian(uint32_t(channels * bits / 8), 2) + little_endian(uint32_t(bits), 2);
    return "RIFF" + little_endian(uint32_t(36 + samples.size()), 4) + "WAVEfmt " + little_endian(16, 4) +
           format + "data" + little_endian(uint32_t(samples.size()), 4) + samples;
}

// Writes a WAV file with a tone: one channel, 16 bits.
inline void write_tone(const std::string& path, int milliseconds, int hertz = 440) {
    constexpr int RATE = 22'050;
    std::string samples;
    for (int i = 0; i < RATE * milliseconds / 1'000; ++i)
        samples += little_endian(uint16_t(int(12'000 * std::sin(2 * M_PI * hertz * i / RATE))), 2);
    write_text(path, wav_bytes(samples, 1, 16, RATE));
}
