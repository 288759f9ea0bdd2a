#include "device/sound/wave.h"

#include <cstring>

#include "base/system.h"
#include "base/utility.h"

static constexpr int64_t LONGEST = 64 << 20;  // bytes; larger files are refused

int wv_read_wav_file(const char* path, WVT_wave& wave) {
    wave = {};
    const auto refuse = [path](const char* why) {
        UT_ERROR("Failed to read sound %s : %s", path, why);
        return 1;
    };
    if (sy_file_size(path) > LONGEST) return refuse("too long");
    std::vector<uint8_t> file;
    if (!sy_read_file(path, file)) return refuse("can't be read");
    if (file.size() < 12 || memcmp(&file[0], "RIFF", 4) || memcmp(&file[8], "WAVE", 4))
        return refuse("no WAV file");

    uint32_t channels = 0, bits = 0, rate = 0;
    // After its header, the file consists of chunks. Each has a name of 4 letters, a size and its contents.
    for (size_t at = 12; at + 8 <= file.size();) {
        const uint8_t* chunk = file.data() + at + 8;
        const size_t left = file.size() - at - 8;
        size_t size = ut_read_number(&file[at + 4], 4);
        if (!memcmp(&file[at], "fmt ", 4)) {
            if (size < 16 || size > left) return refuse("damaged format");
            const uint32_t kind = ut_read_number(chunk, 2);
            channels = ut_read_number(chunk + 2, 2);
            rate = ut_read_number(chunk + 4, 4);
            bits = ut_read_number(chunk + 14, 2);
            constexpr uint32_t PCM = 1, EXTENDED = 0xfffe;
            if (kind != PCM && kind != EXTENDED) return refuse("compressed");
            if (channels < 1 || channels > 2 || (bits != 8 && bits != 16) || rate < 4'000 || rate > 192'000)
                return refuse("unknown format");
        } else if (!memcmp(&file[at], "data", 4)) {
            if (!channels) return refuse("samples before their format");
            if (size > left) size = left;             // the file is incomplete: use the part that is there
            const size_t step = channels * bits / 8;  // bytes from one sample to the next
            wave.rate = int32_t(rate);
            wave.samples.resize(size / step);
            for (size_t i = 0; i < wave.samples.size(); ++i) {
                int sum = 0;
                for (uint32_t c = 0; c < channels; ++c) {
                    const uint8_t* p = chunk + i * step + c * bits / 8;
                    // 8-bit samples have no sign: 128 stands for silence.
                    sum += bits == 8 ? (*p - 128) * 256 : int16_t(ut_read_number(p, 2));
                }
                wave.samples[i] = int16_t(sum / int(channels));
            }
            return wave.samples.empty() ? refuse("no samples") : 0;
        }
        if (size > left) break;
        at += 8 + size + size % 2;  // chunks begin at even positions
    }
    return refuse("no samples");
}
