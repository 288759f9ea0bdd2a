#include "galaxy/jump.h"

#include <algorithm>
#include <iterator>

#include "base/utility.h"
#include "career/contracts/mission.h"
#include "device/sound/sound_fx.h"
#include "galaxy/exploration.h"
#include "galaxy/galaxy_db.h"
#include "galaxy/galaxy_edit.h"
#include "galaxy/population.h"
#include "galaxy/sky.h"
#include "galaxy/star_names.h"
#include "planets/planet.h"
#include "player/navigation.h"
#include "player/screen_camera.h"
#include "player/screen_mode.h"
#include "player/spawn.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "render/advert.h"
#include "shipgen/ship_templates.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_designs.h"
#include "ships/hw_ship_loadout.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_salvage.h"
#include "surface/fractal.h"
#include "ui/win.h"
#include "world/world.h"

int sl_dest_star_id;
int32_t sl_jump_fuel_paid;
uint32_t sl_entry_seconds;
bool sl_world_is_whole;
void (*sl_log_report)();
void (*sl_clear_selections)();
char sl_user_design_name[32], sl_jump_ship_name[32];

// Number of SLT_rebuilding objects, which mark the world as incomplete while they exist. Loading a game
// creates one, and the jump that is part of loading creates another.
static int builders;

SLT_rebuilding::SLT_rebuilding() {
    ++builders;
    sl_world_is_whole = false;
}

SLT_rebuilding::~SLT_rebuilding() {
    sl_world_is_whole = --builders == 0;
}

// ---- the ships that make the jump: the player's ship, and a wreck that it is towing
namespace {
struct Traveller {
    HWSHT_ship* ship = nullptr;  // the player's ship or the towed wreck; null if no wreck is towed
    RNT_poly_object* object = nullptr;
    SDSHT_ship design;  // the ship's own copy of its design, with its weapons and damage
};
}  // namespace

static void keep(Traveller& traveller, HWSHT_ship& ship) {
    traveller = {&ship, ship.object, ship.ship};
}

static void keep_towed_wreck(Traveller& wreck) {
    HWSHT_tractor& tractor = hwsh_player().tractor;
    if (!hwshsv_is_towing(hwsh_player())) return;
    if (tractor.wreck <= 0 || tractor.wreck >= HWSH_MAX_SHIPS) return;  // slot 0 is the player's ship
    HWSHT_ship& ship = hwsh_ships[tractor.wreck];
    if (!ship.object || ship.purpose != HWSH_WRECK) return;
    keep(wreck, ship);
    tractor.state = HWSHSV_HOLDING;  // even if the beam was still catching the wreck
}

// Weapons don't belong to the hull.
static bool has_same_hull(const SDSHT_ship& a, const SDSHT_ship& b) {
    for (uint32_t i = 0; i < SDSH_MAX_COMPS; ++i) {  // weapons are the last components
        const bool end_a = i >= a.comp_count || sdsh_is_weapon(a.comps[i].type),
                   end_b = i >= b.comp_count || sdsh_is_weapon(b.comps[i].type);
        if (end_a || end_b) return end_a == end_b;
        if (a.comps[i].type != b.comps[i].type) return false;
    }
    return true;
}

// The ship's record names other ships, stations and debris by their slots, which the new system uses for
// other objects.
static void forget_old_system(HWSHT_ship& ship) {
    ship.target = ship.second_target = nullptr;
    ship.attack_phase = 0;
    ship.station = ship.bay = ship.near_station = ship.near_ship = ship.leader = -1;
    ship.tractor = {};
    for (HWSHT_hit& hit : ship.hit_list) hit = {-1, 0, 0, {}};
    for (auto& lock : ship.turret_targets) lock = {-1, -1};
    for (HWSHT_debris_contact& contact : ship.near_debris) contact.debris = -1;
}

