#include "device/sound/wave.h"

#include <gtest/gtest.h>

#include "support/files.h"
#include "support/own_folder.h"
#include "support/wav_file.h"

namespace {

struct wave : testing::Test {
    Own_folder folder;
    WVT_wave sound;
    int read(const std::string& bytes) {
        write_text("a.wav", bytes);
        return wv_read_wav_file("a.wav", sound);
    }
};

TEST_F(wave, every_format_is_converted_to_one_channel_of_16_bits) {
    const std::string mono = little_endian(uint32_t(-20'000), 2) + little_endian(300, 2);
    // The arguments are samples, channels, bits and rate.
    ASSERT_EQ(read(wav_bytes(mono, 1, 16, 22'050)), 0);
    EXPECT_EQ(sound.rate, 22'050);
    EXPECT_EQ(sound.samples, (std::vector<int16_t>{-20'000, 300}));
    ASSERT_EQ(read(wav_bytes(mono, 2, 16, 8'000)), 0);
    EXPECT_EQ(sound.samples, (std::vector<int16_t>{-9'850})) << "the mean of both channels";
    ASSERT_EQ(read(wav_bytes({char(128), char(0), char(255)}, 1, 8, 8'000)), 0);
    EXPECT_EQ(sound.samples, (std::vector<int16_t>{0, -32'768, 32'512}));
    // Other programs write additional chunks between the known ones, some with an odd length.
    std::string extra = wav_bytes(mono, 1, 16, 22'050);
    extra.insert(12, "LIST" + little_endian(3, 4) + "abc" + '\0');
    ASSERT_EQ(read(extra), 0);
    EXPECT_EQ(sound.samples.size(), 2u);
}

// Cuts the file at every length and changes every byte of its header. Each time the file must be refused, or
// read without going past its end.
TEST_F(wave, damaged_files_are_refused_or_read_within_their_bounds) {
    constexpr size_t HEADER = 44, FRAME = 4;  // bytes; a frame is one sample for each of the two channels
    const std::string good = wav_bytes(std::string(40, 'x'), 2, 16, 22'050);
    for (size_t size = 0; size < good.size(); ++size) {
        const int result = read(good.substr(0, size));
        EXPECT_EQ(result, size < HEADER + FRAME ? 1 : 0) << size;
        EXPECT_EQ(sound.samples.size(), size < HEADER + FRAME ? 0 : (size - HEADER) / FRAME) << size;
    }
    for (size_t at = 0; at < HEADER; ++at)
        for (const int value : {0, 1, 127, 255}) {
            std::string bad = good;
            bad[at] = char(value);
            const bool refused = read(bad) != 0;
            EXPECT_EQ(refused, sound.samples.empty()) << at;
            EXPECT_LE(sound.samples.size(), 40u);
        }
    EXPECT_EQ(wv_read_wav_file("none.wav", sound), 1);
}

}  // namespace
