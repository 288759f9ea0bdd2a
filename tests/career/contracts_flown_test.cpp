// Contracts of the Navy, from the offer to the pay, with keys and mouse alone (scenes/pilot.h). No ship
// attacks the player: whether a fight is won would depend on random numbers.
#include "base/clock.h"
#include "career/contracts/employment.h"
#include "career/contracts/mission.h"
#include "dock/dock.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "scenes/contracts.h"
#include "scenes/dock.h"
#include "scenes/galaxy.h"
#include "scenes/pilot.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "starmap/galactic_map.h"
#include "support/saves.h"

namespace {

struct contracts_flown : Saves {
    static constexpr int32_t POINTS_AT_START = 59;  // one more point makes the player a Lieutenant
    MIT_mission contract;                           // the contract that the player has accepted

    // Waits at Earth until a contract of this type is offered for which `suits` returns true, accepts it, and
    // jumps to its star.
    void accept_and_jump(uint32_t type, const Offer_test& suits = scene_suits_any) {
        constexpr int FUEL = 12;  // tons
        hwshin_incidents_off = true;
        op_user_options.passive_aliens = op_user_options.passive_pirates = 1;
        pilot_expect(scene_enter_earth_dock(), "begin at Earth");
        mi_find_employment(player, MI_NAVY)[MI_POINTS] = POINTS_AT_START;
        player.commodities[EC_DEUTERIUM] = FUEL;
        const auto is_wanted = [&suits](const MIT_mission& offer) {
            return offer.employer == MI_NAVY && offer.origin_planet == dc_docked_planet && suits(offer) &&
                   offer.dest_star != sl_cur_star_id && gl_det_jump_fuel(offer.dest_star) <= FUEL;
        };
        contract = scene_await_offer(type, is_wanted);
        dc_init_dock_screen();

        pilot_accept(contract);
        pilot_launch();
        pilot_jump(contract.dest_star);
    }

    // Calls `steps`, which plays with keys and mouse. Fails the test if the player gets stuck at a step, or
    // if the game has logged an error.
    template <typename Steps>
    static void fly(Steps steps) {
        try {
            steps();
        } catch (const Pilot_stuck& stuck) {
            ADD_FAILURE() << "the player failed to " << stuck.why;
        }
        pilot_let_go();
        EXPECT_THAT(scene_list_errors(), testing::IsEmpty());
    }
};

// The player tows a disabled ship to a station, and saves and loads the game on the way. The points for this
// contract bring the next rank.
TEST_F(contracts_flown, a_rescue_brings_pay_and_promotion_also_after_loading_a_game) {
    fly([&] {
        const auto is_small_enough_to_tow = [](const MIT_mission& offer) {
            return offer.targets[0].format == HWSH_HUMAN_FIGHTER;
        };
        accept_and_jump(MI_RESCUE, is_small_enough_to_tow);
        const int slot = mi_accepted()[0].targets[0].ship_index;
        pilot_fly_to(TG_SHIP, slot);
        pilot_until("take the ship in tow", 10'000, [&] {
            pilot_catch(hwsh_ships[slot]);
            return hwshsv_is_towing(player);
        });
        pilot_let_go();  // releases keys and mouse; the tractor beam still holds the ship
        pilot_save();
        pilot_load();
        // When the tractor beam lets go of the ship so near to the station, the ship docks there.
        constexpr double STATION_RADII = 1.6;
        pilot_approach_station(tgls_stations.targets[0].index, STATION_RADII);
        const int32_t cash = player.cash;
        pilot_press(SDL_SCANCODE_RIGHTBRACKET);  // switches the tractor beam off
        pilot_until("hand the ship in", 5'000, [] { return mi_accepted().empty(); });
        EXPECT_GE(player.cash, cash + contract.reward);
        EXPECT_EQ(mi_find_employment(player, MI_NAVY)[MI_POINTS], POINTS_AT_START + contract.points);
        EXPECT_STREQ(scene_det_last_subject(), "Promotion");
    });
}

// Two stars are called 61 Cygni. pilot_jump finds a star as a player does, by typing into a field of the
// galactic map: the star's name or, if another star has the same name, its Hipparcos number.
TEST_F(contracts_flown, both_stars_with_the_name_61_cygni_can_be_found) {
    fly([&] {
        for (const int hip : {104'214, 104'217}) {  // Hipparcos numbers of the two stars
            in_restart_game();
            hwshin_incidents_off = true;
            pilot_expect(scene_enter_earth_dock(), "begin at Earth");
            const int star = scene_find_star(hip);
            player.commodities[EC_DEUTERIUM] = gl_det_jump_fuel(star);  // just enough to get there
            pilot_launch();
            pilot_jump(star);  // fails the test if the map doesn't find this star
        }
    });
}

// The player has a purge, a contract to rid a system of pirates. For this fight, the employer lends the
// player a squadron. The command REPAIR sends the squadron to a station, RENDEZVOUS calls it back.
TEST_F(contracts_flown, a_squadron_still_obeys_after_loading_a_game) {
    const auto count_flying_to_station = [] {
        return std::ranges::count_if(
            std::span(hwshsql_squadron_ships, size_t(hwshsql_squadron_count)),
            [](const HWSHSQLT_squadron_ship& s) { return hwsh_ships[s.ship_index].mode == HWSH_FLYING_TO; });
    };
    fly([&] {
        accept_and_jump(MI_PURGE);
        // For a contract of type MI_PURGE, target_count is the number of ships that the employer lends.
        const int lent_ships = int(contract.target_count);
        pilot_save();
        pilot_load();
        EXPECT_EQ(hwshsql_squadron_count, lent_ships);
        pilot_order_squadron(PILOT_REPAIR);
        EXPECT_EQ(count_flying_to_station(), lent_ships);
        pilot_order_squadron(PILOT_RENDEZVOUS);
        EXPECT_EQ(count_flying_to_station(), 0);
    });
}

}  // namespace
