// The shops in the dock that change the player's ship: the fitters mount guns, the loaders put missiles into
// the racks, the workshop repairs the ship, and the shipyard sells another one.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <algorithm>

#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "galaxy/star_system.h"
#include "options/saves/save.h"
#include "player/command_results.h"
#include "shipgen/ship_templates.h"
#include "shipgen/sys_ship_weapon_design.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_value.h"
#include "ships/hw_station.h"
#include "support/dock.h"
#include "weapons/guns/guns.h"

namespace {

// Controls of the pane ACTIONS in the shops. The fitters mount guns on the ship, and the loaders put missiles
// into its racks. The button FIT does this with the weapon that is selected in the list CHOICES.
enum { REMOVE = 1, REMOVE_AND_REPAIR = 2, CHOICES = 9, FIT = 10 };  // fitters and loaders
enum { FIX_SELECTED = 0, FIX_ALL = 1 };                             // workshop
enum { BUY = 0 };                                                   // shipyard

// In the workshop and the shipyard, a player who has exactly the price can't pay: at least one pound must be
// left over.
struct dock_ship : Docked {
    static HWSHT_ship& first_on_sale() { return hwsh_ships[dc_yard_win->panes[LIST].components[0].item]; }
    // Removes all ships on sale but one, and returns this ship.
    static HWSHT_ship& leave_one_on_sale() {
        const WNT_component* offers = dc_yard_win->panes[LIST].components;
        for (int row = 1; wn_in_use(offers[row]); ++row) hw_delete_ship(hwsh_ships[offers[row].item]);
        dc_init_dock_screen();
        return first_on_sale();
    }

