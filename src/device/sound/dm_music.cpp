#include "device/sound/dm_music.h"

#include <AL/al.h>

#include <algorithm>
#include <cstdint>
#include <vector>

#include "device/sound/ds_sound.h"
#include "device/sound/midi.h"
#include "device/sound/ogg_vorbis.h"

static constexpr int BUFFERS = 32;  // a second in all, each about a frame long
static constexpr int BUFFER_SAMPLES = 44'100 / BUFFERS;

enum { NOTHING, MIDI, OGG };
static int playing;
static bool all_read;  // what is queued is the rest of the track
static ALuint source, buffers[BUFFERS];
static std::vector<ALuint> idle;  // buffers that aren't queued

void dm_init() {
    if (!ds_ready) return;
    midi_init();
    alGenBuffers(BUFFERS, buffers);
    alGenSources(1, &source);
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);  // stays with the listener
    idle.assign(buffers, buffers + BUFFERS);
}

void dm_close() {
    if (!ds_ready) return;
    dm_stop();
    alDeleteSources(1, &source);
    alDeleteBuffers(BUFFERS, buffers);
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
    alSourcei(source, AL_BUFFER, 0);  // takes every buffer off the queue
    idle.assign(buffers, buffers + BUFFERS);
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

// Makes the next buffer and queues it; false at the end of the track.
static bool queue_buffer() {
    static int16_t samples[2 * BUFFER_SAMPLES];
    int channels = 2, rate = MIDI_RATE;
    const int count = playing == MIDI ? midi_fill(samples, BUFFER_SAMPLES)
                                      : ogg_fill(samples, BUFFER_SAMPLES, channels, rate);
    if (count == 0) return false;
    alBufferData(idle.back(), channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples,
                 count * channels * 2, rate);
    alSourceQueueBuffers(source, 1, &idle.back());
    idle.pop_back();
    return true;
}

void dm_pump() {
    if (playing == NOTHING) return;
    ALint processed = 0, state = 0, queued = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &processed);
    for (int i = 0; i < processed; ++i) {
        ALuint buffer;
        alSourceUnqueueBuffers(source, 1, &buffer);
        idle.push_back(buffer);
    }
    // What was played is made up for at once, or slow frames would use up the store. That itself grows over
    // some frames, not in one long one.
    const int missing = int(idle.size());
    const int wanted = std::max(processed, std::min(missing, missing > 24 ? 3 : missing > 4 ? 2 : 1));
    for (int i = 0; i < wanted && !all_read; ++i) all_read = !queue_buffer();
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
    if (queued == 0 && all_read)
        dm_stop();
    else if (state != AL_PLAYING && queued > 0)
        alSourcePlay(source);  // a source that ran dry has stopped
}
