#include "world/world.h"

#include "base/clock.h"
#include "base/utility.h"
#include "device/input/input_fx.h"
#include "device/sound/music_fx.h"
#include "device/sound/sound_fx.h"
#include "galaxy/jump.h"
#include "planets/near_planet.h"
#include "planets/nebula.h"
#include "planets/planet.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/spawn.h"
#include "player/target.h"
#include "render/render.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_crime.h"
#include "ships/hw_ship_damage.h"
#include "ships/hw_ship_incident.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_ship_move.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_combat.h"
#include "ships/roles/hw_ship_introduction.h"
#include "ships/roles/hw_ship_salvage.h"
#include "ships/roles/hw_ship_squadron.h"
#include "structures/cities/city.h"
#include "surface/fractal.h"
#include "surface/fractal_sites.h"
#include "surface/ring/fragments.h"
#include "ui/win_build.h"
#include "weapons/beams.h"
#include "weapons/collision/collision_pass.h"
#include "weapons/debris.h"
#include "weapons/explosion.h"
#include "weapons/guns/shots.h"
#include "weapons/guns/turrets.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/sparks.h"
#include "weapons/trails.h"
#include "world/player_flight.h"
#include "world/world_local.h"

// ---- a tick
uint32_t sc_tick_seed;

// The order matters: objects that move later already see the new positions of those that have moved before.
void sc_move_objects() {
    UT_PERF("sc_move_objects");
    mt_reseed(sc_tick_seed);  // so that random numbers drawn between two ticks don't change the world
    {
        UT_PERF("sc_move_objects1");
        nv_update_origin();        // moves the origin of all coordinates if the player's ship is far from it
        hwshcb_count_attackers();  // ships that have enough attackers are no targets for others
        hwsh_recharge_shields(hwsh_player());
        hwshcr_det_crime_status(hwsh_player());
    }
    {
        UT_PERF("sc_move_objects2");
        sc_move_player_ship();
        hwshmv_check_wings(hwsh_player());  // without working wings, a ship in the air becomes a wreck
        hwsh_keep_above_surface(hwsh_player());
    }
    {
        UT_PERF("sc_move_objects3");
        hwshmv_move_system_ships();   // all ships but the player's
        hwshsv_move_tractor_beams();  // moves the wrecks that tugs tow
        hwvp_build_vapour_trails();
        hwshmv_det_ship_altitude();
        hwsh_ctrl_ship_sfx();
    }
    {
        UT_PERF("sc_move_objects4");
        hwst_rotate_stations();
        frrg_update_fragments();
        co_det_collision();
        hwms_move_missiles();
        scwn_age_remote_view();  // closes the window "Target Destroyed" after some time
    }
    UT_TRACE("Start gun Fire");
    {
        UT_PERF("sc_move_objects5");
        hwgn_ctrl_turrets(hwsh_player());
        hwgn_move_gun_fire();
        pt_move_particles();
        hwex_update_debris();
        hwex_move_debris();
        hwbm_move_beam();
        frts_erupt_volcanoes();
    }
    {
        UT_PERF("sc_move_objects6");
        hwshin_tick_incident_clock();  // from time to time, lets a group of ships arrive near the player
    }
    ++sc_tick_seed;
    UT_TRACE("End of Move Objects");
}

// ---- moving the origin of the world to the player, because positions near the origin are the most exact
static void shift(MTT_vector& place, const MTT_vector& offset) {
    place = place + offset;
}

static void shift_ships(const MTT_vector& offset) {
    for (HWSHT_ship& ship : hwsh_all_slots()) {
        if (!ship.object) continue;
        for (MTT_vector* place : {&ship.dest_point, &ship.waypoint, &ship.land_point}) shift(*place, offset);
    }
}

// Call this after the bodies have moved: hwst_move_station needs the planets' new positions.
static void nv_reposition_stations(const MTT_vector& offset) {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (HWSTT_station& station = hwst_stations[i]; station.in_use)
            hwst_move_station(station, station.position + offset);
}

