// dock_weapon.cpp: the shops for light cannons, heavy cannons and missiles. They put what the player buys
// into the hold.
#include <algorithm>
#include <cstdio>

#include "dock/dock_local.h"
#include "screens/weapon_view.h"

// Row n of the list has the button n, and the control FIRST_SPIN + n for buying and selling.
static constexpr int FIRST_SPIN = 50;
static_assert(std::ranges::all_of(EC_GROUP,
                                  [](const ECT_group& g) { return g.used - g.first_sold < FIRST_SPIN; }),
              "the shop's list has no room for all weapons");

namespace {
struct Shop {
    int group;
    WNT_win** win;
    const char *caption, *header;
    int name_width;
    int selected = 0;      // number of the weapon that is shown in detail
    int32_t angle = 0;     // turn of the picture that shows this weapon
    bool waiting = false;  // true: the list must be built again when the player releases the mouse button
};
}  // namespace
// clang-format off
static Shop
    guns     = {EC_GUNS,     &dc_gun_win,  "LIGHT CANNONS", "Gun Type              SELL  HOLD  BUY",       150},
    beams    = {EC_BEAMS,    &dc_beam_win, "HEAVY CANNONS", "Cannon Type                 SELL  HOLD  BUY", 190},
    ordnance = {EC_MISSILES, &dc_ord_win,  "ORDNANCE",      "Missile Type          SELL  HOLD  BUY",       150};
// clang-format on

static WNT_pane& find_list(const Shop& shop) {
    return (*shop.win)->panes[DC_GOODS_PANE];
}

static void select_weapon(Shop& shop, int number) {
    shop.selected = number;
    for (WNT_component& button : std::span(find_list(shop).components, FIRST_SPIN))
        button.lit = button.kind == WN_BUTTON && button.item == number;
}

static void create_list(Shop& shop) {
    // While the player holds the mouse button on a control, the control buys one unit after another. Building
    // the list moves its rows up and down: another weapon could come under the pointer and be bought. So wait
    // until the player releases the button.
    shop.waiting = wn_busy_win == *shop.win && wn_busy_win->input_state == WN_PRESSED;
    if (shop.waiting) return;

    WNT_pane& pane = find_list(shop);
    wn_clear_components(pane);
    int rows = 0;
    for (int number = EC_GROUP[shop.group].first_sold; number < EC_GROUP[shop.group].used; ++number) {
        if (!dc_is_listed(shop.group, number)) continue;
        const int y = 40 + 20 * rows;
        wn_add_button(pane, rows, ec_find_good_name(shop.group, number), 10, y, shop.name_width).item =
            number;
        constexpr int SPIN_WIDTH = 110;
        dc_add_hold_spin(pane, FIRST_SPIN + rows, shop.group, number, shop.name_width + 20, y, SPIN_WIDTH);
        ++rows;
    }
    wn_add_label(pane, rows, shop.header, 10, 14);  // `rows` is the first free index
    // If neither the player nor the market has the selected weapon any more, select the first one.
    const bool gone = rows > 0 && !dc_is_listed(shop.group, shop.selected);
    select_weapon(shop, gone ? pane.components[0].item : shop.selected);
}

void dcwp_create_gun_list() {
    create_list(guns);
}

void dcwp_create_beam_list() {
    create_list(beams);
}

void dcwp_create_ord_list() {
    create_list(ordnance);
}

void dcwp_create_waiting_lists() {
    for (Shop* shop : {&guns, &beams, &ordnance})
        if (shop->waiting) create_list(*shop);
}

static void dcwp_weapon_win_cb(Shop& shop, int component) {
    const WNT_component& control = find_list(shop).components[component];
    if (control.kind != WN_BUTTON && control.kind != WN_SPIN) return;
    select_weapon(shop, control.item);    // `item` is the number of the weapon
    if (control.kind != WN_SPIN) return;  // a WN_SPIN buys and sells
    dc_trade_good(shop.group, control.item);
    // The hold has changed, so update the window that puts weapons from the hold on the ship.
    if (shop.group == EC_MISSILES)
        dc_create_load_lists();
    else
        dc_create_fit_lists();
}

static void dcwp_weapon_win_da_cb(WNT_pane& pane, int x, int y) {
    Shop& shop = *static_cast<Shop*>(pane.data);
    const ECT_market_item& item = dc_find_market_item(shop.group, shop.selected);
    dcwp_draw_weapon_view(pane, x, y, shop.group, shop.selected, shop.angle);
    char price[16], stock[16], text[DCWP_TEXT];
    snprintf(price, sizeof price, "£%d", item.price);
    snprintf(stock, sizeof stock, "%d", item.stock);
    dcwp_create_weapon_text(text, shop.group, shop.selected, price, stock);
    dcwp_draw_weapon_text(pane, x, y + 204, text);
}

static void create_win(Shop& shop, WNT_callback callback) {
    const int list_width = shop.name_width + 140;
    WNT_win& win = **shop.win;
    dc_set_goods_shop(win, shop.caption, {list_width + 310, 337}, {list_width, 257}, callback);
    wn_add_draw_area(win, DC_DETAIL_PANE, {list_width + 30, 20, 250, 282}, WN_FRAMED, dcwp_weapon_win_da_cb,
                     nullptr)
        .data = &shop;
    shop.selected = EC_GROUP[shop.group].first_sold;
}

void dcwp_create_gun_win() {
    create_win(guns, [](int, int component) { dcwp_weapon_win_cb(guns, component); });
}

void dcwp_create_beam_win() {
    create_win(beams, [](int, int component) { dcwp_weapon_win_cb(beams, component); });
}

void dcwp_create_ord_win() {
    create_win(ordnance, [](int, int component) { dcwp_weapon_win_cb(ordnance, component); });
}
