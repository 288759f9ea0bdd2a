#include "device/sound/dm_music.h"

#include <AL/al.h>

#include <algorithm>
#include <cstdint>

#include "device/sound/ds_sound.h"
#include "device/sound/midi.h"
#include "device/sound/ogg_vorbis.h"

static constexpr int BUFFERS = 32;  // each holds 1/32 second of music, about as long as a frame lasts
static constexpr int BUFFER_SAMPLES = 44'100 / BUFFERS;

enum { NOTHING, MIDI, OGG };
static int playing;
static bool all_read;  // the track has been read to its end; the buffers hold the rest of it
static ALuint source;  // OpenAL's object that plays the buffers

namespace {
struct Buffer {
    ALuint name;
    // `count` is the number of samples for each channel, `rate` samples per second
    int channels, rate, count;
    int16_t samples[2 * BUFFER_SAMPLES];
};
}  // namespace
// The buffers are used one after the other, again and again. `queued` of them, starting with buffer `first`,
// are still to be played.
static Buffer buffers[BUFFERS];
static int first, queued;

static void make_source() {
    for (Buffer& b : buffers) alGenBuffers(1, &b.name);
    alGenSources(1, &source);
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);  // the music comes from where the listener is
}

void dm_init() {
    if (!ds_ready) return;
    midi_init();
    make_source();
}

void dm_close() {
    if (!ds_ready) return;
    dm_stop();
    alDeleteSources(1, &source);
    for (const Buffer& b : buffers) alDeleteBuffers(1, &b.name);
    midi_close();
}

int dm_play(const char* path, bool midi) {
    if (!ds_ready) return 1;
    dm_stop();
    if (midi ? midi_open(path) : ogg_open(path)) return 1;
    playing = midi ? MIDI : OGG;
    all_read = false;
    return 0;
}

void dm_stop() {
    if (playing == NOTHING) return;
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);  // removes all buffers from OpenAL's queue
    queued = 0;
    midi_stop();
    ogg_close();
    playing = NOTHING;
}

bool dm_is_playing() {
    return playing != NOTHING;
}

void dm_set_gain(float gain) {
    if (ds_ready) alSourcef(source, AL_GAIN, gain);
}

static void queue(const Buffer& b) {
    alBufferData(b.name, b.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, b.samples,
                 b.count * b.channels * 2, b.rate);
    alSourceQueueBuffers(source, 1, &b.name);
}

// Returns false at the end of the track.
static bool make_next_buffer() {
    Buffer& b = buffers[(first + queued) % BUFFERS];
    b.channels = 2;  // for MIDI; for an Ogg file, ogg_fill sets `channels` and `rate`
    b.rate = MIDI_RATE;
    b.count = playing == MIDI ? midi_fill(b.samples, BUFFER_SAMPLES)
                              : ogg_fill(b.samples, BUFFER_SAMPLES, b.channels, b.rate);
    if (b.count == 0) return false;
    queue(b);
    ++queued;
    return true;
}

void dm_restart_on_new_card() {
    make_source();
    for (int i = 0; i < queued; ++i) queue(buffers[(first + i) % BUFFERS]);
}

void dm_pump() {
    if (playing == NOTHING) return;
    ALint processed = 0, state = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &processed);
    if (ds_card_is_lost()) return;  // OpenAL reports all buffers as played if the sound card is gone
    for (int i = 0; i < processed; ++i) {
        ALuint buffer;
        alSourceUnqueueBuffers(source, 1, &buffer);
        first = (first + 1) % BUFFERS;
        --queued;
    }
    // Refill all buffers that have been played since the last frame, so that slow frames don't use them up.
    // At the start of a track all buffers are missing. Filling them in one frame would take too long, so only
    // a few are added in each frame.
    const int missing = BUFFERS - queued;
    const int wanted = std::max(processed, std::min(missing, missing > 24 ? 3 : missing > 4 ? 2 : 1));
    for (int i = 0; i < wanted && !all_read; ++i) all_read = !make_next_buffer();
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (queued == 0 && all_read)
        dm_stop();
    else if (state != AL_PLAYING && queued > 0)
        alSourcePlay(source);  // starts the music, also if it stopped because no buffer was ready
}
