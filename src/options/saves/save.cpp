#include "options/saves/save.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>

#include "base/clock.h"
#include "base/memory.h"
#include "base/system.h"
#include "base/utility.h"
#include "dock/dock.h"
#include "galaxy/exploration.h"
#include "galaxy/jump.h"
#include "options/saves/saves_local.h"
#include "screens/flight/marks.h"
#include "screens/information/info.h"
#include "screens/scanner/scanner.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_value.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_squadron.h"
#include "surface/fractal.h"
#include "weapons/debris.h"
#include "weapons/missiles.h"

SVT_save_image* sv_save_image;
char sv_last_path[64];

void sv_init() {
    sv_save_image = in_malloc_array<SVT_save_image>(1, "SAVE GAME");
    ld_preview_planets = in_malloc_array<PLT_planet>(SL_MAX_BODIES, "Saved System");
    sv_follow_clock();
}

// ---- filling the records of the save image (the future contents of the file), each from its object in the
// game. The whole image was cleared before, so whatever a function leaves out stays 0.

// The functions below add how many ships, missiles and so on are saved.
static void sv_save_game_state(SVT_game_state& state) {
    sv_copy_game_state(SV_SAVING, state);
    state.star = sl_cur_star_id;
    state.surface = fr_planet != nullptr;
    if (fr_planet) state.planet = fr_planet->body_id;  // the planet that `surface` means
    ut_copy_text(state.skin_path, sizeof state.skin_path, bm_textures[hwsh_player().ship.skin].path);
    // At the end of a tick a cursor can be HWSH_MAX_SHIPS, beyond the last slot. Then the next tick begins at
    // 0.
    state.far_cursor %= HWSH_MAX_SHIPS;
    state.altitude_cursor %= HWSH_MAX_SHIPS;
    state.hover_ship = scwn_hover_ship;
}

static void sv_save_system_ships(SVT_system_ships& saved) {
    const auto save_design = [](SVT_saved_design& to, const SDSHT_ship& design) {
        to.type = design.type;
        ut_copy_text(to.name, sizeof to.name, design.name);
    };
    const HWSHT_ship_database& designs = *hwsh_ship_database;
    save_design(saved.user, designs.user);
    save_design(saved.second, designs.second);
    for (int list = 0; list < HWSH_FORMATS; ++list) {
        saved.counts[list] = designs.counts[list];
        for (uint32_t i = 0; i < designs.counts[list]; ++i)
            save_design(saved.lists[list][i], designs.lists[list][i]);
    }
}

static void sv_save_ship(SVT_saved_ship& saved, HWSHT_ship& ship) {
    sv_copy_ship(SV_SAVING, saved, ship);
    sv_copy_fittings(SV_SAVING, saved, ship);
    if (ship.target && sv_has_target(ship.attack_phase))
        saved.target = saved.second_target = int32_t(ship.target - hwsh_ships);
    else if (!sv_has_other_target(ship.attack_phase))
        saved.attack_phase = HWSHCB_AT_PEACE;  // also if its target is gone or only its turrets fire
}

static void sv_save_missile(SVT_saved_missile& saved, HWMST_missile& missile, int slot) {
    sv_copy_missile(SV_SAVING, saved, missile);
    saved.slot = slot;
    saved.launch_tenth = 0.1f;  // nothing reads this number and the next
    saved.launch_twenty = 20;
    saved.row = int32_t(missile.weapon - hwms_missile_defs);
    saved.shooter = int32_t(missile.shooter - hwsh_ships);
}

static void sv_save_debris(SVT_saved_debris& saved, HWEXT_debris& debris) {
    if (debris.type == HWEX_FREE) return;
    sv_copy_debris(SV_SAVING, saved, debris);
    saved.slot = debris.slot;
    saved.model = debris.object.model;
    saved.collector = debris.collector ? int32_t(debris.collector - hwsh_ships) : -1;
}

// `list` is the number of a screen, see sv_find_window_list. `count` grows with each window that is saved.
static void sv_save_window_list(SVT_saved_window* saved, int32_t& count, int list) {
    for (const WNT_win* w = sv_find_window_list(list); w && count < SV_MAX_WINDOWS; w = w->next) {
        SVT_saved_window& record = saved[count++] = {.list = list,
                                                     .name = "",
                                                     .x = w->x,
                                                     .y = w->y,
                                                     .rolled_up_x = w->rolled_up_x,
                                                     .rolled_up_y = w->rolled_up_y,
                                                     .width = w->width,
                                                     .height = w->height,
                                                     .depth = w->depth,
                                                     .rolled_up = w->rolled_up,
                                                     .hidden = w->hidden};
        ut_copy_text(record.name, sizeof record.name, w->name);
    }
}

