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
#include "ships/roles/hw_ship_combat.h"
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

// Designs of hwsh_ship_database that are only simple substitutes, because the ship templates that the saved
// game names can't be loaded.
static std::vector<const SDSHT_ship*> substitutes;

// If the ship template with the saved name can't be loaded, builds a simple ship of this format.
static void load_design(const SVT_saved_design& saved, uint32_t format, SDSHT_ship& design) {
    if (!hwsh_load_design(saved.name, format, design)) substitutes.push_back(&design);
}

static void load_user_design(const SVT_system_ships& saved) {
    show_progress("DELETING : Spacecraft", 20);
    hwsh_free_ship_database();
    substitutes.clear();
    show_progress("LOADING : Spacecraft", 30);
    load_design(saved.user, HWSH_HUMAN_FIGHTER, hwsh_ship_database->user);
}

static void ld_load_system_ships(const SVT_system_ships& saved, int star) {
    mt_seed_random(gl_galaxy_db[star].hip);  // chooses the same textures as a jump to this star
    show_progress("LOADING : Spacecraft Textures", 10);
    hwsh_load_ship_textures();
    load_user_design(saved);
    HWSHT_ship_database& designs = *hwsh_ship_database;
    // `second` is the wreck in tow.
    load_design(saved.second, HWSH_HUMAN_FIGHTER, designs.second);
    // The order of the lists has no effect: hwsh_load_design restores the random generator.
    for (const int list : {0, 1, 4, 2, 5, 3, 6}) {
        designs.counts[list] = saved.counts[list];
        const uint32_t format = 1u << list;
        for (uint32_t i = 0; i < saved.counts[list]; ++i)
            load_design(saved.lists[list][i], format, designs.lists[list][i]);
    }
}

// ---- ships

static const SDSHT_ship& find_design(const SVT_saved_ship& saved) {
    const HWSHT_ship_database& designs = *hwsh_ship_database;
    const int list = hwsh_det_design_list(saved.format);  // the last list if the format is unknown
    const bool is_listed = saved.format == 1u << list;
    // Format 0 stands for the design of the player's ship.
    if (saved.format && !is_listed) UT_ERROR("Unrecognised Ship Format %x", saved.format);
    if (saved.index == 0) return designs.user;
    if (saved.design == HWSH_SECOND_DESIGN) return designs.second;
    return is_listed ? designs.lists[list][saved.design] : designs.user;
}

// Weapons are the last components of a design. So if each weapon_comp is the same, so is the number of other
// components. The mounts of a longer or shorter hull can have other size classes.
static bool has_same_mounts(const SVT_saved_ship& saved, const SDSHT_ship& design) {
    return std::ranges::equal(saved.mounts, design.mounts, [](const auto& a, const auto& b) {
        return a.kind / SDSH_TURRET_MOUNT == b.kind / SDSH_TURRET_MOUNT && a.hull_comp == b.hull_comp &&
               a.weapon_comp == b.weapon_comp;
    });
}

static void load_fittings(SVT_saved_ship& saved, HWSHT_ship& ship) {
    sv_copy_fittings(SV_LOADING, saved, ship);
    for (const SDSHWPT_weapon_pos& mount : ship.ship.mounts)
        if (mount.weapon != -1)
            ship.ship.comps[mount.weapon_comp].mesh = mount.kind < SDSH_HEAVY_MOUNT
                                                          ? hwgn_gun_defs[mount.weapon].model_slot
                                                          : hwgnbm_beam_defs[mount.weapon].model_slot;
}

// A ship that is still exploding, or falling to the ground, was lost before the game was saved. Contracts
// have already counted it.
static void note_if_lost(HWSHT_ship& ship) {
    const bool falling = ship.purpose == HWSH_WRECK && ship.altitude < HWSH_ATMOSPHERE;
    const bool lost = falling || ship.mode == HWSH_DESTROYED;
    ship.purged = lost;       // 1: contracts to rid the system of enemies don't count the ship any more
    ship.end_stated |= lost;  // 1: the player isn't paid for the ship any more
}

