// Space stations: where they are, how they turn, and how the player's ship gets there.
#include "ships/hw_station.h"

#include <gmock/gmock.h>

#include <map>

#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "player/navigation.h"
#include "player/target.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_nav.h"
#include "structures/station/station_design.h"

constexpr int EARTH = 3;

struct hw_station : testing::Test {
    HWSHT_ship& ship = hwsh_player();
    Hand hand{main_step};

    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game(320, 240);
        SDL_InitSubSystem(SDL_INIT_EVENTS);
    }
    static void TearDownTestSuite() { in_shut_down(); }
    static void jump_to_star(int hip) { sl_jump_to_solar_system(gldb_find_hip_id(hip), SL_VISIT, 0); }
    static HWSTT_station& earth_station() { return hwst_stations[pl_planets[EARTH].station_slot]; }
    // Near a station, the game turns the player's ship until it is as upright as the station. Expects that
    // this happens at this station, in slot 0.
    void expect_ship_turns_upright_at(const HWSTT_station& station) {
        // Stores the station in the ship's record, as if the ship were near it.
        ship.near_station = 0;
        ship.near_station_distance = 20'000;
        for (int i = 0; i < 500 && !hwmv_level_ship(ship); ++i) hwmv_calc_axes(*ship.object);
        const RNT_poly_object& o = *ship.object;
        // Directions in which the ship's belly and wing point.
        MTT_vector belly = {0, 1, 0}, wing = {1, 0, 0};
        for (MTT_vector* axis : {&belly, &wing}) mt_rotate_point(*axis, o.x_angle, o.y_angle, o.z_angle);
        const MTT_vector& down = station.up;  // in spite of its name, station.up points down
        EXPECT_GT(mt_dot_product(belly, down), 0);
        EXPECT_NEAR(mt_dot_product(wing, down), 0, 0.05);
    }
    // Flies until the autopilot ends, and returns how near the ship has come to the station.
    double fly_to_end(const HWSTT_station& station) {
        double nearest = 1e30;
        for (int i = 0; ship.mode == HWSH_FLYING_TO && i < 5'000; ++i) {
            main_step();
            nearest = std::min(nearest, mt_det_distance(ship.object->position, station.position));
        }
        EXPECT_EQ(ship.mode, HWSH_BY_HAND);
        return nearest;
    }
};

