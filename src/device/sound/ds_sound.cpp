#include "device/sound/ds_sound.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <cmath>
#include <cstdlib>

#include "base/utility.h"

bool ds_ready;

static ALCdevice* device;  // null: not opened here
static ALCcontext* context;

void ds_open() {
    if (ds_ready) return;
    if (!alcGetCurrentContext()) {
        device = alcOpenDevice(nullptr);
        if (!device) {
            UT_ERROR("No sound card : the game plays on without sound");
            return;
        }
        const ALCint wanted[] = {ALC_MONO_SOURCES, 300, 0};  // all slots and the music; 256 if not asked for
        context = alcCreateContext(device, wanted);
        if (!context || !alcMakeContextCurrent(context)) {
            UT_ERROR("Failed to set up sound %x", unsigned(alcGetError(device)));
            ds_close();
            return;
        }
        atexit(ds_close);  // a fatal error leaves at once, and OpenAL would complain beside its message
        ut_diag("Sound : %s\n", alcGetString(device, ALC_DEVICE_SPECIFIER));
    }
    alGetError();
    ds_ready = true;
}

void ds_close() {
    ds_ready = false;
    if (context) {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
    }
    if (device) alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
}

void ds_pause(bool on) {
    if (!device || !alcIsExtensionPresent(device, "ALC_SOFT_pause_device")) return;
    const char* const name = on ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    reinterpret_cast<void (*)(ALCdevice*)>(alcGetProcAddress(device, name))(device);
}

float ds_gain(int volume) {
    return volume <= -10'000 ? 0 : volume >= 0 ? 1 : float(std::pow(10, volume / 2000.0));
}
