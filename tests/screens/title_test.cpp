#include "screens/title.h"

#include <gmock/gmock.h>

#include <span>

#include "base/options.h"
#include "player/screen_mode.h"
#include "screens/screen_win.h"
#include "ships/roles/hw_ship_introduction.h"
#include "support/cockpit.h"

// On the title screen six ships arrive one after the other, stay in view, and explode. Then the next round
// begins.
struct title : Cockpit {
    static std::vector<HWSHT_ship*> demo_ships() {
        std::vector<HWSHT_ship*> ships;
        for (HWSHT_ship& ship : hwsh_all_slots())
            if (ship.object && ship.purpose == HWSH_INTRODUCTION) ships.push_back(&ship);
        return ships;
    }
    static void begin() {  // opens the title screen; to save time, removes all ships that it doesn't show
        play("new");
        for (HWSHT_ship& ship : std::span(hwsh_ships + 1, HWSH_MAX_SHIPS - 1))
            if (ship.object && ship.purpose != HWSH_INTRODUCTION) hw_delete_ship(ship);
    }
    static void run_to_phase(int32_t phase) {  // runs frames until this phase of the title has begun
        for (int i = 0; i < 3'000 && scin_phase != phase; ++i) frames(1);
        ASSERT_EQ(scin_phase, phase);
    }
};

// Ships of the title screen never land. So their field `land_normal` holds something else: the ship's final
// position, relative to the camera.
TEST_F(title, six_ships_arrive_in_turn_and_explode_50_frames_apart) {
    begin();
    const std::vector<HWSHT_ship*> ships = demo_ships();
    ASSERT_EQ(ships.size(), 6u);
    // Returns how many of the ships have arrived and stay in view.
    const auto holding = [&] { return std::ranges::count(ships, HWSH_INTRO_HOLDING, &HWSHT_ship::mode); };
    for (int round = 0; round < 2; ++round) {
        for (int i = 0; i < 6; ++i) {
            run_to_phase(SCIN_FIRST_SHIP + i + 1);  // this phase begins when ship i has arrived
            EXPECT_EQ(holding(), i + 1);
            EXPECT_EQ(ships[i]->mode, HWSH_INTRO_HOLDING);
            EXPECT_EQ(ships[i]->damage_total, 0u);
            EXPECT_NEAR(mt_det_distance(ships[i]->object->position, scin_title_camera.position),
                        mt_vector_length(ships[i]->land_normal), 0.1);
        }
        // Now the ships break up: the first one 49 frames from here, each other 50 frames after the one
        // before. A ship that has broken up waits behind the camera, in the mode HWSH_INTRO_WAITING, until
        // the title screen shows all ships again.
        frames(48);
        for (int i = 0; i < 6; ++i) {
            EXPECT_EQ(holding(), 6 - i);
            frames(1);
            EXPECT_EQ(ships[i]->mode, HWSH_INTRO_WAITING);
            frames(49);
        }
        run_to_phase(SCIN_START_PROMPT);
    }
    EXPECT_EQ(demo_ships(), ships);
}

TEST_F(title, a_missing_ship_is_skipped) {
    begin();
    hw_delete_ship(*demo_ships()[0]);
    // The game's name is shown for 140 frames. In the next frame the first ship would appear, but this test
    // has deleted it. So the second ship must come.
    frames(141);
    EXPECT_EQ(scin_phase, SCIN_FIRST_SHIP + 1);
}

// Before the player presses the space key, F2 must do nothing, and Escape opens and closes the options.
TEST_F(title, the_space_key_starts_the_game_after_50_frames) {
    scwn_weapons_page = SCWN_TURRETS;  // as if this page had been open in the previous game
    begin();
    EXPECT_EQ(scwn_weapons_page, SCWN_ORDNANCE) << "a new game begins with the first page";
    press(DI_KEY_F2);
    EXPECT_EQ(sc_screen_mode, SC_TITLE) << "F2 opens the galactic map only in the game";
    press(DI_KEY_ESCAPE);
    EXPECT_TRUE(op_options_active);
    press(DI_KEY_ESCAPE);
    hold(DI_KEY_SPACE, 1);  // presses the key for one frame; the game begins 50 frames after the press
    frames(48);
    EXPECT_EQ(sc_screen_mode, SC_TITLE);
    frames(1);
    EXPECT_EQ(sc_screen_mode, SC_DOCKED);
    EXPECT_FALSE(ct_paused);
    EXPECT_THAT(demo_ships(), testing::IsEmpty()) << "the ships of the title screen are gone";
}
