// load.cpp: builds the world from an image that ld_check_file has passed.
#include "options/saves/load.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/mission_events.h"
#include "dock/dock.h"
#include "galaxy/exploration.h"
#include "galaxy/jump.h"
#include "galaxy/population.h"
#include "galaxy/sky.h"
#include "options/saves/saves_local.h"
#include "player/navigation.h"
#include "player/options_user.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "render/render.h"
#include "screens/information/info.h"
#include "screens/scanner/scanner.h"
#include "screens/screen_win.h"
#include "shipgen/ship_templates.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_land_city.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_squadron.h"
#include "surface/fractal.h"
#include "weapons/collision/collision_pass.h"
#include "weapons/debris.h"
#include "weapons/debris_models.h"
#include "weapons/missiles.h"

static void show_progress(const char* text, int percent) {
    wn_draw_status(text, percent, WN_STATUS_BOTTOM);
}

// ---- designs

static std::vector<const SDSHT_ship*> stand_ins;  // places of the database whose template is lost

static void load_design(const SVT_saved_design& saved, uint32_t format, SDSHT_ship& place) {
    if (!hwsh_load_design(saved.name, format, place)) stand_ins.push_back(&place);
}

static void load_user_design(const SVT_system_ships& saved) {
    show_progress("DELETING : Spacecraft", 20);
    hwsh_free_ship_database();
    stand_ins.clear();
    show_progress("LOADING : Spacecraft", 30);
    load_design(saved.user, HWSH_HUMAN_FIGHTER, hwsh_ship_database->user);
}

static void ld_load_system_ships(const SVT_system_ships& saved, int star) {
    mt_seed_random(gl_galaxy_db[star].hip);
    show_progress("LOADING : Spacecraft Textures", 10);
    hwsh_load_ship_textures();
    load_user_design(saved);
    HWSHT_ship_database& designs = *hwsh_ship_database;
    load_design(saved.second, HWSH_HUMAN_FIGHTER, designs.second);
    for (const int list : {0, 1, 4, 2, 5, 3, 6}) {
        designs.counts[list] = saved.counts[list];
        for (uint32_t i = 0; i < saved.counts[list]; ++i)
            load_design(saved.lists[list][i], 1u << list, designs.lists[list][i]);
    }
}

// ---- ships

static const SDSHT_ship& find_design(const SVT_saved_ship& saved) {
    const HWSHT_ship_database& designs = *hwsh_ship_database;
    const int list = hwsh_det_design_list(saved.format);
    const bool listed = saved.format == 1u << list;
    if (saved.format && !listed) UT_ERROR("Unrecognised Ship Format %x", saved.format);
    if (saved.index == 0) return designs.user;
    if (saved.design == HWSH_SECOND_DESIGN) return designs.second;
    return listed ? designs.lists[list][saved.design] : designs.user;
}

// Weapons are the last components, so their numbers also tell how many the hull has.
static bool has_same_mounts(const SVT_saved_ship& saved, const SDSHT_ship& design) {
    return std::ranges::equal(saved.mounts, design.mounts, [](const auto& a, const auto& b) {
        return a.kind == b.kind && a.hull_comp == b.hull_comp && a.weapon_comp == b.weapon_comp;
    });
}

static void load_fittings(SVT_saved_ship& saved, HWSHT_ship& ship) {
    sv_carry_fittings(SV_LOADING, saved, ship);
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (mount.weapon != -1)
            ship.ship.comps[mount.weapon_comp].mesh = mount.kind < SDSH_HEAVY_MOUNT
                                                          ? hwgn_gun_defs[mount.weapon].model_slot
                                                          : hwgnbm_beam_defs[mount.weapon].model_slot;
}

// A new ship in the record's slot, with that drawable; then all that the record holds.
static void ld_load_ship(SVT_saved_ship& saved, RNT_poly_object& object) {
    HWSHT_ship& ship = hwsh_ships[saved.index] = {};
    ship.index = uint32_t(saved.index);
    ship.format = saved.format;
    const SDSHT_ship& design = find_design(saved);
    hwsh_build_ship(ship, object, design, saved.weapon_grade);
    if (!std::ranges::count(stand_ins, &design) && has_same_mounts(saved, ship.ship))
        load_fittings(saved, ship);
    else
        hwsh_load_missile_racks(ship, 0, SL_UNOWNED);
    sdsh_copy_positions_and_sizes(ship.ship, design);  // the file may have moved its mounts since
    hwshdm_assess_components(ship);                    // first, as it may change the radius
    sv_carry_ship(SV_LOADING, saved, ship);

    for (SDSHT_leg_state* legs : {&ship.ship.front_legs, &ship.ship.rear_legs})
        legs->angle = std::max(std::min(legs->angle, legs->angle_limit), 0);
    ship.surface_face = -1;  // the ground is built anew
    const bool falling = ship.purpose == HWSH_WRECK && ship.altitude < HWSH_ATMOSPHERE;
    ship.purged = falling || ship.mode == HWSH_DESTROYED;  // no end counts twice
    ship.end_stated |= ship.purged;                        // older saves lack it
    if (sv_has_target(ship.attack_phase)) ship.target = ship.second_target = &hwsh_ships[saved.target];
    if (sv_has_lost_target(ship.attack_phase)) ship.attack_phase = 0;
}

