// music_planets.cpp: the music of planets with life and of planets without it.
#include "music.h"

void write_life(const std::string& path) {
    Score s(106, 3);
    const Voice guitar = s.voice(0, GUITAR, 110, 44, 50, 66, 1);
    const Voice harp = s.voice(1, HARP, 94, 90, 60, 58, 1);
    const Voice flute = s.voice(2, FLUTE, 109, 56, 70, 78);
    const Voice clarinet = s.voice(3, CLARINET, 107, 76, 60, 72);
    const Voice oboe = s.voice(4, OBOE, 101, 70, 60, 74);
    const Voice strings = s.voice(5, SLOW_STRINGS, 100, 64, 70, 62, 1);
    const Voice bass = s.voice(6, CONTRABASS, 108, 70, 40, 68, 0.8);
    const Voice bells = s.voice(7, GLOCKENSPIEL, 127, 34, 80, 53);
    const Voice violins = s.voice(8, VIOLIN, 107, 44, 60, 78);

    const Harmony meadow = harmony("G D/F# Em C G/B Am7 D7sus4 D G D/F# Em C G/D D7 G G", 3);
    const Harmony forest = harmony("C D Bm Em C D G G C D Bm Em Am D G G", 3);
    const char* const WALK = R"(
        D5:2 B4:1 | A:2 D5:1 | G:2 F#:1 | E:3 | D:1 E D | C:2 E:1 | D:2 C:1 | A4:3 |
        D5:2 B4:1 | A:2 D5:1 | G:2 A:1 | B:1 A G | G:2 D:1 | F#:1 E D | G:3 | -:3)";
    const char* const SHADE = R"(
        E5:1 G:2 | F#:1 A:2 | F#:2 D:1 | E:2 B4:1 | E5:1 G C6 | B5:1 A F# | G:2 D:1 | B4:2 D5:1 |
        E:1 G:2 | F#:1 A:2 | B:2 F#:1 | G:1 F# E | C:1 E A | A:1.5 G:.5 F#:1 | G:3 | -:3)";
    const char* const BELOW = R"(
        B4:2 G:1 | F#:2 F#:1 | B:2 A:1 | G:3 | G:1 G G | G:2 G:1 | G:2 G:1 | F#:3 |
        B:2 G:1 | F#:2 F#:1 | B:2 B:1 | G:1 E E | B:2 B:1 | A:1 A F# | B:3 | -:3)";

    const Harmony opening = harmony("G C/G G C/G G C/G Am7 D", 3);
    s.arpeggio(guitar, 0, opening, "0 2 4 3 4 2", 0.5, 50);
    s.chords(strings, 2, harmony("G C/G G C/G Am7 D", 3), 3, 55, 71);
    s.swell(strings, 2, 6, 34, 121);
    s.melody(flute, 3, "-:2 D6:.5 E | -:3 | -:1 B5:.25 D6 B5 D6 -:1 | -:3 | -:2 A5:.5 D6");  // birdsong

    const auto accompany = [&](double bar, const Harmony& h) {
        s.arpeggio(guitar, bar, h, "0 2 4 3 4 2", 0.5, 50);
        s.bass(bass, bar, h, "0 = -", 1, 31);
    };
    accompany(8, meadow);
    s.melody(flute, 8, WALK);
    accompany(24, meadow);
    s.chords(strings, 24, meadow, 3, 55, 71);
    s.melody(flute, 24, WALK);
    s.melody(clarinet, 24, BELOW);
    s.arpeggio(bells, 24, meadow, "- - 3", 1, 74);

    accompany(40, forest);
    s.chords(strings, 40, forest, 4, 55, 74);
    s.melody(oboe, 40, SHADE);
    s.arpeggio(harp, 40, forest, "- 3 4 5 6 5", 0.5, 55);

    // The first melody in another key, with harp and clarinet.
    const Harmony light = raise(meadow, 5);
    s.arpeggio(harp, 56, light, "0 2 4 5 4 2", 0.5, 48);
    s.bass(bass, 56, light, "0", 3, 31);
    s.chords(strings, 56, light, 3, 55, 72);
    s.melody(clarinet, 56, WALK, -7);
    s.melody(flute, 70, "-:1 E6:.5 G E D | C:1 B5 A");

    accompany(72, forest);
    s.chords(strings, 72, forest, 4, 55, 74);
    s.melody(violins, 72, SHADE);
    s.melody(flute, 72, SHADE);
    s.arpeggio(harp, 72, forest, "- 3 4 5 6 5", 0.5, 55);

    s.tempo(88, 96);
    const Harmony end = harmony("G C/G G C/G G:6", 3);
    s.arpeggio(guitar, 88, harmony("G C/G G C/G G", 3), "0 2 4 3 4 2", 0.5, 50);
    s.chords(strings, 88, end, 3, 55, 71);
    s.swell(strings, 90, 4, 121, 29);
    s.melody(flute, 88, "D5:2 B4:1 | C5:2 E:1 | D:3 | -:2 D6:.5 E | D:3");
    s.melody(bells, 92, "G5:1 B D6 | G:1");
    s.write(path);
}

