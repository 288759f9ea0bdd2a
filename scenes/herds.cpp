#include "scenes/herds.h"

#include "life/animals/herds.h"
#include "player/navigation.h"
#include "scenes/game.h"

// Holds the ship above this place and lets the animals there roam for 300 ticks.
void scene_view_herds(const Ground_place& place, double height) {
    scene_hold_ship(place, 0);
    nv_centre_origin();  // far from the origin, the small steps of animals would be rounded
    constexpr double PITCH = 10, SUN = 60;  // degrees
    scene_view_ground(place, height, PITCH, SUN);
    scene_draw_world();  // sets the view: only animals near the camera move
    constexpr int TICKS = 300;
    for (int tick = 1; tick < TICKS; ++tick) {
        fran_cull_animal();  // finds the animals near the camera
        fran_move_animals();
    }
}
