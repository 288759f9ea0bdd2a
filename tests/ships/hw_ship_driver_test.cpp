// How the game moves all ships in each tick. Ships far from the player move less often, and skip long
// manoeuvres. Also tests the sounds of ships.
#include <gtest/gtest.h>

#include <algorithm>

#include "device/sound/sound_fx.h"
#include "frame/init_options.h"
#include "galaxy/star_system.h"
#include "scenes/game.h"
#include "scenes/patience.h"
#include "scenes/stage.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"

struct hw_ship_driver : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = in_default_settings = true;
        scene_start_game(320, 240);
    }
    void SetUp() override {
        scene_remove_other_ships();
        scene_fly_beside();
        scene_run_frames(1);  // moves the camera, from which sounds are heard, to the player's ship
    }
    // Adds a ship in this mode, without a purpose. The game doesn't fly the manoeuvres of such a ship: tick()
    // does.
    static HWSHT_ship& add_ship(float distance, uint8_t mode) {
        HWSHT_ship& ship = *scene_add_ship("Tern", 0, {0, -distance, 0});
        ship.mode = mode;
        return ship;
    }
    // Runs one tick of the game for all ships. Returns whether this ship has moved: distant ships move only
    // in every tenth tick.
    static bool tick(HWSHT_ship& ship) {
        const uint32_t moves = ship.missile_timer;
        hwshmv_move_system_ships();
        if (ship.missile_timer == moves) return false;
        hwshmv_move_ship_mode(ship);
        return true;
    }
    // Returns how many sounds of this type play.
    static int count_sounds(int type) {
        return int(std::ranges::count_if(
            sx_sound_fx, [type](const SXT_sound_fx& s) { return s.in_use && s.type == type; }));
    }
};

