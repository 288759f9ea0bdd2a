// monkey_errands.cpp: the errands of the monkey. Each errand begins in the state of the game in which the
// previous errand has ended.
#include <algorithm>

#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/mission.h"
#include "designers/designers.h"
#include "dock/dock.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "options/options_win.h"
#include "player/navigation.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "scenes/monkey_local.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_land_city.h"
#include "ships/hw_ship_loadout.h"
#include "ships/roles/hw_ship_salvage.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_win.h"
#include "surface/ring/fractal_ring.h"
#include "ui/help.h"

static HWSHT_ship& player() {
    return hwsh_player();
}

static bool is_in_dock() {
    return player().mode == HWSH_DOCKED || player().mode == HWSH_LANDED_AT_CITY;
}

// ---- getting back to a known state

static void open_menu() {
    monkey_end_editing();
    if (hl_help_shown) monkey_close_windows();
    if (hl_help_shown) pilot_press(SDL_SCANCODE_H);
    if (!op_options_active) pilot_press(SDL_SCANCODE_ESCAPE);
    monkey_close_windows();
}

static void open_options(OPT_menu_entry entry) {
    open_menu();
    pilot_click(*op_main_win, 0, entry);
}

// Resets the keys and the steering to their usual settings, which the functions of pilot.h need. Also
// switches off the trace file, which slows everything down.
static void undo_settings() {
    // Numbers of the controls to click, and of the panes in which they are
    enum { TRACE_PANE = 0, TRACE = 10 };           // in the window for diagnostics
    enum { BUTTON_PANE = 2, LOAD_DEFAULTS = 21 };  // in the window for keys
    // Controls in pane 0 of the window for input
    enum { METHODS = 10, INVERT_PITCH = 30, INVERT_ROLL = 32, RIGHT_CLICK = 48 };

    static const auto list_keys = [] {
        std::vector<int> keys;
        for (const KBT_key_map* key : kb_tables)
            for (; key->action >= 0; ++key) keys.push_back(key->key);
        return keys;
    };
    // Set at the first call of undo_settings, when no key has been changed yet.
    static const std::vector<int> usual_keys = list_keys();
    if (list_keys() != usual_keys) {
        open_options(OP_MENU_KEYBOARD);
        pilot_click(*op_keyboard_win, BUTTON_PANE, LOAD_DEFAULTS);
    }
    if (ut_trace_to_file) {
        open_options(OP_MENU_DIAGNOSTICS);
        pilot_click(*op_diag_win, TRACE_PANE, TRACE);
    }
    // The usual value of all these settings is 0.
    const OPT_input_options& o = op_input_options;
    if (!o.control_method && !o.invert_pitch && !o.invert_roll && !o.right_click_control) return;
    open_options(OP_MENU_INPUT);
    if (o.control_method) pilot_choose_row(*op_input_win, 0, METHODS, OP_MOUSE_PITCH_ROLL);
    if (o.invert_pitch) pilot_click(*op_input_win, 0, INVERT_PITCH);
    if (o.invert_roll) pilot_click(*op_input_win, 0, INVERT_ROLL);
    if (o.right_click_control) pilot_click(*op_input_win, 0, RIGHT_CLICK);
}

static void leave_menus() {
    monkey_end_editing();
    undo_settings();
    if (hl_help_shown) pilot_press(SDL_SCANCODE_H);
    if (op_options_active) pilot_press(SDL_SCANCODE_ESCAPE);
    if (sc_screen_mode != SC_TITLE) return;
    pilot_press(SDL_SCANCODE_SPACE);
    pilot_until("leave the title", 100, [] { return sc_screen_mode != SC_TITLE; });
}

// The ship's screen is the view from the cockpit in flight, or the screen of the dock or landing place.
static void go_to_ship_screen() {
    leave_menus();
    if (ct_paused) pilot_press(SDL_SCANCODE_SPACE);
    if (player().mode == HWSH_DESTROYED) {
        pilot_until("see the game end", 2'000, [] { return player().mode != HWSH_DESTROYED; });
        leave_menus();
    }
    // F5 opens the tactical screen from any other screen, and leads from there back to the ship. In spite of
    // its name, sc_det_docked_screen_mode also returns the right screen for a ship in flight.
    for (int i = 0; i < 2 && sc_screen_mode != sc_det_docked_screen_mode(); ++i) pilot_press(SDL_SCANCODE_F5);
    monkey_close_windows();
}

static void begin_anew() {
    open_options(OP_MENU_RESTART);
    pilot_wait(monkey_pick(200));
}

// Makes the ship fly by hand.
static void take_the_helm() {
    go_to_ship_screen();
    if (player().purpose == HWSH_WRECK) {
        begin_anew();
        go_to_ship_screen();
    }
    if (is_in_dock()) pilot_lighten_hold();  // a ship that is too heavy can't launch
    pilot_until("get the ship back", 1'500, [] {
        if (is_in_dock() || player().mode == HWSH_LANDED) pilot_press(SDL_SCANCODE_U);  // launches
        if (player().mode == HWSH_FLYING_TO) pilot_press(SDL_SCANCODE_A);               // ends the autopilot
        return player().mode == HWSH_BY_HAND;
    });
}

