// Miners in the ring of Saturn: far from the player and near by.
#include "ships/roles/hw_ship_mining.h"

#include <algorithm>
#include <cmath>

#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "player/navigation.h"
#include "render/render.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/ring.h"
#include "weapons/guns/shots.h"

struct hw_ship_mining : In_ring {
    // Enters Sol's system and deletes all ships but one miner that works in Saturn's ring. Empties the
    // miner's hold.
    void SetUp() override {
        sl_jump_to_solar_system(gl_hip_index[0], SL_VISIT, 0);
        for (HWSHT_ship& ship : hwsh_all_slots().subspan(1))
            if (!miner && ship.object && ship.purpose == HWSH_MINING && ship.order_b_id == SATURN_BODY)
                miner = &ship;
            else if (ship.object)
                hw_delete_ship(ship);
        ASSERT_TRUE(miner);
        hwsh_unload_cargo(*miner, market(), HWSH_KEEP_STOCK);
        saturn = &pl_planets[SATURN_BODY];
        scene_fly_beside(3);  // the player is at Earth, far from the miner
    }
    // The market of the miner's home station.
    ECT_market& market() { return hwst_stations[miner->order_a_id].market; }
    // Returns the tons of ore in the miner's hold.
    int ore() { return miner->commodities[EC_FERROUS_METALS] + miner->commodities[EC_STRATEGIC_METALS]; }
    // Moves the miner until it has this mode. Returns false if that takes longer than `ticks`.
    bool run_until(uint8_t mode, int ticks) {
        while (miner->mode != mode && ticks--) hwshmv_move_system_ships();
        return miner->mode == mode;
    }
    // Puts the player's ship into Saturn's ring, and the miner at this distance ahead of it, as if the miner
    // had just arrived.
    void arrive_in_ring(float distance) {
        scene_fly_beside(SATURN_BODY);
        scene_hold_in_ring(*saturn, start);
        nv_centre_origin();
        scene_stay_in_ring(*saturn, start);
        hwshdk_release_bay(*miner);
        miner->object->position =
            mt_add_vector(player().object->position, player().object->heading, distance);
        miner->mode = HWSH_MINE_APPROACHING;
        miner->leg = 1;  // the miner is on the way to the ring, not to its station
        miner->speed = miner->player_distance = 0;
    }
    HWSHT_ship* miner = nullptr;
};

