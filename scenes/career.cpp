#include "scenes/career.h"

#include <algorithm>
#include <fstream>
#include <numeric>

#include "career/contracts/mission.h"
#include "dock/dock.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "life/animals/herds.h"
#include "life/plants/surface_vegetation.h"
#include "planets/planet_solid.h"
#include "player/messages.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "scenes/contracts.h"
#include "scenes/pilot.h"
#include "scenes/rules.h"
#include "ships/hw_ship_land.h"
#include "ships/hw_ship_land_city.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "starmap/galactic_map.h"
#include "surface/fractal_query.h"
#include "surface/ring/fractal_ring.h"
#include "weapons/collectors.h"
#include "weapons/guns/guns.h"

// The functions pilot_… (pilot.h) work the controls as a player does. They throw Pilot_stuck if that doesn't
// succeed, or if the condition of a pilot_expect doesn't hold. pilot_until runs frames until a function
// returns true.

enum { EARTH = 3, MARS = 4, SATURN = 6, LUNA = 10 };  // bodies of the Sun's system

static HWSHT_ship& player() {
    return hwsh_player();
}
static double det_distance(const MTT_vector& point) {
    return mt_det_distance(player().object->position, point);
}

static void dock_at(int body) {
    pilot_dock(pl_planets[body].station_slot);
    pilot_expect(dc_docked_planet == body, "be at the chosen station");
}

static void sell(int commodity) {
    const int32_t due = player().cash + player().commodities[commodity] * dc_market->items[commodity].price;
    pilot_trade(EC_COMMODITIES, commodity, 0);
    pilot_expect(player().cash == due, "be paid for the goods");
}

// ---- trader

