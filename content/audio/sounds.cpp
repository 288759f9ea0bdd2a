// sounds.cpp: the sound effects. Players hear them for hours, so frequent sounds are short, soft and dull,
// and only rare events are loud.
//
// Each function builds one sound from tones and filtered noise; the numbers were tuned by ear. t is the time
// in seconds, and `hiss` a sample of noise. A fifth has 1.5 times the pitch of its root. Here it is a little
// out of tune, which sounds fuller.
#include <algorithm>
#include <array>
#include <cmath>

#include "content.h"
#include "synth.h"

namespace {
// Short clicks at random moments, each at another pitch: sparks, crackling, falling pieces.
struct Crackle {
    Noise noise;
    Filter ring;
    double hertz = 2'000;
    double next(double clicks_a_second, double lowest, double highest, double sharpness) {
        const bool click = noise.next() * 0.5 + 0.5 < clicks_a_second / SYNTH_RATE;
        if (click) hertz = lowest + (highest - lowest) * (noise.next() * 0.5 + 0.5);
        return ring.band_pass(click ? 20 * (0.6 + 0.4 * noise.next()) : 0, hertz, sharpness);
    }
};
}  // namespace

// ---- weapons

static Samples rail_gun() {
    Noise noise{21};
    Oscillator falling, blow, ring1, ring2;
    Filter tap;
    return render(0.2, [&](double t) {
        return 0.5 * tap.band_pass(noise.next(), 1'800) * decay(t, 0.004) +
               0.6 * falling.sine_wave(190 + 1'500 * decay(t, 0.009)) * decay(t, 0.018) +
               0.9 * blow.sine_wave(75 + 110 * decay(t, 0.03)) * decay(t, 0.035) +
               0.1 * (ring1.sine_wave(1'130) + ring2.sine_wave(1'687)) * decay(t, 0.022);  // metal that rings
    });
}

static Samples laser() {
    Noise noise{31};
    Oscillator root, fifth, throb, octave_below;
    Filter dull, air;
    return render(0.9, [&](double t) {
        // The pitch begins high, falls quickly, then sinks slowly.
        const double hertz = 250 + 60 * decay(t, 0.4) + 620 * decay(t, 0.03);
        const double tone =
            0.5 * root.saw(hertz) + 0.5 * fifth.saw(hertz * 1.507) + 0.5 * octave_below.sine_wave(hertz / 2);
        const double warm = dull.low_pass(tone, 500 + 2'400 * decay(t, 0.12), 1.4);
        const double hiss = air.band_pass(noise.next(), 2'600, 1.5);
        const double throbbing = 0.85 + 0.15 * throb.sine_wave(47);
        // The first smoothstep lets the sound begin without a click.
        return (warm * throbbing + 0.12 * hiss) * smoothstep(0, 0.004, t) * (0.35 + 0.65 * decay(t, 0.12)) *
               (1 - smoothstep(0.45, 0.9, t));
    });
}

static Samples plasma() {
    Noise noise{41};
    Oscillator tone, wobble, octave_below;
    Filter sizzle, dull;
    return render(0.4, [&](double t) {
        const double hertz = 62 + 430 * decay(t, 0.035);
        // The pitch wavers so fast that the tone sounds rough at first.
        const double vibrato = 1 + 1.1 * decay(t, 0.08) * wobble.sine_wave(hertz * 1.5);
        const double falling = tone.sine_wave(hertz * vibrato) + 0.7 * octave_below.sine_wave(hertz / 2);
        const double hiss = sizzle.band_pass(noise.next(), 500 + 2'600 * decay(t, 0.06), 1.2);
        const double fading_tone = soft_clip(1.6 * falling) * decay(t, 0.09),
                     fading_hiss = 0.8 * hiss * decay(t, 0.05);
        return dull.low_pass(fading_tone + fading_hiss, 2'600) * smoothstep(0, 0.003, t);
    });
}

static Samples missile() {
    Noise noise{51};
    Oscillator thud, whistle;
    Filter flame, roar, rough;
    return render(1.5, [&](double t) {
        const double hiss = noise.next();
        const double engine_loudness =
            smoothstep(0.03, 0.12, t) * decay(t, 0.42) * (1 - smoothstep(0.9, 1.5, t));
        const double flicker = 1 + 1.5 * rough.low_pass(hiss, 28);
        return 0.9 * thud.sine_wave(55 + 120 * decay(t, 0.03)) * decay(t, 0.06) +
               engine_loudness * flicker *
                   (1.1 * flame.band_pass(hiss, 420 + 2'300 * decay(t, 0.3), 0.9) +
                    1.6 * roar.low_pass(hiss, 170)) +
               0.05 * engine_loudness * whistle.sine_wave(340 + 420 * decay(t, 0.5));
    });
}

// A debris collector is a beam that pulls floating cargo into the ship. It sounds like a humming chord of
// four tones with a soft hiss.
static Samples collector() {
    Noise noise{61};
    Oscillator tone[4], sway, flutter;
    Filter dull, shimmer;
    return render(1.8, [&](double t) {
        static constexpr double chord[4] = {146.8, 220, 293.7, 440};  // hertz
        // The pitch slides up to its place at the start, and always wavers.
        const double bend = 1 + 0.006 * sway.sine_wave(5.5) - 0.06 * decay(t, 0.15);
        double hum = 0;
        // Higher tones are softer, and a little out of tune.
        for (int i = 0; i < 4; ++i) hum += tone[i].saw(chord[i] * bend * (1 + 0.002 * i)) / (1 + i);
        const double brightness = 350 + 900 * smoothstep(0, 0.9, t) * (1 - smoothstep(0.9, 1.8, t));
        const double air = shimmer.band_pass(noise.next(), 2'400 + 500 * smoothstep(0, 1.8, t), 4);
        return (dull.low_pass(hum, brightness, 1.2) + 0.25 * air) * (0.75 + 0.25 * flutter.sine_wave(11)) *
               smoothstep(0, 0.25, t) * (1 - smoothstep(1.1, 1.8, t));
    });
}

// ---- ships

namespace {
// The start of an explosion: a sharp crack, a burst of fire and a deep blow, all at the same time.
struct Blast {
    Filter crack, fire;
    Oscillator blow;
    double next(double t, double hiss) {
        return 0.7 * crack.high_pass(hiss, 1'300) * decay(t, 0.01) +
               1.5 * fire.low_pass(hiss, 160 + 4'800 * decay(t, 0.09), 0.8) * decay(t, 0.16) +
               1.2 * blow.sine_wave(34 + 100 * decay(t, 0.05)) * decay(t, 0.17);
    }
};

// The rumble that follows an explosion. Its loudness changes slowly and at random.
struct Rumble {
    Filter deep, slow;
    double next(double t, double hiss) {
        const double rolling = 0.5 + 3 * std::abs(slow.low_pass(hiss, 9));
        return 4.5 * deep.low_pass(hiss, 130) * rolling * smoothstep(0.02, 0.15, t) * decay(t, 0.42);
    }
};
}  // namespace

// The clicks become fewer and fewer.
static double next_falling_pieces(Crackle& pieces, double t) {
    constexpr double LOWEST = 500, HIGHEST = 2'600;  // hertz
    constexpr double SHARPNESS = 6;
    const double clicks_a_second = 90 * decay(t, 0.5);
    const double clicks = pieces.next(clicks_a_second, LOWEST, HIGHEST, SHARPNESS);
    return 0.12 * clicks * smoothstep(0.1, 0.3, t) * decay(t, 0.5);
}

static Samples explosion() {
    Noise noise{71};
    Crackle pieces{.noise = {72}, .ring = {}};
    Blast blast;
    Rumble rumble;
    Echo echo(0.3, 1.4);
    return render(2.8, [&](double t) {
        const double hiss = noise.next();
        const double without_echo =
            soft_clip(1.3 * blast.next(t, hiss)) + (rumble.next(t, hiss) + next_falling_pieces(pieces, t));
        const double fade_out = 1 - smoothstep(1.9, 2.8, t);
        return (without_echo + 0.5 * echo.next(without_echo)) * fade_out;
    });
}

namespace {
// The hum of a ship's power while it fails: the pitch sinks, and the hum stutters until it is silent.
struct Failing_power {
    Oscillator root, fifth, stutter;
    Filter dull;
    double next(double t) {
        const double power = decay(t, 0.3);  // 1 at the start, then less and less
        const double hertz = 42 + 330 * power;
        const double tones = 0.6 * root.saw(hertz) + 0.4 * fifth.saw(hertz * 1.498);
        const double hum = dull.low_pass(tones, 180 + 1'900 * power, 1.3);
        const double audible =  // 1 while the hum is heard, 0 in its gaps
            smoothstep(-0.35, 0.35, stutter.sine_wave(7 + 15 * power));
        const double fade_out = 1 - smoothstep(0.75, 1.1, t);
        return hum * (0.3 + 0.7 * audible) * fade_out;
    }
};
}  // namespace

// A ship is disabled: the hum of its power fails, sparks fly, and then comes a heavy thud.
static Samples disabled() {
    constexpr double THUD_TIME = 0.85;  // seconds
    Crackle sparks{.noise = {82}, .ring = {}};
    Failing_power power;
    Oscillator thud;
    Echo echo(0.2, 0.7);
    return render(1.5, [&](double t) {
        double without_echo = power.next(t);
        constexpr double SHARPNESS = 3;
        without_echo += 0.16 * sparks.next(70, 1'500, 4'200, SHARPNESS) * decay(t, 0.35);
        if (const double since_thud = t - THUD_TIME; since_thud >= 0)
            without_echo += 1.1 * thud.sine_wave(48 + 70 * decay(since_thud, 0.03)) * decay(since_thud, 0.09);
        const double fade_out = 1 - smoothstep(1.2, 1.5, t);
        return (without_echo + 0.5 * echo.next(without_echo)) * fade_out;
    });
}

// A ship makes this sound when it starts to move or reverses.
static Samples thrust() {
    Noise noise{91};
    Filter jet, low, rough;
    return render(1, [&](double t) {
        const double hiss = noise.next();
        const double push = smoothstep(0, 0.3, t) * (1 - smoothstep(0.35, 1, t));
        return push * (1 + rough.low_pass(hiss, 20)) *
               (jet.band_pass(hiss, 260 + 900 * push, 1.1) + 1.4 * low.low_pass(hiss, 150));
    });
}

// This is the hum of other ships.
static Samples engine() {
    // Each tone must have a whole number of waves in this time: 162 / LOOP hertz is 162 waves.
    constexpr double LOOP = 3;
    const Looped_noise noise(LOOP, 101);
    Filter dull, air;
    Oscillator root, fifth, octave;
    return render_loop(LOOP, [&](double t) {
        const double hum = root.saw(162 / LOOP) + 0.6 * fifth.saw(244 / LOOP) + 0.5 * octave.saw(325 / LOOP);
        const double sway = 1 + 0.12 * sine(t / LOOP) + 0.08 * sine(2 * t / LOOP + 0.3);
        const double dull_hum = dull.low_pass(hum, 460 * sway, 0.9);
        const double hiss_of_air = air.band_pass(noise.at(t), 620, 0.8);
        return dull_hum + 0.9 * hiss_of_air * sway;
    });
}

// The player hears the hum of their own engine whenever the ship changes its speed, so it is deep and calm.
static Samples user_engine() {
    constexpr double LOOP = 5;
    const Looped_noise noise(LOOP, 111);
    Filter rumble, air, dull;
    Oscillator root, fifth, octave, turbine;
    return render_loop(LOOP, [&](double t) {
        const double sway = 1 + 0.1 * sine(t / LOOP) + 0.07 * sine(3 * t / LOOP + 0.2);
        const double hum =
            0.5 * root.saw(226 / LOOP) + 0.35 * fifth.saw(340 / LOOP) + 0.3 * octave.saw(453 / LOOP);
        return 2.4 * rumble.low_pass(noise.at(t), 140) * sway + 0.9 * dull.low_pass(hum, 300) +
               0.3 * air.band_pass(noise.at(t), 700, 0.7) * (2 - sway) +  // louder while the rumble is softer
               0.012 * turbine.sine_wave(2'900 / LOOP + 4 * sine(2 * t / LOOP));
    });
}

static Samples siren() {
    constexpr double LOOP = 2.4;  // the mean pitch, 690 hertz, has a whole number of waves in this time
    Oscillator horn_tone, octave_below;
    Filter dull, echo_dull;
    Echo echo(0.12, 0.8);
    return render_loop(LOOP, [&](double t) {
        const double hertz = 690 + 190 * sine(t / LOOP - 0.25);
        const double horn =
            dull.low_pass(0.6 * horn_tone.square(hertz) + 0.4 * octave_below.square(hertz / 2), 1'500, 1);
        return horn + 0.5 * echo_dull.low_pass(echo.next(horn), 1'200);
    });
}

// ---- light speed

namespace {
// The three tones of a ship that prepares its jump. The pitch rises with `rise`, from 0 to 1.
struct Rising_tones {
    Oscillator root, fifth, detuned;
    Filter dull;
    double next(double rise) {
        const double hertz = 55 * power_of_2(3.6 * rise * rise);
        const double tones =
            root.saw(hertz) + 0.7 * fifth.saw(hertz * 1.503) + 0.5 * detuned.saw(hertz * 0.998);
        return dull.low_pass(tones, 200 + 2'200 * rise * rise, 1.2);
    }
};

// The boom at the end of the jump: a burst of noise, and a deep tone that falls.
struct Jump_boom {
    Filter burst;
    Oscillator deep;
    double next(double t, double hiss) {
        return 1.3 * burst.low_pass(hiss, 150 + 4'000 * decay(t, 0.05), 0.8) * decay(t, 0.07) +
               1.1 * deep.sine_wave(38 + 140 * decay(t, 0.04)) * decay(t, 0.12);
    }
};
}  // namespace

// The game removes the ship after three seconds, when the sound ends.
static Samples jump_out() {
    constexpr double BOOM_TIME = 2.3;  // seconds
    Noise noise{121};
    Rising_tones tones;
    Filter wind;
    Jump_boom boom;
    Echo echo(0.25, 1.6);
    return render(3, [&](double t) {
        const double hiss = noise.next();
        double without_echo;
        if (t < BOOM_TIME) {
            const double rise = smoothstep(0, BOOM_TIME, t);
            const double air = 0.8 * wind.band_pass(hiss, 200 + 1'900 * rise * rise, 1.5) * rise;
            without_echo = (0.25 + 0.75 * rise) * smoothstep(0, 0.3, t) * (0.5 * tones.next(rise) + air);
        } else {
            without_echo = boom.next(t - BOOM_TIME, hiss);
        }
        const double fade_out = 1 - smoothstep(2.65, 3, t);
        return (soft_clip(without_echo) + 0.7 * echo.next(without_echo)) * fade_out;
    });
}

static Samples jump_in() {
    constexpr double BOOM_TIME = 0.28;  // seconds
    Noise noise{131};
    Oscillator root, fifth, boom;
    Filter dull, wind, burst;
    Echo echo(0.4, 1.6);
    return render(3, [&](double t) {
        const double hiss = noise.next(), since = t - BOOM_TIME;  // negative before the boom
        double without_echo = 0;
        if (since < 0) {  // the rush of air
            const double progress = t / BOOM_TIME;
            without_echo = 0.8 * progress * progress * progress *
                           wind.band_pass(hiss, 300 + 3'000 * progress * progress, 1.3);
        } else {
            // The boom: a burst of noise and a deep blow.
            without_echo =
                1.2 * burst.low_pass(hiss, 180 + 3'600 * decay(since, 0.07), 0.8) * decay(since, 0.11);
            without_echo += 1.2 * boom.sine_wave(36 + 110 * decay(since, 0.05)) * decay(since, 0.2);
            // The hum: two tones, which sink and become duller.
            const double hertz = 52 + 420 * decay(since, 0.35);
            const double tones = root.saw(hertz) + 0.7 * fifth.saw(hertz * 1.503);
            const double hum = dull.low_pass(tones, 160 + 1'700 * decay(since, 0.35), 1.2);
            without_echo += 0.45 * hum * smoothstep(0, 0.1, since) * decay(since, 0.55);
        }
        return (soft_clip(without_echo) + 0.6 * echo.next(without_echo)) * (1 - smoothstep(2, 3, t));
    });
}

// ---- weather

namespace {
struct Clap {
    double time, loudness;  // time in seconds, loudness about 0.1 to 1
};
}  // namespace

// The claps become rarer and softer, and leave the last two seconds to the echo.
static std::array<Clap, 9> choose_claps(uint32_t seed, double seconds) {
    Noise chance{seed};
    std::array<Clap, 9> claps;
    for (int i = 0; i < 9; ++i) {
        const double progress = i / 9.0;
        claps[size_t(i)] = {
            0.04 + (seconds - 1.9) * progress * std::sqrt(progress) + 0.15 * (0.5 + 0.5 * chance.next()),
            (1 - 0.45 * progress) * (0.6 + 0.4 * chance.next())};
    }
    return claps;
}

// `nearness` is 1 for lightning close by, which starts with a sharp crack, and 0 for far away, which only
// rumbles.
static Samples thunder(uint32_t seed, double seconds, double nearness) {
    Noise noise{seed};
    Filter tear, clap, roll, slow;
    Echo echo(0.6, 2.6);
    const std::array<Clap, 9> claps = choose_claps(seed + 1, seconds);
    return render(seconds, [&](double t) {
        const double hiss = noise.next();
        double swell = 0;  // loudness of all claps together
        for (const Clap& c : claps)
            if (t > c.time)
                swell +=
                    c.loudness * smoothstep(0, 0.12 - 0.1 * nearness, t - c.time) * decay(t - c.time, 0.16);
        const double rolling = 0.4 + 4 * std::abs(slow.low_pass(hiss, 14));
        const double crack_loudness = 2 * nearness * nearness * decay(t, 0.05);
        const double without_echo =
            crack_loudness * rolling * tear.low_pass(hiss, 300 + 1'700 * nearness) +
            swell * (1.2 * clap.low_pass(hiss, 110 + 1'500 * nearness * decay(t, 0.35), 0.8) +
                     2.5 * rolling * roll.low_pass(hiss, 75));
        return (without_echo + 0.6 * echo.next(without_echo)) * (1 - smoothstep(seconds - 1.6, seconds, t));
    });
}

void add_sounds(std::vector<Job>& jobs) {
    const auto add = [&jobs](const char* name, double level, auto make, bool loops = false) {
        jobs.push_back({std::string("sounds/") + name + ".wav",
                        [=](const std::string& path) { write_sound(path, make(), level, loops); }});
    };
    add("rail_gun0", -17, rail_gun);
    add("laser0", -15, laser);
    add("plasma0", -16, plasma);
    add("missile0", -15, missile);
    add("collector0", -21, collector);
    add("explosion0", -10, explosion);
    add("disabled0", -15, disabled);
    add("thrust0", -21, thrust);
    constexpr bool LOOPS = true;
    add("engine0", -23, engine, LOOPS);
    add("user_engine", -22, user_engine, LOOPS);
    add("siren0", -19, siren, LOOPS);
    add("jump_in0", -12, jump_in);
    add("jump_out0", -12, jump_out);
    add("thunder0", -10, [] { return thunder(141, 3.6, 1); });
    add("thunder1", -13, [] { return thunder(151, 4.8, 0.5); });
    add("thunder2", -14, [] { return thunder(161, 6, 0.15); });
}
