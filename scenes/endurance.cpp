#include "scenes/endurance.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <random>
#include <utility>

#include "base/options.h"
#include "career/contracts/mission.h"
#include "device/sound/sound_fx.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/jump.h"
#include "mesh/poly_def.h"
#include "options/saves/load.h"
#include "options/saves/save.h"
#include "player/messages.h"
#include "render/render.h"
#include "scenes/game.h"
#include "scenes/game_folder.h"
#include "scenes/ground.h"
#include "scenes/rules.h"
#include "scenes/traffic.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_station.h"
#include "surface/fractal.h"
#include "surface/ring/fragments.h"
#include "weapons/beams.h"
#include "weapons/debris.h"
#include "weapons/explosion.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"

// ---- recording values

static Scene_endurance run;  // the results so far
static int period;           // index of the period for which values are recorded now

static void note(const std::string& name, int64_t value, int64_t limit = 0) {
    auto gauge = std::ranges::find(run.gauges, name, &Scene_gauge::name);
    if (gauge == run.gauges.end()) gauge = run.gauges.insert(gauge, {name, limit, {}});
    auto& [least, most] = gauge->periods[period];
    least = std::min(least, value);
    most = std::max(most, value);
}

// `in_use` is a field of the record that is 0 in free records, or a function that returns whether a record is
// in use.
template <typename Record, typename In_use>
static void note_pool(const char* name, const Record* pool, int size, In_use in_use) {
    note(name,
         std::count_if(pool, pool + size, [&](const Record& r) { return bool(std::invoke(in_use, r)); }),
         size);
}

static void note_pools() {
    note_pool("ships", hwsh_ships, HWSH_MAX_SHIPS, &HWSHT_ship::object);
    note_pool("drawables", in_polygons, RN_MAX_POLYGONS, &RNT_poly_object::in_use);
    note_pool("lines", in_lines, RN_MAX_LINES, &RNT_line::in_use);
    note_pool("debris", hwex_debris, HWEX_MAX_DEBRIS, &HWEXT_debris::type);
    note_pool("missiles", hwms_missiles, HWMS_MAX_MISSILES, [](const auto& m) { return m.object.in_use; });
    note_pool("beams", hwbm_beams, HWBM_MAX_BEAMS, &HWBMT_beam::object);
    note_pool("rock fragments", frrg_fragments, FRRG_MAX_FRAGMENTS, &FRRGT_fragment_group::object);
    note_pool("sounds", sx_sound_fx, SX_SLOTS, &SXT_sound_fx::in_use);
    note("particles", pt_particle_count, PT_MAX_PARTICLES);
    note("sparks", hwgn_count_sparks(), HWGN_MAX_SPARKS);
    note("rail shots", hwgnrg_rail_gun_fire.count(), HWGN_MAX_RAIL_SHOTS);
    note("plasma shots", hwgnbm_beam_gun_fire.count(), HWGN_MAX_PLASMA_SHOTS);
    note("laser shots", hwgnls_laser_gun_fire.count(), HWGN_MAX_LASERS);
    note("hull fragments", hwex_count_fragments());
    note("offers", mi_system_mission_count);
    note("messages", mg_count);
    note_pool("Poly Table", in_poly_table, INT_POLY_TABLE_ROWS, &INT_poly_table::poly_def);
    // Models have a pool for each size class, from 1 to INT_CLASSES. Leaves out the last class: its pool has
    // only one record, and so is full as soon as it is used.
    for (int i = 1; i < INT_CLASSES; ++i)
        note_pool(in_poly_classes[i].label, in_poly_defs[i], in_poly_classes[i].records,
                  &INT_d3d_poly_def::vertex_count);
}

static void note_memory(const std::string& where = "") {
    int64_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;  // the second number: pages of memory in use
    note("resident MB" + where, pages * sysconf(_SC_PAGESIZE) >> 20);
    note("textures" + where, d3d_counts.textures);
    note("buffers" + where, d3d_counts.buffers);
}

