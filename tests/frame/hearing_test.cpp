// What the player hears during a fight, a docking, a landing and a storm, through a simulated sound card.
// Each test leaves a recording beside the game folder: heard_NAME.wav, with the name of the test.
#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>

#include <fstream>
#include <map>

#include "base/options.h"
#include "device/picture/d3d_lib.h"
#include "device/sound/music_fx.h"
#include "device/sound/sound_fx.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/target.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/pilot.h"
#include "scenes/roles.h"
#include "scenes/stage.h"
#include "scenes/traffic.h"
#include "support/loopback.h"

namespace {

constexpr int EARTH = 3, MARS = 4;  // body numbers
// The level of a sound is a number from 0 to 32,767. Sounds from the level AUDIBLE on count as heard: this is
// 50 decibels below the greatest level.
constexpr double AUDIBLE = 100;
constexpr int MUSIC = 8'000;  // the loudest music; music and sounds together must not exceed 32,767

struct hearing : testing::Test {
    static inline Loopback* card;                 // the simulated sound card
    std::vector<int16_t> samples;                 // everything that was heard, left and right in turn
    std::vector<double> levels;                   // how loud each frame was
    std::map<int32_t, std::vector<int>> started;  // for each type, the frames in which a sound began
    SXT_sound_fx before[SX_SLOTS] = {};           // the sounds of the previous frame

