// flight.h: the Solar System with the player's ship, for tests of flight. There is no window and there are no
// models: the bodies have only a position and a size.
#pragma once
#include "galaxy/galaxy_db.h"
#include "galaxy/star_system.h"
#include "player/messages.h"
#include "player/navigation.h"
#include "player/target.h"
#include "player/target_lists.h"
#include "render/render.h"
#include "scenes/galaxy.h"
#include "ships/hw_ship.h"

enum { MERCURY = 1, VENUS, EARTH, MARS, JUPITER, SATURN, URANUS, LUNA = 10 };  // body numbers

// Puts the player's ship beside a body, at rest and steered by hand, as after a jump.
inline HWSHT_ship& place_player(int body) {
    // Put all bodies to their places in the system: an earlier test may have moved them.
    for (int i = 0; i < pl_planet_count; ++i) pl_planets[i].object->position = pl_planets[i].position;
    const PLT_planet& beside = pl_planets[body];
    HWSHT_ship& ship = hwsh_player();
    const MTT_vector place = {beside.position.x + 4 * beside.radius, beside.position.y, beside.position.z};
    *ship.object = {};
    ship.object->in_use = 1;
    ship.object->position = place;
    ship.mode = HWSH_BY_HAND;
    ship.speed = ship.acceleration = 0;
    ship.nav_stop = 0;  // the ship doesn't have to brake
    // Do what the game does in each frame, so that it notices where the player is now.
    nv_update_origin();
    tgls_build_target_lists();
    nv_det_local_planet();
    return ship;
}

// Makes a new ship for the player, with the values of a fighter, and puts it beside Earth. The first call
// also starts the game.
inline HWSHT_ship& start_flight() {
    static bool started;
    if (!started) {
        started = true;
        scene_start_galaxy();
        rn_init();
        hwsh_create_pools();
        mg_init();
        sl_cur_star_id = gl_hip_index[0];  // Sol
        sl_generate_solar_system(sl_cur_star_id, pl_planets, *sl_suns, sl_planet_count_nomoons,
                                 pl_planet_count, 0, SL_PREVIEW);
        // SL_PREVIEW creates the bodies without drawables and outer radius, which flight needs.
        for (int i = 0; i < pl_planet_count; ++i) {
            PLT_planet& body = pl_planets[i];
            body.object = rn_take_polygon();  // the drawable, which has the body's position in the world
            body.outer_radius = body.ring ? body.ring_outer : 1.2f * body.radius;
        }
    }
    SDSHT_ship& design = hwsh_ship_database->user;  // from which the player's ship is made
    design.max_speed = 10;
    design.max_acceleration = 0.6f;
    design.turn_rate = 2'500;
    design.cargo_capacity = 30;
    design.size = 10;
    hwsh_create_player_ship();
    return place_player(EARTH);
}
