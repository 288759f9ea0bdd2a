// play_benchmark.cpp: whole frames of eight scenes at 1280 x 1024 pixels. Prints a line for each scene,
// separated by tabs: name, median and 99th percentile of the milliseconds for a frame, median without
// drawing, draw calls, triangles.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "benchmark.h"
#include "device/picture/d3d_lib.h"
#include "frame/init.h"
#include "frame/main_loop.h"
#include "scenes/cities.h"
#include "scenes/dock.h"
#include "scenes/game.h"
#include "scenes/ground.h"
#include "scenes/rings.h"

// ---- the scenes. Each function starts the game and puts the player into its scene.

static void set_title() {
    const D3DT_mode mode = {1280, 1024, 32};
    in_start(&mode);
}

static void set_dock() {
    scene_start_game();
    scene_enter_earth_dock();
    scene_run_frames(100);  // by then the detailed picture of Earth is painted
}

static void set_space() {
    scene_start_game();
    scene_fly_beside();
    scene_run_frames(100);
}

static void set_ring() {
    scene_start_game();
    constexpr int HIP = 4, GIANT = 7;  // a gas giant with a ring of many asteroids
    scene_enter_ring(HIP, GIANT, {.across = 0.5, .longitude = 30, .height = 0});
    scene_set_sun_behind();
}

static void set_above_earth(const Ground_place& place, double height) {
    constexpr int SOL = 0, EARTH = 3;
    constexpr double PITCH = 10, SUN_HEIGHT = 60;  // degrees
    scene_start_game();
    scene_enter_ground(SOL, EARTH);
    scene_view_ground(place, height, PITCH, SUN_HEIGHT);
}

static void set_clouds() {
    set_above_earth({.latitude = -3, .longitude = 140}, 6'000);
}

static void set_forest() {
    set_above_earth(SCENE_GRASSLAND, 500);
}

static void set_city() {
    constexpr int HIP = 70'890, BODY = 11;               // a planet with a large city
    constexpr double DISTANCE = 8'000, SUN_HEIGHT = 60;  // SUN_HEIGHT: degrees
    scene_start_game();
    scene_enter_ground(HIP, BODY);
    scene_lay_out_cities();
    scene_view_city(frbd_city_db.cities[0], DISTANCE, SUN_HEIGHT);
}

// ---- measuring

static const struct {
    const char* name;
    void (*set)();
} SCENES[] = {
    {"title", set_title}, {"dock", set_dock},     {"space", set_space},   {"fight", benchmark_set_fight},
    {"ring", set_ring},   {"clouds", set_clouds}, {"forest", set_forest}, {"city", set_city},
};

namespace {
struct Timing {
    double median, percentile_99;  // milliseconds
    uint32_t draws, triangles;     // the most in one frame
};
}  // namespace

static Timing time_frames() {
    constexpr int FRAMES = 100;
    scene_run_frames(3);  // the first frames after the set-up take longer
    Timing timing = {};
    double times[FRAMES];
    for (double& time : times) {
        const D3DT_counts before = d3d_counts;
        time = scene_time([] {
            main_step();
            if (!d3d_no_window) scene_wait_for_drawing();  // so that drawing is part of the time
        });
        timing.draws = std::max(timing.draws, d3d_counts.draws - before.draws);
        timing.triangles = std::max(timing.triangles, d3d_counts.triangles - before.triangles);
    }
    std::ranges::sort(times);
    timing.median = times[FRAMES / 2];
    timing.percentile_99 = times[FRAMES * 99 / 100 - 1];
    return timing;
}

// Runs the scene in a new process, so that each measurement starts from the same state of the game. That
// process returns the times in shared memory.
static Timing time_scene(void (*set_scene)(), bool drawn) {
    void* shared = mmap(nullptr, sizeof(Timing), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED) _exit(1);
    const pid_t child = fork();
    if (child == 0) {
        d3d_no_window = !drawn;
        set_scene();
        *static_cast<Timing*>(shared) = time_frames();
        _exit(0);
    }
    int status = 1;
    if (child > 0) waitpid(child, &status, 0);
    if (status != 0) _exit(1);
    const Timing timing = *static_cast<Timing*>(shared);
    munmap(shared, sizeof(Timing));
    return timing;
}

// Each scene is also measured without drawing, to tell the game's own time from that of the graphics card.
void benchmark_play() {
    for (const auto& scene : SCENES) {
        const Timing drawn = time_scene(scene.set, true), undrawn = time_scene(scene.set, false);
        printf("%s\t%.2f\t%.2f\t%.2f\t%u\t%u\n", scene.name, drawn.median, drawn.percentile_99,
               undrawn.median, drawn.draws, drawn.triangles);
        fflush(stdout);
    }
}
