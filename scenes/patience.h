// patience.h: waits for something in the game, but not for ever.
#pragma once
#include <stdexcept>
#include <string>

// Calls `step` until `done` returns true. If that is still false after `most` steps, throws an exception,
// which lets a test fail and ends a tool. `step` can be left out if `done` itself makes progress.
template <typename Done, typename Step = void (*)()>
void scene_repeat_until(
    Done done, Step step = [] {}, int most = 100'000) {
    for (int steps = 0; !done(); ++steps) {
        if (steps == most) throw std::runtime_error("not done after " + std::to_string(most) + " steps");
        step();
    }
}
