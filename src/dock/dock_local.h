// dock_local.h: what the shops have in common, and the functions that they call in each other.
#pragma once
#include "dock/dock.h"
#include "dock/dock_trade.h"
#include "ships/hw_ship.h"

constexpr int DC_SHOP_X = 100, DC_SHOP_Y = 150;  // position of a shop's window until the player moves it

// ---- shops that sell goods (dock_trade.cpp)
//
// `group` and `number` name a good: a group of the market, such as EC_GUNS, and the number of the good in
// that group.
enum { DC_CASH_PANE, DC_GOODS_PANE, DC_DETAIL_PANE };  // panes of a shop that sells goods
// Lays out a shop's window: a line for cash and free capacity, and below it the list of goods.
void dc_set_goods_shop(WNT_win& win, const char* caption, WNT_size size, WNT_size list,
                       WNT_callback callback);
ECT_market_item& dc_find_market_item(int group, int number);
bool dc_is_listed(int group, int number);  // true if the player or the market has this good
// Adds the control with which the player buys and sells a good: it changes the number of units in the hold.
void dc_add_hold_spin(WNT_pane& pane, int slot, int group, int number, int x, int y, int width);
// Call this when the player has changed the number of units in the hold with a control that dc_add_hold_spin
// has added: buys or sells these units.
void dc_trade_good(int group, int number);
// Adds units to the hold without a payment, for example a gun that is taken off the ship. A negative number
// takes units out of the hold, for example a gun that is fitted.
void dc_move_to_hold(int group, int number, int32_t units);

void dc_create_stock_win();
void dc_create_stock_list();
void dc_create_eqp_win();
void dc_create_eqp_list();

// ---- shops for weapons (dock_weapon.cpp)
void dcwp_create_gun_win();
void dcwp_create_beam_win();
void dcwp_create_ord_win();
void dcwp_create_gun_list();
void dcwp_create_beam_list();
void dcwp_create_ord_list();
// A shop's list of weapons isn't updated while the player holds the mouse button on one of its controls. This
// function, called in each frame, updates the list afterwards.
void dcwp_create_waiting_lists();

// ---- shops that work on the ship and show it turning: shipyard, workshop, weapon fitters and
// missile loaders (dock_ship_shop.cpp)
enum { DC_LIST_PANE, DC_SHIP_PANE, DC_VIEW_PANE, DC_ACTION_PANE };  // panes of a shop that works on the ship
struct DCT_ship_shop {
    WNT_win* win;
    DCT_ship_view view;  // how the ship is turned
    int32_t gear_angle;  // how far the landing gear is folded out in the picture
    int marked;          // component that is highlighted in the picture, -1 for none
};
extern DCT_ship_shop dc_yard, dc_workshop, dc_fitters, dc_loaders;

// Lays out a shop's window: a list, the ship, and the controls that turn it. `callback` gets only clicks on
// the list.
void dc_set_ship_shop(DCT_ship_shop& shop, WNT_win& win, const char* caption, int height, int ship_height,
                      WNT_callback callback, WNT_draw draw);
// Scrolls the list to its top and sets the view of the ship.
void dc_reset_ship_shop(DCT_ship_shop& shop, const DCT_ship_view& view = {});
void dc_draw_shop_ship(DCT_ship_shop& shop, int x, int y, SDSHT_ship& ship);

// In the lists of the workshop, the weapon fitters and the missile loaders, each row has three slots, and the
// first holds a button. dc_det_row_slot returns the index of a row's button. dc_det_slot_row returns the row
// of a control, or -1 if the control is in no row.
constexpr int dc_det_row_slot(int row) {
    return 10 + 3 * row;
}
constexpr int dc_det_slot_row(int slot) {
    return slot < 10 ? -1 : (slot - 10) / 3;
}
// Returns the component to highlight for a mount: the component for its weapon or, if there is none, the
// component that carries the mount.
int dc_det_mount_comp(const SDSHWPT_weapon_pos& mount);
// Adds a button that names the mount's component and the mount's kind. The name of the kind is cut to
// `kind_length` characters. `item` is a number that the button stores for the caller, and `chosen` says
// whether the button is lit.
void dc_add_mount_row(WNT_pane& pane, int row, int mount, int kind_length, int item, bool chosen);

struct DCT_bill_line {
    int row;  // line of text, 0 for the first
    const char* english;
    int64_t pounds;
};
// Draws a bill below the picture of the ship. x and y are the position of the pane that shows the ship. The
// texts are `columns` characters wide, so that the sums stand below each other.
void dc_draw_bill(int x, int y, int columns, std::initializer_list<DCT_bill_line> lines);
// Returns true if the player has more than this sum (exactly this sum isn't enough). Otherwise shows the
// error text `refusal` and returns false.
bool dc_can_afford(int64_t pounds, const char* refusal);

void dc_create_fit_win();  // dock_fit.cpp
void dc_reset_fitters();
void dc_create_fit_lists();

void dc_create_load_win();  // dock_load.cpp
void dc_reset_loaders();
void dc_create_load_lists();

void dc_create_work_win();  // dock_work.cpp
// The check marks say which components the player wants repaired. They can only be kept if the ship still has
// the same components.
enum DCT_check_marks { DC_KEEP_CHECK_MARKS, DC_CLEAR_CHECK_MARKS };
void dc_create_work_list(DCT_check_marks marks);

void dcyd_create_yard_win();  // dock_yard.cpp
void dcyd_reset_yard();
void dcyd_create_ship_list();

// ---- the Police and the Royal Navy (dock_mission.cpp)
void dcmi_init_mission_wins();
// Lists the contracts that the Police and the Royal Navy offer where the player is docked, and the player's
// crimes with their fines.
void dcmi_reset_mission_lists();
