#include "score.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <sstream>

#include "content.h"

static constexpr int TICKS_A_BEAT = 480;  // how finely the MIDI file counts time

static int32_t tick_of(double beat) {
    return int32_t(std::lround(beat * TICKS_A_BEAT));
}

// ---- reading

// Reads the name of a tone like "Bb" or "F#" at text[at] and moves `at` behind it. Returns semitones above C,
// which can be -1 (Cb) or 12 (B#).
static int read_tone(const std::string& text, size_t& at) {
    static constexpr int tones[7] = {9, 11, 0, 2, 4, 5, 7};  // semitones above C of the notes A to G
    if (at >= text.size() || text[at] < 'A' || text[at] > 'G') fail("no such note: " + text);
    int tone = tones[text[at++] - 'A'];
    for (; at < text.size() && (text[at] == '#' || text[at] == 'b'); ++at) tone += text[at] == '#' ? 1 : -1;
    return tone;
}

// Reads the length of a note or chord, as in "A4:1.5", into `beats` and cuts it off the word. Without a
// colon, `beats` stays the same.
static void read_length(std::string& word, double& beats) {
    const size_t colon = word.find(':');
    if (colon == std::string::npos) return;
    beats = atof(word.c_str() + colon + 1);
    word.resize(colon);
}

// `kind` is what follows the root in a chord's symbol, such as "m7" in "Dm7".
static std::vector<int> read_chord_kind(const std::string& kind) {
    static const struct {
        const char* name;
        std::vector<int> tones;  // semitones above the root: 3 minor third, 4 major third, 7 fifth
    } kinds[] = {
        {"", {0, 4, 7}},           {"m", {0, 3, 7}},         {"5", {0, 7}},
        {"sus2", {0, 2, 7}},       {"sus4", {0, 5, 7}},      {"6", {0, 4, 7, 9}},
        {"m6", {0, 3, 7, 9}},      {"7", {0, 4, 7, 10}},     {"m7", {0, 3, 7, 10}},
        {"maj7", {0, 4, 7, 11}},   {"add9", {0, 2, 4, 7}},   {"madd9", {0, 2, 3, 7}},
        {"9", {0, 2, 4, 7, 10}},   {"m9", {0, 2, 3, 7, 10}}, {"maj9", {0, 2, 4, 7, 11}},
        {"7sus4", {0, 5, 7, 10}},  {"dim", {0, 3, 6}},       {"m7b5", {0, 3, 6, 10}},
        {"7b9", {0, 1, 4, 7, 10}},
    };
    for (const auto& k : kinds)
        if (kind == k.name) return k.tones;
    fail("no such chord: " + kind);
}

Harmony harmony(const std::string& chords, int beats_a_bar, int times) {
    Harmony h;
    for (int i = 0; i < times; ++i) {
        std::istringstream words(chords);
        double beats = beats_a_bar;
        for (std::string word; words >> word;) {
            if (word == "|") continue;
            read_length(word, beats);
            Chord c{.at = h.beats, .beats = beats, .root = 0, .bass = 0, .tones = {}};
            size_t at = 0;
            c.bass = c.root = (read_tone(word, at) + 12) % 12;
            const size_t slash = word.find('/');
            c.tones = read_chord_kind(word.substr(at, slash - at));
            if (slash != std::string::npos) c.bass = (read_tone(word, at = slash + 1) + 12) % 12;
            h.beats += beats;
            h.chords.push_back(c);
        }
    }
    return h;
}

Harmony raise(Harmony h, int semitones) {
    for (Chord& c : h.chords) {
        c.root = (c.root + semitones + 12) % 12;
        c.bass = (c.bass + semitones + 12) % 12;
    }
    return h;
}

// ---- writing events

// Kinds of MIDI messages; the channel is added to them
enum { END_NOTE = 0x80, BEGIN_NOTE = 0x90, SET_CONTROL = 0xb0, CHOOSE_INSTRUMENT = 0xc0 };
// Controls of a channel. SWELL is a second volume, for changes during the piece.
enum Control { VOLUME = 7, POSITION = 10, SWELL = 11, REVERB = 91, CHORUS = 93 };
enum { TEMPO, SETTING, NOTE_ENDS, NOTE_BEGINS };  // values of Event::order

static std::string midi_message(int kind, int a, int b) {
    return {char(kind), char(a), char(b)};
}

Score::Score(double beats_a_minute, int beats_in_bar) : beats_a_bar(beats_in_bar) {
    tempo(0, beats_a_minute);
}

