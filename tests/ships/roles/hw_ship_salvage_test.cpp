// Wrecks: how they drift, how other ships or the player tow them to a station, and what the player is paid
// for them.
#include "ships/roles/hw_ship_salvage.h"

#include <gmock/gmock.h>

#include "frame/main_loop.h"
#include "player/command_results.h"
#include "player/messages.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "scenes/hand.h"
#include "ships/hw_move.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_value.h"
#include "support/roles.h"

struct hw_ship_salvage : Roles {
    // Adds a drifting wreck at this offset from the player's ship. `purpose` is what the ship was before.
    static HWSHT_ship& add_wreck(const MTT_vector& offset, int32_t purpose = HWSH_PIRATE) {
        HWSHT_ship& wreck = add(purpose, offset);
        scene_disable_ship(wreck);
        wreck.mode = HWSH_DRIFTING;
        return wreck;
    }
    // Adds an armed ship that cruises slowly, and tows away wrecks that it notices.
    static HWSHT_ship& add_cruising(int32_t purpose, const MTT_vector& offset) {
        HWSHT_ship& ship = add(purpose, offset, "Tern");
        ship.mode = HWSH_PATROL_CRUISING;
        ship.dest_point = {0, 1e6f, 0};
        return ship;
    }
};

// The tractor beam points down (y) from the player's ship, and catches a wreck below it.
TEST_F(hw_ship_salvage, the_tractor_beam_takes_only_wrecks_of_the_right_size_and_place) {
    const struct {
        const char* design;
        bool wreck;  // whether the other ship is a wreck
        // Where the other ship is, seen from the player's, as a multiple of the sum of their radii.
        MTT_vector place;
        int answer;
    } cases[] = {
        {"Bastion", false, {0, 3.1f, 0}, SC_NOTHING_TO_SALVAGE},  // too far away
        // The game tests the ship's size before it tests whether the ship is a wreck.
        {"Bastion", false, {0, 2, 0}, SC_SALVAGE_TOO_LARGE},
        {"Swift", false, {0, 2, 0}, SC_NOTHING_TO_SALVAGE},  // not a wreck
        {"Swift", true, {2, 1, 0}, SC_MISSED_SALVAGE},       // 63 degrees to the side; the limit is 60
        {"Swift", true, {2, 1.3f, 0}, SC_SUCCESS},           // 57 degrees
    };
    for (const auto& c : cases) {
        scene_remove_other_ships();
        HWSHT_ship& other = add(HWSH_SCAVENGER, {}, c.design);
        if (c.wreck) scene_disable_ship(other);
        other.object->position =
            mt_add_vector(player().object->position, c.place, other.radius + player().radius);
        pass(1);
        EXPECT_EQ(hwshsv_engage_tractor_beam(player()), c.answer) << &c - cases;
    }
    // The last case of the table has left a wreck in the beam. The beam pulls the wreck in, and loses it when
    // something pushes the wreck.
    EXPECT_EQ(hwshsv_engage_tractor_beam(player()), SC_SALVAGE_FIELD_IN_USE);
    EXPECT_TRUE(within(300, [] { return player().tractor.state == HWSHSV_HOLDING; }));
    hwshsv_dislodge_salvage(hwsh_ships[1]);
    EXPECT_TRUE(hwshsv_is_adrift(hwsh_ships[1]));
    EXPECT_TRUE(within(100, [] { return player().tractor.state == HWSHSV_OFF; }));
}

