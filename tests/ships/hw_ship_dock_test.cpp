// Docking at stations and launching again: requests, docking bays, and how ships fly in and out.
#include "ships/hw_ship_dock.h"

#include <gtest/gtest.h>

#include "frame/init_options.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "scenes/roles.h"
#include "scenes/stage.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "ui/win.h"

struct hw_ship_dock : testing::Test {
    static constexpr int EARTH = 3;
    static inline int slot;  // slot of Earth's station
    HWSHT_ship& player = hwsh_player();

    static void SetUpTestSuite() {
        d3d_no_window = in_default_settings = true;
        scene_start_game(800, 600);
    }
    void SetUp() override {
        if (sl_cur_star_id != gl_sol_index) scene_visit_system(gl_sol_index);
        slot = pl_planets[EARTH].station_slot;
        scene_remove_other_ships();
        scene_stand_at_station(slot, {0, 0, 1.5f});
    }
    static HWSHT_ship& add_ship(const MTT_vector& position = {}) {
        return *scene_add_ship("Tern", 0, position);
    }
    // Fills these docking bays of the station, all with the same ship.
    static void take_bays(std::initializer_list<int> bays) {
        HWSHT_ship& holder = add_ship();
        holder.mode = HWSH_DOCKED;
        for (const int bay : bays) hwst_stations[slot].bays[bay].ship = int32_t(holder.index);
    }
    // Puts the player's ship beside the station again and asks for permission to dock. Returns the bay, or -1
    // if the request is refused.
    int request_bay() {
        scene_stand_at_station(slot, {-0.01f, 0, 1.5f});
        return hwshdk_request_docking(player) == SC_SUCCESS ? player.bay : -1;
    }
    // Puts this many new ships into the first free bays of the station. Returns the last ship.
    static HWSHT_ship& send_ships_to_bays(int count) {
        HWSHT_ship* ship = nullptr;
        for (int i = 0; i < count; ++i) {
            ship = &add_ship();
            EXPECT_EQ(hwshdk_dock_at_station(*ship, slot), SC_SUCCESS);
        }
        return *ship;
    }
    // Flies the ship until it has this mode; nothing else in the world moves. Returns the number of ticks, or
    // -1 if the mode isn't reached.
    static int count_ticks_until(HWSHT_ship& ship, uint8_t mode) {
        for (int ticks = 0; ticks < 5'000; ++ticks) {
            if (ship.mode == mode) return ticks;
            hwshmv_move_ship_mode(ship);
        }
        return -1;
    }
};

