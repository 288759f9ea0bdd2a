#include "device/sound/music_fx.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <string>

#include "base/clock.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/sound/dm_music.h"
#include "device/sound/ds_sound.h"
#include "device/sound/sound_fx.h"

MXT_music_fx mx_tracks[MX_MAX_TRACKS];
int32_t mx_track_count;
int32_t mx_current_track = -1;
uint32_t mx_track_start;
int32_t mx_mute;
MXT_situation mx_situation;

static constexpr const char* SETTINGS_PATH = "user/music.sav";
static constexpr int DEFAULT_DURATION = 600;  // seconds; most tracks are shorter

// Loudness of a track at normal volume, in hundredths of a decibel. It is below the full level, so that the
// music doesn't cover other sounds and the player can still make it louder. Ogg Vorbis files are usually
// recorded louder than MIDI.
static constexpr int MIDI_LEVEL = -700, OGG_LEVEL = -1'300;
static constexpr int FADING = 50;  // calls of mx_pump that a track takes to fade out; about 1.5 seconds

static constexpr int CHECK_EVERY = 20;   // frames between two checks of what the player is doing
static constexpr int STEADY = 3;         // checks that must find the same new theme before the music changes
static constexpr int BATTLE_LASTS = 20;  // a battle ends 20 checks (about 12 s) after the last attack

static struct {
    bool unplayable[MX_MAX_TRACKS];  // the track's file is damaged, or there is no soundfont
    int next_search[7];           // for each theme, the track at which the search for its next track begins
    int next_track = -1;          // the track to play when the current one has faded out; -1 for none
    int fading;                   // calls of mx_pump until the current track has faded out
    bool stopped;                 // the player has stopped the music
    int32_t theme;                // the theme that the music has now; 0 before the first check
    int calls = CHECK_EVERY - 1;  // frames since the last check; the first call of mx_update_music_fx checks
    int32_t found_theme;          // the theme that the last check found
    int times_found;              // how many checks in a row have found this theme
    int battle_checks;            // checks until the battle counts as over
} music;

// ---- the music's tracks, and the player's settings for them