static HWSHT_ship& load_player(SVT_saved_ship& saved) {
    HWSHT_ship& player = hwsh_player();
    ld_load_ship(saved, *player.object);
    if (player.mode == HWSH_JUMPING_OUT) player.mode = HWSH_BY_HAND;  // the file doesn't tell where to
    return player;
}

static void ld_create_saved_ship(SVT_saved_ship& saved) {
    if (saved.design == HWSH_NO_DESIGN) return;
    if (RNT_poly_object* object = rn_take_polygon()) ld_load_ship(saved, *object);
}

// Its station may be a stale number.
static void take_bay_again(HWSHT_ship& ship) {
    if (ship.station == -1 || ship.bay == -1) return;
    HWSTT_station& station = hwst_stations[ship.station];
    if (station.in_use) {
        if (hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DOCK_WAITING))
            station.bays[ship.bay].ship = int32_t(ship.index);
        return;
    }
    ship.station = ship.bay = -1;
    if (hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DOCKED)) ship.mode = HWSH_LAUNCHING;
}

static void ld_restore_station_ships() {
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object) take_bay_again(ship);
}

static void load_other_ships(SVT_save_image& image) {
    constexpr int BETWEEN_BARS = 50;  // a bar takes longer to draw than a ship to make
    const int count = image.state.ship_count;
    for (int i = 1; i < count; ++i) {
        if (i % BETWEEN_BARS == 1) show_progress("CREATING : Spacecraft", i * 100 / count);
        ld_create_saved_ship(image.ships[i]);
    }
    hwsh_ships_created = uint32_t(count);
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        const bool betrays = ship.leader != -1 && ship.target == &hwsh_ships[ship.leader];  // in older saves
        if (ship.target && (betrays || !ship.target->object)) ship.target = ship.second_target = nullptr;
        if (ship.leader != -1 && !hwsh_ships[ship.leader].object) ship.leader = -1;
    }
    ld_restore_station_ships();
    co_det_near_stations();  // or those who tow a wreck would drop it, for want of a place to take it to
    hwst_count_station_ships();
    hwshmv_count_roles();
    sl_sys_ship_counts[HWSH_ROLE_MINING] = uint32_t(hwsh_count_ships_by_purpose(HWSH_MINING));
}

static void ld_load_squadron_ship(SVT_saved_squadron_ship& saved) {
    HWSHSQLT_squadron_ship& entry = hwshsql_squadron_ships[hwshsql_squadron_count++] = {};
    sv_carry_squadron_ship(SV_LOADING, saved, entry);
    if (entry.status == HWSHSQL_SERVING && !hwsh_ships[entry.ship_index].object) entry.status = HWSHSQL_LEFT;
}

// ---- bodies, stations, missiles, debris

static void ld_load_planet(SVT_saved_planet& saved, PLT_planet& body) {
    sv_carry_planet(SV_LOADING, saved, body);
    for (RNT_poly_object* object : {body.object, body.atmos_object})
        if (object) object->y_angle = saved.spin_angle;
}

static void ld_load_station(const SVT_saved_station& saved, HWSTT_station& station) {
    hwst_move_station(station, saved.position);
    station.market = saved.market;
}

static void ld_load_missile(SVT_saved_missile& saved) {
    if (!hwsh_ships[saved.shooter].object) return;  // missiles end with their ship
    HWMST_missile& missile = hwms_missiles[saved.slot];
    hwms_build_missile(missile, hwms_missile_defs[saved.row], hwsh_ships[saved.shooter]);
    sv_carry_missile(SV_LOADING, saved, missile);
    if (saved.target_type == HWMS_AT_MISSILE) missile.object.colour = HWMS_HUNTER_COLOUR;
    if (saved.target != -1 && saved.target_type == HWMS_AT_SHIP)
        missile.target_object = hwsh_ships[saved.target].object;
    if (saved.target != -1 && saved.target_type == HWMS_AT_MISSILE)
        missile.target_object = &hwms_missiles[saved.target].object;
    if (missile.target_object) return;
    missile.target_type = HWMS_AT_NOTHING;
    missile.target = -1;
}

