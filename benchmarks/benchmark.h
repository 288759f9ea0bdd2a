// benchmark.h: measures how long the parts of the game take that should be fast. tools/benchmark prints a
// line for each measurement.
#pragma once
#include <functional>

// What `measure` does before each run, outside the measured time: for example, deletes what the last run has
// created.
struct Preparation {
    std::function<void()> before_each_run;
};
// Runs `work` several times and prints the shortest time, with the text `what`. Other programs on the
// computer can only make a run longer, so the shortest time is the most exact.
void measure(const char* what, const std::function<void()>& work, const Preparation& preparation = {});
// The game builds the ground or the asteroids around the player's ship in many steps, one in each frame.
// Prints the time of the slowest step.
void measure_surface_steps();
// Starts the game with ten pairs of fighters that fight each other around the player's ship.
void benchmark_set_fight();

// One function for each part of the game. The table in benchmark.cpp lists them.
void benchmark_animals();
void benchmark_cities();
void benchmark_city_frames();
void benchmark_designers();
void benchmark_editor();
void benchmark_dock();
void benchmark_contracts();
void benchmark_effects();
void benchmark_flight();
void benchmark_forest();
void benchmark_mesh();
void benchmark_options();
void benchmark_planets();
void benchmark_play();
void benchmark_render();
void benchmark_rings();
void benchmark_saves();
void benchmark_scene();
void benchmark_screens();
void benchmark_ships();
void benchmark_starmap();
void benchmark_start();
void benchmark_stations();
void benchmark_traffic();
void benchmark_surface();
void benchmark_ui();