    // Returns the index of the ship's first component of this type.
    int find_comp(uint32_t type) {
        const auto comps = sdsh_comps(player.ship);
        return int(std::ranges::find(comps, type, &SDSHT_ship_comp::type) - comps.begin());
    }
    // Selects the first row of the fitters' window and returns its mount.
    SDSHWPT_weapon_pos& choose_first_mount() {
        press(dc_fit_win, LIST, row_slot(0));
        return player.ship.mounts[dc_fit_win->panes[LIST].components[row_slot(0)].item];
    }
    // Sets the check mark of this component in the workshop's list.
    static void mark_for_repair(int comp) {
        int row = 0;
        while (dc_work_win->panes[LIST].components[row_slot(row)].item != comp) ++row;
        press(dc_work_win, LIST, row_slot(row) + 2);  // the third control of the row is its check box
    }
    // Selects each row of a shop in turn and presses a button as often as it works: FIT until the mount
    // or missile rack is full, or REMOVE until it is empty. Returns the number of presses.
    static int work_on_all_rows(WNT_win* shop, int button) {
        int count = 0;
        for (int row = 0; press(shop, LIST, row_slot(row)); ++row) {
            while (press(shop, ACTIONS, button)) ++count;
            press(shop, LIST, row_slot(row));
        }
        return count;
    }
    // Jumps to a star and docks at the first body there that has a dock. Returns false if there is none.
    static bool jump_and_dock(int star) {
        sl_jump_to_solar_system(star, SL_VISIT, 0);
        for (int body = 1; body < pl_planet_count; ++body)
            if (scene_enter_dock(star, body)) return true;
        return false;
    }
};

// The fitters can remove a damaged cannon only if they also repair it. A destroyed cannon is shot off, and
// can be neither removed nor repaired. dc_init_dock_screen updates the shops after each change of the damage.
TEST_F(dock_ship, a_damaged_cannon_is_removed_only_with_a_repair_and_a_destroyed_one_is_lost) {
    SDSHWPT_weapon_pos& mount = choose_first_mount();
    SDSHT_ship_comp& cannon = player.ship.comps[mount.weapon_comp];
    const std::vector<int64_t> before = count_belongings(player);
    cannon.damage = cannon.damage_limit / 2;
    dc_init_dock_screen();
    choose_first_mount();
    // The player has exactly the price of the repair. That isn't enough: one pound must be left over.
    const int32_t cost = int32_t(player.component_costs[mount.weapon_comp].repair_cost);
    player.cash = cost;
    EXPECT_FALSE(press(dc_fit_win, ACTIONS, REMOVE));
    ASSERT_TRUE(press(dc_fit_win, ACTIONS, REMOVE_AND_REPAIR));
    EXPECT_EQ(take_error(), "Cannot afford to remove & repair weapon");
    player.cash = cost + 1;
    press(dc_fit_win, ACTIONS, REMOVE_AND_REPAIR);
    EXPECT_EQ(std::tuple(player.cash, mount.weapon, cannon.damage), std::tuple(1, -1, SDSH_REMOVED));
    ASSERT_TRUE(press(dc_fit_win, ACTIONS, FIT));
    EXPECT_EQ(cannon.damage, 0u);
    EXPECT_EQ(count_belongings(player), before);

    cannon.damage = cannon.damage_limit;
    hwshdm_propagate_destruction(player);
    dc_init_dock_screen();
    choose_first_mount();
    EXPECT_FALSE(press(dc_fit_win, ACTIONS, REMOVE) || press(dc_fit_win, ACTIONS, REMOVE_AND_REPAIR));

    // The workshop can't repair a cannon that was shot off.
    mount.weapon = -1;
    cannon.damage = cannon.damage_limit;
    dc_init_dock_screen();
    mark_for_repair(mount.weapon_comp);
    for (const int button : {FIX_SELECTED, FIX_ALL}) {
        press(dc_work_win, ACTIONS, button);
        EXPECT_TRUE(hwshdm_is_destroyed(cannon)) << button;
        EXPECT_THAT(take_error(), testing::HasSubstr("shot off")) << button;
    }
    cannon.damage = SDSH_REMOVED;
    dc_init_dock_screen();
    press(dc_work_win, ACTIONS, FIX_ALL);
    EXPECT_EQ(take_error(), "") << "an empty mount needs no repair";
}

TEST_F(dock_ship, damage_in_the_dock_is_immediately_seen_in_the_shops) {
    SDSHT_ship_comp& cannon = player.ship.comps[choose_first_mount().weapon_comp];
    hwshdm_damage_component(cannon, cannon.damage_limit / 2);
    hwshdm_process_damage(player, nullptr);
    EXPECT_FALSE(press(dc_fit_win, ACTIONS, REMOVE)) << "a damaged cannon can't be removed without a repair";
    EXPECT_TRUE(press(dc_fit_win, ACTIONS, REMOVE_AND_REPAIR));
}

TEST_F(dock_ship, no_cannon_can_be_fitted_to_a_destroyed_part) {
    SDSHT_ship_comp& carrier = player.ship.comps[choose_first_mount().hull_comp];
    ASSERT_TRUE(press(dc_fit_win, ACTIONS, REMOVE));
    for (const bool gone : {true, false}) {
        carrier.damage = gone ? carrier.damage_limit : carrier.damage_limit / 2;
        dc_init_dock_screen();
        choose_first_mount();
        EXPECT_EQ(press(dc_fit_win, ACTIONS, FIT), !gone);
    }
}

// Puts one cannon of each type that markets sell into the ship's hold: guns and beam weapons.
static void load_one_cannon_of_each_type(HWSHT_ship& ship) {
    for (const int group : {EC_GUNS, EC_BEAMS}) {
        int32_t* units = hwsh_find_goods(ship, group);
        for (int type = EC_GROUP[group].first_sold; type < EC_GROUP[group].used; ++type) units[type] = 1;
    }
}

// For a mount, the fitters must list only the cannons that it can take. The kind of a mount is its size class
// plus 0 (a fixed gun), 10 (a turret) or 20 (a heavy mount, for beam weapons).
TEST_F(dock_ship, each_mount_takes_cannons_up_to_its_size_class) {
    load_one_cannon_of_each_type(player);
    SDSHWPT_weapon_pos& mount = choose_first_mount();
    press(dc_fit_win, ACTIONS, REMOVE);
    for (const int16_t kind : {0, 4, 8, 10, 14, 18, 20, 22, 25}) {
        mount.kind = kind;
        dc_init_dock_screen();
        choose_first_mount();
        int largest = -1;  // size class of the largest cannon in the list
        const WNT_component& list = dc_fit_win->panes[ACTIONS].components[CHOICES];
        for (const WNT_row& row : std::span(list.rows, size_t(list.row_count)))
            largest = std::max(largest, kind < SDSH_HEAVY_MOUNT ? hwgn_gun_defs[row.value].size_class
                                                                : hwgnbm_beam_defs[row.value].size_class);
        EXPECT_EQ(largest, kind % 10) << sdsh_find_mount_kind_name(kind);
    }
}

// The window of the fitters has a row for each mount. Gives the mounts for fixed guns different size classes,
// and compares the names in the rows with the mounts.
TEST_F(dock_ship, each_row_of_the_fitters_window_names_its_own_mount) {
    int kind = 0;  // 0 to 8: mounts for fixed guns, of nine size classes
    for (SDSHWPT_weapon_pos& mount : player.ship.mounts)
        if (hwgn_is_fixed(mount)) mount.kind = int16_t(kind++ % 9);
    dc_init_dock_screen();
    const WNT_component* rows = dc_fit_win->panes[LIST].components;
    for (int row = 0; wn_in_use(rows[row_slot(row)]); ++row) {
        const WNT_component& button = rows[row_slot(row)];
        const std::string name = sdsh_find_mount_kind_name(player.ship.mounts[button.item].kind);
        EXPECT_THAT(button.caption, testing::HasSubstr(name.substr(0, 18))) << "the column shows 18 letters";
    }
}

// Empties the racks and puts two missiles of each type into the hold. Then chooses the third type of the list
// and presses FIT three times: when this type is used up, the rack gets the first type of the list. REMOVE
// takes the last missile out again.
TEST_F(dock_ship, a_rack_takes_missiles_that_fit_and_returns_the_last_one_first) {
    HWSHT_missile_rack& rack = player.missile_racks[0];
    work_on_all_rows(dc_load_win, REMOVE);
    std::fill_n(player.ordnance, HWMS_MISSILE_COUNT, 2);
    dc_init_dock_screen();
    press(dc_load_win, LIST, row_slot(0));
    WNT_component& list = dc_load_win->panes[ACTIONS].components[CHOICES];
    for (const WNT_row& row : std::span(list.rows, size_t(list.row_count)))
        EXPECT_LE(uint32_t(hwms_missile_defs[row.value].rack_class), rack.missile_class) << row.text;
    list.selected = 2;
    const int first = list.rows[0].value, chosen = list.rows[2].value;  // types of missiles
    const int64_t assets = sv_det_ship_assets(player);
    for (int i = 0; i < 3; ++i) press(dc_load_win, ACTIONS, FIT);
    EXPECT_EQ(sv_det_ship_assets(player), assets)
        << "missiles are worth the same in the rack and in the hold";
    EXPECT_THAT(std::vector(rack.missiles, rack.missiles + 4),
                testing::ElementsAre(chosen, chosen, first, -1));  // -1: no missile
    press(dc_load_win, ACTIONS, REMOVE);
    EXPECT_EQ(std::tuple(rack.loaded, rack.missiles[2], player.ordnance[first]), std::tuple(2u, -1, 2));
}

// Opens the tactical screen, on which a pilot launches missiles, while the shop that loads missile racks is
// open.
TEST_F(dock_ship, no_missile_can_be_launched_in_the_dock) {
    const std::vector<int64_t> before = count_belongings(player);
    press(dc_load_win, LIST, row_slot(0));  // selects the first missile rack
    hand.key(SDL_SCANCODE_F5);              // opens the tactical screen
    ASSERT_EQ(sc_screen_mode, SC_TACTICAL);
    hand.key(SDL_SCANCODE_1);  // launches a missile if the ship isn't docked
    EXPECT_STREQ(scwn_error_win->error_text, "Cannot launch Missiles whilst Docked");
    hand.key(SDL_SCANCODE_F5);  // back to the dock
    EXPECT_EQ(count_belongings(player), before);

    // As if a hit had destroyed the missiles while the window is open. REMOVE must then do nothing.
    player.missile_racks[0].loaded = 0;
    press(dc_load_win, ACTIONS, REMOVE);
    EXPECT_EQ(player.missile_racks[0].loaded, 0u);
}

// The landing leg carries the foot. Both are destroyed, and nothing else is damaged. Repairing the foot alone
// fails and costs nothing.
TEST_F(dock_ship, a_part_can_only_be_repaired_together_with_the_part_that_carries_it) {
    const int leg = find_comp(SDSH_FRONT_LOWER_LEG), foot = find_comp(SDSH_FRONT_FOOT);
    SDSHT_ship_comp* comps = player.ship.comps;
    for (const int comp : {leg, foot}) comps[comp].damage = comps[comp].damage_limit;
    hwshdm_assess_components(player);
    ASSERT_TRUE(hwshdm_det_parent_destroyed(player, foot));
    player.radius = 1;  // a wrong value, which the repair must replace
    dc_init_dock_screen();
    // The player has exactly the price for repairing both parts.
    const int32_t cost = int32_t(player.cost_totals.repair_cost);
    player.cash = cost;
    press(dc_work_win, ACTIONS, FIX_ALL);
    EXPECT_EQ(take_error(), "Cannot afford Repair Entire Ship");
    mark_for_repair(foot);
    press(dc_work_win, ACTIONS, FIX_SELECTED);
    EXPECT_EQ(player.cash, cost);
    EXPECT_EQ(comps[foot].damage, comps[foot].damage_limit);
    EXPECT_THAT(take_error(), testing::HasSubstr("Still broken: Front Foot\n"));
    mark_for_repair(leg);  // the foot is still marked, too
    press(dc_work_win, ACTIONS, FIX_SELECTED);
    EXPECT_EQ(take_error(), "Cannot afford Repair Selected Components");
    ++player.cash;
    press(dc_work_win, ACTIONS, FIX_SELECTED);
    EXPECT_EQ(take_error(), "");
    EXPECT_EQ(player.cash, 1);
    for (const int comp : {leg, foot}) EXPECT_EQ(comps[comp].damage, 0u);
    EXPECT_TRUE(player.legs_ok);
    EXPECT_EQ(player.radius, player.ship.size);
}

// Without its cockpit the ship is a wreck, and it stays one until its wings are whole, too. The test destroys
// the cockpit and a wing, and repairs them one after the other.
TEST_F(dock_ship, a_repaired_wreck_charges_its_shield_as_soon_as_it_could_fly_again) {
    const auto charges = [this] {  // runs some frames and returns whether the shield has become stronger
        const uint32_t before = player.shield;
        for (int i = 0; i < 10; ++i) main_step();
        return player.shield > before;
    };
    player.cash = 100'000'000;
    player.shield = 0;
    const int cockpit = find_comp(SDSH_COCKPIT), wing = find_comp(SDSH_TOP_WING);
    for (const int comp : {cockpit, wing})
        player.ship.comps[comp].damage = player.ship.comps[comp].damage_limit;
    hwshdm_process_damage(player, nullptr);
    ASSERT_EQ(player.purpose, HWSH_WRECK);
    EXPECT_FALSE(charges());
    for (const int comp : {cockpit, wing}) {
        dc_init_dock_screen();
        mark_for_repair(comp);
        press(dc_work_win, ACTIONS, FIX_SELECTED);
        ASSERT_EQ(player.ship.comps[comp].damage, 0u);
        EXPECT_EQ(charges(), comp == wing) << "the ship needs both parts to fly";
    }
}

// Saving computes the ship's value with the prices at station 0, and this also changes the prices of repairs.
// The player is at another station, so the workshop must compute its own prices again.
TEST_F(dock_ship, saving_does_not_change_the_prices_in_the_workshop) {
    scene_damage_ship(player, 40);  // percent
    dc_init_dock_screen();
    dc_work_win->hidden = 0;
    const uint32_t cost = player.cost_totals.repair_cost;
    ASSERT_NE(dc_docked_station, 0);
    hwst_stations[0].market.items[EC_FERROUS_METALS].price = 5;  // the price of repairs depends on it
    sv_fill_image(SV_BY_PLAYER);
    ASSERT_NE(player.cost_totals.repair_cost, cost);
    scene_run_frames(1);
    EXPECT_EQ(player.cost_totals.repair_cost, cost);
}

// When the player buys a ship, the records `player` and `sale` exchange their hulls and their docking bays.
// Afterwards `player` is the new ship, and `sale` the old ship.
TEST_F(dock_ship, the_old_ship_is_part_of_the_price_and_stays_on_sale_in_its_bay) {
    HWSHT_ship& sale = leave_one_on_sale();
    scene_damage_ship(player, 40);  // percent
    for (HWSHT_ship* ship : {&player, &sale}) hwsh_det_ship_cost(*ship, *dc_market);
    // The old ship is part of the price, but must be repaired. Its weapons don't count, because the player
    // keeps them.
    const uint32_t old_ship = player.cost_totals.value - player.weapons_value;
    const int32_t price = int32_t(sale.cost_totals.value - old_ship + player.cost_totals.repair_cost);
    player.cash = price;  // not enough: one pound must be left over
    const std::string name = sale.ship.name;
    const int bay = player.bay, other_bay = sale.bay;
    press(dc_yard_win, ACTIONS, BUY);
    EXPECT_EQ(take_error(), "Cannot afford Selected Ship");
    ++player.cash;
    press(dc_yard_win, ACTIONS, BUY);
    EXPECT_EQ(player.cash, 1);
    EXPECT_EQ(player.ship.name, name);
    EXPECT_EQ(player.bay, other_bay);
    // Format 0 stands for the player's own design, which is in none of the lists of designs.
    EXPECT_EQ(std::tuple(player.format, player.design), std::tuple(0u, 0u));
    EXPECT_EQ(hwst_stations[player.station].bays[bay].ship, int(sale.index));
    EXPECT_STREQ(dc_yard_win->panes[LIST].components[0].caption, "Tern") << "the old ship";
    EXPECT_EQ(sale.ship.comps[find_comp(SDSH_FUSELAGE)].damage, 0u);
}

// The old ship's guns and missiles lie in the hold then, and the shops pay for each of them.
TEST_F(dock_ship, after_buying_a_ship_the_old_weapons_can_be_sold) {
    player.cash = 10'000'000;
    std::vector<int64_t> weapons = count_belongings(player);
    press(dc_yard_win, ACTIONS, BUY);
    int sold = 0;
    for (const int group : {EC_GUNS, EC_BEAMS, EC_MISSILES})
        for (int item = EC_GROUP[group].first; item < EC_GROUP[group].first + EC_GROUP[group].used; ++item) {
            const int32_t units = int32_t(weapons[size_t(item)]), cash = player.cash;
            if (units == 0) continue;
            ASSERT_TRUE(scene_order_goods(item, -units));
            EXPECT_EQ(player.cash, cash + units * dc_market->items[item].price)
                << ec_find_good_name(group, item - EC_GROUP[group].first);
            ++sold;
        }
    EXPECT_GT(sold, 1) << "guns and missiles";
}

TEST_F(dock_ship, nothing_happens_if_the_ship_on_sale_disappears_before_the_player_buys_it) {
    player.cash = 10'000'000;
    const std::string name = player.ship.name;
    hw_delete_ship(leave_one_on_sale());
    press(dc_yard_win, ACTIONS, BUY);
    EXPECT_EQ(player.cash, 10'000'000);
    EXPECT_EQ(player.ship.name, name);
    EXPECT_FALSE(press(dc_yard_win, LIST, 0)) << "the only ship on sale is gone";
}

// The player has 60 weapons of each type, and buys a ship of every design, one after the other. Each ship
// gets as many guns and missiles as it can carry, and then they are removed. No weapon may be lost or added.
// At the end, the game must hold as many 3D models as before.
TEST_F(dock_ship, every_ship_design_can_be_bought_and_armed_and_disarmed) {
    player.cash = 1'000'000'000;
    for (const int group : {EC_GUNS, EC_BEAMS, EC_MISSILES})
        std::fill(hwsh_find_goods(player, group) + EC_GROUP[group].first_sold,
                  hwsh_find_goods(player, group) + EC_GROUP[group].used, 60);
    const std::vector<int64_t> belongings = count_belongings(player);
    ASSERT_TRUE(jump_and_dock(gl_sol_index));
    const int models = count_models();
    // Replaces the first ship on sale by one of this design and buys it.
    const auto buy = [this](const char* name) {
        SDSHT_ship& design = hwsh_ship_database->lists[0][HWSH_DESIGNS - 1];
        hwsh_load_design(name, HWSH_HUMAN_FIGHTER, design);
        constexpr int NO_WEAPONS = 0;
        sdshwp_fit_ship_weapons(first_on_sale().ship = design, NO_WEAPONS, false);
        press(dc_yard_win, ACTIONS, BUY);
        ASSERT_STREQ(player.ship.name, name);
        EXPECT_EQ(player.max_speed, player.ship.max_speed);
    };
    for (const SDSHT_ship_file& file : sdsh_list_ship_files()) {
        SCOPED_TRACE(file.name);
        buy(file.name);
        int mounts = 0, places = 0;
        for (const SDSHWPT_weapon_pos& mount : player.ship.mounts) mounts += mount.weapon_comp >= 0;
        for (const HWSHT_missile_rack& rack : player.missile_racks) places += int(rack.capacity);
        EXPECT_EQ(work_on_all_rows(dc_fit_win, FIT), mounts);
        EXPECT_EQ(work_on_all_rows(dc_load_win, FIT), places);
        EXPECT_EQ(work_on_all_rows(dc_fit_win, REMOVE), mounts);
        EXPECT_EQ(work_on_all_rows(dc_load_win, REMOVE), places);
        // Leaves some weapons on this ship. When the player buys the next ship, these weapons must go into
        // its hold.
        work_on_all_rows(dc_fit_win, FIT);
        press(dc_load_win, LIST, row_slot(0));
        press(dc_load_win, ACTIONS, FIT);
        ASSERT_TRUE(jump_and_dock(gl_sol_index));
        EXPECT_STREQ(player.ship.name, file.name);
        EXPECT_EQ(count_belongings(player), belongings);
        for (const SDSHT_ship_comp& comp : sdsh_comps(player.ship))
            ASSERT_TRUE(sp_find_model(uint16_t(comp.mesh))) << comp.type;
    }
    buy("Tern");
    // Buys the previous ship back, and then the "Tern" again.
    for (int i = 0; i < 2; ++i) press(dc_yard_win, ACTIONS, BUY);
    ASSERT_TRUE(jump_and_dock(gl_sol_index));
    EXPECT_EQ(count_models(), models);
}

}  // namespace
