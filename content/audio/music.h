// music.h: the seven pieces, and the theme that runs through them. It opens the game, drives the fights, and
// comes back slowly in space.
#pragma once
#include "score.h"

// Sixteen bars of four beats in D minor: a rising fifth that looks up, and an answer that arrives.
extern const char* const THEME;
extern const char* const ANSWER;
extern const char* const THEME_CHORDS;
extern const char* const ANSWER_CHORDS;

void write_battle(const std::string& path);
void write_asteroid(const std::string& path);
void write_life(const std::string& path);
void write_barren(const std::string& path);
