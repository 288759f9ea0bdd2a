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

// ---- reporting broken rules

// Slot of the ship, station, missile or whatever else is being checked now. The log names it if a rule is
// broken.
static int checked_slot;

// Some rules may be broken for a moment, because the game needs some frames for a change. With this as its
// last argument, report_unless reports a rule only if it stays broken for more than `count` frames.
constexpr uint32_t if_broken_for_frames(uint32_t count) {
    return count;
}

namespace {
struct Breach {
    uint32_t first_frame, last_frame;  // the newest series of frames in which the rule was always broken
    bool logged;
};
}  // namespace

// Logs a broken rule, but only once for each text and slot (checked_slot), and only if the rule stays broken
// for more than `tolerated` frames.
static void note_broken(const std::string& wrong, uint32_t tolerated = 0) {
    static std::map<std::pair<std::string, int>, Breach> breaches;  // the key is `wrong` and checked_slot
    const Breach new_breach = {main_frame_count, main_frame_count, false};
    Breach& breach = breaches.try_emplace({wrong, checked_slot}, new_breach).first->second;
    const bool was_broken_in_last_frame = breach.last_frame + 1 >= main_frame_count;
    if (!was_broken_in_last_frame) breach.first_frame = main_frame_count;
    breach.last_frame = main_frame_count;
    if (breach.last_frame - breach.first_frame < tolerated || breach.logged) return;
    breach.logged = true;
    UT_ERROR("Broken rule in frame %u, slot %d: %s", main_frame_count, checked_slot, wrong.c_str());
}

static void report_unless(bool holds, const char* wrong, uint32_t tolerated = 0) {
    if (!holds) note_broken(wrong, tolerated);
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
    report_unless(int(s.index) == checked_slot && s.user == !checked_slot, "a ship has another's slot");
    report_unless(o.in_use && o.type == RN_SHIP, "a ship's drawable isn't its own");
    report_unless(is_finite(o.position) && is_finite(o.heading) && is_finite(s.dest_point),
                  "a ship is nowhere");
    report_unless(std::isfinite(s.speed + s.acceleration + s.altitude + s.radius),
                  "a ship's speed or size is no number");
    report_unless(s.damage_total <= s.damage_limit, "a ship is damaged beyond its limit");
}

static void check_shield(const HWSHT_ship& ship) {
    // Allows a little more than the full strength of the ship's shield units, because the last step of
    // charging can exceed it.
    const double strongest = 1.1 * hwsh_det_full_shield(ship) + 1'000;
    report_unless(ship.mode == HWSH_DESTROYED || ship.shield <= strongest,
                  "a shield is stronger than its units", if_broken_for_frames(2));
}

static void check_missile_racks(const HWSHT_ship& ship) {
    const bool valid_count = ship.missile_rack_count <= HWSH_MAX_RACKS;
    report_unless(valid_count, "a ship has too many missile racks");
    if (!valid_count) return;
    for (const HWSHT_missile_rack& rack : std::span(ship.missile_racks, ship.missile_rack_count)) {
        const bool fits = rack.loaded <= rack.capacity && rack.capacity <= std::size(rack.missiles);
        report_unless(fits, "a rack holds more missiles than it can");
        if (!fits) continue;
        for (const int32_t row : std::span(rack.missiles, rack.loaded))
            report_unless(row >= 0 && row < HWMS_MISSILE_COUNT, "a rack holds no known missile");
    }
}

// Checks the player's ship in each frame, but each other ship only in every 16th frame, to save time.
static void check_cargo(const HWSHT_ship& ship) {
    const bool is_player = checked_slot == 0;
    const bool has_turn = (uint32_t(checked_slot) + main_frame_count) % 16 == 0;
    if (!is_player && !has_turn) return;
    const auto is_valid = [](int32_t count) { return count >= 0; };
    for (int group = 0; group < EC_GROUPS; ++group) {
        const std::span goods(hwsh_find_goods(ship, group), size_t(EC_GROUP[group].used));
        report_unless(std::ranges::all_of(goods, is_valid), "a hold has less than nothing of its goods");
    }
}

