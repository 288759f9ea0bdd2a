#include "frame/init.h"

#include <cstring>

#include "base/clock.h"
#include "base/memory.h"
#include "base/options.h"
#include "base/system.h"
#include "base/utility.h"
#include "career/contracts/mission.h"
#include "designers/designers.h"
#include "device/input/di_lib.h"
#include "device/picture/bmp.h"
#include "device/picture/env_mapping.h"
#include "device/picture/init_screen.h"
#include "device/picture/shader_lib.h"
#include "device/sound/music_fx.h"
#include "device/sound/sound_fx.h"
#include "dock/dock.h"
#include "frame/dump.h"
#include "frame/init_designs.h"
#include "frame/init_game.h"
#include "frame/init_options.h"
#include "frame/main_loop.h"
#include "frame/recording.h"
#include "galaxy/galaxy.h"
#include "galaxy/galaxy_edit_load.h"
#include "galaxy/jump.h"
#include "galaxy/name.h"
#include "galaxy/sky.h"
#include "life/plants/tree.h"
#include "mesh/sys_design_alphabet.h"
#include "options/diagnostics.h"
#include "options/options_win.h"
#include "options/saves/save.h"
#include "planets/planet_sphere.h"
#include "planets/ring.h"
#include "planets/texture/texture_utility.h"
#include "player/messages.h"
#include "render/advert.h"
#include "render/rehearsal.h"
#include "render/render.h"
#include "screens/help_ship.h"
#include "screens/information/info.h"
#include "screens/screen.h"
#include "screens/screen_introduction.h"
#include "shipgen/ship_templates.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_lights.h"
#include "ships/roles/hw_ship_salvage.h"
#include "starmap/galactic_map.h"
#include "starmap/solar_map_win.h"
#include "starmap/system_preview.h"
#include "structures/buildings/building.h"
#include "structures/cities/render_city.h"
#include "structures/station/station_design.h"
#include "surface/drawing/fractal_buffers.h"
#include "surface/fractal.h"
#include "surface/ring/fractal_ring.h"
#include "ui/help.h"
#include "ui/language.h"
#include "ui/win.h"
#include "weapons/collision/collision.h"
#include "weapons/debris_models.h"
#include "weapons/sys_weapon_design.h"
#include "weapons/trails.h"

static bool record_run;  // user/debug.txt asks to record this run of the game

// Reads user/debug.txt, which players can write to help find a fault. A line "TRACE" writes the trace to a
// file from the start, and a line "RECORD" records the run (frame/recording.h).
static void read_debug_file() {
    FILE* file = sy_open_file("user/debug.txt");
    if (!file) return;
    char line[200];
    for (int i = 0; i < 20 && fgets(line, sizeof line, file); ++i) {
        if (!strncmp(line, "TRACE", 5)) ut_trace_to_file = true;
        if (!strncmp(line, "RECORD", 6)) record_run = true;
    }
    fclose(file);
}

static void in_game_init(const D3DT_mode* mode) {
    in_load_options();   // comes first, because everything below depends on the settings
    rec_use_settings();  // if a recorded run is played back, its settings replace the player's
    di_init();
    if (mode)
        in_screen_init(*mode, IN_WINDOW);
    else
        in_screen_init(in_det_display_mode(), op_video_options.windowed);
    sx_init();  // sound effects
    mx_init();  // music
    sh_load_shaders();
}

