// midi.h: turns a MIDI file into samples, with the instruments of a soundfont.
#pragma once
#include <cstdint>

constexpr int MIDI_RATE = 44'100;  // samples a second, two channels
constexpr int MIDI_MOST = 4'096;   // pairs of samples in one call

void midi_init();  // finds a soundfont; one line in the error log when there is none
void midi_close();

int midi_open(const char* path);             // 0; 1 without a soundfont, or after logging
int midi_fill(int16_t* samples, int count);  // pairs of samples written; 0 at the end
void midi_stop();