// If the design has changed since the game was saved, the ship gets new weapons, and has no missiles and no
// damage. Returns false then, because the player's ship must get its saved weapons back.
static bool restore_fittings(SVT_saved_ship& saved, HWSHT_ship& ship, const SDSHT_ship& design) {
    const bool is_substitute = std::ranges::count(substitutes, &design);
    const bool unchanged = !is_substitute && has_same_mounts(saved, ship.ship);
    if (unchanged)
        load_fittings(saved, ship);
    else
        hwsh_load_missile_racks(ship, HWSH_EMPTY_RACKS, SL_UNOWNED);
    // load_fittings has loaded the saved positions of the mounts, but the ship template may have other
    // positions today.
    sdsh_update_to_template(ship.ship, design);
    return unchanged;
}

// Gives the player's ship its new hull as a jump does: without weapons, and with those of the saved ship in
// the hold.
static void stow_saved_weapons(SVT_saved_ship& saved, HWSHT_ship& ship) {
    const SDSHT_ship hull = ship.ship;
    sv_copy_fittings(SV_LOADING, saved, ship);
    hwsh_stow_weapons(ship);
    ship.ship = hull;  // the saved damage belongs to other components
    hwsh_update_to_new_hull(ship);
}

// `object` becomes the ship's drawable.
static void ld_load_ship(SVT_saved_ship& saved, RNT_poly_object& object) {
    HWSHT_ship& ship = hwsh_ships[saved.index] = {};
    ship.index = uint32_t(saved.index);
    ship.format = saved.format;
    const SDSHT_ship& design = find_design(saved);
    hwsh_build_ship(ship, object, design, saved.weapon_grade);
    const bool unchanged = restore_fittings(saved, ship, design);
    // Finds out which engines, legs and so on still work. May change the radius, which the next line
    // restores.
    hwshdm_assess_components(ship);
    sv_copy_ship(SV_LOADING, saved, ship);
    if (!unchanged && ship.index == 0) stow_saved_weapons(saved, ship);

    // If the ship template has changed, its landing legs may not open as far as the saved legs.
    for (SDSHT_leg_state* legs : {&ship.ship.front_legs, &ship.ship.rear_legs})
        legs->angle = std::max(std::min(legs->angle, legs->angle_limit), 0);
    ship.surface_face = -1;  // the ground is built again, and its faces get other numbers
    note_if_lost(ship);
    if (sv_has_target(ship.attack_phase)) ship.target = ship.second_target = &hwsh_ships[saved.target];
    // Attacks on anything but a ship end, because only ships are saved as targets.
    if (sv_has_other_target(ship.attack_phase)) ship.attack_phase = HWSHCB_AT_PEACE;
}

static HWSHT_ship& load_player(SVT_saved_ship& saved) {
    HWSHT_ship& player = hwsh_player();
    ld_load_ship(saved, *player.object);
    // A saved game doesn't hold the destination of a jump. So a ship that was about to jump is flown by hand
    // again.
    if (player.mode == HWSH_JUMPING_OUT) player.mode = HWSH_BY_HAND;
    return player;
}

static void ld_create_saved_ship(SVT_saved_ship& saved) {
    if (saved.design == HWSH_NO_DESIGN) return;  // a ship that the player has sold: the file lacks its design
    // Without a free drawable, the ship is left out.
    if (RNT_poly_object* object = rn_take_polygon()) ld_load_ship(saved, *object);
}

static void restore_docking_bay(HWSHT_ship& ship) {
    if (ship.station == -1 || ship.bay == -1) return;
    HWSTT_station& station = hwst_stations[ship.station];
    // A ship can have a bay in the modes from HWSH_DOCK_TURNING to HWSH_DOCK_WAITING. Up to HWSH_DOCKED it
    // flies in or is docked. In the later modes it flies out or waits.
    if (station.in_use) {
        if (hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DOCK_WAITING))
            station.bays[ship.bay].ship = int32_t(ship.index);
        return;
    }
    // There is no such station. For a ship without a bay, HWSH_LAUNCHING ends at once. Then the handler of
    // the ship's purpose chooses another destination.
    ship.station = ship.bay = -1;
    if (hwsh_mode_within(ship.mode, HWSH_DOCK_TURNING, HWSH_DOCKED)) ship.mode = HWSH_LAUNCHING;
}

static void ld_restore_station_ships() {
    for (HWSHT_ship& ship : hwsh_all_slots())
        if (ship.object) restore_docking_bay(ship);
}

