// dock_trade.cpp: buying and selling, and the windows of the stock exchange and the equipment shop.
#include "dock/dock_trade.h"

#include <algorithm>
#include <cstdio>

#include "dock/dock_local.h"
#include "ships/hw_ship_loadout.h"
#include "ui/language.h"

int32_t dc_held_counts[EC_MARKET_ITEMS];

// ---- buying and selling

void dc_trade_units(int32_t& held, int32_t& settled, int32_t& stock, int32_t cash_per_unit, int32_t& cash) {
    const int64_t price = -int64_t(cash_per_unit);
    // Negative if the player sells
    int64_t bought = std::min<int64_t>(int64_t(std::max(held, 0)) - settled, stock);
    if (price > 0)  // the player's cash must stay between 0 and INT32_MAX
        bought = std::clamp(bought, -((int64_t(INT32_MAX) - cash) / price), std::max(cash, 0) / price);
    stock = int32_t(stock - bought);
    cash = int32_t(cash - bought * price);
    held = settled = int32_t(settled + bought);
}

ECT_market_item& dc_find_market_item(int group, int number) {
    return dc_market->items[EC_GROUP[group].first + number];
}

static int32_t& find_held(int group, int number) {
    return hwsh_find_goods(hwsh_player(), group)[number];
}

bool dc_is_listed(int group, int number) {
    return find_held(group, number) > 0 || dc_find_market_item(group, number).stock > 0;
}

void dc_trade_good(int group, int number) {
    ECT_market_item& item = dc_find_market_item(group, number);
    HWSHT_ship& player = hwsh_player();
    dc_trade_units(find_held(group, number), dc_held_counts[EC_GROUP[group].first + number], item.stock,
                   -item.price, player.cash);
    // If the player has sold shield units, the remaining units may be too few for the shield's present
    // strength.
    player.shield = std::min(player.shield, hwsh_det_full_shield(player));
    dc_update_cash_text();
}

void dc_settle_hold() {
    for (int group = 0; group < EC_GROUPS; ++group)
        std::copy_n(hwsh_find_goods(hwsh_player(), group), EC_GROUP[group].used,
                    dc_held_counts + EC_GROUP[group].first);
}

void dc_move_to_hold(int group, int number, int32_t units) {
    find_held(group, number) += units;
    dc_held_counts[EC_GROUP[group].first + number] += units;
}

// ---- what the five shops have in common

static void dc_write_cash_text(char (&text)[WN_CAPTION + 1]) {
    const HWSHT_ship& player = hwsh_player();
    snprintf(text, sizeof text, ln_text("CASH %-8d   FREE HOLD CAPACITY %d"), player.cash,
             player.ship.cargo_capacity - hwsh_det_cargo_mass(player));
}

void dc_update_cash_text() {
    char text[WN_CAPTION + 1];
    dc_write_cash_text(text);
    for (WNT_win* shop : {dc_stock_win, dc_ord_win, dc_gun_win, dc_beam_win, dc_eqp_win})
        wn_set_caption(shop->panes[DC_CASH_PANE].components[0], text);
}

void dc_set_goods_shop(WNT_win& win, const char* caption, WNT_size size, WNT_size list,
                       WNT_callback callback) {
    wn_set_window(win, caption, {DC_SHOP_X, DC_SHOP_Y, size.width, size.height});
    wn_add_label(wn_add_components(win, DC_CASH_PANE, {10, 20, list.width, 30}, WN_BARE, nullptr), 0, "", 10,
                 10);
    wn_add_components(win, DC_GOODS_PANE, {10, 60, list.width, list.height}, WN_FRAMED, callback);
}

void dc_add_hold_spin(WNT_pane& pane, int slot, int group, int number, int x, int y, int width) {
    // The player chooses how many units to keep in the hold. A number below 0 counts as 0: sell all units.
    constexpr int MOST = 100'000;
    wn_add_spin(pane, slot, "", x, y, width, &find_held(group, number), -MOST, MOST, 1).item = number;
}

// ---- a row for each good: name, units in the hold, price, stock

namespace {
struct Row_slots {  // indices of the row's controls
    int spin, stock, name, price;
};
}  // namespace

