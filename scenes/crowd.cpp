#include "scenes/crowd.h"

#include <algorithm>

#include "scenes/stage.h"
#include "ships/hw_move.h"
#include "weapons/debris.h"
#include "weapons/guns/shots.h"
#include "weapons/missiles.h"

static MTT_vector choose_position(int number, int half_width) {
    MTT_vector place;
    for (float* f : {&place.x, &place.y, &place.z}) *f = float(mt_rand() % (2 * half_width) - half_width);
    if (number % 5 == 0) place.z += 10'000;
    return place;
}

// A design is built when its first ship is added. So this function adds a ship of each design, and removes
// both.
static void build_crowd_designs() {
    scene_play("clear\nship Tern unarmed\nship Bastion unarmed\nclear");
}

void scene_make_crowd(int half_width) {
    build_crowd_designs();  // uses random numbers, so the generator is seeded afterwards
    mt_seed_random(19);     // any number, but always the same
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) {
        constexpr int WEAPON_GRADE = 3;
        // A few large ships ("Bastion") among small ones.
        HWSHT_ship& ship =
            *scene_add_ship(i % 25 == 1 ? "Bastion" : "Tern", WEAPON_GRADE, choose_position(i, half_width));
        RNT_poly_object& object = *ship.object;
        for (int32_t* angle : {&object.x_angle, &object.y_angle, &object.z_angle})
            *angle = mt_random() % MT_TURN;
        hwmv_calc_axes(object);
        ship.speed = float(mt_rand() % 12 - 2);  // some fly backwards
    }
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        const MTT_vector place = choose_position(i, half_width);
        // The numbers are those of HWEXT_motion: direction, speed, top speed and acceleration.
        hwex_create_debris(HWEX_HUMAN_CONTAINER + uint32_t(i) % HWEX_DEBRIS_TYPES, place,
                           {{1, 0, 0}, float(i % 4), 20, 0}, {});
    }
}

void scene_fill_with_fire() {
    constexpr int HUMAN_RAIL_GUN = 2, ALIEN_RAIL_GUN = 20, LASER = 11;  // rows of the table of guns
    constexpr int HUMAN_CANNON = 0, ALIEN_CANNON = 6;                   // rows of the table of beam weapons
    constexpr int MISSILE = 4;                                          // row of the table of missiles
    // HWGN_MAX_RAIL_SHOTS is the size of the largest of the pools to fill.
    for (int i = 0; i < HWGN_MAX_RAIL_SHOTS; ++i) {
        HWSHT_ship& ship = hwsh_ships[mt_rand() % HWSH_MAX_SHIPS];
        const int32_t target = mt_rand() % HWSH_MAX_SHIPS;
        const auto mount = std::ranges::find_if(ship.ship.mounts, [&ship](const SDSHWPT_weapon_pos& m) {
            return hwgn_is_fixed(m) && hwgn_mount_works(ship, m);
        });
        if (!ship.object || mount == std::end(ship.ship.mounts)) continue;
        const RNT_poly_object& o = *ship.object;
        hwgnrg_create_rail_gun_fire(ship, *mount, hwgn_gun_defs[i % 2 ? HUMAN_RAIL_GUN : ALIEN_RAIL_GUN],
                                    o.heading, target, hwgn_det_angles(o));
        hwgnbm_create_beam_gun_fire(ship, *mount, hwgnbm_beam_defs[i % 2 ? HUMAN_CANNON : ALIEN_CANNON],
                                    o.heading, target, hwgn_det_angles(o));
        hwgnls_create_laser_gun_fire(ship, *mount, hwgn_gun_defs[LASER]);
        ship.missile_racks[0].loaded = 1;
        ship.missile_racks[0].missiles[0] = MISSILE;
        hwms_create_missile(ship, 0);
    }
}
