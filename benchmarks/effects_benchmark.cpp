// effects_benchmark.cpp: collisions, shots and particles, and the explosion of a ship: its tick, and the
// frames after it.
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

// Fills the pool of particles.
static void fill_particles() {
    pt_clear_particles();
    while (pt_particle_count < PT_MAX_PARTICLES) pt_create_debris_particle({}, 20, {0, 0, 1}, 5);
}

// Puts a fighter with cargo alone into space, with the camera at this distance.
static void set_victim(int distance) {
    scene_play("clear\nplayer Tern 3 0 0 -20000 0 0 0 0\nship Tern 3 0 0 0 0 60000 0 0\ncargo 1 16 3 20");
    scene_play("camera 0 0 " + std::to_string(-distance));
}

// Puts ten pairs of fighters in front of the player. In each pair both attack each other; after 80 ticks the
// first attacks are on.
void benchmark_set_fight() {
    scene_play("clear");
    for (int i = 0; i < 20; ++i) {
        const bool far_side = i % 2;
        scene_play("ship Tern 3 " + std::to_string(60 * (i - 10)) + " " + std::to_string(100 * (i % 5 - 2)) +
                   (far_side ? " 2200 0 180000 0 10" : " -200 0 0 0 10"));
    }
    for (int i = 0; i < 20; ++i)
        scene_play("attack " + std::to_string(i + 1) + " " + std::to_string((i ^ 1) + 1));
    scene_play("ticks 80");
}

// Measures crowded worlds, and an explosion from four distances.
void benchmark_effects() {
    d3d_no_window = false;
    const auto two_passes = [] {  // two, because ships look for debris only in every second pass
        co_det_collision();
        co_det_collision();
    };
    measure("two collision passes with 500 near ships and 500 pieces of debris", two_passes,
            [] { scene_make_crowd(2'000); });
    // Fills the pools of ships, debris, shots, missiles and particles.
    const auto full_world = [] {
        scene_make_crowd(6'000);
        scene_play("ticks 3");
        scene_fill_with_fire();
        scene_play("ticks 8");  // by then the missiles can hit
        scene_fill_with_fire();
        fill_particles();
    };
    measure("a tick with as many ships, shots, missiles and particles as possible", sc_move_objects,
            full_world);
    measure("moving the shots, a part of that tick", hwgn_move_gun_fire, full_world);
    measure("a frame of 20 ships that fight around the player, 1280 x 1024", main_step, benchmark_set_fight);
    measure("moving 8,000 particles", pt_move_particles, fill_particles);
    measure(
        "the tick in which a fighter explodes", [] { scene_play("destroy 1\nticks 1"); },
        [] { set_victim(380); });
    measure("a frame before the explosion, 1280 x 1024", main_step, [] { set_victim(380); });
    for (const int distance : {30, 120, 380, 2'000})
        for (const int ticks : {3, 20}) {
            const std::string what = "a frame " + std::to_string(ticks) +
                                     " ticks after the explosion, from a distance of " +
                                     std::to_string(distance);
            measure(what.c_str(), main_step, [&] {
                set_victim(distance);
                scene_play("destroy 1\nticks " + std::to_string(ticks));
            });
        }
    in_shut_down();
}