// The station has 36 docking bays in a circle around its axis, which is the y axis. The circle has a radius
// of 1,500 units and lies 300 above the station's centre (y points down). A docked ship has its nose in the
// bay, and its centre 40 units farther out.
TEST_F(hw_ship_dock, the_player_is_guided_into_a_bay_from_every_side_and_out_again) {
    const struct {
        MTT_vector from;   // start, relative to the station's centre, in radii of the station
        int bay;           // the expected bay: the nearest one to the start
        int fewest, most;  // ticks that docking takes
        MTT_vector place;  // position of the docked ship, relative to the station's centre, in world units
    } cases[] = {
        {{0, 0, 1.5f}, 0, 450, 600, {0, -300, 1'540}},
        {{-1, 0, 0.1f}, 27, 250, 600, {-1'540, -300, 0}},
        {{0, -1.5f, 0}, 0, 1'750, 2'100, {0, -300, 1'540}},  // exactly above the station
        {{0, 1.5f, 0}, 0, 1'750, 2'100, {0, -300, 1'540}},   // exactly below the station
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const Scene_docking docking = scene_dock_and_launch(slot, c.from);
        ASSERT_EQ(docking.answer, SC_SUCCESS);
        EXPECT_EQ(docking.bay, c.bay);
        EXPECT_GE(docking.ticks_in, c.fewest);
        EXPECT_LE(docking.ticks_in, c.most);
        EXPECT_LT(mt_det_distance(docking.place, c.place), 6);
        EXPECT_NEAR(docking.ticks_out, 293, 2) << "launching takes as long from every bay";
        EXPECT_EQ(player.station, -1);
        EXPECT_EQ(hwst_stations[slot].bays[c.bay].ship, -1);
        EXPECT_EQ(player.damage_total, 0u);
    }
}

TEST_F(hw_ship_dock, a_docking_request_is_refused_too_near_too_far_or_in_the_wrong_mode) {
    const struct {
        float radii;   // distance from the station's centre, in radii of the station
        uint8_t mode;  // what the player's ship is doing
        int answer;    // what the station answers to the request for a bay
    } cases[] = {
        {1.801f, HWSH_BY_HAND, SC_STATION_OUT_OF_RANGE},
        {1.799f, HWSH_BY_HAND, SC_SUCCESS},
        {0.801f, HWSH_BY_HAND, SC_SUCCESS},
        {0.799f, HWSH_BY_HAND, SC_TOO_CLOSE_TO_STATION},
        {0.1f, HWSH_DOCK_ASKING, SC_SUCCESS},  // in this mode, ships may dock from inside the station
        {1.5f, HWSH_DRIFTING, SC_SUCCESS},
        {0.67f, HWSH_DRIFTING, SC_SUCCESS},  // a wreck can't fly farther away, so it may dock from here
        {1.5f, HWSH_FLYING_TO, SC_CANNOT_DOCK},
        {1.5f, HWSH_DOCKED, SC_CANNOT_DOCK},
    };
    for (const auto& c : cases) {
        scene_stand_at_station(slot, {0, 0, c.radii}).mode = c.mode;
        EXPECT_EQ(hwshdk_request_docking(player), c.answer) << &c - cases;
        EXPECT_EQ(player.mode, c.answer == SC_SUCCESS ? uint8_t(HWSH_DOCK_TURNING) : c.mode) << &c - cases;
    }
    // There is no station with these numbers: two numbers are outside the pool of stations, and one is a free
    // slot.
    for (const int no_station : {-1, HWST_MAX_STATIONS - 1, HWST_MAX_STATIONS})
        EXPECT_EQ(hwshdk_dock_at_station(player, no_station), SC_NO_FREE_BAY);
}

// The player's ship is nearest to bay 35, then to 0, 34, 1 and 33.
TEST_F(hw_ship_dock, the_player_gets_the_nearest_free_bay_unless_the_station_is_full) {
    EXPECT_EQ(request_bay(), 35);
    take_bays({35, 0, 34});
    EXPECT_EQ(request_bay(), 1);
    take_bays({1});
    EXPECT_EQ(request_bay(), 33);

    hwshdk_release_bay(player);
    send_ships_to_bays(32);  // fills the station: four bays are already taken
    EXPECT_EQ(request_bay(), -1);
    EXPECT_EQ(hwshdk_request_docking(player), SC_NO_FREE_BAY);
    EXPECT_EQ(hwshdk_dock_at_station(add_ship(), slot), SC_NO_FREE_BAY);
}

// A ship that is attacked on the way to its bay turns away to fight. Its mode then shows that it no longer
// needs the bay.
TEST_F(hw_ship_dock, the_player_gets_the_bay_of_a_ship_that_no_longer_flies_to_it) {
    HWSHT_ship& fighter = send_ships_to_bays(HWST_BAYS);
    ASSERT_EQ(request_bay(), -1) << "the station is full";
    const int left_bay = fighter.bay;
    fighter.mode = HWSH_FIGHTING_BACK;
    EXPECT_EQ(request_bay(), left_bay);
    hwshmv_move_ship_purpose(fighter);
    EXPECT_EQ(fighter.bay, -1);
    EXPECT_EQ(hwst_stations[slot].bays[left_bay].ship, 0) << "the bay belongs to the player now";
}

// A large freighter flies to the station, docks, is repaired after 100 ticks and leaves again. Its mode says
// what it is doing. HWSH_ENDED means that it has finished this.
TEST_F(hw_ship_dock, the_largest_freighter_docks_is_repaired_and_departs) {
    const HWSTT_station& station = hwst_stations[slot];
    HWSHT_ship& ship = *scene_add_ship("Mammoth", 0, station.position + MTT_vector{12'000, 3'000, 500});
    ship.mode = HWSH_DOCKING;
    ship.dest_id = slot;
    ASSERT_GT(count_ticks_until(ship, HWSH_DOCKED), 0);
    const MTT_vector nose = hwsh_det_world_point(ship, {0, 0, ship.ship.dock_point.z});
    EXPECT_LT(mt_det_distance(nose, station.bays[ship.bay].point), 10) << "the nose is in the bay";

    ship.mode_ticks = 0;
    ship.mode_limit = 100;  // ticks that the ship stays docked
    ship.ship.comps[0].damage = 5;
    EXPECT_EQ(count_ticks_until(ship, HWSH_ENDED), 101);
    EXPECT_EQ(ship.ship.comps[0].damage, 0u);

    ship.mode = HWSH_LAUNCHING;
    ASSERT_GT(count_ticks_until(ship, HWSH_DEPARTING), 0);
    EXPECT_EQ(ship.bay, -1);
    ASSERT_GT(count_ticks_until(ship, HWSH_ENDED), 0);
    ship.mode = HWSH_DEPARTING_FAST;  // flies on to a point near the station, without slowing down
    ASSERT_GT(count_ticks_until(ship, HWSH_ENDED), 0);
    EXPECT_NEAR(scene_det_place_at_station(ship, slot).y, -2'800, 500) << "above the station's bays";
}

// Outside the station, the ship flies away until it is far enough from the station. Inside the station there
// is no room for that, so the ship docks.
TEST_F(hw_ship_dock, a_ship_too_near_a_station_flies_away_or_docks) {
    const HWSTT_station& station = hwst_stations[slot];
    HWSHT_ship& ship = add_ship(station.position + MTT_vector{3'000, 0, 0});
    ship.mode = HWSH_AVOIDING_STATION;
    // In the game, the collision tests store these three values. The ratio is the distance divided by the sum
    // of the radii of ship and station.
    ship.near_station = slot;
    ship.near_station_distance = 3'000;
    ship.near_station_ratio = 1;
    for (int i = 0; i < 200; ++i) hwshmv_move_ship_mode(ship);
    EXPECT_GT(ship.object->heading.x, 0.99f) << "away from the station";
    // At more than 2.5 times the sum of both radii, the ship is far enough away.
    ship.near_station_ratio = 2.51f;
    EXPECT_EQ(count_ticks_until(ship, HWSH_ENDED), 1) << "the ship has finished flying away";

    // Now the ship is 1,000 units from the station's centre.
    ship.mode = HWSH_AVOIDING_STATION;
    ship.object->position = station.position + MTT_vector{1'000, 0, 0};
    ship.near_station_distance = 1'000;
    ship.near_station_ratio = 0.2f;
    EXPECT_EQ(count_ticks_until(ship, HWSH_DOCK_TURNING), 1) << "the ship begins to dock";
}

// Keys of the player
constexpr SDL_Scancode DOCK = SDL_SCANCODE_D, LAUNCH = SDL_SCANCODE_U, BACKWARDS = SDL_SCANCODE_MINUS,
                       FORWARDS = SDL_SCANCODE_EQUALS;

// Runs the game until the player's ship has this mode. Returns false if the mode isn't reached.
static bool player_reaches(uint8_t mode) {
    for (int i = 0; i < 3'000 && hwsh_player().mode != mode; ++i) main_step();
    return hwsh_player().mode == mode;
}

TEST_F(hw_ship_dock, the_player_launches_and_docks_by_keys) {
    Hand hand{main_step};
    const HWSTT_station& station = hwst_stations[slot];
    // Returns the ship's distance from the station's centre, in radii of the station.
    const auto radii = [&] {
        return mt_det_distance(player.object->position, station.position) / station.radius;
    };
    ASSERT_EQ(hwshdk_dock_player(slot), SC_SUCCESS);
    scene_run_frames(20);
    EXPECT_EQ(player.mode, HWSH_DOCKED);
    hand.key(LAUNCH);
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    ASSERT_TRUE(player_reaches(HWSH_BY_HAND));

    hand.key(BACKWARDS, 100);  // away from the station
    for (int i = 0; i < 3'000 && radii() < 2; ++i) main_step();
    hand.key(DOCK, 5);
    EXPECT_EQ(player.mode, HWSH_BY_HAND);
    EXPECT_FALSE(scwn_error_win->hidden) << "an error says that the station is too far away";

    hand.key(FORWARDS, 100);  // slows the backward flight down to a stop
    scene_run_frames(30);
    hand.key(FORWARDS, 30);  // now the same key makes the ship fly ahead, to the station
    for (int i = 0; i < 3'000 && radii() > 1.7; ++i) main_step();
    hand.key(DOCK, 5);
    hand.key(DOCK, 5);  // pressing the key again must not matter
    ASSERT_TRUE(player_reaches(HWSH_DOCKED));
    EXPECT_EQ(sc_screen_mode, SC_DOCKED);
    EXPECT_EQ(sc_view_mode, SC_VIEW_DOCKED);
}

// Expects that the player steers the ship after its launch. Repairs the ship for the next test.
static void expect_flight_after_launch() {
    ASSERT_TRUE(player_reaches(HWSH_BY_HAND));
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    main_step();
    EXPECT_EQ(hwsh_player().purpose, HWSH_NO_PURPOSE) << "a ship that the player steers is no wreck";
    hwshdm_repair_ship(hwsh_player());
}

// A missile can follow the player's ship into the station and disable it there. The ship must still get into
// its bay, where it is repaired.
TEST_F(hw_ship_dock, a_player_ship_disabled_while_docking_still_gets_into_its_bay) {
    Hand hand{main_step};
    for (const uint8_t hit_in_mode :
         {HWSH_DOCK_TURNING, HWSH_DOCK_LINING_UP, HWSH_DOCK_ENTERING, HWSH_DOCKED}) {
        SCOPED_TRACE(int(hit_in_mode));
        scene_stand_at_station(slot, {0, 0, 1.5f});
        hand.key(DOCK);
        ASSERT_TRUE(player_reaches(hit_in_mode));
        scene_disable_ship(player);
        ASSERT_TRUE(player_reaches(HWSH_DOCKED));
        main_step();
        EXPECT_EQ(sc_screen_mode, SC_DOCKED);
        hwshdm_repair_ship(player);
        hand.key(LAUNCH);
        expect_flight_after_launch();
    }
}

TEST_F(hw_ship_dock, a_player_ship_disabled_while_launching_still_gets_out_of_the_station) {
    Hand hand{main_step};
    scene_stand_at_station(slot, {0, 0, 1.5f});
    hand.key(DOCK);
    ASSERT_TRUE(player_reaches(HWSH_DOCKED));
    hand.key(LAUNCH);
    ASSERT_TRUE(player_reaches(HWSH_LAUNCHING));
    scene_disable_ship(player);
    expect_flight_after_launch();
}

// The player's ship is destroyed while it is docked. The screens of the dock must close, and the key "1",
// which launches a missile in flight, must do nothing.
TEST_F(hw_ship_dock, after_exploding_in_a_bay_there_are_no_shops_and_no_missiles) {
    ASSERT_EQ(hwshdk_dock_player(slot), SC_SUCCESS);
    hwshdm_destroy_all_components(player, nullptr);
    main_step();
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    const uint32_t loaded = player.missile_racks[0].loaded;
    ASSERT_GT(loaded, 0u);
    Hand hand{main_step};
    hand.key(SDL_SCANCODE_1);
    EXPECT_EQ(player.missile_racks[0].loaded, loaded);
    hwshdm_repair_ship(player);
}

// Alien stations stand straight above a city, so most of them are tilted in the world.
TEST_F(hw_ship_dock, docking_works_at_a_tilted_alien_station) {
    constexpr int ALIEN_STAR = 53'740;  // catalogue number
    scene_visit_system(gldb_find_hip_id(ALIEN_STAR));
    scene_remove_other_ships();
    int tilted = 0;  // slot of the first station that is tilted
    while (tilted < HWST_MAX_STATIONS && !(hwst_stations[tilted].in_use && hwst_stations[tilted].x_angle))
        ++tilted;
    ASSERT_LT(tilted, HWST_MAX_STATIONS);
    const HWSTT_station& station = hwst_stations[tilted];
    // Starts beside the station and above it. The positions are in radii of the station.
    for (const MTT_vector& from : {MTT_vector{1.2f, 0.2f, -0.1f}, MTT_vector{0, -1.5f, 0}}) {
        const Scene_docking docking = scene_dock_and_launch(tilted, from);
        ASSERT_EQ(docking.answer, SC_SUCCESS);
        EXPECT_GT(docking.ticks_in, 0);
        EXPECT_NEAR(mt_det_distance(docking.place, station.bays[docking.bay].local_point),
                    player.ship.dock_point.z, 6)
            << "the ship's nose is in the bay";
        EXPECT_GT(docking.ticks_out, 0);
        // The ship must be as tilted as the station. In spite of its name, station.up points to the lower
        // end.
        const MTT_vector belly = hwsh_det_world_point(player, {0, 100, 0}) - player.object->position;
        EXPECT_GT(mt_dot_product(belly, station.up), 99.9);
    }
}
