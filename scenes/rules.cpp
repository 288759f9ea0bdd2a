#include "scenes/rules.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <utility>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/mission.h"
#include "dock/dock.h"
#include "galaxy/galaxy_edit_local.h"
#include "galaxy/jump.h"
#include "options/saves/saves_local.h"
#include "player/messages.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "surface/fractal.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"

// ---- findings

static int slot;  // of whatever is looked at: a ship, a station, a missile

static void note_broken(const std::string& wrong, uint32_t grace = 0) {
    struct Run {
        uint32_t first, last;  // frames
        bool told;
    };
    static std::map<std::pair<std::string, int>, Run> runs;
    const Run now = {main_frame_count, main_frame_count, false};
    Run& run = runs.try_emplace({wrong, slot}, now).first->second;
    if (run.last + 1 < main_frame_count) run.first = main_frame_count;
    run.last = main_frame_count;
    if (run.last - run.first < grace || std::exchange(run.told, true)) return;
    UT_ERROR("Broken rule in frame %u, slot %d: %s", main_frame_count, slot, wrong.c_str());
}

// The grace is how many frames the game may take to put it right.
static void need(bool holds, const char* wrong, uint32_t grace = 0) {
    if (!holds) note_broken(wrong, grace);
}

static bool is_finite(const MTT_vector& v) {
    return std::isfinite(v.x + v.y + v.z);
}

static bool is_ship(int index) {
    return index >= 0 && index < HWSH_MAX_SHIPS && hwsh_ships[index].object;
}

// ---- every ship

static void check_record(const HWSHT_ship& s) {
    const RNT_poly_object& o = *s.object;
    need(int(s.index) == slot && s.user == !slot, "a ship has another's slot");
    need(o.in_use && o.type == RN_SHIP, "a ship's drawable isn't its own");
    need(is_finite(o.position) && is_finite(o.heading) && is_finite(s.dest_point), "a ship is nowhere");
    need(std::isfinite(s.speed + s.acceleration + s.altitude + s.radius),
         "a ship's speed or size is no number");
    need(s.damage_total <= s.damage_limit, "a ship is damaged beyond its limit");
}

static void check_load(const HWSHT_ship& s) {
    const double most = 1.1 * hwsh_det_full_shield(s) + 1'000;  // while units are sold or shot away
    need(s.mode == HWSH_DESTROYED || s.shield <= most, "a shield is stronger than its units", 2);
    const bool counted = s.missile_rack_count <= HWSH_MAX_RACKS;
    need(counted, "a ship has too many missile racks");
    for (const HWSHT_missile_rack& rack : std::span(s.missile_racks, counted ? s.missile_rack_count : 0)) {
        const bool fits = rack.loaded <= rack.capacity && rack.capacity <= std::size(rack.missiles);
        need(fits, "a rack holds more missiles than it can");
        for (const int32_t row : std::span(rack.missiles, fits ? rack.loaded : 0))
            need(row >= 0 && row < HWMS_MISSILE_COUNT, "a rack holds no known missile");
    }
    constexpr uint32_t TURNS = 16;  // others' holds are looked at in turn
    if (slot && (uint32_t(slot) + main_frame_count) % TURNS) return;
    for (int group = 0; group < EC_GROUPS; ++group)
        need(std::ranges::all_of(std::span(hwsh_find_goods(s, group), size_t(EC_GROUP[group].used)),
                                 [](int32_t count) { return count >= 0; }),
             "a hold has less than nothing of its goods");
}

static void check_ties(const HWSHT_ship& s) {
    const auto within = [&](uint8_t first, uint8_t last) { return hwsh_mode_within(s.mode, first, last); };
    need(s.mode != HWSH_ENDED && (s.user || s.mode != HWSH_BY_HAND), "a ship has nothing to do", 30);
    need((!s.target || s.target->object) && (!s.second_target || s.second_target->object),
         "a ship attacks one that is gone");
    need(s.leader == -1 || is_ship(s.leader), "a ship follows a leader that is gone");
    for (const HWSHT_hit& hit : s.hit_list)
        need(hit.attacker == -1 || is_ship(hit.attacker), "a ship remembers an attacker that is gone");
    if (s.mode == HWSH_FLYING_TO && s.dest_kind == HWSH_TO_SHIP)
        need(is_ship(s.dest_id), "a ship flies to one that is gone", 12);
    if (within(HWSH_DOCK_TURNING, HWSH_DOCKED))
        need(s.station >= 0 && s.bay >= 0 && hwst_stations[s.station].bays[s.bay].ship == slot,
             "a ship docks without a bay");
    need(s.mission_id == -1 || mi_find_user_mission(s.mission_id),
         "a ship belongs to a contract that is gone");
}

