// The music of the game, which consists of MIDI files.
#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace {

struct Piece {
    double seconds = 0;
    int notes = 0, hanging = 0;  // all notes, and those that never end
    double longest_pause = 0;    // longest time without any note, in seconds
    int pairs = 0;               // pairs of notes that begin together
    int clashes = 0;             // pairs of such notes that are a semitone apart, which sounds harsh
    int drums = 0;
    std::set<int> instruments;
    std::map<int, std::set<int>> keys;  // all keys that each channel plays
};

// Reads a MIDI file, which must have a single track, and counts what the tests need to know.
Piece read_piece(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    const std::string bytes((std::istreambuf_iterator<char>(file)), std::istreambuf_iterator<char>());
    const auto byte = [&](size_t i) { return int(uint8_t(bytes.at(i))); };
    const int division = byte(12) << 8 | byte(13);  // ticks in a beat
    constexpr int DRUMS = 9;                        // MIDI channel of all drums
    constexpr int TOGETHER = 20;                    // most ticks between the first and last note of a chord
    Piece piece;
    std::map<int, int> down;                 // how many notes sound now on each key of each channel
    std::vector<std::pair<int, int>> begun;  // tick and key of each note so far
    int now = 0;                             // ticks since the beginning
    double beat = 0.5;                       // length of a beat, in seconds
    double silent_since = 0;                 // when the last sounding note has ended, in seconds
    for (size_t at = 22;;) {                 // the first event follows the headers of file and track
        // Each event begins with the ticks since the last one, 7 bits in each byte.
        int ticks = 0, b;
        do ticks = ticks << 7 | ((b = byte(at++)) & 0x7f);
        while (b & 0x80);
        piece.seconds += ticks * beat / division;
        now += ticks;
        // What the two values mean depends on the kind: for a note they are its key and its loudness.
        const int kind = byte(at++), a = byte(at), c = byte(at + 1);
        if (kind == 0xff) {  // the track ends (0x2f), or its tempo changes: other events don't occur here
            if (a == 0x2f) break;
            beat = (byte(at + 2) << 16 | byte(at + 3) << 8 | byte(at + 4)) / 1e6;
            at += 2 + size_t(c);
            continue;
        }
        const int key = (kind & 15) << 8 | a;
        if (kind >> 4 == 9) {  // a note begins
            if (down.empty())
                piece.longest_pause = std::max(piece.longest_pause, piece.seconds - silent_since);
            ++piece.notes;
            piece.keys[kind & 15].insert(a);
            ++down[key];
            const bool drum = (kind & 15) == DRUMS;
            piece.drums += drum;
            for (const auto& [tick, other] : begun) {
                if (drum || now - tick > TOGETHER) continue;
                const int apart = std::abs(a - other) % 12;  // semitones, without whole octaves
                ++piece.pairs;
                piece.clashes += apart == 1 || apart == 11;
            }
            if (!drum) begun.emplace_back(now, a);
        } else if (kind >> 4 == 8) {  // a note ends
            if (--down[key] == 0) down.erase(key);
            if (down.empty()) silent_since = piece.seconds;
        }
        if (kind >> 4 == 12) piece.instruments.insert(a);  // an instrument is chosen
        at += kind >> 4 == 12 ? 1 : 2;  // the choice of an instrument has one value, other events have two
    }
    for (const auto& [key, count] : down) piece.hanging += count;
    return piece;
}

// Checks length, pauses, harmony, tempo and some instruments. `pairs` counts the pairs of notes that begin
// together. Two such notes clash if they are a semitone apart, which only few pairs may do.
TEST(music, seven_pieces_are_complete_and_sound_well) {
    std::map<std::string, double> paces;  // notes per second of each piece
    for (const char* name : {"intro", "battle", "space", "life", "barren", "asteroid", "dock"}) {
        SCOPED_TRACE(name);
        const Piece piece = read_piece("midi/" + std::string(name) + ".mid");
        EXPECT_GE(piece.seconds, 120);
        EXPECT_LE(piece.seconds, 240);
        EXPECT_GT(piece.notes, 300);
        EXPECT_EQ(piece.hanging, 0) << "a note never ends";
        EXPECT_LT(piece.longest_pause, 2);
        EXPECT_LT(piece.clashes, 0.035 * piece.pairs) << "one voice isn't in tune with the others";
        paces[name] = piece.notes / piece.seconds;
    }
    for (const auto& [name, pace] : paces) EXPECT_LE(pace, paces["battle"]) << name << " is faster";
    constexpr int FRENCH_HORN = 60;  // number of an instrument, which plays at the title screen
    EXPECT_TRUE(read_piece("midi/intro.mid").instruments.contains(FRENCH_HORN));
    constexpr int CELESTA = 4;  // MIDI channel of the celesta, which plays nothing but melodies
    const std::set<int> melody = read_piece("midi/intro.mid").keys[CELESTA];
    ASSERT_FALSE(melody.empty());
    EXPECT_GT(*melody.rbegin() - *melody.begin(), 12) << "all notes are in the same octave";
    EXPECT_GT(read_piece("midi/battle.mid").drums, 500);
    for (const char* slow : {"space", "barren"}) EXPECT_LT(paces[slow], 5) << slow;
}

}  // namespace
