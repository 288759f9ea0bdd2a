// effects_benchmark.cpp: how long the game takes for collisions, shots and particles, for the tick in which a
// ship explodes, and for the frames after the explosion. scene_play runs commands of scenes/stage.h; its
// first call starts the game.
#include <string>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "scenes/crowd.h"
#include "scenes/stage.h"
#include "weapons/collision/collision_pass.h"
#include "weapons/guns/shots.h"
#include "weapons/particles.h"
#include "world/world.h"

static void fill_particles() {
    pt_clear_particles();
    constexpr float SIZE = 20, SPEED = 5;
    while (pt_particle_count < PT_MAX_PARTICLES) pt_create_debris_particle({}, SIZE, {0, 0, 1}, SPEED);
}

// Creates a fighter in slot 1, which the benchmark will destroy. It carries cargo, so that containers fly
// out. The camera is at this distance from the fighter, and the player's ship is far away.
static void set_victim(int distance) {
    scene_play(
        "clear\n"
        "player Tern at 0 0 -20000\n"
        "ship Tern turned 60\n"
        "supply ship 1 with 20 Precious Metals");
    scene_play("camera at 0 0 " + std::to_string(-distance));
}

void benchmark_set_fight() {
    constexpr int FIGHTERS = 20;
    scene_play("clear");
    // The fighters with odd numbers are far in front of the player's ship, the others a little behind it. The
    // two groups fly towards each other.
    for (int i = 0; i < FIGHTERS; ++i) {
        const bool in_front = i % 2;
        const int x = 60 * (i - 10), y = 100 * (i % 5 - 2);
        scene_play("ship Tern at " + std::to_string(x) + " " + std::to_string(y) +
                   (in_front ? " 2200 turned 180 speed 10" : " -200 speed 10"));
    }
    // Fighters 0 and 1 are a pair, 2 and 3 the next, and so on. Ship 0 is the player's, so fighter i is ship
    // i + 1.
    for (int i = 0; i < FIGHTERS; ++i)
        scene_play("let ship " + std::to_string(i + 1) + " attack ship " + std::to_string((i ^ 1) + 1));
    scene_play("ticks 80");  // by then they are shooting
}

void benchmark_effects() {
    d3d_no_window = false;
    const auto two_passes = [] {  // two calls, because most ships look for debris only in every second one
        co_det_collision();
        co_det_collision();
    };
    constexpr int NARROW = 2'000, WIDE = 6'000;  // half the width of the cube that contains the ships
    measure("two collision passes with 500 near ships and 500 pieces of debris", two_passes,
            {.before_each_run = [] { scene_make_crowd(NARROW); }});
    const auto fill_world = [] {
        scene_make_crowd(WIDE);
        scene_play("ticks 3");
        scene_fill_with_fire();
        scene_play("ticks 8");  // by then the missiles can hit
        scene_fill_with_fire();
        fill_particles();
    };
    measure("a tick with as many ships, shots, missiles and particles as possible", sc_move_objects,
            {.before_each_run = fill_world});
    measure("moving the shots, a part of that tick", hwgn_move_gun_fire, {.before_each_run = fill_world});
    measure("a frame of 20 ships that fight around the player, 1280 x 1024", main_step,
            {.before_each_run = benchmark_set_fight});
    measure("moving 8,000 particles", pt_move_particles, {.before_each_run = fill_particles});
    measure("the tick in which a fighter explodes", [] { scene_play("destroy ship 1\nticks 1"); },
            {.before_each_run = [] { set_victim(380); }});
    measure("a frame before the explosion, 1280 x 1024", main_step,
            {.before_each_run = [] { set_victim(380); }});
    for (const int distance : {30, 120, 380, 2'000})
        for (const int ticks : {3, 20}) {
            const std::string what = "a frame " + std::to_string(ticks) +
                                     " ticks after the explosion, from a distance of " +
                                     std::to_string(distance);
            const auto explode = [&] {
                set_victim(distance);
                scene_play("destroy ship 1\nticks " + std::to_string(ticks));
            };
            measure(what.c_str(), main_step, {.before_each_run = explode});
        }
    in_shut_down();
}