static void check_tow(const HWSHT_ship& s) {
    if (hwshsv_is_towing(s)) {
        const HWSHT_ship& wreck = hwsh_ships[s.tractor.wreck];
        const bool towed = wreck.mode == HWSH_TOWED && wreck.order_a_id == slot;
        need(wreck.object && wreck.purpose == HWSH_WRECK && (towed || wreck.mode == HWSH_JUMPING_OUT),
             "a ship tows what is no wreck of its own", 2);
        if (wreck.object && s.tractor.state == HWSHSV_HOLDING)
            need(mt_det_distance(wreck.object->position, s.object->position) < 20 * s.radius,
                 "a wreck in tow is far from its tower", 2);
    }
    if (s.mode == HWSH_TOWED)
        need(is_ship(s.order_a_id) && hwshsv_is_towing(hwsh_ships[s.order_a_id]) &&
                 hwsh_ships[s.order_a_id].tractor.wreck == slot,
             "a wreck is in tow by nobody", 2);
    if (hwsh_mode_within(s.mode, HWSH_TUMBLING_PITCH, HWSH_TOWED))
        need(s.purpose == HWSH_WRECK, "a ship drifts that is no wreck");
}

static void check_temper(const HWSHT_ship& s) {
    static bool had_aim[HWSH_MAX_SHIPS];
    const HWSHT_ship& player = hwsh_player();
    const bool has_aim = s.target == &player;
    const bool attacks = has_aim && hwsh_mode_within(s.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK);
    const bool begins = !std::exchange(had_aim[slot], has_aim) && attacks;
    if (begins && !hwsh_is_pirate(s.purpose) && !hwsh_is_alien(s.purpose))
        need(player.crime_status >= 4 || std::ranges::count(s.hit_list, 0, &HWSHT_hit::attacker),
             "he is attacked for nothing");
    if (s.purpose != HWSH_POLICE_SQUADRON && s.purpose != HWSH_NAVY_SQUADRON) return;
    need(!has_aim, "his own squadron aims at him");
    need(s.mode == HWSH_JUMPING_OUT || hwshsql_find_entry(slot), "a ship of his squadron isn't in its list",
         2);
    need(!attacks, "his own squadron attacks him");
}

// ---- the player

static void check_account() {
    static struct { int32_t cash, messages, star; } last;
    const HWSHT_ship& p = hwsh_player();
    const bool shops = hwsh_is_in_port(p.mode) || op_options_active;
    const bool told = p.cash == last.cash || mg_next != last.messages || sl_cur_star_id != last.star;
    const bool new_game = main_frame_count <= 1 || sc_screen_mode == SC_TITLE || p.cash == 10'000;
    need(shops || told || new_game, "his cash changes without a message");
    last = {p.cash, mg_next, sl_cur_star_id};
    need(p.cash >= 0, "he is in debt");
    need(p.mode == HWSH_DESTROYED || p.cargo_mass == hwsh_det_cargo_mass(p),
         "his cargo's mass isn't that of his hold", 2);
}

static void check_screen() {
    const HWSHT_ship& p = hwsh_player();
    const bool docked = p.mode == HWSH_DOCKED, in_city = p.mode == HWSH_LANDED_AT_CITY;
    const bool stands = docked || in_city || p.mode == HWSH_LANDED;
    const bool lands = hwsh_mode_within(p.mode, HWSH_LANDING, HWSH_TAKE_OFF_LEAVING);
    need(sc_screen_mode != SC_DOCKED || docked, "a station's shops show outside it", 2);
    need(!docked || dc_market == &hwst_stations[p.station].market, "he trades with another station");
    need(sc_screen_mode != SC_LANDED_AT_CITY || in_city, "a city's shops show outside it", 2);
    need(!docked || sc_view_mode == SC_VIEW_DOCKED, "he is docked, and looks at something else", 2);
    need(sc_screen_mode != SC_LANDED || lands, "the screen of the ground shows in flight", 2);
    need(!stands || p.speed == 0, "he moves while his ship stands", 2);
    need(sc_screen_mode != SC_FLIGHT || !stands, "the screen of flight shows while he stands", 2);
    need(!lands || (fr_planet && fr_planet->body_id == p.land_planet), "he lands where no ground is loaded",
         2);
}

static void check_flight() {
    const HWSHT_ship& p = hwsh_player();
    if (p.mode == HWSH_BY_HAND && !ct_paused && !op_options_active) {
        need(sc_view_mode == SC_VIEW_COCKPIT, "he flies by hand, and not from the cockpit", 2);
        need(p.ship.front_legs.angle == 0, "he flies with his legs out", 2);
        need(fabsf(p.speed) <= 2.1 * hwsh_det_top_speed(p), "he flies faster than his ship can", 60);
    }
    for (const PLT_planet& body : std::span(pl_planets, size_t(pl_planet_count)))
        if (body.object && !op_user_options.no_surface_push && p.mode != HWSH_DESTROYED)
            need(mt_det_distance(body.object->position, p.object->position) > 0.9 * body.radius,
                 "he is inside a planet");
}

