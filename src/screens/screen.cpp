#include "screens/screen.h"

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/mission.h"
#include "career/contracts/mission_events.h"
#include "career/economy.h"
#include "designers/designers.h"
#include "device/input/di_lib.h"
#include "device/picture/env_mapping.h"
#include "device/picture/init_screen.h"
#include "device/picture/snap.h"
#include "device/sound/music_fx.h"
#include "device/sound/sound_fx.h"
#include "dock/dock.h"
#include "galaxy/jump.h"
#include "options/options_win.h"
#include "planets/near_planet.h"
#include "planets/planet_sphere.h"
#include "player/command_results.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "render/projection.h"
#include "render/render.h"
#include "render/render_solar_sys.h"
#include "screens/flight/marks.h"
#include "screens/flight/radar.h"
#include "screens/flight/tactical.h"
#include "screens/information/info.h"
#include "screens/scanner/scanner.h"
#include "screens/screen_introduction.h"
#include "screens/screen_win.h"
#include "screens/title.h"
#include "ships/hw_ship_move.h"
#include "starmap/galactic_map.h"
#include "starmap/galaxy_edit_win.h"
#include "starmap/galaxy_win.h"
#include "starmap/solar_map.h"
#include "starmap/solar_map_win.h"
#include "starmap/star_labels.h"
#include "surface/fractal.h"
#include "surface/ring/fractal_ring.h"
#include "ui/help.h"
#include "ui/language.h"
#include "world/player_flight.h"
#include "world/world.h"

// ---- the 3D pass
void sc_draw_view_scene() {
    constexpr bool INSIDE_WINDOW = false;
    const RNT_view whole = {0, d3d_screen_width, 0, d3d_screen_height, float(in_focal_length), INSIDE_WINDOW};
    rndd_clip_to_screen();
    switch (sc_screen_mode) {
        case SC_FLIGHT:
        case SC_DOCKED:
        case SC_LANDED:
        case SC_LANDED_AT_CITY:
            sc_set_player_camera();
            rn_render_scene(whole);
            gl_draw_sky_labels(whole);
            scwn_locate_marks();  // now, because the tick will move the ships
            break;
        case SC_TACTICAL:  // shows the player's ship from outside
            scwn_set_tactical_camera();
            rn_render_scene(whole);
            scwn_locate_marks();
            break;
        case SC_TITLE:
            sc_set_player_camera();
            rn_render_scene(whole);
            scin_run_title();
            break;
        case SC_SHIP_INFORMATION:
        case SC_TARGET_INFORMATION:
            sc_set_player_camera();
            in_draw_ship_stats(sc_screen_mode == SC_SHIP_INFORMATION ? 0 : tg_target_ship);
            break;
        case SC_SOLAR_MAP:
            // The map is drawn with a camera of its own. But the sounds are heard from the flight camera.
            sc_set_player_camera();
            slmp_display_solar_system_map();
            break;
        case SC_GALACTIC_MAP:
        case SC_SYSTEM_EDITOR:
            sc_set_player_camera();
            gl_draw_galactic_map();
            break;
        default: ds_draw_scene(); break;  // the designers of ships, stations, buildings and so on
    }
    sc_draw_gameover_text();  // only if the player's ship is destroyed
}

// ---- the 2D pass
static void draw_flight_sprites() {
    sc_set_player_camera();  // again, because the tick has moved the ship
    tg_draw_target();
    if (sc_view_mode == SC_VIEW_COCKPIT) sc_draw_sight();
    scwn_draw_screen_win();
}

// The box stands below the frame rate.
static void draw_paused() {
    const int x = d3d_screen_width - 10 * wn_char_width;
    const OPT_window_options& colours = op_window_options;
    wn_draw_bevel_box(x - 2, 46, 8 * wn_char_width + 4, wn_char_height + 5, colours.frame, colours.secondary);
    rndd_draw_text(ln_text(" PAUSED"), colours.text, x, 50);
}