static void check_references(const HWSHT_ship& s) {
    const auto within = [&](uint8_t first, uint8_t last) { return hwsh_mode_within(s.mode, first, last); };
    // HWSH_ENDED: the last manoeuvre is over, and no new one has begun. Only the player flies by hand.
    report_unless(s.mode != HWSH_ENDED && (s.user || s.mode != HWSH_BY_HAND), "a ship has nothing to do",
                  if_broken_for_frames(30));
    report_unless((!s.target || s.target->object) && (!s.second_target || s.second_target->object),
                  "a ship attacks one that is gone");
    report_unless(s.leader == -1 || is_ship(s.leader), "a ship follows a leader that is gone");
    for (const HWSHT_hit& hit : s.hit_list)
        report_unless(hit.attacker == -1 || is_ship(hit.attacker),
                      "a ship remembers an attacker that is gone");
    if (s.mode == HWSH_FLYING_TO && s.dest_kind == HWSH_TO_SHIP)
        report_unless(is_ship(s.dest_id), "a ship flies to one that is gone", if_broken_for_frames(12));
    if (within(HWSH_DOCK_TURNING, HWSH_DOCKED))
        report_unless(
            s.station >= 0 && s.bay >= 0 && hwst_stations[s.station].bays[s.bay].ship == checked_slot,
            "a ship docks without a bay");
    report_unless(s.mission_id == -1 || mi_find_user_mission(s.mission_id),
                  "a ship belongs to a contract that is gone");
}

static void check_tug(const HWSHT_ship& tug) {
    if (!hwshsv_is_towing(tug)) return;
    const HWSHT_ship& wreck = hwsh_ships[tug.tractor.wreck];
    const bool is_towed = wreck.mode == HWSH_TOWED && wreck.order_a_id == int(tug.index);
    // Raiders leave the system with their wreck: both are then in the mode HWSH_JUMPING_OUT.
    const bool leaves = wreck.mode == HWSH_JUMPING_OUT;
    report_unless(wreck.object && wreck.purpose == HWSH_WRECK && (is_towed || leaves),
                  "a ship tows what isn't its wreck", if_broken_for_frames(2));
    if (wreck.object && tug.tractor.state == HWSHSV_HOLDING)
        report_unless(mt_det_distance(wreck.object->position, tug.object->position) < 20 * tug.radius,
                      "a wreck in tow is far from its tug", if_broken_for_frames(2));
}

static void check_drifting(const HWSHT_ship& ship) {
    if (ship.mode == HWSH_TOWED) {
        const int tug = ship.order_a_id;
        report_unless(is_ship(tug) && hwshsv_is_towing(hwsh_ships[tug]) &&
                          hwsh_ships[tug].tractor.wreck == int(ship.index),
                      "a wreck is in tow by nobody", if_broken_for_frames(2));
    }
    const bool drifts = hwsh_mode_within(ship.mode, HWSH_TUMBLING_PITCH, HWSH_TOWED);
    if (drifts) report_unless(ship.purpose == HWSH_WRECK, "a ship drifts that is no wreck");
}

static bool attacks_player(const HWSHT_ship& ship) {
    return ship.target == &hwsh_player() && hwsh_mode_within(ship.mode, HWSH_ATTACKING, HWSH_FIGHTING_BACK);
}

// A ship may attack the player only if the player is wanted by the police or has hit the ship. Pirates and
// aliens need no reason.
static void check_reason_to_attack(const HWSHT_ship& ship) {
    static bool had_aim[HWSH_MAX_SHIPS];  // whether the player was the ship's target in the last frame
    const bool has_aim = ship.target == &hwsh_player();
    const bool had_aim_before = std::exchange(had_aim[checked_slot], has_aim);
    const bool is_new_target = has_aim && !had_aim_before;
    if (!is_new_target || !attacks_player(ship)) return;
    if (hwsh_is_pirate(ship.purpose) || hwsh_is_alien(ship.purpose)) return;
    constexpr uint32_t HUNTED = 4;  // crime status (piracy) from which on the police hunt a ship
    const bool is_wanted = hwsh_player().crime_status >= HUNTED;
    constexpr int PLAYER = 0;  // slot of the player's ship
    const bool was_hit = std::ranges::count(ship.hit_list, PLAYER, &HWSHT_hit::attacker);
    report_unless(is_wanted || was_hit, "the player is attacked for nothing");
}

static void check_squadron_ship(const HWSHT_ship& ship) {
    if (ship.purpose != HWSH_POLICE_SQUADRON && ship.purpose != HWSH_NAVY_SQUADRON) return;
    report_unless(ship.target != &hwsh_player(), "a ship of the player's squadron targets the player");
    report_unless(ship.mode == HWSH_JUMPING_OUT || hwshsql_find_entry(checked_slot),
                  "a ship of the squadron isn't in its list", if_broken_for_frames(2));
    report_unless(!attacks_player(ship), "a ship of the player's squadron attacks the player");
}

// ---- the player

static void check_cash() {
    static struct { int32_t cash, next_message, star; } last;  // as they were in the last frame
    const HWSHT_ship& p = hwsh_player();
    const bool is_same = p.cash == last.cash;
    const bool has_message = mg_next != last.next_message;
    const bool has_jumped = sl_cur_star_id != last.star;
    // A game can be loaded from the options.
    const bool can_trade = hwsh_is_in_port(p.mode) || op_options_active;
    constexpr int32_t FIRST_CASH = 10'000;  // with which each new game begins
    const bool is_new_game = main_frame_count <= 1 || sc_screen_mode == SC_TITLE || p.cash == FIRST_CASH;
    report_unless(is_same || has_message || has_jumped || can_trade || is_new_game,
                  "the player's cash changes without a message");
    last = {p.cash, mg_next, sl_cur_star_id};
    report_unless(p.cash >= 0, "the player is in debt");
}

