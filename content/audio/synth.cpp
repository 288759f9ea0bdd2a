#include "synth.h"

#include <algorithm>
#include <cmath>

#include "content.h"

double sine(double turns) {
    double x = turns - std::floor(turns + 0.5);  // the same angle, between -0.5 and 0.5 turns
    // The series is exact near 0 only. So an angle beyond a quarter turn, in either direction, is replaced by
    // the angle nearer 0 that has the same sine.
    if (x > 0.25) x = 0.5 - x;
    if (x < -0.25) x = -0.5 - x;
    constexpr double TWO_PI = 6.283185307179586;
    const double s = x * x * (TWO_PI * TWO_PI);  // the square of the angle in radians
    return TWO_PI * x *
           (1 - s / 6 * (1 - s / 20 * (1 - s / 42 * (1 - s / 72 * (1 - s / 110 * (1 - s / 156))))));
}

double power_of_2(double x) {
    if (x < -60) return 0;  // far too small to be heard
    const double whole = std::floor(x + 0.5);
    const double y = (x - whole) * 0.6931471805599453;  // the logarithm of 2
    // The series computes e to the power of y, which is 2 to the power of (x - whole).
    const double fraction =
        1 +
        y * (1 + y / 2 * (1 + y / 3 * (1 + y / 4 * (1 + y / 5 * (1 + y / 6 * (1 + y / 7 * (1 + y / 8)))))));
    return std::ldexp(fraction, int(whole));
}

double soft_clip(double x) {
    x = std::clamp(x, -3.0, 3.0);  // beyond 3 the formula exceeds 1
    return x * (27 + x * x) / (27 + 9 * x * x);
}

double smoothstep(double from, double to, double x) {
    const double share = std::clamp((x - from) / (to - from), 0.0, 1.0);
    return share * share * (3 - 2 * share);
}

double Noise::next() {
    // A linear congruential generator, whose lowest bits are hardly random.
    state = state * 1'664'525 + 1'013'904'223;
    return double(state >> 8) / 8'388'608 - 1;
}

Looped_noise::Looped_noise(double seconds, uint32_t seed) : samples(size_t(seconds * SYNTH_RATE)) {
    Noise noise{seed};
    for (double& s : samples) s = noise.next();
}

// ---- oscillators

static void advance(double& turns, double hertz) {
    turns += hertz / SYNTH_RATE;
    turns -= std::floor(turns);
}

double Oscillator::sine_wave(double hertz) {
    advance(turns, hertz);
    return sine(turns);
}

// Returns a correction to add to a wave that jumps from -1 to 1 at the end of each period. The jump, which
// would sound harsh, becomes a smooth curve over two samples. `turns` is the position in the period, 0 to 1,
// and `step` the part of a period that one sample takes.
static double smooth_jump(double turns, double step) {
    if (turns < step) {                 // just after the wave's jump
        const double x = turns / step;  // samples since the jump
        return x + x - x * x - 1;
    }
    if (turns > 1 - step) {                   // just before the wave's next jump
        const double x = (turns - 1) / step;  // samples until the jump, as a negative number
        return x * x + x + x + 1;
    }
    return 0;
}

double Oscillator::saw(double hertz) {
    advance(turns, hertz);
    return 2 * turns - 1 - smooth_jump(turns, hertz / SYNTH_RATE);
}

double Oscillator::square(double hertz) {
    advance(turns, hertz);
    // The wave jumps up at the start of each turn and down at half of it. `from_half` is the position counted
    // from there.
    const double from_half = turns < 0.5 ? turns + 0.5 : turns - 0.5, step = hertz / SYNTH_RATE;
    return (turns < 0.5 ? 1 : -1) + smooth_jump(turns, step) - smooth_jump(from_half, step);
}

// ---- filters

