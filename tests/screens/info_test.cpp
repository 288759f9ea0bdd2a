#include "screens/information/info.h"

#include <gmock/gmock.h>

#include <cstring>

#include "player/screen_mode.h"
#include "player/target.h"
#include "screens/information/info_texts.h"
#include "ships/hw_ship_loadout.h"
#include "support/cockpit.h"

using testing::HasSubstr;

struct info : Cockpit {
    // Returns how many components of the ship the information screen lists.
    static int count_component_rows() {
        const WNT_component* controls = in_comp_win->panes[1].components;
        return int(std::count_if(controls, controls + WN_MAX_COMPONENTS,
                                 [](auto& c) { return c.kind == WN_BUTTON; }));
    }
};

// F4 opens and closes the information screen for the ship that the player has targeted.
TEST_F(info, cargo_and_owner_of_another_ship_need_a_signal_interpreter) {
    HWSHT_ship& ship = add({0, 0, 500}, "Shrike");
    ship.murder = 2;
    play("target ship 1");
    press(DI_KEY_F4);
    ASSERT_EQ(sc_screen_mode, SC_TARGET_INFORMATION);
    EXPECT_THAT(in_status_text, HasSubstr("Shrike"));
    EXPECT_STREQ(in_cargo_text, "\nDATA UNAVAILABLE");
    EXPECT_STREQ(in_owner_text, "\nDATA UNAVAILABLE");
    EXPECT_EQ(count_component_rows(), 0);
    press(DI_KEY_F4);
    equip(HWSH_SIGNAL_INTERPRETER);
    press(DI_KEY_F4);
    EXPECT_THAT(in_owner_text, HasSubstr("\nMurder               x 2"));
    EXPECT_GT(count_component_rows(), 5);

    const auto count_triangles = [] {
        const uint32_t before = d3d_counts.triangles;
        frames(1);
        return d3d_counts.triangles - before;
    };
    const uint32_t shrike = count_triangles();
    tg_choose_ship(int(add({0, 0, 900}, "Swift").index));  // as a click in the scanner's list does
    frames(1);
    EXPECT_THAT(in_status_text, HasSubstr("Swift"));
    EXPECT_NE(count_triangles(), shrike) << "the picture shows the Swift, too";
    hw_delete_ship(hwsh_ships[2]);  // the Swift; without a target the screen closes
    frames(1);
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
    press(DI_KEY_F4);
    EXPECT_EQ(sc_screen_mode, SC_FLIGHT);
}

TEST_F(info, a_ship_with_the_most_parts_and_cargo_is_listed_completely) {
    HWSHT_ship& ship = hwsh_player();
    ct_paused = 1;
    std::fill_n(ship.ship.comps, ship.ship.comp_count = SDSH_MAX_COMPS, ship.ship.comps[0]);
    // Gives the ship 777 units of each kind of goods.
    int kinds = 0;
    for (int group = 0; group < EC_GROUPS; ++group) {
        std::fill_n(hwsh_find_goods(ship, group), EC_GROUP[group].used, 777);
        kinds += EC_GROUP[group].used;
    }
    // The screen shows the ship with its landing gear extended. The gear of the real ship must not move.
    const int32_t legs = ship.ship.front_legs.angle;
    in_view_state.retract_gear = 0;
    press(DI_KEY_F3);  // opens the information screen
    press(DI_KEY_S);   // opens its list of components
    EXPECT_FALSE(in_comp_win->hidden || in_comp_win->rolled_up);
    EXPECT_EQ(count_component_rows(), SDSH_MAX_COMPS);
    int items = 0;  // lines with the amount 777
    for (const char* at = in_cargo_text; (at = strstr(at, " 777 ")); ++at) ++items;
    EXPECT_EQ(items, kinds);
    EXPECT_EQ(ship.ship.front_legs.angle, legs);
    press(DI_KEY_S);
    EXPECT_TRUE(in_comp_win->hidden);
}
