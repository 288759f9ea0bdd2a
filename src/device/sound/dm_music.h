// dm_music.h: plays one track of music, whatever its format.
#pragma once

void dm_init();  // after ds_open
void dm_close();
void dm_restart_on_new_card();  // after ds_replace_lost_card: the track goes on where it was last heard

int dm_play(const char* path, bool midi);  // from its beginning; 0, or 1 when it can't be played
void dm_stop();
bool dm_is_playing();          // false when the track has come to its end
void dm_set_gain(float gain);  // factor for the samples, 0 to 1
void dm_pump();                // keeps about a second of music ready; a long pause between calls is heard