static void leave_title() {
    pilot_wait(100);
    pilot_expect(sc_screen_mode == SC_TITLE, "see the title");
    pilot_press(SDL_SCANCODE_SPACE);
    pilot_until("leave the title", 100, [] { return sc_screen_mode == SC_DOCKED; });
    pilot_expect(player().cash == 10'000 && sl_cur_star_id == gl_sol_index, "begin at Sol with 10,000");
}

static void begin_at_earth() {
    leave_title();
    // A new game begins at any station of the Sun's system.
    if (dc_docked_planet == EARTH) return;
    pilot_launch();
    dock_at(EARTH);
}

// Returns the commodity that brings the greatest profit if the player buys it here and sells it at Luna's
// station. Leaves out commodities of which the player can't buy `units` now. Only ferrous metals, the first
// candidate, aren't checked for this.
static int find_best_goods(int units) {
    const ECT_market_item* there = hwst_stations[pl_planets[LUNA].station_slot].market.items;
    int best = EC_FERROUS_METALS;
    const auto det_profit = [there](int goods) { return there[goods].price - dc_market->items[goods].price; };
    for (int goods = best + 1; goods < EC_GROUP[EC_COMMODITIES].used; ++goods) {
        const ECT_market_item& here = dc_market->items[goods];
        if (here.stock >= units && here.price * units <= player().cash &&
            det_profit(goods) > det_profit(best))
            best = goods;
    }
    return best;
}

// Tons of goods and of fuel; together they fill the hold of the ship with which the player begins.
constexpr int LOAD = 25, FUEL = 9;

static bool can_be_delivered(const MIT_mission& offer) {
    return offer.dest_star != sl_cur_star_id && gl_det_jump_fuel(offer.dest_star) <= FUEL &&
           scene_leads_to_station(offer);
}

static void accept_delivery() {
    const MIT_mission* delivery = scene_find_offer(MI_DELIVER, [](const MIT_mission& offer) {
        // -1: the contract is offered at all stations.
        const bool here = offer.origin_planet == dc_docked_planet || offer.origin_planet == -1;
        return here && can_be_delivered(offer);
    });
    if (!delivery) {
        delivery = scene_find_offer(MI_DELIVER, can_be_delivered);
        pilot_expect(delivery, "be offered a delivery");
        pilot_launch();
        dock_at(delivery->origin_planet);
    }
    pilot_accept(*delivery);
}

// The contract that is accepted here is carried out later, in `deliver`.
static void trade_with_luna() {
    accept_delivery();
    pilot_trade(EC_COMMODITIES, EC_DEUTERIUM, gl_det_jump_fuel(mi_accepted()[0].dest_star));
    const int32_t cash = player().cash;
    const int goods = find_best_goods(LOAD);
    pilot_trade(EC_COMMODITIES, goods, LOAD);
    pilot_launch();
    dock_at(LUNA);
    sell(goods);
    pilot_expect(player().cash > cash, "make a profit");
}

// Rail guns and lasers are in the group EC_GUNS, plasma cannons and debris collectors in the group EC_BEAMS.
// Weapons that aren't in stock are left out.
static void fit_largest(int mount_number, HWGNT_kind kind, int group) {
    constexpr bool ALIEN = false;  // human weapons only
    const SDSHWPT_weapon_pos& mount = player().ship.mounts[mount_number];
    for (int size = sdsh_det_mount_class(mount.kind); size >= 0; --size) {
        const int weapon =
            group == EC_GUNS ? hwgn_find_gun(kind, ALIEN, size) : hwgnbm_find_beam(kind, ALIEN, size);
        if (weapon == -1) return;            // no weapon of this kind is so small
        if (weapon == mount.weapon) return;  // it is fitted already
        const bool in_stock = dc_market->items[EC_GROUP[group].first + weapon].stock;
        if (in_stock) return pilot_fit(mount_number, weapon);
    }
}

static void fit_best(HWGNT_kind kind) {
    const int group = kind == HWGN_RAIL_GUN || kind == HWGN_LASER ? EC_GUNS : EC_BEAMS;
    for (int i = 0; i < SDSH_MAX_MOUNTS; ++i) {
        const SDSHWPT_weapon_pos& mount = player().ship.mounts[i];
        const bool has_component = mount.weapon_comp >= 0;
        const bool fits = group == EC_GUNS ? hwgn_is_fixed(mount) : hwgn_is_heavy(mount);
        if (has_component && fits) fit_largest(i, kind, group);
    }
}

static void refit() {
    pilot_repair();
    fit_best(HWGN_LASER);
    const int room = int(player().ship.cargo_capacity) - hwsh_det_cargo_mass(player());
    const int stock = dc_market->items[EC_GROUP[EC_EQUIPMENT].first + HWSH_SHIELD_UNITS].stock;
    pilot_trade(EC_EQUIPMENT, HWSH_SHIELD_UNITS,
                player().equipment[HWSH_SHIELD_UNITS] + std::min(room, stock));
}

static void arm_the_ship() {
    player().cash = 5'000'000;  // enough for the best weapons; earning it would take too long
    const auto has_laser = [](const SDSHWPT_weapon_pos& m) {
        return hwgn_is_fixed(m) && hwgn_det_weapon_kind(m) == HWGN_LASER;
    };
    refit();
    pilot_expect(std::ranges::any_of(player().ship.mounts, has_laser), "find a laser in stock");
}

static void deliver() {
    const MIT_mission contract = mi_accepted()[0];
    const int32_t cash = player().cash;
    pilot_launch();
    pilot_jump(contract.dest_star);
    pilot_expect(player().commodities[EC_DEUTERIUM] == 0, "use up the fuel");
    dock_at(contract.dest_planet);
    pilot_expect(!miwn_user_mission_count && player().cash == cash + contract.reward, "be paid for it");
}

// ---- hunter

// tgls_ships lists the nearest ships first.
static const HWSHT_ship* find_nearest_ship(bool (*suits)(const HWSHT_ship&)) {
    for (const TGLST_target& target : std::span(tgls_ships.targets, size_t(tgls_ships.count)))
        if (const HWSHT_ship& ship = hwsh_ships[target.index]; ship.object && suits(ship)) return &ship;
    return nullptr;
}

static void rest_at_nearest_station() {
    pilot_let_go();
    if (player().mode == HWSH_FLYING_TO) pilot_press(SDL_SCANCODE_A);  // ends the autopilot
    pilot_until("get the ship back", 5'000, [] {
        pilot_expect(player().purpose != HWSH_WRECK, "keep the ship flying");
        return player().mode == HWSH_BY_HAND;
    });
    pilot_dock(tgls_stations.targets[0].index);
    refit();
}