// Chooses between the nearest and the second nearest target.
static int pick_near(const TGLST_list& list) {
    pilot_expect(list.count > 0, "find any");
    return list.targets[monkey_pick(std::min(list.count, 2))].index;
}

// Chooses mostly the nearest body for which `suits` returns true, and sometimes a farther one.
template <typename Suits>
static int pick_body(Suits suits) {
    std::vector<int> bodies;
    for (int i = 1; i < pl_planet_count; ++i)
        if (pl_planets[i].object && suits(pl_planets[i])) bodies.push_back(i);
    if (bodies.empty() || monkey_one_in(5)) return monkey_pick_from(bodies);
    return std::ranges::min(bodies, {}, [](int body) {
        return mt_det_distance(player().object->position, pl_planets[body].object->position);
    });
}

// ---- screens and windows

template <SDL_Scancode KEY>
static void visit() {
    leave_menus();
    pilot_press(KEY);
    monkey_choose_from_menu();
    monkey_use_windows(10 + monkey_pick(40));
}

static void inspect_a_ship() {
    take_the_helm();
    pilot_press(SDL_SCANCODE_V);  // targets a ship
    visit<SDL_SCANCODE_F4>();     // the screen with information about the target
}

// Chooses random entries in the menus of the design screen (F9), until one of them opens the designer with
// this screen mode.
template <uint32_t MODE>
static void design() {
    leave_menus();
    pilot_until("find the designer", 300, [] {
        if (sc_screen_mode == MODE) return true;
        if (sc_screen_mode != SC_DESIGN_MAIN) pilot_press(SDL_SCANCODE_F9);
        monkey_choose_from_menu();
        return sc_screen_mode == MODE;
    });
    monkey_use_windows(MODE == SC_ALPHABET_DESIGNER ? 3 : 30);  // the alphabet designer has no windows
}

static void use_front_window() {
    // If the game was saved and loaded just now, no window is open.
    if (!monkey_windows.empty()) monkey_use_controls(*monkey_windows.back(), 6);
}

static void change_options() {
    for (int i = 0; i < 4; ++i) {
        open_options(OPT_menu_entry(monkey_pick(OP_MENU_RECYCLE_BIN + 1)));
        use_front_window();
    }
    monkey_use_windows(5);
}

static void fool_about() {
    if (monkey_one_in(2)) go_to_ship_screen();
    monkey_mash(30);
    monkey_use_windows(10);
}

static void save() {
    leave_menus();
    pilot_save();
}

static void load() {
    enum { PANE = 0 };
    const WNT_component& list = op_load_win->panes[PANE].components[OP_SAVES_LIST];
    if (!wn_in_use(list) || !list.row_count) save();
    open_options(OP_MENU_LOAD_GAME);
    // The list begins with the newest saved game.
    pilot_choose_row(*op_load_win, PANE, OP_SAVES_LIST, monkey_pick(std::min(list.row_count, 3)));
    pilot_click(*op_load_win, PANE, monkey_one_in(4) ? OP_SAVES_JUMP : OP_SAVES_LOAD);
}

// ---- docks

static void dock() {
    go_to_ship_screen();
    if (is_in_dock()) return;
    take_the_helm();
    pilot_expect(tgls_stations.count > 0, "find a station");
    pilot_dock(tgls_stations.targets[0].index);
}

static void try_to_buy(int group, int number, int count) {
    try {
        pilot_trade(group, number, hwsh_find_goods(player(), group)[number] + count);
    } catch (const Pilot_stuck&) {  // out of stock, or not enough room or money
        pilot_wait(1);
    }
}