// These values change by small steps and could get out of range over a long time. A value below 0 is later
// reported as a fault: -1 stands for a position that isn't a number, and for a negative amount of goods.
static void note_ships_and_stations() {
    int wrecks = 0;
    for (const HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        wrecks += ship.purpose == HWSH_WRECK;
        const double distance = mt_det_distance(ship.object->position, pl_planets[0].object->position);
        note("ship: millions from the sun", std::isfinite(distance) ? int64_t(distance / 1e6) : -1);
        note("ship: tons", *std::ranges::min_element(ship.commodities) < 0 ? -1 : ship.cargo_mass);
        note("ship: offences", int32_t(ship.offences));
        note("ship: shield", int32_t(ship.shield));
    }
    note("wrecks", wrecks);
    for (const HWSTT_station& station : std::span(hwst_stations, HWST_MAX_STATIONS)) {
        if (!station.in_use) continue;
        note("station: bays taken", HWST_BAYS - std::ranges::count(station.bays, -1, &HWSTT_bay::ship));
        const auto [least, most] = std::ranges::minmax(station.market.items, {}, &ECT_market_item::stock);
        for (const int32_t stock : {least.stock, most.stock}) note("station: stock", stock);
    }
}

// ---- the verdict

static void complain_unless(bool holds, const std::string& what) {
    if (!holds) run.complaints.push_back(what);
}

static const Scene_gauge& find_gauge(const std::string& name) {
    return *std::ranges::find(run.gauges, name, &Scene_gauge::name);
}

// Compares the end of the run with its middle. Growth in the first half is normal, because many things are
// loaded for the first time.
static void expect_no_growth(const std::string& name) {
    const auto& periods = find_gauge(name).periods;
    complain_unless(periods[SCENE_PERIODS - 1].least <= periods[SCENE_PERIODS / 2 - 1].most * 21 / 20,
                    name + " grows");
}

static Scene_endurance finish() {
    for (const Scene_gauge& gauge : run.gauges) {
        complain_unless(!gauge.limit || gauge.periods[SCENE_PERIODS - 1].least < gauge.limit * 9 / 10,
                        gauge.name + " stays full");
        complain_unless(std::ranges::none_of(gauge.periods, [](const auto& p) { return p.least < 0; }),
                        gauge.name + " falls below 0");
    }
    for (const std::string& entry : scene_list_errors()) run.complaints.push_back(entry);
    return std::exchange(run, {});
}

// ---- the runs

// Loading refuses games with numbers out of range, so this finds counters that have grown too large.
static void check_saving() {
    std::string refusal = "it was not written";
    const bool loads = !sv_save_game(SV_BY_PLAYER) && !ld_check_file(sv_last_path, LD_LOAD, refusal);
    complain_unless(loads, "a saved game can't be loaded: " + refusal);
}