// Whatever stores a world position needs a line in this function.
void nv_shift_world(const MTT_vector& offset) {
    rn_reposition(offset);  // all drawables: ships, bodies, fragments and sparks
    shift_ships(offset);    // the points to which ships fly
    nv_reposition_stations(offset);
    hwgn_reposition(offset);       // shots
    hwms_reposition(offset);       // missiles
    nv_reposition_vapour(offset);  // trails
    hwbm_reposition(offset);       // beams
    hwex_reposition(offset);       // debris
    pt_reposition(offset);         // particles
    fr_reposition(offset);         // the ground, with animals, and the asteroids of a ring
    frbd_reposition(offset);       // cities
    // The positions below only matter for what the player sees and hears. Tests don't compare them between
    // two runs.
    sx_reposition(offset);                                         // sounds
    for (SPT_star& star : sp_stars) shift(star.position, offset);  // specks of dust that show the speed
    shift(scin_title_camera.position, offset);
    shift(sc_camera_pos, offset);  // the player hears the sounds of this frame from the camera's position
}

// ---- emptying the world before a jump

void sl_clear_weapon_fire() {
    hwgn_clear_sparks();
    hwgn_init_shots();
    hwvp_init_poly_defs();  // trails
    hwms_init_missiles();
    pt_clear_particles();
    frrg_free_fragments();  // fragments of asteroids that have burst
    for (HWBMT_beam& beam : hwbm_beams) hwbm_delete_beam(beam);
    hwex_clear_fragments();  // fragments of ships that have exploded
    hwex_init_debris();
}

void sl_empty_world() {
    sx_stop_all_sound_fx();
    ix_stop_all_input_fx();          // forces of the joystick
    mx_track_start -= main_seconds;  // main_seconds starts again from 0, but the music goes on
    main_seconds = 0;
    wn_restart_time_outs();
    sl_clear_weapon_fire();
    fr_leave_fractal();  // also removes cities, animals and asteroids
    nb_delete_nebulae();
    for (int i = 0; i < SL_MAX_BODIES; ++i) pl_delete_planet(pl_planets[i]);
    rn_clear_pools();                                 // deletes everything that can be drawn
    for (SPT_star& star : sp_stars) star.in_use = 0;  // specks of dust around the ship
    for (HWSHT_ship& ship : hwsh_all_slots()) ship.object = nullptr;
    hwshsql_squadron_count = 0;  // ships that the police or the navy had lent to the player
    hwst_clear_stations();
    scwn_end_remote_view(scwn_rem_view_object);      // closes the window of the observation camera
    if (sl_clear_selections) sl_clear_selections();  // the screens forget the ships that they show
    // Forgets the detailed textures of near planets, except for a texture that shows a planet on the
    // galactic map: the map still needs this texture.
    for (PLNRT_near_planet& texture : plnr_near_planets)
        if (!texture.on_map) texture = {};
    fr_text_planet_id = -1;  // the texture of the ground belongs to no planet now
}

// ---- the checksum

// The state of the random numbers and the player's target are part of the sum, because they decide what
// happens next.
uint64_t rec_det_world_sum() {
    RECT_sum sum;
    for (const uint32_t n : {main_seconds, mt_random_state, sc_screen_mode, uint32_t(sl_cur_star_id)})
        sum.add(n);
    sum.add(nv_origin_offset);
    rec_add_ground(sum);
    rec_add_drawables(sum);
    rec_add_ships(sum);
    rec_add_weapon_fire(sum);
    rec_add_effects(sum);
    rec_add_animals(sum);
    rec_add_contracts(sum);
    rec_add_stations(sum);
    sum.add(tg_target_type);
    for (const int32_t n : {tg_target_ship, tg_target_station, tg_target_planet}) sum.add(n);
    return sum.value;
}