static void save_views(SVT_view_states& views) {
    gl_save_map_view(views.galactic_map);
    slmp_save_map_view(views.solar_map);
    auto& ships = views.ships;
    in_save_win_state(ships[SV_INFORMATION_VIEW].view);
    lr_save_scanner_state(ships[SV_SCANNER_VIEW].view);
    dc_save_win_state(ships[SV_YARD_VIEW].view, ships[SV_WORK_VIEW].view, ships[SV_FIT_VIEW].view,
                      ships[SV_LOAD_VIEW].view);
}

// ---- the header

int64_t sv_det_ship_assets(HWSHT_ship& ship) {
    const HWSTT_station& station = hwst_stations[0];
    if (!station.in_use) return 0;
    hwsh_det_ship_cost(ship, station.market);
    return int64_t(ship.cost_totals.value) - ship.cost_totals.repair_cost +
           hwsh_det_cargo_value(ship, station.market);
}

static void save_header(SVT_save_image& image) {
    SVT_save_header& header = image.header;
    header.version = SV_VERSION;
    header.screen_width = d3d_screen_width;
    header.screen_height = d3d_screen_height;
    header.star = sl_cur_star_id;
    header.directory = offsetof(SVT_save_image, directory);
    std::copy_n(SV_SECTION_OFFSETS, SV_SECTIONS, image.directory);
    HWSHT_ship& player = hwsh_player();
    header.assets =  // pounds
        int32_t(std::clamp<int64_t>(player.cash + sv_det_ship_assets(player), INT32_MIN, INT32_MAX));
    sv_copy_career(SV_SAVING, header, player);
}

// ---- collecting everything that a saved game contains

static_assert(HWSH_MAX_SHIPS <= std::extent_v<decltype(SVT_save_image::ships)> &&
                  HWMS_MAX_MISSILES <= std::extent_v<decltype(SVT_save_image::missiles)> &&
                  HWST_MAX_STATIONS <= std::extent_v<decltype(SVT_save_image::stations)> &&
                  SL_MAX_BODIES <= std::extent_v<decltype(SVT_save_image::planets)> &&
                  MI_MAX_ACCEPTED <= std::extent_v<decltype(SVT_save_image::contracts)> &&
                  MI_MAX_OFFERS <= std::extent_v<decltype(SVT_save_image::offers)> &&
                  HWEX_MAX_DEBRIS <= std::extent_v<decltype(SVT_save_image::debris)>,
              "a pool holds more than a saved game: make room in options/saves/save_image.h");

// Ships and missiles are written without gaps. Each station, body or piece of debris gets the record with its
// own index.
static void save_objects(SVT_save_image& image) {
    SVT_game_state& state = image.state;
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object && ship.object->in_use) sv_save_ship(image.ships[state.ship_count++], ship);
    for (int i = 0; i < HWMS_MAX_MISSILES; ++i)
        if (hwms_missiles[i].object.in_use)
            sv_save_missile(image.missiles[state.missile_count++], hwms_missiles[i], i);
    state.station_count = HWST_MAX_STATIONS;
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (const HWSTT_station& s = hwst_stations[i]; s.in_use)
            image.stations[i] = {.position = s.position, .unused = {}, .market = s.market};
    state.planet_count = pl_planet_count;
    for (int i = 0; i < pl_planet_count; ++i) sv_copy_planet(SV_SAVING, image.planets[i], pl_planets[i]);
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) sv_save_debris(image.debris[i], hwex_debris[i]);
    state.squadron_count = std::min(hwshsql_squadron_count, SV_MAX_SQUADRON);
    for (int i = 0; i < state.squadron_count; ++i)
        sv_copy_squadron_ship(SV_SAVING, image.squadron[i], hwshsql_squadron_ships[i]);
}

static void save_messages_and_contracts(SVT_save_image& image) {
    SVT_game_state& state = image.state;
    std::copy_n(mg_messages, state.message_count = mg_count, image.messages);
    state.next_message = mg_next;
    std::copy_n(miwn_user_missions, state.contract_count = miwn_user_mission_count, image.contracts);
    state.next_contract = miwn_next_user_mission;
    std::copy_n(mi_system_missions, state.offer_count = mi_system_mission_count, image.offers);
}

static void sv_save_explore_db(SVT_save_image& image) {
    std::copy_n(gl_explore_db, GL_MAX_STARS, image.explored);
}