static void check_sight() {
    need(is_finite(sc_camera_pos) && is_finite(sc_camera_view_dir), "the camera is nowhere");
    if (tg_target_type == TG_SHIP)
        need(is_ship(tg_target_ship) && tg_target_object == hwsh_ships[tg_target_ship].object,
             "his target is a ship that is gone", 2);
    if (tg_target_type == TG_CITY)
        need(tg_target_city < pl_planets[tg_target_planet].city_count, "his target is no city", 2);
    need(!scwn_rem_view_on || (scwn_rem_view_object && scwn_rem_view_object->in_use),
         "the remote view shows what is gone");
}

// ---- all else

static void check_stations() {
    for (slot = 0; slot < HWST_MAX_STATIONS; ++slot)
        for (int bay = 0; hwst_stations[slot].in_use && bay < HWST_BAYS; ++bay)
            if (const int ship = hwst_stations[slot].bays[bay].ship; ship != -1)
                need(is_ship(ship) && hwsh_ships[ship].station == slot && hwsh_ships[ship].bay == bay,
                     "a bay is held by nobody", 2);
}

static void check_weapon_fire() {
    for (slot = 0; slot < HWMS_MAX_MISSILES; ++slot) {
        const HWMST_missile& m = hwms_missiles[slot];
        if (!m.object.in_use) continue;
        need(is_finite(m.object.position), "a missile is nowhere", 2);
        need(m.shooter->object, "a missile's ship is gone", 2);
        need(!m.target_object || m.target_object->in_use, "a missile hunts what is gone", 2);
    }
    for (slot = 0; slot < HWEX_MAX_DEBRIS; ++slot) {
        const HWEXT_debris& d = hwex_debris[slot];
        if (d.type == HWEX_FREE) continue;
        need(is_finite(d.object.position), "a piece of debris is nowhere", 2);
        need(!d.pull_state || (d.collector && d.collector->object), "a collector that is gone pulls debris",
             2);
    }
}

static void check_contracts() {
    for (slot = 0; slot < hwshsql_squadron_count; ++slot)
        need(hwshsql_squadron_ships[slot].status == HWSHSQL_LEFT ||
                 is_ship(hwshsql_squadron_ships[slot].ship_index),
             "a ship serves in his squadron that is gone");
    for (const MIT_mission& m : mi_accepted()) {
        slot = m.id;
        need(m.elapsed <= m.duration, "a contract outlives its time");
        if (!m.activated || m.dest_star != sl_cur_star_id || hwsh_player().wrecked) continue;
        for (const MIT_mission_target& target : std::span(m.targets, m.target_count)) {
            const int ship = target.ship_index;
            if (target.state != MI_ACTIVE) continue;
            need(is_ship(ship) && hwsh_ships[ship].mission_id == m.id, "a contract's ship is gone", 2);
        }
    }
}

// ---- saved games

static std::filesystem::file_time_type det_system_file_date() {  // the least one when there is no such file
    std::error_code none;
    return std::filesystem::last_write_time(GLED_FOLDER + gled_file_name(sl_cur_hip_id), none);
}

// That LOAD would take what F12 writes now. The editor may have changed the system since he entered it.
static void check_saving() {
    constexpr uint32_t EVERY = 200;  // frames: it takes as long as some of them
    static int star = -1;
    static uint32_t entered;
    static std::filesystem::file_time_type date;
    if (star != sl_cur_star_id || entered != sl_entry_seconds) date = det_system_file_date();
    star = sl_cur_star_id;
    entered = sl_entry_seconds;
    if (main_frame_count % EVERY || sc_screen_mode == SC_TITLE || date != det_system_file_date()) return;
    sv_fill_image(SV_EMERGENCY);
    if (const char* fault = ld_check_image(*sv_save_image, LD_LOAD))
        note_broken(std::string("LOAD would refuse what F12 writes: ") + fault);
}

void scene_check_rules() {
    slot = 0;
    need(sl_world_is_whole && hwsh_player().object, "the world isn't whole");
    check_account();
    check_screen();
    check_flight();
    check_sight();
    check_saving();
    int ships = 0;
    for (slot = 0; slot < HWSH_MAX_SHIPS; ++slot) {
        const HWSHT_ship& ship = hwsh_ships[slot];
        if (!ship.object) continue;
        ++ships;
        check_record(ship);
        check_load(ship);
        check_ties(ship);
        check_tow(ship);
        check_temper(ship);
    }
    const auto is_ships = [](const RNT_poly_object& o) { return o.in_use && o.type == RN_SHIP; };
    slot = 0;
    need(ships == std::count_if(in_polygons, in_polygons + RN_MAX_POLYGONS, is_ships),
         "drawables of ships leak");
    check_stations();
    check_weapon_fire();
    check_contracts();
}