// A ship far from the player doesn't fly into its docking bay, but waits for as long as this would take:
// 1,810 ticks. A ship nearby moves in every tick.
TEST_F(hw_ship_driver, a_distant_ship_moves_every_tenth_tick_and_waits_instead_of_docking) {
    constexpr int NEPTUNE = 8;
    HWSHT_ship& ship = add_ship(HWSH_FAR, HWSH_DOCKING);
    const HWSHT_ship& near = add_ship(HWSH_FAR - 1, HWSH_BY_HAND);
    ship.dest_kind = HWSH_TO_STATION;
    ship.mode_limit = 5'000;  // keeps the ship's stay in the dock from ending during this test
    ship.dest_id = pl_planets[NEPTUNE].station_slot;
    scene_repeat_until([&ship] { return tick(ship); });  // until the ship moves
    EXPECT_EQ(ship.mode, HWSH_DOCK_WAITING);
    const uint32_t before = near.missile_timer;  // each move of a ship adds 1 to its missile_timer
    int ticks = 0, moves = 0;
    for (; ship.mode == HWSH_DOCK_WAITING && ticks < 3'000; ++ticks) moves += tick(ship);
    EXPECT_EQ(ticks, 1'810);
    EXPECT_EQ(moves, 181);
    EXPECT_EQ(near.missile_timer - before, 1'810u);
    EXPECT_EQ(ship.mode, HWSH_DOCKED);
    EXPECT_EQ(hwst_stations[ship.dest_id].bays[ship.bay].ship, int(ship.index));
}

// A ship far from the player moves in large steps. After it has come near, only one such step may follow.
TEST_F(hw_ship_driver, a_distant_ship_becomes_a_near_one_only_once) {
    constexpr int NEPTUNE = 8;
    HWSHT_ship& ship = add_ship(2 * HWSH_FAR, HWSH_DOCKING);
    ship.dest_id = pl_planets[NEPTUNE].station_slot;
    scene_repeat_until([&ship] { return tick(ship); });  // until the ship moves
    ship.object->position = {0, -100'000, 0};            // now the ship is near the player
    int leaps = 0;                                       // number of large steps, over more than 900 units
    for (int i = 0; i < 30; ++i) {
        const MTT_vector before = ship.object->position;
        tick(ship);
        leaps += mt_det_distance(before, ship.object->position) > 900;
    }
    EXPECT_EQ(leaps, 1);
    EXPECT_EQ(ship.mode, HWSH_DOCKING);
    EXPECT_EQ(ship.far, 0);
}

// Ships far from the player don't fly long manoeuvres, because nobody would see them. Most manoeuvres end
// immediately. A flight to a city or on patrol is replaced by a wait.
TEST_F(hw_ship_driver, distant_ships_skip_long_manoeuvres) {
    // Modes (manoeuvres) of a distant ship, before and after a single move.
    constexpr uint8_t CASES[][2] = {
        {HWSH_EVADING, HWSH_ENDED},
        {HWSH_DOCK_LINING_UP, HWSH_DOCKED},
        {HWSH_LAUNCHING, HWSH_ENDED},
        {HWSH_LAND_DESCENDING, HWSH_LANDED},
        {HWSH_CITY_FLYING_TO, HWSH_CITY_WAITING},
        {HWSH_CITY_ON_PAD, HWSH_LANDED_AT_CITY},
        {HWSH_TAKE_OFF_LEAVING, HWSH_ENDED},
        {HWSH_PATROL_CRUISING, HWSH_PATROL_WAITING},
    };
    for (const auto& [mode, outcome] : CASES) {
        HWSHT_ship& ship = add_ship(HWSH_FAR, mode);
        ship.mode_limit = 1'000;  // ticks that a docked or landed ship stays
        hwshmv_move_ship_mode(ship);
        EXPECT_EQ(ship.mode, outcome) << int(mode);
    }
    // Jumping out of the system takes 100 ticks, and each move of a distant ship stands for 10 ticks.
    HWSHT_ship& leaving = add_ship(HWSH_FAR, HWSH_JUMPING_OUT);
    leaving.elapsed_ticks = 10;
    int moves = 0;
    for (; leaving.object && moves < 100; ++moves) hwshmv_move_ship_mode(leaving);
    EXPECT_EQ(moves, 10);
}

// The music depends on how many ships attack the player. Only ships within 4,000 units count.
TEST_F(hw_ship_driver, attackers_near_the_player_are_counted) {
    for (const float distance : {1'000.f, 3'999.f, 4'000.f})
        add_ship(distance, HWSH_ATTACKING).target = hwsh_ships;
    add_ship(2'000, HWSH_ATTACKING).target = &hwsh_ships[1];
    add_ship(2'500, HWSH_FLYING_TO).target = hwsh_ships;
    hwshmv_move_system_ships();
    EXPECT_EQ(hwshmv_player_attackers, 2u);
}

TEST_F(hw_ship_driver, the_police_siren_sounds_while_the_lights_are_on) {
    HWSHT_ship& police = add_ship(1'500, HWSH_BY_HAND);
    police.purpose = HWSH_POLICE;
    scene_run_frames(3);
    EXPECT_EQ(count_sounds(SX_ENGINE), 1);
    EXPECT_EQ(count_sounds(SX_SIREN), 0);
    police.lights_angle = 0;  // on; -1 is off
    scene_run_frames(3);
    EXPECT_EQ(count_sounds(SX_SIREN), 1);
    police.lights_angle = -1;
    scene_run_frames(1);
    EXPECT_EQ(count_sounds(SX_SIREN), 0);
}

// Fills the pool of ships, lets as many of them dock at Earth's station as have room there, and deletes them
// again.
TEST_F(hw_ship_driver, a_full_pool_takes_no_ship_and_deleted_ships_leave_nothing_behind) {
    constexpr uint32_t ALL_FORMATS = (1 << HWSH_FORMATS) - 1;  // ships of all types
    constexpr int EARTH = 3, WEAPON_GRADE = 3;
    // Returns how many drawables (objects with a model, such as ships) are in use.
    const auto count_drawables = [] {
        return std::count_if(in_polygons, in_polygons + RN_MAX_POLYGONS, [](auto& o) { return o.in_use; });
    };
    const auto before = count_drawables();
    const int slot = pl_planets[EARTH].station_slot;
    // At 0.9 radii from the station's centre, the player can hear the engines of docked ships.
    scene_stand_at_station(slot, {0, 0, 0.9f});
    scene_run_frames(1);
    // Creates a ship and returns its slot, or -1 if there is no room.
    const auto create_ship = [] {
        return hwsh_generate_ship(nullptr, ALL_FORMATS, HWSH_ANY_DESIGN, WEAPON_GRADE, nullptr);
    };
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) {
        ASSERT_EQ(create_ship(), i);
        hwshdk_dock_at_station(hwsh_ships[i], slot);
    }
    EXPECT_EQ(create_ship(), -1);
    hwshmv_move_system_ships();
    EXPECT_GT(count_sounds(SX_ENGINE), 0);
    scene_remove_other_ships();
    EXPECT_EQ(count_drawables(), before);
    EXPECT_EQ(count_sounds(SX_ENGINE), 0);
    for (const HWSTT_bay& bay : hwst_stations[slot].bays) EXPECT_EQ(bay.ship, -1);
}
