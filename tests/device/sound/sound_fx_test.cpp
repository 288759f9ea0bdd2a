#include "device/sound/sound_fx.h"

#include <gmock/gmock.h>

#include <cstring>

#include "base/clock.h"
#include "base/utility.h"
#include "device/sound/ds_sound.h"
#include "support/files.h"
#include "support/loopback.h"
#include "support/own_folder.h"
#include "support/wav_file.h"

namespace {

const MTT_vector AT_REST{};  // the velocity of a sound that doesn't move

// The tests make their own sound files and listen through a simulated sound card.
struct sound_fx : testing::Test {
    Own_folder folder;
    Loopback card;

    void SetUp() override {
        mt_init_tables();
        std::filesystem::create_directory("sounds");
        write_tone("sounds/explosion0.wav", 300);
        write_tone("sounds/rail_gun0.wav", 60);
        write_tone("sounds/rail_gun1.wav", 90);
        write_tone("sounds/engine0.wav", 100);
        write_tone("sounds/user_engine.wav", 100);
        write_tone("sounds/nothing.wav", 100);  // no type of sound has this name
        start();
    }
    void TearDown() override {
        EXPECT_EQ(alGetError(), AL_NO_ERROR);
        sx_close();
    }
    void start() {  // the listener is at the origin and looks along +z
        sx_init();
        const int32_t angles[3] = {0, 0, 0};
        sx_set_listener({}, angles, AT_REST);
    }
    // Runs this many frames of the game and returns what is heard.
    std::vector<int16_t> frames(int count) {
        std::vector<int16_t> heard;
        for (int i = 0; i < count; ++i) {
            main_frame_ms += 30;
            sx_play_3d_sfx();
            const std::vector<int16_t> now = card.hear();
            heard.insert(heard.end(), now.begin(), now.end());
        }
        return heard;
    }
    static int used() {  // returns how many slots are in use
        int count = 0;
        for (const SXT_sound_fx& s : sx_sound_fx) count += s.in_use;
        return count;
    }
};

TEST_F(sound_fx, sounds_are_heard_from_their_direction_and_fade_with_distance) {
    // Plays an explosion at this position. Returns how loud it is on the left and on the right.
    const auto explode_at = [&](MTT_vector position) {
        sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, position, AT_REST);
        const Level l = level_of(frames(8));
        sx_stop_all_sound_fx();
        frames(2);
        return l;
    };
    const Level right = explode_at({1'600, 0, 0}), left = explode_at({-1'600, 0, 0}),
                ahead = explode_at({0, 0, 1'600});
    EXPECT_GT(right.right, 2 * right.left);
    EXPECT_GT(left.left, 2 * left.right);
    EXPECT_NEAR(ahead.left / ahead.right, 1, 0.05);
    EXPECT_NEAR(explode_at({0, 0, 3'200}).left / ahead.left, 0.5, 0.05);
    // When the listener looks along +x, a sound on the +z axis comes from the left.
    const int32_t angles[3] = {0, 90'000, 0};
    sx_set_listener({}, angles, AT_REST);
    const Level turned = explode_at({0, 0, 1'600});
    EXPECT_GT(turned.left, 2 * turned.right);
    // Now and then the game moves the origin of all positions. Sounds and the listener must move together.
    sx_reposition({5'000, 0, 0});
    EXPECT_NEAR(explode_at({5'000, 0, 1'600}).left / turned.left, 1, 0.05);
}

TEST_F(sound_fx, a_slot_is_free_again_when_its_sound_ends) {
    constexpr float NOT_HEARD = 9'999'999;  // sx_det_sfx_distance returns this if no such sound is playing
    // An explosion, 100 ahead of the listener.
    ASSERT_GE(sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, {0, 0, 100}, AT_REST), 0);
    EXPECT_FLOAT_EQ(sx_det_sfx_distance(SX_EXPLOSION), 100);
    EXPECT_FLOAT_EQ(sx_det_sfx_distance(SX_LASER), NOT_HEARD);
    const std::vector<int16_t> heard = frames(10);  // 300 ms, as long as the sound lasts
    EXPECT_EQ(used(), 1);
    EXPECT_GT(level_of(heard).left, 1'000);
    frames(1);
    EXPECT_EQ(used(), 0);
    EXPECT_LT(level_of(frames(3)).left, 1);
    EXPECT_FLOAT_EQ(sx_det_sfx_distance(SX_EXPLOSION), NOT_HEARD);
}

TEST_F(sound_fx, a_loop_follows_its_ship_until_the_ship_is_too_far_to_be_heard) {
    MTT_vector ship = {0, 0, 300};  // position of ship 12; its sound reads this variable again in each frame
    const int slot = sx_create_sfx(SX_ENGINE, SX_FOLLOWS, 12, ship, AT_REST);
    EXPECT_GT(level_of(frames(20)).left, 1'000);  // 600 ms: the file, which lasts 100 ms, repeats
    EXPECT_EQ(sx_sound_fx[slot].owner, 12);
    ship = {600, 0, 0};
    frames(2);
    const Level right = level_of(frames(5));
    EXPECT_GT(right.right, 2 * right.left);
    ship.x = 8'000;  // too far to be heard
    frames(1);
    EXPECT_EQ(used(), 0);

    // Ships 12 and 13 have a sound each. Only the sound of ship 12 is stopped.
    sx_create_sfx(SX_ENGINE, SX_FOLLOWS, 12, ship = {}, AT_REST);
    sx_create_sfx(SX_ENGINE, SX_FOLLOWS, 13, ship, AT_REST);
    frames(1);
    sx_stop_owner(12);
    EXPECT_EQ(used(), 1);
}

TEST_F(sound_fx, files_of_one_sound_type_take_turns) {
    int file[4];
    for (int& f : file) f = sx_sound_fx[sx_create_sfx(SX_RAIL_GUN, SX_FIXED, SX_NO_OWNER, {}, AT_REST)].file;
    EXPECT_STREQ(sx_settings.file[file[0]].name, "rail_gun0.wav");
    EXPECT_STREQ(sx_settings.file[file[1]].name, "rail_gun1.wav");
    EXPECT_EQ(file[2], file[0]);
    EXPECT_EQ(file[3], file[1]);
}

// Adds a file whose name is too long, and then more files than the game has room for.
TEST_F(sound_fx, the_log_says_why_a_file_is_left_out) {
    sx_close();
    const std::string long_name = "laser" + std::string(40, '1') + ".wav";
    write_tone("sounds/" + long_name, 10);
    for (int i = 0; i < 250; ++i) write_tone("sounds/thrust" + std::to_string(i) + ".wav", 10);
    ut_open_logs();
    start();
    ut_close_logs();
    const std::string log = read_text("diag_fl.txt");
    EXPECT_THAT(log, testing::HasSubstr("Sound nothing.wav belongs to nothing\n"));
    EXPECT_THAT(log, testing::HasSubstr("Sound " + long_name + " is left out: its name is too long\n"));
    EXPECT_THAT(log, testing::HasSubstr("Sound user_engine.wav is left out: there are already 250\n"));
}

TEST_F(sound_fx, a_full_pool_drops_the_new_sound) {
    for (int i = 0; i < SX_SLOTS; ++i)
        EXPECT_EQ(sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, {}, AT_REST), i);
    EXPECT_EQ(sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, {}, AT_REST), -1);
    frames(2);
    EXPECT_EQ(alGetError(), AL_NO_ERROR);  // the sound card can play the sounds of all slots
    sx_stop_sound_fx(100);                 // frees slot 100
    EXPECT_EQ(sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, {0, 0, 50'000}, AT_REST), -1)
        << "too far away to be heard";
    EXPECT_EQ(sx_create_sfx(SX_EXPLOSION, SX_FIXED, SX_NO_OWNER, {}, AT_REST), 100);
}

TEST_F(sound_fx, the_players_engine_follows_the_thrust) {
    const auto level = [&](float thrust) {  // how loud the engine is after 60 frames of this thrust
        for (int i = 0; i < 60; ++i) {
            sx_create_user_sfx(thrust);
            frames(1);
        }
        return level_of(frames(10)).left;
    };
    EXPECT_LT(level(0), 1);
    const double half = level(0.5f), full = level(1);
    EXPECT_GT(half, 300);
    EXPECT_NEAR(half / full, 0.5, 0.05);
    EXPECT_LT(level(0), 1);
}

TEST_F(sound_fx, settings_are_kept_by_file_name_and_bad_values_corrected) {
    // Returns the index of a sound file in sx_settings, or -1 if the game hasn't loaded the file.
    const auto find = [](const char* name) {
        for (int i = 0; i < sx_settings.count; ++i)
            if (!strcmp(sx_settings.file[i].name, name)) return i;
        return -1;
    };
    EXPECT_EQ(sx_settings.count, 5);
    EXPECT_EQ(find("nothing.wav"), -1);
    sx_settings.file[find("explosion0.wav")].volume = 10;
    sx_settings.file[find("rail_gun1.wav")].volume = -5;
    sx_settings.file[find("rail_gun0.wav")].max_distance = NAN;
    ASSERT_EQ(sx_save_settings(), 0);
    EXPECT_EQ(std::filesystem::file_size("user/sound_fx.sav"), 14'008u);

    // Before the next start, two sound files are added and one is removed, so the others get new indices in
    // sx_settings. Each file must keep its own settings: the game finds them by the file's name.
    sx_close();
    write_tone("sounds/collector0.wav", 50);
    write_tone("sounds/disabled0.wav", 50);
    std::filesystem::remove("sounds/engine0.wav");
    start();
    const WVT_sound_fx_setting& explosion = sx_settings.file[find("explosion0.wav")];
    EXPECT_EQ(explosion.volume, 10);
    EXPECT_NEAR(explosion.loudness, 5.623, 0.001);
    EXPECT_EQ(sx_settings.file[find("rail_gun1.wav")].volume, 0);
    EXPECT_EQ(sx_settings.file[find("rail_gun0.wav")].max_distance, 10'000);
    EXPECT_EQ(sx_settings.file[find("collector0.wav")].volume, 80);

    // A settings file that claims to have a million entries is ignored.
    sx_close();
    const int32_t damaged[2] = {1, 1'000'000};  // version and count
    std::filesystem::resize_file("user/sound_fx.sav", 8);
    write_text("user/sound_fx.sav",
               std::string(reinterpret_cast<const char*>(damaged), 8) + std::string(14'000, 'x'));
    start();
    EXPECT_EQ(sx_settings.file[find("explosion0.wav")].volume, 80) << "the default";
}

}  // namespace
