// music.h: the theme of the game, which several pieces of music use, and the functions of music_danger.cpp
// and music_planets.cpp that write a piece each. The music of the title plays the theme as it is written, the
// music of fights plays it over a fast rhythm, and the music of open space plays it slowly.
//
// A piece is written as a list of calls, which score.h explains:
//
//     Score s(84, 4);                            // 84 beats a minute, 4 beats a bar
//     const Voice horn = s.voice(1, HORNS, ...)  // channel, instrument, volume, place, echo, force, hold
//     s.melody(horn, 8, "D4:2 A | D5:4");        // from bar 8 on, the horn plays these notes
#pragma once
#include "score.h"

// The theme has two halves of eight bars in D minor, in the notation of score.h. THEME ends on A, which
// sounds unfinished; ANSWER ends on D and completes it.
extern const char* const THEME;
extern const char* const ANSWER;
extern const char* const THEME_CHORDS;   // one chord a bar, to go with THEME
extern const char* const ANSWER_CHORDS;  // one chord a bar, to go with ANSWER

// Each of these writes one piece as a MIDI file.
void write_battle(const std::string& path);    // for fights
void write_asteroid(const std::string& path);  // for asteroid fields
void write_life(const std::string& path);      // for planets with life
void write_barren(const std::string& path);    // for planets without life
