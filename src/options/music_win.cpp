// music_win.cpp: the window MUSIC OPTIONS: each track's volume, duration and themes.
#include <algorithm>
#include <cstdio>

#include "base/clock.h"
#include "device/sound/music_fx.h"
#include "options/options_local.h"
#include "ui/language.h"

enum { TRACK_LIST = 10, SELECTED_NAME = 21, PLAY = 24, STOP, SAVE, PLAYING_NAME = 29, PLAYING_SECONDS };
constexpr int SECONDS_TEXT = 125;  // index in ln_general_texts of the word for "seconds"

// clang-format off
static constexpr struct {
    int32_t bit;  // in MXT_music_fx::themes
    int slot;     // index of its check box in the window
    const char* caption;
} THEMES[] = {
    {MX_INTRO,    40, "INTRO THEME        "},
    {MX_BATTLE,   41, "BATTLE THEME       "},
    {MX_SPACE,    42, "SPACE THEME        "},
    {MX_LIFE,     44, "LIFE PLANET THEME  "},
    {MX_BARREN,   43, "BARREN PLANET THEME"},
    {MX_ASTEROID, 45, "ASTEROID THEME     "},
    {MX_DOCK,     46, "DOCK THEME         "},
};
// clang-format on
static constexpr int THEME_COUNT = int(std::size(THEMES));

static WNT_row track_rows[MX_MAX_TRACKS];
static struct {  // the selected track, as the sliders and check boxes show it
    int track;
    int32_t volume, duration;
    bool themes[THEME_COUNT];
} edited;

static WNT_component& control(int slot) {
    return op_music_win->panes[0].components[slot];
}

static void op_create_music_rows() {
    for (int i = 0; i < mx_track_count; ++i) {
        const MXT_music_fx& track = mx_tracks[i];
        WNT_row& row = track_rows[i];
        row.value = i;
        // In the game's font, \b is a vertical line between two columns.
        size_t length = size_t(snprintf(row.text, sizeof row.text, "%-20.20s   %-5d     %-4d        \b",
                                        track.name, track.volume, track.duration));
        for (const auto& theme : THEMES)
            length += size_t(snprintf(row.text + length, sizeof row.text - length, "%c \b",
                                      track.themes & theme.bit ? 'X' : ' '));
    }
}

static void edit_track(int number) {
    const MXT_music_fx& track = mx_tracks[number];
    edited.track = number;
    edited.volume = track.volume;
    edited.duration = track.duration;
    for (int i = 0; i < THEME_COUNT; ++i) edited.themes[i] = track.themes & THEMES[i].bit;
    wn_set_caption(control(SELECTED_NAME), track.name);
}

static void store_edits() {
    MXT_music_fx& track = mx_tracks[edited.track];
    track.volume = edited.volume;
    track.duration = edited.duration;
    track.themes = 0;
    for (int i = 0; i < THEME_COUNT; ++i)
        if (edited.themes[i]) track.themes |= THEMES[i].bit;
    if (edited.track == mx_current_track) mx_set_music_fx_volume(track.volume);
    op_create_music_rows();
}

// If the same track is still selected, the player may have changed one of its settings.
static void op_music_win_cb(int, int component) {
    if (const int selected = control(TRACK_LIST).selected; selected != edited.track)
        edit_track(selected);
    else
        store_edits();
    if (component == PLAY) mx_play_music_fx(edited.track);
    if (component == STOP) mx_stop_music_fx();
    if (component == SAVE) op_check_save(mx_save_music_fx());
}

void op_update_music_playing() {
    if (!wn_in_use(control(TRACK_LIST))) return;  // there are no tracks, and no labels for them
    const bool playing = mx_current_track >= 0;
    char seconds[WN_CAPTION] = "";
    if (playing)
        snprintf(seconds, sizeof seconds, "%d %s", int(main_seconds - mx_track_start),
                 ln_general_texts[SECONDS_TEXT]);
    wn_set_caption(control(PLAYING_NAME), playing ? mx_tracks[mx_current_track].name : "None");
    wn_set_caption(control(PLAYING_SECONDS), seconds);
}

void op_create_music_window() {
    wn_set_window(*op_music_win, "MUSIC OPTIONS", {20, 20, 600, 470}, WN_LEAST_SIZE);
    WNT_pane& p = wn_add_components(*op_music_win, 0, {20, 20, 540, 420}, WN_FRAMED, op_music_win_cb);
    if (mx_track_count == 0) {
        wn_add_label(p, 11, "NO MIDI FILES FOUND IN THE 'MIDI' DIRECTORY", 8, 8);
        return;
    }
    op_create_music_rows();
    wn_add_list(p, TRACK_LIST, 10, 20, 70, std::min(mx_track_count, 10), track_rows, mx_track_count, 0);
    // IN, BT and so on are the themes, in the order of THEMES.
    wn_add_label(p, 11, "MIDI/OGG FILES         VOLUME    DURATION     IN BT SP LP BP AS DK", 8, 8);
    wn_add_label(p, 20, "SELECTED FILE     : ", 10, 152);
    wn_add_label(p, SELECTED_NAME, "", 150, 152);
    wn_add_slider(p, 22, "Volume", 200, 180, 250, &edited.volume, -MX_VOLUME_RANGE, MX_VOLUME_RANGE, 1);
    wn_add_slider(p, 23, "Duration", 200, 220, 250, &edited.duration, 10, 2'000, 1);
    wn_add_button(p, PLAY, "PLAY", 20, 180, 100);
    wn_add_button(p, STOP, "STOP", 20, 220, 100);
    wn_add_button(p, SAVE, "SAVE", 200, 260, 100);
    wn_add_check_box(p, 27, "MUTE  ", 340, 260, &mx_mute);
    wn_add_label(p, 28, "CURRENTLY PLAYING : ", 10, 140);
    wn_add_label(p, PLAYING_NAME, "None", 150, 140);
    wn_add_label(p, PLAYING_SECONDS, "", 320, 140);
    for (int i = 0; i < THEME_COUNT; ++i)
        wn_add_check_box(p, THEMES[i].slot, THEMES[i].caption, 20, 260 + 20 * i, &edited.themes[i]);
    edit_track(0);
}
