#include "player/navigation.h"

#include "galaxy/exploration.h"
#include "galaxy/star_system.h"
#include "player/target_lists.h"
#include "ships/hw_ship.h"
#include "ships/hw_ship_dock.h"
#include "surface/fractal.h"
#include "surface/ring/fractal_ring.h"
#include "world/world.h"

MTT_vector nv_origin_offset, nv_origin_reference;
int32_t nv_local_planet;
int32_t nv_near_planets[3] = {-1, -1, -1};

static constexpr float FARTHEST = 1'000'000;

void nv_update_origin() {
    const RNT_poly_object* ship = hwsh_ships[0].object;
    if (ship && mt_vector_length(ship->position) > FARTHEST) nv_centre_origin();
}

void nv_centre_origin() {
    const MTT_vector player = hwsh_ships[0].object->position;
    nv_origin_reference = player;
    nv_origin_offset = nv_origin_offset + player;
    nv_shift_world({-player.x, -player.y, -player.z});
    hwshdk_place_docked_ships();  // far from the old origin, their positions were coarse
}

// ---- where the player is

// Distances of the player from a body's centre, divided by the body's outer radius. Closer than NEAR, the
// surface of the body is loaded; farther away than GONE, it is unloaded. The autopilot flies closer than
// NEAR. A jump ends farther away, where no surface is loaded yet.
static constexpr double NEAR = 3, GONE = 3.5;

static bool is_within(const PLT_planet& body, double radii) {
    return mt_det_distance(hwsh_ships[0].object->position, body.object->position) < radii * body.outer_radius;
}

// Distances from the asteroids of a ring, divided by the outer radius of the ring. Closer than RING_NEAR, the
// ring is loaded; beyond RING_GONE, the ring is unloaded.
static constexpr double RING_NEAR = 1 / 4.0, RING_GONE = 1 / 3.0;

static bool is_at_ring(const PLT_planet& body, double radii) {
    return frrg_det_band_distance(body, hwsh_ships[0].object->position) < radii * body.ring_outer;
}

// Only one surface or ring can be loaded at a time; fr_planet is its body. Bodies with ground come before
// rings, because moons can lie inside a ring.
static void update_surface() {
    if (fr_planet && !(fr_planet->ring ? is_at_ring(*fr_planet, RING_GONE) : is_within(*fr_planet, GONE)))
        fr_leave_fractal();
    for (int i = 0; i < tgls_planets.count; ++i) {  // the nearest first
        PLT_planet& body = pl_planets[tgls_planets.targets[i].index];
        if (!fr_has_ground(body)) continue;
        if (&body == fr_planet) return;                           // the nearest ground is loaded already
        if (is_within(body, NEAR)) return fr_load_fractal(body);  // also unloads the old ground
    }
    for (int i = 0; i < tgls_planets.count && !fr_planet; ++i) {
        PLT_planet& body = pl_planets[tgls_planets.targets[i].index];
        if (frrg_has_ring(body) && is_at_ring(body, RING_NEAR)) fr_load_fractal(body);
    }
}

void nv_det_local_planet() {
    for (int i = 0; i < 3; ++i)
        nv_near_planets[i] = i < tgls_planets.count ? tgls_planets.targets[i].index : -1;
    if (nv_near_planets[0] < 0) return;  // the system has only a sun
    update_surface();
    nv_local_planet = fr_planet ? fr_planet->body_id : nv_near_planets[0];
    // Report each visit once, when the player comes near the body: contracts count visits.
    static int32_t star = -1, visited = -1;  // the body that was reported last; -1 after leaving it
    if (!is_within(pl_planets[nv_local_planet], NEAR)) {
        visited = -1;
    } else if (star != sl_cur_star_id || visited != nv_local_planet) {
        star = sl_cur_star_id;
        visited = nv_local_planet;
        gldb_set_planet_explored(star, visited);
    }
}