void Score::tempo(double bar, double beats_a_minute) {
    const int beat_length = int(std::lround(60e6 / beats_a_minute));  // microseconds
    // The message begins with its kind and its length: three bytes, the highest first.
    events.push_back(
        {tick_of(bar * beats_a_bar), TEMPO,
         std::string("\xff\x51\x03") + char(beat_length >> 16) + char(beat_length >> 8) + char(beat_length)});
}

Voice Score::voice(int channel, Instrument instrument, int volume, int place, int room, int force,
                   double hold) {
    events.push_back({0, SETTING, {char(CHOOSE_INSTRUMENT | channel), char(instrument)}});
    for (const auto& [control, value] :
         {std::pair{VOLUME, volume}, {POSITION, place}, {REVERB, room}, {CHORUS, 10}, {SWELL, 127}})
        events.push_back({0, SETTING, midi_message(SET_CONTROL | channel, control, value)});
    return {channel, force, hold};
}

// Returns a random number from -most to most, by which notes are shifted a little in time and loudness:
// people play neither quite in time nor quite evenly.
int Score::vary(int most) {
    random_state = random_state * 1'664'525 + 1'013'904'223;
    return int(random_state >> 16) % (2 * most + 1) - most;
}

// `beat` is the beginning of the note and `accent` a factor for how hard it is struck.
void Score::note(const Voice& v, double beat, double beats, int key, double accent) {
    if (key < 0 || key > 127) fail("a note out of range");
    const int force = std::clamp(int(v.force * accent) + vary(4), 1, 127);
    // Drums keep time more exactly than other instruments.
    const int32_t start = std::max(0, tick_of(beat) + vary(v.channel == DRUMS ? 3 : 7));
    // The note must end before the next one, which may begin a few ticks early: if both have the same key,
    // the end of the earlier note would silence the later one.
    constexpr int32_t GAP = 12, SHORTEST = 20;  // ticks
    const int32_t end =
        std::max(start + SHORTEST, std::min(tick_of(beat + beats * v.hold), tick_of(beat + beats) - GAP));
    events.push_back({start, NOTE_BEGINS, midi_message(BEGIN_NOTE | v.channel, key, force)});
    events.push_back({end, NOTE_ENDS, midi_message(END_NOTE | v.channel, key, 0)});
}

void Score::melody(const Voice& v, double bar, const std::string& notes, int semitones_up, double stretch) {
    std::istringstream words(notes);
    double beat = bar * beats_a_bar, bar_start = beat, beats = 1;
    int octave = 4;
    for (std::string word; words >> word;) {
        if (word == "|") {
            if (std::abs(beat - bar_start - beats_a_bar * stretch) > 0.001)
                fail("a bar of wrong length in: " + notes);
            bar_start = beat;
            continue;
        }
        read_length(word, beats);
        if (word != "-") {
            size_t at = 0;
            const int tone = read_tone(word, at);
            if (at < word.size()) octave = atoi(word.c_str() + at);
            const double accent = beat == bar_start ? 1.06 : beat == std::floor(beat) ? 1 : 0.93;
            const int key = 12 * (octave + 1) + tone + semitones_up;  // C4 is MIDI key 60
            note(v, beat, beats * stretch, key, accent);
        }
        beat += beats * stretch;
    }
}

static int det_semitones_above_root(int key, const Chord& c) {
    constexpr int TEN_OCTAVES = 120;  // so that the remainder is never negative
    return (key - c.root + TEN_OCTAVES) % 12;
}

// Rates how well these keys, sorted from low to high, play the chord, and how little they move from the
// `previous` keys (empty at the start). Returns penalty points, which were tuned by ear: 0 would be perfect.
static int rate_chord(const std::vector<int>& keys, const Chord& c, const std::vector<int>& previous,
                      int middle) {
    const auto missing = [&](int tone) {
        if (!std::count(c.tones.begin(), c.tones.end(), tone)) return 0;
        return int(std::none_of(keys.begin(), keys.end(),
                                [&](int key) { return det_semitones_above_root(key, c) == tone; }));
    };
    // Numbers are semitones above the root. A missing third (3, 4) or seventh (10, 11) costs most, as these
    // tones give the chord its character. Ninths (1, 2) and fourths (5) cost less. The root may be missing,
    // since the bass plays it, and so may the fifth.
    int penalty = 12 * (missing(3) + missing(4)) + 8 * (missing(10) + missing(11)) + 6 * missing(1) +
                  3 * missing(2) + 4 * missing(5);
    for (size_t i = 0; i < keys.size(); ++i)
        for (size_t k = i + 1; k < keys.size(); ++k) {
            // Two keys that are 1 or 13 semitones apart sound harsh, and octaves sound empty. Keys that
            // follow each other in the chord shouldn't be very near or far.
            const int apart = keys[k] - keys[i];
            penalty += apart == 1                                ? 60
                       : apart == 13                             ? 30
                       : apart % 12 == 0                         ? 4
                       : k == i + 1 && (apart == 2 || apart > 9) ? 3
                                                                 : 0;
        }
    // The chord should lie around the middle of the range. But small steps from the previous chord to this
    // one are more important.
    if (previous.empty()) return penalty + std::abs(keys.front() + keys.back() - 2 * middle);
    for (size_t i = 0; i < keys.size(); ++i) penalty += std::abs(keys[i] - previous[i]);
    return penalty + std::abs(keys.front() + keys.back() - 2 * middle) / 4;
}