static void ld_load_debris(SVT_saved_debris& saved, int slot) {
    if (saved.type == HWEX_FREE) return;
    HWEXT_debris& debris = hwex_debris[slot] = {};
    debris.slot = uint32_t(slot);
    sv_carry_debris(SV_LOADING, saved, debris);
    if (debris.type - HWEX_HUMAN_CONTAINER >= HWEX_DEBRIS_TYPES) debris.type = HWEX_HUMAN_CONTAINER;
    debris.object.in_use = 1;
    debris.object.model = hwex_debris_models[debris.type - HWEX_HUMAN_CONTAINER];
    debris.collector = saved.collector == -1 ? nullptr : &hwsh_ships[saved.collector];
    hwex_randomise_spin(debris);
}

// ---- what the player has read, signed and seen

static void load_papers(const SVT_save_image& image) {
    const SVT_game_state& state = image.state;
    std::fill_n(mg_messages, MG_MAX_MESSAGES, MGT_message{});
    std::copy_n(image.messages, mg_count = state.message_count, mg_messages);
    mg_next = state.next_message;
    mg_current = std::min(mg_current, mg_count - 1);
    mg_build_msg_list();
    mg_set_current_message(mg_current);

    show_progress("LOADING : Missions", 95);
    std::copy_n(image.contracts, miwn_user_mission_count = state.contract_count, miwn_user_missions);
    miwn_next_user_mission = state.contract_count % MI_MAX_ACCEPTED;
    miwn_create_mission_list();
    std::copy_n(image.offers, mi_system_mission_count = state.offer_count, mi_system_missions);
}

static void ld_load_explore_db(const SVT_save_image& image) {
    if (ld_explored_count < GL_MAX_STARS) gldb_init_explore_db();
    std::copy_n(image.explored, ld_explored_count, gl_explore_db);
}

// ---- screens

static void ld_load_window_entry(const SVT_saved_window& saved, WNT_win& win) {
    constexpr int32_t GRIP = 20;  // pixels that stay on the screen
    // What the window has already is within its limits, also on a screen that is too small for it.
    const auto take = [](int32_t& value, int32_t saved, int32_t least, int32_t most) {
        if (value != saved) value = std::max(std::min(saved, most), least);
    };
    take(win.depth, saved.depth, 1, SV_MAX_WINDOWS);
    win.time_out_start = 0;
    win.input_state = WN_IDLE;
    if (win.menu_bar) return;
    take(win.width, saved.width, win.min_width, win.max_width);
    take(win.height, saved.height, win.min_height, win.max_height);
    take(win.x, saved.x, GRIP - win.width, d3d_screen_width - GRIP);
    take(win.y, saved.y, 0, d3d_screen_height - GRIP);
    take(win.tab_x, saved.tab_x, 0, d3d_screen_width - GRIP);
    take(win.tab_y, saved.tab_y, 0, d3d_screen_height - GRIP);
    win.rolled_up = saved.rolled_up != 0;
    win.hidden = saved.hidden || win.error_text || &win == scwn_salvage_win;  // their texts aren't saved
}

static void ld_load_window_list(std::span<const SVT_saved_window> records, int list) {
    for (WNT_win* win = sv_find_window_list(list); win; win = win->next) {
        const auto found = std::ranges::find_if(
            records, [&](const SVT_saved_window& w) { return w.list == list && !strcmp(w.name, win->name); });
        if (found != records.end()) ld_load_window_entry(*found, *win);
    }
}

static void load_views(const SVT_view_states& views) {
    gl_load_map_view(views.galactic_map);
    slmp_load_map_view(views.solar_map);
    const auto& ships = views.ships;
    in_load_win_state(ships[SV_INFORMATION_VIEW].view);
    lr_load_scanner_state(ships[SV_SCANNER_VIEW].view);
    dc_load_win_state(ships[SV_YARD_VIEW].view, ships[SV_WORK_VIEW].view, ships[SV_FIT_VIEW].view,
                      ships[SV_LOAD_VIEW].view);
}

// Puts the windows where they were when the game was saved. On a screen of another size those places would be
// wrong, and all windows stay as they are.
static void load_windows(const SVT_save_image& image) {
    if (d3d_screen_width != image.header.screen_width || d3d_screen_height != image.header.screen_height)
        return;
    for (int list = 0; list < SV_WINDOW_LISTS; ++list)
        ld_load_window_list(sv_used(image.windows, image.state.window_count), list);
}

