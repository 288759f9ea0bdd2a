// loopback.h: a simulated sound card that returns its samples to the test, so that the test gets exactly what
// a player would hear, without waiting. Create it before the game opens its sound card.
#pragma once
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cmath>
#include <cstdint>
#include <vector>

struct Loopback {
    static constexpr int RATE = 44'100;
    static constexpr int FRAME = RATE * 30 / 1000;  // samples for each ear in a frame of the game

    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    LPALCRENDERSAMPLESSOFT render = nullptr;

    Loopback() {
        const auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(
            alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        render = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        device = open(nullptr);
        const ALCint wanted[] = {ALC_FORMAT_CHANNELS_SOFT,
                                 ALC_STEREO_SOFT,
                                 ALC_FORMAT_TYPE_SOFT,
                                 ALC_SHORT_SOFT,
                                 ALC_FREQUENCY,
                                 RATE,
                                 ALC_MONO_SOURCES,
                                 300,
                                 0};
        context = alcCreateContext(device, wanted);
        alcMakeContextCurrent(context);
    }
    ~Loopback() {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }

    // Plays this many frames of the game and returns what is heard: pairs of samples, left and right.
    std::vector<int16_t> hear(int frames = 1) {
        std::vector<int16_t> samples(size_t(2 * FRAME * frames));
        render(device, samples.data(), FRAME * frames);
        return samples;
    }
};

// How loud a sound is in each ear: the root mean square of its samples, 0 to 32,767.
struct Level {
    double left, right;
};
inline Level level_of(const std::vector<int16_t>& samples) {
    double left = 0, right = 0;
    for (size_t i = 0; i + 1 < samples.size(); i += 2) {
        left += double(samples[i]) * samples[i];
        right += double(samples[i + 1]) * samples[i + 1];
    }
    const double count = double(samples.size()) / 2;
    return {std::sqrt(left / count), std::sqrt(right / count)};
}