// Tries all chords of `count` MIDI keys that begin with the keys in `chosen` and go on with some of `keys`,
// from the index `from`. `best` is the best chord so far, and `least` its penalty points.
static void find_best_keys(const std::vector<int>& keys, size_t from, int count, std::vector<int>& chosen,
                           const auto& rate_chord, std::vector<int>& best, int& least) {
    if (int(chosen.size()) == count) {
        if (const int penalty = rate_chord(chosen); penalty < least) {
            least = penalty;
            best = chosen;
        }
        return;
    }
    for (size_t i = from; i < keys.size(); ++i) {
        chosen.push_back(keys[i]);
        find_best_keys(keys, i + 1, count, chosen, rate_chord, best, least);
        chosen.pop_back();
    }
}

static bool belongs_to_chord(int key, const Chord& c) {
    return std::count(c.tones.begin(), c.tones.end(), det_semitones_above_root(key, c));
}

static std::vector<int> choose_keys(const Chord& c, const std::vector<int>& previous, int count, int lowest,
                                    int highest) {
    std::vector<int> keys, chosen, best;
    for (int key = lowest; key <= highest; ++key)
        if (belongs_to_chord(key, c)) keys.push_back(key);
    int least = 1'000'000;
    const int middle = (lowest + highest) / 2;
    const auto rate = [&](const std::vector<int>& k) { return rate_chord(k, c, previous, middle); };
    find_best_keys(keys, 0, count, chosen, rate, best, least);
    if (best.empty()) fail("a chord finds no place");
    return best;
}

void Score::chords(const Voice& v, double bar, const Harmony& h, int count, int lowest, int highest) {
    std::vector<int> keys;
    struct Held {
        int key;
        double from, to;  // in beats
    };
    std::vector<Held> held;
    for (const Chord& c : h.chords) {
        keys = choose_keys(c, keys, count, lowest, highest);
        for (const int key : keys) {
            // A note that the previous chord has, too, isn't struck again but held on, unless it has already
            // sounded for two bars.
            const double from = bar * beats_a_bar + c.at;
            const auto sounding = std::find_if(held.begin(), held.end(), [&](const Held& n) {
                return n.key == key && std::abs(n.to - from) < 0.001 && n.to - n.from < 2 * beats_a_bar;
            });
            if (sounding != held.end())
                sounding->to += c.beats;
            else
                held.push_back({key, from, from + c.beats});
        }
    }
    for (const Held& n : held) note(v, n.from, n.to - n.from, n.key);
}

namespace {
struct Pattern_note {
    const Chord& chord;
    int number;        // such as 2 in "0 2 4"; arpeggio() and bass() find the pitch for it
    double at, beats;  // beginning, counted in beats from the start of the Harmony, and length
    size_t step;       // how many numbers and signs of the pattern come before this note in its chord
};
}  // namespace

static std::vector<std::string> split_words(const std::string& text) {
    std::istringstream stream(text);
    std::vector<std::string> words;
    for (std::string word; stream >> word;) words.push_back(word);
    return words;
}

// Repeats a pattern, such as "0 2 = -", for as long as each chord lasts.
static std::vector<Pattern_note> find_pattern_notes(const Harmony& h, const std::string& pattern,
                                                    double beats_a_step) {
    const std::vector<std::string> words = split_words(pattern);
    std::vector<Pattern_note> notes;
    for (const Chord& c : h.chords) {
        const auto is_in_chord = [&](size_t step) {
            constexpr double ROUNDING = 0.001;  // beats; without it, a rounding error could add a step
            return double(step) * beats_a_step < c.beats - ROUNDING;
        };
        for (size_t step = 0; is_in_chord(step); ++step) {
            const std::string& word = words[step % words.size()];
            if (word == "-" || word == "=") continue;
            size_t end = step + 1;
            while (is_in_chord(end) && words[end % words.size()] == "=") ++end;
            const double start = double(step) * beats_a_step;
            const double beats = std::min(double(end - step) * beats_a_step, c.beats - start);
            notes.push_back({c, atoi(word.c_str()), c.at + start, beats, step});
        }
    }
    return notes;
}

