// dm_music.h: plays one track of music, whatever its format.
#pragma once

void dm_init();  // call it after ds_open
void dm_close();
void dm_restart_on_new_card();  // continues the track; call it when ds_replace_lost_card returns true

// Plays a track from its beginning, in place of the current one. Fails if there is no sound card or the file
// can't be played.
int dm_play(const char* path, bool midi);
void dm_stop();
bool dm_is_playing();          // returns false when the track has ended
void dm_set_gain(float gain);  // 0 to 1
// Keeps a second of music ready. Call this in each frame, and also while loading: the music stops if there is
// no call for a second.
void dm_pump();