// The jump has built the models of the hull again, but kept those of the weapons. Makes both designs use the
// same models: the models of the weapons come from `own`, all others from `rebuilt`.
static void share_models(SDSHT_ship& own, SDSHT_ship& rebuilt) {
    for (const SDSHWPT_weapon_pos& mount : own.mounts)
        if (mount.weapon_comp >= 0 && mount.weapon_comp < SDSH_MAX_COMPS)
            rebuilt.comps[mount.weapon_comp].mesh = own.comps[mount.weapon_comp].mesh;
    for (int i = 0; i < SDSH_MAX_COMPS; ++i) own.comps[i].mesh = rebuilt.comps[i].mesh;
    std::copy_n(rebuilt.flame_rows, std::size(rebuilt.flame_rows), own.flame_rows);
}

// Puts the player's ship, or the wreck that it was towing, into the new system, with the weapons and damage
// from before the jump. `rebuilt` is the ship's design as the jump has built it again from its file.
static void sl_restore_user_ship(Traveller& traveller, SDSHT_ship& rebuilt) {
    HWSHT_ship& ship = *traveller.ship;
    SDSHT_ship& design = traveller.design;
    ++hwsh_ships_created;
    forget_old_system(ship);
    // The file of the ship's design may have been lost or changed since it was last read. Then the ship gets
    // another hull, or the same hull with other sizes and another top speed.
    const bool other_hull = !has_same_hull(design, rebuilt);
    if (other_hull) {
        hwsh_stow_weapons(ship);
        design = rebuilt;
    }
    sdsh_update_to_template(design, rebuilt);
    design.skin = ship.ship.skin;  // another hull keeps the skin, too
    share_models(design, rebuilt);
    ship.ship = design;
    other_hull ? hwsh_update_to_new_hull(ship) : hwsh_update_to_design(ship);
}

static void restore_towed_wreck(Traveller& wreck) {
    // The database has a place for the design of a towed wreck, beside the design of the player's ship.
    sl_restore_user_ship(wreck, hwsh_ship_database->second);
    const int32_t slot = int32_t(wreck.ship - hwsh_ships);
    wreck.ship->design = HWSH_SECOND_DESIGN;
    wreck.ship->purpose = HWSH_WRECK;
    wreck.ship->mode = HWSH_TOWED;
    wreck.ship->order_a_kind = HWSH_TO_SHIP;
    wreck.ship->order_a_id = 0;  // slot of the player's ship
    // The beam holds the wreck already. `distance` and `ratio` say how far away the wreck was when the beam
    // caught it, which doesn't matter now.
    hwsh_player().tractor = {
        .state = HWSHSV_HOLDING, .locked = 1, .wreck = slot, .distance = 1, .ratio = 1, .ticks = 0};
}

// ---- the jump

// All positions are measured from the floating origin, but the bodies' records hold positions relative to the
// sun.
static void move_origin_to_sun() {
    for (int i = 0; i < SL_MAX_BODIES; ++i) {
        const PLT_planet& body = pl_planets[i];
        for (RNT_poly_object* object : {body.object, body.atmos_object})
            if (object) object->position = body.position;
        if (body.object && body.station_slot != -1)
            hwst_move_station(hwst_stations[body.station_slot], body.station_position);
    }
    nv_origin_reference = nv_origin_offset = {0, 0, 0};
}

void sl_jump_to_planet(PLT_planet& body) {
    // Leave the place where the player was: close the window that shows another object, stop all sounds, and
    // unload the surface of the planet.
    scwn_end_remote_view(scwn_rem_view_object);
    sx_stop_all_sound_fx();
    fr_leave_fractal();
    nv_local_planet = body.body_id;
    wn_draw_status("GENERATING : Planet Structure", 95, WN_STATUS_BOTTOM);  // 95 % of the progress bar
    pl_generate_planet_structure(body);

    wn_draw_status("UPDATING : Reference Positions", 98, WN_STATUS_BOTTOM);
    move_origin_to_sun();
    RNT_poly_object& player = *hwsh_player().object;
    player.position = body.position;
    if (const INT_d3d_poly_def* model = body.object ? sp_find_model(body.object->model) : nullptr)
        player.position.x += 4 * model->radius;
    nv_update_origin();  // moves the origin on to the player's ship, and corrects all positions
    sl_clear_weapon_fire();
    sp_create_sky_stars();
}