void sc_draw_view_sprites() {
    switch (sc_screen_mode) {
        case SC_FLIGHT:
        case SC_LANDED: draw_flight_sprites(); break;
        case SC_DOCKED:
        case SC_LANDED_AT_CITY:
            draw_flight_sprites();
            dc_draw_dock_win();
            break;
        case SC_TACTICAL:
            scwn_set_tactical_camera();
            tg_draw_target();
            scwn_draw_screen_win();
            break;
        case SC_TITLE: scin_draw_title_text(); break;
        case SC_SHIP_INFORMATION:
        case SC_TARGET_INFORMATION: in_draw_info_win(); break;
        case SC_SOLAR_MAP: slmpwn_draw_solar_win(); break;
        case SC_GALACTIC_MAP: glwn_draw_galaxy_win(); break;
        case SC_SYSTEM_EDITOR: gledwn_draw_edit_win(); break;
        default: ds_draw_windows(); break;
    }
    if (op_options_active) op_draw_options();
    if (hl_help_shown)
        hl_draw_help_win();
    else
        hl_close_topic();  // if the help has loaded models, frees them
    UT_TRACE("Drawing sprites");
    rndd_clip_to_screen();
    wn_draw_mouse_pointer();
    rndd_draw_number(main_fps, 0xffff00, d3d_screen_width - 30, 30);
    if (ct_paused) draw_paused();
}

// ---- sound
static void set_music_situation() {
    const PLT_planet& planet = pl_planets[nv_local_planet];
    const HWSHT_ship& player = hwsh_player();
    mx_situation = {};
    mx_situation.title = sc_screen_mode == SC_TITLE;
    mx_situation.docked = hwsh_is_in_port(player.mode);
    constexpr float NEAR_ASTEROID = 50'000;  // world units
    mx_situation.asteroids = frrg_nearest_asteroid_dist < NEAR_ASTEROID;
    mx_situation.attackers = int32_t(hwshmv_player_attackers);
    if (!player.object || !planet.object || pl_is_sun(planet.type)) return;
    const bool near = mt_det_distance(player.object->position, planet.object->position) < 3 * planet.radius;
    mx_situation.life_planet = near && planet.type == PL_LIFE;
    mx_situation.barren_planet = near && planet.type != PL_LIFE;
}

static void play_sounds(bool world_moves) {
    UT_PERF("sx_sound_fx");
    const HWSHT_ship& player = hwsh_player();
    if (world_moves) {
        const MTT_vector& ahead = sc_camera_view_dir;
        const float speed = sc_camera_speed;
        sx_set_listener(sc_camera_pos, sc_camera_angles, {ahead.x * speed, ahead.y * speed, ahead.z * speed});
        sx_play_3d_sfx();
    }
    // The joystick's throttle lever changes the ship's speed directly, without `acceleration`. The engine
    // must be heard then, too.
    const float thrust = std::max(fabsf(player.acceleration), ct_lever_thrust);
    sx_create_user_sfx(player.max_acceleration > 0 ? thrust / player.max_acceleration : 0);
    set_music_situation();
    mx_update_music_fx();  // changes the track if another fits the situation better
    mx_pump();             // keeps the track playing
}

void sc_show_error(const char* message) {
    if (op_options_active) return op_show_error(message);
    if (ds_find_designer(sc_screen_mode)) return ds_show_error(message);
    switch (sc_screen_mode) {
        case SC_SOLAR_MAP: return slmpwn_show_error(message);
        case SC_GALACTIC_MAP: return glwn_show_error(message);
        case SC_SYSTEM_EDITOR: return gledwn_show_error(message);
        case SC_DOCKED:
        case SC_LANDED_AT_CITY: return dc_show_error(message);
        case SC_SHIP_INFORMATION:
        case SC_TARGET_INFORMATION: return in_show_error(message);
        default: return scwn_show_error(message);
    }
}

void sc_show_error_everywhere(const char* message) {
    // sc_show_error is here for the options, the system editor and the designers, if one of them is open.
    for (const auto show :
         {scwn_show_error, dc_show_error, in_show_error, slmpwn_show_error, glwn_show_error, sc_show_error})
        show(message);
}

static void take_screenshot(const KBT_key_map& key, bool input_taken) {
    if (input_taken || !di_key_pressed(key)) return;
    if (sn_screen_snapshot()) sc_show_error("The picture could not be saved.\nerror_fl.txt tells why.");
}

