// synth.h: building blocks of the game's sounds.
//
// A sound is a function of time, asked for its samples one after the other. Everything here is plain
// arithmetic: sines and powers of the C library may differ in their last digit from one processor to the
// next.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

constexpr int SYNTH_RATE = 22'050;  // samples a second
using Samples = std::vector<double>;

double sine(double turns);  // 1 is a whole turn
double power_of_2(double x);
inline double fade(double t, double half_life) {
    return power_of_2(-t / half_life);
}
double soften(double x);  // bends what goes beyond 1 back, as an overdriven amplifier does; never above 1
double smooth(double from, double to, double x);  // 0 below from, 1 above to, without a corner in between

// Straight lines between points (seconds, value); the first and last value hold outside.
struct Curve_point {
    double t, value;
};
double line(std::initializer_list<Curve_point> points, double t);

struct Noise {
    uint32_t state;
    double next();  // -1 to 1
};

struct Oscillator {
    double turns = 0;
    double sine_wave(double hertz);
    double saw(double hertz);  // without the false tones of a plain ramp
    double square(double hertz);
};

// Low, band and high pass in one. The sharpness is 0.7 for none, 10 for a whistle; the band's peak is 1.
struct Filter {
    double a = 0, b = 0;
    struct Parts {
        double low, band, high;
    };
    Parts pass(double x, double hertz, double sharpness = 0.7);
};

// Many dense echoes that die away: a large space. Times are those for half the level, seconds.
struct Echo {
    explicit Echo(double half_life, double size = 1);
    double next(double x);

private:
    struct Line {
        Samples ring;
        size_t at = 0;
        double gain, dull = 0;
    };
    std::vector<Line> lines;
};

template <typename Sound>
Samples render(double seconds, Sound&& sound) {
    Samples samples(size_t(seconds * SYNTH_RATE));
    for (size_t i = 0; i < samples.size(); ++i) samples[i] = sound(double(i) / SYNTH_RATE);
    return samples;
}

// A sound that goes on forever: it is made twice, and only the second time is kept, when filters have settled
// to what came before. Tones must make whole turns in that time, and noise must come from a Lap_noise.
template <typename Sound>
Samples render_loop(double seconds, Sound&& sound) {
    render(seconds, sound);
    return render(seconds, sound);
}
struct Lap_noise {
    Samples samples;
    Lap_noise(double seconds, uint32_t seed);
    double at(double t) const { return samples[size_t(t * SYNTH_RATE + 0.5) % samples.size()]; }
};

// Writes a WAV file. The loudest tenth of a second gets the given level, in decibels below full scale, as far
// as the peaks allow. One-shots begin and end in silence.
void write_sound(const std::string& path, Samples samples, double level, bool loops = false);