void sv_fill_image(bool emergency) {
    SVT_save_image& image = *sv_save_image;
    memset(static_cast<void*>(&image), 0, sizeof image);
    if (emergency)  // the game has crashed, so no picture of the scene can be made
        sn_create_black_thumbnail(image.thumbnail);
    else
        sn_create_save_thumbnail(image.thumbnail);

    // A file has no room for the destination of a jump. So if the player is just leaving for another star,
    // save the ship as it was before the jump, with the fuel for the jump in its hold.
    HWSHT_ship& player = hwsh_player();
    const bool leaving = player.mode == HWSH_JUMPING_OUT;
    const int32_t fuel = leaving ? sl_jump_fuel_paid : 0;
    player.commodities[EC_DEUTERIUM] += fuel;  // taken out again below, after the ship has been saved
    save_header(image);
    sv_save_game_state(image.state);
    sv_save_system_ships(image.designs);
    save_objects(image);
    if (leaving) {  // ships[0] is the player's ship
        image.ships[0].mode = HWSH_BY_HAND;
        image.ships[0].cargo_mass = hwsh_det_cargo_mass(player);
    }
    player.commodities[EC_DEUTERIUM] -= fuel;

    save_messages_and_contracts(image);
    for (int list = 0; list < SV_WINDOW_LISTS; ++list)
        sv_save_window_list(image.windows, image.state.window_count, list);
    save_views(image.views);
    sv_save_explore_db(image);
}

// ---- the file

static int64_t zone_offset;  // seconds that the player's time zone is ahead of UTC

void sv_follow_clock() {
    zone_offset = sy_local_time(main_date).tm_gmtoff;
}

// Converts a date in seconds since 1970 (UTC) to the player's time zone. Works after a crash, because it
// doesn't ask the operating system.
static SVT_time det_local_time(int64_t date) {
    using namespace std::chrono;
    const sys_seconds now{seconds(date + zone_offset)};
    const sys_days midnight = floor<days>(now);
    const year_month_day day(midnight);
    const hh_mm_ss clock(now - midnight);
    return {int32_t(clock.seconds().count()), int32_t(clock.minutes().count()),
            int32_t(clock.hours().count()),   int32_t(unsigned(day.day())),
            int32_t(unsigned(day.month())),   int(day.year())};
}

// Writes the path for a file saved at this time into sv_last_path. Returns true if there is no such file yet.
static bool write_free_path(const char* folder, bool emergency, const SVT_time& t) {
    snprintf(sv_last_path, sizeof sv_last_path, "%s/%s%2.2d_%2.2d_%2.2dT%2.2d_%2.2d_%2.2d.sav", folder,
             emergency ? "CRASH" : "game_", t.hour, t.minute, t.second, t.day, t.month, t.year % 100);
    return !sy_file_exists(sv_last_path);
}

// Saved games are named after their date and time. Chooses the first time from `date` on that no file has,
// neither in the folder of saved games nor in the recycle bin, so that games can be moved between them. Sets
// `date` to one second later.
static void choose_new_path(bool emergency, int64_t& date) {
    SVT_time& time = sv_save_image->header.time;
    do time = det_local_time(date++);
    // The last call leaves the path of the new file in sv_last_path.
    while (!write_free_path(SV_RECYCLE_FOLDER, emergency, time) ||
           !write_free_path(SV_SAVES_FOLDER, emergency, time));
}

int sv_save_game(bool emergency) {
    if (!emergency) sv_follow_clock();  // after a crash, the last known time zone is used
    sv_fill_image(emergency);
    int64_t date = main_date;  // now, in seconds
    SYT_write_result writing;
    // Whether another running game has just created a file with the same name. This shows only at the end of
    // the writing, when the file gets its name.
    bool taken;
    do {
        choose_new_path(emergency, date);
        writing = sy_write_new_file(sv_last_path, sv_save_image, sizeof *sv_save_image);
        taken = writing.result == SY_NOT_WRITTEN && writing.error == EEXIST;
    } while (taken);
    if (!emergency && (writing.result == SY_NOT_CREATED || writing.result == SY_NOT_WRITTEN))
        UT_ERROR("Error saving File %s ( Items written 0 pos %zu) : Error  - %s", sv_last_path,
                 writing.position, strerror(writing.error));
    if (!emergency && writing.result == SY_NOT_CLOSED) UT_ERROR("Unable to close File %s", sv_last_path);
    return writing.result != SY_WRITTEN;
}
