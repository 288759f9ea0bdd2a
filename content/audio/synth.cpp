#include "synth.h"

#include <algorithm>
#include <cmath>

#include "content.h"

double sine(double turns) {
    double x = turns - std::floor(turns + 0.5);  // -0.5 to 0.5
    if (x > 0.25) x = 0.5 - x;
    if (x < -0.25) x = -0.5 - x;
    constexpr double a = 6.283185307179586, a2 = a * a;
    const double s = x * x * a2;
    return a * x * (1 - s / 6 * (1 - s / 20 * (1 - s / 42 * (1 - s / 72 * (1 - s / 110 * (1 - s / 156))))));
}

double power_of_2(double x) {
    if (x < -60) return 0;
    const double whole = std::floor(x + 0.5);
    const double y = (x - whole) * 0.6931471805599453;
    const double part =
        1 +
        y * (1 + y / 2 * (1 + y / 3 * (1 + y / 4 * (1 + y / 5 * (1 + y / 6 * (1 + y / 7 * (1 + y / 8)))))));
    return std::ldexp(part, int(whole));
}

double soften(double x) {
    x = std::clamp(x, -3.0, 3.0);
    return x * (27 + x * x) / (27 + 9 * x * x);
}

double smooth(double from, double to, double x) {
    const double way = std::clamp((x - from) / (to - from), 0.0, 1.0);
    return way * way * (3 - 2 * way);
}

double line(std::initializer_list<Curve_point> points, double t) {
    const Curve_point* before = points.begin();
    if (t <= before->t) return before->value;
    for (const Curve_point& p : points) {
        if (t < p.t) return before->value + (p.value - before->value) * (t - before->t) / (p.t - before->t);
        before = &p;
    }
    return before->value;
}

double Noise::next() {
    state = state * 1'664'525 + 1'013'904'223;
    return double(state >> 8) / 8'388'608 - 1;
}

Lap_noise::Lap_noise(double seconds, uint32_t seed) : samples(size_t(seconds * SYNTH_RATE)) {
    Noise noise{seed};
    for (double& s : samples) s = noise.next();
}

// ---- oscillators

static void turn(double& turns, double hertz) {
    turns += hertz / SYNTH_RATE;
    turns -= std::floor(turns);
}

double Oscillator::sine_wave(double hertz) {
    turn(turns, hertz);
    return sine(turns);
}

// The jump of a ramp, spread over two samples.
static double round_off(double turns, double step) {
    if (turns < step) {
        const double x = turns / step;
        return x + x - x * x - 1;
    }
    if (turns > 1 - step) {
        const double x = (turns - 1) / step;
        return x * x + x + x + 1;
    }
    return 0;
}

double Oscillator::saw(double hertz) {
    turn(turns, hertz);
    return 2 * turns - 1 - round_off(turns, hertz / SYNTH_RATE);
}

double Oscillator::square(double hertz) {
    turn(turns, hertz);
    const double half = turns < 0.5 ? turns + 0.5 : turns - 0.5, step = hertz / SYNTH_RATE;
    return (turns < 0.5 ? 1 : -1) + round_off(turns, step) - round_off(half, step);
}

// ---- filters

Filter::Parts Filter::pass(double x, double hertz, double sharpness) {
    const double way = std::clamp(hertz, 5.0, 0.47 * SYNTH_RATE) / SYNTH_RATE / 2;  // in turns
    const double g = sine(way) / sine(way + 0.25), damping = 1 / sharpness;
    const double high = (x - (g + damping) * a - b) / (1 + g * (g + damping));
    const double band = g * high + a, low = g * band + b;
    a = g * high + band;
    b = g * band + low;
    return {low, band * damping, high};
}

Echo::Echo(double half_life, double size) {
    // Lengths without a common measure, or the echoes would fall together and ring.
    for (const double ms : {29.7, 37.1, 41.1, 43.7, 53.3, 61.9}) {
        const double seconds = ms * size / 1'000;
        lines.push_back({Samples(size_t(seconds * SYNTH_RATE)), 0, fade(seconds, half_life)});
    }
}

double Echo::next(double x) {
    double sum = 0;
    for (Line& l : lines) sum += l.ring[l.at];
    const double shared = sum * 2 / double(lines.size());
    for (Line& l : lines) {
        const double out = (l.ring[l.at] - shared) * l.gain;
        l.dull += (out - l.dull) * 0.6;  // high tones die first
        l.ring[l.at] = l.dull + x;
        l.at = (l.at + 1) % l.ring.size();
    }
    return sum / double(lines.size());
}

// ---- files

// The ear hardly hears the lowest tones: they don't count.
static double loudest_part(const Samples& samples) {
    constexpr int PART = SYNTH_RATE / 10;
    Filter ear;
    double loudest = 0, sum = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double heard = ear.pass(samples[i], 120).high;
        sum += heard * heard;
        if ((i + 1) % PART == 0 || i + 1 == samples.size()) {
            loudest = std::max(loudest, sum);
            sum = 0;
        }
    }
    return std::sqrt(loudest / PART);
}

static void put(std::string& text, uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) text += char(value >> 8 * i);
}

void write_sound(const std::string& path, Samples samples, double level, bool loops) {
    if (!loops) {
        const size_t in = SYNTH_RATE / 1'000, out = SYNTH_RATE / 50, size = samples.size();
        for (size_t i = 0; i < in; ++i) samples[i] *= double(i) / double(in);
        for (size_t i = 0; i < out; ++i) samples[size - 1 - i] *= double(i) / double(out);
    }
    const double wanted = power_of_2(level / 6.0206);
    const double gain = wanted / loudest_part(samples);
    std::string data;
    for (const double s : samples) {
        // Peaks above half the range are bent, so that loud sounds stay clean.
        const double x = s * gain, size = std::abs(x);
        const double y = size < 0.5 ? size : 0.5 + 0.45 * soften((size - 0.5) / 0.45);
        put(data, uint32_t(int32_t(std::lround(32'767 * (x < 0 ? -y : y)))), 2);
    }
    std::string head = "RIFF";
    put(head, uint32_t(36 + data.size()), 4);
    head += "WAVEfmt ";
    put(head, 16, 4);
    put(head, 1, 2);  // uncompressed
    put(head, 1, 2);  // one channel: only such sounds have a place
    put(head, SYNTH_RATE, 4);
    put(head, 2 * SYNTH_RATE, 4);
    put(head, 2, 2);
    put(head, 16, 2);
    head += "data";
    put(head, uint32_t(data.size()), 4);
    write_file(path, head + data);
}
