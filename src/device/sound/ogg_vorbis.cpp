#include "device/sound/ogg_vorbis.h"

#include <vorbis/vorbisfile.h>

#include "base/utility.h"

static OggVorbis_File file;
static bool is_open;

static bool can_play(const vorbis_info* info) {
    return info && info->channels <= 2 && info->rate >= 4'000 && info->rate <= 192'000;
}

int ogg_open(const char* path) {
    ogg_close();
    if (const int error = ov_fopen(path, &file)) {
        UT_ERROR("Failed to read music %s %d", path, error);
        return 1;
    }
    is_open = true;
    if (can_play(ov_info(&file, -1))) return 0;  // -1: the part of the file that is read next
    UT_ERROR("Failed to play music %s : more than two channels, or a strange rate", path);
    ogg_close();
    return 1;
}

int ogg_fill(int16_t* samples, int count, int& channels, int& rate) {
    // Ask for the format in each call: a file can contain several recordings with different formats.
    const vorbis_info* info = is_open ? ov_info(&file, -1) : nullptr;
    if (!can_play(info)) return 0;
    channels = info->channels;
    rate = int(info->rate);
    const int wanted = count * channels * 2;
    int bytes = 0, part = 0;  // `part` receives the number of the recording, which isn't needed
    while (bytes < wanted) {
        // 0, 2, 1: samples are little-endian, have two bytes, and are signed.
        const long n =
            ov_read(&file, reinterpret_cast<char*>(samples) + bytes, wanted - bytes, 0, 2, 1, &part);
        if (n == OV_HOLE) continue;  // skips a damaged part of the file
        if (n <= 0) break;
        bytes += int(n);
    }
    return bytes / (channels * 2);
}

void ogg_close() {
    if (is_open) ov_clear(&file);
    is_open = false;
}