static void hold_still() {
    pilot_fire(false);
    pilot_steer(hwsh_det_world_point(player(), {0, 0, 1'000}));  // straight ahead
    pilot_hold_speed(0);
}

// Hunts ships for which `suits` returns true, until `done` returns true. Near such a ship, calls `go_for` in
// each frame, which works the controls. `what` completes a sentence that begins with "The player failed to".
static void hunt(const char* what, bool (*suits)(const HWSHT_ship&), void (*go_for)(const HWSHT_ship&),
                 const std::function<bool()>& done) {
    // What the player does depends on the distance of the prey:
    //   less than STEERING_DISTANCE  steers the ship by hand
    //   less than HWSH_FAR           lets the autopilot fly to the prey
    //   farther, or none             waits for such a ship to come nearer
    constexpr double STEERING_DISTANCE = 25'000;
    int patience = 6'000;  // frames of waiting; after them, the autopilot flies to prey at any distance
    pilot_until(what, 20'000, [&] {
        if (done()) return true;
        if (player().damage_total > player().damage_limit / 5) {
            rest_at_nearest_station();
            pilot_launch();
        }
        const HWSHT_ship* prey = find_nearest_ship(suits);
        const double distance = prey ? det_distance(prey->object->position) : HWSH_FAR;
        // Ends the autopilot early, because otherwise other ships destroy the prey before the player arrives.
        // With nav_stop, the autopilot is already braking and will end.
        if (player().mode == HWSH_FLYING_TO && distance < STEERING_DISTANCE / 2 && !player().nav_stop)
            pilot_press(SDL_SCANCODE_A);
        if (player().mode != HWSH_BY_HAND) return false;
        if (distance < STEERING_DISTANCE) {
            go_for(*prey);
        } else if (prey && (distance < HWSH_FAR || patience <= 0)) {
            pilot_target(TG_SHIP, int(prey->index));
            pilot_press(SDL_SCANCODE_A);  // engages the autopilot
        } else {
            --patience;
            hold_still();
        }
        return false;
    });
    pilot_let_go();
}

// Leaves out pirates that fly away too fast, or that are too large for the player's ship to tow.
static bool is_suitable_pirate(const HWSHT_ship& ship) {
    return hwsh_is_pirate(ship.purpose) && ship.speed < 50 && hwshsv_can_tow(player(), ship);
}

static bool is_pirate_or_pirate_wreck(const HWSHT_ship& ship) {
    return is_suitable_pirate(ship) || (hwshsv_is_adrift(ship) && hwsh_is_pirate(ship.first_purpose));
}

// There is no reward for a pirate who isn't wanted, so the player may have to destroy several.
static void shoot_a_pirate() {
    refit();
    pilot_launch();
    // The player's cash, and the number of pirates destroyed so far, in the previous frame
    int32_t cash = player().cash, kills = player().history[HWSH_PIRATES_DESTROYED];
    hunt("shoot a pirate down", is_pirate_or_pirate_wreck, pilot_attack, [&] {
        const bool paid = player().cash > cash, killed = player().history[HWSH_PIRATES_DESTROYED] > kills;
        cash = player().cash;
        kills = player().history[HWSH_PIRATES_DESTROYED];
        return killed && paid;  // both in this frame, so the payment is the reward for this pirate
    });
    rest_at_nearest_station();
}

static bool is_prize(const HWSHT_ship& ship) {
    return hwshsv_is_adrift(ship) && hwshsv_can_tow(player(), ship) && ship.altitude > HWSH_ATMOSPHERE;
}

static void tow_a_wreck() {
    pilot_launch();
    hunt(
        "take a wreck in tow",
        [](const HWSHT_ship& ship) { return is_suitable_pirate(ship) || is_prize(ship); },
        [](const HWSHT_ship& ship) { is_prize(ship) ? pilot_catch(ship) : pilot_attack(ship); },
        [] { return hwshsv_is_towing(player()); });
    const int station = tgls_stations.targets[0].index;  // the nearest
    pilot_approach_station(station, 1.6);                // so near that the wreck can dock
    const int32_t cash = player().cash;
    pilot_expect(hwshsv_is_towing(player()), "bring the wreck along");
    pilot_press(SDL_SCANCODE_RIGHTBRACKET);  // lets go of the wreck, which then docks at the near station
    pilot_until("hand the wreck in", 5'000, [&] {
        pilot_hold_speed(0);
        return player().history[HWSH_SHIPS_SALVAGED] > 0;
    });
    pilot_expect(player().cash > cash, "be paid for the wreck");
    rest_at_nearest_station();
}

// ---- miner

static void return_to_sol() {
    constexpr int SHIELD_UNITS_TO_KEEP = 8;  // the others are sold, to make room for fuel and ore
    pilot_trade(EC_EQUIPMENT, HWSH_SHIELD_UNITS, SHIELD_UNITS_TO_KEEP);
    pilot_trade(EC_COMMODITIES, EC_DEUTERIUM, gl_det_jump_fuel(gl_sol_index));
    pilot_launch();
    pilot_jump(gl_sol_index);
    dock_at(EARTH);
    pilot_repair();
}

// The types of ore follow each other in the list of commodities.
static int count_ore() {
    return std::accumulate(&player().commodities[EC_FERROUS_METALS], &player().commodities[EC_GEMSTONES + 1],
                           0);
}

static const HWEXT_debris* find_nearest_ore() {
    const int collector = player().ship.mounts[hwsh_find_debris_collector(player())].weapon;
    for (const TGLST_target& target : std::span(tgls_debris.targets, size_t(tgls_debris.count))) {
        const HWEXT_debris& piece = hwex_debris[target.index];
        // Types from HWEX_ROCK on are rocks, which contain ore.
        if (piece.type >= HWEX_ROCK && hwex_det_collector_can_take(collector, piece.type)) return &piece;
    }
    return nullptr;
}

static void mine_an_asteroid() {
    // The collector is a beam that draws floating cargo into the ship.
    fit_best(HWGN_COLLECTOR);
    pilot_expect(hwsh_find_debris_collector(player()) != -1, "find a collector in stock");
    pilot_launch();
    pilot_fly_to(TG_PLANET, SATURN);  // into the planet's ring
    pilot_until("gather ore", 20'000, [] {
        const HWEXT_debris* ore = find_nearest_ore();
        const FRRGT_asteroid* rock = frrg_find_nearest_asteroid(player().object->position);
        if (ore)
            pilot_gather(*ore);
        else if (rock)
            pilot_shoot_at(rock->position, rock->size);
        return count_ore() > 0;
    });
    dock_at(EARTH);
    for (int ore = EC_FERROUS_METALS; ore <= EC_GEMSTONES; ++ore) sell(ore);
    pilot_repair();  // if anything has damaged the ship
}