static void check_cargo_mass() {
    const HWSHT_ship& p = hwsh_player();
    report_unless(p.mode == HWSH_DESTROYED || p.cargo_mass == hwsh_det_cargo_mass(p),
                  "the recorded mass of the cargo is wrong", if_broken_for_frames(2));
}

// The screen may change two frames later than the ship's mode.
static void check_screen() {
    const HWSHT_ship& p = hwsh_player();
    const bool docked = p.mode == HWSH_DOCKED, in_city = p.mode == HWSH_LANDED_AT_CITY;
    const bool stands = docked || in_city || p.mode == HWSH_LANDED;
    // True from the beginning of a landing until the ship has taken off again
    const bool lands = hwsh_mode_within(p.mode, HWSH_LANDING, HWSH_TAKE_OFF_LEAVING);
    report_unless(sc_screen_mode != SC_DOCKED || docked, "a station's shops show outside it",
                  if_broken_for_frames(2));
    report_unless(!docked || dc_market == &hwst_stations[p.station].market,
                  "the shops are those of another station");
    report_unless(sc_screen_mode != SC_LANDED_AT_CITY || in_city, "a city's shops show outside it",
                  if_broken_for_frames(2));
    report_unless(!docked || sc_view_mode == SC_VIEW_DOCKED, "a docked ship has the view of another screen",
                  if_broken_for_frames(2));
    report_unless(sc_screen_mode != SC_LANDED || lands, "the screen of the ground shows in flight",
                  if_broken_for_frames(2));
    report_unless(!stands || p.speed == 0, "a docked or landed ship has a speed", if_broken_for_frames(2));
    report_unless(sc_screen_mode != SC_FLIGHT || !stands,
                  "the screen of flight shows in a dock or on the ground", if_broken_for_frames(2));
    report_unless(!lands || (fr_planet && fr_planet->body_id == p.land_planet),
                  "the ship lands where no ground is loaded", if_broken_for_frames(2));
}

static void check_flight() {
    const HWSHT_ship& p = hwsh_player();
    if (p.mode == HWSH_BY_HAND && !ct_paused && !op_options_active) {
        report_unless(sc_view_mode == SC_VIEW_COCKPIT, "the player flies by hand, and not from the cockpit",
                      if_broken_for_frames(2));
        report_unless(p.ship.front_legs.angle == 0, "the ship flies with its landing legs out",
                      if_broken_for_frames(2));
        // The afterburner makes a ship up to twice as fast.
        report_unless(fabsf(p.speed) <= 2.1 * hwsh_det_top_speed(p), "the ship flies faster than it can",
                      if_broken_for_frames(60));
    }
    // With the setting no_surface_push, ships can fly into the ground.
    for (const PLT_planet& body : std::span(pl_planets, size_t(pl_planet_count)))
        if (body.object && !op_user_options.no_surface_push && p.mode != HWSH_DESTROYED)
            report_unless(mt_det_distance(body.object->position, p.object->position) > 0.9 * body.radius,
                          "the player's ship is inside a planet");
}

static void check_sight() {
    report_unless(is_finite(sc_camera_pos) && is_finite(sc_camera_view_dir), "the camera is nowhere");
    if (tg_target_type == TG_SHIP)
        report_unless(is_ship(tg_target_ship) && tg_target_object == hwsh_ships[tg_target_ship].object,
                      "the player's target is a ship that is gone", if_broken_for_frames(2));
    if (tg_target_type == TG_CITY)
        report_unless(tg_target_city < pl_planets[tg_target_planet].city_count,
                      "the player's target is no city", if_broken_for_frames(2));
    report_unless(!scwn_rem_view_on || (scwn_rem_view_object && scwn_rem_view_object->in_use),
                  "the remote view shows what is gone");
}

// ---- stations, weapons and contracts

static void check_stations() {
    for (checked_slot = 0; checked_slot < HWST_MAX_STATIONS; ++checked_slot)
        for (int bay = 0; hwst_stations[checked_slot].in_use && bay < HWST_BAYS; ++bay)
            if (const int ship = hwst_stations[checked_slot].bays[bay].ship; ship != -1)
                report_unless(
                    is_ship(ship) && hwsh_ships[ship].station == checked_slot && hwsh_ships[ship].bay == bay,
                    "a bay is held by nobody", if_broken_for_frames(2));
}

