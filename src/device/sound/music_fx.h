// music_fx.h: plays music that fits what the player is doing.
//
// Tracks are MIDI and Ogg Vorbis files. Each has themes, which say when it is played. By default a track has
// one theme, the word with which its file name begins: intro, battle, space, life, barren, asteroid or dock.
// Files with other names have the theme "space". The player can change the themes.
#pragma once
#include <cstdint>

enum {  // themes; each is one bit
    MX_INTRO = 1,
    MX_BATTLE = 2,
    MX_SPACE = 4,
    MX_LIFE = 8,
    MX_BARREN = 16,
    MX_ASTEROID = 32,
    MX_DOCK = 64,
    MX_ALL_THEMES = 127,
};

constexpr int MX_MAX_TRACKS = 40;
constexpr int MX_VOLUME_RANGE = 4'500;  // MXT_music_fx::volume goes from -4,500 to 4,500
struct MXT_music_fx {
    char name[80];     // file name, without its folder
    int32_t duration;  // seconds after which another track is played, 10 to 2,000
    int32_t themes;    // sum of the track's themes: MX_INTRO, MX_BATTLE and so on
    int32_t volume;    // 0: normal; -4,500: 45 decibels quieter; 4,500: as loud as the file allows
    int32_t is_midi;   // 1: MIDI file, 0: Ogg Vorbis file
    int32_t unused[4];
};
static_assert(sizeof(MXT_music_fx) == 112);
extern MXT_music_fx mx_tracks[MX_MAX_TRACKS];
extern int32_t mx_track_count;    // number of tracks; MIDI files come first
extern int32_t mx_current_track;  // the track that is playing; -1 for none
// The value of main_seconds when the track began. Code that sets main_seconds back has to lower
// mx_track_start by the same number of seconds.
extern uint32_t mx_track_start;
extern int32_t mx_mute;  // 1: the player has switched the music off

// What the player is doing; other parts of the game set these fields. The first field that isn't 0 decides
// the theme of the music. If all are 0, the player is in open space.
struct MXT_situation {
    int32_t title;          // the title screen is shown
    int32_t attackers;      // number of ships that attack the player
    int32_t docked;         // the player is docked at a station or landed in a city
    int32_t asteroids;      // the player is in or near an asteroid ring
    int32_t life_planet;    // the player is near or on a planet with life
    int32_t barren_planet;  // the player is near or on a planet without life
};
extern MXT_situation mx_situation;

void mx_init();  // finds the tracks and reads the settings; call it after sx_init, which opens the sound card
void mx_close();
void mx_update_music_fx();  // changes the track if another fits better; call it once a frame
void mx_pump();             // keeps the music playing; call it once a frame, and regularly while loading
void mx_play_music_fx(int track);             // plays a track without fading out the current one
void mx_stop_music_fx();                      // stops the music until the situation needs another theme
void mx_set_music_fx_volume(int32_t volume);  // sets the volume of the track that is playing

// Saves the settings in user/music.sav. Logs an error if that fails.
int mx_save_music_fx();