// Lists the asteroids that can be hit and targeted, and that radar and scanner show: those near the camera.
// The maps have no camera in the world. So outside the flight screen, the asteroids near the player's ship
// are listed. Call this function before anything is drawn, because it moves the flight camera.
static void list_asteroids() {
    if (!frrg_ring_active) return;
    const bool flying = sc_screen_mode == SC_FLIGHT;
    if (flying) sc_set_player_camera();
    frrg_list_asteroids(flying ? sc_camera_pos : hwsh_player().object->position);
}

// Call this when the player's ship has jumped to another system while the player was typing: the jump has
// opened the flight screen, where the next letters would be commands to the ship.
static void stay_on_screen(uint32_t screen) {
    sc_screen_mode = screen;
    if (screen == SC_SOLAR_MAP) slmp_init_solar_system_map();
    if (screen == SC_GALACTIC_MAP) gl_init_galactic_map();
    // The system editor isn't prepared again, so that it still shows the system that the player is editing.
}

// If the player is typing, the next letters would become commands on the flight screen or in the dock. So
// then the data of the player's own ship takes the place of the lost ship's data.
static void leave_data_of_lost_ship() {
    if (sc_screen_mode == SC_TARGET_INFORMATION && !hwsh_ships[tg_target_ship].object)
        sc_screen_mode = wn_is_typing() ? uint32_t(SC_SHIP_INFORMATION) : sc_det_docked_screen_mode();
}

static void make_tick() {
    const bool leaving = hwsh_player().mode == HWSH_JUMPING_OUT;
    const uint32_t screen = sc_screen_mode;
    sc_move_objects();
    const bool jumped = leaving && hwsh_player().mode == HWSH_JUMPING_IN;
    if (!jumped) return;
    if (wn_is_typing()) stay_on_screen(screen);
    // The scene was drawn before the tick, and still shows the old system.
    sc_draw_view_scene();
}

void sc_draw_view(bool input_taken) {
    const bool world_moves = !ct_paused && !op_options_active;
    {
        UT_PERF("sc_draw_view");
        ut_restart_trace_file();
        UT_TRACE("Start Screen Render>--------------------------------------");
        pl_animate_coronas();
        list_asteroids();
        em_render_cube_map(hwsh_player().object->position, rn_render_env_map);  // for reflections on ships
        in_mouse_sel_count = 0;  // empties in_mouse_sel_objects: drawing the scene fills it again
        leave_data_of_lost_ship();
        sc_draw_view_scene();
    }
    UT_TRACE("Moving objects and SFX");
    take_screenshot(kb_main_keys[KB_MAIN_SCREENSHOT_PLAIN], input_taken);  // a picture without windows
    scpj_sort_mouse_sel_objects();
    {
        UT_PERF("General CPU actions");
        if (!op_options_active) frsd_cull_sd_fractal_poly_faces();  // builds a little more of the ground
        if (!op_options_active) miwn_create_mission_text();         // the text counts the contract's time
        if (world_moves) make_tick();
        if (world_moves && ec_update_system_economy(pl_planets, pl_planet_count)) dc_refresh_market();
        mi_update_user_mission_elapsed_time();
        play_sounds(world_moves);
    }
    tgls_build_target_lists();
    nv_det_local_planet();  // also loads the ground of a body that the player comes near
    plnr_paint_near_planets();
    plnr_update_near_planets(nv_near_planets);
    sc_look_after_player();  // cools the ship's guns and, if the settings say so, repairs the ship

    rndd_start_dd();  // only measures how long it takes to get access to the picture
    UT_PERF("sc_draw_view_other");
    UT_TRACE("Drawing other stuff");
    sc_draw_view_sprites();
    UT_TRACE("END");
    take_screenshot(kb_main_keys[KB_MAIN_SCREENSHOT], input_taken);  // a picture with the windows
}

// The picture behind the box that shows the progress of loading.
static void draw_status_backdrop() {
    if (sc_game_is_over()) return sc_draw_gameover_view();
    sc_draw_view_scene();
    sc_draw_view_sprites();
    d3d_flip_back_buffer();
}

// Every jump calls this, because the slots will belong to other ships and debris.
static void clear_selections() {
    rd_clear_aggressors();
    lr_clear_selection();
    scwn_hover_ship = scwn_hover_debris = -1;
    scwn_salvage_win->hidden = 1;
}

void sc_init() {
    sl_clear_selections = clear_selections;
    scwn_init_view_angles();
    wn_draw_status_backdrop = draw_status_backdrop;
    scwn_window_init();
}
