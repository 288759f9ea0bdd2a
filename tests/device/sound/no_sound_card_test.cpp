#include <gtest/gtest.h>

#include <cstdlib>

#include "base/clock.h"
#include "device/sound/ds_sound.h"
#include "device/sound/sound_fx.h"
#include "support/own_folder.h"
#include "support/wav_file.h"

namespace {

TEST(no_sound_card, sounds_still_take_a_slot_for_as_long_as_they_last) {
    setenv("ALSOFT_DRIVERS", "none", 1);  // OpenAL now finds no sound card
    const Own_folder folder;
    std::filesystem::create_directory("sounds");
    write_tone("sounds/explosion0.wav", 300);
    sx_init();
    ASSERT_FALSE(ds_ready);
    const int slot = sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, {0, 0, 100}, {});
    const auto frame = [] {
        main_frame_ms += 30;
        sx_play_3d_sfx();
        sx_create_user_sfx(1);  // the engine of the player's ship, with full thrust
    };
    for (int i = 0; i < 10; ++i) frame();  // 300 ms, as long as explosion0.wav
    EXPECT_TRUE(sx_sound_fx[slot].in_use);
    frame();
    EXPECT_FALSE(sx_sound_fx[slot].in_use);
    sx_test_sound_fx(0);  // playing a single file, as the sound settings do, must not crash either
    sx_close();
}

}  // namespace
