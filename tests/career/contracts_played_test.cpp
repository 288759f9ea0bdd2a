// Contracts that are fulfilled by playing. The tests never call the functions that report an event to the
// contracts: the game must notice by itself what has happened.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/options.h"
#include "dock/dock.h"
#include "galaxy/population.h"
#include "player/command_results.h"
#include "player/navigation.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "scenes/cities.h"
#include "scenes/controls.h"
#include "scenes/dock.h"
#include "scenes/ground.h"
#include "scenes/hand.h"
#include "scenes/roles.h"
#include "scenes/traffic.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "starmap/galactic_map.h"
#include "support/contracts.h"
#include "surface/fractal.h"
#include "weapons/guns/guns.h"
#include "world/world.h"

using testing::HasSubstr;

struct contracts_played : testing::Test {
    static constexpr int FIRST_PLANET = 1;  // body number
    Hand hand{main_step};
    void SetUp() override {
        new_career();
        op_user_options.passive_aliens = op_user_options.passive_pirates = 1;
    }
    static HWSHT_ship& player() { return hwsh_player(); }

    // Lets the world move, without pictures, until `holds` returns true. Returns false if `holds` is still
    // false after this number of ticks.
    template <typename Condition>
    static bool within(int ticks, Condition holds) {
        for (; ticks > 0 && !holds(); --ticks) {
            sc_move_objects();
            tgls_build_target_lists();
            nv_det_local_planet();
        }
        return holds();
    }
    static void pass(int ticks) {
        within(ticks, [] { return false; });
    }
    // Returns whether the player steers the ship: it isn't docking, jumping or flown by the autopilot.
    static bool player_steers() { return player().mode == HWSH_BY_HAND; }
    // Lets the player's ship arrive after a jump, until the player can steer it. Returns false if that takes
    // too long.
    static bool finish_jump() { return within(500, player_steers); }
    static bool has_ended() { return miwn_user_mission_count == 0; }