// The order of these calls matters, because some subsystems use a subsystem that was started before.
static void in_initialise() {
    mt_init_tables();       // sine and cosine
    in_create_poly_defs();  // the table of all models
    rn_init();              // pools for everything that is drawn
    hwsh_create_pools();    // ships and stations
    bm_load_bmp_files();
    wn_init();  // what all windows need
    sv_init();  // saved games
    gl_init();  // the stars
    gl_create_map();
    fr_init();  // the ground of planets
    ve_init();  // plants
    sd_init_design_library();
    pl_init();              // planets
    plrg_init_ring_text();  // the texture of all planets' rings
    dc_window_init();       // the windows of docks
    ln_det_available_language_pack();
    op_init();  // the options windows
    sl_log_report = op_log_diagnostics;
    op_restart_game = in_restart_game;
    co_init();  // collisions
    sc_init();  // the windows of the flight screen
    ad_reset_ship_advert();
    nm_load_city_names();
    mg_init();             // messages
    mi_init();             // contracts on offer
    miwn_init();           // contracts that the player has accepted
    em_create_env_map();   // pictures for reflections
    in_window_init();      // the windows of the information about a ship
    slmpwn_window_init();  // the windows of the solar map
    hl_init();             // the help, and then its topics about ships and weapons
    hlsh_init();
    hlwp_init();
    txut_init();
    gledld_load_system_files();
    ln_init();
    op_init_control_methods();
}

// Loads or builds all models.
static void in_create_object_types() {
    sdal_init_alphabet();    // the solid letters of the title
    sc_draw_initial_view();  // the title picture
    wn_draw_status("border systems", 1, WN_STATUS_BOTTOM);
    gl_create_border_stars();  // lists the stars near the border between humans and aliens
    wn_draw_status("LOADING : Weapons", 10, WN_STATUS_BOTTOM);
    sdwd_init();
    wn_draw_status("LOADING : Spacecraft", 20, WN_STATUS_BOTTOM);
    sdsh_load_ships();
    sdbd_load_trains();
    wn_draw_status("INITIALISING : Spacecraft", 30, WN_STATUS_BOTTOM);
    hwsh_init();
    wn_draw_status("CREATING : Space Stations", 65, WN_STATUS_BOTTOM);
    sdst_create_station_parts();
    frbd_init();  // cities
    wn_draw_status("LOADING : Planetary Models", 80, WN_STATUS_BOTTOM);
    pl_create_planet_models();
    frrg_init();  // rings of asteroids
    wn_draw_status("CREATING : Debris", 90, WN_STATUS_BOTTOM);
    hwex_create_models();
    wn_draw_status("CREATING : Effects", 95, WN_STATUS_BOTTOM);
    rn_rehearse_draws();  // uses all shaders once, unseen: the first use of each one is slow
    pl_create_coronas();
    hwshpl_create_police_lights();
    hwshsv_create_tractor_beam();
    gl_create_map_models();
    ds_init();  // the windows for designing ships, textures and so on
}

void in_start(const D3DT_mode* mode) {
    // This must come first, so that nothing is written into a wrong folder, not even a log.
    if (!sy_file_exists("galaxy/gal_db.txt"))
        UT_FATAL("Not a game folder: galaxy/gal_db.txt is missing. Start the game with ./play");
    ut_open_logs();
    dump_catch_faults();  // from here on a crash writes a report
    for (const char* folder : {"user", "user/saves", "user/recycle", "snaps"}) sy_make_folder(folder);
    read_debug_file();
    main_date = mode ? MAIN_FIRST_DATE : sy_date();  // seeds the random choice of the first contracts
    in_game_init(mode);
    in_initialise();  // allocates the pools
    // Lets later allocations use freed memory again, which is faster. The pools must be allocated before, in
    // new memory, which costs nothing until it is used.
    sy_keep_freed_memory();
    in_create_object_types();
    in_create_objects();  // begins a new game
    mem_touch_heap();     // memory is slow when it is first used: do that now and not during the game
    if (record_run) rec_start("user/run.txt");
}

void in_shut_down() {
    sl_world_is_whole = false;  // from here on, a crash doesn't save the game
    rec_stop();
    hwvp_release_buffers();  // the buffers of the trails of ships and missiles
    fr_release_vb();         // vertices and indices of the ground
    fr_release_ib();
    ad_reset_ship_advert();  // the advertisement on the screens of stations
    sh_release_shaders();
    mx_close();
    sx_close();
    d3d_close();
    di_close();
    ut_close_logs();
}
