// The ships that a system has when the player enters it.
#include "galaxy/population.h"

#include <gtest/gtest.h>

#include "frame/init_options.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/command_results.h"
#include "scenes/game.h"
#include "scenes/patience.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_station.h"
#include "support/contracts.h"

struct population : testing::Test {
    static void SetUpTestSuite() {
        d3d_no_window = in_default_settings = true;
        scene_start_game(320, 240);
    }
    // All ship slots but the player's.
    static std::span<HWSHT_ship> others() { return {hwsh_ships + 1, HWSH_MAX_SHIPS - 1}; }
};

// Traders, miners and ships for sale belong to a station. In the record of a ship, order A is this home
// station, and order B is the ship's destination. About half of the traders and miners are just arriving; all
// other ships are docked.
TEST_F(population, stations_have_their_traders_miners_and_ships_for_sale) {
    for (const int hip : {0, 53740}) {  // stars of a human and an alien system
        SCOPED_TRACE(hip);
        scene_visit_system(gldb_find_hip_id(hip));
        std::map<std::pair<int, int>, int> at_home;  // ships by home station and purpose
        int working = 0, arriving = 0;
        for (const HWSHT_ship& ship : others()) {
            if (!ship.object || hwsh_is_fighting(ship.purpose)) continue;
            SCOPED_TRACE(ship.index);
            const HWSTT_station& home = hwst_stations[ship.order_a_id];
            EXPECT_LE((++at_home[{ship.order_a_id, ship.purpose}]), 8);
            if (ship.format != HWSH_LARGE_FREIGHTER) {  // the large freighters of both races have this format
                EXPECT_EQ(ship.format >= HWSH_ALIEN_FREIGHTER, hip != 0);
            }
            switch (ship.purpose) {
                case HWSH_SYSTEM_TRADE: EXPECT_NE(ship.order_b_id, ship.order_a_id); break;
                case HWSH_LOCAL_TRADE:
                    // The destination (order B) is a city: the high 16 bits of its id are the city's index.
                    EXPECT_LT(ship.order_b_id >> 16, pl_planets[home.planet].city_count);
                    break;
                case HWSH_MINING: EXPECT_TRUE(pl_planets[ship.order_b_id].ring); break;
                default: EXPECT_EQ(ship.mode, HWSH_DOCKED) << "for sale";
            }
            working += ship.purpose != HWSH_FOR_SALE;
            arriving += ship.mode == HWSH_JUMPING_IN;
            if (ship.mode == HWSH_DOCKED)
                EXPECT_EQ(home.bays[ship.bay].ship, int(ship.index));
            else
                EXPECT_EQ(ship.station, -1);
        }
        EXPECT_GT(working, 10);
        EXPECT_NEAR(arriving, working / 2, working / 4);
        EXPECT_EQ(int(sl_sys_ship_counts[HWSH_ROLE_LOCAL_TRADE]),
                  hwsh_count_ships_by_purpose(HWSH_LOCAL_TRADE));
    }
}

// Each docked ship must have its cockpit at the centre of its docking bay. Far from the zero point of the
// world, positions aren't precise enough for this. So when the player docks at Neptune, the game must move
// the zero point there.
TEST_F(population, docked_ships_stand_in_their_bays_even_at_neptune) {
    scene_visit_system(gl_sol_index);
    constexpr int NEPTUNE = 8;
    const int slot = pl_planets[NEPTUNE].station_slot;
    ASSERT_EQ(hwshdk_dock_player(slot), SC_SUCCESS);
    int docked = 0;
    for (const HWSTT_bay& bay : hwst_stations[slot].bays) {
        if (bay.ship == -1) continue;
        const HWSHT_ship& ship = hwsh_ships[bay.ship];
        // The cockpit is dock_point.z ahead of the ship's centre.
        const MTT_vector cockpit = hwsh_det_world_point(ship, {0, 0, ship.ship.dock_point.z});
        EXPECT_LT(mt_det_distance(cockpit, bay.point), 1);
        ++docked;
    }
    EXPECT_GT(docked, 2);
}

// System traders fly from station to station, and are always large freighters: without a design for large
// freighters, there are no system traders. Local traders fly between a station and its cities, and are
// smaller. All ships are in an array, the pool. When the pool is full, no ship is made at all.
TEST_F(population, a_full_pool_or_missing_ship_designs_mean_fewer_ships) {
    scene_visit_system(gl_sol_index);
    scene_remove_other_ships();
    hwsh_ship_database->counts[0] = 0;  // number of designs for large freighters
    sl_create_sys_ships();
    EXPECT_EQ(sl_sys_ship_counts[HWSH_ROLE_SYSTEM_TRADE], 0u);
    EXPECT_GT(sl_sys_ship_counts[HWSH_ROLE_LOCAL_TRADE], 0u);
    scene_repeat_until(  // adds ships until the pool is full
        [] { return hwsh_generate_ship(nullptr, HWSH_HUMAN_FIGHTER, HWSH_ANY_DESIGN, 0, nullptr) < 0; });
    sl_create_sys_ships();
    for (const uint32_t count : sl_sys_ship_counts) EXPECT_EQ(count, 0u);
}

// A purge is a contract to rid a system of the navy's enemies. Warships of humans and aliens come only to
// systems at least 20 parsecs from Sol.
TEST_F(population, a_purge_contract_brings_raiders_but_no_warships_to_sol) {
    scene_visit_system(gl_sol_index);
    MIT_mission& purge = accept(MI_PURGE);
    purge.employer = MI_NAVY;
    purge.dest_star = gl_sol_index;
    for (int visit = 0; visit < 6; ++visit) {  // each with other random ships
        scene_remove_other_ships();
        mt_seed_random(visit);
        sl_create_sys_ships();
        EXPECT_GT(sl_sys_ship_counts[HWSH_ROLE_RAIDER], 0u);
        EXPECT_EQ(hwsh_count_ships_by_purpose(HWSH_NAVY_WARSHIP), 0);
        EXPECT_EQ(hwsh_count_ships_by_purpose(HWSH_ALIEN_NAVY_WARSHIP_RAID), 0);
    }
    forget_career();
}

// A system has levels from 0 to 5 for crime, raiders, navy and police. They decide how many ships each force
// may have: 30 at level 3, 60 at level 5. The raider level counts for alien raiders and for the alien navy.
TEST_F(population, pirates_and_navies_have_fewer_ships_outside_their_own_space) {
    sl_system_levels.crime_level = sl_system_levels.raider_level = 5;
    sl_system_levels.navy_level = sl_system_levels.police_level = 3;
    const auto quotas = [](int race) {
        sl_system_race = race;
        return std::vector{sl_det_pirate_count(), sl_det_alien_raider_count(), sl_det_navy_count(),
                           sl_det_alien_navy_count(), sl_det_police_count()};
    };
    // Expected ships of pirates, alien raiders, human navy, alien navy and police
    EXPECT_EQ(quotas(SL_HUMAN), (std::vector<uint32_t>{60, 60, 30, 30, 30}))
        << "the alien navy has half of its 60 ships";
    EXPECT_EQ(quotas(SL_UNOWNED), (std::vector<uint32_t>{30, 60, 15, 60, 30}))
        << "pirates and the human navy have half of their 60 and 30 ships";
}