// ---- on the ground of Earth

static bool is_over_meadow() {
    const HWSHT_ship& ship = player();
    MTT_vector normal;  // of the ground. If it points almost exactly upwards, the ground is level.
    int32_t type;
    return !fr_det_pos_normal(ship.object->position, normal, &type) && type == PL_GRASS &&
           mt_dot_product(normal, hwshld_det_down(ship.object->position)) < -0.98 &&
           hwshld_find_landing_city(ship) == -1;
}

static void land_on_grass() {
    pilot_launch();
    pilot_fly_to(TG_CITY, 0);
    pilot_until("land on a meadow", 20'000, [] {
        if (player().mode != HWSH_BY_HAND) return true;  // the landing has begun
        constexpr double HEIGHT = 1'500;                 // at which the ship looks for a meadow
        const bool low = player().altitude < HEIGHT + 1'000;
        pilot_cruise(HEIGHT, low ? PILOT_LANDING_SPEED : player().max_speed);
        if (low && is_over_meadow()) pilot_ask_to_land();
        return false;
    });
    pilot_until("touch down", 5'000, [] { return player().mode == HWSH_LANDED; });
    pilot_wait(200);
    pilot_expect(frve_trees.count > 0 && fran_counts.awake > 0, "stand among trees and animals");
}

static void trade_in_a_city() {
    pilot_launch();
    pilot_fly_to(TG_CITY, 1);
    pilot_land_at_city();
    pilot_trade(EC_COMMODITIES, EC_FOOD, 3);
    pilot_launch();
    dock_at(EARTH);
    sell(EC_FOOD);
}

// ---- the end