static void place_camera(const HWSHT_ship& player) {
    const bool landing = hwsh_mode_within(player.mode, HWSH_LANDING, HWSH_TAKE_OFF_LEAVING);
    sc_set_view_mode(landing                      ? SC_VIEW_LANDED
                     : player.mode == HWSH_DOCKED ? SC_VIEW_DOCKED
                                                  : SC_VIEW_COCKPIT);
    ct_centre_steering();
    sc_set_player_camera();
}

static void open_screen() {
    const uint32_t own_screen = sc_det_docked_screen_mode();
    if (own_screen == SC_DOCKED || own_screen == SC_LANDED_AT_CITY) dc_init_dock_screen();
    switch (sc_screen_mode) {
        case SC_SOLAR_MAP: return slmp_init_solar_system_map();
        case SC_GALACTIC_MAP: return gl_init_galactic_map();
        case SC_SHIP_INFORMATION: return in_show_ship(0);
        case SC_TACTICAL: return;
        default: sc_screen_mode = own_screen;
    }
}

static void choose_nearest_targets() {
    tgls_build_target_lists();
    if (tgls_stations.count) tg_target_station = tgls_stations.targets[0].index;
    if (tgls_planets.count && !fr_planet) nv_local_planet = tgls_planets.targets[0].index;
}

// ---- the two loaders

// Its bodies and stations as the file has them, and nobody but the player.
static void load_system(SVT_save_image& image) {
    SVT_game_state& state = image.state;
    show_progress("LOADING : System Spacecraft", 10);
    ld_load_system_ships(image.designs, state.star);
    hwsh_player().tractor = {};  // or the jump would bring a wreck of the old world along
    sl_jump_to_solar_system(state.star, SL_RESTORE, state.entry_seconds);
    gl_sort_near_stars(state.star);
    show_progress("CREATING : Fractal", 60);
    sl_jump_to_planet(pl_planets[1]);

    sv_carry_game_state(SV_LOADING, state);
    HWSHT_ship& player = load_player(image.ships[0]);
    std::fill_n(player.ordnance, EC_GROUP[EC_MISSILES].first_sold, 0);
    player.cargo_mass = hwsh_det_cargo_mass(player);

    show_progress("LOADING : Planets", 70);
    for (int i = 0; i < pl_planet_count; ++i) ld_load_planet(image.planets[i], pl_planets[i]);
    if (pl_planets[0].object) rn_sun_position = pl_planets[0].object->position;
    show_progress("CREATING : Space Stations", 80);
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (hwst_stations[i].in_use) ld_load_station(image.stations[i], hwst_stations[i]);

    place_camera(player);  // the ground is built for it
    if (!state.surface) return;
    fr_load_fractal(pl_planets[state.planet]);
    fr_execute_fractal_state(FR_PHASE_DESIGNS);
}

int ld_load_game(const char* path, std::string& text) {
    if (ld_check_file(path, LD_LOAD, text)) return 1;
    SVT_save_image& image = *sv_save_image;
    const SVT_game_state& state = image.state;
    wn_prepare_status();
    const SLT_rebuilding rebuilding;
    load_system(image);
    load_other_ships(image);
    hwshld_follow_moved_pads();
    show_progress("LOADING : Missiles", 90);
    for (SVT_saved_missile& missile : sv_used(image.missiles, state.missile_count)) ld_load_missile(missile);
    show_progress("LOADING : Debris", 90);
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) ld_load_debris(image.debris[i], i);
    load_papers(image);
    sl_set_system_levels();
    mi_restore_system_levels();
    for (SVT_saved_squadron_ship& entry : sv_used(image.squadron, state.squadron_count))
        ld_load_squadron_ship(entry);
    choose_nearest_targets();
    opus_load_ship_skin(op_user_options.ship_skin);
    load_views(image.views);
    show_progress("LOADING : Windows", 98);
    load_windows(image);
    ld_load_explore_db(image);
    open_screen();
    return 0;
}

int ld_load_game_jump(const char* path, std::string& text) {
    if (ld_check_file(path, LD_JUMP, text)) return 1;
    SVT_save_image& image = *sv_save_image;
    wn_prepare_status();
    const SLT_rebuilding rebuilding;
    show_progress("LOADING : System Spacecraft", 10);
    load_user_design(image.designs);  // the jump chooses the others
    HWSHT_ship& player = load_player(image.ships[0]);
    load_papers(image);
    opus_load_ship_skin(op_user_options.ship_skin);
    ld_load_explore_db(image);
    sl_jump_to_solar_system(image.state.star, SL_VISIT, image.state.entry_seconds);

    sc_set_view_mode(SC_VIEW_CIRCLING);
    ct_centre_steering();
    player.mode = HWSH_JUMPING_IN;
    player.mode_ticks = 0;
    player.speed = player.max_speed;
    player.acceleration = 0;
    return 0;
}