void Score::arpeggio(const Voice& v, double bar, const Harmony& h, const std::string& steps,
                     double beats_a_step, int lowest) {
    for (const Pattern_note& n : find_pattern_notes(h, steps, beats_a_step)) {
        int key = lowest - 1;
        for (int tone = -1; tone < n.number;) {
            ++key;
            if (belongs_to_chord(key, n.chord)) ++tone;
        }
        const double loudness = n.step == 0 ? 1.08 : n.step % 2 ? 0.88 : 0.96;
        note(v, bar * beats_a_bar + n.at, n.beats, key, loudness);
    }
}

// Returns how many semitones a note lies above the chord's bass note. `number` is 0, 5 or 8 (the octave), as
// in the steps of Score::bass.
static int det_bass_interval(const Chord& c, int number) {
    constexpr int OCTAVE = 12, FIFTH = 7, DIMINISHED_FIFTH = 6;
    if (number == 0) return 0;
    // The fifth above the bass note surely belongs to the chord only if the bass note is the chord's root.
    // Otherwise the octave replaces it.
    if (number != 5 || c.bass != c.root) return OCTAVE;
    const bool diminished = std::count(c.tones.begin(), c.tones.end(), DIMINISHED_FIFTH);
    return diminished ? DIMINISHED_FIFTH : FIFTH;
}

void Score::bass(const Voice& v, double bar, const Harmony& h, const std::string& steps, double beats_a_step,
                 int lowest) {
    for (const Pattern_note& n : find_pattern_notes(h, steps, beats_a_step)) {
        const int bass_key = lowest + (n.chord.bass - lowest % 12 + 12) % 12;
        const double loudness = n.step == 0 ? 1.06 : 0.95;
        note(v, bar * beats_a_bar + n.at, n.beats, bass_key + det_bass_interval(n.chord, n.number), loudness);
    }
}

void Score::drum(int key, double bar, double bars, const std::string& steps, double beats_a_step, int force) {
    const Voice kit{.channel = DRUMS, .force = force, .hold = 0.5};
    const int count = int(std::lround(bars * beats_a_bar / beats_a_step));
    for (int i = 0; i < count; ++i) {
        const char stroke = steps[size_t(i) % steps.size()];
        if (stroke != '.')
            note(kit, bar * beats_a_bar + i * beats_a_step, beats_a_step, key,
                 stroke == 'X'   ? 1.2
                 : stroke == 'o' ? 0.6
                                 : 0.95);
    }
}

void Score::swell(const Voice& v, double bar, double bars, int from, int to) {
    const int steps = std::max(1, std::abs(to - from) / 2);
    for (int i = 0; i <= steps; ++i)
        events.push_back({tick_of((bar + bars * i / steps) * beats_a_bar), SETTING,
                          midi_message(SET_CONTROL | v.channel, SWELL, from + (to - from) * i / steps)});
}

// ---- the file

// MIDI files have the highest byte of a number first.
static void put_number(std::string& text, uint32_t value, int bytes) {
    for (int i = bytes - 1; i >= 0; --i) text += char(value >> 8 * i);
}

void Score::write(const std::string& path) const {
    std::vector<Event> sorted = events;
    std::stable_sort(sorted.begin(), sorted.end(), [](const Event& a, const Event& b) {
        return a.tick != b.tick ? a.tick < b.tick : a.order < b.order;
    });
    std::string track;
    int32_t now = 0;
    // Adds the time until the next event: seven bits in each byte, the highest first. The top bit of a byte
    // says that another byte follows.
    const auto put_pause = [&](int32_t ticks) {
        for (int shift = 21; shift > 0; shift -= 7)
            if (ticks >> shift) track += char(0x80 | (ticks >> shift & 0x7f));
        track += char(ticks & 0x7f);
    };
    for (const Event& e : sorted) {
        put_pause(e.tick - now);
        now = e.tick;
        track += e.bytes;
    }
    put_pause(TICKS_A_BEAT);                  // the last notes may fade for a beat
    track += std::string("\xff\x2f\x00", 3);  // end of the track

    std::string file = "MThd";
    put_number(file, 6, 4);  // length of the header
    put_number(file, 0, 2);  // type 0: a file with one track
    put_number(file, 1, 2);  // number of tracks
    put_number(file, TICKS_A_BEAT, 2);
    file += "MTrk";
    put_number(file, uint32_t(track.size()), 4);
    write_file(path, file + track);
}
