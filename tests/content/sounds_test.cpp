// The sound files of the game: their length and loudness, and that none of them clicks.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <string>

#include "device/sound/wave.h"

namespace {

struct Expected {
    const char* name;
    double shortest, longest;  // permitted length in seconds
    bool loops;
};
constexpr Expected sounds_of_the_game[] = {
    {"explosion0", 1, 3, false},     {"engine0", 2, 6, true},       {"thrust0", 1, 1, false},
    {"rail_gun0", 0.2, 0.2, false},  {"laser0", 0.9, 0.9, false},   {"plasma0", 0.4, 0.4, false},
    {"collector0", 1.8, 1.8, false}, {"missile0", 1.5, 1.5, false}, {"disabled0", 1.5, 1.5, false},
    {"siren0", 1, 6, true},          {"jump_in0", 3, 3, false},     {"jump_out0", 3, 3, false},
    {"thunder0", 3, 6, false},       {"thunder1", 3, 6, false},     {"thunder2", 3, 6, false},
    {"user_engine", 2, 6, true},
};

// A large step from one sample to the next is heard as a click. So a sound must begin and end quietly. Sounds
// that are played in a loop need not be quiet there, but their last sample must be close to their first.
TEST(sounds, sounds_begin_and_end_without_a_click) {
    for (const Expected& e : sounds_of_the_game) {
        SCOPED_TRACE(e.name);
        WVT_wave wave;
        ASSERT_EQ(wv_read_wav_file(("sounds/" + std::string(e.name) + ".wav").c_str(), wave), 0);
        EXPECT_EQ(wave.rate, 22'050);
        const std::vector<int16_t>& s = wave.samples;
        const double seconds = double(s.size()) / wave.rate;
        EXPECT_GE(seconds, e.shortest - 0.001);
        EXPECT_LE(seconds, e.longest + 0.001);
        int peak = 0, steepest = 0;  // the loudest sample, and the largest step between two samples
        for (size_t i = 1; i < s.size(); ++i) {
            peak = std::max(peak, std::abs(s[i]));
            steepest = std::max(steepest, std::abs(s[i] - s[i - 1]));
        }
        EXPECT_GT(peak, 5'000);  // samples reach from -32,768 to 32,767
        EXPECT_LT(peak, 32'000);
        if (e.loops) {
            EXPECT_LE(std::abs(s.front() - s.back()), steepest);
        } else {
            EXPECT_LT(std::abs(s.front()) + std::abs(s.back()), 50);
        }
    }
}

// Players hear guns and engines for hours, so these must be soft and deep. user_engine is the engine of the
// player's own ship, engine0 that of other ships.
TEST(sounds, guns_are_softer_than_explosions_engines_hum_sirens_rise_and_thunder_does_not_hiss) {
    struct Tone {
        double loudness, hertz;
    };
    // Returns the loudness and pitch of a part of the sound, which begins at `from` (in seconds). The pitch
    // is the number of times that the samples rise above 0 in a second.
    const auto listen = [](const std::string& name, double from, double seconds) {
        WVT_wave wave;
        EXPECT_EQ(wv_read_wav_file(("sounds/" + name + ".wav").c_str(), wave), 0);
        const std::vector<int16_t>& s = wave.samples;
        // Leaves out the first sample, because each sample is compared with the one before it.
        const size_t first = size_t(from * wave.rate) + 1, count = size_t(seconds * wave.rate) - 1;
        Tone tone = {};
        for (size_t i = first; i < first + count; ++i) {
            tone.loudness += std::abs(s.at(i)) / double(count);
            tone.hertz += (s[i - 1] < 0 && s[i] >= 0) / seconds;
        }
        return tone;
    };
    EXPECT_LT(listen("rail_gun0", 0, 0.1).loudness, listen("explosion0", 0, 0.1).loudness / 2);
    EXPECT_LT(listen("user_engine", 0, 2).hertz, 400);
    EXPECT_LT(listen("engine0", 0, 2).hertz, 1.7 * listen("user_engine", 0, 2).hertz);
    // The siren rises for 1.2 seconds.
    EXPECT_GT(listen("siren0", 1.1, 0.2).hertz, 1.4 * listen("siren0", 0, 0.2).hertz);
    // In a storm there is thunder every second.
    for (const char* thunder : {"thunder0", "thunder1", "thunder2"})
        EXPECT_LT(listen(thunder, 0, 0.1).hertz, 2'000) << thunder;
}

// The sounds of a jump must be loudest when the picture shows the ship disappear, and when it appears again.
TEST(sounds, a_jump_is_loudest_when_the_ship_disappears_and_appears) {
    // Each sound, and the time in which the ship disappears or appears, in seconds from the beginning of the
    // sound
    for (const auto& [name, from, to] : {std::tuple("jump_out0", 2.2, 2.6), {"jump_in0", 0.2, 0.8}}) {
        WVT_wave wave;
        ASSERT_EQ(wv_read_wav_file(("sounds/" + std::string(name) + ".wav").c_str(), wave), 0);
        const auto loudest =
            std::ranges::max_element(wave.samples, {}, [](int16_t s) { return std::abs(s); });
        const double seconds = double(loudest - wave.samples.begin()) / wave.rate;
        EXPECT_TRUE(seconds > from && seconds < to) << name << " " << seconds;
    }
}

}  // namespace
