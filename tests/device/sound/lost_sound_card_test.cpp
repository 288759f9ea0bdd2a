// The sound card disappears while the game plays, and comes back: for example, when the sound server
// restarts.
#include <AL/al.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <cstdlib>
#include <cstring>

#include "base/clock.h"
#include "base/system.h"
#include "device/sound/dm_music.h"
#include "device/sound/ds_sound.h"
#include "device/sound/music_fx.h"
#include "device/sound/sound_fx.h"
#include "scenes/patience.h"
#include "support/files.h"
#include "support/music_files.h"
#include "support/own_folder.h"
#include "support/wav_file.h"

namespace {

// OpenAL's "wave" sound card writes the sound into a file, in real time. When the disk is full, OpenAL
// reports the card as lost. A limit on the size of files simulates the full disk.
struct lost_sound_card : testing::Test {
    static constexpr const char* HEARD = "heard.wav";
    const Own_folder folder;
    rlimit usual_limit;

    void SetUp() override {
        write_text("openal",
                   "[general]\nchannels = stereo\nsample-type = int16\nfrequency = 44100\n[wave]\nfile = " +
                       (folder.path / HEARD).string() + "\n");
        // OpenAL reads both variables only once, when the process first calls it.
        setenv("ALSOFT_DRIVERS", "wave", 1);
        setenv("ALSOFT_CONF", (folder.path / "openal").c_str(), 1);
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual_limit);
        write_tone("sounds/engine0.wav", 100);
        write_text("midi/none.mid", "");
        std::filesystem::create_directory("ogg");
        write_ogg("ogg/space.ogg");  // lasts a second
    }
    void make_card_work(bool works) {
        const rlimit limit = {works ? usual_limit.rlim_max : 1, usual_limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    void lose_card() {
        make_card_work(false);
        scene_repeat_until(ds_card_is_lost, frame);
    }
    void bring_card_back() {
        make_card_work(true);
        scene_repeat_until([] { return !ds_card_is_lost(); }, frame);
    }
    static void frame() {  // takes 10 ms, but for the game 30 ms have passed
        main_frame_ms += 30;
        sx_play_3d_sfx();
        mx_pump();
        sy_sleep_until(sy_counter() + sy_counter_frequency() / 100);
    }
    // Returns how many seconds of the file HEARD aren't silent.
    static double count_heard() {
        const std::string bytes = read_text(HEARD);
        int heard = 0;
        constexpr size_t HEADER = 80;
        for (size_t at = HEADER; at + 4 <= bytes.size(); at += 4) {
            int16_t left;
            memcpy(&left, &bytes[at], sizeof left);
            heard += abs(left) > 100;
        }
        return heard / 44'100.0;
    }
};

// The sound card is simulated. count_heard() returns how many seconds of sound it has recorded. Each time the
// card is lost and comes back, it begins a new recording.
TEST_F(lost_sound_card, music_continues_where_it_stopped_and_repeating_sounds_start_again) {
    sx_init();
    mx_init();
    ASSERT_TRUE(ds_ready);
    mx_play_music_fx(1);  // a track that lasts a second
    scene_repeat_until([] { return count_heard() > 0.3; }, frame);
    lose_card();
    const double before = count_heard();
    EXPECT_LT(before, 0.8);
    for (int i = 0; i < 50; ++i) frame();
    EXPECT_TRUE(dm_is_playing()) << "the music waits for a card";
    bring_card_back();
    scene_repeat_until([] { return !dm_is_playing(); }, frame);
    EXPECT_NEAR(before + count_heard(), 1, 0.1) << "the new recording has only the rest of the music";

    const MTT_vector place = {0, 0, 100};
    sx_create_sfx(SX_ENGINE, SX_FOLLOWS, 0, place, {});  // repeats until it is stopped
    const double before_engine = count_heard();
    scene_repeat_until([&] { return count_heard() > before_engine + 0.1; }, frame);
    lose_card();
    bring_card_back();
    scene_repeat_until([] { return count_heard() > 0.1; }, frame);  // the engine is heard again
    EXPECT_EQ(alGetError(), AL_NO_ERROR);
    mx_close();
    sx_close();
}

}  // namespace
