// score.h: writes music down as text and turns it into a MIDI file.
//
// Melodies are notes with octave and length in beats; both hold until they change, "-" is a rest, and "|"
// ends a bar (the content program stops when one is too short or too long):
//
//     "D4:2 A | D5:1.5 C:.5 Bb4:1 A | F:4"
//
// Harmony is chord symbols, one a bar unless a length in beats is given: "Dm Bb:2 C F/A:4". Accompaniments
// are worked out from it.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct Voice {
    int channel;   // 0 to 15; 9 is the drum kit
    int loudness;  // of its notes, 1 to 127
    double hold;   // part of its length for which a note sounds: 0.4 plucked short, 1 bound
};

struct Chord {
    double at, beats;        // from the beginning of its harmony
    int root, bass;          // 0 C to 11 B
    std::vector<int> tones;  // all of them, semitones above the root
};
struct Harmony {
    double beats = 0;
    std::vector<Chord> chords;
};

enum { DRUMS = 9 };  // the channel of the drum kit
// clang-format off
enum Drum {  // keys of the drum kit
    KICK = 36, SIDE_STICK = 37, SNARE = 38, PEDAL_HAT = 44, CRASH = 49, TAMBOURINE = 54, MARACAS = 70,
    HIGH_WOOD_BLOCK = 76, LOW_WOOD_BLOCK = 77,
};
enum Instrument {  // of General MIDI
    ELECTRIC_PIANO = 4, CELESTA = 8, GLOCKENSPIEL = 9, VIBRAPHONE = 11, MARIMBA = 12, TUBULAR_BELLS = 14,
    GUITAR = 24, ACOUSTIC_BASS = 32, FRETLESS_BASS = 35,
    VIOLIN = 40, CELLO = 42, CONTRABASS = 43, TREMOLO_STRINGS = 44, PIZZICATO = 45, HARP = 46, TIMPANI = 47,
    SLOW_STRINGS = 49, CHOIR = 52, VOICE = 53,  // 48, the quicker strings, can vanish on a single speaker
    TRUMPET = 56, TROMBONE = 57, MUTED_TRUMPET = 59, HORNS = 60,
    OBOE = 68, ENGLISH_HORN = 69, BASSOON = 70, CLARINET = 71, FLUTE = 73,
    WARM_PAD = 89, CHOIR_PAD = 91, BOWED_PAD = 92, SWEEP_PAD = 95, CRYSTAL = 98, KALIMBA = 108, TAIKO = 116,
    BRUSH_KIT = 40, ORCHESTRA_KIT = 48,  // for the channel of the drums
};
// clang-format on

struct Score {
    int beats_a_bar;

    Score(double beats_a_minute, int beats_a_bar);
    void tempo(double bar, double beats_a_minute);
    // Each instrument has a channel of its own. Place: 0 left to 127 right; room: how far away it sounds.
    Voice voice(int channel, Instrument instrument, int volume, int place, int room, int loudness = 80,
                double hold = 0.95);

    // All of these begin at a bar, counted from 0.
    // Semitones higher, and that many times as long.
    void melody(const Voice& v, double bar, const std::string& notes, int up = 0, double stretch = 1);
    // Held chords of `count` notes within a range; each moves as little as it can from the last.
    void pad(const Voice& v, double bar, const Harmony& h, int count, int lowest, int highest);
    // Broken chords: "0 2 4 7" are tones of the chord by number, from the lowest one not below `lowest`; "-"
    // rests.
    void pattern(const Voice& v, double bar, const Harmony& h, const std::string& steps, double step,
                 int lowest);
    // The same with the bass note (0), the fifth above (5) and the octave (8).
    void bass(const Voice& v, double bar, const Harmony& h, const std::string& steps, double step,
              int lowest);
    // "X.o.x." a step each: loud, soft, middle. It is repeated for so many bars.
    void drum(int key, double bar, double bars, const std::string& steps, double step, int loudness = 90);
    void swell(const Voice& v, double bar, double bars, int from, int to);  // 0 to 127

    void write(const std::string& path) const;

    // From here on for score.cpp alone.
    struct Event {
        int32_t tick;
        int order;  // what ends comes before what begins
        std::string bytes;
    };
    std::vector<Event> events;
    uint32_t chance = 1;
    void note(const Voice& v, double beat, double beats, int key, double accent = 1);
    int vary(int most);
};

Harmony harmony(const std::string& chords, int beats_a_bar, int times = 1);  // repeated so many times
Harmony raise(Harmony h, int semitones);
