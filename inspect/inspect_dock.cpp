// inspect_dock.cpp: commands that trade in a dock, and draw its windows, the ship advertisement and the
// models in the help.
#include <algorithm>
#include <cstdio>
#include <numeric>

#include "base/utility.h"
#include "dock/dock.h"
#include "inspect.h"
#include "render/advert.h"
#include "render/hw_ship_mirror_text.h"
#include "scenes/controls.h"
#include "scenes/dock.h"
#include "scenes/game.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_value.h"

static int refuse(const char* reason) {
    fprintf(stderr, "inspect: %s\n", reason);
    return 2;
}

// `city` is -1 for the station. Runs no frame, so the market is as the game has created it.
static bool start_in_dock(const Arguments& arguments, int city, const std::string& cash) {
    d3d_no_window = true;
    scene_start_game();
    if (!scene_enter_dock(find_star(arguments[0]), std::stoi(arguments[1]), city)) return false;
    hwsh_player().cash = std::stoi(cash);
    return true;
}

// shop HIP BODY CITY CASH [ITEM:CHANGE]...: buys and sells in a city, or in the station if CITY is -1. Prints
// the player's cash, mass of the cargo, capacity of the ship and whether it is too heavy to launch (1: yes),
// then a line for each item: number, price, stock, and how many the player has.
int inspect_shop(const Arguments& arguments) {
    if (!start_in_dock(arguments, std::stoi(arguments[2]), arguments[3])) return refuse("no dock is there");
    for (size_t i = 4; i < arguments.size(); ++i) {
        int item, change;
        if (sscanf(arguments[i].c_str(), "%d:%d", &item, &change) != 2 || item < 0 || item >= EC_MARKET_ITEMS)
            return refuse("an order is ITEM:CHANGE, with an item from 0 to 177");
        scene_order_goods(item, change);
    }
    const HWSHT_ship& player = hwsh_player();
    // Launches the ship, unless it is too heavy.
    const int too_heavy = dc_undock_ship();
    printf("%d\t%d\t%d\t%d\n", player.cash, hwsh_det_cargo_mass(player), player.ship.cargo_capacity,
           too_heavy);
    for (int group = 0; group < EC_GROUPS; ++group)
        for (int i = 0; i < EC_GROUP[group].used; ++i) {
            const int item = EC_GROUP[group].first + i;
            printf("%d\t%d\t%d\t%d\n", item, dc_market->items[item].price, dc_market->items[item].stock,
                   hwsh_find_goods(player, group)[i]);
        }
    return 0;
}

// Prints the ship's cash and name, then how many weapons it has: fitted, guns in the hold, missiles in racks
// and in the hold.
static void print_belongings(const HWSHT_ship& ship) {
    const auto sum = [](const auto& counts) { return std::reduce(std::begin(counts), std::end(counts)); };
    int32_t racks[HWMS_MISSILE_COUNT];
    hwsh_count_rack_missiles(ship, racks);
    const auto fitted = std::ranges::count_if(ship.ship.mounts, [](const auto& m) { return m.weapon >= 0; });
    printf("%d\t%s\t%d\t%d\t%d\t%d\n", ship.cash, ship.ship.name, int(fitted),
           sum(ship.light_cannons) + sum(ship.heavy_cannons), sum(racks), sum(ship.ordnance));
}

// shipyard HIP BODY CASH PERCENT: at the station of this body, gives the player this cash, damages the
// player's ship by this percentage, and trades it in for the first ship on sale. Prints four amounts of
// money: the old ship's value, the value of its weapons, its repair cost, and the new ship's value. Then
// prints what the player owns before and after the trade.
int inspect_shipyard(const Arguments& arguments) {
    constexpr int OFFERS = 0, ACTIONS = 3;            // panes of the shipyard's window
    constexpr int BUY = 0;                            // number of the button in the pane ACTIONS
    if (!start_in_dock(arguments, -1, arguments[2]))  // -1: in the station, not in a city
        return refuse("no station is there");
    const WNT_component& first = dc_yard_win->panes[OFFERS].components[0];
    if (!wn_in_use(first)) return refuse("no ship is for sale there");
    HWSHT_ship &player = hwsh_player(), &sale = hwsh_ships[first.item];
    scene_damage_ship(player, std::clamp(std::stoi(arguments[3]), 0, 100));
    // Computes the values that are printed: cost_totals and weapons_value.
    hwsh_det_ship_cost(player, *dc_market);
    hwsh_det_ship_cost(sale, *dc_market);
    printf("%u\t%u\t%u\t%u\n", player.cost_totals.value, player.weapons_value, player.cost_totals.repair_cost,
           sale.cost_totals.value);
    print_belongings(player);
    dc_yard_win->panes[ACTIONS].callback(ACTIONS, BUY);  // as if the player had clicked on the button
    print_belongings(player);
    return 0;
}

static void start_at_earth() {
    scene_start_game();
    scene_enter_earth_dock();
}

// dock WINDOW FILE.png [PANE:COMPONENT[=VALUE]]...: opens a window of the dock, uses its controls, and prints
// a line for each control.
int inspect_dock(const Arguments& arguments) {
    start_at_earth();
    WNT_win* win = scene_open_dock_window(arguments[0]);
    if (!win) return refuse("the dock has no such window; scenes/dock.h lists them");
    scene_run_frames(1);
    for (size_t i = 2; i < arguments.size(); ++i)
        if (!scene_use_control(*win, arguments[i])) return 2;
    printf("%s%s", scene_list_controls(*win).c_str(), scene_list_error(*dc_error_win).c_str());
    return save_picture(arguments[1]);
}

// advert FRAMES FILE.png: draws the advertisement that screens in stations show (a turning ship that is for
// sale), after this number of frames.
int inspect_advert(const Arguments& arguments) {
    scene_start_game(2 * HWSHMT_WIDTH, 2 * HWSHMT_HEIGHT);
    ad_init_ship_advert();
    scene_show_advert();
    for (int frames = std::stoi(arguments[0]); frames > 0; --frames) {
        ad_update_ship_advert();
        scene_show_advert();
    }
    return save_picture(arguments[1]);
}

// help spacecraft|weapons ROW FILE.png: draws the help about spacecraft or weapons, with the model that
// belongs to this row of the list.
int inspect_help(const Arguments& arguments) {
    start_at_earth();
    std::string title = arguments[0];
    ut_upper_case(title.data());
    if (!scene_open_help_topic(title, std::stoi(arguments[1])))
        return refuse("there is no such topic or row");
    return save_picture(arguments[2]);
}
