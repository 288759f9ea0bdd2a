// Miners far from the player and beside him.
#include "ships/roles/hw_ship_mining.h"

#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "player/navigation.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "support/files.h"
#include "support/own_folder.h"
#include "support/ring.h"

struct hw_ship_mining : In_ring {
    // Sol as a jump finds it, but with no other ship than one of Saturn's miners. Its hold is empty.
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
        scene_fly_beside(3);
    }
    ECT_market& market() { return hwst_stations[miner->order_a_id].market; }
    int ore() { return miner->commodities[EC_FERROUS_METALS] + miner->commodities[EC_STRATEGIC_METALS]; }
    bool run_until(uint8_t mode, int ticks) {
        while (miner->mode != mode && ticks--) hwshmv_move_system_ships();
        return miner->mode == mode;
    }
    // It has just arrived, so far from the player in the ring.
    void arrive_in_ring(float distance) {
        scene_fly_beside(SATURN_BODY);
        scene_hold_in_ring(*saturn, place);
        nv_centre_origin();
        scene_stay_in_ring(*saturn, place);
        hwshdk_release_bay(*miner);
        miner->object->position =
            mt_add_vector(player().object->position, player().object->heading, distance);
        miner->mode = HWSH_MINE_APPROACHING;
        miner->leg = 1;
        miner->speed = miner->player_distance = 0;
    }
    HWSHT_ship* miner = nullptr;
};

TEST_F(hw_ship_mining, far_away_it_fills_its_hold_by_chance_and_sells_just_that_when_it_leaves_again) {
    const auto stock = [this] {
        return market().items[EC_FERROUS_METALS].stock + market().items[EC_STRATEGIC_METALS].stock;
    };
    ASSERT_TRUE(run_until(HWSH_MINE_PROSPECTING, 100'000));
    EXPECT_EQ(ore(), 0);
    EXPECT_LT(frrg_det_band_distance(*saturn, miner->object->position), saturn->ring_outer / 2);
    ASSERT_TRUE(run_until(HWSH_FLYING_TO, 100'000));
    EXPECT_TRUE(hwshmn_det_hold_full(*miner));
    EXPECT_LE(miner->cargo_mass, int(miner->ship.cargo_capacity));
    const auto expected = stock() + ore();
    ASSERT_TRUE(run_until(HWSH_DOCK_WAITING, 100'000));
    ASSERT_TRUE(run_until(HWSH_FLYING_TO, 100'000));
    EXPECT_EQ(stock(), expected);
    EXPECT_EQ(ore(), 0);
    EXPECT_EQ(miner->dest_id, SATURN_BODY);
}

TEST_F(hw_ship_mining, beside_the_player_it_keeps_its_rock_fires_and_gathers) {
    arrive_in_ring(3'000);
    scene_run_frames(2);
    const FRRGT_identity rock = miner->asteroid;
    ASSERT_TRUE(frrg_find_asteroid(rock));
    scene_stay_in_ring(*saturn, {0.3, 33, 0});  // other faces: its rock has another number now
    scene_stay_in_ring(*saturn, place);
    EXPECT_EQ(miner->asteroid, rock);

    ASSERT_TRUE(run_until(HWSH_MINE_WORKING, 5'000));
    const int32_t before = miner->cargo_mass;
    for (int frame = 0; frame < 3'000 && miner->cargo_mass == before; ++frame) scene_run_frames(1);
    EXPECT_GT(miner->cargo_mass, before);
    EXPECT_TRUE(!frrg_find_asteroid(rock) || frrg_find_asteroid(rock)->damage > 0);
}

TEST_F(hw_ship_mining, out_of_his_scanners_it_wears_its_rock_away_unseen_and_takes_the_next) {
    arrive_in_ring(60'000);
    ASSERT_TRUE(run_until(HWSH_MINE_WORKING, 10'000));
    const FRRGT_identity rock = miner->asteroid;
    frrg_find_asteroid(rock)->strength = 1;
    ASSERT_TRUE(run_until(HWSH_MINE_APPROACHING, 100));
    EXPECT_FALSE(frrg_find_asteroid(rock));
    EXPECT_LE(count_fragments(), 4);
    hwshmv_move_system_ships();
    EXPECT_TRUE(frrg_find_asteroid(miner->asteroid));

    fr_leave_fractal();
    EXPECT_TRUE(run_until(HWSH_MINE_PROSPECTING, 1));
}

TEST_F(hw_ship_mining, an_unknown_mode_is_logged_once) {
    const Own_folder folder;
    const Error_log log;
    miner->mode = HWSH_ENDED;
    for (int tick = 0; tick < 3; ++tick) hwshmv_move_ship_purpose(*miner);
    EXPECT_EQ(miner->mode, HWSH_FLYING_TO);
    const std::string text = log.text();
    EXPECT_NE(text.find("UNKNOWN MODE"), text.npos);
    EXPECT_EQ(text.find("UNKNOWN MODE"), text.rfind("UNKNOWN MODE"));
}
