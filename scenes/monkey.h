// monkey.h: a player who knows the game and has no aim. He draws one errand after another from a shuffled
// deck, leaves some of them unfinished, and in between presses whatever there is. All of it with keys and
// mouse.
//
// In the working folder, which should be a new one (game_folder.h), he leaves user/run.txt, the recording
// (frame/recording.h), and user/errands.txt: in which frame he began what, and what came of it.
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct Monkey_report {
    std::map<uint32_t, int> frames;  // spent in each screen mode
    std::map<int, int> uses;         // of each kind of control
    int jumps = 0, loads = 0;
    std::vector<std::string> errors;  // entries of the error log that no refused input explains
    uint64_t world = 0;               // its sum at the end
};

constexpr uint32_t MONKEY_FIRST_HOMEBODY =
    1'000;  // from this seed on he seldom travels, and keeps to windows

// From start-up to shutting down; once in a process. The seed also chooses the size of the picture, the
// settings that have no control, and how rich he begins. Set d3d_no_window first where no picture is needed.
Monkey_report scene_run_monkey(uint32_t seed, int frames);