static void load_other_ships(SVT_save_image& image) {
    // Drawing the progress takes longer than creating a ship, so it is drawn only after every 50th ship.
    constexpr int SHIPS_PER_UPDATE = 50;
    const int count = image.state.ship_count;
    for (int i = 1; i < count; ++i) {
        if (i % SHIPS_PER_UPDATE == 1) show_progress("CREATING : Spacecraft", i * 100 / count);
        ld_create_saved_ship(image.ships[i]);
    }
    hwsh_ships_created = uint32_t(count);
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;  // the slot is free
        // In saved games of older versions, ships can be attacking the leader of their own squadron. Ends
        // such attacks, and attacks on ships that are gone.
        const bool attacks_leader = ship.leader != -1 && ship.target == &hwsh_ships[ship.leader];
        if (ship.target && (attacks_leader || !ship.target->object))
            ship.target = ship.second_target = nullptr;
        if (ship.leader != -1 && !hwsh_ships[ship.leader].object) ship.leader = -1;
    }
    ld_restore_station_ships();  // gives docked ships their bays back
    co_det_near_stations();      // finds each ship's nearest station, to which tugs tow their wrecks
    hwst_count_station_ships();
    hwshmv_count_roles();
    // A saved game doesn't say how many miners the system had at first: assume that none has been lost.
    sl_sys_ship_counts[HWSH_ROLE_MINING] = uint32_t(hwsh_count_ships_by_purpose(HWSH_MINING));
}

static void ld_load_squadron_ship(SVT_saved_squadron_ship& saved) {
    HWSHSQLT_squadron_ship& entry = hwshsql_squadron_ships[hwshsql_squadron_count++] = {};
    sv_copy_squadron_ship(SV_LOADING, saved, entry);
    if (entry.status == HWSHSQL_SERVING && !hwsh_ships[entry.ship_index].object) entry.status = HWSHSQL_LEFT;
}

// ---- bodies, stations, missiles, debris

static void ld_load_planet(SVT_saved_planet& saved, PLT_planet& body) {
    sv_copy_planet(SV_LOADING, saved, body);
    for (RNT_poly_object* object : {body.object, body.atmos_object})
        if (object) object->y_angle = saved.spin_angle;
}

static void ld_load_station(const SVT_saved_station& saved, HWSTT_station& station) {
    hwst_move_station(station, saved.position);
    station.market = saved.market;
}

static void ld_load_missile(SVT_saved_missile& saved) {
    if (!hwsh_ships[saved.shooter].object) return;  // missiles never outlive the ship that launched them
    HWMST_missile& missile = hwms_missiles[saved.slot];
    hwms_build_missile(missile, hwms_missile_defs[saved.row], hwsh_ships[saved.shooter]);
    sv_copy_missile(SV_LOADING, saved, missile);
    // Missiles that hunt missiles have a colour of their own on the radar.
    if (saved.target_type == HWMS_AT_MISSILE) missile.object.colour = HWMS_HUNTER_COLOUR;
    if (saved.target != -1 && saved.target_type == HWMS_AT_SHIP)
        missile.target_object = hwsh_ships[saved.target].object;
    if (saved.target != -1 && saved.target_type == HWMS_AT_MISSILE)
        missile.target_object = &hwms_missiles[saved.target].object;
    if (missile.target_object) return;
    // The target is gone: the missile flies straight on.
    missile.target_type = HWMS_AT_NOTHING;
    missile.target = -1;
}

static void ld_load_debris(SVT_saved_debris& saved, int slot) {
    if (saved.type == HWEX_FREE) return;
    HWEXT_debris& debris = hwex_debris[slot] = {};
    debris.slot = uint32_t(slot);
    sv_copy_debris(SV_LOADING, saved, debris);
    // An unknown type becomes a container. For a type below HWEX_HUMAN_CONTAINER, the unsigned difference is
    // a huge number, so the condition is true, too.
    if (debris.type - HWEX_HUMAN_CONTAINER >= HWEX_DEBRIS_TYPES) debris.type = HWEX_HUMAN_CONTAINER;
    debris.object.in_use = 1;
    debris.object.model = hwex_debris_models[debris.type - HWEX_HUMAN_CONTAINER];
    debris.collector = saved.collector == -1 ? nullptr : &hwsh_ships[saved.collector];
    hwex_randomise_spin(debris);  // how the piece tumbles isn't saved
}

