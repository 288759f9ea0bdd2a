// music.cpp: the music of the title, of open space and of the dock, and the theme of the game.
#include "music.h"

#include <algorithm>

#include "content.h"

const char* const THEME = R"(
    D4:2 A | D5:1.5 C:.5 Bb4:1 A | C5:2 A4:1 F | G:3 E:1 |
    D4:2 A | D5:1.5 E:.5 F:1 D | Bb4:1.5 C5:.5 D:1 Bb4 | A:4 |)";
const char* const ANSWER = R"(
    F5:2 C | E:1.5 D:.5 C:1 G4 | F5:2 D:1 A4 | D5:3 C:.5 D |
    C5:2 F:1 C | Bb4:1 C5 D E | E:2 C#:1 A4 | D5:4 |)";
const char* const THEME_CHORDS = "Dm Bb F C Dm Bb Gm A";
const char* const ANSWER_CHORDS = "F C Dm Bb F/A Gm A Dm";

static void write_intro(const std::string& path) {
    Score s(84, 4);
    const Voice strings = s.voice(0, SLOW_STRINGS, 112, 64, 70, 66, 1);
    const Voice horn = s.voice(1, HORNS, 99, 52, 70, 88);
    const Voice harp = s.voice(2, HARP, 101, 88, 60, 62);
    const Voice bass = s.voice(3, CONTRABASS, 104, 76, 50, 76, 1);
    const Voice celesta = s.voice(4, CELESTA, 127, 36, 80, 63);
    const Voice oboe = s.voice(5, OBOE, 112, 70, 70, 76);
    const Voice flute = s.voice(6, FLUTE, 106, 56, 70, 78);
    const Voice trumpet = s.voice(7, TRUMPET, 120, 74, 70, 88);
    const Voice choir = s.voice(8, CHOIR, 89, 64, 90, 70, 1);
    const Voice timpani = s.voice(10, TIMPANI, 123, 80, 60, 80);
    const Voice brass = s.voice(11, TROMBONE, 79, 84, 60, 74, 1);
    const Voice violins = s.voice(12, VIOLIN, 125, 40, 60, 74, 0.7);
    s.voice(DRUMS, ORCHESTRA_KIT, 115, 64, 60);

    // The piece begins with long bass notes and the first three notes of the theme, played softly.
    const Harmony dark = harmony("Dm Dm Bb/D Dm Gm/D Dm Asus4 A", 4);
    s.chords(strings, 0, dark, 4, 50, 72);
    s.swell(strings, 0, 8, 57, 121);
    s.bass(bass, 0, harmony("D D D D D D A A", 4), "0", 4, 26);
    s.melody(celesta, 1, "D5:2 A | D6:4 | -:4 | D5:2 A | D6:2 C | A5:4");
    s.arpeggio(harp, 4, harmony("Gm/D Dm Asus4 A", 4), "0 1 2 3 4 5 6 7", 0.5, 50);
    s.melody(timpani, 7, "A2:.25 A A A A A A A A A A A A A A A");

    const Harmony theme = harmony(THEME_CHORDS, 4), answer = harmony(ANSWER_CHORDS, 4);
    s.melody(horn, 8, THEME);
    s.melody(horn, 16, ANSWER, -12);
    s.melody(violins, 16, ANSWER);
    s.chords(strings, 8, theme, 4, 50, 69);
    s.chords(strings, 16, answer, 4, 52, 72);
    s.arpeggio(harp, 8, theme, "0 2 4 2 5 4 2 1", 0.5, 50);
    s.arpeggio(harp, 16, answer, "0 2 4 2 5 4 2 1", 0.5, 50);
    s.bass(bass, 8, theme, "0 = = 5", 1, 26);
    s.bass(bass, 16, answer, "0 = 5 =", 1, 26);

    // The quiet middle part.
    const Harmony middle = harmony("Bb C Am Dm Gm C F F/A Bb C Am Dm Gm Em7b5 A7sus4:2 A A7:4", 4);
    s.chords(strings, 24, middle, 3, 53, 70);
    s.swell(strings, 24, 1, 121, 92);
    s.arpeggio(harp, 24, middle, "0 1 2 4 3 2 1 2", 0.5, 53);
    s.bass(bass, 24, middle, "0", 4, 26);
    s.melody(oboe, 24, R"(D5:1.5 F:.5 F:2 | E:1 D C:2 | C:1.5 E:.5 E:2 | D:1 C A4:2 |
                          Bb4:1 D5 G:2 | E:1.5 F:.5 G:1 E | F:3 C:1 | C:2 A4)");
    s.melody(flute, 32, R"(D5:1.5 F:.5 Bb:2 | A:1 G E:2 | C:1.5 E:.5 A:2 | G:1 F D:2 |
                           Bb:1 A G D | G:1.5 F:.5 E:1 Bb4 | A:1 D5 E:2 | C#:2 E:1 G)");
    s.melody(celesta, 32, "-:2 F6:1 D | -:2 E:1 C | -:2 C:1 A5 | -:2 A:1 F");
    s.swell(strings, 36, 4, 92, 127);
    s.melody(timpani, 39, "A2:.25 A A A A A A A A A A A A A A A");

    // The theme again, with the full orchestra.
    s.drum(CRASH, 40, 16, "X.......", 4, 84);
    s.melody(horn, 40, THEME);
    s.melody(trumpet, 40, THEME);
    s.melody(flute, 40, THEME, 12);
    s.melody(flute, 48, ANSWER);
    s.melody(trumpet, 48, ANSWER);
    s.melody(horn, 48, ANSWER, -12);
    for (const Voice& v : {strings, choir, brass}) {  // the choir sings higher than the others play
        s.chords(v, 40, theme, 4, v.channel == choir.channel ? 57 : 48, v.channel == choir.channel ? 77 : 69);
        s.chords(v, 48, answer, 4, v.channel == choir.channel ? 57 : 48,
                 v.channel == choir.channel ? 77 : 69);
    }
    s.arpeggio(violins, 40, theme, "3 3 4 3 5 3 4 3", 0.5, 57);
    s.arpeggio(violins, 48, answer, "3 3 4 3 5 3 4 3", 0.5, 57);
    s.bass(bass, 40, theme, "0 = 0 5", 1, 26);
    s.bass(bass, 48, answer, "0 = 0 5", 1, 26);
    s.bass(timpani, 40, theme, "0 - - 0", 1, 38);
    s.bass(timpani, 48, answer, "0 - - 0", 1, 38);

    // The end: a major chord, over which the beginning of the theme fades away.
    s.tempo(56, 78);
    const Harmony end = harmony("Bb C D D Bb/D D Gm/D D D", 4);
    s.chords(strings, 56, end, 4, 50, 74);
    s.chords(choir, 56, harmony("Bb C D D", 4), 4, 57, 78);
    s.chords(brass, 56, harmony("Bb C D D", 4), 4, 48, 69);
    s.melody(horn, 56, "D4:2 F | E:2 G | F#:4 | A");
    s.melody(trumpet, 56, "F5:2 D | G:2 E | A:4 | A");
    s.melody(timpani, 57, "-:2 C3:.25 C C C C C C C | D:4 | D");
    s.drum(CRASH, 58, 1, "X...", 1, 90);
    s.bass(bass, 56, end, "0", 4, 26);
    s.swell(strings, 60, 5, 126, 8);
    s.swell(bass, 61, 4, 127, 8);
    s.arpeggio(harp, 58, harmony("D D", 4), "0 1 2 3 4 5 6 7", 0.5, 50);
    s.melody(celesta, 60, "D5:2 A | D6:4 | D5:2 A | D6:4 | F#:4");
    s.write(path);
}

static void write_space(const std::string& path) {
    Score s(64, 4);
    const Voice pad = s.voice(0, WARM_PAD, 93, 64, 90, 66, 1);
    const Voice sweep = s.voice(1, SWEEP_PAD, 93, 44, 90, 56, 1);
    const Voice keys = s.voice(2, ELECTRIC_PIANO, 108, 84, 70, 58, 1);
    const Voice drops = s.voice(3, CRYSTAL, 105, 30, 100, 52);
    const Voice bass = s.voice(4, FRETLESS_BASS, 120, 64, 40, 66, 1);
    const Voice horn = s.voice(5, HORNS, 102, 54, 100, 72);
    const Voice voice = s.voice(6, CHOIR_PAD, 116, 72, 100, 70, 1);
    const Voice strings = s.voice(7, SLOW_STRINGS, 100, 64, 90, 62, 1);
    const Voice celesta = s.voice(8, CELESTA, 119, 96, 90, 54);

    const Harmony opening = harmony("Dm9:8 Bbmaj7 Fmaj9", 4);
    s.chords(pad, 0, opening, 4, 50, 72);
    s.swell(pad, 0, 4, 34, 126);
    s.chords(sweep, 2, harmony("Bbmaj7:8 Fmaj9", 4), 3, 60, 79);
    s.melody(drops, 1, "-:2 A5:2 | D6:4 | -:3 F6:1 | D:4 | -:4");
    s.bass(bass, 0, opening, "0", 8, 33);

    // The theme of the game, at half its speed.
    const Harmony theme = harmony("Dm7:8 Bb6 Fadd9 C6 Dm7 Bb6 Gm7 A7sus4:4 A", 4);
    s.chords(pad, 6, theme, 4, 50, 70);
    s.arpeggio(keys, 6, theme, "0 2 4 5 6 5 4 2", 0.5, 50);
    s.bass(bass, 6, theme, "0 = = = = = 5 =", 1, 33);
    s.melody(horn, 6, THEME, 0, 2);
    s.melody(drops, 8,
             "-:3 F6:1 | -:4 | -:3 E:1 | -:4 | -:3 G:1 | -:4 | -:4 | -:4 | -:3 A:1 | -:4 | -:3 D:1");

    // A part without the theme. One of its chords, Eb6, is foreign to the theme's key.
    const Harmony drift = harmony("Dm7 Fadd9 Eb6 Bbadd9 Gm7 Eb6 Dm7 C6", 4);
    s.chords(pad, 22, drift, 4, 52, 72);
    s.chords(sweep, 22, drift, 3, 62, 80);
    s.arpeggio(celesta, 22, drift, "7 - 5 - 4 6 - 5", 0.5, 60);
    s.bass(bass, 22, drift, "0", 4, 33);
    s.melody(voice, 24, "G4:3 Bb:1 | C5:4 | Bb4:3 D5:1 | C:2 G4 | F:4 | G:2 E");

    const Harmony answer = harmony("Fadd9:8 C6 Dm7 Bbadd9 F/A Gm7 A7sus4:4 A Dm7:8", 4);
    s.chords(pad, 30, answer, 4, 50, 72);
    s.chords(strings, 30, answer, 3, 57, 72);
    s.swell(strings, 30, 8, 57, 127);
    s.arpeggio(keys, 30, answer, "0 2 4 5 6 5 4 2", 0.5, 50);
    s.bass(bass, 30, answer, "0 = = = 5 = 0 =", 1, 33);
    s.melody(voice, 30, ANSWER, 0, 2);
    s.melody(horn, 38, "-:4 | A4:4 | G:2 D5 | Bb4:4 | D5 | C# | A4 | A", -12);

    const Harmony end = harmony("Bbmaj7:8 Dm9:12", 4);
    s.chords(pad, 46, end, 4, 50, 70);
    s.swell(pad, 46, 5, 126, 23);
    s.bass(bass, 46, end, "0", 8, 33);
    s.swell(bass, 48, 3, 126, 23);
    s.melody(drops, 46, "D5:2 A | D6:4 | -:4 | A5:2 D6 | E:4");
    s.write(path);
}

// This is an easy bossa nova.
static void write_dock(const std::string& path) {
    Score s(102, 4);
    const Voice keys = s.voice(0, ELECTRIC_PIANO, 95, 44, 50, 60, 0.9);
    const Voice bass = s.voice(1, ACOUSTIC_BASS, 118, 64, 25, 80, 0.9);
    const Voice vibes = s.voice(2, VIBRAPHONE, 110, 84, 60, 74, 1);
    const Voice trumpet = s.voice(3, MUTED_TRUMPET, 127, 56, 60, 94);
    const Voice guitar = s.voice(4, GUITAR, 119, 96, 40, 58, 0.6);
    const Voice flute = s.voice(5, FLUTE, 101, 74, 60, 74);
    const Voice strings = s.voice(6, SLOW_STRINGS, 88, 64, 70, 54, 1);
    s.voice(DRUMS, BRUSH_KIT, 127, 64, 30);

    const char* const TURN = "Fmaj9 Dm9 Gm7 C9 Am7 D7b9 Gm7 C9 ";
    const char* const HOME = "Fmaj9 Dm9 Gm7 C9 Am7 D7b9 Gm7:2 C9 Fmaj9:4";
    const char* const AWAY = "Bbmaj7 Bbm6 Am7 Dm7 Gm7 C9 Fmaj9 F7 Bbmaj7 Bbm6 Am7 D7b9 Gm7 C9 Fmaj9 C9";
    const Harmony verse = harmony(std::string(TURN) + HOME, 4), bridge = harmony(AWAY, 4);
    const char* const FIRST = R"(
        A4:1.5 C5:.5 E:2 | D:1 C A4:2 | Bb:1.5 D5:.5 F:2 | E:1 D Bb4:2 |
        C5:1.5 E:.5 G:2 | F#:1 Eb C:2 | D:1.5 Bb4:.5 A:1 Bb | G:3 -:1 |
        A:1.5 C5:.5 E:2 | D:1 C A4:2 | Bb:1.5 D5:.5 F:2 | E:1 D Bb4:2 |
        C5:1.5 E:.5 G:2 | F#:1 Eb C:2 | Bb4:1 D5 C Bb4 | A:3 -:1)";

    constexpr bool WITHOUT_GUITAR = false, WITH_GUITAR = true;
    const auto rhythm = [&](double bar, const Harmony& h, bool guitar_too) {
        const double bars = h.beats / 4;
        s.bass(bass, bar, h, "0 = = 5 5 = = 0", 0.5, 29);
        // The rhythm of a bossa nova takes two bars. The piano plays on beats 0, 1.5 and 3 of the first one
        // and on beats 1 and 2.5 of the second. It holds the first chord of each bar longer than the others.
        for (const Chord& c : h.chords)
            for (const double beat : {0.0, 1.0, 1.5, 2.5, 3.0}) {
                const bool in_second_bar = int(c.at / 4) % 2, for_second_bar = beat == 1 || beat == 2.5;
                if (in_second_bar != for_second_bar || beat >= c.beats) continue;
                Harmony hit = {std::min(beat <= 1 ? 1.2 : 0.7, c.beats - beat), {c}};
                hit.chords[0].at = 0;
                hit.chords[0].beats = hit.beats;
                s.chords(keys, bar + (c.at + beat) / 4, hit, 4, 55, 74);
            }
        if (guitar_too) s.arpeggio(guitar, bar, h, "2 - 4 3 - 4 2 -", 0.5, 52);
        s.drum(MARACAS, bar, bars, "xoXoxoXo", 0.5, 46);
        s.drum(SIDE_STICK, bar, bars, "x..x..x...x..x..", 0.5, 56);
        s.drum(KICK, bar, bars, "x..xx..x", 0.5, 58);
        s.drum(PEDAL_HAT, bar, bars, ".x.x", 1, 50);
    };

    rhythm(0, harmony("Fmaj9 C9 Fmaj9 C9", 4), WITHOUT_GUITAR);
    rhythm(4, verse, WITHOUT_GUITAR);
    s.melody(vibes, 4, FIRST);
    rhythm(20, verse, WITH_GUITAR);
    s.melody(trumpet, 20, FIRST);
    s.melody(vibes, 20, "-:4 | -:2 F5:1 A | -:4 | -:2 G:1 E | -:4 | -:2 A:1 F# | -:4 | -:2 E:1 D");
    rhythm(36, bridge, WITH_GUITAR);
    s.chords(strings, 36, bridge, 3, 55, 71);
    s.melody(flute, 36, R"(
        D5:1.5 F:.5 A:2 | G:1 F Db:2 | C:1.5 E:.5 G:2 | F:1 E C:2 | Bb4:1 D5 F A | G:1.5 E:.5 D:2 | C:2 A4 | C5:2 Eb |
        D5:1.5 F:.5 A:2 | Bb:1 G F:2 | E:1.5 G:.5 C6:2 | C:1 A5 F#:2 | F:1 D Bb4:2 | D5:1.5 E:.5 G:2 | A:3 -:1 | -:4)");
    rhythm(52, verse, WITHOUT_GUITAR);
    const Voice solo = s.voice(7, ELECTRIC_PIANO, 110, 52, 50, 78, 0.9);
    s.melody(solo, 52, R"(
        -:.5 C5 E G:1 E:.5 C D | F:1 -:.5 D C A4 C5:1 | -:.5 Bb4 D5 F A:1 G:.5 F | E:1.5 D:.5 Bb4:2 |
        -:.5 E5 G E C A4 C5 E | Eb:1 C:.5 A4 F#:2 | G:.5 A Bb D5 F:1 D | E:1 Bb4:.5 G C5:2)");
    s.melody(vibes, 60, R"(
        A4:1.5 C5:.5 E:2 | D:1 C A4:2 | Bb:1.5 D5:.5 F:2 | E:1 D Bb4:2 |
        C5:1.5 E:.5 G:2 | F#:1 Eb C:2 | Bb4:1 D5 C Bb4 | A:4)");
    rhythm(68, harmony("Gm9 C9", 4), WITH_GUITAR);
    s.melody(trumpet, 68, "D5:1.5 F:.5 A:2 | G:1 E D:2 | C:4");
    s.tempo(70, 92);
    s.chords(keys, 70, harmony("Fmaj9:8", 4), 5, 53, 76);
    s.bass(bass, 70, harmony("Fmaj9:6", 4), "0", 6, 29);
    s.melody(vibes, 70, "-:1 C5:.5 E G A C6 E:4");
    s.write(path);
}

void add_music(std::vector<Job>& jobs) {
    jobs.push_back({"midi/intro.mid", write_intro});
    jobs.push_back({"midi/space.mid", write_space});
    jobs.push_back({"midi/dock.mid", write_dock});
    jobs.push_back({"midi/battle.mid", write_battle});
    jobs.push_back({"midi/life.mid", write_life});
    jobs.push_back({"midi/barren.mid", write_barren});
    jobs.push_back({"midi/asteroid.mid", write_asteroid});
}
