#include "player/navigation.h"

#include "device/sound/sound_fx.h"
#include "galaxy/exploration.h"
#include "galaxy/star_system.h"
#include "player/screen_camera.h"
#include "player/spawn.h"
#include "player/target_lists.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_dock.h"
#include "ships/hw_station.h"
#include "ships/roles/hw_ship_introduction.h"
#include "structures/cities/city.h"
#include "surface/fractal.h"
#include "surface/ring/fractal_ring.h"
#include "weapons/beams.h"
#include "weapons/debris.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"
#include "weapons/particles.h"
#include "weapons/trails.h"

MTT_vector nv_origin_offset, nv_origin_reference;
int32_t nv_local_planet;
int32_t nv_near_planets[3] = {-1, -1, -1};

static constexpr float FARTHEST = 1'000'000;

static void shift(MTT_vector& place, const MTT_vector& offset) {
    place = mt_add_vector(place, offset);
}

static void shift_ships(const MTT_vector& offset) {
    for (int i = 0; i < HWSH_MAX_SHIPS; ++i) {
        HWSHT_ship& ship = hwsh_ships[i];
        if (!ship.object) continue;
        for (MTT_vector* place : {&ship.dest_point, &ship.waypoint, &ship.land_point}) shift(*place, offset);
    }
}

// After the planets, as alien ones go by those.
static void nv_reposition_stations(const MTT_vector& offset) {
    for (int i = 0; i < HWST_MAX_STATIONS; ++i)
        if (HWSTT_station& station = hwst_stations[i]; station.in_use)
            hwst_move_station(station, mt_add_vector(station.position, offset));
}

// Whoever stores a world position has a line here. Drawables, those of ships among them, move with theirs.
static void shift_world(const MTT_vector& offset) {
    rn_reposition(offset);
    shift_ships(offset);
    nv_reposition_stations(offset);
    hwgn_reposition(offset);
    hwms_reposition(offset);
    nv_reposition_vapour(offset);
    hwex_reposition(offset);
    hwbm_reposition(offset);
    pt_reposition(offset);
    sx_reposition(offset);
    fr_reposition(offset);
    frbd_reposition(offset);
    for (SPT_star& star : sp_stars) shift(star.position, offset);
    shift(scin_title_camera.position, offset);
    shift(sc_camera_pos, offset);  // from where sounds are heard in this frame
}

void nv_update_origin() {
    const RNT_poly_object* ship = hwsh_ships[0].object;
    if (ship && mt_vector_length(ship->position) > FARTHEST) nv_centre_origin();
}

void nv_centre_origin() {
    const MTT_vector player = hwsh_ships[0].object->position;
    nv_origin_reference = player;
    shift(nv_origin_offset, player);
    shift_world({-player.x, -player.y, -player.z});
    hwshdk_place_docked_ships();
}

// ---- where the player is

// In outer radii of a body. The autopilot stops within the first, and a jump ends outside it.
static constexpr double NEAR = 3, GONE = 3.5;

static bool is_within(const PLT_planet& body, double radii) {
    return mt_det_distance(hwsh_ships[0].object->position, body.object->position) < radii * body.outer_radius;
}

// In outer radii too, but from the band. Asteroids are made within a fifth.
static constexpr double RING_NEAR = 1 / 4.0, RING_GONE = 1 / 3.0;

static bool is_at_ring(const PLT_planet& body, double radii) {
    return frrg_det_band_distance(body, hwsh_ships[0].object->position) < radii * body.ring_outer;
}

// Ground goes first: moons circle inside rings.
static void update_surface() {
    if (fr_planet && !(fr_planet->ring ? is_at_ring(*fr_planet, RING_GONE) : is_within(*fr_planet, GONE)))
        fr_leave_fractal();
    for (int i = 0; i < tgls_planets.count; ++i) {  // the nearest first
        PLT_planet& body = pl_planets[tgls_planets.targets[i].index];
        if (!fr_has_ground(body)) continue;
        if (&body == fr_planet) return;
        if (is_within(body, NEAR)) return fr_load_fractal(body);
    }
    for (int i = 0; i < tgls_planets.count && !fr_planet; ++i) {
        PLT_planet& body = pl_planets[tgls_planets.targets[i].index];
        if (frrg_has_ring(body) && is_at_ring(body, RING_NEAR)) fr_load_fractal(body);
    }
}

void nv_det_local_planet() {
    for (int i = 0; i < 3; ++i)
        nv_near_planets[i] = i < tgls_planets.count ? tgls_planets.targets[i].index : -1;
    if (nv_near_planets[0] < 0) return;
    update_surface();
    nv_local_planet = fr_planet ? fr_planet->body_id : nv_near_planets[0];
    // Told once each time he comes near: contracts count visits.
    static int32_t star = -1, visited = -1;
    if (!is_within(pl_planets[nv_local_planet], NEAR)) {
        visited = -1;
    } else if (star != sl_cur_star_id || visited != nv_local_planet) {
        star = sl_cur_star_id;
        visited = nv_local_planet;
        gldb_set_planet_explored(star, visited);
    }
}
