// ds_sound.h: the sound card. Sound effects and music share it.
#pragma once

extern bool ds_ready;  // false: no card. Then nobody makes a sound call
// Opens the card; one line in the error log when there is none. A context that is current already, like a
// test's own, is taken instead.
void ds_open();
void ds_close();
bool ds_card_is_lost();  // the sound server has ended, or the card was unplugged: every source has stopped
// Looks for another card every few seconds while this one is lost. True when there is one: then all buffers
// and sources have to be made anew.
bool ds_replace_lost_card();
void ds_pause(bool on);  // everything that sounds stands still, and goes on later

// From hundredths of a decibel, 0 the loudest, to the factor for the samples; -10,000 and less is silence.
float ds_gain(int volume);