// sl_user_design_name and sl_jump_ship_name tell the next system which two designs need models.
static void keep_travellers(Traveller& player, Traveller& wreck) {
    keep(player, hwsh_player());
    wreck.ship = nullptr;
    keep_towed_wreck(wreck);
    ut_copy_text(sl_user_design_name, sizeof sl_user_design_name, player.design.name);
    ut_copy_text(sl_jump_ship_name, sizeof sl_jump_ship_name, (wreck.ship ? wreck : player).design.name);
}

// sl_empty_world has freed the ship's drawable.
static void take_drawable(const Traveller& traveller) {
    traveller.object->in_use = 1;
    traveller.ship->object = traveller.object;
}

void sl_jump_to_solar_system(int star, bool restoring, uint32_t time) {
    UT_TRACE("Entered Function");
    const SLT_rebuilding rebuilding;
    sl_entry_seconds = time;
    if (star < 0 || star >= gl_star_count) star = sl_dest_star_id = sl_cur_star_id;
    const int32_t hip = gl_galaxy_db[star].hip;
    gl_explore_db[hip] |= 1;  // bit 0: the player has entered this system
    wn_draw_status("LOADING : Solar System", 1, WN_STATUS_BOTTOM);

    static Traveller player, wreck;
    keep_travellers(player, wreck);

    char star_name[GL_STAR_NAME_SIZE];
    gldb_det_star_name(gl_galaxy_db[star], star_name);
    ut_diag("\n\n\n----------------------------------------------------------\nEntering %s", star_name);
    if (sl_log_report) sl_log_report();
    sl_empty_world();
    if (!restoring) gled_has_been_opened = false;  // a jump ends the work in the system editor
    take_drawable(player);
    if (wreck.ship) take_drawable(wreck);
    UT_TRACE("Cleared objects");

    sl_cur_star_id = star;
    sl_cur_hip_id = hip;
    sl_generate_solar_system(star, pl_planets, *sl_suns, sl_planet_count_nomoons, pl_planet_count, time,
                             SL_CURRENT_SYSTEM);

    hwsh_ships_created = 0;
    wn_draw_status("CREATING : System Ships", 10, WN_STATUS_BOTTOM);
    // Loads the designs of ships, not the ships themselves. When a game is restored, these designs are there
    // already.
    if (!restoring) hwsh_create_sys_ships(star);
    UT_TRACE("Creating User Ship");
    wn_draw_status("CREATING : User Ship", 40, WN_STATUS_BOTTOM);
    sl_restore_user_ship(player, hwsh_ship_database->user);
    hwsh_player().mode = HWSH_BY_HAND;
    if (wreck.ship) restore_towed_wreck(wreck);
    tgls_build_target_lists();
    tg_clear_target();
    sc_set_view_mode(SC_VIEW_COCKPIT);
    sc_screen_mode = SC_FLIGHT;

    UT_TRACE("Jumping to Planet");
    if (!restoring) {
        wn_draw_status("JUMPING : To Planet", 90, WN_STATUS_BOTTOM);
        sl_jump_to_planet(pl_planets[1]);
    }
    // The specks of dust are created in front of the camera, so place the camera before. This view needs
    // neither time nor size.
    sc_set_view_camera(SC_VIEW_OBJECT, *hwsh_player().object, 0, 0);
    wn_draw_status("GENERATING : Star Field", 1, WN_STATUS_BOTTOM);
    sp_create_stars();  // the specks of dust
    if (!restoring) {
        sl_create_sys_ships();
        gl_sort_near_stars(star);  // must come before mi_create_system_missions
        mi_create_system_missions();
    }
    ad_init_ship_advert();
    UT_TRACE("End of Jump to Solar System");
    if (sl_log_report) sl_log_report();
}