// Players know the stations of the Solar System, so types, positions and even the trees inside must stay as
// they are.
TEST_F(hw_station, sol_has_its_eleven_known_stations) {
    std::vector<int> types;
    for (int i = 0; i < hwst_count_stations(); ++i) types.push_back(hwst_stations[i].type);
    EXPECT_EQ(types, (std::vector{6, 5, 4, 5, 4, 3, 3, 1, 8, 8, 6}));
    ASSERT_EQ(pl_planets[EARTH].station_slot, 1);
    const HWSTT_station& station = earth_station();
    EXPECT_NEAR(mt_det_distance(station.position, pl_planets[EARTH].object->position), 320'000, 50);
    EXPECT_EQ(station.texture, 80);
    // Two of the trees, which are parts of the station.
    for (const auto& [part, place] :
         {std::pair<int, MTT_vector>{35, {21, 160, -1'100}}, {36, {16, 220, -1'100}}}) {
        EXPECT_EQ(station.parts[part].type, SDST_GARDEN_TREE);
        EXPECT_EQ(mt_det_distance(station.parts[part].position, place), 0);
    }
}

// The origin of all coordinates moves with the player, and positions far from it are less exact. So docked
// ships must be put into their bays again when the player comes back. The bays are in a circle around the
// station's entrance.
TEST_F(hw_station, docked_ships_stay_in_their_bays_when_the_player_travels) {
    constexpr int JUPITER = 5;
    for (const int body : {JUPITER, EARTH}) {
        sl_jump_to_planet(pl_planets[body]);
        const HWSTT_station& station = hwst_stations[pl_planets[body].station_slot];
        EXPECT_NEAR(mt_det_distance(station.entrance, station.position), 300, 1);
        int ships = 0;
        for (const HWSTT_bay& bay : station.bays)
            if (bay.ship != -1) {
                ++ships;
                const HWSHT_ship& docked = hwsh_ships[bay.ship];
                EXPECT_NEAR(mt_det_distance(docked.object->position, station.entrance),
                            1'500 + docked.ship.dock_point.z, 5)
                    << "radius of the circle + distance from the ship's nose to its centre";
            }
        EXPECT_GT(ships, 0);
    }
}

TEST_F(hw_station, neighbouring_rings_turn_in_opposite_directions) {
    // This station has two rings of 68 parts, and 42 parts that don't turn.
    const HWSTT_station& station = hwst_stations[7];
    const int32_t before = station.rotation;
    scene_run_frames(10);
    ASSERT_EQ(station.rotation, before + 1'000) << "0.1 degrees a frame";
    std::map<int32_t, int> turned;  // for each angle, how many parts have turned by it
    for (int i = 0; i < station.part_count; ++i)
        ++turned[mt_wrap_angle(station.world_parts[i].y_angle - station.parts[i].y_angle)];
    EXPECT_EQ(turned,
              (std::map<int32_t, int>{{0, 42}, {station.rotation, 68}, {MT_TURN - station.rotation, 68}}));
    for (int i = 0; i < 3'600; ++i) hwst_rotate_stations();
    EXPECT_EQ(station.rotation, before + 1'000) << "after a whole turn";
}

TEST_F(hw_station, two_keys_take_the_player_to_the_nearest_station) {
    scene_fly_beside(EARTH);
    hand.key(SDL_SCANCODE_S);  // selects the station
    hand.key(SDL_SCANCODE_A);  // starts the autopilot
    EXPECT_STREQ(hwshnv_auto_pilot_text, "Autopilot Engaged : Space Station ( Earth)");
    fly_to_end(earth_station());
    TGT_place target;
    ASSERT_TRUE(tg_det_target_place(target));
    EXPECT_EQ(target.radius, earth_station().radius);
    EXPECT_NEAR(mt_det_distance(ship.object->position, target.position), 9'500, 1'500)
        << "close to the station";
}

TEST_F(hw_station, the_autopilot_flies_around_a_station_in_its_way) {
    scene_fly_beside(EARTH);
    HWSTT_station& station = earth_station();
    hwst_move_station(station, {-30'000, 0, 300});
    tg_target_planet = EARTH;
    tg_set_target(TG_PLANET, pl_planets[EARTH].object);
    hand.key(SDL_SCANCODE_A);
    EXPECT_THAT(fly_to_end(station), testing::AllOf(testing::Gt(station.radius), testing::Lt(10'000)));
}

TEST_F(hw_station, an_alien_station_stands_above_the_first_city_of_its_planet) {
    constexpr int ALIEN_STAR = 53'740;  // catalogue number
    jump_to_star(ALIEN_STAR);
    ASSERT_GT(hwst_count_stations(), 0);
    const HWSTT_station& station = hwst_stations[0];
    const PLT_planet& planet = pl_planets[station.planet];
    // Expects the station 68,320 units above the city. Its entrance must be 300 units above its centre, and
    // the docking bays 1,500 units from the entrance.
    const auto expect_above_city = [&] {
        const MTT_vector city = rn_det_place(*planet.object, planet.cities[0].site_position);
        const MTT_vector& down = station.up;
        EXPECT_LT(mt_det_distance(mt_add_vector(station.position, down, 68'320), city), 50);
        EXPECT_LT(mt_det_distance(mt_add_vector(station.position, down, -300), station.entrance), 1);
        EXPECT_NEAR(mt_det_distance(station.bays[5].point, station.entrance), 1'500, 1);
    };
    expect_above_city();
    scene_fly_beside(station.planet);
    scene_run_frames(50);
    expect_above_city();  // the station hasn't moved while the player was near
    expect_ship_turns_upright_at(station);
}

TEST_F(hw_station, an_unowned_system_has_no_stations) {
    jump_to_star(11767);
    ASSERT_EQ(sl_system_race, -1);
    EXPECT_EQ(hwst_count_stations(), 0);
    hand.key(SDL_SCANCODE_S);
    EXPECT_EQ(tg_target_type, TG_NONE);
}

TEST_F(hw_station, without_a_free_slot_a_planet_has_no_station) {
    pl_planets[1].station_type = pl_planets[2].station_type = 4;
    for (int i = 1; i < HWST_MAX_STATIONS; ++i) hwst_stations[i].in_use = 1;
    hwst_generate_sys_station(pl_planets, pl_planet_count);
    EXPECT_EQ(pl_planets[1].station_slot, 0);
    EXPECT_EQ(pl_planets[2].station_slot, -1);
    EXPECT_EQ(pl_planets[2].station_type, -1);
}