namespace {
struct Settings_file {
    int32_t version;
    int32_t count;
    int32_t mute;
    int32_t unused[3];
    MXT_music_fx track[MX_MAX_TRACKS];
};
}  // namespace
static_assert(sizeof(Settings_file) == 4'504);

static int32_t det_default_theme(const std::string& name) {
    static constexpr struct {
        const char* word;
        int32_t theme;
    } words[] = {{"intro", MX_INTRO},   {"battle", MX_BATTLE},     {"space", MX_SPACE}, {"life", MX_LIFE},
                 {"barren", MX_BARREN}, {"asteroid", MX_ASTEROID}, {"dock", MX_DOCK}};
    for (const auto& w : words)
        if (name.starts_with(w.word)) return w.theme;
    return MX_SPACE;
}

enum : bool { OGG_FILES, MIDI_FILES };
static void find_tracks(const char* folder, const char* ending, bool midi) {
    for (const std::string& name : sy_list_files(folder, "", ending)) {
        if (name.size() >= sizeof mx_tracks->name) {
            UT_ERROR("Music %s/%s is left out, as its name is too long", folder, name.c_str());
            continue;
        }
        if (mx_track_count == MX_MAX_TRACKS) {
            UT_ERROR("Music %s/%s is left out, as there are %d tracks before it", folder, name.c_str(),
                     MX_MAX_TRACKS);
            continue;
        }
        MXT_music_fx& t = mx_tracks[mx_track_count++];
        t = {};
        ut_copy_text(t.name, sizeof t.name, name.c_str());
        t.duration = DEFAULT_DURATION;
        t.themes = det_default_theme(name);
        t.is_midi = midi;
    }
}

static void read_settings() {
    static Settings_file file;
    if (!sy_file_exists(SETTINGS_PATH) || ut_load_file(SETTINGS_PATH, &file, sizeof file)) return;
    if (file.version != 1 || file.count < 0 || file.count > MX_MAX_TRACKS) return;
    mx_mute = file.mute != 0;
    for (int i = 0; i < mx_track_count; ++i) {
        MXT_music_fx& t = mx_tracks[i];
        for (int k = 0; k < file.count; ++k) {
            const MXT_music_fx& old = file.track[k];
            if (strncmp(old.name, t.name, sizeof t.name) || !old.is_midi != !t.is_midi) continue;
            t.duration = std::clamp(old.duration, 10, 2'000);
            t.volume = std::clamp(old.volume, -MX_VOLUME_RANGE, MX_VOLUME_RANGE);
            t.themes = old.themes & MX_ALL_THEMES;
        }
    }
}

int mx_save_music_fx() {
    static Settings_file file;
    file = {};
    file.version = 1;
    file.count = mx_track_count;
    file.mute = mx_mute;
    memcpy(file.track, mx_tracks, sizeof file.track);
    return ut_save_file(SETTINGS_PATH, &file, sizeof file);
}

void mx_init() {
    mx_track_count = 0;
    mx_mute = 0;
    memset(mx_tracks, 0, sizeof mx_tracks);
    music = {};
    find_tracks("midi", ".mid", MIDI_FILES);
    find_tracks("ogg", ".ogg", OGG_FILES);
    ut_diag("Music : %d tracks\n", mx_track_count);
    read_settings();
    dm_init();
}

void mx_close() {
    mx_stop_music_fx();
    dm_close();
}

// ---- playing

static void set_gain() {
    if (mx_current_track < 0) return;
    const MXT_music_fx& t = mx_tracks[mx_current_track];
    const int level = t.is_midi ? MIDI_LEVEL : OGG_LEVEL;
    // The track's loudness in hundredths of a decibel; 0 is the loudest.
    const int volume = t.volume < 0 ? level + t.volume : level - level * t.volume / MX_VOLUME_RANGE;
    const float faded = music.next_track < 0 ? 1 : float(music.fading) / FADING;
    dm_set_gain(mx_mute ? 0 : ds_gain(volume) * faded);
}

void mx_play_music_fx(int track) {
    if (track < 0 || track >= mx_track_count) return;
    mx_current_track = music.next_track = -1;  // stays -1 if the new track can't be played
    music.stopped = false;
    const MXT_music_fx& t = mx_tracks[track];
    const std::string path = std::string(t.is_midi ? "midi/" : "ogg/") + t.name;
    music.unplayable[track] = dm_play(path.c_str(), t.is_midi) != 0;
    if (music.unplayable[track]) return;
    mx_current_track = track;
    mx_track_start = main_seconds;
    set_gain();
}

void mx_stop_music_fx() {
    dm_stop();
    mx_current_track = music.next_track = -1;
    music.stopped = true;
}

void mx_set_music_fx_volume(int32_t volume) {
    if (mx_current_track >= 0) mx_tracks[mx_current_track].volume = volume;
    set_gain();
}

void mx_pump() {
    if (ds_replace_lost_card()) {
        sx_restart_on_new_card();
        dm_restart_on_new_card();
    }
    if (music.next_track >= 0 && --music.fading <= 0) mx_play_music_fx(music.next_track);
    set_gain();
    dm_pump();
}

// ---- choosing

static int32_t det_theme(bool battle) {
    const MXT_situation& s = mx_situation;
    return s.title           ? MX_INTRO
           : battle          ? MX_BATTLE
           : s.docked        ? MX_DOCK
           : s.asteroids     ? MX_ASTEROID
           : s.life_planet   ? MX_LIFE
           : s.barren_planet ? MX_BARREN
                             : MX_SPACE;
}

static void change_track(int32_t theme) {
    // The search begins after the last track of this theme, so that its tracks take turns.
    int& next = music.next_search[std::countr_zero(uint32_t(theme))];
    for (int i = 0; i < mx_track_count; ++i) {
        const int track = (next + i) % mx_track_count;
        if (!(mx_tracks[track].themes & theme) || music.unplayable[track]) continue;
        next = track + 1;
        if (dm_is_playing()) {
            if (music.next_track < 0) music.fading = FADING;  // unless the music is fading out already
            music.next_track = track;
        } else {
            mx_play_music_fx(track);
        }
        return;
    }
}

static int32_t check_theme() {
    const int32_t theme = det_theme(music.battle_checks > 0);
    if (music.battle_checks > 0) --music.battle_checks;
    music.times_found = theme == music.found_theme ? music.times_found + 1 : 1;
    music.found_theme = theme;
    return theme;
}

static void change_theme(int32_t theme) {
    music.theme = theme;
    music.stopped = false;
    const bool fits = mx_current_track >= 0 && mx_tracks[mx_current_track].themes & theme;
    const bool fading_out = music.next_track >= 0;  // next_track was chosen for the old theme
    if (!fits || fading_out) change_track(theme);
}

void mx_update_music_fx() {
    // Notice an attack immediately, because it may end before the next check.
    if (mx_situation.attackers) music.battle_checks = BATTLE_LASTS;
    if (++music.calls < CHECK_EVERY) return;
    music.calls = 0;

    const int32_t theme = check_theme();
    if (mx_current_track >= 0 && !dm_is_playing()) mx_current_track = -1;  // the track has ended
    // The music for the title screen and for battles starts at once. Other themes start only when several
    // checks have found them, so that the music doesn't change for a short moment.
    const bool at_once = !music.theme || theme == MX_INTRO || theme == MX_BATTLE;
    if (theme != music.theme && (at_once || music.times_found >= STEADY)) {
        change_theme(theme);
    } else if (mx_current_track < 0) {
        if (!music.stopped) change_track(music.theme);
    } else if (music.next_track < 0 &&
               main_seconds - mx_track_start >= uint32_t(mx_tracks[mx_current_track].duration)) {
        change_track(music.theme);
    }
}