static void go_shopping() {
    constexpr SDL_Scancode SHOPS[] = {SDL_SCANCODE_Y, SDL_SCANCODE_S, SDL_SCANCODE_E, SDL_SCANCODE_G,
                                      SDL_SCANCODE_B, SDL_SCANCODE_O, SDL_SCANCODE_W, SDL_SCANCODE_F,
                                      SDL_SCANCODE_V, SDL_SCANCODE_P, SDL_SCANCODE_N};
    dock();
    try_to_buy(EC_COMMODITIES, EC_DEUTERIUM, 15);
    for (const int group : {EC_EQUIPMENT, EC_EQUIPMENT, EC_MISSILES, EC_MISSILES, EC_GUNS, EC_BEAMS}) {
        // The items from first_sold to used - 1 are for sale.
        const int last = EC_GROUP[group].used - 1, count = EC_GROUP[group].used - EC_GROUP[group].first_sold;
        try_to_buy(group, last - monkey_pick(count), 1);
    }
    // Each of these keys opens a window of the dock.
    for (const SDL_Scancode key : SHOPS) {
        if (monkey_one_in(3)) continue;
        pilot_press(key);
        use_front_window();
        monkey_close_windows();
    }
    monkey_use_windows(10);
}

// ---- flight

static void come_near(const HWSHT_ship& ship) {
    constexpr double FAR = 20'000;  // from this distance on, the autopilot flies
    const auto det_distance = [&] {
        return mt_det_distance(player().object->position, ship.object->position);
    };
    pilot_target(TG_SHIP, int(ship.index));
    if (!ship.object || det_distance() <= FAR) return;
    pilot_press(SDL_SCANCODE_A);  // engages the autopilot
    pilot_until("come near", 1'000, [&] { return !ship.object || det_distance() < FAR / 4; });
    take_the_helm();  // ends the autopilot
}

static void fight() {
    take_the_helm();
    const HWSHT_ship& enemy = hwsh_ships[pick_near(tgls_ships)];
    come_near(enemy);
    // The function below runs before each frame, until it returns true. If it didn't within MOST_FRAMES,
    // pilot_until would report a failure. So the function counts the frames itself.
    constexpr int MOST_FRAMES = 600;
    int frames_left = MOST_FRAMES;
    pilot_until("fight", MOST_FRAMES, [&] {
        if (!enemy.object || !--frames_left) return true;  // the enemy is gone, or the time is over
        if (hwshsv_is_adrift(enemy) && hwshsv_can_tow(player(), enemy))
            pilot_catch(enemy);
        else
            pilot_attack(enemy);
        if (monkey_one_in(30)) pilot_fire(true);  // pilot_attack only fires when the ship aims at the enemy
        // Each of the keys 1, 2 and so on fires a missile from the rack with this number.
        if (monkey_one_in(60)) pilot_press(SDL_Scancode(SDL_SCANCODE_1 + monkey_pick(HWSH_MAX_RACKS)));
        // Two keys for testing: Delete destroys the target, Insert damages it.
        if (monkey_one_in(100)) pilot_press(monkey_one_in(3) ? SDL_SCANCODE_DELETE : SDL_SCANCODE_INSERT);
        return hwshsv_is_towing(player());
    });
}

static void dock_under_fire() {
    take_the_helm();
    const HWSHT_ship& enemy = hwsh_ships[pick_near(tgls_ships)];
    constexpr int MOST_FRAMES = 400;  // after these, the player docks even if the enemy hasn't fought back
    int frames_left = MOST_FRAMES;
    pilot_until("be shot at", MOST_FRAMES, [&] {
        if (enemy.object) pilot_attack(enemy);
        return !enemy.object || enemy.target == &player() || !--frames_left;
    });
    dock();
}

// pilot_jump needs the windows of the galactic map in their full size. Random clicks may have moved, shrunk
// or rolled them up before.
static void restore_map_windows() {
    pilot_press(SDL_SCANCODE_F2);  // opens the galactic map
    // Closes the window of the ship by its key, because on a small screen its close button is out of sight.
    if (!glwn_ship_win->hidden) pilot_press(SDL_SCANCODE_L);
    if (glwn_option_win->hidden) pilot_press(SDL_SCANCODE_O);  // opens the window in which stars are found
    monkey_close_windows();        // restores the size of all open windows before it closes them
    pilot_press(SDL_SCANCODE_F2);  // closes the map again
}

static void jump_to(int star) {
    const int fuel = gl_det_jump_fuel(star);
    if (player().commodities[EC_DEUTERIUM] < fuel) {
        dock();
        pilot_trade(EC_COMMODITIES, EC_DEUTERIUM, fuel);
    }
    take_the_helm();
    restore_map_windows();
    pilot_jump(star);
}

// Jumps to a near star. If jumps need no fuel (free_jumps), the monkey sometimes jumps to any star, and from
// a system without a station always to a system with inhabitants.
static void jump() {
    constexpr int NEAR = 5;  // parsecs
    go_to_ship_screen();
    const bool goes_far = op_user_options.free_jumps && monkey_one_in(3);
    const bool goes_home = op_user_options.free_jumps && !tgls_stations.count;
    std::vector<int> stars;
    for (int star = 0; star < gl_star_count; ++star)
        if (star != sl_cur_star_id &&
            (goes_home ? sl_det_system_race(star) != SL_UNOWNED
                       : goes_far || gldb_det_star_distance(sl_cur_star_id, star) < NEAR))
            stars.push_back(star);
    jump_to(monkey_pick_from(stars));
}

// Returns whether the player could tow this ship away once it is a wreck.
static bool is_prize(const TGLST_target& target) {
    const HWSHT_ship& ship = hwsh_ships[target.index];
    const bool flies =
        ship.altitude > HWSH_ATMOSPHERE && !hwsh_mode_within(ship.mode, HWSH_DOCKING, HWSH_DOCK_ASKING);
    return flies && hwshsv_can_tow(player(), ship);
}

static void dock_with_a_wreck() {
    if (!tgls_stations.count) jump();
    take_the_helm();
    const std::span ships(tgls_ships.targets, size_t(tgls_ships.count));
    const auto prize = std::ranges::find_if(ships, is_prize);
    pilot_expect(prize != ships.end(), "find a ship that can be towed");
    const HWSHT_ship& ship = hwsh_ships[prize->index];
    come_near(ship);
    pilot_until("take a wreck in tow", 3'000, [&] {
        pilot_expect(ship.object, "leave enough of it to tow");  // null: the ship was destroyed
        if (hwshsv_is_adrift(ship)) {
            pilot_catch(ship);
        } else {
            pilot_attack(ship);
            if (monkey_one_in(20)) pilot_press(SDL_SCANCODE_INSERT);  // a key for testing: damages the target
        }
        return hwshsv_is_towing(player());
    });
    dock();
}

