// midi.h: plays MIDI files into samples. The sounds of the instruments come from a soundfont file.
#pragma once
#include <cstdint>

constexpr int MIDI_RATE = 44'100;  // samples a second, for each of two channels
constexpr int MIDI_MOST = 4'096;   // the most that one call of midi_fill writes, in pairs of samples

void midi_init();  // looks for a soundfont; if there is none, logs an error, and MIDI music stays silent
void midi_close();

// Starts a file. Fails if there is no soundfont or the file can't be played.
int midi_open(const char* path);
// Writes up to `count` pairs of samples, left and right. Returns how many it has written; 0 at the end of the
// file.
int midi_fill(int16_t* samples, int count);
void midi_stop();