static void write_stock(WNT_component& label, int group, int number) {
    char text[16];
    snprintf(text, sizeof text, "%d", dc_find_market_item(group, number).stock);
    wn_set_caption(label, text);
}

static void add_row(WNT_pane& pane, const Row_slots& slots, int group, int number, int row, int spin_x) {
    const int y = 40 + 23 * row;
    char price[16];
    snprintf(price, sizeof price, "£%d", dc_find_market_item(group, number).price);
    wn_add_label(pane, slots.name, ec_find_good_name(group, number), 10, y);
    dc_add_hold_spin(pane, slots.spin, group, number, spin_x, y, 150);
    wn_add_label(pane, slots.price, price, spin_x + 156, y);
    write_stock(wn_add_label(pane, slots.stock, "", spin_x + 212, y), group, number);
}

// ---- the stock exchange

static constexpr int COMMODITIES = EC_GROUP[EC_COMMODITIES].used, FIRST_STOCK_SLOT = 30;

// The control for buying and selling has the commodity's own number as its index.
static constexpr Row_slots det_stock_slots(int commodity) {
    const int name = FIRST_STOCK_SLOT + COMMODITIES + 2 * commodity;
    return {commodity, FIRST_STOCK_SLOT + commodity, name, name + 1};
}
static_assert(COMMODITIES <= FIRST_STOCK_SLOT && det_stock_slots(COMMODITIES).name < WN_MAX_COMPONENTS,
              "the stock exchange has no slots for so many commodities: raise FIRST_STOCK_SLOT");

static void dc_stock_win_cb(int, int component) {
    if (component >= COMMODITIES) return;
    dc_trade_good(EC_COMMODITIES, component);
    write_stock(dc_stock_win->panes[DC_GOODS_PANE].components[det_stock_slots(component).stock],
                EC_COMMODITIES, component);
}

void dc_create_stock_win() {
    dc_set_goods_shop(*dc_stock_win, "STOCK EXCHANGE", {530, 580}, {480, 500}, dc_stock_win_cb);
}

void dc_create_stock_list() {
    WNT_pane& pane = dc_stock_win->panes[DC_GOODS_PANE];
    wn_clear_components(pane);
    for (int i = 0; i < COMMODITIES; ++i) add_row(pane, det_stock_slots(i), EC_COMMODITIES, i, i, 190);
    const int first_free_slot = det_stock_slots(COMMODITIES).name;
    wn_add_label(pane, first_free_slot, "Stock Item               Sell     HOLD     Buy  Price   Quantity",
                 10, 14);
}

// ---- equipment

static constexpr int FIRST_EQUIPMENT_SLOT = 10, EQUIPMENT_SLOTS = 5;  // a row uses 4 of its 5 slots

static constexpr Row_slots det_equipment_slots(int item) {
    const int first = FIRST_EQUIPMENT_SLOT + EQUIPMENT_SLOTS * item;
    return {first, first + 1, first + 2, first + 3};
}

static void dc_eqp_win_cb(int, int component) {
    const int item = (component - FIRST_EQUIPMENT_SLOT) / EQUIPMENT_SLOTS;
    if (item < 0 || item >= HWSH_EQUIPMENT || component != det_equipment_slots(item).spin) return;
    dc_trade_good(EC_EQUIPMENT, item);
    write_stock(dc_eqp_win->panes[DC_GOODS_PANE].components[det_equipment_slots(item).stock], EC_EQUIPMENT,
                item);
}

void dc_create_eqp_win() {
    dc_set_goods_shop(*dc_eqp_win, "EQUIPMENT SHOP", {530, 396}, {480, 318}, dc_eqp_win_cb);
}

static void dc_create_eqp_row(WNT_pane& pane, int item, int row) {
    add_row(pane, det_equipment_slots(item), EC_EQUIPMENT, item, row, 197);
}

void dc_create_eqp_list() {
    WNT_pane& pane = dc_eqp_win->panes[DC_GOODS_PANE];
    wn_clear_components(pane);
    wn_add_label(pane, 0, "Equipment Item            Sell     HOLD     Buy  Price   Quantity", 10, 14);
    for (int item = 0, row = 0; item < HWSH_EQUIPMENT; ++item)
        if (dc_is_listed(EC_EQUIPMENT, item)) dc_create_eqp_row(pane, item, row++);
}