static void fly_to_body(int body) {
    if (body != nv_local_planet) pilot_fly_to(TG_PLANET, body);
}

static void fly_to_a_city() {
    take_the_helm();
    const int body = pick_body([](const PLT_planet& p) { return p.city_count > 0; });
    fly_to_body(body);
    pilot_fly_to(TG_CITY, monkey_pick(pl_planets[body].city_count));
}

static void land_at_a_city() {
    fly_to_a_city();
    pilot_come_down_over_city(3'000);
    pilot_until("land on the pad", 3'000, is_in_dock);
    monkey_use_windows(20);
}

// Called once in each frame. Returns true when the landing has begun.
static bool look_for_level_ground() {
    if (player().mode != HWSH_BY_HAND) return true;
    constexpr double HEIGHT = 1'500;  // at which the ship looks for level ground
    const bool is_low = player().altitude < HEIGHT + 1'000;
    const bool may_land = is_low && hwshld_find_landing_city(player()) == -1;  // -1: no city is near
    pilot_cruise(HEIGHT, may_land ? PILOT_LANDING_SPEED : player().max_speed);
    pilot_fire(monkey_one_in(10));
    if (may_land) pilot_ask_to_land();  // the game refuses if the ground isn't level
    return false;
}

static void land_in_the_open() {
    take_the_helm();
    if (player().altitude > HWSH_ATMOSPHERE) fly_to_a_city();
    pilot_until("find level ground", 2'500, look_for_level_ground);
    pilot_until("touch down", 2'000, [] { return player().mode == HWSH_LANDED; });
    monkey_use_windows(10);
}

// Mostly presses the key of the first rack.
static void fire_missiles() {
    for (int i = 0; i < 12; ++i)
        pilot_press(SDL_Scancode(SDL_SCANCODE_1 + monkey_pick(monkey_one_in(4) ? HWSH_MAX_RACKS : 1)));
}

// Presses the keys that fire missiles while the ship stands in a station, where the game must refuse, or on
// the ground. In a station, the window for loading missiles is open, and must still work afterwards.
static void give_orders_at_rest() {
    enum { LIST_PANE = 0, FIRST_RACK = 10 };  // numbers of the pane and of the control to click
    monkey_one_in(3) ? land_in_the_open() : dock();
    const bool in_station = player().mode == HWSH_DOCKED;
    if (in_station) {
        pilot_press(SDL_SCANCODE_V);  // opens the window for loading missiles
        pilot_click(*dc_load_win, LIST_PANE, FIRST_RACK);
    }
    pilot_press(SDL_SCANCODE_F5);  // opens the tactical screen
    fire_missiles();
    pilot_press(SDL_SCANCODE_F5);  // closes it
    if (in_station) monkey_use_controls(*dc_load_win, 10);
    pilot_press(SDL_SCANCODE_F5);  // opens the tactical screen again, for some random keys
    monkey_mash(10);
}

// A purge is a contract to rid a system of pirates or aliens, for which the player gets a squadron. The
// monkey flies around with the squadron without giving orders.
static void lead_a_squadron() {
    // Highest rank that a contract may require: a new player has rank 0. With the setting any_rank, the
    // player gets all contracts.
    const uint32_t highest_rank = op_user_options.any_rank ? 3 : 0;
    if (!tgls_stations.count) jump();
    go_to_ship_screen();  // if the ship has been destroyed, a new game begins here, with other contracts
    std::vector<MIT_mission> purges;
    for (const MIT_mission& offer : mi_offers())
        if (offer.type == MI_PURGE && offer.origin_star == sl_cur_star_id &&
            offer.required_rank <= highest_rank)
            purges.push_back(offer);
    if (purges.empty()) return jump();  // another system may have a purge
    const MIT_mission purge = monkey_pick_from(purges);
    if (purge.origin_planet == -1) {  // offered at all stations
        dock();
    } else if (!is_in_dock() || dc_docked_planet != purge.origin_planet) {
        take_the_helm();
        pilot_dock(pl_planets[purge.origin_planet].station_slot);
    }
    pilot_accept(purge);
    jump_to(purge.dest_star);

    // Docks, launches, lands in a city and takes off again, to find faults in how the squadron follows the
    // ship.
    if (tgls_stations.count) dock();
    take_the_helm();
    land_at_a_city();
    take_the_helm();
}

static void shoot_asteroids() {
    take_the_helm();
    pilot_fly_to(TG_PLANET, pick_body([](const PLT_planet& p) { return p.ring; }));
    pilot_press(SDL_SCANCODE_T);  // targets an asteroid
    // Counts the frames, because pilot_until would report a failure after FRAMES frames.
    constexpr int FRAMES = 400;
    int frames_left = FRAMES;
    pilot_until("shoot", FRAMES, [&] {
        if (const FRRGT_asteroid* rock = frrg_find_nearest_asteroid(player().object->position))
            pilot_shoot_at(rock->position, rock->size);
        return !--frames_left;
    });
}

// clang-format off
//   name                run                          patience (frames)
static constexpr Monkey_errand ERRANDS[] = {
    {"shopping",         go_shopping,                  4'000},
    {"solar map",        visit<SDL_SCANCODE_F1>,         600},
    {"galactic map",     visit<SDL_SCANCODE_F2>,         600},
    {"own ship",         visit<SDL_SCANCODE_F3>,         400},
    {"target",           inspect_a_ship,               1'500},
    {"tactical",         visit<SDL_SCANCODE_F5>,         400},
    {"ship designer",    visit<SDL_SCANCODE_F6>,         600},
    {"station designer", visit<SDL_SCANCODE_F7>,         400},
    {"system editor",    visit<SDL_SCANCODE_F8>,         600},
    {"design screen",    visit<SDL_SCANCODE_F9>,         400},
    {"tree designer",    visit<SDL_SCANCODE_F10>,        400},
    {"texture designer", visit<SDL_SCANCODE_F11>,        400},
    {"alphabet",         design<SC_ALPHABET_DESIGNER>,   400},
    {"buildings",        design<SC_BUILDING_DESIGNER>,   600},
    {"animals",          design<SC_ANIMAL_DESIGNER>,     600},
    {"help",             visit<SDL_SCANCODE_H>,          400},
    {"options",          change_options,                 600},
    {"fooling",          fool_about,                     400},
    {"fooling",          fool_about,                     400},
    {"orders at rest",   give_orders_at_rest,          4'000},
    {"save",             save,                           200},
    {"save",             save,                           200},
    {"load",             load,                           200},
    {"fight",            fight,                        2'500},
    {"wreck",            dock_with_a_wreck,            8'000},
    {"under fire",       dock_under_fire,              4'000},
    {"purge",            lead_a_squadron,             15'000},
    {"jump",             jump,                         4'000},
    {"jump",             jump,                         4'000},
    {"city",             land_at_a_city,               6'000},
    {"open country",     land_in_the_open,             6'000},
    {"ring",             shoot_asteroids,              4'000},
};
// clang-format on
const std::span<const Monkey_errand> monkey_errands = ERRANDS;
