// synth.h: building blocks of the game's sounds.
//
// A sound is a function that gets the time in seconds and returns one sample, about -1 to 1. `render` calls
// it for each sample in order. Sine and power are our own, since those of the C library may differ in the
// last digit between processors, and the sound files are to be the same everywhere.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

constexpr int SYNTH_RATE = 22'050;  // samples a second
using Samples = std::vector<double>;

double sine(double turns);  // a whole turn is 1
double power_of_2(double x);
// Returns 1 at time 0 and half as much after each half-life, as the sound of a struck thing dies away. Both
// arguments are in seconds.
inline double decay(double t, double half_life) {
    return power_of_2(-t / half_life);
}
// Keeps a sample between -1 and 1 by bending loud parts, as an overdriven amplifier does, instead of cutting
// them.
double soft_clip(double x);
double smoothstep(double from, double to, double x);  // rises smoothly from 0 at `from` to 1 at `to`

struct Noise {       // white noise
    uint32_t state;  // starts as the seed
    double next();   // -1 to 1
};

// A tone. Each call returns its next sample, and may change its pitch.
struct Oscillator {
    double turns = 0;  // position within the wave, 0 to 1
    double sine_wave(double hertz);
    // The waves of the next two tones have jumps. They are smoothed, because they would sound harsh.
    double saw(double hertz);     // a buzzing tone, as of strings
    double square(double hertz);  // a hollow tone, as of a clarinet
};

// Splits a sound at a frequency into the part below it, the part around it and the part above it. `sharpness`
// is the filter's resonance: 0.7 has none, 10 whistles.
struct Filter {
    double a = 0, b = 0;  // what the filter keeps of earlier samples
    struct Parts {
        double low, band, high;
    };
    Parts pass(double x, double hertz, double sharpness = 0.7);
    double low_pass(double x, double hertz, double sharpness = 0.7) { return pass(x, hertz, sharpness).low; }
    double band_pass(double x, double hertz, double sharpness = 0.7) {
        return pass(x, hertz, sharpness).band;
    }
    double high_pass(double x, double hertz, double sharpness = 0.7) {
        return pass(x, hertz, sharpness).high;
    }
};

// The echo of a large room. `half_life` is the time in seconds in which the echo loses half its strength, and
// a `size` of 2 is a room twice as large.
struct Echo {
    explicit Echo(double half_life, double size = 1);
    double next(double x);  // takes the next sample of the sound, and returns the next sample of its echo

private:
    struct Line {         // one delay line
        Samples ring;     // the last samples; the oldest one leaves when a new one enters
        size_t at = 0;    // index of the oldest sample
        double gain;      // the share of the sound that remains after each echo
        double dull = 0;  // the last sample that was fed back into this delay line; softens high tones
    };
    std::vector<Line> lines;
};

// Calls sound(t) for each sample, where t is its time in seconds.
template <typename Sound>
Samples render(double seconds, Sound&& sound) {
    Samples samples(size_t(seconds * SYNTH_RATE));
    for (size_t i = 0; i < samples.size(); ++i) samples[i] = sound(double(i) / SYNTH_RATE);
    return samples;
}

// Like render, for a sound that the game repeats without a gap. Each tone must have a whole number of waves
// in `seconds`, and noise must come from a Looped_noise. Makes the sound twice and returns the second
// version: its start fits its end, because the filters still hold the end of the first version.
template <typename Sound>
Samples render_loop(double seconds, Sound&& sound) {
    render(seconds, sound);
    return render(seconds, sound);
}
struct Looped_noise {
    Samples samples;
    Looped_noise(double seconds, uint32_t seed);
    double at(double t) const { return samples[size_t(t * SYNTH_RATE + 0.5) % samples.size()]; }
};

// Writes a WAV file. `level` is the loudness of its loudest tenth of a second in decibels: 0 is the loudest
// that a file can hold, and 6 less is half as loud. High peaks are softened. A sound that doesn't loop is
// faded in and out, so that it doesn't click.
void write_sound(const std::string& path, Samples samples, double level, bool loops = false);
