// ds_sound.h: opens and closes the sound card, which sound effects and music share.
#pragma once

extern bool ds_ready;  // false if there is no sound card. OpenAL must not be called then.
// Opens the sound card. If there is none, logs an error, and the game runs without sound. If OpenAL has been
// set up already, as some tests do, uses that instead.
void ds_open();
void ds_close();
bool ds_card_is_lost();  // true if the card was unplugged or the operating system's sound has stopped
// If the sound card is lost, looks for another one every few seconds. Returns true when it has opened one.
// All of OpenAL's buffers and sources are gone then, and have to be created again.
bool ds_replace_lost_card();
void ds_pause(bool on);  // pauses all sounds, or continues them

// Converts a volume in hundredths of a decibel (0 is full, -10,000 or less is silence) to a loudness from 0
// to 1.
float ds_gain(int volume);
