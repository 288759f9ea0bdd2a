#include "screens/scanner/scanner.h"

#include <gmock/gmock.h>

#include <cstring>

#include "base/options.h"
#include "player/command_results.h"
#include "player/steering.h"
#include "player/target.h"
#include "screens/scanner/scanner_lists.h"
#include "screens/screen_win.h"
#include "starmap/solar_map_win.h"
#include "support/cockpit.h"
#include "weapons/debris.h"

using testing::ElementsAre;

struct scanner : Cockpit {
    void SetUp() override {
        Cockpit::SetUp();
        scwn_error_win->hidden = 1;
        if (scwn_ship_win->hidden) press(DI_KEY_L);
        frames(1);
        use(scwn_ship_win, "RANGE");  // sorts the list by range
    }
    // Controls of the scanner's window. FIRST_SORT is the first of the buttons that sort the list.
    static constexpr int LIST = 10, FIRST_SORT = 21, FIND_FIELD = 31;
    static WNT_component& list(WNT_win* win = scwn_ship_win) { return win->panes[0].components[LIST]; }
    static std::vector<int> listed_slots() {  // returns the slots of the listed ships or debris
        std::vector<int> values;
        for (int i = 0; i < lr_row_count; ++i) values.push_back(lr_rows[i].value);
        return values;
    }
};

// The scanner's list can be sorted by range, activity (the purpose of a ship) and type. Without long-range
// scanners it has only ships that are nearer than 10,000,000 units. listed_slots() returns the ships in the
// order of the list: 0 is the player's ship, and 1 to 4 are the ships that the test adds.
TEST_F(scanner, the_players_ship_is_always_first_and_distant_ships_need_equipment) {
    add({0, 0, 900}).purpose = HWSH_SCAVENGER;
    add({0, 0, 500}).purpose = HWSH_BOUNTY_HUNTER;
    add({0, 0, 9'999'999}).format = HWSH_LARGE_FREIGHTER;
    add({0, 0, 10'000'000});
    // The player's ship and ship 1 are alien warships, which come last when the list is sorted by type. But
    // the player's ship must always stay first.
    hwsh_player().format = hwsh_ships[1].format = HWSH_ALIEN_WARSHIP;
    frames(1);
    EXPECT_THAT(listed_slots(), ElementsAre(0, 2, 1, 3));
    EXPECT_STREQ(lr_rows[2].text, "Tern         SCAVENGER    900");
    use(scwn_ship_win, "ACTIVITY");
    EXPECT_THAT(listed_slots(), ElementsAre(0, 3, 1, 2)) << "no purpose, scavenger, bounty hunter";
    use(scwn_ship_win, "SHIP TYPE");
    EXPECT_THAT(listed_slots(), ElementsAre(0, 2, 3, 1)) << "the freighter comes before the warship";
    equip(HWSH_LONG_RANGE_SCANNERS);
    hwsh_ships[4].object->position.z = 5e9f;
    use(scwn_ship_win, "RANGE");
    EXPECT_STREQ(lr_rows[4].text, "Tern         USER         5000000000")
        << "USER is the name for no purpose";
}

TEST_F(scanner, a_registration_is_found_and_becomes_the_target) {
    add({0, 0, 500});
    strcpy(add({0, 0, 900}).registration, "ABC-123");
    for (const auto& [text, found] :
         {std::pair{"abc-123", true}, {"ABC123", true}, {"ab", false}, {"ABC-124", false}}) {
        // The player's target is a station. The ship ABC-123, in slot 2, was the target before:
        // tg_target_ship still has its slot. This must not make FIND believe that the ship is still the
        // target.
        tg_set_target(TG_STATION, nullptr);
        tg_target_ship = 2;
        scwn_error_win->hidden = 1;
        ASSERT_TRUE(scene_use_control(*scwn_ship_win, "0:" + std::to_string(FIND_FIELD) + "=" + text));
        use(scwn_ship_win, "FIND");
        EXPECT_EQ(tg_target_type == TG_SHIP, found) << text;
        EXPECT_EQ(scwn_error_win->hidden, found) << text;
    }
}

// In flight, the mouse steers the ship, 1 launches a missile, and A starts the autopilot. But with the right
// mouse button or the left Ctrl key held, the player can click the field FIND, and then type "1a1".
TEST_F(scanner, typed_letters_do_not_control_the_ship) {
    add({0, 0, 500});
    play("load player with 5 NEMESIS");
    const HWSHT_ship& player = hwsh_player();
    for (const int freeing_key : {0, int(DI_KEY_LEFT_CTRL)}) {  // 0: the right mouse button
        SCOPED_TRACE(freeing_key);
        // Presses (true) or releases the key or button that frees the mouse.
        const auto set_freeing_key = [&](bool down) {
            play((freeing_key ? "key " + std::to_string(freeing_key) : "button 1") + " " +
                 std::to_string(down));
            frames(1);
        };
        char* text = scwn_ship_win->panes[0].components[FIND_FIELD].text;
        text[0] = 0;
        int x, y;
        ASSERT_TRUE(scene_reach_control(*scwn_ship_win, 0, FIND_FIELD, x, y));
        set_freeing_key(true);
        click(x, y);
        // Before typing, the player releases the right mouse button (freeing_key 0), but not the Ctrl key.
        if (!freeing_key) set_freeing_key(false);
        for (const auto& [key, letter] : {std::pair{DI_KEY_1, '1'}, {DI_KEY_A, 'a'}, {DI_KEY_1, '1'}}) {
            play("typed " + std::to_string(letter));
            press(key);
        }
        EXPECT_STREQ(text, "1a1");
        EXPECT_EQ(std::tuple(player.missile_racks[0].loaded, player.mode), std::tuple(5u, HWSH_BY_HAND));
        if (freeing_key) set_freeing_key(false);
        EXPECT_TRUE(ct_mouse_steer_off);
        press(DI_KEY_ESCAPE);  // leaves the field FIND, but doesn't open the options
        EXPECT_FALSE(ct_mouse_steer_off || op_options_active);
    }
}

