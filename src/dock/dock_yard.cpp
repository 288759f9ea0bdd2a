// dock_yard.cpp: the shipyard, which sells the ships that are for sale at the station. The player gives the
// old ship in part payment.
#include <cstring>
#include <utility>

#include "base/utility.h"
#include "dock/dock_local.h"
#include "galaxy/jump.h"
#include "galaxy/star_system.h"
#include "player/screen_camera.h"
#include "screens/help_ship.h"
#include "shipgen/ship_templates.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_value.h"
#include "ships/hw_station.h"
#include "ui/language.h"

static constexpr int DESCRIPTION_PANE = 4, BUY = 0;

namespace {
struct Offer {
    int slot;
    char registration[sizeof HWSHT_ship::registration];  // another ship may be in this slot later
};
}  // namespace
static Offer offers[HWST_BAYS];
static int offer_count, selected;
static char description[HLSH_SPEC_TEXT];

static bool is_for_sale_here(const HWSHT_ship& ship) {
    return ship.object && ship.purpose == HWSH_FOR_SALE && ship.order_a_kind == HWSH_TO_STATION &&
           ship.order_a_id == dc_docked_station;
}

// Returns null if no ship is for sale, or if the selected ship isn't for sale any more.
static HWSHT_ship* find_selected_ship() {
    if (offer_count == 0) return nullptr;
    HWSHT_ship& ship = hwsh_ships[offers[selected].slot];
    return is_for_sale_here(ship) && !strcmp(ship.registration, offers[selected].registration) ? &ship
                                                                                               : nullptr;
}

// ---- the deal

namespace {
struct Deal {            // all in pounds
    int64_t price;       // value of the ship for sale
    int64_t old_value;   // value of the player's ship without its weapons, which the player keeps
    int64_t old_repair;  // what it costs to repair the player's ship
    int64_t trade_in;    // what the player gets for the old ship: old_value - old_repair
    int64_t cost;        // what the player pays: price - trade_in
};
}  // namespace

static Deal det_deal(HWSHT_ship& player, HWSHT_ship& sale) {
    // These calls set cost_totals and weapons_value.
    hwsh_det_ship_cost(player, *dc_market);
    hwsh_det_ship_cost(sale, *dc_market);
    const int64_t price = sale.cost_totals.value, repair = player.cost_totals.repair_cost;
    const int64_t value = int64_t(player.cost_totals.value) - player.weapons_value;
    return {price, value, repair, value - repair, price - (value - repair)};
}

// The designs of the two ships have just been exchanged. Exchanges their positions and docking bays, too, so
// that each hull stays where it is in the station. (The drawables hold the positions, but no models: those
// belong to the designs.)
static void exchange_positions(HWSHT_ship& player, HWSHT_ship& sale) {
    if (sale.station != player.station || sale.bay < 0)
        return;  // the ship for sale wasn't in a bay, so its hull has to stay in the player's bay
    std::swap(*player.object, *sale.object);
    HWSTT_bay* bays = hwst_stations[player.station].bays;
    std::swap(bays[player.bay].ship, bays[sale.bay].ship);
    std::swap(player.bay, sale.bay);
}

static void dcyd_buy_ship(HWSHT_ship& player, HWSHT_ship& sale) {
    hwsh_stow_weapons(player);
    dc_settle_hold();                   // otherwise the shops would charge the player for these weapons
    sale.ship.skin = player.ship.skin;  // the player's new ship keeps the skin of the old ship
    // The records exchange only their designs: so `sale` is still for sale, but is now the old ship.
    std::swap(player.ship, sale.ship);
    hwsh_replace_user_design(player.ship);
    // The name by which a jump finds the design of the player's ship. Has no effect: each jump sets it first.
    ut_copy_text(sl_user_design_name, sizeof sl_user_design_name, player.ship.name);
    sale.format = uint32_t(sdsh_det_ship_format(sale.ship.type, sale.ship.style != 0));
    sale.design = HWSH_NO_DESIGN;  // marks a ship that the player has sold
    hwsh_update_to_new_hull(player);
    hwsh_update_to_new_hull(sale);
    exchange_positions(player, sale);
    sc_set_view_mode(SC_VIEW_DOCKED);  // moves the camera to the bay of the new ship
}

