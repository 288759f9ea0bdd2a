// music_danger.cpp: the music of fights and of asteroid fields.
#include "music.h"

constexpr bool FEW = false, ALL = true;  // how many instruments play the rhythm

void write_battle(const std::string& path) {
    Score s(150, 4);
    const Voice low = s.voice(0, CELLO, 108, 70, 40, 84, 0.45);
    const Voice bass = s.voice(1, CONTRABASS, 119, 76, 30, 84, 0.5);
    const Voice violins = s.voice(2, VIOLIN, 104, 40, 50, 78, 0.5);
    const Voice high = s.voice(3, TREMOLO_STRINGS, 117, 46, 60, 84);
    const Voice horn = s.voice(4, HORNS, 83, 56, 60, 96);
    const Voice trumpet = s.voice(5, TRUMPET, 107, 76, 60, 90);
    const Voice stabs = s.voice(6, TROMBONE, 93, 84, 50, 92, 0.35);
    const Voice timpani = s.voice(7, TIMPANI, 96, 64, 50, 88);
    const Voice taiko = s.voice(8, TAIKO, 90, 50, 50, 92);
    const Voice choir = s.voice(10, CHOIR, 70, 64, 80, 76, 1);
    const Voice shiver = s.voice(11, TREMOLO_STRINGS, 93, 64, 60, 74, 1);
    s.voice(DRUMS, ORCHESTRA_KIT, 124, 64, 40);

    const auto rhythm = [&](double bar, const Harmony& h, bool full) {
        const double bars = h.beats / 4;
        s.bass(low, bar, h, "0 0 8 0 0 8 0 5", 0.5, 38);
        s.bass(bass, bar, h, "0 - - 0 - - 0 -", 0.5, 26);
        s.bass(timpani, bar, h, "0 - - 0 - - 0 -", 0.5, 38);
        for (int i = 0; i < int(bars); ++i)
            s.melody(taiko, bar + i, i % 4 == 3 ? "C3:1 C:.5 C:1 C:.5 C C" : "C3:1.5 C C:1");
        if (!full) return;
        s.arpeggio(violins, bar, h, "3 3 4 3 3 5 3 4", 0.5, 57);
        s.drum(SNARE, bar, bars, "o.o.x.o.o.o.x.oo", 0.25, 62);
        s.drum(CRASH, bar, bars, "x...............................", 0.5, 84);
    };
    const auto brass_chords = [&](double bar, const Harmony& h) {
        for (const Chord& c : h.chords)
            for (const double beat : {0.0, 1.5, 3.0}) {
                Harmony hit = {0.5, {c}};
                hit.chords[0].at = 0;
                hit.chords[0].beats = 0.5;
                s.chords(stabs, bar + (c.at + beat) / 4, hit, 3, 50, 67);
            }
    };

    const Harmony alarm = harmony("Dm Dm Eb/D Dm", 4);
    rhythm(0, harmony("Dm", 4, 4), FEW);
    rhythm(4, alarm, ALL);
    brass_chords(4, alarm);
    s.melody(horn, 6, "G4:1.5 Bb:.5 Bb:2 | A:4");

    const char* const CHORDS = "Dm Dm Bb C Dm Dm Gm A";
    const char* const CALL = R"(
        D4:1 A:2 G:1 | F:1.5 G:.5 A:2 | D5:1.5 C:.5 Bb4:1 D5 | C:2 G4:1 E |
        D:1 A:2 G:1 | F:1 A D5:2 | D:1.5 C:.5 Bb4:1 G | A:3 C#5:1)";
    const Harmony charge = harmony(CHORDS, 4);
    rhythm(8, charge, ALL);
    rhythm(16, charge, ALL);
    brass_chords(16, charge);
    s.melody(horn, 8, CALL);
    s.melody(horn, 16, CALL);
    s.melody(trumpet, 16, CALL);

    // A calmer melody high above the rhythm.
    const Harmony soar = harmony("Bb C Dm Dm Bb C F A", 4);
    const char* const FLIGHT = R"(
        F5:3 D:1 | E:3 C:1 | F:1.5 E:.5 D:2 | A:4 | Bb:2 F:1 D | G:2 E:1 G | A:2 F:1 C | E:2 C#)";
    for (const int bar : {24, 32}) {
        rhythm(bar, soar, ALL);
        s.chords(choir, bar, soar, 4, 57, 76);
        s.melody(high, bar, FLIGHT);
        s.melody(horn, bar, FLIGHT, -12);
    }
    s.melody(trumpet, 32, FLIGHT, -12);

    // A quiet part: drums, strings that grow louder, and short calls of the trumpet.
    const Harmony hidden = harmony("Dm Eb/D Dm Eb/D Dm Gm/D C C7", 4);
    s.bass(bass, 40, hidden, "0 - - 0 - - 0 -", 0.5, 26);
    s.bass(timpani, 40, hidden, "0 - - 0 - - 0 -", 0.5, 38);
    s.chords(shiver, 40, hidden, 3, 50, 69);
    s.swell(shiver, 40, 8, 46, 127);
    s.drum(HIGH_WOOD_BLOCK, 40, 8, "x..x..x.", 0.5, 50);
    s.melody(trumpet, 41, "-:2 G4:.5 G Bb:1 | A:4 | -:2 G:.5 G Bb:1 | A:4");
    for (int i = 44; i < 48; ++i) s.melody(taiko, i, "C3:.5 C C C C C C C");
    s.drum(SNARE, 46, 2, "oooooooooooooooooxxxxxxxxxxxxxxx", 0.25, 66);

    // The first melody again, three semitones higher.
    const Harmony nearer = raise(harmony("Dm Dm Bb C Dm Dm Gm A", 4), 3);
    rhythm(48, nearer, ALL);
    rhythm(56, harmony("Fm Fm Db Eb Fm Dm Gm A", 4), ALL);
    brass_chords(48, nearer);
    s.melody(horn, 48, CALL, 3);
    s.melody(trumpet, 48, CALL, 3);
    s.melody(horn, 56, R"(
        F4:1 C5:2 Bb4:1 | Ab:1.5 Bb:.5 C5:2 | F:1.5 Eb:.5 Db:1 F | Eb:2 Bb4:1 G |
        F:1 C5:2 Ab4:1 | A:1 D5 F:2 | D:1.5 C:.5 Bb4:1 G | A:3 C#5:1)");
    s.melody(high, 56, "C5:4 | C | Db | Eb | F | F | G | E");

    // The theme of the game, over the fast rhythm. Each note is twice as long as in THEME.
    const Harmony theme = harmony("Dm:8 Bb F C Dm Bb Gm A", 4),
                  answer = harmony("F:8 C Dm Bb F/A Gm A Dm", 4);
    rhythm(64, theme, ALL);
    rhythm(80, answer, ALL);
    s.chords(choir, 64, theme, 4, 57, 76);
    s.chords(choir, 80, answer, 4, 57, 76);
    s.melody(horn, 64, THEME, 0, 2);
    s.melody(trumpet, 64, THEME, 0, 2);
    s.melody(high, 80, ANSWER, 0, 2);
    s.melody(horn, 80, ANSWER, -12, 2);
    s.melody(trumpet, 80, ANSWER, 0, 2);

    const Harmony last = harmony("Dm", 4);
    brass_chords(96, last);
    s.melody(timpani, 96, "D3:1.5 D D:1 | D:1");
    s.melody(taiko, 96, "C3:1.5 C C:1 | C:1");
    s.melody(bass, 96, "D2:1.5 D D:1 | D:1");
    s.chords(stabs, 97, harmony("Dm:2", 4), 4, 50, 70);
    s.drum(CRASH, 97, 1, "X...", 1, 90);
    s.write(path);
}

// Five beats a bar sound restless.
void write_asteroid(const std::string& path) {
    Score s(126, 5);
    const Voice marimba = s.voice(0, MARIMBA, 127, 40, 50, 74);
    const Voice plucked = s.voice(1, PIZZICATO, 127, 84, 50, 86);
    const Voice bass = s.voice(2, CONTRABASS, 115, 70, 30, 78, 0.6);
    const Voice bassoon = s.voice(3, BASSOON, 109, 52, 50, 84);
    const Voice clarinet = s.voice(4, CLARINET, 110, 76, 60, 80);
    const Voice strings = s.voice(5, VIOLIN, 107, 56, 60, 79);
    const Voice pad = s.voice(6, BOWED_PAD, 91, 64, 90, 60, 1);
    const Voice glass = s.voice(7, CELESTA, 121, 100, 80, 58);
    const Voice timpani = s.voice(8, TIMPANI, 91, 64, 60, 70);
    s.voice(DRUMS, ORCHESTRA_KIT, 108, 64, 40);

    const auto rhythm = [&](double bar, const Harmony& h, bool full) {
        const double bars = h.beats / 5;
        s.arpeggio(marimba, bar, h, "0 2 1 3 2 4 0 3 1 2", 0.5, 57);
        s.bass(bass, bar, h, "0 - - 5 - - 0 - 5 -", 0.5, 28);
        s.drum(MARACAS, bar, bars, "xooxooxoxo", 0.5, 40);
        if (!full) return;
        s.drum(LOW_WOOD_BLOCK, bar, bars, "x.....x...", 0.5, 52);
        s.drum(HIGH_WOOD_BLOCK, bar, bars, "...x....x.", 0.5, 46);
        s.drum(TAMBOURINE, bar, bars, "......x...", 0.5, 44);
    };
    const Harmony tumble = harmony("Am Am F G Am Am F E", 5), open = harmony("Dm Dm Am Am F G Am E7", 5);
    const char* const WAY = R"(
        A4:1.5 B:.5 C5:1 E:2 | D:1.5 C:.5 B4:1 A:2 | C5:1.5 D:.5 C:1 A4:2 | B:3 D5:2 |
        E:1.5 D:.5 C:1 E:2 | A:3 G:2 | F:1.5 E:.5 F:1 C:2 | B4:3 -:2)";
    const char* const VIEW = R"(
        F5:3 D:2 | A4:3 D5:2 | E:3 C:2 | A4:3 C5:2 | A4:1 C5 F:3 | G:1 F D:3 | C:2 E:3 | D:2 B4:3)";

    rhythm(0, harmony("Am Am F E", 5), FEW);
    s.chords(pad, 0, harmony("Am Am F E", 5), 3, 57, 74);
    rhythm(4, tumble, FEW);
    s.melody(bassoon, 4, WAY, -12);
    rhythm(12, tumble, ALL);
    s.melody(clarinet, 12, WAY);
    s.arpeggio(plucked, 12, tumble, "- - 3 - 4 - - 5 - 3", 0.5, 57);

    rhythm(20, open, ALL);
    s.chords(pad, 20, open, 3, 57, 74);
    s.melody(strings, 20, VIEW);
    s.arpeggio(glass, 20, open, "7 - - 6 - - 5 - 6 -", 0.5, 60);

    // A tense part: drums and single plucked notes over one low tone.
    const Harmony narrow = harmony("Am Bb/A Am Bb/A", 5);
    s.bass(bass, 28, narrow, "0 - - 0 - - 0 - 0 -", 0.5, 28);
    s.chords(pad, 28, narrow, 3, 55, 70);
    s.melody(timpani, 28, "A2:1.5 A A:1 A | A:1.5 A A:1 A | A:1.5 A A:1 A | A:.5 A A A A A A A A A");
    s.melody(plucked, 28, "-:3 E5:.5 E F:1 | -:5 | -:3 E:.5 E F:1 | -:2 D:.5 E F E D C");
    s.drum(LOW_WOOD_BLOCK, 28, 4, "x..x..x.x.", 0.5, 52);

    const Harmony higher = raise(tumble, 3);
    rhythm(32, higher, ALL);
    s.melody(clarinet, 32, WAY, 3);
    s.melody(bassoon, 32, WAY, -9);
    s.arpeggio(plucked, 32, higher, "- - 3 - 4 - - 5 - 3", 0.5, 57);
    rhythm(40, raise(open, 3), ALL);
    s.melody(strings, 40, VIEW, 3);
    s.melody(clarinet, 40, "Ab4:5 | F | G | Eb | Ab | F | Eb | D");
    s.arpeggio(glass, 40, raise(open, 3), "7 - - 6 - - 5 - 6 -", 0.5, 60);

    rhythm(48, tumble, ALL);
    s.chords(pad, 48, tumble, 3, 57, 74);
    s.melody(strings, 48, WAY);
    s.melody(bassoon, 48, WAY, -12);
    const Harmony end = harmony("F G Am Am", 5);
    rhythm(56, end, FEW);
    s.melody(clarinet, 56, "C5:3 A4:2 | B:3 D5:2 | C:3 B4:2 | A:5");
    s.melody(plucked, 60, "A3:1");
    s.melody(marimba, 60, "A4:1");
    s.melody(bass, 60, "A1:1");
    s.write(path);
}