// This is a state-variable filter: a and b are the states of its two integrators, and g is how strongly one
// sample changes them.
Filter::Parts Filter::pass(double x, double hertz, double sharpness) {
    // How far a wave of this frequency turns in half a sample; 1 is a whole turn. The greatest frequency
    // keeps the angle below a quarter turn, where the tangent would be infinite.
    const double angle = std::clamp(hertz, 5.0, 0.47 * SYNTH_RATE) / SYNTH_RATE / 2;
    // The tangent of the angle: sine divided by cosine. A cosine is a sine that is a quarter turn ahead.
    const double g = sine(angle) / sine(angle + 0.25);
    const double damping = 1 / sharpness;
    // The three parts must add up to x: high + damping * band + low = x. With the formulas for `band` and
    // `low` below put into this equation, it gives `high`.
    const double high = (x - (g + damping) * a - b) / (1 + g * (g + damping));
    const double band = g * high + a, low = g * band + b;
    // `band` and `low` lie halfway between the old and the new states.
    a = g * high + band;
    b = g * band + low;
    return {low, band * damping, high};
}

Echo::Echo(double half_life, double size) {
    // The delays in milliseconds have no common divisor. Otherwise echoes would meet and ring like a bell.
    for (const double ms : {29.7, 37.1, 41.1, 43.7, 53.3, 61.9}) {
        const double seconds = ms * size / 1'000;
        lines.push_back({Samples(size_t(seconds * SYNTH_RATE)), 0, decay(seconds, half_life)});
    }
}

// Each delay line gets back its own output, less twice the mean of all outputs. So the sound of each line
// enters all others, and the echoes become dense.
double Echo::next(double x) {
    double sum = 0;
    for (Line& l : lines) sum += l.ring[l.at];
    const double twice_mean = sum * 2 / double(lines.size());
    for (Line& l : lines) {
        const double out = (l.ring[l.at] - twice_mean) * l.gain;
        l.dull += (out - l.dull) * 0.6;  // high tones fade sooner, as in a real room
        l.ring[l.at] = l.dull + x;
        l.at = (l.at + 1) % l.ring.size();
    }
    return sum / double(lines.size());
}

// ---- files

// Returns the mean strength of the loudest tenth of a second. Tones below 120 hertz hardly count, because the
// ear barely hears them.
static double det_loudness(const Samples& samples) {
    constexpr int PART_LENGTH = SYNTH_RATE / 10;
    Filter ear;
    double loudest = 0, sum = 0;  // sums of squares: of the loudest part so far and of the current part
    for (size_t i = 0; i < samples.size(); ++i) {
        const double heard = ear.high_pass(samples[i], 120);
        sum += heard * heard;
        if ((i + 1) % PART_LENGTH == 0 || i + 1 == samples.size()) {
            loudest = std::max(loudest, sum);
            sum = 0;
        }
    }
    return std::sqrt(loudest / PART_LENGTH);
}

// WAV files have the lowest byte of a number first.
static void put_number(std::string& text, uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) text += char(value >> 8 * i);
}

void write_sound(const std::string& path, Samples samples, double level, bool loops) {
    if (!loops) {
        const size_t in = SYNTH_RATE / 1'000, out = SYNTH_RATE / 50, size = samples.size();
        for (size_t i = 0; i < in; ++i) samples[i] *= double(i) / double(in);
        for (size_t i = 0; i < out; ++i) samples[size - 1 - i] *= double(i) / double(out);
    }
    const double wanted = power_of_2(level / 6.0206);  // 6.0206 decibels are twice as loud
    const double gain = wanted / det_loudness(samples);
    std::string data;
    for (const double s : samples) {
        // Peaks above half the range are pressed together smoothly. Cut off, they would crackle.
        const double x = s * gain, height = std::abs(x);
        const double softened = height < 0.5 ? height : 0.5 + 0.45 * soft_clip((height - 0.5) / 0.45);
        put_number(data, uint32_t(int32_t(std::lround(32'767 * (x < 0 ? -softened : softened)))), 2);
    }
    std::string head = "RIFF";
    put_number(head, uint32_t(36 + data.size()), 4);  // bytes that follow in the file
    head += "WAVEfmt ";
    put_number(head, 16, 4);  // length of this part of the header
    put_number(head, 1, 2);   // uncompressed
    put_number(head, 1, 2);   // one channel: the game can give only such sounds a place in space
    put_number(head, SYNTH_RATE, 4);
    put_number(head, 2 * SYNTH_RATE, 4);  // bytes a second
    put_number(head, 2, 2);               // bytes a sample
    put_number(head, 16, 2);              // bits a sample
    head += "data";
    put_number(head, uint32_t(data.size()), 4);
    write_file(path, head + data);
}
