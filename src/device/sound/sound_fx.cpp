#include "device/sound/sound_fx.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <string>
#include <vector>

#include "base/clock.h"
#include "base/memory.h"
#include "base/system.h"
#include "base/utility.h"
#include "device/sound/ds_sound.h"
#include "device/sound/wave.h"

SXT_sound_fx sx_sound_fx[SX_SLOTS];
SXT_settings sx_settings;

static constexpr const char* SETTINGS_PATH = "user/sound_fx.sav";
static constexpr int DEFAULT_VOLUME = 80;  // of 100, so that the player can make single sounds louder
static constexpr float FRAMES_A_SECOND = 1000 / 30.0f;
// World units a second. The real speed of sound would change the pitch of passing ships far too much.
static constexpr float SPEED_OF_SOUND = 10'000;
static constexpr float FASTEST = 1'000;  // of objects, in world units a frame

namespace {
struct Sound_type {
    int32_t type;
    const char* name;                  // its files are NAME0.wav, NAME1.wav and so on
    bool loops;                        // true: the sound repeats if it moves with an object (SX_FOLLOWS)
    float min_distance, max_distance;  // defaults for these two fields in WVT_sound_fx_setting
};
}  // namespace
// clang-format off
static constexpr Sound_type types[] = {
    // type        name         loops  min_distance, max_distance
    {SX_EXPLOSION, "explosion", false,   800,  40'000},
    {SX_ENGINE,    "engine",    true,    200,   7'500},  // starts when a ship is within 7,000 of the player
    {SX_THRUST,    "thrust",    false,   200,   7'500},
    {SX_RAIL_GUN,  "rail_gun",  false,   300,  10'000},
    {SX_LASER,     "laser",     false,   300,  10'000},
    {SX_PLASMA,    "plasma",    false,   300,  10'000},
    {SX_COLLECTOR, "collector", false,   300,  10'000},
    {SX_MISSILE,   "missile",   false,   400,  10'000},
    {SX_DISABLED,  "disabled",  false, 2'000,  40'000},
    {SX_SIREN,     "siren",     true,    800,   4'000},  // starts when a police ship is within 2,000 units
    {SX_JUMP_IN,   "jump_in",   false, 1'000,  20'000},
    {SX_JUMP_OUT,  "jump_out",  false, 1'000,  20'000},
    {SX_THUNDER,   "thunder",   false, 1'500, 200'000},  // heard from far: most lightning is 20,000 units away
};
// clang-format on
static constexpr int TYPES = int(std::size(types));
static constexpr const char* USER_ENGINE = "user_engine.wav";
static constexpr int MAX_FILES = int(std::size(SXT_settings().file));

static std::vector<int> files_of[TYPES];  // for each type, the indices of its files in sx_settings
static unsigned next_file[TYPES];         // for each type, which of its files is played next
static int user_engine_file = -1;         // index in sx_settings; -1: there is no such file
static WVT_wave waves[MAX_FILES];         // samples of each file
static uint32_t durations[MAX_FILES];     // length of each file in milliseconds

static MTT_vector listener;
static MEMT_pool pool = {"Sound Effects", SX_SLOTS, 0};

// OpenAL's objects, which exist only with a sound card: a buffer for each file, and a source for each sound
// that plays. user_source plays the engine of the player's ship, and test_source is for sx_test_sound_fx.
static ALuint buffers[MAX_FILES], sources[SX_SLOTS], user_source, test_source;
static bool restart_loops;  // there is a new sound card, so sounds that repeat have to be started again

static const Sound_type* find_type(int32_t type) {
    for (const Sound_type& t : types)
        if (t.type == type) return &t;
    return nullptr;
}

// ---- files and settings

static float gain_of_file(int file) {
    const float loudness = sx_settings.file[file].loudness;
    return ds_gain(int(loudness / 10 * 10'000) - 10'000);
}

static void set_volume(WVT_sound_fx_setting& s, int volume) {
    s.volume = volume;
    s.loudness = float(std::sqrt(std::sqrt(volume * 100.0)));
}

void sx_det_loudnesses() {
    for (int i = 0; i < sx_settings.count; ++i) set_volume(sx_settings.file[i], sx_settings.file[i].volume);
}

static void read_settings() {
    static SXT_settings stored;
    if (!sy_file_exists(SETTINGS_PATH) || ut_load_file(SETTINGS_PATH, &stored, sizeof stored)) return;
    if (stored.version != sx_settings.version || stored.count < 0 || stored.count > MAX_FILES) return;
    for (int i = 0; i < sx_settings.count; ++i) {
        WVT_sound_fx_setting& s = sx_settings.file[i];
        for (int k = 0; k < stored.count; ++k) {
            const WVT_sound_fx_setting& old = stored.file[k];
            if (strncmp(old.name, s.name, sizeof s.name)) continue;
            set_volume(s, std::clamp(old.volume, 0, 100));
            if (old.min_distance >= 1 && old.max_distance >= old.min_distance && old.max_distance <= 1e9f) {
                s.min_distance = old.min_distance;
                s.max_distance = old.max_distance;
            }
        }
    }
}

int sx_save_settings() {
    return ut_save_file(SETTINGS_PATH, &sx_settings, sizeof sx_settings);
}

// Loads a file from sounds/ if its name is that of a type of sound and a number, such as "laser0.wav", or if
// it is USER_ENGINE, the engine sound of the player's ship.
static void add_file(const std::string& name) {
    // Length of the name without its number and the four characters of ".wav"
    const size_t stem_length = name.find_last_not_of("0123456789", name.size() - 5) + 1;
    int type = 0;  // index in `types`; TYPES if no type has this name
    while (type < TYPES && name.compare(0, stem_length, types[type].name)) ++type;
    const bool is_user_engine = name == USER_ENGINE;
    if (type == TYPES && !is_user_engine) {
        ut_diag("Sound %s belongs to nothing\n", name.c_str());
        return;
    }
    if (name.size() >= sizeof sx_settings.file->name) {
        ut_diag("Sound %s is left out: its name is too long\n", name.c_str());
        return;
    }
    if (sx_settings.count == MAX_FILES) {
        ut_diag("Sound %s is left out: there are already %d\n", name.c_str(), MAX_FILES);
        return;
    }
    WVT_wave wave;
    if (wv_read_wav_file(("sounds/" + name).c_str(), wave)) return;
    const int file = sx_settings.count++;
    WVT_sound_fx_setting& s = sx_settings.file[file];
    ut_copy_text(s.name, sizeof s.name, name.c_str());
    set_volume(s, DEFAULT_VOLUME);
    durations[file] = uint32_t(wave.samples.size() * 1'000 / size_t(wave.rate));
    if (is_user_engine) {
        user_engine_file = file;
        s.min_distance = s.max_distance = 1;  // not used: this sound has no position in the world
    } else {
        files_of[type].push_back(file);
        s.min_distance = types[type].min_distance;
        s.max_distance = types[type].max_distance;
    }
    waves[file] = std::move(wave);
}

static void make_openal_objects() {
    alGenBuffers(sx_settings.count, buffers);
    for (int i = 0; i < sx_settings.count; ++i)
        alBufferData(buffers[i], AL_FORMAT_MONO16, waves[i].samples.data(),
                     ALsizei(2 * waves[i].samples.size()), waves[i].rate);  // two bytes a sample
    alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
    alSpeedOfSound(SPEED_OF_SOUND);
    alGenSources(SX_SLOTS, sources);
    for (ALuint* source : {&user_source, &test_source}) {
        alGenSources(1, source);
        alSourcei(*source, AL_SOURCE_RELATIVE, AL_TRUE);  // the source moves with the listener
    }
    if (const ALenum error = alGetError()) UT_ERROR("Failed to make sounds %x", unsigned(error));
}

void sx_init() {
    ds_open();
    sx_settings = {};
    sx_settings.version = 1;
    for (std::vector<int>& files : files_of) files.clear();
    user_engine_file = -1;
    for (const std::string& name : sy_list_files("sounds", "", ".wav")) add_file(name);
    if (!sx_settings.count) UT_ERROR("No sounds found in sounds/");
    read_settings();
    if (ds_ready) make_openal_objects();
}

void sx_restart_on_new_card() {
    make_openal_objects();
    restart_loops = true;
}

void sx_close() {
    sx_stop_all_sound_fx();
    if (!ds_ready) return;
    alDeleteSources(SX_SLOTS, sources);
    alDeleteSources(1, &user_source);
    alDeleteSources(1, &test_source);
    alDeleteBuffers(sx_settings.count, buffers);
    ds_close();
}

// ---- slots

static float det_distance_from_listener(const MTT_vector& p) {
    return float(mt_det_distance(listener, p));
}

// Frees the slot. OpenAL may still be playing the sound: it goes on until its end, or until the slot's next
// sound starts.
static void free_slot(int slot) {
    sx_sound_fx[slot] = {};
    sx_sound_fx[slot].owner = SX_NO_OWNER;
    mem_note_free_slot(pool, slot);
}

static int find_next_file(int type_number) {
    const std::vector<int>& files = files_of[type_number];
    return files.empty() ? -1 : files[next_file[type_number] % files.size()];
}

int sx_create_sfx(int32_t type, int32_t owned, int32_t owner, const MTT_vector& position,
                  const MTT_vector& velocity) {
    const Sound_type* t = find_type(type);
    if (!t) {
        UT_ERROR("No such sound effect : type %d", type);
        return -1;
    }
    const int number = int(t - types);
    // Without a file (-1), the sound is silent. But it still takes a slot, and sx_det_sfx_distance finds it.
    const int file = find_next_file(number);
    const float distance = det_distance_from_listener(position);
    if (distance > (file < 0 ? t->max_distance : sx_settings.file[file].max_distance)) return -1;
    const int slot = mem_find_free_slot(pool, [](int i) { return !sx_sound_fx[i].in_use; });
    if (slot < 0) {
        UT_WARNING("Unable to find free SFX - type %x", unsigned(type));
        return -1;
    }
    ++next_file[number];
    SXT_sound_fx& s = sx_sound_fx[slot];
    s = {};
    s.in_use = 1;
    s.type = type;
    s.owned = owned;
    s.owner = owner;
    s.position = position;
    s.velocity = velocity;
    s.distance = distance;
    s.file = file;
    s.follows = owned == SX_FOLLOWS ? &position : nullptr;
    return slot;
}

void sx_stop_sound_fx(int slot) {
    if (slot < 0 || slot >= SX_SLOTS || !sx_sound_fx[slot].in_use) return;
    if (ds_ready && sx_sound_fx[slot].started) alSourceStop(sources[slot]);
    free_slot(slot);
}

void sx_stop_owner(int owner) {
    for (int i = 0; i < SX_SLOTS; ++i)
        if (sx_sound_fx[i].in_use && sx_sound_fx[i].owned == SX_FOLLOWS && sx_sound_fx[i].owner == owner)
            sx_stop_sound_fx(i);
}

void sx_stop_all_sound_fx() {
    for (int i = 0; i < SX_SLOTS; ++i) sx_stop_sound_fx(i);
}

float sx_det_sfx_distance(int32_t type) {
    float nearest = 9'999'999;
    for (const SXT_sound_fx& s : sx_sound_fx)
        if (s.in_use && s.type == type) nearest = std::min(nearest, s.distance);
    return nearest;
}

// ---- a frame

void sx_set_listener(const MTT_vector& position, const int32_t angles[3], const MTT_vector& velocity) {
    listener = position;
    if (!ds_ready) return;
    MTT_vector ahead = {0, 0, 1}, up = {0, -1, 0};  // the y axis points down
    mt_rotate_point(ahead, angles[0], angles[1], angles[2]);
    mt_rotate_point(up, angles[0], angles[1], angles[2]);
    const float orientation[6] = {ahead.x, ahead.y, ahead.z, up.x, up.y, up.z};
    alListenerfv(AL_ORIENTATION, orientation);
    alListener3f(AL_POSITION, position.x, position.y, position.z);
    alListener3f(AL_VELOCITY, velocity.x * FRAMES_A_SECOND, velocity.y * FRAMES_A_SECOND,
                 velocity.z * FRAMES_A_SECOND);
}

// A sound that starts now keeps the velocity with which it was created.
static void move_sound(SXT_sound_fx& s) {
    if (s.follows) {
        const MTT_vector to = *s.follows;
        const MTT_vector way = to - s.position;
        // An object that is farther from its last position hasn't flown there: the game has put the object
        // somewhere else.
        if (s.started) s.velocity = mt_vector_length(way) < FASTEST ? way : MTT_vector{};
        s.position = to;
    } else if (s.started) {
        s.position = s.position + s.velocity;
    }
    s.distance = det_distance_from_listener(s.position);
}

static void start_sound(int slot, bool loops) {
    const SXT_sound_fx& s = sx_sound_fx[slot];
    const WVT_sound_fx_setting& setting = sx_settings.file[s.file];
    const ALuint source = sources[slot];
    // Give each sound one of five slightly different pitches, 0.96 to 1.04. Several equal sounds at the same
    // time would disturb each other. The factor 2 keeps the pitches of successive sounds further apart.
    static unsigned count;
    const float pitch = 0.96f + 0.02f * float(++count * 2 % 5);
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, ALint(buffers[s.file]));
    alSourcei(source, AL_LOOPING, loops);
    alSourcef(source, AL_PITCH, pitch);
    alSourcef(source, AL_REFERENCE_DISTANCE, setting.min_distance);
    alSourcef(source, AL_MAX_DISTANCE, setting.max_distance);
}

static void update_source(int slot, bool starts, bool loops) {
    const SXT_sound_fx& s = sx_sound_fx[slot];
    const ALuint source = sources[slot];
    if (starts) start_sound(slot, loops);
    alSourcef(source, AL_GAIN, gain_of_file(s.file));
    alSource3f(source, AL_POSITION, s.position.x, s.position.y, s.position.z);
    alSource3f(source, AL_VELOCITY, s.velocity.x * FRAMES_A_SECOND, s.velocity.y * FRAMES_A_SECOND,
               s.velocity.z * FRAMES_A_SECOND);
    if (starts) alSourcePlay(source);
}

void sx_play_3d_sfx() {
    if (ds_ready) alcSuspendContext(alcGetCurrentContext());  // so that all changes take effect together
    for (int i = 0; i < SX_SLOTS; ++i) {
        SXT_sound_fx& s = sx_sound_fx[i];
        if (!s.in_use) continue;
        const Sound_type& type = *find_type(s.type);
        const bool loops = type.loops && s.owned == SX_FOLLOWS;
        if (s.started && !loops && int32_t(main_frame_ms - s.end_ms) >= 0) {
            free_slot(i);
            continue;
        }
        move_sound(s);
        // A repeating sound that is too far away to be heard ends. The game starts it again when its ship
        // comes near.
        if (loops && s.distance > type.max_distance) {
            sx_stop_sound_fx(i);
            continue;
        }
        // After a change of the sound card (restart_loops), repeating sounds must start again. Other sounds
        // end soon.
        const bool starts = !s.started || (restart_loops && loops);
        if (starts) {
            s.started = 1;
            s.end_ms = main_frame_ms + (s.file < 0 ? 0 : durations[s.file]);
        }
        const bool can_be_played = ds_ready && s.file >= 0;
        if (can_be_played) update_source(i, starts, loops);
    }
    restart_loops = false;
    if (ds_ready) alcProcessContext(alcGetCurrentContext());
}

void sx_create_user_sfx(float thrust) {
    static float level;                     // the engine's sound now, 0 to 1
    static constexpr float EASING = 0.15f;  // share of its distance to `thrust` that `level` moves in a frame
    level += (std::clamp(thrust, 0.0f, 1.0f) - level) * EASING;
    if (!ds_ready || user_engine_file < 0) return;
    ALint state = 0;
    alGetSourcei(user_source, AL_SOURCE_STATE, &state);
    if (level < 0.01f) {
        if (state == AL_PLAYING) alSourcePause(user_source);
        return;
    }
    alSourcef(user_source, AL_GAIN, gain_of_file(user_engine_file) * level);
    alSourcef(user_source, AL_PITCH, 0.85f + 0.3f * level);  // tuned by ear
    if (state == AL_PLAYING) return;
    alSourcei(user_source, AL_BUFFER, ALint(buffers[user_engine_file]));
    alSourcei(user_source, AL_LOOPING, AL_TRUE);
    alSourcePlay(user_source);
}

void sx_test_sound_fx(int file) {
    if (!ds_ready || file < 0 || file >= sx_settings.count) return;
    alSourceStop(test_source);
    alSourcei(test_source, AL_BUFFER, ALint(buffers[file]));
    alSourcef(test_source, AL_GAIN, gain_of_file(file));
    alSourcePlay(test_source);
}

void sx_reposition(const MTT_vector& offset) {
    for (SXT_sound_fx& s : sx_sound_fx) s.position = s.position + offset;
    listener = listener + offset;
    if (ds_ready) alListener3f(AL_POSITION, listener.x, listener.y, listener.z);
}
