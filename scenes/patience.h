// patience.h: waits for something in the game, but not for ever.
#pragma once
#include <stdexcept>
#include <string>

// Calls `step` until `done` returns true. If `done` still returns false after `most` steps, throws an
// exception, so that the test fails or the program ends. `step` can be left out if `done` itself makes
// progress.
template <typename Done, typename Step = void (*)()>
void scene_repeat_until(
    Done done, Step step = [] {}, int most = 100'000) {
    for (int steps = 0; !done(); ++steps) {
        if (steps == most) throw std::runtime_error("not done after " + std::to_string(most) + " steps");
        step();
    }
}
