#include "scenes/crowd.h"

#include "scenes/stage.h"
#include "ships/hw_move.h"
#include "weapons/debris.h"

static MTT_vector draw_place(int number, int half_width) {
    MTT_vector place;
    for (float* f : {&place.x, &place.y, &place.z}) *f = float(mt_rand() % (2 * half_width) - half_width);
    if (number % 5 == 0) place.z += 10'000;
    return place;
}

void scene_make_crowd(int half_width) {
    scene_play("ship Tern 0 0 0 0 0 0 0 0\nship Bastion 0 0 0 0 0 0 0 0\nclear");  // builds both designs
    mt_seed_random(19);
    for (int i = 1; i < HWSH_MAX_SHIPS; ++i) {
        HWSHT_ship& ship = *scene_add_ship(i % 25 == 1 ? "Bastion" : "Tern", 3, draw_place(i, half_width));
        RNT_poly_object& object = *ship.object;
        for (int32_t* angle : {&object.x_angle, &object.y_angle, &object.z_angle})
            *angle = mt_random() % MT_TURN;
        hwmv_calc_axes(object);
        ship.speed = float(mt_rand() % 12 - 2);
    }
    for (int i = 0; i < HWEX_MAX_DEBRIS; ++i) {
        const MTT_vector place = draw_place(i, half_width);
        hwex_create_debris(HWEX_HUMAN_CONTAINER + uint32_t(i) % HWEX_DEBRIS_TYPES, place,
                           {{1, 0, 0}, float(i % 4), 20, 0}, {});
    }
}