// Follows a miner from its station to the ring and back, while the player is at Earth.
TEST_F(hw_ship_mining, a_miner_far_from_the_player_fills_its_hold_and_sells_all_its_ore) {
    // Returns the tons of ore at the miner's station.
    const auto stock = [this] {
        return market().items[EC_FERROUS_METALS].stock + market().items[EC_STRATEGIC_METALS].stock;
    };
    ASSERT_TRUE(run_until(HWSH_MINE_PROSPECTING, 100'000));
    EXPECT_EQ(ore(), 0);
    EXPECT_LT(frrg_det_band_distance(*saturn, miner->object->position), saturn->ring_outer / 2)
        << "the miner has arrived at the ring";
    ASSERT_TRUE(run_until(HWSH_FLYING_TO, 100'000));  // the miner flies back to the station
    EXPECT_TRUE(hwshmn_det_hold_full(*miner));
    EXPECT_LE(miner->cargo_mass, int(miner->ship.cargo_capacity));
    const auto expected = stock() + ore();  // the station's stock after the sale
    ASSERT_TRUE(run_until(HWSH_DOCK_WAITING, 100'000));
    ASSERT_TRUE(run_until(HWSH_FLYING_TO, 100'000));  // the miner flies to Saturn's ring again
    EXPECT_EQ(stock(), expected);
    EXPECT_EQ(ore(), 0);
    EXPECT_EQ(miner->dest_id, SATURN_BODY);
}

// The game deletes asteroids when the player flies on, and creates them again when the player returns. The
// miner must go on with the same asteroid.
TEST_F(hw_ship_mining, a_near_miner_shoots_at_its_asteroid_and_collects_the_ore) {
    arrive_in_ring(3'000);
    scene_run_frames(2);
    const FRRGT_identity rock = miner->asteroid;
    ASSERT_TRUE(frrg_find_asteroid(rock));
    // Moves the player's ship by 3 degrees around Saturn, and back.
    scene_stay_in_ring(*saturn, {start.across, start.longitude + 3, start.height});
    scene_stay_in_ring(*saturn, start);
    EXPECT_EQ(miner->asteroid, rock);

    ASSERT_TRUE(run_until(HWSH_MINE_WORKING, 5'000));
    const int32_t before = miner->cargo_mass;
    for (int frame = 0; frame < 3'000 && miner->cargo_mass == before; ++frame) scene_run_frames(1);
    EXPECT_GT(miner->cargo_mass, before);
    EXPECT_TRUE(!frrg_find_asteroid(rock) || frrg_find_asteroid(rock)->damage > 0)
        << "the asteroid is damaged, or has burst already";
}

// Where the player couldn't see the shots of a miner, the game damages its asteroid directly.
TEST_F(hw_ship_mining, beyond_scanner_range_a_miner_destroys_its_asteroid_without_shots) {
    arrive_in_ring(60'000);  // distance between the miner and the player
    ASSERT_TRUE(run_until(HWSH_MINE_WORKING, 10'000));
    const FRRGT_identity rock = miner->asteroid;
    frrg_find_asteroid(rock)->strength = 1;  // bursts at the first damage
    ASSERT_TRUE(run_until(HWSH_MINE_APPROACHING, 100));
    EXPECT_EQ(hwgnrg_rail_gun_fire.count() + hwgnls_laser_gun_fire.count(), 0) << "shots";
    EXPECT_FALSE(frrg_find_asteroid(rock));
    EXPECT_LE(count_fragments(), 4) << "only one asteroid has burst";
    hwshmv_move_system_ships();
    EXPECT_TRUE(frrg_find_asteroid(miner->asteroid)) << "the miner has chosen the next asteroid";

    // When the player leaves the ring, the game deletes its asteroids. From then on the miner finds ore by
    // chance (HWSH_MINE_PROSPECTING).
    fr_leave_fractal();
    EXPECT_TRUE(run_until(HWSH_MINE_PROSPECTING, 1));
}

// A miner that had to evade another ship chooses a new point in the ring and flies there. The miner starts
// outside the ring, in the ring, or between the ring and Saturn.
TEST_F(hw_ship_mining, a_miner_flies_to_a_point_in_the_ring_from_either_side) {
    const float inner = saturn->ring_inner, width = saturn->ring_outer - inner;
    miner->leg = 1;
    for (const float across : {1.2f, 0.9f, 0.1f, -0.1f}) {  // 0 is the ring's inner edge, 1 its outer edge
        double nearest = INFINITY, farthest = 0;            // of all chosen points, from Saturn's centre
        for (int i = 0; i < 100; ++i) {
            miner->object->position = rn_det_place(*saturn->object, {inner + across * width, 0, 0});
            miner->mode = HWSH_EVADING;
            hwshmv_move_ship_purpose(*miner);
            ASSERT_EQ(miner->mode, HWSH_FLYING_TO);
            ASSERT_LT(frrg_det_band_distance(*saturn, miner->dest_point), 100) << "from " << across;
            const double distance = mt_det_distance(miner->dest_point, saturn->object->position);
            nearest = std::min(nearest, distance);
            farthest = std::max(farthest, distance);
        }
        EXPECT_GT(farthest - nearest, 0.8 * width) << "the points are spread over the ring's whole width";
    }
}

TEST_F(hw_ship_mining, an_unexpected_mode_of_a_miner_is_logged_once) {
    const Own_folder folder;
    const Error_log log;
    miner->mode = HWSH_ENDED;
    for (int tick = 0; tick < 3; ++tick) hwshmv_move_ship_purpose(*miner);
    EXPECT_EQ(miner->mode, HWSH_FLYING_TO);
    const std::string text = log.text();
    EXPECT_NE(text.find("UNKNOWN MODE"), text.npos);
    EXPECT_EQ(text.find("UNKNOWN MODE"), text.rfind("UNKNOWN MODE"));
}
