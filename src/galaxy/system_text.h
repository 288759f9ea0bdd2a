// system_text.h: systems as lines of text, for tools and tests. Whatever changes a line changes worlds that
// players know.
#pragma once
#include <cstdint>
#include <string>

// Makes the star's system as a preview and appends a line for each body but the sun: Hipparcos number, body,
// name, type, parent, moons, radius, period, day, cities, towns and station type, separated by tabs.
void sl_print_system(int star, uint32_t time, std::string& text);

// Makes the systems of every `step`th star by rising Hipparcos number and sums up their lines.
struct SLT_galaxy_sum {
    int systems;
    uint64_t sum;
};
SLT_galaxy_sum sl_sum_systems(int step);
