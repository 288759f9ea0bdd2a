// The messages that the player gets when a key for flying can't work at the moment.
#include <gmock/gmock.h>

#include "player/command_results.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "scenes/controls.h"
#include "scenes/pilot.h"
#include "scenes/roles.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"
#include "support/ground.h"

struct refused_keys : Over_earth {
    HWSHT_ship& player = hwsh_player();
    void SetUp() override {
        Over_earth::SetUp();
        scene_fly_beside();
        tg_clear_target();
        gl_sel_star = -1;
    }
    // Presses a key and returns the text of the error window, or "" if none has opened.
    static std::string press(SDL_Scancode key) {
        scwn_error_win->hidden = glwn_error_win->hidden = 1;
        pilot_press(key);
        return scene_list_error(*scwn_error_win) + scene_list_error(*glwn_error_win);
    }
};

// The key A starts the autopilot, W a jump through a wormhole, and F2 opens the galactic map.
TEST_F(refused_keys, autopilot_and_wormhole_report_that_there_is_no_target) {
    EXPECT_EQ(press(SDL_SCANCODE_A), "error\tNo Target\n");
    EXPECT_EQ(press(SDL_SCANCODE_W), "error\tNo Target\n");
    pilot_press(SDL_SCANCODE_F2);
    EXPECT_EQ(press(SDL_SCANCODE_W), "error\tNo Target\n");
    pilot_press(SDL_SCANCODE_F2);
    EXPECT_EQ(player.mode, HWSH_BY_HAND);
}

// A message stays on the screen for some seconds. The player would take an old refusal for the answer to the
// key that they have just pressed. S targets a station.
TEST_F(refused_keys, a_key_that_works_closes_an_old_refusal_but_no_other_error) {
    EXPECT_EQ(press(SDL_SCANCODE_A), "error\tNo Target\n");
    pilot_press(SDL_SCANCODE_S);
    EXPECT_FALSE(scwn_error_win->hidden);
    pilot_press(SDL_SCANCODE_A);
    EXPECT_EQ(player.mode, HWSH_FLYING_TO);
    EXPECT_TRUE(scwn_error_win->hidden);

    EXPECT_EQ(press(SDL_SCANCODE_W), "error\tNo Target\n");
    scwn_show_error(scwn_error_texts[SC_GAME_NOT_SAVED]);
    pilot_press(SDL_SCANCODE_A);  // switches the autopilot off
    EXPECT_FALSE(scwn_error_win->hidden);
}

// New players press A as soon as they have launched, though the ship is still backing out of its bay.
TEST_F(refused_keys, the_autopilot_waits_until_the_player_has_the_controls) {
    pilot_target(TG_PLANET, 3);
    player.mode = HWSH_DEPARTING;
    EXPECT_THAT(press(SDL_SCANCODE_A), testing::HasSubstr("free flight"));
    player.mode = HWSH_BY_HAND;
    EXPECT_EQ(press(SDL_SCANCODE_A), "");
    EXPECT_EQ(player.mode, HWSH_FLYING_TO);
}

// The player wants the autopilot (key A) to fly to a wreck. First the wreck is 40 units below the ship, where
// the tractor beam holds it, and then far away.
TEST_F(refused_keys, the_autopilot_refuses_to_follow_a_wreck_that_the_player_tows) {
    constexpr SDL_Scancode TRACTOR_ON = SDL_SCANCODE_LEFTBRACKET, TRACTOR_OFF = SDL_SCANCODE_RIGHTBRACKET;
    HWSHT_ship& wreck = *scene_add_role("Swift", HWSH_PIRATE, player.object->position);
    scene_disable_ship(wreck);
    wreck.object->position = hwsh_det_world_point(player, {0, 40, 0});
    pilot_wait(2);
    pilot_target(TG_SHIP, int(wreck.index));
    ASSERT_EQ(press(TRACTOR_ON), "");
    EXPECT_EQ(press(SDL_SCANCODE_A), "error\tNo Target\n");
    EXPECT_EQ(player.mode, HWSH_BY_HAND) << "the ship would circle for ever";
    press(TRACTOR_OFF);
    wreck.object->position = hwsh_det_world_point(player, {0, 90'000, 0});
    EXPECT_EQ(press(SDL_SCANCODE_A), "");
    EXPECT_EQ(player.mode, HWSH_FLYING_TO);
}

// The key D lands the ship above a planet, and docks elsewhere. Here the ship is first too high to land, and
// then too far from a station to dock.
TEST_F(refused_keys, landing_from_too_high_is_refused) {
    scene_hover(MEADOW, 13'000);  // units above the ground
    scene_take_the_controls();
    EXPECT_EQ(press(SDL_SCANCODE_D), "error\tAltitude too high\n");
    scene_fly_beside();
    pilot_wait(5);
    EXPECT_EQ(press(SDL_SCANCODE_D), "error\tSpace Station is out of Range\n");
}

// The key D lands the ship. W opens a wormhole, through which the ship jumps to another star.
TEST_F(refused_keys, a_landed_ship_cannot_open_a_wormhole) {
    scene_hover(MEADOW, 1'000);
    scene_take_the_controls();
    ASSERT_EQ(press(SDL_SCANCODE_D), "");
    pilot_until("land", 2'000, [this] { return player.mode == HWSH_LANDED; });
    EXPECT_EQ(press(SDL_SCANCODE_W), "error\tCannot open Wormhole whilst Landed\n");
}
