// dock.h: for tests in the dock. Each test begins with a new game at Earth's station. No window is opened,
// and nothing is drawn.
#pragma once
#include <gtest/gtest.h>

#include "dock/dock.h"
#include "frame/init.h"
#include "frame/init_game.h"
#include "frame/main_loop.h"
#include "player/screen_mode.h"
#include "scenes/controls.h"
#include "scenes/dock.h"
#include "scenes/game.h"
#include "scenes/hand.h"
#include "ships/hw_ship_loadout.h"
#include "support/models.h"

enum { LIST = 0, GOODS = 1, VIEW = 2, ACTIONS = 3 };  // the panes of a shop's window

struct Docked : testing::Test {
    HWSHT_ship& player = hwsh_player();
    Hand hand{main_step};

    static void SetUpTestSuite() {
        d3d_no_window = true;
        scene_start_game();
    }
    static void TearDownTestSuite() { in_shut_down(); }
    void SetUp() override {
        in_restart_game();
        ASSERT_TRUE(scene_enter_earth_dock());
        for (WNT_win* win = dc_main_win->next; win; win = win->next) win->hidden = 1;
    }

    // Uses a control as a click would, but without running a frame. Returns false if the control doesn't
    // exist.
    static bool press(WNT_win* win, int pane, int component) {
        const WNT_component& control = win->panes[pane].components[component];
        if (!wn_in_use(control)) return false;
        if (control.kind == WN_CHECK_BOX) wn_set_value(control.value, !wn_get_value(control.value));
        win->panes[pane].callback(pane, component);
        return true;
    }
    // Returns the first control of a row in the list of the workshop, the fitters or the loaders. Each row
    // has three controls, and the first row begins with control 10.
    static int row_slot(int row) { return 10 + 3 * row; }
    // Closes the error window and returns its text, or "" if the window wasn't open.
    static std::string take_error() {
        if (std::exchange(dc_error_win->hidden, 1)) return "";
        return dc_error_win->error_text;
    }
};

// Returns for each item that markets sell how many the ship has: in the cargo hold, mounted as guns, or in
// missile racks. The index is the number of the item in the market, where one group of goods (guns, missiles
// and so on) follows the other.
inline std::vector<int64_t> count_belongings(const HWSHT_ship& ship) {
    std::vector<int64_t> units(EC_MARKET_ITEMS);
    int32_t racks[HWMS_MISSILE_COUNT];
    hwsh_count_rack_missiles(ship, racks);
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i)
            units[size_t(EC_GROUP[group].first + i)] =
                hwsh_find_goods(ship, group)[i] + (group == EC_MISSILES ? racks[i] : 0);
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts) {
        if (mount.weapon < 0) continue;  // the mount is empty
        const int group = mount.kind < SDSH_HEAVY_MOUNT ? EC_GUNS : EC_BEAMS;
        ++units[size_t(EC_GROUP[group].first + mount.weapon)];
    }
    return units;
}