// The flight screen and the solar map show the same list. list() is the list of the flight screen, and
// lr_selected the slot of the ship that is selected in both.
TEST_F(scanner, selection_and_target_follow_each_other_in_all_windows) {
    // Each ship is 200 farther away than the ship before. The list is sorted by range and begins with the
    // player's ship, slot 0. So each ship's row has the same number as its slot.
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) add({0, 0, 200.0f * float(i)});
    frames(1);
    ASSERT_EQ(lr_row_count, 500);
    ASSERT_TRUE(scene_set_control(*scwn_ship_win, 0, LIST, 7));
    EXPECT_EQ(tg_target_object, hwsh_ships[7].object);
    EXPECT_EQ(list(slmpwn_ship_win).selected, 7);

    list().scroll = 480;
    // Ship 7 moves behind ship 15. The list is sorted by range, so ship 7 gets row 15.
    hwsh_ships[7].object->position.z = 3'100;
    frames(3);
    EXPECT_EQ(list().scroll, 480) << "the player has scrolled there";
    EXPECT_EQ(list().selected, 15);
    EXPECT_EQ(tg_lock_counter, 4)
        << "ship 7 has been the target for 4 frames: 3 here, 1 in scene_set_control";

    press(DI_KEY_V);  // targets the next ship by distance, and scrolls to its row
    EXPECT_EQ(lr_selected, 16);
    EXPECT_EQ(list().scroll, 16);
    hw_delete_ship(hwsh_ships[16]);
    frames(2);
    EXPECT_EQ(tg_target_type, TG_NONE);
    EXPECT_EQ(list().selected, 0);
}

// The scanner lists debris only if the ship has the debris analyser. Asteroids need another analyser.
TEST_F(scanner, the_list_of_debris_needs_its_analyser) {
    add({0, 0, 500});
    play("target ship 1");
    EXPECT_FALSE(use(scwn_ship_win, "DEBRIS"));
    equip(HWSH_DEBRIS_ANALYSER);
    frames(1);
    EXPECT_FALSE(use(scwn_ship_win, "ASTEROIDS")) << "the list of asteroids needs another analyser";
    ASSERT_TRUE(use(scwn_ship_win, "DEBRIS"));
    EXPECT_EQ(tg_target_type, TG_SHIP) << "an empty list must not change the target";

    play("debris container at 0 900 0\ndebris container size 3 at 0 400 0\nframes 1");
    hwex_debris[0].cargo = {
        .group = HWEX_COMMODITY, .item = 1, .tons_per_unit = 1, .units = 10, .capacity = 10};
    hwex_debris[1].cargo = {
        .group = HWEX_COMMODITY, .item = 1, .tons_per_unit = 5, .units = 3, .capacity = 15};
    EXPECT_THAT(listed_slots(), ElementsAre(1, 0)) << "at first, the list is sorted by distance";
    EXPECT_EQ(tg_target_object, &hwex_debris[1].object) << "the first in the list becomes the target";
    use(scwn_ship_win, "MASS");
    EXPECT_THAT(listed_slots(), ElementsAre(0, 1)) << "10 tons, then 15 tons";

    equip(HWSH_DEBRIS_ANALYSER, 0);
    frames(1);
    EXPECT_EQ(lr_scanner_type, LR_SPACECRAFT) << "without the analyser the scanner lists ships again";
    EXPECT_FALSE(use(slmpwn_ship_win, "DEBRIS"))
        << "the scanner's window on the solar map has no such button now, either";
}

// In flight the mouse steers the ship, unless the player holds the right button.
TEST_F(scanner, windows_accept_clicks_and_keys_while_the_right_button_frees_the_mouse) {
    play("button 1 1");  // holds the right button, with the pointer over the window
    frames(1);
    for (const int32_t key : {LR_BY_ACTIVITY, LR_BY_SHIP_TYPE}) {
        int x, y;
        ASSERT_TRUE(scene_reach_control(*scwn_ship_win, 0, FIRST_SORT + key, x, y));
        click(x, y);
        EXPECT_EQ(lr_sort_key, key);
    }
    press(DI_KEY_L);  // closes the scanner's window
    EXPECT_TRUE(scwn_ship_win->hidden);
    play("button 1 0");
}
