// system_text.h: prints star systems as lines of text, so that tools and tests can compare them. If a line is
// different from before, a world that players know has changed.
#pragma once
#include <cstdint>
#include <string>

// Makes the star's system in gl_planets, without models, and appends one line to `text` for each planet and
// moon. `time` has no effect on these lines: it only decides where the bodies stand on their orbits. The
// fields of a line are separated by tabs: Hipparcos number, body number, name, type, parent, number of moons,
// radius, orbital period, length of the day, number of cities, number of towns, type of station.
void sl_print_system(int star, uint32_t time, std::string& text);

struct SLT_galaxy_sum {
    int systems;   // number of systems that were made
    uint64_t sum;  // checksum of the lines that describe these systems
};
// Makes every `step`th system, in the order of Hipparcos numbers, and returns a checksum of the lines that
// sl_print_system writes about them.
SLT_galaxy_sum sl_sum_systems(int step);
