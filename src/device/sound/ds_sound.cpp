#include "device/sound/ds_sound.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cmath>
#include <cstdlib>

#include "base/clock.h"
#include "base/utility.h"

bool ds_ready;

namespace {
struct Card {
    ALCdevice* device;
    ALCcontext* context;
};
}  // namespace
static Card card;  // its pointers are null if ds_open hasn't opened a card

// The result has null pointers if there is no sound card.
static Card open_card() {
    Card opened = {alcOpenDevice(nullptr), nullptr};
    // The game uses 253 sources: SX_SLOTS for sound effects, and three others. OpenAL doesn't promise that
    // many, so ask for 300.
    const ALCint wanted[] = {ALC_MONO_SOURCES, 300, 0};
    if (opened.device) opened.context = alcCreateContext(opened.device, wanted);
    return opened;
}

static void close_card(Card& opened) {
    if (opened.context) alcDestroyContext(opened.context);
    if (opened.device) alcCloseDevice(opened.device);
    opened = {};
}

void ds_open() {
    if (ds_ready) return;
    if (!alcGetCurrentContext()) {
        card = open_card();
        if (!card.device) {
            UT_ERROR("No sound card : the game plays on without sound");
            return;
        }
        if (!card.context || !alcMakeContextCurrent(card.context)) {
            UT_ERROR("Failed to set up sound %x", unsigned(alcGetError(card.device)));
            ds_close();
            return;
        }
        atexit(ds_close);  // closes the sound card even if a fatal error ends the game
        ut_diag("Sound : %s\n", alcGetString(card.device, ALC_DEVICE_SPECIFIER));
    }
    alGetError();  // clears an older error
    ds_ready = true;
}

void ds_close() {
    ds_ready = false;
    if (card.context) alcMakeContextCurrent(nullptr);
    close_card(card);
}

bool ds_card_is_lost() {
    ALCint connected = 1;
    if (card.device && alcIsExtensionPresent(card.device, "ALC_EXT_disconnect"))
        alcGetIntegerv(card.device, ALC_CONNECTED, 1, &connected);
    return !connected;
}

bool ds_replace_lost_card() {
    // Milliseconds; the operating system needs 1 or 2 s to restart its sound
    constexpr uint32_t WAIT = 3'000;
    static uint32_t next_look;  // value of main_frame_ms at which to look for a sound card again
    static bool was_lost;
    const bool lost = ds_card_is_lost();
    if (lost && !was_lost) {
        UT_ERROR("The sound card is lost : the game looks for one every few seconds");
        next_look = main_frame_ms + WAIT;
    }
    was_lost = lost;
    if (!lost || int32_t(main_frame_ms - next_look) < 0) return false;
    next_look = main_frame_ms + WAIT;

    Card found = open_card();
    if (!found.context || !alcMakeContextCurrent(found.context)) {
        close_card(found);
        return false;
    }
    close_card(card);  // close the old card only now, because OpenAL needs a context at all times
    card = found;
    ut_diag("Sound : %s\n", alcGetString(card.device, ALC_DEVICE_SPECIFIER));
    return true;
}

void ds_pause(bool on) {
    if (!card.device || !alcIsExtensionPresent(card.device, "ALC_SOFT_pause_device")) return;
    const char* const name = on ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    reinterpret_cast<void (*)(ALCdevice*)>(alcGetProcAddress(card.device, name))(card.device);
}

float ds_gain(int volume) {
    return volume <= -10'000 ? 0 : volume >= 0 ? 1 : float(std::pow(10, volume / 2000.0));
}
