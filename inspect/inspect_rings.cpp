// inspect_rings.cpp: commands that show the asteroids in the ring of a gas giant. They share two arguments:
// ACROSS is 0 at the inner edge of the ring and 1 at the outer edge, LON is the angle around the planet in
// degrees.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "inspect.h"
#include "player/target.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/rings.h"
#include "ships/hw_ship.h"
#include "surface/ring/fragments.h"
#include "surface/ring/ring_machine.h"

// Infinity and text without a number count as 0.
static double read_number(const std::string& word) {
    const double number = atof(word.c_str());
    return std::isfinite(number) ? number : 0;
}

// Holds the player's ship at this place in the ring of the body that the first two arguments name. Ends the
// program if the body has no ring there.
static const PLT_planet& enter_ring(const Arguments& arguments, Ring_place place) {
    if (const PLT_planet* body =
            scene_enter_ring(atoi(arguments[0].c_str()), atoi(arguments[1].c_str()), place))
        return *body;
    fprintf(stderr, "inspect: star %s has no body %s with a ring that is in range there\n",
            arguments[0].c_str(), arguments[1].c_str());
    exit(1);
}

// ring HIP BODY ACROSS LON HEIGHT [FILE.png]: shows the asteroids at a place in a ring. HEIGHT is the height
// above the ring's plane. Prints:
// - a line for the ring: inner and outer radius, number of faces of its model, how many of these faces are
//   near the ship, and number of asteroids that the game has created there
// - a line for each asteroid that the scanner sees, nearest first: two numbers that identify the asteroid,
//   type and variant of its shape, distance, strength (the damage at which it bursts), and the percentages of
//   four goods in it
int inspect_ring(const Arguments& arguments) {
    d3d_no_window = arguments.size() < 6;
    scene_start_game();
    const PLT_planet& body = enter_ring(
        arguments, {read_number(arguments[2]), read_number(arguments[3]), read_number(arguments[4])});
    printf("%.0f\t%.0f\t%d\t%d\t%zu\n", double(body.ring_inner), double(body.ring_outer),
           fr_fractal_poly_next->face_count, frrg_near_face_count, frrg_act_asteroids.size());
    std::vector<FRRGT_near_asteroid> list(frrg_scan_asteroids.begin(), frrg_scan_asteroids.end());
    std::ranges::stable_sort(list, {}, &FRRGT_near_asteroid::distance);
    for (const auto& [a, distance] : list)
        // `history` and `path` identify an asteroid: they are the same whenever it is created again.
        printf("%u\t%u\t%d\t%d\t%.0f\t%d\t%d\t%d\t%d\t%d\n", a->history, a->path, a->type, a->variant,
               double(distance), a->strength, a->composition[0], a->composition[1], a->composition[2],
               a->composition[3]);
    if (d3d_no_window) return 0;
    scene_set_sun_behind();
    scene_draw_world();
    return save_picture(arguments[5]);
}

// ringwalk HIP BODY ACROSS LON DEGREES: tests whether the game remembers what has happened to asteroids.
// Destroys the asteroid that is nearest to this place, and targets the next. Then flies DEGREES along the
// ring and back, during which the game creates all asteroids again. Prints three lines. Each asteroid is
// given by the two numbers that identify it:
// - the destroyed asteroid, and the number of its fragments
// - the targeted asteroid
// - after the flight: 1 if the destroyed asteroid is still gone, otherwise 0; and the target
int inspect_ringwalk(const Arguments& arguments) {
    d3d_no_window = true;
    scene_start_game();
    Ring_place place = {read_number(arguments[2]), read_number(arguments[3]), 0};
    const PLT_planet& body = enter_ring(arguments, place);
    if (frrg_act_asteroids.size() < 2) {
        fprintf(stderr, "inspect: there are no asteroids at that place\n");
        return 1;
    }
    const MTT_vector& ship = hwsh_player().object->position;
    FRRGT_asteroid& first = *frrg_find_nearest_asteroid(ship);
    const FRRGT_identity destroyed = frrg_det_identity(first);
    frrg_destroy_asteroid(first);
    printf("%u\t%u\t%td\n", first.history, first.path,
           std::ranges::count_if(frrg_fragments, frrg_is_drifting));
    const FRRGT_asteroid& second = *frrg_find_nearest_asteroid(ship);
    tg_set_target_asteroid(second);
    printf("%u\t%u\n", second.history, second.path);

    scene_walk_ring(body, place, read_number(arguments[4]));
    scene_walk_ring(body, place, -read_number(arguments[4]));
    printf("%d\t", !frrg_find_asteroid(destroyed));
    if (const FRRGT_asteroid* target = tg_find_target_asteroid())
        printf("%u\t%u\n", target->history, target->path);
    else
        printf("none\n");
    return 0;
}