// The wreck drifts along z and slows down from a speed of 10 to 0.
TEST_F(hw_ship_salvage, a_wreck_tumbles_and_drifts_straight_on_until_it_stops) {
    HWSHT_ship& wreck = add_wreck({0, 1'000, 0});
    wreck.mode = HWSH_TUMBLING_YAW;
    wreck.speed = 10;
    wreck.mode_limit = 500;  // ticks until the wreck stands still
    pass(600);
    EXPECT_NEAR(wreck.object->position.z, 2'495, 0.1) << "500 ticks with an average speed of 5";
    EXPECT_NE(wreck.object->y_angle, 0);
    EXPECT_EQ(wreck.mode, HWSH_DRIFTING);
    EXPECT_EQ(wreck.speed, 0);
}

TEST_F(hw_ship_salvage, distant_wrecks_are_deleted_unless_they_belong_to_a_contract) {
    HWSHT_ship &lost = add_wreck({0, 2 * HWSH_FAR, 0}), &kept = add_wreck({0, 3 * HWSH_FAR, 0});
    kept.mission_id = 0;
    pass(10);
    EXPECT_FALSE(lost.object);
    EXPECT_TRUE(kept.object);
}

// The wreck was another pirate's ship. The station repairs it and gives it other work. The player is paid
// nothing for it.
TEST_F(hw_ship_salvage, a_pirate_tows_a_wreck_to_a_station_that_repairs_it) {
    const int32_t cash = player().cash;
    HWSHT_ship &wreck = add_wreck({0, 2'000, 0}), &pirate = add_cruising(HWSH_PIRATE, {4'000, 3'000, 0});
    ASSERT_TRUE(within(5'000, [&] { return wreck.mode == HWSH_TOWED; }));
    ASSERT_TRUE(within(15'000, [&] { return wreck.mode == HWSH_DOCKED; }))
        << int(wreck.mode) << " " << int(pirate.mode);
    EXPECT_FALSE(hwshsv_is_towing(pirate));
    ASSERT_TRUE(within(2'000, [&] { return wreck.purpose != HWSH_WRECK; }));
    EXPECT_EQ(wreck.damage_total, 0u);
    EXPECT_EQ(pirate.history[HWSH_PIRATES_SALVAGED], 1);
    EXPECT_EQ(player().cash, cash);
}

// Tug and wreck are beside a station at Neptune, while the player is at Earth.
TEST_F(hw_ship_salvage, a_distant_tug_delivers_its_wreck_in_a_few_moves) {
    constexpr int NEPTUNE = 8;
    const MTT_vector there =
        hwst_stations[pl_planets[NEPTUNE].station_slot].position + MTT_vector{0, 20'000, 0};
    HWSHT_ship &wreck = add_wreck(there), &tug = add_cruising(HWSH_PIRATE, there);
    ASSERT_GT(wreck.player_distance, HWSH_FAR);
    wreck.mission_id = 0;  // for contract 0: without a contract, distant wrecks are deleted
    ASSERT_TRUE(within(10, [&] { return tug.near_station != -1; }));
    hwshsv_start_salvage(tug, wreck);
    // A distant tug moves only in every tenth tick, so these are five moves.
    ASSERT_TRUE(within(50, [&] { return wreck.mode == HWSH_DOCKED; }));
    const MTT_vector bay = wreck.object->position;
    pass(100);
    EXPECT_EQ(mt_det_distance(wreck.object->position, bay), 0) << "the wreck stays in its bay";
}

// The player's ship is a wreck. Two pirates want to tow it to a station, one after the other. The first
// pirate is distant. Distant ships don't fly, but catch a wreck and deliver it immediately. That must not
// happen to the player's ship. The second pirate is near, and really tows the player's ship.
TEST_F(hw_ship_salvage, a_near_tug_tows_the_players_wreck_to_a_station_but_a_distant_one_does_not) {
    constexpr int STATION = 1;
    scene_stand_at_station(STATION, {0, 0, -6});  // 6 radii from the station's centre
    scene_disable_ship(player());
    HWSHT_ship& distant_pirate = add_cruising(HWSH_PIRATE, {0, 2 * HWSH_FAR, 0});
    ASSERT_TRUE(within(20, [&] { return distant_pirate.far && distant_pirate.near_station != -1; }));
    hwshsv_start_salvage(distant_pirate, player());
    hwshsv_skip_salvage_mode(distant_pirate);  // skips the flight: the pirate has caught the player's ship
    distant_pirate.mode = HWSH_SALVAGE_TURNING;
    hwshsv_skip_salvage_mode(distant_pirate);  // lets go of the player's ship, but would deliver other wrecks
    EXPECT_TRUE(hwshsv_is_adrift(player()));
    EXPECT_FALSE(hwshsv_is_towing(distant_pirate));
    hw_delete_ship(distant_pirate);

    add_cruising(HWSH_PIRATE, {4'000, 0, 0});  // a pirate near the player; it tows wrecks to stations
    ASSERT_TRUE(within(15'000, [] { return player().mode == HWSH_DOCKED; })) << int(player().mode);
    EXPECT_EQ(sc_screen_mode, SC_DOCKED);
    hwshdk_launch_ship(player());
    EXPECT_TRUE(within(1'000, [] { return player().purpose == HWSH_NO_PURPOSE; })) << "no longer a wreck";
}

TEST_F(hw_ship_salvage, an_alien_raider_jumps_out_of_the_system_with_its_wreck) {
    HWSHT_ship &wreck = add_wreck({0, 2'000, 0}), &raider = add_cruising(HWSH_RAIDER, {4'000, 2'000, 0});
    ASSERT_TRUE(within(5'000, [&] { return raider.mode == HWSH_JUMPING_OUT; }));
    EXPECT_TRUE(within(101, [&] { return !wreck.object && !raider.object; }));
}

TEST_F(hw_ship_salvage, deleting_a_tug_releases_its_wreck) {
    HWSHT_ship &wreck = add_wreck({0, 2'000, 0}), &pirate = add_cruising(HWSH_PIRATE, {4'000, 2'000, 0});
    ASSERT_TRUE(within(5'000, [&] { return wreck.mode == HWSH_TOWED; }));
    hw_delete_ship(pirate);
    EXPECT_TRUE(hwshsv_is_adrift(wreck));
}

// The player tows the wreck of a pirate to a station. The station pays the value of the wreck minus the cost
// of its repair, plus the price of its cargo. The player also gets the reward for the pirate.
TEST_F(hw_ship_salvage, the_player_is_paid_for_a_towed_pirate) {
    constexpr int STATION = 1;
    scene_stand_at_station(STATION, {0, 0, -3});  // 3 radii from the station's centre
    HWSHT_ship& wreck = add_wreck({0, 2 * player().radius, 0});
    wreck.commodities[EC_FOOD] = 3;
    Hand hand = {main_step};
    scene_run_frames(5);
    hand.key(SDL_SCANCODE_LEFTBRACKET);  // switches on the tractor beam
    ASSERT_EQ(wreck.mode, HWSH_TOWED);
    // Tows the wreck straight towards the station, until it is near enough to drift into the dock without
    // help.
    ct_centre_steering();
    player().speed = 8;
    ASSERT_TRUE(
        within(2'000, [] { return player().near_station_distance < 1.7 * hwst_stations[STATION].radius; }));
    player().speed = 0;
    scene_run_frames(5);

    const ECT_market& market = hwst_stations[STATION].market;
    hwsh_det_ship_cost(wreck, market);
    const int32_t price = int32_t(wreck.cost_totals.value - wreck.cost_totals.repair_cost) +
                          3 * market.items[EC_FOOD].price,
                  reward = int32_t(hwshcr_det_reward(wreck)), cash = player().cash;
    ASSERT_GT(wreck.cost_totals.repair_cost, 0u);
    ASSERT_GT(reward, 0);
    hand.key(SDL_SCANCODE_RIGHTBRACKET);  // releases the wreck towards the station
    ASSERT_TRUE(within(6'000, [&] { return wreck.purpose != HWSH_WRECK; })) << "the station repairs it";
    EXPECT_EQ(player().cash, cash + price + reward);
    EXPECT_THAT(hwshsv_statement_text, testing::EndsWith("credited : \xa3" + std::to_string(price)));
    EXPECT_THAT(hwshsv_statement_text, testing::HasSubstr("\nFood                         : 3"));
    EXPECT_EQ(wreck.commodities[EC_FOOD], 0);
}

// The player disables a pirate's ship, tows the wreck to a station and then destroys it. The reward for the
// pirate is usually paid at the station. But low over a planet, a disabled ship falls, and already counts as
// destroyed: the reward is paid immediately, even if the player then catches the wreck before it hits the
// ground.
TEST_F(hw_ship_salvage, the_reward_for_a_wreck_is_paid_only_once) {
    for (const bool low_over_planet : {false, true}) {
        HWSHT_ship& wreck = add(HWSH_PIRATE, {0, 500, 0});
        pass(1);
        ASSERT_GT(hwshcr_det_reward(wreck), 0u);
        if (low_over_planet) wreck.altitude = 5'000;
        hwshdm_destroy_components_of_type(wreck, SDSH_COCKPIT);
        hwshdm_process_damage(wreck, &player());
        // The player has towed the wreck to station 0.
        wreck.altitude = HWSH_NO_ALTITUDE;
        wreck.order_a_id = wreck.station = 0;
        mg_clear();
        hwshsv_hand_in_salvage(wreck);
        EXPECT_EQ(mg_count, low_over_planet ? 1 : 2) << "a message about the wreck, and one about the reward";
        const int32_t cash = player().cash;
        hwshdm_destroy_all_components(wreck, &player());
        EXPECT_EQ(player().cash, cash);
    }
}

// The player hands in a wreck at a station, and gets a message about the payment. In human space, the navy
// also pays a bounty for an alien ship, a tenth of the ship's value, and sends a second message.
TEST_F(hw_ship_salvage, in_human_space_the_navy_pays_a_bounty_for_captured_aliens) {
    constexpr int SUN = 0, ALIEN_STAR = 49'767;  // catalogue numbers of stars
    const struct {
        int hip;          // the system's star
        int32_t purpose;  // of the ship before it became a wreck
        bool bounty;
    } cases[] = {
        {SUN, HWSH_RAIDER, true},              // an alien ship
        {SUN, HWSH_ALIEN_NAVY_RAID, true},     // an alien ship
        {SUN, HWSH_POLICE, false},             // a human ship
        {ALIEN_STAR, HWSH_ALIEN_NAVY, false},  // an alien ship, but in alien space
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        if (c.hip != SUN) scene_visit_system(gl_hip_index[c.hip]);  // the test begins at the sun
        scene_remove_other_ships();
        HWSHT_ship& wreck = add_wreck({0, 500, 0}, c.purpose);
        wreck.order_a_id = wreck.station = 0;  // the player has towed the wreck to station 0
        const int32_t cash = player().cash + hwsh_det_cargo_value(wreck, hwst_stations[0].market);
        mg_clear();
        hwshsv_hand_in_salvage(wreck);
        const int32_t value = int32_t(wreck.cost_totals.value), bounty = c.bounty ? value / 10 : 0;
        EXPECT_EQ(player().cash, cash + value - int32_t(wreck.cost_totals.repair_cost) + bounty);
        ASSERT_EQ(mg_count, 1 + c.bounty);
        if (!c.bounty) continue;
        EXPECT_STREQ(mg_messages[1].sender, "Royal Navy");
        EXPECT_THAT(mg_messages[1].body, testing::StartsWith("ALIEN RAIDER CAPTURED\n\nBounty \xa3" +
                                                             std::to_string(bounty) + "\n"));
    }
}

TEST_F(hw_ship_salvage, a_towed_wreck_follows_the_player_through_a_jump) {
    HWSHT_ship& wreck = add_wreck({0, 2 * player().radius, 0});
    pass(1);
    ASSERT_EQ(hwshsv_engage_tractor_beam(player()), SC_SUCCESS);
    scene_visit_system(gl_hip_index[963]);
    pass(50);
    ASSERT_TRUE(wreck.object);
    EXPECT_LT(mt_det_distance(wreck.object->position, hwshsv_det_towing_point(player())), 1);
}

TEST_F(hw_ship_salvage, a_tug_that_is_too_close_to_a_wreck_flies_away_and_approaches_again) {
    HWSHT_ship &wreck = add_wreck({0, 3'000, 0}), &pirate = add_cruising(HWSH_PIRATE, {0, 3'000, 150});
    pirate.object->x_angle = pirate.object->y_angle = 0;  // the tug looks away from the wreck
    pirate.speed = 0;
    hwmv_calc_axes(*pirate.object);
    hwshsv_start_salvage(pirate, wreck);
    EXPECT_TRUE(within(3'000, [&] { return wreck.mode == HWSH_TOWED; })) << int(pirate.mode);
}
