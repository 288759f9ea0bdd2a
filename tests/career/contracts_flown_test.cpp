// Contracts of the Navy, flown by the pilot with keys and mouse. Only the start is set, and nobody attacks
// him: a fight that could be lost would make these depend on every random draw.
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
    static constexpr int32_t POINTS = 59;  // one short of a Lieutenant's
    MIT_mission contract;

    // Waits at Earth until such a contract is offered, takes it, and jumps to its star.
    void set_out(uint32_t type, const Offer_test& suits = scene_suits_any) {
        constexpr int FUEL = 12;
        hwshin_incidents_off = true;
        op_user_options.passive_aliens = op_user_options.passive_pirates = 1;
        pilot_expect(scene_enter_earth_dock(), "begin at Earth");
        mi_find_employment(player, MI_NAVY)[MI_POINTS] = POINTS;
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

    template <typename Steps>
    static void fly(Steps steps) {
        try {
            steps();
        } catch (const Pilot_stuck& stuck) {
            ADD_FAILURE() << "he failed to " << stuck.why;
        }
        pilot_let_go();
        EXPECT_THAT(scene_list_errors(), testing::IsEmpty());
    }
};

TEST_F(contracts_flown, a_rescue_with_a_load_on_the_way_home_brings_pay_and_promotion) {
    fly([&] {
        set_out(MI_RESCUE,
                [](const MIT_mission& offer) { return offer.targets[0].format == HWSH_HUMAN_FIGHTER; });
        const int slot = mi_accepted()[0].targets[0].ship_index;
        pilot_fly_to(TG_SHIP, slot);
        pilot_until("take the ship in tow", 10'000, [&] {
            pilot_catch(hwsh_ships[slot]);
            return hwshsv_is_towing(player);
        });
        pilot_let_go();
        pilot_save();
        pilot_load();
        pilot_approach_station(tgls_stations.targets[0].index, 1.6);
        const int32_t cash = player.cash;
        pilot_press(SDL_SCANCODE_RIGHTBRACKET);
        pilot_until("hand the ship in", 5'000, [] { return mi_accepted().empty(); });
        EXPECT_GE(player.cash, cash + contract.reward);
        EXPECT_EQ(mi_find_employment(player, MI_NAVY)[MI_POINTS], POINTS + contract.points);
        EXPECT_STREQ(scene_det_last_subject(), "Promotion");
    });
}

TEST_F(contracts_flown, he_finds_both_stars_that_are_called_61_cygni) {
    fly([&] {
        for (const int hip : {104'214, 104'217}) {
            in_restart_game();
            hwshin_incidents_off = true;
            pilot_expect(scene_enter_earth_dock(), "begin at Earth");
            const int star = scene_find_star(hip);
            player.commodities[EC_DEUTERIUM] = gl_det_jump_fuel(star);
            pilot_launch();
            pilot_jump(star);
        }
    });
}

TEST_F(contracts_flown, a_squadron_is_there_after_a_load_and_obeys_the_console) {
    const auto count_flying_to_station = [] {
        return std::ranges::count_if(
            std::span(hwshsql_squadron_ships, size_t(hwshsql_squadron_count)),
            [](const HWSHSQLT_squadron_ship& e) { return hwsh_ships[e.ship_index].mode == HWSH_FLYING_TO; });
    };
    fly([&] {
        set_out(MI_PURGE);
        pilot_save();
        pilot_load();
        EXPECT_EQ(hwshsql_squadron_count, int(contract.target_count));
        pilot_order_squadron(PILOT_REPAIR);
        EXPECT_EQ(count_flying_to_station(), contract.target_count);
        pilot_order_squadron(PILOT_RENDEZVOUS);
        EXPECT_EQ(count_flying_to_station(), 0);
    });
}

}  // namespace