    static int find_station() {  // returns the slot of the first station
        return int(
            std::ranges::find(hwst_stations, hwst_stations + HWST_MAX_STATIONS, 1, &HWSTT_station::in_use) -
            hwst_stations);
    }
    // Removes all ships except the player's and those that belong to this contract.
    static void keep_only_ships_of(int contract) {
        hwshin_incidents_off = true;
        for (HWSHT_ship& ship : std::span(hwsh_ships + 1, HWSH_MAX_SHIPS - 1))
            if (ship.object && ship.mission_id != contract) hw_delete_ship(ship);
    }
    void click(WNT_win& win, int component) {
        int x, y;
        ASSERT_TRUE(scene_reach_control(win, 0, component, x, y));
        hand.click(x, y);
    }
    void click_row(WNT_win& win, int row) {  // selects a row of the window's list
        const WNT_pane& pane = win.panes[0];
        const WNT_component& list = pane.components[10];
        hand.click(win.x + pane.x + list.x + 20, win.y + pane.y + list.y + row * wn_char_height + 5);
    }
    // Accepts the first offer of this type that leads to another star and for which `suits` returns true, and
    // jumps to that star.
    static MIT_mission accept_and_jump(uint32_t type, const Offer_test& suits = scene_suits_any) {
        const MIT_mission& offer = scene_await_offer(type, [&suits](const MIT_mission& each) {
            return each.dest_star != sl_cur_star_id && suits(each);
        });
        return *scene_start_contract(offer.id);
    }
    // Puts the wreck directly below the player's ship, and switches on the tractor beam, which then holds it.
    void take_in_tow(HWSHT_ship& wreck) {
        wreck.object->position = hwsh_det_world_point(player(), {0, wreck.radius + player().radius, 0});
        pass(25);
        hand.key(SDL_SCANCODE_LEFTBRACKET);
        ASSERT_EQ(wreck.mode, HWSH_TOWED) << scene_list_error(*scwn_error_win);
    }
    void jump_to(int star) {
        gl_sel_star = star;
        hand.key(SDL_SCANCODE_W);
        ASSERT_TRUE(within(1'000, [star] { return sl_cur_star_id == star && player_steers(); }));
    }
};

TEST_F(contracts_played, a_beginner_can_deliver_documents) {
    constexpr int EARTH = 3;    // body number
    constexpr int ACCEPT = 12;  // control number of a button in the window of the police
    const int delivery = scene_await_offer(MI_DELIVER, [](const MIT_mission& offer) {
                             return offer.employer == MI_POLICE && offer.origin_planet == EARTH &&
                                    offer.dest_star != sl_cur_star_id && scene_leads_to_station(offer);
                         }).id;
    ASSERT_TRUE(scene_enter_earth_dock());
    hand.key(SDL_SCANCODE_P);  // opens the window with the offers of the police
    // Looks for the delivery in the list of offers. Also tries to accept each offer that needs a rank: a
    // beginner has none, and is refused.
    const WNT_component& offers = dc_pol_miss_win->panes[0].components[10];
    int delivery_row = -1;
    for (int row = 0; row < offers.row_count; ++row) {
        if (offers.rows[row].value == delivery) delivery_row = row;
        if (mi_find_system_mission(offers.rows[row].value)->required_rank == 0) continue;
        click_row(*dc_pol_miss_win, row);
        click(*dc_pol_miss_win, ACCEPT);
        EXPECT_EQ(scene_list_error(*dc_error_win), "error\tYou have not attained sufficient rank\n");
        dc_error_win->hidden = 1;
    }
    click_row(*dc_pol_miss_win, delivery_row);
    EXPECT_THAT(dc_pol_miss_win->panes[1].text, HasSubstr("00/00/0000 00:00:00\nFrom : Police"));
    click(*dc_pol_miss_win, ACCEPT);
    ASSERT_EQ(miwn_user_mission_count, 1);
    const MIT_mission contract = mi_accepted()[0];
    ASSERT_EQ(contract.id, delivery);
    const int fuel = gl_det_jump_fuel(contract.dest_star);

    hand.key(SDL_SCANCODE_S);  // opens the stock exchange, which sells fuel
    int x, y;
    ASSERT_TRUE(scene_reach_control(*dc_stock_win, 1, EC_DEUTERIUM, x, y));
    // The third arrow from the right orders one more unit. This point lies 5 pixels inside that arrow.
    constexpr int ARROW_WIDTH = 14;
    const int right_edge = x + dc_stock_win->panes[1].components[EC_DEUTERIUM].width / 2;
    const int one_more = right_edge - (2 * ARROW_WIDTH + 5);
    for (int i = 0; i < fuel; ++i) hand.click(one_more, y);
    ASSERT_EQ(player().commodities[EC_DEUTERIUM], fuel);
    const int32_t cash = player().cash;
    hand.key(SDL_SCANCODE_U);  // launches the ship
    ASSERT_TRUE(within(5'000, player_steers));
    jump_to(contract.dest_star);

    keep_only_ships_of(contract.id);
    const int station = pl_planets[contract.dest_planet].station_slot;
    ASSERT_NE(station, -1);
    for (int i = 0; i < HWST_MAX_STATIONS && (tg_target_type != TG_STATION || tg_target_station != station);
         ++i)
        hand.key(SDL_SCANCODE_S);  // selects the next station as the target
    ASSERT_EQ(tg_target_station, station);
    hand.key(SDL_SCANCODE_A);  // starts the autopilot
    ASSERT_EQ(player().mode, HWSH_FLYING_TO);
    ASSERT_TRUE(within(20'000, player_steers));
    const HWSTT_station& port = hwst_stations[station];
    // Flies on until the ship is near enough to dock.
    constexpr double NEAR_ENOUGH = 1.7;  // radii of the station, from its centre; the limit is 1.8
    ASSERT_TRUE(within(2'000, [&] {
        return player().near_station_distance < NEAR_ENOUGH * port.radius && player().near_station == station;
    }));
    hand.key(SDL_SCANCODE_D);  // docks
    ASSERT_TRUE(within(5'000, [] { return player().mode == HWSH_DOCKED; }))
        << scene_list_error(*scwn_error_win);
    hand.key(SDL_SCANCODE_M);   // opens the messages
    click_row(*dc_msg_win, 0);  // the newest message
    EXPECT_THAT(mg_current_text, HasSubstr("Document delivered - Contract Complete"));
    EXPECT_EQ(player().cash, cash + contract.reward);
    EXPECT_EQ(record_of(contract)[MI_POINTS], 1);
}

// Points for destroying or rescuing a ship in human space. A rescue elsewhere brings 3 points.
constexpr int POINTS_IN_HUMAN_SPACE = 2;

// Returns whether the ship that the player must destroy or rescue is a fighter in human space. A fighter is
// small enough for the player's first ship, which has weak guns and can't tow a large wreck.
static bool is_fighter_in_human_space(const MIT_mission& offer) {
    return offer.targets[0].format == HWSH_HUMAN_FIGHTER && offer.points == POINTS_IN_HUMAN_SPACE;
}

TEST_F(contracts_played, shooting_down_a_wanted_ship_fulfils_the_contract) {
    const MIT_mission contract = accept_and_jump(MI_DESTROY_SHIP, is_fighter_in_human_space);
    keep_only_ships_of(contract.id);
    HWSHT_ship& wanted = hwsh_ships[contract.targets[0].ship_index];
    ASSERT_TRUE(within(500, [&] { return wanted.mode != HWSH_JUMPING_IN; }));
    scene_fly_beside(FIRST_PLANET);
    wanted.mode = HWSH_PATROL_CRUISING;  // otherwise the ship would fly away at light speed
    scene_damage_ship(wanted, 90);       // 90 % damage, as the player's first guns are weak
    constexpr int AHEAD = 400;           // units from the player's ship to the wanted one
    EXPECT_TRUE(within(20'000, [&] {
        if (has_ended()) return true;
        wanted.object->position = hwsh_det_world_point(player(), {0, 0, AHEAD});
        wanted.speed = 0;
        wanted.shield = 0;
        player().aim_distance = AHEAD;
        player().gun_heat = 0;
        hwgn_fire_ship_guns(player());
        return false;
    }));
    EXPECT_EQ(record_of(contract)[MI_POINTS], POINTS_IN_HUMAN_SPACE);
    EXPECT_THAT(newest_message(), HasSubstr("Target Destroyed - Contract Complete"));
}

// The contract asks to rescue a disabled ship, which drifts in the system of another star.
TEST_F(contracts_played, a_disabled_ship_can_be_towed_home_through_a_jump) {
    const MIT_mission contract = accept_and_jump(MI_RESCUE, is_fighter_in_human_space);
    keep_only_ships_of(contract.id);
    HWSHT_ship& wreck = hwsh_ships[contract.targets[0].ship_index];
    EXPECT_GT(wreck.damage_total, 0u);
    ASSERT_TRUE(finish_jump());
    pass(50);
    ASSERT_TRUE(hwshsv_is_adrift(wreck))
        << "the game deletes distant wrecks, but not those that belong to a contract";
    take_in_tow(wreck);

    player().commodities[EC_DEUTERIUM] = 10;  // fuel for the jump
    jump_to(gl_sol_index);
    ASSERT_EQ(scene_count_contract_ships(contract.id), 1) << "the wreck has come along";
    keep_only_ships_of(contract.id);

    constexpr int STATION = 1;  // slot
    // Near enough for the released wreck to dock: up to 1.8 radii of the station from its centre
    scene_stand_at_station(STATION, {0, 0, -1.6f});
    pass(25);
    hand.key(SDL_SCANCODE_RIGHTBRACKET);  // releases the wreck
    ASSERT_TRUE(within(6'000, has_ended)) << int(wreck.mode);
    EXPECT_THAT(newest_message(), HasSubstr("Spacecraft Rescued - Contract Complete"));
    EXPECT_EQ(record_of(contract)[MI_POINTS], POINTS_IN_HUMAN_SPACE);
}

// The contract asks to rescue a disabled ship. An alien raider tows this wreck away before the player does.
TEST_F(contracts_played, a_rescue_ends_if_an_alien_raider_captures_the_ship) {
    const MIT_mission contract = accept_and_jump(MI_RESCUE, is_fighter_in_human_space);
    keep_only_ships_of(contract.id);
    HWSHT_ship& wreck = hwsh_ships[contract.targets[0].ship_index];
    ASSERT_TRUE(finish_jump());
    scene_fly_beside(FIRST_PLANET);
    wreck.object->position = hwsh_det_world_point(player(), {0, 0, 5'000});
    constexpr int WEAPON_GRADE = 3;  // how well the raider is armed, from 0 to 5
    HWSHT_ship& raider =
        hwsh_ships[hwsh_generate_ship(nullptr, wreck.format, wreck.design, WEAPON_GRADE, nullptr)];
    hwshin_set_armed_purpose(raider, HWSH_RAIDER);
    raider.object->position = wreck.object->position + MTT_vector{4'000, 0, 0};
    hwshsv_start_salvage(raider, wreck);
    ASSERT_TRUE(within(5'000, [&] { return !wreck.object; }))  // the raider has left with the wreck
        << int(raider.mode);
    EXPECT_TRUE(has_ended());
    EXPECT_THAT(newest_message(), HasSubstr("Spacecraft Captured by Aliens - Contract Cancelled"));
}

// A purge is a contract to rid a star system of pirates. The employer lends the player a squadron for it.
// Here the squadron attacks a pirate, and one of its ships hands the pirate's wreck in at a station.
TEST_F(contracts_played, the_squadron_of_a_purge_arrives_fights_and_leaves) {
    const MIT_mission contract =
        accept_and_jump(MI_PURGE, [](const MIT_mission& offer) { return offer.employer == MI_POLICE; });
    EXPECT_EQ(sl_system_levels.crime_level, 5) << "the worst level, so that enough pirates keep coming";
    EXPECT_GT(hwsh_count_ships_by_purpose(HWSH_PIRATE), 5);
    ASSERT_EQ(hwshsql_squadron_count, int(contract.target_count));
    keep_only_ships_of(contract.id);
    // Returns whether `holds` is true for each ship of the squadron. These are the contract's "targets".
    const auto all_lent = [&contract](auto holds) {
        return std::ranges::all_of(
            std::span(contract.targets, contract.target_count),
            [&](const MIT_mission_target& t) { return holds(hwsh_ships[t.ship_index]); });
    };
    ASSERT_TRUE(
        within(5'000, [&] { return all_lent([](auto& s) { return s.mode == HWSH_FORMATION_HOLDING; }); }));

    HWSHT_ship& pirate = *scene_add_role("Swift", HWSH_PIRATE, hwsh_det_world_point(player(), {0, 0, 5'000}));
    pirate.mode = HWSH_PATROL_CRUISING;  // otherwise the pirate would fly away at light speed
    pirate.dest_point = {0, 1e6f, 0};
    // The contract ends when fewer than five pirates are left. Six more pirates, far away, let it go on after
    // the first one is captured.
    std::vector<HWSHT_ship*> others;
    for (int i = 1; i <= 6; ++i)
        others.push_back(scene_add_role("Swift", HWSH_PIRATE, {0, 1e8f * float(i), 0}));
    const int32_t cash = player().cash;
    EXPECT_TRUE(all_lent([&](HWSHT_ship& s) { return hwshsql_order_attack(s, pirate); }));
    ASSERT_TRUE(within(10'000, [&] { return pirate.damage_total > 0; }));
    for (int i = 0; i < hwshsql_squadron_count; ++i)
        hwshsql_order_form_up(hwsh_ships[contract.targets[i].ship_index]);
    scene_disable_ship(pirate);
    HWSHT_ship& tug = hwsh_ships[contract.targets[0].ship_index];
    const HWSTT_station& port = hwst_stations[find_station()];
    scene_stand_at_station(find_station(), {0, 0, -3});
    // Puts the wreck at the station, as if the tug had towed it there.
    pirate.object->position = port.position + MTT_vector{1.2f * port.radius, 0, 0};
    pirate.order_a_id = int32_t(tug.index);
    ASSERT_TRUE(within(200, [] { return has_ended() || mi_accepted()[0].captured; })) << int(pirate.mode);
    ASSERT_FALSE(has_ended());

    // Removes one of the six pirates. Then a ship of the squadron destroys another. The contract is
    // fulfilled, because fewer than five are left.
    hw_delete_ship(*others[0]);
    pass(1);  // counts the pirates again
    hwshdm_destroy_all_components(*others[1], &tug);
    EXPECT_GE(player().cash, cash + contract.reward);
    EXPECT_EQ(record_of(contract)[MI_POINTS], 4);
    EXPECT_TRUE(within(2'000, [&] { return all_lent([](auto& s) { return !s.object; }); }));
}

// The player arrives with the squadron, docks for a while and launches again. No ship may aim at the player.
TEST_F(contracts_played, the_squadron_of_a_purge_never_attacks_the_player) {
    const MIT_mission contract = accept_and_jump(MI_PURGE);
    keep_only_ships_of(contract.id);
    const auto is_player_a_target = [] {  // whether any ship aims at the player
        return std::ranges::any_of(hwsh_all_slots(),
                                   [](const HWSHT_ship& s) { return s.object && s.target == &player(); });
    };
    ASSERT_TRUE(finish_jump());
    EXPECT_FALSE(is_player_a_target());
    // Places the player's ship 1.7 radii of the station from its centre. The limit for docking is 1.8 radii.
    scene_stand_at_station(find_station(), {0, 0, -1.7f});
    pass(5);
    ASSERT_EQ(hwshdk_request_docking(player()), SC_SUCCESS);
    ASSERT_TRUE(within(5'000, [] { return player().mode == HWSH_DOCKED; }));
    pass(1'000);
    hwshdk_launch_ship(player());
    ASSERT_TRUE(within(1'000, player_steers));
    EXPECT_FALSE(within(2'000, is_player_a_target));
}

// One ship of the squadron is disabled. The player tows it to another star and back, and then to a station.
TEST_F(contracts_played, a_station_repairs_a_ship_of_the_squadron_and_the_ship_serves_again) {
    const MIT_mission contract = accept_and_jump(MI_PURGE, [](const MIT_mission& offer) {
        return offer.targets[0].format == HWSH_HUMAN_FIGHTER;  // small enough to be towed
    });
    // A purge lists the ships that the employer has lent to the player as its "targets".
    HWSHT_ship& lent = hwsh_ships[contract.targets[0].ship_index];
    ASSERT_TRUE(finish_jump());
    scene_disable_ship(lent);
    lent.object->position = hwsh_det_world_point(player(), {0, 2 * player().radius, 0});  // below the player
    pass(1);
    ASSERT_EQ(hwshsv_engage_tractor_beam(player()), SC_SUCCESS);
    for (const int star : {gl_sol_index, contract.dest_star}) sl_jump_to_solar_system(star, SL_VISIT, 0);
    keep_only_ships_of(contract.id);

    const HWSTT_station& port = hwst_stations[find_station()];
    scene_stand_at_station(find_station(), {0, 0, -3});
    hwshsv_release_salvage(player());
    // Puts the ship at the station, as if the player had towed it there.
    lent.object->position = port.position + MTT_vector{1.2f * port.radius, 0, 0};
    ASSERT_TRUE(within(200, [&] { return lent.purpose == HWSH_SQUADRON_RESCUE; }))
        << "the station repairs the ship; mode " << int(lent.mode);
    EXPECT_TRUE(within(10'000, [&] { return lent.mode == HWSH_FORMATION_HOLDING; })) << int(lent.mode);
}

TEST_F(contracts_played, visiting_every_body_of_a_system_fulfils_the_contract) {
    const MIT_mission contract = accept_and_jump(MI_RECONNOITRE_SYSTEM);
    keep_only_ships_of(contract.id);
    const int32_t cash = player().cash;
    ASSERT_TRUE(finish_jump());
    for (int body = 1; body < pl_planet_count && !has_ended(); ++body) {
        tg_set_target(TG_PLANET, pl_planets[body].object);
        tg_target_planet = body;
        hwshnv_auto_pilot_request(player());
        ASSERT_TRUE(within(20'000, player_steers)) << body;
    }
    EXPECT_TRUE(has_ended());
    constexpr int BASIC_PAY = 3'000, PAY_FOR_EACH_BODY = 100;  // pounds; the sun counts as a body, too
    EXPECT_EQ(player().cash, cash + BASIC_PAY + PAY_FOR_EACH_BODY * pl_planet_count);
}

// Puts the player's ship 6,000 units above each city in turn. A city counts as visited when the player is
// less than 7,000 units away.
TEST_F(contracts_played, flying_over_every_city_of_a_planet_fulfils_the_contract) {
    constexpr int SOL = 0;  // Hipparcos number
    new_career(SOL, true);  // true: every system counts as explored, which makes such an offer possible
    const MIT_mission contract = accept(MI_RECONNOITRE_PLANET);
    ASSERT_TRUE(scene_enter_ground(gl_galaxy_db[contract.dest_star].hip, contract.dest_planet));
    scene_lay_out_cities();
    for (int city = 0; city < frbd_city_db.city_count; ++city) {
        EXPECT_FALSE(has_ended());
        scene_hover_at(scene_det_city_point(frbd_city_db.cities[city].base, 0, 0, 6'000));
        scene_run_frames(2);
    }
    EXPECT_TRUE(has_ended());
    EXPECT_EQ(record_of(contract)[MI_POINTS], 2);
}
