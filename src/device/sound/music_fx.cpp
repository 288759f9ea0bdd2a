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
static constexpr int DEFAULT_DURATION = 600;  // most tracks end before

// Music stays behind the game: at volume 0 it has this level, and can be turned up to its full one.
// Recordings are made as loud as can be, MIDI is not.
static constexpr int MIDI_LEVEL = -700, OGG_LEVEL = -1'300;
static constexpr int FADING = 50;        // pumps, about 1.5 seconds
static constexpr int STEADY = 3;         // looks, 20 frames each, before a new situation counts
static constexpr int BATTLE_LASTS = 20;  // looks after the last attack

static constexpr int LOOK_EVERY = 20;  // calls of mx_update_music_fx

static struct {
    bool unplayable[MX_MAX_TRACKS];  // its file is damaged, or there is no soundfont
    int turn[7];                     // for each theme where the next search begins: its tracks take turns
    int next_track = -1;             // starts when the playing one has faded out
    int fading;                      // pumps left until then
    bool stopped;                    // by the player
    int32_t theme;                   // that the music follows
    int calls = LOOK_EVERY - 1;      // since the last look at the situation; the first call starts the music
    int32_t seen;                    // the theme at the last look,
    int steady;                      // and for how many looks so far
    int battle;                      // looks left until a fight counts as over
} now;

// ---- tracks and settings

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

static int32_t themes_of_name(const std::string& name) {
    static constexpr struct {
        const char* word;
        int32_t theme;
    } words[] = {{"intro", MX_INTRO},   {"battle", MX_BATTLE},     {"space", MX_SPACE}, {"life", MX_LIFE},
                 {"barren", MX_BARREN}, {"asteroid", MX_ASTEROID}, {"dock", MX_DOCK}};
    for (const auto& w : words)
        if (name.starts_with(w.word)) return w.theme;
    return MX_SPACE;
}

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
        t.themes = themes_of_name(name);
        t.is_midi = midi;
    }
}

// Takes the player's settings over for the tracks that are still there.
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
    now = {};
    find_tracks("midi", ".mid", true);
    find_tracks("ogg", ".ogg", false);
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
    const int volume = t.volume < 0 ? level + t.volume : level - level * t.volume / MX_VOLUME_RANGE;
    const float faded = now.next_track < 0 ? 1 : float(now.fading) / FADING;
    dm_set_gain(mx_mute ? 0 : ds_gain(volume) * faded);
}

void mx_play_music_fx(int track) {
    if (track < 0 || track >= mx_track_count) return;
    mx_current_track = now.next_track = -1;
    now.stopped = false;
    const MXT_music_fx& t = mx_tracks[track];
    const std::string path = std::string(t.is_midi ? "midi/" : "ogg/") + t.name;
    now.unplayable[track] = dm_play(path.c_str(), t.is_midi) != 0;
    if (now.unplayable[track]) return;
    mx_current_track = track;
    mx_track_start = main_seconds;
    set_gain();
}

void mx_stop_music_fx() {
    dm_stop();
    mx_current_track = now.next_track = -1;
    now.stopped = true;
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
    if (now.next_track >= 0 && --now.fading <= 0) mx_play_music_fx(now.next_track);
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

// The next track of the theme takes over. Without one the playing track goes on.
static void change_track(int32_t theme) {
    int& turn = now.turn[std::countr_zero(uint32_t(theme))];
    for (int i = 0; i < mx_track_count; ++i) {
        const int track = (turn + i) % mx_track_count;
        if (!(mx_tracks[track].themes & theme) || now.unplayable[track]) continue;
        turn = track + 1;
        if (dm_is_playing()) {
            if (now.next_track < 0) now.fading = FADING;
            now.next_track = track;
        } else {
            mx_play_music_fx(track);
        }
        return;
    }
}

void mx_update_music_fx() {
    if (mx_situation.attackers) now.battle = BATTLE_LASTS;  // for a frame, maybe
    if (++now.calls < LOOK_EVERY) return;
    now.calls = 0;
    const int32_t theme = det_theme(now.battle > 0);
    if (now.battle > 0) --now.battle;
    now.steady = theme == now.seen ? now.steady + 1 : 1;
    now.seen = theme;

    if (mx_current_track >= 0 && !dm_is_playing()) mx_current_track = -1;  // it has ended
    const bool at_once = !now.theme || theme == MX_INTRO || theme == MX_BATTLE;
    if (theme != now.theme && (at_once || now.steady >= STEADY)) {
        now.theme = theme;
        now.stopped = false;
        const bool fits = mx_current_track >= 0 && mx_tracks[mx_current_track].themes & theme;
        if (!fits || now.next_track >= 0) change_track(theme);
    } else if (mx_current_track < 0) {
        if (!now.stopped) change_track(now.theme);
    } else if (now.next_track < 0 &&
               main_seconds - mx_track_start >= uint32_t(mx_tracks[mx_current_track].duration)) {
        change_track(now.theme);
    }
}