    static void SetUpTestSuite() {
        card = new Loopback;
        d3d_no_window = true;
        scene_play("screen 800 600\n");
        mx_mute = 1;  // with music, a missing sound wouldn't be noticed
    }
    static void TearDownTestSuite() {
        in_shut_down();
        delete card;
    }
    void SetUp() override {
        pilot_frame = [this] {
            main_step();
            listen();
        };
    }
    void TearDown() override {
        pilot_frame = main_step;
        write_wave(std::string("../heard_") + testing::UnitTest::GetInstance()->current_test_info()->name());
        const auto [lowest, highest] = std::ranges::minmax(samples);
        EXPECT_LT(std::max(-lowest, +highest), 32'767 - MUSIC) << "with music, the sound would be distorted";
    }

    // Records what is heard in this frame, and which sounds have begun. Checks that no sound belongs to a
    // ship that no longer exists.
    void listen() {
        for (int i = 0; i < SX_SLOTS; ++i) {
            const SXT_sound_fx& sound = sx_sound_fx[i];
            if (sound.started && sound.end_ms != before[i].end_ms)
                started[sound.type].push_back(int(levels.size()));
            before[i] = sound;
            if (!sound.in_use || sound.owned != SX_FOLLOWS) continue;  // belongs to no ship
            const RNT_poly_object* owner = hwsh_ships[sound.owner].object;
            ASSERT_TRUE(owner && sound.follows == &owner->position) << sound.type << " outlives its ship";
        }
        const std::vector<int16_t> frame = card->hear();
        samples.insert(samples.end(), frame.begin(), frame.end());
        levels.push_back(std::max(level_of(frame).left, level_of(frame).right));
    }

    // Returns how much louder the game becomes within a third of a second (11 frames) after a sound of this
    // type begins. If there are several such sounds, returns the greatest difference.
    double det_rise(int32_t type) {
        double rise = 0;
        for (const int frame : started[type])
            for (int later = frame; frame > 0 && later < std::min(frame + 11, int(levels.size())); ++later)
                rise = std::max(rise, levels[later] - levels[frame - 1]);
        return rise;
    }

    // Expects that the player has heard each of these sounds: the game must have become louder when the sound
    // began.
    void expect_heard(std::initializer_list<int32_t> types) {
        for (const int32_t type : types) EXPECT_GT(det_rise(type), AUDIBLE) << "sound " << type;
    }

    // Saves the whole recording as a WAV file: two channels, 16 bits.
    void write_wave(const std::string& name) const {
        const uint32_t bytes = uint32_t(2 * samples.size());
        // Numbers like 0x46464952 are four letters, the first one in the lowest byte.
        // clang-format off
        const uint32_t head[] = {0x46464952, 36 + bytes, 0x45564157,  // RIFF, bytes that follow, WAVE
                                 0x20746d66, 16,                      // fmt, size of this part
                                 1 | 2 << 16, Loopback::RATE,         // uncompressed, 2 channels; samples in a second
                                 4 * Loopback::RATE,                  // bytes in a second
                                 4 | 16 << 16,                        // 4 bytes for both channels; 16 bits for each
                                 0x61746164, bytes};                  // "data", bytes of samples
        // clang-format on
        std::ofstream(name + ".wav", std::ios::binary)
            .write(reinterpret_cast<const char*>(head), sizeof head)
            .write(reinterpret_cast<const char*>(samples.data()), bytes);
    }

    // Calls `steps`, in which the player flies and fights. Then removes all other ships, and expects that all
    // sounds end.
    void play(const std::function<void()>& steps) {
        try {
            steps();
            pilot_let_go();
            scene_remove_other_ships();
            pilot_wait(250);
            EXPECT_LT(levels.back(), 2) << "a sound continues although all other ships are gone";
        } catch (const Pilot_stuck& stuck) {
            ADD_FAILURE() << "the player failed to " << stuck.why;
        }
    }
};

// The player fights a pirate with missiles and guns until the pirate's ship is destroyed. SX_DISABLED is the
// sound for this success.
TEST_F(hearing, every_weapon_is_heard_in_a_fight) {
    ASSERT_TRUE(scene_play("player Tern at 0 0 -3000\nload player with 5 NEMESIS\nshield player with 60000"));
    const HWSHT_ship& pirate = *scene_add_role("Ixil", HWSH_PIRATE, {0, 0, 0});
    play([&] {
        pilot_target(TG_SHIP, int(pirate.index));
        pilot_wait(30);
        pilot_press(SDL_SCANCODE_1);  // launches a missile
        pilot_until("shoot the pirate down", 5'000, [&] {
            if (pirate.object) pilot_attack(pirate);
            return !pirate.object;
        });
    });
    expect_heard({SX_MISSILE, SX_RAIL_GUN, SX_LASER, SX_PLASMA, SX_EXPLOSION, SX_DISABLED});
}

// The player docks at Earth's station twice. The second time, a police ship hunts a pirate nearby.
TEST_F(hearing, engines_and_the_police_siren_are_heard_while_docking) {
    scene_visit_system(gl_sol_index);
    scene_fly_beside(EARTH);
    scene_remove_other_ships();  // the engine of a passing ship would be louder than the player's
    op_user_options.passive_pirates = 1;
    const int station = pl_planets[EARTH].station_slot;
    play([&] {
        pilot_dock(station);
        pilot_launch();
        const HWSHT_ship& player = hwsh_player();
        scene_add_role("Shrike", HWSH_POLICE, hwsh_det_world_point(player, {0, 0, 600}));
        // The police use their siren when they hunt a pirate.
        scene_add_role("Ixil", HWSH_PIRATE, hwsh_det_world_point(player, {0, 0, 3'000}));
        pilot_wait(100);
        pilot_dock(station);
    });
    expect_heard({SX_ENGINE, SX_THRUST, SX_SIREN});
}

TEST_F(hearing, the_ships_engine_is_heard_while_landing) {
    scene_visit_system(gl_sol_index);
    scene_fly_beside(EARTH);
    play([] {
        pilot_fly_to(TG_CITY, 0);
        pilot_land_at_city();
    });
    EXPECT_GT(std::ranges::max(levels), AUDIBLE) << "the engine of the player's ship";
}

// The player hovers low over Mars in a thunderstorm. `levels` holds how loud the game was in each frame of
// the storm, from 0 to 32,767.
TEST_F(hearing, a_storm_is_quieter_than_the_music_and_silent_while_the_options_are_open) {
    constexpr double MUSIC_LEVEL = 1'200;  // how loud the music is on average
    constexpr int SOL = 0;                 // Hipparcos number
    ASSERT_TRUE(scene_enter_ground(SOL, MARS));
    scene_view_ground({10, 20}, 100, 0, 45);  // any place, 100 units above the ground
    pilot_wait(1'000);
    double sum = 0;
    for (const double level : levels) sum += level * level;
    EXPECT_LT(std::sqrt(sum / double(levels.size())), MUSIC_LEVEL) << "the storm is too loud on average";
    EXPECT_GT(std::ranges::max(levels), MUSIC_LEVEL) << "even thunder nearby isn't louder than the music";

    sx_stop_all_sound_fx();
    op_options_active = 1;  // opens the options
    pilot_wait(1'000);
    EXPECT_FALSE(std::ranges::count(sx_sound_fx, SX_THUNDER, &SXT_sound_fx::type));
    op_options_active = 0;
}

}  // namespace
