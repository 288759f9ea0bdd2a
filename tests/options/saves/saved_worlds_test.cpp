// Games that are saved in space, in a dock or during a jump. Loading must restore everything, and the game
// must continue.
#include <map>

#include "dock/dock.h"
#include "galaxy/exploration.h"
#include "player/command_results.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/dock.h"
#include "scenes/roles.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_ship_nav.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "support/models.h"
#include "support/saves.h"
#include "surface/fractal.h"
#include "weapons/missiles.h"

namespace {

constexpr int TAU_CETI = 8'102;  // the star's Hipparcos number
constexpr int WEAPON_GRADE = 3;  // how well a new ship is armed, from 0 to 5

struct saved_worlds : Saves {
    // Makes a wreck that the player's ship tows with its tractor beam.
    HWSHT_ship& tow_a_wreck() {
        scene_fly_beside();
        const MTT_vector place = hwshsv_det_towing_point(player);
        constexpr int DESIGN = 1;
        const int slot = hwsh_generate_ship(&place, HWSH_ALIEN_FIGHTER, DESIGN, WEAPON_GRADE, nullptr);
        HWSHT_ship& wreck = hwsh_ships[slot];
        scene_disable_ship(wreck);
        wreck.mode = HWSH_TOWED;
        wreck.order_a_kind = HWSH_TO_SHIP;
        wreck.order_a_id = 0;                                 // the player's ship
        player.tractor = {HWSHSV_HOLDING, 1, slot, 1, 1, 0};  // the beam has caught the wreck
        return wreck;
    }
};

// The player and a squadron have a contract to rid the system of pirates.
TEST_F(saved_worlds, a_battle_continues_after_loading) {
    scene_begin_battle();
    const SLT_system_levels levels = sl_system_levels;
    const Image image = take_image();
    ASSERT_TRUE(image->state.missile_count && image->state.squadron_count && image->debris[0].type);
    std::ranges::fill(hwshmv_last_role_counts, 0);  // loading must count the ships of each role again
    expect_loading_restores_world();
    EXPECT_EQ(int(hwshmv_last_role_counts[HWSH_ROLE_PIRATE]), hwsh_count_ships_by_purpose(HWSH_PIRATE))
        << "the contract ends when this count says that no pirates are left";
    EXPECT_EQ(memcmp(&levels, &sl_system_levels, sizeof levels), 0)
        << "the contract has raised the level of crime, and loading must not lower it again";
    EXPECT_EQ(hwms_missiles[image->missiles[0].slot].target_object, player.object)
        << "the pirates' missiles still follow the player's ship";
    scene_run_frames(1'000);  // the battle must go on without a crash
}

// An older version of the game had a fault that made the player's squadron attack the player. Changes a saved
// game so that it has this fault.
TEST_F(saved_worlds, a_squadron_that_was_saved_attacking_its_leader_stops_attacking) {
    scene_begin_battle();
    const Image image = take_image();
    ASSERT_GT(hwshsql_squadron_count, 0);
    for (SVT_saved_ship& ship : std::span(image->ships, size_t(image->state.ship_count))) {
        if (ship.leader != 0) continue;  // not a ship of the player's squadron
        ship.mode = HWSH_ATTACKING;
        ship.attack_phase = HWSHCB_APPROACH;
        ship.target = ship.order_a_id = 0;  // attacks slot 0, the player's ship
    }
    ASSERT_EQ(load(write(*image)), "") << last_logged_error();
    for (int i = 0; i < hwshsql_squadron_count; ++i)
        EXPECT_EQ(hwsh_ships[hwshsql_squadron_ships[i].ship_index].target, nullptr);
    scene_run_frames(1);
    EXPECT_NE(hwsh_ships[hwshsql_squadron_ships[0].ship_index].mode, HWSH_ATTACKING);
}

// The player tows a wreck, and saves and loads the game. Then the player tows the wreck to another star, and
// saves and loads there again. Each time, the player must still tow the same wreck, and it must still be
// disabled.
TEST_F(saved_worlds, a_towed_wreck_is_still_towed_also_after_a_jump) {
    HWSHT_ship& wreck = tow_a_wreck();
    const std::string name = wreck.ship.name;
    for (const bool at_other_star : {false, true}) {
        if (at_other_star) sl_jump_to_solar_system(gl_hip_index[TAU_CETI], SL_VISIT, 5);
        scene_run_frames(5);
        expect_loading_restores_world();
        scene_run_frames(200);
        EXPECT_TRUE(hwshsv_is_towing(player));
        EXPECT_EQ(wreck.ship.name, name);
        EXPECT_TRUE(wreck.disabled);
    }
}

// The player orders a freighter of the squadron to tow a wreck, and saves when the freighter has caught it.
TEST_F(saved_worlds, a_ship_of_the_squadron_continues_to_tow) {
    HWSHT_ship& wreck = tow_a_wreck();
    hwshsv_release_salvage(player);  // the freighter is to tow the wreck instead
    wreck.object->position = hwsh_det_world_point(player, {0, 2'000, 0});  // far enough from all traffic
    const MTT_vector place = hwsh_det_world_point(player, {0, 0, -3'000});
    constexpr int DESIGN = 0;
    HWSHT_ship& tug =
        hwsh_ships[hwsh_generate_ship(&place, HWSH_HUMAN_FREIGHTER, DESIGN, WEAPON_GRADE, nullptr)];
    tug.purpose = HWSH_POLICE_SQUADRON;
    tug.leader = 0;  // the player's ship
    ASSERT_EQ(hwshsql_order_salvage(tug, wreck), SC_SUCCESS);
    for (int i = 0; i < 5'000 && wreck.mode != HWSH_TOWED; ++i) scene_run_frames(1);
    ASSERT_TRUE(hwshsv_is_towing(tug));
    expect_loading_restores_world();
    scene_run_frames(2);
    EXPECT_EQ(wreck.mode, HWSH_TOWED);
}

// In the loaded game, the player is docked and there is no wreck.
TEST_F(saved_worlds, a_wreck_in_tow_is_dropped_when_another_game_is_loaded) {
    const Image docked = take_image();
    const char* path = write(*docked);
    for (const LDT_button button : {LD_LOAD, LD_JUMP}) {
        tow_a_wreck();
        ASSERT_EQ(load(path, button), "");
        EXPECT_FALSE(hwshsv_is_towing(player));
        EXPECT_EQ(hwsh_count_ships_by_purpose(HWSH_WRECK), 0);
    }
}

// The autopilot flies to Mars while the player looks at other screens, and saves and loads on each of them.
TEST_F(saved_worlds, the_autopilot_continues_whatever_screen_was_open) {
    constexpr int MARS = 4;  // body number
    scene_fly_beside();      // begins near Earth
    hwshnv_set_planet_destination(player, MARS);
    player.mode = HWSH_FLYING_TO;
    for (const uint32_t screen :
         {SC_FLIGHT, SC_SOLAR_MAP, SC_GALACTIC_MAP, SC_SHIP_INFORMATION, SC_TACTICAL}) {
        SCOPED_TRACE(screen);
        scene_run_frames(30);
        if (screen == SC_SOLAR_MAP) slmp_init_solar_system_map();
        if (screen == SC_GALACTIC_MAP) gl_init_galactic_map();
        sc_screen_mode = screen;
        expect_loading_restores_world();
    }
    scene_run_frames(30);
    EXPECT_EQ(player.mode, HWSH_FLYING_TO);
}

TEST_F(saved_worlds, a_bought_ship_is_still_in_its_bay_with_the_same_market) {
    ASSERT_TRUE(scene_enter_earth_dock());
    player.cash = 5'000'000;
    constexpr int ACTIONS = 3, BUY = 0;  // a pane of the shipyard, and its button that buys the selected ship
    ASSERT_TRUE(scene_press_control(*scene_open_dock_window("yard"), ACTIONS, BUY));
    const std::string name = player.ship.name;
    ASSERT_LT(player.cash, 5'000'000);
    expect_loading_restores_world();
    EXPECT_EQ(player.ship.name, name);
    EXPECT_EQ(dc_market, &hwst_stations[player.station].market);
    EXPECT_EQ(hwst_stations[player.station].bays[player.bay].ship, 0) << "slot 0 is the player's ship";
    scene_run_frames(100);
}

// A jump costs fuel (deuterium) as soon as the player asks for it. If the player saves the game before the
// ship has left, the file has no jump: the ship still has the fuel, and the player steers it.
TEST_F(saved_worlds, a_jump_that_has_just_begun_is_undone_in_the_saved_game) {
    scene_fly_beside();  // out of the dock, where no jump is possible
    player.commodities[EC_DEUTERIUM] = 20;
    gl_sel_star = gl_hip_index[TAU_CETI];
    ASSERT_EQ(gl_request_jump(), SC_SUCCESS);
    const int left = player.commodities[EC_DEUTERIUM];
    const Image image = take_image();
    EXPECT_EQ(player.commodities[EC_DEUTERIUM], left) << "saving changes nothing in the running game";
    EXPECT_EQ(image->ships[0].goods[EC_DEUTERIUM], 20);
    // If a file does hold a jumping ship, loading must stop the jump: the file doesn't say where it leads.
    EXPECT_EQ(std::exchange(image->ships[0].mode, HWSH_JUMPING_OUT), HWSH_BY_HAND);
    ASSERT_EQ(load(write(*image)), "");
    EXPECT_EQ(player.mode, HWSH_BY_HAND);
}

// The button JUMP loads only the player's career and ship, but not the saved star system. The game creates
// the system again, as for a player who has just jumped there. So the ship arrives in space, although the
// player was docked when the game was saved.
TEST_F(saved_worlds, jump_takes_the_career_into_a_newly_made_system) {
    constexpr bool DOCKED = true;
    constexpr int EXPLORED_STAR = 99'999;  // Hipparcos number
    ASSERT_TRUE(scene_begin_career(gl_hip_index[TAU_CETI], DOCKED));
    player.cash = 4'321;
    player.ship.front_legs.angle = 5'000;  // the landing legs are moving in or out
    gl_explore_db[EXPLORED_STAR] = 6;
    mg_add_message("Subject", "Sender", "Body");
    const Image image = take_image();
    // An older version of the file, from which the game can only load the player's ship and career (LD_JUMP)
    image->header.version = SV_JUMP_VERSION;
    const char* path = write(*image);
    in_restart_game();
    ASSERT_EQ(load(path, LD_JUMP), "");
    // Star, screen mode (the flight), mode of the ship (it arrives), its design, and cash.
    EXPECT_THAT(scene_list_state(), testing::StartsWith("8102\t0\t81\tTern\t4321\t"));
    EXPECT_EQ(mg_count, 1);
    EXPECT_EQ(miwn_user_mission_count, 3) << "scene_begin_career has accepted three contracts";
    EXPECT_EQ(gl_explore_db[EXPLORED_STAR], 6u);
    EXPECT_EQ(std::tuple(player.station, player.bay), std::tuple(-1, -1)) << "the ship isn't docked";
    EXPECT_EQ(player.ship.front_legs.angle, 0) << "the landing legs are retracted";
    scene_run_frames(110);
    EXPECT_EQ(player.mode, HWSH_BY_HAND);
}

// Models and drawables are in pools of a fixed size. If loading a game left some of the old ones there, the
// pools would be full after a while.
TEST_F(saved_worlds, many_saved_games_in_a_row_can_be_loaded_without_filling_the_pools) {
    // Returns how many drawables (positions with a model) are in use, without those of ships, which come and
    // go.
    const auto count_spare_drawables = [] {
        int count = 0;
        for (int i = 0; i < RN_MAX_POLYGONS; ++i) count += in_polygons[i].in_use;
        for (const HWSHT_ship& ship : hwsh_all_slots()) count -= ship.object != nullptr;
        return count;
    };
    scene_begin_battle();
    // The numbers of models and drawables depend on the planet whose surface is loaded: some planets have
    // plants and animals. So there are expected numbers for each planet.
    std::map<const PLT_planet*, std::pair<int, int>> expected;
    for (int round = 0; round < 6; ++round) {
        // Ships come and go while the game runs: each saved game must be valid.
        for (int i = 0; i < 8; ++i) {
            scene_run_frames(100);
            std::string text;
            ASSERT_EQ(ld_check_file(write(*take_image()), LD_LOAD, text), 0) << last_logged_error();
        }
        ASSERT_EQ(load(write(*take_image())), "") << last_logged_error();
        const std::pair used(count_models(), count_spare_drawables());
        const bool first_visit = !expected.contains(fr_planet);
        if (first_visit) expected[fr_planet] = used;
        EXPECT_EQ(used, expected[fr_planet]);
    }
}

}  // namespace
