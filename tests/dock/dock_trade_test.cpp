#include "dock/dock_trade.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <random>

#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "galaxy/star_system.h"
#include "ships/hw_station.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map_win.h"
#include "starmap/star_panels.h"
#include "starmap/system_preview.h"
#include "support/dock.h"

namespace {

using dock_trade = Docked;
constexpr int EARTH = 3, LUNA = 10;                    // body numbers
constexpr int PRECIOUS_METALS = 3, SHIELD_UNIT = 148;  // market items
// Shops have a spin for each good: the number of units that the player has, with three arrows on each side.
// The six arrows, from the left:
enum { LESS_100, LESS_10, LESS_1, MORE_1, MORE_10, MORE_100 };

// Moves the mouse pointer onto an arrow of a spin (a number with arrows on both sides). `slot` is the spin's
// control number in the shop.
void aim_at_arrow(Hand& hand, WNT_win& win, int slot, int arrow) {
    int x, y;
    ASSERT_TRUE(scene_reach_control(win, GOODS, slot, x, y));
    const int width = win.panes[GOODS].components[slot].width;
    const int arrow_width = width < 150 ? 11 : 14;
    const int from_left = arrow * arrow_width + 5, from_right = (MORE_100 - arrow) * arrow_width + 5;
    hand.move(arrow <= LESS_1 ? x - width / 2 + from_left : x + width / 2 - from_right, y);
}

// Clicks an arrow in the stock exchange, which buys or sells goods.
void click_arrow(Hand& hand, int slot, int arrow, int times = 1) {
    aim_at_arrow(hand, *dc_stock_win, slot, arrow);
    for (int i = 0; i < times; ++i) hand.click(hand.x, hand.y);
}

// The player orders goods by changing the number of units in the hold. dc_trade_units then buys or sells as
// many units as stock and cash allow.
TEST_F(dock_trade, an_order_is_limited_by_the_stock_and_the_players_money) {
    const struct {
        const char* what;
        int32_t wanted, owned;       // units that the player wants to have in the hold, and has there now
        int32_t stock, price, cash;  // units that the market has, pounds for a unit, the player's pounds
        int32_t owned_after, cash_after;  // expected after the trade
    } cases[] = {
        // wanted, owned, stock, price, cash; owned_after, cash_after
        {"little stock", 10, 0, 4, 1, 100, 4, 96},
        {"little cash", 10, 0, 99, 300, 1'000, 3, 100},
        {"the last pound", 1, 0, 99, 300, 300, 1, 0},
        {"below nothing", -95, 5, 0, 10, 0, 0, 50},
        {"no purchases in debt", 9, 5, 99, 10, -70, 5, -70},
        {"but sales", 4, 5, 99, 10, -70, 4, -60},
        {"a gift", 7, 0, 99, 0, -5, 7, -5},
        {"a bill beyond 32 bits", 100'000, 0, 100'000, 60'000, 130'000, 2, 10'000},
        {"a full account", 0, 100'000, 0, 60'000, INT32_MAX - 130'000, 99'998, INT32_MAX - 10'000},
    };
    for (auto c : cases) {
        const int32_t units = c.stock + c.owned;  // on the ship and in the market together
        const int32_t cash_per_unit = -c.price;   // how each bought unit changes the player's cash
        // Sets `wanted`, `owned`, `stock` and `cash` to their values after the trade.
        dc_trade_units(c.wanted, c.owned, c.stock, cash_per_unit, c.cash);
        EXPECT_EQ(std::tie(c.wanted, c.owned, c.cash), std::tie(c.owned_after, c.owned_after, c.cash_after))
            << c.what;
        EXPECT_EQ(c.stock + c.owned_after, units) << c.what;
    }
}

// The player buys as much metal as possible at Earth, sells it at Luna, and buys 3 tons of fuel there. The
// first ship can carry 36 tons, of which its equipment takes 2.
TEST_F(dock_trade, a_beginner_trades_between_earth_and_luna_and_buys_fuel_for_a_jump) {
    EXPECT_EQ(player.commodities[EC_DEUTERIUM], 0);
    const int32_t price = dc_market->items[PRECIOUS_METALS].price;
    player.cash = 35 * price + 200;  // enough for one ton more than the ship has room for
    hand.key(SDL_SCANCODE_S);        // opens the stock exchange
    click_arrow(hand, PRECIOUS_METALS, MORE_100);
    EXPECT_EQ(player.commodities[PRECIOUS_METALS], 35);
    EXPECT_STREQ(dc_eqp_win->panes[0].components[0].caption, "CASH 200        FREE HOLD CAPACITY -1");
    hand.key(SDL_SCANCODE_U);  // asks to launch, with one ton too much
    EXPECT_EQ(player.mode, HWSH_DOCKED);
    EXPECT_EQ(take_error(), "Cannot undock. Cargo capacity exceeded");
    click_arrow(hand, PRECIOUS_METALS, LESS_1);
    hand.key(SDL_SCANCODE_U);
    ASSERT_EQ(player.mode, HWSH_LAUNCHING);
    EXPECT_EQ(player.cargo_mass, 36) << "as much as the ship can carry";

    ASSERT_TRUE(scene_enter_dock(gl_sol_index, LUNA));
    click_arrow(hand, PRECIOUS_METALS, LESS_100);
    EXPECT_EQ(player.cash, 200 + price + 34 * dc_market->items[PRECIOUS_METALS].price);
    click_arrow(hand, EC_DEUTERIUM, MORE_1, 3);
    hand.key(SDL_SCANCODE_U);
    for (int i = 0; i < 5'000 && player.mode != HWSH_BY_HAND; ++i) main_step();
    constexpr int NEAREST_STAR = 70'890;  // Hipparcos number
    gl_sel_star = gldb_find_hip_id(NEAREST_STAR);
    hand.key(SDL_SCANCODE_W);  // jumps
    scene_run_frames(110);
    EXPECT_EQ(sl_cur_hip_id, NEAREST_STAR);
    EXPECT_EQ(player.commodities[EC_DEUTERIUM], 0) << "the jump takes 3 tons";
}

// Selects a body of the Solar System on the galactic map. A window of this map shows the system's bodies side
// by side: clicks on them from left to right until `body` is selected.
void select_on_galactic_map(Hand& hand, int body) {
    gl_select_star(gl_sol_index);
    main_step();
    const WNT_pane& bodies = glwn_system_win->panes[1];
    for (int x = 0; x < bodies.width && gl_sel_body != body; x += 10) {
        glwn_planet_win->hidden = 1;  // a click on a body opens this window, which could be in the way
        hand.click_at_once(glwn_system_win->x + bodies.x + x, glwn_system_win->y + bodies.y + 65);
    }
    ASSERT_EQ(gl_sel_body, body);
}

// The player buys 9 tons at Saturn's station, and then opens the station's market on both maps.
TEST_F(dock_trade, both_maps_show_the_market_as_the_player_left_it) {
    constexpr int SATURN = 6;                     // has no city: its only market is at the station
    player.equipment[HWSH_TRADING_COMPUTER] = 1;  // shows markets on the maps
    player.cash = 10'000;
    ASSERT_TRUE(scene_enter_dock(gl_sol_index, SATURN));
    ASSERT_TRUE(scene_order_goods(PRECIOUS_METALS, 9));
    static char list[GLIN_PANEL];
    glin_draw_market_list(*dc_market, list);
    hand.key(SDL_SCANCODE_F1);  // the map of the solar system
    slmpwn_show_body(SATURN);
    EXPECT_THAT(slmpwn_planet_win->panes[3].text, testing::HasSubstr(list));
    hand.key(SDL_SCANCODE_F2);  // the galactic map
    select_on_galactic_map(hand, SATURN);
    EXPECT_THAT(glwn_planet_win->panes[3].text, testing::HasSubstr(list));
}

// The player buys 100 shield units and 10 tons of fuel, waits a minute, and sells them again.
TEST_F(dock_trade, cargo_and_shield_follow_what_the_player_buys_and_sells) {
    constexpr int MINUTE = 2'000;  // frames of 30 ms
    const uint32_t full = hwsh_det_full_shield(player);
    player.cash = 1'000'000;
    for (const int32_t units : {100, -100}) {
        ASSERT_TRUE(scene_order_goods(SHIELD_UNIT, units) && scene_order_goods(EC_DEUTERIUM, units / 10));
        for (int i = 0; i < MINUTE; ++i) main_step();
        EXPECT_EQ(player.cargo_mass, hwsh_det_cargo_mass(player));
    }
    EXPECT_EQ(hwsh_det_full_shield(player), full);
    // 1.1: charging the shield can go a little beyond its full strength.
    EXPECT_LE(player.shield, 1.1 * full) << "the strength of the sold units must be gone";
}

// Buys one unit in each row, so that the stock in the row must change. A row has a spin (a number with arrows
// on both sides) for the number of units, and beside it three labels: name, price and stock.
TEST_F(dock_trade, each_row_shows_the_price_and_stock_of_its_own_goods) {
    player.cash = 10'000'000;
    for (const auto& [shop, group] : {std::pair{dc_stock_win, EC_COMMODITIES}, {dc_eqp_win, EC_EQUIPMENT}})
        for (const WNT_component& spin : std::span(shop->panes[GOODS].components, WN_MAX_COMPONENTS)) {
            if (spin.kind != WN_SPIN) continue;
            const ECT_market_item& item = dc_market->items[EC_GROUP[group].first + spin.item];
            scene_order_goods(EC_GROUP[group].first + spin.item, 1);
            std::vector<std::string> row;
            for (const WNT_component& c : std::span(shop->panes[GOODS].components, WN_MAX_COMPONENTS))
                if (c.kind == WN_LABEL && c.y == spin.y) row.push_back(c.caption);
            EXPECT_THAT(row, testing::UnorderedElementsAre(ec_find_good_name(group, spin.item),
                                                           "£" + std::to_string(item.price),
                                                           std::to_string(item.stock)));
        }
    const std::string cash = "CASH " + std::to_string(player.cash);
    for (const WNT_win* shop : {dc_stock_win, dc_ord_win, dc_gun_win, dc_beam_win, dc_eqp_win})
        EXPECT_THAT(shop->panes[0].components[0].caption, testing::StartsWith(cash)) << shop->name;
}

// The cargo is a ton too heavy. In a dock or a city the player can sell some of it, so the ship must stay
// until then. Where nobody buys cargo, the ship may take off: otherwise it could never leave.
TEST_F(dock_trade, an_overloaded_ship_may_not_leave_a_place_with_a_market) {
    player.commodities[PRECIOUS_METALS] = int32_t(player.ship.cargo_capacity) + 1;
    const struct {
        uint8_t mode;
        bool leaves;
    } places[] = {{HWSH_DOCKED, false}, {HWSH_LANDED_AT_CITY, false}, {HWSH_LANDED, true}};
    for (const auto& place : places) {
        player.mode = place.mode;
        EXPECT_EQ(dc_undock_ship() == 0, place.leaves) << int(place.mode);
        EXPECT_EQ(player.mode != place.mode, place.leaves) << int(place.mode);
    }
}

// Goods of which a planet has a surplus are cheaper in its cities: at the station they cost a tenth more. All
// other goods cost a tenth less at the station than in the cities.
TEST_F(dock_trade, a_city_has_its_own_prices_and_sells_no_ships) {
    const ECT_market at_station = *dc_market;
    constexpr int FIRST_CITY = 0;
    ASSERT_TRUE(scene_enter_dock(gl_sol_index, EARTH, FIRST_CITY));
    for (const int good : {int(EC_DEUTERIUM), PRECIOUS_METALS, SHIELD_UNIT}) {
        const ECT_market_item& item = dc_market->items[good];
        const int32_t tenth = item.price / 10;
        EXPECT_GT(tenth, 0);
        EXPECT_EQ(at_station.items[good].price, item.price + (item.surplus > 0 ? tenth : -tenth)) << good;
    }
    EXPECT_STREQ(dc_yard_win->panes[4].text, "\n No Spacecraft available");
    constexpr int BUY = 0;
    EXPECT_FALSE(press(dc_yard_win, ACTIONS, BUY));
    EXPECT_EQ(dc_undock_ship(), 0);
    EXPECT_TRUE(hwsh_mode_within(player.mode, HWSH_TAKING_OFF, HWSH_TAKE_OFF_LEAVING));
}

// Buys and sells at random, and fits and removes guns and missiles. Fitting costs nothing, so the sums of
// goods and of wealth must never change.
TEST_F(dock_trade, goods_and_money_never_appear_or_vanish_by_trading_and_fitting) {
    player.cash = 300'000;
    // Returns how many units of each good there are, on the ship and in the market together. The last number
    // is the player's money and the value of all goods on the ship.
    const auto take_stock = [this] {
        std::vector<int64_t> sums = count_belongings(player);
        int64_t wealth = player.cash;
        for (size_t i = 0; i < sums.size(); ++i) {
            wealth += sums[i] * dc_market->items[i].price;
            sums[i] += dc_market->items[i].stock;
        }
        sums.push_back(wealth);
        return sums;
    };
    const std::vector<int64_t> before = take_stock();
    std::mt19937 random(23);
    // Returns a random number from 0 to count - 1.
    const auto draw = [&random](int count) { return int(random() % uint32_t(count)); };
    int work = 0;  // how many guns and missiles were fitted or removed
    for (int i = 0; i < 10'000; ++i) {
        const int units = draw(2) ? draw(5) - 2 : draw(201) - 100;  // few or many; a negative number sells
        scene_order_goods(draw(EC_MARKET_ITEMS), units);
        WNT_win* shop = draw(2) ? dc_fit_win : dc_load_win;
        if (draw(4) == 0) press(shop, LIST, row_slot(draw(6)));  // selects another mount or rack
        constexpr int REMOVE = 1, FIT = 10;
        // The shop has these buttons only while there is something to remove or to fit.
        if (press(shop, ACTIONS, draw(2) ? REMOVE : FIT)) ++work;
        if (draw(20) == 0) dc_refresh_market();  // lists the goods again, which must not change any stock
        ASSERT_EQ(take_stock(), before) << "order " << i;
        ASSERT_GE(player.cash, 0);
    }
    EXPECT_GT(work, 500);
}

// The player holds the mouse button on the arrow that buys missiles of type 22, in row 20. Meanwhile the
// missiles of the first row are sold out, so their row disappears. The other rows must not move up before the
// player lets go: otherwise the arrow would suddenly buy missiles of the next type.
TEST_F(dock_trade, a_held_spin_keeps_its_weapon_when_the_market_changes) {
    constexpr int FIRST_TYPE = 2, ROW = 20, TYPE = FIRST_TYPE + ROW;  // types 0 and 1 aren't sold
    constexpr int FIRST_SPIN = 50;                                    // control number of the arrows in row 0
    ECT_market_item* missiles = dc_market->items + EC_GROUP[EC_MISSILES].first;
    for (int i = FIRST_TYPE; i < HWMS_MISSILE_COUNT; ++i) missiles[i].stock = 1'000;
    player.cash = 100'000'000;
    dc_refresh_market();
    hand.key(SDL_SCANCODE_O);  // opens the shop for missiles
    aim_at_arrow(hand, *dc_ord_win, FIRST_SPIN + ROW, MORE_1);
    const WNT_pane& list = dc_ord_win->panes[GOODS];
    const int scroll = list.scroll_y;
    hand.button(true);
    missiles[FIRST_TYPE].stock = 0;
    // Another ship unloads its cargo in this dock, which also updates the shops.
    hwsh_unload_cargo(hwsh_ships[1], *dc_market, HWSH_KEEP_STOCK);
    scene_run_frames(20);
    hand.button(false);
    EXPECT_GT(player.ordnance[TYPE], 2);
    EXPECT_EQ(player.ordnance[TYPE + 1], 0);
    EXPECT_EQ(list.components[0].item, FIRST_TYPE + 1) << "the list has moved up now";
    EXPECT_GT(scroll, 0) << "row 20 can only be seen after scrolling";
    EXPECT_EQ(list.scroll_y, scroll);
}

// S opens the stock exchange, Y the shipyard, and U launches the ship.
TEST_F(dock_trade, keys_open_and_close_the_shops_but_not_while_a_window_is_dragged) {
    hand.key(SDL_SCANCODE_S);
    dc_stock_win->rolled_up = 1;  // only its title bar is visible: the key must open it again, not close it
    hand.key(SDL_SCANCODE_S);
    EXPECT_FALSE(dc_stock_win->hidden || dc_stock_win->rolled_up);
    hand.move(dc_stock_win->x + 200, dc_stock_win->y + 5);  // onto the title bar
    hand.button(true);
    hand.key(SDL_SCANCODE_Y);
    hand.key(SDL_SCANCODE_U);
    hand.button(false);
    EXPECT_TRUE(dc_yard_win->hidden);
    EXPECT_EQ(player.mode, HWSH_DOCKED);
    hand.key(SDL_SCANCODE_S);
    EXPECT_TRUE(dc_stock_win->hidden);
}

// Shipyard, workshop, fitters and loaders each have a window with a view of a ship. At first the ship turns
// there. The player chooses to see it from the front in the window of the fitters. A saved game keeps this
// view, but entering a dock resets it.
TEST_F(dock_trade, views_of_ships_are_saved_and_reset_in_each_dock) {
    press(dc_fit_win, VIEW, DC_FIRST_VIEW_BUTTON + DC_VIEW_FRONT);
    enum { YARD, WORKSHOP, FITTERS, LOADERS, SHOPS };
    DCT_ship_view saved[SHOPS], now[SHOPS];
    dc_save_win_state(saved[YARD], saved[WORKSHOP], saved[FITTERS], saved[LOADERS]);
    EXPECT_EQ(saved[WORKSHOP].kind, DC_VIEW_ROTATE);
    EXPECT_EQ(saved[FITTERS].kind, DC_VIEW_FRONT);
    EXPECT_EQ(saved[FITTERS].y_angle, 180'000) << "thousandths of a degree";
    scene_enter_earth_dock();
    dc_save_win_state(now[YARD], now[WORKSHOP], now[FITTERS], now[LOADERS]);
    EXPECT_EQ(now[FITTERS].kind, DC_VIEW_ROTATE);
    dc_load_win_state(saved[YARD], saved[WORKSHOP], saved[FITTERS], saved[LOADERS]);
    EXPECT_EQ(dc_fit_win->panes[VIEW].components[DC_FIRST_VIEW_BUTTON + DC_VIEW_FRONT].kind, WN_OPTION_ON);
}

}  // namespace
