// benchmark.h: measures what should be fast. tools/benchmark prints a line for each: its best time, as
// whatever else runs on the machine only makes it longer.
#pragma once
#include <functional>

// Runs the work several times and prints the best; the preparation before each run doesn't count.
void measure(const char* what, const std::function<void()>& work, const std::function<void()>& prepare = {});
// Of the loaded ground or ring: the best of some cycles for each of their steps, and the slowest of those.
void measure_surface_steps();
// Ten pairs of fighters in front of the player, in their first attack run.
void benchmark_set_fight();

// One function for each part of the game, called by main.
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