// ---- messages, contracts, explored stars

static void load_messages_and_contracts(const SVT_save_image& image) {
    const SVT_game_state& state = image.state;
    std::fill_n(mg_messages, MG_MAX_MESSAGES, MGT_message{});
    std::copy_n(image.messages, mg_count = state.message_count, mg_messages);
    mg_next = state.next_message;
    mg_current = std::min(mg_current, mg_count - 1);
    mg_build_msg_list();
    mg_set_current_message(mg_current);  // shows the text of the selected message

    show_progress("LOADING : Missions", 95);
    std::copy_n(image.contracts, miwn_user_mission_count = state.contract_count, miwn_user_missions);
    miwn_next_user_mission = state.contract_count % MI_MAX_ACCEPTED;  // 0 if no slot is free
    miwn_create_mission_list();
    std::copy_n(image.offers, mi_system_mission_count = state.offer_count, mi_system_missions);
}

static void ld_load_explore_db(const SVT_save_image& image) {
    // Files of older versions can hold fewer stars. The others get the state that they have in a new game.
    if (ld_explored_count < GL_MAX_STARS) gldb_init_explore_db();
    std::copy_n(image.explored, ld_explored_count, gl_explore_db);
}

// ---- screens

static void ld_load_window_entry(const SVT_saved_window& saved, WNT_win& win) {
    constexpr int32_t GRIP = 20;  // pixels of the window that must stay on the screen
    // Sets `value` to the saved value, but not below `least` or above `most`. If the two values are equal
    // already, changes nothing.
    const auto restore = [](int32_t& value, int32_t saved, int32_t least, int32_t most) {
        if (value != saved) value = std::max(std::min(saved, most), least);
    };
    restore(win.depth, saved.depth, 1, SV_MAX_WINDOWS);
    win.time_out_start = 0;
    win.input_state = WN_IDLE;
    if (win.menu_bar) return;  // a menu bar stays where it is
    restore(win.width, saved.width, win.min_width, win.max_width);
    restore(win.height, saved.height, win.min_height, win.max_height);
    restore(win.x, saved.x, GRIP - win.width, d3d_screen_width - GRIP);
    restore(win.y, saved.y, 0, d3d_screen_height - GRIP);
    // The position at which the window stands while it is rolled up
    restore(win.rolled_up_x, saved.rolled_up_x, 0, d3d_screen_width - GRIP);
    restore(win.rolled_up_y, saved.rolled_up_y, 0, d3d_screen_height - GRIP);
    win.rolled_up = saved.rolled_up != 0;
    // The texts of error windows and of the salvage window aren't saved, so these windows stay hidden.
    win.hidden = saved.hidden || win.error_text || &win == scwn_salvage_win;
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

static void load_windows(const SVT_save_image& image) {
    // On a screen of another size, the saved positions would be wrong.
    if (d3d_screen_width != image.header.screen_width || d3d_screen_height != image.header.screen_height)
        return;
    for (int list = 0; list < SV_WINDOW_LISTS; ++list)
        ld_load_window_list(sv_first_records(image.windows, image.state.window_count), list);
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
    const uint32_t usual_screen = sc_det_docked_screen_mode();
    // The dock needs its market and lists even if the player was looking at a map when the game was saved.
    if (usual_screen == SC_DOCKED || usual_screen == SC_LANDED_AT_CITY) dc_init_dock_screen();
    switch (sc_screen_mode) {  // the screen that was open when the game was saved
        case SC_SOLAR_MAP: return slmp_init_solar_system_map();
        case SC_GALACTIC_MAP: return gl_init_galactic_map();
        case SC_SHIP_INFORMATION: return in_show_ship(0);  // the player's ship
        case SC_TACTICAL: return;                          // needs no preparation
        default: sc_screen_mode = usual_screen;  // flight, dock or landed: nothing is left to prepare
    }
}

static void choose_nearest_targets() {
    tgls_build_target_lists();
    if (tgls_stations.count) tg_target_station = tgls_stations.targets[0].index;
    // If a surface is loaded, its planet is the local planet.
    if (tgls_planets.count && !fr_planet) nv_local_planet = tgls_planets.targets[0].index;
}

// ---- the buttons LOAD (restores the whole saved world) and JUMP (brings only the player's ship into a new
// world)

// Creates the saved star system with the player's ship, but without other ships.
static void load_system(SVT_save_image& image) {
    SVT_game_state& state = image.state;
    show_progress("LOADING : System Spacecraft", 10);
    ld_load_system_ships(image.designs, state.star);
    hwsh_player().tractor = {};  // otherwise the jump would bring along a wreck that the ship is towing
    sl_jump_to_solar_system(state.star, SL_RESTORE, state.entry_seconds);
    gl_sort_near_stars(state.star);
    show_progress("CREATING : Fractal", 60);
    // This also creates the starry sky. It doesn't matter next to which planet the ship arrives, because it
    // gets its saved position below.
    sl_jump_to_planet(pl_planets[1]);

    sv_copy_game_state(SV_LOADING, state);
    HWSHT_ship& player = load_player(image.ships[0]);
    // The first rows of the missile table are the small missiles that a cluster missile releases. Nobody can
    // own them, so a file that lists some is corrected.
    std::fill_n(player.ordnance, EC_GROUP[EC_MISSILES].first_sold, 0);
    player.cargo_mass = hwsh_det_cargo_mass(player);

    show_progress("LOADING : Planets", 70);
    for (int i = 0; i < pl_planet_count; ++i) ld_load_planet(image.planets[i], pl_planets[i]);
    if (pl_planets[0].object) rn_sun_position = pl_planets[0].object->position;
    show_progress("CREATING : Space Stations", 80);
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (hwst_stations[i].in_use) ld_load_station(image.stations[i], hwst_stations[i]);

    place_camera(player);        // comes first, because grass and small plants grow around the camera
    if (!state.surface) return;  // no ground or ring was loaded when the game was saved
    fr_load_fractal(pl_planets[state.planet]);
    fr_execute_fractal_state(FR_PHASE_DESIGNS);  // builds the whole ground now, from this first phase on
}

int ld_load_game(const char* path, std::string& text) {
    if (ld_check_file(path, LD_LOAD, text)) return 1;  // reads the file into sv_save_image
    SVT_save_image& image = *sv_save_image;
    const SVT_game_state& state = image.state;
    wn_prepare_status();              // draws the picture behind the progress bar
    const SLT_rebuilding rebuilding;  // keeps the crash handler from saving the incomplete world
    load_system(image);
    load_other_ships(image);
    hwshld_follow_moved_pads();  // in older versions of the game, landing pads stood elsewhere
    show_progress("LOADING : Missiles", 90);
    for (SVT_saved_missile& missile : sv_first_records(image.missiles, state.missile_count))
        ld_load_missile(missile);
    show_progress("LOADING : Debris", 90);
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) ld_load_debris(image.debris[i], i);
    load_messages_and_contracts(image);
    sl_set_system_levels();      // how strong pirates, police and so on are
    mi_restore_system_levels();  // stronger pirates or raiders if the player has a contract against them
    for (SVT_saved_squadron_ship& entry : sv_first_records(image.squadron, state.squadron_count))
        ld_load_squadron_ship(entry);
    choose_nearest_targets();
    opus_load_ship_skin(op_user_options.ship_skin);  // the settings name the skin, not the file
    load_views(image.views);                         // how maps and pictures of ships are turned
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
    load_user_design(image.designs);  // sl_jump_to_solar_system chooses the designs of all other ships
    HWSHT_ship& player = load_player(image.ships[0]);
    load_messages_and_contracts(image);
    opus_load_ship_skin(op_user_options.ship_skin);
    ld_load_explore_db(image);
    // The bodies stand where they stood when the saved player entered the system.
    sl_jump_to_solar_system(image.state.star, SL_VISIT, image.state.entry_seconds);

    // The ship comes out of light speed at full speed, and the camera flies around it.
    sc_set_view_mode(SC_VIEW_CIRCLING);
    ct_centre_steering();
    player.mode = HWSH_JUMPING_IN;
    player.mode_ticks = 0;
    player.speed = player.max_speed;
    player.acceleration = 0;
    return 0;
}
