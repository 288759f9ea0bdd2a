// inspect_traffic.cpp: commands that watch the ships of a star system, dock at stations, damage ships, and
// let the game run for long.
#include <cinttypes>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>

#include "frame/init_options.h"
#include "inspect.h"
#include "player/command_results.h"
#include "scenes/endurance.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "scenes/stage.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_station.h"
#include "world/world.h"

static void start_game() {
    d3d_no_window = in_default_settings = true;
    scene_start_game();
}

// Returns the slot that the text names. Ends the program if it holds no station.
static int find_station(const std::string& text) {
    const int slot = atoi(text.c_str());
    if (slot >= 0 && slot < HWST_MAX_STATIONS && hwst_stations[slot].in_use) return slot;
    fprintf(stderr, "inspect: no station in slot %s\n", text.c_str());
    exit(1);
}

static int count_errors() {
    std::ifstream log("error_fl.txt");
    int errors = 0;
    // Each entry of the log contains one such line.
    for (std::string line; std::getline(log, line);) errors += line.find("FUNCTION :") != std::string::npos;
    return errors;
}

// Prints a line: slot, purpose, mode, format, station, bay, order A, order B, mass and capacity of the cargo,
// size, number of shield units, and slot of the target.
static void print_ship(const HWSHT_ship& s) {
    printf("ship\t%u\t%d\t%d\t%u\t%d\t%d\t%d\t%d\t%d\t%d\t%.3f\t%d\t%d\n", s.index, s.purpose, s.mode,
           s.format, s.station, s.bay, s.order_a_id, s.order_b_id, s.cargo_mass, s.ship.cargo_capacity,
           s.ship.size, s.equipment[HWSH_SHIELD_UNITS], s.target ? int(s.target->index) : -1);
}

// census HIP TICKS [SLOT]: watches the ships near the star, from the dock of the station SLOT if it is given.
// At the end, prints a line for each ship. Then prints a line for each group of ships with the same purpose
// and mode: how many there are now, and the most ticks that a ship has stayed in the group. Then prints how
// many ships have docked, traded and so on, the number of new errors in the log, the milliseconds for a tick,
// and the checksum of the world.
int inspect_census(const Arguments& arguments) {
    start_game();
    const int errors_before = count_errors();
    scene_visit_system(find_star(arguments[0]));
    if (arguments.size() > 2 && hwshdk_dock_player(find_station(arguments[2])) != SC_SUCCESS) {
        fprintf(stderr, "inspect: that station is full\n");
        return 1;
    }
    const Scene_census census = scene_take_census(atoi(arguments[1].c_str()));
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i)
        if (hwsh_ships[i].object) print_ship(hwsh_ships[i]);
    for (const auto& [key, group] : census.groups)
        printf("ships\t%d\t%d\t%d\t%d\n", key.first, key.second, group.now, group.longest_stay);
    printf("dockings\t%d\ntrades\t%d\nwrecks\t%d\nkills\t%d\n", census.dockings, census.trades, census.wrecks,
           census.kills);
    printf("errors\t%d\nms\t%.3f\nworld\t%016" PRIx64 "\n", count_errors() - errors_before,
           census.milliseconds, rec_det_world_sum());
    return 0;
}

// docking HIP SLOT X Y Z [X Y Z]...: docks the player's ship at the station in slot SLOT, and launches it
// again. Does so once from each of these points (in the station's frame, in radii of the station), and prints
// a line for each. If the station refuses, the line contains only its answer, otherwise:
// - the answer, the bay, and the ticks until the ship was docked
// - the position of the docked ship in the station's frame
// - how far the ship's cockpit, which enters the bay first, is ahead of the ship's centre
// - the ticks to launch
int inspect_docking(const Arguments& arguments) {
    if (arguments.size() % 3 != 2) {
        fprintf(stderr, "inspect: each point needs X, Y and Z\n");
        return 2;
    }
    start_game();
    scene_visit_system(find_star(arguments[0]));
    scene_remove_other_ships();
    const int station = find_station(arguments[1]);
    const auto number = [&arguments](size_t i) { return float(atof(arguments[i].c_str())); };
    for (size_t i = 2; i < arguments.size(); i += 3) {
        const Scene_docking d = scene_dock_and_launch(station, {number(i), number(i + 1), number(i + 2)});
        printf("%d", d.answer);
        if (d.answer == SC_SUCCESS)
            printf("\t%d\t%d\t%.2f\t%.2f\t%.2f\t%.2f\t%d", d.bay, d.ticks_in, d.place.x, d.place.y, d.place.z,
                   hwsh_player().ship.dock_point.z, d.ticks_out);
        printf("\n");
    }
    return 0;
}

