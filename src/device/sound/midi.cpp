#include "device/sound/midi.h"

#include <fluidsynth.h>

#include <cmath>

#include "base/system.h"
#include "base/utility.h"

static constexpr double GAIN = 0.8;  // the greatest loudness at which a full orchestra isn't distorted

static fluid_settings_t* settings;
static fluid_synth_t* synth;    // null if there is no soundfont
static fluid_player_t* player;  // null if no file is playing

static void log_fault(int level, const char* message, void*) {
    if (level <= FLUID_ERR) UT_ERROR("MIDI : %s", message);
}

// Where Linux distributions install their soundfonts. The path that the MIDI library suggests is tried before
// these.
static constexpr const char* soundfonts[] = {
    "/usr/share/sounds/sf2/default-GM.sf2",    "/usr/share/sounds/sf3/default-GM.sf3",
    "/usr/share/soundfonts/default.sf2",       "/usr/share/soundfonts/default.sf3",
    "/usr/share/sounds/sf2/TimGM6mb.sf2",      "/usr/share/sounds/sf2/FluidR3_GM.sf2",
    "/usr/share/soundfonts/FluidR3_GM.sf2",    "/usr/share/soundfonts/FluidR3_GM2-2.sf2",
    "/usr/local/share/soundfonts/default.sf2",
};

static bool load_soundfont(const char* path) {
    if (!sy_file_exists(path) || fluid_synth_sfload(synth, path, 1) == FLUID_FAILED) return false;
    ut_diag("Soundfont : %s\n", path);
    return true;
}

static bool find_soundfont() {
    char* standard = nullptr;
    if (fluid_settings_dupstr(settings, "synth.default-soundfont", &standard) == FLUID_OK && standard) {
        const bool loaded = load_soundfont(standard);
        fluid_free(standard);
        if (loaded) return true;
    }
    for (const char* path : soundfonts)
        if (load_soundfont(path)) return true;
    return false;
}

void midi_init() {
    for (int level = FLUID_PANIC; level < LAST_LOG_LEVEL; ++level)
        fluid_set_log_function(level, log_fault, nullptr);
    settings = new_fluid_settings();
    fluid_settings_setnum(settings, "synth.sample-rate", MIDI_RATE);
    fluid_settings_setnum(settings, "synth.gain", GAIN);
    fluid_settings_setint(settings, "synth.lock-memory", 0);  // instruments may be swapped out
    // Load each instrument when a track needs it. Loading all of them would delay the start of the game.
    fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1);
    // The music advances with the samples that are requested, not with the clock.
    fluid_settings_setstr(settings, "player.timing-source", "sample");
    synth = new_fluid_synth(settings);
    if (synth && find_soundfont()) return;
    UT_ERROR("No soundfont found : MIDI music is silent");
    midi_close();
}

void midi_close() {
    midi_stop();
    if (synth) delete_fluid_synth(synth);
    if (settings) delete_fluid_settings(settings);
    synth = nullptr;
    settings = nullptr;
}

int midi_open(const char* path) {
    midi_stop();
    if (!synth) return 1;
    if (!fluid_is_midifile(path)) {
        UT_ERROR("Failed to read music %s", path);
        return 1;
    }
    player = new_fluid_player(synth);
    if (fluid_player_add(player, path) == FLUID_OK && fluid_player_play(player) == FLUID_OK) return 0;
    UT_ERROR("Failed to play music %s", path);
    midi_stop();
    return 1;
}

// Some files are too loud: samples above STRAIGHT are compressed gradually, because cutting them off at 1
// would sound distorted.
static int16_t to_16_bits(float x) {
    constexpr float STRAIGHT = 0.7f, REST = 1 - STRAIGHT;
    const float size = std::abs(x);
    const float bent = size <= STRAIGHT ? size : 1 - REST * REST / (size - STRAIGHT + REST);
    return int16_t(32'767 * (x < 0 ? -bent : bent));
}

int midi_fill(int16_t* samples, int count) {
    // The status changes to "done" after the last note has faded.
    if (!player || fluid_player_get_status(player) == FLUID_PLAYER_DONE) return 0;
    static float both[2 * MIDI_MOST];
    if (count > MIDI_MOST) count = MIDI_MOST;
    // Left samples go to the even places in `both` (from 0 on, in steps of 2), right samples to the odd
    // places.
    fluid_synth_write_float(synth, count, both, 0, 2, both, 1, 2);
    for (int i = 0; i < 2 * count; ++i) samples[i] = to_16_bits(both[i]);
    return count;
}

void midi_stop() {
    if (!player) return;
    fluid_player_stop(player);
    delete_fluid_player(player);
    player = nullptr;
    fluid_synth_system_reset(synth);  // ends notes that still sound
}