// ---- the window

static void select_offer(int offer) {
    selected = offer;
    for (int i = 0; i < offer_count; ++i) dc_yard_win->panes[DC_LIST_PANE].components[i].lit = i == offer;
    if (const HWSHT_ship* ship = find_selected_ship())
        hlsh_create_ship_spec_text(description, ship->ship);
    else
        ut_copy_text(description, sizeof description, ln_text("\n No Spacecraft available"));
}

void dcyd_create_ship_list() {
    constexpr int ROWS = 4;
    WNT_pane &list = dc_yard_win->panes[DC_LIST_PANE], &actions = dc_yard_win->panes[DC_ACTION_PANE];
    wn_clear_components(list);
    wn_clear_components(actions);
    offer_count = 0;
    for (int slot = 1; slot < HWSH_MAX_SHIPS && offer_count < HWST_BAYS; ++slot) {
        const HWSHT_ship& ship = hwsh_ships[slot];
        if (!is_for_sale_here(ship)) continue;
        const int n = offer_count++;
        offers[n].slot = slot;
        ut_copy_text(offers[n].registration, sizeof offers[n].registration, ship.registration);
        wn_add_button(list, n, ship.ship.name, 10 + 140 * (n / ROWS), 10 + 20 * (n % ROWS), 130).item = slot;
    }
    if (offer_count > 0) wn_add_push_button(actions, BUY, "BUY", 300, 55, 60);
    select_offer(selected < offer_count ? selected : 0);  // the list may have become shorter
}

void dcyd_reset_yard() {
    selected = 0;
    dc_reset_ship_shop(dc_yard);
    dcyd_create_ship_list();
}

static void buy() {
    HWSHT_ship &player = hwsh_player(), *sale = find_selected_ship();
    if (!sale) return dcyd_create_ship_list();
    const int64_t cost = det_deal(player, *sale).cost;
    if (!dc_can_afford(cost, "Cannot afford Selected Ship")) return;
    hwsh_pay(player, -cost);
    hwshdm_repair_ship(player);  // the old ship is sold repaired; `cost` contains the repair
    dcyd_buy_ship(player, *sale);

    dcyd_create_ship_list();
    dc_reset_fitters();  // the new ship has other mounts and racks
    dc_reset_loaders();
    dc_create_work_list(DC_CLEAR_CHECK_MARKS);
    dc_refresh_market();  // the market lists the hold, which now has the weapons of the sold ship
}

static void dcyd_yard_win_cb(int pane, int component) {
    if (pane == DC_LIST_PANE) select_offer(component);
    if (pane == DC_ACTION_PANE) buy();
}

static void dcyd_yard_win_da_cb(WNT_pane&, int x, int y) {
    HWSHT_ship &player = hwsh_player(), *sale = find_selected_ship();
    if (!sale) return;
    dc_draw_shop_ship(dc_yard, x, y, sale->ship);
    const Deal deal = det_deal(player, *sale);
    constexpr int TEXT_COLUMNS = 37;
    dc_draw_bill(x, y, TEXT_COLUMNS,
                 {{0, "Market Value of Selected Ship", deal.price},
                  {2, "Market Value of Current Ship", deal.old_value},
                  {3, "Repair Cost of Current Ship", deal.old_repair},
                  {4, "Trade in Value of Current Ship", deal.trade_in},
                  {6, "Cost to Buy Selected Ship", deal.cost},
                  {7, "Cash", player.cash}});
}

void dcyd_create_yard_win() {
    WNT_win& win = *dc_yard_win;
    dc_set_ship_shop(dc_yard, win, "SHIPYARD", 500, 462, dcyd_yard_win_cb, dcyd_yard_win_da_cb);
    win.panes[DC_LIST_PANE].max_height = 96;  // leaves room for the description below
    wn_add_components(win, DC_ACTION_PANE, {320, 400, 400, 80}, WN_BARE, dcyd_yard_win_cb);
    wn_add_text(win, DESCRIPTION_PANE, {20, 140, 290, 120}, WN_FRAMED, description);
}
