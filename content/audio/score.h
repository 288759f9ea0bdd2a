// score.h: writes music down as text and turns it into a MIDI file.
//
// A melody is a row of notes with octave and length in beats. Octave and length hold until they change, "-"
// is a rest, and "|" ends a bar (the program stops if a bar is too short or too long):
//
//     "D4:2 A | D5:1.5 C:.5 Bb4:1 A | F:4"
//
// Harmony is a row of chord symbols, some with a length in beats: "Dm Bb:2 C F/A:4". The letter behind a
// slash is the bass note. A chord without a length is as long as the chord before it; at the beginning that
// is one bar. The functions of Score compute accompaniments from the harmony.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct Voice {    // one instrument of a score
    int channel;  // MIDI channel, 0 to 15; 9 is the drum kit
    int force;    // how hard its notes are struck, 1 to 127
    double hold;  // the share of a note's length for which it sounds: 0.4 short and plucked, 1 without a gap
};

struct Chord {
    double at, beats;        // beginning, counted from the start of its Harmony, and length
    int root, bass;          // the root and the lowest note: 0 for C to 11 for B
    std::vector<int> tones;  // all tones of the chord, in semitones above the root
};
struct Harmony {
    double beats = 0;  // length of all chords together
    std::vector<Chord> chords;
};

enum { DRUMS = 9 };  // the MIDI channel of the drum kit
// clang-format off
enum Drum {  // MIDI keys that play the drums of the kit
    KICK = 36, SIDE_STICK = 37, SNARE = 38, PEDAL_HAT = 44, CRASH = 49, TAMBOURINE = 54, MARACAS = 70,
    HIGH_WOOD_BLOCK = 76, LOW_WOOD_BLOCK = 77,
};
enum Instrument {  // numbers of the instruments in General MIDI
    ELECTRIC_PIANO = 4, CELESTA = 8, GLOCKENSPIEL = 9, VIBRAPHONE = 11, MARIMBA = 12, TUBULAR_BELLS = 14,
    GUITAR = 24, ACOUSTIC_BASS = 32, FRETLESS_BASS = 35,
    VIOLIN = 40, CELLO = 42, CONTRABASS = 43, TREMOLO_STRINGS = 44, PIZZICATO = 45, HARP = 46, TIMPANI = 47,
    // Instrument 48, strings that start faster, is left out: on a single loudspeaker, its two stereo channels
    // can cancel each other out.
    SLOW_STRINGS = 49, CHOIR = 52, VOICE = 53,
    TRUMPET = 56, TROMBONE = 57, MUTED_TRUMPET = 59, HORNS = 60,
    OBOE = 68, ENGLISH_HORN = 69, BASSOON = 70, CLARINET = 71, FLUTE = 73,
    WARM_PAD = 89, CHOIR_PAD = 91, BOWED_PAD = 92, SWEEP_PAD = 95, CRYSTAL = 98, KALIMBA = 108, TAIKO = 116,
    BRUSH_KIT = 40, ORCHESTRA_KIT = 48,  // kinds of drum kit, for the channel DRUMS only
};
// clang-format on

// A piece of music. Its functions add notes that begin at `bar`, counted from 0; fractions of a bar are
// allowed.
struct Score {
    int beats_a_bar;

    Score(double beats_a_minute, int beats_a_bar);
    void tempo(double bar, double beats_a_minute);  // changes the speed from this bar on
    // Sets up an instrument on a channel of its own. `volume` is the volume of the whole channel, `place` the
    // position from 0 (left) to 127 (right), and `room` the strength of the echo, 0 to 127.
    Voice voice(int channel, Instrument instrument, int volume, int place, int room, int force = 80,
                double hold = 0.95);

    // Adds a melody, played `semitones_up` higher and `stretch` times as slowly as written.
    void melody(const Voice& v, double bar, const std::string& notes, int semitones_up = 0,
                double stretch = 1);
    // Adds held chords of `count` notes between the MIDI keys `lowest` and `highest`. Notes move as little as
    // possible from one chord to the next.
    void chords(const Voice& v, double bar, const Harmony& h, int count, int lowest, int highest);
    // Adds broken chords, one note every `beats_a_step` beats. In `steps`, 0 is the chord's lowest tone that
    // isn't below the MIDI key `lowest`, 1 the next tone above it, and so on; "-" is a rest, "=" holds the
    // last note. The steps begin anew with each chord.
    void arpeggio(const Voice& v, double bar, const Harmony& h, const std::string& steps, double beats_a_step,
                  int lowest);
    // Adds a bass line, one note every `beats_a_step` beats. In `steps`, "0" is the chord's bass note on the
    // lowest MIDI key from `lowest` on, "5" the fifth above it (in chords with a slash, the octave) and "8"
    // the octave above it; "-" and "=" are as in arpeggio.
    void bass(const Voice& v, double bar, const Harmony& h, const std::string& steps, double beats_a_step,
              int lowest);
    // Adds one drum for `bars` bars. The text has a letter for every `beats_a_step` beats and is repeated: X
    // is a loud stroke, x a medium one, o a soft one, and a dot is silence.
    void drum(int key, double bar, double bars, const std::string& steps, double beats_a_step,
              int force = 90);
    // Changes an instrument's volume evenly between two levels, 0 to 127.
    void swell(const Voice& v, double bar, double bars, int from, int to);

    void write(const std::string& path) const;

    // The following members are for score.cpp only.
    struct Event {  // one MIDI message
        int32_t tick;
        int order;  // among events of one tick, the lowest goes first: notes end before others begin
        std::string bytes;
    };
    std::vector<Event> events;
    uint32_t random_state = 1;
    void note(const Voice& v, double beat, double beats, int key, double accent = 1);
    int vary(int most);
};

// Repeats the chords `times` times.
Harmony harmony(const std::string& chords, int beats_a_bar, int times = 1);
Harmony raise(Harmony h, int semitones);
