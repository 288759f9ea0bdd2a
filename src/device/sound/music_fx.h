// music_fx.h: music. MIDI and Ogg Vorbis tracks, chosen by what the player is doing.
//
// A track says by its themes where it fits. The word at the beginning of its file name sets them (intro,
// battle, space, life, barren, asteroid, dock; space for any other name) until the player does. Without sound
// card or soundfont the game plays on in silence.
#pragma once
#include <cstdint>

enum {  // themes, as bits
    MX_INTRO = 1,
    MX_BATTLE = 2,
    MX_SPACE = 4,
    MX_LIFE = 8,
    MX_BARREN = 16,
    MX_ASTEROID = 32,
    MX_DOCK = 64,
    MX_ALL_THEMES = 127,
};

constexpr int MX_MAX_TRACKS = 40, MX_VOLUME_RANGE = 4'500;
struct MXT_music_fx {
    char name[80];     // file name, without its folder
    int32_t duration;  // seconds after which another track takes over, 10 to 2,000
    int32_t themes;    // MX_INTRO and so on
    int32_t volume;    // to -4,500 hundredths of a decibel; upwards, 4,500 is the full level
    int32_t is_midi;   // 0: Ogg Vorbis
    int32_t unused[4];
};
static_assert(sizeof(MXT_music_fx) == 112);
extern MXT_music_fx mx_tracks[MX_MAX_TRACKS];
extern int32_t mx_track_count;    // tracks found at start-up, those of midi/ first
extern int32_t mx_current_track;  // -1: none plays
extern uint32_t mx_track_start;   // main_seconds when it began; who sets that counter back takes it off here
extern int32_t mx_mute;           // not 0: silence

// What the player is doing. Filled by those who know, read by mx_update_music_fx; the first that is set
// decides, and without any the player is in open space.
struct MXT_situation {
    int32_t title;          // title screen
    int32_t attackers;      // ships that attack the player
    int32_t docked;         // at a station or in a city
    int32_t asteroids;      // in an asteroid ring
    int32_t life_planet;    // near or on a planet with life
    int32_t barren_planet;  // the same, without
};
extern MXT_situation mx_situation;

void mx_init();  // after sx_init: finds the tracks, reads user/music.sav
void mx_close();
void mx_update_music_fx();         // once a frame; every 20th call looks whether another track fits better
void mx_pump();                    // keeps the music going: once a frame, and again and again while loading
void mx_play_music_fx(int track);  // at once
void mx_stop_music_fx();           // until the situation changes
void mx_set_music_fx_volume(int32_t volume);  // of the track playing

// Writes user/music.sav: six words (version 1, tracks, mute, three unused), then 40 records as above.
int mx_save_music_fx();  // 0, or 1 after logging
