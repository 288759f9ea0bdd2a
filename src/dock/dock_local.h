// dock_local.h: what the shops share, and what they ask of each other.
#pragma once
#include "dock/dock.h"
#include "dock/dock_trade.h"
#include "ships/hw_ship.h"

constexpr int DC_SHOP_X = 100, DC_SHOP_Y = 150;  // where every shop opens at first

// ---- shops that sell goods (dock_trade.cpp). A good is a group of the market and a number in it.
enum { DC_CASH_PANE, DC_GOODS_PANE, DC_DETAIL_PANE };
void dc_set_goods_shop(WNT_win& win, const char* caption, WNT_size size, WNT_size list,
                       WNT_callback callback);
ECT_market_item& dc_find_market_item(int group, int number);
bool dc_is_listed(int group, int number);  // held, or in stock
void dc_add_hold_spin(WNT_pane& pane, int slot, int group, int number, int x, int y, int width);
void dc_trade_good(int group, int number);                   // after its spin has changed the hold
void dc_move_to_hold(int group, int number, int32_t units);  // from the ship, for nothing; negative: onto it

void dc_create_stock_win();
void dc_create_stock_list();
void dc_create_eqp_win();
void dc_create_eqp_list();

// (dock_weapon.cpp)
void dcwp_create_gun_win();
void dcwp_create_beam_win();
void dcwp_create_ord_win();
void dcwp_create_gun_list();
void dcwp_create_beam_list();
void dcwp_create_ord_list();
void dcwp_create_waiting_lists();  // each frame: those that waited for the mouse to let go

// ---- shops that work on the ship, and show it (dock_ship_shop.cpp)
enum { DC_LIST_PANE, DC_SHIP_PANE, DC_VIEW_PANE, DC_ACTION_PANE };
struct DCT_ship_shop {
    WNT_win* win;
    DCT_ship_view view;
    int32_t gear_angle;
    int marked;  // component, -1 none
};
extern DCT_ship_shop dc_yard, dc_workshop, dc_fitters, dc_loaders;

// The window with its list, the ship and the view pane. The callback hears of the list only.
void dc_set_ship_shop(DCT_ship_shop& shop, WNT_win& win, const char* caption, int height, int ship_height,
                      WNT_callback callback, WNT_draw draw);
void dc_reset_ship_shop(DCT_ship_shop& shop, const DCT_ship_view& view = {});
void dc_draw_shop_ship(DCT_ship_shop& shop, int x, int y, SDSHT_ship& ship);

// Rows of mounts, racks and components have three slots each, the first a button.
constexpr int dc_det_row_slot(int row) {
    return 10 + 3 * row;
}
constexpr int dc_det_slot_row(int slot) {
    return slot < 10 ? -1 : (slot - 10) / 3;
}
int dc_det_mount_comp(const SDSHWPT_weapon_pos& mount);  // its weapon, or else what carries it
// A button that names the mount's component and so many characters of its kind.
void dc_add_mount_row(WNT_pane& pane, int row, int mount, int kind_length, int item, bool chosen);

struct DCT_bill_line {
    int row;  // of the font
    const char* english;
    int64_t pounds;
};
void dc_draw_bill(int x, int y, int columns, std::initializer_list<DCT_bill_line> lines);  // below the ship
bool dc_can_afford(int64_t pounds, const char* refusal);  // he must keep a pound; else he is told that

void dc_create_fit_win();  // dock_fit.cpp
void dc_reset_fitters();
void dc_create_fit_lists();
void dc_take_off_weapon(SDSHT_ship& ship, SDSHWPT_weapon_pos& mount);  // into nothing
void dc_stow_weapon(SDSHWPT_weapon_pos& mount);                        // of his ship, into the hold

void dc_create_load_win();  // dock_load.cpp
void dc_reset_loaders();
void dc_create_load_lists();
void dc_stow_missile(HWSHT_missile_rack& rack);  // the last one, into the hold

void dc_create_work_win();  // dock_work.cpp
enum DCT_ticks { DC_KEEP_TICKS, DC_CLEAR_TICKS };
void dc_create_work_list(DCT_ticks ticks);

void dcyd_create_yard_win();  // dock_yard.cpp
void dcyd_reset_yard();
void dcyd_create_ship_list();

// ---- the Police and the Royal Navy (dock_mission.cpp)
void dcmi_init_mission_wins();
void dcmi_reset_mission_lists();  // what is offered here, and his criminal record
