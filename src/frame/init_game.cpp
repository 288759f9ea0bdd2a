#include "frame/init_game.h"

#include "base/clock.h"
#include "base/options.h"
#include "base/utility.h"
#include "career/contracts/mission.h"
#include "device/input/di_lib.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/jump.h"
#include "player/command_results.h"
#include "player/messages.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/steering.h"
#include "player/weapon_settings.h"
#include "screens/screen_win.h"
#include "screens/title.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_ship_incident.h"
#include "starmap/galactic_map.h"
#include "ui/win.h"

bool in_skip_title;

static constexpr const char* FIRST_SHIP = "Tern";

static int in_det_start_star_id() {
    return gl_sol_index;
}

static void in_reset_player_ship() {
    // The player has chosen the skin in the options, so it stays the same in a new game.
    const int32_t own_skin = hwsh_player().ship.skin;
    hwsh_free_ship_database();
    hwsh_load_design(FIRST_SHIP, HWSH_HUMAN_FIGHTER, hwsh_ship_database->user);
    hwsh_create_player_ship();
    hwsh_player().ship.skin = own_skin;
    scwn_reset_weapon_settings();
    scwn_weapons_page = SCWN_ORDNANCE;
    scwn_selected_magazine = 0;
}

static void in_start_docked() {
    constexpr int TRIES = 20;
    for (int i = 0; i < TRIES; ++i) {
        const PLT_planet& body = pl_planets[mt_random() % pl_planet_count];  // the body may have no station
        if (hwshdk_dock_player(body.station_slot) != SC_SUCCESS) continue;
        if (!in_skip_title) scin_init_title();
        return;
    }
    // No station with a free bay was found: the ship arrives from another star, without a title screen.
    hwsh_player().mode = HWSH_ARRIVING;
    sc_set_view_mode(SC_VIEW_LIGHT_SPEED);
}

void in_create_objects() {
    // While this object exists, the world is incomplete: if the program crashes, it doesn't save the game.
    const SLT_rebuilding rebuilding;
    gldb_init_explore_db();
    mi_clear();
    sl_cur_star_id = in_det_start_star_id();
    gl_sel_star = -1;  // no star is selected on the galactic map
    in_reset_player_ship();
    // sl_jump_to_solar_system creates the star system. It also clears gled_has_been_opened, without which the
    // game wouldn't notice unsaved work in the system editor. So restore it.
    const bool editor_opened = gled_has_been_opened;
    sl_jump_to_solar_system(sl_cur_star_id, SL_VISIT, main_seconds);
    gled_has_been_opened = editor_opened;
    in_start_docked();
    hwshin_create_incident();         // an armed group arrives near the player
    hwshin_restart_incident_clock();  // the wait for the next such event begins
    ct_centre_steering();
    ct_paused = 0;
    op_options_active = 0;
}

void in_restart_game() {
    wn_prepare_status();
    const SLT_rebuilding rebuilding;
    mg_clear();
    in_create_objects();
    di_clear_states();
}
