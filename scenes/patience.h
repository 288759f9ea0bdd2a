// patience.h: waiting for the game, but not for ever.
#pragma once
#include <stdexcept>
#include <string>

// Asks whether it is done, and takes a step as often as it isn't; asking may be the step. Throws when it
// still isn't after so many: the test fails, a tool ends.
template <typename Done, typename Step = void (*)()>
void scene_repeat_until(
    Done done, Step step = [] {}, int most = 100'000) {
    for (int steps = 0; !done(); ++steps) {
        if (steps == most) throw std::runtime_error("not done after " + std::to_string(most) + " steps");
        step();
    }
}
