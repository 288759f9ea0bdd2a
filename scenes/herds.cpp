#include "scenes/herds.h"

#include "life/animals/herds.h"
#include "player/navigation.h"
#include "scenes/game.h"

void scene_view_herds(const Ground_place& place, double height) {
    scene_hold_ship(place, 0);
    nv_centre_origin();  // far from it their steps would be rounded
    scene_view_ground(place, height, 10, 60);
    scene_draw_world();  // they wake by its view
    for (int frame = 1; frame < 300; ++frame) {
        fran_cull_animal();
        fran_move_animals();
    }
}