// The player must later crash into the ground (be_destroyed), which is easier without wings.
static void buy_a_ship() {
    const int32_t cash = player().cash;
    const std::string old = player().ship.name;
    const auto has_no_wings = [](const HWSHT_ship& ship) { return !ship.has_wings; };
    // If no such ship is for sale here, goes on to the next body that has a station.
    for (int body = 1; !pilot_buy_ship(has_no_wings); ++body) {
        while (body < pl_planet_count && pl_planets[body].station_slot == -1) ++body;
        pilot_expect(body < pl_planet_count, "find a ship without wings");
        pilot_launch();
        dock_at(body);
    }
    pilot_expect(player().ship.name != old && player().cash != cash, "own another ship");
    pilot_lighten_hold(EC_GUNS);  // the new hold may be smaller: sells weapons and equipment, but no fuel
    pilot_launch();
}

static std::string describe_player() {
    const HWSHT_ship& ship = player();
    std::string text = std::string(ship.ship.name) + " " + ship.registration;
    for (const int32_t number : {sl_cur_star_id, ship.cash, int32_t(ship.damage_total), mg_count})
        text += " " + std::to_string(number);
    for (const int32_t number : ship.history) text += " " + std::to_string(number);
    return text;
}
// The career is played in two runs of the program. The first run writes the text of describe_player into this
// file. The second run loads the saved game, and compares it with the text.
static constexpr const char* DIARY = "user/diary.txt";

static void save_and_quit() {
    pilot_save();
    std::ofstream(DIARY) << describe_player();
    pilot_quit();
}

static void load_and_fly_on() {
    std::string saved_player;
    std::getline(std::ifstream(DIARY), saved_player);
    pilot_wait(10);
    pilot_expect(sc_screen_mode == SC_TITLE && player().cash == 10'000, "start anew");
    pilot_load();
    pilot_expect(describe_player() == saved_player, "be " + saved_player + ", not " + describe_player());
    dock_at(MARS);  // not at Luna, whose station is so low that a ship without wings can fall to the ground
    pilot_launch();
}

static void be_destroyed() {
    pilot_fly_to(TG_PLANET, EARTH);
    pilot_fly_to(TG_CITY, 0);
    pilot_until("fly into the ground", 20'000, [] {
        pilot_steer(pl_planets[EARTH].object->position);  // the centre of the planet: straight down
        pilot_hold_speed(player().max_speed);
        return player().mode == HWSH_DESTROYED;
    });
    pilot_let_go();
    pilot_until("see the game end", 2'000, [] { return sc_screen_mode == SC_TITLE; });
    leave_title();
    pilot_expect(player().ship.name == std::string("Tern") && !player().damage_total &&
                     !player().history[HWSH_PIRATES_DESTROYED],
                 "begin a new life");
}

// clang-format off
//   name        chapter           tries
static constexpr Career_chapter FIRST_SITTING[] = {
    {"title",    begin_at_earth,   1},
    {"trade",    trade_with_luna,  1},
    {"guns",     arm_the_ship,     1},
    {"delivery", deliver,          3},
    {"pirate",   shoot_a_pirate,   8},
    {"wreck",    tow_a_wreck,      8},
    {"home",     return_to_sol,    3},
    {"ore",      mine_an_asteroid, 3},
    {"grass",    land_on_grass,    1},
    {"city",     trade_in_a_city,  1},
    {"shipyard", buy_a_ship,       1},
    {"quit",     save_and_quit,    1},
};
static constexpr Career_chapter SECOND_SITTING[] = {
    {"load",     load_and_fly_on,  1},
    {"death",    be_destroyed,     1},
};
// clang-format on
const std::span<const Career_chapter> scene_first_sitting = FIRST_SITTING,
                                      scene_second_sitting = SECOND_SITTING;

void scene_start_career(int width, int height) {
    const D3DT_mode mode = {width, height, 32};
    in_start(&mode);
    pilot_frame = [] {
        main_step();
        scene_check_rules();
    };
}

int scene_play_chapter(const Career_chapter& chapter) {
    for (int attempt = 0; attempt < chapter.tries; ++attempt) {
        try {
            if (attempt > 0)
                pilot_load();
            else if (chapter.tries > 1)
                pilot_save();
            pilot_wait(300 * attempt);  // changes the situation, so that another attempt can go better
            chapter.play();
            return attempt + 1;
        } catch (const Pilot_stuck& stuck) {
            fprintf(stderr, "%s: the player failed to %s", chapter.name, stuck.why.c_str());
        }
    }
    return 0;
}
