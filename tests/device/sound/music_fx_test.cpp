#include "device/sound/music_fx.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

#include "base/clock.h"
#include "base/utility.h"
#include "device/sound/ds_sound.h"
#include "support/files.h"
#include "support/loopback.h"
#include "support/music_files.h"
#include "support/own_folder.h"
#include "support/wav_file.h"

namespace {

using testing::HasSubstr;
using testing::Not;

struct music_fx : testing::Test {
    Own_folder folder;
    Loopback card;

    void SetUp() override {
        std::filesystem::create_directory("midi");
        std::filesystem::create_directory("ogg");
        mx_situation = {};
        ds_open();
    }
    void TearDown() override {
        EXPECT_EQ(alGetError(), AL_NO_ERROR);
        mx_close();
        ds_close();
    }
    enum : bool { NOT_PUMPING, PUMPING };
    // Runs this many frames of the game and returns in how many of them music was heard. In each frame the
    // game calls mx_pump, which sends new music to the sound card. NOT_PUMPING leaves out these calls, so
    // that the sound card gets nothing new, as during a single long frame.
    int play(int frames, bool pumping = PUMPING) {
        int heard = 0;
        for (int i = 0; i < frames; ++i) {
            mx_update_music_fx();
            if (pumping) mx_pump();
            const std::vector<int16_t> samples = card.hear();
            heard += std::any_of(samples.begin(), samples.end(), [](int16_t s) { return abs(s) > 100; });
        }
        return heard;
    }
    const char* playing() { return mx_current_track < 0 ? "" : mx_tracks[mx_current_track].name; }
};

// play() returns in how many frames music was heard. With NOT_PUMPING, the game sends no new music to the
// sound card.
TEST_F(music_fx, midi_and_ogg_files_play_and_continue_after_a_long_frame) {
    write_text("midi/a.mid", midi_bytes(8));  // 8 notes
    write_ogg("ogg/b.ogg");
    mx_init();
    ASSERT_EQ(mx_track_count, 2);
    mx_play_music_fx(0);
    EXPECT_GT(play(30), 25);
    play(40, NOT_PUMPING);  // the sound card plays what it already has, and then falls silent
    EXPECT_EQ(play(5, NOT_PUMPING), 0);
    EXPECT_GT(play(10), 8);
    mx_play_music_fx(1);
    int heard = 0;
    for (int i = 0; i < 60 && mx_current_track == 1; ++i) heard += play(1);
    EXPECT_NEAR(heard, 34, 3);  // the file lasts a second, about 34 frames; then the next track begins
    EXPECT_STREQ(playing(), "a.mid");
    mx_mute = 1;
    play(1);  // the end of the music may still be heard in this frame
    EXPECT_EQ(play(10), 0);
}

TEST_F(music_fx, music_has_no_gaps_when_frames_are_slow) {
    write_text("midi/a.mid", midi_bytes(30));
    mx_init();
    mx_play_music_fx(0);
    play(30);
    int heard = 0;
    // Only every sixth frame sends new music to the sound card.
    for (int i = 0; i < 40; ++i) heard += play(1) + play(5, NOT_PUMPING);
    EXPECT_EQ(heard, 240);
}

// mx_situation says what happens to the player's ship. The game chooses the kind of music (the theme) by it.
TEST_F(music_fx, the_situation_chooses_the_track) {
    for (const char* name : {"battle1.mid", "battle2.mid", "dock.mid", "intro.mid", "strange.mid"})
        write_text(std::string("midi/") + name, midi_bytes(200));
    mx_init();
    mx_situation.title = 1;
    play(1);
    EXPECT_STREQ(playing(), "intro.mid");
    mx_situation.title = 0;
    play(40);
    EXPECT_STREQ(playing(), "intro.mid");  // other music begins only after a while
    play(100);
    EXPECT_STREQ(playing(), "strange.mid");
    mx_situation.attackers = 2;  // two ships attack, but only for a single frame
    play(1);
    mx_situation.attackers = 0;
    play(80);
    EXPECT_STREQ(playing(), "battle1.mid");
    play(300);
    EXPECT_STREQ(playing(), "battle1.mid");  // goes on for a while, as the fight may begin again
    mx_situation.docked = 1;
    play(300);
    EXPECT_STREQ(playing(), "dock.mid");
    mx_situation.asteroids = 1;  // less important than the dock
    play(200);
    EXPECT_STREQ(playing(), "dock.mid");

    // If the player stops the music, it stays silent until the situation changes, for example by an attack.
    // If the player chooses a track, it goes on until the situation changes or the track's time is over.
    mx_stop_music_fx();
    play(100);
    EXPECT_STREQ(playing(), "");
    mx_play_music_fx(3);  // intro.mid
    play(100);
    EXPECT_STREQ(playing(), "intro.mid");
    mx_situation.attackers = 1;
    play(80);
    EXPECT_STREQ(playing(), "battle2.mid");  // tracks of a theme take turns
    mx_tracks[mx_current_track].duration = 10;
    main_seconds += 10;  // the time of this track is over
    play(80);
    EXPECT_STREQ(playing(), "battle1.mid");
}

TEST_F(music_fx, damaged_files_are_left_out) {
    const std::string good = midi_bytes(4);  // 4 notes
    write_text("midi/space1.mid", "no music");
    write_text("midi/space2.mid", good.substr(0, 30));
    write_text("midi/space3.mid", good.substr(0, 10));
    write_text("ogg/space4.ogg", "OggS");
    write_ogg("ogg/space5.ogg");
    mx_init();
    EXPECT_EQ(mx_track_count, 5) << "a damaged file is noticed only when it is to be played";
    // The game tries the damaged files, until it finds the one that it can play.
    for (int i = 0; i < 400 && strcmp(playing(), "space5.ogg"); ++i) play(1);
    EXPECT_STREQ(playing(), "space5.ogg");
    // Files with one wrong byte must not crash the game. Nor may the game hang: then this loop wouldn't end.
    for (size_t at = 0; at < good.size(); at += 3) {
        std::string bad = good;
        bad[at] = char(255 - bad[at]);
        write_text("midi/space1.mid", bad);
        mx_play_music_fx(0);
        play(3);  // runs 3 frames
    }
    std::filesystem::resize_file("ogg/space5.ogg", 5'000);  // cuts off its end
    mx_play_music_fx(4);
    play(40);
}

TEST_F(music_fx, files_that_are_left_out_are_named_in_the_error_log_with_the_reason) {
    // A file name can have 79 letters, and ".mid" is added to these names.
    const std::string longest(75, 'x'), too_long(76, 'y');
    for (const std::string& name : {longest, too_long, std::string(200, 'z')})
        write_text("midi/" + name + ".mid", "");
    // 41 more files. With the MIDI file `longest`, the game finds 42 that it could play, but keeps only 40.
    for (int i = 10; i < 51; ++i) write_text("ogg/" + std::to_string(i) + ".ogg", "");
    const Error_log errors;
    mx_init();
    EXPECT_EQ(mx_track_count, 40);
    EXPECT_EQ(mx_tracks[0].name, longest + ".mid");
    const std::string text = errors.text();
    EXPECT_THAT(text, HasSubstr("Music midi/" + too_long + ".mid is left out, as its name is too long"));
    EXPECT_THAT(text, HasSubstr("/" + std::string(200, 'z') + ".mid is left out"));
    EXPECT_THAT(text, HasSubstr("Music ogg/49.ogg is left out, as there are 40 tracks before it"));
    EXPECT_THAT(text, HasSubstr("ogg/50.ogg is left out"));
    EXPECT_THAT(text, Not(HasSubstr("48.ogg")));
}

TEST_F(music_fx, settings_are_kept_by_file_name_and_bad_values_corrected) {
    write_text("midi/life.mid", midi_bytes(4));
    write_text("midi/x.mid", midi_bytes(4));
    mx_init();
    EXPECT_EQ(mx_tracks[0].themes, MX_LIFE) << "by its name";
    EXPECT_EQ(mx_tracks[1].themes, MX_SPACE);
    mx_tracks[1].themes = MX_DOCK | 0x1000;  // the second theme doesn't exist
    mx_tracks[1].volume = 99'999;
    mx_tracks[1].duration = -1;
    mx_mute = 1;
    ASSERT_EQ(mx_save_music_fx(), 0);
    EXPECT_EQ(std::filesystem::file_size("user/music.sav"), 4'504u);  // always: it has room for 40 tracks
    // Without life.mid, x.mid is the first track. Its settings must still be found by its name.
    std::filesystem::remove("midi/life.mid");
    mx_close();
    mx_init();
    ASSERT_EQ(mx_track_count, 1);
    EXPECT_EQ(mx_tracks[0].themes, MX_DOCK);
    EXPECT_EQ(mx_tracks[0].volume, 4'500) << "the greatest volume";
    EXPECT_EQ(mx_tracks[0].duration, 10) << "the shortest duration in seconds";
    EXPECT_EQ(mx_mute, 1);

    std::filesystem::resize_file("user/music.sav", 4'503);  // a byte too short: the settings are ignored
    mx_close();
    mx_init();
    EXPECT_EQ(mx_tracks[0].themes, MX_SPACE);
    EXPECT_EQ(mx_mute, 0);
}

}  // namespace