// The long, hollow chords sound like wind.
void write_barren(const std::string& path) {
    Score s(60, 4);
    const Voice wind = s.voice(0, BOWED_PAD, 112, 64, 90, 60, 1);
    const Voice dark = s.voice(1, SWEEP_PAD, 82, 40, 90, 56, 1);
    const Voice horn = s.voice(2, ENGLISH_HORN, 118, 56, 90, 78);
    const Voice cello = s.voice(3, CELLO, 93, 76, 80, 72, 1);
    const Voice drops = s.voice(4, KALIMBA, 116, 92, 90, 58);
    const Voice bells = s.voice(5, TUBULAR_BELLS, 95, 30, 110, 46);
    const Voice drum = s.voice(6, TAIKO, 102, 64, 90, 60);
    const Voice ground = s.voice(7, CONTRABASS, 102, 64, 50, 66, 1);
    const Voice voices = s.voice(8, VOICE, 105, 64, 110, 62, 1);

    const Harmony empty = harmony("Em Em Fmaj7/E Em", 4);
    const Harmony plain = harmony("Em Em Fmaj7/E Em Am C Bm Em", 4);
    const char* const ALONE = R"(
        B4:3 A:.5 G | E:4 | A:2 C5:1 B4 | B:4 | C5:2 E:2 | D:1.5 C:.5 G4:2 | F#:2 B:1 A | G:1.5 F#:.5 E:2)";
    const char* const CRY = R"(
        E5:3 D:1 | B4:3 D5:1 | C:2 A4:2 | B:4 | A:1 C5 E:2 | G:3 E:1 | F#:2 D:1 B4 | E5:4)";
    // These chords lie under all melodies.
    const auto long_chords = [&](double bar, const Harmony& h) {
        s.chords(wind, bar, h, 3, 52, 69);
        s.bass(ground, bar, h, "0", 4, 28);
    };

    long_chords(0, empty);
    s.swell(wind, 0, 4, 29, 124);
    s.chords(dark, 2, harmony("Fmaj7/E Em", 4), 3, 59, 76);
    s.melody(bells, 1, "E5:4 | -:4 | B4:4");
    s.melody(drops, 2, "-:1 E5:.5 C A4:2 | -:2 B:.5 E5:1.5");
    s.melody(drum, 3, "-:3 C3:.5 C");

    long_chords(4, plain);
    s.melody(horn, 4, ALONE);
    s.melody(drops, 6, "-:4 | -:2 E5:.5 D B4:1 | -:4 | -:4 | -:4 | -:2 B4:.5 E5 G:1");
    s.melody(drum, 4, "C3:4 | -:3 C:.5 C | C:4 | -:4 | C:4 | -:3 C:.5 C | C:4 | -:4");

    long_chords(12, empty);
    s.chords(dark, 12, empty, 3, 59, 76);
    s.melody(drops, 12, R"(E5:.5 B4 G B E5:2 | -:1 G5:.5 E B4:2 | E5:.5 C A4 C5 E:2 | -:1 E:.5 B4 G:2)");
    s.melody(bells, 12, "E5:4 | -:4 | -:4 | B4:4");

    long_chords(16, plain);
    s.chords(dark, 16, plain, 3, 59, 76);
    s.melody(horn, 16, CRY);
    s.melody(cello, 16, "E3:4 | G | A | E | E | G:2 E | D:4 | E");
    s.melody(drum, 16, "C3:4 | -:3 C:.5 C | C:4 | -:4 | C:4 | -:3 C:.5 C | C:4 | -:4");

    const Harmony stone = harmony("Am Em Fmaj7 C Am Em Bm Bm", 4);
    long_chords(24, stone);
    s.melody(cello, 24, R"(
        E3:2 A:2 | G:1.5 F#:.5 E:2 | A:1 C4 E:2 | D:1 C G3:2 | C4:2 A3 | B:3 G:1 | F#:2 D:1 F# | B2:4)");
    s.melody(drops, 24, "-:4 | -:2 E5:.5 D B4:1 | -:4 | -:2 G5:.5 E C:1 | -:4 | -:2 E5:.5 D B4:1");
    s.melody(drum, 31, "C3:1 C C C:.5 C");

    long_chords(32, plain);
    s.chords(voices, 32, plain, 3, 59, 76);
    s.swell(voices, 32, 6, 46, 127);
    s.melody(horn, 32, ALONE);
    s.melody(cello, 32, "E3:4 | G | A | E | A | G:2 E | D:4 | E");
    s.melody(drops, 32, "E5:.5 B4 G B E5:2 | -:4 | E5:.5 C A4 C5 E:2 | -:4 | -:4 | G:.5 E C E G:2");
    s.melody(drum, 32, "C3:4 | -:3 C:.5 C | C:4 | -:4 | C:4 | -:3 C:.5 C | C:4 | -:4");

    long_chords(40, harmony("Fmaj7/E Em:12", 4));
    s.swell(wind, 40, 4, 124, 17);
    s.swell(ground, 41, 3, 124, 17);
    s.melody(drops, 40, "-:1 E5:.5 C A4:2 | -:2 B:.5 E5:1.5 | B:4");
    s.melody(bells, 41, "E5:4");
    s.write(path);
}