// Reads the indices of components, separated by commas. Ends the program if the ship has no component with
// such an index.
static std::vector<int> read_components(const std::string& list, const SDSHT_ship& design) {
    std::vector<int> comps;
    std::istringstream words(list);
    for (std::string word; std::getline(words, word, ',');) {
        if (uint32_t(comps.emplace_back(atoi(word.c_str()))) < design.comp_count) continue;
        fprintf(stderr, "inspect: no component %s\n", word.c_str());
        exit(1);
    }
    return comps;
}

// damage TEMPLATE [LIST]...: prints the types of a ship's components. A LIST is numbers of components, such
// as 14,20. For each list, destroys these components of a new ship, and prints what still works (wrecked,
// disabled, landing legs, wings; percentages of engines, boosters and retro engines), then the numbers of all
// destroyed components except weapons and flames.
int inspect_damage(const Arguments& arguments) {
    constexpr int WEAPON_GRADE = 0;  // the lowest
    start_game();
    scene_remove_other_ships();
    HWSHT_ship* ship = scene_add_ship(arguments[0], WEAPON_GRADE, {});
    if (!ship) {
        fprintf(stderr, "inspect: no template %s\n", arguments[0].c_str());
        return 1;
    }
    printf("types");
    for (const SDSHT_ship_comp& comp : sdsh_comps(ship->ship)) printf("\t%u", comp.type);
    printf("\n");
    for (size_t i = 1; i < arguments.size(); ++i) {
        hw_delete_ship(*ship);
        ship = scene_add_ship(arguments[0], WEAPON_GRADE, {});
        scene_destroy_components(*ship, read_components(arguments[i], ship->ship));
        printf("state\t%d\t%d\t%d\t%d\t%u\t%u\t%u", ship->wrecked, ship->disabled, ship->legs_ok,
               ship->wings_ok, ship->engine_percent, ship->booster_percent, ship->retro_percent);
        // The types from SDSH_LIGHT_CANNON on are weapons and flames.
        for (uint32_t k = 0; k < ship->ship.comp_count; ++k)
            if (const SDSHT_ship_comp& comp = ship->ship.comps[k];
                comp.type < SDSH_LIGHT_CANNON && hwshdm_is_destroyed(comp))
                printf("\t%u", k);
        printf("\n");
    }
    return 0;
}

// Prints a line for a watched value: its name, its limit in brackets, and its least and greatest value in
// each tenth of the run, as "3..8", or only "8" if both are the same.
static void print_gauge(const Scene_gauge& gauge) {
    printf("%s", gauge.name.c_str());
    if (gauge.limit) printf(" (%" PRId64 ")", gauge.limit);
    for (const auto& [least, most] : gauge.periods) {
        printf("\t");
        if (least < most) printf("%" PRId64 "..", least);
        if (least <= most) printf("%" PRId64, most);  // prints nothing if there was no value in this period
    }
    printf("\n");
}

// endure ticks COUNT HIP: lets the game run for COUNT ticks near the star HIP.
// endure jumps COUNT [drawn]: makes COUNT jumps to random stars. With "drawn", the game also draws its
// frames.
// Prints how many ships, textures and so on there were during the run, to find numbers that grow without end.
// Prints errors to standard error.
int inspect_endure(const Arguments& arguments) {
    const bool ticks = arguments[0] == "ticks", jumps = arguments[0] == "jumps";
    const int count = atoi(arguments[1].c_str());
    const bool has_third = arguments.size() > 2;
    const bool drawn = jumps && has_third && arguments[2] == "drawn";
    const bool is_valid = ticks ? has_third : jumps && (drawn || !has_third);
    if (count < SCENE_PERIODS || !is_valid) {
        fprintf(stderr, "inspect: ticks COUNT HIP, or jumps COUNT [drawn]; a COUNT is at least 10\n");
        return 2;
    }
    if (!scene_enter_new_game_folder("../endure/" + arguments[0])) return 1;
    d3d_no_window = !drawn;
    scene_start_game(640, 480);
    const Scene_endurance run =
        ticks ? scene_endure_ticks(find_star(arguments[2]), count) : scene_endure_jumps(count);
    for (const Scene_gauge& gauge : run.gauges) print_gauge(gauge);
    for (const std::string& complaint : run.complaints) fprintf(stderr, "%s\n", complaint.c_str());
    return !run.complaints.empty();
}