static void note_traffic(const Scene_census& census, int ticks) {
    note("trades", census.trades);
    note("dockings", census.dockings);
    note("ships lost", census.kills);
    note("microseconds a tick", int64_t(census.milliseconds * 1'000));  // any value is fine: machines differ
    // A ship whose purpose (trader, pirate…) and mode (its manoeuvre) have stayed the same during the whole
    // period may be stuck. If there is one, notes how many ships have this purpose and mode now. Leaves out
    // ships that a station sells, because they never do anything.
    for (const auto& [purpose_and_mode, group] : census.groups)
        if (group.longest_stay == ticks && purpose_and_mode.first != HWSH_FOR_SALE)
            note("all the period: purpose " + std::to_string(purpose_and_mode.first) + " mode " +
                     std::to_string(purpose_and_mode.second),
                 group.now);
}

// Debris and wrecks stay as long as the player is near them, and must vanish when the player leaves. Flies to
// the sun (body 0) and notes how many are left.
static void note_what_is_left_behind() {
    scene_fly_beside(0);
    hwshin_incidents_off = true;
    scene_take_census(1'000);
    note_pool("debris after leaving", hwex_debris, HWEX_MAX_DEBRIS, &HWEXT_debris::type);
    note("wrecks after leaving", hwsh_count_ships_by_purpose(HWSH_WRECK));
}

Scene_endurance scene_endure_ticks(int star, int ticks) {
    scene_watch_frame = scene_check_rules;
    scene_visit_system(star);
    op_user_options.passive_aliens = op_user_options.passive_pirates = 0;  // both attack the player
    op_user_options.repair_always = 1;
    if (hwst_stations[0].in_use) scene_stand_at_station(0, {4, 0, 0});  // 4 radii from its centre
    for (period = 0; period < SCENE_PERIODS; ++period) {
        const Scene_census census = scene_take_census(ticks / SCENE_PERIODS, [](int tick) {
            constexpr int LOOK_EVERY = 100;  // ticks
            if (tick % LOOK_EVERY) return;
            note_pools();
            note_memory();
            note_ships_and_stations();
            note("player destroyed", hwsh_player().mode == HWSH_DESTROYED);
        });
        check_saving();
        note_traffic(census, ticks / SCENE_PERIODS);
    }
    for (const char* name : {"resident MB", "textures", "buffers"}) expect_no_growth(name);
    const auto& trades = find_gauge("trades").periods;
    complain_unless(trades[SCENE_PERIODS - 1].most * 2 >= trades[0].most, "trade dies down");
    complain_unless(
        std::ranges::none_of(find_gauge("player destroyed").periods, [](const auto& p) { return p.most; }),
        "the player was destroyed, and the world began anew");
    period = SCENE_PERIODS - 1;  // the values noted next also count for the run's last period
    note_what_is_left_behind();
    return finish();
}

static void descend(PLT_planet& body, const Ground_place& place) {
    scene_fly_beside(body.body_id);
    sl_jump_to_planet(body);
    fr_load_fractal(body);
    // Degrees of the sun above the horizon, and the factor by which the ship's height shrinks in each frame
    constexpr double SUN_HEIGHT = 45, KEEPS = 0.9;
    scene_descend(place, SUN_HEIGHT, KEEPS);
    scene_hover(place, 100);
    note_pools();
}

Scene_endurance scene_endure_jumps(int jumps) {
    constexpr int EARTH = 3, STAY = 100;  // STAY: frames in each system
    std::mt19937 generator;
    scene_watch_frame = scene_check_rules;
    op_user_options.repair_always = 1;
    const int jumps_in_period = std::max(jumps / SCENE_PERIODS, 1);
    for (int jump = 1; jump <= jumps_in_period * SCENE_PERIODS; ++jump) {
        period = (jump - 1) / jumps_in_period;
        const bool home = jump % jumps_in_period == 0;  // the last jump of a period leads to Earth
        int star = gl_sol_index;
        // Two of three jumps lead to systems with inhabitants.
        while (!home && (star == gl_sol_index || (jump % 3 && sl_det_system_race(star) == SL_UNOWNED)))
            star = int(generator() % uint32_t(gl_star_count));
        sl_jump_to_solar_system(star, SL_VISIT, 0);
        scene_run_frames(STAY);
        note_pools();
        note_memory();
        note_ships_and_stations();
        if (home) {
            descend(pl_planets[EARTH], SCENE_GRASSLAND);
            note_memory(" at Earth");
            note_pool("Poly Table at Earth", in_poly_table, INT_POLY_TABLE_ROWS, &INT_poly_table::poly_def);
        } else if (jump % 10 == 0) {  // flies down to a planet with life, or else to any with ground
            const std::span bodies(pl_planets, size_t(pl_planet_count));
            auto body = std::ranges::find(bodies, PL_LIFE, &PLT_planet::type);
            if (body == bodies.end()) body = std::ranges::find_if(bodies, fr_has_ground);
            if (body != bodies.end())  // at a random latitude and longitude, but not near the poles
                descend(*body, {double(generator() % 120) - 60, double(generator() % 360)});
        }
    }
    for (const char* name : {"resident MB", "textures", "buffers", "Poly Table"})
        expect_no_growth(name + std::string(" at Earth"));
    return finish();
}