static void check_weapon_fire() {
    for (checked_slot = 0; checked_slot < HWMS_MAX_MISSILES; ++checked_slot) {
        const HWMST_missile& m = hwms_missiles[checked_slot];
        if (!m.object.in_use) continue;
        report_unless(is_finite(m.object.position), "a missile is nowhere", if_broken_for_frames(2));
        report_unless(m.shooter->object, "a missile's ship is gone", if_broken_for_frames(2));
        report_unless(!m.target_object || m.target_object->in_use, "a missile hunts what is gone",
                      if_broken_for_frames(2));
    }
    for (checked_slot = 0; checked_slot < HWEX_MAX_DEBRIS; ++checked_slot) {
        const HWEXT_debris& d = hwex_debris[checked_slot];
        if (d.type == HWEX_FREE) continue;
        report_unless(is_finite(d.object.position), "a piece of debris is nowhere", if_broken_for_frames(2));
        report_unless(!d.pull_state || (d.collector && d.collector->object),
                      "a collector that is gone pulls debris", if_broken_for_frames(2));
    }
}

// In the log, the slot is the number in the squadron, or the id of the contract.
static void check_contracts() {
    for (checked_slot = 0; checked_slot < hwshsql_squadron_count; ++checked_slot)
        report_unless(hwshsql_squadron_ships[checked_slot].status == HWSHSQL_LEFT ||
                          is_ship(hwshsql_squadron_ships[checked_slot].ship_index),
                      "a ship of the squadron is gone");
    for (const MIT_mission& m : mi_accepted()) {
        checked_slot = m.id;
        report_unless(m.elapsed <= m.duration, "a contract outlives its time");
        // The target ships exist only while the player is at the contract's star.
        if (!m.activated || m.dest_star != sl_cur_star_id || hwsh_player().wrecked) continue;
        for (const MIT_mission_target& target : std::span(m.targets, m.target_count)) {
            const int ship = target.ship_index;
            if (target.state != MI_ACTIVE) continue;
            report_unless(is_ship(ship) && hwsh_ships[ship].mission_id == m.id, "a contract's ship is gone",
                          if_broken_for_frames(2));
        }
    }
}

// ---- saved games

// Returns the earliest possible date if the star system has no file.
static std::filesystem::file_time_type det_system_file_date() {
    std::error_code none;
    return std::filesystem::last_write_time(GLED_FOLDER + gled_file_name(sl_cur_hip_id), none);
}

// A game that is saved now must be loadable. That isn't checked if the file that describes the star system
// was changed after the player entered the system: the saved game wouldn't fit to the changed system.
static void check_saving() {
    constexpr uint32_t EVERY = 200;  // frames; the check is too slow for each frame

    // As they were when the player entered the star system
    static int star = -1;
    static uint32_t entry_seconds;
    static std::filesystem::file_time_type file_date;
    if (star != sl_cur_star_id || entry_seconds != sl_entry_seconds) file_date = det_system_file_date();
    star = sl_cur_star_id;
    entry_seconds = sl_entry_seconds;
    if (main_frame_count % EVERY || sc_screen_mode == SC_TITLE || file_date != det_system_file_date()) return;
    sv_fill_image(SV_EMERGENCY);
    if (const char* fault = ld_check_image(*sv_save_image, LD_LOAD))
        note_broken(std::string("a game saved now couldn't be loaded: ") + fault);
}

static void check_ships() {
    int ship_count = 0;
    for (checked_slot = 0; checked_slot < HWSH_MAX_SHIPS; ++checked_slot) {
        const HWSHT_ship& ship = hwsh_ships[checked_slot];
        if (!ship.object) continue;
        ++ship_count;
        check_record(ship);
        check_shield(ship);
        check_missile_racks(ship);
        check_cargo(ship);
        check_references(ship);
        check_tug(ship);
        check_drifting(ship);
        check_reason_to_attack(ship);
        check_squadron_ship(ship);
    }
    // Each ship has one drawable. If there are more, somebody has deleted a ship without freeing its
    // drawable.
    const auto shows_ship = [](const RNT_poly_object& o) { return o.in_use && o.type == RN_SHIP; };
    checked_slot = 0;  // this rule is about all ships, but the log always names a slot
    report_unless(ship_count == std::count_if(in_polygons, in_polygons + RN_MAX_POLYGONS, shows_ship),
                  "drawables of ships leak");
}

void scene_check_rules() {
    checked_slot = 0;  // the first rules are about the player's ship
    // sl_world_is_whole is false while a star system is being created.
    report_unless(sl_world_is_whole && hwsh_player().object,
                  "the star system or the player's ship is missing");
    check_cash();
    check_cargo_mass();
    check_screen();
    check_flight();
    check_sight();
    check_saving();
    check_ships();
    check_stations();
    check_weapon_fire();
    check_contracts();
}
