#include "scenes/herds.h"

#include "life/animals/herds.h"
#include "player/navigation.h"
#include "scenes/game.h"

void scene_view_herds(const Ground_place& place, double height) {
    // Moves the ship to the place, and the origin of the world to the ship: far from the origin, the small
    // steps of animals would be rounded.
    scene_hold_ship(place, 0);
    nv_centre_origin();
    constexpr double PITCH = 10, SUN = 60;  // degrees
    scene_view_ground(place, height, PITCH, SUN);
    scene_draw_world();  // sets the view: only animals near the camera move
    for (int tick = 0; tick < 299; ++tick) {
        fran_cull_animal();  // finds the animals near the camera
        fran_move_animals();
    }
}
